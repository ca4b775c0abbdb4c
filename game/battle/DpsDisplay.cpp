#include "battle/DpsDisplay.h"
#include "data/GuardianTables.h"
#include "data/ItemTables.h"
#include "data/SkillTables.h"
#include "engine/Label.h"
#include "engine/RectTransform.h"
#include "engine/Task.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UITabGroup.h"
#include "hud/GainItemDisplay.h"
#include "hud/MainUI_LeftMenuPopup.h"
#include "player/ItemUtils.h"
#include <algorithm>

COMPONENT(DpsSlot)
COMPONENT(DpsDisplay)

static constexpr double cRefreshTime = 1;
static constexpr const char* CASE_KEY_TOTAL = "Total"; // any other tab shows what each use is worth
static constexpr const char *closedIcon = "pictures/menu/stats", *openIcon = "icon/cancel#F6EEDC";

// --- a row ------------------------------------------------------------------------------------------------------------

namespace {
struct Look {
    Name back = "pictures/ui/slot-common", frame = back, icon;
    std::string nameId;
};

const MetaImageInfo* FindRow(AttackMethod attackMethod, Name dataId)
{
    switch (attackMethod) {
    case AttackMethod::ActiveSkill: return MetaInfoManager::metaSkillInfos2.Find(dataId);
    case AttackMethod::PassiveSkill: return MetaInfoManager::metaPassiveSkillInfos2.Find(dataId);
    case AttackMethod::PetAttack: return MetaInfoManager::metaPetInfos2.Find(dataId);
    default: return nullptr;
    }
}

Look LookOf(const DpsUtils::Source& source)
{
    if (source.attackMethod == AttackMethod::NormalAttack)
        return { .icon = "icon/broadsword#F6EEDC", .nameId = "normal_attack" };
    if (source.attackMethod == AttackMethod::GuardianSkill) {
        const MetaGuardianInfo* guardian = MetaInfoManager::metaGuardianInfos2.Find(source.dataId);
        return guardian ? Look{ "pictures/ui/button-round", "pictures/ui/button-round", guardian->imgPath, guardian->skillLocalId.Text() } : Look{};
    }
    Look look;
    const MetaImageInfo* row = FindRow(source.attackMethod, source.dataId);
    if (row)
        look.icon = row->imgPath, look.nameId = row->localId.Text();
    if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row ? row->rarityType : 0)))
        look.back = rarity->rarityBackImgPath, look.frame = rarity->rarityFrameImgPath;
    return look;
}

// What was still striking when the meter began anew has no use in it yet: that one counts.
double AmountOf(const CountValuePair& pair, bool isTotal) { return isTotal ? pair.value : pair.value / std::max(pair.count, 1); }
}

void DpsSlot::SetInfo(const DpsUtils::Source& source, double totalDamage, bool isTotal)
{
    const Look look = LookOf(source);
    iconBackSprite->ChangeSprite(look.back);
    iconFrameSprite->ChangeSprite(look.frame);
    iconSprite->ChangeSprite(look.icon);
    nameText->SetText(Text(look.nameId));
    const double amount = AmountOf(source.pair, isTotal);
    gaugeDisplay->SetInfo(amount, totalDamage, 0);
    damageText->SetText(NumberUtils::ComputeNumberString(amount, 2));
}

// --- the panel --------------------------------------------------------------------------------------------------------

void DpsDisplay::OnCreated()
{
    uiTabGroupBase->SetOnSetTab({ this, &DpsDisplay::ClickTabGroup });
    dpsPanelGbj->SetLocalScale({ 0, 0, 1 });
    dpsPanelGbj->SetActive(false);
    dpsDisplayBtnSpriteChanger->ChangeSprite(closedIcon);
    EventUtils::Listen(Alive(), EventName::RefreshDps, { this, &DpsDisplay::RefreshDps });
}

void DpsDisplay::OnFrame()
{
    if (isDpsPanelOpened && (refreshTime -= GameTime::Delta()) <= 0)
        RefreshSlot();
}

void DpsDisplay::OnClickDisplayButton()
{
    isDpsPanelOpened = !isDpsPanelOpened;
    if (auto* offers = PopupManager::Instance()->FindPopup<MainUI_LeftMenuPopup>())
        offers->SetCovered(isDpsPanelOpened);
    motion.Kill();
    motion = Tween::Start(Alive());
    if (isDpsPanelOpened) {
        dpsPanelGbj->SetActive(true);
        motion.Append(To::Scale(*dpsPanelGbj, 1, 0.2f, Ease::OutBack));
    } else
        motion.Append(To::Scale(*dpsPanelGbj, 0, 0.2f, Ease::InBack)).OnComplete([this] { dpsPanelGbj->SetActive(false); });
    uiTabGroupBase->Init({ .needFirstKeyInit = true });
    dpsDisplayBtnSpriteChanger->ChangeSprite(isDpsPanelOpened ? openIcon : closedIcon);
}

void DpsDisplay::OnClickDpsResetButton()
{
    DpsUtils::ResetDps();
    RefreshSlot();
}

void DpsDisplay::ClickTabGroup(const std::string&)
{
    RefreshSlot();
    ScrollRectUtils::ScrollToStart(*slotGenerator); // where the strongest stand
}

void DpsDisplay::RefreshDps()
{
    OnClickDpsResetButton();
    if (isDpsPanelOpened)
        OnClickDisplayButton();
}

void DpsDisplay::RefreshSlot()
{
    refreshTime = cRefreshTime;
    const bool isTotal = uiTabGroupBase->GetKey() == CASE_KEY_TOTAL;
    auto sources = DpsUtils::Sources();
    std::ranges::sort(sources, std::ranges::greater(), [&](const DpsUtils::Source& source) { return AmountOf(source.pair, isTotal); });
    double sum = 0;
    for (const auto& source : sources)
        sum += AmountOf(source.pair, isTotal);
    slotGenerator->Show<DpsSlot>(sources, [&](DpsSlot& slot, const DpsUtils::Source& source) { slot.SetInfo(source, sum, isTotal); });

    // As high as its rows, so that the fight stays in sight; more than seven are scrolled.
    constexpr float aroundRows = 104, rowHeight = 68;
    RectTransform& panel = *dpsPanelGbj->Rect();
    panel.SetSize({ panel.Size().x, aroundRows + rowHeight * static_cast<float>(std::clamp<std::size_t>(sources.size(), 1, 7)) });
    if (auto* gains = Object().Parent()->GetInChildren<GainItemDisplayHolder>())
        gains->StandAbove(isDpsPanelOpened ? panel.Size().y + 16 : 0);
}
