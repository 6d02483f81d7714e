// The deck with the local game server, which gives back what the deck has stored.
#include <gmock/gmock.h>

#include "battle/deck/battle_deck.h"
#include "battle/deck/deck_rules.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "heroes/energy_recovery.h"
#include "net/http_request.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/test_application.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/widgets/heroes/rune_slot_ui.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

using EnumData::BattleMode;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// Logs in to the local server and puts a single deck on an empty UI root, so most tests here need
// no scene. The tests set up the shared SceneDataPipe, press buttons of the deck and look at the
// picks or at what the server gives back.
struct DeckRequests : testing::Test {
    DeckRequests() {
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        // CLIENT_BEGINNING is set just around the login and taken away once there is a session, so
        // it holds for this player alone.
        HttpRequest::Send("/user/login", {{"authID", std::string("20002")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        ::unsetenv("CLIENT_BEGINNING");
        // The deck is instantiated on the UI root, which must exist by then.
        app.MakeUIRoot();
        deck = Util::InstantiateOnUIRoot<BattleDeck>(PrefabsLib::GetPrefab("Prefabs/Battle/BattleDeck"));
    }
    // The mode comes first, because ShowPanel builds the deck for the mode it finds.
    void Open(BattleMode mode) {
        battle.SetBattleMode(mode);
        deck->ShowPanel();
        app.Step(20);
    }
    // Waits until input is open, since a tap during a request would be lost. The path is relative
    // to the deck and must exist, as the result of Find is used without a test.
    void Press(const char* path) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap(*deck->object().Find(path));
    }
    // Looks through all labels on the stage and not just the deck's, because messages can appear
    // outside of it. The text must match in full.
    bool IsTold(std::string_view text) {
        return app.WaitUntil([&] {
            return std::ranges::any_of(app.stage().FindComponents<engine::Label>(),
                                       [&](const auto* label) { return label->text() == text; });
        });
    }
    // The ids come in the order in which pickedUnitSrls goes through the places, so front() is the
    // hero of the first place.
    std::vector<int> Picked() {
        std::vector<int> unitIds;
        for (const auto& [place, pick] : battle.pickedUnitSrls) unitIds.push_back(pick.unitID);
        return unitIds;
    }
    // Members are built in this order and destroyed in reverse: the sample data is there before
    // the application starts and until after it has ended.
    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
    SceneDataPipe& battle = SceneDataPipe::instance();
    // Set at the end of the constructor. ClosingTheDeckLeadsBackToTheWorldMap points it to the
    // map's own deck, so that Press works there too.
    BattleDeck* deck;
};

}  // namespace

TEST_F(DeckRequests, ATownIsFoundDefendedAsItWasLeft) {
    // The defence deck is for the town in control, so this is set before the deck opens.
    WorldMapControlFlow::instance().controlTownId = 4500001;
    ASSERT_TRUE((*mine.towns)[4500001]->isCastle());
    Open(BattleMode::DefenseDeck);
    const int mayor = (*mine.towns)[4500001]->mayorUnitId;
    // Before anything is assigned, a town holds its mayor or nobody.
    EXPECT_EQ(Picked().size(), mayor != 0 ? 1u : 0u);
    Press("BottomButtons/BtnAutoAssign");
    const std::vector<int> chosen = Picked();
    // More than two heroes can't be the mayor alone, so the automatic choice did add some.
    EXPECT_GT(chosen.size(), 2u);
    app.Step(20);
    app.SavePicture("deck_defence");
    Press("BtnConfirm");
    ASSERT_TRUE(app.WaitUntil([&] { return !deck->object().IsActive(); }));
    // Without this the second look could find the picks still in memory instead of those that the
    // server has kept.
    battle.pickedUnitSrls.Clear();
    Open(BattleMode::DefenseDeck);
    EXPECT_THAT(Picked(), testing::UnorderedElementsAreArray(chosen));
}

// The heroes that fight from the first stand on the map of the brawl, the last one behind them.
TEST_F(DeckRequests, ABrawlIsSeenBeforeItBegins) {
    CompetitionManager::instance().SetCompetitionId(14010002);
    Open(BattleMode::Competition_Brawl);
    // Picks on the data directly, not through a button, so the deck has to be told by
    // OnPicksChanged.
    battle.AutoAssignDeck(true, EnumData::SortType::BAT);
    deck->OnPicksChanged();
    EXPECT_EQ(Picked().size(), 7u);
    Press("BottomButtons/BtnFormation");
    app.Step(20);
    app.SavePicture("deck_brawl");
    const engine::Object& tiles = *deck->object().Find("BattleDeck_RightBox/BrawlArmy/Place");
    // Gathers the tiles whose big number is shown, in rising order. Of the seven picked heroes
    // four stand in front in this way, on tiles 1, 16, 17 and 33, and tile 6 carries the Back
    // mark.
    std::vector<int> ours;
    for (int i = 0; i < tiles.childCount(); ++i)
        if (tiles.Child(i)->Find("BigNumber")->IsActiveSelf()) ours.push_back(i);
    EXPECT_THAT(ours, ElementsAre(1, 16, 17, 33));
    EXPECT_TRUE(tiles.Child(6)->Find("Back")->IsActiveSelf());
    // The manager is shared and outlives this test, so the competition is taken out again.
    CompetitionManager::instance().SetCompetitionId(0);
}

TEST_F(DeckRequests, RunesAreSeenWithWhatTheyDo) {
    Open(BattleMode::Siege);
    const std::string tabs = "BattleDeck_RightBox/Parts/EquipTabs/BtnRune_Info";
    Press(tabs.c_str());
    app.Step(20);
    app.SavePicture("deck_runes");
    EXPECT_EQ(deck->object().Find(tabs + "/Label")->Get<engine::Label>()->text(), "보패2");
    // Taps the first rune passive found below the deck; its tooltip hangs on the UI root and is
    // therefore looked for on the stage.
    app.Tap(deck->object().GetInChildren<RunePassiveUI>()->object());
    EXPECT_TRUE(app.StepUntil([this] { return app.stage().Find("UI Root/Tooltip_passive_new"); }));
}

TEST_F(DeckRequests, WhileABrawlLacksItsLeaderOnlyLeadersStandOut) {
    CompetitionManager& competition = CompetitionManager::instance();
    competition.SetCompetitionId(14010002);
    competition.brawlRotationIdx = 1;  // in this rotation not every class leads
    Open(BattleMode::Competition_Brawl);
    battle.AutoAssignDeck(true, EnumData::SortType::BAT);
    // Reads the picks anew at each call, so it can be used before and after a hero is taken out.
    const auto picked = [this] {
        std::vector<const UserUnit*> heroes;
        for (const int unitId : Picked()) heroes.push_back(mine.units->GetUserUnitFromID(unitId).get());
        return heroes;
    };
    // With the leader in place, no picked hero is held back by the rules.
    EXPECT_TRUE(std::ranges::all_of(picked(), [](auto* hero) { return DeckRules::CanPick(*hero); }));
    // Place 6 is the last of the seven and holds the leader. Once it is empty, CanPick has to
    // agree with the rotation's classes for each of the six others.
    battle.UnpickUnit(battle.pickedUnitSrls[6].srl);
    ASSERT_EQ(picked().size(), 6u);
    for (const UserUnit* const hero : picked())
        EXPECT_EQ(DeckRules::CanPick(*hero), competition.IsInBrawlRotationJobType(hero->id));
    competition.brawlRotationIdx = 0;
    competition.SetCompetitionId(0);
}

TEST_F(DeckRequests, RepresentativesAreKept) {
    battle.spawnInfos.clear();
    // No map is loaded here, so the seven places 0 to 6 are laid out by hand for the automatic
    // choice to fill.
    for (int place = 0; place < 7; ++place) battle.spawnInfos[place] = {.bfIndex = place};
    battle.pickedUnitSrls.Clear();
    battle.SetBattleMode(BattleMode::Siege);  // the mode of the world map
    deck->ShowRepresentSelect();
    app.Step(20);
    app.SavePicture("deck_representatives");
    // Confirming with nothing picked has to be answered with a request to choose units, and the
    // deck stays open for the second try.
    Press("BtnConfirm");
    EXPECT_TRUE(IsTold("유닛을 선택하십시오"));
    app.Step(120);
    Press("BottomButtons/BtnAutoAssign");
    ASSERT_EQ(Picked().size(), 7u);
    app.SavePicture("deck_representatives");
    Press("BtnConfirm");
    EXPECT_TRUE(IsTold("대표 장수를 설정하였습니다."));
    // The group is found through the player's own RepresentGroup, which the request has to have
    // stored along with the heroes.
    const auto& group = (*mine.unitGroups)[mine.info->RepresentGroup];
    ASSERT_TRUE(group);
    EXPECT_EQ(group->unitList.at(0)->unitId, Picked().at(0));
}

TEST_F(DeckRequests, AMarchCostsTheFoodThatThePlayerWasTold) {
    // Sends a request and waits for its reply. The reply is copied out of the callback and counts
    // as false until it has come, which ends the wait.
    const auto ask = [this](const char* path, const RequestArguments& arguments) {
        Reply reply;
        HttpRequest::Send(path, arguments, [&](const Reply& answer) { reply = answer; });
        ASSERT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        EXPECT_TRUE(reply.success()) << path << reply.errorType();
    };
    constexpr int thriftyLord = 1100002, village = 4500006;
    app.server().Visit([&](World& world) { world.Of(mine.info->uid)["_searches"].ChangeOrAdd(village); });
    ask("/raid/summon", {{"raidType", 1}, {"useType", 0}, {"difficulty", 0}});
    // The lord is changed so that the price differs from paidNeedAttackFood. The loop checks that
    // it is lower, or else client and server could agree without the discount playing a part.
    ask("/user/changeKing", {{"unitid", thriftyLord}});
    // A reference into the player's units, so hero shows the new energy after each reply.
    const UserUnit& hero = **mine.units->begin();
    battle.pickedUnitSrls.Clear();
    battle.PickUnit(hero.srl, hero.id, true, 0);
    // Sieges and scenarios tire the hero and raids don't, whether the battle is new or fought
    // again.
    constexpr struct {
        BattleMode mode;
        bool isRestart, isTiring;
    } marches[] = {{BattleMode::Siege, false, true},    {BattleMode::Siege, true, true},
                   {BattleMode::Raid, false, false},    {BattleMode::Raid, true, false},
                   {BattleMode::Scenario, false, true}, {BattleMode::Scenario, true, true}};
    battle.scenarioId = 4110001;
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Classic;  // the map dictates the heroes' level
    for (const auto& [mode, isRestart, isTiring] : marches) {
        SCOPED_TRACE(EnumName(mode) + (isRestart ? " again" : ""));
        battle.SetBattleMode(mode);
        // Has to follow SetBattleMode, and is called for each march since the mode changes each
        // time.
        battle.SetScenarioClassicMode();
        // All three are read before the request, which changes the food and the energy.
        const int food = mine.info->food(), energy = hero.energy(),
                  price = battle.GetNeedAttackFood(isRestart);
        EXPECT_LT(price, battle.paidNeedAttackFood);
        // Both requests get the same arguments, so the scenario and its level are there under two
        // spellings. One of the scenario's two entries is 0 outside of scenarios, the other stays
        // at 4110001.
        ask(isRestart ? "/goods/UseFoodByReplay" : "/battle/payGoBattleCost",
            {{"mode", ToInt(mode)},
             {"isFighting", isRestart},
             {"scenarioId", battle.isScenarioMode() ? battle.scenarioId : 0},
             {"scenarioID", battle.scenarioId},
             {"isHardMode", ToInt(battle.scenarioModeLevel)},
             {"hardMode", ToInt(battle.scenarioModeLevel)},
             {"unitSrls", battle.GetPickedUnitSrlsString()}});
        EXPECT_EQ(mine.info->food(), food - price);
        EXPECT_EQ(hero.energy() < energy, isTiring);
    }
    // The pipe is shared with other tests, so the classic mode is undone.
    battle.ResetScenarioClassicMode(true);
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    // The price is for the energy that is lacking now, and has to be worked out before the
    // recovery fills it up.
    const int gold = mine.info->gold, price = EnergyRecovery::PriceOf(hero.maxEnergy() - hero.energy());
    ask("/unit/recoverUnitEnergy", {{"unitSrls", std::vector{hero.srl}}});
    EXPECT_EQ(mine.info->gold, gold - price);
    EXPECT_TRUE(hero.isMaxEnergy());
}

TEST_F(DeckRequests, ClosingTheDeckLeadsBackToTheWorldMap) {
    app.LoadScene("WorldMap");
    app.Step(100);
    battle.SetBattleMode(BattleMode::Siege);
    WorldMapController::instance()->ShowBattleDeckUI(true, false);
    // The map has its own deck, and Press is to work on that one instead of the one from the
    // constructor.
    deck = BattleDeck::instance();
    ASSERT_TRUE(deck && deck->object().IsActive());
    Press("LeftBox/Back");
    EXPECT_FALSE(deck->object().IsActive());
    EXPECT_TRUE(battle.pickedUnitSrls.empty());
}
