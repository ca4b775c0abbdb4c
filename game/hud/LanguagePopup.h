#pragma once
#include "engine/Device.h"
#include "framework/PopupManager.h"

class SlotGenerator;
class UITabGroupBase;

// The game's languages. For a player who has signed in, the choice is saved and the game ends, so that the next start speaks
// it throughout.
class LanguagePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/LanguagePopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<LanguagePopup>> CreatePopup() { return PopupManager::CreatePopup<LanguagePopup>(); }

    void Show() override;
    void ClickLanguageTab(const std::string& key);
    void ClickConfirmButton();
    static std::string GetCurrentLanguageKey();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, tabGroupLanguage, languageTabSlotGenerator)
    OPERATIONS(LanguagePopup, CommonPopup, ClickConfirmButton)

private:
    void SetLanguageSetting();

    Needed<UITabGroupBase> tabGroupLanguage;
    Needed<SlotGenerator> languageTabSlotGenerator;
    SystemLanguage currentSelectLanguage = SystemLanguage::English; // not yet applied
    bool isUnsaved = false;                                         // the language is in force, and the game should have ended
    Subscription applied;
};
