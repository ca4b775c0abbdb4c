#include "engine/Content.h"
#include "engine/DeveloperCommand.h"
#include "engine/Files.h"
#include "engine/Guid.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "hud/LanguagePopup.h"
#include "player/ItemUtils.h"
#include "player/UserUtils.h"
#include "start/AccountUtils.h"
#include "start/AppleLoginManager.h"
#include "start/FirebaseHelper.h"
#include "start/GameSceneStarter.h"
#include "start/GoogleSignInUtils.h"
#include "start/PrologueLayer.h"
#include "start/RememberedSignIn.h"
#include "start/TitleLayer.h"
#include "tests/network/TestServer.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

namespace {
std::filesystem::path FindTables() // as the build has packed them for download
{
    for (const auto& file : std::filesystem::directory_iterator(Content::Path("download")))
        if (file.path().extension() == ".txt")
            return file;
    throw std::runtime_error("the tables have not been packed");
}

// A phone with the game, and what a server keeps of its player. The next start finds what both have kept.
struct Phone {
    std::string folder = std::filesystem::temp_directory_path() / ("phone-" + NewGuid());
    std::optional<TestGame> game;
    std::filesystem::path tables = FindTables();

    std::vector<std::string> asked;      // paths, without folder and ending
    std::map<std::string, Json> instead; // other replies than the usual ones; missing: an empty one
    Json account = Json::Object{ { "user_account_id", "7" }, { "token", 5 }, { "isTosConfirm", false } };
    Json items = Json::EmptyArray();
    int guests = 0;
    bool isSomebodyElses = false, isSignInOld = false, isSignInGone = false, isDownloadBroken = false;

    Phone() { Start(); }
    ~Phone()
    {
        game.reset();
        std::filesystem::remove_all(folder);
    }
    void Start()
    {
        game.reset();
        game.emplace();
        State<StartOptions>().dataFolder = folder;
        State<StartOptions>().language = "en";
        State<StartOptions>().isOffline = false;
        State<NetworkTransport>().send = [this](const HttpRequest& request) {
            Completion<HttpAnswer> completion;
            completion.TryComplete(Answer(request));
            return completion;
        };
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        GameSceneStarter::Start().Forget();
        game->Advance(1);
    }
    void Tap(std::string_view name, double secondsAfter = 1)
    {
        game->Tap(name);
        game->Advance(secondsAfter);
    }
    bool Sees(std::string_view name) const { return game->robot.Sees(name); }
    void BecomeGuest()
    {
        if (Sees("noText"))
            Tap("noText"); // no push messages
        Tap("guestLoginButton");
        Tap("yesText");
    }
    auto Count(std::string_view path) const { return std::ranges::count(asked, path); }

private:
    static HttpAnswer Text(std::string text, int status = 200) { return { .end = HttpAnswer::End::Finished, .status = status, .body = std::move(text) }; }
    HttpAnswer Answer(const HttpRequest& request)
    {
        const std::string address = request.url.substr(0, request.url.find('?'));
        const std::string path = address.substr(address.rfind('/') + 1), name = path.substr(0, path.find('.'));
        asked.push_back(name);
        if (request.url.find("googleapis") != std::string::npos)
            return SignIn(name, Json::Parse(request.json));
        if (path == tables.filename()) {
            std::ifstream file(tables, std::ios::binary);
            return Text(std::exchange(isDownloadBroken, false) ? "?" : std::string(std::istreambuf_iterator<char>(file), {}));
        }
        const Json fields = request.value.empty() ? Json() : NetworkHelper::DecodeServerData(request.value);
        if (instead.contains(name) && instead[name].IsMissing())
            return Text("");
        return Text(NetworkHelper::EncodeServerData(instead.contains(name) ? instead[name] : Usual(name, fields)));
    }
    HttpAnswer SignIn(const std::string& operation, const Json& fields)
    {
        const auto refuse = [](const char* word) { return Text(Json(Json::Object{ { "error", Json::Object{ { "message", word } } } }).Text(), 400); };
        if (operation == "accounts:delete" && isSignInOld)
            return refuse("CREDENTIAL_TOO_OLD_LOGIN_AGAIN");
        if (operation == "token" && isSignInGone)
            return refuse("INVALID_REFRESH_TOKEN");
        const bool isProvider = operation == "accounts:signInWithIdp";
        if (isProvider && fields["idToken"] && isSomebodyElses)
            return Text(R"({"errorMessage":"FEDERATED_USER_ID_ALREADY_LINKED"})");
        isSignInOld &= !isProvider;
        const std::string user = operation == "accounts:signUp" ? "guest" + std::to_string(++guests) : isSomebodyElses ? "another" : "somebody";
        return Text(Json(Json::Object{ { "localId", user }, { "idToken", "t" }, { "refreshToken", "r" }, { "expiresIn", "3600" }, { "id_token", "t" },
                             { "refresh_token", "r" }, { "expires_in", "3600" } })
                .Text());
    }
    Json Usual(const std::string& name, const Json& fields)
    {
        Json value = Json::EmptyArray();
        int code = 200;
        if (name == "GetChartFiles")
            value = Json::Object{ { "game_data_url", "http://127.0.0.1/" + tables.filename().string() }, { "game_data_checksum", "1" } };
        else if (name == "GetUserInfo" || name == "SetTosConfirm") {
            account.Set("isTosConfirm", account["isTosConfirm"].Bool() || name == "SetTosConfirm");
            if (fields["userId"])
                account.Set("user_id", fields["userId"]);
            value.Add(account);
        } else if (name == "GetCurrTime")
            value = Json::Object{ { "currTime", "2026-01-01 09:00:00" } };
        else if (name == "GetAllDatas")
            value = Json::Object{ { "tableInfos",
                Json::Object{ { "User_PlayerInfo", Json::Object{ { "returnValue", Json::Array{ Json::EmptyObject() } } } },
                    { "User_ItemInfo", Json::Object{ { "returnValue", items } } } } } };
        else if (name == "UpdateAllDatas") {
            for (const Json& row : fields["User_ItemInfo"]["serverData"].Items())
                items.Add(row);
            value = Json::Object{ { "curr_server_time", "2026-01-01 09:00:00" } };
            code = 201;
        }
        return Json::Object{ { "isSuccess", true }, { "code", code }, { "returnValue", value } };
    }
};
Json Refusal(int code) { return Json::Object{ { "isSuccess", false }, { "code", code }, { "errorCode", code } }; }
Json Row(Json::Object row, int code = 200) { return Json::Object{ { "isSuccess", true }, { "code", code }, { "returnValue", Json::Array{ std::move(row) } } }; }
}

TEST_CASE_FIXTURE(Phone, "A guest accepts the terms and plays; the next time a touch is enough, and what he had is there")
{
    BecomeGuest();
    Tap("termsOfUseToggle");
    Tap("confirmButton");
    CHECK_FALSE(UserUtils::GetTosConfirm());
    Tap("pippToggle");
    Tap("confirmButton", 2);
    CHECK(LayerManager::Instance()->IsOn<PrologueLayer>());
    ItemUtils::AddItemWithEvent("item_goldBox", 7);
    Loop::Quit();
    game->Advance(1);

    Start();
    CHECK_FALSE(Sees("guestLoginButton"));
    Tap("backgroundButton", 2);
    CHECK(ItemUtils::GetItemAmount("item_goldBox") == 7);
}

TEST_CASE_FIXTURE(Phone, "An offer that opens by itself waits until the reward for his absence and all that greets a player is closed")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    Json quests = Json::EmptyArray(), explained = Json::EmptyArray();
    for (int i = 1; i <= 80; i++) {
        quests.Add(Json::Object{ { "questId", i } });
        explained.Add(Json::Object{ { "tutorialDialogId", i }, { "isClear", 1 } });
    }
    const auto table = [](Json rows) { return Json::Object{ { "returnValue", std::move(rows) } }; };
    instead["GetAllDatas"] = Json::Object{ { "isSuccess", true }, { "code", 200 },
        { "returnValue",
            Json::Object{ { "tableInfos",
                Json::Object{ { "User_PlayerInfo",
                                  table(Json::Parse(
                                      R"([{"isPrologue":1,"level":150,"currentStageLevel":60,"currentHighLevel":60,"lastSaveTime":"2025-12-31 20:00:00"}])")) },
                    { "User_GuideQuestReceiveInfo", table(quests) }, { "User_TutorialDialogInfo", table(explained) } } } } } };
    Start();
    constexpr Vec2 place{ 540, 1484 }; // of "Tap to start", and of "Close" in what comes
    game->robot.TapAt(place);
    game->robot.WaitFor("OfflineRewardPopup/cancelButton", 3);
    game->Advance(0.3);
    CHECK(game->robot.TapAt(place).ends_with("cancelButton")); // he taps on
    game->Advance(2);
    REQUIRE(Sees("OfflineRewardPopup"));
    Tap("OfflineRewardPopup/cancelButton", 3);
    CHECK(Sees("AttendancePopup"));
    CHECK_FALSE(Sees("SpecialShopPopup"));
    game->robot.Press(Key::Back);
    game->Advance(2);
    CHECK(Sees("SpecialShopPopup"));
}

TEST_CASE_FIXTURE(Phone, "Whoever may not play is told why, and nothing of his is overwritten")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    const Json usual = account;
    const char* const lost = "The connection was lost.\nPlease restart the game";
    struct {
        const char* asked;
        Json reply;
        const char* message;
        bool ends = true;
    } cases[] = {
        { "GetContentsBlockInfo", Refusal(500), lost },
        { "GetServerMaintenance", Json(), lost },
        { "GetServerMaintenance", Row({ { "maintenance_message_en", "Back at noon" }, { "maintenance_message", "정오에" } }, 300), "Back at noon" },
        { "GetCurrTime", Refusal(500), lost },
        { "GetUserInfo",
            Row({ { "user_account_id", "7" }, { "isTosConfirm", true }, { "isBlock", true }, { "block_end_date", "2026-01-01 20:00:00" },
                { "block_reason", "Cheating" } }),
            "This account is blocked. Days left: 1\nReason: Cheating" },
        { "GetAllDatas", Refusal(500), "Your progress couldn't be loaded.\nPlease restart the game" },
        { "GetVersion", Row({ { "android_version", "2.0.0" } }), "A new version is out.\nUpdate now?", false },
        { "GetUserInfo", Refusal(500), "Sign-in failed, please try again", false },
    };
    for (const auto& [path, reply, message, ends] : cases) {
        CAPTURE(message);
        instead.clear();
        Start();
        asked.clear();
        instead[path] = reply;
        Tap("backgroundButton", 2);
        CHECK(game->Read("descText") == message);
        if (ends)
            Tap("ConfirmPopup/Button");
        CHECK(Loop::IsQuitting() == ends);
        CHECK(Count("UpdateAllDatas") == 0);
    }
    CHECK_FALSE(Sees("guestLoginButton")); // a guest who begins anew after such a trouble never comes back
    isSignInGone = true;
    Start();
    Tap("backgroundButton", 2);
    CHECK(Sees("guestLoginButton"));
}

TEST_CASE_FIXTURE(Phone, "However a visit to Google ends, the title screen can be used")
{
    struct {
        const char* outcome;
        double seconds;
        bool isIn = false;
    } cases[] = { { "cancel", 1 }, { "fail", 1 }, { "silence", 11 }, { "success 100", 101, true } };
    Tap("noText");
    for (const auto& [outcome, seconds, isIn] : cases) {
        CAPTURE(outcome);
        if (isIn)
            Start(); // a visit without an end keeps others away for the whole run
        DeveloperCommand::Run(std::string("signin ") + outcome);
        Tap("googleLoginButton", seconds);
        CHECK(Sees("TosPopup") == isIn);
        if (!isIn)
            Tap("ConfirmPopup/Button");
    }
    CHECK(FirebaseHelper::GetPlatform() == PlatformType::Google);
}

static auto TimesDone(std::string_view what) { return std::ranges::count(Log::Lines(), what, &Log::Line::text); }

TEST_CASE_FIXTURE(Phone, "Who signs out of Google during a visit does so after it, by the stronger of his wishes")
{
    GoogleSignInUtils::SignOut();
    CHECK(TimesDone("[GoogleSignIn] Signed out") == 0); // Google hasn't been asked for anything yet
    DeveloperCommand::Run("signin success 5");
    GoogleSignInUtils::SignInWithGoogle().Forget();
    GoogleSignInUtils::Disconnect();
    GoogleSignInUtils::SignOut();
    game->Advance(4);
    CHECK(TimesDone("[GoogleSignIn] Disconnected") == 0);
    game->Advance(2);
    CHECK(TimesDone("[GoogleSignIn] Disconnected") == 1);
    CHECK(TimesDone("[GoogleSignIn] Signed out") == 0);
}

TEST_CASE_FIXTURE(Phone, "A guest stays the same one, also when the phone has forgotten whom to sign in")
{
    BecomeGuest();
    RememberedSignIn::Forget();
    Start();
    BecomeGuest();
    CHECK(UserUtils::GetUserId() == "guest1");
}

TEST_CASE_FIXTURE(Phone, "A guest's progress moves to a Google account that is nobody's, and who deletes one may have to prove again that it's his")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    struct {
        const char *command, *visit;
        bool isSomebodyElses;
        const char* message;
    } cases[] = {
        { "account link google", "success", true, "That account already belongs\nto another player" },
        { "account link google", "success", false, "Your progress is now safe with Google" },
        { "account delete", "cancel", false, "The account couldn't be deleted.\nPlease try again later" },
        { "account delete", "success", true, "The account couldn't be deleted.\nPlease try again later" },
        { "account delete", "success", false, "Your account is deleted.\nSafe travels, wherever you go" },
    };
    isSignInOld = true;
    for (const auto& [command, visit, isRefused, message] : cases) {
        CAPTURE(message);
        isSomebodyElses = isRefused;
        isSignInOld = true;
        DeveloperCommand::Run(std::string("signin ") + visit);
        DeveloperCommand::Run(command);
        game->Advance(1);
        CHECK(game->Read("descText") == message);
        Tap("ConfirmPopup/Button", 0.1);
    }
    CHECK(TimesDone("[GoogleSignIn] Signed out") == 3); // to choose another account after each refusal, and at the end
    CHECK(Loop::IsQuitting());
    CHECK_FALSE(RememberedSignIn::Find());
}

TEST_CASE_FIXTURE(Phone, "Whoever has linked his hero with Apple comes back with Apple after he has signed out")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    DeveloperCommand::Run("signin success 130");
    DeveloperCommand::Run("account link apple");
    game->Advance(1);
    Loop::SetFocus(true); // for a code among his messages: Apple's page is still open
    game->Advance(130);
    CHECK(game->Read("descText") == "Your progress is now safe with Apple");
    const std::string user = FirebaseHelper::CurrentUser()->userId;
    AccountUtils::LogOut().Forget();
    game->Advance(2);
    CHECK(Loop::IsQuitting());
    Start();
    Tap("noText");
    Tap("appleLoginButton", 3);
    CHECK(LayerManager::Instance()->IsOn<PrologueLayer>());
    CHECK(UserUtils::GetUserId() == user);
}

TEST_CASE_FIXTURE(Phone, "A player whose sign-in is deleted already loses the rest at the next try, also after a restart")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    const auto deletions = [&] { return std::to_string(Count("accounts:delete")) + "+" + std::to_string(Count("DeleteUserAccount")); };
    instead["DeleteUserAccount"] = Refusal(500);
    for (int tries = 1; tries <= 2; tries++) {
        DeveloperCommand::Run("account delete");
        game->Advance(1);
        CHECK(game->Read("descText") == "Your account is partly deleted.\nThe rest follows when the game next opens");
        CHECK(deletions() == "1+" + std::to_string(tries));
        Tap("ConfirmPopup/Button");
    }
    instead.clear();
    Start();
    CHECK(deletions() == "1+3");
    CHECK(Sees("guestLoginButton"));
    Start();
    CHECK(deletions() == "1+3");
}

TEST_CASE_FIXTURE(Phone, "A removal that ends late leaves alone who plays here by then")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    instead["DeleteUserAccount"] = Refusal(500);
    DeveloperCommand::Run("account delete");
    game->Advance(1);
    RememberedSignIn::Keep({ .userId = "another" }, PlatformType::Guest);
    instead.clear();
    Start();
    CHECK(Count("DeleteUserAccount") == 2);
    REQUIRE(RememberedSignIn::Find());
    CHECK(RememberedSignIn::Find()->user.userId == "another");
}

TEST_CASE_FIXTURE(Phone, "Whoever doesn't want the new version is asked again at the next touch")
{
    account.Set("isTosConfirm", true);
    instead["GetVersion"] = Json::Object{ { "isSuccess", true }, { "returnValue", Json::Array{ Json::Object{ { "android_version", "2.0.0" } } } } };
    BecomeGuest();
    for (int touches = 0; touches < 2; touches++) {
        CHECK(game->Read("descText") == "A new version is out.\nUpdate now?");
        Tap("noText");
        Tap("backgroundButton", 2);
    }
}

TEST_CASE_FIXTURE(Phone, "An empty answer at the start is told, and the next one leads on")
{
    instead["GetChartFiles"] = Json();
    Start();
    CHECK(game->Read("descText") == "The game data couldn't be loaded.\nPlease try again");
    instead.clear();
    Tap("ConfirmPopup/Button");
    CHECK(Sees("serverSelectButton"));
    instead["GetChartFiles"] = Json();
    BecomeGuest(); // the same after a sign-in
    CHECK(game->Read("descText") == "The game data couldn't be loaded.\nPlease try again");
}

TEST_CASE_FIXTURE(Phone, "Whoever has lost his connection at the title is told to check it, and starts with the next touch once it is back")
{
    account.Set("isTosConfirm", true);
    BecomeGuest();
    Start();
    const auto online = std::exchange(State<NetworkTransport>().send, [](const HttpRequest&) {
        Completion<HttpAnswer> completion;
        completion.TryComplete({ .end = HttpAnswer::End::Failed });
        return completion;
    });
    Tap("backgroundButton");
    CHECK(game->Read("toastText") == LocalUtils::GetLocalText("connectingCheck"));
    CHECK_FALSE(Sees("ConfirmPopup"));
    State<NetworkTransport>().send = online;
    Tap("backgroundButton", 2);
    CHECK(LayerManager::Instance()->IsOn<PrologueLayer>());
}

TEST_CASE_FIXTURE(Phone, "Apple learns only the hash of what the sign-in service gets to see")
{
    AppleLoginManager::AppleLoginWithFirebase().Forget();
    game->Advance(2);
    const std::string first = State<AppleAuthorizer>().RawNonce;
    CHECK(FirebaseHelper::GetPlatform() == PlatformType::Apple);
    CHECK(SaveUtils::Get(AppleAuthorizer::SAVE_KEY_RAW_NONCE, std::string()) == first);
    CHECK(AppleAuthorizer::GenerateNonce("abc") == "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    DeveloperCommand::Run("signin cancel");
    AppleLoginManager::AppleLoginWithFirebase().Forget();
    game->Advance(2);
    CHECK(State<AppleAuthorizer>().RawNonce != first);
    CHECK(SaveUtils::Get(AppleAuthorizer::SAVE_KEY_RAW_NONCE, std::string()) == first);
}

TEST_CASE_FIXTURE(Phone, "The title screen speaks a newly chosen language at once")
{
    Tap("noText");
    Tap("languageChangeButton");
    PopupManager::Instance()->FindPopup<LanguagePopup>()->ClickLanguageTab("ja");
    Tap("confirmButton");
    CHECK(game->Read("guestLoginButton") == "Play as guest");
    Tap("yesText");
    CHECK(game->Read("guestLoginButton") == "ゲストで始める");
    CHECK(game->Read("languageChangeText") == "日本語");
    CHECK_FALSE(Sees("LanguagePopup"));
}

TEST_CASE_FIXTURE(Phone, "Tables are downloaded when the phone's own aren't those of the server, and what can't be used is told and tried again")
{
    const auto forgetChecksum = [] {
        SaveUtils::DeleteKey("game_data_checksum");
        SaveUtils::Save();
    };
    struct {
        const char* what;
        std::function<void()> spoil;
        int downloads;
    } cases[] = {
        { "nothing has changed", [] {}, 0 },
        { "a file is gone", [] { Files::Delete("GameData/ItemInfo.json"); }, 1 },
        { "another checksum, and a table that the server has no more",
            [&] {
                forgetChecksum();
                Files::Write("GameData/OldInfo.json", "[]");
            },
            1 },
        { "an emptied file", [] { Files::Write("GameData/ItemInfo.json", ""); }, 1 },
        { "a table without rows", [] { Files::Write("GameData/ItemInfo.json", "[]"); }, 1 },
        { "a broken download",
            [&] {
                forgetChecksum();
                isDownloadBroken = true;
            },
            2 },
    };
    const std::string archive = tables.stem();
    for (const auto& [what, spoil, downloads] : cases) {
        CAPTURE(what);
        asked.clear();
        spoil();
        Start();
        if (Sees("ConfirmPopup"))
            Tap("ConfirmPopup/Button");
        CHECK(Sees("serverSelectButton"));
        CHECK(Count(archive) == downloads);
        CHECK_FALSE(Files::Read("GameData/OldInfo.json"));
    }
}

TEST_CASE("The title follows the language and the edition; an account's platform is its first known provider")
{
    CHECK(TitleLayer::GetMainTitleImage("com.ferrowisp.rudovazudi", "ko") == TitleLayer::MAIN_TITLE_IMGAE_02);
    CHECK(TitleLayer::GetMainTitleImage("com.ferrowisp.bramlow", "en") == TitleLayer::MAIN_TITLE_IMGAE_03);
    CHECK(TitleLayer::GetMainTitleImage("com.ferrowisp.quorvane", "ko") == TitleLayer::MAIN_TITLE_IMGAE_04);
    CHECK(TitleLayer::GetMainTitleImage("com.ferrowisp.quorvane", "ja") == TitleLayer::MAIN_TITLE_IMGAE_05);
    const auto platform = [](std::vector<std::string> providers) { return FirebaseHelper::GetPlatformType(FirebaseUser{ .providers = std::move(providers) }); };
    CHECK(platform({ "password", "apple.com", "google.com" }) == PlatformType::Apple);
    CHECK(platform({ "google.com", "apple.com" }) == PlatformType::Google);
    CHECK(platform({ "facebook.com" }) == PlatformType::NotLogin);
    CHECK(FirebaseHelper::GetPlatformType(FirebaseUser{ .isAnonymous = true }) == PlatformType::Guest);
}
