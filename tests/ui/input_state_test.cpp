#include "ui/input_state.h"

#include <gtest/gtest.h>

#include "core/game_input.h"
#include "engine/pointers.h"
#include "support/test_application.h"

using namespace Util;

TEST(InputState, FollowsTheMostUrgentWish) {
    TestApplication app;
    const auto isOn = [&] {
        EXPECT_EQ(app.pointers().enabled, Wendrake::GameInput::enabled());
        return app.pointers().enabled;
    };
    AddInputQueue(InputPriority::LoadingProcess, false);
    EXPECT_FALSE(isOn());
    AddInputQueue(InputPriority::UrgentPopup, true);
    EXPECT_TRUE(isOn()) << "a question can be answered while scenes change";
    AddInputQueue(InputPriority::NetworkIndicator, false);
    EXPECT_FALSE(isOn());
    RemoveInputQueue(InputPriority::NetworkIndicator);
    RemoveInputQueue(InputPriority::UrgentPopup);
    EXPECT_FALSE(isOn());
    RemoveInputQueue(InputPriority::LoadingProcess);
    EXPECT_TRUE(isOn());
}
