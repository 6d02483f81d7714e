/*
 * Sends requests to the platform of one region's publisher by name and turns its JSON answers into
 * a Result. Call lets one request of each kind through at a time and waits for the answer without
 * blocking the game. Logout builds on Call and offers the restart only when the platform confirms;
 * ShowQuit never asks the platform.
 */
#include "net/regional_platform.h"

#include <set>

#include "core/restart.h"
#include "engine/background.h"
#include "net/platform.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

namespace VQRBridge {

// The platform's name for a request; null for a request that it doesn't know.
static const char* MethodOf(VQRRequestType type) {
    using enum VQRRequestType;
    switch (type) {
        case Login:
            return "vqrPlatformLogin";
        case Logout:
            return "logout";
        case FloatToolbar:
            return "floatToolbar";
        case UserCenter:
            return "userCenter";
        case Pay:
            return "pay";
        case CheckSupport:
            return "checkSupport";
        case DisplayBulletin:
            return "displayBulletin";
        case UpdateUserInfo:
            return "updateUserInfo";
        default:
            return nullptr;
    }
}

engine::RoutineOf<std::optional<Result>> Call(VQRRequestType type, json::array arguments) {
    static std::set<VQRRequestType> unanswered;
    const char* const method = MethodOf(type);
    // A kind without a name yields a Result with SDK_NOSUPPORT, whereas nullopt means that the
    // same kind is still waiting for its answer.
    if (!method) co_return Result();
    if (!unanswered.insert(type).second) co_return std::nullopt;
    // Owns no memory: the deleter only takes the kind out of the set when the routine ends,
    // however it ends. Without it, one broken request would block its kind for good.
    const std::unique_ptr<VQRRequestType, void (*)(VQRRequestType*)> waiting(
        &type, [](VQRRequestType* answered) { unanswered.erase(*answered); });

    auto answer = Platform::instance().Call(method, arguments);
    co_await engine::Until([&answer] { return engine::IsReady(answer); });
    Result result;
    engine::Guard(method, [&] {
        const json::value told = answer.get();
        const JsonObject json = told;
        // An answer without "status" keeps the default, SDK_NOSUPPORT.
        result.status = VQRStatusCode{json.Get("status", ToInt(result.status))};
        if (const json::value* const data = json.Find("data")) result.data = *data;
    });
    co_return result;
}

engine::Routine Logout() {
    const auto result = co_await Call(VQRRequestType::Logout);
    // The result is empty while an earlier logout is unanswered; that earlier call then shows the
    // popup.
    if (result && result->status == VQRStatusCode::LOGOUT_SUCCESS)
        PanelPopup1BtnConfirm::ShowPopup("로그아웃", "성공적으로 로그아웃 되었습니다.",
                                         {.onConfirm = Util::Restart});
}

void ShowQuit() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("종료");
    popup->SetLabel1("게임을 종료하시겠습니까?");
    popup->OnYes.Add(Util::QuitApplication);
    popup->ShowPanel();
}

}  // namespace VQRBridge
