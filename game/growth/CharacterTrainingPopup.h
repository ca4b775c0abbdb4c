#pragma once
#include "engine/FeatureCalls.h"
#include "framework/PopupManager.h"
#include <array>

class CaseInitializer;
class UITabGroupBase;

NAMED_ENUM(CharacterTrainingType, Training, Tempering, Altar, Blood, Promotion, Neidan, Offering, Perk, Alchemy, Origins, Spirit)

// The pages of the growth screen. A feature names the template of its own, whose root is a CaseInitializer; a tab without a page isn't there:
//     GROWTH_PAGE(CharacterTrainingType::Neidan, NeidanCaseInitializer, "templates/mastery/NeidanPage")
using GrowthPages = FeatureCalls<CharacterTrainingType, const char*()>;
#define GROWTH_PAGE(type, Class, path)                                                     \
    static const GrowthPages::Fill page##Class{ type, +[] { return path; } };              \
    static const NeededTemplates template##Class{ [] { return std::vector{ NeededTemplate::With<Class>(path) }; } };

// Everything with which the player makes his hero stronger outside of fights. Keys are the numbers of the tabs.
class CharacterTrainingPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/growth/CharacterTrainingPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<CharacterTrainingPopup>> CreatePopup(std::string key = {});
    static Task<Ref<CharacterTrainingPopup>> CreatePopup(CharacterTrainingType type) { return CreatePopup(std::to_string(static_cast<int>(type))); }
    static Task<> OpenSample() { co_await CreatePopup(); }

    void SetInfo(const std::string& key); // empty: where the player was last
    void OnClickTab(const std::string& key);
    void RefreshLockObject();
    void OnClickCancelButton() override;

    void OnCreated() override;
    FIELDS(CommonPopup, pages, tabs, more)

private:
    LifeTask AskServer(CharacterTrainingType type);
    void ShowPage(CharacterTrainingType type);

    Needed<GameObject> pages; // takes each page when it is opened for the first time
    Needed<UITabGroupBase> tabs;
    Needed<GameObject> more;  // says that there are further tabs
    std::array<Ref<CaseInitializer>, enumCount<CharacterTrainingType>> made;
    CharacterTrainingType currentTrainingType{};
    int questions = 0; // an answer of the server counts while no other tab was chosen since
};
