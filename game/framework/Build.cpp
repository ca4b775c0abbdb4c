#include "framework/Build.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Log.h"
#include <algorithm>
#include <optional>

COMPONENT(BuildVerDisplay)

static std::optional<std::vector<int>> PartsOf(std::string_view version)
{
    std::vector<int> parts;
    for (std::size_t from = 0, dot = 0; dot != version.npos; from = dot + 1) {
        dot = version.find('.', from);
        if (!ReadNumber(version.substr(from, dot - from), parts.emplace_back())) {
            Log::Warning("[Build] This is no version: " + std::string(version));
            return std::nullopt;
        }
    }
    return parts;
}

// Whether `holds` is true of our parts and theirs, as many as they have.
template<class Test>
static bool Compare(std::string_view version, Test holds)
{
    if (version.empty())
        return false;
    const auto theirs = PartsOf(version);
    auto ours = PartsOf(State<BuildInfo>().BUILD_VER);
    if (!theirs || !ours)
        return false;
    ours->resize(theirs->size());
    return holds(*ours, *theirs);
}

bool Build::IsClientVersionLow(std::string_view serverVersion) { return Compare(serverVersion, std::less()); }
bool Build::IsClientVersionHigh(std::string_view serverVersion) { return Compare(serverVersion, std::greater()); }
bool Build::IsVersionHighAndEqual(std::string_view version)
{
    return Compare(version, [](const auto& ours, const auto& theirs) { return std::ranges::equal(ours, theirs, std::less_equal()); });
}

void BuildVerDisplay::OnCreated() { buildText->SetText("version. " + State<BuildInfo>().BUILD_VER); }
