/*
 * Checks that MissionInfoUI fills its numbered rows with text and state marks, and clears them
 * when the list changes.
 */
#include <gtest/gtest.h>

#include "engine/objects/template.h"
#include "engine/widgets/label.h"
#include "social/missions/mission_info_ui.h"
#include "support/known_player.h"
#include "ui/construction.h"

TEST(MissionInfo, TellsEachMissionWithItsState) {
    using enum EnumData::MISSION_STATUS;
    KnownPlayer player{
        {"Missions", "id:int\tmission:int\tcount:int\tlimitTurn:int\n1\t0\t0\t15\n2\t1\t5\t0\n"}};
    auto* const missions = Util::InstantiateOn<MissionInfoUI>(
        player.app.templates().Load("Prefabs/Battle/MissionLines"), &player.app.MakeUIRoot());
    // Mission 0 isn't in the table, so its row is hidden, yet mission 2 keeps the third row
    // instead of moving up.
    missions->SetMissions({{1, Fail}, {0}, {2, Success}});
    player.app.Step();
    const auto row = [&](int i) { return missions->object().Find("MissionInfo" + std::to_string(i)); };
    EXPECT_EQ(row(1)->Find("Label")->Get<engine::Label>()->text(), "15턴 이내 전투 승리");
    EXPECT_TRUE(row(1)->Find("State/check_fail")->IsActive());
    EXPECT_FALSE(row(2)->IsActive()) << "mission 2 has no row";
    EXPECT_TRUE(row(3)->Find("State/check_success")->IsActive());
    // Row 1 now holds mission 2 without a status, and row 3 must not keep its old entry.
    missions->SetMissions({{2}});
    EXPECT_FALSE(row(1)->Find("State/check_success")->IsActive());
    EXPECT_FALSE(row(3)->IsActive());
}
