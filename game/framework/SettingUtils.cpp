#include "framework/SettingUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SoundManager.h"

void SettingUtils::Init()
{
    SettingUtils& options = State<SettingUtils>();
    options.writers.clear();

    // Whoever has declined notices on this device is taken at his word for each of his players.
    const bool wantsNotices = SaveUtils::Get(SaveUtils::PUSH_KEY, true);
    struct {
        Reactive<bool>& value;
        std::string_view key;
        bool otherwise;
    } switches[] = {
        { options.pushAlarmOn, SaveUtils::PUSH_KEY, wantsNotices },
        { options.camShakeOn, SaveUtils::CAM_SHAKE_ON_KEY, true },
        { options.damageTextOn, SaveUtils::DAMAGE_TEXT_ON_KEY, true },
        { options.autoSleepOn, SaveUtils::AUTO_SLEEP_ON_KEY, true },
        { options.stageDownOn, SaveUtils::STAGE_DOWN_ON_KEY, true },
        { options.simpleEffectOn, SaveUtils::SIMPLE_EFFECT_ON_KEY, false },
    };
    for (auto& [value, key, otherwise] : switches) {
        value = SaveUtils::GetPrefixPlayerId(key, otherwise);
        options.writers.push_back(value.Subscribe([key](bool isOn) { SaveUtils::SetPrefixPlayerId(key, isOn); }));
    }
    options.writers.push_back(options.pushAlarmOn.Subscribe([](bool isOn) { SaveUtils::Set(SaveUtils::PUSH_KEY, isOn); }));

    if (SoundManager* sounds = SoundManager::Instance()) {
        options.bgmSound = sounds->GetBGMVolume();
        options.sfxSound = sounds->GetEffVolume();
    }
    options.writers.push_back(options.bgmSound.Subscribe([](float volume) {
        if (SoundManager* sounds = SoundManager::Instance())
            sounds->SetBGMVolume(volume, true);
    }));
    options.writers.push_back(options.sfxSound.Subscribe([](float volume) {
        if (SoundManager* sounds = SoundManager::Instance())
            sounds->SetEffVolume(volume);
    }));
}
