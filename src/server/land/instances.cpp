// Instances: their battles, and clearing them without one.
#include "server/land/instances.h"

#include "core/client_const.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "player/missions/user_instance.h"
#include "server/commerce/shops.h"
#include "server/contests/seasons.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"

using Key = ServerRecords::Key;

// EndBattle calls this for a defeat and NoteVictory for a victory, so tries include both.
static void CountTry(json::object& instance) { instance["try_count"] = NumberOf(instance, "try_count") + 1; }

// Won battles and instant clears both go through here, so they share the day's count and the
// closing. The seals aren't touched: EndBattle sets them on the record that is returned.
json::object& NoteVictory(Call& call, const Instance& row) {
    json::object& instance = call.player["instances"].Change(static_cast<Key>(row.id));
    // This victory is included: with a dayCnt of 3 and 2 victories before, today is 3 and the
    // instance closes.
    const std::int64_t today = NumberOf(instance, "day_count") + 1;
    const DateTime now = call.world.Now();
    instance["day_count"] = today;
    instance["last_play_date"] = DateOf(now);
    instance["is_new"] = 0;
    instance["total_count"] = NumberOf(instance, "total_count") + 1;
    CountTry(instance);
    CountForRanking(call.world, call.player, ClientConst::RANK_BOSS);
    if (row.setFlag > 0)
        call.player["saveFlags"].ChangeOrAdd(static_cast<Key>(row.setFlag))["save_value"] = row.setVal;
    if (today >= row.dayCnt) {
        instance["active"] = 0;
        // Clients count the table's cool time from this date on, and only when it lies after the opening.
        const TimeSpan coolTime = TimeSpan::FromMinutes(row.coolTime);
        // The date is set back by the time saved. If a cool time of 60 minutes is shortened to 45,
        // closed lies 15 minutes ago, and a client that adds 60 minutes opens the instance 45
        // minutes from now.
        const DateTime closed = now - (coolTime - call.world.Shorten(coolTime));
        instance["closed_date"] = DateOf(closed);
        // Setting the date back can put it at or before the opening. If the instance opened 10
        // minutes ago and closed is 15 minutes ago, the opening moves to one second before closed,
        // which keeps their order.
        if (JsonObject(instance).Get("open_date", DateTime::MinValue) >= closed)
            instance["open_date"] = DateOf(closed - TimeSpan::FromSeconds(1));
    }
    if (row.type == Instance::pedlar) {
        const DateTime until = now + TimeSpan::FromMinutes(ClientConst::pedlarAlivenessTime);
        json::object& pedlar = call.player["_pedlar"].ChangeOrAdd(1);
        pedlar["until"] = DateOf(until);
        call.reply["pedlarStoreOpened"] = true;
        call.reply["packManLimitTime"] = pedlar["until"];
        // A stock's key is its shop mode plus one. Its validDate is set to the present, and
        // without a stock there is nothing to end.
        constexpr Key hisStock = ToInt(EnumData::ShopMode::PACKMAN) + 1;
        // The next stock has a number of its own, so that orders from this one aren't taken for it.
        if (call.player["_stores"].Find(hisStock))
            call.player["_stores"].Change(hisStock)["validDate"] = DateOf(call.world.Now());
    }
    return instance;
}

int GiveSpoils(Call& call, const Instance& row, json::object& rewards, int averageUnitLevel) {
    using enum EnumData::EventType;
    const EnumData::EventType type{row.eventType};
    // Other event types bring the single reward even to subscribers.
    const bool isBonus =
        (type == Normal || type == Special) && IsSubscribed(call, EnumData::SubScriptionType::Instance_31);
    for (int i = 0; i < (isBonus ? 2 : 1); ++i)
        GiveReward(call, EnumData::RewardType{row.type0}, row.reward0, rewards, averageUnitLevel);
    call.reply["isBonus"] = isBonus;
    // Stands outside the loop, so the bonus doubles the reward but not the experience. A minRank
    // of 10 gives 40 + 2 * 10 = 60.
    const int exp = 40 + 2 * row.minRank;
    GiveUserExp(call.player, exp);
    return exp;
}

namespace {

// ---- Battles

// The map tells the price, and lets everybody enter: who has less pays what is there.
void PayEntry(Holder& player, const Instance& row) {
    using enum EnumData::GoodsType;
    // With a cost of 30 and 20 in hand the clamp gives 20; a negative cost becomes 0 instead of
    // adding goods.
    for (const auto& [goods, cost] :
         {std::pair(Food, row.food), {Silver, row.silver}, {Gold, row.gold}, {Stamp, row.honor}})
        Pay(player, goods, std::clamp(cost, 0, GoodsOf(player, goods)));
    // Takes one piece for each entry of the list and passes over items that the player lacks.
    for (const int item : row.itemUse)
        if (CountItems(player, item) > 0) PayItems(player, item, 1);
}

void StartBattle(Call& call) {
    const int id = call.arguments.Get("instID", 0);
    // Must come before everything else: going on with a battle must not charge the entry again or
    // draw new finds.
    if (IsContinued(call, "instance", id)) return;
    json::object& instance = call.player["instances"].Change(static_cast<Key>(id));
    Require(NumberOf(instance, "active") == 1, "the instance is closed");
    instance["is_new"] = 0;
    // Without a row there is no price and nothing to find, but the battle still begins.
    const Instance* const row = Rows<Instance>()[id];
    if (row) PayEntry(call.player, *row);
    BeginBattle(call, "instance", id);
    if (const BattleMap* const map = row ? Rows<BattleMap>()[row->battlemap] : nullptr)
        PrepareFinds(call, map->eventScript);
}

void EndBattle(Call& call) {
    const int id = call.arguments.Get("instID", 0);
    const Instance* const row = Rows<Instance>()[id];
    Require(row, "no such instance");
    CloseBattle(call, "instance", id);
    // The client's grade is also the bound of the loop over ofSeals below, which has three
    // entries, so MAX_MISSION_SEAL must not be greater than 3.
    const int grade = std::clamp(call.arguments.Get("stamp", 0), 0, ClientConst::MAX_MISSION_SEAL);
    call.reply["victoryGrade"] = grade;
    if (!call.arguments.Get("isWin", false)) {
        // A defeat counts as a try and leaves the day's victories, the seals and the rewards
        // alone.
        CountTry(call.player["instances"].Change(static_cast<Key>(id)));
        return;
    }

    json::object& instance = NoteVictory(call, *row);
    // Read before the record is overwritten, because the rewards below depend on the seals held
    // until now. A worse victory later doesn't lower them.
    const auto before = Number(instance, "stamp");
    instance["stamp"] = std::max(before, grade);
    json::object given;
    const int exp = GiveSpoils(call, *row, given, LevelOfMarch(call.player));
    GiveProvisions(call, given);
    const std::pair<int, int> ofSeals[] = {
        {row->type1, row->reward1}, {row->type2, row->reward2}, {row->type3, row->reward3}};
    // Going from 1 seal to 3 visits the indices 1 and 2, thus reward2 and reward3. If the grade is
    // no better than before, the loop doesn't run.
    for (int seal = before; seal < grade; ++seal)  // each seal's reward comes once
        if (const auto& [type, reward] = ofSeals[seal]; reward > 0)
            GiveReward(call, EnumData::RewardType{type}, reward, given);
    TellVictory(call, exp, std::move(given));
    const bool isForTown = row->entry == ToInt(EnumData::InstanceEntry::Override);
    // ChangeOrAdd makes a record for a town that has none, so that its owner can be compared. A
    // town that is the player's already isn't conquered again.
    if (isForTown && NumberOf(call.player["towns"].ChangeOrAdd(static_cast<Key>(row->town)), "owner") !=
                         static_cast<std::int64_t>(call.player.uid))
        Conquer(call, row->town, call.arguments.Get("mayorUnitID", 0));
}

void CheckMarch(Call& call, int id) {
    const json::object* const instance = call.player["instances"].Find(static_cast<Key>(id));
    Require(instance && NumberOf(*instance, "active") == 1, "invalid instance");
}
// Ties CheckMarch to the name "instance", the same one that StartBattle and EndBattle pass on.
const BattleKind kind({.kind = "instance", .mode = EnumData::BattleMode::Instance, .check = CheckMarch});

// ---- The pedlar, whose rescue opens his shop

// After one victory in four, and after each expedition, the next check of instances lets him come.
void CheckPedlar(Call& call) {
    // If forcibly is set, nothing is drawn.
    const bool mayCome = call.arguments.Get("forcibly", false) || call.world.Draw(1, 4) == 1;
    // A failed draw doesn't take back a mayCome from earlier; the packet tells the result of this
    // call alone.
    if (mayCome) call.player["_pedlar"].ChangeOrAdd(1)["mayCome"] = true;
    call.packet["needCheckInstance"] = mayCome;
}

// ---- Clearing them at once

struct CannotClear {
    // Holds a string literal, so the pointer is still valid in the handler that catches it.
    const char* errorCode;
};

void Clear(Call& call) {
    const int id = call.arguments.Get("instanceId", 0);
    const Instance* const row = Rows<Instance>()[id];
    const json::object& known = call.player["instances"][static_cast<Key>(id)];
    if (!row || row->autoClear != 1 || NumberOf(known, "active") != 1)
        throw CannotClear{"inactivated instance"};
    // All seals are needed, so there are no seal rewards left to give here, unlike in EndBattle.
    if (NumberOf(known, "stamp") != ClientConst::MAX_MISSION_SEAL) throw CannotClear{"not 3stamp"};

    json::object& counts = CountsOfToday(call);
    const int used = Number(counts, "auto_clear_instance");
    // With a VIP value of 4 and 4 used, nothing is free and the full number of tickets is due;
    // with 3 used and a price of 2, one is free and one is paid.
    const int free = std::clamp(VipValue(call.player, "무료토벌") - used, 0, row->needAutoTicket);
    const int tickets = row->needAutoTicket - free;
    // The last check before anything changes: a refusal leaves the day's count, the tickets and
    // the instance as they were.
    if (CountItems(call.player, UserInstance::autoClearTicket) < tickets) throw CannotClear{"no ticket"};
    counts["auto_clear_instance"] = used + free;
    if (tickets > 0) PayItems(call.player, UserInstance::autoClearTicket, tickets);

    NoteVictory(call, *row);
    json::object rewards;
    // No march takes part, so the level comes from LevelOfBest instead of LevelOfMarch.
    GiveSpoils(call, *row, rewards, LevelOfBest(call.player));
    call.reply["rewardSet"] = std::move(rewards);
}

void AutoClear(Call& call) {
    try {
        // A refusal becomes part of a normal reply; exceptions of other types go on to the caller.
        Clear(call);
    } catch (const CannotClear& why) {
        call.reply["autoClearError"] = {{"errorCode", why.errorCode}};
    }
}

const Serves instances({{"/instance/instanceBattleStart", StartBattle},
                        {"/instance/instanceBattleEnd", EndBattle},
                        {"/pedlar/checkPedlarInstance", CheckPedlar},
                        {"/instance/autoClearInstance", AutoClear}});

}  // namespace
