#pragma once
#include "engine/Device.h"
#include "engine/GameObject.h"

class Label;

struct BuildInfo {
    std::string BUILD_VER = Device::Version();
    std::string cachedServerVersion; // as the server last told it for this platform
};

// This program's version, State<BuildInfo>().BUILD_VER, beside those that the server and the tables name: "1.2.10". Parts that
// one of them lacks count as 0 in ours and aren't looked at in theirs. A text that is no version is logged and compares false,
// an empty one compares false.
namespace Build {
bool IsClientVersionLow(std::string_view serverVersion);
bool IsClientVersionHigh(std::string_view serverVersion);
// Part by part and not as a whole: 1.2.0 fails beside our 1.1.5, because of its last part.
bool IsVersionHighAndEqual(std::string_view version);
}

// Shows the version on a label.
class BuildVerDisplay : public Component {
public:
    void OnCreated() override;
    FIELDS(Component, buildText)

private:
    Needed<Label> buildText;
};
