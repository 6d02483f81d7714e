/*
 * Keeps the player's copy of a guild war in step with the server and sends the player's orders.
 * OnLogin starts Enter, which reads the war's world and opens a session; OnUpdate then checks
 * about once a second whether to fetch data. Numbered steps from the session, from fetches and
 * from answers to orders gather in m_steps, and ApplySteps applies them to the tables without
 * leaving a gap. An accepted order is reported through onResponse only when the tables have
 * reached its sequence number.
 */
#include "guildwar/backend/manager.h"

#include "data/tables/guild_war.h"
#include "engine/application.h"
#include "engine/files/crypto.h"
#include "guild/guild_manager.h"
#include "guildwar/store/map_data.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

namespace GuildWar {

COMPONENT(Manager)

namespace {

constexpr const char* badData = "데이터 오류";

// The bytes of a buffer; empty when it is damaged.
std::string Decode(const std::string& base64) {
    // Text that isn't base64 and bytes that ReadBuffer rejects both give "". Because the buffer is
    // tested here, ApplySnapshot and ApplySteps dereference the result of ReadBuffer without
    // asking again.
    const auto bytes = engine::FromBase64(base64);
    return bytes && ReadBuffer(*bytes) ? *bytes : "";
}

}  // namespace

// ---- Entering and leaving a war

void Manager::OnLogin(int season_key, int season_detail_key, int p_battleworld_id, int p_guildwar_town_id) {
    Manager& manager = instance();
    // A login before the next update takes back a logout, which only sets this flag for OnUpdate.
    // A war that is being entered or followed then goes on with the keys it has.
    manager.m_isLeaving = false;
    if (manager.m_stage != Stage::Idle) return;
    manager.m_season_key = season_key;
    manager.m_season_detail_key = season_detail_key;
    manager.m_p_battleworld_id = p_battleworld_id;
    manager.m_p_guildwar_town_id = p_guildwar_town_id;
    manager.m_stage = Stage::Entering;
    manager.StartRoutine(manager.Enter());
}

void Manager::OnLogout() {
    if (HasInstance()) instance().m_isLeaving = true;
}

void Manager::EndLogin(bool isThere) {
    // Only the first outcome counts. ApplySteps and failed fetches call this again and again, but
    // outside Entering it does nothing, so a fetch that fails later doesn't end the war.
    if (m_stage != Stage::Entering) return;
    // The stage changes before the callback, so that the callback already sees the new one.
    m_stage = isThere ? Stage::Following : Stage::Idle;
    TakeAndCall(OnLoginResult, isThere);
}

RequestArguments Manager::Season() const {
    return {{"season_key", m_season_key},
            {"season_detail_key", m_season_detail_key},
            {"p_battleworld_id", m_p_battleworld_id},
            {"p_guildwar_town_id", m_p_guildwar_town_id}};
}

engine::Routine Manager::Enter() {
    const Reply reply = co_await HttpRequest::SendAndWait("/guildWar/getWorldMetaData", Season(),
                                                          {.showNetworkIndicator = false});
    // Emptied first, so that an unsuccessful reply leaves no servers of an earlier war and fails
    // the test below.
    m_world = {};
    const bool isRead = engine::Guard("the war's world", [&] {
        if (reply.success()) m_world.Read(reply.packet().Object("guildwarWorld"));
    });
    if (!isRead || !m_world.HasServers()) {
        EndLogin(false);
        co_return;
    }
    // The session is kept for the next war; only its handlers are set anew, before it enters.
    if (!m_session) m_session = object().Add<Session>();
    m_session->onRefused = {this, [this] { EndLogin(false); }};
    m_session->onHistory = {this, [this](const JsonObject& steps, int toSeq) {
                                // Until the login has succeeded, steps come from fetches alone.
                                if (m_stage != Stage::Following) return;
                                m_sinceNews = 0;
                                // toSeq can be ahead of the steps in hand. NeedGetWorldData
                                // notices the difference and has the missing ones fetched.
                                m_latestSequence = std::max(m_latestSequence, toSeq);
                                AddSteps(steps);
                                ApplySteps();
                            }};
    m_session->Enter(m_world);
}

void Manager::OnUpdate() {
    // Leaving comes before everything else, and the return is needed because the instance is being
    // destroyed.
    if (m_isLeaving) {
        if (m_session) m_session->Leave();
        DestroyInstance();
        return;
    }
    const float delta = engine::Application::instance().time().unscaledDelta;
    m_sinceData += delta;
    m_sinceNews += delta;
    m_sinceCheck += delta;
    if (m_tables) m_tables->UpdateTimeStamp(static_cast<std::int64_t>(ServerTime::GetNowUnixTime()));
    // m_sinceCheck isn't reset on this path, so the first fetch starts as soon as the session has
    // its key, if a second has passed.
    if (m_stage == Stage::Idle || m_isFetching || m_sinceCheck < 1 || !m_session || !m_session->HasKey())
        return;
    m_sinceCheck = 0;
    if (NeedGetWorldData()) StartRoutine(FetchWorldData());
}

// ---- Snapshots and steps

bool Manager::NeedGetWorldData() const {
    const int seq = GetWorldSeq();
    // Without a state, or with an accepted order that the tables don't show yet, data is due at
    // once.
    if (seq < 0 || seq < m_requiredSequence) return true;
    const WorldData* const world = GetWorldData();
    const bool isFought = world && world->victory_guild_id() == 0;
    const bool isResultDue = isFought && m_tables->GetLeftTime() == 0;
    // When time has run out but no guild has won yet, the result is asked for every 3 seconds;
    // otherwise a minute may pass.
    const float longest = isResultDue ? 3 : 60;
    constexpr float quiet = 8;  // corps move all the time, so the socket is lost, which it notices much later
    // Silence counts only while the war is undecided. The last case closes gaps: with the tables
    // at 40 and step 42 announced, a fetch is due half a second after the last data, which gives
    // the session time to deliver the rest.
    return m_sinceData >= longest || (isFought && m_sinceNews >= quiet) ||
           (m_sinceData >= 0.5f && seq < m_latestSequence);
}

constexpr std::string_view notAtWar = "not at war";
// Why the server doesn't know the player in this war; empty for other answers.
static std::string WhyShutOut(const Reply& reply) {
    if (reply.errorType() == "no such war") return "이미 끝난 전쟁입니다.";
    return reply.errorType() == notAtWar ? "연합을 떠나 더 이상 참전할 수 없습니다." : "";
}
// Called after each fetch and each order. The stage leaves Following before the handlers run, so
// further answers with the same error raise nothing. Only notAtWar also ends the membership; a war
// that is over leaves it alone.
void Manager::CheckShutOut(const Reply& reply) {
    const std::string why = WhyShutOut(reply);
    if (m_stage != Stage::Following || why.empty()) return;
    m_stage = Stage::Idle;
    if (reply.errorType() == notAtWar) GuildManager::EndMembership();
    onShutOut.Raise(why);
}

engine::Routine Manager::FetchWorldData() {
    // Keeps OnUpdate from starting a second fetch while this one waits.
    m_isFetching = true;
    std::vector<int> known;
    // Steps held back by a gap are listed so that they needn't be sent again: with the tables at
    // 10 and steps 12 and 13 in hand, from_seq is 10 and except_seq holds 12 and 13.
    for (const auto& [number, step] : m_steps) known.push_back(number);
    const Reply reply = co_await m_session->Send(m_world.distributorServer, "/guildWar/getWorldData",
                                                 {{"clan_db_shard", m_world.clan_db_shard},
                                                  {"world_id", m_world.world_id},
                                                  {"guild_id", GuildManager::myGuildId()},
                                                  {"from_seq", GetWorldSeq()},
                                                  {"to_seq", -1},
                                                  {"except_seq", known}},
                                                 false);
    m_isFetching = false;
    // The second until the next check counts from the answer, so a slow or failing server isn't
    // asked in every frame.
    m_sinceCheck = 0;
    bool isUsable = false;
    // Data that can't be read leaves isUsable false, like a failed reply.
    engine::Guard("the war's data", [&] { isUsable = reply.success() && TakeWorldData(reply.packet()); });
    if (!isUsable) EndLogin(false);
    // After a failed entry EndLogin has already set the stage to Idle, so this stays silent and
    // the login result is the only message.
    CheckShutOut(reply);
}

bool Manager::TakeWorldData(const JsonObject& packet) {
    // While entering, an answer without a sequence is a failure; later it is let through.
    if (m_stage == Stage::Entering && packet.Get("to_seq", -1) == -1) return false;
    // An answer for another world is ignored without counting as a failure. The timers keep
    // running, so whatever made the fetch due still holds.
    if (packet.Get("clan_db_shard", 0) != m_world.clan_db_shard ||
        packet.Get("world_id", 0) != m_world.world_id)
        return true;
    m_sinceData = m_sinceNews = 0;
    const std::string type = packet.Get("dataType", "");
    // The snapshot goes first because the histories continue from it.
    if (type == "snapshotAndHistory" && !ApplySnapshot(packet.Get("snapshot_data", ""))) return false;
    if (type != "snapshotAndHistory" && type != "history") return true;
    AddSteps(packet.Object("histories"));
    ApplySteps();
    return true;
}

bool Manager::ApplySnapshot(const std::string& base64) {
    const std::string bytes = Decode(base64);
    if (bytes.empty()) return false;
    // The tables are made with the first snapshot and reused for later ones. Without the map they
    // can't be built, and the fetch counts as unusable.
    if (!m_tables) {
        const auto map = GuildWarMapData::Load(m_world.map);
        if (!map) {
            engine::LogError("GuildWarMapData.Load(" + m_world.map + ") failed");
            return false;
        }
        m_tables = std::make_unique<DataTables>(*map, UserKey(GuildManager::myGuildId(), Mine().info->uid));
        m_tables->UpdateTimeStamp(static_cast<std::int64_t>(ServerTime::GetNowUnixTime()));
    }
    m_tables->ApplySnapshot(*ReadBuffer(bytes));
    m_latestSequence = std::max(m_latestSequence, GetWorldSeq());
    return true;
}

// A damaged step is dropped, and asked for again.
void Manager::AddSteps(const JsonObject& steps) {
    for (const auto& member : steps.members()) {
        const auto number = text::Parse<int>(std::string_view(member.key()));
        // The first copy of a step is kept; repeated numbers, keys that aren't numbers and values
        // that aren't strings are skipped.
        if (!number || !member.value().is_string() || m_steps.contains(*number)) continue;
        std::string bytes = Decode(std::string(member.value().get_string()));
        if (bytes.empty()) {
            // Raising the latest sequence makes NeedGetWorldData see a gap, and as the step isn't
            // in m_steps, except_seq doesn't exclude it.
            m_latestSequence = std::max(m_latestSequence, *number);
        } else {
            m_steps.emplace(*number, std::move(bytes));
        }
    }
}

void Manager::ApplySteps() {
    // Steps wait in m_steps until a snapshot has created the tables.
    if (!m_tables) return;
    int last = GetWorldSeq();
    // Stops at the first gap. With the tables at 10 and steps 9, 11, 12 and 14 in hand, 11 and 12
    // are applied and last becomes 12.
    for (auto next = m_steps.find(last + 1); next != m_steps.end(); next = m_steps.find(last + 1)) {
        m_tables->ApplyStep(*ReadBuffer(next->second));
        m_steps.erase(next);
        ++last;
    }
    // Drops steps that the tables already contain, such as 9 in that case; 14 stays until 13
    // arrives.
    m_steps.erase(m_steps.begin(), m_steps.upper_bound(last));

    // Handlers may give new orders, which change m_waiting: the due ones are taken out first.
    const auto isDue = [last](const Waiting& order) { return order.sequence <= last; };
    std::vector<Waiting> due;
    std::ranges::copy_if(m_waiting, std::back_inserter(due), isDue);
    std::erase_if(m_waiting, isDue);
    // An empty refusal tells the handler that the order was carried out.
    for (const Waiting& order : due) onResponse.Raise(order.index, "");
    // A login succeeds only when no step is left behind a gap; until then the stage stays
    // Entering.
    if (m_steps.empty()) EndLogin(true);
    if (m_tables) m_tables->Tell();
}

// ---- Orders

// Why an order wasn't carried out; empty when it was.
static std::string RefusalIn(const Reply& reply) {
    // No reply, or a success without a packet, is unreadable and so counts as a refusal.
    if (!reply || (reply.success() && !reply.body().Find("packet"))) return badData;
    if (const std::string why = WhyShutOut(reply); !why.empty()) return why;
    const JsonObject packet = reply.packet();
    // A successful request isn't enough: the packet must also say that the order itself succeeded.
    if (reply.success() && packet.Get("guildWarSuccess", false)) return "";
    // A refused order carries its reason in the packet; a failed request has an error type there,
    // or else in the reply.
    const std::string error =
        reply.success() ? packet.Get("guildWarErrMsg", "") : packet.Get("errorType", reply.errorType());
    return error.empty() ? badData : error;
}

int Manager::Send(const char* path, RequestArguments arguments) {
    // With -1 nothing was sent, and no onResponse will follow. Any other result is the index that
    // onBeforeResponse and onResponse carry later.
    if (!GetWorldData() || !m_session) return -1;
    RequestArguments all{{"clan_db_shard", m_world.clan_db_shard},
                         {"world_id", m_world.world_id},
                         {"guild_id", GuildManager::myGuildId()},
                         {"instance_index", GetWorldData()->instance_index()}};
    std::ranges::move(arguments, std::back_inserter(all));
    const int index = m_nextIndex++;
    StartRoutine(Order(index, path, std::move(all)));
    return index;
}

engine::Routine Manager::Order(int index, std::string path, RequestArguments arguments) {
    // Orders go to the logic server, while FetchWorldData asks the distributor.
    const Reply reply = co_await m_session->Send(m_world.logicServer, path, std::move(arguments), true);
    // Raised for refused and unreadable answers, too, and before any step of the answer is
    // applied.
    onBeforeResponse.Raise(index);
    std::string refusal = badData;  // a reply that can't be read is a refusal, too, so that every order is
                                    // answered
    int sequence = 0;
    try {
        refusal = RefusalIn(reply);
        reply.packet().Read("guildWarSeqNumber", sequence);
        // An order is often refused because the player sees an old state.
        m_latestSequence = std::max(m_latestSequence, sequence);
        if (refusal.empty()) {
            const json::value* const steps = reply.packet().Find("guildWarHistories");
            if (steps && steps->is_object()) AddSteps(*steps);
        }
    } catch (const JsonError& error) {
        engine::LogError("the answer to " + path + ": " + error.what());
        refusal = badData;
    }
    if (refusal.empty()) ApplySteps();
    CheckShutOut(reply);
    // Say an order has sequence 42. If its steps bring the tables to 42, it is answered now. If
    // they are still at 40, m_requiredSequence becomes 42, which makes a fetch due, and ApplySteps
    // answers the order on reaching 42. Refusals never wait.
    if (!refusal.empty() || GetWorldSeq() >= sequence) {
        onResponse.Raise(index, refusal);
    } else {
        m_requiredSequence = std::max(m_requiredSequence, sequence);
        m_waiting.push_back({index, sequence});
    }
}

int Manager::RequestCreateCorps(TileKey at, int jobId, int jobTypeId, int faceUnitId, int faceSkinItemId,
                                int militaryPower, bool isFree) {
    return Send("/guildWar/createCorps", {{"pos_x", at.x},
                                          {"pos_y", at.y},
                                          {"job_id", jobId},
                                          {"job_type_id", jobTypeId},
                                          {"face_unit_id", faceUnitId},
                                          {"face_skinitem_id", faceSkinItemId},
                                          {"military_power", militaryPower},
                                          {"is_free", isFree}});
}
int Manager::RequestMoveCorps(const std::vector<TileKey>& way, int corpsId) {
    // The way is sent as two lists of equal length: (3,4) and (3,5) become x = 3, 3 and y = 4, 5.
    std::vector<int> x, y;
    for (const TileKey at : way) {
        x.push_back(at.x);
        y.push_back(at.y);
    }
    return Send("/guildWar/moveCorps", {{"pos_x", x}, {"pos_y", y}, {"source_corps_id", corpsId}});
}
int Manager::RequestDoCorpsFunction(const CorpsData& source, const GuildWarCombatActiveFunction& function,
                                    const CorpsFunctionTarget& target) {
    const std::vector<int> actions(function.actionId.begin(), function.actionId.end());
    const bool isForTile = EBattleFieldObjectType{target.type} == EBattleFieldObjectType::Tile;
    // For targets other than tiles the target tile is sent as (-1, -1), but target_pos still
    // carries the target's position.
    const TileKey tile = isForTile ? target.tile : TileKey(-1, -1);
    return Send("/guildWar/doCorpsFunction", {{"source_corps_id", source.corps_id()},
                                              {"function_id", function.id},
                                              {"function_target_range", function.targetRange},
                                              {"function_target_type", function.targetType},
                                              {"function_action_ids", actions},
                                              {"target_type", target.type},
                                              {"target_corps_id", target.corpsId},
                                              {"target_place_id", target.placeId},
                                              {"target_tile_pos_x", tile.x},
                                              {"target_tile_pos_y", tile.y},
                                              {"source_pos_x", source.GridPos().x},
                                              {"source_pos_y", source.GridPos().y},
                                              {"target_pos_x", target.tile.x},
                                              {"target_pos_y", target.tile.y}});
}
int Manager::RequestCorpsDismiss(int corpsId) {
    return Send("/guildWar/dismissUnits", {{"corps_id", corpsId}});
}
int Manager::RequestRefreshTrandingPost() { return Send("/guildWar/refreshTrandingPost", Season()); }
// Like all orders this needs world data, so it returns -1 before the first snapshot.
int Manager::RequestCreateUser() { return Send("/guildWar/createUser", Season()); }
int Manager::RequestChangeUserFace(int faceUnitId, int faceSkinItemId) {
    return Send("/guildWar/changeUserFace",
                {{"face_unit_id", faceUnitId}, {"face_skinitem_id", faceSkinItemId}});
}
// Mounting and dismounting differ only in their path; both send where the corps stands in the
// player's tables.
int Manager::SendMount(const char* path, const CorpsData& corps, int siegeWeaponId) {
    return Send(path, {{"corps_id", corps.corps_id()},
                       {"pos_x", corps.GridPos().x},
                       {"pos_y", corps.GridPos().y},
                       {"siege_weapon_id", siegeWeaponId}});
}
int Manager::RequestMountSiegeWeapon(const CorpsData& corps, int siegeWeaponId) {
    return SendMount("/guildWar/mountSiegeWeapon", corps, siegeWeaponId);
}
int Manager::RequestDismountSiegeWeapon(const CorpsData& corps, int siegeWeaponId) {
    return SendMount("/guildWar/dismountSiegeWeapon", corps, siegeWeaponId);
}
int Manager::RequestNoticePing(int pingId, TileKey at) {
    return Send("/guildWar/noticePing", {{"source_guild_id", GuildManager::myGuildId()},
                                         {"source_user_id", Mine().info->uid},
                                         {"pos_x", at.x},
                                         {"pos_y", at.y},
                                         {"p_ping_id", pingId}});
}

}  // namespace GuildWar
