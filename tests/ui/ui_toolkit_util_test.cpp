/*
 * Checks the helpers that work out which area an object covers, how deep a panel lies and where a
 * thing of the scene appears on the UI. The objects come from short XML texts, so the expected
 * numbers can be worked out from the positions and sizes beside them. Rectangles are given as
 * left, bottom, width and height.
 */
#include "ui/ui_toolkit_util.h"

#include <gtest/gtest.h>

#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/objects/template.h"
#include "support/test_application.h"

using namespace Wendrake::UIToolkitUtil;
using engine::Rect;

TEST(UIToolkitUtil, MeasuresWhatAnObjectCovers) {
    TestApplication app;
    const auto screen = app.templates().Read(R"(
        <object name="screen">
            <object name="wide" position="10,20"><Widget size="200,100"/><BoxCollider size="50,50"/></object>
            <object name="touchable" active="false"><Widget size="20,10"/><BoxCollider size="50,50"/></object>
            <object name="nothing"/>
        </object>)",
                                             "test");
    const auto bounds = [&](const char* name) {
        return CalculateRelativeSelfWidgetBounds(screen.get(), screen->Find(name));
    };
    // The widget counts and not the smaller collider: around the middle at 10,20 it begins at 10 -
    // 100 = -90 and 20 - 50 = -30.
    EXPECT_EQ(bounds("wide"), Rect(-90, -30, 200, 100));
    // For an inactive object the collider is measured instead of the widget, so 50 by 50 and not
    // 20 by 10.
    EXPECT_EQ(bounds("touchable"), Rect(-25, -25, 50, 50));
    EXPECT_EQ(bounds("nothing"), Rect());
    // Find has no such object to give, and the result is an empty rectangle, not a crash.
    EXPECT_EQ(bounds("missing"), Rect());
}

TEST(UIToolkitUtil, FindsTheFrontmostPanel) {
    TestApplication app;
    const auto popup = app.templates().Read(R"(
        <object>
            <object name="popup"><Panel depth="5"/><object active="false"><Panel depth="12"/></object></object>
            <object name="behind"><Panel depth="-5"/></object>
            <object name="holder"><object><Panel depth="3"/></object></object>
        </object>)",
                                            "test");
    // The deepest panel wins, 12 over the object's own 5, even though it sits on an inactive
    // child.
    EXPECT_EQ(CalculateNextPanelDepth(popup->Find("popup")), 12);
    // A negative depth gives 0. So does the holder below, which has no panel of its own; the 3 of
    // its child doesn't count there.
    EXPECT_EQ(CalculateNextPanelDepth(popup->Find("behind")), 0);
    EXPECT_EQ(CalculateNextPanelDepth(popup->Find("holder")), 0);
}

TEST(UIToolkitUtil, TellsWhereSomethingIsSeen) {
    TestApplication app;
    engine::Object* const root = app.stage().Instantiate(*app.templates().Load("Prefabs/UI/Root"));
    root->SetName("UI Root");
    engine::Object* const button = app.stage().Adopt(
        app.templates().Read(R"(<object position="100,50"><Widget size="40,20"/></object>)", "test"), root);
    auto* const camera = app.stage().Create("Main Camera")->Add<engine::Camera>();
    camera->object().tag = "MainCamera";
    // Half the height that the camera sees: 7.2 units of the scene fill the 720 of the screen,
    // which gives the scale of 100 used below.
    camera->SetSize(3.6f);
    engine::Object* const town = app.stage().Create("town");
    town->SetPosition(engine::Vec2{1, -2});
    town->Add<engine::BoxCollider>()->SetSize({2, 1});
    app.Step();
    EXPECT_EQ(Util::GetBoundsOnUI(button), Rect(80, 40, 40, 20));
    const Rect seen = Util::GetBoundsOnUI(town);  // 100 units of the screen are one of the scene
    // The town is 2 by 1 around 1,-2, so it begins at 0 and -2.5 in the scene, which is 0 and -250
    // on the screen.
    EXPECT_NEAR(seen.x, 0, 0.01f);
    EXPECT_NEAR(seen.y, -250, 0.01f);
    EXPECT_NEAR(seen.width, 200, 0.01f);
    EXPECT_NEAR(seen.height, 100, 0.01f);
    EXPECT_EQ(Util::GetBoundsOnUI(nullptr), Rect());

    auto* const collider = town->Get<engine::BoxCollider>();
    collider->SetSize({50, 100});
    Util::SetBoxColliderOffset(collider, 10);
    // The offset is added at the bottom: it drops from -50 to -60 and the height grows from 100 to
    // 110, while the top stays at 50.
    EXPECT_EQ(collider->Area(), Rect(-25, -60, 50, 110));
}
