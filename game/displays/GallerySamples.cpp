#include "data/HeroTables.h"
#include "data/MissionTables.h"
#include "data/SkillTables.h"
#include "displays/EquipSlot.h"
#include "displays/GrowthSlot.h"
#include "displays/HeroDisplay.h"
#include "displays/MissionDisplay.h"
#include "displays/RewardTrackDisplay.h"
#include "engine/Format.h"
#include "engine/Layout.h"
#include "engine/LongList.h"
#include "framework/LocalUtils.h"
#include "framework/PieceDisplay.h"
#include "framework/RankBadge.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include <cmath>
#include <map>
#include <numeric>

// What the gallery's pages show of blocks that only code can fill.
namespace {
Collected SampleOf(const MetaSkillInfo& skill, int place)
{
    const bool isOwned = place % 11 != 10;
    const int level = 40 + place * 37 % 60;
    const double needed = 2 * (1 + place % 8);
    return { .picture = skill.imgPath,
        .rarityGroup = RarityGroup::Basic,
        .rarity = static_cast<RarityType>(skill.rarityType),
        .elements = skill.elementTypes,
        .isOwned = isOwned,
        .level = static_cast<double>(level),
        .awakening = isOwned ? place % 7 : 0,
        .copies = place % 5 == 2 ? needed : needed / 2,
        .needed = needed,
        .canAwaken = place % 5 == 2,
        .isUsed = place % 6 == 5 };
}
}

class SampleSkills : public Component {
public:
    void OnStarted() override
    {
        const std::vector<const MetaSkillInfo*> skills(MetaInfoManager::metaSkillInfos1.begin(), MetaInfoManager::metaSkillInfos1.end());
        int place = 0;
        if (const auto* grid = Object().GetInChildren<GridLayout>())
            grid->Get<SlotGenerator>()->Show<CollectSlot>(skills, [&](CollectSlot& slot, const MetaSkillInfo* skill) { slot.Show(SampleOf(*skill, place++)); });
        place = 0;
        for (EquipSlot* slot : Object().GetAllInChildren<EquipSlot>()) {
            const bool isWorn = place < 4;
            const Collected worn = SampleOf(*skills[static_cast<std::size_t>(10 + place)], place);
            slot->Show(isWorn ? &worn : nullptr, place == 5);
            place++;
        }
    }
};
COMPONENT(SampleSkills)

// The hero's training, with levels of its own: it can be tried.
class SampleTraining : public Component {
public:
    void OnStarted() override
    {
        Get<GrowthSteps>()->Init("gallery");
        std::vector<const MetaCharacterStatInfo*> rows;
        for (const MetaCharacterStatInfo* row : MetaInfoManager::metaCharacterStatInfos)
            rows.push_back(row);
        Object().GetInChildren<SlotGenerator>()->Show<GrowthSlot>(rows, [this](GrowthSlot& slot, const MetaCharacterStatInfo* row) {
            double& level = levels[row];
            level = row->statType == 1 ? 0 : 1284 / row->id;
            slot.SetInfo(row,
                { .read = [row, &level] { return GrowthOf(*row, level); },
                    .price = [row, &level](double steps) { return row->priceReinforceData.GetValue(level + 1) * steps; },
                    .buy = [&level](double steps) { return level += steps, true; } });
        });
    }

private:
    static Growth GrowthOf(const MetaCharacterStatInfo& row, double level)
    {
        const ReinforceData& value = row.statReinforceData;
        const bool isOpen = row.needLevelSum == 0;
        return { .level = level,
            .maxLevel = value.maxLv,
            .priceId = row.priceId,
            .lock = isOpen ? "" : Format(Text(row.needLevelLocalId), FormatNumber(row.needLevelSum, "N0")),
            .picture = row.imgPath,
            .name = row.localId,
            .tooltip = row.tooltip,
            .worth = value.GetDisplayValue(level),
            .isFaint = level == 0 };
    }
    std::map<const MetaCharacterStatInfo*, double> levels;
};
COMPONENT(SampleTraining)

// Daily missions, some of them finished, one of them claimed.
class SampleMissions : public Component {
public:
    void OnStarted() override
    {
        std::vector<Mission> missions;
        for (const MetaMissionInfo* row : MetaInfoManager::metaMissionInfos) {
            const std::size_t place = missions.size();
            if (row->missionCategory != MissionCategory::Daily || (most > 0 && place == static_cast<std::size_t>(most)))
                continue;
            constexpr double shares[] = { 1, 0.6, 1, 0.7, 1, 0.4 };
            missions.push_back({ .picture = row->imgPath,
                .text = Format(Text(row->localId), FormatNumber(row->requireAmount, "N0")),
                .progress = std::floor(row->requireAmount * shares[place % std::size(shares)]),
                .required = row->requireAmount,
                .rewards = { { row->rewardItemId, row->rewardItemAmount } },
                .isClaimed = place == 2,
                .isRepeating = place == 3 });
        }
        Object().GetInChildren<SlotGenerator>()->Show<MissionDisplay>(
            missions, [](MissionDisplay& slot, const Mission& mission) { slot.SetInfo(mission, {}); });
    }
    FIELDS(Component, most)

private:
    int most = 0; // 0: all
};
COMPONENT(SampleMissions)

// One of ten thousand players, and what he says: in one line or in several.
class SampleRank : public Component {
public:
    void SetInfo(int rank)
    {
        constexpr const char* names[] = { "Old Shan", "Mina", "Quiet Stone", "Peach Thief", "Sora", "Long Way Home", "Iron Aunt", "Lamplighter" };
        switchRank->SetRank(rank);
        rankText->SetText(std::to_string(rank));
        nicknameText->SetText(names[rank % std::size(names)]);
        scoreText->SetText(std::to_string(20'000 - rank));
    }
    FIELDS(Component, switchRank, rankText, nicknameText, scoreText)

private:
    Needed<RankBadge> switchRank;
    Needed<Label> rankText, nicknameText, scoreText;
};
COMPONENT(SampleRank)

class SampleLists : public Component {
public:
    void OnStarted() override
    {
        std::vector<int> players(10'000);
        std::iota(players.begin(), players.end(), 1);
        ranks->Show<SampleRank>(players, [](SampleRank& row, int rank) { row.SetInfo(rank); });
        chat->Show<Label>(players, [](Label& said, int line) {
            constexpr const char* lines[] = { "Well fought!", "Who comes along to the raid tonight? We still need somebody with thunder, and the lake is cold.",
                "Ten lanterns for whoever finds the bell" };
            said.SetText(std::to_string(line) + ": " + lines[line % std::size(lines)]);
        });
    }
    FIELDS(Component, ranks, chat)

private:
    Needed<LongList> ranks, chat;
};
COMPONENT(SampleLists)

class SampleTime : public Component {
public:
    void OnStarted() override { Get<RemainTimer>()->SetCountdownDuration(hours * 3600 + 753); }
    FIELDS(Component, hours)

private:
    float hours = 5;
};
COMPONENT(SampleTime)

class SampleThings : public Component {
public:
    void OnStarted() override
    {
        if (auto* track = Object().GetInChildren<RewardTrackDisplay>())
            track->SetInfo(25,
                { { 10, "item_dia", 100, ClaimState::Claimed }, { 20, "item_dia", 200, ClaimState::Claimable }, { 30, "item_dia", 300 },
                    { 50, "item_ticket_activeSkill", 20 } },
                {});
        if (auto* pieces = Object().GetInChildren<PieceDisplay>())
            pieces->SetInfo("pictures/title/backdrop", 4, { true, true, true, true, false, true, true, true, false, true, true, false });
        if (auto* boss = Object().GetInChildren<BossDisplay>())
            boss->SetInfo(
                "figures/enemies/siege_turtle", "Siege Turtle", "Beat it for attack +10%, all season long", { ElementType::Fire, ElementType::Thunder });
    }
};
COMPONENT(SampleThings)
