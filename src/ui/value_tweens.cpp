/*
 * Starts engine tweens whose callbacks write each value on the way into a bar, a picture, a label
 * or a scroll view. The tweens share one name, by which bars, pictures and labels stop an earlier
 * run on their object and the isPlaying functions find a running one. GaugeAnimation writes bar
 * and label from the same tween, while GaugeScaleTween gives picture and label a tween each.
 */
#include "ui/value_tweens.h"

#include "core/texts/number_util.h"
#include "engine/objects/tween.h"

using engine::EaseType;
using engine::Tween;

static constexpr const char* tweenName = "running value";

// ---- GaugeAnimation

static void Show(engine::ProgressBar& slider, UILabelLocalized* label, float value, int max) {
    // Keeps the division below from meeting a maximum of 0.
    if (max < 1) return;
    slider.SetValue(std::min(1.0f, value / static_cast<float>(max)));
    // The bar stays full beyond the maximum, but the label wraps around: with a maximum of 100, a
    // value of 100 shows "100/100" and 101 shows "0/100".
    if (label) label->SetContext({"{0}/{1}", static_cast<int>(value) % (max + 1), max});
}

void GaugeAnimation::StartAnimation(engine::ProgressBar* slider, UILabelLocalized* label,
                                    std::vector<AnimValues> moves) {
    if (!slider) return;
    Tween::StopByName(slider->object(), tweenName);
    // Three moves take 0.2 seconds each. Without moves the loop doesn't run, so the quotient goes
    // unused and the call merely stops the earlier run.
    const float time = 0.6f / static_cast<float>(moves.size());
    float delay = 0;
    for (const auto& [from, to, max] : moves) {
        // All moves are started at once and wait for their turn: exchange hands out the old delay
        // and stores the next one, so three moves begin at 0, 0.2 and 0.4 seconds.
        Tween::ValueTo(slider->object(), static_cast<float>(from), static_cast<float>(to),
                       {.name = tweenName,
                        .time = time,
                        .delay = std::exchange(delay, delay + time),
                        .onUpdate = {slider, [=, label = engine::Ref(label)](float value) {
                                         Show(*slider, label, value, max);
                                     }}});
    }
}

bool GaugeAnimation::isPlaying(const engine::ProgressBar& slider) {
    return Tween::CountByName(slider.object(), tweenName) > 0;
}

// ---- GaugeScaleTween, NumberLabelTween

static void Count(UILabelLocalized* label, int from, int to, bool doCommify, engine::TweenSettings settings) {
    if (!label) return;
    Tween::StopByName(label->object(), tweenName);
    settings.name = tweenName;
    settings.onUpdate = {label, [=](float value) {
                             // Rounds to the nearest whole number, so 99.6 already shows as 100.
                             const int number = static_cast<int>(std::lround(value));
                             label->SetKey(doCommify ? Util::Commify(number) : std::to_string(number));
                         }};
    Tween::ValueTo(label->object(), static_cast<float>(from), static_cast<float>(to), std::move(settings));
}

void GaugeScaleTween::Apply(engine::Sprite* targetUI, UILabelLocalized* label, int current, int to, int max,
                            float time) {
    // Leaves the label untouched, too, since no share can be computed without a maximum.
    if (!targetUI || max < 1) return;
    const auto share = [max](int value) { return static_cast<float>(value) / static_cast<float>(max); };
    Tween::StopByName(targetUI->object(), tweenName);
    Tween::ValueTo(targetUI->object(), share(current), share(to),
                   {.name = tweenName,
                    .time = time,
                    .easeType = EaseType::easeInSine,
                    .ignoreTimeScale = true,
                    .onUpdate = {targetUI, [=](float value) { targetUI->fillAmount = value; }}});
    // Picture and number end together but run differently: the picture starts slowly, the number
    // fast.
    Count(label, current, to, false,
          {.time = time, .easeType = EaseType::easeOutQuart, .ignoreTimeScale = true});
}

void NumberLabelTween::Apply(UILabelLocalized* label, int current, int to, float time, bool doCommify) {
    Count(label, current, to, doCommify, {.time = time, .easeType = EaseType::easeOutQuad});
}

// ---- ScrollViewMoveTween

void ScrollViewMoveTween::Apply(engine::ScrollView& scrollView, engine::Vec2 way, float time) {
    const engine::Vec2 start = scrollView.object().localPosition().xy();
    Tween::ValueTo(
        scrollView.object(), engine::Vec3(), engine::Vec3(way),
        {.name = tweenName,
         .time = time,
         .onUpdate = {&scrollView, [=, &scrollView](engine::Vec2 moved) {
                          // MoveBy takes a difference, so each step is the wanted place less the
                          // present one. With the start at 0, 100 moved and the view at 90, it
                          // moves by 10. Small errors don't add up that way.
                          scrollView.MoveBy(start + moved - scrollView.object().localPosition().xy());
                      }}});
}

bool ScrollViewMoveTween::isPlaying(const engine::ScrollView& scrollView) {
    return Tween::CountByName(scrollView.object(), tweenName) > 0;
}
