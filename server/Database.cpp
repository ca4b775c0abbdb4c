#include "server/Database.h"
#include "engine/Crypto.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include <cerrno>
#include <fcntl.h>
#include <sqlite3.h>
#include <stdexcept>
#include <system_error>
#include <unistd.h>

using namespace GameServer;

std::int64_t SqlValue::Integer() const
{
    if (const auto* number = std::get_if<double>(&value))
        return ToInteger<std::int64_t>(*number);
    std::int64_t number = 0;
    if (const auto* text = std::get_if<std::string>(&value))
        ReadNumber(*text, number);
    const auto* integer = std::get_if<std::int64_t>(&value);
    return integer ? *integer : number;
}
double SqlValue::Number() const
{
    const auto* number = std::get_if<double>(&value);
    return number ? *number : static_cast<double>(Integer());
}
std::string SqlValue::Text() const
{
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    if (const auto* number = std::get_if<double>(&value))
        return PlainNumber(*number);
    return IsNull() ? "" : std::to_string(Integer());
}

std::int64_t SqlValue::Length() const
{
    const auto* text = std::get_if<std::string>(&value);
    return text ? static_cast<std::int64_t>(text->size()) : 0;
}

std::string GameServer::HashOf(const std::string& secret) { return Crypto::ToHex(Crypto::Sha256(secret)); }

// --- the tables of all features --------------------------------------------------------------------------------------

namespace {
struct Feature {
    const char* name;
    std::vector<const char*> steps;
};
std::vector<Feature>& Features()
{
    static std::vector<Feature> features;
    return features;
}
}

SqlTables::SqlTables(const char* name, std::vector<const char*> steps) { Features().push_back({ name, std::move(steps) }); }

static std::vector<void (*)(Database&)>& Changes()
{
    static std::vector<void (*)(Database&)> changes;
    return changes;
}
ContentChanges::ContentChanges(std::vector<void (*)(Database&)> steps) { Changes() = std::move(steps); }

void Database::MakeTables()
{
    Transaction transaction(*this);
    Run("CREATE TABLE IF NOT EXISTS steps (feature TEXT PRIMARY KEY, done INTEGER) WITHOUT ROWID");
    const auto catchUp = [this](const char* name, const auto& steps, auto run) { // whether there was anything to do
        const auto known = First("SELECT done FROM steps WHERE feature = ?", name);
        const auto done = known ? static_cast<std::size_t>((*known)[0].Integer()) : 0;
        for (std::size_t step = done; step < steps.size(); step++)
            run(steps[step]);
        if (done < steps.size())
            Run("REPLACE INTO steps VALUES (?, ?)", name, static_cast<int>(steps.size()));
        return done < steps.size();
    };
    for (const Feature& feature : Features())
        catchUp(feature.name, feature.steps, [this](const char* step) { Run(step); });
    if (catchUp("content", Changes(), [this](auto step) { step(*this); }))
        Run("UPDATE accounts SET token = NULL, session = NULL, has_loaded = 0");
    transaction.Commit();
}

// --- statements ------------------------------------------------------------------------------------------------------

Database::Database(const std::string& file)
{
    // One thread at a time uses it.
    if (sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr) != SQLITE_OK)
        Fail("open " + file);
    // Two servers on one file would each believe in sessions of their own, so the first one keeps it.
    // The disk holds up everybody, so its turns are few: once for so many pages, and never for what is undone.
    for (const char* setting : { "PRAGMA locking_mode = EXCLUSIVE", "PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL",
             "PRAGMA wal_autocheckpoint = 4000", "PRAGMA cache_size = -64000" })
        Run(setting);
    MakeTables();
    log = open((file + "-wal").c_str(), O_RDONLY | O_CLOEXEC); // of one in memory there is none
}

Database::~Database()
{
    if (log >= 0)
        close(log);
    for (const auto& [text, statement] : prepared)
        sqlite3_finalize(statement);
    sqlite3_close(handle);
}

// Never with the values: they may be secrets.
void Database::Fail(std::string_view statement) const
{
    const std::string error = "[Database] " + std::string(statement) + ": " + sqlite3_errmsg(handle);
    if (sqlite3_errcode(handle) == SQLITE_FULL)
        throw std::system_error(std::make_error_code(std::errc::no_space_on_device), error);
    throw std::runtime_error(error);
}

std::int64_t Database::LastId() const { return sqlite3_last_insert_rowid(handle); }
int Database::ChangeCount() const { return sqlite3_changes(handle); }

std::vector<SqlRow> Database::Execute(std::string_view text, const std::vector<SqlValue>& values)
{
    auto found = prepared.find(text);
    if (found == prepared.end()) {
        sqlite3_stmt* made = nullptr;
        if (sqlite3_prepare_v2(handle, text.data(), static_cast<int>(text.size()), &made, nullptr) != SQLITE_OK)
            Fail(text);
        found = prepared.emplace(text, made).first;
    }
    sqlite3_stmt* const statement = found->second;
    struct Reset {
        sqlite3_stmt* statement;
        ~Reset() { sqlite3_reset(statement), sqlite3_clear_bindings(statement); }
    } reset{ statement };

    int place = 0;
    for (const SqlValue& value : values) {
        place++;
        if (const auto* integer = std::get_if<std::int64_t>(&value.value))
            sqlite3_bind_int64(statement, place, *integer);
        else if (const auto* number = std::get_if<double>(&value.value))
            sqlite3_bind_double(statement, place, *number);
        else if (const auto* bytes = std::get_if<std::string>(&value.value))
            sqlite3_bind_text(statement, place, bytes->data(), static_cast<int>(bytes->size()), SQLITE_STATIC);
    }

    std::vector<SqlRow> rows;
    for (int result; (result = sqlite3_step(statement)) != SQLITE_DONE;) {
        if (result != SQLITE_ROW)
            Fail(text);
        SqlRow& row = rows.emplace_back(static_cast<std::size_t>(sqlite3_column_count(statement)));
        for (int column = 0; column < static_cast<int>(row.size()); column++)
            switch (sqlite3_column_type(statement, column)) {
            case SQLITE_NULL: break;
            case SQLITE_INTEGER: row[column] = std::int64_t{ sqlite3_column_int64(statement, column) }; break;
            case SQLITE_FLOAT: row[column] = sqlite3_column_double(statement, column); break;
            default: {
                const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
                row[column] = std::string_view(bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
            }
            }
    }
    return rows;
}

// --- transactions ----------------------------------------------------------------------------------------------------

Database::Transaction::Transaction(Database& database) : database(database), changesBefore(sqlite3_total_changes(database.handle))
{
    database.Run("BEGIN IMMEDIATE");
}
Database::Transaction::~Transaction()
{
    if (isOpen)
        sqlite3_exec(database.handle, "ROLLBACK", nullptr, nullptr, nullptr);
}
std::int64_t Database::Transaction::Commit()
{
    database.Run("COMMIT");
    isOpen = false;
    return sqlite3_total_changes(database.handle) == changesBefore ? 0 : ++database.lastCommit;
}

void Database::Settle(std::int64_t commit)
{
    if (commit <= lastSettled)
        return;
    const std::scoped_lock turn(disk);
    if (commit <= lastSettled) // with those of somebody else
        return;
    const std::int64_t written = lastCommit;
    if (log >= 0 && fdatasync(log) != 0)
        throw std::system_error(errno, std::generic_category(), "[Database] the disk");
    lastSettled = written;
}
