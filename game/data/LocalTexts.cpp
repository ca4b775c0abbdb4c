/*
 * Looks up a text in the asked language and a sound for the present player, both in the loaded
 * tables. FindText and FindSound are handed over through the static Fill objects, beside
 * findLocalText and findLocalSound.
 */
#include "data/TextTables.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"

// The texts and sounds of the present language, from their tables.

static const std::string* FindText(Name localId, SystemLanguage language)
{
    const MetaLocalizingInfo* row = MetaInfoManager::metaLocalizingInfos.Find(localId);
    // The result points into the row, so no row means null and not an empty text.
    if (!row)
        return nullptr;
    switch (language) {
    case SystemLanguage::Chinese:
    case SystemLanguage::ChineseSimplified: return &row->zhs;
    case SystemLanguage::ChineseTraditional: return &row->zht;
    case SystemLanguage::Indonesian: return &row->id;
    case SystemLanguage::Japanese: return &row->ja;
    case SystemLanguage::Korean: return &row->ko;
    case SystemLanguage::Thai: return &row->th;
    case SystemLanguage::Vietnamese: return &row->vi;
    default: return &row->en;
    }
}
static const Fill texts{ findLocalText, &FindText };

// One of several takes by chance. Japanese players hear the English one.
static LocalSound FindSound(Name localId)
{
    const auto& takes = MetaInfoManager::metaLocalizeSoundInfos.Find(localId);
    if (takes.IsEmpty())
        return {};
    // With three takes, a draw of 2.7 is cut to index 2. Without the check for none there would be
    // nothing to index.
    const MetaLocalizeSoundInfo* take = takes[static_cast<std::size_t>(RandomUtils::NextDouble(0, static_cast<double>(takes.Count())))];
    // Greater China is asked first and so goes before the language.
    const Name path = LocalUtils::IsGreaterChina() ? take->zhcht : LocalUtils::CurrLanguage() == SystemLanguage::Korean ? take->ko : take->en;
    return { path, take->volume, take->replayDelay };
}
static const Fill sounds{ findLocalSound, &FindSound };
