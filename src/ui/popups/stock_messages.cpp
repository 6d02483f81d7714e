/*
 * Builds popups for questions and notices that recur across screens. The functions that fill a
 * popup themselves follow one path: create an instance, return null if there is none, set texts
 * and buttons, show it, and hand it back. Handlers that a caller adds to the result therefore
 * arrive after ShowPanel. The two notices with a single button leave the whole path to
 * PanelPopup1BtnConfirm.
 */
#include "ui/popups/stock_messages.h"

#include "battle/record/undo.h"
#include "battle/time_controller.h"
#include "commerce/shop/panel_popup_cash_shop.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "engine/device/device.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using EnumData::GoodsType;

// The amount is the missing part, not the price. Lacking marks it as unpayable without asking what
// the player owns; a comparison could call a missing 500 payable for a player who has 1000.
PanelPopup2Buttons* PanelPopupNeedGold::Show(int lackGold) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle("구매");
    popup->SetLabel1("금전이 부족합니다.");
    popup->SetResource(Price::Lacking(GoodsType::Gold, lackGold));
    popup->SetYes("상점이동");
    popup->OnYes.Add(PanelPopupCashShop::MoveToGoldTab);
    popup->ShowPanel();
    return popup;
}

// With 1000 gold owned and 1500 needed, the popup shows 500. It returns false at once without
// waiting for an answer, so the caller has to stop its purchase there.
bool PanelPopupNeedGold::CheckGold(int needGold) {
    if (Util::CanUseGoods(GoodsType::Gold, needGold)) return true;
    Show(needGold - Util::GetOwnedGoods(GoodsType::Gold));
    return false;
}

PanelPopup2Buttons* PanelPopupBuyUnit::Show(int unitTreeNodeId, engine::Callback<void()> purchase) {
    // An id without a row in the table ends in null before a popup is made, as the texts below
    // read from the row.
    const UnitTreeNode* const node = Rows<UnitTreeNode>()[unitTreeNodeId];
    auto* const popup = node ? PanelPopup2Buttons::CreateInstance() : nullptr;
    if (!popup) return nullptr;
    popup->SetTitle("추가 지급 안내");
    popup->SetTicket(node->itemCount);
    popup->SetPurchase("등용", {GoodsType::Gold, node->gold});
    // The handler holds its own copy of the callback, since the button is pressed long after this
    // function has returned.
    popup->OnPurchase.Add([purchase] { purchase(); });
    popup->ShowPanel();
    return popup;
}

PanelPopup2Buttons* PanelPopupNeedTicket::Show(int ticketId) {
    const Item* const ticket = Rows<Item>()[ticketId];
    // An unknown ticket leaves the name empty, but the notice still appears.
    return PanelPopup1BtnConfirm::ShowPopup(
        "등용권 부족", {"{0}이 부족합니다.", ticket ? std::string_view(ticket->name) : ""},
        {.confirm = "닫기"});
}

PanelPopup2Buttons* PanelPopupSlotAvailable::Show(int remainedSlots, PopupHandler onYes) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    // The same question serves two modes, so the wording follows the battle: placing more
    // defenders or sending out more units.
    const bool isDefense = TheBattle().isDefenseDeckMode();
    popup->SetLabel2({isDefense ? "{0}명을 더 배치할 수 있습니다.\n이대로 완료하시겠습니까?"
                                : "{0}명이 더 출진할 수 있습니다.\n이대로 출진하시겠습니까?",
                      remainedSlots});
    popup->SetYes("확인");
    popup->OnYes.Add(std::move(onYes));
    popup->ShowPanel();
    return popup;
}

PanelPopup2Buttons* PanelPopupNotUnitPossision::Show(const std::string& absentUnitNames) {
    return PanelPopup1BtnConfirm::ShowPopup("필수 유닛 비보유",
                                            {"'{0}'을(를) 보유하여야 진행할 수 있습니다.", absentUnitNames});
}

PanelPopup2Buttons* PanelPopupReconTimeUp::Show() {
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    if (!popup) return nullptr;
    popup->SetTitle("정찰 시간 만료");
    popup->SetLabel2("정찰시간이 만료되었습니다.\n매칭변경을 하거나 월드맵으로 이동합니다.");
    popup->SetYes("월드맵 이동");
    popup->SetCancel("매칭변경");
    popup->ShowPanel();
    // Reached only once the popup is up; without an instance the function has returned and the
    // time controller is left as it was.
    TimeController::instance().Resume();
    return popup;
}

PanelPopup2Buttons* PanelPopupSuggestWIFISuggestion::Show(std::int64_t willBeReceivedTotalBytes) {
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    if (!popup) return nullptr;
    // From bytes to units of 1024 * 1024: 5,500,000 bytes give about 5.2. Below 0.1 a second
    // decimal is shown, because 31,457 bytes, about 0.03, would otherwise read as 0.
    const float megabytes = static_cast<float>(willBeReceivedTotalBytes) / 1048576;
    const bool isSmall = megabytes < 0.1f;
    popup->SetTitle("Zorvik 패치 다운로드");
    // Only devices other than desktops get the warning about charges for mobile data.
    if (engine::IsDesktop()) {
        popup->SetLabel2({isSmall ? "패치 용량은 {0:0.##}MB 입니다. 다운로드를 시작하시겠습니까?"
                                  : "패치 용량은 {0:0.#}MB 입니다. 다운로드를 시작하시겠습니까?",
                          megabytes});
    } else {
        popup->SetLabel2(
            {isSmall ? "WIFI가 아닐 경우, 업데이트 시 데이터요금이 과다 청구될 수 있습니다. 패치 용량은 "
                       "{0:0.##}MB 입니다. 다운로드를 시작하시겠습니까?"
                     : "WIFI가 아닐 경우, 업데이트 시 데이터요금이 과다 청구될 수 있습니다. 패치 용량은 "
                       "{0:0.#}MB 입니다. 다운로드를 시작하시겠습니까?",
             megabytes});
    }
    popup->ShowPanel();
    return popup;
}

PanelPopup2Buttons* PanelPopupFactory::CreateWIFISuggestion() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle("파일 다운로드");
    popup->SetLabel4(
        "Zorvik 진행을 위한 파일을 다운로드 받습니다.\n데이터 무제한 혹은 WIFI를 사용하는 환경이 아닐 경우,\n"
        "추가 데이터 이용 요금이 발생할 수 있습니다.\n지금 다운로드를 진행하시겠습니까?");
    popup->SetConfirm("확인");
    popup->ShowPanel();
    return popup;
}

PanelPopup2Buttons* PanelPopupFactory::CreateUndo1Turn() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle("한 턴 무르기");
    popup->SetLabel1("한 턴 이전으로 되돌아갑니다.\n턴을 무르면 복구되지 않습니다.");
    // The cost is compared with the player's gold, unlike in PanelPopupNeedGold. Nothing is undone
    // here: the yes button has no handler until the caller adds one.
    popup->SetResource({GoodsType::Gold, BattleRecorder::Manager::UndoTurnCost()});
    popup->SetYes("한 턴 무르기");
    popup->ShowPanel();
    return popup;
}
