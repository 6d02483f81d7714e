/*
 * Checks how completed missions are told to the player, as short notices on the overlay and as a
 * popup with rewards. The notice tests give the player two missions, complete both with one update
 * and then step the app to see which text is up. The popup test skips the player's records and
 * hands a mission and its rewards straight to the popup.
 */
#include <gtest/gtest.h>

#include "core/client_const.h"
#include "core/resource_manager.h"
#include "data/tables/missions.h"
#include "engine/objects/template.h"
#include "engine/widgets/label.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "social/missions/popup_mission_complete.h"
#include "support/known_player.h"
#include "ui/construction.h"
#include "ui/ui_components.h"

namespace {

struct MissionPopups : testing::Test {
    // Both missions share a checkType and need 20, so a single update by 20 completes the two
    // together and their notices have to queue.
    KnownPlayer player{
        {"CommonMissions",
         "name:text\tid:int\ticon:text\tcategory:int\tminRank:int\tmaxRank:int\tcheckType:int\t"
         "countVal:int\tdesc:text\tenableClassic:int\tcountry:int\n"
         "적 무찌르기\t1\tmission\t1\t1\t99\t96\t20\t적을 {0}번 물리치세요.\t1\t11111\n"
         "장수 키우기\t2\tmission\t1\t1\t99\t96\t20\t장수의 레벨을 {0}번 올리세요.\t1\t11111\n"}};
    TestApplication& app = player.app;

    MissionPopups() {
        ResourceManager::instance();
        app.MakeUIRoot();
        // Notice() searches under the overlay's root, so the overlay must exist before a test asks
        // for a text.
        Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
        app.Step();
    }
    std::string Notice() {
        const engine::Object* const notice = Util::GetOverlayUiRoot()->Find(ClientConst::NOTICE_OBJ_NAME);
        return notice ? notice->Find("BG/Text")->Get<engine::Label>()->text() : "";
    }
};

}  // namespace

TEST_F(MissionPopups, TellOfCompletedMissionsOneAfterTheOther) {
    player.Take(R"({"commonMissions":{"upserted":[{"mission_id":1},{"mission_id":2}]}})");
    UserCommonMissions& missions = *player.mine.commonMissions;
    missions.OnUpdateCommonMission(EnumData::CommonMissionCheckType::DEFEAT_ENEMY, 0, 20);
    missions.ShowNotice();
    // The second call comes while the first notice is up and must wait its turn. After 30 + 110 =
    // 140 steps the second text shows, and 140 steps later none is left.
    missions.ShowNotice();
    EXPECT_EQ(Notice(), "'적 무찌르기' 임무가 완료 되었습니다.");
    app.Step(30);
    app.SavePicture("mission_notice");
    app.Step(110);
    EXPECT_EQ(Notice(), "'장수 키우기' 임무가 완료 되었습니다.");
    app.Step(140);
    EXPECT_EQ(Notice(), "");
}

TEST_F(MissionPopups, DontCoverTheResultOfABattle) {
    engine::Object* const result = app.stage().Create("VictoryPanel");
    // While this registered panel is active, notices are held back, not dropped: once it is
    // hidden, the first appears within two steps and the second follows as usual.
    UIComponents::instance().Register(*result);
    player.Take(R"({"commonMissions":{"upserted":[{"mission_id":1},{"mission_id":2}]}})");
    UserCommonMissions& missions = *player.mine.commonMissions;
    missions.OnUpdateCommonMission(EnumData::CommonMissionCheckType::DEFEAT_ENEMY, 0, 20);
    for (int i = 0; i < 2; ++i) missions.ShowNotice();
    app.Step(5);
    EXPECT_EQ(Notice(), "");
    result->SetActive(false);
    app.Step(2);
    EXPECT_EQ(Notice(), "'적 무찌르기' 임무가 완료 되었습니다.");
    app.Step(140);
    EXPECT_EQ(Notice(), "'장수 키우기' 임무가 완료 되었습니다.");
}

TEST_F(MissionPopups, ShowWhatACompletedMissionBrings) {
    // The index is the mission's id, not its position: 1 gives the first row of the table, whose
    // {0} becomes its countVal of 20.
    const CommonMission* const mission = Rows<CommonMission>()[1];
    const auto rewards = RewardInfo::Deserialize(
        ParseJson(R"({"goods":[{"goodsType":14,"amount":500},{"goodsType":5,"amount":20}]})"));
    // The last argument of UpdateMissionUI decides the form. With false there is no description
    // and a tap near the corner closes the popup; with true the description shows and Confirm is
    // tapped.
    for (const bool byTap : {false, true}) {
        // The Ref turns false once the popup is destroyed, which the check at the end of the loop
        // relies on; a plain pointer would dangle there.
        engine::Ref<PopupMissionComplete> popup = PopupMissionComplete::Open();
        popup->UpdateMissionUI(mission, rewards, !byTap);
        bool isComplete = false;
        popup->OnComplete.Add([&] { isComplete = true; });
        app.Step(20);
        EXPECT_EQ(popup->object().Find("Center/Label")->Get<engine::Label>()->text(),
                  "적을 20번 물리치세요.");
        EXPECT_EQ(popup->object().Find("Desc")->IsActive(), !byTap);
        if (!byTap) app.SavePicture("mission_complete");
        byTap ? app.Tap({20, 20}) : app.Tap(*popup->object().Find("Confirm"));
        EXPECT_TRUE(isComplete && !popup);
    }
    auto* const popup = PopupMissionComplete::Open();
    popup->UpdateExploitRewardUI(4990003, rewards);
    app.Step(20);
    app.SavePicture("mission_exploit_reward");
}
