#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Task.h"

// What GameUtils::GameStart does, from the main layer to the last poll, in this order. A feature fills its place:
//     static const StartSteps::Fill pets{ StartStep::Pets, +[]() -> Task<> { PetManager::Instance()->Init(); co_return; } };
// Each step begins when the one before has ended.
enum class StartStep {
    MainLayer,
    AutoSkill,
    MainScreen,
    LeftMenu,
    Buttons,
    Costumes,
    Equipment,
    Promotion,
    Player,
    Perks,
    Stats,
    Hero,
    Artifacts,
    MythStats,
    Passives,
    Pets,
    Stage,
    ConquestRank,
    RedDots,
    NewbieMissions,
    ChatPoll,
    NoticePoll,
    AutoSave,
    Strength,
    Tutorial,
    Count
};
using StartSteps = FeatureCalls<StartStep, Task<>()>;

// Runs the places of a list one after the other, from one of them to another.
template<class Steps, class Step>
Task<> RunSteps(Step first, Step last)
{
    for (int step = static_cast<int>(first); step <= static_cast<int>(last); step++)
        if (const auto operation = Steps::At(static_cast<Step>(step)))
            co_await operation();
}
