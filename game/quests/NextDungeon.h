#pragma once
#include "data/MissionTables.h"

class GameObject;
struct MetaContentsInfo;
enum class ContentsCategory : int;

// Which dungeon the pointer leads to.
namespace NextDungeon {
const MetaContentsInfo* FindFor(GuideQuestType quest);
const MetaContentsInfo* FindOther(ContentsCategory category); // of those no quest asks for; null: none
bool HasJustWonEasily(const MetaContentsInfo& dungeon);
void RememberVictory(const MetaContentsInfo& dungeon); // how hard it was tells of the next one
bool AreKeysFirst();                             // those of the daily dungeons: towers and abysses take many minutes, and are higher for who has used them
bool IsToFight(const MetaContentsInfo& dungeon); // he should win now, or can sweep there and hasn't tried yet how far he gets
bool IsToSweep(const MetaContentsInfo& dungeon); // the next stage is too strong: the keys bring the last one's goods again

void LeadToCard(const MetaContentsInfo& card, GameObject& button);                    // of several dungeons, if one of them is next
void LeadInto(const MetaContentsInfo& dungeon, GameObject& sweep, GameObject& fight); // by the button of these that brings more
}
