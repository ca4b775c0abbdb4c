#include "data/TextUtils.h"
#include "displays/RewardTrackDisplay.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SuccessMotion.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "guild/GuildInfoPanel.h"
#include "guild/GuildMemberInfoPopup.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"
#include "player/ItemUtils.h"

// What signing in gives: "60 +10", the second part because of the guild's level.
class GuildAttendanceRewardSlot : public Component {
public:
    void SetInfo(Name itemId, double amount, double bonus)
    {
        rewardSpriteChanger->ChangeSprite(ItemUtils::FindImageInfo(itemId));
        const std::string usual = NumberUtils::ComputeNumberString(amount, 2);
        itemText->SetText(bonus ? usual + " " + TextUtils::Colored("+" + NumberUtils::ComputeNumberString(bonus, 2), "#0DB179") : usual);
    }
    FIELDS(Component, rewardSpriteChanger, itemText)

private:
    Needed<SpriteChanger> rewardSpriteChanger;
    Needed<Label> itemText;
};
COMPONENT(GuildAttendanceRewardSlot)

// Each member signs in once a day; from how many did, all have something the next day.
class GuildAttendanceCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        remainTimer->SetInfo(GameUtils::GetKstNextDayTicks());
        Refresh();
    }
    void OnClickAttendanceReward()
    {
        if (GuildUtils::IsReceivedTodayAttendance())
            ToastPopup::CreatePopup("error_guild_attendance_already_insert").Forget();
        else
            SignIn();
    }
    // Members come and go, and roles change, by the card that a row opens.
    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildAttendanceCase::Refresh }); }
    FIELDS(CaseInitializer, remainTimer, gainSlots, signInButton, signInDot, doneMark, success, rewardTrack, yesterdayText, todayText, memberList)
    OPERATIONS(GuildAttendanceCase, CaseInitializer, OnClickAttendanceReward)

private:
    void Refresh();
    LifeTask SignIn()
    {
        if (!co_await GuildUtils::SignIn())
            co_return;
        Refresh();
        success->Play();
    }
    LifeTask ClaimReward();

    Needed<RemainTimer> remainTimer;
    Needed<SlotGenerator> gainSlots;
    Needed<UIButton> signInButton;
    Needed<GameObject> signInDot, doneMark; // at the button, like the motion
    Needed<SuccessMotion> success;
    Needed<RewardTrackDisplay> rewardTrack;
    Needed<Label> yesterdayText, todayText;
    Needed<LongList> memberList;
};
COMPONENT(GuildAttendanceCase)
TAB_PAGE(GuildPages, GuildTab::GuildAttendance, GuildAttendanceCase, "templates/guild/GuildAttendancePage")

void GuildAttendanceCase::Refresh()
{
    const GuildState& state = State<GuildState>();
    const int level = GuildUtils::ComputeGuildLevel();
    if (const auto* gives =
            FirstOf(MetaInfoManager::metaGuildAttendanceInfos, [level](const auto* row) { return row->guild_level == level && row->attendance_type == 0; })) {
        const struct {
            Name itemId;
            double amount, bonus;
        } gains[] = {
            { ItemUtils::ITEM_ID_GUILD_FAME, gives->guild_point, gives->guild_point_bonus },
            { ItemUtils::ITEM_ID_GUILD_EXP, gives->guild_exp, gives->guild_exp_bonus },
            { ItemUtils::ITEM_ID_GUILD_COIN, gives->guild_coin, gives->guild_coin_bonus },
            { ItemUtils::ITEM_ID_GUILD_BUFF_COIN, gives->guild_buff_coin, gives->guild_buff_coin_bonus },
        };
        gainSlots->Show<GuildAttendanceRewardSlot>(
            gains, [](GuildAttendanceRewardSlot& slot, const auto& gain) { slot.SetInfo(gain.itemId, gain.amount, gain.bonus); });
    }

    signInDot->SetActive(!GuildUtils::IsReceivedTodayAttendance());
    doneMark->SetActive(GuildUtils::IsReceivedTodayAttendance());
    signInButton->SetRefusing(GuildUtils::IsReceivedTodayAttendance());
    std::vector<RewardStep> steps;
    for (const MetaGuildAttendanceRewardInfo* row : MetaInfoManager::metaGuildAttendanceRewardInfos)
        steps.push_back({ .need = static_cast<double>(row->attendance_count),
            .itemId = row->reward_item_id,
            .amount = row->reward_item_amount,
            .state = ClaimStateOf(GuildUtils::IsReceivedGuildAttendanceReward(*row), GuildUtils::CanReceiveGuildAttendanceReward(*row)) });
    rewardTrack->SetInfo(static_cast<double>(state.yesterdayGuildAttendanceInfos.size()), steps, [this](int) { ClaimReward(); });
    yesterdayText->SetText(Format(Text("ui_togetherYesterday"), state.yesterdayGuildAttendanceInfos.size()));
    todayText->SetText(Format("{0}: {1}/{2}", Text("guild_attendance_today"), state.todayGuildAttendanceInfos.size(), state.myGuildMemberInfos.size()));
    if (const ServerGuildInfo* own = GuildUtils::MyGuildInfo())
        memberList->Show<GuildMemberSlot>(state.myGuildMemberInfos, [guild = *own](GuildMemberSlot& slot, const ServerGuildMemberInfo& member) {
            slot.SetInfo(member, guild, [guild, member] { PopupManager::ShowPopup<GuildMemberInfoPopup>(member, guild).Forget(); });
        });
}

LifeTask GuildAttendanceCase::ClaimReward()
{
    if (co_await GuildUtils::ReceiveGuildMemberAttendanceReward())
        Refresh();
}
