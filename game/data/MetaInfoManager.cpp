/*
 * Turns the texts of tables into rows, puts these in place of the present ones and offers the
 * `table` developer command. Read parses without touching the run, so LoadGameData can do it in
 * the background; Take then logs, replaces the rows and calls the refreshers. At start-up
 * LocalizingInit has to fetch its text from GameData before Init clears it. Load and LoadContent
 * go through the same Read and Take without waiting for frames.
 */
#include "data/MetaInfoManager.h"
#include "data/TableJson.h"
#include "data/TextTables.h"
#include "engine/Content.h"
#include "engine/DeveloperCommand.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include "engine/Suggest.h"
#include "framework/InputBlockers.h"
#include "framework/SaveUtils.h"
#include <stdexcept>

namespace {
// A type of its own, because State is asked by type.
struct Downloaded {
    MetaInfoManager::TableTexts texts;
};

struct ReadTables {
    std::vector<LoadedTables::NewRows> rows;
    std::vector<std::string> errors; // tables that stay empty
};

// Without a look at anything of the present run, so that another thread can do it.
ReadTables Read(const std::vector<const MetaTableBase*>& tables, const MetaInfoManager::TableTexts& texts)
{
    ReadTables all;
    for (const MetaTableBase* table : tables) {
        const auto text = texts.find(table->name);
        if (text == texts.end() || text->second.empty()) {
            all.errors.push_back(std::string("[MetaInfoManager] No data found for '") + table->name + "'");
            // An entry without rows still goes in, so that Replace empties the table instead of
            // leaving the rows of an earlier load.
            all.rows.push_back({ table, {}, {} });
            continue;
        }
        TableJson::Result read = TableJson::Read(*table, text->second);
        if (!read.isTable)
            all.errors.push_back(std::string("[MetaInfoManager] Invalid JSON data for '") + table->name + "'");
        // FailLoading doesn't return, so a fatal problem ends the reading before anything in the
        // run has changed.
        for (const auto& problem : read.problems)
            if (problem.IsFatal())
                FailLoading(*table, problem.Text());
        all.rows.push_back(std::move(read.rows));
    }
    return all;
}

void Take(ReadTables read)
{
    for (const std::string& error : read.errors)
        Log::Error(error);
    // Replace throws on a forbidden repeat. The refreshers are then not reached, and what they
    // have worked out still fits the old tables.
    State<LoadedTables>().Replace(std::move(read.rows));
    MetaInfoManager::TablesLoaded::ForEach([](MetaInfoManager::TableUser, auto refresh) { refresh(); });
}

// `tables` comes by value because the coroutine goes on after its caller's expression has ended.
Task<> LoadGameData(std::vector<const MetaTableBase*> tables)
{
    // A text may also lie among the preferences, to try out a table on one device.
    MetaInfoManager::TableTexts& texts = MetaInfoManager::GameData();
    // A text that is already there wins, even an empty one, since only its name is looked for.
    for (const MetaTableBase* table : tables)
        if (!texts.contains(table->name))
            if (std::string text = SaveUtils::Get(table->name, std::string()); !text.empty())
                texts[table->name] = std::move(text);
    ReadTables read;
    // The lambda refers to locals of this coroutine, which live on while it waits. The texts must
    // not be changed until it is done.
    co_await InBackground([&] { read = Read(tables, texts); });
    Take(std::move(read));
}
}

MetaInfoManager::TableTexts& MetaInfoManager::GameData() { return State<Downloaded>().texts; }

Task<> MetaInfoManager::LocalizingInit()
{
    co_await LoadGameData({ &META_LOCALIZING_INFO });
    // Each load adds an owner that keeps its rows alive; without this, the texts of earlier loads
    // would pile up.
    State<LoadedTables>().FreeEarlier(META_LOCALIZING_INFO); // whoever asks for a text copies it
}

Task<> MetaInfoManager::Init()
{
    auto tables = MetaTableBase::All();
    std::erase(tables, &META_LOCALIZING_INFO);
    co_await Behind(&IndicatorUtils::Create, &IndicatorUtils::HideIndicator, [&] { return LoadGameData(tables); });
    // Only after the load, which reads the texts in place.
    GameData().clear();
}

void MetaInfoManager::Load(const std::vector<const MetaTableBase*>& tables, const TableTexts& texts) { Take(Read(tables, texts)); }

void MetaInfoManager::LoadContent()
{
    // The first call loads into the present run and keeps a copy. If that throws, the static stays
    // unset and the next call tries again.
    static const LoadedTables loaded = [] {
        Load(MetaTableBase::All(), ReadContent());
        return State<LoadedTables>();
    }();
    State<LoadedTables>() = loaded;
    // The assignment goes past Take, so the refreshers have to be called here.
    TablesLoaded::ForEach([](TableUser, auto refresh) { refresh(); });
}

MetaInfoManager::TableTexts MetaInfoManager::ReadContent()
{
    TableTexts texts;
    for (const MetaTableBase* table : MetaTableBase::All())
        if (auto text = Content::ReadText(std::string("tables/") + table->name + ".json"))
            texts[table->name] = std::move(*text);
    return texts;
}

namespace {
const MetaTableBase& FindTable(const std::string& name)
{
    std::vector<std::string_view> names;
    for (const MetaTableBase* table : MetaTableBase::All()) {
        if (name == table->name)
            return *table;
        names.push_back(table->name);
    }
    throw std::runtime_error("There is no table " + name + DidYouMean(name, names));
}

// By its id, dataId or first column, else by its place.
const void* FindRow(const MetaTableBase& table, const std::string& key)
{
    // Goes column by column, not row by row: a match in an earlier column wins over one in a later
    // column, even if its row comes later.
    for (const MetaColumn& column : table.RowType().columns)
        if (column.name == "id" || column.name == "dataId" || &column == &table.RowType().columns.front())
            for (const void* row : table.Rows())
                if (column.Text(row) == key)
                    return row;
    // Places count from 1, so "3" means Rows()[2]. Text without a leading number becomes 0 and is
    // refused like a place past the end.
    const std::size_t place = std::strtoul(key.c_str(), nullptr, 10);
    if (place == 0 || place > table.Rows().size())
        throw std::runtime_error(std::string(table.name) + " has no row " + key);
    return table.Rows()[place - 1];
}

// The table found in the condition of the `else if` is still in scope in the last `else`, which
// lists its columns.
const DeveloperCommand showTable{ "table", "[NAME [ROW]]: the tables and how many rows they have, the columns of one, or a row by its id",
    [](const Arguments& arguments) {
        std::string text;
        if (arguments.Count() == 0)
            for (const MetaTableBase* table : MetaTableBase::All())
                text += table->name + (" " + std::to_string(table->Rows().size())) + "\n";
        else if (const MetaTableBase& table = FindTable(arguments.Text(0)); arguments.Count() > 1)
            text = TableJson::Write(table, FindRow(table, arguments.Rest(1)));
        else
            for (const MetaColumn& column : table.RowType().columns)
                text += column.name + ": " + column.type->name + "\n";
        return text;
    } };
}
