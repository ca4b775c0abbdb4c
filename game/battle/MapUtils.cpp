#include "battle/MapUtils.h"
#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "engine/FigureData.h"
#include "engine/MapView.h"
#include "engine/Scene.h"
#include "framework/LocalUtils.h"
#include "framework/ObjectPoolManager.h"

COMPONENT(MapChanger)
COMPONENT(Background3Effect)

const MetaMapInfo* MapUtils::FindMapInfo(Name mapId)
{
    const auto maps = MetaInfoManager::metaMapInfos.Rows();
    for (const MetaMapInfo* map : maps)
        if (map->mapId == mapId)
            return map;
    return maps.IsEmpty() ? nullptr : maps[0];
}

void MapUtils::ChangeMapFromStage(int stageLevel)
{
    if (const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(stageLevel))
        ChangeMap(EnemyUtils::ComputeEnemyMapId(stage->_level), EnemyUtils::ComputeEarlierVisits(stage->_level));
}

Task<> MapUtils::KeepLooks(Name mapId)
{
    struct Looks {
        Name mapId;
        std::vector<std::shared_ptr<FigureData>> figures;
    };
    if (mapId == State<Looks>().mapId)
        co_return;
    State<Looks>().mapId = mapId;
    std::vector<std::shared_ptr<FigureData>> figures;
    for (const MetaEnemyThemeInfo* look : EnemyUtils::FindNormalStageEnemyThemeInfos(mapId)) {
        if (!look->spineDataPath)
            continue;
        co_await GameTime::NextFrame(); // this one has enough to do, and all at once would stop the picture
        if (mapId != State<Looks>().mapId)
            co_return;
        figures.push_back(Assets::Load<FigureData>(look->spineDataPath));
    }
    State<Looks>().figures = std::move(figures);
}

void MapUtils::ChangeMap(Name mapId, int earlierVisits)
{
    KeepLooks(mapId).Forget();
    struct Changer {
        Ref<MapChanger> mapChanger;
    };
    auto& mapChanger = State<Changer>().mapChanger;
    if (!mapChanger)
        mapChanger = State<Scene>().Find<MapChanger>();
    if (mapChanger)
        mapChanger->ChangeSprite(FindMapInfo(mapId), earlierVisits);
}

std::string MapUtils::GetMapName(Name mapId)
{
    const MetaMapInfo* map = FindMapInfo(mapId);
    return map ? Text(map->areaLocalId) : std::string();
}

void MapChanger::OnSetUp()
{
    if (!mapSprite)
        mapSprite = Get<MapView>();
}

void MapChanger::ChangeSprite(const MetaMapInfo* map, int earlierVisits)
{
    if (!map)
        return;
    const std::size_t look = static_cast<std::size_t>(earlierVisits) % (map->laterPaths.size() + 1);
    mapSprite->SetMap(look == 0 ? map->mapPath : map->laterPaths[look - 1]);
    ObjectPoolManager::DisableObject(effectTransform.Get());
    effectTransform = nullptr;
    if (!map->effectPath)
        return;
    if (Component* effect = ObjectPoolManager::Instance()->CreateObject<Component>(map->effectPath, map->effectPath, effectParent.Get())) {
        effectTransform = effect->Object();
        effectTransform->SetLocalPosition({});
    }
}

void Background3Effect::OnSetUp()
{
    if (!spriteRenderer)
        spriteRenderer = Get<Graphic>();
}

void Background3Effect::OnEnabled()
{
    squence.Kill();
    if (spriteRenderer)
        squence =
            Tween::Start(Shown())
                .Interval(1)
                .Append(To::Alpha(*spriteRenderer, 1, 1, Ease::OutCubic))
                .Interval(0.5f)
                .Append(To::Alpha(*spriteRenderer, 0, 1, Ease::InCubic))
                .Loops(0);
}
