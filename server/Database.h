#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// The file that holds everything the server knows. What a transaction has committed survives a killed process and a power
// failure. Values are always bound, never written into a statement. Errors throw.
class Database {
public:
    using Value = std::variant<std::int64_t, std::string>;
    using Row = std::vector<std::string>; // columns as texts

    explicit Database(const std::string& path);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    std::vector<Row> Run(std::string_view statement, const std::vector<Value>& values = {});
    std::string Find(std::string_view statement, const std::vector<Value>& values = {}); // the first column of the first row, or nothing
    std::int64_t LastId() const;

    // Takes everything back that was done since it began, unless it is committed.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        void Commit();
    private:
        Database& database;
        bool isCommitted = false;
    };

private:
    [[noreturn]] void Fail() const;
    sqlite3* connection = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> prepared;
};
