#include "hud/LanguagePopup.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "network/GlobalSettingUtils.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>

using GlobalSettingUtils::languages;

POPUP(LanguagePopup)

void LanguagePopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroupLanguage->SetOnSetTab([this](const std::string& key) { ClickLanguageTab(key); });
}
void LanguagePopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    applied = LocalUtils::OnComplete([this] { SetLanguageSetting(); });
}
void LanguagePopup::OnDisabled()
{
    applied = {};
    CommonPopup::OnDisabled();
}

void LanguagePopup::Show()
{
    CommonPopup::Show();
    currentSelectLanguage = LocalUtils::CurrLanguage();
    isUnsaved = false; // by now a save has carried it, or the next will
    const auto tabs = languageTabSlotGenerator->CreateSlots<UITab>(std::size(languages));
    for (std::size_t i = 0; i < tabs.size(); i++) {
        tabs[i]->SetKey(std::string(languages[i].tabKey));
        tabs[i]->SetTitle(std::string(languages[i].nameKey));
    }
    tabGroupLanguage->InitAt(GetCurrentLanguageKey());
}

std::string LanguagePopup::GetCurrentLanguageKey() { return std::string(GlobalSettingUtils::GetCurrentLanguage().tabKey); }

void LanguagePopup::ClickLanguageTab(const std::string& key)
{
    const auto found = std::ranges::find(languages, key, &GlobalSettingUtils::Language::tabKey);
    currentSelectLanguage = found == std::end(languages) ? SystemLanguage::English : found->language;
}

void LanguagePopup::ClickConfirmButton()
{
    if (GlobalSettingUtils::GetCurrentLanguage().language == currentSelectLanguage)
        return isUnsaved ? SetLanguageSetting() : PopupManager::Instance()->HidePopup(this);
    const bool isPlaying = ServerSaveUtils::IsSaveable();
    YNPopup::CreatePopup(Text("languageChange_localId") + (isPlaying ? "\n" + Text("languageChange_closes") : ""), [language = currentSelectLanguage] {
        LocalUtils::SetLanguageType(language);
        LocalUtils::RefreshLanguage();
    }).Forget();
}

void LanguagePopup::SetLanguageSetting()
{
    if (!ServerSaveUtils::IsSaveable()) // nobody plays yet
        return PopupManager::Instance()->HidePopup(this);
    ServerSaveUtils::UpdateServerInfos("ChangeLanguage", { .onEnd = [self = Ref(this)](bool isStored) {
        if (isStored)
            return Loop::Quit();
        ToastPopup::CreatePopup("save_failed").Forget();
        if (self)
            self->isUnsaved = true; // "Change" tries once more
    } });
}
