#include "server/Faults.h"
#include "engine/Format.h"
#include "engine/Suggest.h"
#include "server/Operator.h"
#include "server/Request.h"
#include <algorithm>
#include <stdexcept>

using namespace GameServer;

static const SqlTables tables{ "faults",
    {
        // path "all"; remaining null: until it is ended
        "CREATE TABLE faults (fault TEXT, path TEXT, remaining INTEGER, value REAL, PRIMARY KEY (fault, path))",
    } };

Faults Faults::Take(Database& database, std::string_view path)
{
    Faults faults;
    bool isCounted = false;
    for (const SqlRow& row : database.All("SELECT fault, value, remaining FROM faults WHERE path IN ('all', ?)", path))
        if (const auto fault = EnumFromName<Fault>(row[0].Text())) {
            faults.met.push_back({ *fault, row[1].Number() });
            isCounted |= !row[2].IsNull();
        }
    if (isCounted) {
        Database::Transaction transaction(database);
        database.Run("UPDATE faults SET remaining = remaining - 1 WHERE path IN ('all', ?)", path);
        database.Run("DELETE FROM faults WHERE remaining <= 0");
        transaction.Commit();
    }
    return faults;
}

static auto Find(const auto& met, Fault fault)
{
    return std::ranges::find_if(met, [fault](const auto& one) { return one.fault == fault; });
}
bool Faults::Has(Fault fault) const { return Find(met, fault) != met.end(); }
double Faults::Value(Fault fault) const
{
    const auto found = Find(met, fault);
    return found == met.end() ? 0 : found->value;
}

// --- operator commands -----------------------------------------------------------------------------------------------

std::string Faults::List(Database& database)
{
    std::string text;
    for (const SqlRow& row : database.All("SELECT fault, path, remaining, value FROM faults")) {
        const std::string end = row[2].IsNull() ? "until it is ended" : row[2].Text() + " more replies";
        text += Format("{0}{1} for {2}, {3}, value {4}", text.empty() ? "" : "\n", row[0].Text(), row[1].Text(), end, row[3].Number());
    }
    return text.empty() ? "no faults" : text;
}

static std::string FindPath(const std::string& typed)
{
    std::vector<std::string_view> shortNames;
    for (const std::string_view name : Paths::Names()) {
        const std::string_view file = name.substr(name.rfind('/') + 1);
        shortNames.push_back(file.substr(0, file.find('.')));
        if (typed == name || typed == shortNames.back())
            return std::string(name);
    }
    throw std::invalid_argument("there is no path " + typed + DidYouMean(typed, shortNames));
}

static std::string BringUp(Database& database, DateTime, const Arguments& arguments)
{
    if (arguments.Count() == 0)
        return Faults::List(database);
    const std::string name = arguments.Text(0), typed = arguments.Text(1, "all"), count = arguments.Text(2, "on");
    if (!EnumFromName<Fault>(name)) {
        std::vector<std::string_view> names;
        for (const auto& [known, fault] : EnumValues<Fault>())
            names.push_back(known);
        throw std::invalid_argument("there is no fault " + name + DidYouMean(name, names));
    }
    const std::string path = typed == "all" ? typed : FindPath(typed);
    database.Run("DELETE FROM faults WHERE fault = ? AND path = ?", name, path);
    if (count != "off")
        database.Run("INSERT INTO faults VALUES (?, ?, ?, ?)", name, path, count == "on" ? SqlValue() : SqlValue(static_cast<int>(arguments.Number(2))),
            arguments.Number(3, 0));
    return Faults::List(database);
}

static std::string EndAll(Database& database, DateTime, const Arguments&) { return Format("{0} faults ended", database.Run("DELETE FROM faults")); }

static const OperatorCommands commands{
    { "fault",
        "[FAULT [PATH | all] [on | off | REPLIES] [VALUE]]: shows or brings up faults: Maintenance (minutes), WrongToken, Refuse (error code), "
        "Delay (seconds), LostRequest, LostReply, HttpError, EmptyReply, Garbage, WrongEpoch",
        &BringUp },
    { "nofaults", ": ends all faults", &EndAll },
};
