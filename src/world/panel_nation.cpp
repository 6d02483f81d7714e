/*
 * Asks for a nation name in a popup and repeats until one is accepted. RegisterNationName reads
 * the text after each confirmation, checks it locally with IsValidName and only then lets
 * ChangeNationName ask the server. Faults are reported as toasts over the open popup, so the
 * player can correct the name and confirm again.
 */
#include "world/panel_nation.h"

#include "core/build.h"
#include "core/filter_manager.h"
#include "engine/widgets/text_input.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"

namespace {

void ShowToast(const char* text) { PanelPopupCenterText::ShowInputIgnored(text, 1.6f); }

// The same limit serves the text field and the check in IsValidName, so the two cannot drift
// apart.
int LongestName() { return Util::IsValidCountryCode(EnumData::CountryCode::GLB) ? 12 : 16; }

// Tells the player what is wrong with a name.
bool IsValidName(const std::string& name) {
    // The validation result is the index into this array, so the order must match the values of
    // StringValidation. Valid has no message and returns before the lookup; a new kind of fault
    // needs its own entry here.
    constexpr const char* faults[] = {"국명을 입력해 주세요.", "부적절한 단어가 포함되어 있습니다.",
                                      "국명은 소속 국가 언어와 영어, 숫자만 사용할 수 있습니다.",
                                      "한글 8자 / 영어 16자 이내로 입력해 주세요."};
    const auto fault = Util::CheckString(name, LongestName(), false);
    if (fault == EnumData::StringValidation::Valid) return true;
    ShowToast(faults[ToInt(fault)]);
    return false;
}

engine::RoutineOf<bool> ChangeNationName(std::string name) {
    UserInfo& user = *MyUserData::instance().info;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/changeNationName",
        {{"uid", user.uid}, {"befNationName", user.nationName}, {"aftNationName", name}});
    if (reply.success()) {
        // The name in the reply wins over the one typed; the typed one is only the fallback when
        // the reply has none.
        user.nationName = reply.packet().Get("nationName", name);
        ShowToast("국명이 설정되었습니다.");
    } else if (reply.packet().Get("alreadyExist", false)) {
        ShowToast("이미 존재하는 국명입니다.");
    }
    co_return reply.success();
}

}  // namespace

engine::Routine PanelNation::RegisterNationName() {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("국명");
    popup->SetLabel4("국가 이름을 입력해 주세요.(한글 8자 / 영어 16자 이내)");
    popup->SetNationName("");
    popup->Part("NationName/TextBox/text")->Get<engine::TextInput>()->characterLimit = LongestName();
    popup->SetConfirm("등록");
    // The popup has to survive a confirmation, because the name may still be refused. The loop
    // below closes it itself.
    popup->IgnoreTappingOutSide = popup->StaysOpen = true;
    popup->ShowPanel();
    // The popup can vanish while the routine is suspended, so the reference is tested again after
    // each wait before it is used.
    while (co_await WaitForAnswer(popup) == PopupAnswer::confirm && popup) {
        const std::string name = popup->Part("NationName/TextBox/text")->Get<engine::TextInput>()->value();
        // The order of the conditions keeps an invalid name from being sent, and a refused one
        // leads back to waiting.
        if (IsValidName(name) && co_await ChangeNationName(name) && popup) popup->ClosePanel();
    }
}
