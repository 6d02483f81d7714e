// The seasons of the guild war. Battle worlds take turns: in one guilds declare war, in the next they fight.
// The holders of towns follow from the existing guilds, until a town is conquered or given up.
#include "core/enums/battle.h"
#include "data/tables/guild_war.h"
#include "guildwar/entities/rules.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/guild/guild_war.h"
#include "server/guild/running_war.h"

namespace {

using GuildWar::RunningWar;
using Key = ServerRecords::Key;

int TurnOf(World& world) {
    return static_cast<int>((world.Now() - DateTime::UnixEpoch).totalMilliseconds() / RunningWar::length);
}
DateTime StartOf(double turn) {
    return DateTime::UnixEpoch + TimeSpan::FromMilliseconds(turn * RunningWar::length);
}
int PlaceOf(int battleWorldId) {
    int place = 0;
    for (const GuildWarWorld& world : Rows<GuildWarWorld>()) {
        if (world.id == battleWorldId) return place;
        ++place;
    }
    throw Refusal("not found schedule detail");
}
bool IsAtWar(World& world, int battleWorldId) { return (TurnOf(world) + PlaceOf(battleWorldId)) % 2 == 1; }
// Wars are numbered by the turn in which they are declared: every second war belongs to the same world.
int WarOf(World& world, int battleWorldId) { return TurnOf(world) - (IsAtWar(world, battleWorldId) ? 1 : 0); }
// A key for records of a player or a guild in one of the two battle worlds that are open at a time.
Key KeyIn(int battleWorldId, Key who) { return who * 2 + static_cast<Key>(PlaceOf(battleWorldId) % 2); }

json::object DetailOf(World& world, int battleWorldId) {
    const int war = WarOf(world, battleWorldId);
    const auto at = [war](double turns) { return DateOf(StartOf(war + turns)); };
    return {{"season_key", 1},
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

std::vector<Key> Guilds(World& world) {
    std::vector<Key> ids;
    for (const auto& [id, guild] : world.common()["guilds"]) ids.push_back(id);
    return ids;
}
Key TownKey(int battleWorldId, int townId) {
    return static_cast<Key>(battleWorldId) * 100'000'000 + static_cast<Key>(townId);
}
json::object EmblemOf(const json::object& guild) {
    return {{"sprite", JsonObject(guild).Object("emblem").Get("sprite", 0)}};
}
std::int64_t ActivityOf(World& world, Key guild) {
    return NumberOf(world.common()["guilds"][guild], "activity_point");
}
json::object Attend(World& world, Key guild, int battleWorldId, int townId,
                    GuildWar::EGuildWarAttendStatus status) {
    const json::object& record = world.common()["guilds"][guild];
    return {{"guild_id", guild},
            {"guild_name", JsonObject(record).Get("name", "")},
            {"emblem", EmblemOf(record)},
            {"attend_slot", 0},
            {"season_key", 1},
            {"season_detail_key", WarOf(world, battleWorldId)},
            {"p_battleworld_id", battleWorldId},
            {"p_guildwar_town_id", townId},
            {"attend_date", DateOf(world.Now())},
            {"status", ToInt(status)}};
}

json::object Join(World& world, Key guild, Key player, int warKey, int battleWorldId, int townId) {
    return {{"user_id", player},
            {"guild_id", guild},
            {"join_date", DateOf(world.Now())},
            {"season_key", 1},
            {"season_detail_key", warKey},
            {"p_battleworld_id", battleWorldId},
            {"p_guildwar_town_id", townId}};
}
// The members of the player's guild who fight in a world for one of these towns.
json::array JoinsOf(Call& call, Key guild, int battleWorldId, const std::vector<int>& townIds) {
    const int war = WarOf(call.world, battleWorldId);
    json::array joins;
    for (const auto& [key, join] : call.world.common()["_guildWarJoins"])
        if (IdOf(join, "guild_id") == guild && Number(join, "season_detail_key") == war &&
            Number(join, "p_battleworld_id") == battleWorldId)
            joins.push_back(join);
    for (const int townId : townIds)
        for (const Key warrior : WarriorsOf(call.world, guild))
            joins.push_back(Join(call.world, guild, warrior, war, battleWorldId, townId));
    return joins;
}

// The declarations of war on a town, as the guild `mine` sees them, without dissolved guilds. Those of a
// decided war count as cancelled. Where `mine` fights, the computer's guilds attack, too.
json::array AttendsOn(World& world, Key mine, int battleWorldId, int townId) {
    using Status = GuildWar::EGuildWarAttendStatus;
    const bool isAtWar = IsAtWar(world, battleWorldId);
    const int war = WarOf(world, battleWorldId);
    const auto isHere = [&](const json::object& record) {
        return Number(record, "season_detail_key") == war &&
               Number(record, "p_battleworld_id") == battleWorldId &&
               Number(record, "p_guildwar_town_id") == townId;
    };
    const ServerRecords& guilds = world.common()["guilds"];
    json::array attends;
    bool isDecided = false;
    for (const auto& [srl, result] : world.common()["_guildWarResults"]) {
        if (!isHere(result)) continue;
        isDecided = true;
        const auto guild = IdOf(result, "guild_id");
        if (!JsonObject(result).Get("defends", false) && guilds.Find(guild))
            attends.push_back(Attend(world, guild, battleWorldId, townId, Status::Cancel));
    }
    if (isDecided) return attends;
    std::vector<Key> attackers;
    for (const auto& [key, record] : world.common()["guildWarAttends"]) {
        const auto guild = IdOf(record, "guild_id");
        if (!isHere(record) || !guilds.Find(guild)) continue;
        attackers.push_back(guild);
        json::object told = record;
        if (isAtWar) told["status"] = ToInt(Status::Complete);
        attends.push_back(std::move(told));
    }
    const Key holder = HolderOf(world, mine, battleWorldId, townId);
    const bool attacks = std::ranges::find(attackers, mine) != attackers.end();
    if (!isAtWar || mine == 0 || (holder != mine && !attacks)) return attends;
    const std::size_t most = std::min<std::size_t>(2, CampsOf(world, townId));
    for (const Key other : Guilds(world))
        if (other != mine && other != holder && attends.size() < most &&
            std::ranges::find(attackers, other) == attackers.end())
            attends.push_back(Attend(world, other, battleWorldId, townId, Status::Complete));
    return attends;
}

// Tells a world with its towns, who has declared war on them, and who fights there.
void TellWorld(Call& call, int battleWorldId) {
    const Key mine = GuildOf(call.world, call.player.uid);
    json::array towns, attends, own, points;
    std::vector<int> embattled;  // where the player's guild fights
    for (const GuildWarTown& town : Rows<GuildWarTown>()) {
        const Key owner = HolderOf(call.world, mine, battleWorldId, town.id);
        const json::object* const guild = owner ? call.world.common()["guilds"].Find(owner) : nullptr;
        towns.push_back({{"season_key", 1},
                         {"p_battleworld_id", battleWorldId},
                         {"p_guildwar_town_id", town.id},
                         {"owner_guild_id", owner},
                         {"owner_name", guild ? JsonObject(*guild).Get("name", "") : ""},
                         {"owner_emblem", guild ? EmblemOf(*guild) : json::object()}});
        if (mine != 0 && !GuildWarSides(call.world, mine, battleWorldId, town.id).empty())
            embattled.push_back(town.id);
        for (json::value& attend : AttendsOn(call.world, mine, battleWorldId, town.id)) {
            const auto attacker = IdOf(attend.as_object(), "guild_id");
            points.push_back({{"attendGuildId", attacker}, {"guildPoint", ActivityOf(call.world, attacker)}});
            if (attacker == mine) own.push_back(attend);
            attends.push_back(std::move(attend));
        }
    }
    json::object& war = call.packet["guild_war"].emplace_object();
    war["my_guild_exp"] = mine != 0 ? ActivityOf(call.world, mine) : 0;
    war["attendGuildPoints"] = std::move(points);
    war["guildWarTowns"] = std::move(towns);
    war["opponentAttendDatas"] = std::move(attends);
    war["attendDatas"] = std::move(own);
    war["battleJoinDatas"] = JoinsOf(call, mine, battleWorldId, embattled);
}

json::array Seasons(World& world) {
    return {{{"season_key", 1},
             {"season_start", DateOf(world.Now() - TimeSpan::FromDays(7))},
             {"season_end", DateOf(world.Now() + TimeSpan::FromDays(21))}}};
}
void GetSeason(Call& call) { call.packet["guild_war"] = {{"schedules", Seasons(call.world)}}; }
void GetSchedules(Call& call) {
    constexpr int ofWorld = 100'000'000;  // the wars of a world follow each other without gaps
    json::array details, groups;
    for (const GuildWarWorld& world : Rows<GuildWarWorld>()) {
        details.push_back(DetailOf(call.world, world.id));
        const int latest = WarOf(call.world, world.id);
        for (const int war : {latest - 2, latest})
            groups.push_back({{"season_key", 1},
                              {"group_index", PlaceOf(world.id) * ofWorld + war / 2},
                              {"season_detail_key", war}});
    }
    call.packet["guild_war"] = {{"schedules", Seasons(call.world)},
                                {"scheduleDetails", std::move(details)},
                                {"scheduleDetailGroups", std::move(groups)}};
}

void GetWorldMap(Call& call) { TellWorld(call, call.arguments.Get("p_battleworld_id", 0)); }

bool IsNeighbour(World& world, Key guild, int battleWorldId, int townId) {
    return std::ranges::any_of(Rows<GuildWarTown>(), [&](const GuildWarTown& town) {
        return std::ranges::count(town.linkedTown, townId) > 0 &&
               HolderOf(world, guild, battleWorldId, town.id) == guild;
    });
}
// A guild can't attack the same neighbour in two wars in a row.
void NoteNeighbour(World& world, Key guild, int battleWorldId, int townId) {
    json::object& record = world.common()["guilds"].Change(guild);
    const int war = WarOf(world, battleWorldId);
    Require(Number(record, "guildwar_adjacent_season_detail_key") != war - 2 ||
                Number(record, "guildwar_adjacent_battleworld_id") != battleWorldId ||
                Number(record, "guildwar_adjacent_town_id") != townId,
            "continuous adjacent attend");
    record["guildwar_adjacent_season_key"] = 1;
    record["guildwar_adjacent_season_detail_key"] = war;
    record["guildwar_adjacent_battleworld_id"] = battleWorldId;
    record["guildwar_adjacent_town_id"] = townId;
}

void Declare(Call& call) {
    const Key mine = GuildOf(call.world, call.player.uid);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    Require(mine != 0, "not guild member");
    Require(!IsAtWar(call.world, battleWorldId), "not attendable time");
    Require(Rows<GuildWarTown>().Contains(townId), "not found schedule detail");
    Require(HolderOf(call.world, mine, battleWorldId, townId) != mine, "town owner");
    const std::string job =
        JsonObject(call.world.common()["guildMembers"][call.player.uid]).Get("guild_job", "");
    Require(job == "1" || job == "2" || job == "3", "not guild master");
    ServerRecords& attends = call.world.common()["guildWarAttends"];
    const int war = WarOf(call.world, battleWorldId);
    const Key key = KeyIn(battleWorldId, mine);
    const json::object* const before = attends.Find(key);
    Require(!before || Number(*before, "season_detail_key") != war, "already attend");
    Require(AttendsOn(call.world, mine, battleWorldId, townId).size() < CampsOf(call.world, townId),
            "limit over");
    const bool isNeighbour = IsNeighbour(call.world, mine, battleWorldId, townId);
    if (isNeighbour) NoteNeighbour(call.world, mine, battleWorldId, townId);
    json::object& record = attends.ChangeOrAdd(key);
    for (const auto& member :
         Attend(call.world, mine, battleWorldId, townId, GuildWar::EGuildWarAttendStatus::Attend))
        record[member.key()] = member.value();
    record["is_adjacent_town"] = isNeighbour ? 1 : 0;
    TellWorld(call, battleWorldId);
    TellOwnGuild(call.world, call.player, call.packet);
}

// Players pay for taking part, once for each war, and can fight for one town in it.
void JoinBattle(Call& call) {
    using GuildWar::EGuildWarConstantsId;
    const int war = call.arguments.Get("season_detail_key", 0);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    const Key guild = OwnGuild(call);
    Require(war == WarOf(call.world, battleWorldId) &&
                !GuildWarSides(call.world, guild, battleWorldId, townId).empty(),
            "not at war");
    json::object join = Join(call.world, guild, call.player.uid, war, battleWorldId, townId);
    const Key key = KeyIn(battleWorldId, call.player.uid);
    const json::object* const before = call.world.common()["_guildWarJoins"].Find(key);
    if (before && Number(*before, "season_detail_key") == war) {
        for (const char* const place : {"p_battleworld_id", "p_guildwar_town_id"})
            Require(Number(*before, place) == Number(join, place), "already attend");
    } else {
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

void BeginDiscarding(Call& call) {
    const Key mine = GuildOf(call.world, call.player.uid);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    const std::string job =
        JsonObject(call.world.common()["guildMembers"][call.player.uid]).Get("guild_job", "");
    Require(job == "1", "not guild master");
    Require(!IsAtWar(call.world, battleWorldId), "not discardable time");
    Require(HolderOf(call.world, mine, battleWorldId, townId) == mine, "town not the owner");
    const std::string code = std::to_string(call.world.Draw(1000, 9999));
    json::object& note = call.player["_guildWar"].ChangeOrAdd(1);
    note["town"] = TownKey(battleWorldId, townId);
    note["code"] = code;
    call.packet["guildWarTownHashValue"] = code;
}
void Discard(Call& call) {
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    const json::object* const note = call.player["_guildWar"].Find(1);
    Require(note && NumberOf(*note, "town") == static_cast<std::int64_t>(TownKey(battleWorldId, townId)) &&
                JsonObject(*note).Get("code", "") == call.arguments.Get("hash_value", "?"),
            "miss hash value");
    call.player["_guildWar"].Remove(1);
    SetHolder(call.world, battleWorldId, townId, 0);
    TellWorld(call, battleWorldId);
}

// ---- The players' preparation

void TellUser(Call& call) {
    const GuildWarSupplies supplies = SuppliesOf(call.player);
    json::object user{{"user_id", call.player.uid}, {"guildwar_gold", supplies.gold}};
    const char* const names[] = {"base_atk", "base_def", "base_inte", "base_agi", "base_mor"};
    for (std::size_t i = 0; i < std::size(names); ++i) user[names[i]] = supplies.stats[i];
    call.packet["guild_war"].emplace_object()["guildwar_user_basedata"] = std::move(user);
}

void SupplyGold(Call& call) {
    using enum GuildWar::EGuildWarConstantsId;
    const int added = call.arguments.Get("add_guildwar_gold", 0);
    const int held = SuppliesOf(call.player).gold;
    Require(added > 0 && added <= GuildWar::GetPermanentDataGuildWarConst(exchangeMaxGuildWarGold) - held,
            "invalid amount");
    Pay(call.player, EnumData::GoodsType::Gold,
        added * GuildWar::GetPermanentDataGuildWarConst(exchangeGuildWarGoldRate));
    call.player["_guildWar"].ChangeOrAdd(2)["gold"] = held + added;
    TellUser(call);
}

void GetGuildInfos(Call& call) {
    json::array guilds;
    for (const Key id : call.arguments.Get("guildListId", std::vector<Key>()))
        if (call.world.common()["guilds"].Find(id)) guilds.push_back(ToldGuild(call.world, id));
    call.packet["guild_war"] = {{"guildInfoList", std::move(guilds)}};
}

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

DateTime GuildWarsEnd(World& world) { return StartOf(TurnOf(world) + 1); }
int GuildWarNumber(World& world, int battleWorldId) { return WarOf(world, battleWorldId); }

std::vector<std::uint64_t> GuildWarSides(World& world, std::uint64_t guild, int battleWorldId, int townId) {
    if (!IsAtWar(world, battleWorldId)) return {};
    const Key holder = HolderOf(world, guild, battleWorldId, townId);
    std::vector<Key> sides{holder};
    for (const json::value& attend : AttendsOn(world, guild, battleWorldId, townId)) {
        if (Number(attend.as_object(), "status") == ToInt(GuildWar::EGuildWarAttendStatus::Cancel)) return {};
        const auto attacker = IdOf(attend.as_object(), "guild_id");
        if (attacker != holder) sides.push_back(attacker);
    }
    // Another guild defends a town that nobody holds.
    for (const Key other : Guilds(world))
        if (sides.front() == 0 && std::ranges::find(sides, other) == sides.end()) sides.front() = other;
    const bool isFought = sides.size() > 1 && sides.front() != 0;
    return isFought && std::ranges::find(sides, guild) != sides.end() ? sides : std::vector<Key>();
}

bool HasJoinedGuildWar(World& world, std::uint64_t uid, int battleWorldId, int townId) {
    const json::object* const join = world.common()["_guildWarJoins"].Find(KeyIn(battleWorldId, uid));
    return join && Number(*join, "season_detail_key") == WarOf(world, battleWorldId) &&
           Number(*join, "p_battleworld_id") == battleWorldId &&
           Number(*join, "p_guildwar_town_id") == townId;
}

// At first the player's guild holds one town in each world.
std::uint64_t HolderOf(World& world, std::uint64_t guild, int battleWorldId, int townId) {
    if (const json::object* const town =
            world.common()["_guildWarTowns"].Find(TownKey(battleWorldId, townId))) {
        const auto owner = IdOf(*town, "owner");
        return world.common()["guilds"].Find(owner) ? owner : 0;  // the guild may be dissolved
    }
    const auto guilds = Guilds(world);
    int place = PlaceOf(battleWorldId);
    for (const GuildWarTown& town : Rows<GuildWarTown>()) {
        if (town.id == townId) break;
        --place;
    }
    if (place == 0 && guild != 0) return guild;
    const auto others = static_cast<int>(guilds.size());
    if (others == 0) return 0;
    const Key owner = guilds[static_cast<std::size_t>((place + 100 * others) % others)];
    return owner == guild ? 0 : owner;
}
void SetHolder(World& world, int battleWorldId, int townId, std::uint64_t guild) {
    world.common()["_guildWarTowns"].ChangeOrAdd(TownKey(battleWorldId, townId))["owner"] = guild;
}

// Each hero in a barracks raises its stat.
GuildWarSupplies SuppliesOf(Holder& player) {
    constexpr int field = 2, ofHero = 20;
    GuildWarSupplies supplies;
    if (const json::object* const note = player["_guildWar"].Find(2)) supplies.gold = Number(*note, "gold");
    for (const auto& [srl, deck] : player["quickBattleDecks"]) {
        if (Number(deck, "battle_type") != ToInt(EnumData::BattleMode::GuildWar) ||
            Number(deck, "battlemap_id") != field)
            continue;
        const json::object* const formation =
            player["battleDeckFormations"].Find(IdOf(deck, "formation_info_srl"));
        if (!formation) continue;
        for (const json::value& area : JsonObject(*formation).Array("info"))
            if (const int id = JsonObject(area).Get("area_id", 0); id >= 1 && id <= 5)
                supplies.stats[static_cast<std::size_t>(id - 1)] +=
                    ofHero * static_cast<int>(JsonObject(area).Array("p").size());
    }
    return supplies;
}
