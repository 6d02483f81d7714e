/*
 * Drives the one shared SceneDataPipe through the preparation of a battle: which hero takes which
 * place, what the entry costs, what classic mode forbids and which rewards are handed out. Deck
 * supplies tables, heroes and places; the tests then change the battle mode or the difficulty and
 * ask again, because prices, forced picks and restrictions depend on them. The pipe outlives each
 * test, so Deck clears it before and after.
 */
#include "core/battle/scene_data_pipe.h"

#include <gmock/gmock.h>

#include "core/zorvik_load_indicator.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_item.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/heroes.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using EnumData::ScenarioModeLevel;
using testing::ElementsAre;

namespace {

// Heroes 1 and 2 with the serials 1 and 2, and three places in two squads.
struct Deck : Heroes {
    // Scenario 3 and instance 7 both lead to battle map 30; 2000 is the food that the scenario
    // itself costs.
    Deck()
        : Heroes({}, {{"Scenarios", Sheet("id:int BattlemapId:int needAttackFood:int StorybookId:int\n"
                                          "3 30 2000 6100002")},
                      {"BattleMaps", Sheet("id:int turn:int lvClassicMy:int\n30 12 150")},
                      {"Instances", Sheet("id:int battlemap:int eventScript:text\n7 30 Tale")}}) {
        pipe.ClearInfo(false);
        pipe.SetBattleMode(BattleMode::Scenario);
        pipe.scenarioId = 3;
        // Only place 2 names a group. Squads are counted from 1, so groupNo 1 is squad 2.
        pipe.spawnInfos = {{0, {.bfIndex = 0}}, {1, {.bfIndex = 1}}, {2, {.bfIndex = 2, .groupNo = 1}}};
    }
    // This body runs before the base Heroes is destroyed, so the heroes still exist while classic
    // mode is reset.
    ~Deck() {
        pipe.scenarioModeLevel = ScenarioModeLevel::Normal;
        pipe.ResetScenarioClassicMode(false);
        pipe.ClearInfo(false);
    }
    SceneDataPipe& pipe = SceneDataPipe::instance();
};

}  // namespace

TEST(SceneDataPipe, GivesPlacesToUnits) {
    Deck deck;
    deck.pipe.PickUnit(1, 1, false);
    // A hero who already has a place gets no second one as long as no place is named.
    deck.pipe.PickUnit(1, 1, false);
    EXPECT_EQ(deck.pipe.pickedUnitSrls.size(), 1u);
    // The last argument names the place, which leaves place 1 free between the two heroes.
    deck.pipe.PickUnit(2, 2, true, 2);
    EXPECT_EQ(deck.pipe.GetEmptySlot(), 1);
    EXPECT_EQ(deck.pipe.GetSquadOfUnit(2), 2);
    EXPECT_EQ(deck.pipe.GetNumSquads(), 2);
    EXPECT_EQ(deck.pipe.GetNumSlotInSquad(1), 2);
    EXPECT_EQ(deck.pipe.GetRemainedSlotCount(), 1);
    EXPECT_EQ(deck.pipe.GetPickedUnitSrlsString(), "[1,2]");
    deck.Hero(2).res().Set(EnumData::UnitResType::HP, 0);
    deck.Hero(1).res().Set(EnumData::UnitResType::HP, 5);
    EXPECT_EQ(deck.pipe.GetSurvivalUnitSrl(2), std::nullopt) << "no hero stands at place 1";
    // Naming a place adds it without giving up the old one: hero 1 now stands at 0 and 1.
    // Unpicking then frees place 0 alone, so the hero still counts as picked.
    deck.pipe.PickUnit(1, 1, false, 1);
    EXPECT_EQ(deck.pipe.GetSurvivalUnitSrl(2), 1u);
    deck.pipe.UnpickUnit(1);
    EXPECT_EQ(deck.pipe.GetBFIndex(1), 1) << "the hero stood at two places";
    // Hero 2 takes place 1 from hero 1, who has no other place left and drops out.
    deck.pipe.PickUnit(2, 2, true, 1);
    EXPECT_FALSE(deck.pipe.IsPicked(1));
}

TEST(SceneDataPipe, KnowsWhomAStoryWants) {
    Deck deck;
    // The player has no hero 9, so it is reported as absent and gets no place. The repeated 2
    // counts once, and the heroes are placed in the order of the wishes, not of their serials.
    for (const int unit : {9, 2, 2, 1}) deck.pipe.AddPickUnitByScenarioEvent(unit);
    EXPECT_THAT(deck.pipe.GetAbsentUnits(), ElementsAre(9));
    deck.pipe.PickInitialUnits(true, true);
    EXPECT_EQ(deck.pipe.GetPickedUnitIdsString(), "[2,1]");
    EXPECT_TRUE(deck.pipe.IsForcePickByScenario(2));
    deck.pipe.SetBattleMode(BattleMode::BattleField);
    EXPECT_FALSE(deck.pipe.IsForcePickByScenario(2));
}

TEST(SceneDataPipe, AsksTheStoryOfAnInstanceWhomItWants) {
    Deck deck;
    {
        const engine::LogCapture missing;  // only the name of the scene counts
        deck.app.LoadScene("ScenarioMap");
        deck.app.Step(2);
    }
    // A single place leaves room for one hero only, so the result names the hero who comes first.
    deck.pipe.spawnInfos = {{0, {.bfIndex = 0}}};
    WorldMapControlFlow::instance().controlInstanceId = 7;
    deck.pipe.SetBattleMode(BattleMode::Instance);
    // The wish for hero 2 sits in a command inside another command, so the search has to go down
    // into nested ones.
    EventScenario::instance().main.scenes = XmlImporter::Read(
        R"(<Event><Cmd ID="1"><Cmd ID="601"><EnableUnitID>2</EnableUnitID></Cmd></Cmd></Event>)");
    deck.pipe.PickInitialUnits(true, true);
    EXPECT_EQ(deck.pipe.GetPickedUnitIdsString(), "[2]");
}

TEST(SceneDataPipe, PricesTheWayIntoBattle) {
    Deck deck;
    deck.Hero(1).SetLevel(20);
    deck.pipe.PickUnit(1, 1, false);
    // The hero's share is added to the 2000 of the scenario. The argument true halves the sum of
    // both, while Hard raises only the scenario's part, from 2000 to 18000.
    const int ofUnit = 20 * deck.Hero(1).unitConsumptionCost() * 4 + 50;
    EXPECT_EQ(deck.pipe.GetNeedAttackFood(false), 2000 + ofUnit);
    EXPECT_EQ(deck.pipe.GetNeedAttackFood(true), (2000 + ofUnit) / 2);
    deck.pipe.scenarioModeLevel = ScenarioModeLevel::Hard;
    EXPECT_EQ(deck.pipe.GetNeedAttackFood(false), 18000 + ofUnit);
    deck.pipe.SetBattleMode(BattleMode::Sham);
    EXPECT_EQ(deck.pipe.GetNeedAttackFood(false), 0);
    // Sham is free and answers 0, but a defense deck has no price to ask for, so the question
    // throws.
    deck.pipe.SetBattleMode(BattleMode::BattleFieldDefenseDeck);
    EXPECT_THROW(deck.pipe.GetNeedAttackFood(false), std::runtime_error);
}

TEST(SceneDataPipe, ChoosesTheBestForTheDeck) {
    Deck deck;
    deck.mine.info->SetLevel(1);
    for (const int srl : {1, 2}) deck.Hero(srl).SetStat(true);
    // With equal heroes the pick below would prove nothing, so the test stops here in that case.
    ASSERT_GT(deck.Hero(2).combatPower(), deck.Hero(1).combatPower());
    // Only place 1 remains, which forces a choice between the two heroes.
    deck.pipe.spawnInfos.erase(0);
    deck.pipe.spawnInfos.erase(2);
    deck.pipe.SetBattleMode(BattleMode::Raid);
    deck.pipe.AutoAssignDeck(true);
    EXPECT_EQ(deck.pipe.GetPickedUnitIdsString(), "[2]");
    deck.pipe.pickedUnitSrls.Clear();
    deck.pipe.SetBattleMode(BattleMode::InstanceExpeditionDeck);
    deck.pipe.AutoAssignDeck(false);
    EXPECT_EQ(deck.pipe.GetPickedUnitIdsString(), "[]") << "both heroes are too weak for expeditions";
}

TEST(SceneDataPipe, ShutsThingsOffInTheClassicScenario) {
    Deck deck;
    deck.pipe.scenarioModeLevel = ScenarioModeLevel::Classic;
    deck.pipe.SetScenarioClassicMode();
    // The map's lvClassicMy is 150, yet the hero gets level 99.
    EXPECT_EQ(deck.Hero(1).level(), 99);
    EXPECT_TRUE(deck.pipe.CanUseTech(2500021));
    EXPECT_FALSE(deck.pipe.CanUseTech(2500031));
    EXPECT_FALSE(deck.pipe.CanUseRune(Zorvik::UnitSide::OWN));
    EXPECT_TRUE(deck.pipe.CanUseRune(Zorvik::UnitSide::ALLY));
    ZorvikLoadIndicator::ActiveSceneName = "BattleMap";
    // In the scene BattleMap with the mode Scenario, this step leaves classic mode on. Once the
    // mode is Relation, the same step ends it and the hero is back at level 1.
    Steps<SceneStep>::Run(SceneStep::leaveClassicMode);
    EXPECT_EQ(deck.Hero(1).level(), 99);
    deck.pipe.SetBattleMode(BattleMode::Relation);
    Steps<SceneStep>::Run(SceneStep::leaveClassicMode);
    EXPECT_EQ(deck.Hero(1).level(), 1);
    EXPECT_TRUE(deck.pipe.CanUseTech(2500031)) << "the battle of a bond isn't the scenario's";
    deck.pipe.SetBattleMode(BattleMode::Arena);
    deck.pipe.defaultUnitCustomLevel = 30;
    Steps<SceneStep>::Run(SceneStep::leaveClassicMode);
    EXPECT_EQ(deck.pipe.defaultUnitCustomLevel, 30) << "the arena's battles have a level of their own";
}

TEST(SceneDataPipe, HandsOutWhatTheServerGives) {
    Deck deck;
    // The count of 2 becomes two separate entries of set 4. Each call hands out one of them, and
    // the third call finds none.
    deck.pipe.DeserializeBattleRewards(
        ParseJson(R"([{"setId":4,"count":2,"rewardItems":{"items":[{"item_id":13,"amount":1}]}}])"));
    ASSERT_EQ(deck.pipe.battleRewardItems.size(), 2u);
    const RewardInfo* const first = deck.pipe.GetBattleItem(4);
    EXPECT_NE(deck.pipe.GetBattleItem(4), nullptr);
    EXPECT_EQ(deck.pipe.GetBattleItem(4), nullptr);
    ASSERT_NE(first, nullptr);
    // Giving an entry back makes it available again; the comparison of pointers shows that it is
    // the very same object.
    deck.pipe.GiveBackBattleItem(4, *first);
    EXPECT_EQ(deck.pipe.GetBattleItem(4), first);
}
