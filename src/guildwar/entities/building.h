// Towns, gates and other places that guilds fight for.
#pragma once

#include "guildwar/entities/effects.h"
#include "guildwar/entities/field.h"
#include "guildwar/entities/guild.h"

struct GuildWarBuilding;
struct GuildWarBuildingBattleData;
struct GuildWarPlace;

namespace GuildWar {

class BuildingData;

// Joins its building again at each change; the link is empty while no building has its key.
class BuildingCustomFunctionData
    : public Entity<BuildingCustomFunctionData, BuildingCustomFunction, BuildingCustomFunctionKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<BuildingCustomFunctionData, BuildingData> building{*this};
};

// Has no links, so changes to it don't touch the building.
class BuildingHistoryData : public Entity<BuildingHistoryData, BuildingHistory, BuildingHistoryKey> {};

// One passive of a building. Its change also resets the effects that the building has worked out
// from passiveLists.
class BuildingPassiveData : public Entity<BuildingPassiveData, BuildingPassive, BuildingPassiveKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<BuildingPassiveData, BuildingData> building{*this};
    PassiveRows rows;
};

// Resets the building's effects like BuildingPassiveData, although the getters there read
// passiveLists alone.
class BuildingPassiveDamageData
    : public Entity<BuildingPassiveDamageData, BuildingPassiveDamage, BuildingPassiveDamageKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<BuildingPassiveDamageData, BuildingData> building{*this};
};

// A place on the map with its owner, its condition and its effects on corps. Both its tile and its
// owner can be missing, so the getters below have an answer for that case.
class BuildingData : public Entity<BuildingData, Building, BuildingKey> {
public:
    void OnModified(DataTables& tables);
    void OnDestroy(DataTables& tables);

    // This link and ownerGuild are joined anew in OnModified, so they follow a change of position
    // or owner.
    Belongs<BuildingData, TileData> tile{*this};
    Belongs<BuildingData, GuildData> ownerGuild{*this};
    ListRef<BuildingCustomFunctionData, BuildingData> customFunctions{*this};
    ListRef<BuildingPassiveData, BuildingData> passiveLists{*this};
    ListRef<BuildingPassiveDamageData, BuildingData> passiveDamages{*this};
    ListRef<UserData, BuildingData> users{*this};
    ListRef<VisionBuildingData, BuildingData> visions{*this};

    // These rows are looked up in OnModified and are null when the tables lack them. The third is
    // found through p_building, so it is null whenever that is.
    const GuildWarPlace* p_place = nullptr;
    const GuildWarBuilding* p_building = nullptr;
    const GuildWarBuildingBattleData* p_buildingBattleData = nullptr;

    // 0 stands for no owner, so such a building isn't ours to any guild with an id other than 0.
    std::uint64_t owner_guild_id() const { return ownerGuild ? ownerGuild->guild_id() : 0; }
    const GuildWarGuildColors::TeamColors& GetGuildColors() const {
        return ownerGuild ? ownerGuild->GetGuildColors() : GuildWarGuildColors::GetNoneTeamColors();
    }

    TileKey GridPos() const { return {pos_x(), pos_y()}; }
    // A building without a tile counts as unseen, here and in the two getters below.
    bool isInClientVision() const { return tile && tile->isInClientVision(); }
    bool isInCameraSight() const { return tile && tile->isInCameraSight(); }
    bool isInSight() const { return tile && tile->isInSight(); }
    bool IsWater() const { return tile && tile->isWater(); }
    int corpsSpawnDistance() const;

    // A destroyed building can be used and attacked again once it is repaired.
    bool isAvailable() const;
    bool isAttackable() const { return isAvailable(); }
    bool repairing() const;
    int MaxHP() const;      // 0 when the tables lack the building
    int CurrentHP() const;  // grows while the building is repaired

    const std::map<int, int>& corpsPassiveValues() const;  // by EPassiveId
    // The presence of the id decides, so a passive with value 0 is active too.
    bool isBuildingPassiveActive(EPassiveId id) const { return corpsPassiveValues().contains(ToInt(id)); }
    const std::vector<PassiveMarkerType>& GetCorpsPassiveMarkerTypes() const;
    // Must be called whenever a record in passiveLists changes, or the getters may go on giving
    // old effects.
    void ResetPassiveMaxValidDate() { m_effects.Reset(); }

private:
    int Now() const;

    // Mutable because the const getters above may renew it when they are called.
    mutable PassiveEffects m_effects;
    // Set in OnModified and withdrawn in OnDestroy by passing no tile.
    MinimapMark m_minimap;
};

}  // namespace GuildWar
