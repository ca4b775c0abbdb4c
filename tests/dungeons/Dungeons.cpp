#include "data/MetaInfoManager.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsClearPopup.h"
#include "dungeons/ContentsPresetPopup.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Label.h"
#include "equipment/CostumeUtils.h"
#include "framework/LocalUtils.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/NextDungeon.h"
#include "tactics/SkillUtils.h"
#include "tests/TestGame.h"

namespace {
struct Dungeons : TestGame {
    Dungeons()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
    }
    static const MetaContentsInfo& Row(const char* dataId)
    {
        const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(Name(dataId));
        REQUIRE(row);
        return *row;
    }
};
}

TEST_CASE_FIXTURE(Dungeons, "Stages only rise, and the last one stays")
{
    const MetaContentsInfo& vault = Row("dungeon_1");
    struct {
        int set, next;
    } cases[] = { { 0, 1 }, { 5, 5 }, { 3, 5 }, { vault.maxStage, vault.maxStage }, { vault.maxStage + 1, vault.maxStage } };
    for (const auto& [set, next] : cases) {
        CAPTURE(set);
        ContentsUtils::SetContentsStage(vault.id, set);
        CHECK(ContentsUtils::GetContentsStage(vault.id) == next);
    }
    ContentsUtils::SetContentsClearStage(vault.id, vault.maxStage + 1);
    CHECK(ContentsUtils::GetContentsClearStage(vault.id) == 0);
}

TEST_CASE_FIXTURE(Dungeons, "A stage pays its first amount and a step for each stage after, as often as it was cleared")
{
    const MetaContentsInfo& vault = Row("dungeon_1");
    const ItemAmount& listed = vault.rewardItemInfos.front();
    const double held = ItemUtils::GetItemAmount(listed.itemId), expected = 3 * (listed.amount + 4 * listed.levelAddAmount);
    CHECK(ContentsUtils::ProcessClear(vault, 5, 3).front().amount == expected);
    CHECK(ItemUtils::GetItemAmount(listed.itemId) == held + expected);
}

TEST_CASE_FIXTURE(Dungeons, "A sweep that was asked for before the abyss began anew costs nothing, and the player hears why")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    ItemUtils::AddItemWithEvent("item_dungeon_AbyssSweep", 1);
    const double held = ItemUtils::GetItemAmount("item_dungeon_AbyssSweep");
    ContentsChallenge::SweepContents(Row("dungeon_abyss1"), "item_dungeon_AbyssSweep", 1);
    Advance(0.5);
    CHECK(ItemUtils::GetItemAmount("item_dungeon_AbyssSweep") == held);
    CHECK(Read("ToastPopup/toastText") == LocalUtils::GetLocalText("abyss_sweep_no_record"));
}

TEST_CASE_FIXTURE(Dungeons, "Nobody goes to a dungeon in a costume alone: its preset is off again if nobody in it fights when the window closes")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    const MetaContentsInfo& vault = Row("dungeon_1");
    CostumeUtils::AddCostume(20002);
    CostumeUtils::EquipCostume(20002, ContentsUtils::GetPresetIndex(&vault));
    for (const bool hasFighter : { false, true }) {
        ContentsUtils::SetIsUsePreset(&vault, true);
        ContentsPresetPopup::CreatePopup(&vault).Forget();
        Advance(0.5);
        if (hasFighter) {
            ItemUtils::AddItemWithEvent("activeSkill_1", 1);
            SkillUtils.Equip(SkillUtils.FindMetaInfo(1), 0, ContentsUtils::GetPresetIndex(&vault));
        }
        PopupManager::Instance()->HidePopup<ContentsPresetPopup>();
        Advance(0.5);
        CHECK(ContentsUtils::GetIsUsePreset(&vault) == hasFighter);
    }
}

TEST_CASE_FIXTURE(Dungeons, "A piece that is raised from a preset's window stands there with its new level")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    const MetaSkillInfo* skill = SkillUtils.FindMetaInfo(1);
    ItemUtils::AddItemWithEvent(skill->dataId, 1);
    ItemUtils::AddItemWithEvent(skill->levelUpPriceId, 1000);
    SkillUtils.Equip(skill, 0, ContentsUtils::GetPresetIndex(&Row("dungeon_1")));
    ContentsPresetPopup::CreatePopup(&Row("dungeon_1")).Forget();
    Advance(0.5);
    CHECK(Read("levelText") == "Lv.1");
    CHECK(SkillUtils.AddLevel(skill));
    Advance(0.1);
    CHECK(Read("levelText") == "Lv.2");
}

TEST_CASE_FIXTURE(Dungeons, "The top of a tower is reached once")
{
    using enum ContentsTowerType;
    const int top = ContentsTowerUtils::GetMaxFloor(Element3);
    ContentsTowerUtils::SetCurFloor(Element3, top - 1);
    for (const bool isDone : { false, true }) {
        CHECK(!ContentsTowerUtils::ProcessLastFloorClear(Element3).empty());
        CHECK(ContentsTowerUtils::GetCurFloor(Element3) == top);
        CHECK(ContentsTowerUtils::IsAllFloorCleared(Element3) == isDone);
    }
    CHECK(ContentsTowerUtils::GetCurFloor(Normal2) == ContentsTowerUtils::GetStartFloor(Normal2));
    CHECK_FALSE(ContentsTowerUtils::IsAllFloorCleared(Normal2));
}

TEST_CASE_FIXTURE(Dungeons, "The window after a victory tells that the guide quest is fulfilled")
{
    GuideQuestUtils::RefreshCurrentQuestInfo();
    for (int id = 1; GuideQuestUtils::GetCurrentQuestInfo()->questType != GuideQuestType::clear_tower; id++)
        GuideQuestUtils::AddGuideQuestReceive(id);
    const int asked = static_cast<int>(GuideQuestUtils::GetCurrentQuestInfo()->clearAmount);
    auto& popup = Show<ContentsClearPopup>(ContentsClearPopup::kind.path);
    for (const int floor : { asked - 1, asked }) {
        ContentsTowerUtils::SetCurFloor(ContentsTowerType::Normal, floor + 1); // the next one
        popup.SetInfo({ .row = &Row("dungeon_tower"), .level = floor });
        CHECK(popup.Object().FindChild("questDone")->IsActive() == (floor == asked));
    }
}

TEST_CASE_FIXTURE(Dungeons, "He is led on up the tower where he has just won without effort, however high that is")
{
    for (int quest = 1; quest <= 100; quest++) // which open the dungeons and their towers
        GuideQuestUtils::AddGuideQuestReceive(quest);
    auto& popup = Show<ContentsClearPopup>(ContentsClearPopup::kind.path);
    ContentsTowerUtils::SetCurFloor(ContentsTowerType::Normal, 200);
    State<PlayerValues>().MaxHp = 1;
    for (const double life : { 0.5, 0.95 }) {
        State<PlayerValues>().Hp = life;
        popup.SetInfo({ .row = &Row("dungeon_tower"), .level = 199 });
        CHECK(NextDungeon::IsToFight(Row("dungeon_tower")) == (life > 0.9));
    }
}

TEST_CASE_FIXTURE(Dungeons, "Whoever raced for damage isn't told that he has cleared anything")
{
    auto& popup = Show<ContentsClearPopup>(ContentsClearPopup::kind.path);
    const std::pair<const char*, const char*> cases[] = { { "dungeon_Boss", "dungeon_Boss_name" }, { "dungeon_1", "ui_cleared" } };
    for (const auto& [dungeon, banner] : cases) {
        popup.SetInfo({ .row = &Row(dungeon), .level = 1 });
        CHECK(popup.Object().FindChild("bannerText")->Get<Label>()->Text() == Text(banner));
    }
}

TEST_CASE_FIXTURE(Dungeons, "After a run with the last key the tower, which takes none, still offers its next floor")
{
    auto& popup = Show<ContentsClearPopup>(ContentsClearPopup::kind.path);
    for (const char* dungeon : { "dungeon_1", "dungeon_tower" }) {
        const MetaContentsInfo& row = Row(dungeon);
        popup.SetInfo({ .row = &row, .level = 1 });
        CHECK(popup.Object().FindChild("challengeText")->Parent()->Get<UIButton>()->IsRefusing() == static_cast<bool>(row.enterItemId));
    }
}

TEST_CASE_FIXTURE(Dungeons, "The abyss pays what a run has reached beyond the week's best, and lets the next one begin near the best ever")
{
    using enum ElementType;
    const auto paid = [](int stage) {
        const ItemAmounts rewards = ContentsAbyssUtils::ProcessClear(Fire, stage);
        return rewards.empty() ? 0 : rewards.front().amount;
    };
    const auto listed = [](int stage) { return MetaInfoManager::metaContentsAbyssInfos.Find(Fire, stage)->rewardItemInfos.front().amount; };
    CHECK(ContentsAbyssUtils::GetHighestRecord() == -1);
    CHECK(paid(4) == listed(4));
    CHECK(paid(12) == listed(12) - listed(4));
    CHECK(paid(12) == 0);
    CHECK(paid(7) == 0);
    CHECK(paid(100000) == 0); // there is no such stage
    CHECK(ContentsAbyssUtils::GetCurrentStage(Fire) == 12);

    ContentsAbyssUtils::ResetServerInfos();
    CHECK(ContentsAbyssUtils::GetCurrentStage(Fire) == -1);
    CHECK(ContentsAbyssUtils::GetHighestRecord() == 12);
    CHECK(paid(0) == listed(0));

    struct {
        int best, start;
    } cases[] = { { 12, 6 }, { 5, 0 }, { 6, 0 }, { 100000, ContentsAbyssUtils::GetMaxStage(Fire) } };
    for (const auto& [best, start] : cases) {
        CAPTURE(best);
        ContentsAbyssInfoManager::Instance()->FindOrAdd(Fire).maxClearRecord = best;
        CHECK(ContentsAbyssUtils::GetStartStage(Fire) == start);
    }
}
