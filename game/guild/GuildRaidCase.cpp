#include "battle/ContentsRuns.h"
#include "battle/DamageRace.h"
#include "battle/EnemyUtils.h"
#include "battle/StageManager.h"
#include "data/GuildRules.h"
#include "displays/BuyItemSlot.h"
#include "displays/HeroDisplay.h"
#include "displays/ProfileDisplay.h"
#include "displays/RankBoard.h"
#include "dungeons/ContentsSwitches.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "framework/Windows.h"
#include "guild/GuildPopup.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildUtils.h"
#include "network/RankRequests.h"
#include "player/PlayerUtils.h"
#include "player/UserUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

static const MetaEnemyThemeInfo* FindBoss(const MetaContentsInfo* raid)
{
    const auto* enemy = raid && !raid->enemyIds.empty() ? EnemyUtils::FindEnemyInfo(raid->enemyIds[0]) : nullptr;
    return enemy ? EnemyUtils::FindEnemyThemeInfo(enemy->themeId) : nullptr;
}

// --- what has been done this week and last ---------------------------------------------------------------------------

class GuildRaidHistoryPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildRaidHistoryPopup", .IsSaveWhenHidePopup = false };

    void SetInfo()
    {
        tabGroup->SetDisableKey("LastWeek", GuildRaidUtils::GetHistory(true).empty());
        tabGroup->Init({ .needFirstKeyInit = true });
    }
    void OnClickRankInfoTab(const std::string& key);
    void OnCreated() override
    {
        CommonPopup::OnCreated();
        tabGroup->SetOnSetTab({ this, &GuildRaidHistoryPopup::OnClickRankInfoTab });
        tabGroup->SetCallbackDisableTab([](const std::string&) { ToastPopup::CreatePopup("last_week_record_empty").Forget(); });
    }
    FIELDS(CommonPopup, tabGroup)

private:
    Needed<UITabGroupBase> tabGroup;
};
POPUP(GuildRaidHistoryPopup)

void GuildRaidHistoryPopup::OnClickRankInfoTab(const std::string& key)
{
    const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
    std::vector<LeaderboardEntry> entries;
    for (const ServerGuildRaidHistoryInfo& fight : GuildRaidUtils::GetHistory(key == "LastWeek")) {
        LeaderboardEntry& entry = entries.emplace_back(Json::EmptyObject());
        entry.rank = static_cast<int>(entries.size());
        entry.nickname = fight.nickname;
        entry.score = fight.dealAmount;
        entry.equipFrameId = fight.equipFrameId;
        entry.equipIconId = fight.equipIconId;
        entry.guild_name = guild ? guild->guild_name : "";
    }
    const auto own = std::ranges::find(entries, UserUtils::GetUserNickname(), &LeaderboardEntry::nickname);
    Get<RankBoard>()->Show(
        &entries, own == entries.end() ? nullptr : &*own,
        [](double dealt) { return Format("×{0}  {1}", GuildRaidUtils::CountDefeats(dealt), NumberUtils::ComputeNumberString(dealt, 2)); }, key);
}

// --- the page --------------------------------------------------------------------------------------------------------

class GuildRaidCase : public CaseInitializer {
public:
    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildRaidCase::Follow }); }
    void Init(std::string) override
    {
        RefreshAll();
        ShowIfNew();
    }
    void ClickEnterButton() { Enter(); }
    void OnClickClearRewardBtn() { Claim(); }
    void ClickHistoryBtn() { ShowHistory(); }
    FIELDS(
        CaseInitializer, background, remainTimer, participantText, bossStage, defeatGauge, clearRewards, takenMark, fightButton, fighters, myRecordText, preset)
    OPERATIONS(GuildRaidCase, CaseInitializer, ClickEnterButton, OnClickClearRewardBtn, ClickHistoryBtn)

private:
    void Refresh();
    void RefreshAll()
    {
        Refresh();
        ShowFighters();
    }
    // His own record may arrive while the page is open. Nothing else asks for the fighters anew: their refusal reads the guild again, which leads here.
    void Follow()
    {
        Refresh();
        if (OwnDamage() != shownDamage)
            ShowFighters();
    }
    static double OwnDamage() { return GuildRaidUtils::RaidInfo() ? GuildRaidUtils::RaidInfo()->player_dealAmount : 0; }
    LifeTask Enter();
    LifeTask Claim()
    {
        if (co_await GuildRaidUtils::TakeGuildRaidReward())
            Refresh();
    }
    // The faces of those who have fought this time, the best first.
    LifeTask ShowFighters()
    {
        constexpr std::size_t most = 9;
        shownDamage = OwnDamage();
        fighters->CreateSlots(0);
        co_await GuildRaidUtils::RefreshHistory();
        auto best = GuildRaidUtils::GetHistory(false);
        if (const ServerGuildRaidInfo* info = GuildRaidUtils::RaidInfo();
            info && std::ssize(best) > info->participant_count && co_await GuildRaidUtils::GetGuildRaidInfo(true))
            Refresh(); // somebody has fought since it was read
        best.resize(std::min(best.size(), most));
        fighters->Show<ProfileDisplay>(
            best, [](ProfileDisplay& face, const ServerGuildRaidHistoryInfo& fight) { face.SetInfo(fight.equipFrameId, fight.equipIconId); });
    }
    LifeTask ShowIfNew()
    {
        co_await GuildRaidUtils::FindOutIfNew();
        Refresh();
    }
    LifeTask ShowHistory()
    {
        const bool isTold = co_await GuildRaidUtils::RefreshHistory();
        if (!GuildRaidUtils::GetHistory(false).empty())
            PopupManager::ShowPopup<GuildRaidHistoryPopup>().Forget();
        else if (isTold) // else he knows why not
            ToastPopup::CreatePopup("record_empty_2").Forget();
    }

    Needed<RemainTimer> remainTimer;
    Needed<Label> participantText, myRecordText;
    Needed<Image> background;
    Needed<BossDisplay> bossStage;
    Needed<GaugeDisplay> defeatGauge;
    Needed<SlotGenerator> clearRewards, fighters;
    Needed<UIButton> fightButton;
    Needed<GameObject> takenMark;
    Needed<ContentsPresetSwitch> preset;
    double shownDamage = 0; // his own, as the fighters stand there
};
COMPONENT(GuildRaidCase)
TAB_PAGE(GuildPages, GuildTab::GuildRaid, GuildRaidCase, "templates/guild/GuildRaidPage")

void GuildRaidCase::Refresh()
{
    const MetaContentsInfo* raid = GuildRaidUtils::FindCurrentRaid();
    if (!raid)
        return;
    const ServerGuildRaidInfo& info = *GuildRaidUtils::RaidInfo();
    const DateTime now = GameUtils::GetKstTime();
    const bool isOpen = GuildRaidUtils::IsRaidDay();
    const int daysUntilFriday = static_cast<int>(Weekday::Friday) - static_cast<int>(now.DayOfWeek());
    remainTimer->SetPrefixLocalId(isOpen ? "until_guild_raid_ranking_record" : "until_guild_raid_ranking_start");
    remainTimer->SetInfo(isOpen ? GameUtils::GetKstNextWeekTicks() : now.Date().AddDays(daysUntilFriday).ticks);
    participantText->SetText(Format(Text("guild_raid_participant_count"), info.participant_count, GuildUtils::MyGuildInfo()->member_count));

    background->SetPicture(raid->imgPath3);
    preset->SetInfo(*raid);
    takenMark->SetActive(info.is_taken_reward);
    fightButton->SetRefusing(!isOpen || GuildRaidUtils::IsTooNew());
    fightButton->Object().GetOrAdd<TutorialEffectGenerator>().LeadOnlyTo(GuildRaidUtils::IsToFight() ? std::optional(makesStronger) : std::nullopt);

    // How many defeats are still missing for the next step of the spoils.
    const int defeats = GuildRules::CountDefeats(info.dealAmount_list);
    const MetaGuildRaidBossInfo *reached = GuildRules::FindRaidReward(defeats), *next = reached;
    for (const MetaGuildRaidBossInfo* row : MetaInfoManager::metaGuildRaidBossInfos)
        if (row->defeatCount > defeats) {
            next = row;
            break;
        }
    defeatGauge->SetInfo(std::max(0, next->defeatCount - defeats), next->defeatCount - reached->defeatCount);
    if (const MetaEnemyThemeInfo* boss = FindBoss(raid))
        bossStage->SetInfo(boss->spineDataPath, Format("Lv.{0}  {1}", reached->id + 1, Text(boss->localId)), "", raid->weaknessTypes);
    BuyItemSlot::ShowAll(*clearRewards, JoinAmounts(reached->rewardIds, reached->rewardAmounts));
    myRecordText->SetText(Format(
        Text("guild_raid_my_record"), GuildRaidUtils::CountDefeats(info.player_dealAmount), NumberUtils::ComputeNumberString(info.player_dealAmount, 2)));
}

LifeTask GuildRaidCase::Enter()
{
    if (!PlayerUtils::IsOnRoad()) {
        ToastPopup::CreatePopup("unableJoinDungeon").Forget();
        co_return;
    }
    if (co_await GuildRaidUtils::CheckGuildRaidEnter())
        StageManager::Instance()->StartGuildRaid();
    else
        RefreshAll(); // a new season may have begun
}

// --- after a fight ---------------------------------------------------------------------------------------------------

class GuildRaidClearPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildRaidClearPopup", .IsSaveWhenHidePopup = false };
    static Task<> OpenSample() { co_await PopupManager::ShowPopup<GuildRaidClearPopup>(true); }

    void SetInfo(bool isNewRecord);
    void OnClickCancelButton() override;
    FIELDS(CommonPopup, nameText, damageText, newRecordGbj, remainTimer)

private:
    void Return(std::string_view fadeDepth, bool isSeen);

    Needed<Label> nameText, damageText;
    Needed<GameObject> newRecordGbj;
    Needed<RemainTimer> remainTimer;
    bool _isChangedStage = false;
};
POPUP(GuildRaidClearPopup)
Task<> GuildRaidUtils::ShowResult(bool isNewRecord) { co_await PopupManager::ShowPopup<GuildRaidClearPopup>(isNewRecord); }

void GuildRaidClearPopup::SetInfo(bool isNewRecord)
{
    constexpr float patience = 5;
    _isChangedStage = false;
    const double dealt = State<DamageTally>().DealAmount;
    if (const MetaEnemyThemeInfo* boss = FindBoss(GuildRaidUtils::FindCurrentRaid()))
        nameText->SetText(Text(boss->localId) + "  " + Format(Text("guild_raid_defeat_count_2"), GuildRaidUtils::CountDefeats(dealt)));
    damageText->SetText(NumberUtils::ComputeNumberString(dealt, 2));
    newRecordGbj->SetActive(isNewRecord);
    remainTimer->Object().SetActive(true);
    remainTimer->SetCountdownDuration(patience, [this] { Return(UIUtils::DEPTH_10, false); });
    SoundManager::Instance()->PlayUI("Sfx_UI_ContentsClearPopup");
}

// The hall opens on the raid, and the result lies above it until it has been seen. It goes last: an offer that waits would come up
// between the two.
static Task<> OpenHall(bool isSeen)
{
    PopupManager& popups = *PopupManager::Instance();
    if (!popups.IsOnPopup<GuildPopup>() && !ContentsRuns::HasGoneElsewhere())
        co_await GuildPopup::CreatePopup("GuildRaid");
    auto* result = popups.FindPopup<GuildRaidClearPopup>();
    if (isSeen)
        popups.HidePopup(result);
    else if (result)
        BringToFront(*result);
}
void GuildRaidClearPopup::Return(std::string_view fadeDepth, bool isSeen)
{
    remainTimer->Object().SetActive(false);
    _isChangedStage = true;
    StageManager::Instance()->ChangeCurrentStage({ .isResetDPS = true, .fadeDepth = fadeDepth, .onFadeOut = [isSeen] { OpenHall(isSeen).Forget(); } });
}
void GuildRaidClearPopup::OnClickCancelButton()
{
    if (_isChangedStage)
        OpenHall(true).Forget();
    else
        Return(UIUtils::DEPTH_40, true);
}
