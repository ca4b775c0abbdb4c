#include "player/StatLine.h"
#include "battle/StatKeyUtils.h"
#include "data/HeroTables.h"
#include "engine/Image.h"
#include "engine/Label.h"

COMPONENT(StatLine)

void StatLine::SetInfo(StatId stat, double amount) { SetInfo(stat, "+" + StatKeyUtils::GetDescValueWithParam(stat, amount)); }

void StatLine::SetInfo(StatId stat, const std::string& finishedText)
{
    const MetaStatKeyInfo* row = StatKeyUtils::FindMetaInfo(stat);
    icon->Object().SetActive(row && row->imgPath);
    if (row && row->imgPath)
        icon->SetPicture(row->imgPath);
    label->SetText(StatKeyUtils::GetDescName(stat));
    value->SetText(finishedText);
}
