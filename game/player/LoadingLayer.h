#pragma once
#include "engine/Slots.h"
#include "engine/Task.h"
#include "framework/LayerManager.h"

// What features do while the player's data are loaded, in this order. A feature fills its place:
//     static const LoadSteps::Fill stages{ LoadStep::Stages, +[]() -> Task<> { StageUtils::Init(); co_return; } };
enum class LoadStep {
    LevelTables, AltarTables, PassTables, Ads,
    // the player's records are there
    GuideQuest, Stages, Enemies, Screens, EventCalendar, EventGames, EventRanks, Resets, SpecialShop,
    // the first save is on its way
    Guild, GuildRaid, GuildAttendance, GuildBuff, PassLogin, CostumePassLogin, CollectionLogin, Settings,
    // after the offline reward
    Profile, CostumeOptions, GlobalValues, Skills, ShopConditions, Connection, MissionTimer, EventGameTimer, AdBuffs,
    Count
};
using LoadSteps = SlotList<LoadStep, Task<>()>;

// And when the game begins, from the main screen to the last poll.
enum class StartStep {
    MainLayer, AutoSkill, ProfileTimer, MainScreen, LeftMenu, Chat, Buttons, Costumes, Equipment, Promotion, Player, Perks, Stats, Hero, Artifacts, Quests,
    MythStats, Passives, Pets, Stage, ConquestRank, RedDots, Guardians, NewbieMissions, ChatPoll, NoticePoll, AutoSave, Strength, Tutorial, Count
};
using StartSteps = SlotList<StartStep, Task<>()>;

// What is offered once the game runs: attendance, products, alarms.
enum class WelcomeStep { Attendance, AdFree, ProductAlarm, SummonAlarm, Tutorial, Count };
using WelcomeSteps = SlotList<WelcomeStep, Task<>()>;

inline Slot<Task<>()> playPrologue{ "playPrologue" }; // the comic and the staged battle; it ends with GameStart

// Follows a sign-in: may the player play, his data, the features, and then the prologue or the game. Every refusal says why
// and ends the program, and nothing is ever saved in such a run.
class LoadingLayer : public CommonLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/LoadingLayer";
    static Task<Ref<CommonLayer>> ChangeLayer() { return LayerManager::Instance()->ChangeLayer(FILE_PATH); }
    Name FilePath() const override { return FILE_PATH; }
    void EnterLayer() override;
};

class MainLayer : public CommonLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/MainLayer";
    Name FilePath() const override { return FILE_PATH; }
};

namespace GameStart {
Task<> Run(); // the hero stands on his stage when it ends
}
