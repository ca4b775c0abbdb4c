#pragma once
#include "data/TextTables.h"
#include "player/ServerManager.h"

// Which dialogs the player has read, each by the id of its first line.
class TutorialDialogInfo : public ServerInfo {
public:
    int tutorialDialogId = 0;
    Saved<int> isClear; // 1: to its end
    FIELDS(ServerInfo, tutorialDialogId, isClear)
};
class TutorialDialogInfoManager : public ServerManager<TutorialDialogInfoManager, TutorialDialogInfo, &TutorialDialogInfo::tutorialDialogId> {};

// What the bell keeper explains when the player meets something for the first time. A dialog is named by the dataId of its lines.
namespace TutorialDialogUtils {
bool GetIsClear(Name dataId); // a dialog without lines never is
bool GetIsClear(int id);
void SetIsClear(int id); // and saves
bool IsAllClear();
}

// Opens them at their moments.
namespace TutorialDialogManager {
void Init();
void OnGameStarted();
bool StartGuideQuestTutorialDialog(); // the one bound to the quest whose reward came last
}
