// What developers do to a running battle.
#pragma once

#include <string_view>

namespace ZorvikCheatTool {

// Their points are gone; the battle notices by its own rules.
void KillAllEnemies();

// An order that developers type. False when there is no such order, or no battle.
//
//     MaxCost=20           what both sides of a match can have for their spells
//     InitCost=9           … and have, now and when the next battle begins
//     IgnitionTest         fire spreads to all that it can reach, after each action; once more, and it
//     doesn't AttackLog            the log tells chance and damage of each blow; or no more TurnTime=60,30,15
//     seconds for a turn, by how many the player has let pass UnitDesync           the match's server is told
//     of another battle than the one that is seen here, ControlFlowDesync    … in one way or the other, and
//     takes both players back
bool Run(std::string_view typed);

}  // namespace ZorvikCheatTool
