// A war goes on when the server starts anew: "_runningWars" has how each began, and "_runningWarOrders" what
// players have ordered since.
#include "server/guild/guild_war.h"

#include "data/tables/guild_war.h"
#include "data/tables/units.h"
#include "engine/files/crypto.h"
#include "guildwar/entities/rules.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/guild/running_war.h"
#include "server/people/mail.h"
#include "server/socket_call.h"

using GuildWar::RunningWar;
using GuildWar::UserKey;

// The world's wars as they stand in memory. WarsOf creates this on first use and fills it by
// replaying the records, so what has to outlive the process must also be in those records. A war
// that has ended stays in the map, where late clients can still read it, until GetWorldMetaData
// replaces it with a newer one for the same town.
struct GuildWars {
    struct Followed {
        // Holds the whole course of the war. Requests and AdvanceGuildWars share this one object,
        // and each brings it up to the clock before using it.
        RunningWar war;
        int told = 0;          // the last step that all clients have heard of
        bool isNoted = false;  // whether the guilds' histories have the end of the war
    };
    std::map<std::pair<int, int>, Followed> byTown;  // battle world, town
    // The highest war number known, from results as well as running wars. The next war gets this
    // plus one, and the number is raised only when that war has begun.
    int latestWorldId = 0;
};

namespace {

// Milliseconds since the Unix epoch, cut to a whole number. Wars, their records and their orders
// all use this scale, so times from an earlier run compare directly with the present.
std::int64_t ClockAt(DateTime time) {
    return static_cast<std::int64_t>((time - DateTime::UnixEpoch).totalMilliseconds());
}
std::int64_t Clock(const World& world) { return ClockAt(world.Now()); }
constexpr const char* service = "login";  // the event with which clients register
// Enter puts clients into this room and AdvanceGuildWars sends to it. Leave spells the same name
// by itself, so a change here has to be made there too.
std::string RoomOf(const RunningWar& war) { return "guildWar_" + std::to_string(war.place.worldId); }

// The steps that come after number `after`, as a map from number to Base64 data. With `after` 5
// and steps 4 to 7 in the war, the result has "6" and "7", less those in `except`.
json::object StepsOf(const RunningWar& war, int after, const std::set<int>& except = {}) {
    json::object told;
    // `upper_bound` skips step `after` itself, since the client has that one already.
    for (auto step = war.steps().upper_bound(after); step != war.steps().end(); ++step)
        if (!except.contains(step->first)) told[std::to_string(step->first)] = engine::ToBase64(step->second);
    return told;
}

// ---- The players of a war

// A player who has chosen no name goes by the king's.
RunningWar::Person PersonOf(World& world, std::uint64_t uid) {
    // Reads the player's present state. The result is copied into a record or an order, so later
    // changes to the player don't alter a war that is played again.
    Holder& holder = world.Of(uid);
    std::string name = NationNameOf(holder);
    // The unit is looked up only when the name is empty. If there is no such row, the pointer is
    // null and the name stays empty.
    if (const Unit* const lord = name.empty() ? Rows<Unit>()[Number(holder.user(), "king_unit")] : nullptr)
        name = lord->name;
    const GuildWarSupplies supplies = SuppliesOf(holder);
    return {uid, name, FaceOf(holder), supplies.gold, supplies.stats};
}

// Gathers a guild as it is when the war begins. `members` gets the whole guild, while `people`
// starts with the computer's warriors alone; players come into the war later through the Join
// order.
RunningWar::Side SideOf(World& world, std::uint64_t guildId) {
    const json::object& guild = world.common()["guilds"][guildId];
    // The fields go by position: the two empty lists are `people` and `members`, which the loops
    // below fill, and the rank comes last.
    RunningWar::Side side{guildId, JsonObject(guild).Get("name", ""), EmblemOf(world, guildId), {},
                          {},      WarRankOf(world, guildId)};
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (GuildOf(world, uid) == guildId) side.members.push_back(uid);
    for (const std::uint64_t uid : WarriorsOf(world, guildId)) side.people.push_back(PersonOf(world, uid));
    return side;
}

// The land isn't part of a war's record, which has just the map's name. It is read again from the
// content each time a war is built, and a missing file is refused.
GuildWarMapData LandOf(World& world, std::string_view map) {
    const auto file = world.readContent("GuildWarMap/" + std::string(map) + ".asset");
    Require(file.has_value(), "no such land");
    return GuildWarMapData::Parse(*file);
}

// ---- Records of running wars

json::object ToJson(const RunningWar::Person& person) {
    // ReadPerson reads these same names. They serve both for the sides in a war's record and for
    // the arguments of a Join order, so renaming one would make existing records fall back to
    // defaults.
    return {{"uid", person.uid},
            {"name", person.name},
            {"face", person.face},
            {"gold", person.gold},
            {"stats", json::array(person.stats.begin(), person.stats.end())}};
}
RunningWar::Person ReadPerson(const JsonObject& told) {
    return {told.Get("uid", std::uint64_t{0}), told.Get("name", ""), told.Get("face", 0), told.Get("gold", 0),
            told.Get("stats", std::array<int, 5>{})};
}
json::object ToJson(const RunningWar::Side& side) {
    json::array people;
    for (const RunningWar::Person& person : side.people) people.push_back(ToJson(person));
    return {{"guild_id", side.guildId},
            {"name", side.name},
            {"emblem", side.emblem},
            {"rank", side.rank},
            {"members", json::array(side.members.begin(), side.members.end())},
            {"people", std::move(people)}};
}
RunningWar::Side ReadSide(const JsonObject& told) {
    // Has to mirror ToJson for sides. Here too the empty list is `people`, which is filled below,
    // because its entries need ReadPerson.
    RunningWar::Side side{told.Get("guild_id", std::uint64_t{0}),
                          told.Get("name", ""),
                          told.Get("emblem", 0),
                          {},
                          told.Get("members", std::vector<std::uint64_t>()),
                          told.Get("rank", 0)};
    for (const JsonObject person : told.Array("people")) side.people.push_back(ReadPerson(person));
    return side;
}

// Builds the war as it was at its start, without the orders given since; PlayAgain adds those.
// BeginWar comes through here as well, so a new war and a replayed one start from the same data.
RunningWar ReadWar(World& world, const JsonObject& record) {
    std::vector<RunningWar::Side> sides;
    for (const JsonObject side : record.Array("sides")) sides.push_back(ReadSide(side));
    const RunningWar::Place place{
        record.Get("world_id", 0),           record.Get("season_key", 0), record.Get("p_battleworld_id", 0),
        record.Get("p_guildwar_town_id", 0), record.Get("map", ""),       record.Get("season_detail_key", 0)};
    return RunningWar(LandOf(world, place.map), place, sides, record.Get("start", std::int64_t{0}),
                      record.Get("end", std::int64_t{0}));
}

// The battle begins when its first player comes, so that it isn't decided without players.
RunningWar BeginWar(World& world, std::uint64_t guildId, const RunningWar::Place& place) {
    // Sides are written down as JSON at once, since the record and not the living guild is what
    // the war is built from. A guild that gains members or changes its name during the war doesn't
    // change the replay.
    json::array sides;
    for (const std::uint64_t each : GuildWarSides(world, guildId, place.battleWorldId, place.townId))
        sides.push_back(ToJson(SideOf(world, each)));
    // Checked before the record is added, so that a refused request leaves no running war behind.
    Require(!sides.empty(), "not at war");
    const json::object& record =
        world.common()["_runningWars"].Add({{"world_id", place.worldId},
                                            {"season_key", place.seasonKey},
                                            {"season_detail_key", place.seasonDetailKey},
                                            {"p_battleworld_id", place.battleWorldId},
                                            {"p_guildwar_town_id", place.townId},
                                            {"map", place.map},
                                            {"start", Clock(world)},
                                            {"end", ClockAt(GuildWarsEnd(world))},
                                            {"sides", std::move(sides)}});
    return ReadWar(world, record);
}
// Removes the war's beginning and its orders, so that WarsOf doesn't play it again after a
// restart. The result in "_guildWarResults" is kept apart from these.
void ForgetWar(World& world, const RunningWar& war) {
    for (const char* const kind : {"_runningWars", "_runningWarOrders"}) {
        // Keys are gathered first, so that nothing is removed from a collection while it is being
        // walked.
        std::vector<ServerRecords::Key> keys;
        for (const auto& [key, record] : world.common()[kind])
            if (Number(record, "world_id") == war.place.worldId) keys.push_back(key);
        for (const auto key : keys) world.common()[kind].Remove(key);
    }
}

// ---- Rewards and results

// Rewards come by mail: players get what their contribution is worth, and the victor's members a share of
// what the town yields.
void Reward(World& world, const RunningWar& war, std::uint64_t guildId, const RunningWar::Deeds& deeds) {
    // Members led by the computer get no mail, and what they used in the war isn't charged to
    // them.
    if (world.common()["guildMembers"][deeds.uid].contains("computer")) return;
    Holder& player = world.Of(deeds.uid);
    // The gold used in the war is taken from the player's own funds here, when the war is over,
    // and not order by order.
    SpendFunds(player, deeds.usedGold);
    // A reward of 0 sends no mail. A player of the victorious guild can get two mails, one for
    // contribution and one for the town.
    const auto send = [&](const char* message, int reward) {
        if (reward != 0)
            SendMail(world, player,
                     {{"type", mailOfTheGame},
                      {"title", "연합전 보상"},
                      {"message", message},
                      {"rewards", DrawReward(world, player, EnumData::RewardType{}, reward)}});
    };
    send("공성 전투에서 세운 공에 대한 보상입니다.", GuildWar::RewardFor(deeds.contribution));
    const GuildWarTown* const town = Rows<GuildWarTown>()[war.place.townId];
    if (town && war.victor() == guildId)
        send("연합이 차지한 거점에서 거둔 보상입니다.", GuildWar::RewardOfTown(*town, guildWarRewardGrade));
}

// The victor holds the town. Each guild's log tells how the war ended, and leads to what its people did. All
// of that lasts, whatever becomes of the request in which the end was noticed.
void NoteEnd(World& world, GuildWars::Followed& followed) {
    // Does its work once for a war: a war still going on, or one already noted, returns at once.
    // Callers may therefore call it each time they advance a war.
    const RunningWar& war = followed.war;
    if (!war.HasEnded() || followed.isNoted) return;
    ForgetWar(world, war);
    SetHolder(world, war.place.battleWorldId, war.place.townId, war.victor());
    // The guilds come from the world's present records, filtered by the war. A guild that no
    // longer exists gets no result, no log entry and no rewards.
    std::vector<std::uint64_t> guilds;
    for (const auto& [guildId, guild] : world.common()["guilds"])
        if (war.TakesPart(guildId)) guilds.push_back(guildId);
    for (const std::uint64_t guildId : guilds) {
        json::array deeds;
        for (const RunningWar::Deeds& each : war.DeedsOf(guildId)) {
            deeds.push_back({{"nation_name", each.name},
                             {"kill_count", each.kills},
                             {"death_count", each.deaths},
                             {"occupation_count", each.occupations},
                             {"destroy_count", each.destructions},
                             {"used_gold", each.usedGold},
                             {"contribution", each.contribution}});
            Reward(world, war, guildId, each);
        }
        // One result for each guild, so the same war number appears once for either side.
        // GetHistory picks by number and guild, and WarsOf reads the numbers to know where to go
        // on.
        world.common()["_guildWarResults"].Add({{"world_id", war.place.worldId},
                                                {"season_detail_key", war.place.seasonDetailKey},
                                                {"p_battleworld_id", war.place.battleWorldId},
                                                {"p_guildwar_town_id", war.place.townId},
                                                {"guild_id", guildId},
                                                {"defends", war.Defends(guildId)},
                                                {"wins", war.victor() == guildId},
                                                {"deeds", std::move(deeds)}});
        // Tells role and outcome in one number: an attacker who wins gets 1, an attacker who loses
        // 2, a defender who wins 3 and a defender who loses 4.
        const int result = (war.Defends(guildId) ? 3 : 1) + (war.victor() == guildId ? 0 : 1);
        // The last argument joins the battle world and the result, so a defender's victory in
        // battle world 2 is written "2_3".
        NoteInGuild(world, guildId, "guildWarResult", static_cast<std::uint64_t>(war.place.worldId),
                    static_cast<std::uint64_t>(war.place.townId),
                    std::to_string(war.place.battleWorldId) + '_' + std::to_string(result));
    }
    world.Commit();
    // Set last, after the commit, so that the end counts as noted only once it has been stored.
    followed.isNoted = true;
}

// Shows a player the deeds of the player's own guild in that war, not those of the other side.
// When no result matches, the packet is left without "guildWarResultData".
void GetHistory(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    for (const auto& [srl, result] : call.world.common()["_guildWarResults"])
        if (Number(result, "world_id") == call.arguments.Get("worldId", 0) &&
            IdOf(result, "guild_id") == guildId)
            call.packet["guildWarResultData"] = JsonObject(result).Array("deeds");
}

// ---- Orders

using Order = void (*)(RunningWar& war, UserKey user, const JsonObject& arguments);

// A missing coordinate becomes -1, so that it can't be taken for a real 0.
IntVector2 PlaceIn(const JsonObject& arguments, const char* x = "pos_x", const char* y = "pos_y") {
    return {arguments.Get(x, -1), arguments.Get(y, -1)};
}

void Join(RunningWar& war, UserKey user, const JsonObject& person) {
    // CreateUser passes an empty object when the player hasn't joined the battle. The missing
    // "uid" is what turns that into a refusal the player is told of.
    Require(person.Find("uid"), "정보가 변경되었습니다.");
    war.Join(user.guild_id(), ReadPerson(person));
}
void Supply(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Supply(user, arguments.Get("gold", 0));
}
void ChangeUserFace(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.ChangeFace(user, arguments.Get("face_unit_id", 0), arguments.Get("face_skinitem_id", 0));
}
void CreateCorps(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Raise(user, arguments.Get("job_id", 0), PlaceIn(arguments), arguments.Get("face_unit_id", 0),
              arguments.Get("face_skinitem_id", 0));
}
// The path comes as two lists side by side: "pos_x" [3, 4] with "pos_y" [5, 5] means (3, 5), then
// (4, 5). Lists of different lengths are refused before the loop, which uses one index for both.
void MoveCorps(RunningWar& war, UserKey user, const JsonObject& arguments) {
    const json::array &xs = arguments.Array("pos_x"), &ys = arguments.Array("pos_y");
    Require(xs.size() == ys.size(), "갈 수 없는 곳입니다.");
    std::vector<IntVector2> path(xs.size());
    for (std::size_t i = 0; i < xs.size(); ++i) {
        ReadJson(xs[i], path[i].x);
        ReadJson(ys[i], path[i].y);
    }
    war.Move(user, arguments.Get("source_corps_id", 0), path);
}
void DoCorpsFunction(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Act(user, arguments.Get("source_corps_id", 0), arguments.Get("function_id", 0),
            PlaceIn(arguments, "target_pos_x", "target_pos_y"));
}
void DismissUnits(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Dismiss(user, arguments.Get("corps_id", 0));
}
void NoticePing(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Ping(user, arguments.Get("p_ping_id", 0), PlaceIn(arguments));
}
void MountSiegeWeapon(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Mount(user, arguments.Get("corps_id", 0), arguments.Get("siege_weapon_id", 0));
}
void DismountSiegeWeapon(RunningWar& war, UserKey user, const JsonObject& arguments) {
    war.Dismount(user, arguments.Get("corps_id", 0));
}
// No route leads here. LeaveGuildWars gives this order, and it stands in `orders` so that a replay
// can carry it out again.
void Withdraw(RunningWar& war, UserKey user, const JsonObject&) { war.Withdraw(user); }
// Records name an order by its place here.
constexpr Order orders[] = {
    Join,         Supply,     ChangeUserFace,   CreateCorps,         MoveCorps, DoCorpsFunction,
    DismissUnits, NoticePing, MountSiegeWeapon, DismountSiegeWeapon, Withdraw};

// Stores the order as its index in `orders`: Join is 0, Supply 1, Withdraw 10. New orders belong
// at the end of that table, because moving an entry would change the meaning of orders already
// recorded. An order passed here has to be in the table for its index to be of use.
void NoteOrder(World& world, const RunningWar& war, std::int64_t time, UserKey user, Order order,
               const json::object& arguments) {
    world.common()["_runningWarOrders"].Add({{"world_id", war.place.worldId},
                                             {"time", time},
                                             {"guild_id", user.guild_id()},
                                             {"user_id", user.user_id()},
                                             {"order", std::ranges::find(orders, order) - orders},
                                             {"arguments", arguments}});
}

// Plays the war again up to the present. The same orders at the same times have the same outcome.
RunningWar PlayAgain(World& world, const json::object& record) {
    // Starts from the recorded beginning and repeats what Give and LeaveGuildWars did. It relies
    // on the records coming in the order in which they were noted.
    RunningWar war = ReadWar(world, record);
    for (const auto& [srl, noted] : world.common()["_runningWarOrders"]) {
        // The orders of all running wars lie in one collection, so those of other wars are passed
        // over.
        if (Number(noted, "world_id") != war.place.worldId) continue;
        const JsonObject given(noted);
        // The war first runs up to the moment of the order, as it did when the order was given.
        // Applied at another time, the order would meet corps in other places and the outcome
        // would differ.
        war.Advance(given.Get("time", std::int64_t{0}));
        const Order order = orders[given.Get("order", std::size_t{0})];
        try {
            const char* const by = noted.contains("by") ? "by" : "user_id";  // as older worlds name it
            order(war, UserKey(IdOf(noted, "guild_id"), IdOf(noted, by)), given.Object("arguments"));
        } catch (const Refusal&) {
            // The rules have changed since.
        }
    }
    // Covers the time since the last order, including the time when the server was down. The war
    // may end here; AdvanceGuildWars then notes the end.
    war.Advance(Clock(world));
    return war;
}

// The numbers of wars go on from run to run, since their results are kept.
GuildWars& WarsOf(World& world) {
    // The first call plays all recorded wars again, and later calls return the same object. The
    // pointer is set only when the loops are done.
    if (world.guildWars) return *world.guildWars;
    auto wars = std::make_shared<GuildWars>();
    // Both results and running wars count. With results up to 7 and a running war 9, the next war
    // is number 10.
    for (const auto& [srl, result] : world.common()["_guildWarResults"])
        wars->latestWorldId = std::max(wars->latestWorldId, Number(result, "world_id"));
    for (const auto& [srl, record] : world.common()["_runningWars"]) {
        // Counted before the replay is tried, so that the number of a war that can't be replayed
        // isn't given out again.
        wars->latestWorldId = std::max(wars->latestWorldId, Number(record, "world_id"));
        // A war whose land is gone must not stop the others.
        engine::Guard("a guild war from an earlier run", [&] {
            RunningWar war = PlayAgain(world, record);
            // What happened up to now counts as told, so AdvanceGuildWars sends only what follows;
            // clients fetch the rest through GetWorldData. It has to be read before the war is
            // moved from.
            const int told = war.seq();
            wars->byTown.emplace(std::pair(war.place.battleWorldId, war.place.townId),
                                 GuildWars::Followed{std::move(war), told});
        });
    }
    world.guildWars = std::move(wars);
    return *world.guildWars;
}

// ---- Following a war

void GetAuthKey(Call& call) { call.packet["authKey"] = call.sockets.GetKey(call.player.uid); }

// A client's way into a war: finds the war for the town or begins it, then tells the client its
// number, its map and where to connect. The number is what later requests use to name the war.
void GetWorldMetaData(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    const int warKey = call.arguments.Get("season_detail_key", 0);
    const GuildWarTown* const town = Rows<GuildWarTown>()[townId];
    Require(town, "no such town");
    // The client must ask for the war that is declared or fought now, so that an old key can't
    // begin a new battle.
    Require(warKey == GuildWarNumber(call.world, battleWorldId), "not at war");
    GuildWars& wars = WarsOf(call.world);
    auto known = wars.byTown.find({battleWorldId, townId});
    if (known != wars.byTown.end()) {
        // Brought up to date first, because a war whose time has run out is seen to have ended
        // only after advancing.
        known->second.war.Advance(Clock(call.world));
        if (known->second.war.HasEnded()) {
            NoteEnd(call.world, known->second);
            // An ended war with the same key was this very war, and isn't fought twice. With an
            // older key it belongs to the past, and makes room for a new one. NoteEnd has stored
            // the end before this can refuse.
            Require(known->second.war.place.seasonDetailKey != warKey, "the war is over");
            wars.byTown.erase(known);
            known = wars.byTown.end();
        }
    }
    if (known == wars.byTown.end()) {
        const RunningWar::Place place{wars.latestWorldId + 1,
                                      WarSeasonOf(call.world).key,
                                      battleWorldId,
                                      townId,
                                      std::string(town->mapScript),
                                      warKey};
        known = wars.byTown
                    .emplace(std::pair(battleWorldId, townId),
                             GuildWars::Followed{BeginWar(call.world, guildId, place)})
                    .first;
        // Raised after BeginWar has succeeded, so that a refusal uses up no number.
        ++wars.latestWorldId;
    }
    const RunningWar& war = known->second.war;
    // Needed for a war that was already known, which may have been begun by another guild's
    // request.
    Require(war.TakesPart(guildId), "not at war");

    constexpr int doing = 2;
    json::object told{{"season_key", war.place.seasonKey},
                      {"clan_db_shard", RunningWar::shard},
                      {"guildwar_db_shard", RunningWar::shard},
                      {"world_id", war.place.worldId},
                      {"instance_index", 0},
                      {"status", doing},
                      {"map", war.place.map}};
    int number = 0;
    // The client expects three servers, but all three lead to the same port on this machine. Their
    // ids differ in the last digit: 1 for socket, 2 for logic, 3 for distributor.
    for (const std::string server : {"socket", "logic", "distributor"}) {
        told[server + "_server_uuid"] = "00000000-0000-0000-0000-00000000000" + std::to_string(++number);
        told[server + "_server_ip"] = "127.0.0.1";
        told[server + "_server_port"] = call.sockets.port;
    }
    call.packet["guildwarWorld"] = std::move(told);
}

// The war that a request names, up to date; the player's guild has to be in it.
RunningWar& WarOf(World& world, std::uint64_t uid, int worldId) {
    // Wars are kept by town, so a number is found by looking through them. The reference stays
    // good until GetWorldMetaData erases that war.
    for (auto& [town, followed] : WarsOf(world).byTown)
        if (followed.war.place.worldId == worldId) {
            Require(followed.war.TakesPart(GuildOf(world, uid)), "not at war");
            // Steps that arise here aren't sent to the other clients at once. They stay above
            // `told`, and the next AdvanceGuildWars sends them.
            followed.war.Advance(Clock(world));
            return followed.war;
        }
    throw Refusal("no such war");
}

// Lets a client catch up from the last step it knows, by a full snapshot, by the missing steps or
// by nothing.
void GetWorldData(Call& call) {
    constexpr int mostSteps = 200;  // a client that is further behind is told everything anew
    const RunningWar& war = WarOf(call.world, call.player.uid, call.arguments.Get("world_id", 0));
    const int from = call.arguments.Get("from_seq", -1);
    json::object& told = call.packet;
    told["clan_db_shard"] = RunningWar::shard;
    told["world_id"] = war.place.worldId;
    told["from_seq"] = from;
    told["to_seq"] = war.seq();
    // With the war at step 250, a client at 40 is 210 steps behind and gets a snapshot, one at 50
    // gets 200 steps, and one at 250 gets none. A client without "from_seq" counts as -1, and one
    // ahead of the war can't be served from its steps, so both get a snapshot too.
    if (from < 0 || from > war.seq() || war.seq() - from > mostSteps) {
        told["dataType"] = "snapshotAndHistory";
        told["snapshot_seq"] = war.seq();
        told["snapshot_data"] = engine::ToBase64(war.Snapshot());
        told["histories"] = json::object();
    } else if (from == war.seq()) {
        told["dataType"] = "none";
    } else {
        told["dataType"] = "history";
        // "except_seq" names later steps that the client has already, for instance from the answer
        // to its own order.
        told["histories"] = StepsOf(war, from, EachIn<int>(call.arguments, "except_seq"));
    }
}

// Carries out an order; the player is told when it is against the rules.
void Give(Call& call, Order order, const json::object& arguments) {
    // All orders from clients pass through here. Accepted ones are noted for PlayAgain, and the
    // answer carries the steps they caused.
    RunningWar& war = WarOf(call.world, call.player.uid, call.arguments.Get("world_id", 0));
    // Read once, and used both for advancing and for the record. WarOf has read the clock by
    // itself, perhaps a little earlier, and that time isn't the one recorded.
    const std::int64_t now = Clock(call.world);
    war.Advance(now);  // to the very time that the record tells
    // Asked before the order is carried out. NoteEnd may already have removed the records of an
    // ended war, and an order noted after that would remain without its war.
    const bool goesOn = !war.HasEnded();
    const UserKey user(GuildOf(call.world, call.player.uid), call.player.uid);
    // Taken after advancing, so that the answer holds the steps of this order and not those that
    // the passing of time brought.
    const int before = war.seq();
    json::object& told = call.packet;
    told["guildWarSuccess"] = true;
    try {
        order(war, user, arguments);
        // Comes after the order itself: a refusal jumps past it, so refused orders aren't
        // recorded.
        if (goesOn) NoteOrder(call.world, war, now, user, order, arguments);
    } catch (const Refusal& refusal) {
        told["guildWarSuccess"] = false;
        told["guildWarErrMsg"] = refusal.what();
    }
    told["guildWarClanDbShard"] = RunningWar::shard;
    told["guildWarWorldId"] = war.place.worldId;
    told["guildWarSeqNumber"] = war.seq();
    told["guildWarHistories"] = StepsOf(war, before);
}
// Makes a request handler out of an order. The order is a template argument, so that the table of
// routes can hold plain functions. Join and Supply aren't served this way, since their arguments
// come from the server's own data.
template <Order order>
void Obey(Call& call) {
    Give(call, order,
         NumbersIn(call.arguments, {"face_unit_id", "face_skinitem_id", "job_id", "pos_x", "pos_y",
                                    "source_corps_id", "function_id", "target_pos_x", "target_pos_y",
                                    "corps_id", "p_ping_id", "siege_weapon_id"}));
}

// What the player brings counts as it is now.
void CreateUser(Call& call) {
    const RunningWar::Place& place =
        WarOf(call.world, call.player.uid, call.arguments.Get("world_id", 0)).place;
    // A player who hasn't joined still goes through Give with an empty object, so that the refusal
    // reaches the client in the usual answer to an order.
    const bool hasJoined = HasJoinedGuildWar(call.world, call.player.uid, place.battleWorldId, place.townId);
    Give(call, Join, hasJoined ? ToJson(PersonOf(call.world, call.player.uid)) : json::object());
}
// The gold is what the server has for the player, not what the request says. It is noted with the
// order, so a replay uses the same amount whatever the player owns by then.
void RefreshTradingPost(Call& call) { Give(call, Supply, {{"gold", SuppliesOf(call.player).gold}}); }

const Serves guildWars({{"/guildWar/getAuthKey", GetAuthKey},
                        {"/guildWar/getWorldMetaData", GetWorldMetaData},
                        {"/guildWar/getWorldData", GetWorldData},
                        {"/guildWar/getGuildWarHistory", GetHistory},
                        {"/guildWar/refreshTrandingPost", RefreshTradingPost},
                        {"/guildWar/createUser", CreateUser},
                        {"/guildWar/changeUserFace", Obey<ChangeUserFace>},
                        {"/guildWar/createCorps", Obey<CreateCorps>},
                        {"/guildWar/moveCorps", Obey<MoveCorps>},
                        {"/guildWar/doCorpsFunction", Obey<DoCorpsFunction>},
                        {"/guildWar/dismissUnits", Obey<DismissUnits>},
                        {"/guildWar/noticePing", Obey<NoticePing>},
                        {"/guildWar/mountSiegeWeapon", Obey<MountSiegeWeapon>},
                        {"/guildWar/dismountSiegeWeapon", Obey<DismountSiegeWeapon>}});

// ---- Over the sockets

void Login(SocketCall& call) { call.peer.Emit("logined"); }
// WarOf refuses players whose guild isn't in the war before they can enter its room and hear its
// steps.
void Enter(SocketCall& call) {
    const int worldId = call.data.Get("worldID", 0);
    call.peer.Join(RoomOf(WarOf(call.world, call.player.uid, worldId)));
    call.peer.Emit("enterToWorld", {{"clanDbShard", RunningWar::shard}, {"worldID", worldId}});
}
// Uses the number alone and doesn't look for the war, so a client can also leave the room of a war
// that has been replaced.
void Leave(SocketCall& call) { call.peer.Leave("guildWar_" + std::to_string(call.data.Get("worldID", 0))); }

// The login is bound to the same `service` that AdvanceGuildWars passes to Relay, so both have to
// keep one name.
const Hears followers({{service, Login, "UUID", "AuthKey"},
                       {"enterToWorld", Enter},
                       {"leaveFromWorld", Leave}});

}  // namespace

// Takes the first six in the order of the records. Of eight such members, the last two stay out of
// the war.
std::vector<std::uint64_t> WarriorsOf(World& world, std::uint64_t guild) {
    constexpr std::size_t most = 6;
    std::vector<std::uint64_t> people;
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (people.size() < most && member.contains("computer") && GuildOf(world, uid) == guild)
            people.push_back(uid);
    return people;
}

void LeaveGuildWars(World& world, std::uint64_t guild, std::uint64_t uid) {
    // Returns before WarsOf, so that a world without wars builds no state for them.
    if (!HasGuildWars(world)) return;
    for (auto& [town, followed] : WarsOf(world).byTown) {
        RunningWar& war = followed.war;
        const std::int64_t now = Clock(world);
        // The same time serves for advancing and for the note, as in Give. Whether the war has
        // ended can be asked only after this.
        war.Advance(now);
        if (!war.TakesPart(guild) || war.HasEnded()) continue;
        war.Withdraw({guild, uid});
        // Without this note a replay after a restart would go on as if the member had stayed.
        NoteOrder(world, war, now, {guild, uid}, Withdraw, {});
    }
}

// The records are asked as well, since after a restart a war may be waiting there before WarsOf
// has first been called.
bool HasGuildWars(World& world) { return world.guildWars || world.common()["_runningWars"].size() > 0; }
void AdvanceGuildWars(World& world, SocketIoServer& sockets) {
    for (auto& [town, followed] : WarsOf(world).byTown) {
        // These names refer to the members of `followed`, so the assignment to `told` below
        // changes the stored value.
        auto& [war, told, isNoted] = followed;
        war.Advance(Clock(world));
        // The ended war stays in the map, so its last steps are still sent below.
        NoteEnd(world, followed);
        if (war.seq() == told) continue;
        // "fromSeq" is the last step that clients have, not the first one sent: with `told` 12 and
        // the war at 15, the data holds steps 13, 14 and 15.
        sockets.Relay(service, RoomOf(war), "updateHistory",
                      {{"clanDbShard", RunningWar::shard},
                       {"worldID", war.place.worldId},
                       {"fromSeq", told},
                       {"toSeq", war.seq()},
                       {"datas", StepsOf(war, told)}});
        told = war.seq();
    }
}
