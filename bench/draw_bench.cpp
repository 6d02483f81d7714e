// A crowded battle: 1,000 sprites and 300 labels.
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/template.h"
#include "engine/widgets/label.h"
#include "engine/widgets/panel.h"
#include "frames.h"

namespace {

using namespace engine;

struct Crowd {
    Crowd() : app({std::filesystem::temp_directory_path(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        app.stage().Create("Camera")->Add<Camera>()->designSize = {1280, 720};
        std::vector<SpriteFrame> sheets;
        // Four textures of their own, not four frames of one, so the sprites can't all share a
        // single picture.
        for (int i = 0; i < 4; ++i) {
            sheets.push_back(
                {std::make_shared<Texture>(Pixels(256, 256, {200, 200, 200})), {0, 0, 64, 64}, {}, 1, {}});
        }
        for (int i = 0; i < 1000; ++i) {
            Object* const unit = app.stage().Create("unit");
            unit->SetLocalPosition(Place(i, 1000));
            auto* const sprite = unit->Add<SpriteRenderer>();
            // Sprites 0 to 249 take the first sheet and 750 to 999 the last. The order below is
            // the same number, so sprites with one picture also lie next to each other in the draw
            // order.
            sprite->SetSprite(sheets[static_cast<std::size_t>(i / 250)]);
            sprite->SetOrder(i / 250);
        }
        // Ten panels of 30 labels each. The labels are stored panel by panel, so label 30 is the
        // first one of the second panel; CrowdWithComingAndGoing relies on that.
        for (int i = 0; i < 10; ++i) {
            Panel* const panel = app.stage().Create("panel")->Add<Panel>();
            panel->SetDepth(i);
            for (int k = 0; k < 30; ++k) {
                Object* const object = app.stage().Create("label", &panel->object());
                object->SetLocalPosition(Place(i * 30 + k, 300));
                auto* const label = labels.emplace_back(object->Add<Label>());
                label->SetSize({120, 24});
                label->style.size = 20;
                label->style.outline = 1;
                label->SetText("병사 " + std::to_string(i * 30 + k) + " / 1,200");
            }
        }
    }
    // Spreads the objects in a grid over about 1200 x 680 units around the middle, inside the
    // camera's 1280 x 720. For 1000 objects the root of 1777 gives 42 columns, and each row lies
    // 680 * 42 / 1000 = 28.56 above the last. The last object, 999, is in row 23 at y = 316.9.
    static Vec2 Place(int index, int count) {
        const int columns = static_cast<int>(std::sqrt(count * 16 / 9));
        return {static_cast<float>(index % columns) * 1200 / static_cast<float>(columns) - 600,
                static_cast<float>(index / columns) * 680 * static_cast<float>(columns) /
                        static_cast<float>(count) -
                    340};
    }

    Application app;
    std::vector<Label*> labels;
};

void CrowdAtRest(benchmark::State& state) {
    Crowd crowd;
    MeasureFrames(state, crowd.app);
}
BENCHMARK(CrowdAtRest)->Unit(benchmark::kMillisecond)->UseManualTime();

// Effects come and go all the time: the draw order changes in every frame.
void CrowdWithComingAndGoing(benchmark::State& state) {
    Crowd crowd;
    // The effect starts in the first panel, which is neither of the two others, so the first call
    // moves it to the second panel. From then on it swaps between the second and the third.
    Object &effect = crowd.labels[0]->object(), &here = *crowd.labels[30]->object().parent(),
           &there = *crowd.labels[60]->object().parent();
    MeasureFrames(state, crowd.app, [&] { effect.SetParent(effect.parent() == &here ? &there : &here); });
}
BENCHMARK(CrowdWithComingAndGoing)->Unit(benchmark::kMillisecond)->UseManualTime();

void LoadScene(benchmark::State& state) {
    Application app({std::filesystem::temp_directory_path(), {}, nullptr});
    std::string text = "<scene>";
    // 2000 tiles in 40 rows of 50, each with 9 parts: 20,000 objects in all.
    for (int i = 0; i < 2000; ++i) {
        text +=
            "<object name='tile' position='" + std::to_string(i % 50) + "," + std::to_string(i / 50) + "'>";
        for (int k = 0; k < 9; ++k)
            text += "<object name='part'><SpriteRenderer order='" + std::to_string(k) + "'/></object>";
        text += "</object>";
    }
    text += "</scene>";
    for (auto _ : state) {
        // The time covers reading the text, handing the children of the scene element to the stage
        // as roots, and the first frame with them.
        app.stage().AdoptRoots(app.templates().Read(text, "bench")->TakeChildren());
        app.Frame();
        // Clearing the stage isn't timed, yet it must happen in each round, or the scenes would
        // add up and the frames grow slower.
        state.PauseTiming();
        app.stage().DestroyAll();
        state.ResumeTiming();
    }
}
BENCHMARK(LoadScene)->Unit(benchmark::kMillisecond);

}  // namespace
