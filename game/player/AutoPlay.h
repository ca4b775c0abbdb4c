#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Fields.h"

// A plain player, to see how the game goes: `do autoplay 30`. While his hero fights he looks once a second for something to press.
// A feature adds his habit with it, which runs the same operations as its buttons and does nothing when there is nothing to do:
//     static const Habits::Fill claim{ Habit::Quests, &GuideQuestUtils::ReceiveReward };
NAMED_ENUM(Habit, Quests, Promotion, Training, Tempering, Altar, Offering, Alchemy, Neidan, Origins, Spirit, Summons, Tactics, Equipment, Artifacts, Hideout, Boss)
using Habits = FeatureCalls<Habit, void()>;
