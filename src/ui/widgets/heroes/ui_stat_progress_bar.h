// A bar for a stat and what is added to it or taken from it for now. It runs to new values.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UIStatProgressBar : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    static constexpr int maxed = -1;
    int max = 100;  // the value of a full bar; "MAX" when it can't grow any more

    // In half a second, or at once while the battle stands still. The callback runs when it has got there,
    // also when the next value hurries it.
    void SetData(int baseValue, int buffValue, engine::Callback<void()> onComplete = {});
    void SetDataImmediately(int baseValue, int buffValue);

    // What the value would become, beside it, until the next value.
    void SetNextData(int value);

    void OnEnabled() override { Show(); }
    void OnDisabled() override;

private:
    enum class Label { none, total, ofMax };  // "120", "120/300"
    friend bool ReadField(engine::Object&, std::string_view text, Label& label);

    void Show() const;
    void ShowLabel(int base, int buff) const;
    void Finish();

    engine::Vec2 m_target, m_shown;  // base and buff
    engine::Callback<void()> m_onComplete;
    engine::Color m_baseColor{0, 1, 86 / 255.0f};
    Label m_label = Label::total;
};
