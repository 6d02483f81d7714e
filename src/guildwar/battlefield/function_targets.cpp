/*
 * Decides what a corps function would hit on a tile, how that tile is marked for the player, and
 * where new corps can appear. GetTileState_CorpsFunction first rules out tiles that are unseen or
 * too far away; for the rest it checks resources, restrictions, waiting times and the ground, and
 * at last asks FindTarget. FindTarget compares owners to tell friend from foe and matches the
 * result with the function's target type. Many answers depend on the current time stamp, so they
 * have to be asked for again as time passes.
 */
#include "guildwar/battlefield/function_targets.h"

#include "data/permanent_data.h"
#include "data/tables/guild_war.h"

namespace GuildWar {

namespace {

// True while at least one debuff runs, its last moment included. A passive with end date 0 or
// without a table row doesn't count here.
bool IsWeakened(const CorpsData& corps, int now) {
    for (const CorpsPassiveData& passive : corps.passives) {
        const GuildWarPassive* const row = passive.rows.p_passive;
        if (passive.end_date() != 0 && passive.end_date() >= now && row &&
            row->passiveType == ToInt(EPassiveType::DeBuff))
            return true;
    }
    return false;
}
// Unlike in IsWeakened, an end date below 1 means that the effect has no end.
bool HasEffect(const TileData& tile, int now) {
    for (const TileEffectData& effect : tile.tileEffects)
        if (effect.end_date() < 1 || effect.end_date() >= now) return true;
    return false;
}

}  // namespace

std::optional<FunctionTarget> FindTarget(const CorpsData& corps, const GuildWarCombatActiveFunction& function,
                                         const TileData& tile) {
    if (!corps.GetDataTables()) return std::nullopt;
    const int now = corps.GetDataTables()->GetCurrentTimeStamp();
    const CorpsData* const other = tile.OnCorps();
    // A building that is destroyed or under repair is no target, so it is treated as absent from
    // here on.
    const BuildingData* const building =
        tile.OnBuild() && tile.OnBuild()->isAvailable() ? tile.OnBuild() : nullptr;
    // The three flags build on each other: isAlly implies that there is a corps, and isMine
    // implies isAlly. Code below may therefore use *other once isAlly is true.
    const bool isAlly = other && other->guild_id() == corps.guild_id();
    const bool isMine = isAlly && other->user_id() == corps.user_id();
    const bool isOurs = building && building->owner_guild_id() == corps.guild_id();
    const bool isHurt = other && other->military_power() != other->MaxMilitaryPower();

    // The switch only says which kinds of target are welcome. Whether such a target stands on the
    // tile is checked after it, so !isAlly may be true on a tile without a corps and does no harm.
    // A target type without a case leaves all three false, which gives no target.
    bool takesCorps = false, takesBuilding = false, takesTile = false;
    using enum EFunctionTargetType;
    switch (static_cast<EFunctionTargetType>(function.targetType)) {
        case Tile:
            takesTile = true;
            break;
        case AllEnemies:
            takesCorps = !isAlly, takesBuilding = !isOurs;
            break;
        case AllAlly:
            takesCorps = isAlly, takesBuilding = isOurs;
            break;
        case MySelf:
            takesCorps = isMine;
            break;
        case OnlyCorpsEnemies:
            takesCorps = !isAlly;
            break;
        case OnlyCorpsAlly:
            takesCorps = isAlly;
            break;
        case OnlyBuildingEnemies:
            takesBuilding = !isOurs;
            break;
        case OnlyBuildingAlly:
            takesBuilding = isOurs;
            break;
        case OnlyCorpsAllyExcludeMySelf:
            takesCorps = isAlly && !isMine;
            break;
        case All:
            takesCorps = takesBuilding = true;
            break;
        case EmptyTile:
            // This asks the tile itself and not the variable building, since even a destroyed
            // building keeps the tile from being empty.
            takesTile = !other && !tile.OnBuild();
            break;
        case MySelfNotMaxHP:
            takesCorps = isMine && isHurt;
            break;
        case OnlyCorpsAllyNotMaxHP:
            takesCorps = isAlly && isHurt;
            break;
        case OnlyCorpsAllyWithDebuff:
            takesCorps = isAlly && IsWeakened(*other, now);
            break;
        case TileWithEffect:
            takesTile = HasEffect(tile, now);
            break;
        default:
            break;
    }
    // The corps comes before the building: when a function takes both and both are on the tile,
    // the corps is hit.
    if (other && takesCorps) return FunctionTarget{EBattleFieldObjectType::Corps, other->corps_id(), 0};
    if (building && takesBuilding)
        return FunctionTarget{EBattleFieldObjectType::Place, 0, building->p_place_id()};
    // A tile target carries no ids, so the caller must keep the position itself.
    if (takesTile) return FunctionTarget{EBattleFieldObjectType::Tile, 0, 0};
    return std::nullopt;
}

bool CheckFunctionTileType(const GuildWarCombatActiveFunction& function, const TileData& tile) {
    const GuildWarTileType* const type = tile.p_tileType;
    // A flag of 1 on the function is a demand on the ground, and other values demand nothing. A
    // function with both isFire and isWind needs a tile type that allows both; a tile without a
    // type passes only when nothing is demanded.
    const auto allows = [type](int wants, int GuildWarTileType::*can) {
        return wants != 1 || (type && type->*can == 1);
    };
    return allows(function.isEarth, &GuildWarTileType::canEarth) &&
           allows(function.isFire, &GuildWarTileType::canFire) &&
           allows(function.isWater, &GuildWarTileType::canWater) &&
           allows(function.isWind, &GuildWarTileType::canWind) &&
           allows(function.isRush, &GuildWarTileType::canRush);
}

TileState GetTileState_CorpsFunction(const CorpsData& corps, const GuildWarCombatActiveFunction& function,
                                     const TileData& tile) {
    const DataTables* const tables = corps.GetDataTables();
    // The corps must have a record of its own for this function; a row in the tables isn't enough.
    if (!tables || !tile.isInClientVision() || function.targetType == ToInt(EFunctionTargetType::None) ||
        !tables->corpsFunctionDataTables[CorpsFunctionKey(corps.corps_id(), function.id)])
        return TileState::None;
    const std::map<int, int>& passives = corps.corpsPassiveValues();
    const auto longer = passives.find(ToInt(EPassiveId::AddAttackRange));
    // The passive lengthens the basic attack alone. With a range of 2 and a bonus of 1, the basic
    // attack reaches tiles at distance 3, while another function with range 2 still ends at 2.
    const bool isLonger = function.id == corps.basicAttackFunctionId() && longer != passives.end();
    if (TileDistance(corps.GridPos(), tile.GridPos) > function.targetRange + (isLonger ? longer->second : 0))
        return TileState::None;

    const auto resource = corps.CalculateCorpsCombatActionResource(function.id);
    const bool isSkill = function.functionCategory == ToInt(EFunctionCategory::Skill);
    // Skills are held back by RestrictSkill and every other category by RestrictAttack; the first
    // two passives stop both.
    const bool isHindered =
        corps.isCorpsPassiveActive(EPassiveId::RestrictAll) ||
        corps.isCorpsPassiveActive(EPassiveId::SiegeWeaponMount) ||
        corps.isCorpsPassiveActive(isSkill ? EPassiveId::RestrictSkill : EPassiveId::RestrictAttack);
    // From here on the tile is in reach, so a failed condition greys it out instead of hiding it.
    const bool isPossible = resource && resource->available && !isHindered &&
                            tables->GetCurrentTimeStamp() >= corps.globalCoolTime &&
                            CheckFunctionTileType(function, tile) && FindTarget(corps, function, tile);
    return isPossible ? TileState::Enabled : TileState::Disabled;
}

TileState GetTileState_UserFunction_CreateCorps(int jobId, const TileData& tile) {
    const bool isFree = !tile.OnBuild() && !tile.OnCorps() &&
                        Tables().guildWarTileCorpsCosts[jobId][tile.p_tile_type_id()] < 255;
    return isFree ? TileState::Enabled : TileState::None;
}

std::vector<BuildingData*> GetCreateCorpsPosition(const DataTables& tables, std::uint64_t guildId) {
    std::vector<BuildingData*> found;
    for (BuildingData& building : tables.buildingDataTables)
        if (building.owner_guild_id() == guildId && building.corpsSpawnDistance() > 0 &&
            building.isAttackable())
            found.push_back(&building);
    // Sorted from great to small: true comes before false, then the higher y, then the higher x. A
    // town building at y 3 thus precedes another building at y 9.
    std::ranges::sort(found, std::greater(), [](const BuildingData* building) {
        const bool isOfTown = building->p_place && building->p_place->linkedTownPlace != 0;
        return std::tuple(isOfTown, building->pos_y(), building->pos_x());
    });
    return found;
}

// Follows the order of the guild's list, not the sorting above, and gives null when no building
// has a spawn distance.
BuildingData* GetMyGuildBuilding(const GuildData& guild) {
    for (BuildingData& building : guild.buildings)
        if (building.corpsSpawnDistance() > 0) return &building;
    return nullptr;
}

}  // namespace GuildWar
