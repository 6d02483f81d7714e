/*
 * Draws one slot of the time box popup and carries out what the player does with it: open, drop or
 * buy. SetSlot gives the object its index, and the box is looked up anew through Box() whenever it
 * is needed. UpdateUI decides between box, offer and empty slot, while ShowTimes refreshes times
 * and buttons on a timer. The routines ask the player first where gold or a box would be lost,
 * then send the request and redraw the slot from the user data.
 */
#include "commerce/time_boxes/time_box_slot_item.h"

#include "commerce/time_boxes/time_box_open.h"
#include "commerce/time_boxes/time_box_util.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/time_texts.h"
#include "data/tables/rankings.h"
#include "data/tables/time_boxes.h"
#include "net/http_request.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"

COMPONENT(TimeBoxSlotItem)

using EnumData::GoodsType;
using EnumData::TimeBoxStatus;

static void TellFailure(const Reply& reply) {
    const std::string why = reply.errorType();
    PanelPopupCenterText::Show(why == "timeBoxStatusError" ? "요청이 실패했습니다. 다시 시도해 주세요."
                               : why == "lack money"              ? "금전이 부족합니다."
                               : why == "not open immediate open" ? "오픈되지 않은 기능입니다."
                                                                  : "요청이 실패했습니다.",
                               1);
}

void TimeBoxSlotItem::Describe(engine::ComponentClass& type) {
    type.Operation("Open", &TimeBoxSlotItem::OnOpen);
    type.Operation("Drop", &TimeBoxSlotItem::OnDrop);
    type.Operation("PurchaseSlot", &TimeBoxSlotItem::OnPurchaseSlot);
    type.Operation("ToggleTooltip", &TimeBoxSlotItem::ToggleTooltip);
}

void TimeBoxSlotItem::SetSlot(int index) {
    // The index comes first, since everything UpdateUI draws depends on it. The same object may be
    // given another slot later.
    m_index = index;
    UpdateUI();
}
void TimeBoxSlotItem::OnEnabled() {
    CentralTimer::instance().AddTimer(1, {this, &TimeBoxSlotItem::ShowTimes});
}
void TimeBoxSlotItem::OnDisabled() {
    // The timer may already be gone when the slot is disabled, and must not be asked for then.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &TimeBoxSlotItem::ShowTimes});
}

UserTimeBoxes::Pointer TimeBoxSlotItem::Box() const {
    const auto box = Mine().userTimeBoxes->GetBoxByIndex(m_index);
    // A box already decided on, or one without a table row, counts as no box at all.
    return box && box->status != TimeBoxStatus::Decide && box->timeBoxPd() ? box : nullptr;
}

void TimeBoxSlotItem::UpdateUI() {
    const auto box = Box();
    // This asks for the raw box and not Box(): a slot whose box has been decided on shows as
    // empty, but is not offered for sale.
    const bool isForSale =
        UserTimeBoxes::IsPurchaseSlot(m_index) && !Mine().userTimeBoxes->GetBoxByIndex(m_index);
    // Must be set before ShowTimes is called below. ShowTimes calls back here when this flag and
    // the box disagree, so a stale value would make the two call each other without end.
    m_wasThere = box != nullptr;
    Util::SetObjectVisible(object().Find("Box"), m_wasThere);
    Util::SetObjectVisible(object().Find("Slot"), isForSale);
    Util::SetObjectVisible(object().Find("Empty"), !box && !isForSale);
    Util::SetObjectVisible(object().Find("Tooltip"), false);
    if (isForSale)
        Price(GoodsType::Gold, TimeBoxUtil::GetSlotCost(m_index)).Show(object().Find("Slot/Buy/Icon"));
    if (!box) return;
    Util::SetUILabel(object().Find("Box/Name"), box->timeBoxPd()->name);
    Util::SetUITexture(object().Find("Box/Picture"),
                       SpritesLib::GetCompetitionBoxTexture(box->timeBoxPd()->icon));
    ShowTimes();
}

void TimeBoxSlotItem::ShowTimes() {
    const auto box = Box();
    // A box that came or went since the last drawing needs the whole slot redrawn, not just its
    // times.
    if ((box != nullptr) != m_wasThere) return UpdateUI();
    if (!box) return;
    const auto part = [&](const char* name) { return object().Find(std::string("Box/") + name); };
    const bool isValidity = m_index >= ClientConst::TIMEBOX_RESERVED_SLOT_START_INDEX &&
                            m_index < ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX,
               canOpen = box->canOpenNow();
    const bool isBounded = box->status == TimeBoxStatus::Get && box->expireDateTime != DateTime::MaxValue;
    // A box in the reserved range that is not opened yet and has an expiry date counts down to its
    // expiry; the others count down to their opening. At zero or below, the line is hidden.
    const TimeSpan left = isValidity && isBounded ? box->remainTime2Expire() : box->remainTime2Open();
    Util::SetObjectVisible(part("Time"), left > TimeSpan());
    Util::SetUILabel(part("Time"), {isValidity && isBounded ? "유효 기간 {0}" : "개봉 가능 {0}",
                                    Util::GetRemainingTime(left, 2)});
    Util::SetLabelColor(part("Time"), isValidity && isBounded ? Util::lacking : engine::Color());

    const bool canHurry = UserOptions::instance().timeBoxImmediateOpenEnabled;
    // One of the two buttons shows at a time. A ready box has "Open" enabled; a waiting one has
    // "OpenNow" with its price or, where early opening is switched off, a disabled "Open".
    Util::SetObjectVisible(part("Open"), canOpen || !canHurry);
    Util::SetButtonEnable(part("Open"), canOpen);
    Util::SetObjectVisible(part("OpenNow"), !canOpen && canHurry);
    Price(GoodsType::Gold, box->GetCostOfImmediateOpen()).Show(part("OpenNow/Icon"));
    Util::SetObjectVisible(part("Drop"), !canOpen && box->timeBoxPd()->drop == 1);
}

void TimeBoxSlotItem::ToggleTooltip() {
    const auto box = Box();
    engine::Object* const tooltip = object().Find("Tooltip");
    if (!box || !tooltip) return;
    const Tier* const tier = Mine().competitionStats->GetTier();
    // The tier stored with the box goes first, then the player's own, then tier 1.
    const int shown = box->boxTier > 0 ? box->boxTier : tier ? tier->tier : 1;
    const Texts& lines = box->timeBoxPd()->desc;
    // Without this, the upper bound of the clamp below would be -1, under its lower bound. With
    // five lines, tier 7 gives index 6, which is clamped to 4, the last line.
    if (lines.size() == 0) return;
    Util::SetUILabel(tooltip->Find("Desc"),
                     lines[std::clamp(shown - 1, 0, static_cast<int>(lines.size()) - 1)]);
    tooltip->SetActive(!tooltip->IsActiveSelf());
}

// Opens the box at its time, or earlier for gold. A box that was opened before only waits for the player's
// choice.
engine::Routine TimeBoxSlotItem::Open() {
    const auto box = Box();
    if (!box) co_return;
    if (box->status == TimeBoxStatus::Get) {
        // A box whose time has come costs nothing, and then the payment popup is skipped.
        const int cost = box->canOpenNow() ? 0 : box->GetCostOfImmediateOpen();
        if (cost > 0 &&
            !co_await ConsumingGoodsPopupController::WaitForPayment(
                {.title = "즉시 열기", .text = "상자를 즉시 열어 보상을 획득합니다.", .button = "열기"},
                {{GoodsType::Gold, cost}}))
            co_return;
        const Reply reply =
            co_await HttpRequest::SendAndWait("/timebox/openTimeBox", {{"open_box_index", m_index}});
        if (reply.failed()) TellFailure(reply);
        if (!reply.success()) co_return;
    }
    // Reached both by a box opened just now and by one opened earlier. The slot is redrawn whether
    // or not the cards could be shown.
    TimeBoxOpen::Show(m_index);
    UpdateUI();
}

engine::Routine TimeBoxSlotItem::Drop() {
    const auto box = Box();
    // The same condition under which ShowTimes offers the button, apart from the time.
    if (!box || box->timeBoxPd()->drop != 1) co_return;
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("상자 포기");
    popup->SetLabel2({"{0}를 포기하시겠습니까?", box->timeBoxPd()->name});
    popup->SetYes("포기");
    popup->SetCancel("아니오");
    popup->ShowPanel();
    // Nothing is sent unless the player confirms.
    if (!co_await WaitForYes(popup)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/timebox/dropTimeBox", {{"box_index", m_index}});
    if (reply.failed()) TellFailure(reply);
    UpdateUI();
}

engine::Routine TimeBoxSlotItem::PurchaseSlot() {
    // The price comes from the same call as the one UpdateUI shows on the slot, so the two agree.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "구매", .text = "상자 칸을 구매합니다.", .button = "구매"},
            {{GoodsType::Gold, TimeBoxUtil::GetSlotCost(m_index)}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/timebox/addTimeBoxSlot", {{"add_box_index", m_index}});
    if (reply.failed()) TellFailure(reply);
    // Redraws after a failure too, so the slot shows what the user data holds now.
    UpdateUI();
}
