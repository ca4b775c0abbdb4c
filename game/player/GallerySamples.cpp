#include "data/SkillTables.h"
#include "framework/PieceDisplay.h"
#include "framework/SlotGenerator.h"
#include "player/EquipSlot.h"
#include "player/HeroDisplay.h"
#include "player/RewardTrackDisplay.h"

// What the gallery's pages show of blocks that only code can fill.
namespace {
Collected SampleOf(const MetaSkillInfo& skill, int place)
{
    const int level = 40 + place * 37 % 60;
    const double needed = 2 * (1 + place % 8);
    return { .picture = skill.imgPath, .rarityGroup = RarityGroup::Basic, .rarity = static_cast<RarityType>(skill.rarityType), .elements = skill.elementTypes,
             .isOwned = place % 11 != 10, .level = static_cast<double>(level), .awakening = place % 7, .copies = place % 5 == 2 ? needed : needed / 2, .needed = needed,
             .canAwaken = place % 5 == 2, .isUsed = place % 6 == 5 };
}
}

class SampleSkills : public Component {
public:
    void OnStarted() override
    {
        const std::vector<const MetaSkillInfo*> skills(MetaInfoManager::metaSkillInfos1.begin(), MetaInfoManager::metaSkillInfos1.end());
        int place = 0;
        if (auto* slots = Get<SlotGenerator>())
            slots->Show<CollectSlot>(skills, [&](CollectSlot& slot, const MetaSkillInfo* skill) { slot.Show(SampleOf(*skill, place++)); });
        for (EquipSlot* slot : Object().GetAllInChildren<EquipSlot>()) {
            const bool isWorn = place < 4;
            const Collected worn = SampleOf(*skills[static_cast<std::size_t>(10 + place)], place);
            slot->Show(isWorn ? &worn : nullptr, place == 5);
            place++;
        }
    }
};
COMPONENT(SampleSkills)

class SampleThings : public Component {
public:
    void OnStarted() override
    {
        if (auto* track = Object().GetInChildren<RewardTrackDisplay>())
            track->SetInfo(25, { { 10, "item_dia", 100, ClaimState::Claimed }, { 20, "item_dia", 200, ClaimState::Claimable }, { 30, "item_dia", 300 }, { 50, "item_ticket_activeSkill", 20 } }, {});
        if (auto* pieces = Object().GetInChildren<PieceDisplay>())
            pieces->SetInfo("pictures/title/backdrop", 4, { true, true, true, true, false, true, true, true, false, true, true, false });
        if (auto* boss = Object().GetInChildren<BossDisplay>())
            boss->SetInfo("figures/enemies/siege_turtle", "Siege Turtle", "Beat it for attack +10%, all season long", { ElementType::Fire, ElementType::Thunder });
    }
};
COMPONENT(SampleThings)
