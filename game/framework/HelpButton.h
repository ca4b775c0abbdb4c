#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Fields.h"
#include "engine/GameObject.h"

inline FeatureCall<void(Name helpType, bool isFirst)> createHelpPopup{ "createHelpPopup" };

NAMED_ENUM(HelpType, Guild, GuildRaid)

// Opens the page of the manual that belongs to its screen.
class HelpButton : public Component {
public:
    void ClickButton() { createHelpPopup(Name(EnumName(helpType)), false); }
    FIELDS(Component, helpType)
    OPERATIONS(HelpButton, Component, ClickButton)

private:
    HelpType helpType{};
};
