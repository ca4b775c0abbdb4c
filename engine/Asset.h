#pragma once
#include "engine/Log.h"
#include "engine/Name.h"
#include "engine/Task.h"
#include <memory>
#include <stdexcept>
#include <typeinfo>

// Anything loaded by its path: picture, sound, template, figure data, plain text. Whoever uses one holds a share, and the
// memory goes with the last user. A class of assets says how it is read:
//     static std::shared_ptr<Picture> Read(Name path); // null when there is no such file
class Asset {
public:
    virtual ~Asset() = default;
};

namespace Assets {
// At once; null when missing, with one line in the log for each path. What somebody still holds is not read again.
template<class T> std::shared_ptr<T> Load(Name path);
// The same without holding up the frame; a missing asset is an error of the task.
template<class T> Task<std::shared_ptr<T>> LoadAsync(Name path);

// For trying things out.
void SetDelay(double seconds);              // of every awaited load
void SetFailing(Name path, bool isFailing); // this path can't be loaded
void SetStandIns(bool areShown);            // a missing picture is drawn as a box with its name

namespace detail {
std::shared_ptr<Asset> Held(Name path, const std::type_info& kind);
void Hold(Name path, const std::type_info& kind, const std::shared_ptr<Asset>& asset);
bool IsFailing(Name path);
bool HasStandIns();
double Delay();
}
}

template<class T>
std::shared_ptr<T> Assets::Load(Name path)
{
    if (path.IsEmpty())
        return nullptr;
    if (auto held = std::static_pointer_cast<T>(detail::Held(path, typeid(T))))
        return held;
    auto read = detail::IsFailing(path) ? nullptr : T::Read(path);
    if (!read)
        Log::ErrorOnce("[Assets] Nothing to load at " + path.Text());
    if constexpr (requires { T::StandIn(path); })
        if (!read && detail::HasStandIns())
            read = T::StandIn(path);
    if (read)
        detail::Hold(path, typeid(T), read);
    return read;
}

template<class T>
Task<std::shared_ptr<T>> Assets::LoadAsync(Name path)
{
    if (detail::Delay() > 0)
        co_await GameTime::DelayReal(detail::Delay());
    auto loaded = Load<T>(path);
    if (!loaded)
        throw std::runtime_error("Nothing to load at " + path.Text());
    co_return loaded;
}
