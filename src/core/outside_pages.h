// Pages outside of the client. Each installation sets their addresses; for a page without one the player is
// told so.
#pragma once

namespace Util {

void GotoCafe();       // where the players of this country meet
void GotoCommunity();  // the forum of all countries
void ShowTerms();
void ShowQNA();  // help, and questions to the publisher
void GoToAppStore();
// What the law of some countries has shops tell.
void ShowSettlementAct();
void ShowSpcCommTransAct();
void ShowTreasureProbability();
void ShowChargeItemChanceInfo();

}  // namespace Util
