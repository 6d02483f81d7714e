/*
 * Asks the player for the nation's name, checks it on the device and sends it to the server.
 * Register and Change both build their popup with Ask, then loop over its answers: IsValidName
 * must pass before Send is awaited, and the popup closes once the server has accepted. After each
 * wait the popup reference is tested again, as the popup may have been destroyed meanwhile.
 */
#include "world/nation/nation_name.h"

#include "core/client_const.h"
#include "core/looks/filter_manager.h"
#include "engine/widgets/text_input.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "social/chat/chatting.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"

using EnumData::GoodsType;

namespace {

constexpr int price = ClientConst::CHANGE_NATION_NAME_COST;

void ShowToast(const char* text) { PanelPopupCenterText::ShowInputIgnored(text, 1.6f); }

// Whether the name is allowed; otherwise the player is told what is wrong with it.
bool IsValidName(const std::string& name) {
    // Indexed by the value of StringValidation, so the order must follow that enum and each fault
    // needs a text here.
    constexpr const char* faults[] = {"국명을 입력해 주세요.", "부적절한 단어가 포함되어 있습니다.",
                                      "국명은 소속 국가 언어와 영어, 숫자만 사용할 수 있습니다.",
                                      "한글 8자 / 영어 16자 이내로 입력해 주세요."};
    const auto fault = Util::CheckString(name, Util::LongestName(), false);
    if (fault == EnumData::StringValidation::Valid) return true;
    ShowToast(faults[ToInt(fault)]);
    return false;
}

// The name is taken by value because the coroutine is suspended during the request and must own
// its text.
engine::RoutineOf<bool> Send(std::string name, const char* success) {
    UserInfo& user = *Mine().info;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/changeNationName",
        {{"uid", user.uid}, {"befNationName", user.nationName}, {"aftNationName", name}});
    if (reply.success()) {
        // -1 stands for a reply without a cost; then no spending is tracked.
        if (const int cost = reply.body().Get("cost", -1); cost != -1)
            PluginManager::TrackCommodity(GoodsType::Gold, "국명 변경", cost, true);
        // The name in the reply wins over the typed one, which serves only if the reply has none.
        // The chat gets the same result.
        user.nationName = reply.body().Get("nationName", name);
        ShowToast(success);
        if (Chatting::HasInstance()) Chatting::instance().ChangeUserName(user.nationName);
    } else if (reply.body().Get("alreadyExist", false)) {
        ShowToast("이미 존재하는 국명입니다.");
    }
    co_return reply.success();
}

engine::TextInput& Field(const PanelPopup2Buttons& popup) {
    return *popup.Part("NationName/TextBox/text")->Get<engine::TextInput>();
}

PanelPopup2Buttons* Ask(const char* title) {
    PanelPopup2Buttons* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle(title);
    popup->SetLabel4("국가 이름을 입력해 주세요.(한글 8자 / 영어 16자 이내)");
    popup->SetNationName(Mine().info->nationName);
    Field(*popup).characterLimit = Util::LongestName();
    // An answer doesn't close the popup, so a refused name can be corrected. In return, the
    // callers must close it themselves.
    popup->StaysOpen = true;
    return popup;
}

}  // namespace

engine::Routine NationName::Register() {
    const engine::Ref popup = Ask("국명");
    if (!popup) co_return;
    popup->SetConfirm("등록");
    popup->IgnoreTappingOutSide = true;
    popup->OnCancel.Add(
        // without this handler the back key would register a half-typed name
        [] { return PopupState::KeepOpen; });
    popup->ShowPanel();
    Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Popup/NightOverTheLand"),
                        popup->object().Find("popupBG"));
    Field(*popup).SetSelected(true);
    while (co_await WaitForAnswer(popup) == PopupAnswer::confirm && popup) {
        const std::string name = Field(*popup).value();
        // The order matters: a name that fails the local check is never sent.
        const bool isSet = IsValidName(name) && co_await Send(name, "국명이 설정되었습니다.");
        if (!popup) co_return;
        if (isSet)
            popup->ClosePanel();
        else
            Field(*popup).SetSelected(true);
    }
}

engine::Routine NationName::Change() {
    const UserInfo& user = *Mine().info;
    const engine::Ref popup = Ask("국명 변경");
    if (!popup) co_return;
    // A first name costs 0, so the gold check in the loop is made with 0; later names cost price.
    const int cost = user.isFirstName() ? 0 : price;
    if (user.isFirstName()) {
        popup->SetConfirm("변경");
    } else {
        popup->SetPurchase("변경", {GoodsType::Gold, cost});
        popup->SetCancel("취소");
    }
    popup->OnCancel.Add([] {});  // without this handler the back key would confirm a first name
    popup->ShowPanel();
    // The two forms of the popup answer differently: SetConfirm leads to confirm, SetPurchase to
    // yes. Waiting for the wrong one would end the loop at the first tap.
    const PopupAnswer change = user.isFirstName() ? PopupAnswer::confirm : PopupAnswer::yes;
    while (co_await WaitForAnswer(popup) == change && popup) {
        // Checked on each answer, as the player's gold may have changed while the popup was open.
        if (!PanelPopupNeedGold::CheckGold(cost)) {
            popup->ClosePanel();
            co_return;
        }
        const std::string name = Field(*popup).value();
        // Compared before anything is sent, so an unchanged name costs neither a request nor gold.
        // The popup stays open for another try.
        if (name == user.nationName) {
            ShowToast("동일한 국명으로 변경 할 수 없습니다.");
            continue;
        }
        if (IsValidName(name) && co_await Send(name, "국명이 변경되었습니다.") && popup) popup->ClosePanel();
    }
    // Reached by any other answer, such as cancelling; as the popup stays open after answers, it
    // has to be closed here.
    if (popup) popup->ClosePanel();
}
