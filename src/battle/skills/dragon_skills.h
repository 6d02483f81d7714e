// The fire bird's skills, as far as the computer and event scripts need to know them.
#pragma once

#include <functional>
#include <optional>

#include "battle/rules/range_shape.h"

// The computer uses BIRD_FIRE_CUT on targets with at least so many marks of flame.
namespace SkillBirdFireCut {

inline constexpr int SkillActiveStackCnt = 6;

}  // namespace SkillBirdFireCut

// BIRD_FIRE_RETURN takes the bird to a burning tile near a unit.
namespace SkillBirdFireReturn {

// the score that keeps the computer from casting the skill again at once
inline constexpr int FIRE_RETURN_AI_BAN_SCORE = -2500;

// Draws one of the burning tiles within the bird's reach; none when there aren't any. Only tiles near units
// that isWanted accepts count.
std::optional<IntVector2> GetTeleportGridPos(const UnitData& caster,
                                             const std::function<bool(UnitData&)>& isWanted = nullptr,
                                             bool isSimulate = false);
// The first burning tile near the target; none when there isn't any in reach.
std::optional<IntVector2> IsAreaFireTile(int effectRangeType, IntVector2 casterTile, const UnitData& target,
                                         const UnitMetaData::RangeShape& reach);

}  // namespace SkillBirdFireReturn
