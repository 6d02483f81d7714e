// A full screen: 1,000 sprites and 300 labels. What counts is our own code; the card's work is not waited
// for.
#include "engine/drawing/camera.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/ui_root.h"
#include "frames.h"

namespace {

using namespace engine;

struct FullScreen {
    // Sprites hang on the root, and labels on their sprites' objects. The stage makes the objects;
    // labels only keeps pointers for EveryLabelChanges, which are good as long as app lives.
    FullScreen() {
        Object* const root = app.stage().Create("UI Root");
        root->Add<UIRoot>();
        for (int i = 0; i < 1000; ++i) {
            Object* const object = app.stage().Create("", root);
            // Forty columns and 25 rows around the middle: x runs from -624 to 624, y from -340 to
            // 332. Number 41 lands at -592, -312.
            object->SetLocalPosition(
                {static_cast<float>(i % 40) * 32 - 624, static_cast<float>(i / 40) * 28 - 340});
            Sprite* const sprite = object->Add<Sprite>();
            sprite->SetAtlas("TextureAtlas/UI/Base");
            sprite->SetSprite(i % 4 == 0 ? "row" : "sign_plus");
            sprite->SetSize({30, 26});
            // The first three of every ten sprites go on to get a label, which makes 300.
            if (i % 10 >= 3) continue;
            Label* const label = app.stage().Create("", object)->Add<Label>();
            label->SetSize({30, 20});
            label->style.size = 14;
            label->SetText(std::to_string(i));
            labels.push_back(label);
        }
    }
    Application app{{.dataFolder = std::filesystem::temp_directory_path(),
                     .contentFolders = {SOURCE_FOLDER "/sample"},
                     .clock = {}}};
    std::vector<Label*> labels;
};

void ScreenAtRest(benchmark::State& state) {
    FullScreen screen;
    MeasureFrames(state, screen.app);
}
BENCHMARK(ScreenAtRest)->Unit(benchmark::kMillisecond)->UseManualTime();

void EveryLabelChanges(benchmark::State& state) {
    FullScreen screen;
    int number = 0;
    MeasureFrames(state, screen.app, [&] {
        // The count runs on over the rounds, so a label's number moves by 300 each time: 1, 301,
        // 601, 901, 201. No label is given the text it already has, which could cost nothing.
        for (Label* label : screen.labels) label->SetText(std::to_string(++number % 1000));
    });
}
BENCHMARK(EveryLabelChanges)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
