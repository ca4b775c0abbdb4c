#include "battle/KillReward.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/EnemyWorth.h"
#include "battle/PlayerController.h"
#include "data/StageTables.h"
#include "engine/Context.h"
#include "engine/Image.h"
#include "engine/Template.h"
#include "engine/Trail.h"
#include "events/EventSeasonUtils.h"
#include "framework/EventUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "framework/VResources.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include <algorithm>
#include <unordered_map>

COMPONENT(DropItem)

static const Name dropItemPath = "templates/effects/DropItem";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<DropItem>(dropItemPath) }; } };

// Where a whole crowd falls, a few of each thing tell what it left.
static constexpr int seenAtOnce = 6;
namespace {
struct SeenDrops {
    std::unordered_map<Name, int> counts;
};
}

static void ShowDrop(Name itemId, Vec3 place)
{
    if (State<SeenDrops>().counts[itemId] >= seenAtOnce)
        return;
    if (auto* drop = ObjectPoolManager::Instance()->CreateObject<DropItem>(dropItemPath, dropItemPath, nullptr))
        drop->SetInfo(place, itemId);
}

// While its event runs, a thing of the season may come with anything that is dropped.
static void DrawSeasonDrop(Vec3 place)
{
    const Name itemId = EventSeasonUtils::DrawStageDrop();
    if (!itemId)
        return;
    ShowDrop(itemId, place);
    EventUtils::TriggerEventListener(EventName::DropItemGain, itemId, ItemUtils::AddItemWithEvent(itemId, 1));
}

void KillReward::Pay(const EnemyControllerBase& enemy)
{
    const MetaEnemyInfo* row = enemy.metaEnemyInfo.get();
    if (!row)
        return;
    const Vec3 place = enemy.Object().Position();
    for (const EnemyWorth::Drop& drop : EnemyWorth::DropsOf(*row)) {
        if (!RandomUtils::IsRandomCorrect(drop.chance))
            continue;
        const double added = ItemUtils::AddItemWithEvent(drop.itemId, drop.Draw());
        if (drop.itemId != ItemUtils::ITEM_ID_EXP)
            for (int i = 0; i < (enemy.isBoss ? seenAtOnce : 1); i++) // it rains out of a boss
                ShowDrop(drop.itemId, enemy.isBoss ? place + Vec3(RandomUtils::GetRandomVector2({ 2, 0.6f })) : place);
        DrawSeasonDrop(place);
        EventUtils::TriggerEventListener(EventName::DropItemGain, drop.itemId, added);
    }
    if (row->exp > 0)
        EventUtils::TriggerEventListener(
            EventName::DropExpGain, ItemUtils::ITEM_ID_EXP, ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_EXP, EnemyWorth::ExpOf(*row)));
}

// --- the flight -------------------------------------------------------------------------------------------------------

static constexpr float hopSeconds = 0.3f; // from the fallen one to where it lies

void DropItem::SetInfo(Vec3 pos, Name itemId)
{
    this->itemId = itemId;
    State<SeenDrops>().counts[itemId]++;
    const auto [rarity, path] = ItemUtils::FindDropItemInfo(itemId);
    const PictureRef picture = VResources::Load<Picture>(path);
    if (!picture)
        return Object().SetActive(false);

    // The rarer it is, the more it shines and the longer it can be admired.
    struct Shine {
        float seconds;
        Color32 color;
    };
    constexpr Shine shines[] = {
        { 0.3f, { 255, 233, 168, 128 } },
        { 0.3f, { 155, 220, 114, 160 } },
        { 0.3f, { 124, 196, 255, 190 } },
        { 0.5f, { 183, 158, 255, 210 } },
        { 0.5f, { 255, 155, 200, 220 } },
        { 0.5f, { 255, 138, 110, 230 } },
        { 0.5f, { 255, 214, 89, 240 } },
        { 1.0f, { 111, 245, 228, 255 } },
    };
    const auto& [seconds, color] = shines[std::clamp(static_cast<int>(rarity), 0, 7)];
    delay = seconds + hopSeconds;
    age = speed = 0;
    const float size = (itemId == ItemUtils::ITEM_ID_GOLD || itemId == ItemUtils::ITEM_ID_ENHANCE_STONE ? 0.7f : 1.0f) * 0.8f; // in world units
    spriteRenderer->picture = picture;
    spriteRenderer->Object().SetLocalScale(Vec3{ 1, 1, 1 } * (size * 100 / std::max(picture->Size().x, picture->Size().y)));
    start = pos + Vec3{ 0, 0.25f };
    rest = start + Vec3(RandomUtils::GetRandomVector2({ 0.8f, 0.35f }));
    Object().SetPosition(start);
    outline->Object().SetActive(itemId != ItemUtils::ITEM_ID_GOLD);
    outline->picture = picture;
    if (trail) {
        trail->color = color;
        trail->endColor = Color(color).WithAlpha(0);
        trail->Clear();
    }
    glow->Object().SetActive(rarity > RarityType::Common);
    glow->color = color;
    static const Name burst = "figures/effects/drop_burst";
    if (itemId == ItemUtils::ITEM_ID_GOLD)
        EffectUtils::Show(burst, pos);
}

void DropItem::OnDisabled()
{
    if (itemId)
        State<SeenDrops>().counts[std::exchange(itemId, {})]--;
}

void DropItem::OnFrame()
{
    const float passed = static_cast<float>(GameTime::Delta());
    age += passed;
    if (age < delay) {
        const float share = std::min(1.0f, age / hopSeconds);
        return Object().SetPosition(start + (rest - start) * share + Vec3{ 0, 3.2f * share * (1 - share) });
    }
    const PlayerController* hero = State<PlayerValues>().playerController.Get();
    if (!hero)
        return Object().SetActive(false);
    constexpr float mostSpeed = 30, arrived = 0.3f;
    speed = std::min(speed + mostSpeed * passed, mostSpeed);
    const Vec3 goal = hero->Object().Position() + hero->center, place = MoveTowards(Object().Position(), goal, speed * passed);
    Object().SetPosition(place);
    if ((goal - place).SqrLength() <= arrived * arrived)
        Object().SetActive(false);
}
