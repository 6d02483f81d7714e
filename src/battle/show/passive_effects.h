// The signs that appear over units when their passives have a part in something.
#pragma once

#include <span>
#include <string_view>

#include "core/enums/units.h"
#include "engine/objects/object.h"

class SpActionBase;
class UnitData;

namespace PassiveEffects {

// Shows the sign over that unit, or over the passive's owner. Nothing for a passive without a sign or a
// template.
void Show(const SpActionBase& passive, const UnitData* over = nullptr, std::string_view postfix = {});

// Shows and forgets those passives with which a blow has marked the unit that such an event triggers. Answers
// for how many seconds the show dwells on them. Fire that has leapt to the unit strikes after so many
// seconds.
float ShowApplied(UnitData& unit, int blow, std::span<const EnumData::PassiveTriggerType> triggers,
                  float strikesAfter = 0);
// Shows passives for stats that work only on the tile where the unit has come to stand.
void ShowOnTile(const UnitData& unit);

// Some signs are to be seen before the battle goes on: co_await engine::Until([] { return AreOver(); }).
bool AreOver();

}  // namespace PassiveEffects
