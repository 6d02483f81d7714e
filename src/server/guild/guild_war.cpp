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

struct GuildWars {
    struct Followed {
        RunningWar war;
        int told = 0;          // the last step that all clients have heard of
        bool isNoted = false;  // whether the guilds' histories have the end of the war
    };
    std::map<std::pair<int, int>, Followed> byTown;  // battle world, town
    int latestWorldId = 0;
};

namespace {

std::int64_t ClockAt(DateTime time) {
    return static_cast<std::int64_t>((time - DateTime::UnixEpoch).totalMilliseconds());
}
std::int64_t Clock(const World& world) { return ClockAt(world.Now()); }
constexpr const char* service = "login";  // the event with which clients register
std::string RoomOf(const RunningWar& war) { return "guildWar_" + std::to_string(war.place.worldId); }

json::object StepsOf(const RunningWar& war, int after, const json::array& except = {}) {
    json::object told;
    for (auto step = war.steps().upper_bound(after); step != war.steps().end(); ++step)
        if (std::ranges::find(except, json::value(step->first)) == except.end())
            told[std::to_string(step->first)] = engine::ToBase64(step->second);
    return told;
}

// ---- The players of a war

// A player who has chosen no name goes by the king's.
RunningWar::Person PersonOf(World& world, std::uint64_t uid) {
    Holder& holder = world.Of(uid);
    std::string name = NationNameOf(holder);
    if (const Unit* const lord = name.empty() ? Rows<Unit>()[Number(holder.user(), "king_unit")] : nullptr)
        name = lord->name;
    const GuildWarSupplies supplies = SuppliesOf(holder);
    return {uid, name, FaceOf(holder), supplies.gold, supplies.stats};
}

RunningWar::Side SideOf(World& world, std::uint64_t guildId) {
    const json::object& guild = world.common()["guilds"][guildId];
    RunningWar::Side side{
        guildId, JsonObject(guild).Get("name", ""), JsonObject(guild).Object("emblem").Get("sprite", 0), {}};
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (GuildOf(world, uid) == guildId) side.members.push_back(uid);
    for (const std::uint64_t uid : WarriorsOf(world, guildId)) side.people.push_back(PersonOf(world, uid));
    return side;
}

GuildWarMapData LandOf(World& world, std::string_view map) {
    const auto file = world.readContent("GuildWarMap/" + std::string(map) + ".asset");
    Require(file.has_value(), "no such land");
    return GuildWarMapData::Parse(*file);
}

// The battle begins when its first player comes, so that it isn't decided without players.
RunningWar BeginWar(World& world, std::uint64_t guildId, const RunningWar::Place& place) {
    std::vector<RunningWar::Side> sides;
    for (const std::uint64_t each : GuildWarSides(world, guildId, place.battleWorldId, place.townId))
        sides.push_back(SideOf(world, each));
    Require(!sides.empty(), "not at war");
    return RunningWar(LandOf(world, place.map), place, sides, Clock(world), ClockAt(GuildWarsEnd(world)));
}

// ---- Rewards and results

// Rewards come by mail: players get what their contribution is worth, and the victor's members a share of
// what the town yields.
void Reward(World& world, const RunningWar& war, std::uint64_t guildId, const RunningWar::Deeds& deeds) {
    if (world.common()["guildMembers"][deeds.uid].contains("computer")) return;
    Holder& player = world.Of(deeds.uid);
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

// The victor holds the town. Each guild's log tells how the war ended, and leads to what its people did.
void NoteEnd(World& world, GuildWars::Followed& followed) {
    const RunningWar& war = followed.war;
    if (!war.HasEnded() || std::exchange(followed.isNoted, true)) return;
    SetHolder(world, war.place.battleWorldId, war.place.townId, war.victor());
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
        world.common()["_guildWarResults"].Add({{"world_id", war.place.worldId},
                                                {"season_detail_key", war.place.seasonDetailKey},
                                                {"p_battleworld_id", war.place.battleWorldId},
                                                {"p_guildwar_town_id", war.place.townId},
                                                {"guild_id", guildId},
                                                {"defends", war.Defends(guildId)},
                                                {"deeds", std::move(deeds)}});
        const int result = (war.Defends(guildId) ? 3 : 1) + (war.victor() == guildId ? 0 : 1);
        NoteInGuild(world, guildId, "guildWarResult", static_cast<std::uint64_t>(war.place.worldId),
                    static_cast<std::uint64_t>(war.place.townId),
                    std::to_string(war.place.battleWorldId) + '_' + std::to_string(result));
    }
}

void GetHistory(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    for (const auto& [srl, result] : call.world.common()["_guildWarResults"])
        if (Number(result, "world_id") == call.arguments.Get("worldId", 0) &&
            IdOf(result, "guild_id") == guildId)
            call.packet["guildWarResultData"] = JsonObject(result).Array("deeds");
}

// The numbers of wars go on from run to run, since their results are kept.
std::shared_ptr<GuildWars> BeginWars(World& world) {
    auto wars = std::make_shared<GuildWars>();
    for (const auto& [srl, result] : world.common()["_guildWarResults"])
        wars->latestWorldId = std::max(wars->latestWorldId, Number(result, "world_id"));
    return wars;
}

// ---- Following a war

void GetAuthKey(Call& call) { call.packet["authKey"] = call.sockets.GetKey(call.player.uid); }

void GetWorldMetaData(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    const int battleWorldId = call.arguments.Get("p_battleworld_id", 0);
    const int townId = call.arguments.Get("p_guildwar_town_id", 0);
    const int warKey = call.arguments.Get("season_detail_key", 0);
    const GuildWarTown* const town = Rows<GuildWarTown>()[townId];
    Require(town, "no such town");
    Require(warKey == GuildWarNumber(call.world, battleWorldId), "not at war");
    if (!call.world.guildWars) call.world.guildWars = BeginWars(call.world);
    GuildWars& wars = *call.world.guildWars;
    auto known = wars.byTown.find({battleWorldId, townId});
    if (known != wars.byTown.end()) {
        known->second.war.Advance(Clock(call.world));
        if (known->second.war.HasEnded()) {
            NoteEnd(call.world, known->second);
            Require(known->second.war.place.seasonDetailKey != warKey, "the war is over");
            wars.byTown.erase(known);
            known = wars.byTown.end();
        }
    }
    if (known == wars.byTown.end()) {
        const RunningWar::Place place{wars.latestWorldId + 1,
                                      call.arguments.Get("season_key", 0),
                                      battleWorldId,
                                      townId,
                                      std::string(town->mapScript),
                                      warKey};
        known = wars.byTown
                    .emplace(std::pair(battleWorldId, townId),
                             GuildWars::Followed{BeginWar(call.world, guildId, place)})
                    .first;
        ++wars.latestWorldId;
    }
    const RunningWar& war = known->second.war;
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
    for (const std::string server : {"socket", "logic", "distributor"}) {
        told[server + "_server_uuid"] = "00000000-0000-0000-0000-00000000000" + std::to_string(++number);
        told[server + "_server_ip"] = "127.0.0.1";
        told[server + "_server_port"] = call.sockets.port;
    }
    call.packet["guildwarWorld"] = std::move(told);
}

// The war that a request names, up to date; the player's guild has to be in it.
RunningWar& WarOf(World& world, std::uint64_t uid, int worldId) {
    if (world.guildWars)
        for (auto& [town, followed] : world.guildWars->byTown)
            if (followed.war.place.worldId == worldId) {
                Require(followed.war.TakesPart(GuildOf(world, uid)), "not at war");
                followed.war.Advance(Clock(world));
                return followed.war;
            }
    throw Refusal("no such war");
}

void GetWorldData(Call& call) {
    constexpr int mostSteps = 200;  // a client that is further behind is told everything anew
    const RunningWar& war = WarOf(call.world, call.player.uid, call.arguments.Get("world_id", 0));
    const int from = call.arguments.Get("from_seq", -1);
    json::object& told = call.packet;
    told["clan_db_shard"] = RunningWar::shard;
    told["world_id"] = war.place.worldId;
    told["from_seq"] = from;
    told["to_seq"] = war.seq();
    if (from < 0 || from > war.seq() || war.seq() - from > mostSteps) {
        told["dataType"] = "snapshotAndHistory";
        told["snapshot_seq"] = war.seq();
        told["snapshot_data"] = engine::ToBase64(war.Snapshot());
        told["histories"] = json::object();
    } else if (from == war.seq()) {
        told["dataType"] = "none";
    } else {
        told["dataType"] = "history";
        told["histories"] = StepsOf(war, from, call.arguments.Array("except_seq"));
    }
}

// ---- Orders

using Order = void (*)(Call& call, RunningWar& war, UserKey user);

// Carries out an order; the player is told when it is against the rules.
template <Order order>
void Obey(Call& call) {
    RunningWar& war = WarOf(call.world, call.player.uid, call.arguments.Get("world_id", 0));
    const int before = war.seq();
    json::object& told = call.packet;
    told["guildWarSuccess"] = true;
    try {
        order(call, war, UserKey(GuildOf(call.world, call.player.uid), call.player.uid));
    } catch (const Refusal& refusal) {
        told["guildWarSuccess"] = false;
        told["guildWarErrMsg"] = refusal.what();
    }
    told["guildWarClanDbShard"] = RunningWar::shard;
    told["guildWarWorldId"] = war.place.worldId;
    told["guildWarSeqNumber"] = war.seq();
    told["guildWarHistories"] = StepsOf(war, before);
}

IntVector2 PlaceIn(const Call& call, const char* x = "pos_x", const char* y = "pos_y") {
    return {call.arguments.Get(x, -1), call.arguments.Get(y, -1)};
}

void CreateUser(Call& call, RunningWar& war, UserKey user) {
    Require(HasJoinedGuildWar(call.world, user.user_id(), war.place.battleWorldId, war.place.townId),
            "정보가 변경되었습니다.");
    war.Join(user.guild_id(), PersonOf(call.world, user.user_id()));
}
void ChangeUserFace(Call& call, RunningWar& war, UserKey user) {
    war.ChangeFace(user, call.arguments.Get("face_unit_id", 0), call.arguments.Get("face_skinitem_id", 0));
}
void CreateCorps(Call& call, RunningWar& war, UserKey user) {
    war.Raise(user, call.arguments.Get("job_id", 0), PlaceIn(call), call.arguments.Get("face_unit_id", 0),
              call.arguments.Get("face_skinitem_id", 0));
}
void MoveCorps(Call& call, RunningWar& war, UserKey user) {
    const json::array &xs = call.arguments.Array("pos_x"), &ys = call.arguments.Array("pos_y");
    Require(xs.size() == ys.size(), "갈 수 없는 곳입니다.");
    std::vector<IntVector2> path(xs.size());
    for (std::size_t i = 0; i < xs.size(); ++i) {
        ReadJson(xs[i], path[i].x);
        ReadJson(ys[i], path[i].y);
    }
    war.Move(user, call.arguments.Get("source_corps_id", 0), path);
}
void DoCorpsFunction(Call& call, RunningWar& war, UserKey user) {
    war.Act(user, call.arguments.Get("source_corps_id", 0), call.arguments.Get("function_id", 0),
            PlaceIn(call, "target_pos_x", "target_pos_y"));
}
void DismissUnits(Call& call, RunningWar& war, UserKey user) {
    war.Dismiss(user, call.arguments.Get("corps_id", 0));
}
void NoticePing(Call& call, RunningWar& war, UserKey user) {
    war.Ping(user, call.arguments.Get("p_ping_id", 0), PlaceIn(call));
}
void MountSiegeWeapon(Call& call, RunningWar& war, UserKey user) {
    war.Mount(user, call.arguments.Get("corps_id", 0), call.arguments.Get("siege_weapon_id", 0));
}
void DismountSiegeWeapon(Call& call, RunningWar& war, UserKey user) {
    war.Dismount(user, call.arguments.Get("corps_id", 0));
}
void RefreshTradingPost(Call& call, RunningWar& war, UserKey user) {
    war.Supply(user, SuppliesOf(call.world.Of(user.user_id())).gold);
}

const Serves guildWars({{"/guildWar/getAuthKey", GetAuthKey},
                        {"/guildWar/getWorldMetaData", GetWorldMetaData},
                        {"/guildWar/getWorldData", GetWorldData},
                        {"/guildWar/getGuildWarHistory", GetHistory},
                        {"/guildWar/refreshTrandingPost", Obey<RefreshTradingPost>},
                        {"/guildWar/createUser", Obey<CreateUser>},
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
void Enter(SocketCall& call) {
    const int worldId = call.data.Get("worldID", 0);
    call.peer.Join(RoomOf(WarOf(call.world, call.player.uid, worldId)));
    call.peer.Emit("enterToWorld", {{"clanDbShard", RunningWar::shard}, {"worldID", worldId}});
}
void Leave(SocketCall& call) { call.peer.Leave("guildWar_" + std::to_string(call.data.Get("worldID", 0))); }

const Hears followers({{service, Login, "UUID", "AuthKey"},
                       {"enterToWorld", Enter},
                       {"leaveFromWorld", Leave}});

}  // namespace

std::size_t CampsOf(World& world, int townId) {
    const GuildWarTown* const town = Rows<GuildWarTown>()[townId];
    Require(town, "no such town");
    const GuildWarMapData land = LandOf(world, town->mapScript);
    return static_cast<std::size_t>(std::ranges::count_if(land.BuildPlaceDatas, [](const auto& each) {
        const GuildWarPlace* const row = Rows<GuildWarPlace>()[each.Id];
        return row && row->placeType == ToInt(GuildWar::PlaceTypes::NeutralFacility);
    }));
}

std::vector<std::uint64_t> WarriorsOf(World& world, std::uint64_t guild) {
    constexpr std::size_t most = 6;
    std::vector<std::uint64_t> people;
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (people.size() < most && member.contains("computer") && GuildOf(world, uid) == guild)
            people.push_back(uid);
    return people;
}

void AdvanceGuildWars(World& world, SocketIoServer& sockets) {
    for (auto& [town, followed] : world.guildWars->byTown) {
        auto& [war, told, isNoted] = followed;
        war.Advance(Clock(world));
        if (war.HasEnded() && !isNoted) {
            NoteEnd(world, followed);
            world.Commit();
        }
        if (war.seq() == told) continue;
        sockets.Relay(service, RoomOf(war), "updateHistory",
                      {{"clanDbShard", RunningWar::shard},
                       {"worldID", war.place.worldId},
                       {"fromSeq", told},
                       {"toSeq", war.seq()},
                       {"datas", StepsOf(war, told)}});
        told = war.seq();
    }
}
