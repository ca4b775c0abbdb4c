#pragma once

// The quests that lead a new player through the game, one after the other.
namespace GuideQuestUtils {
bool IsReceivedGuideQuest(int id); // its reward has been taken
}
