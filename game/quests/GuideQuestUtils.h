#pragma once
#include "data/MissionTables.h"
#include "engine/FeatureCalls.h"
#include "engine/Task.h"
#include <optional>
#include <string>

struct GuideStep;

// The screen where a quest is done.
struct GuideQuestLinkInfo {
    std::string_view popup; // its class; empty: none
    const char *tab = "", *subTab = "";
    std::string_view above{}; // a second one over it
};

// The quests that lead a new player through the game, one after the other. Each reward that he takes opens parts of the game
// (ContentsLockUtils). How far he is with a goal is said by the feature that knows it (player/QuestGoals.h).
namespace GuideQuestUtils {
inline constexpr int GUIDE_QUEST_ID_AUTO_EQUIP_ACTIVE_SKILL = 11;

const MetaGuideQuestInfo* FindMetaGuideQuestInfo(int id);
const MetaGuideQuestInfo* GetCurrentQuestInfo(); // null once all are done
void RefreshCurrentQuestInfo();                  // the first whose reward he hasn't taken
bool IsReceivedGuideQuest(int id);               // its reward has been taken
bool AreQuestsClose();                           // they follow each other, and the road has something new all the time

double GetGuideQuestProgress(const MetaGuideQuestInfo* quest);       // at most what it asks for
void AddGuideQuestProgress(GuideQuestType questType, double amount); // counts only while a quest of this kind is the present one
bool CanReceiveGuideQuestReward(const MetaGuideQuestInfo* quest);
bool IsAskedFor(std::optional<GuideQuestType> questType); // by the present quest, and still to be done
void CheckGuideQuestException();                          // a quest with nothing left to do is done, and stays so when a buff or the fight for the boss ends
std::string GetGuideQuestDescText(const MetaGuideQuestInfo* quest);

void ReceiveReward();                                       // of the present quest
void AddGuideQuestReceive(int id);                          // the record alone; the next one is the present one
Task<> MoveGuideQuestLink(const MetaGuideQuestInfo* quest); // to the screen where it is done
const GuideQuestLinkInfo& GetLink(const MetaGuideQuestInfo& quest);
std::string TellBest(const GuideStep& step); // "What helps most now: Shop › Summon", by the names of the buttons that lead there
}

// What comes up once the player has closed the reward of a quest, in this order. A step that answers no ends them;
// otherwise an offer may follow.
enum class QuestRewardStep { Attendance, ProductAlarms, Review, Count };
using QuestRewardSteps = FeatureCalls<QuestRewardStep, Task<bool>(int receivedQuestId)>;
