/*
 * Draws a value and its bonus or loss as two overlaid gauges with a label, and moves them to new
 * numbers in half a second. m_target holds the numbers last asked for and m_shown those on the
 * screen; SetData tweens the second towards the first, and Finish makes them equal, redraws and
 * calls the waiting callback. A new max shows only with the next redraw, so set it before the
 * data.
 */
#include "ui/widgets/heroes/ui_stat_progress_bar.h"

#include "battle/time_controller.h"
#include "core/texts/number_util.h"
#include "engine/objects/tween.h"
#include "ui/widget_util.h"

COMPONENT(UIStatProgressBar)

bool ReadField(engine::Object&, std::string_view text, UIStatProgressBar::Label& label) {
    return engine::ReadNamed(text, {"none", "total", "ofMax"}, label);
}

void UIStatProgressBar::Describe(engine::ComponentClass& type) {
    type.Field("max", &UIStatProgressBar::max);
    type.Field("baseColor", &UIStatProgressBar::m_baseColor);
    type.Field("label", &UIStatProgressBar::m_label);
}

void UIStatProgressBar::SetData(int baseValue, int buffValue, engine::Callback<void()> onComplete) {
    // A change that still runs is completed first, so its callback is called before the next line
    // replaces it, and the new tween starts from the old target.
    Finish();
    m_onComplete = std::move(onComplete);
    // Without a running animation the bar jumps to the target. The callback stored above is then
    // called before SetData returns.
    if (!IsActive() || (TimeController::hasInstance() && TimeController::instance().paused()))
        return SetDataImmediately(baseValue, buffValue);
    Util::SetObjectVisible(object().Find("arrow"), false);
    Util::SetObjectVisible(object().Find("comingValue"), false);
    m_target = {static_cast<float>(baseValue), static_cast<float>(buffValue)};
    // Value and bonus travel as the two parts of one vector, so a single tween keeps them in step.
    engine::Tween::ValueTo(object(), engine::Vec3(m_shown), engine::Vec3(m_target),
                           {.time = 0.5f,
                            .onUpdate = {this,
                                         [this](engine::Vec2 value) {
                                             m_shown = value;
                                             Show();
                                         }},
                            .onComplete = {this, &UIStatProgressBar::Finish}});
}

void UIStatProgressBar::SetDataImmediately(int baseValue, int buffValue) {
    Util::SetObjectVisible(object().Find("arrow"), false);
    Util::SetObjectVisible(object().Find("comingValue"), false);
    // The target must be set before Finish, which copies it to the screen and stops a tween that
    // is still on its way to older numbers.
    m_target = {static_cast<float>(baseValue), static_cast<float>(buffValue)};
    Finish();
}

void UIStatProgressBar::SetNextData(int value) {
    Util::SetObjectVisible(object().Find("arrow"), true);
    Util::SetObjectVisible(object().Find("comingValue"), true);
    Util::SetUILabel(object().Find("comingValue"), Util::Commify(value));
}

void UIStatProgressBar::Finish() {
    engine::Tween::Stop({object(), "value"});
    m_shown = m_target;
    Show();
    // The callback comes last, when the final numbers are already drawn.
    engine::TakeAndCall(m_onComplete);
}
void UIStatProgressBar::OnDisabled() {
    m_onComplete = nullptr;  // the waiting code goes with the bar's screen
    Finish();
}

void UIStatProgressBar::Show() const {
    const auto [base, buff] = m_shown;
    const auto share = [this](float value) {
        // The special limit maxed gives a full bar whatever the value is; another limit of 0 or
        // less gives an empty one and avoids the division.
        return max > 0 ? value / static_cast<float>(max) : max == maxed ? 1 : 0;
    };
    // An added part lies behind the base value, a lost part takes the end of it.
    Util::SetUIGauge(object().Find("02_baseSprite"), share(std::min(base, base + buff)));
    // With a max of 200 and a base of 100, a bonus of 40 fills the front to 0.5 and the back to
    // 0.7, leaving a blue strip. A loss of 40 gives 0.3 and 0.5 with a red strip.
    Util::SetUIGauge(object().Find("01_buffSprite"), share(std::max(base, base + buff)));
    Util::SetUISpriteColor(object().Find("02_baseSprite"), m_baseColor);
    Util::SetUISpriteColor(object().Find("01_buffSprite"), buff > 0
                                                               ? engine::Color{0, 87 / 255.0f, 1}
                                                               : engine::Color{1, 38 / 255.0f, 38 / 255.0f});
    // The casts drop the fractions that a tween passes through, so the label counts in whole
    // numbers.
    ShowLabel(static_cast<int>(base), static_cast<int>(buff));
}

void UIStatProgressBar::ShowLabel(int base, int buff) const {
    const bool isOfMax = m_label == Label::ofMax;
    Util::SetObjectVisible(object().Find("progressValue"), isOfMax);
    Util::SetObjectVisible(object().Find("currentValue"), m_label == Label::total);
    if (isOfMax) {
        Util::SetUILabel(object().Find("progressValue"),
                         max == maxed ? LocalizedText("MAX")
                                      : LocalizedText("{0}/{1}", Util::Commify(base), Util::Commify(max)));
    } else {
        // This label shows the sum, coloured by the sign of the bonus: 100 with -40 reads 60 in
        // red. The label with the limit above shows the base alone.
        Util::SetUILabel(object().Find("currentValue"), {buff == 0  ? "{0}"
                                                         : buff < 0 ? "[FF2626]{0}[-]"
                                                                    : "[45D1FF]{0}[-]",
                                                         Util::Commify(base + buff)});
    }
}
