#include "dungeons/ContentsPopup.h"
#include "battle/ContentsRuns.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsUtils.h"
#include "engine/FirstOf.h"
#include "engine/Image.h"
#include "engine/ScrollView.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/UITabGroup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialDialogPopup.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

POPUP(ContentsPopup)

static constexpr const char* dungeonCard = "templates/dungeons/DungeonCard";

void ContentsPopup::OnCreated()
{
    CommonPopup::OnCreated();
    _categoryTabGroup->SetOnSetTab({ this, &ContentsPopup::OnClickCategoryTab });
    TutorialEffectGenerator::LeadToTabs(*_categoryTabGroup, "ContentsPopup");
}

void ContentsPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::PopupHide, { this, &ContentsPopup::RefreshSlots }); // what a card led to may be done
    ContentsTimerUtils::FollowDays(*this, { this, &ContentsPopup::RefreshSlots }).Forget();
}

// The one that the bell keeper has just told of, if it has opened.
static const MetaContentsInfo* TakeAnnounced()
{
    const int quest = TutorialDialogPopup::TakeNewQuest();
    return FirstOf(MetaInfoManager::metaContentsInfos, [quest](const MetaContentsInfo* row) {
        const Name lock = ContentsUtils::GetLockId(*row);
        return quest > 0 && lock && ContentsLockUtils::GetCondition(lock) == quest && ContentsLockUtils::CanEnterContents(lock);
    });
}

void ContentsPopup::SetInfo(const std::string& key)
{
    announced = TakeAnnounced(); // also where the pointer has meant another tab
    if (const std::string tab =
            announced     ? EnumName(announced->category)
            : key.empty() ? EnumName(ContentsCategory::Common)
                          : key;
        _categoryTabGroup->HasKeyTab(tab))
        _categoryTabGroup->SetKey(tab);
    _categoryTabGroup->Init();
    if (announced)
        ShowPlace(*announced);
}

void ContentsPopup::OnClickCategoryTab(const std::string& key)
{
    _selectedCategory = EnumFromName<ContentsCategory>(key).value_or(ContentsCategory::Common);
    const bool isChallenge = _selectedCategory == ContentsCategory::Challenge;
    _scrollRect->SetNormalizedPosition({ 0, 1 });
    scene->SetPicture(_selectedCategory == ContentsCategory::Season ? "maps/sky_temple" : isChallenge ? "maps/snowy_pass" : "maps/road");
    RefreshSlots();
    if (isChallenge)
        EventUtils::TriggerEventListener(EventName::SelectedContentsChallengeTab);
}

static bool HasKey(ContentsCategory category)
{
    return std::ranges::any_of(MetaInfoManager::metaContentsInfos, [category](const MetaContentsInfo* row) {
        if (row->category != category || ContentsChallenge::IsDone(*row))
            return false;
        const Name key = ContentsRuns::FindTicket(*row), lock = ContentsUtils::GetLockId(*row);
        return key && ItemUtils::HasItem(key) && (!lock || ContentsLockUtils::CanEnterContents(lock));
    });
}

void ContentsPopup::RefreshSlots()
{
    RedDotUtils::ChangeValue(RedDotUtils::CONTENTS_COMMON_ANY, HasKey(ContentsCategory::Common));
    RedDotUtils::ChangeValue(RedDotUtils::CONTENTS_CHALLENGE_ANY, HasKey(ContentsCategory::Challenge));
    std::vector<ContentsCardInfo> own;
    ContentsCards::ForEach([&own](ContentsPlace, auto describe) { own.push_back(describe()); });
    std::vector<const MetaContentsInfo*> rows;
    std::ranges::copy_if(MetaInfoManager::metaContentsInfos, std::back_inserter(rows), [&](const MetaContentsInfo* row) {
        return row->category == _selectedCategory && row->isShowDungeon && !std::ranges::count(own, row->dataId, &ContentsCardInfo::dataId);
    });
    std::ranges::stable_sort(rows, {}, &MetaContentsInfo::order);
    std::vector<const ContentsCard*> shown;
    for (const MetaContentsInfo* row : rows)
        shown.push_back(ShowCard(dungeonCard, *row));
    for (const ContentsCardInfo& info : own)
        if (const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(info.dataId); row && info.isShown && row->category == _selectedCategory)
            shown.push_back(ShowCard(info.path, *row));
    for (const auto& [id, card] : made) // what stays isn't hidden meanwhile: a touch on it would be lost
        if (card && std::ranges::find(shown, card.Get()) == shown.end())
            card->Object().SetActive(false);
}

void ContentsPopup::ShowPlace(const MetaContentsInfo& row)
{
    if (const auto card = made.find(row.id); card != made.end() && card->second && card->second->Object().IsActive())
        ScrollRectUtils::ScrollToCenter_Vertical(&*_scrollRect, card->second->Object().Rect());
}

ContentsCard* ContentsPopup::ShowCard(const char* path, const MetaContentsInfo& row)
{
    Ref<ContentsCard>& card = made[row.id];
    if (!card)
        card = GameUtils::Instance()->CreateObject<ContentsCard>(path, &*cards);
    if (!card)
        return nullptr;
    card->Object().SetActive(true);
    card->Object().MoveToLast();
    card->SetInfo(row);
    if (&row == announced)
        for (auto* way : card->Object().GetAllInChildren<TutorialEffectGenerator>())
            way->AddGuideQuestType(comesFirst);
    return card.Get();
}
