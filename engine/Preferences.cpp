#include "engine/Preferences.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Files.h"
#include "engine/KeptJson.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include <memory>
#include <utility>

struct PreferenceStores {
    std::unique_ptr<Preferences> player, device; // read at their first use

    static std::string List(std::string_view piece)
    {
        std::string lines;
        for (const Preferences* store : { &Preferences::Player(), &Preferences::Device() })
            for (const auto& [key, value] : store->values)
                if (key.find(piece) != key.npos)
                    lines += (lines.empty() ? "" : "\n") + key + " = " + value.Text();
        return lines;
    }
    static Preferences& Open(std::unique_ptr<Preferences>& store, const char* file)
    {
        if (!store)
            store = std::make_unique<Preferences>(file);
        return *store;
    }
    // Changes are collected for a moment, because writing holds up the frame.
    static void SaveOlderThan(double seconds)
    {
        const PreferenceStores& stores = State<PreferenceStores>();
        for (Preferences* store : { stores.player.get(), stores.device.get() })
            if (store && store->changedAt >= 0 && GameTime::RealSeconds() - store->changedAt >= seconds)
                store->Save();
    }
};

static const Loop::Part saveSoon{ Loop::Place::Results, [] { PreferenceStores::SaveOlderThan(Loop::IsPaused() ? 0 : 0.5); } };
static const Loop::Part saveLast{ Loop::Place::Quit, [] { PreferenceStores::SaveOlderThan(0); } };
static const DeveloperCommand list{ "preferences", "[PIECE]: the stored values whose keys contain it",
    [](const Arguments& a) { return PreferenceStores::List(a.Rest(0)); } };

Preferences& Preferences::Player() { return PreferenceStores::Open(State<PreferenceStores>().player, "preferences.json"); }
Preferences& Preferences::Device() { return PreferenceStores::Open(State<PreferenceStores>().device, "device.json"); }

Preferences::Preferences(std::string from) : file(std::move(from))
{
    const Json kept = ReadKeptJson(file);
    for (const auto& [key, value] : kept.Members())
        values.insert_or_assign(key, value);
}

template<PreferenceValue T>
T Preferences::Get(std::string_view key, T otherwise) const
{
    const auto found = values.find(key);
    if (found == values.end())
        return otherwise;
    const Json& value = found->second;
    if constexpr (std::same_as<T, bool>)
        return value.Bool(otherwise);
    else if constexpr (std::same_as<T, std::string>)
        return value.IsText() ? value.String() : otherwise;
    else if constexpr (std::same_as<T, float>)
        return static_cast<float>(value.Number(otherwise));
    else {
        const std::int64_t number = value.Integer(otherwise);
        return std::in_range<T>(number) ? static_cast<T>(number) : otherwise;
    }
}

template<PreferenceValue T>
void Preferences::Set(std::string_view key, T value)
{
    Json next(value);
    if (const auto found = values.find(key); found == values.end())
        values.emplace(key, std::move(next));
    else if (found->second == next)
        return;
    else
        found->second = std::move(next);
    Change();
}

#define VALUE(T) \
    template T Preferences::Get(std::string_view, T) const; \
    template void Preferences::Set(std::string_view, T);
VALUE(bool)
VALUE(int)
VALUE(std::int64_t)
VALUE(float)
VALUE(std::string)
#undef VALUE

void Preferences::Delete(std::string_view key)
{
    if (const auto found = values.find(key); found != values.end()) {
        values.erase(found);
        Change();
    }
}

void Preferences::DeleteAll()
{
    values.clear();
    Change();
}

void Preferences::Change()
{
    if (changedAt < 0)
        changedAt = GameTime::RealSeconds();
}

void Preferences::Save()
{
    if (changedAt < 0)
        return;
    const bool isWritten = Files::Write(file, Json(Json::Object(values.begin(), values.end())).Text());
    changedAt = isWritten ? -1 : GameTime::RealSeconds() + 10; // a full disk: again in a while
}
