#include "player/PlayerUtils.h"
#include "battle/EffectUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageUtils.h"
#include "data/ConstantTables.h"
#include "data/GlobalValueUtils.h"
#include "data/HeroTables.h"
#include "dungeons/ContentsUtils.h"
#include "dungeons/PlayerPresetInfo.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LayerManager.h"
#include "framework/SoundManager.h"
#include "growth/CharacterUtils.h"
#include "network/NetworkAPI.h"
#include "player/ContentsTimerInfo.h"
#include "player/ItemIds.h"
#include "player/PlayerInfo.h"
#include "start/LoginLayer.h"
#include "start/PrologueLayer.h"

PlayerInfo* PlayerUtils::CurrServerInfo()
{
    if (State<NetworkSession>().playerId.empty())
        return nullptr;
    PlayerManager* manager = PlayerManager::ExistingInstance();
    return manager ? manager->First() : nullptr;
}

bool PlayerUtils::IsServerInfo() { return CurrServerInfo(); }

PlayerInfo& PlayerUtils::PlayWithoutAccount()
{
    if (PlayerInfo* player = CurrServerInfo())
        return *player;
    State<NetworkSession>().playerId = "0";
    auto fresh = std::make_unique<PlayerInfo>();
    fresh->currentStageLevel = 1;
    fresh->currentHighLevel = 1;
    fresh->isPrologue = true;
    ContentsTimerManager::Instance()->Add(std::make_unique<ContentsTimerInfo>());
    return PlayerManager::Instance()->Add(std::move(fresh));
}

bool PlayerUtils::IsPrologueClear() { return IsServerInfo() && CurrServerInfo()->isPrologue; }

void PlayerUtils::SetPrologueClear()
{
    if (PlayerInfo* player = CurrServerInfo())
        player->isPrologue = true;
}

// --- money -----------------------------------------------------------------------------------------------------------

void PlayerUtils::AddGold(double amount)
{
    PlayerInfo* player = CurrServerInfo();
    if (!player)
        return;
    player->gold += amount;
    if (amount < 0) // what was bought for it is saved now, so the price must be too
        player->isChangedValue = true;
    EventUtils::TriggerEventListener(EventName::RefreshGoldAmount, ItemUtils::ITEM_ID_GOLD, amount);
}

double PlayerUtils::GetGoldAmount() { return IsServerInfo() ? CurrServerInfo()->gold.Get() : -1; }
bool PlayerUtils::HasGold(double amount) { return IsServerInfo() && amount <= GetGoldAmount(); }

void PlayerUtils::AddDia(double amount)
{
    if (PlayerInfo* player = CurrServerInfo())
        player->dia += amount;
}

double PlayerUtils::GetDiaAmount() { return IsServerInfo() ? CurrServerInfo()->dia.Get() : -1; }
bool PlayerUtils::HasDia(double amount) { return IsServerInfo() && amount <= GetDiaAmount(); }

// --- levels ----------------------------------------------------------------------------------------------------------

namespace {
struct Levels {
    std::vector<double> requiredExpSum{ 0 }; // at the place of a level, that at which the next one begins; as far as somebody has asked
    int current = -1;
    double from = -1, to = -1; // experience between which `current` holds

    void AddLevel()
    {
        constexpr int stepsPerLevel = 10;
        const auto firstStep = static_cast<int>(requiredExpSum.size() - 1) * stepsPerLevel + 1;
        double sum = requiredExpSum.back();
        for (int step = firstStep; step < firstStep + stepsPerLevel; step++)
            sum += MetaInfoManager::metaPlayerInfos->expReinforceData.GetValue(step);
        requiredExpSum.push_back(sum);
    }
};
}

void PlayerUtils::InitLevelRequiredExpSum() { State<Levels>() = {}; }

int PlayerUtils::ComputeLevel(double exp)
{
    Levels& levels = State<Levels>();
    const auto& sums = levels.requiredExpSum;
    while (sums.back() <= exp && sums.size() < MaxLevel)
        levels.AddLevel();
    return std::max<int>(1, std::upper_bound(sums.begin(), sums.begin() + std::min<std::size_t>(sums.size(), MaxLevel), exp) - sums.begin());
}

int PlayerUtils::ComputeLevel()
{
    const PlayerInfo* player = CurrServerInfo();
    if (!player)
        return 0;
    Levels& levels = State<Levels>();
    if (levels.current < 0 || player->exp < levels.from || player->exp >= levels.to) {
        const int level = ComputeLevel(player->exp);
        levels.current = level;
        levels.from = GetExpSumValue(level);
        levels.to = level < MaxLevel ? GetExpSumValue(level + 1) : std::numeric_limits<double>::infinity();
    }
    return levels.current;
}

double PlayerUtils::GetExpSumValue(int level)
{
    Levels& levels = State<Levels>();
    const std::size_t place = std::clamp(level, 1, MaxLevel + 1) - 1;
    while (levels.requiredExpSum.size() <= place)
        levels.AddLevel();
    return levels.requiredExpSum[place];
}

double PlayerUtils::ComputeRequireExpSum() { return IsServerInfo() ? GetExpSumValue(ComputeLevel()) : 0; }
double PlayerUtils::ComputeCurrentExp() { return IsServerInfo() ? CurrServerInfo()->exp - ComputeRequireExpSum() : 0; }
double PlayerUtils::ComputeCurrentRequireExp() { return IsServerInfo() ? GetExpSumValue(ComputeLevel() + 1) - ComputeRequireExpSum() : 0; }
double PlayerUtils::ComputeRemainLevelPoint() { return ComputeLevel() * MULTIPLIERPERL_LEVEL_POINT_VALUE - CharacterUtils::ComputeLevelPointStatLevelSum(); }
double PlayerUtils::GetExtendExp() { return IsServerInfo() ? CurrServerInfo()->extend_exp : -1; }

static void ShowLevelUp()
{
    PlayerController* hero = State<PlayerValues>().playerController.Get();
    if (!hero)
        return;
    struct Light {
        LifeRef<BattleEffect> effect;
    };
    if (auto& light = State<Light>().effect; !light) // levels in quick succession share one
        light = EffectUtils::Show("figures/effects/level_up", hero->Object().Position(), { .isNews = true, .follows = hero });
    SoundManager::PlayBattle("Sfx_Player_LevelUp");
}

void PlayerUtils::AddExp(double amount)
{
    PlayerInfo* player = CurrServerInfo();
    if (!player)
        return;
    const int before = ComputeLevel();
    if (before == MaxLevel) {
        player->extend_exp += amount;
        player->level = before;
        return;
    }
    player->exp += amount;
    player->level = ComputeLevel();
    if (player->level > before) {
        for (const EventName event : { EventName::LevelUp, EventName::RefreshGuideQuest })
            EventUtils::TriggerEventListenerEndOfFrame(event);
        ShowLevelUp();
        LevelUpSteps::ForEach([](LevelUpStep, auto follow) { follow(); });
    }
    PlayerValues& values = State<PlayerValues>();
    values.Exp = ComputeCurrentExp();
    values.MaxExp = ComputeCurrentRequireExp();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshExp);
    EventUtils::TriggerEventListener(EventName::RefreshExp, amount);
}

// --- presets ---------------------------------------------------------------------------------------------------------

int PlayerUtils::GetCurrentStagePresetId() { return IsServerInfo() ? CurrServerInfo()->currentTacticsPreset.Get() : 0; }

static const PlayerPresetInfo* FindPreset(int preset) { return PlayerPresetInfoManager::Instance()->Find(preset); }
PlayerPresetInfo& PlayerUtils::GetPlayerPresetInfo(int preset) { return PlayerPresetInfoManager::Instance()->GetOrCreateInfo(preset); }

void PlayerUtils::SetPlayerPresetInfo(int preset, int optionPresetId, int perkPresetId)
{
    PlayerPresetInfo& record = GetPlayerPresetInfo(preset);
    if (optionPresetId > 0)
        record.option_preset_id = optionPresetId;
    if (perkPresetId > 0)
        record.perk_preset_id = perkPresetId;
}

bool PlayerUtils::IsStageChallengePresetOn()
{
    const PlayerPresetInfo* record = FindPreset(StageChallengePresetIndex);
    return record && record->is_on == 1;
}

bool PlayerUtils::IsOnRoad()
{
    const int contents = GlobalValueUtils::CurContentsId();
    return contents == -1 || contents == StageChallengePresetIndex;
}

int PlayerUtils::GetCurrentPresetId()
{
    if (!IsServerInfo())
        return 0;
    if (GlobalValueUtils::CurContentsId() == StageChallengePresetIndex)
        return IsStageChallengePresetOn() ? StageChallengePresetIndex : GetCurrentStagePresetId();
    return ContentsUtils::GetIsUseCurContentsPreset() ? ContentsUtils::GetCurrentPresetId() : GetCurrentStagePresetId();
}

// Another one is in force: the hero is another, too.
static void TellPreset()
{
    for (const EventName told : { EventName::RefreshStagePreset, EventName::RefreshSkin, EventName::RefreshStat })
        EventUtils::TriggerEventListener(told);
}

void PlayerUtils::SetCurrentStagePresetId(int preset)
{
    if (PlayerInfo* player = CurrServerInfo())
        player->currentTacticsPreset = preset;
    PresetSteps::ForEach([preset](PresetStep, auto follow) { follow(preset); });
    TellPreset();
}

void PlayerUtils::SetPerkCurrentPresetId(int id)
{
    if (PlayerInfo* player = CurrServerInfo())
        player->selectPerkPreset = id;
    TellPreset();
}

int PlayerUtils::GetPerkSelectPresetId()
{
    if (const PlayerPresetInfo* record = FindPreset(GetCurrentPresetId()); record && record->perk_preset_id > 0)
        return record->perk_preset_id;
    PlayerInfo* player = CurrServerInfo();
    if (player && player->selectPerkPreset == 0)
        player->selectPerkPreset = 1;
    return player ? player->selectPerkPreset.Get() : 1;
}

static bool IsOptionPreset(int id) { return id >= 1 && id <= 3; }

void PlayerUtils::SetContentsOptionPresetId(int id)
{
    if (PlayerInfo* player = CurrServerInfo())
        player->selectContentsOptionPreset = IsOptionPreset(id) ? id : 1;
    TellPreset();
}

int PlayerUtils::GetContentsOptionPresetId()
{
    if (const PlayerPresetInfo* record = FindPreset(GetCurrentPresetId()); record && record->option_preset_id > 0)
        return record->option_preset_id;
    PlayerInfo* player = CurrServerInfo();
    if (player && !IsOptionPreset(player->selectContentsOptionPreset))
        player->selectContentsOptionPreset = 1;
    return player ? player->selectContentsOptionPreset.Get() : 1;
}

int PlayerUtils::GetEquipTitleId() { return IsServerInfo() ? CurrServerInfo()->equipTitleId.Get() : 0; }
int PlayerUtils::GetEquipIconId() { return IsServerInfo() ? CurrServerInfo()->equipIconId.Get() : 0; }
int PlayerUtils::GetEquipFrameId() { return IsServerInfo() ? CurrServerInfo()->equipFrameId.Get() : 0; }

// --- life ------------------------------------------------------------------------------------------------------------

namespace {
struct Listening {
    Listening()
    {
        EventUtils::AddEventListener(EventName::RefreshStat, &PlayerUtils::ResetMaxHp);
        EventUtils::AddEventListener(EventName::RefreshResetMaxAndHP, &PlayerUtils::ResetMaxAndHP);
        EventUtils::AddEventListener(EventName::RefreshStagePreset, &PlayerUtils::ClearReservedSkillInfos);
        EventUtils::AddEventListener(EventName::RefreshStage, &PlayerUtils::ClearReservedSkillInfos);
    }
};
}

void PlayerUtils::Init() { State<Listening>(); } // the first time only

void PlayerUtils::ResetMaxHp() { State<PlayerValues>().MaxHp = PlayerStatUtils::CalculatedMaxHp(); }

void PlayerUtils::ResetHp()
{
    PlayerValues& values = State<PlayerValues>();
    values.Hp = values.MaxHp.Get();
}

void PlayerUtils::ResetMaxAndHP() { ResetMaxHp(), ResetHp(); }

void PlayerUtils::InitStat()
{
    ResetMaxAndHP();
    State<PlayerValues>().Exp = ComputeCurrentExp();
    State<PlayerValues>().MaxExp = ComputeCurrentRequireExp();
}

// --- skills ----------------------------------------------------------------------------------------------------------

void PlayerUtils::SetAutoSkill(bool isOn)
{
    State<PlayerValues>().IsAutoSkillOn = isOn;
    EventUtils::TriggerEventListener(EventName::RefreshAutoHunt);
}

void PlayerUtils::AddReservedSkillInfo(int skillId)
{
    if (!ContainsReservedSkillInfo(skillId))
        State<PlayerValues>()._reservedSkillInfos.push_back(skillId);
}

bool PlayerUtils::ContainsReservedSkillInfo(int skillId) { return std::ranges::count(State<PlayerValues>()._reservedSkillInfos, skillId) > 0; }
bool PlayerUtils::RemoveReservedSkillInfo(int skillId) { return std::erase(State<PlayerValues>()._reservedSkillInfos, skillId); }
void PlayerUtils::ClearReservedSkillInfos() { State<PlayerValues>()._reservedSkillInfos.clear(); }

// --- absence ---------------------------------------------------------------------------------------------------------

bool PlayerUtils::CanReceiveOfflineReward()
{
    constexpr int firstYear = 2024;
    const PlayerInfo* player = CurrServerInfo();
    if (!player || !player->isPrologue || player->lastSaveTime.Get().Year() < firstYear || LayerManager::Instance()->IsOn<PrologueLayer, LoginLayer>())
        return false;
    const double minutes = (GameUtils::GetTime() - player->lastSaveTime.Get()).TotalSeconds() / 60;
    return minutes >= MetaInfoManager::metaGameConstantInfo->offlineMinMinute && StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageHighLevel());
}
