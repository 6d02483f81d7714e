#include "battle/field/geo_man.h"

#include "core/coordinate_system.h"

void GeoMan::SetTiles(IntVector2 dimension, std::vector<Cell> cells) {
    if (cells.size() != static_cast<std::size_t>(dimension.x) * static_cast<std::size_t>(dimension.y))
        throw std::invalid_argument("a battle map needs a tile on each of its places");
    m_dimension = dimension;
    m_cells = std::move(cells);
    CoordinateSystem::battlemap = {dimension.x, dimension.y};
    UpdateWholeTileIDs();
    OnMapDimensionChanged.Raise(dimension);
}

void GeoMan::SetEventMap(IntVector2 dimension) {
    m_dimension = dimension;
    m_cells.assign(static_cast<std::size_t>(dimension.x * dimension.y), {});
    UpdateWholeTileIDs();
    SetEventNonMovableTiles({});
}

void GeoMan::SetEventNonMovableTiles(const std::vector<IntVector2>& tiles) {
    m_eventNonMovableTiles.assign(m_cells.size(), false);
    for (const IntVector2 tile : tiles)
        if (IsInside(tile)) m_eventNonMovableTiles[IndexOf(tile)] = true;
}

const GeoMan::Cell* GeoMan::GetCell(IntVector2 gridPos) const {
    return IsInside(gridPos) ? &m_cells[IndexOf(gridPos)] : nullptr;
}

int GeoMan::GetTileByGridPos(IntVector2 gridPos) const {
    return IsInside(gridPos) ? m_types[m_tileTypes[IndexOf(gridPos)]] : 0;
}

void GeoMan::UpdateWholeTileIDs() {
    m_types.clear();
    m_tileTypes.clear();
    for (const Cell& cell : m_cells) {
        const auto type = std::ranges::find(m_types, cell.terrain);
        m_tileTypes.push_back(static_cast<std::uint16_t>(type - m_types.begin()));
        if (type == m_types.end()) m_types.push_back(cell.terrain);
    }
}
