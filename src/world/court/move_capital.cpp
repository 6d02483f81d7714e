/*
 * Makes the acting town the capital after the player has agreed to the price in silver. The
 * routine checks the town, asks for payment, sends the request and only then touches the display:
 * a message, the map's markers, the area panel, the town menu and the town buttons.
 */
#include "world/court/move_capital.h"

#include "data/tables/towns.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/application_popups.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/town/town_buttons.h"

using EnumData::GoodsType;

COMPONENT(MoveCapital)

void MoveCapital::Describe(engine::ComponentClass& type) {
    type.Operation("SetCapital", &MoveCapital::SetCapital);
}

engine::Routine MoveCapital::Move() {
    // The id is kept for the whole routine, so a change of the acting town during a wait does not
    // redirect the move.
    const int townId = ActingTownId();
    const Town* const row = Rows<Town>()[townId];
    UserTowns& towns = *Mine().towns;
    if (!row) co_return;
    // Read before the request, since the map later needs the old capital to move its marker.
    const int former = towns.GetCapitalTownId();
    if (former == townId) {
        PanelPopupCenterText::Show({"{0}(는)은 이미 수도입니다.", row->name}, 1,
                                   PanelPopupCenterText::Color::red);
        co_return;
    }
    // A missing price row leads to a question with a price of 0.
    const DigitValue* const prices = Rows<DigitValue>()[towns.myTownCount()];
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "천도", .text = {"{0}을(를) 수도로 정하시겠습니까?", row->name}, .button = "천도"},
            {{GoodsType::Silver, prices ? prices->captialSilver : 0}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/town/setCapital", {{"townid", townId}});
    if (!reply.success()) co_return;
    if (Util::TellTownInvaded(reply)) co_return;
    towns.RemoveMatchUp(townId);
    // Records the cost the server reports, not the price shown; without that field it is 0.
    PluginManager::TrackCommodity(GoodsType::Silver, "천도", reply.body().Get("costSilver", 0), true);
    const State* const state = Rows<State>()[row->state];
    PanelPopupCenterText::Show({"'{0} {1}'으(로) 수도를 변경하였습니다.",
                                state ? std::string_view(state->name) : std::string_view(), row->name},
                               2);
    // The map may not be there. The menu is refreshed only if it is active, because its RefreshUI
    // would also make a closed menu visible.
    if (WorldMapController* const map = WorldMapController::instance()) {
        map->SetCapitalMarker(former, townId);
        PanelAreaInfo::RefreshUI();
        if (UIComponents& screens = UIComponents::instance(); screens.IsActiveSelf("PopupTownMenu"))
            screens.Item("PopupTownMenu")->Send("RefreshUI");
    }
    if (TownButtons* const buttons = TownButtons::instance()) buttons->UpdateButtonsUI();
}
