#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Task.h"
#include "framework/OneAtATime.h"
#include "start/TitleLayer.h"

// What features do while a player's game is loaded, in this order. A feature fills its place:
//     static const LoadSteps::Fill alarms{ LoadStep::Alarms, +[]() -> Task<> { LocalPushManager::ScheduleAll(); co_return; } };
enum class LoadStep {
    // his records are there
    GuideQuest,
    Enemies,
    Screens,
    EventCalendar,
    EventRanks,
    Resets,
    Presets,
    SpecialShop,
    // the first save is on its way
    Guild,
    GuildRaid,
    GuildAttendance,
    GuildBuff,
    CollectionLogin,
    // he has had his reward for the time away
    Profile,
    Mail,
    CostumeOptions,
    GlobalValues,
    ShopConditions,
    Connection,
    Alarms,
    MissionTimer,
    AdBuffs,
    Count
};
using LoadSteps = FeatureCalls<LoadStep, Task<>()>;

// The records themselves need no place: a SERVER_TABLE is read in the order of network/PlayerTables.h. What follows from some of
// them before the next ones are read does.
enum class TableStep { BoostingEvent, ArtifactStats, NewbieStageEvent, Count };
using TableSteps = FeatureCalls<TableStep, void()>;

// What is offered once the game runs: attendance, products, alarms. Each step ends when the player has closed it.
enum class WelcomeStep { Mail, Attendance, AdFree, ProductAlarm, SummonAlarm, Tutorial, Count };
using WelcomeSteps = FeatureCalls<WelcomeStep, Task<>()>;

// Held while windows open by themselves, one after the other. An offer waits until they are through.
using WindowsInTurn = OneAtATime<struct OpeningWindows>;

// Follows a sign-in: may the player play, his data, the features, and then the prologue or the game. Every refusal says why
// and ends the program, and nothing is ever saved in such a run.
class LoadingLayer : public TitleLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/LoadingLayer";
    static Task<Ref<CommonLayer>> ChangeLayer() { return LayerManager::Instance()->ChangeLayer(FILE_PATH); }
    Name FilePath() const override { return FILE_PATH; }
    void EnterLayer() override;
    FIELDS(TitleLayer)

    static void RefreshServerInfo(); // every table anew from the player's data
    static Task<> PopupPreload();    // the heaviest screens are made now, and later only shown
};

// The game itself: its stage lies below.
class MainLayer : public CommonLayer {
public:
    static constexpr const char* FILE_PATH = "templates/layers/MainLayer";
    static Task<Ref<CommonLayer>> ChangeLayer() { return LayerManager::Instance()->ChangeLayer(FILE_PATH); }
    Name FilePath() const override { return FILE_PATH; }
};
