// Raids on the local game server: one boss at a time for each player, who wears it down in several battles. A
// hero who has fought the boss rests until he is recovered.
#include "server/land/raids.h"

#include "core/client_const.h"
#include "core/game_time.h"
#include "data/tables/raids.h"
#include "data/tables/units.h"
#include "player/missions/user_instance.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

// Only writes the refusal into the packet and doesn't throw. The caller must return at once, and
// whatever it changed before stays changed.
void RefuseRaid(Call& call, int code) {
    call.packet["success"] = false;
    call.packet["errorType"] = code;
}

// Guild code refuses by throwing, while clients of raids expect a number. The two refusals about
// membership and permission become 1017 and 1018; others are thrown on unchanged.
void ServeMember(Call& call, ServerHandler serve) {
    try {
        serve(call);
    } catch (const Refusal& refusal) {
        const std::string_view why = refusal.what();
        if (why != "guild_err_not_in_guild" && why != "guild_err_no_permission") throw;
        RefuseRaid(call, why == "guild_err_not_in_guild" ? 1017 : 1018);
    }
}

// Gives the loot of `times` victories at once and writes it to "items", replacing what was there.
// At difficulty 2 and 3 times, that is 5 * 3 * 3 = 45 souls and 2 * 3 = 6 steles; difficulty 0
// gives no stele.
void GiveRaidLoot(Call& call, const Raid& raid, int times, json::object& rewards) {
    constexpr struct {
        int soul, stele;
    } ofBeasts[] = {{ClientConst::RaidStuffSoulBD, ClientConst::RaidStuffSteleBD},
                    {ClientConst::RaidStuffSoulVB, ClientConst::RaidStuffSteleVB},
                    {ClientConst::RaidStuffSoulWT, ClientConst::RaidStuffSteleWT},
                    {ClientConst::RaidStuffSoulBT, ClientConst::RaidStuffSteleBT}};
    const auto& [soul, stele] = ofBeasts[std::clamp(raid.raidType, 1, 4) - 1];
    json::array items;
    for (const auto& [item, amount] :
         {std::pair(soul, 5 * (raid.difficulty + 1)), {stele, raid.difficulty}}) {
        if (amount <= 0) continue;
        GiveItems(call.player, item, amount * times);
        items.push_back({{"itemID", item}, {"amount", amount * times}, {"exp", 0}});
    }
    rewards["items"] = std::move(items);
}

// Sends the heroes of the request into battle: they rest from now on, and one entry is spent.
// Returns false for a hero who isn't the player's or has already fought. The record is written
// only at the end, so a refusal changes nothing.
bool SendHeroes(Call& call, json::object& record) {
    const json::value units = ParseJson(call.arguments.Get("units", "[]"));
    Require(units.is_array(), "no heroes");
    json::value used = ParseJson(JsonObject(record).Get("used_units", "[]"));
    if (!used.is_array()) used = json::array();
    for (const json::value& unit : units.get_array()) {
        const std::int64_t* const id = unit.if_int64();
        if (!id || !call.player["units"].First("unit_id", *id) ||
            std::ranges::find(used.get_array(), unit) != used.get_array().end())
            return false;
        // Added at once, so that a hero named twice in the same request is found as used the
        // second time.
        used.get_array().push_back(unit);
    }
    record["used_units"] = json::serialize(used);
    record["enter_count"] = NumberOf(record, "enter_count") + 1;
    return true;
}

// The highest price among the rows reached so far, whatever their order. With 100 from the 1st
// time and 200 from the 3rd, the 2nd costs 100 and the 5th 200; beyond the last row the price
// stays. Without a matching row it is 0.
int ReentryPrice(std::int64_t times, bool isOfGuild) {
    int price = 0;
    for (const ReentCost& row : Rows<ReentCost>())
        if (row.rCount <= times) price = std::max(price, isOfGuild ? row.reentCost1 : row.reentCost0);
    return price;
}

namespace {

constexpr int personal = 0;  // EnumData::RaidUseType

// Chooses the handler by the request's "useType"; a request without one is personal.
template <ServerHandler ofPlayer, ServerHandler ofGuild>
void Either(Call& call) {
    (call.arguments.Get("useType", personal) == personal ? ofPlayer : AsMember<ofGuild>)(call);
}

// The row of the raid that the request names. It returns a reference, so it throws where there is
// no row. A request for a guild's raid is refused here too, which matters for handlers that are
// served without Either.
const Raid& RaidOf(Call& call) {
    const int type = call.arguments.Get("raidType", 0), difficulty = call.arguments.Get("difficulty", 0);
    Require(call.arguments.Get("useType", personal) == personal, "1017");
    const Raid* const raid = PermanentDataUtil::GetRaidData(type, personal, difficulty);
    Require(raid, "1016");
    return *raid;
}

// The player's record for this type of boss, filled in at its first use. "raid_type" marks a
// record as filled. The highest difficulty starts at 0, so only difficulty 0 can be summoned at
// first.
json::object& InfoOf(Call& call, int raidType) {
    json::object& info = call.player["raidInfos"].ChangeOrAdd(static_cast<Key>(raidType));
    if (!info.contains("raid_type")) {
        SetAll(info, {"srl", "raid_type"}, raidType);
        SetAll(info, {"highest_difficulty", "cur_difficulty", "summon_count"}, 0);
        SetAll(info, {"summon_refresh_count", "enter_count", "enter_refresh_count", "hp"}, 0);
        info["last_summon_date"] = "0000-00-00 00:00:00";
        info["used_units"] = "[]";
    }
    return info;
}

// The row of the difficulty that was summoned last, which needn't be the one in the request; null
// when there is none.
const Raid* RowOf(const json::object& info) {
    return PermanentDataUtil::GetRaidData(Number(info, "raid_type"), personal,
                                          Number(info, "cur_difficulty"));
}
bool IsInTime(Call& call, const json::object& info) {
    const Raid* const raid = RowOf(info);
    const DateTime since = JsonObject(info).Get("last_summon_date", DateTime::MinValue);
    return raid && call.world.Now() <= since + TimeSpan::FromSeconds(raid->expireTime);
}
// A boss whose time has run out keeps its "hp" in the record, so both conditions are needed.
bool IsThere(Call& call, const json::object& info) {
    return NumberOf(info, "hp") > 0 && IsInTime(call, info);
}
// Whether the player's summon of today is over: the boss has fallen, or the player has given up.
bool WasDoneToday(Call& call, const json::object& info) {
    // The day changes at midnight of GetGMTTime. A boss that merely ran out of time still has "hp"
    // and doesn't count as done.
    return NumberOf(info, "summon_count") > 0 && NumberOf(info, "hp") <= 0 &&
           Util::GetGMTTime(JsonObject(info).Get("last_summon_date", DateTime::MinValue)).date() ==
               Util::GetGMTTime(call.world.Now()).date();
}

void Summon(Call& call) {
    const Raid& raid = RaidOf(call);
    // Looks at bosses of all types, not only the one asked for: one that is still there, or was
    // done today, bars any other.
    for (const auto& [key, other] : call.player["raidInfos"]) {
        if (IsThere(call, other)) return RefuseRaid(call, 1007);
        if (WasDoneToday(call, other)) return RefuseRaid(call, 1008);
    }
    json::object& info = InfoOf(call, raid.raidType);
    if (NumberOf(info, "highest_difficulty") < raid.difficulty) return RefuseRaid(call, 1009);
    Pay(call.player, GoodsType::Trace, raid.entCost);
    // RefreshSummon has taken the last summon back, and its time goes on.
    const bool isRepeated = NumberOf(info, "summon_count") == 0 && IsInTime(call, info);
    if (!isRepeated) info["summon_refresh_count"] = 0;
    const Unit* const boss = Rows<Unit>()[raid.unitId];
    // Health grows with the difficulty: 10000 in the table gives 30000 at difficulty 2. A boss
    // without a row has 20000 as its base. "mp" doesn't grow.
    SetAll(info, {"max_hp", "hp"}, (boss ? boss->hp : 20000) * (raid.difficulty + 1));
    SetAll(info, {"max_mp", "mp"}, boss ? boss->mp : 0);
    info["cur_difficulty"] = raid.difficulty;
    // A new id for each summon, so that Current refuses requests that still mean an earlier boss
    // of this type.
    info["raid_id"] = NumberOf(info, "raid_id") + 1;
    info["summon_count"] = NumberOf(info, "summon_count") + 1;
    SetAll(info, {"enter_count", "enter_refresh_count"}, 0);
    info["used_units"] = "[]";
    info["last_summon_date"] = DateOf(call.world.Now());
}

void CancelSummon(Call& call) {
    json::object& info = InfoOf(call, RaidOf(call).raidType);
    if (!IsThere(call, info)) return RefuseRaid(call, 1002);
    // With no health left, the summon counts as done today, so the next one waits for another day
    // or for RefreshSummon.
    info["hp"] = 0;
}

void RefreshSummon(Call& call) {
    const Raid& raid = RaidOf(call);
    json::object& info = InfoOf(call, raid.raidType);
    // Within the time of a summon, its boss can come back so many times.
    const std::int64_t times = IsInTime(call, info) ? NumberOf(info, "summon_refresh_count") : 0;
    // Only a summon that is done can be taken back. With a recallCount of 2, it works at 0 and 1
    // earlier times and is refused at 2.
    if (!WasDoneToday(call, info) || times >= raid.recallCount) return RefuseRaid(call, 1003);
    if (GoodsOf(call.player, GoodsType::Gold) < raid.recallCost) return RefuseRaid(call, 1004);
    Pay(call.player, GoodsType::Gold, raid.recallCost);
    info["summon_refresh_count"] = times + 1;
    // Doesn't bring the boss back by itself: with the count at 0, WasDoneToday no longer holds,
    // and the player can call Summon, which takes its usual price.
    info["summon_count"] = 0;
}

// The record of the boss that the request means, by id and difficulty, while it is still there. On
// null the refusal is already in the packet, so callers just return.
json::object* Current(Call& call) {
    json::object& info = InfoOf(call, call.arguments.Get("raidType", 0));
    const bool isMeant = NumberOf(info, "raid_id") == call.arguments.Get("raidId", std::int64_t{0}) &&
                         NumberOf(info, "cur_difficulty") == call.arguments.Get("difficulty", 0) &&
                         IsThere(call, info);
    if (!isMeant) RefuseRaid(call, 1002);
    return isMeant ? &info : nullptr;
}

void RefreshEnter(Call& call) {
    const Raid& raid = RaidOf(call);
    json::object* const info = Current(call);
    if (!info) return;
    // Entries can be bought only when all are used up, since they are set back to 0 and not added
    // to.
    if (NumberOf(*info, "enter_count") < raid.entCount) return RefuseRaid(call, 1005);
    // Counts this purchase too, so the first one is priced as 1. Summon sets the count back for
    // each new boss.
    const std::int64_t times = NumberOf(*info, "enter_refresh_count") + 1;
    const int cost = ReentryPrice(times, false);
    if (GoodsOf(call.player, GoodsType::Gold) < cost) return RefuseRaid(call, 1004);
    Pay(call.player, GoodsType::Gold, cost);
    (*info)["enter_refresh_count"] = times;
    (*info)["enter_count"] = 0;
}

void RefreshUnits(Call& call) {
    json::object* const info = Current(call);
    if (!info) return;
    const int cost = ClientConst::RaidRefreshUnitsCost;
    if (GoodsOf(call.player, GoodsType::Gold) < cost) return RefuseRaid(call, 1004);
    Pay(call.player, GoodsType::Gold, cost);
    (*info)["used_units"] = "[]";
}

void StartBattle(Call& call) {
    const Raid& raid = RaidOf(call);
    json::object* const info = Current(call);
    if (!info) return;
    if (NumberOf(*info, "enter_count") >= raid.entCount) return RefuseRaid(call, 1012);
    // Spends the entry and the heroes when the battle starts, so a battle that is never reported
    // has used them up as well.
    if (!SendHeroes(call, *info)) return RefuseRaid(call, 1013);
    BeginBattle(call, "raid", raid.id);
}

bool CanEnter(Call& call) {
    const json::object* const info = Current(call);
    // Current may have put its own refusal into the packet before this returns false.
    return info && NumberOf(*info, "enter_count") < RaidOf(call).entCount;
}
// Other clients name the boss only when the battle begins.
void CheckMarch(Call& call, int) {
    const bool isOfGuild = call.arguments.Get("useType", personal) != personal;
    // A march that doesn't name the boss passes unchecked here; StartBattle checks the boss and
    // the entries itself.
    Require(!call.arguments.Find("raidId") || (isOfGuild ? GuildRaids::CanEnter(call) : CanEnter(call)),
            "invalid instance");
}
// Has neither `minutes` nor `lose`, so a raid battle that is left has no time limit and nothing to
// settle. The boss just keeps its health.
const BattleKind kind({.kind = "raid", .mode = EnumData::BattleMode::Raid, .check = CheckMarch});

// Gives the loot of a fallen boss, and opens the next difficulty.
void Reward(Call& call, const Raid& raid, json::object& info) {
    json::object rewards;
    GiveRaidLoot(call, raid, 1, rewards);
    call.reply["rewardSet"] = std::move(rewards);
    GuildRaids::GatherRage(call, 50 * (raid.difficulty + 1));
    // Never goes down: after a victory at difficulty 2 it is 3, and beating difficulty 0 again
    // leaves it at 3.
    info["highest_difficulty"] =
        std::max<std::int64_t>(NumberOf(info, "highest_difficulty"), raid.difficulty + 1);
}

constexpr int expOfBattle = 20;  // the lord's

void EndBattle(Call& call) {
    const Raid& raid = RaidOf(call);
    // Comes first, so that a battle reported twice is refused before it can harm the boss or bring
    // experience again.
    CloseBattle(call, "raid", raid.id);
    json::object& info = InfoOf(call, raid.raidType);
    const std::int64_t before = NumberOf(info, "hp");  // none when the player has given up meanwhile
    for (const auto& [member, told] : {std::pair("hp", "deltaHp"), {"mp", "deltaMp"}}) {
        const std::int64_t left = NumberOf(info, member);
        // The client's figure is kept between 0 and what is left. With 300 left, a told 500 leaves
        // 0, and a told -50 leaves 300.
        info[member] = left - std::clamp<std::int64_t>(call.arguments.Get(told, std::int64_t{0}), 0, left);
    }
    // The damage of all battles against this boss so far, not of this one alone.
    call.reply["totalDamage"] = NumberOf(info, "max_hp") - NumberOf(info, "hp");
    call.reply["rewardSet"] = json::object();
    GiveUserExp(call.player, expOfBattle);
    call.reply["addUserExp"] = expOfBattle;
    // Without harm to the boss there is only experience. This also keeps a boss that was already
    // at 0 from giving its loot again.
    if (NumberOf(info, "hp") == before) return;
    if (NumberOf(info, "hp") <= 0) Reward(call, raid, info);
    GiveProvisions(call, call.reply["rewardSet"].as_object());
}

void AutoClear(Call& call) {
    const Raid& raid = RaidOf(call);
    json::object* const info = Current(call);
    if (!info) return;
    // Only a difficulty that has been beaten can be cleared this way: a highest of 3 allows 0 to
    // 2.
    if (raid.difficulty >= NumberOf(*info, "highest_difficulty")) return RefuseRaid(call, 1009);
    json::object& counts = CountsOfToday(call);
    const int used = Number(counts, "auto_clear_instance");
    // Free clears of the day stand in for tickets. With 5 free, 3 used and 4 tickets needed, 2 are
    // free and 2 are paid, and the day's count becomes 5. The lower bound holds when more were
    // used than the player now has.
    const int free = std::clamp(VipValue(call.player, "무료토벌") - used, 0, raid.ticketCount);
    const int tickets = raid.ticketCount - free;
    if (CountItems(call.player, UserInstance::autoClearTicket) < tickets) return RefuseRaid(call, 1004);
    counts["auto_clear_instance"] = used + free;
    if (tickets > 0) PayItems(call.player, UserInstance::autoClearTicket, tickets);
    (*info)["hp"] = 0;
    // Reward puts "rewardSet" into the reply, which the next line reads as an object, so their
    // order matters.
    Reward(call, raid, *info);
    GiveProvisions(call, call.reply["rewardSet"].as_object(), LevelOfBest(call.player));
    GiveUserExp(call.player, expOfBattle);
}

// Paths without Either lead to one handler for both kinds of raid; cancelSummon, refreshSummon and
// autoClearRaid refuse a guild's raid through RaidOf.
const Serves raids({{"/raid/getRaidInfos", GuildRaids::Tell},
                    {"/raid/summon", Either<Summon, GuildRaids::Summon>},
                    {"/raid/cancelSummon", CancelSummon},
                    {"/raid/refreshSummon", RefreshSummon},
                    {"/raid/refreshEnter", Either<RefreshEnter, GuildRaids::RefreshEnter>},
                    {"/raid/refreshUnits", Either<RefreshUnits, GuildRaids::RefreshUnits>},
                    {"/raid/startRaidBattle", Either<StartBattle, GuildRaids::StartBattle>},
                    {"/raid/endRaidBattle", Either<EndBattle, GuildRaids::EndBattle>},
                    {"/raid/autoClearRaid", AutoClear}});

}  // namespace
