/*
 * These tests send purchase, ticket, mail, town, season pass, store and crafting requests to a
 * game server held by the test application. A typical test first edits the player's records on the
 * server, then sends a request and compares the reply, the server's records or the client's own
 * figures with what was due. Edits have to be committed before the request that relies on them,
 * and several tests move the world's clock to reach a date or a deadline.
 */
#include <gmock/gmock.h>

#include <set>

#include "core/client_const.h"
#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "data/kinds.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/seasons.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "player/goods/goods.h"
#include "player/goods/reward_info.h"
#include "player/missions/user_instance.h"
#include "player/units/user_units.h"
#include "server/game_server.h"
#include "server/people/mail.h"
#include "support/lord_at_home.h"

using EnumData::GoodsType;

namespace {

// Adds a shortcut for editing the logged-in player's server records. The player is looked up by
// mine.info->uid at each call and the commit follows the callback, so the Holder reference should
// not be kept beyond it. Some tests use it merely to read.
struct Paying : LordAtHome {
    void Change(const std::function<void(Holder&)>& change) {
        app.server().Visit([&](World& world) {
            change(world.Of(mine.info->uid));
            world.Commit();
        });
    }
};

}  // namespace

TEST_F(Paying, GoldTakesThePlaceOfSilverThatARecruitLacks) {
    // A price above 500 leaves more than 400 silver lacking, so the gold needed is at least 2 and
    // the poor case still owns some gold to keep.
    const UnitTreeNode& node = *Rows<UnitTreeNode>().First(
        [](const UnitTreeNode& each) { return each.silver > 500 && each.unit.empty(); });
    // One gold stands for up to 250 silver, rounded up. A node of 1000 silver lacks 900, and (900
    // + 249) / 250 gives 4; three gold would cover just 750.
    const int lacking = node.silver - 100, gold = (lacking + 249) / 250;
    // The poor round comes first, since after a successful purchase a refusal could have another
    // cause than the missing gold.
    for (const bool isRich : {false, true}) {
        Change([&](Holder& player) {
            player["unitTreeNodes"].ChangeOrAdd(static_cast<std::uint64_t>(node.id))["status"] = "unlocked";
            // Both fields get the same value and the check below expects 100, not 200, so GoodsOf
            // does not add the two up.
            SetAll(player.ChangeUser(), {"silver", "free_silver"}, 100);
            SetAll(player.ChangeUser(), {"gold", "free_gold"}, isRich ? gold : gold - 1);
        });
        EXPECT_EQ(Ask("/UnitTreeNode/purchase", {{"nodeID", node.id}}).success(), isRich);
        // A refusal must leave both balances untouched, while the purchase uses up the 100 silver
        // as well as the gold. Taking the whole price in gold would fail here.
        Change([&](Holder& player) {
            EXPECT_EQ(GoodsOf(player, GoodsType::Silver), isRich ? 0 : 100);
            EXPECT_EQ(GoodsOf(player, GoodsType::Gold), isRich ? 0 : gold - 1);
        });
    }
}

TEST_F(Paying, ATicketRecruitsAHeroWhoseNodeWasUnlockedForAnotherPrice) {
    const UnitTreeNode& node =
        *Rows<UnitTreeNode>().First([](const UnitTreeNode& each) { return each.ticketID > 0; });
    std::uint64_t ticket = 0;
    Change([&](Holder& player) {
        // A hero already owned is removed first; otherwise the last check would pass even if the
        // ticket brought nothing.
        if (const json::object* const hero = player["units"].First("unit_id", node.getId))
            player["units"].Remove(player["units"].KeyOf(*hero));
        player["unitTreeNodes"].ChangeOrAdd(static_cast<std::uint64_t>(node.id))["status"] = "unlocked";
        GiveItems(player, node.ticketID, 1);
        // The request names the ticket by the key of its record, not by its item id, so the key is
        // read back once GiveItems has made sure that there is a record to find.
        ticket = player["items"].KeyOf(*player["items"].First("item_id", node.ticketID));
    });
    EXPECT_TRUE(Ask("/UnitTreeNode/bypassByTicket", {{"nodeID", node.id}, {"ticketSrl", ticket}}).success());
    EXPECT_TRUE(mine.units->HaveUnit(node.getId));
}

TEST_F(Paying, TicketsPayForTwiceTheExperienceBeforeGoldDoes) {
    constexpr int ticket = UserInstance::expBoostTicket;
    // With exactly one ticket the first call uses it up and the second has to fall back on gold.
    // Both gold checks start from the same balance, so a first call that took both would be
    // noticed.
    SetItems({{ticket, 1}});
    const int gold = Util::GetOwnedGoods(GoodsType::Gold);
    EXPECT_TRUE(Ask("/goods/PayBattleBonusExp", {}).success());
    EXPECT_EQ(Util::GetItemCount(ticket), 0);
    EXPECT_EQ(Util::GetOwnedGoods(GoodsType::Gold), gold);
    EXPECT_TRUE(Ask("/goods/PayBattleBonusExp", {}).success());
    EXPECT_EQ(Util::GetOwnedGoods(GoodsType::Gold), gold - ClientConst::costUnitExpBoost);
}

TEST_F(Paying, ATicketForRunesBringsOne) {
    constexpr int ticket = 3100142;
    std::uint64_t letter = 0;
    app.server().Visit([&](World& world) {
        Holder& player = world.Of(mine.info->uid);
        const json::array items{json::object{{"itemID", ticket}, {"amount", 1}}};
        SendMail(world, player, {{"type", mailOfTheGame}, {"rewards", json::object{{"items", items}}}});
        // Takes the last key in the mailbox as the letter just sent, which holds while mails are
        // ordered by key and a new one gets the highest.
        letter = std::prev(player["_mails"].end())->first;
        world.Commit();
    });
    const Reply reply = Ask("/mail/reuqestItemsFromMail", {{"srl", letter}});
    const auto received = RewardInfo::Deserialize(reply.body().Object("rewardSet"));
    // Stops the test here if the count is wrong, because the next line reads the first element.
    ASSERT_EQ(received.size(), 1U);
    EXPECT_EQ(received[0].type, RewardInfo::Type::Rune);
}

// Others may conquer a town while its lord is busy there.
TEST_F(Paying, NothingIsPaidForATownThatHasFallen) {
    int townId = 0;
    // Picks the last town of type 0 that is not the capital, then clears its owner on the server
    // alone. The client is not told, so its requests go out as if the town were still held.
    Change([&](Holder& player) {
        for (const auto& [id, town] : player["towns"])
            if (Rows<Town>()[static_cast<int>(id)]->type == 0 &&
                JsonObject(town).Get("is_capital", "") != "Y")
                townId = static_cast<int>(id);
        player["towns"].Change(static_cast<std::uint64_t>(townId))["owner"] = 0;
    });
    const int food = mine.info->food(), silver = mine.info->silver();
    const int hero = (*mine.units->begin())->id;
    const std::pair<const char*, RequestArguments> requests[] = {
        {"/town/upgradeBuilding", {{"townid", townId}, {"buildingType", "CASTLE"}, {"isUsingGold", false}}},
        {"/town/upgradeTownBuildings",
         {{"townid", townId},
          {"buildingTypes", std::vector<std::string>{"CASTLE"}},
          {"levels", std::vector<int>{9}}}},
        {"/town/harvestTown", {{"townid", townId}}},
        {"/town/changeMayor", {{"townid", townId}, {"unitid", hero}, {"afterBattle", 0}}},
        {"/town/setCapital", {{"townid", townId}}}};
    // A reply without the field counts as false, so a plain error does not pass for the notice
    // that the town has fallen. The path tells which request failed.
    for (const auto& [path, arguments] : requests)
        EXPECT_TRUE(Ask(path, arguments).body().Get("townInvaded", false)) << path;
    EXPECT_EQ(mine.info->food(), food);
    EXPECT_EQ(mine.info->silver(), silver);
}

TEST_F(Paying, TheMonthsPassKeepsToItsMonth) {
    const auto why = [&](const char* path, RequestArguments arguments) {
        return Ask(path, std::move(arguments)).errorType();
    };
    app.server().Visit([&](World& world) {
        const DateTime today = world.Now().date();
        // Goes back to the first of the month before adding a month, so month lengths do not
        // matter: 17 May less 16 days is 1 May, then 1 June. PassTime takes a span, hence the
        // subtraction of Now; the clock ends at 01:00 on that day.
        const DateTime next = (today - TimeSpan::FromDays(today.day() - 1)).AddMonths(1);
        world.PassTime(next + TimeSpan::FromHours(1) - world.Now());
    });
    EXPECT_EQ(why("/seasonpass/getTicketInfo", {}), "");
    const SeasonPassReward& past = *Rows<SeasonPassReward>().begin();
    EXPECT_EQ(why("/seasonpass/getReward", {{"reward_id", past.id}}), "seasonOver");
    app.server().Visit([](World& world) {
        // The clock already stands on the first of a month, so adding one month gives the next
        // first without stepping back. Three hours less is 21:00 on the last day: from 1 June to
        // 30 June.
        const DateTime next = world.Now().date().AddMonths(1);
        world.PassTime(next - TimeSpan::FromHours(3) - world.Now());
    });
    EXPECT_EQ(why("/seasonpass/getTicketInfo", {}), "cannotPurchaseLastDay");
}

TEST_F(Paying, StoresKeepTheirGoodsUntilTheirTimeIsOver) {
    // Returns the offered list as text, so two lists can be compared whole, by length or by a
    // fragment.
    const auto list = [&](const char* mode) {
        return ToJson(
            Ask("/store/requestStoreItemList", {{"shopMode", mode}}).packet().Object("itemList").members());
    };
    const std::string market = list("MARKET"), trade = list("TRADE");
    Change([](Holder& player) { player["techs"].ChangeOrAdd(2501001)["lev"] = 1; });
    EXPECT_NE(list("MARKET"), market) << "the new technology brings other goods";
    EXPECT_EQ(list("TRADE"), trade);
    // Setting this level to 0 should shorten the trade list. The comparison is between text
    // lengths, not numbers of offers.
    Change([](Holder& player) { player["techs"].ChangeOrAdd(2501002)["lev"] = 0; });
    EXPECT_LT(list("TRADE").size(), trade.size()) << "research brings more offers";

    // A date far ahead keeps the pedlar in town whatever the clock says. The expected 420 is seven
    // tenths of 600.
    Change([](Holder& player) { player["_pedlar"].ChangeOrAdd(1)["until"] = "2999-01-01 00:00:00"; });
    EXPECT_THAT(list("PACKMAN"),
                testing::AllOf(testing::HasSubstr("2999-01-01"), testing::HasSubstr("\"price\":420")))
        << "the pedlar wants seven tenths of what others pay";
    Change([](Holder& player) {
        player["_pedlar"].Change(1)["until"] = "2020-01-01 00:00:00";
        // The stored list has its own expiry, kept under the mode's number plus one. It has to
        // lapse together with the pedlar's stay, or the goods listed before could still be shown.
        player["_stores"].Change(ToInt(EnumData::ShopMode::PACKMAN) + 1)["validDate"] = "2020-01-01 00:00:00";
    });
    EXPECT_THAT(list("PACKMAN"), testing::HasSubstr("\"items\":[]"));
}

TEST_F(Paying, ABoxOfChosenTreasuresHoldsSixDifferentOnes) {
    constexpr int box = 9700031;
    // Repeats the deal because a single draw could be free of duplicates by luck. The set drops
    // repeated ids, so six treasures with one pair would count as five. Marking the box as
    // purchased makes the next round start from a finished box.
    for (int tries = 0; tries < 20; ++tries) {
        ASSERT_TRUE(Ask("/selectbox/refreshSelectBox", {{"cashshop_id", box}}).success());
        Change([](Holder& player) {
            const json::object& dealt = *player["selectBoxes"].First("cashshop_id", box);
            std::set<int> ids;
            for (const JsonObject reward : JsonObject(dealt).Array("rewards"))
                ids.insert(reward.Get("itemID", 0));
            EXPECT_EQ(ids.size(), 6u);
            player["selectBoxes"].Change(player["selectBoxes"].KeyOf(dealt))["selectbox_status"] =
                ToInt(EnumData::SelectBoxStatus::Purchase);
        });
    }
}

TEST_F(Paying, ANewcomerFindsAllThatAnArcherNeedsForTheFirstReinforcement) {
    // The login has to come before the edits, because Change finds its player through
    // mine.info->uid.
    EXPECT_TRUE(Ask("/user/login", {{"authID", std::string("20008")}}).success());
    constexpr int archer = 3;  // the record's serial
    Change([](Holder& player) {
        SetAll(player.ChangeUser(), {"silver", "free_silver"}, 200'000);
        player["techs"].ChangeOrAdd(Ids::market)["lev"] = 1;
        player["units"].Change(archer)["exp"] = LevelUtil::GetUnitExpSum(8);
    });
    // Asks for the list anew at each purchase, since the order must quote the serials of the list
    // and of the offer, and both come from the reply. Gives false when the market does not offer
    // the item.
    const auto buy = [&](int item, int amount) {
        const Reply reply = Ask("/store/requestStoreItemList", {{"shopMode", "MARKET"}});
        const JsonObject list = reply.packet().Object("itemList");
        for (const JsonObject offer : list.Array("items"))
            if (offer.Get("id", 0) == item)
                return Ask("/store/purchaseItems",
                           {{"shopMode", "MARKET"},
                            {"listSrl", list.Get("srl", "")},
                            {"buyItems",
                             ToJson(json::array(1, {{"srl", offer.Get("srl", 0)}, {"amount", amount}}))}})
                    .success();
        return false;
    };
    // For each piece the ingredients are bought, the piece is crafted and then put on the archer.
    // The recipe's ids and amounts are parallel arrays, so the same index serves both.
    for (const int piece : {3010032, 3010102, 3010122}) {
        const Mix& recipe = *Rows<Mix>()[piece];
        for (std::size_t i = 0; i < static_cast<std::size_t>(recipe.mixId.size()); ++i)
            EXPECT_TRUE(buy(recipe.mixId[i], recipe.cnt[i])) << recipe.mixId[i];
        EXPECT_TRUE(Ask("/item/craftItem", {{"itemID", piece}, {"itemAmount", 1}}).success());
        // Stays 0 if the crafted piece is not among the items, so the equipping request then fails
        // as well.
        int srl = 0;
        Change([&](Holder& player) {
            if (const json::object* const item = player["items"].First("item_id", piece))
                srl = static_cast<int>(player["items"].KeyOf(*item));
        });
        EXPECT_TRUE(Ask("/unit/upgradeUnitItem",
                        {{"unitSrl", archer}, {"slot", Rows<Item>()[piece]->slot}, {"newItemSrl", srl}})
                        .success());
    }
    EXPECT_TRUE(Ask("/unit/reinforceUnit", {{"unitSrl", archer}}).success());
}
