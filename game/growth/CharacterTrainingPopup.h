#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class UITabGroupBase;

NAMED_ENUM(CharacterTrainingType, Training, Tempering, Altar, Blood, Promotion, Neidan, Offering, Perk, Alchemy, Origins, Spirit)

using GrowthPages = TabPageList<CharacterTrainingType>;

// Everything with which the player makes his hero stronger outside of fights. Keys are the numbers of the tabs.
class CharacterTrainingPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/growth/CharacterTrainingPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<CharacterTrainingPopup>> CreatePopup(std::string key = {});
    static Task<Ref<CharacterTrainingPopup>> CreatePopup(CharacterTrainingType type) { return CreatePopup(std::to_string(static_cast<int>(type))); }

    void SetInfo(const std::string& key); // empty: where the player was last
    void OnClickTab(const std::string& key);
    CharacterTrainingType CurrentTrainingType() const { return currentTrainingType; }
    void RefreshLockObject();
    void OnClickCancelButton() override;

    void OnCreated() override;
    FIELDS(CommonPopup, pages, tabs)

private:
    LifeTask AskServer(CharacterTrainingType type);
    void ShowPage(CharacterTrainingType type);

    Needed<TabPages> pages;
    Needed<UITabGroupBase> tabs;
    CharacterTrainingType currentTrainingType{};
    int questions = 0; // an answer of the server counts while no other tab was chosen since
};
