// What the statistics hear of battles.
#pragma once

namespace BattleStatistics {

void TrackBattleEnter();
void TrackBattleFinish(bool win, int rankPoint = -1);  // those of a practice battle
void TrackUseItemInBattle(int itemId);
void TrackAnnihilationEnd(bool win, int gainPoint);
void TrackThousandBattleEnd(bool win);
void TrackThousandBattleUnitRecover();  // the player has paid for it

}  // namespace BattleStatistics
