// Changes that developers make to a running battle.
#pragma once

#include <string_view>

namespace ZorvikCheatTool {

// Takes all health from the enemies; the battle's own rules find its end.
void KillAllEnemies();

// Runs an order that developers type. False when there is no such order, or no battle.
//
//     MaxCost=20          sets what both sides of a match can have for their spells
//     InitCost=9          sets what they have now, and when the next battle begins
//     IgnitionTest        switches: after each action, fire spreads to all that it can reach
//     AttackLog           switches: the log tells chance and damage of each blow
//     DuelSteps           switches: each step of a story's duel waits for a DuelStep
//     DuelStep            lets the next step of a duel come
//     TurnTime=60,30,15   sets the seconds for a turn, by how many turns the player has let pass
//     UnitDesync          tells the match's server of other units than are seen here
//     ControlFlowDesync   tells it of another step of the battle; either order takes both players back
bool Run(std::string_view typed);

}  // namespace ZorvikCheatTool
