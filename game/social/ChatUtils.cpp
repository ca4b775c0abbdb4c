#include "social/ChatUtils.h"
#include "data/TextUtils.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Loop.h"
#include "engine/Utf8.h"
#include "framework/ColorUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/UIRoot.h"
#include "network/ReadFields.h"
#include "network/RequestFields.h"
#include "network/SocialRequests.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/ProfileUtils.h"
#include "player/ServerSaveUtils.h"
#include "social/AchievementNoticePopup.h"
#include "social/BlockUtils.h"
#include "start/GameStart.h"
#include <algorithm>
#include <iterator>

namespace {
struct Chat {
    std::deque<ChatInfo> lines;
    int newest = -1;
    bool isPolled = false, isTold = false;
};
const StartSteps::Fill poll{ StartStep::ChatPoll,
    +[]() -> Task<> {
        ChatUtils::StartPoll().Forget();
        co_return;
    } };
const Fill newest{ newestChatId, +[] { return State<Chat>().newest; } };
}

// --- a line -----------------------------------------------------------------------------------------------------------

ChatInfo::ChatInfo(const Json& row) { ReadFields(row, *this); }

std::string ChatInfo::GetRankString(float paleness) const
{
    static constexpr struct {
        int last;
        std::string_view color;
    } colors[] = { { 0, "5f5855" }, { 1, "ff3131" }, { 2, "ff6535" }, { 3, "ffa442" }, { 5, "ef599c" }, { 7, "984ae8" }, { 10, "00bdb6" }, { 50, "0078bd" },
        { 100, "3b44ff" }, { 500, "148956" }, { 1000, "0a4e30" }, { 2500, "866c50" }, { 5000, "7a5226" }, { INT_MAX, "808080" } };
    static constexpr std::string_view names[] = { "rankOut", "rank1", "rank2", "rank3" };
    const auto color = std::ranges::find_if(colors, [this](const auto& each) { return rank <= each.last; });
    const std::string name = LocalUtils::GetLocalText(rank >= 0 && rank < static_cast<int>(std::size(names)) ? names[rank] : "rankEtc");
    return TextUtils::Colored(
        "[" + Format(name, FormatNumber(rank, "N0")) + "]", ColorUtils::Color32ToHex(Lerp(ColorUtils::HexToColor(color->color), Color{}, paleness)));
}

std::string ChatInfo::GetGuildName() const { return guild_name.empty() ? "" : "<color=#866c50>[" + Label::Plain(guild_name) + "]</color> "; }
std::string ChatInfo::GetTitleString() const
{
    const MetaProfileInfo* title = ProfileUtils::FindProfileInfo(ProfileType::Title, equipTitleId);
    return title ? title->GetProfileLocalText_2() : "";
}

// A text id stands between two underscores and touches no other letter.
std::string ChatInfo::GetLocalizedChat() const
{
    std::string told, word;
    const auto end = [&] {
        const bool isId = word.size() > 2 && word.starts_with('_') && word.ends_with('_');
        told += isId ? LocalUtils::GetLocalText(word.substr(1, word.size() - 2)) : Label::Plain(word);
        word.clear();
    };
    for (std::string_view left = chat; !left.empty();) {
        const std::string_view before = left;
        const char32_t letter = Utf8::TakeLetter(left);
        const std::string_view bytes = before.substr(0, before.size() - left.size());
        if (Utf8::IsWordLetter(letter)) {
            word += bytes;
            continue;
        }
        end();
        told += Label::Plain(bytes);
    }
    end();
    return told;
}

std::string ChatInfo::GetNotice(RarityGroup group, std::string_view nameColor) const
{
    const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(group, static_cast<RarityType>(isNotice % 100 / 10));
    const Color32 color = rarity ? rarity->rarityTextColor : Color32{ 255, 255, 255, 255 };
    return Format(Text("equip_broadcast"), Label::Plain(nickname), GetLocalizedChat(), nameColor, ColorUtils::Color32ToHex(color).substr(1));
}

std::string ChatInfo::GetMiniChat() const
{
    return isNotice > 0 ? GetNotice(RarityGroup::Basic, "FFF1C4") : GetRankString(0.45f) + Label::Plain(nickname + ":" + chat);
}

// --- receiving --------------------------------------------------------------------------------------------------------

Task<> ChatUtils::StartPoll()
{
    if (std::exchange(State<Chat>().isPolled, true))
        co_return;
    co_await NetworkAPI::ReceiveChat([](const NetworkReturnObject& reply) { ProcessSuccessReceiveChat(reply, false); });
    while (!Loop::IsQuitting()) {
        constexpr int awake = 5, asleep = 35; // seconds between two questions
        bool hasWoken = false;                // he sees at once what was said meanwhile
        for (int second = 0; !hasWoken && second < (UIRoot::IsSleepModeOn() ? asleep : awake); second++) {
            const bool wasAsleep = UIRoot::IsSleepModeOn();
            co_await GameTime::Delay(1);
            hasWoken = wasAsleep && !UIRoot::IsSleepModeOn();
        }
        co_await NetworkAPI::ReceiveChat([](const NetworkReturnObject& reply) { ProcessSuccessReceiveChat(reply, true); });
    }
}

// The server tells the newest first.
void ChatUtils::ProcessSuccessReceiveChat(const NetworkReturnObject& reply, bool showNotice)
{
    if (Loop::IsQuitting() || !reply.isSuccess)
        return;
    Chat& state = State<Chat>();
    state.isTold = true;
    std::string notice;
    int weight = 0;
    const auto& rows = reply.returnValue.Items();
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        ChatInfo line(*row);
        if (line.chatId <= state.newest)
            continue;
        state.newest = line.chatId;
        if (showNotice && line.isNotice > weight && !BlockUtils::IsBlockUser(line.nickname)) {
            notice = line.GetNotice(RarityGroup::ChatPopup, "FFF1C4");
            weight = line.isNotice;
        }
        if (state.lines.size() == MAX_CHAT_NUMBER)
            state.lines.pop_front();
        state.lines.push_back(std::move(line));
    }
    if (!notice.empty() && !UIRoot::IsSleepModeOn())
        AchievementNoticePopup::CreatePopup(notice).Forget();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshChat);
}

const std::deque<ChatInfo>& ChatUtils::GetReceivedChatSlots() { return State<Chat>().lines; }
bool ChatUtils::IsTold() { return State<Chat>().isTold; }
const ChatInfo* ChatUtils::GetLastReceivedChatInfo()
{
    const auto& lines = State<Chat>().lines;
    const auto last = std::find_if(lines.rbegin(), lines.rend(), [](const ChatInfo& line) { return !BlockUtils::IsBlockUser(line.nickname); });
    return last == lines.rend() ? nullptr : &*last;
}

void ChatUtils::Rename(const std::string& before, const std::string& now)
{
    for (ChatInfo& line : State<Chat>().lines)
        if (line.nickname == before)
            line.nickname = now;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshChat);
}

// --- sending ----------------------------------------------------------------------------------------------------------

static const std::vector<std::string>& BadWords()
{
    static const std::vector<std::string> words = [] {
        std::vector<std::string> read;
        const std::string text = Content::ReadText("texts/badwords.txt").value_or("");
        for (std::string_view left = text; !left.empty();) {
            const std::string_view word = left.substr(0, left.find(','));
            left.remove_prefix(std::min(left.size(), word.size() + 1));
            if (!word.empty())
                read.emplace_back(word);
        }
        return read;
    }();
    return words;
}

// Whoever writes a colour into his line doesn't get it either.
bool ChatUtils::TryFiltering(std::string& text)
{
    const std::string written = text;
    for (const std::string& word : BadWords())
        for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1))
            text.replace(at, word.size(), "*");
    constexpr std::string_view tag = "<color=";
    for (std::size_t from = text.find(tag); from != text.npos; from = text.find(tag, from)) {
        const std::size_t to = text.find('>', from);
        if (to == text.npos)
            break;
        text.erase(from, to - from + 1);
    }
    return text != written;
}

Task<bool> ChatUtils::SendChat(std::string message, int isNotice)
{
    if (!State<Chat>().isPolled)
        co_return false;
    if (isNotice < 1)
        TryFiltering(message);
    if (message.find_first_not_of(' ') == message.npos) // it was a colour alone
        co_return true;
    bool isSent = false;
    co_await NetworkAPI::SendChat(message, isNotice, [&isSent, isNotice](const NetworkReturnObject& reply) {
        constexpr int explained = 401; // the message is a text's id
        if (ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply) || ServerSaveUtils::IsTokenAuthFailed(reply))
            return;
        isSent = reply.isSuccess;
        if (!isSent && (isNotice < 1 || reply.errorCode == explained)) // a notice goes by itself
            tellRefusal(reply);
    });
    if (!isSent)
        co_return false;
    Deeds::Report(Deed::ChatSent);
    co_await NetworkAPI::ReceiveChat([](const NetworkReturnObject& reply) { ProcessSuccessReceiveChat(reply, true); });
    co_return true;
}
