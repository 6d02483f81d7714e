// The player's decks for the annihilation war: one for each week's map, copied from a common one.
#pragma once

#include "engine/objects/routine.h"
#include "player/units/user_unit_groups.h"

struct UserBattleFormation;

namespace AnnihilationWarDecks {

// Creates this week's deck if there is none.
engine::Routine Prepare();
// Stores heroes and formation for this week and as the common deck. Without a name the deck keeps its
// formation. False when the server refuses.
engine::RoutineOf<bool> Save(UserUnitGroup::UnitList units, std::string formationName = "");
// Stores a deck for one competition only, and creates it if necessary.
engine::RoutineOf<bool> SaveFor(int competitionId, UserUnitGroup::UnitList units,
                                std::string formationName = "");
int GetCost(const UserUnitGroup& group);

}  // namespace AnnihilationWarDecks
