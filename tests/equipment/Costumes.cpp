#include "battle/PlayerSpawn.h"
#include "battle/PlayerStatUtils.h"
#include "equipment/CostumeCaseInitializer.h"
#include "equipment/CostumeUtils.h"
#include "framework/PopupManager.h"
#include "tactics/TacticsPopup.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"

namespace {
struct DressingRoom : TestGame {
    DressingRoom() { BeginAsGuest(); }
};
}

TEST_CASE_FIXTURE(DressingRoom, "A preset wears its own costumes, and a page for a dungeon's preset stays with it when the road's changes")
{
    CostumeUtils::AddCostume(20005);
    CostumeUtils::AddCostume(20006);
    TacticsPopup::CreatePopup("Costume").Forget();
    Advance(1);
    auto* page = PopupManager::Instance()->FindPopup<TacticsPopup>()->Object().GetInChildren<CostumeCaseInitializer>();
    REQUIRE(page);
    page->ClickCostumeSlot(*CostumeUtils::FindMetaCostumeInfo(20005));
    page->OnClickEquipButton();
    CHECK(CostumeUtils::GetEquipCostumeId(CostumeType::ARMOR, 0) == 20005);

    constexpr int dungeon = 10005;
    page->SetInfo(dungeon);
    PlayerUtils::SetCurrentStagePresetId(1);
    Advance(0.1);
    page->ClickCostumeSlot(*CostumeUtils::FindMetaCostumeInfo(20006));
    page->OnClickEquipButton();
    CHECK(CostumeUtils::GetEquipCostumeId(CostumeType::ARMOR, dungeon) == 20006);
    CHECK(CostumeUtils::GetEquipCostumeId(CostumeType::ARMOR, 1) == -1);
    page->OnClickEquipButton();
    CHECK(CostumeUtils::GetEquipCostumeId(CostumeType::ARMOR, dungeon) == -1);
}
