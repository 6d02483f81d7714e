#include "core/outside_pages.h"

#include "core/client_const.h"
#include "engine/application.h"
#include "engine/device.h"
#include "engine/settings.h"

static void Open(const char* setting, std::string_view absent = {}) {
    const std::string address = engine::Application::instance().settings().Text(setting, absent);
    if (!address.empty()) engine::OpenPage(address);
}

void Util::GotoCafe() { Open("CAFE_PAGE"); }
void Util::GotoCommunity() { Open("COMMUNITY_PAGE"); }
void Util::ShowTerms() { Open("TERMS_PAGE"); }
void Util::ShowQNA() { Open("HELP_PAGE"); }
void Util::ShowSettlementAct() { Open("SETTLEMENT_ACT_PAGE"); }
void Util::ShowSpcCommTransAct() { Open("TRANSACTIONS_ACT_PAGE"); }
void Util::ShowTreasureProbability() { Open("TREASURE_PROBABILITY_PAGE"); }
void Util::ShowChargeItemChanceInfo() { Open("ITEM_CHANCE_PAGE"); }
// The server tells the store's address to clients that are too old.
void Util::GoToAppStore() { Open("STORE_PAGE", ClientConst::iOSAppStoreUrl); }
