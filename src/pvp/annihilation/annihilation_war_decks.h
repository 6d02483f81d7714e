// The decks that a player stores for the annihilation war: one for each week's map, made from a common one.
#pragma once

#include "engine/objects/routine.h"
#include "player/units/user_unit_groups.h"

struct UserBattleFormation;

namespace AnnihilationWarDecks {

// So that there is one for this week.
engine::Routine Prepare();
// Stores who stands where, for this week and for those to come; on the formation that the deck has, when none
// is named. Whether the server has taken it.
engine::RoutineOf<bool> Save(UserUnitGroup::UnitList units, std::string formationName = "");
// … for one competition alone, which needn't have a deck yet.
engine::RoutineOf<bool> SaveFor(int competitionId, UserUnitGroup::UnitList units,
                                std::string formationName = "");
int GetCost(const UserUnitGroup& group);

}  // namespace AnnihilationWarDecks
