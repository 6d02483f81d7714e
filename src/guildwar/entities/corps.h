// A player's army on the land, and what it can do.
#pragma once

#include "guildwar/entities/effects.h"
#include "guildwar/entities/field.h"
#include "guildwar/entities/guild.h"
#include "guildwar/entities/rules.h"

struct GuildWarCombatActiveFunction;

namespace GuildWar {

class CorpsData;

class CorpsInformationData : public Entity<CorpsInformationData, CorpsInformation, CorpsInformationKey> {
public:
    void ReadTexts(const data& root);
    void OnModified(DataTables& tables);

    const std::string& nation_name() const { return m_nationName; }
    Belongs<CorpsInformationData, CorpsData> corps{*this};
    const GuildWarCorpsJob* p_job = nullptr;

private:
    std::string m_nationName;
};

// The siege weapon that a corps has, with what the corps was before.
class CorpsSiegeWeaponData : public Entity<CorpsSiegeWeaponData, CorpsSiegeWeapon, CorpsSiegeWeaponKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<CorpsSiegeWeaponData, CorpsData> corps{*this};
    const GuildWarSiegeWeapon* p_siegeWeapon = nullptr;
};

class CorpsFunctionData : public Entity<CorpsFunctionData, CorpsFunction, CorpsFunctionKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<CorpsFunctionData, CorpsData> corps{*this};
    const GuildWarCombatActiveFunction* p_function = nullptr;
};

class CorpsCustomFunctionData
    : public Entity<CorpsCustomFunctionData, CorpsCustomFunction, CorpsCustomFunctionKey> {
public:
    void OnModified(DataTables& tables);
    const char* icon() const;  // in the atlas "Magic"
    Belongs<CorpsCustomFunctionData, CorpsData> corps{*this};
};

class CorpsHistoryData : public Entity<CorpsHistoryData, CorpsHistory, CorpsHistoryKey> {};

class CorpsPassiveData : public Entity<CorpsPassiveData, CorpsPassive, CorpsPassiveKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<CorpsPassiveData, CorpsData> corps{*this};
    PassiveRows rows;
};

class CorpsPassiveDamageData
    : public Entity<CorpsPassiveDamageData, CorpsPassiveDamage, CorpsPassiveDamageKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<CorpsPassiveDamageData, CorpsData> corps{*this};
};

class CorpsData : public Entity<CorpsData, Corps, CorpsKey> {
public:
    void OnModified(DataTables& tables);
    void OnDestroy(DataTables& tables);

    Belongs<CorpsData, TileData> tile{*this};
    Only<UserCorpsData, CorpsData> userCorps{*this};
    Only<CorpsInformationData, CorpsData> info{*this};
    Only<CorpsSiegeWeaponData, CorpsData> siegeWeapon{*this};
    ListRef<CorpsCustomFunctionData, CorpsData> customFunctions{*this};
    ListRef<CorpsFunctionData, CorpsData> functions{*this};
    ListRef<CorpsPassiveData, CorpsData> passives{*this};
    ListRef<CorpsPassiveDamageData, CorpsData> passiveDamages{*this};
    ListRef<VisionCorpsData, CorpsData> visions{*this};

    UserData* owner_user() const;
    GuildData* owner_guild() const;
    std::uint64_t owner_guild_id() const;
    const GuildWarGuildColors::TeamColors& GetGuildColors() const;

    TileKey GridPos() const { return {pos_x(), pos_y()}; }
    bool isInGuildSight() const { return tile && tile->isInClientVision(); }
    bool isInCameraSight() const { return tile && tile->isInCameraSight(); }
    bool IsWater() const { return tile && tile->isWater(); }

    bool IsSiegeWeapon() const;
    int CurrentExp() const;
    int level() const { return GetCorpsLevel(CurrentExp()); }
    int maxLevel() const;
    int MaxMilitaryPower() const { return info ? info->max_military_power() : 0; }
    int CurrentMilitaryPower() const;  // with the damage over time that is due by now
    // The points of the crew, also for a corps with a siege weapon, whose functions are paid with the
    // weapon's points.
    int GetCurrentMaxActionPoint() const { return crewsActionPoints().max; }
    int GetCurrentActionPoint() const;
    const std::string& nationName() const;
    int basicAttackFunctionId() const;
    const GuildWarCombatActiveFunction* p_basicAttackFunction() const;
    int basicAttackRange() const;
    std::string_view GetPrefabPrefix() const;  // the name of the corps' look; empty without a job

    // None when the game's tables lack the function, or the corps has gone.
    std::optional<IActionResourceCalculated> CalculateCorpsCombatActionResource(int functionId) const;
    std::optional<IActionResourceCalculated> CalculateCustomActionCooltime(ECorpsCustomActionType type,
                                                                           int key = 0) const;
    // The ends of the corps' cool-downs, as the server told last.
    int globalCoolTime = 0, moveCoolTime = 0;

    const std::map<int, int>& corpsPassiveValues() const;  // by EPassiveId
    bool isCorpsPassiveActive(EPassiveId id) const { return corpsPassiveValues().contains(ToInt(id)); }
    const std::vector<PassiveMarkerType>& GetCorpsPassiveMarkerTypes() const;
    void ResetPassiveMaxValidDate() { m_effects.Reset(); }

private:
    ActionPoints actionPoints() const;
    ActionPoints crewsActionPoints() const;
    int Now() const;

    mutable PassiveEffects m_effects;
    MinimapMark m_minimap;
};

}  // namespace GuildWar
