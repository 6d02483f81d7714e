// The records of a player's run through the arena on the local game server.
#pragma once

#include "server/call.h"

struct ArenaGetBonus;
struct ArenaLevel;
struct ArenaPreset;

namespace ServerArena {

json::object& RunOf(Call& call);  // refuses when the player has no run
const ArenaLevel& RowOf(std::int64_t level);
// Adds a hero to the run: {"s": ArenaPresets id, "u": Units id, "w", "a", "k": Items ids of treasures, "p":
// ArenaGetPassives ids}.
void Join(Call& call, const json::object& hero);
// Adds a passive to the run. With an owner it belongs to that hero for good; without one any hero can wear
// it.
ServerRecords::Key AddPassive(Call& call, int passiveId, int ownerUnitId = 0);
// A hero as offers name them, with treasures and passives of the preset's grade.
json::object HeroOf(World& world, int unitId, const ArenaPreset& preset, json::array passives = {});
void GiveBonus(Call& call, const ArenaGetBonus& bonus);
void OpenShop(json::object& run, std::int64_t level);

}  // namespace ServerArena
