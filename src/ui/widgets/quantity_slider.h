// Lets the player choose a quantity by dragging, by steps of one, or by holding the buttons of these steps.
// "Prefabs/UI/QuantitySlider" suits any screen.
#pragma once

#include "engine/objects/callback.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/text_input.h"
#include "ui/ui_label_localized.h"

class QuantitySlider : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    struct Range {
        int min = 0, max = 1;  // min is at least 0
        int value = 0;
        int step = 1;  // players can choose its multiples, and both ends
        // The ends of the scale, if it shows more than can be chosen, such as all levels, of which some are
        // reached and others can't be paid. The ends of the choice are marked then.
        int scaleMin = min, scaleMax = max;
        int limit = max;    // where the limit mark ends; what lies beyond may need something else first
        int dragMax = max;  // what lies beyond is only reached by steps
    };
    void Set(Range range);
    int value() const { return m_range.value; }
    engine::Callback<void(int)> OnChanged;  // also called by Set

    void OnCreated() override;

private:
    void Step(int steps);
    void StepDown() { Step(-1); }
    void StepUp() { Step(1); }
    void OnDragged();
    void OnSubmitted();
    void Choose(std::int64_t value) { Settle(Clamp(value)); }
    void Settle(int value);
    void Show();
    int Clamp(std::int64_t value) const;
    float PlaceOf(int value) const;  // the value's place on the scale, from 0 to 1

    Range m_range;
    int m_settledValue = 0;       // the last value that was not dragged: drags sound higher or lower than it
    double m_lastSoundTime = -1;  // in real time

    engine::Ref<engine::Slider> m_slider;
    engine::Ref<UILabelLocalized> m_minLabel, m_maxLabel, m_valueLabel;
    engine::Ref<engine::TextInput> m_input;  // the field to type the number
    engine::Ref<engine::Object> m_minusButton, m_plusButton;
    engine::Ref<engine::Object> m_reachedMark, m_limitMark;  // bars up to the range's min and limit
};
