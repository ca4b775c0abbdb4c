#include "displays/ProfileDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "engine/TextField.h"
#include "framework/LocalUtils.h"
#include "framework/PlayersTime.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"
#include "player/UserUtils.h"
#include "social/ChatUtils.h"
#include <algorithm>

// A line in the book, from the right when it is the player's own.
class GuildVisitorSlot : public Component {
public:
    void SetInfo(const ServerGuildVisitorInfo& line)
    {
        const bool isOwn = line.nickname == UserUtils::GetUserNickname();
        otherLine->SetActive(!isOwn);
        ownLine->SetActive(isOwn);
        if (!GuildUtils::MyGuildInfo())
            return;
        const char* role = GuildUtils::RoleText(GuildUtils::RoleOf(line.playerId, *GuildUtils::MyGuildInfo()));
        const std::string author = Format("[{0}] {1}  {2}", Text(role), Label::Plain(line.nickname), PlayersTime::Text(line.create_time));
        (isOwn ? ownNicknameText : nicknameText)->SetText(author);
        (isOwn ? ownText : otherText)->SetText(line.body); // labels without markup
        profileDisplay->SetInfo(line.equipFrameId, line.equipIconId);
    }
    FIELDS(Component, otherLine, ownLine, profileDisplay, nicknameText, otherText, ownText, ownNicknameText)

private:
    Needed<GameObject> otherLine, ownLine;
    Needed<ProfileDisplay> profileDisplay;
    Needed<Label> nicknameText, otherText, ownText, ownNicknameText;
};
COMPONENT(GuildVisitorSlot)

// The guests' book. What was begun waits in its field until it is sent.
class GuildVisitorCase : public CaseInitializer {
public:
    void Init(std::string) override { Load(); }
    void OnClickWrite()
    {
        std::string filtered = visitorField->Text();
        if (!GuildUtils::IsMyGuildExist())
            return;
        if (filtered.empty())
            ToastPopup::CreatePopup("empty_visitor_text").Forget();
        else if (ChatUtils::TryFiltering(filtered))
            ToastPopup::CreatePopup("include_bad_word").Forget();
        else
            Write(*this, visitorField->Text()).Forget();
    }
    void OnCreated() override
    {
        visitorField->onEndEdit.Add([this](TextField::End end) {
            if (end == TextField::End::Enter)
                OnClickWrite();
        });
    }
    FIELDS(CaseInitializer, visitorSlots, visitorField, emptyObject)
    OPERATIONS(GuildVisitorCase, CaseInitializer, OnClickWrite)

private:
    static constexpr std::size_t MAX_VISITOR_NUMBER = 30;

    LifeTask Load()
    {
        isKnown = co_await GuildUtils::GetGuildVisitorInfo();
        Refresh();
    }
    // The page may be left at once. A line that isn't taken comes back to its field, unless he writes already.
    static Task<> Write(Ref<GuildVisitorCase> self, std::string body)
    {
        self->visitorField->SetText("");
        const auto standing = [body] {
            return std::ranges::count_if(State<GuildState>().guildVisitorInfos,
                [&](const ServerGuildVisitorInfo& line) { return line.body == body && line.nickname == UserUtils::GetUserNickname(); });
        };
        const auto before = standing();
        const bool mayStand = std::exchange(self->cameBack, "") == body; // if only the answer was lost
        const bool isWritten =
            (mayStand && co_await GuildUtils::GetGuildVisitorInfo() && standing() > before) || co_await GuildUtils::SetGuildVisitorInfo(body);
        if (self && isWritten)
            self->Refresh();
        else if (self && self->visitorField->Text().empty())
            self->visitorField->SetText(self->cameBack = body);
    }
    void Refresh()
    {
        auto lines = State<GuildState>().guildVisitorInfos;
        lines.resize(std::min(lines.size(), MAX_VISITOR_NUMBER));
        emptyObject->SetActive(lines.empty() && isKnown);
        visitorSlots->Show<GuildVisitorSlot>(lines, [](GuildVisitorSlot& slot, const ServerGuildVisitorInfo& line) { slot.SetInfo(line); });
        if (!lines.empty())
            visitorSlots->JumpTo(lines.size() - 1);
    }

    Needed<LongList> visitorSlots;
    Needed<TextField> visitorField;
    Needed<GameObject> emptyObject;
    std::string cameBack;
    bool isKnown = false; // the server has told
};
COMPONENT(GuildVisitorCase)
TAB_PAGE(GuildPages, GuildTab::GuildVisitor, GuildVisitorCase, "templates/guild/GuildVisitorPage")
