#include "server/Database.h"
#include <sqlite3.h>
#include <stdexcept>

Database::Database(const std::string& path)
{
    if (sqlite3_open(path.c_str(), &connection) != SQLITE_OK) {
        const std::string reason = sqlite3_errmsg(connection);
        sqlite3_close(connection);
        throw std::runtime_error(path + ": " + reason);
    }
    sqlite3_busy_timeout(connection, 5000);
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = FULL");
}

Database::~Database()
{
    for (const auto& [text, statement] : prepared)
        sqlite3_finalize(statement);
    sqlite3_close(connection);
}

void Database::Fail() const { throw std::runtime_error(std::string("database: ") + sqlite3_errmsg(connection)); }

std::vector<Database::Row> Database::Run(std::string_view text, const std::vector<Value>& values)
{
    auto found = prepared.find(text);
    if (found == prepared.end()) {
        sqlite3_stmt* made = nullptr;
        if (sqlite3_prepare_v2(connection, text.data(), static_cast<int>(text.size()), &made, nullptr) != SQLITE_OK)
            Fail();
        found = prepared.emplace(text, made).first;
    }
    sqlite3_stmt* statement = found->second;
    for (int place = 0; place < static_cast<int>(values.size()); place++)
        if (const auto* number = std::get_if<std::int64_t>(&values[place]))
            sqlite3_bind_int64(statement, place + 1, *number);
        else {
            const auto& bound = std::get<std::string>(values[place]);
            sqlite3_bind_text(statement, place + 1, bound.data(), static_cast<int>(bound.size()), SQLITE_TRANSIENT);
        }

    std::vector<Row> rows;
    int step;
    while ((step = sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); column++) {
            const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(bytes ? bytes : "", bytes ? sqlite3_column_bytes(statement, column) : 0);
        }
    }
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    if (step != SQLITE_DONE)
        Fail();
    return rows;
}

std::string Database::Find(std::string_view statement, const std::vector<Value>& values)
{
    const auto rows = Run(statement, values);
    return rows.empty() ? std::string() : rows[0][0];
}

std::int64_t Database::LastId() const { return sqlite3_last_insert_rowid(connection); }

Database::Transaction::Transaction(Database& database) : database(database) { database.Run("BEGIN IMMEDIATE"); }
Database::Transaction::~Transaction()
{
    if (isCommitted)
        return;
    try {
        database.Run("ROLLBACK");
    } catch (const std::exception&) { // after a full disk the database has already done so
    }
}
void Database::Transaction::Commit()
{
    database.Run("COMMIT");
    isCommitted = true;
}
