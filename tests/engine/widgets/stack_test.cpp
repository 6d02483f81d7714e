/*
 * Checks that a Stack sets its widget's height from the children that are shown and places them
 * from the top down; the layout is done in a step, so each change needs one before it can be seen.
 */
#include "engine/widgets/stack.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using namespace engine;

TEST(Stack, IsAsHighAsWhatIsShown) {
    TestApplication app;
    Object* const frame = app.stage().Create("frame");
    auto* const widget = frame->Add<Widget>();
    auto* const stack = frame->Add<Stack>();
    stack->gap = 10;
    stack->top = 20;
    const auto add = [&](float height) {
        Object* const child = frame->CreateChild("child");
        child->Add<Widget>()->SetSize({100, height});
        return child;
    };
    Object *const first = add(30), *const second = add(50);
    add(1000)->SetActive(false);
    app.Step();
    // 20 + 30 + 10 + 50; the hidden child adds neither height nor gap.
    EXPECT_EQ(widget->height(), 110);
    // The upper edge is at 55. Less the top of 20 and half of 30 leaves 20, and the second child
    // follows at 35 - 30 - 10 - 25 = -30.
    EXPECT_EQ(first->localPosition().y, 20);
    EXPECT_EQ(second->localPosition().y, -30);

    stack->minHeight = 210;
    app.Step();
    // 100 remain, 50 of them above: 105 - 50 - 20 - 15 is 20 again.
    EXPECT_EQ(first->localPosition().y, 20) << "the remaining height is shared above and below";
}
