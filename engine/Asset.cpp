#include "engine/Asset.h"
#include "engine/Context.h"
#include <typeindex>
#include <unordered_map>
#include <unordered_set>

namespace {
struct AssetState {
    struct Key {
        Name path;
        std::type_index kind;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const { return std::hash<Name>{}(key.path) ^ key.kind.hash_code(); }
    };
    std::unordered_map<Key, std::weak_ptr<Asset>, Hash> held;
    std::unordered_set<Name> failing;
    double delay = 0;
    bool hasStandIns = false;
};
}

void Assets::SetStandIns(bool areShown) { State<AssetState>().hasStandIns = areShown; }
bool Assets::detail::HasStandIns() { return State<AssetState>().hasStandIns; }
void Assets::SetDelay(double seconds) { State<AssetState>().delay = seconds; }
double Assets::detail::Delay() { return State<AssetState>().delay; }
bool Assets::detail::IsFailing(Name path) { return State<AssetState>().failing.contains(path); }

void Assets::SetFailing(Name path, bool isFailing)
{
    auto& failing = State<AssetState>().failing;
    if (isFailing)
        failing.insert(path);
    else
        failing.erase(path);
}

std::shared_ptr<Asset> Assets::detail::Held(Name path, const std::type_info& kind)
{
    const auto& held = State<AssetState>().held;
    const auto found = held.find({ path, kind });
    return found == held.end() ? nullptr : found->second.lock();
}

void Assets::detail::Hold(Name path, const std::type_info& kind, const std::shared_ptr<Asset>& asset)
{
    State<AssetState>().held.insert_or_assign({ path, kind }, asset);
}
