#include "summons/SummonResultPopup.h"
#include "data/GlobalValueUtils.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/HastyTaps.h"
#include "framework/LocalUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "framework/UIToggle.h"
#include "framework/Windows.h"
#include "player/ItemUtils.h"
#include "summons/SummonButton.h"
#include "summons/SummonSlot.h"
#include "tactics/TacticsInfoPopup.h"
#include <algorithm>

COMPONENT(SummonResultSlot)
POPUP(SummonResultPopup)

// --- a piece ----------------------------------------------------------------------------------------------------------

void SummonResultSlot::Await(const ItemAmount& piece, bool isCounted)
{
    SetInfo(piece.itemId, isCounted ? piece.amount : 0);
    Motion().Await(ItemUtils::GetItemRarityType(piece.itemId));
}

// --- summoning on -----------------------------------------------------------------------------------------------------

Task<> SummonResultPopup::Summon(AnySummon summon, int count)
{
    const Ref<SummonResultPopup> open = PopupManager::Instance()->FindPopup<SummonResultPopup>();
    if (::Summon::IsUnderWay() || (open && open->Object().IsActive() && GameTime::RealSeconds() - open->filledAt < secondsToSee))
        co_return; // a double tap, which would pay again
    if (open)
        open->autoSummonCTS.Renew();
    std::optional<SummonResult> result = co_await ::Summon::Start(summon, count);
    if (result)
        co_await PopupManager::ShowPopup<SummonResultPopup>(summon, std::move(*result));
    else if (open)
        open->StopAuto();
}

void SummonResultPopup::StopAuto()
{
    autoSummonCTS.Renew();
    rim.Kill();
    for (std::size_t size = 0; size < autoToggles.size(); size++) {
        autoToggles[size]->SetIsOn(false);
        autoRims[size]->fillAmount = 0;
    }
    State<GlobalValues>()._isAutoSummon = false;
}

void SummonResultPopup::OnClickAutoSummonToggle(UIToggle& toggle)
{
    const bool isOn = toggle.IsOn();
    StopAuto();
    toggle.SetIsOn(isOn);
    if (isOn)
        RepeatLater(toggle.Index);
}

LifeTask SummonResultPopup::RepeatLater(int size)
{
    State<GlobalValues>()._isAutoSummon = true;
    Image& filling = *autoRims[static_cast<std::size_t>(size)];
    filling.fillAmount = 0;
    rim = Tween::Start(Shown()).Append(To::Field<&Image::fillAmount>(filling, 1.0f, AUTO_SUMMON_INTERVAL, Ease::Linear));
    if (co_await GameTime::Delay(AUTO_SUMMON_INTERVAL, autoSummonCTS.Token()) == Wait::Done)
        Summon(summon, summon->Counts()[static_cast<std::size_t>(size) + 1]).Forget();
}

// --- what came --------------------------------------------------------------------------------------------------------

Task<> SummonResultPopup::OpenSample()
{
    SummonResult sample{ .mileage = 30 };
    for (int i = 0; i < 30; i++)
        sample.pieces.push_back({ "weapon_" + std::to_string(i == 22 ? 29 : 5 + i * 7 % 18), 1 });
    co_await PopupManager::ShowPopup<SummonResultPopup>(Summons::Of(EquipType::Weapon), sample);
}

void SummonResultPopup::OnCreated()
{
    CommonPopup::OnCreated();
    for (std::size_t size = 0; size < autoToggles.size(); size++)
        autoToggles[size]->Init(static_cast<int>(size), { this, &SummonResultPopup::OnClickAutoSummonToggle });
    StopAuto();
}

void SummonResultPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::PopupShow, Handler<CommonPopup&>([this](CommonPopup& popup) {
        if (IsMessage(popup)) // he is to know it before he spends more
            StopAuto();
    }));
}

void SummonResultPopup::OnDisabled() { StopAuto(); }

// While pieces still come it ends only what goes on by itself: else that would never let anybody out.
void SummonResultPopup::OnClickCancelButton()
{
    if (!isPlayingSummon)
        return CommonPopup::OnClickCancelButton();
    StopAuto();
    closeButton->SetEnable(false);
}

void SummonResultPopup::SetInfo(AnySummon next, SummonResult result)
{
    PopupManager::Instance()->HidePopup<TacticsSimpleInfoPopup>(); // of a piece that came before: it would wait behind this one
    filledAt = GameTime::RealSeconds();
    revealCTS.Renew();
    autoSummonCTS.Renew();
    summon = std::move(next);
    titleText->SetText(summon->Title());
    const SummonGauge gauge = summon->Gauge();
    ShowSummonGauge(gauge, *levelTag, *levelText, *expGauge, *expText);
    expDescText->SetText(gauge.text);
    ticketDisplay->SetInfo(summon->TicketId());
    mileageDisplay->Object().SetActive(result.mileage > 0);
    mileageDisplay->SetInfo(ItemUtils::ITEM_ID_FREE_MILEAGE, result.mileage);

    const auto counts = summon->Counts();
    for (std::size_t size = 0; size < summonButtons.size(); size++)
        summonButtons[size]->SetInfo(summon, counts[size]);
    for (std::size_t size = 0; size < autoToggles.size(); size++) {
        const bool isOffered = summon->IsOffered(counts[size + 1]);
        autoToggles[size]->Object().SetActive(isOffered);
        autoTexts[size]->SetText(Format(Text("autoSummonCount"), counts[size + 1]));
        if (!autoToggles[size]->IsOn())
            continue;
        // What tickets pay ends with them, and never goes on for diamonds.
        if (!isOffered || (result.isPaidWithTickets && !ItemUtils::HasItem(summon->TicketId(), counts[size + 1])))
            StopAuto();
        else
            RepeatLater(static_cast<int>(size));
    }

    const bool isPacked = result.pieces.size() > PACK_AMOUNT || std::ranges::any_of(result.pieces, [](const ItemAmount& piece) { return piece.amount > 1; });
    if (isPacked)
        for (const ItemAmount& piece : std::exchange(result.pieces, {}))
            AddAmount(result.pieces, piece);
    const auto places = slots->CreateSlots<SummonResultSlot>(result.pieces.size());
    for (std::size_t i = 0; i < places.size(); i++)
        places[i]->Await(result.pieces[i], isPacked);
    ScrollRectUtils::ScrollToStart(*slots);
    Reveal(places);
}

LifeTask SummonResultPopup::Reveal(std::vector<SummonResultSlot*> pieces)
{
    constexpr double usualSeconds = 0.5, firstSeconds = 1.4, usualBeat = 0.031, allSeconds = 1;
    const bool isFirst = GreatMoment::Meet("summon");
    const CancelToken token = revealCTS.Token(); // another result takes this one's place, and only that one ends the playing
    isPlayingSummon = true;
    closeButton->SetEnable(State<GlobalValues>()._isAutoSummon);
    Get<GreatMoment>()->Clear();
    bud->SetActive(true);
    bestObject->SetActive(false);
    SoundManager::PlayUI("Sfx_UI_Summon_Start");
    if (co_await GameTime::Delay(usualSeconds, token) == Wait::Cancelled)
        co_return;
    if (isFirst) { // the bud takes its time
        Get<GreatMoment>()->Play(RarityType::Legend);
        SoundManager::PlayUI("Sfx_UI_Summon_Omen");
        if (co_await GameTime::Delay(firstSeconds - usualSeconds, token) == Wait::Cancelled)
            co_return;
    }
    bud->SetActive(false);

    const double beat = std::min(usualBeat, allSeconds / static_cast<double>(std::max<std::size_t>(pieces.size(), 1)));
    double due = GameTime::RealSeconds();
    const auto pause = [&](double seconds) { // counted from the start: each alone would last until the next frame
        due += seconds;
        return GameTime::DelayReal(due - GameTime::RealSeconds(), token);
    };
    const SummonResultSlot* best = nullptr;
    for (SummonResultSlot* piece : pieces) {
        // Summons that go on by themselves leave time for all pieces, but not for waiting: the best may be the last.
        const bool isHurried = State<GlobalValues>()._isAutoSummon, isGreat = piece->Rarity() >= summon->kind.greatFrom;
        if (isGreat && !isHurried) {
            piece->Motion().Announce();
            if (co_await pause(GreatMoment::omenSeconds) == Wait::Cancelled)
                co_return;
        }
        piece->Motion().Reveal();
        ScrollRectUtils::ScrollToCenter_Vertical(slots->Object().GetInParents<ScrollView>(), piece->Object().Rect());
        const auto worth = [](const auto& one) { return std::pair(one->Rarity(), ItemUtils::FindImageInfo(one->ItemId())->id); };
        if (!best || worth(piece) > worth(best))
            ShowBest(*(best = piece));
        if (isGreat)
            Get<GreatMoment>()->Play(piece->Rarity());
        if (co_await pause(piece->Rarity() == RarityType::Myth && !isHurried ? GreatMoment::mythSeconds : beat) == Wait::Cancelled)
            co_return;
    }
    isPlayingSummon = false;
    closeButton->SetEnable(true);
}

void SummonResultPopup::ShowBest(const SummonResultSlot& piece)
{
    bestObject->SetActive(true);
    bestSlot->SetInfo(piece.ItemId());
    UIUtils::Jump(bestSlot->Object());
    nameText->SetText(ItemUtils::GetItemName(piece.ItemId()));
    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, piece.Rarity());
    rarityText->SetText(rarity ? Text(rarity->rarityNameId) : "");
    nameText->color = rarity ? Color(rarity->rarityTextColor) : Color(); // paler than its slot
}
