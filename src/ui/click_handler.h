// Small components that turn touches into actions.
#pragma once

#include "core/enum.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace Util {

// Whether a widget lies over the place that a pointer clicks. Clicks made by scripts are never covered.
bool IsClickCovered();

}  // namespace Util

// Raises events for clicks on a widget, or on an object of the world that no widget covers.
class ClickHandler : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    engine::Event<> OnClickEvent, OnDoubleClickEvent;

private:
    void OnClick() { OnClickEvent.Raise(); }
    void OnDoubleClick() { OnDoubleClickEvent.Raise(); }
    void OnPointerClick(int clicksInARow);
};

// A background that closes something when it is tapped.
class CloseCollider : public engine::Component {
public:
    CLASS_ENUM(CloseMethod, Deactivate, Destroy, SendMessage)

    static void Describe(engine::ComponentClass& type);
    static void AddTo(engine::Object& popup, engine::Object* background, CloseMethod closeMethod);

    engine::Ref<engine::Object> m_target;
    std::string m_action;  // the operation that SendMessage calls
    CloseMethod m_closeMethod = CloseMethod::Deactivate;

private:
    void OnClick();
};

// Destroys its parent when it is clicked.
class CloseMoveCapital : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void OnClick();
};

// Tells when an object gets the keyboard's input, and when it loses it.
class UISelectNotifier : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    engine::Callback<void(bool)> OnSelectCallback;

private:
    void OnSelect(bool selected) { OnSelectCallback(selected); }
};

namespace Util {

// A popup makes room for the keyboard of phones while its field is typed into.
void MakeRoomForKeyboard(engine::Object& popup, engine::Object& field);

}  // namespace Util
