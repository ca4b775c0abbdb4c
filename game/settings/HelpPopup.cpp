#include "settings/HelpPopup.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/HelpButton.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include <algorithm>

POPUP(HelpPopup)
static const Fill help{ createHelpPopup, &HelpUtils::CreatePopup };

const MetaHelpInfo* HelpUtils::FindMetaHelpInfo(Name id) { return FirstOf(MetaInfoManager::metaHelpInfos, id, &MetaHelpInfo::id); }

static Task<> Open(Name key, bool isFirst)
{
    if (!HelpUtils::FindMetaHelpInfo(key) || (isFirst && SaveUtils::GetPrefixPlayerId(key.Text(), false)))
        co_return;
    co_await HelpPopup::CreatePopup(key);
    if (isFirst)
        SaveUtils::SetPrefixPlayerId(key.Text(), true);
}
void HelpUtils::CreatePopup(Name key, bool isFirst) { Open(key, isFirst).Forget(); }

void HelpPopup::SetInfo(Name key)
{
    if (const MetaHelpInfo* found = HelpUtils::FindMetaHelpInfo(key)) {
        row = found;
        pageIndex = 0;
        Turn(0);
    }
}

void HelpPopup::Turn(int pages)
{
    if (!row || row->helpDescIds.empty())
        return;
    const int last = static_cast<int>(row->helpDescIds.size()) - 1;
    pageIndex = std::clamp(pageIndex + pages, 0, last);
    titleText->SetText(Text(row->titleId));
    descText->SetText(Text(row->helpDescIds[static_cast<std::size_t>(pageIndex)]));
    pageText->SetText(Format("{0} / {1}", pageIndex + 1, last + 1));
    prevButton->SetActive(pageIndex > 0);
    nextButton->SetActive(pageIndex < last);
    UIUtils::Refresh(Object());
}
