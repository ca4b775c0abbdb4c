#include "hud/MainUIGuideQuestPanel.h"
#include "data/TextUtils.h"
#include "displays/BuyItemSlot.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/ClaimDisplay.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "player/ContentsLockUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include <utility>

COMPONENT(MainUIGuideQuestPanel)
COMPONENT(MainUIContentsAlarmInfo)

void MainUIGuideQuestPanel::OnCreated()
{
    for (const EventName change : { EventName::RefreshGuideQuest, EventName::RefreshMission, EventName::RefrechChangeLanguage })
        EventUtils::Listen(Alive(), change, { this, &MainUIGuideQuestPanel::Refresh });
    Refresh();
}

std::optional<QuestData> MainUIGuideQuestPanel::ComputeQuestData()
{
    std::optional<QuestData> found;
    for (const bool onlyClaimable : { true, false })
        QuestSources::ForEach([&](QuestSource, auto tell) {
            if (!found)
                found = tell(onlyClaimable);
        });
    return found;
}

void MainUIGuideQuestPanel::Refresh()
{
    const auto quest = ComputeQuestData();
    Object().SetActive(quest.has_value());
    if (!quest)
        return;
    titleText->SetText(quest->title);
    descText->SetText(quest->description);
    itemSlot->SetInfo(quest->rewardItemId, quest->rewardItemAmount);
    Get<ClaimDisplay>()->SetState(quest->canReceive ? ClaimState::Claimable : ClaimState::UnderWay);
}

void MainUIGuideQuestPanel::OnFrame()
{
    for (const Ref<GameObject>& each : calls)
        each->SetActive(!TutorialEffect::Present());
}

void MainUIGuideQuestPanel::ClickQuestPanel()
{
    if (const auto quest = ComputeQuestData())
        quest->click();
}

static const QuestSources::Fill guideQuest{ QuestSource::GuideQuest,
    +[](bool onlyClaimable) -> std::optional<QuestData> {
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        const bool canReceive = GuideQuestUtils::CanReceiveGuideQuestReward(quest);
        if (!quest || (onlyClaimable && !canReceive))
            return {};
        return QuestData{ .title = Format(Text("guideQuestTitleId"), quest->id),
            .description = GuideQuestUtils::GetGuideQuestDescText(quest),
            .rewardItemId = quest->rewardItemId,
            .rewardItemAmount = quest->rewardItemAmount,
            .canReceive = canReceive,
            .click = [quest, canReceive] { canReceive ? GuideQuestUtils::ReceiveReward() : GuideQuestUtils::MoveGuideQuestLink(quest).Forget(); } };
    } };

// --- what opens soon --------------------------------------------------------------------------------------------------

void MainUIContentsAlarmInfo::OnCreated()
{
    for (const EventName change : { EventName::RefreshGuideQuest, EventName::RefrechChangeLanguage })
        EventUtils::Listen(Alive(), change, { this, &MainUIContentsAlarmInfo::Refresh });
    Refresh();
}

void MainUIContentsAlarmInfo::OnFrame()
{
    if (const auto now = TutorialEffect::Reason(); now != std::exchange(reason, now))
        Refresh();
}

void MainUIContentsAlarmInfo::Refresh()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    const MetaContentsAlarmInfo* alarm = quest ? ContentsAlarmUtils::FindMetaInfoWithGuideQuestId(quest->id) : nullptr;
    const auto& [why, place] = reason;
    next->SetActive(alarm || !why.empty());
    const auto tell = [this](std::string_view icon, const std::string& text, const std::string& name) {
        nextIcon->SetPicture(icon);
        nextText->SetText(text + "  " + TextUtils::Colored(name, "#F6EEDC"));
    };
    if (!why.empty())
        tell("icon/upgrade#FFDF8C", TextUtils::Colored(Text(why), "#FFDF8C"), Text(place));
    else if (alarm)
        tell(alarm->iconImg.Text(), Text(alarm->message), Text(alarm->iconName));
}
