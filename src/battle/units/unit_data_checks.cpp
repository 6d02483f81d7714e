#include "battle/field/geo_man.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/scene_data_pipe.h"

using EnumData::NoPass;

// In the arena some tiles can't be left on every side.
static bool IsWayOpen(IntVector2 from, IntVector2 to) {
    if (SceneDataPipe::instance().battleMode() != EnumData::BattleMode::Arena) return true;
    const GeoMan::Cell* const cell = GeoMan::instance().GetCell(from);
    if (!cell) return true;
    const auto isShut = [&](NoPass side) { return (ToInt(cell->noPass) & ToInt(side)) != 0; };
    return !(to.x > from.x && isShut(NoPass::East)) && !(to.x < from.x && isShut(NoPass::West)) &&
           !(to.y > from.y && isShut(NoPass::South)) && !(to.y < from.y && isShut(NoPass::North));
}

bool UnitData::CanMoveOn(IntVector2 gridPos) const {
    return UnitCommonFunc::IsUnitMoveableGrid(gridPos, m_userUnit->jobType()) &&
           !UnitCommonFunc::GetUnitDataByGridPos(gridPos) && IsWayOpen(m_gridPos, gridPos);
}
bool UnitData::CanMoveOn(const std::vector<IntVector2>& path) const {
    if (path.size() < 3) return false;
    IntVector2 from = m_gridPos;
    for (std::size_t i = 1; i < path.size(); from = path[i++])
        if (!UnitCommonFunc::IsUnitMoveableGrid(path[i], m_userUnit->jobType()) ||
            UnitCommonFunc::GetUnitDataByGridPos(path[i]) || !IsWayOpen(from, path[i]))
            return false;
    return true;
}
