#pragma once
#include "engine/Fields.h"
#include "engine/Name.h"
#include <initializer_list>

// What the player does and others count: quests, missions, the guild, events. Whoever carries it out reports it once, with what it
// was done to where that matters:
//     Deeds::Report(Deed::Summoned, "weapon", 10);
// and `do deeds` shows who counts what, and how often each was reported.
NAMED_ENUM(Deed,
    EnemyKilled, // on the road; the id of his looks
    EnemyBeaten, // anywhere
    StageCleared,
    DungeonEntered, // its id
    DungeonCleared, // its id, won or swept
    DiamondsSpent,
    Summoned,    // weapon, armor, accessory, wallet, bell, sword, skill, passiveSkill, pet, stele, altar; how many came
    LevelRaised, // the same kinds, and artifact
    Equipped,    // the same kinds; "equip the best" counts when nothing better was there, too
    BloodChanged, ArtifactReserved, ArtifactTakenApart,
    HideoutRewarded, // its stores emptied, a building raised, a research completed
    ConquestRewarded, AdWatched,
    AdGoodsTaken, // goods of a shop that cost an ad
    GoodsBought,  // their product key
    ChatSent, NameChanged, RanksVisited, MinutePlayed, DayBegun)

// Those who count, in the order in which they hear of a deed.
NAMED_ENUM(DeedCounter, SleepScreen, GuideQuest, Missions, GuildMissions, Profile, ConquestMissions, NewbieMissions, EventCollection, Quests, Book)

// One line of what somebody counts. `goal` is what he calls it himself: the type of a mission, the kind of a quest.
struct CountedDeed {
    Deed deed;
    const char* what; // only of this or these, "weapon armor"; empty: of all
    int goal = 0;
};

//     static const DeedTable counted{ DeedCounter::Missions, &CountDeed, {
//         { Deed::MinutePlayed, "", 0 },
//         { Deed::Summoned, "skill", MissionType_SummonSkill } } };
struct DeedTable {
    using Count = void (*)(int goal, Name what, double amount);
    DeedTable(DeedCounter counter, Count count, std::initializer_list<CountedDeed> deeds);
};

namespace Deeds {
void Report(Deed deed, Name what = {}, double amount = 1);
}
