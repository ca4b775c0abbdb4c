#include "data/ArtifactRules.h"
#include "data/EquipmentTables.h"
#include "data/ItemTables.h"
#include "data/OptionTables.h"
#include "engine/Format.h"
#include "tests/server/TestPlayer.h"
#include <algorithm>

namespace {
struct Crafter : TestPlayer {
    Crafter() { REQUIRE(Load()); }
    double Held(int item)
    {
        for (const Json& row : Rows("User_ItemInfo").Items())
            if (row["itemId"].Integer() == item)
                return row["itemAmount"].Number();
        return 0;
    }
    static int IdOf(Name item) { return (*std::ranges::find(MetaInfoManager::metaItemInfos, item, &MetaItemInfo::dataId))->id; }
};
}

TEST_CASE_FIXTURE(Crafter, "A row of rolls ends with the first that is worth keeping, and costs no more than it took")
{
    bool hasEndedEarly = false;
    for (int times = 0; times < 60; times++) {
        const Json rolled = Ask("GameDB/Server/ChangeContentsOption.php",
            { { "optionType", 2 }, { "optionIndex", 0 }, { "optionPresetId", 1 }, { "itemId", 27 }, { "slotIndexes", "0,2" }, { "tryAmount", 20 } })
                                .returnValue;
        CHECK(rolled["slotIndexes"].String() == "0,2");
        const bool isGood = rolled["rarityTypes"].String().find_first_of("67") != std::string::npos;
        CHECK((isGood || rolled["tryAmount"].Integer() == 20));
        hasEndedEarly |= rolled["tryAmount"].Integer() < 20;
    }
    CHECK(hasEndedEarly);
    CHECK_FALSE(Ask(
        "GameDB/Server/ChangeContentsOption.php", { { "optionType", 2 }, { "optionIndex", 0 }, { "itemId", 27 }, { "slotIndexes", "0" }, { "tryAmount", 21 } })
            .isSuccess);
}

TEST_CASE_FIXTURE(Crafter, "An artifact has its price paid with it, and its shards come with its end")
{
    const int tickets = IdOf("item_ticket_artifact"), shards = IdOf("Item_artifactShard");
    Save("User_ItemInfo", Format(R"([{{"itemId":{0},"itemAmount":3}}])", tickets).c_str());
    Save("User_ArtifactMakeInfo", R"([{"reservedMakeCount":2}])");
    const Json made = Ask("GameDB/Artifact/MakeArtifact.php", { { "makeLevel", 1 } }).returnValue["artifactInfo"];
    const auto uid = made["uid"].Integer();
    CHECK(uid > 0);
    CHECK(Held(tickets) == 2);
    CHECK(Rows("User_ArtifactMakeInfo")[0]["reservedMakeCount"].Number() == 1);
    CHECK(Rows("User_ArtifactLevelInfo")[0]["makeLevelExp"].Number() == 1);

    const auto& kinds = MetaInfoManager::metaArtifactInfos;
    const int part = (*std::ranges::find(kinds, static_cast<int>(made["artifactId"].Integer()), &MetaArtifactInfo::id))->part;
    const Json::Object wearing{ { "artifact_part", part }, { "artifact_uid", uid } };
    CHECK_FALSE(Ask("GameDB/Artifact/EquipArtifact.php", wearing).isSuccess); // it hasn't been collected yet
    CHECK(Ask("GameDB/Artifact/TakeArtifacts.php", { { "artifact_uid_list", std::to_string(uid) } }).isSuccess);
    CHECK(Ask("GameDB/Artifact/EquipArtifact.php", wearing).isSuccess);
    const Json::Object apart{ { "artifact_uid_list", std::to_string(uid) }, { "artifactShardAmount", 40 } };
    CHECK_FALSE(Ask("GameDB/Artifact/DisassembleArtifacts.php", apart).isSuccess); // nobody loses what he wears
    CHECK(Held(shards) == 0);

    CHECK_FALSE(Ask("GameDB/Artifact/MakeArtifact.php", { { "makeLevel", 2 } }).isSuccess); // he hasn't learnt that yet
    const Json second = Ask("GameDB/Artifact/MakeArtifact.php", { { "makeLevel", 1 } }).returnValue["artifactInfo"];
    const Json::Object rich{ { "artifact_uid_list", second["uid"].Plain() }, { "artifactShardAmount", 1e300 } };
    CHECK(Ask("GameDB/Artifact/DisassembleArtifacts.php", rich).isSuccess);
    const double gain = ArtifactRules::ComputeShards(static_cast<int>(second["artifactId"].Integer()), static_cast<int>(second["rarity"].Integer()));
    CHECK(gain > 0);
    CHECK(Held(shards) == gain);
    CHECK_FALSE(Ask("GameDB/Artifact/DisassembleArtifacts.php", rich).isSuccess);
    CHECK(Ask("GameDB/Artifact/MakeArtifact.php", { { "makeLevel", 1 } }).isSuccess);
    CHECK_FALSE(Ask("GameDB/Artifact/MakeArtifact.php", { { "makeLevel", 1 } }).isSuccess); // the tickets are spent
}
