/*
 * Lists the hero's stats for two tabs, either summed by theme or split by source. RowsOf picks and
 * sorts the visible stat rows, Join merges rows that share a line, and AddTitle and AddLine turn
 * the results into StatDetailData entries. Fill chooses the view by tab key and gives the entries
 * to the list, whose slots draw either a heading or a stat line.
 */
#include "social/StatDetailCase.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StatKeyUtils.h"
#include "data/ConstantTables.h"
#include "data/HeroTables.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/UITabGroup.h"
#include "player/PlayerUtils.h"
#include <algorithm>

COMPONENT(StatusDetailSlot)
COMPONENT(StatDetailCase)

namespace {
using Row = MetaStatKeyInfo;
using Rows = std::vector<const Row*>;

// isIn is a plain function pointer, so the callers' lambdas cannot capture and get their group as
// a number instead.
Rows RowsOf(bool (*isIn)(const Row& row, int group), int group)
{
    Rows rows;
    for (const Row* row : MetaInfoManager::metaStatKeyDictionary)
        if (row->isShowUI && isIn(*row, group))
            rows.insert(std::ranges::upper_bound(rows, row->summaryOrder, {}, &Row::summaryOrder), row);
    return rows;
}

std::string ValueText(const Row& row, double value)
{
    // Defence is worth what it keeps away.
    static constexpr std::pair<std::string_view, const char*> defences[] = { { "defense_neidan_name", "defense" }, { "defense_equip_name", "defense_equip" },
        { "defense_practice_name", "defense_Practice" } };
    // For these three the value passed in is not used; the stat is read again and shown as the
    // damage reduction it gives.
    for (const auto& [name, stat] : defences)
        if (row.localId.Text() == name)
            return StatKeyUtils::GetDamageReduction(PlayerStatUtils::GetStat(StatId(stat))) + "%";
    const bool isPercent = EnumName(row.perType).starts_with("PER");
    if (!isPercent)
        return NumberUtils::ComputeNumberString(value, 2);
    // Percent stats are kept as fractions: 0.125 is written as 12.5%. From a value of 100, which
    // is 10000%, the shortened number format takes over.
    return value * 100 < 10000 ? FormatNumber(value * 100, "#,##0.##") + "%" : NumberUtils::ComputeNumberString(value * 100, 2) + "%";
}

// How much of his life his attacks give back, and how many that takes.
std::string HealNote()
{
    const double most = MetaInfoManager::metaGameConstantInfo->healCapPerMaxHP + State<PlayerStats>().healCapRate_byPerkHealCap;
    const double life = PlayerStatUtils::MaxHp.ComputeValue(), heal = PlayerStatUtils::HealOnHit.ComputeValue() * PlayerStatUtils::HealRate.ComputeValue();
    const std::string cap = FormatNumber(most * 100, "F0");
    // With a cap of 0.2 and 1000 life, 300 healing passes 200 and shows 20, while 50 shows 5.
    // Comparing by multiplication also means that zero life with zero healing shows the cap
    // instead of dividing by zero.
    return Format(Text("heal_hp_per"), heal >= life * most ? cap : FormatNumber(heal / life * 100, "0.##"), cap, PlayerStatUtils::GetAttacksPerHeal());
}

void AddTitle(std::vector<StatDetailData>& entries, std::string_view localId, Name icon = {})
{
    entries.push_back({ .isTitle = true, .name = LocalUtils::GetLocalText(localId), .icon = icon });
}
void AddLine(std::vector<StatDetailData>& entries, const Row& row, double value)
{
    // The first line under a heading is striped, then every second one. It looks at the last
    // entry, so a heading has to be added before any line.
    const bool isAfterStripe = !entries.back().isTitle && entries.back().isStriped;
    entries.push_back({ .isStriped = !isAfterStripe,
        .name = Text(row.localId),
        .value = ValueText(row, value),
        .note = row.localId.Text() == "healOnHit_name" ? HealNote() : "" });
}

// Stats that count together; the first one says how.
double Join(const Row& first, double value, const Row& next)
{
    // Rates multiply as bonuses on top of 1: 0.1 and 0.2 give 1.1 * 1.2 - 1 = 0.32, where adding
    // gives 0.3. A start value of 0 is neutral under both rules, so callers can begin with it.
    const double more = PlayerStatUtils::GetStat(next.statId);
    return first.summaryCalculateRule == StatSummaryCalculateRule::Multiply ? (value + 1) * (more + 1) - 1 : value + more;
}

// Those with the same place are one line. What raises health and recovery at once has its place at health, and counts for both.
std::vector<StatDetailData> Summary()
{
    // Groups and icons belong together by position; a new group needs an entry in both and a
    // higher loop limit.
    static constexpr std::string_view groups[] = { "Damage", "Health", "Utility" };
    static constexpr const char* icons[] = { "icon/crossed-swords#FFB996", "icon/edged-shield#9BE3C4", "icon/two-coins#FFDF8C" };
    std::vector<StatDetailData> entries;
    for (int group = 0; group < 3; group++) {
        AddTitle(entries, "statSummary_" + std::string(groups[group]), icons[group]);
        const Rows rows = RowsOf([](const Row& row, int which) { return row.statKeyCategory.Text() == groups[which]; }, group);
        for (auto first = rows.begin(); first != rows.end();) {
            double value = 0;
            auto next = first;
            // Takes the run of rows with the same summaryOrder. The first of them gives the name,
            // the format and the rule for joining.
            for (; next != rows.end() && (*next)->summaryOrder == (*first)->summaryOrder; ++next)
                value = Join(**first, value, **next);
            // These rows already have a line of their own in this group. If one shared its
            // summaryOrder with healRate, it would be joined twice.
            if ((*first)->localId.Text() == "healRate_name")
                for (const Row* row : rows)
                    if (row->statId.Key().Text().starts_with("hpAndHealRate"))
                        value = Join(**first, value, *row);
            AddLine(entries, **first, value);
            first = next;
        }
    }
    return entries;
}

std::vector<StatDetailData> BySource()
{
    std::vector<StatDetailData> entries;
    for (const auto& [name, category] : EnumValues<StatProfileCategory>()) {
        if (category == StatProfileCategory::None)
            continue;
        const Rows rows = RowsOf([](const Row& row, int which) { return static_cast<int>(row.profileCategory) == which; }, static_cast<int>(category));
        if (rows.empty())
            continue;
        AddTitle(entries, name);
        for (auto row = rows.begin(); row != rows.end(); ++row) {
            const auto isNamesake = [row](const Row* other) { return other->localId == (*row)->localId; };
            // Namesakes need not be neighbours here. For rows A, B, A the first A collects both
            // values, B follows, and the second A is skipped because one before it has the same
            // name.
            if (std::any_of(rows.begin(), row, isNamesake))
                continue;
            double value = 0;
            for (const Row* other : rows)
                if (isNamesake(other))
                    value = Join(**row, value, *other);
            AddLine(entries, **row, value);
        }
    }
    return entries;
}
}

void StatusDetailSlot::SetInfo(const StatDetailData& entry)
{
    // Each part is set for headings and stat lines alike, so nothing of a former entry stays
    // visible in a slot.
    titleLine->SetActive(entry.isTitle);
    statLine->SetActive(!entry.isTitle);
    stripe->SetActive(entry.isStriped);
    titleIcon->Object().SetActive(!entry.icon.IsEmpty());
    titleIcon->SetPicture(entry.icon);
    titleText->SetText(entry.name);
    nameText->SetText(entry.name);
    valueText->SetText(entry.value);
    noteText->SetText(entry.note);
    noteText->Object().SetActive(!entry.note.empty());
}

// The tabs get their callback here; Init then has them start with a first key.
void StatDetailCase::OnCreated() { views->SetOnSetTab({ this, &StatDetailCase::Fill }); }
void StatDetailCase::Init(std::string) { views->Init({ .needFirstKeyInit = true }); }
void StatDetailCase::Fill(const std::string& key)
{
    entries->Show<StatusDetailSlot>(
        key == "Stat" ? BySource() : Summary(), [](StatusDetailSlot& slot, const StatDetailData& entry) { slot.SetInfo(entry); }, key);
}
