// Lets the player choose how many: by dragging, by steps of one, and by holding the buttons of these steps.
#pragma once

#include "engine/callback.h"
#include "engine/widgets/progress_bar.h"
#include "ui/ui_label_localized.h"

class QuantitySlider : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    struct Range {
        int min = 0, max = 1;  // raised to at least 0 and 1
        int value = 0;
        int step = 1;  // only its multiples, and the ends
    };
    void Set(Range range);
    int value() const { return m_range.value; }
    engine::Callback<void(int)> OnChanged;  // also told by Set

    void OnCreated() override;

private:
    void Step(int steps);
    void StepDown() { Step(-1); }
    void StepUp() { Step(1); }
    void OnDragged();
    void Choose(int value);
    void Show();
    int Clamp(int value) const;

    Range m_range;
    int m_settledValue = 0;       // the last one that was not dragged: drags sound higher or lower than it
    double m_lastSoundTime = -1;  // real time

    engine::Ref<engine::Slider> m_slider;  // runs from 0 to the greatest quantity
    engine::Ref<UILabelLocalized> m_minLabel, m_maxLabel, m_valueLabel;
    engine::Ref<engine::Object> m_minusButton, m_plusButton;
};
