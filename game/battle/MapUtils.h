#pragma once
#include "data/StageTables.h"
#include "engine/Graphic.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include <string>

class MapView;

// The place behind the fight.
namespace MapUtils {
const MetaMapInfo* FindMapInfo(Name mapId); // the first map when there is none of that name
void ChangeMapFromStage(int stageLevel);
void ChangeMap(Name mapId, int earlierVisits = 0); // each visit of the road shows it in another light
Task<> KeepLooks(Name mapId);                      // of the map's enemies, who come and go with each stage. Those of one map are kept at a time
std::string GetMapName(Name mapId);
}

// Shows one map and the effect that belongs to it.
class MapChanger : public Component {
public:
    void ChangeSprite(const MetaMapInfo* map, int earlierVisits);
    void OnSetUp() override;
    FIELDS(Component, mapSprite, effectParent)

private:
    Needed<MapView> mapSprite;
    Needed<GameObject> effectParent;
    Ref<GameObject> effectTransform; // shown now
};

// Comes and goes, over and over: a light of the background.
class Background3Effect : public Component {
public:
    void OnSetUp() override;
    void OnEnabled() override;
    void OnDisabled() override { squence.Kill(); }
    FIELDS(Component, spriteRenderer)

private:
    Ref<Graphic> spriteRenderer;
    Tween squence;
};
