#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "engine/TextField.h"
#include "framework/LocalUtils.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"
#include "player/ProfileDisplay.h"
#include "player/UserUtils.h"
#include "social/ChatUtils.h"

// A line in the book, from the right when it is the player's own.
class GuildVisitorSlot : public Component {
public:
    void SetInfo(const ServerGuildVisitorInfo& line)
    {
        const bool isOwn = line.nickname == UserUtils::GetUserNickname();
        otherLine->SetActive(!isOwn);
        ownLine->SetActive(isOwn);
        const std::string time = GuildUtils::GetLastSaveTimeString(line.create_time);
        (isOwn ? ownText : otherText)->SetText(line.body); // labels without markup
        ownTimeText->SetText(time);
        if (isOwn || !GuildUtils::MyGuildInfo())
            return;
        profileDisplay->SetInfo(line.equipFrameId, line.equipIconId);
        const char* role = GuildUtils::RoleText(GuildUtils::RoleOf(line.playerId, *GuildUtils::MyGuildInfo()));
        nicknameText->SetText(Format("[{0}] {1}  {2}", LocalUtils::GetLocalText(role), Label::Plain(line.nickname), time));
    }
    FIELDS(Component, otherLine, ownLine, profileDisplay, nicknameText, otherText, ownText, ownTimeText)

private:
    Needed<GameObject> otherLine, ownLine;
    Needed<ProfileDisplay> profileDisplay;
    Needed<Label> nicknameText, otherText, ownText, ownTimeText;
};
COMPONENT(GuildVisitorSlot)

// The guests' book.
class GuildVisitorCase : public CaseInitializer {
public:
    void Init(std::string) override { Load(); }
    void OnClickWrite()
    {
        std::string filtered = visitorField->Text();
        if (filtered.empty())
            return ToastPopup::CreatePopup("empty_visitor_text").Forget();
        if (ChatUtils::TryFiltering(filtered))
            return ToastPopup::CreatePopup("include_bad_word").Forget();
        Write(visitorField->Text());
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
    LifeTask Load()
    {
        co_await GuildUtils::GetGuildVisitorInfo();
        Refresh();
    }
    LifeTask Write(std::string body)
    {
        co_await GuildUtils::SetGuildVisitorInfo(std::move(body));
        visitorField->SetText("");
        Refresh();
    }
    void Refresh()
    {
        const auto& lines = State<GuildState>().guildVisitorInfos;
        emptyObject->SetActive(lines.empty());
        visitorSlots->Show<GuildVisitorSlot>(lines, [](GuildVisitorSlot& slot, const ServerGuildVisitorInfo& line) { slot.SetInfo(line); });
        if (!lines.empty())
            visitorSlots->JumpTo(lines.size() - 1);
    }

    Needed<LongList> visitorSlots;
    Needed<TextField> visitorField;
    Needed<GameObject> emptyObject;
};
COMPONENT(GuildVisitorCase)
TAB_PAGE(GuildPages, GuildTab::GuildVisitor, GuildVisitorCase, "templates/guild/GuildVisitorPage")
