/*
 * Keeps buildings and their records linked as data arrives, and works out their condition from the
 * repair dates. Each OnModified looks up its partners by key and joins their lists, so a changed
 * key moves the record. Condition and hit points aren't stored as they change but computed from
 * the current time stamp when asked for.
 */
#include "guildwar/entities/building.h"

#include "data/tables/guild_war.h"
#include "guildwar/entities/data_tables.h"

namespace GuildWar {

namespace {

// Puts the record into the given list of its building. When the building isn't known, the link is
// joined to nothing and null is returned, so callers must check.
template <class List>
BuildingData* JoinBuilding(DataTables& tables, const auto& record, auto& link, List BuildingData::*list) {
    BuildingData* const building = tables.buildingDataTables[KeyOf<BuildingKey>(record)];
    link.Join(building ? &(building->*list) : nullptr);
    return building;
}

}  // namespace

void BuildingCustomFunctionData::OnModified(DataTables& tables) {
    JoinBuilding(tables, *this, building, &BuildingData::customFunctions);
}
void BuildingPassiveData::OnModified(DataTables& tables) {
    rows.Find(p_passive_list());
    // Passive effects are kept between calls, so a changed passive must make its building work
    // them out anew.
    if (BuildingData* const owner = JoinBuilding(tables, *this, building, &BuildingData::passiveLists))
        owner->ResetPassiveMaxValidDate();
}
void BuildingPassiveDamageData::OnModified(DataTables& tables) {
    if (BuildingData* const owner = JoinBuilding(tables, *this, building, &BuildingData::passiveDamages))
        owner->ResetPassiveMaxValidDate();
}

void BuildingData::OnModified(DataTables& tables) {
    p_place = Rows<GuildWarPlace>()[p_place_id()];
    p_building = Rows<GuildWarBuilding>()[building_id()];
    p_buildingBattleData =
        p_building ? Rows<GuildWarBuildingBattleData>()[p_building->buildingBattleData] : nullptr;
    TileData* const at = tables.tileDataTables[GridPos()];
    GuildData* const guild = tables.guildDataTables[GuildKey(guild_id())];
    tile.Join(at ? &at->buildings : nullptr);
    ownerGuild.Join(guild ? &guild->buildings : nullptr);
    // Runs after the lookups because the mark needs the tile, which is null when the position
    // isn't on the map.
    m_minimap.Set(tables, at, guild_id(), building_hp() > 0);
}
void BuildingData::OnDestroy(DataTables& tables) { m_minimap.Set(tables, nullptr, 0, false); }

int BuildingData::Now() const { return GetDataTables() ? GetDataTables()->GetCurrentTimeStamp() : 0; }
int BuildingData::corpsSpawnDistance() const { return p_building ? p_building->corpsSpawnDistance : 0; }

bool BuildingData::isAvailable() const {
    // Start 0 means that there is nothing to repair. A start without an end date leaves the
    // building unavailable, though repairing() is false as well.
    return repair_start_date() == 0 || (repair_end_date() > 0 && Now() >= repair_end_date());
}
bool BuildingData::repairing() const {
    return repair_start_date() > 0 && repair_end_date() > 0 && Now() < repair_end_date();
}
int BuildingData::MaxHP() const { return p_buildingBattleData ? p_buildingBattleData->hP : 0; }
int BuildingData::CurrentHP() const {
    if (isAvailable()) return building_hp();
    const int length = repair_end_date() - repair_start_date();
    // Also keeps the division below from a length of zero.
    if (repair_end_date() < 1 || length < 1) return 0;
    // With 25 of 100 time units over and MaxHP 1000, the share is 0.25 and the result 250. The
    // clamp holds it between 0 and MaxHP.
    const float done = static_cast<float>(Now() - repair_start_date()) / static_cast<float>(length);
    return FloorToInt(std::clamp(done, 0.0f, 1.0f) * static_cast<float>(MaxHP()));
}

const std::map<int, int>& BuildingData::corpsPassiveValues() const {
    return m_effects.Values(passiveLists, Now());
}
const std::vector<PassiveMarkerType>& BuildingData::GetCorpsPassiveMarkerTypes() const {
    return m_effects.Markers(passiveLists, Now());
}

}  // namespace GuildWar
