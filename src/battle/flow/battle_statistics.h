// What the statistics hear of battles that one side fights against the computer.
#pragma once

namespace BattleStatistics {

void TrackBattleEnter();
void TrackBattleFinish(bool win, int rankPoint = -1);  // those of a practice battle

}  // namespace BattleStatistics
