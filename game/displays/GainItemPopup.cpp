#include "displays/GainItemPopup.h"
#include "engine/Drawing.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/HastyTaps.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "framework/Windows.h"
#include "player/ItemUtils.h"
#include <algorithm>

COMPONENT(GainItemSlot)
POPUP(GainItemPopup)

// --- a slot ----------------------------------------------------------------------------------------------------------

void GainItemSlot::OnSetUp()
{
    BuyItemSlot::OnSetUp();
    if (!canvasGroup)
        canvasGroup = &Object().GetOrAdd<GroupAlpha>();
}

void GainItemSlot::Invisible() { canvasGroup->alpha = 0; }

void GainItemSlot::Reveal()
{
    gainItemSequence.Kill();
    gainItemSequence = Tween::Start(Shown()).Append(To::Alpha(*canvasGroup, 1, 0.2f)).Interval(0.05f);
    holderTransform->SetLocalScale({ holderStartScale, holderStartScale, holderStartScale });
    gainItemSequence.Join(To::Scale(*holderTransform, holderLastScale, 0.15f, Ease::OutCubic));
}

void GainItemSlot::RestartEffects()
{
    for (const auto& effect : fxArray)
        if (effect)
            effect->Restart();
}

void GainItemSlot::PlayTween()
{
    Reveal();
    rarityType = ItemUtils::GetItemRarityType(itemId);
    switchFX->SetCase(EnumName(rarityType));
    RestartEffects();
}

void GainItemSlot::PlayTween(int index)
{
    if (fxArray.empty())
        return;
    if (const auto& effect = fxArray[std::clamp<int>(index, 0, fxArray.size() - 1)])
        effect->Object().SetActive(true);
    Reveal();
    RestartEffects();
}

void GainItemSlot::PlaySound() const { SoundManager::PlayUI(rarityType < RarityType::Epic ? "Sfx_UI_GainSlot_Tier_0" : "Sfx_UI_GainSlot_Tier_5"); }

void GainItemSlot::OnDisabled() { switchFX->SetChildDisable(); }

Task<> GainItemSlot::RevealOneByOne(std::vector<Ref<GainItemSlot>> slots, CancelToken token)
{
    for (const auto& slot : slots) {
        if (!slot)
            co_return;
        slot->PlayTween();
        slot->PlaySound();
        const RarityType rarity = slot->Rarity();
        const double seconds = rarity == RarityType::Myth ? 0.3 : rarity == RarityType::Legend ? 0.2 : rarity == RarityType::Epic ? 0.15 : 0.05;
        if (co_await GameTime::Delay(seconds, token) == Wait::Cancelled)
            co_return;
    }
}

// --- all of them ------------------------------------------------------------------------------------------------------

static bool IsUsual(const ItemAmounts& items)
{
    constexpr std::size_t few = 5;
    return items.size() <= few
        && std::ranges::all_of(items, [](const ItemAmount& item) { return ItemUtils::GetItemRarityType(item.itemId) < RarityType::Epic; });
}

// Known before it shows: who hears of its opening asks whether it passes by.
struct NextReward {
    bool isUsual = false;
};

Task<Ref<GainItemPopup>> GainItemPopup::CreatePopup(ItemAmounts itemInfos, Options options)
{
    std::erase_if(itemInfos, [](const ItemAmount& item) { return !ItemUtils::IsKept(item.itemId); });
    if (itemInfos.empty())
        co_return nullptr;
    if (options.merge)
        for (const ItemAmount& item : std::exchange(itemInfos, {}))
            AddAmount(itemInfos, item);
    State<NextReward>().isUsual = IsUsual(itemInfos);
    const Ref<GainItemPopup> popup = co_await PopupManager::CreatePopup<GainItemPopup>(options.depthTag);
    if (popup)
        popup->SetInfo(std::move(itemInfos), std::move(options.onClickCancel));
    co_return popup;
}

Task<> GainItemPopup::OpenSample()
{
    co_await CreatePopup({ { "item_gold", 123400 }, { "item_dia", 800 }, { "item_enhanceStone", 34 }, { "weapon_29", 1 }, { "activeSkill_20", 2 },
        { "item_gold", 60000 }, { "pet_1", 1 } });
}

void GainItemPopup::Show()
{
    window->SetActive(!State<NextReward>().isUsual);
    line->SetActive(State<NextReward>().isUsual);
    CommonPopup::Show();
    SoundManager::PlayUI("Sfx_UI_GainItemPopup");
}

void GainItemPopup::SetInfo(ItemAmounts items, Handler<> onClickCancel)
{
    SetOnCancel(std::move(onClickCancel));
    const bool isPassing = line->IsActiveSelf(), isAlone = items.size() == 1;
    seenAt = GameTime::RealSeconds() + secondsToSee;
    passesAt = GameTime::RealSeconds() + 2;
    if (!isPassing)
        gainItemParticle->Restart();
    const float scale = isAlone && !isPassing ? 1.6f : 1.0f;
    SlotGenerator& generator = isPassing ? *lineSlots : *slotGenerator;
    const auto slots = generator.CreateSlots<GainItemSlot>(items.size());
    for (std::size_t i = 0; i < slots.size(); i++) {
        slots[i]->SetInfo(items[i].itemId, items[i].amount);
        slots[i]->Object().SetLocalScale({ scale, scale, 1 });
        slots[i]->Invisible();
    }
    for (const auto& name : nameText) {
        name->Object().SetActive(isAlone);
        name->SetText(ItemUtils::GetItemName(items.front().itemId));
    }
    UIUtils::Refresh(generator.Object());
    ScrollRectUtils::ScrollToStart(generator);
    gainItemCTS.Renew(); // another reward replaces the slots
    GainItemSlot::RevealOneByOne({ slots.begin(), slots.end() }, gainItemCTS.Token()).Forget();
}

static const Fill passing{ passesBy,
    +[](const CommonPopup& popup) {
        return popup.KindName() == "GainItemPopup" && popup.Object().FindChild("line")->IsActiveSelf(); // also while it goes
    } };

void GainItemPopup::OnFrame()
{
    if (!line->IsActive())
        return;
    const double now = GameTime::RealSeconds();
    if (!Input::IsPointerDown()) {
        if (now >= passesAt)
            OnClickCancelButton();
    } else if (const Graphic* touched = Drawing::Touched(Input::PointerPixels())) {
        if (touched->Object().IsBelow(*line))
            passesAt = now + 4; // he asks what it is
        else if (now >= seenAt) // before, he taps twice at what brought it
            passesAt = seenAt;  // he goes on: what he touches comes before what follows here
    }
}
