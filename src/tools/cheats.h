// What developers do to a running battle.
#pragma once

namespace ZorvikCheatTool {

// Their points are gone; the battle notices by its own rules.
void KillAllEnemies();

}  // namespace ZorvikCheatTool
