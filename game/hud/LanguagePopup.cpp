#include "hud/LanguagePopup.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>

POPUP(LanguagePopup)

namespace {
struct Language { const char* key; SystemLanguage language; const char* title; };
constexpr Language languages[] = {
    { "한국어", SystemLanguage::Korean, "language_kr" },
    { "English", SystemLanguage::English, "language_en" },
    { "zht", SystemLanguage::ChineseTraditional, "language_zht" },
    { "zhs", SystemLanguage::ChineseSimplified, "language_zhs" },
    { "ja", SystemLanguage::Japanese, "language_ja" },
    { "vi", SystemLanguage::Vietnamese, "language_vi" },
    { "th", SystemLanguage::Thai, "language_th" },
    { "id", SystemLanguage::Indonesian, "language_in" },
};
}

void LanguagePopup::OnCreated()
{
    CommonPopup::OnCreated();
    if (tabGroupLanguage)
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
    if (!languageTabSlotGenerator || !tabGroupLanguage)
        return;
    const auto tabs = languageTabSlotGenerator->CreateSlots<UITab>(std::size(languages));
    for (std::size_t i = 0; i < tabs.size(); i++) {
        tabs[i]->SetKey(languages[i].key);
        tabs[i]->SetTitle(languages[i].title);
    }
    tabGroupLanguage->SetKey(GetCurrentLanguageKey());
    tabGroupLanguage->Init();
}

std::string LanguagePopup::GetCurrentLanguageKey()
{
    const auto found = std::ranges::find(languages, LocalUtils::CurrLanguage(), &Language::language);
    return found == std::end(languages) ? "English" : found->key;
}

void LanguagePopup::ClickLanguageTab(const std::string& key)
{
    const auto found = std::ranges::find(languages, key, &Language::key);
    currentSelectLanguage = found == std::end(languages) ? SystemLanguage::English : found->language;
}

void LanguagePopup::ClickConfirmButton()
{
    YNPopup::CreatePopup("languageChange_localId", [language = currentSelectLanguage] {
        LocalUtils::SetLanguageType(language);
        LocalUtils::RefreshLanguage();
    }).Forget();
}

void LanguagePopup::SetLanguageSetting()
{
    if (!ServerSaveUtils::IsSaveable()) // nobody plays yet
        return PopupManager::Instance()->HidePopup(this);
    ServerSaveUtils::UpdateServerInfos("ChangeLanguage", { .onEnd = [](bool isStored) {
        if (isStored)
            Loop::Quit();
        else
            ToastPopup::CreatePopup("save_failed").Forget();
    } });
}
