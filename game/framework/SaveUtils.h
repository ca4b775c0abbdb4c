#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Preferences.h"

inline FeatureCall<std::string()> currentPlayerId{ "currentPlayerId" }; // of the player who is signed in; empty before

// What is kept on this device and never goes to the server. A key always has the same type:
//     SaveUtils::GetPrefixPlayerId(SaveUtils::CAM_SHAKE_ON_KEY, true)
namespace SaveUtils {
inline constexpr std::string_view
    NEW_NOTICE_KEY = "NewNoticeKey_1",
    PUSH_KEY = "PushOnKey", PUSH_FIRST_KEY = "PushFirstKey_1", PUSH_TOPIC_KEY = "PushTopicKey", CAM_SHAKE_ON_KEY = "CamShakeOnKey",
    DAMAGE_TEXT_ON_KEY = "DamageTextOnKey", AUTO_SLEEP_ON_KEY = "AutoSleepOnKey", STAGE_DOWN_ON_KEY = "StageDownOnKey",
    SIMPLE_EFFECT_ON_KEY = "SkillEffectOnKey", ZOOM_DEPTH_KEY = "ZoomDepthOnKey", EVENT_SUMMON_ALARM_KEY = "EventSummonAlarmKey",
    EVENT_PRODUCT_ALARM_KEY = "EventProductAlarmKey";

template<PreferenceValue T> T Get(std::string_view key, T otherwise) { return Preferences::Player().Get(key, std::move(otherwise)); }
template<PreferenceValue T> void Set(std::string_view key, T value) { Preferences::Player().Set(key, std::move(value)); }

// The same for each player of this device apart.
inline std::string PlayerKey(std::string_view key) { return currentPlayerId().append(key); }
template<PreferenceValue T> T GetPrefixPlayerId(std::string_view key, T otherwise) { return Get(PlayerKey(key), std::move(otherwise)); }
template<PreferenceValue T> void SetPrefixPlayerId(std::string_view key, T value) { Set(PlayerKey(key), std::move(value)); }

inline bool HasKey(std::string_view key) { return Preferences::Player().Has(key); }
inline void DeleteKey(std::string_view key) { Preferences::Player().Delete(key); }
inline void DeleteAll() { Preferences::Player().DeleteAll(); }
inline void Save() { Preferences::Player().Save(); } // at once; it happens by itself within a second
}
