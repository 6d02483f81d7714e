// The seasons of the guild war. Battle worlds take turns: in one guilds declare war, in the next they fight.
#include "core/enums/battle.h"
#include "data/level_util.h"
#include "data/tables/guild_war.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/runes.h"
#include "data/tables/units.h"
#include "guild/guild_data.h"
#include "guildwar/entities/rules.h"
#include "guildwar/lobby/season.h"
#include "player/units/lasting_stats.h"
#include "player/units/unit_stats.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/guild/guild_war.h"
#include "server/guild/running_war.h"

namespace {

using GuildWar::RunningWar;
using Key = ServerRecords::Key;

// Turns are counted from the Unix epoch and shared by all battle worlds; the cast drops the part
// of the turn that has already passed. Whether a world is declaring or fighting depends on this
// count and on the world's place in its table, so neither is stored anywhere.
int TurnOf(World& world) {
    return static_cast<int>((world.Now() - DateTime::UnixEpoch).totalMilliseconds() / RunningWar::length);
}
// The turn is a double so that DetailOf can ask for moments within a turn, such as 0.4 of the way
// through.
DateTime StartOf(double turn) {
    return DateTime::UnixEpoch + TimeSpan::FromMilliseconds(turn * RunningWar::length);
}
// The place is the world's position in its table, not its id, so reordering the rows would change
// which worlds fight in which turn. An unknown id is refused here, and through this method
// IsAtWar, WarOf and KeyIn refuse it too.
int PlaceOf(int battleWorldId) {
    int place = 0;
    for (const GuildWarWorld& world : Rows<GuildWarWorld>()) {
        if (world.id == battleWorldId) return place;
        ++place;
    }
    throw Refusal("not found schedule detail");
}
// In turn 10 the world at place 0 gives 10, which is even, so guilds declare war there; the world
// at place 1 gives 11 and fights the war declared in turn 9. In turn 11 they swap: place 0 fights
// war 10, and place 1 opens war 11.
bool IsAtWar(World& world, int battleWorldId) { return (TurnOf(world) + PlaceOf(battleWorldId)) % 2 == 1; }
// Wars are numbered by the turn in which they are declared: every second war belongs to the same world.
int WarOf(World& world, int battleWorldId) { return TurnOf(world) - (IsAtWar(world, battleWorldId) ? 1 : 0); }
// A key for records of a player or a guild in one of the two battle worlds that are open at a time.
Key KeyIn(int battleWorldId, Key who) { return who * 2 + static_cast<Key>(PlaceOf(battleWorldId) % 2); }

// A war spans two turns: declarations fill the turn whose number it bears, and the fighting fills
// the next. The three windows for declaring overlap, from 0.3 to 0.4 and from 0.6 to 0.7 of the
// first turn. The season is the present one, read from the clock and not from the war.
json::object DetailOf(World& world, int battleWorldId) {
    const int war = WarOf(world, battleWorldId);
    const auto at = [war](double turns) { return DateOf(StartOf(war + turns)); };
    return {{"season_key", WarSeasonOf(world).key},
            {"season_detail_key", war},
            {"p_battleworld_id", battleWorldId},
            {"reward_grade", guildWarRewardGrade},
            {"season_detail_start", at(0)},
            {"adjacent_town_attend_start", at(0)},
            {"adjacent_town_attend_end", at(0.4)},
            {"normal_attend_start", at(0.3)},
            {"normal_attend_end", at(0.7)},
            {"first_come_attend_start", at(0.6)},
            {"first_come_attend_end", at(1)},
            {"combat_start", at(1)},
            {"combat_end", at(2)},
            {"season_detail_end", at(2)}};
}

// The ids keep the order of the records. SettleTowns relies on this when it counts from the end to
// hand towns to the latest guilds first.
std::vector<Key> Guilds(World& world) {
    std::vector<Key> ids;
    for (const auto& [id, guild] : world.common()["guilds"]) ids.push_back(id);
    return ids;
}
// World 2 and town 15 give 200000015. Keys stay distinct as long as town ids are below 100000000.
// BeginDiscarding stores the same number to remember which town a code is for.
Key TownKey(int battleWorldId, int townId) {
    return static_cast<Key>(battleWorldId) * 100'000'000 + static_cast<Key>(townId);
}
// Whether the computer alone plays for the guild.
bool IsComputers(World& world, Key guild) {
    // One member without the "computer" mark is enough to make it a players' guild. A guild
    // without any members also counts as the computer's, since there is nobody to speak against
    // it.
    return std::ranges::none_of(world.common()["guildMembers"], [&](const auto& member) {
        return !member.second.contains("computer") && GuildOf(world, member.first) == guild;
    });
}
// The guild should exist. TellWorld asks only for its own guild when that isn't 0, and for
// attackers from AttendsOn, which leaves dissolved guilds out.
std::int64_t ActivityOf(World& world, Key guild) {
    return NumberOf(world.common()["guilds"][guild], "activity_point");
}
// Builds a declaration without storing it. Declare copies its fields into the guild's record,
// while AttendsOn also makes such entries on the fly for clients; those carry the time of the
// telling as their date.
json::object Attend(World& world, Key guild, int battleWorldId, int townId,
                    GuildWar::EGuildWarAttendStatus status) {
    return {{"guild_id", guild},
            {"guild_name", JsonObject(world.common()["guilds"][guild]).Get("name", "")},
            {"emblem", {{"sprite", EmblemOf(world, guild)}}},
            {"guildwar_rank", WarRankOf(world, guild)},
            {"attend_slot", 0},
            {"season_key", WarSeasonOf(world).key},
            {"season_detail_key", WarOf(world, battleWorldId)},
            {"p_battleworld_id", battleWorldId},
            {"p_guildwar_town_id", townId},
            {"attend_date", DateOf(world.Now())},
            {"status", ToInt(status)}};
}

bool IsCancelled(const json::object& attend) {
    return Number(attend, "status") == ToInt(GuildWar::EGuildWarAttendStatus::Cancel);
}

// Only builds the record. JoinBattle stores it for a player who has paid, whereas JoinsOf makes
// one anew for each of the guild's warriors whenever it is asked.
json::object Join(World& world, Key guild, Key player, int warKey, int battleWorldId, int townId) {
    return {{"user_id", player},
            {"guild_id", guild},
            {"join_date", DateOf(world.Now())},
            {"season_key", WarSeasonOf(world).key},
            {"season_detail_key", warKey},
            {"p_battleworld_id", battleWorldId},
            {"p_guildwar_town_id", townId}};
}
// The members of the player's guild who fight in a world for one of these towns.
json::array JoinsOf(Call& call, Key guild, int battleWorldId, const std::vector<int>& townIds) {
    // Stored joins are matched by guild, war and world, but not by town. The result can therefore
    // hold players who fight for towns outside the given list, which is why HasRoom counts by town
    // afterwards.
    const int war = WarOf(call.world, battleWorldId);
    json::array joins;
    for (const auto& [key, join] : call.world.common()["_guildWarJoins"])
        if (IdOf(join, "guild_id") == guild && Number(join, "season_detail_key") == war &&
            Number(join, "p_battleworld_id") == battleWorldId)
            joins.push_back(join);
    // These warriors have no stored join, so each appears once for every town in the list: with
    // two towns and three warriors, six entries are added.
    for (const int townId : townIds)
        for (const Key warrior : WarriorsOf(call.world, guild))
            joins.push_back(Join(call.world, guild, warrior, war, battleWorldId, townId));
    return joins;
}

// The guilds that fight for a town, its defender first; none before the battle's first player has come. From
// then on they stay the same, whoever joins or leaves a guild.
std::vector<Key> BegunSides(World& world, int battleWorldId, int townId) {
    // The order of the stored sides is kept, because callers take the first as the defender:
    // AttendsOn drops it to get the attackers, and HasRoom uses it to choose between the
    // defenders' and the attackers' places.
    std::vector<Key> guilds;
    for (const auto& [srl, war] : world.common()["_runningWars"])
        if (Number(war, "season_detail_key") == WarOf(world, battleWorldId) &&
            Number(war, "p_battleworld_id") == battleWorldId && Number(war, "p_guildwar_town_id") == townId)
            for (const JsonObject side : JsonObject(war).Array("sides"))
                guilds.push_back(side.Get("guild_id", Key{0}));
    return guilds;
}

// The declarations of war on a town, without dissolved guilds. Those of a decided war count as cancelled.
// Where a guild with players fights, the computer's guilds attack, too.
json::array AttendsOn(World& world, int battleWorldId, int townId) {
    using Status = GuildWar::EGuildWarAttendStatus;
    const bool isAtWar = IsAtWar(world, battleWorldId);
    const int war = WarOf(world, battleWorldId);
    // All three numbers must agree. Records of earlier wars stay in these tables, so world and
    // town alone would also match wars that are long over.
    const auto isHere = [&](const json::object& record) {
        return Number(record, "season_detail_key") == war &&
               Number(record, "p_battleworld_id") == battleWorldId &&
               Number(record, "p_guildwar_town_id") == townId;
    };
    const ServerRecords& guilds = world.common()["guilds"];
    json::array attends;
    bool isDecided = false;
    // The sources are asked in order of finality: results first, then a running war, then
    // declarations. A later source would contradict an earlier one, for the declaration still
    // stands in its table after the war has been decided.
    for (const auto& [srl, result] : world.common()["_guildWarResults"]) {
        if (!isHere(result)) continue;
        // This is set before the guild is looked at, so a war whose attackers have all been
        // dissolved still counts as decided. It then returns an empty list and doesn't fall
        // through to the old declarations.
        isDecided = true;
        const auto guild = IdOf(result, "guild_id");
        if (!JsonObject(result).Get("defends", false) && guilds.Find(guild))
            attends.push_back(Attend(world, guild, battleWorldId, townId, Status::Cancel));
    }
    if (isDecided) return attends;
    if (const std::vector<Key> begun = BegunSides(world, battleWorldId, townId); !begun.empty()) {
        // The first side is the defender, which hasn't declared anything. Dissolved guilds are
        // left out of the list, though they remain among the war's stored sides.
        for (const Key guild : begun | std::views::drop(1))
            if (guilds.Find(guild))
                attends.push_back(Attend(world, guild, battleWorldId, townId, Status::Complete));
        return attends;
    }
    std::vector<Key> attackers;
    for (const auto& [key, record] : world.common()["guildWarAttends"]) {
        const auto guild = IdOf(record, "guild_id");
        // Guilds that were pushed out are skipped here. So in a turn of fighting a cancelled entry
        // in the result can only stem from a decided war, and GuildWarSides depends on that.
        if (!isHere(record) || IsCancelled(record) || !guilds.Find(guild)) continue;
        attackers.push_back(guild);
        // The status is changed in a copy. The stored declaration keeps its own status, and only
        // what is told says that the declaring is complete.
        json::object told = record;
        if (isAtWar) told["status"] = ToInt(Status::Complete);
        attends.push_back(std::move(told));
    }
    const Key holder = HolderOf(world, battleWorldId, townId);
    // The war is played if its holder or at least one of those who declared has a human member.
    // Otherwise no guilds of the computer are added below.
    const bool isPlayed =
        (holder != 0 && !IsComputers(world, holder)) ||
        std::ranges::any_of(attackers, [&](Key guild) { return !IsComputers(world, guild); });
    if (!isAtWar || !isPlayed) return attends;
    constexpr std::size_t most = 2;
    // Fills up with the computer's guilds until two attack: a single declaration gets one
    // companion, and a players' town on which nobody declared gets two attackers. The limit
    // doesn't cut declarations, so three of them all stay. The holder and guilds that have already
    // declared are passed over, so none appears twice.
    for (const Key other : Guilds(world))
        if (other != holder && attends.size() < most && IsComputers(world, other) &&
            std::ranges::find(attackers, other) == attackers.end())
            attends.push_back(Attend(world, other, battleWorldId, townId, Status::Complete));
    return attends;
}

// The guild's declaration for the present war in this world, or none.
const json::object* FindAttend(World& world, Key guild, int battleWorldId) {
    // A guild's slot is used again war after war, so an old declaration lies there until the next
    // one overwrites it. The war number tells the present one apart. Cancelled declarations are
    // returned as well, and callers have to test for them.
    const json::object* const attend = world.common()["guildWarAttends"].Find(KeyIn(battleWorldId, guild));
    return attend && Number(*attend, "season_detail_key") == WarOf(world, battleWorldId) ? attend : nullptr;
}

// Tells a world with its towns, who has declared war on them, and who fights there.
void TellWorld(Call& call, int battleWorldId) {
    // This comes first because it can change the guild's record and its news. GetWorldMap sends
    // the guild after this method, and would otherwise send a mark for a neighbour that no longer
    // applies.
    SettleMissedWars(call.world);
    const Key mine = GuildOf(call.world, call.player.uid);
    const int season = WarSeasonOf(call.world).key;
    json::array towns, attends, own, points;
    std::vector<int> embattled;  // where the player's guild fights
    for (const GuildWarTown& town : Rows<GuildWarTown>()) {
        // HolderOf gives 0 for a town without a living holder. The name is then empty and the
        // emblem 0.
        const Key owner = HolderOf(call.world, battleWorldId, town.id);
        const json::object* const guild = owner ? call.world.common()["guilds"].Find(owner) : nullptr;
        towns.push_back({{"season_key", season},
                         {"p_battleworld_id", battleWorldId},
                         {"p_guildwar_town_id", town.id},
                         {"owner_guild_id", owner},
                         {"owner_name", guild ? JsonObject(*guild).Get("name", "") : ""},
                         {"owner_emblem", {{"sprite", guild ? EmblemOf(call.world, owner) : 0}}}});
        // The sides are empty while guilds are still declaring, for a decided war, and where the
        // player's guild doesn't take part. In all these cases no warriors are listed for the
        // town.
        if (mine != 0 && !GuildWarSides(call.world, mine, battleWorldId, town.id).empty())
            embattled.push_back(town.id);
        for (json::value& attend : AttendsOn(call.world, battleWorldId, town.id)) {
            const auto attacker = IdOf(attend.as_object(), "guild_id");
            points.push_back({{"attendGuildId", attacker}, {"guildPoint", ActivityOf(call.world, attacker)}});
            // The own declaration is copied before the next line moves it away, so it appears both
            // among all declarations and among the guild's own.
            if (attacker == mine) own.push_back(attend);
            attends.push_back(std::move(attend));
        }
    }
    // The guild hears that a more active one has taken its place.
    if (const json::object* const declared = FindAttend(call.world, mine, battleWorldId);
        declared && IsCancelled(*declared))
        own.push_back(*declared);
    // Replaces whatever the packet already held under this name. Declare relies on it: its first
    // telling serves only to judge the declaration, and the second takes its place.
    json::object& war = call.packet["guild_war"].emplace_object();
    war["my_guild_exp"] = mine != 0 ? ActivityOf(call.world, mine) : 0;
    war["attendGuildPoints"] = std::move(points);
    war["guildWarTowns"] = std::move(towns);
    war["opponentAttendDatas"] = std::move(attends);
    war["attendDatas"] = std::move(own);
    war["battleJoinDatas"] = JoinsOf(call, mine, battleWorldId, embattled);
}

// The present season, and the next one for lobbies that are open when it begins.
json::array Seasons(World& world) {
    const WarSeason season = WarSeasonOf(world);
    const auto tell = [](int key, DateTime start, DateTime end) {
        return json::object{
            {"season_key", key}, {"season_start", DateOf(start)}, {"season_end", DateOf(end)}};
    };
    // The next season starts at the very moment the present one ends, and lasts just as long.
    return {tell(season.key, season.start, season.end),
            tell(season.key + 1, season.end, season.end + (season.end - season.start))};
}
void GetSeason(Call& call) { call.packet["guild_war"] = {{"schedules", Seasons(call.world)}}; }
void GetSchedules(Call& call) {
    constexpr int ofWorld = 100'000'000;  // the wars of a world follow each other without gaps
    json::array details, groups;
    for (const GuildWarWorld& world : Rows<GuildWarWorld>()) {
        details.push_back(DetailOf(call.world, world.id));
        const int latest = WarOf(call.world, world.id);
        // War numbers of one world go up by two, so latest - 2 is its previous war. Halving makes
        // the index gapless: for the world at place 1, wars 99 and 101 give 100000049 and
        // 100000050. The part for the place keeps the worlds' ranges apart.
        for (const int war : {latest - 2, latest})
            groups.push_back({{"season_key", WarSeasonOf(call.world).key},
                              {"group_index", PlaceOf(world.id) * ofWorld + war / 2},
                              {"season_detail_key", war}});
    }
    call.packet["guild_war"] = {{"schedules", Seasons(call.world)},
                                {"scheduleDetails", std::move(details)},
                                {"scheduleDetailGroups", std::move(groups)}};
}

// A war that nobody has fought opens its town again, which clients know by the guild's record.
void GetWorldMap(Call& call) {
    TellWorld(call, call.arguments.Get("p_battleworld_id", 0));
    TellOwnGuild(call.world, call.player, call.packet);
}

bool IsNeighbour(World& world, Key guild, int battleWorldId, int townId) {
    // The link is read from the guild's own towns towards the target. A link that is listed only
    // in the target's row doesn't make it a neighbour.
    return std::ranges::any_of(Rows<GuildWarTown>(), [&](const GuildWarTown& town) {
        return std::ranges::count(town.linkedTown, townId) > 0 &&
               HolderOf(world, battleWorldId, town.id) == guild;
    });
}
// A guild can't attack the same neighbour in two wars of a season in a row.
void NoteNeighbour(World& world, Key guild, int battleWorldId, int townId) {
    json::object& record = world.common()["guilds"].Change(guild);
    const int war = WarOf(world, battleWorldId), season = WarSeasonOf(world).key;
    // The previous war of the same world is war - 2. Whoever attacked town 5 as a neighbour in war
    // 100 is refused there in war 102, but not in war 104 unless they attacked it again in
    // between. All four numbers must match, so a new season lifts the ban.
    Require(Number(record, "guildwar_adjacent_season_key") != season ||
                Number(record, "guildwar_adjacent_season_detail_key") != war - 2 ||
                Number(record, "guildwar_adjacent_battleworld_id") != battleWorldId ||
                Number(record, "guildwar_adjacent_town_id") != townId,
            "continuous adjacent attend");
    // Only the latest neighbour is remembered. SettleMissedWars sets the season and the war back
    // to 0 if this war ends without having been fought.
    record["guildwar_adjacent_season_key"] = season;
    record["guildwar_adjacent_season_detail_key"] = war;
    record["guildwar_adjacent_battleworld_id"] = battleWorldId;
    record["guildwar_adjacent_town_id"] = townId;
}

// Makes room for a guild among the attackers of a town: the least active one gives way to a more active
// guild.
void PushOut(World& world, const GuildWarSeason& season, const GuildWarScheduleDetail& war, int townId,
             std::int64_t activity) {
    // The attackers come from the data told to the client, not from the records. Declare must
    // therefore have called TellWorld in the same request. It has also checked that the town
    // exists, which the lookup of its row below needs.
    const auto attackers = season.AttackersOf(war, townId);
    if (std::ssize(attackers) < GuildWar::MostAttackers(*Rows<GuildWarTown>()[townId])) return;
    const auto least = season.MinimumActivity(war, townId, world.Now());
    // When no activity can be given as the lowest, nobody can be made to give way and the town
    // stays full.
    Require(least.has_value(), "limit over");
    // A tie isn't enough: if the least active attacker has 500 points, a guild with 500 is refused
    // and one with 501 gets in.
    Require(activity > static_cast<std::int64_t>(*least), "No priority");
    const bool keepsNeighbours =
        war.DateTypeAt(world.Now()) == GuildWar::GuildWarScheduleDetailDateType::normal;
    // The first attacker with the lowest activity gives way, and only that one. In the normal
    // period attackers from neighbouring towns are passed over.
    for (const GuildWarAttend* const attend : attackers)
        if (ActivityOf(world, attend->guildId) == static_cast<std::int64_t>(*least) &&
            !(keepsNeighbours && attend->isAdjacentTown)) {
            // The declaration is marked and not removed, so that TellWorld can still find it and
            // let the guild know that it lost its place.
            world.common()["guildWarAttends"].Change(KeyIn(war.pBattleWorldId, attend->guildId))["status"] =
                ToInt(GuildWar::EGuildWarAttendStatus::Cancel);
            return;
        }
}

// Judges a declaration as the client does, by what it is told.
void Declare(Call& call) {
    using Office = EnumData::GuildJopType;
    const Key mine = GuildOf(call.world, call.player.uid);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    Require(mine != 0, "not guild member");
    // Also refuses an unknown battle world, because IsAtWar looks up its place. This and the check
    // of the town have to come before HolderOf, which works on the records of that pair.
    Require(!IsAtWar(call.world, battleWorldId), "not attendable time");
    Require(Rows<GuildWarTown>().Contains(townId), "not found schedule detail");
    Require(HolderOf(call.world, battleWorldId, townId) != mine, "town owner");
    const Office office = OfficeOf(call.world, call.player.uid);
    Require(office == Office::Commander || office == Office::Adviser || office == Office::General,
            "not guild master");
    GuildInfo guild;
    // The guild is read from the same data a client receives, so that the client's own classes can
    // judge it below.
    guild.Read(ToldGuild(call.world, mine));
    const Guild* const level = Rows<Guild>().First(&Guild::level, guild.level);
    Require(level && level->canGuildWar != 0, "guild level lack");
    // Needed before anything is judged, for two reasons. It fills the packet from which the season
    // is read, and it settles missed wars while the old declaration still exists: the new one goes
    // into the same slot, and a missed war overwritten there would never be noticed.
    TellWorld(call, battleWorldId);
    GuildWarSeason season;
    season.Read(JsonObject(call.packet).Object("guild_war"));
    GuildWarScheduleDetail war;
    war.Read(DetailOf(call.world, battleWorldId));
    Require(!season.HasDeclared(war), "already attend");
    const auto states = season.TownStates(war, {mine, office, guild}, call.world.Now());
    Require(states.contains(townId), "not linked town owner");
    // Worked out once and used twice: for the ban on attacking the same neighbour again, and for
    // the mark that protects the declaration in PushOut.
    const bool isNeighbour = IsNeighbour(call.world, mine, battleWorldId, townId);
    if (isNeighbour) NoteNeighbour(call.world, mine, battleWorldId, townId);
    PushOut(call.world, season, war, townId, ActivityOf(call.world, mine));
    // The record may still hold an earlier war or a cancelled declaration. Its fields are
    // overwritten one by one, so others survive; that is why the mark of a settled war has to be
    // erased below, or SettleMissedWars would skip this war.
    json::object& record = call.world.common()["guildWarAttends"].ChangeOrAdd(KeyIn(battleWorldId, mine));
    for (const auto& member :
         Attend(call.world, mine, battleWorldId, townId, GuildWar::EGuildWarAttendStatus::Attend))
        record[member.key()] = member.value();
    record["is_adjacent_town"] = isNeighbour ? 1 : 0;
    record.erase("is_settled");
    // Told again, since the new declaration and perhaps the cancelling of another one have changed
    // the picture.
    TellWorld(call, battleWorldId);
    TellOwnGuild(call.world, call.player, call.packet);
}

// Whether the guild may have one more corps in the war for the town. The computer's people come first.
bool HasRoom(Call& call, Key guild, int battleWorldId, int townId) {
    const std::vector<Key> sides = GuildWarSides(call.world, guild, battleWorldId, townId);
    const GuildWarTown* const town = Rows<GuildWarTown>()[townId];
    if (!town || sides.empty()) return false;
    // The first side defends and has its own number of places. Both lists are read by the number
    // of attackers: with three sides, the defender and two attackers, Nearest gets 2.
    const Ints& places = sides.front() == guild ? town->defenderAmount : town->attackerAmount;
    const json::array joins = JoinsOf(call, guild, battleWorldId, {townId});
    // Counts only this town's joins, as JoinsOf also returns players who fight elsewhere in this
    // world. The guild's warriors are among them, so they take up places before any player joins.
    return std::ranges::count(joins, townId, [](const json::value& join) {
               return Number(join.as_object(), "p_guildwar_town_id");
           }) < places.Nearest(static_cast<int>(sides.size()) - 1);
}
// Players pay for taking part, once for each war, and can fight for one town in it.
void JoinBattle(Call& call) {
    using GuildWar::EGuildWarConstantsId;
    const int war = call.arguments.Get("season_detail_key", 0);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    const Key guild = OwnGuild(call);
    // The number sent by the client must be that of the present war, so a lobby left open since an
    // earlier war can't join the next one by mistake. The sides are empty outside the turn of
    // fighting, which refuses early joins too.
    Require(war == WarOf(call.world, battleWorldId) &&
                !GuildWarSides(call.world, guild, battleWorldId, townId).empty(),
            "not at war");
    json::object join = Join(call.world, guild, call.player.uid, war, battleWorldId, townId);
    const Key key = KeyIn(battleWorldId, call.player.uid);
    const json::object* const before = call.world.common()["_guildWarJoins"].Find(key);
    // A join from an earlier war may still lie in the slot; it doesn't count and is overwritten
    // after paying. Within the same war a repeated request for the same town costs nothing and
    // gets the same kind of answer, while another town is refused.
    if (before && Number(*before, "season_detail_key") == war) {
        for (const char* const place : {"p_battleworld_id", "p_guildwar_town_id"})
            Require(Number(*before, place) == Number(join, place), "already attend");
    } else {
        // Room is checked before paying, so a refusal for lack of places costs the player nothing.
        Require(HasRoom(call, guild, battleWorldId, townId), "limit over");
        Pay(call.player, EnumData::GoodsType::Silver,
            GuildWar::GetPermanentDataGuildWarConst(EGuildWarConstantsId::battleJoinSilverCost));
        Pay(call.player, EnumData::GoodsType::Food,
            GuildWar::GetPermanentDataGuildWarConst(EGuildWarConstantsId::battleJoinFoodCost));
        json::object& record = call.world.common()["_guildWarJoins"].ChangeOrAdd(key);
        for (const auto& member : join) record[member.key()] = member.value();
    }
    call.packet["guild_war"] = {{"battleJoinDatas", {std::move(join)}}};
}

// ---- Giving up a town: the commander copies a number first

// The battle world and the town that the player can give up now.
std::pair<int, int> TownToDiscard(Call& call) {
    // Both steps of giving up a town go through these checks. Between them the turn may change,
    // the town may get another holder or the player may lose the office, so the first step's
    // result can't be relied on in the second.
    const Key mine = GuildOf(call.world, call.player.uid);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    Require(OfficeOf(call.world, call.player.uid) == EnumData::GuildJopType::Commander, "not guild master");
    Require(!IsAtWar(call.world, battleWorldId), "not discardable time");
    Require(HolderOf(call.world, battleWorldId, townId) == mine, "town not the owner");
    return {battleWorldId, townId};
}
void BeginDiscarding(Call& call) {
    const auto [battleWorldId, townId] = TownToDiscard(call);
    const std::string code = std::to_string(call.world.Draw(1000, 9999));
    // Note 1 holds the pending code, and note 2 the spent and supplied gold. Asking again
    // overwrites the code, so only the latest one counts, and only for the town it was drawn for.
    json::object& note = call.player["_guildWar"].ChangeOrAdd(1);
    note["town"] = TownKey(battleWorldId, townId);
    note["code"] = code;
    call.packet["guildWarTownHashValue"] = code;
}
void Discard(Call& call) {
    const auto [battleWorldId, townId] = TownToDiscard(call);
    const json::object* const note = call.player["_guildWar"].Find(1);
    // The two defaults differ on purpose: if the code is lacking both in the note and in the
    // request, "" doesn't equal "?" and the request is refused.
    Require(note && NumberOf(*note, "town") == static_cast<std::int64_t>(TownKey(battleWorldId, townId)) &&
                JsonObject(*note).Get("code", "") == call.arguments.Get("hash_value", "?"),
            "miss hash value");
    // A code works once; giving up another town needs a new one.
    call.player["_guildWar"].Remove(1);
    SetHolder(call.world, battleWorldId, townId, 0);
    TellWorld(call, battleWorldId);
}

// ---- The players' preparation

void TellUser(Call& call) {
    const GuildWarSupplies supplies = SuppliesOf(call.player);
    json::object user{{"user_id", call.player.uid}, {"guildwar_gold", supplies.gold}};
    // These names follow the order of the stats in SuppliesOf, where barracks 1 to 5 stand for
    // atk, def, inte, agi and mor. Changing one order without the other would show stats under
    // wrong names.
    const char* const names[] = {"base_atk", "base_def", "base_inte", "base_agi", "base_mor"};
    for (std::size_t i = 0; i < std::size(names); ++i) user[names[i]] = supplies.stats[i];
    call.packet["guild_war"].emplace_object()["guildwar_user_basedata"] = std::move(user);
}

void SupplyGold(Call& call) {
    using enum GuildWar::EGuildWarConstantsId;
    const int added = call.arguments.Get("add_guildwar_gold", 0);
    const int held = SuppliesOf(call.player).gold;
    // The upper bound is what still fits: with a limit of 1000 and 700 held, at most 300 can be
    // added. Subtracting what is held, and not adding to the amount, keeps a huge request from
    // overflowing.
    Require(added > 0 && added <= GuildWar::GetPermanentDataGuildWarConst(exchangeMaxGuildWarGold) - held,
            "invalid amount");
    Pay(call.player, EnumData::GoodsType::Gold,
        added * GuildWar::GetPermanentDataGuildWarConst(exchangeGuildWarGoldRate));
    // A negative amount spent is an amount gained, so the one method serves both ways.
    SpendFunds(call.player, -added);
    TellUser(call);
}

void GetGuildInfos(Call& call) {
    json::array guilds;
    // Ids without a guild are passed over silently, so the answer can be shorter than the request.
    for (const Key id : EachIn(call.arguments, "guildListId"))
        if (call.world.common()["guilds"].Find(id)) guilds.push_back(ToldGuild(call.world, id));
    call.packet["guild_war"] = {{"guildInfoList", std::move(guilds)}};
}

// Two handlers serve two paths each. The path for updating the user's data reads no values from
// the request: the stats are worked out anew from the player's decks and treasures.
const Serves seasons({{"/guildWar/getCurrentSeasonKey", GetSeason},
                      {"/guildWar/getSchedules", GetSchedules},
                      {"/guildWar/worldMapData", GetWorldMap},
                      {"/guildWar/townData", GetWorldMap},
                      {"/guildWar/attend", Declare},
                      {"/guildWar/battleWorldJoin", JoinBattle},
                      {"/guildWar/getDiscardTownValue", BeginDiscarding},
                      {"/guildWar/discardTown", Discard},
                      {"/guildWar/getUserBaseData", TellUser},
                      {"/guildWar/updateUserBaseData", TellUser},
                      {"/guildWar/supplyGold", SupplyGold},
                      {"/guildWar/getGuildInfos", GetGuildInfos}});

}  // namespace

// The moment when all worlds change roles: those that fight begin to take declarations, and the
// others begin to fight.
DateTime GuildWarsEnd(World& world) { return StartOf(TurnOf(world) + 1); }
int GuildWarNumber(World& world, int battleWorldId) { return WarOf(world, battleWorldId); }

// Seasons are blocks of 28 days since the Unix epoch. Day 20000 lies in season 714, which runs
// from day 19992 up to day 20020, where season 715 begins.
WarSeason WarSeasonOf(const World& world) {
    constexpr int days = 28;
    const int key = (world.Now() - DateTime::UnixEpoch).days() / days;
    const auto at = [](int season) { return DateTime::UnixEpoch + TimeSpan::FromDays(season * days); };
    return {key, at(key), at(key + 1)};
}

// The computer's people also fight in wars that no player sees: their levels tell how well.
std::int64_t WarPointsOf(World& world, std::uint64_t guild, DateTime since, DateTime until) {
    constexpr int ofVictory = 1000;
    std::int64_t points = 0;
    for (const auto& [uid, member] : world.common()["guildMembers"]) {
        const JsonObject record(member);
        // Without a date of leaving this is false. Whoever left at or after the end of the period
        // still belonged to the guild during it, and is counted for the guild they left as long as
        // they haven't found a new one.
        const bool hasLeftSince = record.Get("leave_date", DateTime::MinValue) >= until;
        const Key now = GuildOf(world, uid),
                  was = now == 0 && hasLeftSince ? IdOf(member, "left_guild") : now;
        // A missing date of joining falls back to the end of the period and so fails the
        // comparison: such members give no points.
        if (member.contains("computer") && was == guild && record.Get("join_date", until) < until)
            points += LordLevel(world.Of(uid));
    }
    for (const auto& [srl, result] : world.common()["_guildWarResults"]) {
        // A war is fought in the turn after its number, so war 100 counts from the start of turn
        // 101. The period includes its start but not its end, so adjoining periods never count a
        // war twice.
        const DateTime fought = StartOf(Number(result, "season_detail_key") + 1);
        if (IdOf(result, "guild_id") != guild || fought < since || fought >= until) continue;
        // A victory with contributions of 30 and 50 gives 1080 points; the same deeds in a lost
        // war give 80.
        if (JsonObject(result).Get("wins", false)) points += ofVictory;
        for (const JsonObject deeds : JsonObject(result).Array("deeds"))
            points += deeds.Get("contribution", 0);
    }
    return points;
}

// Holds through both turns of a war, since WarOf keeps the same number while it is declared and
// while it is fought. A guild that was pushed out doesn't count as having declared.
bool HasDeclaredGuildWar(World& world, std::uint64_t guild) {
    return std::ranges::any_of(Rows<GuildWarWorld>(), [&](const GuildWarWorld& battleWorld) {
        const json::object* const attend = FindAttend(world, guild, battleWorld.id);
        return attend && !IsCancelled(*attend);
    });
}
bool HoldsTowns(World& world, std::uint64_t guild) {
    return std::ranges::any_of(Rows<GuildWarWorld>(), [&](const GuildWarWorld& battleWorld) {
        return std::ranges::any_of(Rows<GuildWarTown>(), [&](const GuildWarTown& town) {
            return HolderOf(world, battleWorld.id, town.id) == guild;
        });
    });
}

void SettleMissedWars(World& world) {
    // War 100 of the world at place 0 is over from turn 102, when the next one opens. The world's
    // row is checked first, because WarOf throws for a world that has left the table.
    const auto isOver = [&](const json::object& attend) {
        const int battleWorldId = Number(attend, "p_battleworld_id");
        return Rows<GuildWarWorld>().Contains(battleWorldId) &&
               Number(attend, "season_detail_key") < WarOf(world, battleWorldId);
    };
    // A running war counts as fought too, even before it has a result. World, town and war must
    // all agree.
    const auto isFought = [&](const json::object& attend) {
        return std::ranges::any_of(std::array{"_guildWarResults", "_runningWars"}, [&](const char* kind) {
            return std::ranges::any_of(world.common()[kind], [&](const auto& war) {
                return std::ranges::all_of(
                    std::array{"season_detail_key", "p_battleworld_id", "p_guildwar_town_id"},
                    [&](const char* key) { return Number(war.second, key) == Number(attend, key); });
            });
        });
    };
    // The keys are gathered first and the records changed afterwards, so the table isn't altered
    // while it is walked through.
    std::vector<Key> ended;
    for (const auto& [key, attend] : world.common()["guildWarAttends"])
        if (!attend.contains("is_settled") && !IsCancelled(attend) && isOver(attend)) ended.push_back(key);
    for (const Key key : ended) {
        json::object& attend = world.common()["guildWarAttends"].Change(key);
        // Set for fought wars as well, so each declaration is dealt with once and a guild isn't
        // told twice about the same missed war.
        attend["is_settled"] = 1;
        const Key guildId = IdOf(attend, "guild_id");
        if (isFought(attend) || !world.common()["guilds"].Find(guildId)) continue;
        NoteInGuild(world, guildId, "guildWarMissed", 0, IdOf(attend, "p_guildwar_town_id"),
                    std::to_string(Number(attend, "p_battleworld_id")));
        json::object& guild = world.common()["guilds"].Change(guildId);
        // The neighbour is forgotten only if it was noted for this very war; a mark from another
        // war stays. With 0 as season and war, NoteNeighbour lets the guild attack that town again
        // at once.
        if (Number(guild, "guildwar_adjacent_season_detail_key") == Number(attend, "season_detail_key") &&
            Number(guild, "guildwar_adjacent_battleworld_id") == Number(attend, "p_battleworld_id"))
            SetAll(guild, {"guildwar_adjacent_season_key", "guildwar_adjacent_season_detail_key"}, 0);
    }
}

// Gives the defender first and then the attackers, or nothing if the given guild isn't among them.
// Callers can therefore take an empty result as "not at war here".
std::vector<std::uint64_t> GuildWarSides(World& world, std::uint64_t guild, int battleWorldId, int townId) {
    if (!IsAtWar(world, battleWorldId)) return {};
    // Once the battle has begun, its stored sides decide. Working them out anew could give others,
    // for instance after a guild has lost its last player.
    if (std::vector<Key> begun = BegunSides(world, battleWorldId, townId); !begun.empty())
        return std::ranges::find(begun, guild) != begun.end() ? begun : std::vector<Key>();
    const Key holder = HolderOf(world, battleWorldId, townId);
    std::vector<Key> sides{holder};
    for (const json::value& attend : AttendsOn(world, battleWorldId, townId)) {
        // In a turn of fighting AttendsOn gives cancelled entries only for a decided war, so there
        // is nothing left to fight for.
        if (IsCancelled(attend.as_object())) return {};
        const auto attacker = IdOf(attend.as_object(), "guild_id");
        if (attacker != holder) sides.push_back(attacker);
    }
    // One of the computer's guilds defends a town that nobody holds.
    for (const Key other : Guilds(world))
        if (sides.front() == 0 && IsComputers(world, other) && std::ranges::find(sides, other) == sides.end())
            sides.front() = other;
    // A war needs an attacker and a defender. If nobody holds the town and none of the computer's
    // guilds is free to defend it, the first side stays 0 and no war takes place.
    const bool isFought = sides.size() > 1 && sides.front() != 0;
    return isFought && std::ranges::find(sides, guild) != sides.end() ? sides : std::vector<Key>();
}

bool HasJoinedGuildWar(World& world, std::uint64_t uid, int battleWorldId, int townId) {
    // The slot is shared by a player's joins in successive wars, so the war, the world and the
    // town are all compared.
    const json::object* const join = world.common()["_guildWarJoins"].Find(KeyIn(battleWorldId, uid));
    return join && Number(*join, "season_detail_key") == WarOf(world, battleWorldId) &&
           Number(*join, "p_battleworld_id") == battleWorldId &&
           Number(*join, "p_guildwar_town_id") == townId;
}

void SettleTowns(World& world) {
    const auto guilds = Guilds(world);
    const int towns = Rows<GuildWarTown>().size();
    // Without towns the remainder below would divide by zero.
    if (towns == 0) return;
    for (const GuildWarWorld& battleWorld : Rows<GuildWarWorld>()) {
        // Each world starts one town later. With ten towns, the world at place 0 begins at 10, so
        // its first town gets the latest guild; the world at place 1 begins at 9, so its second
        // town does. Taking the remainder first keeps the start above 0.
        int place = towns - PlaceOf(battleWorld.id) % towns;
        for (const GuildWarTown& town : Rows<GuildWarTown>()) {
            const auto after = static_cast<std::size_t>(place++ % towns);  // the latest guild comes first
            // Towns that already have a record keep it, even one that says nobody. The count goes
            // on regardless, so what a town gets doesn't depend on which others were missing. With
            // three guilds, the counts 0, 1 and 2 get guilds and higher ones stay free.
            if (!world.common()["_guildWarTowns"].Find(TownKey(battleWorld.id, town.id)))
                SetHolder(world, battleWorld.id, town.id,
                          after < guilds.size() ? guilds[guilds.size() - 1 - after] : 0);
        }
    }
}
// Gives 0 both for a free town and for one whose holder has been dissolved. The record itself
// isn't cleaned up then, so other code should ask here and not read the owner directly.
std::uint64_t HolderOf(World& world, int battleWorldId, int townId) {
    const ServerRecords& towns = world.common()["_guildWarTowns"];
    if (!towns.Find(TownKey(battleWorldId, townId))) SettleTowns(world);  // in a world from earlier versions
    const auto owner = IdOf(towns[TownKey(battleWorldId, townId)], "owner");
    return world.common()["guilds"].Find(owner) ? owner : 0;  // the guild may be dissolved
}
// Guild 0 means nobody. The record stays, and that is what keeps SettleTowns from handing a
// given-up town to a guild again.
void SetHolder(World& world, int battleWorldId, int townId, std::uint64_t guild) {
    world.common()["_guildWarTowns"].ChangeOrAdd(TownKey(battleWorldId, townId))["owner"] = guild;
}

// A hero's stats for the training of corps.
static TroopStat TrainerOf(Holder& player, const json::object& hero) {
    const Unit* const row = Rows<Unit>()[Number(hero, "unit_id")];
    const JobType* const line = row ? Rows<JobType>()[row->jobType] : nullptr;
    // A hero whose unit or job isn't in the tables adds a default stat, and the rest of the
    // barracks still counts.
    if (!line) return {};
    const auto trained = [&](const char* stat) { return Number(hero, std::string("delta_") + stat); };
    const GeneralStat training(trained("str"), trained("cha"), trained("wis"), trained("dex"),
                               trained("luck"));
    // The stat is first worked out from the unit's basic values, its job, level and training, plus
    // its reinforcement. Passives and runes come in only at the end, when it is turned into the
    // stat for the guild war.
    const TroopStat plain = Util::GetInitTroopStat(Util::GetBasicStat(*row, training), *line,
                                                   LevelUtil::GetUnitLevel(Number(hero, "exp")), training) +
                            Util::GetReinforcedTroopsStat(row->jobType, Number(hero, "reinforce_lev"));
    int passives = 0, runes = 0;
    // Passives count by their price, and only if they belong to this unit and were purchased.
    for (const auto& [srl, passive] : player["unitPassiveInvens"])
        if (Number(passive, "unit_id") == row->id && Number(passive, "purchased") != 0)
            passives += Number(passive, "purchase_price");
    for (const auto& [srl, page] : player["runeSlots"]) {
        if (Number(page, "unit_id") != row->id) continue;
        int points = 0;
        for (const std::string place : {"slot_1", "slot_2", "slot_3", "slot_4"})
            if (const Rune* const rune = Rows<Rune>()[Number(page, place)])
                points += Util::GetGuildWarRunePoint(
                    rune->tier, LevelUtil::GetRunePassiveLevel(Number(page, place + "_exp"), rune->tier));
        // Only the best page counts, as the pages aren't added up: two pages worth 120 and 90
        // points give 120. A slot without a known rune adds nothing to its page.
        runes = std::max(runes, points);
    }
    return Util::GetGuildWarTroopStat(plain, *line, passives, runes);
}

// Adds the note if the player has none yet, starting from 0. The balance isn't checked here, so
// whoever spends must compare with SuppliesOf first; a negative amount adds gold.
void SpendFunds(Holder& player, int gold) {
    json::object& note = player["_guildWar"].ChangeOrAdd(2);
    note["gold"] = NumberOf(note, "gold") - gold;
}

// The heroes of a barracks add up its stat, and treasures add to all stats.
GuildWarSupplies SuppliesOf(Holder& player) {
    constexpr int field = 2;
    GuildWarSupplies supplies;
    if (const json::object* const note = player["_guildWar"].Find(2)) supplies.gold = Number(*note, "gold");
    std::vector<int> levels;
    for (const auto& [srl, enhanced] : player["treasureEnhances"]) {
        // An enhancement has the same key as the treasure it belongs to. If the treasure is gone
        // from the items, the enhancement no longer counts.
        const json::object* const treasure = player["items"].Find(srl);
        const Item* const item = treasure ? Rows<Item>()[Number(*treasure, "item_id")] : nullptr;
        const int level = Number(enhanced, "level");
        if (item && GuildWar::IsSupply(*item, level)) levels.push_back(level);
    }
    // Gives all stats the same base and overwrites what was there, so it has to come before the
    // heroes are added.
    supplies.stats.fill(GuildWar::PointsOfSupplies(std::move(levels)));
    // Only the first deck that fits is used. If its formation or its group of units is missing,
    // the search ends there as well, and the stats hold just what the treasures give.
    for (const auto& [srl, deck] : player["quickBattleDecks"]) {
        if (Number(deck, "battle_type") != ToInt(EnumData::BattleMode::GuildWar) ||
            Number(deck, "battlemap_id") != field)
            continue;
        const json::object* const formation =
            player["battleDeckFormations"].Find(IdOf(deck, "formation_info_srl"));
        const json::object* const group = player["unitGroups"].Find(IdOf(deck, "unit_group_srl"));
        if (!formation || !group) break;
        // The heroes of all barracks stand in one list, in the order of the barracks' places.
        const json::array heroes = JsonObject(*group).Array("unit_list");
        // This runs on from one area to the next. If the first area has three places and the
        // second two, heroes one to three belong to the first and four and five to the second.
        // When the list ends early, the remaining places stay empty.
        auto next = heroes.begin();
        for (const JsonObject area : JsonObject(*formation).Array("info")) {
            const int id = area.Get("area_id", 0);
            for (std::size_t i = 0; i < area.Array("p").size() && next != heroes.end(); ++i, ++next) {
                const json::object* const hero =
                    player["units"].First("unit_id", JsonObject(*next).Get("u", 0));
                // A hero the player doesn't have is skipped, but the loop still moves on by a
                // place and an entry, so those behind keep their barracks. The same check keeps
                // area ids outside the range of the stats from being used as an index.
                if (!hero || id < 1 || id > std::ssize(supplies.stats)) continue;
                const TroopStat stat = TrainerOf(player, *hero);
                // Each barracks takes a single stat from its heroes, chosen by its id: 1 adds atk
                // and 5 adds mor. A hero's other stats have no effect there.
                const int ofBarracks[] = {stat.atk, stat.def, stat.inte, stat.agi, stat.mor};
                const auto barracks = static_cast<std::size_t>(id - 1);
                supplies.stats[barracks] += ofBarracks[barracks];
            }
        }
        break;
    }
    return supplies;
}
