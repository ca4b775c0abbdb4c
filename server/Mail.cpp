#include "server/Mail.h"
#include "engine/Format.h"
#include "server/Accounts.h"
#include "server/Jobs.h"
#include "server/Operator.h"
#include "server/PlayerRows.h"
#include "server/Settings.h"

using namespace GameServer;

static const SqlTables tables{ "mail",
    {
        "CREATE TABLE mail (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, title TEXT, body TEXT, items TEXT, amounts TEXT, "
        "sent TEXT, ends TEXT, opens TEXT, cause TEXT UNIQUE)",
        "CREATE INDEX mail_by_player ON mail (player, ends)",
    } };

GoodsText GameServer::Write(const ItemAmounts& goods)
{
    GoodsText text;
    for (const ItemAmount& item : goods) {
        const char* comma = text.items.empty() ? "" : ",";
        text.items += comma + item.itemId.Text();
        text.amounts += comma + PlainNumber(item.amount);
    }
    return text;
}

void GameServer::Send(Database& database, DateTime now, const Letter& letter)
{
    const GoodsText goods = Write(letter.goods);
    database.Run("INSERT OR IGNORE INTO mail (player, title, body, items, amounts, sent, ends, opens, cause) SELECT ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9 "
                 "WHERE ?1 = 0 OR EXISTS (SELECT 1 FROM accounts WHERE id = ?1 AND user_id IS NOT NULL)", // invented players read none
        letter.player, letter.title, letter.body, goods.items, goods.amounts, now, now.AddDays(letter.days),
        letter.opens.IsEmpty() ? now.AddDays(-1) : letter.opens, letter.cause.empty() ? SqlValue() : SqlValue(letter.cause));
}

// What has expired and was received, with the player's own record of that. All else stays, also the few letters to all: the clock may only have
// been ahead, and goods that were paid for would be gone.
static void ForgetExpired(Database& database, DateTime due)
{
    database.Run(
        "DELETE FROM mail WHERE ends < ? AND (player, '[' || id || ']') IN (SELECT player, row_key FROM player_rows WHERE name = 'User_PostPrivateInfo')", due);
    database.Run(
        "DELETE FROM player_rows WHERE name IN ('User_PostPublicInfo', 'User_PostPrivateInfo') AND row_key NOT IN (SELECT '[' || id || ']' FROM mail)");
}
static const Jobs jobs{ { "expiredMail", { .hour = 4 }, &ForgetExpired, true, Job::Latest } };

// The newest that nobody has received: the player's own records tell of his.
static Json LettersTo(const Request& request, std::int64_t player)
{
    constexpr int most = 1000;
    constexpr std::size_t shown = 200;
    const PlayerRows rows(request.database, request.player);
    Json letters = Json::EmptyArray();
    for (const SqlRow& row : request.database.All(
             "SELECT id, title, body, items, amounts, sent, ends, opens FROM mail "
             "WHERE player = ? AND ends > ? ORDER BY id DESC LIMIT ?",
             player, request.now, most))
        if (letters.Count() < shown && !(player && rows.Find("User_PostPrivateInfo", Json::Object{ { "receiveMailId", row[0].Integer() } })))
            letters.Add(Json::Object{ { "id", row[0].Integer() }, { "title", row[1].Text() }, { "body", row[2].Text() }, { "itemIds", row[3].Text() },
                { "itemAmounts", row[4].Text() }, { "send_time", row[5].Text() }, { "expiration_time", row[6].Text() },
                { "possible_receive_time", row[7].Text() } });
    return letters;
}
static Reply GetInbox(const Request& request) { return LettersTo(request, 0); }
static Reply GetPrivateInbox(const Request& request) { return LettersTo(request, request.player.id); }

// "item_dia 300,item_goldBox 2"
static ItemAmounts GoodsOf(std::string_view text)
{
    ItemAmounts goods;
    for (std::string_view left = text; !left.empty();) {
        const std::string_view one = left.substr(0, left.find(','));
        left.remove_prefix(std::min(left.size(), one.size() + 1));
        const std::size_t blank = std::min(one.rfind(' '), one.size());
        double amount = 1;
        if (blank < one.size() && !ReadNumber(one.substr(blank + 1), amount))
            throw std::invalid_argument(std::string(one) + " has no amount");
        goods.push_back({ Name(std::string(one.substr(0, blank))), amount });
    }
    return goods;
}

// Once for each account: thanks for a review in the store.
static Reply RequestReviewReward(const Request& request)
{
    if (!request.database.Run("UPDATE accounts SET has_reviewed = 1 WHERE id = ? AND has_reviewed = 0", request.player.id))
        throw Refusal("the player has been thanked before");
    Send(request.database, request.now,
        { .player = request.player.id,
            .title = "mail_review_title",
            .body = "mail_review_body",
            .goods = GoodsOf(ServerSetting(request.database, "reviewReward").String()) });
    return {};
}

static const Paths paths{
    { "GameDB/Inbox/GetInbox.php", &GetInbox, MayRepeat | ForAnybody },
    { "GameDB/Inbox/GetPrivateInbox.php", &GetPrivateInbox, MayRepeat },
    { "GameDB/Event/RequestReviewReward.php", &RequestReviewReward },
};

static std::string SendLetter(Database& database, DateTime now, const Arguments& arguments)
{
    const std::string to = arguments.Text(0), kind = arguments.Text(1);
    const std::int64_t player = to == "all" ? 0 : Accounts::Find(database, to).id;
    Send(database, now, { .player = player, .title = kind + "_title", .body = kind + "_body", .goods = GoodsOf(arguments.Rest(2)) });
    return kind + " is on its way to " + (player ? Accounts::Nickname(database, player) : "all");
}
static const OperatorCommands commands{ { "mail",
    "PLAYER|all KIND ITEM AMOUNT[,ITEM AMOUNT...]: a letter with goods; KIND names its texts: mail_gift, mail_delay", &SendLetter } };
