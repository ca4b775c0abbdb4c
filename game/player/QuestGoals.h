#pragma once
#include "data/MissionTables.h"
#include "engine/FeatureCalls.h"

// How far the player is with what a guide quest asks for. Whoever knows a kind of goal says it:
//     static const QuestGoals::Fill attack{ GuideQuestType::atkUp_practice, +[](const MetaGuideQuestInfo&) { return GetStatLevel(...); } };
//     static const QuestGoals::Fill altar{ GuideQuestType::levelUp_altar, &CountedSinceQuest };
// A kind that nobody has filled counts as reached, so that the chain of quests never waits for a feature to come.
using QuestGoals = FeatureCalls<GuideQuestType, double(const MetaGuideQuestInfo& quest)>;

// For kinds that are counted by deeds while their quest is the present one.
inline FeatureCall<double(const MetaGuideQuestInfo& quest)> countedSinceQuest{ "GuideQuestUtils::CountedSinceQuest" };
inline double CountedSinceQuest(const MetaGuideQuestInfo& quest) { return countedSinceQuest(quest); }
