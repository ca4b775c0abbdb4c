#pragma once
#include "data/ContentsTables.h"
#include "engine/FeatureCalls.h"
#include "engine/GameObject.h"

// What stands in the dungeons' hub: a card for each daily dungeon, and those of this list, each on the tab of its row's category. A
// feature fills its place with a template that has a ContentsCard at its root; the building block DungeonCard is the frame of all.
//     static const ContentsCards::Fill card{ ContentsPlace::WorldBoss, +[] { return ContentsCardInfo{ "dungeon_worldboss", "templates/conquest/WorldBossCard" }; } };
enum class ContentsPlace { Tower, Tower2, DragonPlace, ElementTower, Abyss, Conquest, WorldBoss, Count };
struct ContentsCardInfo {
    Name dataId; // its row of "ContentsInfo"
    const char* path;
    bool isShown = true;
};
using ContentsCards = FeatureCalls<ContentsPlace, ContentsCardInfo()>;

class ContentsCard : public Component {
public:
    virtual void SetInfo(const MetaContentsInfo& row) = 0; // at each opening of the tab
    FIELDS(Component)
};
