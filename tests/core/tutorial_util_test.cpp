/*
 * Checks which script name belongs to a tutorial mode, and that the mode None is refused with an
 * exception that names it.
 */
#include "core/tutorial_util.h"

#include <gtest/gtest.h>

TEST(TutorialUtil, ScriptOfEachMode) {
    using namespace TutorialUtil;
    EXPECT_STREQ(GetTutoCheckScriptName(TutorialType::WorldMap), "Lobby");
    EXPECT_STREQ(GetTutoCheckScriptName(TutorialType::GuildWar2), "GuildWar2");
    try {
        RunTutorialCheckingScript(TutorialType::None);
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "Not proper TutorialType input. value: None");
    }
}
