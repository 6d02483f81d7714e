// What the computer and event scripts ask of the fire bird's skills.
#pragma once

#include <functional>
#include <optional>

#include "battle/rules/range_shape.h"

// Its cut is worth it from so many marks of flame on its target on.
namespace SkillBirdFireCut {

inline constexpr int SkillActiveStackCnt = 6;

}  // namespace SkillBirdFireCut

// Takes the bird to a burning tile beside somebody.
namespace SkillBirdFireReturn {

inline constexpr int FIRE_RETURN_AI_BAN_SCORE = -2500;  // right after the bird has done so

// Draws one of those within its reach when there are any. Whom it goes to can be limited.
std::optional<IntVector2> GetTeleportGridPos(const UnitData& caster,
                                             const std::function<bool(UnitData&)>& isWanted = nullptr,
                                             bool isSimulate = false);
// The first beside that unit.
std::optional<IntVector2> IsAreaFireTile(int effectRangeType, IntVector2 casterTile, const UnitData& target,
                                         const UnitMetaData::RangeShape& reach);

}  // namespace SkillBirdFireReturn
