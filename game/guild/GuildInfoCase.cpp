#include "framework/EventUtils.h"
#include "framework/SwitchComponent.h"
#include "guild/GuildInfoPanel.h"
#include "guild/GuildPopup.h"
#include "guild/GuildSettingPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"

// The hall's first page: the guild and its members.
class GuildInfoCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        panel->SetInfo();
        RefreshButtons();
        GuildUtils::RefreshGuildWaitMemberInfos().Forget();
    }
    void OnBtnGuildManage() { GuildSettingPopup::CreatePopup().Forget(); }
    void OnClickGuildLeaveButton()
    {
        GuildUtils::Ask({ .question = "askGuildLeave", .done = "guildLeaveSuccess", .isFarewell = true },
            [](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildMemberLeave(uid, onReply); });
    }
    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildInfoCase::RefreshButtons }); }
    FIELDS(CaseInitializer, panel, _guildManageBtn, _guildLeaveButton)
    OPERATIONS(GuildInfoCase, CaseInitializer, OnBtnGuildManage, OnClickGuildLeaveButton)

private:
    void RefreshButtons()
    {
        _guildManageBtn->SetActive(GuildUtils::IsGuildLeader());
        _guildLeaveButton->SetActive(!GuildUtils::IsGuildMaster());
    }

    Needed<GuildInfoPanel> panel;
    Needed<GameObject> _guildManageBtn, _guildLeaveButton;
};
COMPONENT(GuildInfoCase)
TAB_PAGE(GuildPages, GuildTab::GuildInfo, GuildInfoCase, "templates/guild/GuildInfoPage")
