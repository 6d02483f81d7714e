// What the tables promise to players who come for an hour a day: ten marches each day, a lord who keeps up
// with his heroes, a guild and ranked matches after two months, and victories that pay for the next march.
#include <gtest/gtest.h>

#include "core/client_const.h"
#include "data/level_util.h"
#include "data/march_price.h"
#include "data/tables/instances.h"
#include "data/tables/rewards.h"
#include "data/tables/shops.h"
#include "data/tables/towns.h"
#include "player/goods/goods.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/lord_at_home.h"

namespace {

constexpr int food = 1, silver = 14, provisions = 6620002;

// Every hero in the party is alike, and the price itself comes from March::food.
int PriceOf(int level, int heroes, int cost) {
    const std::vector<March::Hero> party(static_cast<std::size_t>(heroes), {level, cost});
    return March{.mode = EnumData::BattleMode::Instance, .heroes = party}.food();
}
// Five heroes whose cost grows with their level: 12 up to level 19, 15 from 20 to 49 and 17 from
// 50 on.
int PriceOf(int level) { return PriceOf(level, 5, level < 20 ? 12 : level < 50 ? 15 : 17); }

// Adds up the minimum amounts of one good in the spoils. Sets that have no row are skipped, and a
// good that occurs nowhere gives 0.
int Provisions(int level, int good) {
    int sum = 0;
    for (const int id :
         Util::GetRewardID(EnumData::RewardType::AvgUnitLev, provisions, {.averageUnit = level}))
        if (const SetGood* const set = Rows<SetGood>()[Rows<Reward>()[id]->setGood])
            for (int i = 0; i < set->good.size(); ++i) sum += set->good[i] == good ? set->min[i] : 0;
    return sum;
}

// The buildings' groups of ten levels in TownFunctions.
constexpr int castle = 2001, farm = 2011, market = 2031, barn = 2051, vault = 2061, foodStore = 2081;
// Rows follow each other by level, so castle level 3 is row 2003. Levels run from 1 to 10; an
// eleventh of the castle would be row 2011, the farm's first, without any error.
const TownFunction& Level(int building, int level) { return *Rows<TownFunction>()[building + level - 1]; }

}  // namespace

// Plays the days in order from table values: buildings rise, taxes come in, then ten marches are
// paid and rewarded. One level stands for all buildings, and spoils count at their minimum.
TEST(Economy, CarriesNewcomersThroughTwoMonths) {
    const SampleData data;
    constexpr int marches = 10, expOfHero = 85;
    int exp = 0, heroExp = 0, stored = 5000, level = 1;
    for (int day = 1; day <= 65; ++day) {
        // Three castles on the first day, one more each day, twelve from the tenth day on.
        const int castles = std::min(2 + day, 12);
        // Buildings follow some levels behind what the lord allows, since they have their price.
        while (level < 8 && Level(castle, level + 2).needLordLV <= LevelUtil::GetUserLevel(exp)) {
            // This experience can lift the lord far enough for another round on the same day. The
            // castle row looked at is two levels ahead, 9 at most, since the loop ends at level 8.
            for (const int building : {castle, farm, market, barn, vault})
                exp += castles * Level(building, level).resultLordExp;
            ++level;
        }
        // For each castle, a day away brings 24 times the farm's value, but no more than the
        // barn's.
        const int taxes =
            castles * std::min(24 * Level(farm, level).resultValue, Level(barn, level).resultValue);
        // Taxes fill the store up to its limit, but don't take away what spoils have piled above
        // it: 12,000 in a store for 10,000 stay 12,000.
        stored = std::max(stored, std::min(stored + taxes, Level(foodStore, level).resultValue));
        for (int i = 0; i < marches; ++i) {
            const int lord = LevelUtil::GetUserLevel(exp), hero = LevelUtil::GetUnitLevel(heroExp);
            // The price must be there before the spoils arrive. The test ends at the first march
            // that can't be paid, since later sums would rest on a debt.
            ASSERT_GE(stored, PriceOf(hero)) << "day " << day << ", march " << i;
            EXPECT_GE(lord + 15, hero) << "day " << day;
            stored += Provisions(hero, food) - PriceOf(hero);
            // Each can be fought three times a day, the hardest first.
            std::vector<int> ranks;
            for (const Instance& row : Rows<Instance>())
                if (row.dayCnt == 3 && row.minRank <= lord) ranks.insert(ranks.end(), 3, row.minRank);
            // The first three marches take the hardest instance, the next three the second, and
            // the remainder starts over when fewer than ten entries are open. At least one such
            // instance has to be open to a lord of the first level.
            std::ranges::sort(ranks, std::greater());
            exp += 40 + 2 * ranks[static_cast<std::size_t>(i) % ranks.size()];
            heroExp += expOfHero;
        }
        if (day == 50) EXPECT_GE(LevelUtil::GetUserLevel(exp), ClientConst::GuildMasterMinRank);
    }
    EXPECT_GE(LevelUtil::GetUserLevel(exp), ClientConst::CompetitionMinLevel);
}

TEST(Economy, VictoriesPayForTheNextMarch) {
    const SampleData data;
    for (int level = 10; level <= 99; ++level) {
        EXPECT_GE(Provisions(level, food) + Provisions(level, silver), PriceOf(level)) << level;
        // The other side of the balance: where a march costs 100, its minimum of food may not
        // exceed 130.
        EXPECT_LE(Provisions(level, food), 1.3 * PriceOf(level)) << level << ": taxes lose their sense";
    }
}

TEST(Economy, StoresHoldFiveMarchesOfALordAndTheFirstEvening) {
    const SampleData data;
    EXPECT_GE(Level(foodStore, 10).resultValue, 5 * PriceOf(99, 6, 19));
    EXPECT_GE(Level(foodStore, 1).resultValue, 15'000)
        << "gifts and tributes of the first evening bring 11,000";
}

TEST(Economy, TheFirstMarketHasWhatTheFirstReinforcementTakes) {
    const SampleData data;
    const Ints& offered = Rows<MarketShop>()[1]->itemId;
    for (const int material : {3043600, 3043601, 3043602, 3043603})
        EXPECT_NE(std::ranges::find(offered, material), offered.end()) << material;
}

// A lord's march with six heroes to each place, through the requests that a client sends.
struct LordOnTheMarch : LordAtHome {
    template <class Visit>
    void See(const Visit& visit) {
        app.server().Visit([&](World& world) { visit(world.Of(mine.info->uid)); });
    }
    // The food that is left of the spoils when the march is paid.
    template <class Fight>
    int GainOf(EnumData::BattleMode mode, int id, const Fight& fight) {
        const auto owned = [] { return Util::GetOwnedGoods(EnumData::GoodsType::Food); };
        const int before = owned();
        EXPECT_TRUE(
            Ask("/battle/payGoBattleCost", {{"mode", ToInt(mode)}, {"scenarioID", id}, {"unitSrls", heroes}})
                .success());
        // Without this, a mode that takes no price at all would pass with a gain of 0.
        EXPECT_LT(owned(), before);
        EXPECT_TRUE(fight().success());
        return owned() - before;
    }
    // Both name the same heroes in the same order as JSON text, the first by their keys in the
    // units, the second by unit_id. They have to be filled before the first march.
    std::string heroes, ids;
};

TEST_F(LordOnTheMarch, LosesNoFoodInAnyMode) {
    constexpr int incident = 4700005, ambush = 4110001, gate = 6400001, field = 5500005, dragon = 1;
    const std::string data = "{}";
    See([&](Holder& player) {
        json::array srls, units;
        for (const auto& [srl, unit] : player["units"])
            if (srls.size() < 6) {
                srls.push_back(srl);
                units.push_back(NumberOf(unit, "unit_id"));
            }
        heroes = json::serialize(srls);
        ids = json::serialize(units);
        // The incident is opened directly in the player's data, as no request of this test does
        // so.
        player["instances"].ChangeOrAdd(incident)["active"] = 1;
    });
    using enum EnumData::BattleMode;
    EXPECT_GE(GainOf(Instance, incident,
                     [&] {
                         Ask("/instance/instanceBattleStart", {{"instID", incident}});
                         return Ask("/instance/instanceBattleEnd",
                                    {{"instID", incident}, {"isWin", true}, {"data", data}});
                     }),
              0);
    EXPECT_GE(GainOf(Scenario, ambush,
                     [&] {
                         const RequestArguments story{
                             {"scenarioId", ambush}, {"modeLevel", 0}, {"isWin", true}, {"data", data}};
                         Ask("/battle/scenarioBattleStart", story);
                         return Ask("/battle/scenarioBattleEnd", story);
                     }),
              0);
    // The march is paid under the info_id that the server names, while the battle itself goes by
    // the gate.
    const int week =
        Ask("/thousandbattle/getinfo", {}).packet().Object("thousandBattleInfo").Get("info_id", 0);
    EXPECT_GE(
        GainOf(ThousandBattle, week,
               [&] {
                   Ask("/thousandbattle/start", {{"battle_id", gate}, {"unit_srl", heroes}});
                   return Ask("/thousandbattle/end", {{"battle_id", gate}, {"isWin", true}, {"data", data}});
               }),
        0);
    // The search comes first because both the start and the end need its index.
    const Reply found = Ask("/battleField/searchBattleField", {{"fieldId", field}, {"searchType", 0}});
    const int index = found.packet().Object("battleField").Get("pd_index", 0);
    EXPECT_GE(GainOf(BattleField, 0,
                     [&] {
                         Ask("/battleField/startBattleFieldAttack", {{"fieldId", field}, {"index", index}});
                         return Ask("/battleField/endBattleFieldAttack",
                                    {{"fieldId", field}, {"index", index}, {"isWin", true}, {"data", data}});
                     }),
              0);
    RequestArguments raid{{"raidType", dragon}, {"useType", 0}, {"difficulty", 0}};
    EXPECT_TRUE(Ask("/raid/summon", raid).success());
    // The raid's id is taken from the player's data, from the one that has hp left. It joins the
    // shared arguments, so start and end both carry it.
    See([&](Holder& player) {
        for (const auto& [key, info] : player["raidInfos"])
            if (NumberOf(info, "hp") > 0) raid.push_back({"raidId", Number(info, "raid_id")});
    });
    EXPECT_GE(GainOf(Raid, 0,
                     [&] {
                         RequestArguments start = raid, end = raid;
                         start.push_back({"units", ids});
                         Ask("/raid/startRaidBattle", start);
                         end.insert(end.end(), {{"deltaHp", 1000}, {"isWin", true}, {"data", data}});
                         return Ask("/raid/endRaidBattle", end);
                     }),
              0);
    See([](Holder& player) {
        EXPECT_EQ(NumberOf(player["_battle"][1], "marchFood"), 0) << "it comes back once for each march";
    });
}
