#pragma once
#include "engine/Asset.h"
#include "framework/InputBlockers.h"

// Loaded assets by path, so that each is loaded once and later requests cost a look-up. A path is loaded either releasable
// or to be kept for the rest of the run. What is released here stays alive as long as somebody shows it.
class VResources {
public:
    // At once; null when missing. A failed load is remembered until the path is released.
    template<class T>
    static std::shared_ptr<T> Load(Name path, bool isUnRelease = false)
    {
        if (path.IsEmpty())
            return nullptr;
        if (const auto* cached = Find(path))
            return std::dynamic_pointer_cast<T>(*cached);
        auto loaded = Assets::Load<T>(path);
        CachingAsset(path, isUnRelease, loaded);
        return loaded;
    }
    // A failed load fails the task and is not remembered.
    template<class T>
    static Task<std::shared_ptr<T>> LoadAsync(Name path, bool isUnRelease = false)
    {
        if (path.IsEmpty())
            co_return nullptr;
        if (const auto* cached = Find(path))
            co_return std::dynamic_pointer_cast<T>(*cached);
        auto loaded = co_await Assets::LoadAsync<T>(path);
        CachingAsset(path, isUnRelease, loaded);
        co_return loaded;
    }
    // The same, with the screen blocked while it loads.
    template<class T>
    static Task<std::shared_ptr<T>> LoadWithIndicatorAsync(Name path, bool isUnRelease = false)
    {
        if (path.IsEmpty() || Find(path))
            return LoadAsync<T>(path, isUnRelease);
        return Behind(&ScreenBlockUtils::Create, &ScreenBlockUtils::Hide, [=] { return LoadAsync<T>(path, isUnRelease); });
    }

    static void CachingAsset(Name path, bool isUnRelease, std::shared_ptr<Asset> asset); // never overwrites
    static void ReleaseAsset(Name path);                                                 // a kept one stays
    static void ReleaseInstance(Name path) { ReleaseAsset(path); }

private:
    static const std::shared_ptr<Asset>* Find(Name path);
};
