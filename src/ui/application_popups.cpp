#include "ui/application_popups.h"

#include "core/build.h"
#include "core/client_const.h"
#include "core/restart.h"
#include "engine/device.h"
#include "net/http_request.h"
#include "ui/loading_ui.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using Grade = DepthManager::Grade;

namespace Util {

void ShowRetryRequestPopup(std::string_view failReason) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    const bool isChina = GetCountryCode() == EnumData::CountryCode::CHN && failReason == "web exception";
    popup->SetTitle("요청 실패");
    popup->SetLabel2({isChina ? "游戏可能正在维护或当前网络不稳定\n建议您稍后尝试"
                              : "{0} - 재시도 하시겠습니까?\n취소 시 로그인 화면으로 돌아갑니다.",
                      failReason});
    popup->SetYes("재시도");
    popup->OnYes.Add([] { HttpRequest::instance().RetryOnPopup(); });
    popup->OnCancel.Add(Restart);
    popup->DepthGrade = Grade::Urgent5th;
    popup->IgnoreTappingOutSide = true;
    popup->ShowPanel();
    CheckLoadingUIPopup(popup->object());
}

void ShowDisconnectedErrorPopup(std::string_view message) {
    const LocalizedText text = message.empty()
                                   ? LocalizedText("서버와의 접속이 종료되었습니다. 앱을 재시작합니다.")
                                   : LocalizedText("{0}", message);
    PanelPopup1BtnConfirm::ShowPopup(
        "서버 접속 종료", text,
        {.onConfirm = Restart, .depthGrade = Grade::Urgent5th, .ignoreTappingOutside = true});
}

void ShowClientUpdatePopup() {
    auto* const popup = PanelPopup1BtnConfirm::ShowPopup(
        "클라이언트 업데이트", "새로운 버전의 클라이언트로 업데이트하기 위해 스토어로 이동합니다.",
        {.depthGrade = Grade::Urgent5th, .ignoreTappingOutside = true});
    // It stays: this version has nothing else to offer to whoever comes back from the store.
    if (popup)
        popup->OnConfirm.Add(
            [] { return engine::OpenPage(ClientConst::iOSAppStoreUrl), PopupState::KeepOpen; });
}

}  // namespace Util
