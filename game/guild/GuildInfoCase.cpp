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
        panel->SetInfo(GuildUtils::MyGuildInfo(), &State<GuildState>().myGuildMemberInfos);
        _guildManageBtn->SetActive(GuildUtils::IsGuildMaster() || GuildUtils::IsGuildSubMaster());
        _guildLeaveButton->SetActive(!GuildUtils::IsGuildMaster());
    }
    void OnBtnGuildManage() { GuildSettingPopup::CreatePopup().Forget(); }
    void OnClickGuildLeaveButton()
    {
        GuildUtils::Ask({ "askGuildLeave", "guildLeaveSuccess" }, [](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildMemberLeave(uid, onReply); },
                        [] { PopupManager::Instance()->HidePopup<GuildPopup>(); });
    }
    FIELDS(CaseInitializer, panel, _guildManageBtn, _guildLeaveButton)
    OPERATIONS(GuildInfoCase, CaseInitializer, OnBtnGuildManage, OnClickGuildLeaveButton)

private:
    Needed<GuildInfoPanel> panel;
    Needed<GameObject> _guildManageBtn, _guildLeaveButton;
};
COMPONENT(GuildInfoCase)
TAB_PAGE(GuildPages, GuildTab::GuildInfo, GuildInfoCase, "templates/guild/GuildInfoPage")
