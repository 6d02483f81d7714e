// Requests of players about their own towns: buildings, mayors, the capital, and who leads the nation.
#include "server/land/towns.h"

#include "core/features.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/town_util.h"
#include "player/goods/goods.h"
#include "server/goods.h"

using EnumData::GoodsType;
using EnumData::TownBuildingType;
using Key = ServerRecords::Key;

// A technology without a record counts as level 0.
int ResearchOf(Holder& player, int techId) {
    const json::object* const tech = player["techs"].Find(static_cast<ServerRecords::Key>(techId));
    return tech ? Number(*tech, "lev") : 0;
}
// Finds the feature by its exact name and reads its value at the player's VIP level. An unknown
// name gives 0, which for a discount means the full price.
int VipValue(Holder& player, std::string_view feature) {
    const int level = LevelUtil::GetVipLevel(Number(player.user(), "vip_point"));
    for (const VipFeature& row : Rows<VipFeature>())
        if (row.name == feature) return Features::ValueAtLevel(row, level);
    return 0;
}
// Returns the key of the record for that day, or 0 if there is none. Callers therefore treat 0 as
// "not found".
static ServerRecords::Key CountsOf(Holder& player, DateTime day) {
    const std::string date = day.ToString("yyyyMMdd");
    for (const auto& [srl, counts] : player["dailyCounts"])
        if (JsonObject(counts).Get("yyyymmdd", "") == date) return srl;
    return 0;
}
// Returns today's record and creates it on the first call of the day. The streak is set only at
// creation, so further calls on the same day do not raise it.
json::object& CountsOfToday(World& world, Holder& player) {
    const DateTime now = world.Now();
    ServerRecords& all = player["dailyCounts"];
    if (const Key today = CountsOf(player, now)) return all.Change(today);
    const Key yesterday = CountsOf(player, now - TimeSpan::FromDays(1));
    // If yesterday's record says 4 days in a row, today's says 5. Without a record for yesterday
    // the streak starts again at 1.
    const std::int64_t daysInARow = yesterday != 0 ? NumberOf(all[yesterday], "consequent") : 0;
    return all.Add(
        {{"yyyymmdd", now.ToString("yyyyMMdd")}, {"login_count", 0}, {"consequent", daysInARow + 1}});
}
void CountLogin(World& world, Holder& player) {
    json::object& counts = CountsOfToday(world, player);
    counts["login_count"] = NumberOf(counts, "login_count") + 1;
}

namespace {

// Returns the stored town itself, so what callers write to it is kept. Ownership is checked here,
// before they get to change anything.
json::object& OwnTown(Call& call, int townId) {
    json::object& town = call.player["towns"].Change(static_cast<Key>(townId));
    Require(IdOf(town, "owner") == call.player.uid, "not your town");
    return town;
}
// Accepts only towns of type 0, and then makes the same ownership check as OwnTown.
json::object& OwnCastle(Call& call, int townId) {
    const Town* const row = Rows<Town>()[townId];
    Require(row && row->type == 0, "not a castle");
    return OwnTown(call, townId);
}

// Null if no town is marked as the capital; Raise then refuses to raise the nation's stores.
const json::object* CapitalOf(Holder& player) {
    for (const auto& [id, town] : player["towns"])
        if (JsonObject(town).Get("is_capital", "") == "Y") return &town;
    return nullptr;
}

// ---- Buildings

bool IsOfNation(TownBuildingType building) { return building >= TownBuildingType::USER_TOTAL_FOOD; }

// The names are indexed by the value of the enum, so their order must follow it, and a building
// with a value above 7 has no entry here.
const char* LevelMember(TownBuildingType building) {
    constexpr const char* members[] = {"durability", "silver_storage", "food_storage", "market",
                                       "farm",       "depository",     "max_food_lev", "max_silver_lev"};
    return members[ToInt(building)];
}
// The name comes from the client. It has to be a known enum name and also have a row in the table
// before it is used as an index.
TownBuildingType BuildingOf(const std::string& name) {
    const auto building = ParseEnum<TownBuildingType>(name);
    Require(building && TableOf<TownBuildingType>().Find(ToInt(*building)), "invalid building");
    return *building;
}

// Collects the cost of one or more raises, so that a request is paid once. The gold is the price
// of the silver and food together, paid instead of them and not in addition.
struct Bill {
    int silver = 0, food = 0, gold = 0, exp = 0;
};

// Raises the building by a level and adds what that costs and brings to the bill.
void Raise(Call& call, int townId, TownBuildingType building, Bill& bill) {
    // The levels of the nation's stores are kept with the user, those of the other buildings with
    // the town. For the latter this is also where ownership is checked.
    json::object& holder = IsOfNation(building) ? call.player.ChangeUser() : OwnCastle(call, townId);
    const char* const member = LevelMember(building);
    // A missing level or a 0 counts as level 1.
    const int level = static_cast<int>(std::max<std::int64_t>(NumberOf(holder, member, 1), 1));
    Require(level < TownUtil::GetBuildingMaxLevel(townId, building), "max level");
    const int group = TownUtil::GetFunctionGroupId(townId, building);
    // The row of the current level holds the price and the conditions for the next one: going from
    // 3 to 4 reads row 3 of the group.
    const TownFunction* const function = Rows<TownFunction>()[TownUtil::GetFunctionIdByLevel(group, level)];
    Require(function, "invalid building");
    Require(LordLevel(call.player) >= function->needLordLV, "not enough lord level");
    // The nation's stores depend on the capital.
    const json::object* const town = IsOfNation(building) ? CapitalOf(call.player) : &holder;
    // "durability" serves as the castle's level, and it must be above the required number, not
    // equal to it: with needCastleLV 3 the castle has to be at level 4.
    Require(town && std::max<std::int64_t>(NumberOf(*town, "durability", 1), 1) > function->needCastleLV,
            "not enough castle level");
    // The level is written before anything is paid, so a caller has to settle the bill in the same
    // request. A further raise already starts from the new level.
    holder[member] = level + 1;

    const int discount = VipValue(call.player, "거점시설강화(할인)");
    const int silver = TownUtil::GetDiscountedPrice(function->needSilver, discount),
              food = TownUtil::GetDiscountedPrice(function->needFood, discount);
    bill.silver += silver;
    bill.food += food;
    // Gold is worked out for each raise and summed, whether or not the player will pay in gold.
    bill.gold += Util::GetExchangeGold(silver, Util::ExchangeGoldRate(GoodsType::Silver)) +
                 Util::GetExchangeGold(food, Util::ExchangeGoldRate(GoodsType::Food));
    bill.exp += function->resultLordExp;
}

// Pays the bill and tells what was spent.
void Settle(Call& call, const Bill& bill, bool isInGold, json::object& told) {
    // The amounts are told as positive numbers, and only for the goods that were really used. The
    // experience is given either way.
    if (isInGold) {
        Pay(call.player, GoodsType::Gold, bill.gold);
        told["deltaGold"] = bill.gold;
    } else {
        Pay(call.player, GoodsType::Silver, bill.silver);
        Pay(call.player, GoodsType::Food, bill.food);
        told["deltaSilver"] = bill.silver;
        told["deltaFood"] = bill.food;
    }
    if (bill.exp > 0) GiveUserExp(call.player, bill.exp);
}

void UpgradeBuilding(Call& call) {
    const int townId = call.arguments.Get("townid", 0);
    const TownBuildingType building = BuildingOf(call.arguments.Get("buildingType", ""));
    // The nation's stores belong to no single town, so the two steps that concern a town are
    // skipped for them. If TellFallen returns true, the request ends without a raise.
    if (!IsOfNation(building) && TellFallen(call, townId)) return;
    Bill bill;
    // Runs while the building still has its old level; Raise changes it on the next line.
    if (!IsOfNation(building)) KeepProduce(call, townId);
    Raise(call, townId, building, bill);
    Settle(call, bill, call.arguments.Get("isUsingGold", false), call.reply);
    call.reply["buildingType"] = std::string(EnumName(building));
}

// The castle is raised first: how high the other buildings can be depends on it.
void UpgradeTownBuildings(Call& call) {
    const int townId = call.arguments.Get("townid", 0);
    const auto names = call.arguments.Get("buildingTypes", std::vector<std::string>());
    const auto levels = call.arguments.Get("levels", std::vector<int>());
    // The two lists belong together by position, so they must be of equal length.
    Require(!names.empty() && names.size() == levels.size(), "invalid buildings");
    if (TellFallen(call, townId)) return;
    KeepProduce(call, townId);
    Bill bill;
    std::vector<int> gained(names.size());
    // Goes over the list twice, first for the castle alone and then for the rest, so the order in
    // which the client names the buildings does not matter.
    for (const bool isCastlesTurn : {true, false})
        for (std::size_t i = 0; i < names.size(); ++i) {
            const TownBuildingType building = BuildingOf(names[i]);
            Require(!IsOfNation(building), "invalid building");
            if ((building == TownBuildingType::CASTLE) != isCastlesTurn) continue;
            const json::object& town = OwnCastle(call, townId);
            // The numbers sent are target levels, not steps: a farm at level 3 with target 5 is
            // raised twice, and one already at 5 not at all. The loop ends because Raise changes
            // the same town record that is read here.
            while (std::max<std::int64_t>(NumberOf(town, LevelMember(building), 1), 1) < levels[i]) {
                Raise(call, townId, building, bill);
                ++gained[i];
            }
        }
    // Everything raised in both passes is paid here in one go, always in silver and food.
    Settle(call, bill, false, call.packet);
    call.packet["buildingTypes"] = json::value_from(names);
    call.packet["deltaLevels"] = json::value_from(gained);
}

// ---- Lord and mayors

const LevelExp& PricesOf(Holder& player) {
    const LevelExp* const row = Rows<LevelExp>()[LordLevel(player)];
    Require(row, "invalid level");
    return *row;
}
void RequireHero(Call& call, int unitId) {
    Require(call.player["units"].First("unit_id", unitId), "invalid units");
}
// A hero governs one town at most.
void Dismiss(Call& call, int unitId) {
    std::vector<Key> towns;
    // Towns without a mayor hold 0, so without the test for 0 they would all match. The keys are
    // gathered first to keep changes out of the loop over the towns.
    for (const auto& [id, town] : call.player["towns"])
        if (unitId != 0 && NumberOf(town, "mayor_unit") == unitId) towns.push_back(id);
    for (const Key id : towns) call.player["towns"].Change(id)["mayor_unit"] = 0;
}

// The lord governs the town from now on, and its mayor the nation.
void ExchangeLord(Call& call, int townId) {
    json::object& town = OwnCastle(call, townId);
    const auto mayor = NumberOf(town, "mayor_unit");
    Require(mayor != 0, "nobody to exchange the lord with");
    // Two posts change hands, so both prices are due: with 100 for a mayor and 300 for the lord,
    // 400 food.
    const int cost = PricesOf(call.player).mayorChangeFood + PricesOf(call.player).lordChangeFood;
    Pay(call.player, GoodsType::Food, cost);
    // The old lord has to be written to the town before the next line overwrites "king_unit".
    town["mayor_unit"] = NumberOf(call.player.user(), "king_unit");
    call.player.ChangeUser()["king_unit"] = mayor;
    call.reply["cost"] = cost;
}

void ChangeMayor(Call& call) {
    const int unitId = call.arguments.Get("unitid", 0);
    RequireHero(call, unitId);
    const int townId = call.arguments.Get("townid", 0);
    if (TellFallen(call, townId)) return;
    // Naming the present lord as mayor would leave the nation without one, so he trades places
    // with the town's mayor instead.
    if (NumberOf(call.player.user(), "king_unit") == unitId) return ExchangeLord(call, townId);
    // The first mayor of a town that was just taken is free. The successor of a mayor who has become lord was
    // paid for with that change, and comes without "afterBattle".
    ServerRecords& conquests = call.player["_conquests"];
    // The client's word alone is not enough: the town must also have an entry in "_conquests".
    const bool isFirst =
        call.arguments.Get("afterBattle", 0) == 1 && conquests.Find(static_cast<Key>(townId)) != nullptr;
    // Here "afterBattle" must be absent altogether, not just 0, and the town must have no mayor.
    const bool isSuccessor =
        !call.arguments.Find("afterBattle") && NumberOf(OwnCastle(call, townId), "mayor_unit") == 0;
    const int cost = isFirst || isSuccessor ? 0 : PricesOf(call.player).mayorChangeFood;
    // Using up the entry makes the free appointment possible only once for each conquest.
    if (isFirst) conquests.Remove(static_cast<Key>(townId));
    if (cost > 0) Pay(call.player, GoodsType::Food, cost);
    // Has to come before the appointment, or it would clear the new post along with the old one.
    Dismiss(call, unitId);
    OwnCastle(call, townId)["mayor_unit"] = unitId;
    call.reply["cost"] = cost;
}

void ChangeKing(Call& call) {
    const int unitId = call.arguments.Get("unitid", 0);
    RequireHero(call, unitId);
    Require(NumberOf(call.player.user(), "king_unit") != unitId, "already the lord");
    const LevelExp& prices = PricesOf(call.player);
    // Looked up before Dismiss, which would remove the trace of the post. A hero who leaves a town
    // for the throne costs both prices, any other only the lord's.
    const bool isMayor = call.player["towns"].First("mayor_unit", unitId) != nullptr;
    const int cost = prices.lordChangeFood + (isMayor ? prices.mayorChangeFood : 0);
    Pay(call.player, GoodsType::Food, cost);
    Dismiss(call, unitId);
    // The former lord is simply replaced. Unlike in ExchangeLord, he is given no town.
    call.player.ChangeUser()["king_unit"] = unitId;
    call.reply["deltaFood"] = cost;
}

void UseLordEffect(Call& call) {
    const json::object* const lord =
        call.player["units"].First("unit_id", NumberOf(call.player.user(), "king_unit"));
    // Each lookup depends on the one before, and a gap anywhere, such as a lord without a skill
    // row, ends in the refusal below.
    const Unit* const row = lord ? Rows<Unit>()[Number(*lord, "unit_id")] : nullptr;
    const LordEffect* const effect = row ? Rows<LordEffect>()[row->lordSkill] : nullptr;
    Require(effect, "no effect");
    // The hero's level picks a step, and the same step is used for the times and the price. A
    // negative index is lifted to the first step.
    const auto step = static_cast<std::size_t>(
        std::max(0, Util::GetIndexByLevel(effect->level, LevelUtil::GetUnitLevel(Number(*lord, "exp")))));
    const DateTime begin = JsonObject(call.player.user()).Get("lordeffect_begin_time", DateTime::MinValue);
    const int busy = effect->effectTime[step] + effect->coolTime[step];
    // The wait covers the effect and the cooling after it: 60 and 300 seconds allow the next use
    // 360 seconds after the last began. Without an earlier use the start is MinValue, so the first
    // one is not held up.
    Require(begin + TimeSpan::FromSeconds(busy) <= call.world.Now(), "not ready");
    Pay(call.player, GoodsType::Silver, effect->silver[step]);
    call.player.ChangeUser()["lordeffect_begin_time"] = DateOf(call.world.Now());
}

void ChangeFace(Call& call) {
    const int unitId = call.arguments.Get("unit_id", 0);
    const json::object* const hero = call.player["units"].First("unit_id", unitId);
    Require(hero, "invalid units");
    // If the client sends no skin, the one the hero wears is taken. 0 stands for no skin and needs
    // no item, any other has to be among the player's items.
    const int worn = Number(*hero, "skinitem_id"), skinItemId = call.arguments.Get("skinitem_id", worn);
    Require(skinItemId == 0 || CountItems(call.player, skinItemId) > 0, "invalid items");
    json::object& user = call.player.ChangeUser();
    // The face is stored with the user, and the hero's own skin is not changed.
    user["face_unit_id"] = unitId;
    user["skinitem_id"] = skinItemId;
}

void SetCapital(Call& call) {
    const int townId = call.arguments.Get("townid", 0);
    if (TellFallen(call, townId)) return;
    json::object& town = OwnCastle(call, townId);
    Require(JsonObject(town).Get("is_capital", "") != "Y", "already the capital");
    int owned = 0;
    Key former = 0;
    for (const auto& [id, each] : call.player["towns"]) {
        // The new capital is itself among the towns counted, as OwnCastle has just confirmed its
        // owner.
        if (IdOf(each, "owner") == call.player.uid) ++owned;
        if (JsonObject(each).Get("is_capital", "") == "Y") former = id;
    }
    // The price is looked up by the number of towns owned: with three towns, row 3 applies. If
    // there is no such row, the change is free.
    const DigitValue* const prices = Rows<DigitValue>()[owned];
    const int cost = prices ? prices->captialSilver : 0;
    if (cost > 0) Pay(call.player, GoodsType::Silver, cost);
    // The old mark is taken away first, since CapitalOf returns the first town marked "Y" and
    // relies on there being one. With no former capital there is nothing to clear.
    if (former != 0) call.player["towns"].Change(former)["is_capital"] = "N";
    town["is_capital"] = "Y";
    call.reply["costSilver"] = cost;
}

const Serves towns({{"/user/getDailyCount", [](Call& call) { CountsOfToday(call); }},
                    {"/town/upgradeBuilding", UpgradeBuilding},
                    {"/town/upgradeTownBuildings", UpgradeTownBuildings},
                    {"/town/changeMayor", ChangeMayor},
                    {"/user/changeKing", ChangeKing},
                    {"/user/useLordEffect", UseLordEffect},
                    {"/user/changeUserFace", ChangeFace},
                    {"/town/setCapital", SetCapital}});

}  // namespace
