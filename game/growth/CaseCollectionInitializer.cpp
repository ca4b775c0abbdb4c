#include "growth/CaseCollectionInitializer.h"
#include "battle/StatKeyUtils.h"
#include "data/HeroTables.h"
#include "displays/RankSlot.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "events/EventCollectionUtils.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "growth/CollectionDisplay.h"
#include "growth/CollectionUtils.h"
#include "quests/QuestLogPopup.h"
#include <algorithm>
#include <set>

COMPONENT(CollectionSetSlot)
COMPONENT(CaseCollectionInitializer)
TAB_PAGE(QuestLogPages, QuestLogTab::Collection, CaseCollectionInitializer, "templates/growth/CollectionBookPage")

void CollectionSetSlot::SetInfo(const MetaCollectionSetInfo& set)
{
    piecesText->SetText(Format(Text("collection_set_stat_title"), set.collectedCount));
    if (const MetaStatKeyInfo* stat = StatKeyUtils::FindMetaInfo(set.statId))
        statSprite->SetPicture(stat->imgPath);
    valueText->SetText("+" + StatKeyUtils::GetDescValueWithParam(set.statId, set.statValue));
    statText->SetText(StatKeyUtils::GetDescName(set.statId));
    completeObject->SetActive(CollectionUtils::IsCollectionSetComplete(&set));
}

void CaseCollectionInitializer::OnCreated() { tabs->SetOnSetTab({ this, &CaseCollectionInitializer::ShowCollection }); }
void CaseCollectionInitializer::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshEventCollection, { this, &CaseCollectionInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshRank, { this, &CaseCollectionInitializer::ShowRanks });
}

void CaseCollectionInitializer::Init(std::string key)
{
    std::set<int> numbers;
    for (const MetaCollectionPieceInfo* row : MetaInfoManager::metaCollectionPieceInfos)
        numbers.insert(row->collection_id);
    tabs->Get<SlotGenerator>()->Show<UITab>(std::vector(numbers.begin(), numbers.end()), [](UITab& tab, int number) {
        tab.SetKey(std::to_string(number));
        tab.SetTitle(CollectionUtils::GetCollectionName(number));
    });
    if (key.empty() && collectionId == 0) // the first look is at the festival's
        key = std::to_string(EventCollectionUtils::GetCurrCollectionId());
    tabs->InitAt(key);
}

void CaseCollectionInitializer::ShowCollection(const std::string& key)
{
    collectionId = std::stoi(key);
    Refresh();
}

void CaseCollectionInitializer::Refresh()
{
    titleText->SetText(CollectionUtils::GetCollectionName(collectionId));
    descText->SetText(CollectionUtils::GetCollectionDesc(collectionId));
    picture->SetInfo(collectionId);
    gauge->SetInfo(CollectionUtils::GetTotalCollectedCount(collectionId), static_cast<double>(CollectionUtils::GetPiecesByCollectionId(collectionId).size()));
    sets->Show<CollectionSetSlot>(
        CollectionUtils::GetSetsByCollectionId(collectionId), [](CollectionSetSlot& slot, const MetaCollectionSetInfo* set) { slot.SetInfo(*set); });
    ShowRanks();
    CollectionUtils::RefreshRankInfos(collectionId).Forget(); // new pieces move him up
}

void CaseCollectionInitializer::ShowRanks()
{
    constexpr std::size_t shown = 3;
    const auto pieces = [](const LeaderboardEntry& entry) { return Format(Text("collection_set_stat_title"), entry.score); };
    const std::vector<LeaderboardEntry>* told = CollectionUtils::GetRankList(collectionId);
    std::vector<LeaderboardEntry> best = told ? *told : std::vector<LeaderboardEntry>();
    emptyObject->SetActive(told && told->empty());
    best.erase(best.begin() + static_cast<std::ptrdiff_t>(std::min(best.size(), shown)), best.end());
    ranks->Show<RankSlot>(best, [&pieces](RankSlot& slot, const LeaderboardEntry& entry) { slot.SetInfo(entry, pieces(entry)); });
    const LeaderboardEntry* own = CollectionUtils::GetMyRank(collectionId);
    const bool isFurtherBack = own && own->score > 0 && own->rank > static_cast<int>(shown);
    ownRankText->Object().SetActive(isFurtherBack);
    ownRankText->SetText(isFurtherBack ? Format(Text("guildRankId"), FormatNumber(own->rank, "N0")) + "  ·  " + pieces(*own) : "");
}
