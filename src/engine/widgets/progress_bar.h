// Bars that show a value from 0 to 1, can be dragged, or scroll.
#pragma once

#include "engine/widgets/action_list.h"
#include "engine/widgets/sprite.h"

namespace engine {

class ProgressBar : public Component {
public:
    static void Describe(ComponentClass& type);

    static ProgressBar* current() { return s_current; }  // the bar whose change is being told

    // The value; with steps (3: nothing, half, full) the nearest step.
    float value() const { return m_value; }
    // Calls `changed` only when the value is really another one.
    void SetValue(float value);
    ActionList changed;

    const Sprite* fill() const {
        return m_fill.get();
    }  // the picture that shows the value; none for a
       // slider with only a thumb
    int steps() const { return m_steps; }
    void SetSteps(int steps);  // less than 2: any value

protected:
    void OnAlive(bool alive) override;
    void Show();
    // The value that puts the thumb's middle at a place of the scene.
    float ValueAt(Vec2 place) const;

private:
    friend class Currently<ProgressBar>;
    using From = Sprite::FillFrom;

    bool IsUpright() const { return m_from == From::bottom || m_from == From::top; }
    bool IsReversed() const { return m_from == From::right || m_from == From::top; }
    const Widget* Track() const;  // the widget on the same object, else what shows the value
    virtual float ThumbLength(float) const { return 0; }

    static Ref<ProgressBar> s_current;
    Ref<Sprite> m_fill;
    Ref<Widget> m_thumb;
    From m_from = From::left;  // where 0 lies
    float m_value = 0;
    int m_steps = 0;
};

class Slider : public ProgressBar {
public:
    static void Describe(ComponentClass& type);

    ActionList released;  // the thumb was let go

protected:
    void OnAlive(bool alive) override;

private:
    void OnGrab(bool grabbed);
    void OnDrag();
};

// A slider whose thumb is as long as the part that is seen of something longer.
class ScrollBar : public Slider {
public:
    static void Describe(ComponentClass& type) { Slider::Describe(type); }

    void SetShownPart(float part);

private:
    float ThumbLength(float track) const override;

    float m_shownPart = 1;
};

}  // namespace engine
