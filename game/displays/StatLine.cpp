/*
 * Shows a stat as icon, name and value, and tells those whose key begins with "defense" as the
 * share of damage they take off.
 */
#include "displays/StatLine.h"
#include "battle/StatKeyUtils.h"
#include "data/HeroTables.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"

COMPONENT(StatLine)

void StatLine::SetInfo(StatId stat, double amount)
{
    if (!stat.Key().Text().starts_with("defense"))
        return SetInfo(stat, "+" + StatKeyUtils::GetDescValueWithParam(stat, amount));
    // The other overload writes the stat's usual name, so the special label has to be set after
    // it.
    SetInfo(stat, StatKeyUtils::GetDamageReduction(amount) + "%");
    label->SetText(Text("equip_defense_reduce_desc"));
}

void StatLine::SetInfo(StatId stat, const std::string& finishedText)
{
    const MetaStatKeyInfo* row = StatKeyUtils::FindMetaInfo(stat);
    // Without a row or a picture the icon is hidden, so that none from an earlier stat stays.
    icon->Object().SetActive(row && row->imgPath);
    if (row && row->imgPath)
        icon->SetPicture(row->imgPath);
    label->SetText(StatKeyUtils::GetDescName(stat));
    value->SetText(finishedText);
}
