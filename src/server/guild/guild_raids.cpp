/*
 * Keeps one raid for each guild in the world's common records and serves the requests that summon,
 * fight and settle it. A raid is paid for with the guild's rage, and StartBattle copies it into
 * the player's battle. When the battle ends, the damage is settled for that copy, while the live
 * record tells whether the same boss still stands. A member's damage and entries lie in a separate
 * attack record, found by raid id and player. Appointments are a second way to summon and lead to
 * the same Begin. Handlers such as Summon and EndBattle finish with Tell, which sends the guild's
 * records anew.
 */
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/texts/languages.h"
#include "data/tables/raids.h"
#include "data/tables/units.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/raids.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

// Raids of guilds, in the world's common records: a raid for each guild, by its id; what each member has done
// in which raid; and the guilds' appointments.
namespace {

constexpr int ofGuild = 1;  // EnumData::RaidUseType
// Marks a raid or an appointment that nobody has summoned yet.
constexpr const char* noDate = "0000-00-00 00:00:00";

ServerRecords& Raids(Call& call) { return call.world.common()["raidAwakenInfos"]; }
ServerRecords& Attacks(Call& call) { return call.world.common()["raidAwakenAttackInfos"]; }
ServerRecords& Reserves(Call& call) { return call.world.common()["raidAwakenReserves"]; }

// Gives the guild's record for changing and fills it in on first use, which the missing guild_id
// shows. A new guild has half of the rage and 0 for each boss type, so Summon lets it choose
// difficulty 0 alone at first.
json::object& RaidOfGuild(Call& call, Key guildId) {
    json::object& info = Raids(call).ChangeOrAdd(guildId);
    if (!info.contains("guild_id")) {
        info["guild_id"] = guildId;
        info["rage"] = ClientConst::RaidMaxRage / 2;
        SetAll(info, {"raid_type", "multiplier"}, 1);
        for (const char* const member : {"difficulty", "hp", "max_hp", "mp", "max_mp", "summon_count",
                                         "cleard_bd", "cleard_vb", "cleard_wt", "cleard_bt"})
            info[member] = 0;
        info["last_summon_date"] = noDate;
    }
    return info;
}
// Null when the tables hold no such raid. Whoever has the raid from Current or FoughtRaid may
// dereference the result, because both have checked the row already.
const Raid* RowOf(const json::object& info) {
    return PermanentDataUtil::GetRaidData(Number(info, "raid_type"), ofGuild, Number(info, "difficulty"));
}
// A raid goes on for a while when the boss has fallen early, so that no member comes too late.
bool IsThere(Call& call, const json::object& info) {
    const Raid* const raid = RowOf(info);
    // A record without a summon date falls back to the earliest date, so its raid counts as long
    // over.
    const TimeSpan since = call.world.Now() - JsonObject(info).Get("last_summon_date", DateTime::MinValue);
    // Two limits apply: expireTime to each raid, and the shorter of it and minActiveTime once hp
    // is 0. With 7200 and 3600 seconds, a boss beaten after ten minutes stays for the rest of the
    // hour, and one that still stands stays for two hours.
    return raid && since <= TimeSpan::FromSeconds(raid->expireTime) &&
           (NumberOf(info, "hp") > 0 ||
            since <= TimeSpan::FromSeconds(raid->minActiveTime[Util::GetCountryCodeIndex()]));
}
// Names the member that holds the highest difficulty open for a boss type. The clamp keeps the
// index inside the array: type 1 gives the first name, and a type of 0 or 9 gives the first or the
// last instead of reading past the end.
const char* HighestOf(int raidType) {
    constexpr const char* members[] = {"cleard_bd", "cleard_vb", "cleard_wt", "cleard_bt"};
    return members[std::clamp(raidType, 1, 4) - 1];
}

// Finds the player's record for this raid, or adds one, so merely asking can create it. The search
// goes by raid id, and a newly summoned boss therefore starts with fresh counts of entries and
// damage. It takes the live raid as well as the copy kept in a battle.
json::object& AttackOf(Call& call, const json::object& info) {
    const std::int64_t raidId = NumberOf(info, "raid_id");
    for (const auto& [srl, attack] : Attacks(call))
        if (NumberOf(attack, "raid_id") == raidId && IdOf(attack, "user_id") == call.player.uid)
            return Attacks(call).Change(srl);
    return Attacks(call).Add({{"guild_id", NumberOf(info, "guild_id")},
                              {"user_id", call.player.uid},
                              {"raid_id", raidId},
                              {"raid_type", NumberOf(info, "raid_type")},
                              {"difficulty", NumberOf(info, "difficulty")},
                              {"max_hp", NumberOf(info, "max_hp")},
                              {"damage", 0},
                              {"damage_aft_killed", 0},
                              {"used_units", "[]"},
                              {"enter_count", 0},
                              {"enter_refresh_count", 0}});
}

void NoteRaid(Call& call, const json::object& info, const char* how) {
    NoteInGuild(call.world, IdOf(info, "guild_id"), how, IdOf(info, "raid_type"), IdOf(info, "raid_id"),
                std::to_string(Number(info, "difficulty")));
}
// The guild's log tells once that a boss has got away.
void NoteFailure(Call& call, json::object& info) {
    // A new guild has hp 0 and stops here, as does one whose boss has fallen or is still there.
    // The raid id kept in "failed" makes later calls for the same raid do nothing.
    if (NumberOf(info, "hp") <= 0 || IsThere(call, info) || IdOf(info, "failed") == IdOf(info, "raid_id"))
        return;
    info["failed"] = IdOf(info, "raid_id");
    NoteRaid(call, info, "raidFailed");
}

// Callers must have checked that the old raid is over and that the rage suffices, since nothing is
// refused here. NoteFailure has to run first: it reads the hp and raid id of the old boss, which
// the lines below overwrite.
void Begin(Call& call, json::object& info, const Raid& raid, int multiplier) {
    NoteFailure(call, info);
    const Unit* const boss = Rows<Unit>()[raid.unitId];
    constexpr int members = 4;  // the boss is stronger than what one player summons
    info["rage"] = NumberOf(info, "rage") - std::int64_t{raid.entCost} * multiplier;
    // Built from the count before it is raised: guild 12 with 3 summons so far gets 12 * 100000 +
    // 3 + 1 = 1200004, and the next line sets the count to 4. Swapping the two lines would skip a
    // number.
    info["raid_id"] = NumberOf(info, "guild_id") * 100'000 + NumberOf(info, "summon_count") + 1;
    info["summon_count"] = NumberOf(info, "summon_count") + 1;
    info["raid_type"] = raid.raidType;
    info["difficulty"] = raid.difficulty;
    info["multiplier"] = multiplier;
    // Health grows with difficulty, which counts from 0. Without a row for the boss, difficulty 2
    // gives 20000 * 3 * 4 = 240000.
    SetAll(info, {"max_hp", "hp"}, (boss ? boss->hp : 20000) * (raid.difficulty + 1) * members);
    SetAll(info, {"max_mp", "mp"}, boss ? boss->mp : 0);
    info["last_summon_date"] = DateOf(call.world.Now());
    NoteRaid(call, info, "raidSummon");
}

// The guild's raid that a request names; none, and a refusal, when it is over.
json::object* Current(Call& call) {
    json::object& info = RaidOfGuild(call, OwnGuild(call));
    // The id must match besides the time, so that a request meant for the previous boss does not
    // touch the one summoned after it.
    const bool isMeant =
        NumberOf(info, "raid_id") == call.arguments.Get("raidId", std::int64_t{0}) && IsThere(call, info);
    if (!isMeant) RefuseRaid(call, 1002);
    return isMeant ? &info : nullptr;
}
// The raid that the player fights, as it was when the battle began; empty outside of such battles. The guild
// may have summoned the next boss since, or have expelled the player.
json::object FoughtRaid(Call& call) {
    // StartBattle puts the copy into record 1 of the player's battles. It is returned by value, so
    // callers can go on using it while the battle's record changes.
    const json::object* const battle = call.player["_battle"].Find(1);
    const json::object fought = battle ? JsonObject(*battle).Object("guildRaid").members() : json::object();
    const Raid* const raid = RowOf(fought);
    // The battle must also be for the same row as the copy; otherwise it counts as no guild
    // battle.
    return raid && NumberOf(*battle, "raid") == raid->id ? fought : json::object();
}
json::object CloseRaidBattle(Call& call) {
    const json::object fought = FoughtRaid(call);
    // The request has to name the raid that was fought, not the guild's present one. A result that
    // is not empty also guarantees that RowOf finds a row below.
    Require(!fought.empty() && NumberOf(fought, "raid_id") == call.arguments.Get("raidId", std::int64_t{0}),
            "1002");
    CloseBattle(call, "raid", RowOf(fought)->id);
    return fought;
}

// Clients add up damage in 32 bits, also that of several members.
constexpr std::int64_t mostDamage = 1'000'000'000;
// The damage of the player's battle to the boss so far, by its last report.
std::int64_t ToldDamage(const Call& call) {
    // The figure comes from the client: a negative one becomes 0 and so cannot heal the boss, and
    // 3000000000 becomes 1000000000.
    return std::clamp<std::int64_t>(call.arguments.Get("deltaHp", std::int64_t{0}), 0, mostDamage);
}
// Takes the damage over, and gives the loot for it. A boss whose place another has taken counts as fallen.
json::object TakeDamage(Call& call, const json::object& fought, std::int64_t damage) {
    // Looked up by the guild in the copy, not by the player's present guild, so that a player
    // expelled during the battle still settles with the right one.
    json::object& info = Raids(call).ChangeOrAdd(IdOf(fought, "guild_id"));
    const bool isThere = NumberOf(info, "raid_id") == NumberOf(fought, "raid_id");
    json::object& attack = AttackOf(call, fought);
    // Splits the damage at the boss's last health. With 300 left and 500 dealt, 300 count as
    // damage and 200 as dealt after the kill; when another raid has taken the place, left is 0 and
    // all 500 go to the second sum.
    const std::int64_t left = isThere ? NumberOf(info, "hp") : 0, done = std::min(damage, left);
    attack["damage"] = NumberOf(attack, "damage") + done;
    attack["damage_aft_killed"] =
        std::min(NumberOf(attack, "damage_aft_killed") + (damage - done), mostDamage);
    attack["upd_date"] = DateOf(call.world.Now());
    json::object loot;
    // Loot depends on having dealt some damage, not on how much, and is given even when the boss
    // had fallen before. Row and multiplier come from the copy, as the guild may have changed both
    // since.
    if (damage > 0) {
        GiveRaidLoot(call, *RowOf(fought), Number(fought, "multiplier"), loot);
        GiveProvisions(call, loot);
    }
    // With nothing left the record may already belong to the next boss, whose hp must stay as it
    // is.
    if (left > 0) info["hp"] = left - done;
    // Goes on only for the blow that brings hp from above 0 to 0, so the log entry and the mission
    // counts below happen once for a raid.
    if (left <= 0 || left > done) return loot;
    json::value& highest = info[HighestOf(Number(info, "raid_type"))];
    constexpr int hardest = 3;
    // Beating a difficulty opens the one above it, up to 3: a win at 1 gives 2, and a win at 3
    // stays at 3. The maximum keeps an easy win from closing what was open.
    highest = std::max<std::int64_t>(NumberOf(info, HighestOf(Number(info, "raid_type"))),
                                     std::min(Number(info, "difficulty") + 1, hardest));
    NoteRaid(call, info, "raidSuccess");
    // Counts for members who had dealt damage while the boss stood. Those with nothing but damage
    // after the kill are left out.
    for (const auto& [srl, each] : Attacks(call))
        if (NumberOf(each, "raid_id") == NumberOf(info, "raid_id") && NumberOf(each, "damage") > 0)
            CountForGuild(call.world, IdOf(each, "user_id"),
                          EnumData::GuildMissionCheckType::DEFEAT_RAID_AWAKEN_BOSS);
    return loot;
}

}  // namespace

// Sends the guild's raid, its attack records and its appointments whole, and nothing to players
// without a guild. As it calls NoteFailure, an escaped boss gets into the log when a member next
// looks.
void GuildRaids::Tell(Call& call) {
    const Key guildId = GuildOf(call.world, call.player.uid);
    if (guildId == 0) return;
    json::object& info = RaidOfGuild(call, guildId);
    NoteFailure(call, info);
    call.myData["raidAwakenInfos"] = {{"upserted", json::array{info}}};
    for (const char* const name : {"raidAwakenAttackInfos", "raidAwakenReserves"}) {
        json::array told;
        // The tables hold the records of all guilds, hence the filter. Deleted appointments are
        // sent too, with their mark.
        for (const auto& [srl, record] : call.world.common()[name])
            if (IdOf(record, "guild_id") == guildId) told.push_back(record);
        call.myData[name] = {{"upserted", std::move(told)}};
    }
}

// A player without a guild gets a plain false. Current adds a refusal of its own when the raid is
// over, whereas used-up entries merely give false.
bool GuildRaids::CanEnter(Call& call) {
    const json::object* const info = GuildOf(call.world, call.player.uid) != 0 ? Current(call) : nullptr;
    return info && NumberOf(AttackOf(call, *info), "enter_count") < RowOf(*info)->entCount;
}

void GuildRaids::GatherRage(Call& call, int amount) {
    const Key guildId = GuildOf(call.world, call.player.uid);
    if (guildId == 0) return;
    // Who has left a guild before gathers rage again from the Monday after joining.
    const JsonObject member(call.world.common()["guildMembers"][call.player.uid]);
    // Example: a member with a leave date who joined on Wednesday is turned away for the rest of
    // that week, and gathers once the week's beginning lies after the join date. Without a leave
    // date there is no wait.
    if (member.Find("leave_date") &&
        Util::GetGMTTime(member.Get("join_date", DateTime::MinValue)) >= BeginOfGuildWeek(call.world))
        return;
    json::object& info = RaidOfGuild(call, guildId);
    // The guild's rage stops at the maximum, but NoteRaidRage below gets the whole amount,
    // including what the limit has cut off.
    info["rage"] = std::min<std::int64_t>(NumberOf(info, "rage") + amount, ClientConst::RaidMaxRage);
    NoteRaidRage(call.world, call.player.uid, amount);
}

// All checks come before Begin, so a refused request costs no rage and leaves the old raid as it
// was.
void GuildRaids::Summon(Call& call) {
    json::object& info = RaidOfGuild(call, RequireRight(call, EnumData::GuildPermission::SummonRaidAwaken));
    const int type = call.arguments.Get("raidType", 0), difficulty = call.arguments.Get("difficulty", 0),
              multiplier = call.arguments.Get("multiplier", 1);
    const Raid* const raid = PermanentDataUtil::GetRaidData(type, ofGuild, difficulty);
    if (!raid || multiplier < 1 || multiplier > 10) return RefuseRaid(call, 1016);
    if (IsThere(call, info)) return RefuseRaid(call, 1007);
    // The stored value is the highest difficulty allowed: with 1 the guild may choose 0 or 1, and
    // beating 1 opens 2.
    if (NumberOf(info, HighestOf(type)) < difficulty) return RefuseRaid(call, 1009);
    if (NumberOf(info, "rage") < std::int64_t{raid->entCost} * multiplier) return RefuseRaid(call, 1004);
    Begin(call, info, *raid, multiplier);
    Tell(call);
}

void GuildRaids::RefreshEnter(Call& call) {
    json::object* const info = Current(call);
    if (!info) return;
    json::object& attack = AttackOf(call, *info);
    // Refused while entries are left, since resetting the count then would take gold for entries
    // that the player still has.
    if (NumberOf(attack, "enter_count") < RowOf(*info)->entCount) return RefuseRaid(call, 1005);
    // The price depends on which refresh this is, counting from 1. The count lies in the attack
    // record and so starts again with the next boss.
    const std::int64_t times = NumberOf(attack, "enter_refresh_count") + 1;
    const int cost = ReentryPrice(times, true);
    if (GoodsOf(call.player, GoodsType::Gold) < cost) return RefuseRaid(call, 1004);
    Pay(call.player, GoodsType::Gold, cost);
    attack["enter_refresh_count"] = times;
    attack["enter_count"] = 0;
    Tell(call);
}

void GuildRaids::RefreshUnits(Call& call) {
    json::object* const info = Current(call);
    if (!info) return;
    if (GoodsOf(call.player, GoodsType::Gold) < ClientConst::RaidRefreshUnitsCost)
        return RefuseRaid(call, 1004);
    Pay(call.player, GoodsType::Gold, ClientConst::RaidRefreshUnitsCost);
    // Empties the list of used heroes for this raid only, and leaves the count of entries alone.
    AttackOf(call, *info)["used_units"] = "[]";
    Tell(call);
}

void GuildRaids::StartBattle(Call& call) {
    json::object* const info = Current(call);
    if (!info) return;
    json::object& attack = AttackOf(call, *info);
    if (NumberOf(attack, "enter_count") >= RowOf(*info)->entCount) return RefuseRaid(call, 1012);
    if (!SendHeroes(call, attack)) return RefuseRaid(call, 1013);
    const json::object* const member = call.world.common()["guildMembers"].Find(call.player.uid);
    // Name, job, experience and power are written at each start, so the guild's list shows them as
    // they were at the member's latest battle. The power is what the client tells.
    attack["user_name"] = NationNameOf(call.player);
    attack["user_job"] = member ? JsonObject(*member).Get("guild_job", "4") : "4";
    attack["user_exp"] = NumberOf(call.player.user(), "exp");
    attack["user_power"] = call.arguments.Get("combatPower", 0);
    BeginBattle(call, "raid", RowOf(*info)->id);
    json::object& battle = call.player["_battle"].Change(1);
    // Copied after BeginBattle, into the battle's own record. FoughtRaid relies on this copy for
    // everything up to the settlement.
    battle["guildRaid"] = *info;
    battle["raidDamage"] = 0;
    Tell(call);
}

// Pays what the battle has brought, whether or not the boss still stands.
void GuildRaids::EndBattle(Call& call) {
    const json::object fought = CloseRaidBattle(call);
    call.reply["rewardSet"] = TakeDamage(call, fought, ToldDamage(call));
    // Finds the record that TakeDamage has just changed, because both search with the same copy.
    // The total joins both sums, 300 and 200 in a split battle giving 500.
    const json::object& attack = AttackOf(call, fought);
    call.reply["totalDamage"] = NumberOf(attack, "damage") + NumberOf(attack, "damage_aft_killed");
    GiveUserExp(call.player, 20);
    call.reply["addUserExp"] = 20;
    Tell(call);
}

namespace {

// The damage of a battle counts when the battle ends. When the client was stopped before that, its next start
// asks for what was saved.
void SaveDamage(Call& call) {
    const json::object fought = FoughtRaid(call);
    if (fought.empty()) return RefuseRaid(call, 1002);
    // Replaces the saved figure instead of adding to it, as each report holds the whole damage of
    // the battle so far.
    call.player["_battle"].Change(1)["raidDamage"] = ToldDamage(call);
}
void GetSavedDamage(Call& call) {
    const json::object fought = FoughtRaid(call);
    // Having no battle is an ordinary case here, so the reply just stays without these members,
    // where SaveDamage would refuse.
    if (fought.empty()) return;
    call.reply["raidId"] = fought.at("raid_id");
    call.reply["deltaHp"] = NumberOf(call.player["_battle"][1], "raidDamage");
}
void ApplySavedDamage(Call& call) {
    // Settles with the saved figure instead of one from the request. Unlike EndBattle it puts no
    // rewardSet in the reply and gives no experience.
    TakeDamage(call, CloseRaidBattle(call), NumberOf(call.player["_battle"][1], "raidDamage"));
    GuildRaids::Tell(call);
}

// ---- Appointments: one for each day of the week

Key RequireReserving(Call& call) { return RequireRight(call, EnumData::GuildPermission::ReserveRaidAwaken); }
// Skips deleted appointments, which stay in the records, so their index can be used again. Null
// means that the index is free.
json::object* ReserveAt(Call& call, Key guildId, int index) {
    for (const auto& [srl, reserve] : Reserves(call))
        if (IdOf(reserve, "guild_id") == guildId && NumberOf(reserve, "deleted") == 0 &&
            NumberOf(reserve, "idx") == index)
            return &Reserves(call).Change(srl);
    return nullptr;
}

void AddReserve(Call& call) {
    const Key guildId = RequireReserving(call);
    // A missing number reads as 0, which the check below refuses for the multiplier.
    const auto told = [&](const char* name) { return call.arguments.Get(name, 0); };
    const int index = told("idx"), day = told("dayofweek"), hour = told("hour"),
              multiplier = told("multiplier");
    const bool isValid = index >= 0 && index < 7 && day >= 0 && day < 7 && hour >= 0 && hour < 24 &&
                         multiplier >= 1 && multiplier <= 10 &&
                         PermanentDataUtil::GetRaidData(told("raidType"), ofGuild, told("difficulty"));
    if (!isValid) return RefuseRaid(call, 1016);
    // Indexes run from 0 to 6, so this loop sees all of the guild's appointments. One at index 5
    // for day 4 blocks a new one at index 2 for day 4, and also any other at index 5.
    for (int other = 0; other < 7; ++other)
        if (const json::object* const taken = ReserveAt(call, guildId, other);
            taken && (other == index || NumberOf(*taken, "dayofweek") == day))
            return RefuseRaid(call, 1019);
    Reserves(call).Add({{"guild_id", guildId},
                        {"idx", index},
                        {"dayofweek", day},
                        {"hour", hour},
                        {"raid_type", told("raidType")},
                        {"difficulty", told("difficulty")},
                        {"multiplier", multiplier},
                        {"calibrate", told("calibrate")},
                        {"last_summon_date", noDate},
                        {"deleted", 0}});
    GuildRaids::Tell(call);
}
void DeleteReserve(Call& call) {
    // The record is only marked, and an index without an appointment is no error.
    if (json::object* const reserve = ReserveAt(call, RequireReserving(call), call.arguments.Get("idx", 0)))
        (*reserve)["deleted"] = 1;
    GuildRaids::Tell(call);
}
void CalibrateReserve(Call& call) {
    const Key guildId = RequireReserving(call);
    // The setting is kept in each appointment; one that is added later brings its own.
    for (int index = 0; index < 7; ++index)
        if (json::object* const reserve = ReserveAt(call, guildId, index))
            (*reserve)["calibrate"] = call.arguments.Get("calibrate", 0);
    GuildRaids::Tell(call);
}

// Summons the boss of an appointment: the first member who looks does so for the guild.
void SummonReserve(Call& call) {
    const Key guildId = OwnGuild(call);
    json::object& info = RaidOfGuild(call, guildId);
    json::object* const reserve = ReserveAt(call, guildId, call.arguments.Get("idx", 0));
    const Raid* const raid = reserve ? PermanentDataUtil::GetRaidData(Number(*reserve, "raid_type"), ofGuild,
                                                                      Number(*reserve, "difficulty"))
                                     : nullptr;
    if (!raid || IsThere(call, info)) return RefuseRaid(call, 1010);
    // How many times the rage covers the cost, with the maximum guarding against a division by 0.
    // Rage 250 at a cost of 100 gives 2: a multiplier of 3 is lowered to 2 when the appointment is
    // calibrated, and refused otherwise. With too little rage for even one, calibrating gives 0,
    // which is refused too.
    const int payable = static_cast<int>(NumberOf(info, "rage") / std::max(raid->entCost, 1));
    int multiplier = Number(*reserve, "multiplier");
    if (NumberOf(*reserve, "calibrate") != 0) multiplier = std::min(multiplier, payable);
    if (multiplier < 1 || multiplier > payable) return RefuseRaid(call, 1004);
    (*reserve)["last_summon_date"] = DateOf(call.world.Now());
    Begin(call, info, *raid, multiplier);
    GuildRaids::Tell(call);
}

// The ranking needs no handler of its own, as the attack records that Tell sends carry the
// members' names and damage.
const Serves guildRaids({{"/raid/saveDamage", SaveDamage},
                         {"/raid/getSavedDamage", GetSavedDamage},
                         {"/raid/applySavedDamage", ApplySavedDamage},
                         {"/raid/getRaidRanking", GuildRaids::Tell},
                         {"/raid/addReserve", AsMember<AddReserve>},
                         {"/raid/deleteReserve", AsMember<DeleteReserve>},
                         {"/raid/calibrateReserve", AsMember<CalibrateReserve>},
                         {"/raid/summonReserve", AsMember<SummonReserve>}});

}  // namespace
