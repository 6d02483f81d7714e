// Battles on the local game server that were begun and whose end hasn't been reported yet. Each player has
// one at a time. A mode that has something to say about its battles does so in its own source:
//
//     const BattleKind siege({.kind = "siege", .mode = BattleMode::Siege, .minutes = 50, .lose = LoseSiege});
#pragma once

#include "core/enums/battle.h"
#include "server/call.h"

struct BattleRules {
    const char* kind;  // as BeginBattle is told
    EnumData::BattleMode mode;
    // Refuses a march into a battle that the player can't begin: with "invalid instance", or with an
    // "errorType" in the packet. The id is that of the request, or of the battle that is fought again.
    void (*check)(Call& call, int id) = nullptr;
    // The battle is lost when its end isn't reported in so many minutes; 0 for battles that wait for ever.
    int minutes = 0;
    // Settles the battle in the player's "_battle" as lost. Modes without it have nothing to settle.
    void (*lose)(World& world, Holder& player) = nullptr;
    const char* title = nullptr;  // of the letter that tells the player; none when `lose` tells it
};
struct BattleKind {
    explicit BattleKind(const BattleRules& rules);
};

// Opens the battle that the player fights, such as the "siege" of a town, and settles one that was left
// before. CloseBattle accepts its end once. It counts the victory that the request tells, unless the caller
// knows better.
void BeginBattle(Call& call, const char* kind, int id);
void CloseBattle(Call& call, const char* kind, int id, std::optional<bool> isWin = {});

// Asks the mode whether the player can begin this battle; false when the packet tells why not. Whoever can't
// fight must not pay.
bool IsMarchOpen(Call& call, EnumData::BattleMode mode, int id);

bool IsBattleOpen(Holder& player, std::uint64_t battleSrl);
// Whether the battle can go on that the player's device has kept; 0 for none. It has its whole time again,
// unless that has passed since its begin. Any other open battle was left, and is lost.
bool ContinueBattle(World& world, Holder& player, std::uint64_t battleSrl);
// Whether the player goes on with this battle, whose start was told before, and tells it again. Call this
// first in a start that takes something from the player. Where several battles share an id, a member of
// "_battle" tells them apart.
bool IsContinued(Call& call, const char* kind, int id, std::string_view member = {}, std::int64_t value = 0);
// Loses all battles whose time is over.
void SettleBattles(World& world);
