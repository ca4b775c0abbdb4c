#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Fields.h"

// A plain player, to see how the game goes: `do autoplay 30`. While his hero fights he looks once a second for something to press, in
// this order. A feature adds his habit with it, which runs the same operations as its buttons and does nothing when there is nothing to do:
//     static const Habits::Fill claim{ Habit::Quests, &GuideQuestUtils::ReceiveReward };
NAMED_ENUM(Habit, Quests, Errands, Missions, Gifts, Letters, Events, Boxes,                                        // what waits for him
    Promotion, Training, Tempering, Perks, Book, Titles, Altar, Blood, Offering, Alchemy, Neidan, Origins, Spirit, // what makes him stronger
    Summons, Tactics, Guardians, Equipment, Mastery, Artifacts, Hideout, Shops, Guild, Dungeons, Conquest, Boss,   // where he fights
    Windows)
using Habits = FeatureCalls<Habit, void()>;
