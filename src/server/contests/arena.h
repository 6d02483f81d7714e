// What the run of a player through the arena consists of on the local game server.
#pragma once

#include "server/call.h"

struct ArenaGetBonus;
struct ArenaLevel;

namespace ServerArena {

json::object& RunOf(Call& call);  // refuses without one
const ArenaLevel& RowOf(std::int64_t level);
// {"s": ArenaPresets id, "u": Units id, "w", "a", "k": treasures, "p": ArenaGetPassives ids} comes along.
void Join(Call& call, const json::object& hero);
// A passive of the run. What heroes have by nature belongs to one, for good; others can wear any.
ServerRecords::Key AddPassive(Call& call, int passiveId, int ownerUnitId = 0);
void GiveBonus(Call& call, const ArenaGetBonus& bonus);
void OpenShop(json::object& run, std::int64_t level);

}  // namespace ServerArena
