#pragma once
#include "engine/Json.h"
#include <concepts>
#include <map>

template<class T>
concept PreferenceValue =
    std::same_as<T, bool> || std::same_as<T, int> || std::same_as<T, std::int64_t> || std::same_as<T, float> || std::same_as<T, std::string>;

// Small values by key that outlive the program: options, seen marks, the remembered sign-in.
//     Preferences::Player().Set("BGM_SOUND", 0.5f);
//     const float volume = Preferences::Player().Get("BGM_SOUND", 1.0f);
// A change is on the disk within a second and when the program ends, and a killed program leaves the store whole.
class Preferences {
public:
    static Preferences& Player(); // emptied when the player signs out
    static Preferences& Device(); // stays then

    explicit Preferences(std::string file); // of the data folder
    Preferences(const Preferences&) = delete;

    // What is missing or of another kind reads as `otherwise`.
    template<PreferenceValue T> T Get(std::string_view key, T otherwise = {}) const;
    template<PreferenceValue T> void Set(std::string_view key, T value);
    bool Has(std::string_view key) const { return values.contains(key); }
    void Delete(std::string_view key);
    void DeleteAll();
    void Save(); // what has changed, now

private:
    friend struct PreferenceStores;
    void Change();

    std::string file;
    std::map<std::string, Json, std::less<>> values;
    double changedAt = -1; // real seconds; negative: all is written
};
