/*
 * Builds the popups that report failed requests, forced restarts, attacks on towns, bans and
 * refused purchases. Those that block the player start a routine on HttpRequest beside the popup;
 * if the popup goes unanswered, the routine waits for the next UI root and then retries or shows
 * it again. The popups that restart the client share one helper and one reference, so a second one
 * isn't opened over the first.
 */
#include "ui/application_popups.h"

#include "core/build.h"
#include "core/outside_pages.h"
#include "core/restart.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_ban_contents.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/loading_ui.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/world_map_controller.h"

using Grade = DepthManager::Grade;

// Nothing goes on without an answer to these popups, so they also lie above the chat, which is urgent in
// battles.
static constexpr Grade overAll = Grade::Urgent1st;

namespace Util {

// The retry question goes with its scene, while all requests wait for its answer. So the next scene tries
// again without one, and asks if need be.
static engine::Routine RetryWithoutQuestion(engine::Ref<PanelPopup2Buttons> popup) {
    co_await engine::While([popup] { return popup != nullptr; });
    co_await engine::Until([] { return GetUIRoot() != nullptr; });
    HttpRequest::instance().RetryOnPopup();
}

void ShowRetryRequestPopup(std::string_view failReason) {
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    // Started before the null check: without a popup the first wait ends at once, and the request
    // is tried again as soon as there is a UI root.
    HttpRequest::instance().StartRoutine(RetryWithoutQuestion(popup));
    if (!popup) return;
    // The Chinese text has no {0}, so the reason passed beside it isn't shown.
    const bool isChina = GetCountryCode() == EnumData::CountryCode::CHN && failReason == "web exception";
    popup->SetTitle("요청 실패");
    popup->SetLabel2({isChina ? "游戏可能正在维护或当前网络不稳定\n建议您稍后尝试"
                              : "{0} - 재시도 하시겠습니까?\n취소 시 로그인 화면으로 돌아갑니다.",
                      failReason});
    popup->SetYes("재시도");
    popup->OnYes.Add([] { HttpRequest::instance().RetryOnPopup(); });
    popup->OnCancel.Add(Restart);
    popup->DepthGrade = overAll;
    popup->IgnoreTappingOutSide = true;
    popup->ShowPanel();
    CheckLoadingUIPopup(popup->object());
}

// The player can't go on without answering these popups, so one that went with its scene is shown in the
// next.
static engine::Routine ShowUntilAnswered(engine::Ref<PanelPopupBase> popup, std::function<void()> show) {
    // Any answer ends the routine here, since the popup's own callbacks act on it. With none,
    // show() opens the popup anew and has it watched again.
    if (co_await WaitForAnswer(popup) != PopupAnswer::none) co_return;
    co_await engine::Until([] { return GetUIRoot() != nullptr; });
    show();
}

// A popup whose only way on is to restart the client.
static void ShowRestartPopup(std::string_view title, const LocalizedText& message,
                             bool ignoreTappingOutside) {
    static engine::Ref<PanelPopup2Buttons> popup;
    // The reference is shared by all titles: while a maintenance notice is open, a lost connection
    // adds no second popup.
    if (popup) return;  // the server may repeat itself each minute
    popup = PanelPopup1BtnConfirm::ShowPopup(
        title, message,
        {.onConfirm = Restart, .depthGrade = overAll, .ignoreTappingOutside = ignoreTappingOutside});
    // Without a popup there is no button to press, so the client restarts directly.
    if (!popup) return Restart();
    // The message is copied into the callback, but title is a view whose text must outlive the
    // routine; the callers pass literals.
    HttpRequest::instance().StartRoutine(
        ShowUntilAnswered(popup, [=] { ShowRestartPopup(title, message, ignoreTappingOutside); }));
}

static void LeaveServer() {
    // User data and request handling may each be absent here, so both are asked for before they
    // are touched.
    if (MyUserData::hasInstance()) Mine().online = false;
    if (!HttpRequest::HasInstance()) return;
    HttpRequest::instance().Clear();
    HttpRequest::instance().ExpireSession();
}

void ShowDisconnectedErrorPopup(std::string_view message) {
    LeaveServer();
    // A match that is still connected is quit before its connection is closed, and both happen
    // before the restart popup opens.
    if (MultiplayManager::HasInstance() && Match().isConnected()) {
        Match().DisconnectByQuit();
        Match().Disconnect();
    }
    // A given message goes in as the argument of {0}, so braces inside it aren't read as places to
    // fill.
    ShowRestartPopup("서버 접속 종료",
                     message.empty() ? LocalizedText("서버와의 접속이 종료되었습니다. 앱을 재시작합니다.")
                                     : LocalizedText("{0}", message),
                     true);
}

void ShowPurchaseErrorPopup() {
    LeaveServer();
    ShowRestartPopup("결제 복구", "진행 중인 결제가 있습니다. 복구를 위해 앱을 재시작합니다.", true);
}

void ShowMaintenancePopup() { ShowRestartPopup("점검 중", "현재 점검 중 입니다.", false); }

void ShowNewResourcesPopup() {
    ShowRestartPopup("추가 리소스 다운로드", "새로운 리소스를 다운로드 하기 위해 앱을 재시작합니다.", true);
}

void ShowClientUpdatePopup() {
    auto* const popup = PanelPopup1BtnConfirm::ShowPopup(
        "클라이언트 업데이트", "새로운 버전의 클라이언트로 업데이트하기 위해 스토어로 이동합니다.",
        {.depthGrade = overAll, .ignoreTappingOutside = true});
    // The popup stays open: a player who comes back from the store can't go on with this version either.
    if (popup) popup->OnConfirm.Add([] { return GoToAppStore(), PopupState::KeepOpen; });
    // Passes this function itself as the way to show the popup again, so the notice returns in the
    // next scene.
    HttpRequest::instance().StartRoutine(ShowUntilAnswered(popup, ShowClientUpdatePopup));
}

LocalizedText GetTownInvadedMessage(EnumData::townStatusType status, TimeSpan remaining) {
    using enum EnumData::townStatusType;
    if (status == fallen) return "대상 거점이 함락되어 관리할 수 없습니다.";
    const std::string_view what = status == reconnoitered ? "정찰" : "교전";
    // With no time left, rounding up would say 0 minutes, so under one second the time is left
    // out. Otherwise started minutes count in full: 61 seconds give ceil(1.02) = 2.
    if (remaining.totalSeconds() < 1) return {"대상 거점이 {0} 중이라 관리할 수 없습니다.", what};
    return {"대상 거점이 {0} 중이라 관리할 수 없습니다.\n{1}분 후 다시 시도해주세요.", what,
            static_cast<int>(std::ceil(remaining.totalMinutes()))};
}

// Makes the world map ask the server anew what it has to show.
static void RefreshWorldMap() {
    if (WorldMapController* const map = WorldMapController::instance())
        map->SetWorldMapStep(WorldMapController::WorldMapStep::GetWorldMapInfo);
}

void ShowTownInvadedPopup(EnumData::townStatusType status, TimeSpan remaining,
                          engine::Callback<void(EnumData::townStatusType)> callback) {
    PanelPopup1BtnConfirm::ShowPopup("알림", GetTownInvadedMessage(status, remaining), {.onConfirm = [=] {
                                         // The map is asked for anew before the callback runs, and
                                         // for a fallen town only.
                                         if (status == EnumData::townStatusType::fallen) RefreshWorldMap();
                                         callback(status);
                                     }});
}

bool TellTownInvaded(const Reply& reply, engine::Callback<void(EnumData::townStatusType)> callback) {
    // The result tells that the flag was set, not that a popup is open: when matchUp yields no
    // attack, the answer is still true and the callback doesn't run.
    if (!reply.body().Get("townInvaded", false)) return false;
    UserTowns& towns = *Mine().towns;
    if (const auto attack = towns.DeserializeMatchUp(reply.body().Object("matchUp")))
        ShowTownInvadedPopup(attack->townStatus, TimeSpan::FromSeconds(attack->remainSec()),
                             std::move(callback));
    return true;
}

void ShowTownsFallenPopup(LocalizedText message, engine::Callback<void()> callback) {
    PanelPopup1BtnConfirm::ShowPopup("알림", std::move(message), {.onConfirm = [=] {
                                         RefreshWorldMap();
                                         callback();
                                     }});
}

void ShowPopupBan(EnumData::BanContentsType type) {
    const UserData* const player = UserData::Of();
    const UserBanContent* const ban = player ? (*player->banContents)[type] : nullptr;
    if (!ban) return;
    const std::string_view title = type == EnumData::BanContentsType::Chat
                                       ? "채팅 이용이 제한된 사용자입니다."
                                       : "게시판 작성이 제한된 사용자입니다.";
    const std::string end =
        ban->IsUnlimited() ? "영구 이용 제한" : ban->banDate.ToLocalTime().ToString("yyyy/MM/dd HH:mm:ss");
    // Without an end date the format loses its last line, and the two arguments for it stay
    // unused.
    const bool hasEnd = ban->banDate != DateTime::MinValue;
    PanelPopup1BtnConfirm::ShowPopup(
        title,
        {hasEnd ? "{0}\n{1} : {2}\n{3} : {4}" : "{0}\n{1} : {2}",
         "이용 제한에 대한 문의는 고객센터로 해 주세요.", "제한 사유", ban->comment, "해제일", end},
        {.depthGrade = Grade::Urgent5th, .ignoreTappingOutside = true});
}

engine::Routine CheckBan(EnumData::BanContentsType type) {
    const Reply bans = co_await HttpRequest::SendAndWait("/bancontents/getContentsList", {},
                                                         {.showNetworkIndicator = false});
    // The new list is stored before ShowPopupBan reads it, and the player is looked up after the
    // wait, when the object may be another or gone.
    if (UserData* const player = UserData::Of()) player->banContents->Deserialize(bans.body());
    ShowPopupBan(type);
}

void SettlementFailed(EnumData::QBErrorCode errorCode) {
    using enum EnumData::QBErrorCode;
    constexpr float duration = 1.6f;
    // Only these two outcomes have a message; any other code shows nothing.
    if (errorCode == CODE_SETTLEMENT_FUND_DISAGREE) {
        PanelPopupCenterText::Show("미성년자의 경우 아이템 구매를 위해 친권자의 동의가 필요합니다.",
                                   duration);
    } else if (errorCode == CODE_SETTLEMENT_FUND_USER_CANCELED) {
        PanelPopupCenterText::Show("구매를 취소하셨습니다.", duration);
    }
}

}  // namespace Util
