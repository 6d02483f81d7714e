/*
 * Runs the battle clock against a set time and reads what the player would see. Clock builds a UI
 * with a BattleTimer and its label, and Wait lets time pass by stepping the app. The first case
 * follows a countdown through its alarm, its end and a new start. The second adds a competition
 * between two players, whose profile shows names, turn and time gauges, and checks how waiting for
 * the opponent halts the countdown. Both work on global battle state, which has to be put back
 * afterwards.
 */
#include "battle/battle_timer.h"

#include <gtest/gtest.h>

#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "engine/widgets/progress_bar.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/competition_profile.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "support/known_player.h"
#include "ui/construction.h"

namespace {

// The time is set before the timer exists, so deadlines can be given relative to a known noon. The
// destructor clears runningMatch and runningBattle, which are global and would otherwise carry a
// competition over into later tests.
struct Clock : KnownPlayer {
    Clock() {
        SetTime("2020-03-01 12:00:00");
        app.MakeUIRoot();
        app.Step();
        engine::Object& object = *Util::GetUIRoot()->AddChild(app.templates().Read(R"(
            <object name="BattleTimer"><BattleTimer timeLabel="Time"/>
                <use template="Prefabs/UI/Text" name="Time"/></object>)",
                                                                                   "test"));
        timer = object.Get<BattleTimer>();
    }
    ~Clock() {
        runningMatch = {};
        runningBattle = {};
    }
    std::string Text() { return app.Get("BattleTimer/Time").Get<engine::Label>()->text(); }
    // Fifty steps make a second, so Wait(0.2) is 10 steps. The cast cuts off any part of a step.
    void Wait(double seconds) { app.Step(static_cast<int>(seconds * 50)); }
    BattleTimer* timer;
};

}  // namespace

TEST(BattleTimer, RingsAndEnds) {
    Clock clock;
    // From 12:00:00 to 13:05:09 is 1:05:09, but the label has room for minutes and seconds only,
    // so the hour is dropped.
    clock.timer->StartTimer(*DateTime::Parse("2020-03-01 13:05:09"), true);
    clock.Wait(0.2);
    EXPECT_EQ(clock.Text(), "05:09");
    int rings = 0, ends = 0;
    // The alarm is called again and again while 2 seconds are left, about ten times in that
    // second, and not just once. Handlers therefore have to cope with repeated calls.
    clock.timer->AddAlarm(2, [&](int left) { rings += left == 2; });
    clock.timer->OnTimeOver = [&] { ++ends; };
    // With false as the second argument the alarm and the handler set above survive the start; the
    // later start with true drops the handler.
    clock.timer->StartTimer(ServerTime::Now() + TimeSpan::FromSeconds(3.5), false);
    clock.Wait(1);
    EXPECT_EQ(rings, 0);
    clock.Wait(2);
    EXPECT_NEAR(rings, 10, 1);
    clock.Wait(1);
    EXPECT_EQ(clock.Text(), "00:00");
    EXPECT_EQ(ends, 0) << "the clock leaves a second of grace";
    // This takes the clock to 2.5 seconds past its end, beyond the grace, and the handler must
    // have run exactly once.
    clock.Wait(2);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(clock.timer->timeOver());
    clock.timer->StartTimer(ServerTime::Now() + TimeSpan::FromSeconds(1), true);
    clock.Wait(3);
    EXPECT_EQ(ends, 1) << "a new start forgets the handler";
    clock.timer->StopTimer();
    // Coming back to the app after StopTimer must not bring the old deadline back to life.
    clock.timer->OnApplicationPause(false);
    EXPECT_EQ(clock.Text(), "00:00") << "no time is set";
}

TEST(BattleTimer, ShowsBothPlayersOfACompetition) {
    Clock clock;
    clock.Take(R"({"user":{"user_id":7}})");
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Annihilation);
    runningMatch.hostUid = 7;
    runningMatch.opponentUid = 8;
    // The player, 7, is on the right and the opponent, 8, on the left. The profile goes by camp:
    // its Player part shows the left side and its Enermy part the right one, so the player's own
    // name and gauge appear under Enermy.
    runningMatch.camps = {{7, EnumData::CampLocation::Right}, {8, EnumData::CampLocation::Left}};
    runningMatch.nationNames = {{7, "단하"}, {8, "청류"}};
    runningBattle.currentTurnOwner = Zorvik::UnitSide::OWN;
    runningBattle.isBattleStart = runningBattle.isOrderedUnitTurn = true;
    runningBattle.controlStatus = ControlStatus::IDLE;
    // Turns are counted from 0, so 2 is shown as the third of 30.
    runningBattle.currentTurn = 2;
    runningBattle.originalTurnLimitation = 30;
    CompetitionManager::instance().seasonEndTime = ServerTime::Now() + TimeSpan::FromMinutes(2.5);
    clock.timer->StartTimer(ServerTime::Now() + TimeSpan::FromSeconds(125), true);
    clock.Wait(5);
    engine::Object& profile = clock.app.Get("CompetitionProfile");
    const auto text = [&](const std::string& path) {
        return profile.Find(path)->Get<engine::Label>()->text();
    };
    EXPECT_EQ(text("Time"), "120");
    EXPECT_EQ(text("Turn"), "3/30 턴");
    EXPECT_EQ(text("Player/PlayerName"), "청류");
    EXPECT_EQ(text("Enermy/EnermyName"), "단하");
    EXPECT_FALSE(profile.Find("Player/TimeGauge")->IsActiveSelf());
    // After 5 of 125 seconds 120 are left, and 120 / 125 = 0.96. It is the player's turn, so only
    // the gauge on the player's side is shown.
    EXPECT_NEAR(profile.Find("Enermy/TimeGauge")->Get<engine::ProgressBar>()->value(), 0.96, 0.01);
    EXPECT_TRUE(profile.Find("Enermy/TimeGauge/Select_Red")->IsActiveSelf());
    MultiplayManager::instance().OnMultiplayUserStateChanged.Raise(8, EnumData::MultiplayUserState::Offline);
    EXPECT_TRUE(profile.Find("NetworkState/Disconnect_Host")->IsActiveSelf());
    MultiplayManager::instance().OnMultiplayUserStateChanged.Raise(7, EnumData::MultiplayUserState::Online);
    EXPECT_FALSE(profile.Find("NetworkState/Disconnect_Enermy")->IsActiveSelf()) << "the player's own line";
    clock.app.SavePicture("competition_timer");
    // While the opponent is waited for, the player reads it and loses no time. The server may wait longer.
    const auto& gauge = *profile.Find("Enermy/TimeGauge")->Get<engine::ProgressBar>();
    const float part = gauge.value();
    // The countdown stands still while the wait lasts. The tolerance of 0.005 on a gauge of 125
    // seconds is about 0.6 seconds, so 9 seconds running on would be noticed.
    clock.timer->WaitForOpponent(90);
    clock.Wait(9);
    EXPECT_TRUE(MultiplayIndicator::isOn());
    EXPECT_EQ(text("Time"), "120");
    EXPECT_NEAR(gauge.value(), part, 0.005);
    // Twelve seconds into the wait the indicator has gone, although 90 was passed, and the clock
    // has lost just one second from 120.
    clock.Wait(3);
    EXPECT_FALSE(MultiplayIndicator::isOn());
    EXPECT_EQ(text("Time"), "119");
    EXPECT_NEAR(gauge.value(), part, 0.03);
    // An opponent who goes meanwhile isn't waited for any longer, even before the words are shown.
    const auto tell = [](EnumData::MultiplayUserState state) {
        MultiplayManager::instance().OnMultiplayUserStateChanged.Raise(8, state);
    };
    // The opponent was last reported offline, so he is brought back before the next wait begins.
    tell(EnumData::MultiplayUserState::Battle);
    clock.timer->WaitForOpponent();
    clock.Wait(1);
    // Hearing the same state again must not end the wait; only the change to Unstable does.
    tell(EnumData::MultiplayUserState::Battle);
    EXPECT_TRUE(clock.timer->competitionOpponentWait()) << "somebody has come to watch him";
    tell(EnumData::MultiplayUserState::Unstable);
    EXPECT_FALSE(clock.timer->competitionOpponentWait());
    // The manager is a singleton and outlives this test, so the season's end is moved out of the
    // way again.
    CompetitionManager::instance().seasonEndTime = DateTime::MaxValue;
}
