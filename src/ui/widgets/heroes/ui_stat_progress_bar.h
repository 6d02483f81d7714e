// A bar for a stat with a temporary bonus or malus. It runs to new values.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UIStatProgressBar : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    static constexpr int maxed = -1;
    int max = 100;  // the value of a full bar; maxed shows "MAX"

    // Runs to a new value in half a second, or at once while the battle stands still. The callback runs when
    // the value is reached, also when the next call hurries it.
    void SetData(int baseValue, int buffValue, engine::Callback<void()> onComplete = {});
    void SetDataImmediately(int baseValue, int buffValue);

    // Shows the value after a change beside the present one, until the next value is set.
    void SetNextData(int value);

    void OnEnabled() override { Show(); }
    void OnDisabled() override;

private:
    enum class Label { none, total, ofMax };  // total: "120", ofMax: "120/300"
    friend bool ReadField(engine::Object&, std::string_view text, Label& label);

    void Show() const;
    void ShowLabel(int base, int buff) const;
    void Finish();

    engine::Vec2 m_target, m_shown;  // base and bonus
    engine::Callback<void()> m_onComplete;
    engine::Color m_baseColor{0, 1, 86 / 255.0f};
    Label m_label = Label::total;
};
