/*
 * Shows what a won run brought and settles what follows: the next run or the way back to the road.
 * SetInfo fills the window and starts a countdown; at its end GoOn starts the next run if the
 * player has switched that on, and otherwise returns to the road behind the open window.
 * _isChangedStage notes that the dungeon has been left, and isNextRun that another run has begun;
 * the buttons, the countdown and Hide check them so that the stage isn't changed twice.
 * ShowChallenge sets canGoOn and isEnough, which RefreshWayBack then needs.
 */
#include "dungeons/ContentsClearPopup.h"
#include "battle/DamageRace.h"
#include "battle/StageManager.h"
#include "displays/GainItemPopup.h"
#include "displays/HeroDisplay.h"
#include "displays/ItemDisplay.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsSwitches.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/Windows.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/NextDungeon.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"
#include "shop/SpecialShopUtils.h"

POPUP(ContentsClearPopup)

using enum ContentsType;
static constexpr double secondsToChoose = 5;

Task<> ContentsClearPopup::OpenSample()
{
    const MetaContentsInfo* vault = ContentsUtils::FindMetaInfo("dungeon_1");
    co_await CreatePopup({ .row = vault,
        .level = 43,
        .isNewRecord = true,
        .rewards = { { "item_goldBox", 88 }, { "item_gold", 12e6 }, { "item_exp", 2e6 }, { "item_dia", 50 } },
        .spentTicket = vault->enterItemId });
}

void ContentsClearPopup::OnCreated()
{
    CommonPopup::OnCreated();
    // A change of the switch gives him the full time again, even after the countdown has run out,
    // since Tick goes on waiting for that.
    autoChallenge->onChange.Add([this] {
        _remainTime = secondsToChoose;
        RefreshAutoChallengeTime();
        RefreshWayBack();
    });
}

// --- what it was ------------------------------------------------------------------------------------------------------

// For damage: its boss still stands, whatever the record.
static bool IsRace(const MetaContentsInfo& row) { return row.contentsType == DragonPlace || row.contentsType == WorldBoss; }

static std::string Heading(const ContentsResult& result)
{
    const MetaContentsInfo& row = *result.row;
    const DamageTally& tally = State<DamageTally>();
    const auto damage = [&](int level) {
        return Text("total_damage") + "  " + NumberUtils::ComputeNumberString(tally.DealAmount, 2) + " (" + Format(Text("dungeon_level"), level) + ")";
    };
    switch (row.contentsType) {
    case WorldBoss: return damage(result.level);
    case DragonPlace: {
        // The level follows from the damage done in the run and not from result.level. Below the
        // first level it shows 1.
        const MetaBossLevelInfo* reached = tally.levels.FindReached(tally.DealAmount);
        return damage(reached ? reached->level : 1);
    }
    // Stages of the abyss count from 0, so stage 0 is shown as 1.
    case Abyss: return Text(row.localId) + " " + Format(Text("dungeon_abyss_level_3"), result.level + 1);
    default: return Text(row.localId) + " " + Format(Text(row.stageLocalId), result.level);
    }
}

void ContentsClearPopup::SetInfo(const ContentsResult& result)
{
    _metaInfo = result.row;
    // Cleared for each result, or a window that is filled again would think that its dungeon had
    // been left.
    _isChangedStage = isNextRun = false;
    _remainTime = secondsToChoose;
    if (!_metaInfo)
        return;
    bannerText->SetText(Text(IsRace(*_metaInfo) ? _metaInfo->localId : "ui_cleared"));
    _stageNameText->SetText(Heading(result));
    _newRecordGbj->SetActive(result.isNewRecord);
    victor->Strike();
    _effect->Restart();
    SoundManager::PlayUI("Sfx_UI_ContentsClearPopup");

    const auto slots = _rewardGenerator->CreateSlots<GainItemSlot>(result.rewards.size());
    for (std::size_t i = 0; i < slots.size(); i++) {
        slots[i]->SetInfo(result.rewards[i].itemId, result.rewards[i].amount);
        // Filled but unseen, until RevealOneByOne shows them in turn.
        slots[i]->Invisible();
    }
    // A run in the abyss that doesn't pass this week's best pays nothing, and the player is told
    // so.
    _rewardEmptyGbj->SetActive(_metaInfo->contentsType == Abyss && result.rewards.empty());
    ShowQuest();
    ShowChallenge(result);

    // Both tasks below get the renewed token, so cancelling it ends them together.
    tickCts.Renew();
    GainItemSlot::RevealOneByOne({ slots.begin(), slots.end() }, tickCts.Token()).Forget();
    Tick(tickCts.Token()).Forget();
}

// Who climbs for a quest needn't climb on.
void ContentsClearPopup::ShowQuest()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    // The check takes whatever GetCurrentQuestInfo returns; the quest itself is read only once
    // there is a reward to receive.
    const bool isDone = GuideQuestUtils::CanReceiveGuideQuestReward(quest);
    questDone->SetActive(isDone);
    if (!isDone)
        return;
    questTitle->SetText(Format(Text("guideQuestTitleId"), quest->id));
    questText->SetText(GuideQuestUtils::GetGuideQuestDescText(quest));
}

// --- how it goes on ---------------------------------------------------------------------------------------------------

// Runs follow each other only on the same ticket: nobody spends another one without knowing.
void ContentsClearPopup::ShowChallenge(const ContentsResult& result)
{
    const ContentsType type = _metaInfo->contentsType;
    for (const auto& part : _challengeGbj)
        part->SetActive(type != Abyss && type != DragonPlace && type != WorldBoss && !ContentsChallenge::IsDone(*_metaInfo));
    // Where the next level isn't above the one just won, as in a repeated dungeon, the button
    // speaks of a challenge and not of the next stage.
    challengeText->SetText(Text(ContentsChallenge::GetNextLevel(*_metaInfo) > result.level ? "ui_nextStage" : "ui_challenge"));
    const Name ticket = ContentsRuns::FindTicket(*_metaInfo);
    // A dungeon without a ticket counts as held, so entry never stops it.
    const bool isHeld = !ticket || ItemUtils::HasItem(ticket);
    // If he spent one ticket and the next run would take another, the automatic runs are switched
    // off. With no ticket left they are switched off only in the EventCollection category;
    // elsewhere the setting stays and just the switch is hidden.
    if (ticket && (isHeld ? ticket != result.spentTicket : _metaInfo->category == ContentsCategory::EventCollection))
        ContentsUtils::SetIsAutoChallenge(*_metaInfo, false);
    autoChallenge->Object().SetActive(isHeld);
    autoChallenge->SetInfo(*_metaInfo);
    // Reads whether the button is active, so the loop above must have set it already.
    canGoOn = isHeld && _challengeGbj.front()->IsActive();
    // The victory is noted first, since HasJustWonEasily is asked about it just below.
    NextDungeon::RememberVictory(*_metaInfo);
    const bool isAskedFor = GuideQuestUtils::IsAskedFor(ContentsUtils::FindGuideQuest(*_metaInfo));
    const bool isEasy = !ticket && NextDungeon::HasJustWonEasily(*_metaInfo);
    // Worth another run if a quest asks for it, if it was easy and costs no ticket, or if
    // NextDungeon wants it fought.
    const bool isWorthIt = isAskedFor || isEasy || NextDungeon::IsToFight(*_metaInfo);
    const bool isTempting = isWorthIt && ticket != ItemUtils::ITEM_ID_ALL_ENTER_TICKET; // that key he may want to keep
    const bool isQuick = isEasy && !GuideQuestUtils::AreQuestsClose();
    // An easy run that costs nothing goes ahead of getting stronger, unless quests are close.
    // Otherwise, once the gain from using what he has reaches the limit for this category, he is
    // led away from the next run.
    const bool isStrongerFirst = !isQuick && Ways::GainOfUsing() >= Ways::PreparedFor(EnumName(_metaInfo->category));
    isEnough = !isTempting || isStrongerFirst;
    RefreshWayBack();
    // The lead to the next run uses isWorthIt, not isTempting. So with the all-enter ticket both
    // this button and the way back can be pointed out.
    _challengeGbj.back()->Get<TutorialEffectGenerator>()->SetLeads(comesFirst, canGoOn && isWorthIt && !isStrongerFirst);
    _enterPrice->Object().SetActive(static_cast<bool>(ticket));
    _enterPrice->SetInfo(ticket, 1);
    RefreshAutoChallengeTime();
}

void ContentsClearPopup::RefreshWayBack()
{
    // The way back is pointed out when there is no next run, or when this one is enough and no
    // automatic run is about to start.
    const bool isLeft = !canGoOn || (isEnough && !ContentsUtils::GetIsUseAutoChallenge(*_metaInfo));
    Object().GetInChildren<TutorialEffectGenerator>()->SetUsable(isLeft);
}

void ContentsClearPopup::RefreshAutoChallengeTime()
{
    std::string text = Text("auto_challenge");
    // The cast cuts off the fraction, so 4.9 shows as 4 and the last second as 0.
    if (ContentsUtils::GetIsUseAutoChallenge(*_metaInfo))
        text += " (" + std::to_string(static_cast<int>(std::max(_remainTime, 0.0))) + "s)";
    // Called in each frame of the countdown, but the label is touched only when the shown second
    // changes.
    if (text != _remainAutoChallengeTimeText->Text())
        _remainAutoChallengeTimeText->SetText(text);
}

static void ReopenScreen(const MetaContentsInfo* row)
{
    // If the player has already gone somewhere else, no screen is opened over it.
    if (!ContentsRuns::HasGoneElsewhere())
        ContentsRuns::ReopenScreen(row, ContentsRuns::Parting::Won).Forget();
}

void ContentsClearPopup::ReturnToRoad(std::string_view fadeDepth, Handler<> whenDark)
{
    // Set before the change begins, so that a Hide during the fade doesn't ask for a second one.
    _isChangedStage = true;
    StageManager::Instance()->ChangeCurrentStage({ .isResetDPS = true, .fadeDepth = fadeDepth, .onFadeOut = std::move(whenDark) });
}

// The road doesn't end it: whoever finds the window later and switches the next run on gets it, too.
LifeTask ContentsClearPopup::Tick(CancelToken closed)
{
    while (co_await GameTime::NextFrame(closed) == Wait::Done && !isNextRun) {
        // A countdown that has run out stays below zero and is skipped, so GoOn comes once for
        // each. The loop itself lives on until it is cancelled or a next run begins.
        if (_remainTime < 0)
            continue;
        _remainTime -= GameTime::Delta();
        RefreshAutoChallengeTime();
        if (_remainTime < 0)
            GoOn();
    }
}

void ContentsClearPopup::GoOn()
{
    // If the start succeeds, it sets _isChangedStage and the check below ends this. If it is
    // refused, the player goes back to the road instead.
    if (autoChallenge->Object().IsActive() && ContentsUtils::GetIsUseAutoChallenge(*_metaInfo))
        OnClickChallenge();
    if (_isChangedStage)
        return;
    Object().GetInChildren<TutorialEffectGenerator>()->SetUsable(true);
    // The window may be gone when the screen is dark, hence the Ref and its checks. The row is
    // captured by itself, so the dungeon's screen can be reopened even then.
    ReturnToRoad(UIUtils::DEPTH_10, [self = Ref(this), row = _metaInfo] {
        if (self && row->contentsType == WorldBoss && !IsCovered(*self)) // else he hasn't seen it yet
            PopupManager::Instance()->HidePopup(self.Get());
        ReopenScreen(row);
        if (self)
            BringToFront(*self); // until the player has seen it
    });
}

void ContentsClearPopup::OnClickChallenge()
{
    if (isNextRun)
        return;
    // A refused start leaves isNextRun false, so he can try again. The window closes only once the
    // screen is dark.
    isNextRun = ContentsChallenge::Start(*_metaInfo, [self = Ref(this)] {
        if (self)
            PopupManager::Instance()->HidePopup(self.Get());
    });
    // Adds to the flag and never clears it: after a return to the road, a refused start must not
    // make the dungeon look as if he were still in it.
    _isChangedStage |= isNextRun;
}

void ContentsClearPopup::OnClickCancelButton()
{
    // Stops the countdown first, or it could run out during the fade and start another change.
    tickCts.Cancel();
    SpecialShopUtils::CheckConditionContentsInfo(_metaInfo->dataId);
    const auto close = [self = Ref(this), row = _metaInfo] {
        if (self)
            PopupManager::Instance()->HidePopup(self.Get());
        ReopenScreen(row);
    };
    // Already on the road, it closes at once; otherwise the window stays until the screen is dark.
    if (_isChangedStage)
        close();
    else
        ReturnToRoad(UIUtils::DEPTH_40, close);
}

void ContentsClearPopup::Hide(bool isForceNotSave)
{
    CommonPopup::Hide(isForceNotSave);
    // Catches a window that is closed in some other way than by its buttons, so that the player
    // isn't left in a finished dungeon. A change that has been made or is under way is left alone,
    // and without a row there is nothing to leave.
    if (_metaInfo && !_isChangedStage && !StageManager::Instance()->IsChangingStage())
        ReturnToRoad(UIUtils::DEPTH_40, [row = _metaInfo] {
            // Closed like this, only an event's dungeon brings its screen back; after the others
            // he is simply on the road.
            if (row->category == ContentsCategory::EventCollection)
                ReopenScreen(row);
        });
}
