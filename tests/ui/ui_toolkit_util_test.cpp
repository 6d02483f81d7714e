#include "ui/ui_toolkit_util.h"

#include <gtest/gtest.h>

#include "engine/template.h"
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
    EXPECT_EQ(bounds("wide"), Rect(-90, -30, 200, 100));
    EXPECT_EQ(bounds("touchable"), Rect(-25, -25, 50, 50));
    EXPECT_EQ(bounds("nothing"), Rect());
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
    EXPECT_EQ(CalculateNextPanelDepth(popup->Find("popup")), 12);
    EXPECT_EQ(CalculateNextPanelDepth(popup->Find("behind")), 0);
    EXPECT_EQ(CalculateNextPanelDepth(popup->Find("holder")), 0);
}
