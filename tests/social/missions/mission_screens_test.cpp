// Tests of the missions in the world map's menu and their rewards.
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/label.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "server/game_server.h"
#include "social/missions/common_mission_info.h"
#include "social/missions/panel_achievement.h"
#include "social/missions/panel_daily_common_mission.h"
#include "social/missions/panel_missions.h"
#include "ui/construction.h"
#include "world/entered_world_map.h"

namespace {

struct MissionScreens : EnteredWorldMap {
    // Sets what the server has counted for these missions, and lets the player hear of it.
    void Reach(const char* collection, std::initializer_list<int> ids, int value = 1000) {
        app.server().Visit([&](World& world) {
            for (const int id : ids)
                world.Of(player.info->uid)[collection].Change(
                    static_cast<std::uint64_t>(id))["record_value"] = value;
        });
        HttpRequest::Send("/storybook/getStorybookData", {});  // any reply brings the news
        Wait();
    }
    void Wait() {
        // The first steps let a tap's request begin, so the wait can't end on input that isn't
        // blocked yet. The steps after it let the screen take in the reply.
        app.Step(5);
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(10);
    }
    // Takes whatever app.Tap accepts, both a path and an object found by TakeButton.
    void Press(const auto& path) {
        app.Tap(path);
        Wait();
    }
    // The button that takes the reward of this mission on the screen.
    template <class Row>
    const engine::Object* TakeButton(const char* screen, int id) {
        // Rows are told apart by component type, so the same search serves missions and
        // achievements. The result is null when no row has this id, which the achievement test
        // uses to see that a row is gone.
        for (const Row* const row : app.Get(screen).GetAllInChildren<Row>())
            if (row->id() == id) return row->object().Find("BtnComplete");
        return nullptr;
    }
    std::string Text(const char* path) { return app.Get(path).Get<engine::Label>()->text(); }
    bool IsSeen(const char* path) {
        // A path that doesn't exist counts as not seen, so a misspelt path would let an
        // EXPECT_FALSE pass. Check the spelling when changing one.
        const engine::Object* const found = app.stage().Find(path);
        return found && found->IsActive();
    }
    void Picture(const char* name) {
        app.Step(20);
        app.SavePicture(name);
    }
};

constexpr const char* confirm = "Popup_MissionComplete/Confirm";

}  // namespace

TEST_F(MissionScreens, LeadFromOneEpicMissionToTheNext) {
    Enter();
    // Both missions are reached from the start, so taking the first reward leaves the second one
    // ready and the step from one to the other can be seen.
    Reach("commonMissions", {4900001, 4900002});
    Picture("map_with_missions");
    engine::Object* const board =
        Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/MainMissions"), &app.Get("UI Root"));
    Picture("missions_main");
    EXPECT_EQ(board->Find("CommonMission/1")->Get<CommonMissionInfo>()->id(), 4900001);
    EXPECT_FALSE(board->Find("Tabs/BtnScenarioMission")->IsActive()) << "mission tabs need a battle";
    PanelMissions::Show();
    Picture("missions_epic");
    // Two missions are reached but the count is still 0, because no reward has been taken.
    EXPECT_EQ(Text("PanelMissions/Count"), "0/11");
    // Mission 2 can be looked at but stays dimmed, although its own goal is reached, until the
    // reward of mission 1 is taken.
    Press("PanelMissions/Epics/Grid/2");
    EXPECT_TRUE(IsSeen("PanelMissions/Epics/Detail/Dim")) << "the mission before comes first";
    Press("PanelMissions/Epics/Grid/1");
    Press("PanelMissions/Epics/Detail/BtnComplete");
    Picture("missions_epic_reward");
    Press(confirm);
    EXPECT_TRUE((*player.commonMissions)[4900001]->AcceptedReward());
    // The board and the open panel both move on to the next mission without being opened again.
    EXPECT_EQ(board->Find("CommonMission/1")->Get<CommonMissionInfo>()->id(), 4900002);
    board->Destroy();
    EXPECT_EQ(app.Get("PanelMissions/Epics/Detail").Get<CommonMissionInfo>()->id(), 4900002);
    EXPECT_FALSE(IsSeen("PanelMissions/Epics/Detail/Dim"));
    // The eleventh mission stands alone on the second page, so its grid has an entry 1 but no 2.
    Press("PanelMissions/Epics/Page/Next");
    EXPECT_EQ(Text("PanelMissions/Epics/Page/Count"), "2/2");
    EXPECT_FALSE(IsSeen("PanelMissions/Epics/Grid/2"));
    Press("PanelMissions/List/Grid/3");
    Picture("missions_daily");
    EXPECT_EQ(Text("PanelMissions/Count"), "0/5");
}

TEST_F(MissionScreens, GiveTheDaysRewardsAndCountThem) {
    Enter();
    Reach("commonMissions", {4920001});
    PanelDailyCommonMission::Show();
    Picture("daily_missions");
    Press(*TakeButton<CommonMissionInfo>("PanelDailyCommonMission", 4920001));
    Picture("daily_missions_reward");
    Press(confirm);
    // Taking the reward of 4920001 is itself counted by mission 4920010, which brings its gauge to
    // 1 / 3.
    ASSERT_TRUE(app.WaitUntil([&] { return (*player.commonMissions)[4920010]->value == 1; }));
    app.Step(5);
    EXPECT_EQ(Text("PanelDailyCommonMission/TopMission/Gauge/Value"), "1 / 3");

    // The day ends before the player's tap: nothing is won, and nothing counted.
    Reach("commonMissions", {4920002});
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    // The button was put up before the clock moved, so it can still be tapped. A message popup
    // must come up in place of the reward.
    Press(*TakeButton<CommonMissionInfo>("PanelDailyCommonMission", 4920002));
    EXPECT_FALSE(IsSeen(confirm));
    EXPECT_TRUE(IsSeen("Common_popup_btn2"));
    app.Step(100);
    // The new day may have set the count back to 0 or left it at 1; either is right, as long as
    // the late tap added nothing.
    EXPECT_LE((*player.commonMissions)[4920010]->value, 1);
}

TEST_F(MissionScreens, ExchangeMissionsAndRewardTheScore) {
    Enter();
    Reach("commonMissions", {4910001, 4900001});
    app.server().Visit([&](World& world) { world.Of(player.info->uid).ChangeUser()["exploit"] = 20; });
    PanelAchievementCommonMission::ShowMainPanel();
    app.Step(10);
    Press("Achievement/Tabs/BtnMission");
    Picture("missions_common");
    Press("Achievement/Mission/List2/BtnUnDo");
    Picture("mission_exchange");
    // The exchange happens only after this confirmation. Mission 4910002 then leaves the player's
    // missions, 4910003 takes its place, and the second row stays filled.
    Press("Common_popup_btn2/Bg/2btn/btn_yes");
    EXPECT_FALSE((*player.commonMissions)[4910002]);
    EXPECT_TRUE((*player.commonMissions)[4910003]);
    EXPECT_TRUE(IsSeen("Achievement/Mission/List2"));
}

TEST_F(MissionScreens, ListWhatWasAchieved) {
    Enter();
    Reach("achievements", {4900003});
    PanelAchievementCommonMission::ShowMainPanel();
    Picture("achievements");
    // Read before the tap, because the gold must have risen while the reward popup is still open:
    // the tap on the row brings it, and Confirm only closes the popup.
    const int gold = player.info->gold;
    Press(*TakeButton<AchievementInfo>("Achievement", 4900003));
    EXPECT_GT(player.info->gold, gold);
    Press(confirm);
    EXPECT_FALSE(TakeButton<AchievementInfo>("Achievement", 4900003)) << "a reward that was taken is hidden";
    Press("Achievement/Achievement/CheckBox");
    Picture("achievements_all");
}
