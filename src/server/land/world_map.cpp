// The world map's side of the local game server: regions that are opened, taxes, and instances.
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/towns.h"
#include "server/people/mail.h"

using EnumData::GoodsType;
using EnumData::LeaderEffectType;
using EnumData::TownBuildingType;

namespace {

// ---- Regions

void OpenTown(Call& call) {
    const int cloudId = call.arguments.Get("cloudid", 0);
    const Cloud* const cloud = Rows<Cloud>()[cloudId];
    Require(cloud, "no such region");
    Require(LordLevel(call.player) >= cloud->needLordLevel, "not enough lord level");
    const auto towns = Rows<Town>().Where([&](const Town& town) { return town.cloud == cloudId; });
    // A town is known once it has a record, whoever owns it. The loop below passes over known
    // towns, as it would otherwise set the owner of the player's own ones to 0.
    const auto isKnown = [&](const Town* town) {
        return call.player["towns"].Find(static_cast<std::uint64_t>(town->id)) != nullptr;
    };
    // This also refuses a region without towns, because all of none are known. So nobody pays for
    // nothing.
    Require(!std::ranges::all_of(towns, isKnown), "already opened");
    Pay(call.player, GoodsType::Silver, cloud->needSilver);
    for (const Town* const town : towns)
        if (!isKnown(town))
            call.player["towns"].ChangeOrAdd(static_cast<std::uint64_t>(town->id))["owner"] = 0;
    call.reply["cloudid"] = cloudId;
    call.reply["cost"] = cloud->needSilver;
}

// ---- Taxes

// The goods that a castle produces, their store in the castle, and the limit of the player's own store.
constexpr struct Produce {
    // Food has to stay first and silver second: ProduceOf and TaxTowns pick them by their places.
    GoodsType goods;
    // Names of members: the first four are in the town's record, the last one is in the record of
    // the user.
    const char *kept, *date, *plantLevel, *storageLevel, *limitLevel;
    TownBuildingType plant, storage, limit;
    LeaderEffectType harvestEffect, storageEffect;
} produce[] = {
    {GoodsType::Food, "keep_food", "food_harvest_date", "farm", "food_storage", "max_food_lev",
     TownBuildingType::FOOD_PLANT, TownBuildingType::FOOD_STORAGE, TownBuildingType::USER_TOTAL_FOOD,
     LeaderEffectType::HarvestFoodAdd, LeaderEffectType::StorageFoodAdd},
    {GoodsType::Silver, "keep_silver", "silver_harvest_date", "market", "silver_storage", "max_silver_lev",
     TownBuildingType::SILVER_PLANT, TownBuildingType::SILVER_STORAGE, TownBuildingType::USER_TOTAL_SILVER,
     LeaderEffectType::HarvestSilverAdd, LeaderEffectType::StorageSilverAdd}};

// A record without the level counts as level 1, and a building without a function row yields 0.
// The limit of the player's own store is asked for with town 0.
std::int64_t ValueOf(int townId, TownBuildingType building, const json::object& record, const char* level) {
    const int group = TownUtil::GetFunctionGroupId(townId, building);
    const int id = TownUtil::GetFunctionIdByLevel(group, Number(record, level, 1));
    const TownFunction* const function = Rows<TownFunction>()[id];
    return function ? function->resultValue : 0;
}

// What the lord and the town's mayor add, in percent.
int BonusOf(Holder& player, const json::object& town, int townId,
            std::initializer_list<LeaderEffectType> types, std::span<const int> ranges) {
    // A town without a mayor gets an empty effect, so only the lord's counts.
    const json::object* const mayor = player["units"].First("unit_id", NumberOf(town, "mayor_unit"));
    const auto ofMayor =
        mayor ? LeaderEffect::OfMayor(Number(*mayor, "unit_id"), LevelOf(*mayor)) : LeaderEffect();
    // The number of decks that defend this town goes into the sum as well.
    const auto defenders = std::ranges::count_if(player["townDefenseDecks"], [=](const auto& each) {
        return NumberOf(each.second, "town_id") == townId;
    });
    return LeaderEffect::Sum(EffectOfLord(player).In(types, ranges), ofMayor.In(types, ranges),
                             static_cast<std::size_t>(defenders));
}

// What is in the town's store, with all that has grown since the last time. The client reckons the same by
// itself, so WORLD_SPEED doesn't count here.
std::int64_t StoreOf(const World& world, Holder& player, int townId, const Produce& of) {
    const json::object& town = player["towns"][static_cast<std::uint64_t>(townId)];
    const DateTime now = world.Now();
    // Without a date the time is 0 hours, so nothing has grown yet.
    const double hours = (now - JsonObject(town).Get(of.date, now)).totalHours();
    const int harvestBonus =
        BonusOf(player, town, townId, {LeaderEffectType::HarvestAllAdd, of.harvestEffect},
                LeaderEffect::RangesOf(townId, of.plant));
    const int storageBonus =
        BonusOf(player, town, townId, {LeaderEffectType::StorageAllAdd, of.storageEffect},
                LeaderEffect::RangesOf(townId));
    // A storage of 1000 with a bonus of 20 percent holds 1200.
    const std::int64_t most = ValueOf(townId, of.storage, town, of.storageLevel) * (100 + storageBonus) / 100;
    const auto perHour = static_cast<double>(ValueOf(townId, of.plant, town, of.plantLevel));
    // The bonuses of this moment count for the whole time since the last date. 100 an hour over
    // 2.5 hours with 20 percent make 300. The upper bound keeps the number within what the cast
    // can take after a very long time.
    const auto grown = static_cast<std::int64_t>(std::min(perHour * hours * (100 + harvestBonus) / 100, 1e9));
    // With 50 kept and 300 grown the store has 350, unless it holds less. What goes beyond is
    // lost.
    return std::min(NumberOf(town, of.kept) + grown, most);
}
// Amount and date belong together: StoreOf adds the growth since the date to the amount, so a new
// amount with the old date would count that growth twice.
void Keep(const World& world, Holder& player, int townId, const Produce& of, std::int64_t amount) {
    json::object& town = player["towns"].Change(static_cast<std::uint64_t>(townId));
    town[of.kept] = amount;
    town[of.date] = DateOf(world.Now());
}
// Everything but food is taken for silver, so callers should pass only these two.
const Produce& ProduceOf(GoodsType goods) { return produce[goods == GoodsType::Food ? 0 : 1]; }

// Goods beyond the limit of the player's stores stay in the town.
int Tax(Call& call, int townId, const Produce& of) {
    const std::int64_t ready = StoreOf(call.world, call.player, townId, of);
    const std::int64_t room =
        ValueOf(0, of.limit, call.player.user(), of.limitLevel) - GoodsOf(call.player, of.goods);
    // With 500 ready and room for 200, 200 are taken and 300 stay. The room is below 0 when the
    // player already has more than the limit, and then nothing is taken.
    const auto taken = static_cast<int>(std::clamp<std::int64_t>(ready, 0, std::max<std::int64_t>(room, 0)));
    // Written even if nothing is taken. The growth up to now then becomes part of the kept amount.
    Keep(call.world, call.player, townId, of, ready - taken);
    if (taken > 0) Give(call.player, of.goods, taken);
    return taken;
}

// The towns are taxed one after the other, and each finds the room that the earlier ones left.
// With room for 300 and 200 ready in each of two towns, the first gives 200 and the second 100.
void TaxTowns(Call& call, const std::vector<int>& ids) {
    int sums[std::size(produce)]{};
    for (const int id : ids)
        for (std::size_t i = 0; i < std::size(produce); ++i) sums[i] += Tax(call, id, produce[i]);
    call.reply["addFood"] = sums[0];
    call.reply["addSilver"] = sums[1];
}

// Only towns of type 0 are castles. An unknown number or a town without a record gives false.
bool IsOwnCastle(Holder& player, int id) {
    const Town* const row = Rows<Town>()[id];
    return row && row->type == 0 && IsOwn(player, player["towns"].Find(static_cast<std::uint64_t>(id)));
}
void HarvestTown(Call& call) {
    const int id = call.arguments.Get("townid", 0);
    // Has to come before the check, which would refuse a town just lost without telling why.
    if (TellFallen(call, id)) return;
    Require(IsOwnCastle(call.player, id), "not a castle");
    TaxTowns(call, {id});
}
void HarvestAllTowns(Call& call) {
    auto ids = EachIn<int>(call.arguments, "townids");
    // The player may not know yet that somebody has taken one of them.
    std::erase_if(ids, [&](int id) { return !IsOwnCastle(call.player, id); });
    TaxTowns(call, {ids.begin(), ids.end()});
    call.reply["interval"] = TaxInterval(call.world);
}

// ---- States: who has all towns of one has conquered it

// Whether the player has all towns of the state; none for a state without towns.
std::optional<bool> OwnsState(Holder& player, const State& state) {
    // Three answers: callers must tell a state without towns from one that isn't conquered, as all
    // of no towns would count as owned.
    const auto towns = Rows<Town>().Where([&](const Town& town) { return town.state == state.id; });
    if (towns.empty()) return std::nullopt;
    return std::ranges::all_of(towns, [&](const Town* town) {
        return IsOwn(player, player["towns"].Find(static_cast<std::uint64_t>(town->id)));
    });
}
// The flag remembers the conquest; for the union of the land it is what keeps the reward from
// coming twice. The rewards of several states gather in the same object.
void RewardConquest(Call& call, const State& state, json::object& rewards) {
    if (state.flag > 0)
        call.player["saveFlags"].ChangeOrAdd(static_cast<std::uint64_t>(state.flag))["save_value"] = 1;
    GiveReward(call, EnumData::RewardType{state.type0}, state.reward0, rewards);
}

// Once a day a conquered state sends its tribute.
void SendTribute(Call& call, const State& state) {
    const std::string today = call.world.Now().ToString("yyyyMMdd");
    json::object& tribute = call.player["_tributes"].ChangeOrAdd(static_cast<std::uint64_t>(state.id));
    // The day is kept for each state, so a state conquered later on the same day still sends its
    // own tribute.
    if (JsonObject(tribute).Get("day", "") == today) return;
    tribute["day"] = today;
    SendMail(call.world, call.player, state.dailyMail, mailOfTheGame);
}

void TellStates(Call& call) {
    Holder& player = call.player;
    json::object rewards;
    bool isAnyNew = false, areAll = true;
    for (const State& state : Rows<State>()) {
        const auto isConquered = OwnsState(player, state);
        // States without towns are passed over and don't hinder the union of the land.
        if (!isConquered) continue;
        areAll = areAll && *isConquered;
        if (*isConquered) SendTribute(call, state);
        const auto key = static_cast<std::uint64_t>(state.id);
        const json::object* const known = player["states"].Find(key);
        const auto was = [&](const char* what) { return known && JsonObject(*known).Get(what, false); };
        // The request after a loss sets "didLost". At the next one the state is no longer known as
        // conquered, so this is false and the mark is taken back.
        const bool isLost = was("isConquered") && !*isConquered;  // the loss is told once
        // Judged by "everConquered", so a state that is lost and taken again brings no second
        // reward.
        const bool isNew = *isConquered && !was("everConquered");
        // Unchanged states aren't written. The last condition is needed after NoteConquests, which
        // has already set "isConquered" though the reward is still due.
        if (known && was("isConquered") == *isConquered && was("didLost") == isLost && !isNew) continue;
        json::object& record = player["states"].ChangeOrAdd(key);
        record["isConquered"] = *isConquered;
        record["didLost"] = isLost;
        if (!isNew) continue;
        record["everConquered"] = isAnyNew = true;
        RewardConquest(call, state, rewards);
    }
    const State* const land = Rows<State>()[ClientConst::UNIFICATION_ID];
    // The flag is missing only until the first union, as RewardConquest sets it.
    const bool isUnited =
        areAll && land && land->flag > 0 && !player["saveFlags"].Find(static_cast<std::uint64_t>(land->flag));
    if (isUnited) RewardConquest(call, *land, rewards);
    call.reply["stateConquered"] = isAnyNew;
    call.reply["allConquered"] = isUnited;
    call.reply["rewardSet"] = std::move(rewards);
}

// ---- Instances

std::vector<int> IdsOf(const JsonObject& arguments, const char* member) {  // the list is sent as text
    // Anything but a list gives no numbers, and entries that aren't whole numbers are left out:
    // [3, "x", 5] gives 3 and 5.
    const json::value ids = ParseJson(arguments.Get(member, "[]"));
    std::vector<int> read;
    if (ids.is_array())
        for (const json::value& id : ids.as_array())
            if (id.is_int64()) read.push_back(static_cast<int>(id.as_int64()));
    return read;
}

// An instance whose "expire" is 0 stays open without a limit.
bool IsOver(const Instance& row, const json::object& record, DateTime now) {
    const DateTime opened = JsonObject(record).Get("open_date", DateTime::MinValue);
    return row.expire > 0 && opened + TimeSpan::FromMinutes(row.expire) < now;
}
// A negative weekday means every day.
bool IsOpenOn(const Instance& row, DateTime now) {
    return row.weekday < 0 || PermanentDataUtil::CheckInstanceWeekday(row, Util::CalcDayOfWeek(now));
}

// Whether the instance was cleared so often today that it opens again tomorrow.
bool IsDoneToday(const World& world, const Instance& row, const json::object& record) {
    const DateTime last = JsonObject(record).Get("last_play_date", DateTime::MinValue);
    // The time from the last clearing until midnight. Cleared at 18:00 this is 6 hours; in a world
    // that halves its spans the instance is free again at 21:00.
    const TimeSpan restOfDay = last.date() + TimeSpan::FromDays(1) - last;
    return NumberOf(record, "day_count") >= row.dayCnt && world.Now() < last + world.Shorten(restOfDay);
}

void CheckInstances(Call& call) {
    const DateTime now = call.world.Now();
    const json::object* const pedlar = call.player["_pedlar"].Find(1);
    const bool canPedlarCome = pedlar && JsonObject(*pedlar).Get("mayCome", false);
    // The permission counts for this request alone and is used up even if no pedlar is asked for.
    if (canPedlarCome) call.player["_pedlar"].Change(1)["mayCome"] = false;
    ServerRecords& instances = call.player["instances"];
    for (const int id : IdsOf(call.arguments, "cooltimeInsts"))
        if (const Instance* const row = Rows<Instance>()[id]; row && row->coolTimeFlag > 0)
            call.player["saveFlags"].ChangeOrAdd(
                static_cast<std::uint64_t>(row->coolTimeFlag))["save_value"] = row->coolTimeFlagVal;
    // The request only proposes instances. Each one has to pass the conditions below, and one that
    // fails is passed over without an error.
    for (const int id : IdsOf(call.arguments, "newInsts")) {
        const Instance* const row = Rows<Instance>()[id];
        const auto key = static_cast<std::uint64_t>(id);
        const json::object* const known = instances.Find(key);
        if (!row || LordLevel(call.player) < row->minRank) continue;
        // An instance that was never closed gets the earliest date, so its cooling time is always
        // over.
        const DateTime closed =
            known ? JsonObject(*known).Get("closed_date", DateTime::MinValue) : DateTime::MinValue;
        // One that is still running stays as it is. One whose time is over is closed and goes
        // through the checks below like any other, so it may open again in the same request.
        if (known && NumberOf(*known, "active") == 1) {
            if (!IsOver(*row, *known, now)) continue;
            instances.Change(key)["active"] = 0;  // the instance opens anew on its next day
        }
        if (row->type == Instance::pedlar && !canPedlarCome) continue;
        if (!IsOpenOn(*row, now)) continue;
        if (closed + TimeSpan::FromMinutes(row->coolTime) > now) continue;
        // Has to be asked before the count of the day is set back to 0 below.
        if (known && IsDoneToday(call.world, *row, *known)) continue;
        json::object& record = instances.ChangeOrAdd(key);
        SetAll(record, {"active", "is_new"}, 1);
        record["open_date"] = DateOf(now);
        record["day_count"] = 0;
    }
}

void SetInstancePosition(Call& call) {
    json::object& instance =
        call.player["instances"].Change(static_cast<std::uint64_t>(call.arguments.Get("instID", 0)));
    instance["pos_x"] = call.arguments.Get("posX", 0);
    instance["pos_y"] = call.arguments.Get("posY", 0);
    // CheckInstances marks an opened instance as new. The mark goes only when the request says
    // that it was seen; a mere move leaves it.
    if (call.arguments.Get("seen", false)) instance["is_new"] = 0;
}

}  // namespace

// StoreOf reckons the whole time with the present levels. If a plant went from 100 to 200 an hour
// after 5 hours without this call, the town would have 1000 instead of 500.
void KeepProduce(Call& call, int townId) {
    for (const Produce& of : produce)
        Keep(call.world, call.player, townId, of, StoreOf(call.world, call.player, townId, of));
}
int LootIn(const World& world, Holder& player, int townId, GoodsType goods) {
    const json::object& town = player["towns"][static_cast<std::uint64_t>(townId)];
    const int bonus =
        BonusOf(player, town, townId, {LeaderEffectType::SafeAdd}, LeaderEffect::RangesOf(townId));
    // The safe's share is in percent and the bonus raises it in proportion: 30 with a bonus of 50
    // make 45, so of 1000 attackers can take 550. From 100 percent on they get nothing.
    const std::int64_t safe =
        ValueOf(townId, TownBuildingType::SAFE, town, "depository") * (100 + bonus) / 100;
    return static_cast<int>(StoreOf(world, player, townId, ProduceOf(goods)) *
                            std::max<std::int64_t>(0, 100 - safe) / 100);
}
// The amount isn't checked against the store here, so it should come from LootIn or be smaller.
void TakeFromStore(const World& world, Holder& player, int townId, GoodsType goods, int amount) {
    const Produce& of = ProduceOf(goods);
    Keep(world, player, townId, of, StoreOf(world, player, townId, of) - amount);
}

namespace {

const Serves worldMap({{"/town/openTown", OpenTown},
                       {"/town/harvestTown", HarvestTown},
                       {"/town/harvestAllTowns", HarvestAllTowns},
                       {"/state/requestWorldmapInfo", TellStates},
                       {"/instance/checkInstances", CheckInstances},
                       {"/instance/setInstancePosition", SetInstancePosition}});

}  // namespace

// Notes the conquest at once, so that a loss before the next TellStates is still noticed there.
// "everConquered" is left alone, because TellStates gives the reward by it.
void NoteConquests(Holder& player) {
    for (const State& state : Rows<State>())
        if (OwnsState(player, state).value_or(false))
            player["states"].ChangeOrAdd(static_cast<std::uint64_t>(state.id))["isConquered"] = true;
}
