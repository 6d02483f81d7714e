// The annihilation war from its lobby: opponents are found for a ticket, one is fought on formations, and
// points won.
#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_formations.h"
#include "engine/widgets/label.h"
#include "modes/played_mode.h"
#include "player/contests/user_pvp_stats.h"
#include "player/user_info.h"
#include "pvp/annihilation/annihilation_war_decks.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/match_log.h"
#include "server/game_server.h"
#include "support/listening_platform.h"
#include "support/lord_at_home.h"

namespace {

// The war is a reference to the shared manager, so the test sees the same match and enemy as the
// screens do.
struct AnnihilationWarTest : PlayedMode {
    AnnihilationWarManager& war = AnnihilationWarManager::instance();
};

}  // namespace

TEST_F(AnnihilationWarTest, FindsOpponentsAndFightsOneOfThem) {
    Enter("lord");
    ZorvikLoadIndicator::instance().LoadScene("AnnihilationWar", false);
    const std::string lobby = "UI Root/PanelAnnihilationWarLobby/",
                      match = "UI Root/PanelAnnihilationWarMatch/";
    // The scene's name alone would be too early a sign. The lobby can be used once a war is
    // selected, input is on and the load indicator has gone.
    ASSERT_TRUE(app.WaitUntil([&] {
        return app.activeScene() == "AnnihilationWar" && war.selectedAnnihilationWarId != 0 &&
               Util::GetInputState() && !ZorvikLoadIndicator::instance().isLoading();
    }));
    app.Step(60);
    app.SavePicture("war_lobby");
    // Each button of the lobby is paired with the popup it opens. The popup is closed again before
    // the next button is tapped.
    for (const auto& [button, popup] :
         {std::pair("Player/Record", "PVPScoreDetail"), std::pair("League/RewardList", "PVPRewardList"),
          std::pair("Map/Statistics", "Popup_PVPInfo"), std::pair("Map/Rules", "CompetitionBattleInfo")}) {
        ASSERT_TRUE(Tap(lobby + button));
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(std::string("UI Root/") + popup); }));
        app.Step(20);
        app.SavePicture(std::string("war_") + popup);
        ASSERT_TRUE(Tap(std::string("UI Root/") + popup + "/Close"));
    }
    // Kept for the check after the match is found, which must have cost exactly one ticket.
    const int tickets = MyUserData::instance().info->annihilationTicket();
    ASSERT_TRUE(Tap(lobby + "Deck"));
    app.Step(40);
    app.SavePicture("war_deck");
    ASSERT_TRUE(Tap("Battle_Deck/BottomButtons/BtnFormation"));
    EXPECT_FALSE(app.stage().Find("Battle_Deck/BattleDeck_RightBox/Formation/BtnFormationInfo"));
    ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(lobby + "Match") != nullptr; }));
    // The tap is repeated within the condition, since a tap made while the lobby is busy would be
    // lost. It is held back while input is off, and the ticket count below would show if a second
    // search had been paid for.
    ASSERT_TRUE(app.WaitUntil([&] {  // the lobby asks for its news first
        if (Util::GetInputState() && app.stage().Find(lobby + "Match")) app.Tap(lobby + "Match");
        return war.matchInfo.selectedEnemy && Util::GetInputState();
    }));
    app.Step(40);
    app.SavePicture("war_match");
    ASSERT_TRUE(Tap(match + "Enemies/0/Formation"));
    app.SavePicture("war_formation");
    ASSERT_TRUE(Tap("UI Root/PVPArmyPositionInfo/CloseCenter"));
    EXPECT_EQ(MyUserData::instance().info->annihilationTicket(), tickets - 1);
    // The text is copied now, before the battle scene takes the place of the lobby and its labels.
    const std::string tier = app.Get(match + "Enemies/1/Tier").Get<engine::Label>()->text();
    // Listening must begin before the battle is started, or the calls counted below would be
    // missed.
    ListeningPlatform& platform = ListeningPlatform::Begin();
    ASSERT_TRUE(Tap(match + "Battle"));
    ASSERT_TRUE(app.WaitUntil(
        [&] { return app.activeScene() == "BattleMap" && !ZorvikLoadIndicator::instance().isLoading(); }));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/WorldBattleTitle"); }));
    app.Step(30);
    app.SavePicture("war_title");
    EXPECT_EQ(app.Get("UI Root/WorldBattleTitle/Enemy/Tier").Get<engine::Label>()->text(), tier)
        << "the title shows the tier from the list of opponents";
    // The title can show before the battle has its serial. The calls are counted only once the
    // serial is there.
    ASSERT_TRUE(app.WaitUntil([] { return SceneDataPipe::instance().battleSrl != 0; }));
    EXPECT_EQ(std::ranges::count_if(
                  platform.Heard(),
                  [](const auto& call) { return call.find(" Battle Annihilation ") != call.npos; }),
              2)
        << "the publisher hears of both sides";
    // Takes the listening platform out again after its calls are counted. The reference to it
    // isn't used beyond this point.
    Platform::SetInstance(nullptr);
    const json::value log = ParseJson(GetZtLogDataForMatch());
    // The log must hold one entry for each hero that was picked, no matter how many that were.
    EXPECT_EQ(log.at("units").as_array().size(), SceneDataPipe::instance().pickedUnitSrls.size());
    BattlePlayer battle(app);
    ASSERT_TRUE(battle.ReadUntil(battle.IsTurn, 400));
    app.SavePicture("war_battle");
    ASSERT_TRUE(Tap("BtnUnitInfo"));
    app.Step(30);
    app.SavePicture("war_units");
    EXPECT_GT(app.Get("Popup_BattleUnitInfoList/List/Scroll View/Grid").childCount(), 0);
    ASSERT_TRUE(Tap("Popup_BattleUnitInfoList/Close"));
    ASSERT_TRUE(battle.PlayUntil([] { return runningBattle.isEndBattle; }, 900));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Finish_PVP"); }));
    // Points of the latest season, or 0 while the player has no season on record.
    const auto points = [] {
        const UserPvpInfo* const season = MyUserData::instance().pvpStats->getLatest();
        return season ? season->point : 0;
    };
    // The player starts from 1000 points, so another number shows that the result has been booked.
    // A win adds the winningScore of the chosen enemy, and a defeat takes 10, which leaves 990.
    // The test accepts both, as it doesn't decide how the fight ends.
    EXPECT_TRUE(app.WaitUntil([&] { return points() != 1000; }));
    EXPECT_EQ(points(),
              SceneDataPipe::instance().isWin() ? 1000 + war.matchInfo.selectedEnemy->winningScore() : 990);
    app.Step(200);
    app.SavePicture("war_result");
    EXPECT_TRUE(TapUntilIn("AnnihilationWar", "Finish_PVP/BottomMenu/BtnClose"));
    ASSERT_TRUE(Tap(lobby + "Player/Record"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/PVPScoreDetail"); }));
    app.Step(20);
    app.SavePicture("war_score");
    ASSERT_TRUE(Tap("UI Root/PVPScoreDetail/Close"));
    ASSERT_TRUE(Tap(lobby + "Player/Face"));
    ASSERT_TRUE(Tap("UI Root/UserInfomation/TabButtons/BtnBattleMap"));
    ASSERT_TRUE(Tap("UI Root/UserInfomation/BattleInfo/TabButtons/Annihilation"));
    app.SavePicture("war_profile");
    // The one battle must show up as one row in the profile, as one win or defeat in the totals,
    // and as one entry for the map of this war. Wins and defeats are added up because either may
    // have happened.
    EXPECT_EQ(app.Get("UI Root/UserInfomation/BattleInfo/Detail/Scroll View/Grid").childCount(), 1);
    const UserPvpStats& stats = *MyUserData::instance().pvpStats;
    EXPECT_EQ(stats.pvpStat.winCount() + stats.pvpStat.loseCount(), 1);
    ASSERT_EQ(stats.pvpStatSeasonBattleMaps.size(), 1);
    EXPECT_EQ(stats.pvpStatSeasonBattleMaps[0].battleMapId, war.selectedAnnihilationWarId);
}

// Heroes of computer players can come without serials, or all with the same.
TEST_F(LordAtHome, AllHeroesOfAnOpponentCount) {
    // Builds an enemy from the given heroes in the form in which the server tells one, with the
    // heroes in units and their places, by unit id, in unit_list. The result is the power that
    // Read has worked out.
    const auto powerOf = [](json::array heroes) {
        json::array places;
        // The places must be filled before the heroes are moved into the message below, as the
        // array can't be relied on after that.
        for (const json::value& hero : heroes) places.push_back({{"u", hero.at("unit_id")}});
        const json::value told{{"units", std::move(heroes)}, {"unit_list", std::move(places)}};
        AnnihilationWarEnemy enemy;
        enemy.Read(JsonObject(told));
        return enemy.combatPower;
    };
    // One hero has no serial and the other has 0. If heroes were told apart by serial alone, one
    // would hide the other and the sum would come out too small.
    const json::value first{{"unit_id", 1100001}}, second{{"unit_id", 1100002}, {"srl", 0}};
    EXPECT_GT(powerOf({first}), 0);
    EXPECT_EQ(powerOf({first, second}), powerOf({first}) + powerOf({second}));
}

TEST_F(LordAtHome, AWarDeckOfAnEarlierVersionLosesThePlacesThatAreGone) {
    Ask("/pvp/getAnnihilationWarInfo", {});
    // Writes straight into the server's records, so the client knows nothing of this deck until it
    // asks.
    app.server().Visit([this](World& world) {
        Holder& player = world.Of(mine.info->uid);
        // Eight places, with heroes at index 1 and 7 and the rest empty. The deck read at the end
        // has five, so index 7 lies beyond it.
        json::array places(8, json::object{{"u", 0}, {"w", 0}, {"a", 0}, {"k", 0}, {"h", false}, {"idx", 0}});
        places[1].as_object()["u"] = 1100001;
        places[7].as_object()["u"] = 1100002;
        const std::string line(Rows<BattleFormation>().begin()->name);
        ServerRecords &formations = player["battleFormations"], &groups = player["unitGroups"];
        // The formation and the group are added first, because the deck refers to them by the keys
        // they get here.
        const auto formation = formations.KeyOf(formations.Add({{"formation_name", line}, {"lv", 0}}));
        const auto group = groups.KeyOf(groups.Add({{"unit_list", places}}));
        player["pvpDecks"].Add({{"war_id", 0}, {"formation_srl", formation}, {"group_srl", group}});
    });
    // Brings the planted deck to the client before Prepare looks for it.
    Ask("/pvp/getPvpInfo", {});
    TheBattle().SetBattleMode(EnumData::BattleMode::AnnihilationWar);
    // A routine needs a component to run on, so a bare object is made to carry this one.
    app.stage().Create("lobby")->Add<engine::Component>()->StartRoutine(AnnihilationWarDecks::Prepare());
    // Gives an empty list while there is no group yet, so the wait below simply goes on.
    const auto heroes = [this] {
        std::vector<int> ids;
        if (const auto group = mine.currentUserUnitGroup())
            for (const auto& entry : group->unitList) ids.push_back(entry->unitId);
        return ids;
    };
    // Both heroes are kept and close up at the front, from index 1 and 7 to 0 and 1.
    EXPECT_TRUE(app.WaitUntil([&] { return heroes() == std::vector{1100001, 1100002, 0, 0, 0}; }));
}
