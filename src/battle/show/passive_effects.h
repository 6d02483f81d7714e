// The signs that appear over units when their passives have a part in something.
#pragma once

#include <span>
#include <string_view>

#include "core/enums/units.h"
#include "engine/objects/object.h"

class SpActionBase;
class UnitData;

namespace PassiveEffects {

// Over that unit, or over the passive's own. Nothing for a passive without a sign, or one that has no
// template.
void Show(const SpActionBase& passive, const UnitData* over = nullptr, std::string_view postfix = {});

// Of the passives with which a blow has marked the unit, those that such an event triggers. They are
// forgotten. Answers for how many seconds the show dwells on them. What has leapt to the unit strikes after
// so many seconds.
float ShowApplied(UnitData& unit, int blow, std::span<const EnumData::PassiveTriggerType> triggers,
                  float strikesAfter = 0);
// Where the unit has come to stand: its passives for stats that work only on that tile.
void ShowOnTile(const UnitData& unit);

// Some signs are to be seen before the battle goes on: co_await engine::Until([] { return AreOver(); }).
bool AreOver();

}  // namespace PassiveEffects
