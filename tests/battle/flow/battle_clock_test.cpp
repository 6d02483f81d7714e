/*
 * Lets the time of a battle run out and checks that the battle ends by it even while the main
 * script is busy, and that the script then runs again.
 */
#include "battle/flow/battle_clock.h"

#include "battle/battle_timer.h"
#include "battle/flow/turns_battle.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"

using EnumData::BattleMode;

TEST(BattleClock, EndsWhenTheTimeIsOver) {
    TurnsBattle battle;
    battle.Add("a", {1, 1});
    battle.Add("enemy", {8, 3}, Zorvik::UnitSide::ENEMY);
    battle.Start();
    SceneDataPipe::instance().SetBattleMode(BattleMode::AnnihilationWar);
    engine::Object* const shown = battle.app.stage().Create("BattleTimer");
    shown->Add<BattleTimer>();
    battle.SetTime("2024-01-01 00:00:00");
    BattleClock::instance().SetBattleTimer(false);
    battle.app.Step(10);
    EXPECT_FALSE(runningBattle.isEndBattle);
    EXPECT_GT(runningBattle.used.battlePlayTime, 0);
    // The script that shows a dialogue meanwhile is past its check for the defeat, and runs once more.
    EventScenario::instance().main.scenes =
        XmlImporter::Read("<Event><Cmd ID='1'><Cmd ID='309'><TimeWait>5</TimeWait></Cmd></Cmd></Event>");
    // The flag is set by hand, so the script counts as busy when the clock jumps 20 minutes and 1
    // second ahead.
    runningScript.isRunningMain = true;
    battle.SetTime("2024-01-01 00:20:01");
    EXPECT_TRUE(battle.app.StepUntil([] { return runningBattle.isEndBattle; }));
    EXPECT_TRUE(runningBattle.isTimeOver);
    battle.app.Step(5);
    runningScript.isRunningMain = false;
    // The flag was lowered just before, so it can be up again only if the script has been started
    // anew.
    EXPECT_TRUE(battle.app.StepUntil([] { return runningScript.isRunningMain; }, 20));
}
