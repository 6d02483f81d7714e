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

const GeoMan::Cell* GeoMan::GetCell(IntVector2 gridPos) const {
    return IsInside(gridPos) ? &m_cells[IndexOf(gridPos)] : nullptr;
}

int GeoMan::GetTileByGridPos(IntVector2 gridPos) const {
    return IsInside(gridPos) ? m_tileIds[IndexOf(gridPos)] : 0;
}

std::vector<int> GeoMan::GetTileTypeList() const {
    std::vector<int> types;
    for (const int id : m_tileIds)
        if (std::ranges::find(types, id) == types.end()) types.push_back(id);
    return types;
}

void GeoMan::UpdateWholeTileIDs() {
    m_tileIds.clear();
    for (const Cell& cell : m_cells) m_tileIds.push_back(cell.terrain);
}
