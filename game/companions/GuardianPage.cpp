#include "companions/GuardianPage.h"
#include "companions/GuardianBlessPopup.h"
#include "companions/GuardianUtils.h"
#include "displays/GrowthButton.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "quests/Gains.h"
#include "quests/TutorialEffect.h"
#include "tactics/ElementSlot.h"
#include "tactics/TacticsPopup.h"

COMPONENT(GuardianCaseInitializer)
TAB_PAGE(TacticsPages, TacticsTab::Guardian, GuardianCaseInitializer, "templates/companions/GuardianPage")

static constexpr ToastPlace low{ 0, 1150 };
static Color LightOf(bool isContracted) { return isContracted ? Color() : Color(0.1f, 0.13f, 0.2f); } // a dark shape until he has given his word

void GuardianCaseInitializer::OnCreated()
{
    levelUpButton->onRaised.Add([this](double) { levelUpFx->Play(); });
    contractBtn->Object().Add<TutorialEffectGenerator>();
    blessButton->Object().Add<TutorialEffectGenerator>();
}

void GuardianCaseInitializer::OnEnabled()
{
    PresetPage::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshGuardianInfo, { this, &GuardianCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name item) { // blessings are paid with the same stones
        if (metaInfo && item == metaInfo->levelUpPriceId)
            Refresh();
    }));
}

void GuardianCaseInitializer::Open()
{
    const MetaGuardianInfo *next = GuardianUtils::FindToCall(Preset()), *worn = GuardianUtils::GetEquipMetaInfo(Preset());
    Choose(next ? *next : worn ? *worn : **MetaInfoManager::metaGuardianInfos1.begin());
}

static Growth GrowthOf(const MetaGuardianInfo& row)
{
    return { .level = static_cast<double>(GuardianUtils::GetLevel(&row)), .maxLevel = static_cast<double>(row.maxLevel), .priceId = row.levelUpPriceId };
}

void GuardianCaseInitializer::Choose(const MetaGuardianInfo& row)
{
    metaInfo = &row;
    figure->SetFigure(row.imgPathLarge);
    figure->Play("idle_01");
    Tween::KillAll(*figure); // another one's, who has just come into the light
    figure->color = LightOf(GuardianUtils::IsContracted(row.id));
    levelUpButton->SetInfo(&row,
        { .read = [&row] { return GrowthOf(row); },
            .price = [&row](double) { return GuardianUtils::GetLevelUpPriceAmount(&row); },
            .buy = [&row](double) { return GuardianUtils::AddLevel(&row); },
            .fullMessage = "max_level_msg",
            .sound = "Sfx_UI_Growth_Guardian",
            .toastPlace = low,
            .quest = makesStronger });
    Refresh();
}

void GuardianCaseInitializer::Refresh()
{
    if (!metaInfo)
        return;
    const MetaGuardianInfo* toCall = GuardianUtils::FindToCall(Preset());
    const MetaGuardianStatInfo* blessing = toCall ? nullptr : GuardianStatUtils::FindToBless(); // first: the same stones bring more there
    const MetaGuardianInfo* toBless = blessing ? GuardianUtils::FindMetaInfo(blessing->guardianDataId) : nullptr;
    levelUpButton->SetQuest(toBless ? std::nullopt : std::optional(makesStronger));
    const std::vector<const MetaGuardianInfo*> all(MetaInfoManager::metaGuardianInfos1.begin(), MetaInfoManager::metaGuardianInfos1.end());
    slots->Show<CollectSlot>(all, [this, toCall, toBless](CollectSlot& slot, const MetaGuardianInfo* row) {
        slot.Show({ .picture = row->imgPath,
            .rarity = static_cast<RarityType>(row->rarityType),
            .isOwned = GuardianUtils::IsContracted(row->id),
            .level = static_cast<double>(GuardianUtils::GetLevel(row)),
            .canAwaken = GuardianUtils::CanLevelUp(row) == GuardianUtils::Check::Allowed,
            .isUsed = GuardianUtils::IsEquipped(row, Preset()) });
        slot.SetFocus(row == metaInfo);
        slot.Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, row == (toCall ? toCall : toBless) && row != metaInfo);
        slot.onClick.Clear();
        slot.onClick.Add([this, row] { Choose(*row); });
    });

    const bool isContracted = GuardianUtils::IsContracted(metaInfo->id);
    purse->SetInfo(metaInfo->levelUpPriceId);
    guardianNameText->SetText(Text(metaInfo->localId));
    elementSlotGenerator->Show<ElementSlot>(metaInfo->elementTypes, [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });
    skillIcon->SetPicture(metaInfo->imgPath);
    skillNameText->SetText(Text(metaInfo->skillLocalId));
    skillLevelText->SetText("Lv." + std::to_string(GuardianUtils::GetLevel(metaInfo)));
    skillDescText->SetText(GuardianUtils::GetSkillDescText(metaInfo));
    ownObject->SetActive(isContracted);
    notOwnObject->SetActive(!isContracted);
    contractPriceDisplay->SetInfo(metaInfo->contractPriceId, metaInfo->contractPriceAmount);
    contractBtn->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, metaInfo == (toCall ? toCall : toBless));
    equipButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, metaInfo == toCall);
    blessButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, metaInfo == toBless);
    equipText->SetText(Text(GuardianUtils::IsEquipped(metaInfo, Preset()) ? "ui_unequip" : "ui_equip"));
}

// --- what the player does ---------------------------------------------------------------------------------------------

void GuardianCaseInitializer::OnClickContractBtn()
{
    const MetaGuardianInfo& row = *metaInfo;
    if (GuardianUtils::CanContract(&row) == GuardianUtils::Check::Lacking)
        return ToastPopupWithImage::CreatePopupWithLackMsg(row.contractPriceId, { low }).Forget();
    AskForContract().Forget();
}

LifeTask GuardianCaseInitializer::AskForContract()
{
    const MetaGuardianInfo& row = *metaInfo;
    const std::string question = Format(Text("guardian_contract_confirm"), FormatNumber(row.contractPriceAmount, "N0"), Text(row.localId));
    const Ref<YNPopup> popup = co_await YNPopup::CreatePopup(
        question,
        [self = Ref(this), &row] {
            GuardianUtils::Contract(&row);
            if (!self || !GuardianUtils::IsContracted(row.id))
                return;
            self->contractFx->Play();
            constexpr float seconds = 0.8f;
            Tween::Start(self->Shown()).Append(To::Color(*self->figure, LightOf(true), seconds));
        },
        &Gains::RefuseGuardian);
    if (popup)
        popup->SetTopItemDisplay(row.contractPriceId);
}

void GuardianCaseInitializer::OnClickEquipBtn()
{
    const bool isWorn = GuardianUtils::IsEquipped(metaInfo, Preset());
    if (isWorn)
        GuardianUtils::Unequip(Preset());
    else
        GuardianUtils::Equip(metaInfo, Preset());
    const std::string told = Format(Text(isWorn ? "guardian_unequip_toast_msg" : "guardian_equip_toast_msg"), Text(metaInfo->localId));
    ToastPopup::CreatePopup(told, { .place = low, .isDone = true }).Forget();
}

void GuardianCaseInitializer::OnClickBlessBtn() { GuardianBlessInfoPopup::CreatePopup(*metaInfo).Forget(); }
