#include "network/GrowthRequests.h"
#include "network/RequestFields.h"
#include "network/ServerUtils.h"

using ServerUtils::ComputeStringServerIntList;

// --- artifacts -------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::MakeArtifact(int makeLevel, const OnReply& onFinished)
{
    return Book("GameDB/Artifact/MakeArtifact.php", { PlayerId, { "makeLevel", makeLevel }, Token, DeviceId, Version, Os }, onFinished,
        { .isShowIndicator = false, .connectTrySecond = 2, .isPatient = true, .longestWait = 180 }); // as long as saves are tried
}
Task<bool> NetworkAPI::TakeArtifacts(const Uids& artifact_uid_list, const OnReply& onFinished, RequestOptions options)
{
    return Book("GameDB/Artifact/TakeArtifacts.php",
        { PlayerId, { "artifact_uid_list", ComputeStringServerIntList(artifact_uid_list) }, Token, DeviceId, Version, Os }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::EquipArtifact(int artifact_part, std::int64_t artifact_uid, const OnReply& onFinished)
{
    return Ask("GameDB/Artifact/EquipArtifact.php",
        { PlayerId, { "artifact_part", artifact_part }, { "artifact_uid", artifact_uid }, Token, DeviceId, Version, Os }, onFinished);
}
Task<bool> NetworkAPI::EquipArtifacts(const std::vector<int>& artifact_part_list, const Uids& artifact_uid_list, const OnReply& onFinished)
{
    return Ask("GameDB/Artifact/EquipArtifacts.php",
        { PlayerId, { "artifact_part_list", ComputeStringServerIntList(artifact_part_list) },
            { "artifact_uid_list", ComputeStringServerIntList(artifact_uid_list) }, Token, DeviceId, Version, Os },
        onFinished);
}
Task<bool> NetworkAPI::DisassembleArtifact(std::int64_t artifact_uid, double artifactShardAmount, const OnReply& onFinished, RequestOptions options)
{
    return Book("GameDB/Artifact/DisassembleArtifact.php",
        { PlayerId, { "artifact_uid", artifact_uid }, { "artifactShardAmount", artifactShardAmount }, Token, DeviceId, Version, Os }, onFinished,
        std::move(options));
}
Task<bool> NetworkAPI::DisassembleArtifacts(const Uids& artifact_uid_list, double artifactShardAmount, const OnReply& onFinished, RequestOptions options)
{
    return Book("GameDB/Artifact/DisassembleArtifacts.php",
        { PlayerId, { "artifact_uid_list", ComputeStringServerIntList(artifact_uid_list) }, { "artifactShardAmount", artifactShardAmount }, Token, DeviceId,
            Version, Os },
        onFinished, std::move(options));
}

// --- the hideout -----------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::SetBuildingLevelUp(BuildType buildType, const OnReply& onFinished)
{
    return Book("GameDB/AjitoBuildInfo/SetBuildingLevelUp.php", { PlayerId, { "buildType", buildType }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::AddBuildingLevel(BuildType buildType, bool isFastLevelUp, const OnReply& onFinished)
{
    return Book("GameDB/AjitoBuildInfo/AddBuildingLevel.php",
        { PlayerId, { "buildType", buildType }, { "isFastLevelUp", isFastLevelUp }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetBuildingReward(BuildType buildType, const OnReply& onFinished)
{
    return Book("GameDB/AjitoBuildInfo/GetBuildingReward.php", { PlayerId, { "buildType", buildType }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::GetAllBuildingReward(const OnReply& onFinished)
{
    return Book("GameDB/AjitoBuildInfo/GetAllBuildingReward.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished);
}

// --- summons ---------------------------------------------------------------------------------------------------------

Task<bool> NetworkAPI::SummonEquipment(EquipType equip_type, double amount, const OnReply& onFinished)
{
    return Book(
        "GameDB/Server/SummonEquipment.php", { PlayerId, { "amount", amount }, Token, DeviceId, Version, { "equip_type", equip_type }, Os }, onFinished);
}
Task<bool> NetworkAPI::SummonTactics(TacticsType tactics_type, const std::string& event_key, int pickupItemId, double amount, const OnReply& onFinished)
{
    return Book("GameDB/Server/SummonTactics.php",
        { PlayerId, { "amount", amount }, Token, DeviceId, Version, { "tactics_type", tactics_type }, { "event_key", event_key },
            { "pickupItemId", pickupItemId }, Os },
        onFinished);
}
Task<bool> NetworkAPI::SelectStelePickup(const std::string& event_key, int pickupItemId, const OnReply& onFinished)
{
    return Book("GameDB/Server/SelectStelePickup.php", { PlayerId, Token, DeviceId, Version, { "event_key", event_key }, { "pickupItemId", pickupItemId }, Os },
        onFinished);
}

// --- contents, options and equipment ---------------------------------------------------------------------------------

Task<bool> NetworkAPI::CanEnterContents(const std::string& contentsId, const OnReply& onFinished)
{
    return Post(
        "GameDB/Server/CanEnterContents.php", { PlayerId, { "contentsId", contentsId }, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}
Task<bool> NetworkAPI::ChangeContentsOption(ContentsOptionType optionType, int optionPresetId, int optionIndex, int itemId, const std::vector<int>& slotIndexes,
    int tryAmount, const OnReply& onFinished)
{
    RequestOptions options = NetworkHelper::casual;
    options.tryCount = 1; // the busy sign covers everything meanwhile, and he can roll again himself
    return Ask("GameDB/Server/ChangeContentsOption.php",
        { PlayerId, Token, Os, Version, DeviceId, { "itemId", itemId }, { "slotIndexes", ComputeStringServerIntList(slotIndexes) },
            { "optionType", optionType }, { "optionPresetId", optionPresetId }, { "optionIndex", optionIndex }, { "tryAmount", tryAmount } },
        onFinished, std::move(options));
}
Task<bool> NetworkAPI::ChangeEquipItem(EquipType equipType, int equipId, const OnReply& onFinished, RequestOptions options)
{
    return Post("GameDB/Equip/EquipItem.php", { PlayerId, { "equipType", equipType }, { "equipId", equipId }, Token, DeviceId, Version, Os }, onFinished,
        std::move(options));
}
Task<bool> NetworkAPI::ChooseSkillPattern(
    EquipPresetType preset_type, int preset_sub_type, int itemId, bool isTop, int p0, int p1, int p2, const OnReply& onFinished)
{
    return Post("GameDB/SkillPattern/ChooseSkillPattern.php",
        { PlayerId, { "preset_type", preset_type }, { "preset_sub_type", preset_sub_type }, { "itemId", itemId }, { "isTop", isTop }, { "p0", p0 },
            { "p1", p1 }, { "p2", p2 }, Token, Os, Version, DeviceId },
        onFinished);
}
