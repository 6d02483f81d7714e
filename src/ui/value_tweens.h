// Bars, numbers and lists that run to their new value in place of jumping there. Missing widgets are skipped.
#pragma once

#include "engine/widgets/progress_bar.h"
#include "engine/widgets/scroll_view.h"
#include "ui/ui_label_localized.h"

// Moves a bar whose maximum changes on the way, as experience goes through levels. The moves follow each
// other and take 0.6 seconds.
namespace GaugeAnimation {

struct AnimValues {
    int from, to, max;
};
// The label shows "{value}/{max}".
void StartAnimation(engine::ProgressBar* slider, UILabelLocalized* label, std::vector<AnimValues> moves);
bool isPlaying(const engine::ProgressBar& slider);

}  // namespace GaugeAnimation

// The tweens below go on while the game stands still. A new tween replaces the one before.
namespace GaugeScaleTween {

// Changes how much of a picture is seen; the label counts with it.
void Apply(engine::Sprite* targetUI, UILabelLocalized* label, int current, int to, int max, float time);

}  // namespace GaugeScaleTween

namespace NumberLabelTween {

void Apply(UILabelLocalized* label, int current, int to, float time, bool doCommify = true);

}  // namespace NumberLabelTween

namespace ScrollViewMoveTween {

void Apply(engine::ScrollView& scrollView, engine::Vec2 way, float time);
bool isPlaying(const engine::ScrollView& scrollView);

}  // namespace ScrollViewMoveTween
