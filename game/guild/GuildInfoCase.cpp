#include "engine/Context.h"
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
        ShowApplicants();
    }
    void OnBtnGuildManage() { GuildSettingPopup::CreatePopup().Forget(); }
    void OnClickGuildLeaveButton()
    {
        GuildUtils::Ask({ .question = "askGuildLeave", .done = "guildLeaveSuccess", .isFarewell = true },
                        [](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildMemberLeave(uid, onReply); });
    }
    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildInfoCase::RefreshButtons }); }
    FIELDS(CaseInitializer, panel, _guildManageBtn, _guildLeaveButton, applicantsBadge)
    OPERATIONS(GuildInfoCase, CaseInitializer, OnBtnGuildManage, OnClickGuildLeaveButton)

private:
    // Somebody waits for an answer of those who lead.
    LifeTask ShowApplicants()
    {
        if (_guildManageBtn->IsActiveSelf() && co_await GuildUtils::RefreshGuildWaitMemberInfos())
            RefreshButtons();
    }
    void RefreshButtons()
    {
        _guildManageBtn->SetActive(GuildUtils::IsGuildMaster() || GuildUtils::IsGuildSubMaster());
        _guildLeaveButton->SetActive(!GuildUtils::IsGuildMaster());
        applicantsBadge->SetActive(!State<GuildState>().myGuildWaitMemberInfos.empty());
    }

    Needed<GuildInfoPanel> panel;
    Needed<GameObject> _guildManageBtn, _guildLeaveButton, applicantsBadge;
};
COMPONENT(GuildInfoCase)
TAB_PAGE(GuildPages, GuildTab::GuildInfo, GuildInfoCase, "templates/guild/GuildInfoPage")
