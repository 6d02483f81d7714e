// The arena's shop and promotions on the local game server. The client draws what is for sale; the server
// checks that it may be, and names the prices.
#include "core/client_const.h"
#include "core/enums/modes.h"
#include "core/enums/shops.h"
#include "data/tables/arena.h"
#include "data/tables/time_boxes.h"
#include "player/goods/user_time_boxes.h"
#include "server/contests/arena.h"
#include "server/goods.h"

using EnumData::ArenaPresetType;
using Key = ServerRecords::Key;

namespace {

// Spends the run's own coins, not the player's goods. The check comes before the subtraction, so a
// cost above the balance is refused with the run unchanged.
void PayCoins(json::object& run, std::int64_t cost) {
    Require(NumberOf(run, "coin") >= cost, "lackMoney");
    run["coin"] = NumberOf(run, "coin") - cost;
}
// The upper bound is raised to the lower one when a row has them reversed: least 50 and most 0
// become Draw(50, 50).
int PriceOf(Call& call, int least, int most) { return call.world.Draw(least, std::max(least, most)); }
// A shop belongs to the level it was opened at. Once cur_level moves on, the two numbers differ
// and every handler that starts here refuses.
json::object& OpenShopOf(Call& call) {
    json::object& run = ServerArena::RunOf(call);
    Require(NumberOf(run, "open_shop_level") == NumberOf(run, "cur_level"), "notOpenShop");
    return run;
}
const ArenaLevel& LevelOf(const json::object& run) { return ServerArena::RowOf(NumberOf(run, "cur_level")); }

void GetShopItems(Call& call) {
    // Items are keyed from 0 to shop_item_cnt - 1, as OpenShop stores them. Records beyond the
    // count may remain from a larger earlier stock and are left out.
    const int count = Number(OpenShopOf(call), "shop_item_cnt");
    for (int i = 0; i < count; ++i) call.player["userArenaShopItems"].Change(static_cast<Key>(i));
}

// The client picks the preset and the unit, so both are checked against the tables: the preset
// must have a shop rate, and the unit must be in the preset's list.
json::object HeroForSale(Call& call, const JsonObject& pick) {
    const ArenaPreset* const preset = Rows<ArenaPreset>()[pick.Get("p", 0)];
    const int unitId = pick.Get("u", 0);
    Require(preset && preset->shopRate > 0, "invalidPreset");
    const ArenaGetUnit* const units = Rows<ArenaGetUnit>()[preset->getUnit];
    Require(units && units->unit.Contains(unitId), "invalidShopItem");
    // Room left beside the preset's default passives. If ArenaUnitPassiveNum were 4, two defaults
    // would leave 2 places, and a group of 3 would still add only 2 passives, the first rows of
    // the table.
    const int places = ClientConst::ArenaUnitPassiveNum - preset->defaultPassive.size();
    json::array passives;
    for (const ArenaGetPassive& passive : Rows<ArenaGetPassive>())
        if (std::ssize(passives) < std::min(preset->group, places)) passives.push_back(passive.id);
    // The whole hero is stored as text in sale_detail, and PurchaseShopItem hands that same hero
    // to Join.
    return {{"sale_type", ToInt(ArenaPresetType::Preset)},
            {"sale_id", preset->id},
            {"sale_detail", ToJson(ServerArena::HeroOf(call.world, unitId, *preset, std::move(passives)))},
            {"cost", PriceOf(call, preset->costMin, preset->costMax)}};
}
// Unlike a hero, a bonus needs no sale_detail: the purchase finds its row again by sale_id.
json::object BonusForSale(Call& call, const JsonObject& pick) {
    const ArenaGetBonus* const bonus = Rows<ArenaGetBonus>()[pick.Get("id", 0)];
    Require(bonus && bonus->shopRate > 0, "invalidShopItem");
    return {{"sale_type", ToInt(ArenaPresetType::Bonus)},
            {"sale_id", bonus->id},
            {"cost", PriceOf(call, bonus->costMin, bonus->costMax)}};
}

// A count of 0 means that the stock is still undecided. Storing the count at the end blocks a
// second choice until RefreshShop sets it back to 0.
void OpenShop(Call& call) {
    json::object& run = OpenShopOf(call);
    Require(Number(run, "shop_item_cnt") == 0, "alreadyDecidedShopItems");
    const auto heroes = call.arguments.Array("preset_data"), bonuses = call.arguments.Array("bonus_data");
    const auto count = std::ssize(heroes) + std::ssize(bonuses);
    const ArenaLevel& level = LevelOf(run);
    Require(count > 0 && count <= level.shopCountMax && std::ssize(heroes) <= level.shopUnitMax,
            "invalidShopItemNum");
    // Every pick is checked and priced before the first one is stored, so one bad pick leaves the
    // earlier records as they were.
    std::vector<json::object> stock;
    for (const JsonObject pick : heroes) stock.push_back(HeroForSale(call, pick));
    for (const JsonObject pick : bonuses) stock.push_back(BonusForSale(call, pick));
    // Heroes come first: two heroes and three bonuses get the indexes 0 to 1 and 2 to 4. Each
    // assignment replaces the whole record, so no sale_detail or purchased mark of an older item
    // survives.
    for (std::size_t i = 0; i < stock.size(); ++i) {
        stock[i]["shop_index"] = i;
        stock[i]["purchased"] = 0;
        call.player["userArenaShopItems"].ChangeOrAdd(i) = std::move(stock[i]);
    }
    run["shop_item_cnt"] = count;
}

// Costs the player's gold, not the run's coins. With a limit of 2, the counts 0 and 1 pass and 2
// is refused. The old records stay, but a count of 0 makes PurchaseShopItem refuse every index
// until OpenShop stores new stock.
void RefreshShop(Call& call) {
    json::object& run = OpenShopOf(call);
    const ArenaLevel& level = LevelOf(run);
    Require(Number(run, "shop_refresh_cnt") < level.shopRefreshLimit, "overRefreshCnt");
    Pay(call.player, EnumData::GoodsType::Gold, level.shopRefreshCost);
    run["shop_refresh_cnt"] = NumberOf(run, "shop_refresh_cnt") + 1;
    run["shop_item_cnt"] = 0;
    call.reply["cost"] = level.shopRefreshCost;
}

void PurchaseShopItem(Call& call) {
    json::object& run = OpenShopOf(call);
    // A missing index becomes -1 and is refused below.
    const int index = call.arguments.Get("index", -1);
    Require(index >= 0 && index < Number(run, "shop_item_cnt"), "invalidShopItem");
    json::object& item = call.player["userArenaShopItems"].Change(static_cast<Key>(index));
    Require(Number(item, "purchased") == 0, "alreadyPurchased");
    // Payment can still refuse, so it precedes the purchased mark and the handing over.
    PayCoins(run, NumberOf(item, "cost"));
    item["purchased"] = 1;
    if (Number(item, "sale_type") == ToInt(ArenaPresetType::Preset))
        ServerArena::Join(call, JsonObject(item).Nested("sale_detail").as_object());
    else if (const ArenaGetBonus* const bonus = Rows<ArenaGetBonus>()[Number(item, "sale_id")])
        ServerArena::GiveBonus(call, *bonus);
}

void PromotionUnit(Call& call) {
    json::object& run = ServerArena::RunOf(call);
    json::object& unit = call.player["userArenaUnits"].Change(call.arguments.Get("unit_srl", Key{0}));
    const ArenaPreset* const preset = Rows<ArenaPreset>()[Number(unit, "preset_id")];
    // Null when the hero's preset is unknown or has no next grade; both are refused before any
    // coins are taken.
    const ArenaPreset* const next = preset ? Rows<ArenaPreset>()[preset->nextPreset] : nullptr;
    Require(next, "invalidPromotion");
    PayCoins(run, preset->upgradeCost);
    unit["preset_id"] = next->id;
    // The additional passives of the new grade take their places before all that the hero was given.
    constexpr std::size_t places = ClientConst::ArenaUnitPassiveNum;
    // Holds keys of passive records, with 0 for an empty place. Each erase below is paired with an
    // insert, so the length stays equal to places.
    std::vector<Key> passives;
    for (std::size_t i = 0; i < places; ++i)
        passives.push_back(IdOf(unit, "passive" + std::to_string(i + 1)));
    for (int i = preset->defaultPassive.size(); i < next->defaultPassive.size(); ++i) {
        const auto free = std::ranges::find(passives, Key{0});
        // The first empty place is given up, or the last passive when none is empty. With four
        // places and defaults growing from one to two, [D, X, 0, 0] becomes [D, N, X, 0], while
        // [D, X, Y, Z] becomes [D, N, X, Y] and Z is no longer worn.
        passives.erase(free == passives.end() ? free - 1 : free);
        passives.insert(passives.begin() + i,
                        ServerArena::AddPassive(call, next->defaultPassive[i], Number(unit, "unit_id")));
    }
    for (std::size_t i = 0; i < places; ++i) unit["passive" + std::to_string(i + 1)] = passives[i];
}

// The player's weakest box makes room for the one that the run brings.
void ExpireTimeBox(Call& call) {
    const json::object& run = ServerArena::RunOf(call);
    const TimeBox* const next = Rows<TimeBox>()[call.arguments.Get("new_box_id", 0)];
    const int index = call.arguments.Get("box_index", 0);
    const std::vector<int> slots = UserTimeBoxes::ArenaSlots();
    Require(Number(run, "state") != ToInt(EnumData::ArenaState::Open) && next &&
                std::ranges::count(slots, index) > 0,
            "timeBoxStatusError");
    ServerRecords& boxes = call.player["timeBoxes"];
    const json::object* const box = boxes.First("slot_index", index);
    Require(box, "timeBoxStatusError");
    const TimeBox* const old = Rows<TimeBox>()[Number(*box, "box_id")];
    // The new box must rank strictly higher; one of equal order is refused.
    Require(old && old->order < next->order, "cantExpireBox");
    // The old box is only marked here, neither removed nor replaced.
    boxes.Change(boxes.KeyOf(*box))["box_status"] = ToInt(EnumData::TimeBoxStatus::Decide);
}

const Serves arenaShop({{"/arena/getShopItems", GetShopItems},
                        {"/arena/openShop", OpenShop},
                        {"/arena/refreshShop", RefreshShop},
                        {"/arena/purchaseShopItem", PurchaseShopItem},
                        {"/arena/promotionUnit", PromotionUnit},
                        {"/arena/expireTimeBox", ExpireTimeBox}});

}  // namespace
