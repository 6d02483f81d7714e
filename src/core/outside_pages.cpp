/*
 * Looks up the address of a page in the application's settings, opens it and tells the player the
 * outcome. The named functions go through Open, which shows a notice instead when the address is
 * empty. Only the store page has an address to fall back on.
 */
#include "core/outside_pages.h"

#include "core/client_const.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/drawing/text.h"
#include "engine/files/settings.h"
#include "ui/popups/panel_popup_center_text.h"

void Util::OpenPage(const std::string& address) {
    const char* const outcome =
        engine::OpenPage(address) ? "브라우저에서 페이지를 엽니다.\n{0}" : "페이지를 열 수 없습니다.\n{0}";
    // Only the shown text is cut; the browser gets the whole address. "page?id=7" is shown as
    // "page", and without a "?" find gives npos, so that substr keeps everything.
    const std::string page = address.substr(0, address.find('?'));  // a login may follow
    PanelPopupCenterText::Show({outcome, text::AsWritten(page)}, PanelPopupCenterText::toRead);
}

static std::string AddressOf(const char* setting, std::string_view absent = {}) {
    return engine::Application::instance().settings().Text(setting, absent);
}
static void Open(const char* setting, std::string_view absent = {}) {
    const std::string address = AddressOf(setting, absent);
    if (address.empty()) return PanelPopupCenterText::Show("아직 준비되지 않은 페이지입니다.", 1.6f);
    Util::OpenPage(address);
}

void Util::GotoCafe() { Open("CAFE_PAGE"); }
void Util::GotoCommunity() { Open("COMMUNITY_PAGE"); }
// Asks for the same setting as GotoCafe, so true means that GotoCafe will try a page rather than
// show the notice.
bool Util::HasCafe() { return !AddressOf("CAFE_PAGE").empty(); }
bool Util::HasCommunity() { return !AddressOf("COMMUNITY_PAGE").empty(); }
void Util::ShowTerms() { Open("TERMS_PAGE"); }
void Util::ShowQNA() { Open("HELP_PAGE"); }
void Util::ShowSettlementAct() { Open("SETTLEMENT_ACT_PAGE"); }
void Util::ShowSpcCommTransAct() { Open("TRANSACTIONS_ACT_PAGE"); }
void Util::ShowTreasureProbability() { Open("TREASURE_PROBABILITY_PAGE"); }
void Util::ShowChargeItemChanceInfo() { Open("ITEM_CHANCE_PAGE"); }
// The server tells the store's address to clients that are too old.
void Util::GoToAppStore() { Open("STORE_PAGE", ClientConst::iOSAppStoreUrl); }
