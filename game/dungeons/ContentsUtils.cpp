#include "dungeons/ContentsUtils.h"
#include "data/GlobalValueUtils.h"
#include "dungeons/PlayerPresetInfo.h"
#include "engine/DeveloperCommand.h"

// The number at the end of an id that begins so, if it lies between 1 and `most`; else 0.
static int NumberOf(Name dataId, std::string_view beginning, int most)
{
    const std::string& text = dataId.Text();
    const int number = text.size() == beginning.size() + 1 && text.starts_with(beginning) ? text.back() - '0' : 0;
    return number >= 1 && number <= most ? number : 0;
}

const MetaContentsInfo* ContentsUtils::FindMetaInfo(int id)
{
    for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos)
        if (row->id == id)
            return row;
    return nullptr;
}

bool ContentsUtils::IsNormalDungeon(Name dataId) { return NumberOf(dataId, "dungeon_", 9); }
ElementType ContentsUtils::GetElementTypeWithAbyssMetaInfo(const MetaContentsInfo& contents) { return static_cast<ElementType>(NumberOf(contents.dataId, "dungeon_abyss", 7)); }

int ContentsUtils::GetContentsStage(int) { return NotBuilt("ContentsUtils::GetContentsStage"), 1; }
void ContentsUtils::SetContentsStage(int, int) { NotBuilt("ContentsUtils::SetContentsStage"); }
void ContentsUtils::SetContentsClearStage(int, int) { NotBuilt("ContentsUtils::SetContentsClearStage"); }
ItemAmounts ContentsUtils::GetRewardItemInfos(const MetaContentsInfo&, int) { return NotBuilt("ContentsUtils::GetRewardItemInfos"), ItemAmounts(); }
ItemAmounts ContentsUtils::ProcessClear(const MetaContentsInfo&, int, int) { return NotBuilt("ContentsUtils::ProcessClear"), ItemAmounts(); }
ItemAmounts ContentsUtils::ProcessEventCollectionDungeonClear(const MetaContentsInfo&, int, int) { return NotBuilt("ContentsUtils::ProcessEventCollectionDungeonClear"), ItemAmounts(); }

static constexpr int firstPreset = 10000; // numbers below are the road's
int ContentsUtils::GetPresetIndex(const MetaContentsInfo* contents) { return firstPreset + (contents ? contents->id : 0); }
int ContentsUtils::GetCurrentPresetId() { return firstPreset + GlobalValueUtils::CurContentsId(); }
bool ContentsUtils::GetIsUsePreset(const MetaContentsInfo* contents)
{
    const PlayerPresetInfo* preset = contents ? PlayerPresetInfoManager::Instance()->Find(GetPresetIndex(contents)) : nullptr;
    return preset && preset->is_on == 1;
}
void ContentsUtils::SetIsUsePreset(const MetaContentsInfo* contents, bool isOn)
{
    if (contents)
        PlayerPresetInfoManager::Instance()->GetOrCreateInfo(GetPresetIndex(contents)).is_on = isOn;
}
bool ContentsUtils::GetIsUseCurContentsPreset() { return GetIsUsePreset(FindMetaInfo(GlobalValueUtils::CurContentsId())); }

const MetaContentsTowerInfo* ContentsTowerUtils::GetMetaInfo(ContentsTowerType towerType, int floor) { return MetaInfoManager::metaContentsTowerInfos.Find(towerType, floor); }
ContentsTowerType ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(Name dataId) { return static_cast<ContentsTowerType>(NumberOf(dataId, "dungeon_element", 7)); }
int ContentsTowerUtils::GetCurFloor(ContentsTowerType) { return NotBuilt("ContentsTowerUtils::GetCurFloor"), 0; }
int ContentsTowerUtils::GetClearFloor(ContentsTowerType) { return NotBuilt("ContentsTowerUtils::GetClearFloor"), 0; }
ItemAmounts ContentsTowerUtils::ProcessLastFloorClear(ContentsTowerType) { return NotBuilt("ContentsTowerUtils::ProcessLastFloorClear"), ItemAmounts(); }
ItemAmounts ContentsAbyssUtils::ProcessClear(ElementType, int) { return NotBuilt("ContentsAbyssUtils::ProcessClear"), ItemAmounts(); }
