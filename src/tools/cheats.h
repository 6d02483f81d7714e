// What developers do to a running battle.
#pragma once

namespace ZorvikCheatTool {

// Their points are gone; the battle notices by its own rules.
void KillAllEnemies();

// What both sides of a match can pay their spells with, from now on.
void SetTacticsPoints(int points);

}  // namespace ZorvikCheatTool
