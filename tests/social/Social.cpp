#include "battle/PlayerStatUtils.h"
#include "data/MetaInfoManager.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "player/Deeds.h"
#include "player/PlayerUtils.h"
#include "social/BlockUtils.h"
#include "social/ChatUtils.h"
#include "social/MainUIChatPopup.h"
#include "social/NameRules.h"
#include "social/OwnProfiles.h"
#include "tests/TestGame.h"
#include <algorithm>

namespace {
struct Social : TestGame {
    Social()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
    }
    static Json Line(int id, const char* nickname, const char* chat, int isNotice = 0)
    {
        return Json::Object{ { "chatId", id }, { "nickname", nickname }, { "chat", chat }, { "isNotice", isNotice } };
    }
    static void Receive(Json::Array newestFirst)
    {
        NetworkReturnObject reply;
        reply.isSuccess = true;
        reply.returnValue = std::move(newestFirst);
        ChatUtils::ProcessSuccessReceiveChat(reply, true);
    }
    static const MetaProfileInfo& Row(ProfileType type, Name dataId)
    {
        const auto& rows = ProfileUtils::FindProfileInfos(type);
        return **std::ranges::find(rows, dataId, &MetaProfileInfo::dataId);
    }
};
}

TEST_CASE_FIXTURE(Social, "The chat keeps the last two hundred lines in their order, each once, and passes over who is blocked")
{
    Json::Array rows;
    for (int id = 250; id > 0; id--)
        rows.push_back(Line(id, id == 250 ? "Loud" : "Mina", Format("line {0}", id).c_str()));
    Receive(rows);
    Receive({ Line(250, "Loud", "again") });
    const auto& lines = ChatUtils::GetReceivedChatSlots();
    REQUIRE(lines.size() == ChatUtils::MAX_CHAT_NUMBER);
    CHECK(lines.front().chat == "line 51");
    CHECK(lines.back().chat == "line 250");
    CHECK(BlockUtils::AddBlockUser("Loud"));
    CHECK_FALSE(BlockUtils::AddBlockUser("Loud"));
    CHECK(ChatUtils::GetLastReceivedChatInfo()->chat == "line 249");
}

TEST_CASE_FIXTURE(Social, "What players write is shown as typed; a text id among it speaks only in the game's own notices")
{
    const auto told = [](const char* chat) { return ChatInfo(Line(1, "Mina", chat)).GetLocalizedChat(); };
    CHECK(told("_ui_mail_[_ui_chat_]") == LocalUtils::GetLocalText("ui_mail") + "[" + LocalUtils::GetLocalText("ui_chat") + "]");
    CHECK(told("a_ui_mail_ __ _x") == "a_ui_mail_ __ _x");
    CHECK(told("_ui_mail_가") == "_ui_mail_가");
    std::string line = "<color=#FF0000>you idiot</color>";
    CHECK(ChatUtils::TryFiltering(line));
    CHECK(line == "you *</color>");
}

TEST_CASE_FIXTURE(Social, "A line that doesn't arrive comes back to the field, but never among what the player writes by then")
{
    Show<MainUIChatPopup>("templates/social/MainUIChatPopup").Object().GetInChildren<TextField>()->Begin();
    Input::Type("Good luck, everybody");
    robot.Press(Key::Enter);
    Input::Compose("ㅎ");
    Advance(3);
    CHECK(Read("chatIF") == "ㅎ");
    Input::Compose(""); // and another letter follows
    Advance(0.3);
    Input::Type("하");
    Advance(3);
    CHECK(Read("chatIF") == "하");
    robot.Press(Key::Erase);
    Advance(3);
    CHECK(Read("chatIF") == "Good luck, everybody");
}

TEST_CASE_FIXTURE(Social, "A nickname has two letters at least, and neither signs nor words that nobody should wear")
{
    using enum NameFault;
    const std::pair<const char*, NameFault> names[] = { { "Mina", None }, { "구름", None }, { "たぬき", None }, { "M", TooShort }, { "", TooShort },
        { "a b", Signs }, { "a_b", Signs }, { "why?", Signs }, { "ㄱㄴ", Signs }, { "Mina\u200B", Signs }, { "\u3164\u3164", Signs }, { "a\u3000b", Signs },
        { "Sigma", Words }, { "운영팀", Words }, { "idiot7", Words } };
    for (const auto& [name, fault] : names) {
        CAPTURE(name);
        CHECK(NameRules::Check(name, NameRules::nickname) == fault);
    }
}

TEST_CASE_FIXTURE(Social, "A title is claimed once its deeds are done, strengthens the hero from then on, and can be taken off")
{
    const MetaProfileInfo& title = Row(ProfileType::Title, "Title_EnemyKill");
    Deeds::Report(Deed::EnemyKilled, "fox", title.conditionAmount - 1);
    CHECK_FALSE(ProfileUtils::IsReady(title));
    Deeds::Report(Deed::EnemyKilled, "fox");
    CHECK(ProfileUtils::IsReady(title));
    CHECK(RedDotUtils::GetValue(RedDotUtils::PROFILE_ANI)); // on the portrait, which leads there
    CHECK(ProfileUtils::AddProfile(title, false));
    CHECK_FALSE(ProfileUtils::AddProfile(title, false));
    PlayerStatUtils::ApplyTotalStats();
    CHECK(PlayerStatUtils::GetStat(title.ownStat) >= title.ownValue);
    ProfileUtils::EquipProfile(title);
    CHECK(PlayerUtils::GetEquipTitleId() == title.id);
    ProfileUtils::UnEquippedProfile(title);
    CHECK(PlayerUtils::GetEquipTitleId() == -1);
    Deeds::Report(Deed::MinutePlayed, {}, 119);
    CHECK(ProfileUtils::GetCondition(ProfileCondition::Time, {}) == 1);
}
