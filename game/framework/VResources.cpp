#include "framework/VResources.h"
#include "engine/Context.h"
#include <unordered_map>

namespace {
struct Cache {
    std::unordered_map<Name, std::shared_ptr<Asset>> dictLoadAssets;      // releasable
    std::unordered_map<Name, std::shared_ptr<Asset>> unReleaseLoadAssets; // kept
};
}

const std::shared_ptr<Asset>* VResources::Find(Name path)
{
    const Cache& cache = State<Cache>();
    if (const auto found = cache.dictLoadAssets.find(path); found != cache.dictLoadAssets.end())
        return &found->second;
    const auto kept = cache.unReleaseLoadAssets.find(path);
    return kept == cache.unReleaseLoadAssets.end() ? nullptr : &kept->second;
}

void VResources::CachingAsset(Name path, bool isUnRelease, std::shared_ptr<Asset> asset)
{
    if (!path.IsEmpty())
        (isUnRelease ? State<Cache>().unReleaseLoadAssets : State<Cache>().dictLoadAssets).try_emplace(path, std::move(asset));
}

void VResources::ReleaseAsset(Name path)
{
    if (!State<Cache>().unReleaseLoadAssets.contains(path))
        State<Cache>().dictLoadAssets.erase(path);
}
