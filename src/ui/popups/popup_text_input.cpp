/*
 * Runs two popups with a text field: one gives the typed line back to a waiting routine, the other
 * sends it to the server as a coupon code. Ask opens the first and waits until it is gone.
 * Meanwhile Confirm stores a text, or OnUpdate marks the time as over, in an outcome shared with
 * Ask, and each then closes the panel. UseCoupon starts Redeem, which shows the reply in a further
 * popup.
 */
#include "ui/popups/popup_text_input.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/widgets/text_input.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(PopupTextInput)
COMPONENT(PanelPopupCoupon)

static engine::TextInput* FieldOf(const ZorvikUIModalPopup& popup) {
    return Util::GetSpecificComponent<engine::TextInput>(&popup.object(), "TextField");
}

// ---- A line of text

void PopupTextInput::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Confirm", &PopupTextInput::Confirm);
}

engine::RoutineOf<std::optional<std::string>> PopupTextInput::Ask(Question question) {
    // An earlier Ask resumes once its popup is gone; with no text confirmed it gives none.
    Close();
    const engine::Ref popup = Util::InstantiateOnUIRoot<PopupTextInput>(PrefabsLib::popupTextInput());
    if (!popup) co_return std::nullopt;
    // The pointer is copied now because the popup and its member are gone after the wait.
    const auto outcome = popup->m_outcome;
    s_open = popup;
    popup->Fill(question);
    popup->ShowPanel();
    if (engine::TextInput* const field = FieldOf(*popup)) field->SetSelected(true);
    co_await engine::While([popup] { return popup != nullptr; });
    if (outcome->isLate)
        co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup(
            "알림", question.expireMsg,
            {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true}));
    // The text is unset unless Confirm has stored one, so callers can tell an accepted empty text,
    // a string of length 0, from none.
    co_return outcome->text;
}

void PopupTextInput::Close() {
    if (s_open) s_open->ClosePanel();
}

void PopupTextInput::Fill(const Question& question) {
    DepthGrade = question.depth;
    m_notInputAlertText = question.notInputAlertText;
    m_limit = TimeSpan::FromSeconds(question.limitTimeSec);
    m_end = ServerTime::Now() + m_limit;
    Util::SetObjectVisible(object().Find("Timer"), question.limitTimeSec > 0);
    Util::SetUILabel(object().Find("Title/Label"), question.title);
    Util::SetUILabel(object().Find("SubTitle"), question.subTitle);
    if (engine::TextInput* const field = FieldOf(*this)) {
        field->SetPlaceholder(question.emptyText.Build());
        field->SetValue(question.defaultValue);
        Util::MakeRoomForKeyboard(object(), field->object());
    }
}

void PopupTextInput::Confirm() {
    const engine::TextInput* const field = FieldOf(*this);
    const std::string text = field ? field->value() : "";
    if (text.empty() && !m_notInputAlertText.IsEmpty())
        return PanelPopupCenterText::Show(m_notInputAlertText, 2);
    m_outcome->text = text;
    ClosePanel();
}

void PopupTextInput::OnUpdate() {
    // A zero limit stands both for a question without one and for one whose time has run out.
    if (m_limit <= TimeSpan()) return;
    const TimeSpan left = m_end - ServerTime::Now();
    // The bar shrinks with the share of time left: 12 of 30 seconds give a scale of 0.4.
    if (engine::Object* const bar = object().Find("Timer/Bar"))
        bar->SetLocalScale(
            {static_cast<float>(std::clamp(left.totalSeconds() / m_limit.totalSeconds(), 0.0, 1.0)), 1});
    if (left > TimeSpan()) return;
    // Clearing the limit makes further updates return at the top, so lateness is handled once.
    m_limit = {};
    m_outcome->isLate = true;
    ClosePanel();
}

// ---- Coupons

void PanelPopupCoupon::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("UseCoupon", &PanelPopupCoupon::UseCoupon);
}

void PanelPopupCoupon::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PanelPopupCoupon>(PrefabsLib::coupon());
    if (!popup) return;
    engine::TextInput* const field = FieldOf(*popup);
    if (field) Util::MakeRoomForKeyboard(popup->object(), field->object());
    popup->ShowPanel();
    if (field) field->SetSelected(true);
}

static engine::Routine Redeem(std::string code) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/coupon/useCoupon", {{"uid", Mine().info->uid},
                                                                {"qbsn", PluginManager::BRXqbsn},
                                                                {"kivToken", PluginManager::BRXKivToken},
                                                                {"couponNum", code}});
    if (reply.wasDropped()) co_return;  // a second tap while the first request is on its way is dropped
    if (reply.success()) {
        PanelPopup1BtnConfirm::ShowPopup("상품 지급 완료", "서신에서 보상을 확인하세요.");
        co_return;
    }
    // The publisher's own answer says more than the server's.
    // "result" is a text when the server has refused the coupon
    const json::value* const told = reply.body().Find("result");
    // Anything but an object becomes an empty one, so that each Get below falls back to its
    // default: the title to the fixed failure text, the message to the server's error type, or to
    // the unknown-error text when that is empty.
    const JsonObject result = told && told->is_object() ? JsonObject(*told) : JsonObject();
    const std::string title = result.Get("resultCode", "쿠폰 입력 실패");
    const std::string error = reply && !reply.errorType().empty() ? reply.errorType() : "알 수 없는 에러";
    PanelPopup1BtnConfirm::ShowPopup({"{0}", title}, {"{0}", result.Get("resultMessage", error)});
}

void PanelPopupCoupon::UseCoupon() {
    const engine::TextInput* const field = FieldOf(*this);
    // An empty field sends nothing. Neither this nor Redeem closes the popup, so another code can
    // be typed afterwards.
    if (field && !field->value().empty()) StartRoutine(Redeem(field->value()));
}
