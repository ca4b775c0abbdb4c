#pragma once
#include "framework/PopupManager.h"

class Label;
class RankBadge;
class SlotGenerator;
class SpriteChanger;
class SwitchComponent;
class UITabGroupBase;

// What the places of both rankings are worth.
class GuildRankRewardPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/guild/GuildRankRewardPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<GuildRankRewardPopup>> CreatePopup(std::string rankCaseKey)
    {
        return PopupManager::ShowPopup<GuildRankRewardPopup>(std::move(rankCaseKey));
    }

    void SetInfo(const std::string& rankCaseKey);
    void ClickTab(const std::string& key);
    void ClickRaidLock();
    void OnCreated() override;
    FIELDS(CommonPopup, tabGroupRank, raidLock, rewards)
    OPERATIONS(GuildRankRewardPopup, CommonPopup, ClickRaidLock)

private:
    Needed<UITabGroupBase> tabGroupRank;
    Needed<GameObject> raidLock; // above its tab
    Needed<SlotGenerator> rewards;
};
