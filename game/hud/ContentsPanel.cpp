#include "hud/ContentsPanel.h"
#include "battle/EnemyGenerator.h"
#include "battle/StageManager.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "framework/ConfirmPopup.h"
#include "framework/GaugeDisplay.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "player/ItemUtils.h"
#include <algorithm>

COMPONENT(FightGauge)
POPUP(MainUI_ContentsInfoPopup)
POPUP(MainUI_ContentsAbyssInfoPopup)
POPUP(MainUI_ContentsDragonPlaceInfoPopup)

static constexpr float followSeconds = 0.65f;

// --- a gauge ----------------------------------------------------------------------------------------------------------

static float Share(double current, double max) { return max > 0 ? static_cast<float>(std::clamp(current / max, 0.0, 1.0)) : 0; }

void FightGauge::ShowProgress(double current, double max)
{
    shownCurrent = current;
    shownMax = max;
    _progressGauge->SetInfo(current, max, 0);
    followed = Share(current, max);
    following.Kill();
    if (percentText)
        percentText->SetText(FormatNumber(followed * 100, "F0") + "%");
    if (auto* one = Get<GroupAlpha>()) // of several, who is beaten steps back
        one->alpha = followed > 0 ? 1 : 0.55f;
}

void FightGauge::Init(double current, double max)
{
    ShowProgress(current, max);
    _followGauge->SetValue(followed);
}

void FightGauge::Refresh(double current, double max)
{
    if (current == shownCurrent && max == shownMax) // told in each frame
        return;
    if (shownMax == unknown)
        return Init(current, max);
    if (max != shownMax && shownMax > 0)
        Leap();
    ShowProgress(current, max);
    if (followed < _followGauge->Value())
        following = Tween::Start(Shown()).Append(To::Value(*_followGauge, followed, followSeconds));
    else
        _followGauge->SetValue(followed);
}

// The next level has been reached.
void FightGauge::Leap()
{
    GameObject& level = _gaugeDescText->Object();
    level.SetLocalScale({ 1.2f, 1.2f, 1 }); // no further than its frame
    leap.Kill();
    leap = Tween::Start(Alive()).Append(To::Scale(level, 1, 0.4f));
}

void FightGauge::SetDesc(const std::string& desc)
{
    if (_gaugeDescText->Text() != desc)
        _gaugeDescText->SetText(desc);
}

// --- the panel --------------------------------------------------------------------------------------------------------

void ContentsPanel::SetInfo(std::string contentsName)
{
    name = std::move(contentsName);
    _contentsNameGbj->SetActive(!name.empty());
    _contentsNameText->SetText(name);
}

void ContentsPanel::SetStage(const std::string& stage) { _contentsNameText->SetText(name + "  " + stage); }

void ContentsPanel::SetGaugeDesc(int index, const std::string& desc)
{
    if (FightGauge* gauge = GaugeAt(index))
        gauge->SetDesc(desc);
}
void ContentsPanel::InitProcessGauge(int index, double current, double max)
{
    if (FightGauge* gauge = GaugeAt(index))
        gauge->Init(current, max);
}
void ContentsPanel::RefreshProcessGauge(int index, double current, double max)
{
    if (FightGauge* gauge = GaugeAt(index))
        gauge->Refresh(current, max);
}

void ContentsPanel::RefreshRemainTime(float remainTime, float maxTime)
{
    _remainTimeSlider->SetValue(maxTime > 0.001f ? remainTime / maxTime : 0);
    _remainTimeText->SetText(FormatNumber(remainTime, "0.#"));
    constexpr float lastSeconds = 10;
    constexpr Color gold(0.96f, 0.75f, 0.21f), red(0.89f, 0.27f, 0.18f), paleRed(1, 0.6f, 0.51f);
    const bool isLate = remainTime < lastSeconds;
    _remainTimeSlider->fill->Get<Image>()->color = isLate ? red : gold;
    _remainTimeText->color = isLate ? paleRed : Color();
}

static bool CanRetreat()
{
    const StageManager& stages = *StageManager::Instance();
    return stages.CurrentStageType() == StageManager::Type::Contents && stages.CurEnemyGenerator() && stages.CanRetreat() && !stages.IsChangingStage();
}

// A fight that ends meanwhile takes the question with it: its result is what the player sees next.
Task<> ContentsPanel::AskToRetreat()
{
    if (!CanRetreat())
        co_return;
    const char* text = StageManager::Instance()->CurEnemyGenerator()->LosesByRetreat() ? "retreat_confirm_reached" : "retreat_confirm";
    const Ref<YNPopup> question = co_await YNPopup::CreatePopup(text, [] {
        if (CanRetreat())
            StageManager::Instance()->CurEnemyGenerator()->Retreat();
    });
    co_await GameTime::Until([question] { return !question || !question->Object().IsActive() || !CanRetreat(); });
    PopupManager::Instance()->HidePopup(question.Get());
}

void ContentsPanel::OnClickRetreat()
{
    StageManager* stages = StageManager::Instance();
    EnemyGenerator* fight = stages->CurEnemyGenerator();
    if (!fight || !stages->CanRetreat())
        return;
    if (fight->LosesByRetreat())
        AskToRetreat().Forget();
    else
        fight->Retreat();
}

void MainUI_ContentsInfoPopup::SetInfo(std::string contentsName, const ItemAmounts& rewards)
{
    ContentsPanel::SetInfo(std::move(contentsName));
    rewardGbj->SetActive(!rewards.empty());
    rewardGenerator->Show<PriceDisplay>(
        rewards, [](PriceDisplay& slot, const ItemAmount& reward) { slot.SetInfo(reward.itemId, ItemUtils::WithGainRate(reward.itemId, reward.amount)); });
}

void MainUI_ContentsDragonPlaceInfoPopup::ShowDamage(double dealt, bool isNewRecord)
{
    if (isNewRecord != _newRecordGbj->IsActive())
        _newRecordGbj->SetActive(isNewRecord); // its template lets it pop
    if (dealt != std::exchange(shownDamage, dealt))
        _dealText->SetText(NumberUtils::ComputeNumberString(dealt, 2));
}
