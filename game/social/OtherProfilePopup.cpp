#include "social/OtherProfilePopup.h"
#include "battle/PlayerSpawn.h"
#include "battle/StageUtils.h"
#include "data/EquipmentTables.h"
#include "data/GuardianTables.h"
#include "data/JsonUtils.h"
#include "data/SkillTables.h"
#include "displays/BuyItemSlot.h"
#include "displays/HeroDisplay.h"
#include "displays/ProfileDisplay.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "network/ReadFields.h"
#include "network/SocialRequests.h"
#include "player/ProfileUtils.h"
#include "player/UserUtils.h"
#include "social/BlockUtils.h"
#include "social/UserReportPopup.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsInfoPopup.h"

POPUP(OtherProfilePopup)
COMPONENT(OtherProfileSlot)

// --- what the server tells --------------------------------------------------------------------------------------------

namespace {
using Piece = ServerUserProfileInfo::Piece;

// Things that the tables don't know any more are left out.
template<class Find>
std::vector<Piece> ReadPieces(const Json& rows, const char* idColumn, const char* awakeColumn, Find find)
{
    std::vector<Piece> pieces;
    for (const Json& row : rows.IsObject() ? Json::Array{ rows } : rows.Items())
        if (const auto* found = find(row, JsonUtils::GetInt(row, idColumn)))
            pieces.push_back({ found->dataId, JsonUtils::GetInt(row, "level"), awakeColumn ? JsonUtils::GetInt(row, awakeColumn) : 0 });
    return pieces;
}
const MetaEquipmentInfo* FindEquipment(const Json& row, int id)
{
    return FirstOf(MetaInfoManager::metaEquipmentInfos,
        [&](const MetaEquipmentInfo* each) { return each->id == id && row["equipType"] && each->type == JsonUtils::GetEnum<EquipType>(row, "equipType"); });
}
}

ServerUserProfileInfo::ServerUserProfileInfo(const Json& data)
{
    ReadFields(data, *this);
    using namespace MetaInfoManager;
    for (const Json& part : data["profile"].Items()) {
        int* const places[] = { &title, &icon, &frame };
        if (const int type = JsonUtils::GetInt(part, "profile_type"); type >= 0 && type < 3)
            *places[type] = JsonUtils::GetInt(part, "profile_id");
    }
    if (const Json& costume = data["costume"][0]; costume.IsObject()) {
        weaponCostume = JsonUtils::GetInt(costume, "weapon");
        armorCostume = JsonUtils::GetInt(costume, "armor");
    }
    skill = ReadPieces(data["skill"], "skillId", "awakenLevel", [](const Json&, int id) { return metaSkillInfos1.Find(id); });
    passiveSkill = ReadPieces(data["passiveSkill"], "passiveSkillId", "awakenLevel", [](const Json&, int id) { return metaPassiveSkillInfos1.Find(id); });
    pet = ReadPieces(data["pet"], "petId", "awakenLevel", [](const Json&, int id) { return metaPetInfos1.Find(id); });
    stele = ReadPieces(data["stele"], "steleId", "awakenLevel", [](const Json&, int id) { return metaSteleInfos1.Find(id); });
    guardian = ReadPieces(data["guardian"], "guardianId", nullptr, [](const Json&, int id) { return metaGuardianInfos1.Find(id); });
    equipment = ReadPieces(data["equipment"], "itemId", "awakeLevel", &FindEquipment);
}

// --- the popup --------------------------------------------------------------------------------------------------------

static const CollectedPieces* RulesOf(Name dataId)
{
    for (const CollectedPieces* rules : std::initializer_list<const CollectedPieces*>{ &SkillUtils, &PassiveSkillUtils, &PetUtils, &SteleUtils })
        if (rules->FindMetaInfo(dataId))
            return rules;
    return nullptr;
}

void OtherProfileSlot::SetInfo(const Piece& next)
{
    piece = next;
    cardButton->SetActive(RulesOf(piece.dataId));
    item->SetInfo(piece.dataId);
    levelText->SetText(std::to_string(piece.level));
    awakenText->SetText(piece.awakening ? Format("+{0}", piece.awakening) : "");
}
void OtherProfileSlot::ShowCard()
{
    const CollectedPieces& rules = *RulesOf(piece.dataId);
    TacticsSimpleInfoPopup::CreatePopup(rules, *rules.FindMetaInfo(piece.dataId), piece.level, piece.awakening).Forget();
}

static const MetaEquipmentInfo* WeaponOf(const ServerUserProfileInfo& info)
{
    for (const Piece& piece : info.equipment)
        if (const MetaEquipmentInfo* row = MetaInfoManager::metaEquipmentInfoDic.Find(piece.dataId); row->type == EquipType::Weapon)
            return row;
    return nullptr;
}

Task<> OtherProfilePopup::Open(std::string nickname, int chatId, int rank)
{
    if (nickname.empty())
        co_return;
    std::optional<ServerUserProfileInfo> info;
    co_await NetworkAPI::GetUserProfile(nickname, [&info](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            info.emplace(reply.returnValue);
    });
    if (info)
        co_await PopupManager::ShowPopup<OtherProfilePopup>(*info, chatId, rank);
}

void OtherProfilePopup::SetInfo(const ServerUserProfileInfo& info, int line, int rank)
{
    nickname = info.nickname;
    chatId = line;
    heroView->ShowCostume(info.armorCostume, PlayerUtils::GetSwordSkinId(info.weaponCostume, WeaponOf(info)));
    profileDisplay->SetInfo(info.frame, info.icon);
    const MetaProfileInfo* title = ProfileUtils::FindProfileInfo(ProfileType::Title, info.title);
    titleText->SetText(title ? title->GetProfileLocalText_1() : "");
    nicknameText->SetText(info.nickname);
    levelText->SetText(Format("Lv.{0}", FormatNumber(info.player_level, "N0")));
    rankText->SetText(rank > 0 ? Format(Text("guildRankId"), FormatNumber(rank, "N0")) : "");
    combatText->SetText(NumberUtils::ComputeNumberString(info.combat_score, 2));
    stageText->SetText(StageUtils::GetStageSimpleString(info.player_stage));
    guildText->SetText(info.guild_name.empty() ? Text("empty") : info.guild_name);

    const std::pair<SlotGenerator*, const std::vector<Piece>&> rows[] = { { skills.Get(), info.skill }, { passives.Get(), info.passiveSkill },
        { pets.Get(), info.pet }, { equipments.Get(), info.equipment }, { steles.Get(), info.stele }, { guardians.Get(), info.guardian } };
    for (const auto& [slots, pieces] : rows) {
        slots->Show<OtherProfileSlot>(pieces, [](OtherProfileSlot& slot, const Piece& piece) { slot.SetInfo(piece); });
        slots->Object().Parent()->SetActive(!pieces.empty());
    }
    RefreshButtons();
}

void OtherProfilePopup::RefreshButtons()
{
    const bool isOwn = nickname == UserUtils::GetUserNickname(), isBlocked = BlockUtils::IsBlockUser(nickname);
    blockButton->SetActive(!isOwn && !isBlocked);
    unblockButton->SetActive(!isOwn && isBlocked);
    reportButton->SetActive(!isOwn);
}

void OtherProfilePopup::OnClickBlock()
{
    if (BlockUtils::AddBlockUser(nickname))
        ToastPopup::CreatePopup("block_user_confirm", { .isDone = true }).Forget();
    RefreshButtons();
}
void OtherProfilePopup::OnClickUnblock()
{
    const auto unblock = [](Ref<OtherProfilePopup> popup) -> Task<> {
        co_await BlockUtils::RemoveBlockUser(popup->nickname);
        if (popup)
            popup->RefreshButtons();
    };
    unblock(*this).Forget();
}
void OtherProfilePopup::OnClickReport() { UserReportPopup::CreatePopup(nickname, chatId).Forget(); }

// One who has something of everything.
Task<> OtherProfilePopup::OpenSample()
{
    const Json sample = Json::Parse(R"({"nickname":"Old Shan","guild_name":"Reed Guild","player_stage":240,"player_level":2140,"combat_score":1240000000,
        "profile":[{"profile_type":0,"profile_id":7},{"profile_type":1,"profile_id":106},{"profile_type":2,"profile_id":206}],"costume":[{"weapon":10006,"armor":20006}],
        "skill":[{"skillId":1,"level":120,"awakenLevel":10},{"skillId":2,"level":118,"awakenLevel":10},{"skillId":6,"level":110,"awakenLevel":9},
                 {"skillId":9,"level":101,"awakenLevel":9},{"skillId":12,"level":88,"awakenLevel":7},{"skillId":24,"level":20}],
        "passiveSkill":[{"passiveSkillId":1,"level":112,"awakenLevel":10},{"passiveSkillId":2,"level":20}],
        "pet":[{"petId":1,"level":40,"awakenLevel":2},{"petId":2,"level":13}],"stele":[{"steleId":1,"level":44,"awakenLevel":3}],"guardian":{"guardianId":1,"level":12},
        "equipment":[{"itemId":8,"equipType":0,"level":40,"awakeLevel":2},{"itemId":8,"equipType":1,"level":38}]})");
    co_await PopupManager::ShowPopup<OtherProfilePopup>(ServerUserProfileInfo(sample), -1, 1);
}
