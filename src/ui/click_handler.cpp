/*
 * Turns clicks and keyboard focus into events, closing actions and popup movement. Components name
 * their handlers in Describe, and the handlers then raise events or act on a target object. Clicks
 * on the world pass an extra check, so that a widget above the object keeps them from it.
 */
#include "ui/click_handler.h"

#include "core/enum_field.h"
#include "core/scene_util.h"
#include "engine/device/device.h"
#include "engine/device/pointers.h"
#include "engine/objects/tween.h"
#include "ui/input_state.h"

bool Util::IsClickCovered() {
    const engine::Pointers& pointers = engine::Pointers::Current();
    // Without a current pointer the click came from a script, and nothing can cover it.
    return pointers.current() && pointers.IsOverUI();
}

void ClickHandler::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &ClickHandler::OnClick);
    type.Operation("OnDoubleClick", &ClickHandler::OnDoubleClick);
    type.Operation("OnPointerClick", &ClickHandler::OnPointerClick);
}
COMPONENT(ClickHandler)

void ClickHandler::OnPointerClick(int clicksInARow) {
    if (Util::IsClickCovered() || !Util::IsUsingMainCameraInput()) return;
    // Third and later clicks in a row raise nothing. A double click has raised OnClickEvent for
    // its first click before OnDoubleClickEvent comes.
    if (clicksInARow <= 1) {
        OnClickEvent.Raise();
    } else if (clicksInARow == 2) {
        OnDoubleClickEvent.Raise();
    }
}

void CloseCollider::Describe(engine::ComponentClass& type) {
    type.Field("target", &CloseCollider::m_target);
    type.Field("action", &CloseCollider::m_action);
    type.Field("closeMethod", &CloseCollider::m_closeMethod);
    type.Operation("OnClick", &CloseCollider::OnClick);
}
COMPONENT(CloseCollider)

void CloseCollider::AddTo(engine::Object& popup, engine::Object* background, CloseMethod closeMethod) {
    if (!background) return;
    // A background that already has a closer is pointed at the new popup instead of getting a
    // second one.
    CloseCollider* const closer = background->GetOrAdd<CloseCollider>();
    closer->m_target = &popup;
    closer->m_closeMethod = closeMethod;
}

void CloseCollider::OnClick() {
    // The target must be set, through AddTo or the described field, before the first click.
    if (!m_target) throw std::logic_error("no target for CloseCollider : " + Util::GetPath(object()));
    switch (m_closeMethod) {
        case CloseMethod::Deactivate:
            return m_target->SetActive(false);
        case CloseMethod::Destroy:
            return m_target->Destroy();
        case CloseMethod::SendMessage:
            if (!m_action.empty()) m_target->Send(m_action);
    }
}

void CloseMoveCapital::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &CloseMoveCapital::OnClick);
}
COMPONENT(CloseMoveCapital)

void CloseMoveCapital::OnClick() {
    if (engine::Object* const parent = object().parent()) parent->Destroy();
}

void UISelectNotifier::Describe(engine::ComponentClass& type) {
    type.Operation("OnSelect", &UISelectNotifier::OnSelect);
}
COMPONENT(UISelectNotifier)

void Util::MakeRoomForKeyboard(engine::Object& popup, engine::Object& field) {
    if (!engine::HasScreenKeyboard()) return;
    const auto move = [&popup](bool isTyping) {
        // The target is an absolute local position, so after typing the popup rests at 0, 0
        // wherever it stood before. It moves even while game time is stopped.
        engine::Tween::MoveTo(popup, engine::Vec2{0, isTyping ? 180.0f : 0.0f},
                              {.time = 0.3f,
                               .easeType = engine::EaseType::easeInQuad,
                               .ignoreTimeScale = true,
                               .isLocal = true});
    };
    field.GetOrAdd<UISelectNotifier>()->OnSelectCallback = {&popup, move};
}
