// What a newcomer meets, from the title on: the lesson, the map, and the first battle of the story.
#include <gtest/gtest.h>

#include "core/client_const.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "player/my_user_data.h"
#include "player/user_save_flags.h"
#include "sample_data.h"
#include "support/battle_player.h"

namespace {

struct FirstHour : testing::Test {
    bool IsAt(std::string_view scene) const {
        return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
    }
    bool IsSeen(const std::string& path) {
        const engine::Object* const object = app.stage().Find(path);
        return object && object->IsActive();
    }

    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};

}  // namespace

TEST_F(FirstHour, LeadsThroughTheLessonIntoTheStory) {
    Util::Restart();
    ASSERT_TRUE(app.WaitUntil([&] {
        if (IsSeen("Common_popup_btn2/Bg/2btn/btn_yes")) app.Tap("2btn/btn_yes");  // the download
        return IsSeen("Title_KR/LoginUI/BtnLogin");
    }));
    app.Step(30);
    app.Tap("Title_KR/LoginUI/BtnLogin");
    ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("NationName/TextBox/text"); }));
    app.Step(10);
    app.Tap("NationName/TextBox/text");
    app.Type("Danha");
    app.Step(100);
    app.Tap("1btn/btn");

    ASSERT_TRUE(app.WaitUntil([&] { return IsAt("ScenarioMap"); }));
    BattlePlayer player(app);
    ASSERT_TRUE(player.ReadUntil([&] { return IsAt("BattleMap") && player.IsTurn(); }, 400));
    ASSERT_TRUE(player.PlayUntil([&] { return app.activeScene() != "BattleMap"; }));
    ASSERT_TRUE(player.ReadUntil([&] { return IsAt("WorldMap"); }, 400));
    EXPECT_EQ(mine.saveflags->GetSaveFlagValue(ClientConst::ProloguBattleDoneFlag), 1);
}
