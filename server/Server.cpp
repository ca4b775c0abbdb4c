/*
 * Takes a request from its text to the text of its reply, enciphered both ways unless the path is
 * plain. Ask reads it into a Call without a turn, then takes one, runs the due jobs and has Try
 * and Do find the answer. Do works in one transaction and returns an Outcome, whose reply is
 * written after the turn has been given back and its commit settled. Sign-ins, operator commands
 * and jobs take their turns from the same object, which keeps their work on the database apart.
 */
#include "server/Server.h"
#include "engine/Crypto.h"
#include "engine/Format.h"
#include "network/OsCrypto.h"
#include "server/Accounts.h"
#include "server/Faults.h"
#include "server/Jobs.h"
#include "server/Limits.h"
#include "server/Operator.h"
#include "server/Settings.h"
#include "server/SignIn.h"
#include <system_error>
#include <thread>
#include <utility>

using namespace GameServer;
using Ostrelle::OsCrypto::DecryptData;
using Ostrelle::OsCrypto::EncryptData;

// What was answered to the last requests that must not be done twice.
static const SqlTables tables{ "replies",
    {
        "CREATE TABLE replies (player INTEGER, path TEXT, hash TEXT, reply TEXT, has_arrived INTEGER, PRIMARY KEY (player, path)) WITHOUT ROWID",
        "CREATE INDEX replies_by_hash ON replies (hash)",
        "DROP TABLE replies",
        "CREATE TABLE replies (id INTEGER PRIMARY KEY, hash TEXT UNIQUE, player INTEGER, reply TEXT)",
        "CREATE INDEX replies_by_player ON replies (player)",
    } };

// --- what came in ----------------------------------------------------------------------------------------------------

struct Server::Call {
    std::string name;   // "ServerDB/GetVersion.php"
    int gameServer = 0; // at whose address it came; 0: that of the accounts
    // Stays null for an unknown name and for an address with a bad server number; Do refuses both.
    const Path* path = nullptr;
    Json fields; // missing when nobody can read them
    bool isTooLarge = false;
    std::string hash; // two equal ones are the same request, sent again; empty: none can be told from another
    std::string user; // whom another sign-in service knows by the request's token

    // Do asks this twice: before the work, to look for an earlier reply, and after it, to store
    // the new one. A call without a key has no hash and does neither.
    bool IsDoneOnce() const { return !hash.empty() && path && !path->Has(MayRepeat); }

    // "/game/NAME" or "/servers/2/NAME"
    Call(std::string_view address, const std::string& data, const std::string& key)
    {
        if (address.starts_with("/servers/")) {
            // Nine is the length of "/servers/". Of "/servers/2/NAME" this leaves "2/NAME" with
            // the slash at 1, so the "2" is read as the number and "/NAME" remains.
            address.remove_prefix(9);
            const std::size_t slash = std::min(address.find('/'), address.size());
            if (!ReadNumber(address.substr(0, slash), gameServer) || gameServer <= 0)
                return;
            address.remove_prefix(slash);
        } else if (address.starts_with("/game/"))
            address.remove_prefix(5);
        // Both forms of address still have one slash in front here. An empty address has none, and
        // substr(1) would throw on it, hence the min.
        name = address.substr(std::min<std::size_t>(1, address.size()));
        path = Paths::Find(name);
        try {
            // The path had to be found first, since its row tells whether the text is enciphered.
            // An unknown path counts as enciphered, and no data at all as an empty object.
            const std::string text = data.empty() ? "{}" : path && path->Has(IsPlain) ? data : DecryptData(data);
            if (Json read = Json::Parse(text); read.IsObject()) {
                isTooLarge = !Limits::AreKept(read);
                fields = std::move(read);
            }
            // Key, name and text all count, so a key used again for another question means new
            // work. This comes last: a text that can't be read has thrown before and leaves the
            // hash empty.
            if (!key.empty())
                hash = Crypto::ToHex(Crypto::Sha256(key + "\n" + name + "\n" + text));
        } catch (const std::exception&) {
            // made with another key, or not by a client
        }
    }
};

static std::string Text(Reply reply)
{
    // The reply is a copy of this function's own, so `complete` may fill it in. Do may have the
    // same reply written twice, once to store it and once to send it.
    if (reply.complete)
        reply.complete(reply.returnValue);
    Json text = Json::Object{ { "isSuccess", true }, { "message", "" }, { "code", reply.code }, { "errorCode", 0 }, { "errorKey", "" } };
    if (!reply.returnValue.IsMissing())
        text.Set("returnValue", reply.returnValue);
    for (const auto& [name, value] : reply.beside.Members())
        text.Set(name, value);
    return text.Text();
}
static std::string Text(const Refusal& refusal)
{
    // The number of a refusal stands in both code and errorCode. A Reply with the code
    // Refusal::Maintenance, in contrast, goes out with isSuccess true and errorCode 0.
    return Json(Json::Object{ { "isSuccess", false }, { "message", refusal.what() }, { "code", refusal.errorCode }, { "errorCode", refusal.errorCode },
                    { "errorKey", "" }, { "returnValue", refusal.returnValue } })
        .Text();
}

static std::function<std::string()> Later(Reply reply)
{
    // The function owns the reply, as it is called when Do and its Request are gone.
    return [reply = std::move(reply)] { return Text(reply); };
}

// --- the work --------------------------------------------------------------------------------------------------------

static Json MaintenanceRows(Database& database, DateTime now, double minutes)
{
    Json row = ServerSetting(database, "maintenance");
    row.Set("isMaintenance", 1);
    // The fault's value counts in minutes: 90 at 10:00 makes 5400 seconds and an end at 11:30.
    row.Set("server_check_end_time", (now + TimeSpan::Seconds(minutes * 60)).Text());
    row.Set("create_time", now.Text());
    row.Set("update_time", now.Text());
    return Json::Array{ row };
}

Server::Outcome Server::Do(const Call& call, const Faults& faults)
{
    if (!call.path)
        throw Refusal("nothing answers this path");
    if (call.fields.IsMissing())
        throw Refusal("the request can't be read");
    if (call.isTooLarge)
        throw Refusal("no game asks for so much");
    if (faults.Has(Fault::WrongToken))
        throw Refusal("on purpose", Refusal::WrongToken);
    if (faults.Has(Fault::Refuse))
        throw Refusal("on purpose", static_cast<int>(faults.Value(Fault::Refuse)));
    const Path& path = *call.path;
    // Comes before the session and maintenance are looked at, so a client gets its stored reply
    // even if either has changed since. LastCommit goes along because the commit of the first work
    // may not be settled yet.
    if (call.IsDoneOnce())
        if (const auto lost = database.First("SELECT reply, player FROM replies WHERE hash = ?", call.hash))
            return { [text = (*lost)[0].Text()] { return text; }, "done before", (*lost)[1].Integer(), database.LastCommit() };

    // Both come from one reading of the clock, so they differ by exactly nine hours and the
    // operators' shift.
    const DateTime utc = Utc(), now = ServerTime(database, utc.UnixMilliseconds());
    const Player player = Accounts::FindPlayer(database, now, call.fields);
    if (!player.isProven && !path.Has(ForAnybody))
        throw Refusal("the request belongs to no session", Refusal::WrongToken);
    // A 0 on either side passes: the accounts' address stands for no game server, and a request
    // may name no player.
    if (player.id && call.gameServer && call.gameServer != player.gameServer)
        throw Refusal("the player is on another game server");

    // Only the fault brings maintenance. Paths with AnswersAlways go on and get the rows in their
    // Request.
    const Json maintenance = faults.Has(Fault::Maintenance) ? MaintenanceRows(database, now, faults.Value(Fault::Maintenance)) : Json();
    if (maintenance && !path.Has(AnswersAlways)) {
        if (path.Has(ShowsTrouble))
            return { Later(Reply(maintenance, Refusal::Maintenance)), "maintenance", player.id };
        throw Refusal("maintenance", Refusal::Maintenance, maintenance);
    }
    if (player.isBlocked && path.Has(ShowsTrouble))
        return { Later(Reply(Json::Array{ Accounts::Row(database, now, player.id) }, Refusal::Blocked)), "blocked", player.id };

    // The changes of the path and its stored reply are committed together or not at all. Every way
    // out before Commit, by return or by exception, gives them up.
    Database::Transaction transaction(database);
    // Another sign-in service has been asked by Ask already, without a turn; only this server's
    // own is asked here, inside the transaction.
    const bool provesUserHere = path.Has(ProvesUser) && !SignIn::HasOtherService(options.address);
    const std::string user = provesUserHere ? SignIn::UserOf(database, utc, call.fields["idToken"].String()) : call.user;
    Reply reply = path.answer({ database, now, utc, call.fields, player, options.address, maintenance, user });
    if (faults.Has(Fault::WrongEpoch) && reply.beside["sessionEpoch"]) { // nothing is committed: the client must take this for no good answer
        reply.beside.Set("sessionEpoch", reply.beside["sessionEpoch"].Integer() + 1);
        // Leaving here also skips the insert into replies, so the request sent again is worked on
        // and doesn't get the wrong epoch back.
        return { Later(std::move(reply)), "with a wrong epoch", player.id };
    }
    const std::string result = std::to_string(reply.code) + (reply.note.empty() ? "" : " " + reply.note);
    if (call.IsDoneOnce()) {
        constexpr int most = 100; // of each player: one may ask again long after, while others play on
        // Writing the text here runs `complete` while the turn is held. Long work is therefore put
        // off only at paths with MayRepeat.
        database.Run("INSERT INTO replies (hash, player, reply) VALUES (?, ?, ?)", call.hash, player.id, Text(reply));
        // Newest first, OFFSET 100 finds the player's 101st reply; that one and all older ones go.
        // With 100 or fewer the inner SELECT gives NULL, no id compares as true, and nothing is
        // deleted.
        database.Run(
            "DELETE FROM replies WHERE player = ?1 AND id <= (SELECT id FROM replies WHERE player = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)", player.id, most);
    }
    // Braces are evaluated from left to right, so Commit comes last and nothing is committed if
    // making the outcome throws.
    return { Later(std::move(reply)), result, player.id, transaction.Commit() };
}

Server::Outcome Server::Try(const Call& call, const Faults& faults)
{
    try {
        return Do(call, faults);
    } catch (const Refusal& refusal) {
        // The refusal is copied, since the caught one is gone when the reply is written. Player
        // and commit stay 0, so the log shows "-" for the player.
        return { [refusal] { return Text(refusal); }, Format("refused {0}: {1}", refusal.errorCode, refusal.what()) };
    } catch (const std::system_error& error) {
        constexpr int diskFull = 507; // the client has words for it
        return { [] { return Text(Refusal("the server's disk is full", diskFull)); }, std::string("failed: ") + error.what() };
    } catch (const std::exception& error) {
        return { [] { return Text(Refusal("the server failed")); }, std::string("failed: ") + error.what() };
    }
}

// --- from the socket and back ----------------------------------------------------------------------------------------

Server::Server(Options options) : options(std::move(options)), database(this->options.file) {}

DateTime Server::Utc() const
{
    using namespace std::chrono;
    return DateTime::FromUnixMilliseconds(options.utc ? options.utc() : duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

void Server::Log(std::string_view path, std::int64_t player, std::string_view result, std::chrono::steady_clock::time_point start)
{
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    // The nine hours are added to the machine's time without the operators' shift, so a moved game
    // clock doesn't show in the log.
    if (options.log)
        options.log(Format(
            "{0} {1} {2} {3}, {4:F1} ms", (Utc() + TimeSpan{ 9 * TimeSpan::hour }).Text(), path, player ? std::to_string(player) : "-", result, took.count()));
}

Server::Answer Server::Ask(const std::string& address, const std::string& data, const std::string& key)
{
    const auto start = std::chrono::steady_clock::now();
    Turns::Line line;
    // Decided by size alone, before anything is read. The token isn't known yet, so such requests
    // can't be told apart by player as those with MayTakeLong are below.
    if (data.size() > Limits::usualRequestBytes) // reading it takes long, too
        line = turns.StandApart("");
    // Deciphering, parsing and hashing need nothing of the database, so several threads may do
    // them at once.
    Call call(address, data, key);
    if (!line && call.path && call.path->Has(MayTakeLong))
        line = turns.StandApart(call.fields["token"].Plain());
    if (call.path && call.path->Has(ProvesUser) && SignIn::HasOtherService(options.address)) {
        // Neither a turn nor a place in a line is held during this call, so others are answered
        // meanwhile. Do gets the result through call.user.
        line = {}; // that service may take its time
        call.user = SignIn::AskOtherService(options.address, call.fields["idToken"].String());
    }
    // Optional, so that the turn can be given back before the function ends. Faults are read from
    // the database and need it already.
    std::optional turn(turns.Take(line));
    const Faults faults = Faults::Take(database, call.name);
    if (faults.Has(Fault::Delay)) {
        // Sleeping with the turn would delay everybody. It is taken again before any work.
        turn.reset();
        std::this_thread::sleep_for(std::chrono::duration<double>(faults.Value(Fault::Delay)));
        turn = turns.Take(line);
    }

    struct Broken {
        Fault fault;
        Answer answer;
    };
    // These end the call before any work and store no reply, so the same request sent again is
    // treated as new.
    const Broken withoutWork[] = {
        { Fault::LostRequest, { .isLost = true } },
        { Fault::HttpError, { .status = 500, .body = "on purpose" } },
        { Fault::EmptyReply, {} },
        { Fault::Garbage, { .body = "bm8gcmVwbHk=" } },
    };
    for (const auto& [fault, answer] : withoutWork)
        if (faults.Has(fault)) {
            Log(call.name, 0, EnumName(fault), start);
            return answer;
        }

    // Before the answer, so that it already shows what the jobs due by now have changed.
    RunDueJobs();
    const Outcome outcome = Try(call, faults);
    // Unlike a lost request, this one is worked on and committed. Sent again with its key, it
    // finds its reply in the table, unless its path has MayRepeat.
    const bool isLost = faults.Has(Fault::LostReply);
    Log(call.name, outcome.player, outcome.result + (isLost ? ", reply lost" : ""), start);
    // The order counts: the turn goes back first so that others can go on, then the commit is
    // settled, and only then is the reply written and sent.
    turn.reset();
    database.Settle(outcome.commit);

    if (isLost)
        return { .isLost = true };
    const bool isPlain = call.path && call.path->Has(IsPlain);
    return { .body = isPlain ? outcome.reply() : EncryptData(outcome.reply()) };
}

Server::Answer Server::AskSignIn(const std::string& path, const std::string& key, const Json& fields)
{
    // Turned away before it takes a turn, and without a line in the log.
    if (!Limits::AreKept(fields))
        return { .status = 413 };
    const auto start = std::chrono::steady_clock::now();
    std::optional turn(turns.Take());
    const SignIn::Answer answer = SignIn::Ask(database, Utc(), path, key, fields);
    Log(path, 0, answer.status == 200 ? "200" : answer.body["error"]["message"].String(), start);
    turn.reset();
    database.Settle(database.LastCommit());
    return { .status = answer.status, .body = answer.body.Text() };
}

std::string Server::Operate(const std::string& command)
{
    std::optional turn(turns.Take());
    std::string answer = OperatorCommands::Run(database, ServerTime(database, Utc().UnixMilliseconds()), command);
    // After the command and not before it: if the command has moved the clock forward, what became
    // due by that is done at once.
    RunDueJobs();
    turn.reset();
    database.Settle(database.LastCommit());
    return answer;
}

void Server::RunJobs()
{
    const auto turn = turns.Take();
    RunDueJobs();
}

// One that fails is tried again the next time; nobody waits for its mending.
void Server::RunDueJobs()
{
    const DateTime now = ServerTime(database, Utc().UnixMilliseconds());
    // The exchange stores this look and gives the one before. If nextJob was set for midnight and
    // the clock falls from 23:00 to 10:00, the jobs are asked again, as the old moment may no
    // longer fit.
    const bool hasGoneBack = now < std::exchange(lastLook, now);
    if (now < nextJob && !hasGoneBack)
        return;
    try {
        // A throw leaves nextJob as it was. Unless the clock has gone back that moment is past, so
        // the next call looks again.
        nextJob = Jobs::RunDue(database, now);
    } catch (const std::exception& error) {
        if (options.log)
            options.log(std::string("a job failed: ") + error.what());
    }
}
