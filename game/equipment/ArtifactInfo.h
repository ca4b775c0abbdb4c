#pragma once
#include "battle/PlayerStatUtils.h"
#include "player/ServerManager.h"
#include <array>

// Ten tiers of four grades each, as one number. The last three tiers all look like myths; stars tell the upper two apart.
struct ArtifactRarity {
    int value = 0;

    int Tier() const { return value / 4; }
    int Grade() const { return value % 4; }
    RarityType Shown() const { return static_cast<RarityType>(std::min(Tier(), static_cast<int>(RarityType::Myth))); }
    int Stars() const { return Tier() > static_cast<int>(RarityType::Myth) ? Grade() + 1 : 0; }
};

// An artifact. The server makes it and keeps it; how strong it is follows from the level of its part.
struct ServerArtifactInfo : Referable {
    std::int64_t uid = 0;
    int artifactId = 0;
    int rarity = 0;
    int sub_stat_id_0 = 0, sub_stat_id_1 = 0, sub_stat_id_2 = 0; // -1: none
    bool isTaken = false;                                        // else it waits at the maker
    FIELDS_ROOT(uid, artifactId, rarity, sub_stat_id_0, sub_stat_id_1, sub_stat_id_2, isTaken)

    int part = 0;
    PlayerStatUtils::StatChanges statInfoDic; // what it brings now; empty before it is taken
    double cachedCombatPoint = 0;             // the hero's strength with it in place of the worn one, as last worked out
    bool isShowArrow = false;                 // the best of its part, and better than the worn one
};

// How much the player knows of making artifacts, and how far he has raised the seven places where they are worn.
class ArtifactLevelInfo : public ServerInfo {
public:
    Saved<int> makeLevelExp;
    Saved<int> partLevel_0, partLevel_1, partLevel_2, partLevel_3, partLevel_4, partLevel_5, partLevel_6;
    FIELDS(ServerInfo, makeLevelExp, partLevel_0, partLevel_1, partLevel_2, partLevel_3, partLevel_4, partLevel_5, partLevel_6)

    std::array<Saved<int>*, 7> PartLevels() { return { &partLevel_0, &partLevel_1, &partLevel_2, &partLevel_3, &partLevel_4, &partLevel_5, &partLevel_6 }; }
};
class ArtifactLevelInfoManager : public ServerManager<ArtifactLevelInfoManager, ArtifactLevelInfo> {
public:
    Json GetServerDatas() override; // goes with every save, changed or not

protected:
    void Refreshed() override { FindOrAdd(); }
};

// Artifacts that are ordered and not made yet. Their tickets are spent one by one, as they are made.
class ArtifactMakeInfo : public ServerInfo {
public:
    Saved<int> reservedMakeCount;
    FIELDS(ServerInfo, reservedMakeCount)
};
class ArtifactMakeInfoManager : public ServerManager<ArtifactMakeInfoManager, ArtifactMakeInfo> {
protected:
    void Refreshed() override; // without enough tickets for all of them, none is ordered any more
};
