/*
 * Puts a player with three towns in a row of six on the map and checks what the towns yield, who
 * owns them during a match, what their popularity brings and costs, and which have been lost. The
 * fixture fills the tables and one reply, and each test then changes a town, the clock or the
 * match-ups. Most amounts are worked out when they are asked for, from the clock, the building
 * levels and the leaders, so a change shows at the next call. The opponent's test also goes
 * through singletons, whose state outlives a single call.
 */
#include "player/land/user_towns.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "data/tables/towns.h"
#include "engine/device/preferences.h"
#include "player/contests/opponent_user_data.h"
#include "player/units/user_units.h"
#include "support/known_player.h"
#include "world/map/world_map_control_flow.h"

using EnumData::GoodsType;
using EnumData::PopularityRecoveryType;
using EnumData::TownBuildingType;
using EnumData::townStatusType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Player 7 has the castles 1 and 2 and the gate 3; 4 is another player's, 5 nobody's, and nothing is known
// of 6. They lie in a row.
struct UserTownsTest : testing::Test, KnownPlayer {
    // Lord 21 and mayor 22 are named in the reply, but the player doesn't have these heroes yet.
    // Until a test adds them, the harvest has no bonus.
    UserTownsTest()
        : KnownPlayer{
              {"Towns",
               "id:int\ttype:int\tgrade:int\tstate:int\tcloud:int\tfoodPlantFunctionGroups:int\t"
               "foodPlantMaxLV:int\tfoodStorageFunctionGroups:int\tfoodStorageMaxLV:int\t"
               "safeFunctionGroups:int\tsafeMaxLV:int\n"
               "1\t0\t0\t100\t1\t3\t10\t7\t10\t9\t10\n2\t0\t3\t100\t1\t3\t10\t7\t10\t9\t10\n"
               "3\t1\t0\t100\t2\n4\t0\t0\t200\t2\n5\t0\t0\t200\t3\n6\t0\t0\t200\t3"},
              {"Worldmaps",
               "id:int\tedge:int\tlink:ints\n1\t1\t2\n2\t0\t1,3\n3\t0\t2,4\n4\t0\t3,5\n5\t0\t4,6"},
              {"TownFunctionGroups",
               "id:int\ticon:text\tlv01Function:int\tlv02Function:"
               "int\n3\tFish\t11\t12\n7\tFoodStorage\t13\t14\n"
               "9\tSafe\t15\t15"},
              {"TownFunctions", "id:int\tresultValue:int\n11\t600\n12\t900\n13\t2000\n14\t1000\n15\t30"},
              {"Units", "id:int\tlordSkill:int\tmayorSkill:int\n21\t1\t0\n22\t0\t1"},
              {"LordEffects",
               "id:int\teffectType:int\teffectRange:int\tlevel:ints\teffectVal:ints\n"
               "1\t3\t4600000\t0,50\t10,90"},
              {"MayorEffects",
               "id:int\teffectType:int\teffectRange:int\tlevel:ints\teffectVal:ints\n"
               "1\t1\t10008\t0,50\t5,90"}} {
        SetTime("2020-03-01 12:00:00");
        Take(R"({"user":{"user_id":7,"king_unit":21},"towns":{"upserted":[
            {"town_id":1,"user_id":7,"owner":7,"is_capital":"Y","food_harvest_date":"2020-03-01 10:00:00"},
            {"town_id":2,"user_id":7,"owner":7,"popularity":700,"mayor_unit":22,"deck_id":4},
            {"town_id":3,"user_id":7,"owner":7,"keep_food":50},
            {"town_id":4,"user_id":7,"owner":8},{"town_id":5,"user_id":7,"owner":0}]}})");
    }
    UserTowns& towns = *mine.towns;
};

}  // namespace

TEST_F(UserTownsTest, YieldWhatTheirPlantsHaveMadeSinceTheLastHarvest) {
    UserTown& town = *towns[1];
    // The plant at level 1 makes 600 an hour, so two hours give 1200. That is 60% of the store's
    // 2000, and the safe keeps 30% of it from plunderers: 840.
    EXPECT_EQ(town.GetHarvestAmount(GoodsType::Food), 1200);
    EXPECT_EQ(town.GetSafePct(), 30);
    EXPECT_EQ(town.GetPlunderableAmount(GoodsType::Food), 840);
    EXPECT_EQ(town.GetHarverstableRate(GoodsType::Food), 60);
    // Food below zero counts as none and doesn't lessen the harvest.
    town.keepingFood = -5;
    EXPECT_EQ(town.GetHarvestAmount(GoodsType::Food), 1200);
    // Level 2 makes 900 an hour and applies to the whole time since the harvest: 1800, and the 100
    // kept make 1900.
    town.UpgradeBuilding(TownBuildingType::FOOD_PLANT);
    town.keepingFood = 100;
    EXPECT_EQ(town.GetHarvestAmount(GoodsType::Food), 1900);
    EXPECT_EQ(towns[2]->GetHarvestAmount(GoodsType::Food), 2000)
        << "a town that was never harvested has a full store";
    EXPECT_EQ(towns[3]->GetHarvestAmount(GoodsType::Food), 0) << "the town has food, but no store";
    EXPECT_EQ(town.GetHarvestAmount(GoodsType::Gold), 0);
}

TEST_F(UserTownsTest, GainByTheirLeaders) {
    // Heroes are stored by srl, but leaders are found by id, so the id has to be set as well.
    for (const int id : {21, 22}) {
        mine.units->Add(static_cast<std::uint64_t>(id), std::make_shared<UserUnit>());
        (*mine.units)[static_cast<std::uint64_t>(id)]->id = id;
    }
    EXPECT_EQ(mine.GetFoodHarvestBonus(1), 10) << "the bonus is the lord's alone";
    // The lord's 10 and the mayor's 5 are added up. Both heroes are below level 50, so the first
    // value of each list applies.
    EXPECT_EQ(mine.GetFoodHarvestBonus(2), 15) << "the mayor adds a bonus to fisheries";
    EXPECT_EQ(mine.GetFoodStorageBonus(2), 0);
    EXPECT_EQ(towns[1]->GetHarvestAmount(GoodsType::Food), 1320);
    // Each plant makes 600 with its own town's bonus: 110% and 115%. The gate has no plant and
    // adds nothing.
    EXPECT_EQ(towns.GetSumTownFunction(TownBuildingType::FOOD_PLANT), 660 + 690);
    EXPECT_EQ(towns.GetTownWithMayorUnit(22), towns[2]);
    // Towns 1 and 3 have no mayor, and the 0 that says so must not pass for a hero.
    EXPECT_FALSE(towns.IsMayorUnit(0));
}

TEST_F(UserTownsTest, CountAsTheOpponentsWhileTheyAreAttacked) {
    // The opponent's id is the largest that 64 bits can hold and comes as text, so it must be read
    // as an unsigned number and not as a double.
    const auto matchUp = towns.DeserializeMatchUp(ParseJson(
        R"({"townId":"5","opponentId":"18446744073709551615","townState":3,"remainSec":90,"virtual":true,
            "plunderFood":500})"));
    const UserTown& town = *towns[5];
    EXPECT_EQ(town.matchUp(), matchUp);
    EXPECT_EQ(town.owner(), UINT64_MAX);
    EXPECT_EQ(town.townStatus(), townStatusType::invading);
    EXPECT_EQ(town.GetPlunderableAmount(GoodsType::Food), 500) << "the server tells the plunder";
    EXPECT_EQ(town.remainSec(), 90);
    EXPECT_TRUE(town.IsNPCTown());
    // The match ends at exactly 90 seconds. The town falls back to its own owner, nobody, without
    // another reply.
    SetTime("2020-03-01 12:01:30");
    EXPECT_EQ(town.owner(), 0u);
    EXPECT_EQ(town.remainSec(), -1);
    EXPECT_TRUE(town.IsMatchingExpired());

    // The null entry and town 99, which the player doesn't know, are skipped and don't stop the
    // entries after them.
    Take(
        R"({"matchUps":{"upserted":[null,{"townId":99},{"townId":1,"opponentId":8,"townState":4,"remainSec":9}]},
             "shamInfos":{"upserted":[{"townId":99},
                {"townId":2,"opponentId":8,"lastBattle":"2020-03-01 12:00:00","timeBonus":20}]}})");
    EXPECT_EQ(towns[1]->owner(), 7u) << "a town that was invaded stays its owner's";
    EXPECT_TRUE(towns[1]->isUnderAttack());
    towns.RemoveMatchUp(1);
    EXPECT_FALSE(towns[1]->isUnderAttack());
    EXPECT_TRUE(towns[2]->isOnCoolTime());
    // A timeBonus of 20 takes 20% off the 600 minutes, so the rest that began at noon is over at
    // 20:00.
    SetTime("2020-03-01 20:00:00");
    EXPECT_FALSE(towns[2]->isOnCoolTime()) << "the rest takes 480 minutes, not 600";
}

TEST_F(UserTownsTest, PayTributesByTheirPopularity) {
    UserTown& town = *towns[1];
    const struct {
        // The limits belong to the higher grade: 2999 is still grade 0, 3000 is grade 1. A higher
        // grade shortens the days between tributes, and from 30000 on there is no further goal, so
        // next stays there.
        int popularity, grade, days, next;
    } cases[] = {{-5, 0, 0, 3000},     {2999, 0, 0, 3000},   {3000, 1, 6, 6000},
                 {27000, 5, 2, 30000}, {31000, 6, 1, 30000}, {33000, 7, 1, 30000}};
    for (const auto& [popularity, grade, days, next] : cases) {
        town.popularity = popularity;
        EXPECT_EQ(town.popularityGrade(), grade) << popularity;
        EXPECT_EQ(town.GetPopularityRewardTerm(), days) << popularity;
        EXPECT_EQ(town.GetMinPopularityForReward(), next) << popularity;
    }
    // Popularity is still 33000 from the last case, so the term is one day and an hour of it has
    // passed.
    town.lastTributeRecieved = *DateTime::Parse("2020-03-01 11:00:00");
    EXPECT_GT(town.GetTributeRemainingTime(), TimeSpan());
    EXPECT_TRUE(towns.CheckPopularityRewardReceivedToday());
    EXPECT_EQ(towns.GetPopularityRewardReceivableCount(), 1) << "only the other castle has a tribute ready";
    SetTime("2020-03-03 12:00:00");
    EXPECT_FALSE(towns.CheckPopularityRewardReceivedToday());
    EXPECT_EQ(towns.GetPopularityRewardReceivableCount(), 2);
}

TEST_F(UserTownsTest, AreWonOverInSteps) {
    using enum PopularityRecoveryType;
    towns[1]->popularity = 32700;  // of 33000
    towns[2]->popularity = 1200;   // of 1300
    // A party costs 15000 for each town below its limit. The first lifts both towns, the second
    // only town 1, which lacks 300, and the third has nobody left to win over.
    EXPECT_THAT(towns.GetCostsByRecoverType(Party, 3), ElementsAre(30000, 15000, 0));
    EXPECT_THAT(towns.GetCostsByRecoverType(Max, 2), ElementsAre(0, 0));
    EXPECT_EQ(towns.GetMaxPopularityRecoverAvailableCount(Party), 2);
    EXPECT_EQ(towns.GetTotalPopularityRecoverCost(Mercy, 5), 40000);
    EXPECT_EQ(towns.GetCurrentPopularityRecoveredCount(Mercy), 81);
    EXPECT_EQ(towns.GetMaximumPopularityRecoverCount(Mercy), 82);
    // Adds 300 to both towns without stopping at the limit: town 1 is exactly full, and town 2
    // stands at 1500 of 1300. Neither may cost anything now.
    towns.UpdatePopularity(300);
    EXPECT_EQ(towns.GetTotalPopularityRecoverCost(Party, 5), 0) << "one town is above its limit";
    EXPECT_EQ(towns.GetNationPopularityGrade(), 7);
    towns[1]->popularity = 6000;
    towns[2]->popularity = 600;
    EXPECT_EQ(towns.GetNationPopularityGrade(), 2) << "halves go to the even grade";
}

TEST_F(UserTownsTest, KnowTheirNeighbours) {
    // A border is an own town at the edge of the map or next to a foreign one, and also a foreign
    // town next to an own one. Town 2 lies between own towns, town 5 touches none, and 9 isn't on
    // the map.
    const std::pair<int, bool> borders[] = {{1, true}, {2, false}, {3, true},
                                            {4, true}, {5, false}, {9, false}};
    for (const auto& [id, isBorder] : borders) EXPECT_EQ(towns.IsBorder(id), isBorder) << id;
    EXPECT_THAT(towns.GetSearchedClouds(), ElementsAre(1, 2, 3));
    EXPECT_TRUE(Util::IsValidCloud(2));
    // Cloud 3 has been searched, as the list above shows, but that alone doesn't make it valid.
    EXPECT_FALSE(Util::IsValidCloud(3));
    EXPECT_THAT(towns.GetMyTownIDs(), ElementsAre(1, 2, 3));
    EXPECT_THAT(towns.GetAssignedSoldierDeckTownList(4), ElementsAre(2));
    // The gate has state 100 too, but it isn't a castle.
    EXPECT_EQ(towns.GetMyCastleCount(100), 2);
    EXPECT_EQ(towns.GetCapitalTownId(), 1);
    // An unknown town is treated as having buildings of level 1, not 0.
    EXPECT_EQ(towns.GetTownBuildingLevel(99, TownBuildingType::SAFE), 1);
}

TEST_F(UserTownsTest, OfOpponentsAreFoughtForWhileTheOpponentOwnsThem) {
    SceneDataPipe& battle = SceneDataPipe::instance();
    battle.SetBattleMode(EnumData::BattleMode::Siege);
    WorldMapControlFlow::instance().controlTownId = 4;
    OpponentUserData& opponent = OpponentUserData::instance();
    battle.SetOpponentTown();
    // Nothing has been read about the opponent's towns yet, so there is none to fight for.
    EXPECT_FALSE(battle.opponentTown);
    opponent.Deserialize(ParseJson(R"({"user":{"user_id":8},"towns":{"upserted":[
        {"town_id":1,"owner":7},{"town_id":5,"owner":8,"mayor_unit":21},{"town_id":4,"owner":9}]}})"));
    battle.SetOpponentTown();
    EXPECT_EQ(battle.opponentTown, (*opponent.towns)[5]) << "the town on the map has another owner by now";
    // The player's own record of the town on the map takes over the mayor of the town chosen in
    // its place.
    EXPECT_EQ(towns[4]->mayorUnitId, 21);
    (*opponent.towns)[4]->SetOwner(8);
    battle.SetOpponentTown();
    EXPECT_EQ(battle.opponentTown, (*opponent.towns)[4]);
    // Town 1 is the player's own, so the opponent's record of it must not overwrite the mayor.
    const int ownMayor = towns[1]->mayorUnitId;
    WorldMapControlFlow::instance().controlTownId = 1;
    battle.SetOpponentTown();
    EXPECT_EQ(towns[1]->mayorUnitId, ownMayor) << "a practice there leaves it as it is";
}

TEST_F(UserTownsTest, AreMissedOnceTheyAreLost) {
    // What was seen last time: town 8 was owned then and is missing now, while town 2 was lost and
    // has come back. So 8 joins the lost ones, 2 leaves them, and 5 stays.
    app.preferences().SetText("town_state_7", R"({"myTowns":["1","2","8"],"lostTowns":["5","2"]})");
    auto [lost, newly] = towns.GetLostTowns();
    EXPECT_THAT(newly, ElementsAre(8));
    EXPECT_THAT(lost, ElementsAre(5, 8));
    EXPECT_EQ(app.preferences().GetText("town_state_7"),
              R"({"myTowns":["1","2","3"],"lostTowns":["5","8"]})");
    // GetLostTowns also saves what it finds, so a loss is new in one call only, and the next
    // returns an empty list.
    towns.Remove(1);
    EXPECT_THAT(towns.GetLostTowns().newly, ElementsAre(1));
    EXPECT_THAT(towns.GetLostTowns().newly, IsEmpty());
}
