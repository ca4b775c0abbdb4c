#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class UITabGroupBase;

NAMED_ENUM(CharacterTrainingType, Training, Tempering, Altar, Blood, Promotion, Neidan, Offering, Perk, Alchemy, Origins, Spirit)

// Of its tab: the number.
constexpr const char* KeyOf(CharacterTrainingType type)
{
    constexpr const char* keys[] = { "0", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10" };
    static_assert(std::size(keys) == enumCount<CharacterTrainingType>);
    return keys[static_cast<int>(type)];
}

using GrowthPages = TabPageList<CharacterTrainingType>;

// Everything with which the player makes his hero stronger outside of fights.
class CharacterTrainingPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/growth/CharacterTrainingPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<CharacterTrainingPopup>> CreatePopup(std::string key = {});
    static Task<Ref<CharacterTrainingPopup>> CreatePopup(CharacterTrainingType type) { return CreatePopup(KeyOf(type)); }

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
    CharacterTrainingType currentTrainingType{}; // whose page is shown
    int questions = 0;                           // an answer of the server counts while no other tab was chosen since
};
