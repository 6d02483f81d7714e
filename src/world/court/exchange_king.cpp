/*
 * Swaps the lord and a town's mayor through one paid server request, and tells the player the
 * result. Show starts the routine, which reports success through onChanged; the two Tell functions
 * only read the player's data and open a popup. They therefore belong after the point where that
 * data holds the new lord and mayor.
 */
#include "world/court/exchange_king.h"

#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/application_popups.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "world/map/world_map_control_flow.h"

using EnumData::GoodsType;

static std::string_view NameOf(int unitId) {
    const Unit* const row = Rows<Unit>()[unitId];
    return row ? std::string_view(row->name) : std::string_view();
}
// Gives 0 when the player's towns have no such id.
static int MayorOf(int townId) {
    const auto& town = (*Mine().towns)[townId];
    return town ? town->mayorUnitId : 0;
}

static engine::Routine Exchange(int townId, int kingId, int needFood,
                                engine::Callback<void(const Reply&)> onChanged) {
    // The present mayor is named as the coming lord, and kingId as the coming mayor.
    const PaymentQuestion question{
        .title = "태수 교체",
        .text = {"군주를 선택하였습니다.\n군주 '{0}', 태수 '{1}'로 변경됩니다.\n정말 교체하시겠습니까?",
                 NameOf(MayorOf(townId)), NameOf(kingId)},
        .button = "교체"};
    Reply reply;
    // A refused request leads back to the payment question. The loop ends on success, when the
    // player declines, or when the reply was dropped.
    while (!reply.success()) {
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(question, {{GoodsType::Food, needFood}}))
            co_return;
        reply = co_await HttpRequest::SendAndWait(
            "/town/changeMayor", {{"townid", townId}, {"afterBattle", 0}, {"unitid", kingId}});
        if (reply.wasDropped()) co_return;
    }
    // Even a successful reply can carry news of an invasion. The exchange then ends here, without
    // a call to onChanged.
    if (Util::TellTownInvaded(reply)) co_return;
    Mine().towns->RemoveMatchUp(townId);
    onChanged(reply);
}
void ExchangeKing::Show(int townId, int kingId, int needFood,
                        engine::Callback<void(const Reply&)> onChanged) {
    // The map's control flow runs the routine, so Show returns before the player has answered.
    WorldMapControlFlow::instance().StartRoutine(Exchange(townId, kingId, needFood, std::move(onChanged)));
}

void ExchangeKing::TellNewLord(int townId, engine::Callback<void()> onConfirm) {
    const Town* const town = Rows<Town>()[townId];
    PanelPopup1BtnConfirm::ShowPopup(
        "군주 교체",
        {"군주가 '{0}'으(로) 변경되었습니다.\n{1} 태수가 '{2}'으(로) 변경되었습니다.",
         NameOf(Mine().info->kingUnit), town ? town->name : Text(), NameOf(MayorOf(townId))},
        {.onConfirm = std::move(onConfirm)});
}
void ExchangeKing::TellNewMayor(int townId) {
    PanelPopup1BtnConfirm::ShowPopup(
        "태수 교체",
        {"태수가 '{0}'으(로) 변경되었습니다.\n군주가 '{1}'으(로) 변경되었습니다.", NameOf(MayorOf(townId)),
         NameOf(Mine().info->kingUnit)},
        {.confirm = "예"});
}
