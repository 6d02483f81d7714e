// The world boss from the map's menu: offerings wake it, a broken seal lets the player in, and the damage
// that it suffers counts.
#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "data/tables/shops.h"
#include "modes/played_mode.h"
#include "modes/world_boss/popup_worldboss.h"
#include "modes/world_boss/world_boss_battle.h"
#include "modes/world_boss/world_boss_panels.h"
#include "modes/world_boss/world_boss_shop.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "net/server_time.h"
#include "pvp/competition/competition_manager.h"
#include "server/commerce/shops.h"
#include "server/game_server.h"

namespace {

// Plays the world boss on its screens and through direct requests, with a server whose clock the
// tests can move. Answers are read into the shared WorldbossDataSet, from which the checks take
// phase, boss and damage. A boss has to be woken by offerings and released before a battle can
// start. The rules at the end need no server: they give the status function its own season and
// hours.
struct WorldBossTest : PlayedMode {
    // Besides waiting for the answer, it sets the client's clock to the server's and reads the
    // answer into trial. Statuses depend on both, so they can be checked right after the call.
    Reply Ask(const char* path, RequestArguments arguments = {}) {
        Reply reply;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        app.server().Visit([](World& world) { ServerTime::Set(world.Now()); });
        trial.Deserialize(reply);
        return reply;
    }
    // Moving the server's clock alone would leave the client behind. The sync that follows brings
    // over the new time and whatever has changed in the meantime.
    void PassTime(TimeSpan time) {
        app.server().Visit([&](World& world) { world.PassTime(time); });
        Ask("/worldboss/sync");
    }
    // Works only while the altar takes offerings. The release comes second, because there is no
    // seal to break before the offerings have brought the boss.
    void WakeBoss() {
        EXPECT_TRUE(Ask("/worldboss/contributeItem", {{"offering_id", 1}, {"amount", 10}}).success());
        EXPECT_TRUE(Ask("/worldboss/release").success());
    }

    WorldbossDataSet& trial = WorldbossDataSet::instance();

private:
    // Being static, it adds its route before any test runs. The route gives the season pass
    // through the server's own GiveProduct, without a purchase in the shop.
    static inline const Serves test{{"/test/buySeasonPass", [](Call& call) {
                                         json::object given;
                                         GiveProduct(call, *Rows<CashShop>()[9700041], given);
                                     }}};
};

}  // namespace

TEST_F(WorldBossTest, WakesByOfferingsAndRemembersWhatItSuffers) {
    Enter("lord");
    PopupWorldboss::Show();
    const std::string screen = "UI Root/Popup_WorldBoss/";
    ASSERT_TRUE(app.WaitUntil([&] { return trial.Season() && app.stage().Find(screen + "State/Altar"); }));
    app.Step(40);
    app.SavePicture("worldboss_altar");
    ASSERT_TRUE(Tap(screen + "State/Altar/Give"));
    app.SavePicture("worldboss_give");
    // Gives five offerings at a time until the boss is there. The limit of 20 points ends the loop
    // if it never comes, and the assertion after the loop then reports it.
    while (!trial.curInstance() && trial.curPhaseInfo()->paymentPoint < 20) {
        bool isAnswered = false;
        HttpRequest::Send("/worldboss/contributeItem", {{"offering_id", 1}, {"amount", 5}},
                          [&](const Reply& reply) {
                              trial.Deserialize(reply);
                              isAnswered = true;
                          });
        ASSERT_TRUE(app.WaitUntil([&] { return isAnswered; }));
    }
    ASSERT_TRUE(trial.curInstance());
    ASSERT_TRUE(Tap("3btn/btn_1"));
    app.Step(80);
    app.SavePicture("worldboss_sealed");
    ASSERT_TRUE(Tap(screen + "State/Altar/Open"));
    ASSERT_TRUE(app.WaitUntil([&] { return trial.curPhaseInfo()->isReleased(); }));
    app.Step(60);
    app.SavePicture("worldboss_boss");
    ASSERT_TRUE(Tap(screen + "State/Boss/Info"));
    app.SavePicture("worldboss_info");
    ASSERT_TRUE(Tap(screen + "BossInfo/Passives"));
    app.SavePicture("worldboss_passives");
    ASSERT_TRUE(Tap("UI Root/Popup_ThousandPassiveInfo/Close"));
    ASSERT_TRUE(Tap(screen + "BossInfo/Close"));
    for (const char* const tab : {"BtnReward", "BtnHelp", "BtnState"}) {
        ASSERT_TRUE(Tap(screen + "Tabs/" + tab));
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(10);
        app.SavePicture(std::string("worldboss_") + tab);
        // Only the help tab leads on to the rules of the battle. The other two are done with their
        // picture.
        if (std::string_view(tab) != "BtnHelp") continue;
        CompetitionManager::instance().SetCompetitionId(14010001);  // the battle menu asks for the season
        ASSERT_TRUE(Tap(screen + "Help/BattleInfo"));
        app.SavePicture("worldboss_rules");
        ASSERT_TRUE(Tap("UI Root/CompetitionBattleInfo/Tabs/Btn_Rule"));
        app.SavePicture("worldboss_rules_table");
        EXPECT_EQ(app.Get("UI Root/CompetitionBattleInfo/Rule/Scroll View/Grid").childCount(), 2)
            << "the cost and no steps back, but no turns of the competition";
        ASSERT_TRUE(Tap("UI Root/CompetitionBattleInfo/Close"));
    }

    ASSERT_TRUE(Tap(screen + "State/Boss/GoBattle"));
    ASSERT_TRUE(Tap("2btn/btn_yes"));
    ASSERT_TRUE(March());
    const std::string nextReward = "Battle_WorldBossState/Reward", skip = "EventRemoteControl_new/Menu";
    ASSERT_TRUE(
        app.WaitUntil([&] { return app.stage().Find(skip) && WorldBossBattleController::hasInstance(); }));
    app.Step(30);
    app.SavePicture("worldboss_speech");
    EXPECT_FALSE(app.stage().Find(nextReward)) << "the story's switches stand there";
    BattlePlayer battle(app);
    ASSERT_TRUE(battle.ReadUntil(battle.IsTurn, 200));
    EXPECT_TRUE(app.stage().Find(nextReward));
    ASSERT_TRUE(WorldBossBattleController::hasInstance());
    const WorldBossBattleController& boss = WorldBossBattleController::instance();
    ASSERT_TRUE(battle.PlayUntil([&] { return boss.GetDeltaRes() > 0; }, 300));
    app.Step(60);
    app.SavePicture("worldboss_battle");
    // The boss leaves after a while, or stays until the turns have run out.
    const char* const outOfTurns = "Common_popup_btn2/Bg/1btn/btn";
    ASSERT_TRUE(battle.PlayUntil(
        [&] { return runningBattle.isEndBattle || app.stage().Find(std::string("UI Root/") + outOfTurns); },
        2000));
    // The notice about the turns stands there only in the second case. A battle that has ended by
    // itself goes straight on to its result.
    if (!runningBattle.isEndBattle) ASSERT_TRUE(Tap(std::string("UI Root/") + outOfTurns));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Finish_WorldBoss"); }));
    app.Step(200);
    app.SavePicture("worldboss_result");
    // Read while the battle's scene still stands, for the comparison with what the server tells on
    // the world map.
    const int damage = boss.GetDeltaRes();
    ASSERT_TRUE(TapUntilIn("WorldMap", "Finish_WorldBoss/BottomMenu/BtnClose"));
    bool isTold = false;
    HttpRequest::Send("/worldboss/sync", {},
                      [&](const Reply& reply) { trial.Deserialize(reply), isTold = true; });
    ASSERT_TRUE(app.WaitUntil([&] { return isTold; }));
    EXPECT_EQ(trial.curPhaseInfo()->maxDamage, static_cast<std::uint64_t>(damage));
    // curHp counts upwards: it holds the damage that the boss has suffered, not the HP that it has
    // left. After a single battle it therefore equals the player's best damage.
    EXPECT_EQ(trial.curInstance()->curHp, static_cast<std::uint64_t>(damage));
}

// Phases follow each other by themselves, for as long as the season has room for a whole one.
TEST_F(WorldBossTest, AFallenBossesRewardWaitsWhileTheNextPhaseBegins) {
    using enum Worldboss::SeasonStatus;
    // Without arguments the status comes from the shared data and the current time, so it is right
    // only after Ask or PassTime has refreshed them.
    const auto status = [] { return Worldboss::WorldBossUtil::getSeasonStatus(); };
    Enter("lord");
    Ask("/test/buySeasonPass");
    Ask("/seasonpass/getInfo");
    WakeBoss();
    const auto fight = [&](int phase) {
        EXPECT_TRUE(Ask("/worldboss/start", {{"phase", phase}}).success());
        return Ask("/worldboss/end", {{"phase", phase}, {"damage", 60000}, {"data", std::string("{}")}});
    };
    const int tickets = trial.curPhaseInfo()->participationCount;
    // The count of tickets stays the same after the first two battles and is one lower after the
    // third. Together the three bring 180000 damage, which is enough to complete the boss.
    for (const int paid : {0, 0, 1}) {  // the pass brings two free battles
        fight(0);
        EXPECT_EQ(trial.curPhaseInfo()->participationCount, tickets - paid);
    }
    ASSERT_TRUE(trial.curInstance()->isComplete());

    // The times add up: the new phase still waits after 24.5 hours and takes offerings after 25.5.
    // Another 23 days leave no room for a whole phase.
    PassTime(TimeSpan::FromHours(24.5));
    EXPECT_EQ(status(), WaitContribution);
    PopupWorldboss::Show();
    const std::string screen = "UI Root/Popup_WorldBoss/";
    ASSERT_TRUE(Tap(screen + "Tabs/BtnHistory"));
    app.SavePicture("worldboss_history");
    auto* const row = app.Get(screen + "History").GetInChildren<WorldBossHistoryListItem>();
    ASSERT_TRUE(row);
    app.Tap(*row->object().Find("Receive"));
    // Phase 0 is asked for by its number, because the current phase is already the next one.
    EXPECT_TRUE(app.WaitUntil([&] { return trial.GetPhaseInfo(0)->rewardReceived; }));

    PassTime(TimeSpan::FromHours(1));
    EXPECT_EQ(status(), Contribution);
    PassTime(TimeSpan::FromDays(23));
    EXPECT_EQ(status(), WaitSeasonOff);
    EXPECT_EQ(trial.GetInstanceList().size(), 12U);

    // Whoever leaves a battle before its damage is saved is told at the next login.
    PassTime(TimeSpan::FromDays(6));
    WakeBoss();
    EXPECT_TRUE(Ask("/worldboss/start", {{"phase", 0}}).success());
    // Asks twice on purpose: the battle was left without any saved damage, and the second login
    // must not send the mail again, so exactly one is counted below.
    for (int login = 0; login < 2; ++login)
        EXPECT_EQ(Ask("/worldboss/getSavedDamage").body().Get("damage", 0), 0);
    app.server().Visit([](World& world) {
        const auto isAboutTicket = [](const auto& mail) {
            return JsonObject(mail.second).Get("title", "") == "Pelbow의 시련";
        };
        EXPECT_EQ(std::ranges::count_if(world.Of(Mine().info->uid)["_mails"], isAboutTicket), 1);
    });

    // A battle that outlasts its season brings no damage to the next one's boss.
    EXPECT_TRUE(Ask("/worldboss/start", {{"phase", 0}}).success());
    // This time damage has been saved, yet after 31 days it is neither offered at login nor
    // accepted at the end of the battle, and the new phase still has a maxDamage of 0.
    Ask("/worldboss/saveDamage", {{"damage", 100}});
    PassTime(TimeSpan::FromDays(31));
    EXPECT_EQ(Ask("/worldboss/getSavedDamage").body().Get("damage", 0), 0);
    const RequestArguments end{{"phase", 0}, {"damage", 100}, {"data", std::string("{}")}};
    EXPECT_EQ(Ask("/worldboss/end", end).errorType(), "pvpScheduleChanged");
    EXPECT_EQ(trial.curPhaseInfo()->maxDamage, 0U);
}

TEST(WorldBossRules, PlayersWithoutAChosenFaceAreRankedWithTheirLords) {
    // The first player has no face, so reading the entry puts the kingUnit 5 in its place. The
    // second keeps the chosen 6, although a kingUnit is given too.
    const json::value told = ParseJson(R"({"ranklist":[{"faceUnitId":0,"kingUnit":5},
                                                       {"faceUnitId":6,"kingUnit":5}]})");
    std::vector<WorldBossRanking::Entry> ranks;
    JsonObject(told).Read("ranklist", ranks);
    ASSERT_EQ(ranks.size(), 2U);
    EXPECT_EQ(ranks[0].faceUnitId, 5);
    EXPECT_EQ(ranks[1].faceUnitId, 6);
}

TEST(WorldBossRules, AStatusFollowsThePhase) {
    using enum Worldboss::SeasonStatus;
    const SampleData data;
    const DateTime start = *DateTime::Make(2026, 5, 1);
    const auto hour = [&](double hours) { return start + TimeSpan::FromHours(hours); };
    WorldBossServerSeason season;
    season.seasonId = 1;
    season.startDate = start;
    season.offDate = hour(500);
    season.endDate = hour(600);
    WorldBossContribution altar;
    altar.startDate = hour(1);
    altar.completeDate = hour(2);
    WorldBossInstance boss;
    boss.startDate = hour(3);
    boss.endDate = hour(4);
    // The time is passed in, so the result depends neither on the clock nor on the shared data
    // set.
    const auto status = [&](double hours) {
        return Worldboss::WorldBossUtil::getSeasonStatus(&season, &altar, &boss, hour(hours));
    };
    EXPECT_EQ(status(0.5), WaitContribution);
    // Each span includes its first moment and excludes its last: at hour 1 the altar is already
    // open, at hour 2 it is complete, and at hour 4 the boss is gone.
    EXPECT_EQ(status(1), Contribution);
    EXPECT_EQ(status(2), WaitInstance);
    EXPECT_EQ(status(3), Instance);
    EXPECT_EQ(status(4), None);
    EXPECT_EQ(status(500), SeasonOff);
    // One hour before the season is off, with neither altar nor boss, nothing more is to come but
    // its end.
    EXPECT_EQ(Worldboss::WorldBossUtil::getSeasonStatus(&season, nullptr, nullptr, hour(499)), WaitSeasonOff);
    // 3903 seconds are one hour, five minutes and three seconds, with minutes and seconds padded
    // to two digits. Below a minute the bare seconds remain.
    EXPECT_EQ(Worldboss::WorldBossUtil::GetClockText(TimeSpan::FromSeconds(3903)), "1:05:03");
    EXPECT_EQ(Worldboss::WorldBossUtil::GetClockText(TimeSpan::FromSeconds(42)), "42");
}
