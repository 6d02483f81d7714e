/*
 * Keeps the battle map's grid, a compact index of its tile types, and the objects that stand on
 * it. Setting the tiles replaces the cells and rebuilds the index; objects come afterwards, since
 * placing one needs the dimension and the cells. m_mapObjects owns the objects, while the cells
 * hold plain pointers to them, in the order of their creation. Lookups by position check the
 * bounds first and answer with 0, null or an empty list off the map.
 */
#include "battle/field/geo_man.h"

#include "battle/field/battle_map_object.h"
#include "battle/field/map_loader.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "core/resource_manager.h"
#include "core/texts/format.h"
#include "data/kinds.h"
#include "data/tables/map_objects.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"

// Both are defined here because the header only declares BattleMapObject and MapObjectProperty,
// and destroying a unique_ptr needs the complete type.
GeoMan::GeoMan() = default;
GeoMan::~GeoMan() = default;

void GeoMan::SetTiles(IntVector2 dimension, std::vector<Cell> cells) {
    // Checked before anything is changed, so a wrong size leaves the former map in place.
    if (cells.size() != static_cast<std::size_t>(dimension.x) * static_cast<std::size_t>(dimension.y))
        throw std::invalid_argument("a battle map needs a tile on each of its places");
    m_dimension = dimension;
    m_cells = std::move(cells);
    CoordinateSystem::battlemap = {dimension.x, dimension.y};
    // The index has to be rebuilt before the event, so that listeners don't read the types of the
    // former map.
    UpdateWholeTileIDs();
    OnMapDimensionChanged.Raise(dimension);
}

void GeoMan::SetEventMap(IntVector2 dimension) {
    m_dimension = dimension;
    m_cells.assign(static_cast<std::size_t>(dimension.x * dimension.y), {});
    UpdateWholeTileIDs();
    SetEventNonMovableTiles({});
}

// Replaces the former list. The map has to be set first: the flags get one entry per cell, and
// IsEventTileMovable indexes them by position.
void GeoMan::SetEventNonMovableTiles(const std::vector<IntVector2>& tiles) {
    m_eventNonMovableTiles.assign(m_cells.size(), false);
    // Without the check, (-1, 1) on a map 10 wide would become index 9 and bar the last tile of
    // the first row.
    for (const IntVector2 tile : tiles)
        if (IsInside(tile)) m_eventNonMovableTiles[IndexOf(tile)] = true;
}

const GeoMan::Cell* GeoMan::GetCell(IntVector2 gridPos) const {
    return IsInside(gridPos) ? &m_cells[IndexOf(gridPos)] : nullptr;
}

int GeoMan::GetTileByGridPos(IntVector2 gridPos) const {
    return IsInside(gridPos) ? m_types[m_tileTypes[IndexOf(gridPos)]] : 0;
}

// Terrains 7, 7, 3, 7 without objects give m_types {7, 3} and m_tileTypes 0, 0, 1, 0. Places are
// kept in 16 bits.
void GeoMan::UpdateWholeTileIDs() {
    m_types.clear();
    m_tileTypes.clear();
    const auto& tiles = Rows<Tile>();
    for (const Cell& cell : m_cells) {
        int id = cell.terrain;
        for (const BattleMapObject* const object : cell.mapObjects) {
            // One entry is added per cell, so the size so far is the index of this cell: 23 on a
            // map 10 wide is (3, 2).
            const IntVector2 at(static_cast<int>(m_tileTypes.size()) % m_dimension.x,
                                static_cast<int>(m_tileTypes.size()) / m_dimension.x);
            // Objects are listed from the lowest, so the last one with a valid type wins.
            if (const int own = object->GetTileId(at); tiles.Contains(own)) id = own;
        }
        const auto type = std::ranges::find(m_types, id);
        // For a new id the distance to the end is the very place that it gets in the next line.
        m_tileTypes.push_back(static_cast<std::uint16_t>(type - m_types.begin()));
        if (type == m_types.end()) m_types.push_back(id);
    }
}

// ---- Map objects

BattleMapObject& GeoMan::CreateNewMapObject(const MapObjectPlacement& placement) {
    const MapObject* const row = Rows<MapObject>()[placement.id];
    if (!row)
        throw std::invalid_argument(Format(
            "MapObjectID is not correct value. Check if the ID {0} is proper value, or Check the Table.",
            placement.id));
    if (row->col == 0 || row->row == 0)
        throw std::invalid_argument(
            Format("MapObject data is not correct value. col:{0} row:{1}", row->col, row->row));
    // Only tiles on the map are kept: an object of 3 columns and 2 rows at (9, 4) on a 10 by 10
    // map keeps (9, 4) and (9, 5).
    std::vector<IntVector2> cells;
    for (int x = 0; x < row->col; ++x)
        for (int y = 0; y < row->row; ++y)
            if (const IntVector2 cell = placement.pivotPos + IntVector2(x, y); IsInside(cell))
                cells.push_back(cell);
    if (cells.empty())
        throw std::invalid_argument(Format("BattleMapObject can not create. dimensionX:{0} dimensionY:{1}",
                                           m_dimension.x, m_dimension.y));

    // What can be refused has been refused by now, and the properties are loaded before the object
    // is added. The reference survives growth of the vector, which moves only the pointers.
    BattleMapObject& object = *m_mapObjects.emplace_back(
        std::make_unique<BattleMapObject>(*row, GetObjectProperties(row->xml), placement, cells));
    for (const IntVector2 cell : cells) m_cells[IndexOf(cell)].mapObjects.push_back(&object);
    if (const Unit* const unit = Rows<Unit>()[row->unit]; unit && placement.isUnit) {
        const bool isFacility = Util::IsJobTypeGroup(unit->jobType, EnumData::JobTypeGroup::Facility);
        const bool isOurs = TheBattle().isDefenseDeckMode();
        // The unit is deployed at the middle, rounded down: a 3 by 3 object at (4, 4) puts it on
        // (5, 5).
        object.unitData = &MapLoader::instance().UnitSpawn(
            {.unitId = row->unit,
             .nick = placement.name,
             .unitSide = isOurs ? Zorvik::UnitSide::OWN : Zorvik::UnitSide::ENEMY,
             .deployPos = placement.pivotPos + IntVector2(row->col / 2, row->row / 2),
             .isMapObjectUnit = true,
             .unitSize = {row->col, row->row}},
            {.level = isFacility || placement.forceAbsoluteLevel ? placement.levelCorrect : 0,
             .isOwnNPC = isFacility,
             .forceAbsoluteLevel = placement.forceAbsoluteLevel});
    }
    // Listeners find the object on its tiles and with its unit, but before Start and before the
    // placement's owner is given.
    OnMapObjectCreated.Raise(object);
    object.Start();
    using enum Zorvik::ObjectSide;
    object.ChangeOwner(placement.side == OWN     ? Zorvik::UnitSide::OWN
                       : placement.side == ENEMY ? Zorvik::UnitSide::ENEMY
                                                 : Zorvik::UnitSide::NUM);
    return object;
}

const std::vector<BattleMapObject*>& GeoMan::GetMapObjectsByGridPos(IntVector2 gridPos) const {
    // Gives callers off the map something lasting to refer to.
    static const std::vector<BattleMapObject*> none;
    const Cell* const cell = GetCell(gridPos);
    return cell ? cell->mapObjects : none;
}

// Finds inactive objects too, which lets Ignition light an old fire again.
BattleMapObject* GeoMan::GetMapObjectByGridPos(int mapObjectId, IntVector2 gridPos) const {
    for (BattleMapObject* const object : GetMapObjectsByGridPos(gridPos))
        if (object->mapObjectId() == mapObjectId) return object;
    return nullptr;
}

Zorvik::UnitSide GeoMan::CaptureMapObjects(IntVector2 gridPos, Zorvik::UnitSide side) {
    Zorvik::UnitSide before = side;
    for (BattleMapObject* const object : GetMapObjectsByGridPos(gridPos)) before = object->ChangeOwner(side);
    return before;
}

// An object whose kind has no file behaves like a fire.
const MapObjectProperty& GeoMan::GetObjectProperties(std::string_view name) {
    if (const auto known = m_objectProperties.find(name); known != m_objectProperties.end())
        return *known->second;
    const ResourceManager& resources = ResourceManager::instance();
    auto file = resources.LoadResource<std::string>(Format("MapObject/{0}.xml", name));
    if (!file) file = resources.LoadResource<std::string>("MapObject/Fire.xml");
    if (!file) throw MapFileError("MapObjectProperty, ImportStatusProperty - No XML File to parse.");
    auto property = std::make_unique<MapObjectProperty>(ReadMapObjectProperty(*file));
    // Kept under the name asked for even when the fire's file stood in, so the missing file is
    // looked for only once.
    return *m_objectProperties.emplace(name, std::move(property)).first->second;
}
