#include "battle/PlayerStatUtils.h"
#include "data/OptionTables.h"
#include "equipment/ContentsOptionUtils.h"
#include "player/ItemUtils.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"

namespace {
// The server answers with what each test gives it.
struct Gambler : FakeServer {
    OptionOwner sabre{ *MetaInfoManager::metaEquipmentInfoDic.Find("weapon_27") };

    Gambler()
    {
        ItemUtils::AddItemWithEvent("weapon_27", 1);
        ItemUtils::AddItemWithEvent("item_masteryBook", 1000);
        Advance(0.1);
    }
    static double Books() { return ItemUtils::GetItemAmount("item_masteryBook"); }
};
}

TEST_CASE("An option's value follows its kind and its rarity")
{
    MetaContentsOptionInfo option;
    option.value_common = 2;
    option.value_hero = 5;
    option.value_epic = 7;
    struct { AbilityValueType kind; RarityType rarity; double value; const char* text; } cases[] = {
        { AbilityValueType::PER, RarityType::Hero, 0.05, "5%" },
        { AbilityValueType::PER, RarityType::Epic, 0.07, "7%" },
        { AbilityValueType::FIX, RarityType::Hero, 5, "5" },
        { AbilityValueType::FIX, static_cast<RarityType>(8), 2, "2" },
    };
    for (const auto& [kind, rarity, value, text] : cases) {
        option.valueType = kind;
        CHECK(ContentsOptionUtils::ComputeOptionValue(option, rarity) == doctest::Approx(value));
        CHECK(ContentsOptionUtils::GetContentsOptionValueString(option, rarity) == text);
    }
}
