#include "data/GlobalValueUtils.h"
#include "data/MetaInfoManager.h"
#include "growth/AltarUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/QuestGoals.h"
#include "quests/GuideQuestUtils.h"
#include "tests/TestGame.h"

namespace {
struct Quests : TestGame {
    Quests()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        GuideQuestUtils::RefreshCurrentQuestInfo();
    }
    static int Current() { return GuideQuestUtils::GetCurrentQuestInfo() ? GuideQuestUtils::GetCurrentQuestInfo()->id : 0; }
    static void MoveTo(GuideQuestType kind)
    {
        while (GuideQuestUtils::GetCurrentQuestInfo()->questType != kind)
            GuideQuestUtils::AddGuideQuestReceive(Current());
    }
    static bool IsDone() { return GuideQuestUtils::CanReceiveGuideQuestReward(GuideQuestUtils::GetCurrentQuestInfo()); }
};
}

TEST_CASE_FIXTURE(Quests, "A quest counts while it is the present one; its reward comes once, opens what it promises and brings the next")
{
    const MetaGuideQuestInfo* first = GuideQuestUtils::GetCurrentQuestInfo();
    REQUIRE(first->questType == GuideQuestType::monsterKill);
    const double gold = ItemUtils::GetItemAmount(first->rewardItemId);
    Deeds::Report(Deed::Summoned, "weapon", 50); // of no interest yet
    Deeds::Report(Deed::EnemyKilled, "fox", first->clearAmount - 1);
    GuideQuestUtils::ReceiveReward();
    CHECK(Current() == 1);
    CHECK_FALSE(ContentsLockUtils::CanEnterContents("MainUIButton_Training"));

    Deeds::Report(Deed::EnemyKilled, "fox", 5);
    CHECK(GuideQuestUtils::GetGuideQuestProgress(first) == first->clearAmount);
    PlayerUtils::CurrServerInfo()->isChangedValue = false;
    GuideQuestUtils::ReceiveReward();
    CHECK(ItemUtils::GetItemAmount(first->rewardItemId) == gold + first->rewardItemAmount);
    CHECK(PlayerUtils::CurrServerInfo()->isChangedValue); // the next save has the gold, too
    CHECK(ContentsLockUtils::CanEnterContents("MainUIButton_Training"));
    CHECK(Current() == 2);
    CHECK_FALSE(GuideQuestUtils::CanReceiveGuideQuestReward(first));
}

TEST_CASE_FIXTURE(Quests, "Whoever has done several quests gets their rewards together, up to one that opens something or isn't done")
{
    while (!ContentsLockUtils::CanEnterContents("Tactics_Guardian_Option")) // four stages follow, the last of which opens a dungeon
        GuideQuestUtils::AddGuideQuestReceive(Current());
    const int first = Current();
    const double diamonds = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA);
    const auto reach = [](int quest) {
        PlayerUtils::CurrServerInfo()->currentHighLevel = static_cast<int>(GuideQuestUtils::FindMetaGuideQuestInfo(quest)->clearAmount) + 1;
        GuideQuestUtils::ReceiveReward();
    };
    reach(first + 1);
    CHECK(Current() == first + 2);
    CHECK(ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA) == diamonds + 200);
    reach(first + 5);
    CHECK(ContentsLockUtils::CanEnterContents("Contents_Challenge_Dungeon_Conquest"));
    CHECK(Current() == first + 4);
}

TEST_CASE_FIXTURE(Quests, "A stage is cleared when the hero has come beyond it")
{
    MoveTo(GuideQuestType::stageClear);
    PlayerInfo& player = *PlayerUtils::CurrServerInfo();
    const int stage = static_cast<int>(GuideQuestUtils::GetCurrentQuestInfo()->clearAmount);
    player.currentHighLevel = stage;
    CHECK_FALSE(IsDone());
    player.currentHighLevel = stage + 1;
    CHECK(IsDone());
    CHECK(GuideQuestUtils::GetGuideQuestDescText(GuideQuestUtils::GetCurrentQuestInfo()).find("1-" + std::to_string(stage)) != std::string::npos);
}

TEST_CASE_FIXTURE(Quests, "A quest for altars is done once they need nothing more, also when the last of it went while it was the present one")
{
    MoveTo(GuideQuestType::levelUp_altar);
    CHECK_FALSE(IsDone());
    for (const MetaAltarInfo* altar : MetaInfoManager::metaAltarInfos)
        AltarInfoManager::Instance()->FindOrAdd(altar->id).level = altar->valueReinforceData.maxLv;
    Deeds::Report(Deed::LevelRaised, "altar");
    CHECK(IsDone());
}

TEST_CASE_FIXTURE(Quests, "Who has taken all his artifacts apart before he was asked to has done that quest")
{
    ItemUtils::AddItemWithoutEvent(ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET, 1);
    MoveTo(GuideQuestType::disassemble_artifact);
    GuideQuestUtils::CheckGuideQuestException();
    CHECK_FALSE(IsDone());
    ItemUtils::AddItemWithoutEvent(ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET, -1);
    GuideQuestUtils::CheckGuideQuestException();
    CHECK(IsDone());
}

TEST_CASE_FIXTURE(Quests, "Who has challenged the boss has done that quest, also after a defeat")
{
    GlobalValueUtils::SetStageBreak(false);
    MoveTo(GuideQuestType::clickOvercome);
    GuideQuestUtils::CheckGuideQuestException();
    CHECK_FALSE(IsDone());
    GlobalValueUtils::SetStageBreak(true);
    GuideQuestUtils::CheckGuideQuestException();
    GlobalValueUtils::SetStageBreak(false);
    CHECK(IsDone());
}

TEST_CASE_FIXTURE(Quests, "Every quest can be done one day: each kind is measured, or counts as reached")
{
    for (int steps = 0; GuideQuestUtils::GetCurrentQuestInfo(); steps++) {
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        if (!QuestGoals::At(quest->questType))
            CHECK(IsDone());
        GuideQuestUtils::AddGuideQuestReceive(quest->id);
        REQUIRE(steps < 10000);
    }
    GuideQuestUtils::RefreshCurrentQuestInfo();
    CHECK(Current() == 0);
    Deeds::Report(Deed::EnemyKilled, "fox"); // nobody counts any more
}

TEST_CASE_FIXTURE(Quests, "Somebody knows how far the player is with each quest of the chain; none is done by itself")
{
    for (const MetaGuideQuestInfo* quest : MetaInfoManager::metaGuideQuestInfos) {
        CAPTURE(EnumName(quest->questType));
        CHECK(static_cast<bool>(QuestGoals::At(quest->questType)));
    }
}
