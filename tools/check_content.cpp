/*
 * Loads the tables, holds them and the names in code and templates against rules.txt and some
 * fixed rules, and prints a line for each kind of mistake. Load must come first, since the checks
 * read the rows that it fills in. CheckLine then takes the rules in their order, while CheckCode
 * and CheckProfile read the file again for the lines it leaves to them. FindColumns turns the
 * patterns of a rule into columns, Names collects their cells for lookups, and Mistakes joins
 * equal findings. What is wrong ends in Report, whose count decides what main returns.
 */
#include "data/HeroTables.h"
#include "data/MetaInfoManager.h"
#include "data/StageTables.h"
#include "data/TableJson.h"
#include "data/TextTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Suggest.h"
#include "tools/CodeNames.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <set>
#include <sstream>

// Checks the tables that the game would load: every column and key, what cells name in other tables or on the disk, and
// values that would quietly switch something off. content/rules.txt says what must hold.
//
//     check_content [FOLDER]     the tables as FOLDER/NAME.json and the code beside them, else those of the game

namespace {
using Words = std::vector<std::string>;

int problemCount = 0;
void Report(const std::string& text)
{
    std::printf("%s\n", text.c_str());
    problemCount++;
}

// Drops empty pieces: "a,,b" gives a and b, and an empty cell gives no words. Spaces around a
// comma stay in the pieces.
Words Split(std::string text, char separator = ' ')
{
    Words words;
    std::istringstream rest(text);
    for (std::string word; std::getline(rest, word, separator);)
        if (!word.empty())
            words.push_back(word);
    return words;
}

// "*" stands for any letters.
bool Fits(std::string_view pattern, std::string_view name)
{
    // A star first tries to stand for nothing, then swallows one letter at a time. "*Id" fits
    // "itemId" after it has swallowed "item".
    if (pattern.starts_with('*'))
        return Fits(pattern.substr(1), name) || (!name.empty() && Fits(pattern, name.substr(1)));
    // Both must end together, so a pattern without a star fits only the whole name.
    if (pattern.empty() || name.empty())
        return pattern.empty() && name.empty();
    return pattern[0] == name[0] && Fits(pattern.substr(1), name.substr(1));
}

// Owns nothing: it points into the registered tables, and copies mean the same column.
struct Column {
    const MetaTableBase* table;
    const MetaColumn* column;

    std::string Text(const void* row) const { return column->Text(row); }
    Words Pieces(const void* row) const { return Split(Text(row), ','); }
};

// "TABLE.COLUMN", or "COLUMN" in all tables.
std::vector<Column> FindColumns(const std::string& pattern)
{
    const std::size_t dot = pattern.find('.');
    // Without a dot, npos + 1 wraps around to 0, so the whole pattern becomes the column's name
    // and the table is "*".
    const std::string table = dot == pattern.npos ? "*" : pattern.substr(0, dot), name = pattern.substr(dot + 1);
    std::vector<Column> found;
    for (const MetaTableBase* known : MetaTableBase::All())
        if (Fits(table, known->name))
            for (const MetaColumn& column : known->RowType().columns)
                if (!column.isHidden && Fits(name, column.name))
                    found.push_back({ known, &column });
    // A misspelled rule would otherwise check nothing and seem to hold.
    if (found.empty())
        ::Report("rules.txt: there is no column " + pattern);
    return found;
}

// Another column of the same table, if it has one.
std::optional<Column> Beside(const Column& column, std::string_view name)
{
    // Takes the exact name, and finds hidden columns too, unlike FindColumns.
    for (const MetaColumn& other : column.table->RowType().columns)
        if (other.name == name)
            return Column{ column.table, &other };
    return std::nullopt;
}

// What is wrong in a column: the first row of each mistake, by the keys that a designer can search for.
class Mistakes {
public:
    explicit Mistakes(const Column& column) : column(column) {}
    // The destructor prints, so a copy would report everything twice.
    Mistakes(const Mistakes&) = delete;
    // Reports when the object goes out of scope, once all rows are through. The map sorts by
    // message, so lines come in the order of their texts, not of the rows.
    ~Mistakes()
    {
        for (const auto& [what, found] : rows)
            Report(RowName(found.first) + ", " + column.column->name + ": " + what
                   + (found.second > 1 ? " (and in " + std::to_string(found.second - 1) + " more rows)" : ""));
    }
    void Add(const void* row, const std::string& what)
    {
        // try_emplace leaves a known entry alone, so the first row stays. The count starts at 0
        // and is raised for new and known messages alike: the same text from three rows ends as
        // "(and in 2 more rows)".
        const auto [found, isNew] = rows.try_emplace(what, row, 0);
        found->second.second++;
    }

private:
    std::string RowName(const void* row) const
    {
        std::string name = column.table->name;
        const auto& columns = column.table->RowType().columns;
        // The first column counts as a key whatever its name is, so a table without the usual key
        // names still gets its rows told apart by it.
        for (const MetaColumn& key : columns)
            if (key.name == "id" || key.name == "dataId" || key.name == "productKey" || &key == &columns.front())
                name += " " + key.Text(row);
        return name;
    }
    Column column;
    std::map<std::string, std::pair<const void*, int>> rows;
};

// --- what cells name -------------------------------------------------------------------------------------------------

bool IsFile(std::string path)
{
    // The part from '#' on does not belong to the file: "icon/a#b" is looked for as
    // "pictures/icon/a".
    if (path.starts_with("icon/"))
        path = "pictures/" + path.substr(0, path.find('#'));
    // "sounds/" has 7 letters, so "sounds/tap" becomes sounds/effects/tap.txt or
    // sounds/music/tap.txt. One of the two is enough.
    if (path.starts_with("sounds/")) // made of the scores
        return std::filesystem::exists(Content::Path("sounds/effects/" + path.substr(7) + ".txt"))
            || std::filesystem::exists(Content::Path("sounds/music/" + path.substr(7) + ".txt"));
    // Cells name files without their ending. The last two endings are for folders, known by the
    // file inside them.
    for (const char* ending : { ".svg", ".png", ".xml", "/figure.json", "/map.json" })
        if (std::filesystem::exists(Content::Path(path + ending)))
            return true;
    return false;
}

struct Names {
    std::set<std::string> known;
    // Once "file" is among the targets, Has asks only the disk. Names from other targets in the
    // same rule then serve just as suggestions in Missing.
    bool areFiles = false;

    // Cells are split at commas, so each piece of a list becomes a name of its own.
    explicit Names(const Words& targets)
    {
        for (const std::string& target : targets)
            if (target == "file")
                areFiles = true;
            else
                for (const Column& column : FindColumns(target))
                    for (const void* row : column.table->Rows())
                        for (std::string& name : column.Pieces(row))
                            known.insert(std::move(name));
    }
    bool Has(const std::string& name) const { return areFiles ? IsFile(name) : known.contains(name); }
    std::string Missing(const std::string& name)
    {
        // An empty text means not looked up yet; a finished one cannot be empty, as it starts with
        // "there is no".
        std::string& text = missing[name];
        if (text.empty())
            text = "there is no " + name + DidYouMean(name, { known.begin(), known.end() });
        return text;
    }

private:
    std::map<std::string, std::string> missing; // finding out what was meant takes long
};

// Files that may come later, by how their paths begin.
struct Later {
    // Filled by the "later" lines of rules.txt. Rules run in order, so such a line must stand
    // above the file rules it is to excuse.
    Words beginnings;
    // Cells excused this way; main prints the number, but it does not count as mistakes.
    int count = 0;

    bool Has(const std::string& path) const
    {
        return std::ranges::any_of(beginnings, [&](const std::string& beginning) { return path.starts_with(beginning); });
    }
};

void CheckNames(const Words& patterns, const Words& targets, Later& later, std::set<const MetaColumn*>& checked)
{
    Names names(targets);
    for (const std::string& pattern : patterns)
        for (const Column& column : FindColumns(pattern)) {
            // The first rule that reaches a column is the only "->" rule that checks it. Rules for
            // single columns must therefore stand above those with wide patterns, which then cover
            // the rest.
            if (!checked.insert(column.column).second)
                continue;
            Mistakes mistakes(column);
            const bool isNumber = column.column->type->name.starts_with("int");
            for (const void* row : column.table->Rows())
                for (const std::string& name : column.Pieces(row)) {
                    // In columns of whole numbers, 0 and -1 mean that nothing is named. In text
                    // columns they are names like others.
                    if ((isNumber && (name == "0" || name == "-1")) || names.Has(name))
                        continue;
                    if (names.areFiles && later.Has(name))
                        later.count++;
                    else
                        mistakes.Add(row, names.Missing(name));
                }
        }
}

// given ASKED... by GIVING... or NAMES...: what something costs must also come from somewhere. The names last are given by code.
void CheckGiven(const Words& words)
{
    // The words between "given" and "by" are asked for, those from there to "or" give. Without
    // "or", `others` is the end, so the list of exceptions is empty and excuses nothing.
    const auto by = std::ranges::find(words, "by"), others = std::ranges::find(words, "or");
    const Names given({ by + 1, others });
    for (auto pattern = words.begin() + 1; pattern != by; ++pattern)
        for (const Column& column : FindColumns(*pattern)) {
            Mistakes mistakes(column);
            for (const void* row : column.table->Rows())
                for (const std::string& name : column.Pieces(row))
                    if (name != "0" && !given.Has(name) && std::none_of(others, words.end(), [&](const std::string& other) { return Fits(other, name); }))
                        mistakes.Add(row, name + " is asked for and never given");
        }
}

// --- what the code and the templates name ----------------------------------------------------------------------------

// USER(NAME... -> COLUMNS: who gives which names to whom, with "*" for any letters.
void CheckCodeNames(const std::vector<CodeName>& used, const Words& patterns, const Words& targets)
{
    // Patterns are held against USER(NAME, so "ToastPopup::CreatePopup(*" takes in each word given
    // to that call.
    Names names(targets);
    for (const CodeName& each : used)
        if (std::ranges::any_of(patterns, [&](const std::string& pattern) { return Fits(pattern, each.Text()); }) && !each.name.ends_with('_')
            && !each.name.ends_with('/') && !names.Has(each.name)) // else only its beginning stands there
            Report(each.place + ": " + names.Missing(each.name));
}

// Not by an underscore or a capital: those may be meant.
bool IsOneLetterOff(std::string_view a, std::string_view b)
{
    // From here on a is the longer one, or both are equally long, so a letter too many can only be
    // in a.
    if (a.size() < b.size())
        std::swap(a, b);
    const auto [first, other] = std::ranges::mismatch(a, b);
    // Reaching the end of a means that both are equal. Otherwise the first difference must not be
    // an underscore in a or a mere change of case, and the lengths may differ by one at most.
    if (first == a.end() || *first == '_' || a.size() > b.size() + 1 || (other != b.end() && std::tolower(*first) == std::tolower(*other)))
        return false;
    // Skips the odd letter and compares the rest: in both texts if they are equally long, else
    // only in a. "ui_confirm" and "ui_confrm" part at the i, and "rm" is left of each, so they are
    // one letter off. Two swapped letters are not, since the rest still differs.
    return std::string_view(first + 1, a.end()) == std::string_view(other + (a.size() == b.size()), b.end());
}

// A name that no cell has, and nearly that of a text, sound, item or stat, is a slip of the pen wherever it stands.
void CheckSlips(const std::vector<CodeName>& used)
{
    // `all` holds the cells of all columns that are not hidden, so a word known anywhere is let
    // through. Only words of 8 letters or more are tried, since short ones are easily a letter
    // apart by chance. Unlike CheckCodeNames, this does not ask what the word is given to.
    const Names all({ "*" }), meant({ "LocalizingInfo.localId", "LocalizeSoundInfo.localId", "ItemInfo.dataId", "StatKeyInfo.statId" });
    for (const CodeName& each : used)
        if (each.name.size() >= 8 && !all.Has(each.name))
            for (const std::string& known : meant.known)
                if (IsOneLetterOff(each.name, known))
                    Report(each.place + ": there is no " + each.name + "; did you mean " + known + "?");
}

void CheckCode(const std::string& folder)
{
    const std::vector<CodeName> used = ReadCodeNames(folder);
    // Reads the rules again, so that the code is scanned once for all "code" lines together.
    for (const std::string& line : Split(*Content::ReadText("rules.txt"), '\n'))
        if (const Words words = Split(line); words[0] == "code") {
            const auto arrow = std::ranges::find(words, "->");
            CheckCodeNames(used, { words.begin() + 1, arrow }, { arrow + 1, words.end() });
        }
    CheckSlips(used);
}

// `count`: how many stats the program knew before it had read a table, most of them those of the stat calculators.
void CheckStats(std::size_t count)
{
    Names known({ "StatKeyInfo.statId" });
    // Stat 0 is left out and needs no row.
    for (std::size_t i = 1; i < count; i++)
        if (const std::string key = StatId::At(i).Key().Text(); !known.Has(key))
            Report("a stat calculator: " + known.Missing(key));
}

// --- values ----------------------------------------------------------------------------------------------------------

const std::map<std::string, bool (*)(double, double)> comparisons{
    { "=", [](double a, double b) { return std::abs(a - b) < 0.001; } },
    { ">", [](double a, double b) { return a > b; } },
    { ">=", [](double a, double b) { return a >= b; } },
    { "<=", [](double a, double b) { return a <= b; } },
};

// What a rule says before its comparison: nothing (the number itself), "size" or "sum" of a list, "cap" or "at LEVEL".
double Measure(const Column& column, const void* row, const Words& how)
{
    // atof gives 0 for a text that does not start with a number, so an empty cell measures 0.
    if (how.empty())
        return std::atof(column.Text(row).c_str());
    if (how[0] == "size")
        return static_cast<double>(column.Pieces(row).size());
    if (how[0] == "sum") {
        double sum = 0;
        for (const std::string& piece : column.Pieces(row))
            sum += std::atof(piece.c_str());
        return sum;
    }
    // Only "cap" and "at LEVEL" come this far, and CheckValues lets them through for ReinforceData
    // columns alone. "at 100" takes the value at level 100.
    const ReinforceData value(column.Text(row));
    return how[0] == "cap" ? value.maxLv : value.GetValue(std::atof(how.at(1).c_str()));
}

// COLUMN [MEASURE] COMPARISON NUMBER-OR-COLUMN [if COLUMN VALUE...]
void CheckValues(const std::string& line, const Words& words)
{
    const auto sign = std::ranges::find_if(words, [](const std::string& word) { return comparisons.contains(word); });
    const auto condition = std::ranges::find(words, "if");
    // True also when the comparison is the last word, as `condition` is then the end: either way
    // there is nothing to compare with.
    if (sign == words.end() || sign + 1 == condition) {
        Report("rules.txt: cannot read \"" + line + "\"");
        return;
    }
    const Words how(words.begin() + 1, sign);
    const std::string& limit = sign[1];
    // Only digits, dots and minus signs make a number; other limits are taken as a column of the
    // same table.
    const bool isNumber = limit.find_first_not_of("-.0123456789") == limit.npos;
    for (const Column& column : FindColumns(words[0])) {
        // Without an "if", `state` is the column itself, just so that it is not empty and the test
        // below passes.
        const auto other = Beside(column, limit), state = condition == words.end() ? column : Beside(column, condition[1]);
        // Cell types are told apart by address. The null pointer only picks the type.
        const bool isByLevel = column.column->type == &CellTypeOf(static_cast<const ReinforceData*>(nullptr));
        // A wide pattern also finds tables that lack the other columns. The last part keeps "cap"
        // and "at LEVEL" to ReinforceData columns, and all other measures away from them.
        if ((!isNumber && !other) || !state || isByLevel != (how == Words{ "cap" } || how.size() == 2))
            continue; // a table with other columns is not meant
        const CellType& number = CellTypeOf(static_cast<const double*>(nullptr));
        Mistakes mistakes(column);
        for (const void* row : column.table->Rows()) {
            // The words after the condition's column are alternatives: "if kind A B" checks the
            // rows whose kind is A or B.
            if (condition != words.end() && std::find(condition + 2, words.end(), state->Text(row)) == words.end())
                continue;
            // A limit that is a column is measured the same way as the value: with "size", two
            // lengths are compared.
            const double value = Measure(column, row, how), bound = other ? Measure(*other, row, how) : std::atof(limit.c_str());
            // "=" lets differences below 0.001 pass, so fractions need not match to the last bit.
            // The message leaves out the column's pattern, as Mistakes already names the column;
            // rows with equal numbers get equal texts and are joined.
            if (!comparisons.at(*sign)(value, bound))
                mistakes.Add(
                    row, line.substr(words[0].size() + 1) + ": it is " + number.write(number, &value) + (other ? " and " + number.write(number, &bound) : ""));
        }
    }
}

// COLUMN same|differs|"counts from N" [by COLUMN...], among the rows that are alike in those columns
void CheckGroups(const Words& words)
{
    // Without "by" the key stays empty, and the whole table is one group. The loop below starts at
    // the word "by" itself, which adds nothing unless the table has a column of that name; columns
    // that it lacks are passed over too.
    const auto by = std::ranges::find(words, "by");
    for (const Column& column : FindColumns(words[0])) {
        std::map<std::string, Words> groups;
        Mistakes mistakes(column);
        for (const void* row : column.table->Rows()) {
            std::string key;
            for (auto other = by; other != words.end(); ++other)
                if (const auto alike = Beside(column, *other))
                    key += alike->Text(row) + " ";
            Words& before = groups[key];
            const std::string value = column.Text(row);
            // Compares with the first row of the group, not the one before, so one odd row is
            // reported once and not again for the row after it.
            if (words[1] == "same" && !before.empty() && value != before[0])
                mistakes.Add(row, "is " + value + ", but " + before[0] + " in the first row of " + key);
            if (words[1] == "differs" && std::ranges::count(before, value))
                mistakes.Add(row, value + " stands there twice");
            // The expected number is N plus the rows already seen in the group: with "counts from
            // 1" the third row must say 3. The order of the rows in the table therefore matters.
            if (words[1] == "counts" && value != std::to_string(std::atoi(words.at(3).c_str()) + before.size()))
                mistakes.Add(row, "is " + value + " in place " + std::to_string(before.size() + 1));
            // Comes after the checks, or a row would meet its own value and always count as
            // double.
            before.push_back(value);
        }
    }
}

void CheckLine(const std::string& line, Later& later, std::set<const MetaColumn*>& checked)
{
    const Words words = Split(line);
    // Must come before the search for "->", since "code" lines have an arrow too and would be
    // taken for rules about columns.
    if (words[0] == "code" || words[0] == "profile")
        return; // have their turn later
    if (const auto arrow = std::ranges::find(words, "->"); arrow != words.end())
        CheckNames({ words.begin(), arrow }, { arrow + 1, words.end() }, later, checked);
    else if (words[0] == "given")
        CheckGiven(words);
    else if (words[0] == "later")
        later.beginnings.insert(later.beginnings.end(), words.begin() + 1, words.end());
    else if (words.size() > 1 && (words[1] == "same" || words[1] == "differs" || words[1] == "counts"))
        CheckGroups(words);
    else if (words.size() > 1 && (words[1] == "has" || words[1] == "lacks")) {
        // Each word after "has" must stand in some cell of the column, each after "lacks" in none.
        // Lines that fit none of these forms go on to CheckValues, which reports what it cannot
        // read.
        const bool mustHave = words[1] == "has";
        for (const Column& column : FindColumns(words[0]))
            for (std::size_t i = 2; i < words.size(); i++)
                if (Names({ column.table->name + ("." + column.column->name) }).Has(words[i]) != mustHave)
                    Report(column.table->name + (": " + column.column->name) + (mustHave ? " must have " : " must not have ") + words[i]);
    } else
        CheckValues(line, words);
}

// A growth that rounding hides, or a kind without a value.
void CheckGrowth()
{
    for (const Column& column : FindColumns("*")) {
        if (column.column->type != &CellTypeOf(static_cast<const ReinforceData*>(nullptr)))
            continue;
        Mistakes mistakes(column);
        for (const void* row : column.table->Rows()) {
            const ReinforceData value(column.Text(row));
            // Equal values at levels 1 and 100 although something is added per level: the growth
            // is too small to show. A cap of level 1 is let through, as such a value has no levels
            // to grow in.
            if (value.addValue != 0 && value.maxLv != 1 && value.GetValue(1) == value.GetValue(100))
                mistakes.Add(row, column.Text(row) + " does not grow in a hundred levels");
        }
    }
}

// profile COLUMNS... or NAMES... under PAGES...: the profile lists the stats that these columns name under one of these pages, and no others.
void CheckProfile()
{
    // For each stat that something raises, the pages it may stand on.
    std::map<std::string, Words> pages;
    for (const std::string& line : Split(*Content::ReadText("rules.txt"), '\n'))
        if (const Words words = Split(line); words[0] == "profile") {
            // "or" is only looked for before "under". Without it, `others` equals `under`, and the
            // columns reach up to there.
            const auto under = std::ranges::find(words, "under"), others = std::find(words.begin(), under, "or");
            std::set<std::string> raised = Names({ words.begin() + 1, others }).known;
            if (others != under)
                raised.insert(others + 1, under);
            // Appends, because several lines may raise the same stat, and then each of their pages
            // will do.
            for (const std::string& stat : raised)
                pages[stat].insert(pages[stat].end(), under + 1, words.end());
        }
    for (const MetaStatKeyInfo* row : MetaInfoManager::metaStatKeyDictionary) {
        const std::string stat = row->statId.Key().Text();
        const auto found = pages.find(stat);
        // Shown and raised must go together: a line without a source is a mistake, and so is a
        // source without a line. Only a stat that is both shown and raised has its page compared;
        // hidden ones may have any category.
        if (row->isShowUI != (found != pages.end()))
            Report("StatKeyInfo " + stat
                   + ", isShowUI: " + (row->isShowUI ? "nothing raises it, its line would always say 0" : "it can be raised, but has no line"));
        else if (row->isShowUI && !std::ranges::count(found->second, EnumName(row->profileCategory)))
            Report(
                "StatKeyInfo " + stat + ", profileCategory: it is raised by " + found->second[0] + ", not by " + std::string(EnumName(row->profileCategory)));
    }
}

// A stage gets a boss only from the melee enemies of its own map.
void CheckStageBosses()
{
    if (MetaInfoManager::metaStageThemeInfos.Count() < 7)
        Report("StageThemeInfo: there must be 7 rows or more");
    for (const MetaStageThemeInfo* stage : MetaInfoManager::metaStageThemeInfos)
        if (std::ranges::none_of(MetaInfoManager::metaEnemyThemeInfos, [&](const MetaEnemyThemeInfo* enemy) {
                // One enemy must meet all four conditions; a melee enemy of this map that the
                // stage does not spawn is no help.
                return enemy->mapId == stage->mapId && enemy->attackRangeType == AttackRangeType::Melee && enemy->isNormalStage
                    && std::ranges::count(stage->spawnIndexes, enemy->index);
            }))
            Report("StageThemeInfo " + stage->mapId.Text() + ", spawnIndexes: no melee enemy of this map, so no boss comes");
}

// A daily dungeon needs a lock's row, or it stays closed for good, and a ticket that is handed out.
void CheckDungeons()
{
    Names locks({ "ContentsLockInfo.dataId" }), tickets({ "DailyEnterTicketInfo.itemId" });
    for (const MetaContentsInfo* row : MetaInfoManager::metaContentsInfos) {
        if (!ContentsUtils::IsNormalDungeon(row->dataId))
            continue;
        // An empty lock id is let through, as such a dungeon names no lock.
        if (const std::string lock = ContentsUtils::GetLockId(*row).Text(); !lock.empty() && !locks.Has(lock))
            Report("ContentsLockInfo: " + locks.Missing(lock));
        // An empty ticket is reported, since Names never holds an empty name.
        if (const std::string ticket = row->enterItemId.Text(); !tickets.Has(ticket))
            Report("DailyEnterTicketInfo: " + tickets.Missing(ticket));
    }
}

// The player touches what is lit, and would only hear the next line.
void CheckDialogs()
{
    for (const MetaTutorialDialogInfo* line : MetaInfoManager::metaTutorialDialogInfos) {
        const auto dialog = MetaInfoManager::metaTutorialDialogInfosDic.Find(line->dataId);
        // Lines with one dataId form a dialog. They are compared by address, so the list and the
        // dictionary must share the same row objects.
        if (line->punchType > 0 && line != dialog[dialog.Count() - 1])
            Report("TutorialDialogInfo " + line->dataId.Text() + ", punchType: only the last line can light something");
    }
}

// False when there are no tables yet.
bool Load(const std::string& folder)
{
    MetaInfoManager::TableTexts texts;
    // With an error code, a missing folder gives an empty loop in place of an exception, and Load
    // returns false.
    std::error_code error; // no folder, no tables
    for (const auto& file : std::filesystem::directory_iterator(folder, error))
        if (std::ifstream stream(file.path()); file.path().extension() == ".json")
            texts[file.path().stem()] = { std::istreambuf_iterator<char>(stream), {} };
    // Problems in a table are reported here, but do not stop the loading below; one run can so
    // list those of several tables. What the loading throws is caught in main.
    for (const auto& [name, text] : texts) {
        const auto& tables = MetaTableBase::All();
        const auto table = std::ranges::find_if(tables, [&](const MetaTableBase* known) { return known->name == name; });
        if (table == tables.end())
            Report("No row class reads the table " + name);
        else
            for (const auto& problem : TableJson::Read(**table, text).problems)
                Report(name + ", " + problem.Text());
    }
    if (!texts.empty())
        MetaInfoManager::Load(MetaTableBase::All(), texts);
    return !texts.empty();
}
}

int main(int count, char** arguments)
{
    Context run;
    const std::size_t statsOfCode = StatId::Count(); // tables add theirs
    const std::string folder = count > 1 ? arguments[1] : Content::Path("tables");
    try {
        // Missing tables are not a mistake, so the program ends with 0.
        if (!Load(folder)) {
            std::printf("There are no tables in %s\n", folder.c_str());
            return 0;
        }
    } catch (const std::exception& error) {
        Report(error.what());
        return 1; // without rows the rules say nothing
    }
    Later later;
    std::set<const MetaColumn*> checked;
    // The order of the lines counts: "later" lines and the first rule for a column affect those
    // below them. `later` and `checked` carry this from line to line.
    for (const std::string& line : Split(*Content::ReadText("rules.txt"), '\n'))
        if (!line.starts_with('#'))
            CheckLine(line, later, checked);
    // An empty folder makes ReadCodeNames take the game's code and the templates.
    CheckCode(count > 1 ? folder : "");
    if (count == 1)
        CheckStats(statsOfCode);
    CheckProfile();
    CheckGrowth();
    CheckStageBosses();
    CheckDungeons();
    CheckDialogs();
    std::printf("%d mistakes in the tables and in what the code names; %d cells name files that come later\n", problemCount, later.count);
    // Gives 1 for any number of mistakes, so a large count cannot wrap around to 0 in the exit
    // code.
    return problemCount > 0;
}
