// Something to press: changes its picture and colour with its state and calls its list when clicked.
#pragma once

#include "engine/widgets/action_list.h"
#include "engine/widgets/widget.h"

namespace engine {

class Button : public Component {
public:
    static void Describe(ComponentClass& type);

    // The button whose click is being told.
    static Button* current() { return s_current; }

    ActionList clicked;
    void Click();              // as if it had been pressed; also when it is disabled
    Callback<void()> refused;  // as long as it is set, a click does this and nothing else

    // A disabled button is in the last state and takes no clicks. It may be hidden meanwhile.
    void SetEnabled(bool enabled);
    enum class State { normal, hover, pressed, disabled };
    State state() const { return m_state; }
    void SetState(State state);

    // The button's look in each state. A state without a picture shows the normal one.
    const std::string& sprite(State state) const { return m_looks[static_cast<int>(state)].sprite; }
    void SetSprite(State state, std::string_view name);
    const Color& color(State state) const { return m_looks[static_cast<int>(state)].color; }
    void SetColor(State state, Color color);
    Widget* target() const;  // the widget that shows the state: the widget on the same object unless told
                             // otherwise

protected:
    void OnAlive(bool alive) override;
    void OnAwake(bool awake) override;

private:
    friend class Currently<Button>;
    struct Look {
        std::string sprite;
        Color color;
    };
    template <State state>
    const std::string& SpriteField() const {
        return sprite(state);
    }
    template <State state>
    void SetSpriteField(std::string_view name) {
        SetSprite(state, name);
    }
    template <State state>
    const Color& ColorField() const {
        return color(state);
    }
    template <State state>
    void SetColorField(Color color) {
        SetColor(state, color);
    }
    void OnHover(bool hovered);
    void OnPress(bool pressed);
    void OnClick();
    void ShowState();

    static Ref<Button> s_current;
    Look m_looks[4];
    Ref<Widget> m_target;
    State m_state = State::normal;
    bool m_isAlive = false, m_isHovered = false, m_isPressed = false;
};

}  // namespace engine
