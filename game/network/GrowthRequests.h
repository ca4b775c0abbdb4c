#pragma once
#include "network/NetworkHelper.h"
#include <cstdint>

enum class BuildType : int;
enum class ContentsOptionType : int;
enum class EquipType : int;
enum class TacticsType : int;
enum class EquipPresetType { Skill, Costume };

// What makes a hero stronger and is decided by the server. What all requests have in common stands in NetworkAPI.h.
namespace NetworkAPI {
using Uids = std::vector<std::int64_t>;

// Artifacts. `artifactShardAmount` is what the player has after the dismantling.
Task<bool> MakeArtifact(int makeLevel, const OnReply& onFinished = {});
Task<bool> TakeArtifacts(const Uids& artifact_uid_list, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> EquipArtifact(int artifact_part, std::int64_t artifact_uid, const OnReply& onFinished = {});
Task<bool> EquipArtifacts(const std::vector<int>& artifact_part_list, const Uids& artifact_uid_list, const OnReply& onFinished = {}); // each part its artifact
Task<bool> DisassembleArtifact(std::int64_t artifact_uid, double artifactShardAmount, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> DisassembleArtifacts(const Uids& artifact_uid_list, double artifactShardAmount, const OnReply& onFinished = {}, RequestOptions options = {});

// The hideout
Task<bool> SetBuildingLevelUp(BuildType buildType, const OnReply& onFinished = {});                   // begins it
Task<bool> AddBuildingLevel(BuildType buildType, bool isFastLevelUp, const OnReply& onFinished = {}); // ends it, and makes new buildings
Task<bool> GetBuildingReward(BuildType buildType, const OnReply& onFinished = {});
Task<bool> GetAllBuildingReward(const OnReply& onFinished = {});

// Summons
Task<bool> SummonEquipment(EquipType equip_type, double amount, const OnReply& onFinished = {});
Task<bool> SummonTactics(TacticsType tactics_type, const std::string& event_key, int pickupItemId, double amount, const OnReply& onFinished = {});
Task<bool> SelectStelePickup(const std::string& event_key, int pickupItemId, const OnReply& onFinished = {});

Task<bool> CanEnterContents(const std::string& contentsId, const OnReply& onFinished = {}); // the task gives the answer
Task<bool> ChangeContentsOption(ContentsOptionType optionType, int optionPresetId, int optionIndex, int itemId, const std::vector<int>& slotIndexes,
    int tryAmount, const OnReply& onFinished = {});
Task<bool> ChangeEquipItem(EquipType equipType, int equipId, const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> ChooseSkillPattern(EquipPresetType preset_type, int preset_sub_type, int itemId, bool isTop, int p0, int p1, int p2, const OnReply& onFinished = {});
}
