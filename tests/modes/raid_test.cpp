// A raid from the map's menu: the beast is summoned, fought by taps, and remembers its wounds.
#include <gtest/gtest.h>

#include "battle/flow/ai_turns.h"
#include "battle/hud/popup_finish.h"
#include "core/battle/scene_data_pipe.h"
#include "core/game_time.h"
#include "data/tables/raids.h"
#include "engine/widgets/label.h"
#include "guild/guild_manager.h"
#include "guild/missions/guild_missions.h"
#include "modes/played_mode.h"
#include "modes/raids/guild_raid.h"
#include "modes/raids/raid_battle.h"
#include "modes/raids/raid_lobby.h"
#include "modes/raids/raid_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_raids.h"
#include "player/units/user_units.h"
#include "script/battle_script.h"
#include "script/commands/placements.h"
#include "script/event_scenario.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "social/missions/panel_achievement.h"
#include "startup/game_flow_controller.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/ui_components.h"

namespace {

// Plays raids on the lobby, deck and battle screens against a server that runs inside the test. A
// test taps a button, waits until the client's raid data show the answer, and compares them with
// numbers noted earlier. Where a whole battle would take too long, it sends the requests itself or
// edits the server's records through Visit. The raids of a single player come from raidInfos and a
// guild's from raidAwakenInfos, and both change only when answers arrive, so a wait has to stand
// between a request and the checks that depend on it.
struct RaidTest : PlayedMode {
    // Asks for type 1 afresh at each call. The result can be null before a summons, so waits for a
    // beast test the pointer before they call IsActive().
    const UserRaidInfo* Info() { return MyUserData::instance().raidInfos->GetRaidInfoByType(1).get(); }
};

}  // namespace

// A battle without its beast would be won at once, and bring nothing.
TEST_F(RaidTest, EveryBeastStandsOnItsMap) {
    // A raid is found by three keys together: type, use type and difficulty. A script without any
    // such command fails as well, because any_of is false for an empty list. EXPECT lets the loop
    // go on, so one run names the id of each raid that lacks its beast.
    for (const Raid& raid : Rows<Raid>()) {
        const EventScenes script = BattleScript::Read(raid.battleMap);
        const auto placed = EventScenario::Find<EventCmd633>(script);
        EXPECT_TRUE(std::ranges::any_of(placed, [&](const EventCmd633* boss) {
            return ToInt(boss->raidType) == raid.raidType && ToInt(boss->raidUseType) == raid.useType &&
                   ToInt(boss->raidDifficulty) == raid.difficulty;
        })) << raid.id;
    }
}

TEST_F(RaidTest, TheBeastKeepsItsWounds) {
    Enter("lord");
    RaidLobby2::Show(1);
    app.Step(40);
    app.SavePicture("raid_lobby");
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Rows/0/Buttons/Open"));
    app.SavePicture("raid_price");
    ASSERT_TRUE(Tap("2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([&] { return Info() && Info()->IsActive(); }));
    app.Step(60);
    app.SavePicture("raid_summoned");
    // Noted before the first blow, as the measure for the checks of HP below.
    const int full = Info()->MaxHp;

    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Rows/0/Buttons/Enter"));
    EXPECT_EQ(SceneDataPipe::instance().battleMode(), EnumData::BattleMode::Raid);
    app.Step(60);
    ASSERT_TRUE(March());
    BattlePlayer player(app);
    // The result is kept and asserted only after the picture is saved, so that a battle which
    // never reaches the player's turn still leaves a picture to look at.
    const bool isTurn = player.ReadUntil(player.IsTurn, 200);
    app.Step(30);
    app.SavePicture("raid_battle");
    ASSERT_TRUE(isTurn);
    ASSERT_TRUE(RaidBattleController::hasInstance());
    const RaidBattleController& boss = RaidBattleController::instance();
    EXPECT_EQ(boss.GetCurRes(EnumData::UnitResType::HP), full);
    const std::string skills = "BattleHud/Battle_RaidBossState/BtnSkills";
    // The button must be missing before the boss's tile is tapped, or finding it afterwards would
    // not prove that the selection brought it.
    EXPECT_FALSE(app.stage().Find(skills));
    player.TapTile(boss.TargetUnitData()->gridPos());
    app.Step(30);
    ASSERT_TRUE(app.stage().Find(skills)) << "the button shows the selected boss's skills";
    app.SavePicture("raid_boss_selected");
    ASSERT_TRUE(Tap(skills));
    ASSERT_TRUE(Tap("UI Root/SkillList/DescArea/BtnUseSkill"));
    ControlFlow::instance().OnCancelAction();
    ASSERT_TRUE(player.PlayUntil([&] { return boss.GetDeltaRes(EnumData::UnitResType::HP) > 0; }));
    // The delta is a positive number for wounds, and the HP at the start of the battle stays as it
    // was. With 1000 HP and a damage of 120, the current HP is 880, the delta 120 and the start
    // still 1000.
    const int damage = boss.GetDeltaRes(EnumData::UnitResType::HP);
    EXPECT_EQ(boss.GetCurRes(EnumData::UnitResType::HP), full - damage);
    EXPECT_EQ(boss.GetBattleStartRes(EnumData::UnitResType::HP), full);

    // When the beast has fallen, the same heroes can fight another at once, however tired they are.
    app.server().Visit([&](World& world) {
        // These edits touch the server's records and not the client's copies. With 1 HP left, the
        // beast falls to the damage already done. The heroes lose their energy, and a recovery
        // date far ahead keeps time from giving it back before the replay.
        auto& owner = world.Of(MyUserData::instance().info->uid);
        owner["raidInfos"].Change(1)["hp"] = 1;
        for (const auto& hero : *MyUserData::instance().units) {
            json::object& record = owner["units"].Change(hero->srl);
            record["energy"] = 0;
            record["last_recover_date"] = "2999-01-01 00:00:00";
        }
    });
    const SceneDataPipe& battle = SceneDataPipe::instance();
    // Copied by value, because battle refers to the shared pipe, whose raidSelectInfo moves on to
    // the next raid with the replay.
    const std::uint64_t first = battle.raidSelectInfo.RaidId;
    // Opens the victory panel directly, so the fight need not be played to its end. A battleSrl of
    // 0 then tells that the battle is closed, and one other than 0 further down that the replay
    // has opened another.
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    ASSERT_TRUE(app.WaitUntil([&] { return battle.battleSrl == 0; }));
    app.Step(90);
    app.SavePicture("raid_won");
    EXPECT_TRUE(app.stage().Find("UI Root/VictoryPanel/Finish_Raid/Item/Scroll View/Grid/goodUI"))
        << "the provisions are told";
    // Makes sure that some of the picked heroes really lack energy. Without this the replay below
    // would say nothing about tired heroes.
    EXPECT_GT(battle.GetNeedEnergyUnitSrlsForCostOnPickedUnits().units.size(), 0U);
    ASSERT_TRUE(Tap("UI Root/VictoryPanel/Finish_Raid/BottomMenu/BtnReplay"));
    EXPECT_TRUE(
        AnswerUntil([&] { return battle.raidSelectInfo.RaidId == first + 1 && battle.battleSrl != 0; }));
}

// The missing traces cost gold, and so does a beast that comes back on the same day.
TEST_F(RaidTest, AFelledBeastComesBackAndIsClearedAtOnce) {
    Enter("lord");
    // Hands the edit the server's record of the player. The uid is read when the helper is called,
    // so Enter must have come first.
    const auto change = [&](const std::function<void(Holder&)>& edit) {
        app.server().Visit([&](World& world) { edit(world.Of(MyUserData::instance().info->uid)); });
    };
    change([](Holder& owner) { owner.ChangeUser()["trace"] = 3; });
    // The second string is built from the first, so the order within this declaration matters.
    const std::string hall = "UI Root/RaidLobby2/Normal/", row = hall + "Rows/0/Buttons/";
    const auto isThere = [&] { return Info() && Info()->IsActive(); };
    RaidLobby2::Show(1);
    ASSERT_TRUE(Tap(row + "Open"));
    ASSERT_TRUE(AnswerUntil(isThere));
    // Holds the raidId of this first summons. The requests at the end of the test send the same
    // arguments again.
    const RequestArguments which{
        {"raidType", 1}, {"useType", 0}, {"difficulty", 0}, {"raidId", Info()->RaidId}};
    RequestArguments start = which, end = which;
    start.emplace_back("units", std::string("[1100001]"));
    // Reports the beast's whole HP as the damage of one battle, so it falls without a battle on
    // the screen.
    end.emplace_back("deltaHp", Info()->MaxHp);
    // Neither request is waited for by itself. The end belongs to the battle that the start opens,
    // so they must go out in this order, and the wait for Cleard() covers both.
    HttpRequest::Send("/raid/startRaidBattle", start);
    HttpRequest::Send("/raid/endRaidBattle", end);
    ASSERT_TRUE(app.WaitUntil([&] { return Info()->Cleard(); }));

    // The first round resummons the beast, clears it at once and takes the rewards. The second
    // stops after the summons, so that a living beast is left for the Enter button after the loop.
    for (int time = 0; time < 2; ++time) {
        RaidLobby2::Show(1);
        ASSERT_TRUE(Tap(hall + "Resummon/Button"));
        ASSERT_TRUE(AnswerUntil([&] { return !Info()->Cleard(); }));
        ASSERT_TRUE(Tap(row + "Open"));
        ASSERT_TRUE(AnswerUntil(isThere));
        if (time > 0) break;
        // The lord is held by reference and follows the answers, while food and exp are copies
        // from before the clearing. The checks below compare the two.
        const UserInfo& lord = *MyUserData::instance().info;
        const int food = lord.food(), exp = lord.exp();
        ASSERT_TRUE(Tap(row + "AutoClear"));
        ASSERT_TRUE(AnswerUntil([&] { return Info()->Cleard(); }));
        EXPECT_GT(lord.food(), food);
        EXPECT_GT(lord.exp(), exp);
        app.Step(5);
        app.stage().FindComponent<RaidLobby2>()->ClosePanel();  // the rewards come all the same
        ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponents<PopupGetReward>().empty(); }));
        app.SavePicture("raid_cleared");
        // Clears the popup away before the second round goes back to the lobby's buttons.
        app.stage().FindComponent<PopupGetReward>()->ClosePanel();
    }
    ASSERT_TRUE(Tap(row + "Enter"));
    EXPECT_TRUE(app.Get("Battle_Deck").IsActive());

    // No third time on the same day.
    const auto askFor = [&](const char* path) {
        // An empty Reply counts as false, so the wait ends when the callback has filled it. An
        // answer without an errorType yields the empty string, which the checks below take for
        // success.
        Reply reply;
        HttpRequest::Send(path, which, [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply.packet().Get("errorType", "");
    };
    EXPECT_EQ(askFor("/raid/cancelSummon"), "");
    EXPECT_EQ(askFor("/raid/summon"), "1008") << "who gives up has lost the summon of this day";
    EXPECT_EQ(askFor("/raid/refreshSummon"), "1003");
    // Moves the server's clock, so the limit of the day is lifted without any edit of the raid's
    // record.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    // The order matters, since each request starts from what the one before has left: a beast is
    // summoned, then given up, then called back.
    for (const char* const path : {"/raid/summon", "/raid/cancelSummon", "/raid/refreshSummon"})
        EXPECT_EQ(askFor(path), "") << "the next day begins anew";
}

// The tiger is hurt, and wins with the player when it is healed. Two healers whom the computer leads can do
// it.
TEST_F(RaidTest, TheTigerIsHealed) {
    Enter("lord");
    RaidLobby2::Show(3);
    app.Step(40);
    app.SavePicture("raid_tiger");
    EXPECT_TRUE(app.Get("UI Root/RaidLobby2/Normal/Boss/Goal").IsActive()) << "who fights it loses the march";
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Rows/0/Buttons/Open"));
    const auto& infos = MyUserData::instance().raidInfos;
    // This beast has type 3, so Info(), which looks for type 1, cannot tell of it.
    ASSERT_TRUE(AnswerUntil([&] { return infos->GetCurrentSummonRaidType() == 3; }));
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Rows/0/Buttons/Enter"));
    app.Step(60);
    app.SavePicture("raid_tiger_deck");
    EXPECT_TRUE(app.Get("Battle_Deck/LeftBox/HealTheTiger").IsActive());
    // A pick is a hero's srl and his place. The place is the size of the list before the hero is
    // added, so 1100022 gets 0, 1100023 gets 1, and the two guards get 2 and 3. The heroes must
    // belong to the player, as the result of the search is used unchecked.
    std::vector<BattleDeck::Pick> picks;
    for (const int unitId : {1100022, 1100023, 1100001, 1100002})  // two healers, and two who guard them
        picks.push_back(
            {MyUserData::instance().units->GetUserUnitFromID(unitId)->srl, static_cast<int>(picks.size())});
    // SetPicks changes the choice and OnPicksChanged tells the open deck of it, so they belong
    // together in this order. March() is no help here, because it taps the first four heroes of
    // the list, whoever they are.
    BattleDeck::SetPicks(picks);
    BattleDeck::instance()->OnPicksChanged();
    ASSERT_TRUE(Tap("Battle_Deck/BtnGoBattle") && TapUntilIn("BattleMap", "2btn/btn_yes"));
    BattlePlayer player(app);
    ASSERT_TRUE(player.ReadUntil(player.IsTurn, 200));
    app.SavePicture("raid_tiger_battle");
    const RaidBattleController& boss = RaidBattleController::instance();
    // The tiger starts with 1 HP, and its delta grows with healing, whereas the delta of the beast
    // in TheBeastKeepsItsWounds grows with damage. In both raids a larger delta is progress.
    EXPECT_EQ(boss.GetCurRes(EnumData::UnitResType::HP), 1);
    // From here the computer leads the player's heroes too, so the test waits with ReadUntil and
    // makes no moves of its own through PlayUntil.
    AiTurns::instance().TurnOnAI();
    ASSERT_TRUE(player.ReadUntil([&] { return boss.GetDeltaRes(EnumData::UnitResType::HP) > 50; }, 1000));
    app.SavePicture("raid_tiger_healed");
    EXPECT_TRUE(player.ReadUntil([&] { return runningBattle.isEndBattle; }, 3000));
    // The end of the battle and its result are awaited one after the other, because the result
    // need not be there in the frame in which the battle ends.
    EXPECT_TRUE(app.WaitUntil(
        [] { return SceneDataPipe::instance().lastBattleResult == EnumData::BattleResult::WIN; }));
}

// Before a beast is summoned, the hall shows what it can do, and what there is to achieve.
TEST_F(RaidTest, TheHallTellsOfTheBeasts) {
    Enter("lord");
    RaidLobby2::Show(1);
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Boss/Guide"));
    app.SavePicture("raid_guide");
    ASSERT_TRUE(Tap("UI Root/RaidBossInfo/Passives"));
    app.SavePicture("raid_passives");
    EXPECT_GT(app.Get("UI Root/Popup_ThousandPassiveInfo/List/Scroll View/Grid").childCount(), 0);
    ASSERT_TRUE(Tap("UI Root/Popup_ThousandPassiveInfo/Close"));
    ASSERT_TRUE(Tap("UI Root/RaidBossInfo/Skills"));
    app.SavePicture("raid_skills");
    ASSERT_TRUE(Tap("UI Root/SkillList/DescArea/BtnUseSkill"));
    ASSERT_TRUE(Tap("UI Root/RaidBossInfo/Close"));

    constexpr int dragonSeen = 4900005;
    UserAchievements& achievements = *MyUserData::instance().achievements;
    // Reports the victory on the map by hand, so that no battle has to be fought for it. The
    // achievement then passes through two states: IsFinished() when its goal is reached, and
    // IsCleared() only after its button has been tapped.
    achievements.OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_SPECIFIC_MAP, 4000080, 1);
    CommonMissionsDistribution::CheckMissions();
    ASSERT_TRUE(app.WaitUntil([&] { return achievements[dragonSeen]->IsFinished(); }));
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Achievements"));
    app.SavePicture("raid_achievements");
    // The finished achievement is expected at the top of the list. The check of its id guards the
    // tap that follows from completing another one.
    AchievementInfo* const row = app.stage().FindComponents<AchievementInfo>().at(0);
    ASSERT_EQ(row->id(), dragonSeen);
    app.Tap(*row->object().Find("BtnComplete"));
    ASSERT_TRUE(app.WaitUntil([&] { return achievements[dragonSeen]->IsCleared(); }));
    app.Step(40);
    EXPECT_EQ(app.Get("UI Root/Popup_RaidAchievement/Tabs/BtnBlueDragon/Count").Get<engine::Label>()->text(),
              "1/2");
}

TEST_F(RaidTest, HeroesWhoHaveFoughtRecoverWhereTheyArePicked) {
    Enter("lord");
    RaidLobby2::Show(1);
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Rows/0/Buttons/Open"));
    ASSERT_TRUE(AnswerUntil([&] { return Info() && Info()->IsActive(); }));
    // Only the start of a battle is sent, never its end. That is enough to put the hero among the
    // raid's Units, which the Recover button empties again.
    HttpRequest::Send("/raid/startRaidBattle", {{"raidType", 1},
                                                {"useType", 0},
                                                {"difficulty", 0},
                                                {"raidId", Info()->RaidId},
                                                {"units", std::string("[1100001]")}});
    ASSERT_TRUE(app.WaitUntil([&] { return !Info()->Units.empty(); }));
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Normal/Rows/0/Buttons/Enter"));
    ASSERT_TRUE(Tap("Battle_Deck/BottomButtons/BtnRecover"));
    EXPECT_TRUE(AnswerUntil([&] { return Info()->Units.empty(); }));
}

TEST(RaidRules, TheNextEntryCostsMoreUpToTheLastPrice) {
    // Is not named again, but has to live as long as the test, because the prices are read from
    // the tables that it provides.
    const SampleData data;
    using enum EnumData::RaidUseType;
    EXPECT_EQ(RaidManager::GetReentCost(PERSONAL, 0), 50);
    EXPECT_EQ(RaidManager::GetReentCost(GUILD, 1), 150);
    // Nine entries lie beyond the last price, so the cost stays at 200 and does not grow further.
    EXPECT_EQ(RaidManager::GetReentCost(PERSONAL, 9), 200);
    // Has to exist before the call with ALL, or it would miss the message. The 99999 is the answer
    // to a use type that has no prices.
    const engine::LogCapture log;
    EXPECT_EQ(RaidManager::GetReentCost(ALL, 0), 99999);
    EXPECT_TRUE(log.Has("Invalid raidUseType ALL"));
}

// A guild's beast: its commander summons it with rage, everybody fights it, and it is summoned anew by
// appointment.
TEST_F(RaidTest, AGuildFightsAnAwakenedBeast) {
    // On a Monday, the computer's members have left the guild's mission to the player.
    app.server().Visit([](World& world) {
        // PassTime takes a span, so the present time is subtracted from the start of the next
        // guild week, and a minute more leads safely past the border. On a Thursday at 10:00, with
        // weeks that begin on Monday at 00:00, 86 hours and one minute pass.
        const DateTime monday = BeginOfGuildWeek(world) + TimeSpan::FromDays(7);
        world.PassTime(monday - Util::GetGMTTime(world.Now()) + TimeSpan::FromMinutes(1));
    });
    Enter("lord");
    // The lambda is a coroutine and captures nothing, so the routine never reaches back into the
    // lambda object after a pause.
    const auto learnGuild = []() -> engine::Routine { co_await GuildManager::RequestMyGuild(); };
    RaidManager::instance().StartRoutine(learnGuild());
    // An id of 0 means that the client knows of no guild. The hall of the guild's beasts is opened
    // only when this is settled.
    ASSERT_TRUE(app.WaitUntil([] { return GuildManager::myGuildId() != 0; }));
    RaidLobby2::ShowAwaken();
    ASSERT_TRUE(app.WaitUntil([] { return !MyUserData::instance().raidAwakenInfos->empty(); }));
    app.Step(40);
    app.SavePicture("raid_awaken");
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Awaken/Rows/1/Buttons/Open"));
    app.Step(20);
    app.SavePicture("raid_awaken_level");
    ASSERT_TRUE(Tap("UI Root/Popup_RaidBossLVSetting/BtnOk"));
    app.Step(20);
    ASSERT_TRUE(Tap("2btn/btn_yes"));
    // Gives the first of the guild's raids, or null as long as there is none. It is called anew
    // for each check, so it sees what the latest answer has brought.
    const auto raid = [] {
        const auto& all = *MyUserData::instance().raidAwakenInfos;
        return all.empty() ? nullptr : *all.begin();
    };
    ASSERT_TRUE(app.WaitUntil([&] { return raid() && raid()->IsActive(); }));
    EXPECT_EQ(raid()->Rage, 400);
    app.Step(40);
    app.SavePicture("raid_awaken_summoned");

    // A battle reports its whole damage each time, and the damage counts when it ends.
    const auto ask = [&](const char* path, RequestArguments arguments) {
        // Returns only after the answer has come, so the caller can check the raid on the next
        // line.
        bool isAnswered = false;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply&) { isAnswered = true; });
        EXPECT_TRUE(app.WaitUntil([&] { return isAnswered; }));
    };
    const RequestArguments which{
        {"raidType", 1}, {"useType", 1}, {"difficulty", 0}, {"raidId", raid()->RaidId}};
    RequestArguments start = which;
    start.emplace_back("units", std::string("[1100001]"));
    ask("/raid/startRaidBattle", start);
    const int full = raid()->MaxHp;
    for (const int damage : {100, 250})
        ask("/raid/saveDamage", {{"raidId", raid()->RaidId}, {"deltaHp", damage}});
    RequestArguments end = which;
    end.emplace_back("deltaHp", 250);
    ask("/raid/endRaidBattle", end);
    // The reports are totals and not parts: 100, then 250, and 250 again at the end take 250 HP
    // from the beast, not 600.
    EXPECT_EQ(raid()->Hp, full - 250);
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Awaken/Rows/1/Buttons/Score"));
    ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponents<RaidRankingListItem>().empty(); }));
    ASSERT_TRUE(Tap("UI Root/Popup_RaidRanking/Close"));

    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Awaken/Reserve"));
    app.Step(20);
    ASSERT_TRUE(Tap("UI Root/Popup_RaidBossReservation/Setup/BtnAdd"));
    ASSERT_TRUE(app.WaitUntil([] { return !MyUserData::instance().raidAwakenReserves->empty(); }));
    app.Step(40);
    app.SavePicture("raid_awaken_reserve");

    // The damage of a battle that was broken off counts at the next start. The beast's fall counts for the
    // guild's mission, for every member who has hurt it.
    start.back() = {"units", std::string("[1100002]")};
    // The units were added last, so back() replaced just the hero and left the raid's keys as they
    // were.
    ask("/raid/startRaidBattle", start);
    // No end follows this report, so the HP stays at full - 250 until the login step below applies
    // the saved damage. With a full HP of 1000, the 750 that are left fall to 0 and not to -250,
    // while the profile counts the whole 1250.
    ask("/raid/saveDamage", {{"raidId", raid()->RaidId}, {"deltaHp", full}});
    EXPECT_EQ(raid()->Hp, full - 250);
    GameFlowController::instance().DoLogic(GameFlow::NodeType::GFCheckRaidAwakenInfoApplied);
    EXPECT_TRUE(app.WaitUntil([&] { return raid()->Hp == 0; }));
    const std::uint64_t uid = MyUserData::instance().info->uid;
    json::value nation;
    HttpRequest::Send("/user/getUserNationInfo", {{"search_user_id", uid}},
                      [&](const Reply& reply) { nation = reply.body().Nested("nation_info"); });
    EXPECT_TRUE(app.WaitUntil([&] { return !nation.is_null(); }));
    EXPECT_EQ(JsonObject(JsonObject(nation).Array("raid_awaken").at(0)).Get("damage", 0), full + 250)
        << "the profile tells of it";
    // Who still fights the beast when the guild has summoned the next one gets the loot for it.
    app.server().Visit([](World& world) {
        // Gives the guild a living beast again, so that a third battle can start. The number
        // returns at the end: a beast that had taken the 250 of this battle would stand at 750.
        world.common()["raidAwakenInfos"].Change(GuildManager::myGuildId())["hp"] = 1000;
    });
    start.back() = {"units", std::string("[1100003]")};
    ask("/raid/startRaidBattle", start);
    // Counts on the server's side. The number can be returned at once because Visit has run its
    // callback by the time it returns.
    const auto countSouls = [&] {
        int souls = 0;
        app.server().Visit(
            [&](World& world) { souls = CountItems(world.Of(uid), ClientConst::RaidStuffSoulBD); });
        return souls;
    };
    const int souls = countSouls(), food = MyUserData::instance().info->food();
    app.server().Visit([&](World& world) {
        world.Of(uid)["_battle"].Change(1)["marchLevel"] = 99;
        json::object& info = world.common()["raidAwakenInfos"].Change(GuildManager::myGuildId());
        // The guild's record now belongs to the next beast, while the player's battle and the
        // arguments in end still carry the old raidId.
        info["raid_id"] = NumberOf(info, "raid_id") + 1;
    });
    ask("/raid/endRaidBattle", end);
    EXPECT_GT(countSouls(), souls);
    EXPECT_GT(MyUserData::instance().info->food(), food) << "each battle feeds the next march";
    app.server().Visit([](World& world) {
        EXPECT_EQ(NumberOf(world.common()["raidAwakenInfos"][GuildManager::myGuildId()], "hp"), 1000);
    });
    GuildManager::RequestGuildMissions();
    // The player has hurt the fallen beast in two battles, yet its fall counts once for him.
    EXPECT_TRUE(app.WaitUntil([] {
        return std::ranges::any_of(GuildMissions::thisWeek(), [](const GuildMission& mission) {
            return mission.missionId == 3 &&
                   mission.GetContributionCount(MyUserData::instance().info->uid) == 1;
        });
    }));
    // An expelled player hears why the guild's beasts are closed.
    app.server().Visit([&](World& world) { LeaveGuildForGood(world, uid); });
    // The expulsion has happened on the server alone. The client learns of it from the answer to a
    // request about the guild, and this one serves for that, whatever there is to delete.
    const auto cancel = []() -> engine::Routine { co_await RaidManager::instance().RequestDeleteReserve(0); };
    RaidManager::instance().StartRoutine(cancel());
    ASSERT_TRUE(Tap("1btn/btn"));
    EXPECT_TRUE(app.WaitUntil([] { return GuildManager::myGuildId() == 0; }));
}
