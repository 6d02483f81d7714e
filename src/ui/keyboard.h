// Plays the game from a desktop's keyboard. A key taps what it stands for, so it can do what a finger could
// do there and then, and nothing else. The arrows lead from widget to widget, or over the ground of the scene
// where no window covers that, and the return key taps what they have chosen.
#pragma once

#include "ui/key_events.h"
#include "ui/key_focus.h"

// What keys can choose on a scene's ground. It hangs among the scene's widgets.
class KeyGround : public engine::Component {
public:
    virtual void Move(IntVector2 direction) = 0;
    virtual bool Aim() = 0;                   // goes to the next target in reach; false without one
    virtual void Leave() = 0;                 // the player goes on with the mouse
    virtual bool IsFree() const = 0;          // false while the keys belong to a panel beside it
    virtual void ShowKeys(bool isShown) = 0;  // tells what the keys do there
    // These tell where on the screen the tap goes; none when there is nothing to tap.
    virtual std::optional<engine::Vec2> Confirm() = 0;
    virtual std::optional<engine::Vec2> ChooseHero(int index) = 0;
    virtual std::optional<engine::Vec2> ChooseNext() = 0;
};

class Keyboard : public KeyEventListenerBase {
public:
    void OnCreated() override;
    void OnUpdate() override;

private:
    bool IsCovered(const engine::Object& text) const;
    void Press(KeyBindId action);
    void Repeat();
    bool PressButton(KeyBindId action);
    bool TapNearest(const char* name);
    engine::Routine FollowMenu(const char* name);
    void MoveSlider(float direction);
    void Move(IntVector2 direction);
    void Confirm();
    void ChooseHero(int index);
    void ChooseNext();
    void Tap(std::optional<engine::Vec2> place);
    void ShowHelp();
    void EndHelp();
    void TakeEscape();
    void FollowMouse();
    void ShowKey(const engine::Object& button);
    void HideKeys();
    KeyGround* ground() const;  // none while something covers it

    engine::Ref<KeyFocus> m_focus;       // none where there is no keyboard
    KeyBindId m_held = KeyBindId::NONE;  // the action that goes on as long as its keys are held
    double m_againAt = 0;
    bool m_isTapping = false;
    KeyBindId m_next = KeyBindId::NONE;  // pressed during a tap, and waits for its end
    bool m_isHelping = false, m_takesEscape = false;
    std::optional<engine::Vec2> m_mouse;  // where the mouse was before the tap
    std::vector<engine::Ref<engine::Object>> m_tips;
    std::int64_t m_hovered = 0;  // the id of what is under the mouse
};
