// Pages outside of the client. Each installation sets their addresses; for a page without one the player is
// told so.
#pragma once

#include <string>

namespace Util {

// Names the address as well: nobody can tell whether the machine has a browser.
void OpenPage(const std::string& address);

void GotoCafe();       // where the players of this country meet
void GotoCommunity();  // the forum of all countries
bool HasCafe();        // whether the installation knows their addresses
bool HasCommunity();
void ShowTerms();
void ShowQNA();  // help, and questions to the publisher
void GoToAppStore();
// Notices that the law of some countries demands of shops.
void ShowSettlementAct();
void ShowSpcCommTransAct();
void ShowTreasureProbability();
void ShowChargeItemChanceInfo();

}  // namespace Util
