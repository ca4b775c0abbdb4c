#pragma once
#include "engine/Maps.h"
#include "framework/SingletonBehaviour.h"
#include "player/ServerInfo.h"
#include <map>
#include <memory>

// What loading and saving know of a manager: one table of the player's state.
class ServerTable {
public:
    virtual ~ServerTable() = default;
    virtual std::string_view GetTableName() const = 0;
    virtual void RefreshServerInfo() = 0;           // anew from the player's data as they were loaded last
    virtual Json GetServerDatas() = 0;              // the marked records' rows, which lose their marks; missing without any
    virtual void SaveFinished(bool isAccepted) = 0; // what a refused save carried is marked again
    virtual Json GetRows() = 0;                     // all records, marks untouched
    virtual std::string GetKeyColumns() const = 0;  // "equipType, itemId", as in network/PlayerTables.h

protected:
    void Register();                   // with the save layer
    const Json& GetServerData() const; // the table's rows in the player's data
    Json Payload(Json::Array rows) const;
};

// Base of every record manager. A table of the player's state is a record class and
//
//     class ItemManager : public ServerManager<ItemManager, ItemInfo, &ItemInfo::itemId> {}; // and its key columns
//     SERVER_TABLE(ItemManager) // in the .cpp
// The table is called like the record, "User_ItemInfo", unless the manager has a TableName() of its own. The manager owns its records;
// a Ref to one may be kept. Of a table with one row for each player, First() is that row.
template<class Self, class Record, auto... keys>
class ServerManager : public SingletonBehaviour<Self>, public ServerTable {
public:
    using Key = std::tuple<std::remove_cvref_t<decltype(std::declval<Record>().*keys)>...>;
    using Records = OrderedMap<Key, std::unique_ptr<Record>>;

    const Records& CurrServerInfos() const { return currServerInfos; }
    Record* Find(const std::type_identity_t<std::remove_cvref_t<decltype(std::declval<Record>().*keys)>>&... key) const
    {
        const auto* found = currServerInfos.Find(Key(key...));
        return found ? found->get() : nullptr;
    }
    Record* First() const { return currServerInfos.IsEmpty() ? nullptr : currServerInfos.At(0).second.get(); }
    // A record that the server doesn't know yet: it goes with the next save.
    Record& Add(std::unique_ptr<Record> record)
    {
        Watch(*record);
        record->isChangedValue = true;
        Record& added = *record;
        currServerInfos[KeyOf(added)] = std::move(record);
        return added;
    }
    Record& FindOrAdd(const std::type_identity_t<std::remove_cvref_t<decltype(std::declval<Record>().*keys)>>&... key)
    {
        if (Record* found = Find(key...))
            return *found;
        auto made = std::make_unique<Record>();
        ((made.get()->*keys = key), ...);
        return Add(std::move(made));
    }
    void Remove(const Record& record) { currServerInfos.Remove(KeyOf(record)); }

    static std::string_view TableName()
    {
        static const std::string name = "User_" + std::string(detail::TypeName<Record>());
        return name;
    }
    std::string_view GetTableName() const override { return Self::TableName(); }
    void RefreshServerInfo() override { ReadRows(GetServerData()); }
    void ReadRows(const Json& rows) // in place of all records
    {
        currServerInfos.Clear();
        for (const Json& row : rows.Items()) {
            auto record = std::make_unique<Record>();
            ForEachField(*record, [&](std::string_view column, auto& field) {
                if (!row[column].IsMissing()) // else the record's own first value holds
                    RecordField::Read(row, column, field);
            });
            Watch(*record);
            const Key key = KeyOf(*record);
            if (currServerInfos.Contains(key))
                Log::Error("[" + std::string(GetTableName()) + "] Two rows have the same key, the later one counts: " + row.Text());
            currServerInfos[key] = std::move(record);
        }
        Refreshed();
    }
    Json GetServerDatas() override
    {
        Json::Array rows;
        for (const auto& [key, record] : currServerInfos)
            if (std::exchange(record->isChangedValue, false)) {
                rows.push_back(RowOf(*record));
                taken.emplace_back(record.get());
            }
        return rows.empty() ? Json() : Payload(std::move(rows));
    }
    void SaveFinished(bool isAccepted) override
    {
        for (const auto& record : std::exchange(taken, {}))
            if (!isAccepted && record)
                record->isChangedValue = true;
    }
    Json GetRows() override
    {
        Json rows = Json::EmptyArray();
        for (const auto& [key, record] : currServerInfos)
            rows.Add(RowOf(*record));
        return rows;
    }

    std::string GetKeyColumns() const override
    {
        Record sample;
        std::string names;
        const auto add = [&](const void* key) {
            ForEachField(sample, [&](std::string_view column, auto& field) {
                if (&field == key)
                    names.append(names.empty() ? "" : ", ").append(column);
            });
        };
        (add(&(sample.*keys)), ...);
        return names;
    }

    void OnCreated() override
    {
        SingletonBehaviour<Self>::OnCreated();
        Register();
    }

protected:
    virtual void Refreshed() {} // for what a feature derives or completes after loading
    void MarkAll()              // the next save carries the whole table
    {
        for (const auto& [key, record] : currServerInfos)
            record->isChangedValue = true;
    }

private:
    static Key KeyOf(const Record& record) { return Key(record.*keys...); }
    static void Watch(Record& record)
    {
        record.isChangedValue = false;
        ForEachField(record, [&](std::string_view, auto& field) {
            if constexpr (requires { field.MarksChangesOf(record); })
                field.MarksChangesOf(record);
        });
    }
    static Json RowOf(Record& record)
    {
        Json row = Json::EmptyObject();
        ForEachField(record, [&]<class F>(std::string_view column, F& field) {
            if constexpr (!isLoadedOnly<F>)
                row.Set(column, RecordField::Write(field));
        });
        return row;
    }

    Records currServerInfos;
    std::vector<Ref<Record>> taken; // by the save under way
};

// The order in which the tables are loaded is that of network/PlayerTables.h.
struct ServerTableEntry {
    std::string_view name;
    ServerTable* (*instance)();
    static bool Add(ServerTableEntry entry);
    static const ServerTableEntry* Find(std::string_view name); // null while its feature isn't built
    static const std::map<std::string_view, ServerTableEntry>& All();
};
#define SERVER_TABLE(Manager)                                                                               \
    COMPONENT(Manager)                                                                                      \
    static const bool isTable##Manager = ServerTableEntry::Add({ Manager::TableName(), []() -> ServerTable* { return Manager::Instance(); } });
