#include "battle/StageUtils.h"
#include "battle/EnemyUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include <algorithm>

namespace {
struct Road {
    std::vector<MetaStageInfo> _metaStageInfos;
    std::vector<std::size_t> chapters; // where each begins, and the end of the last
};

void LayOut()
{
    StageUtils::Init();
    EnemyUtils::ForgetStageEnemies();
}
const MetaInfoManager::TablesLoaded::Fill road{ MetaInfoManager::TableUser::Stages, &LayOut };
}

void StageUtils::Init()
{
    Road& road = State<Road>();
    road = {};
    road.chapters.push_back(0);
    for (const MetaStageGeneratorInfo* row : MetaInfoManager::metaStageGeneratorInfos)
        for (int chapter = 0; chapter < row->chapterCount; chapter++) {
            for (int stage = 1; stage <= row->chapterMargin; stage++)
                road._metaStageInfos.emplace_back(static_cast<int>(road._metaStageInfos.size()) + 1, static_cast<int>(road.chapters.size()), stage, *row);
            road.chapters.push_back(road._metaStageInfos.size());
        }
}

const MetaStageInfo* StageUtils::GetMetaStageInfo(int level)
{
    const auto& stages = State<Road>()._metaStageInfos;
    return stages.empty() ? nullptr : &stages[static_cast<std::size_t>(std::clamp(level, 1, static_cast<int>(stages.size()))) - 1];
}

std::span<const MetaStageInfo> StageUtils::GetMetaStageInfos(int chapter)
{
    const Road& road = State<Road>();
    if (road._metaStageInfos.empty())
        return {};
    if (chapter < 1 || chapter >= static_cast<int>(road.chapters.size()))
        chapter = road._metaStageInfos.back()._chapter;
    const std::size_t begin = road.chapters[static_cast<std::size_t>(chapter) - 1], end = road.chapters[static_cast<std::size_t>(chapter)];
    return std::span(road._metaStageInfos).subspan(begin, end - begin);
}

int StageUtils::GetCurrentStageLevel()
{
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    return player ? player->currentStageLevel.Get() : 1;
}

int StageUtils::GetCurrentStageHighLevel()
{
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    return player ? player->currentHighLevel.Get() : 1;
}

bool StageUtils::CanEnterStage(const MetaStageInfo* stage) { return stage && stage->_level <= GetCurrentStageHighLevel(); }

std::string StageUtils::GetStageSimpleString(int level)
{
    const MetaStageInfo* stage = GetMetaStageInfo(level);
    return stage ? Format("{0}-{1}", stage->_chapter, stage->_stage) : std::string();
}

std::string StageUtils::GetStageMoveString(int level)
{
    const MetaStageInfo* stage = GetMetaStageInfo(level);
    return stage ? GetChapterString(stage->_chapter) + " " + GetStageString(stage->_stage) : std::string();
}

std::string StageUtils::GetChapterString(int chapter) { return Format(Text("chapter_name"), chapter); }
std::string StageUtils::GetStageString(int stage) { return Format("{0} {1}", Text("main_ui_stage"), stage); }
