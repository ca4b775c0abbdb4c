#include "equipment/EquipmentPopup.h"
#include "equipment/ArtifactEquipInfoPopup.h"
#include "equipment/ArtifactMakePanel.h"
#include "equipment/EquipInitializer.h"
#include "equipment/EquipUtils.h"
#include "framework/EventUtils.h"
#include "framework/TabPages.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "player/ContentsLockUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/SpecialShopUtils.h"

POPUP(EquipmentPopup)

static constexpr const char* equipmentPage = "templates/equipment/EquipmentPage";
static constexpr const char* artifactPage = "templates/equipment/ArtifactPage";
static const NeededTemplates templates{ [] {
    return std::vector{ NeededTemplate::With<EquipInitializer>(equipmentPage), NeededTemplate::With<ArtifactInitializer>(artifactPage) };
} };

static Name LockOf(const std::string& key)
{
    const auto type = EnumFromName<EquipType>(key);
    return type ? EquipUtils::Kind(*type).lockId : "Equipment_Artifact";
}

Task<Ref<EquipmentPopup>> EquipmentPopup::CreatePopup(std::string key) { return PopupManager::ShowPopup<EquipmentPopup>(std::move(key)); }

void EquipmentPopup::OnCreated()
{
    CommonPopup::OnCreated();
    categoryTabGroup->SetOnSetTab({ this, &EquipmentPopup::ClickCategoryTab });
    TutorialEffectGenerator::LeadToTabs(*categoryTabGroup, "EquipmentPopup");
    categoryTabGroup->SetCallbackDisableTab(
        [](const std::string& key) { ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(LockOf(key)), { ToastPlace::underTitle }).Forget(); });
    EventUtils::Listen(Alive(), EventName::RefreshGuideQuest, { this, &EquipmentPopup::RefreshLockObject });
}

void EquipmentPopup::SetInfo(const std::string& key)
{
    RefreshLockObject();
    categoryTabGroup->InitAt(key);
}

void EquipmentPopup::RefreshLockObject()
{
    for (const auto& tab : categoryTabGroup->Tabs()) {
        const Name lock = LockOf(tab->GetKey());
        const bool isOpen = !lock || ContentsLockUtils::CanEnterContents(lock);
        tab->SetVisible(isOpen || !ContentsLockUtils::IsLockTypeHide(lock));
        categoryTabGroup->SetDisableKey(tab->GetKey(), !isOpen);
    }
}

void EquipmentPopup::ClickCategoryTab(const std::string& key)
{
    beforeCategory = key;
    pages->Show(key == CASE_KEY_ARTIFACT ? artifactPage : equipmentPage, key);
    if (key == CASE_KEY_ARTIFACT) {
        ServerSaveUtils::UpdateServerInfos("Artifact"); // as if he closed the equipment
        ShowWornArtifacts(this).Forget();
    } else
        PopupManager::Instance()->HidePopup<ArtifactEquipInfoPopup>({ .isForceNotSave = true });
}

// The player may have gone on before it is there.
Task<> EquipmentPopup::ShowWornArtifacts(Ref<EquipmentPopup> self)
{
    const Ref<ArtifactEquipInfoPopup> worn = co_await ArtifactEquipInfoPopup::CreatePopup();
    if (worn)
        worn->Object().MoveToFirst(); // a part of the page, below all that opens over it
    if (!self || !self->IsActive() || self->beforeCategory != CASE_KEY_ARTIFACT)
        PopupManager::Instance()->HidePopup<ArtifactEquipInfoPopup>({ .isForceNotSave = true });
}

void EquipmentPopup::OnDisabled()
{
    if (auto* popups = PopupManager::Instance())
        popups->HidePopup<ArtifactEquipInfoPopup>({ .isForceNotSave = true });
}

void EquipmentPopup::OnClickCancelButton()
{
    SpecialShopUtils::CheckConditionPopupCloseChance();
    CommonPopup::OnClickCancelButton();
}
