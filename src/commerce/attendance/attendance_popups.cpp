/*
 * Shows what a day's attendance has brought and settles a break in the consecutive count. The
 * ShowTodaysGift routines put a popup on the UI root, ShowPanelImpl fills it from Mine(), and the
 * routine ends once the popup is gone, so a caller can await one popup and then open the next. The
 * popups of the gifts only display what Mine() holds, so the gift has to be fetched before they
 * open. AttendanceRepair::Ask is the part that sends requests: it repeats its question until an
 * answer has been confirmed and sent, or the player has left the popup.
 */
#include "commerce/attendance/attendance_popups.h"

#include "commerce/attendance/panel_attendance.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/languages.h"
#include "data/tables/rewards.h"
#include "net/http_request.h"
#include "player/goods/daily_gifts.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/daily_gift_list_item.h"

COMPONENT(PopupAttendance)
COMPONENT(PopupSpecialAttendance)

using EnumData::AttendType;
using EnumData::GoodsType;

// Without a gift the place is hidden, so callers pass null on purpose to clear it. A place that
// was not found, or that has no DailyGiftListItem, is left unfilled.
static void ShowGift(const engine::Object* place, const DailyGift* gift) {
    Util::SetObjectVisible(const_cast<engine::Object*>(place), gift != nullptr);
    if (const auto* const item = place && gift ? place->Get<DailyGiftListItem>() : nullptr)
        item->SetDailyGift(gift->id);
}

template <class Popup>
static engine::Routine ShowUntilClosed(const engine::Object* prefab) {
    // The Ref turns false when the popup is destroyed, which is what the wait below looks for. A
    // plain pointer would go on looking valid.
    const engine::Ref popup = Util::InstantiateOnUIRoot<Popup>(prefab);
    if (!popup) co_return;
    popup->ShowPanel();
    co_await engine::Until([popup] { return !popup; });
}

// ---- The gift of the day

engine::Routine PopupAttendance::ShowTodaysGift() {
    const engine::Ref popup = Util::InstantiateOnUIRoot<PopupAttendance>(PrefabsLib::attendPopup());
    if (!popup) co_return;
    popup->ShowPanel();
    if (UserOptions::instance().continuousDailyGiftEnabled() && PanelAttendance::CheckAbsenceDays()) {
        // Ask works on top of the open popup and may change the consecutive count. The lower part
        // was drawn with the old count, so it is drawn again, unless the player has closed the
        // popup in the meantime.
        co_await AttendanceRepair::Ask();
        if (popup) popup->UpdateAddtionalReward();
    }
    co_await engine::Until([popup] { return !popup; });
}

void PopupAttendance::ShowPanelImpl() {
    const int day = Mine().info->attendSeq;
    const DailyGift* const gift = Util::GetDailyGift(day, Mine().info->attendType);
    ShowGift(object().Find("Gift"), gift);
    // With no gift for this day the popup keeps its texts as they are, and the cycle and milestone
    // parts are not updated either.
    if (!gift) return;
    Util::SetUILabel(object().Find("Label"), {"{0}일차 출석 보상을 획득하셨습니다.", day});
    const auto country = static_cast<std::size_t>(Util::GetCountryCodeIndex());
    // The gift's reward for the player's country is looked up as a VIP reward. If there is no such
    // row, or it has fewer than two levels, vipLevel becomes 0 and both VIP labels are hidden.
    // With vipLv {0, 3} a player of level 2 sees noVIPLabel and one of level 3 sees VIPLabel.
    const RewardVip* const vip = Rows<RewardVip>()[gift->reward[country]];
    // the VIP level from which the gift is larger
    const int vipLevel = vip && vip->vipLv.size() >= 2 ? vip->vipLv[1] : 0;
    Util::SetObjectVisible(object().Find("VIPLabel"), vipLevel >= 1 && Mine().info->vipLevel() >= vipLevel);
    Util::SetObjectVisible(object().Find("noVIPLabel"), vipLevel >= 1 && Mine().info->vipLevel() < vipLevel);
    UpdateAddtionalReward();
}

// Runs when the panel is shown and again after the question about missed days, so it sets the
// visibility of both parts each time. Both are hidden while the option for continuous gifts is
// off.
void PopupAttendance::UpdateAddtionalReward() const {
    const bool isOn = UserOptions::instance().continuousDailyGiftEnabled();
    const int day = Mine().dailyCounts->GetConsequenceAttendanceSeqNum();
    const DailyGift* const ofCycle = isOn ? Util::GetDailyGift(day, AttendType::Continuous) : nullptr;
    Util::SetObjectVisible(object().Find("Cycle"), ofCycle != nullptr);
    ShowGift(object().Find("Cycle/Gift"), ofCycle);
    Util::SetUILabel(object().Find("Cycle/Title"), {"[7일 반복] 출석 ({0}일차)", day});

    const DailyGift* const milestone = isOn ? Util::GetNextConsecutiveDailyGift() : nullptr;
    Util::SetObjectVisible(object().Find("Consecutive"), milestone != nullptr);
    if (!milestone) return;
    const bool hasGold =
        ConsecutiveAttendanceListItem::ShowGold(object().Find("Consecutive/Gold"), *milestone);
    // Gold has a picture of its own, so the ordinary item is hidden by passing null. Otherwise the
    // milestone would be shown twice.
    ShowGift(object().Find("Consecutive/Gift"), hasGold ? nullptr : milestone);
    // For a milestone at day 30, a count of 28 leaves 2 and the label tells how many days are
    // still to come. A count of 30 leaves 0 and the label says that the milestone is reached.
    const int left = milestone->day - Mine().info->consecutiveAttendSeq;
    Util::SetUILabel(object().Find("Consecutive/Label"),
                     left == 0 ? LocalizedText("{0}일차 장기 연속 출석 보상 획득!", milestone->day)
                               : LocalizedText("{0}일 연속 출석 후 획득할 수 있습니다!", left));
}

// ---- Gifts for new and returning players

engine::Routine PopupSpecialAttendance::ShowTodaysGift() {
    return ShowUntilClosed<PopupSpecialAttendance>(PrefabsLib::specialAttendPopup());
}
void PopupSpecialAttendance::ShowPanelImpl() {
    const int day = Mine().info->specialAttendSeq;
    ShowGift(object().Find("Gift"),
             Util::GetDailyGift(day, Util::GetAttendTypeBySpecialAttendType(Mine().info->specialAttendType)));
    Util::SetUILabel(object().Find("Label"), {"{0}일차 출석 보상을 획득하셨습니다.", day});
}

// ---- Missed days

static engine::RoutineOf<bool> Confirm(LocalizedText title, LocalizedText question, const char* yes,
                                       int gold) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    popup->SetTitle(std::move(title));
    popup->SetLabel2(std::move(question));
    // A price of 0 means that the question costs nothing, as for the reset, and then no price is
    // shown.
    if (gold > 0) popup->SetResource({GoodsType::Gold, gold});
    popup->SetYes(yes);
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

engine::Routine AttendanceRepair::Ask() {
    // The callers in the attendance code test this beforehand. The check is repeated because the
    // question and its price make no sense without missed days.
    if (!PanelAttendance::CheckAbsenceDays()) {
        PanelPopup1BtnConfirm::ShowPopup("오류", "잘못된 요청입니다.\n연속 출석이 중단되지 않았습니다.");
        co_return;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance<OptionalQuestion>();
    if (!popup) co_return;
    popup->SetTitle("장기 연속 출석 보충");
    popup->SetCancel("아니오");
    // One popup serves all rounds of the loop, so an answer must not close it. It goes away
    // through ClosePanel below or when the player leaves it.
    popup->IgnoreTappingOutSide = popup->StaysOpen = true;
    popup->ShowPanel();
    while (popup) {
        // Days and price are worked out anew in each round, since the popup may stay open for
        // long. Three missed days cost three times attendanceContinueCostPerDay.
        const int missed = PanelAttendance::GetMissedDays();
        const int gold = missed * ClientConst::attendanceContinueCostPerDay;
        popup->SetLabel4(
            {"현재 장기 연속 출석 {0}일, 중단 {1}일째 입니다.\n{2}금전을 사용하여 보충하시겠습니까?\n보충을 "
             "포기하면 장기 연속 출석 일자는 초기화 됩니다!",
             Mine().info->consecutiveAttendSeq, missed, gold});
        popup->SetPurchase("보충", {GoodsType::Gold, gold});
        // Stays null unless the player has confirmed one of the two ways. Too little gold or a
        // declined confirmation therefore leads back to the first question.
        const char* request = nullptr;
        // A false answer can mean the cancel button or that the popup is gone. The test of popup
        // in the other branch tells them apart, so leaving the popup never leads to the reset.
        if (co_await WaitForYes(popup)) {
            if (PanelPopupNeedGold::CheckGold(gold) &&
                co_await Confirm("장기 연속 출석 보충", {"{0} 금전을 사용하여 출석을 보충 합니다.", gold},
                                 "보충", gold))
                request = "/user/continueConsecutiveAttend";
        } else if (popup && co_await Confirm(
                                "장기 연속 출석 초기화",
                                "출석 보충을 포기하고 초기화 하시겠습니까?\n(한번 받은 장기 연속 출석 보상은 "
                                "다시 받으실 수 없습니다!)",
                                "초기화", 0)) {
            request = "/user/restartConsecutiveAttend";
        }
        // Over midnight another day was missed, and the price is a new one.
        if (!request || PanelAttendance::GetMissedDays() != missed) continue;
        // The request carries neither the days nor the price, so the comparison before it has to
        // come right before sending.
        const Reply reply = co_await HttpRequest::SendAndWait(request, {});
        if (reply.failed()) PanelPopupCenterText::Show("요청이 실패했습니다.", PanelPopupCenterText::toRead);
        // An answer from the server closes the popup even if it was a refusal. After a dropped
        // request it stays, and the loop asks again.
        if (!reply.wasDropped() && popup) popup->ClosePanel();
    }
}
