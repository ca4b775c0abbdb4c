#include "battle/PlayerSpawn.h"
#include "battle/CameraUtils.h"
#include "battle/PlayerController.h"
#include "data/GrowthTables.h"
#include "engine/DeveloperCommand.h"
#include "engine/Figure.h"
#include "engine/FollowCamera.h"
#include "engine/Scene.h"
#include "engine/Template.h"
#include "equipment/CostumeUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/GameUtils.h"
#include "player/PlayerUtils.h"

static constexpr const char* heroPath = "templates/hero/PlayerController";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<PlayerController>(heroPath) }; } };

PlayerController* PlayerUtils::SpawnPlayer()
{
    auto& hero = State<PlayerValues>().playerController;
    if (!hero)
        hero = GameUtils::Instance()->CreateObject<PlayerController>(heroPath, nullptr);
    if (!hero)
        return nullptr;
    InitStat();
    hero->Init();
    PlayerPosReset();
    if (FollowCamera* camera = State<Scene>().Find<FollowCamera>()) {
        GameObject* target = hero->Object().FindChild("CameraTarget");
        camera->target = target ? target : &hero->Object();
        CameraUtils::SetCameraZoomDepth(CameraUtils::ZoomDepth(), false);
    }
    return hero.Get();
}

void PlayerUtils::PlayerPosReset(Vec3 place)
{
    PlayerController* hero = State<PlayerValues>().playerController.Get();
    if (!hero)
        return;
    hero->Object().SetPosition(place.SqrLength() < 1e-10f ? Vec3{ 0, -3.84f } : place);
    hero->Object().SetLocalScale({ 1, 1, 1 });
}

void PlayerUtils::SetPlayerInvincible()
{
    if (PlayerController* hero = State<PlayerValues>().playerController.Get())
        hero->SetInvincible();
}

// --- what he wears ----------------------------------------------------------------------------------------------------

static int Worn(CostumeType type) { return CostumeUtils::GetEquipCostumeId(type, PlayerUtils::GetCurrentPresetId()); }
static int IdOf(Name dataId)
{
    const MetaCostumeInfo* costume = CostumeUtils::FindMetaCostumeInfo(dataId);
    return costume ? costume->id : -1;
}

Name PlayerUtils::GetBodySkeletonData() { return GetBodySkeletonData(Worn(CostumeType::ARMOR)); }
Name PlayerUtils::GetBodySkeletonData(int armorCostumeId)
{
    const MetaCostumeInfo* costume = CostumeUtils::FindMetaCostumeInfo(armorCostumeId);
    return costume && costume->skeletonDataPath ? costume->skeletonDataPath : Name(defaultBody);
}

Name PlayerUtils::GetSwordSkinId() { return GetSwordSkinId(Worn(CostumeType::WEAPON)); }
Name PlayerUtils::GetSwordSkinId(int weaponCostumeId) { return GetSwordSkinId(weaponCostumeId, EquipUtils::GetCurrentEquipInfo(EquipType::Weapon)); }
Name PlayerUtils::GetSwordSkinId(int weaponCostumeId, const MetaEquipmentInfo* weapon)
{
    const MetaCostumeInfo* costume = CostumeUtils::FindMetaCostumeInfo(weaponCostumeId);
    return SkinSwordLink + (costume ? costume->skinId.Text() : weapon ? weapon->skinId.Text() : std::string(DefaultSwordSkinId));
}

static void Dress(Figure& figure, int armorCostumeId, Name weaponSkin)
{
    const Name body = PlayerUtils::GetBodySkeletonData(armorCostumeId);
    if (!figure.Data() || figure.Data()->path != body)
        figure.SetFigure(body);
    std::vector<Name> skins;
    if (const MetaCostumeInfo* armor = CostumeUtils::FindMetaCostumeInfo(armorCostumeId); armor && armor->skinId)
        skins.push_back(armor->skinId);
    skins.push_back(weaponSkin);
    figure.SetSkins(std::move(skins));
}

static void DressAndStand(Figure& figure, int armorCostumeId, Name weaponSkin)
{
    Dress(figure, armorCostumeId, weaponSkin);
    figure.Play("idle_01", { .loop = Figure::PlayOptions::Looping });
}

void PlayerUtils::DressHero(Figure& figure) { Dress(figure, Worn(CostumeType::ARMOR), GetSwordSkinId()); }

void PlayerUtils::SetupSkeletonForCostume(Figure* figure)
{
    if (figure)
        DressAndStand(*figure, Worn(CostumeType::ARMOR), GetSwordSkinId());
}

void PlayerUtils::SetupSkeletonForEquipment(Figure* figure)
{
    if (figure)
        DressAndStand(*figure, Worn(CostumeType::ARMOR), GetSwordSkinId(-1));
}

void PlayerUtils::SetupSkeletonForCostume(Figure* figure, int armorCostumeId, Name weaponSkin)
{
    if (figure)
        DressAndStand(*figure, armorCostumeId, weaponSkin);
}

void PlayerUtils::SetupSkeletonForPromotion(Figure* figure, int promotionId)
{
    if (!figure)
        return;
    for (const MetaPromotionInfo* row : MetaInfoManager::metaPromotionInfos)
        if (row->id == promotionId)
            return DressAndStand(*figure, IdOf(row->skin_armor), GetSwordSkinId(IdOf(row->skin_weapon)));
}

static const DeveloperCommand wear{ "wear", "SKIN [SKIN...]: shows the hero in these, in the battle and on screens, \"crane weapon/glaive\"",
    [](const Arguments& arguments) {
        std::vector<Name> skins;
        for (std::size_t i = 0; i < arguments.Count(); i++)
            skins.push_back(arguments.Text(i));
        for (Figure* figure : State<Scene>().FindAll<Figure>())
            if (figure->Data() && figure->Data()->path == PlayerUtils::defaultBody)
                figure->SetSkins(skins);
    } };
