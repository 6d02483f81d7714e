/*
 * Derives a state from a hover flag and a press flag and shows it as colour and picture of the
 * target widget. OnHover and OnPress go through ShowState to SetState, which alone changes the
 * widget; OnClick goes to Click, which raises the list or calls `refused` in its place. The looks
 * lie in an array indexed by State, so the order of the enum matters.
 */
#include "engine/widgets/button.h"

#include "engine/device/collider.h"
#include "engine/widgets/sprite.h"

namespace engine {

COMPONENT(Button)

Ref<Button> Button::s_current;

void Button::Describe(ComponentClass& type) {
    type.Field("click", &Button::clicked);
    type.Field("target", &Button::m_target);
    type.Field("normalSprite", &Button::SpriteField<State::normal>, &Button::SetSpriteField<State::normal>);
    type.Field("hoverSprite", &Button::SpriteField<State::hover>, &Button::SetSpriteField<State::hover>);
    type.Field("pressedSprite", &Button::SpriteField<State::pressed>,
               &Button::SetSpriteField<State::pressed>);
    type.Field("disabledSprite", &Button::SpriteField<State::disabled>,
               &Button::SetSpriteField<State::disabled>);
    type.Field("normalColor", &Button::ColorField<State::normal>, &Button::SetColorField<State::normal>);
    type.Field("hoverColor", &Button::ColorField<State::hover>, &Button::SetColorField<State::hover>);
    type.Field("pressedColor", &Button::ColorField<State::pressed>, &Button::SetColorField<State::pressed>);
    type.Field("disabledColor", &Button::ColorField<State::disabled>,
               &Button::SetColorField<State::disabled>);
    type.Operation("OnHover", &Button::OnHover);
    type.Operation("OnPress", &Button::OnPress);
    type.Operation("OnClick", &Button::OnClick);
}

void Button::SetEnabled(bool enabled) {
    Component::SetEnabled(enabled);
    // Before OnAlive the widget must keep its own colour: the disabled one, shown too early, would
    // be taken over there as the normal look. OnAlive shows the disabled state itself afterwards.
    if (!enabled && m_isAlive) SetState(State::disabled);
}

void Button::OnAlive(bool alive) {
    m_isAlive = alive;
    if (!alive) return;
    object().GetOrAdd<BoxCollider>();
    // Without a look for the normal state, the widget's present look is used.
    if (const Widget* const shown = target()) {
        Look& normal = m_looks[0];
        const auto* const picture = dynamic_cast<const Sprite*>(shown);
        if (picture && normal.sprite.empty()) normal.sprite = picture->sprite();
        // A normal colour equal to Color() counts as not set.
        if (normal.color == Color()) normal.color = shown->color();
    }
    if (!IsEnabled()) SetState(State::disabled);
}

void Button::OnAwake(bool awake) {
    m_isHovered = m_isPressed = false;
    // Waking shows the normal state, as both flags were just cleared. A button that falls asleep
    // while still enabled keeps its last state and look.
    if (awake || !IsEnabled()) SetState(awake ? State::normal : State::disabled);
}

void Button::OnHover(bool hovered) {
    m_isHovered = hovered;
    ShowState();
}
void Button::OnPress(bool pressed) {
    m_isPressed = pressed;
    ShowState();
}
void Button::ShowState() {
    // A press that leaves the button shows the normal state, yet m_isPressed stays, so coming back
    // shows the pressed one again.
    if (IsActive()) SetState(!m_isHovered ? State::normal : m_isPressed ? State::pressed : State::hover);
}

void Button::OnClick() {
    if (IsActive() && s_current != this)
        Click();  // a handler of `clicked` may send the tap to the whole
                  // object
}
void Button::Click() {
    // Handlers may click another button: current() is then that one, and this one again after it
    // returns.
    const Currently current(*this);
    if (refused) return refused();
    clicked.Raise();
}

Widget* Button::target() const { return m_target ? m_target.get() : object().Get<Widget>(); }

void Button::SetState(State state) {
    m_state = state;
    Widget* const shown = target();
    if (!shown) return;
    shown->SetColor(color(state));
    auto* const picture = dynamic_cast<Sprite*>(shown);
    // Only the picture falls back to the normal look; the colour is used as stored. Without either
    // name the widget keeps the picture it has.
    const std::string& name = sprite(state).empty() ? sprite(State::normal) : sprite(state);
    if (picture && !name.empty()) picture->SetSprite(name);
}

void Button::SetSprite(State state, std::string_view name) {
    m_looks[static_cast<int>(state)].sprite = name;
    // While the object is inactive the look is only stored, and the next SetState shows it.
    if (object().IsActive()) SetState(m_state);
}
void Button::SetColor(State state, Color color) {
    m_looks[static_cast<int>(state)].color = color;
    if (object().IsActive()) SetState(m_state);
}

}  // namespace engine
