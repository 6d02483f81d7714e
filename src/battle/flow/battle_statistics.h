// Reports of battles to the statistics service.
#pragma once

namespace BattleStatistics {

void TrackBattleEnter();
void TrackBattleFinish(bool win, int rankPoint = -1);  // rankPoint: only practice battles have it
void TrackUseItemInBattle(int itemId);
void TrackAnnihilationEnd(bool win, int gainPoint);
void TrackThousandBattleEnd(bool win);
void TrackThousandBattleUnitRecover();  // the player has paid for the recovery

}  // namespace BattleStatistics
