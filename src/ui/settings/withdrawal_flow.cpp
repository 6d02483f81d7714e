/*
 * Runs the closing of the account as one routine: a question, a typed phrase, a last question,
 * then the requests. Any refusal ends it before something is sent. The server is asked first and
 * the platform's service second, and both outcomes lead to an urgent popup that is given
 * Util::Restart. The handle at the end of the namespace keeps a second flow from starting beside
 * the first.
 */
#include "ui/settings/withdrawal_flow.h"

#include "core/restart.h"
#include "core/texts/localization.h"
#include "engine/widgets/text_input.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "ui/network_indicator.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

namespace {

constexpr const char* title = "회원 탈퇴";

engine::RoutineOf<bool> Ask(LocalizedText question) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    // A question that can't be shown counts as a no, so the account is never closed without an
    // answer.
    if (!popup) co_return false;
    popup->SetTitle(title);
    popup->SetLabel4(question);
    popup->SetYes("예");
    popup->SetCancel("아니오");
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

// Asks the player to type a phrase, which has to match exactly.
engine::RoutineOf<bool> AskForPhrase() {
    // The same localized text is shown and compared, so the player types it in the language of the
    // game.
    const std::string phrase = Localization::Get("Zorvik Online 탈퇴");
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    popup->SetTitle(title);
    popup->SetLabel2({"정말 탈퇴하시려면\n\"[FF0000FF]{0}[FFFFFFFF]\"를 입력해주세요.", phrase});
    popup->SetNationName("");
    popup->SetConfirm("확인");
    const engine::Object* const box = popup->Part("NationName/TextBox/text");
    if (auto* const input = box ? box->Get<engine::TextInput>() : nullptr) input->characterLimit = 128;
    const auto typed = std::make_shared<std::string>();  // the text outlives the popup
    // Copies the input at the moment of confirming. After a cancel the text is still empty when it
    // is compared.
    popup->OnConfirm.Add([box = engine::Ref(box ? box->Get<engine::TextInput>() : nullptr), typed] {
        if (box) *typed = box->value();
    });
    popup->OnCancel.Add([] {});
    popup->ShowPanel();
    co_await WaitForAnswer(popup);
    co_return *typed == phrase;
}

engine::RoutineOf<bool> CloseAccount() {
    const Reply reply = co_await HttpRequest::SendAndWait("/user/unregist", {});
    // If the server refuses, the platform's service is left alone.
    if (!reply.success()) co_return false;
    NetworkIndicator::On();
    const auto result = co_await PluginManager::UnregisterService();
    NetworkIndicator::Off();
    // False can also mean that the server had agreed and just the second step failed.
    co_return result == PluginManager::AccountResult::succeeded;
}

engine::Routine Run() {
    const bool isSure = co_await Ask(
        "게임 탈퇴 기간은 7일이며, 기간 내 재접속 시 탈퇴 취소가 가능합니다.\n탈퇴 완료 시 결제 정보를 "
        "포함한 모든 정보는 삭제되며,\n동일 캐릭터명 이용이 불가능합니다.\n정말 탈퇴하시겠습니까?");
    if (!isSure) co_return;
    // A wrong phrase and a cancel get the same notice, while a no to either question ends without
    // one.
    if (!co_await AskForPhrase()) {
        PanelPopupCenterText::Show("탈퇴를 취소하였습니다.", 1);
        co_return;
    }
    if (!co_await Ask("게임 탈퇴 기간은 7일 입니다.\n정말 탈퇴하시겠습니까?")) co_return;
    if (co_await CloseAccount())
        PanelPopup1BtnConfirm::ShowUrgentPopup(
            "탈퇴 완료", "회원 탈퇴를 완료하였습니다.\n7일 이내 재접속 시 탈퇴 취소가 가능합니다.",
            Util::Restart);
    else
        PanelPopup1BtnConfirm::ShowUrgentPopup(
            "탈퇴 오류", "오류로 인해 회원 탈퇴가 되지 않았습니다.\n 다시 시도해주세요.", Util::Restart);
}

engine::RoutineHandle running;

}  // namespace

void WithdrawalFlow::StartFlow() {
    // Runs on HttpRequest, so the flow doesn't depend on the panel that started it.
    if (!running.IsRunning()) running = HttpRequest::instance().StartRoutine(Run());
}
