// What developers do to a running battle.
#pragma once

#include <string_view>

namespace ZorvikCheatTool {

// Their points are gone; the battle notices by its own rules.
void KillAllEnemies();

// An order that developers type. False when there is no such order, or no battle.
//
//     MaxCost=20          what both sides of a match can have for their spells
//     InitCost=9          … and have, now and when the next battle begins
//     IgnitionTest        fire spreads to all that it can reach, after each action; or no longer
//     AttackLog           the log tells chance and damage of each blow; or no longer
//     DuelSteps           each step of a story's duel waits for a DuelStep; or no longer
//     DuelStep            … which lets the next one come
//     TurnTime=60,30,15   seconds for a turn, by how many the player has let pass
//     UnitDesync          the match's server is told of other units than are seen here …
//     ControlFlowDesync   … or of another step of the battle; either way it takes both players back
bool Run(std::string_view typed);

}  // namespace ZorvikCheatTool
