#pragma once
#include "engine/DateTime.h"
#include <atomic>
#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace GameServer {

// What goes into a statement and comes out of it. Moments are kept as texts, which sort as they should.
class SqlValue {
public:
    SqlValue() = default;
    SqlValue(std::int64_t number) : value(number) {}
    SqlValue(int number) : SqlValue(std::int64_t{ number }) {}
    SqlValue(bool flag) : SqlValue(std::int64_t{ flag }) {}
    SqlValue(double number) : value(number) {}
    SqlValue(std::string text) : value(std::move(text)) {}
    SqlValue(std::string_view text) : value(std::string(text)) {}
    SqlValue(const char* text) : value(std::string(text)) {}
    SqlValue(DateTime time) : value(time.Text()) {}

    bool IsNull() const { return std::holds_alternative<std::monostate>(value); }
    std::int64_t Integer() const;
    double Number() const;
    std::string Text() const;
    std::int64_t Length() const; // of a text
    DateTime Time() const { return DateTime::Parse(Text()); }

private:
    friend class Database;
    std::variant<std::monostate, std::int64_t, double, std::string> value;
};
using SqlRow = std::vector<SqlValue>;

// The one file in which the server keeps everything. Values are bound, never written into the statement:
//     database.Run("UPDATE accounts SET email = ? WHERE id = ?", email, id);
//     for (const SqlRow& row : database.All("SELECT nickname, level FROM members WHERE guild = ?", guild)) ... row[0].Text() ...
// Mistakes are thrown.
class Database {
public:
    explicit Database(const std::string& file); // made when there is none
    ~Database();
    Database(const Database&) = delete;

    template<class... A> int Run(std::string_view statement, const A&... values) // the number of rows that it changed
    {
        Execute(statement, { SqlValue(values)... });
        return ChangeCount();
    }
    template<class... A> std::vector<SqlRow> All(std::string_view statement, const A&... values) { return Execute(statement, { SqlValue(values)... }); }
    template<class... A> std::optional<SqlRow> First(std::string_view statement, const A&... values)
    {
        auto rows = All(statement, values...);
        return rows.empty() ? std::nullopt : std::optional(std::move(rows.front()));
    }
    std::int64_t LastId() const; // of the row that was inserted last

    // All changes up to Commit happen together or not at all, and outlive the process. Settle waits until they outlive a power failure, too:
    // whoever tells of them calls it first. Meanwhile other threads may use the database, and one writing of the disk serves all who wait.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        Transaction(const Transaction&) = delete;
        std::int64_t Commit(); // answers its number for Settle; 0: it has changed nothing

    private:
        Database& database;
        const int changesBefore;
        bool isOpen = true;
    };
    std::int64_t LastCommit() const { return lastCommit; }
    void Settle(std::int64_t commit); // throws when the disk fails

private:
    std::vector<SqlRow> Execute(std::string_view statement, const std::vector<SqlValue>& values);
    int ChangeCount() const;
    void MakeTables();
    [[noreturn]] void Fail(std::string_view statement) const;

    sqlite3* handle = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> prepared;
    int log = -1; // the file into which commits are written
    std::atomic<std::int64_t> lastCommit = 0, lastSettled = 0;
    std::mutex disk;
};

// Of a token or session only this is kept: a copy of the database opens no account.
std::string HashOf(const std::string& secret);

// The tables of a feature, beside the code that uses them:
//     static const SqlTables tables{ "chat", { "CREATE TABLE chat (id INTEGER PRIMARY KEY AUTOINCREMENT, line TEXT)" } };
// Each step runs once on every database. What players have already is changed by another step at the end. The name of a column that notes when
// something was done stands in ForgetFuture (Jobs.cpp), too: else a clock that was ahead holds it up until that day comes.
struct SqlTables {
    SqlTables(const char* name, std::vector<const char*> steps);
};

// What a change of content/ asks of players who began before it: ContentChanges.cpp holds all of them, in one order. Each runs once on every
// database, together with those behind it or not at all, when all tables are there and nobody plays. Whoever still runs the old content must
// sign in again, or he would save over it.
struct ContentChanges {
    ContentChanges(std::vector<void (*)(Database&)> steps);
};

}
