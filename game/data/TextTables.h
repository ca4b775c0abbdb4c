#pragma once
#include "data/MetaTable.h"

// Texts, voices, help pages and tutorial dialogs.

struct MetaLocalizingInfo {
    Name localId;
    std::string ko, en, ja, zht, zhs, vi, th, id;
    FIELDS_ROOT(localId, ko, en, ja, zht, zhs, vi, th, id)
    void Finish(); // "\n" becomes a line break
};

struct MetaLocalizeSoundInfo {
    Name localId;
    float volume = 0;
    float replayDelay = 0;  // seconds before the same line may play again
    Name ko, ja, en, zhcht; // clips
    FIELDS_ROOT(localId, volume, replayDelay, ko, ja, en, zhcht)
};

struct MetaHelpInfo {
    Name id;
    Name titleId;
    std::vector<Name> helpDescIds; // one for each paragraph
    FIELDS_ROOT(id, titleId, helpDescIds)
};

struct MetaTutorialDialogInfo {
    int id = 0;
    Name dataId;                      // of the whole sequence
    int order = 0;                    // in the sequence
    int guideQuestClearCondition = 0; // the quest that starts it
    Name message;
    int positionType = 0, punchType = 0, arrowType = 0;
    FIELDS_ROOT(id, dataId, order, guideQuestClearCondition, message, positionType, punchType, arrowType)
};

namespace MetaInfoManager {
inline const MetaTable<MetaLocalizingInfo> META_LOCALIZING_INFO{ "LocalizingInfo" };
inline const MetaMap metaLocalizingInfos{ META_LOCALIZING_INFO, &MetaLocalizingInfo::localId };

inline const MetaTable<MetaLocalizeSoundInfo> META_LOCALIZE_SOUND_INFO{ "LocalizeSoundInfo" };
inline const MetaGroups metaLocalizeSoundInfos{ META_LOCALIZE_SOUND_INFO, &MetaLocalizeSoundInfo::localId };

inline const MetaTable<MetaHelpInfo> META_HELP_INFO{ "HelpInfo" };
inline const MetaList metaHelpInfos{ META_HELP_INFO };

inline const MetaTable<MetaTutorialDialogInfo> META_TUTORIAL_DIALOG_INFO{ "TutorialDialogInfo" };
inline const MetaList metaTutorialDialogInfos{ META_TUTORIAL_DIALOG_INFO };
inline const MetaGroups metaTutorialDialogInfosDic{ META_TUTORIAL_DIALOG_INFO, &MetaTutorialDialogInfo::dataId, { .sortBy = &MetaTutorialDialogInfo::order } };
inline const MetaGroups metaTutorialDialogInfosDicForGuideQuestId{ META_TUTORIAL_DIALOG_INFO, &MetaTutorialDialogInfo::guideQuestClearCondition,
    { .only = [](const MetaTutorialDialogInfo& row) { return row.guideQuestClearCondition > 0; } } };
}
