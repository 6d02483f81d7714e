// Requests about passives that heroes learn, for points that the player can get back.
#include "data/tables/passives.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/kinds.h"
#include "data/permanent_data.h"
#include "data/tables/units.h"
#include "server/goods.h"
#include "server/heroes/decks.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// Members of a hero, in the order of the places that requests count from 1.
constexpr const char* places[] = {"passive1", "passive2", "passive3"};

// The player has a single record, under key 0, made on first use. Writing user_id each time
// completes a new one.
json::object& PointsOf(Call& call) {
    json::object& points = call.player["userUnitPassiveInfo"].ChangeOrAdd(0);
    points["user_id"] = call.player.uid;
    return points;
}
// Takes negative amounts for spending. The sum is tested before it is stored, so 5 points and -7
// are refused and the 5 remain.
void AddPoints(Call& call, int amount) {
    json::object& points = PointsOf(call);
    Require(Number(points, "current_point") + amount >= 0, "not enough points");
    points["current_point"] = Number(points, "current_point") + amount;
}

// Counts one more time this week. Returns how often it was before.
int CountThisWeek(Call& call, const char* count, const char* date) {
    json::object& points = PointsOf(call);
    const DateTime now = call.world.Now();
    const auto last = DateTime::Parse(JsonObject(points).Get(date, ""));
    // The week begins on Monday, and both times are converted to GMT before they are compared.
    // Without a readable date the count starts anew. A count of 2 from last Sunday gives 0 on
    // Monday, and 1 is stored.
    const bool isOfThisWeek =
        last && Util::GetGMTTime(*last) >= Util::BeginOfWeek(Util::GetGMTTime(now), DayOfWeek::Monday);
    const int before = isOfThisWeek ? Number(points, count) : 0;
    points[count] = before + 1;
    points[date] = DateOf(now);
    return before;
}

// ---- Learning

const json::object* BoughtBy(Call& call, const json::object& hero, int listId) {
    // Purchases are matched by unit_id, the kind of hero, and not by the record key of one hero.
    for (const auto& [srl, record] : call.player["unitPassiveInvens"])
        if (Number(record, "unit_id") == Number(hero, "unit_id") &&
            Number(record, "passive_list_id") == listId)
            return &record;
    return nullptr;
}
// A passive is open to a hero either through the unit's own list or through its job type.
bool CanLearn(const json::object& hero, int listId) {
    const UnitPassive* const own = Rows<UnitPassive>()[Number(hero, "unit_id")];
    if (own && own->listId.Contains(listId)) return true;
    const Unit* const unit = Rows<Unit>()[Number(hero, "unit_id")];
    return unit && Tables().jobPassives[listId][unit->jobType] == 1;
}

void ChangePassive(Call& call) {
    json::object& hero = HeroOf(call, "unitId");
    const PassiveList* const entry = Rows<PassiveList>()[call.arguments.Get("passiveListId", 0)];
    const int place = call.arguments.Get("index", 0) - 1, jobLevel = Number(hero, "job_level");
    // Places open with the job level: the first at 0, the second at 2, the third at 4.
    Require(place >= 0 && place < std::ssize(places) && jobLevel >= place * 2, "invalid place");
    Require(entry && CanLearn(hero, entry->id) && LevelOf(hero) >= entry->lv && jobLevel >= entry->jobLv,
            "invalid passive");
    // The same passive can't fill two places, nor be put again where it already is.
    for (const char* const other : places) Require(Number(hero, other) != entry->id, "invalid passive");
    // Points are paid only the first time; later the passive can be swapped in again for nothing.
    // The price is kept in the record because ResetPassive refunds from there, not from the table.
    if (!BoughtBy(call, hero, entry->id)) {
        AddPoints(call, -entry->point);
        call.player["unitPassiveInvens"].Add({{"unit_id", hero["unit_id"]},
                                              {"passive_list_id", entry->id},
                                              {"purchased", 1},
                                              {"purchase_price", entry->point}});
    }
    hero[places[place]] = entry->id;
}

// ---- Resetting

void ResetPassive(Call& call) {
    json::object& hero = HeroOf(call, "unit_id");
    int refund = 0;
    // Keys are collected here and the records removed after the loop, which mustn't lose entries
    // while it runs.
    std::vector<Key> bought;
    for (const auto& [srl, record] : call.player["unitPassiveInvens"])
        if (Number(record, "unit_id") == Number(hero, "unit_id")) {
            refund += Number(record, "purchase_price");
            bought.push_back(srl);
        }
    // Comes before the three ways to pay, so a reset without effect uses up neither a free turn
    // nor a ticket nor gold.
    Require(!bought.empty(), "nothing to reset");
    if (call.arguments.Get("isFree", false)) {
        // CountThisWeek returns the number before this reset, so "less than" allows exactly
        // MaxPassiveResetCount free ones a week.
        Require(CountThisWeek(call, "reset_count", "reset_date") < ClientConst::MaxPassiveResetCount,
                "not free");
    } else if (call.arguments.Get("useTicket", false)) {
        PayItems(call.player, Ids::passiveReset, 1);
    } else {
        const auto& costs = ClientConst::PassiveResetRefillCost;
        const int before = CountThisWeek(call, "refill_count", "refill_date");
        // The price rises within the week and stays at the last entry. The first paid reset takes
        // costs[1]; if the table had 4 entries, the third and all later ones would take costs[3].
        Pay(call.player, GoodsType::Gold, costs[std::min<int>(before + 1, std::size(costs) - 1)]);
    }
    for (const Key srl : bought) call.player["unitPassiveInvens"].Remove(srl);
    for (const char* const place : places) hero[place] = 0;
    AddPoints(call, refund);
    call.reply["gainedItem"] = {{"itemID", Ids::passivePoint}, {"amount", refund}};
}

// The bounds keep out zero and negative amounts, which would turn the purchase round, and limit
// the product with the price.
void PurchasePoints(Call& call) {
    const int points = call.arguments.Get("point", 0);
    Require(points >= 1 && points <= 999, "invalid amount");
    Require(GoodsOf(call.player, GoodsType::Gold) >= points * ClientConst::PASSIVE_EQUIP_COST, "lack money");
    Pay(call.player, GoodsType::Gold, points * ClientConst::PASSIVE_EQUIP_COST);
    AddPoints(call, points);
    call.reply["gainedItem"] = {{"itemID", Ids::passivePoint}, {"amount", points}};
}

const Serves passives({{"/unit/getPassiveInven",
                        [](Call& call) { HeroOf(call, "unit_id"); }},  // the login has told the passives
                       {"/unit/changePassive", ChangePassive},
                       {"/unit/resetPassive", ResetPassive},
                       {"/unit/purchasePassivePoint", PurchasePoints}});

}  // namespace
