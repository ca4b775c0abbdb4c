#pragma once
#include "framework/PopupManager.h"

class Label;
class ProfileDisplay;
class UITabGroupBase;

// The player himself, as others see him, with all that he may wear and all that makes him strong.
class AccountInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/AccountInfoPopup" };
    static Task<Ref<AccountInfoPopup>> CreatePopup(std::string key = {}); // a tab's; empty: where it was left
    static Task<> OpenSample() { co_await PopupManager::ShowPopup<AccountInfoPopup>(std::string()); }

    void SetInfo(const std::string& key);

    void OnCreated() override;
    FIELDS(CommonPopup, profileDisplay, titleText, nicknameText, levelText, combatText, guildText, stageRankText, dragonRankText, towerRankText, tabs)

private:
    void RefreshProfile();
    void RefreshLevel();
    void RefreshCombatPoint();

    Needed<ProfileDisplay> profileDisplay;
    int shownFrameId = -1;
    Needed<Label> titleText, nicknameText, levelText, combatText, guildText, stageRankText, dragonRankText, towerRankText;
    Needed<UITabGroupBase> tabs;
};
