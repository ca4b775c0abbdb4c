#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/ContentsUtils.h"
#include "engine/DeveloperCommand.h"
#include <stdexcept>

static const DeveloperCommand reached{ "reached", "ID STAGE: the stage of a dungeon, or the floor of a tower, that is next; all below are cleared",
    [](const Arguments& arguments) {
        const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(static_cast<int>(arguments.Number(0)));
        const int next = static_cast<int>(arguments.Number(1));
        if (!row)
            throw std::runtime_error("no such contents");
        if (const auto tower = ContentsChallenge::FindTower(*row)) {
            ContentsTowerUtils::SetCurFloor(*tower, next);
            ContentsTowerInfoManager::Instance()->FindOrAdd(*tower).clear_floor = next - 1;
        } else {
            ContentsUtils::SetContentsStage(row->id, next);
            ContentsUtils::SetContentsClearStage(row->id, next - 1);
        }
    } };
