/*
 * Taps and drags over widgets and world objects and checks which object hears what, and in which
 * order. The fixture sets up a UI root and a main camera, and its helpers add objects that carry a
 * collider and an Ear. An Ear writes its object's name and the operation into one shared string,
 * so a single comparison shows receivers and order together. Widgets are chosen by depth and clip,
 * tiles through the camera.
 */
#include "engine/device/pointers.h"

#include <gtest/gtest.h>

#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"
#include "support/test_application.h"

using namespace engine;

namespace {

std::string heard;
std::string Heard() { return std::exchange(heard, {}); }

// Notes the pointer operations that its object receives.
class Ear : public Component {
public:
    static void Describe(ComponentClass& type) {
        type.Operation("OnHover", &Ear::OnHover);
        type.Operation("OnPress", &Ear::OnPress);
        type.Operation("OnClick", &Ear::OnClick);
        type.Operation("OnDoubleClick", &Ear::OnDoubleClick);
        type.Operation("OnSelect", &Ear::OnSelect);
        type.Operation("OnMouseDown", &Ear::OnMouseDown);
        type.Operation("OnMouseUpAsButton", &Ear::OnMouseUpAsButton);
        type.Operation("OnPointerClick", &Ear::OnPointerClick);
    }
    void OnHover(bool on) { Tell(on ? "hover" : "leave"); }
    void OnPress(bool on) { Tell(on ? "press" : "release"); }
    void OnClick() { Tell("click"); }
    void OnDoubleClick() { Tell("double"); }
    void OnSelect(bool on) { Tell(on ? "select" : "deselect"); }
    void OnMouseDown() { Tell("down"); }
    // Asks while the release is being delivered, so the word tells whether a widget lay under the
    // finger at that moment.
    void OnMouseUpAsButton() { Tell(Pointers::Current().IsOverUI() ? "up below a widget" : "up"); }
    void OnPointerClick(int count) { Tell("clicks" + std::to_string(count)); }

private:
    void Tell(const std::string& what) { heard += object().name() + ":" + what + " "; }
};

struct Pointing : testing::Test {
    Pointing() {
        app.stage().Create("UI Root")->Add<UIRoot>();
        // The size is half the visible height: 10 units fill 720 pixels, so one unit of the scene
        // is 72 pixels.
        app.stage().Create("Main Camera")->Add<Camera>()->SetSize(5);
        app.Get("Main Camera").tag = "MainCamera";
    }
    // Empties the shared string, so that words left by one test don't reach the next.
    ~Pointing() override { Heard(); }
    Object& AddWidget(std::string_view name, Vec2 position, int depth = 0, Object* parent = nullptr) {
        Object* const object = app.stage().Create(name, parent ? parent : &app.Get("UI Root"));
        object->SetLocalPosition(position);
        object->Add<Widget>()->SetDepth(depth);
        object->Add<BoxCollider>();
        object->Add<Ear>();
        return *object;
    }
    Object& AddTile(std::string_view name, Vec2 position) {
        Object* const object = app.stage().Create(name);
        object->SetLocalPosition(position);
        object->Add<BoxCollider>()->SetSize({1, 1});
        object->Add<Ear>();
        return *object;
    }
    // The outer id is always 1, so successive calls go on with the same finger, and each phase
    // gets a frame of its own.
    void Touch(TouchPhase phase, Vec2 pixel) {
        app.input().PushTouch(1, phase, pixel);
        app.Step();
    }
    TestApplication app;
};

}  // namespace

TEST_F(Pointing, ClicksTheWidgetInFront) {
    AddWidget("back", {0, 0}, 1);
    Object& front = AddWidget("front", {40, 0}, 2);
    app.Tap(Vec2{640, 360});
    EXPECT_EQ(Heard(), "front:hover front:press front:release front:select front:click front:leave ");
    app.Tap(Vec2{640, 360});
    // The widget is selected already, so select isn't told again, and the second quick click adds
    // double after its own click.
    EXPECT_EQ(Heard(), "front:hover front:press front:release front:click front:double front:leave ");
    app.Tap(Vec2{600, 360});
    EXPECT_EQ(Heard(),
              "back:hover back:press back:release front:deselect back:select back:click back:leave ");
    // Without an enabled collider front can't be hit, and the same pixel now finds the widget
    // behind it.
    front.Get<BoxCollider>()->SetEnabled(false);
    EXPECT_EQ(app.pointers().FindWidget({640, 360})->name(), "back");
    app.Tap(Vec2{100, 100});
    EXPECT_EQ(Heard(), "back:deselect ") << "tapped beside all";
}

TEST_F(Pointing, NoClickWhereAnotherIsReleasedOrTheFingerIsLost) {
    AddWidget("a", {0, 0});
    AddWidget("b", {200, 0});
    Touch(TouchPhase::began, {640, 360});
    Touch(TouchPhase::moved, {840, 360});
    Touch(TouchPhase::ended, {840, 360});
    // The pressed widget gets its release even though the finger has left it, but no click, and b
    // hears nothing because the press began elsewhere.
    EXPECT_EQ(Heard(), "a:hover a:press a:leave a:release ");
    Touch(TouchPhase::began, {640, 360});
    Touch(TouchPhase::canceled, {640, 360});
    EXPECT_EQ(Heard(), "a:hover a:press a:release a:leave ");
}

TEST_F(Pointing, SwitchedOffItStillDeliversTheRelease) {
    AddWidget("a", {0, 0});
    Touch(TouchPhase::began, {640, 360});
    Heard();
    app.pointers().enabled = false;
    Touch(TouchPhase::ended, {640, 360});
    // A press that was told is still closed by a release, or the widget would stay pressed. Leave
    // comes first here, while for a canceled touch it comes last.
    EXPECT_EQ(Heard(), "a:leave a:release ");
    app.Tap(Vec2{640, 360});
    EXPECT_EQ(Heard(), "");
}

TEST_F(Pointing, CollidersFollowThePanelsClip) {
    Object* const list = app.stage().Create("list", &app.Get("UI Root"));
    Panel* const panel = list->Add<Panel>();
    panel->SetDepth(3);
    panel->viewSize = {100, 100};
    panel->clips = true;
    AddWidget("row", {0, 80}, 0, list);
    AddWidget("behind", {0, 80}, 50);
    // The view is 100 high, so its clip ends 50 above the centre: 45 lies inside it and 60
    // outside.
    const Vec2 shown{640, 360 + 45}, hidden{640, 360 + 60};
    EXPECT_EQ(app.pointers().FindWidget(shown)->name(), "row") << "its panel is deeper than the other's";
    EXPECT_EQ(app.pointers().FindWidget(hidden)->name(), "behind");
    // Scrolls the list: the panel goes down by 60 and its clip up by as much, so the clip stays in
    // place on the screen while row moves from 80 to 20. The pixel 25 below the centre now hits
    // it, and 60 above is still cut off.
    list->SetLocalPosition({0, -60});
    panel->clipOffset = {0, 60};
    EXPECT_EQ(app.pointers().FindWidget({640, 360 - 25})->name(), "row");
    EXPECT_EQ(app.pointers().FindWidget(hidden)->name(), "behind");
}

TEST_F(Pointing, WorldObjectsHearPressAndReleaseOnTheSameOne) {
    AddTile("tile", {0, 0});
    AddTile("other", {2, 0});
    Touch(TouchPhase::began, {640, 360});
    Touch(TouchPhase::ended, {650, 360});
    EXPECT_EQ(Heard(), "tile:down tile:up tile:clicks1 ");
    Touch(TouchPhase::began, {640, 360});
    // 144 pixels are 2 units, so the finger is lifted over other. Neither object hears up or a
    // click.
    Touch(TouchPhase::ended, {640 + 144, 360});
    EXPECT_EQ(Heard(), "tile:down ");
    Camera::Main()->takesInput = false;
    app.Tap("tile");
    EXPECT_EQ(Heard(), "");
    Camera::Main()->takesInput = true;
    Camera::Main()->hidden = {"Tiles"};
    app.Get("tile").SetLayer("Tiles");
    app.Tap("tile");
    EXPECT_EQ(Heard(), "") << "what a camera doesn't show can't be touched through it";
    app.Get("tile").SetLayer("");
    // The widget keeps its collider but loses its ear: it still covers the tile, and only the tile
    // tells.
    AddWidget("button", {0, 0}).Get<Ear>()->DestroyNow();
    app.Tap("tile");
    EXPECT_EQ(Heard(), "tile:down tile:up below a widget tile:clicks2 ") << "quick ones are counted";

    // The area reaches from 1 to 3 across, so it holds other at 2, while tile ends at 0.5.
    EXPECT_EQ(BoxCollider::FindIn({1, -1, 2, 2}, {}).size(), 1u);
    EXPECT_TRUE(BoxCollider::FindIn({1, -1, 2, 2}, "Tiles").empty());
    app.Get("other").DestroyNow();
    EXPECT_TRUE(BoxCollider::FindIn({1, -1, 2, 2}, {}).empty()) << "at once";
}
