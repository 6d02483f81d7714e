/*
 * Answers the requests and socket events of the game's clients from one World, which m_mutex
 * guards. A request goes from Exchange through Serve, and through ServeEnciphered if its body
 * isn't plain JSON, to Reply and FindReply, where a handler changes the world; the changes are
 * committed when it succeeds and rolled back when it throws. Socket events take the same lock in
 * InTurn before Hear runs their handler. A thread in KeepGoing moves wars and matches on between
 * requests. Sessions tie a cookie to a player and to the keys of his next and his last request.
 */
#include "server/game_server.h"

#include <condition_variable>
#include <random>

#include "data/level_util.h"
#include "data/permanent_data.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/log.h"
#include "server/call.h"
#include "server/commerce/attendance.h"
#include "server/commerce/boxes.h"
#include "server/commerce/later_months.h"
#include "server/contests/history.h"
#include "server/contests/matches.h"
#include "server/guild/guild.h"
#include "server/guild/guild_war.h"
#include "server/heroes/decks.h"
#include "server/land/missions.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"
#include "server/people/accounts.h"
#include "server/people/mail.h"
#include "server/socket_call.h"

using namespace engine;

namespace {

constexpr std::string_view patchFolder = "/patch/";
constexpr std::string_view cookieName = "Zorvik=";
constexpr std::size_t longestRequest = 200'000;
constexpr std::string_view filePath = "/log/clientFile";  // carries a whole file

std::string NewId() {
    std::random_device random;
    return std::to_string((std::uint64_t{random()} << 32) + random());
}

bool IsSame(const PacketSession& a, const PacketSession& b) {
    return a.uuid == b.uuid && a.sequence == b.sequence;
}

// The keys with which a client may have enciphered its request before the login: each answer takes it a step
// further.
std::vector<PacketSession> KeysOfStrangers() {
    constexpr std::uint32_t steps = 5;
    std::vector<PacketSession> keys(steps);
    for (std::uint32_t i = 0; i < steps; ++i) keys[i].sequence = i;
    return keys;
}

// What a client has asked, the keys with which it did, and those of its next request.
struct Enciphered {
    json::value arguments;
    PacketSession keys, nextKeys;
};
// None for a body that can't be read.
std::optional<Enciphered> Decipher(const PacketCipher& cipher, const std::string& body,
                                   const std::vector<PacketSession>& possible, bool withSession) {
    std::optional<Enciphered> asked;
    for (const PacketSession& keys : possible) {
        // Deciphering may move the keys it is given a step on, so it gets a copy: the caller needs
        // the keys from before and after.
        PacketSession stepped = keys;
        try {
            json::value arguments = cipher.Decipher(body, stepped, withSession);
            // A request that was enciphered with the common key can be read whatever the session's keys are:
            // only keys that have taken a step were used for it.
            const bool fits = !withSession || !IsSame(stepped, keys);
            // The first keys that fit end the search. Until then the first readable result is
            // kept, in case none fits. Keys that can't read the body throw JsonError, and the next
            // are tried.
            if (fits || !asked) asked = {std::move(arguments), keys, stepped};
            if (fits) break;
        } catch (const JsonError&) {
        }
    }
    return asked;
}

bool HasLoggedIn(const ServerRequest& request, const json::value& reply) {
    return request.path == "/user/login" && JsonObject(reply).Get("success", false);
}

Settings ReadSettings(const Resources& content) {
    const auto* const file = content.Find("settings.ini");
    return Settings(file ? *file : std::filesystem::path());
}

}  // namespace

GameServer::GameServer(const Resources& content, const std::filesystem::path& dataFolder, int port)
    : m_content(content),
      m_settings(ReadSettings(content)),
      m_world(dataFolder / "server/world"),
      m_server([this](const ServerRequest& request) { return Exchange(request); },
               InTurn(m_sockets.handlers()), port, LocalServer::Turns::atOnce) {
    const std::lock_guard lock(m_mutex);  // clients of a server that was just restarted are there at once
    m_sockets.port = m_server.port();
    m_world.speed = std::max(m_settings.Number("WORLD_SPEED", 1), 1);
    m_world.readContent = [this](const std::string& path) { return m_content.Read(path); };
    if (const auto events = ReadFile("/customEvents")) m_world.events = ParseJson(*events);
    // Handlers in m_handlers answer before all others and without a session, so these two work
    // before the login.
    m_handlers["/patch/versionFilePath"] = [this](const JsonObject&) -> json::value {
        return {{"success", true}, {"packet", {{"AssetBundle", bundles().assetBundle()}}}};
    };
    m_handlers["/user/quellanLogin"] = [](const JsonObject& arguments) -> json::value {
        return {{"success", true},
                {"authRes", {{"uid", arguments.Get("citykey", "")}, {"p", arguments.Get("channelid", 0)}}}};
    };
    for (const SocketEvent& event : Hears::All()) {
        // The handler keeps a reference to the event, so the list that Hears::All gives must
        // outlive the sockets.
        const auto hear = [this, &event](SocketIoServer::Peer& peer, const JsonObject& data) {
            if (event.service.empty() || event.service == peer.service()) Hear(event, peer, data);
        };
        if (event.keyMember)
            m_sockets.AcceptRegistration(event.name, event.uidMember, event.keyMember, hear);
        else
            m_sockets.On(event.name, hear);
    }
    // Started last, when all that it uses has been set up. Its first step waits for m_mutex, which
    // this constructor still holds.
    m_going = std::jthread([this](const std::stop_token& end) { KeepGoing(end); });
}
// The end of a jthread asks it to stop and waits for it, and the stop wakes KeepGoing at once.
// Members go in reverse order, so m_going must be declared after all that the thread uses.
GameServer::~GameServer() = default;

void GameServer::KeepGoing(const std::stop_token& end) {
    std::condition_variable_any wait;
    std::unique_lock lock(m_mutex);
    // The wait gives up the lock for up to half a second, so requests are served in between, and
    // holds it again while the loop works. A stop request ends the loop.
    while (!wait.wait_for(lock, end, std::chrono::milliseconds(500), [&] { return end.stop_requested(); })) {
        const bool hasWars = HasGuildWars(m_world);
        const bool hasMatches =
            m_world.matches && (!m_world.matches->matches.empty() || !m_world.matches->friendlyRooms.empty());
        if (!hasWars && !hasMatches) continue;
        const PermanentData::Use use(tables());
        // Wars and matches are guarded apart: when one fails, the world is rolled back and the
        // other still gets its turn.
        if (hasWars && !Guard("the guild wars", [this] { AdvanceGuildWars(m_world, m_sockets); }))
            m_world.RollBack();
        if (hasMatches && !Guard("the matches", [this] { MatchServer::Advance({m_world, m_sockets}); }))
            m_world.RollBack();
    }
}

// An empty handler gives the path back to its usual answer, since FindReply passes over it.
void GameServer::Answer(const std::string& path, Handler handler) {
    const std::lock_guard lock(m_mutex);
    m_handlers[path] = std::move(handler);
}

void GameServer::Visit(const std::function<void(World& world)>& visitor) {
    const std::lock_guard lock(m_mutex);
    const PermanentData::Use use(tables());
    visitor(m_world);
    m_world.Commit();
}

// Makes the next requests and answers get lost, as on a bad line, and closes the player's sockets.
// The counts hold for requests of any client, not only of this player.
void GameServer::LoseLine(std::uint64_t uid, int requests, int answers) {
    const std::lock_guard lock(m_mutex);
    m_lostRequests = requests;
    m_lostAnswers = answers;
    for (SocketIoServer::Peer* const peer : m_sockets.PeersOf(uid)) peer->Close();
}

// Wraps each handler so that it holds m_mutex while it runs. Hear relies on this and doesn't lock
// for itself.
ServerSocketHandlers GameServer::InTurn(ServerSocketHandlers handlers) {
    const auto inTurn = [this](auto handler) {
        return [this, handler = std::move(handler)](auto&... arguments) {
            const std::lock_guard lock(m_mutex);
            handler(arguments...);
        };
    };
    return {.opened = inTurn(std::move(handlers.opened)),
            .received = inTurn(std::move(handlers.received)),
            .closed = inTurn(std::move(handlers.closed))};
}

ServerResponse GameServer::Exchange(const ServerRequest& request) {
    const auto isNext = [](std::atomic<int>& left) {
        // fetch_sub gives the count from before: with 2 left, two calls answer true. At 0 the
        // count falls to -1 and is put back, so it doesn't sink further with each request.
        if (left.fetch_sub(1) > 0) return true;
        ++left;
        return false;
    };
    if (isNext(m_lostRequests)) return {.body = "lost", .cutAfter = 0};
    ServerResponse response = Serve(request);
    // Here the request has been carried out and only half of its answer arrives, 500 bytes of
    // 1000. A client that repeats it depends on the lastResponse that ServeEnciphered keeps.
    if (isNext(m_lostAnswers)) response.cutAfter = response.body.size() / 2;
    return response;
}

ServerResponse GameServer::Serve(const ServerRequest& request) {
    if (request.method == "GET") {
        const std::lock_guard lock(m_mutex);
        return ServeFile(request.path);
    }
    // A plain body is a JSON object and begins with a brace; anything else counts as enciphered,
    // except an empty body, which stands for no arguments.
    if (!request.body.empty() && request.body.front() != '{') return ServeEnciphered(request);
    const json::value arguments = ParseJson(request.body.empty() ? "{}" : request.body);
    std::unique_lock lock(m_mutex);
    // Takes the place of a session for a client without one: Login writes the uid into it, and
    // OpenSession reads it from there.
    Session stranger;
    Session* session = FindSession(request);
    const json::value reply = Reply(request.path, arguments, session ? *session : stranger);
    if (HasLoggedIn(request, reply)) session = &OpenSession(session ? *session : stranger);
    ServerResponse response{.headers = CookieOf(session), .isKnown = session != nullptr};
    // The session may be removed from here on, so its cookie was copied before. Writing the text
    // doesn't hold up other requests.
    lock.unlock();
    response.body = ToJson(reply);
    return response;
}

ServerResponse GameServer::ServeFile(const std::string& path) {
    if (path.starts_with(patchFolder)) {
        const auto& files = bundles().files();
        const auto file = files.find(std::string_view(path).substr(patchFolder.size()));
        if (file != files.end()) return {.body = file->second};
    }
    if (auto file = ReadFile(path)) return {.body = std::move(*file)};
    LogWarning("the local game server has no file " + path);
    return {.status = 404};
}

ServerResponse GameServer::ServeEnciphered(const ServerRequest& request) {
    constexpr std::size_t longestOfStrangers = 64 << 10;
    const bool withSession = NeedCypher(request.path);
    std::unique_lock lock(m_mutex);
    Session* session = FindSession(request);
    // The last answer may have got lost, and the client repeats its request.
    const auto possible = session ? std::vector{session->keys, session->lastKeys} : KeysOfStrangers();
    const bool isTooLong = !session && request.body.size() > longestOfStrangers;
    lock.unlock();
    const std::optional<Enciphered> asked =
        isTooLong ? std::nullopt : Decipher(m_cipher, request.body, possible, withSession);
    const std::size_t hash = std::hash<std::string>()(request.path + request.body);
    lock.lock();
    // The lock was given up, so the old pointer may lead nowhere and the session is looked up
    // again.
    session = FindSession(request);
    if (session && !IsSame(session->keys, possible[0])) {  // another request of this client has come first
        lock.unlock();
        return ServeEnciphered(request);
    }
    // Two keys in a row may be equal, so a repeated request is recognised only when it can't be a new one.
    // A repeated login can't even be read: the lost answer has begun a session with keys of its own.
    const bool canBeNew = asked && IsSame(asked->keys, possible[0]);
    // The kept answer is sent again without running the handler, so that nothing is paid or won
    // twice.
    if (session && !canBeNew && withSession && session->lastRequest == hash) {
        const auto lastResponse = session->lastResponse;
        lock.unlock();
        return lastResponse.get();
    }
    if (!asked)
        return {.body = R"({"success":false,"result":"session expired"})", .headers = CookieOf(session)};
    Session stranger;
    Session& asking = session ? *session : stranger;
    // The keys move on before the handler runs, so a refused request uses them up as well.
    // lastKeys stay behind to encipher the answer and to read a repeated request.
    asking.lastKeys = asked->keys;
    asking.keys = asked->nextKeys;

    json::value reply = Reply(request.path, asked->arguments, asking);
    // After a login the session is a new one, and the answer below is enciphered with its
    // lastKeys. The client learns their uuid from the UUID header.
    if (HasLoggedIn(request, reply)) session = &OpenSession(asking);
    ServerResponse head{.headers = CookieOf(session), .isKnown = session != nullptr};
    if (session) head.headers.emplace_back("UUID", session->keys.uuid);
    auto write = [this, withSession, keys = session ? session->lastKeys : asked->keys, head = std::move(head),
                  reply = std::move(reply)]() mutable {
        const json::value told = std::exchange(reply, nullptr);  // only the answer is kept
        head.body = m_cipher.Encipher(ToJson(told), keys, withSession).value();
        return std::move(head);
    };
    // Written without the lock, by whoever needs it first: the client may be asking again already.
    const std::shared_future<ServerResponse> response = std::async(std::launch::deferred, std::move(write));
    // Kept before the lock is given up, so a repeated request finds the answer even while it is
    // still being written; the shared future lets it wait for the same result.
    if (session) {
        session->lastRequest = hash;
        session->lastResponse = response;
    }
    lock.unlock();
    return response.get();
}

json::value GameServer::Reply(const std::string& path, const JsonObject& arguments, Session& session) {
    json::value reply = FindReply(path, arguments, session);
    if (onAnswer) onAnswer(path, arguments, reply);
    return reply;
}

// Looks for an answer in this order: a handler set on this server, one registered with Serves,
// then the login or a packaged file of that name. Only the handlers of Serves need a session with
// a player.
json::value GameServer::FindReply(const std::string& path, const JsonObject& arguments, Session& session) {
    if (const auto found = m_handlers.find(path); found != m_handlers.end() && found->second)
        return found->second(arguments);
    const ServerHandler handler = Serves::Find(path);
    if (!handler && path != "/user/login") {
        if (const auto file = ReadFile(path)) return ParseJson(*file);
        LogWarning("the local game server has no answer to " + path);
        return {{"success", false}, {"errorType", "not served locally"}};
    }

    const PermanentData::Use use(tables());
    // Battles that have run out are settled and committed on their own, so a request that is
    // refused later doesn't undo them. If the settling fails, the request is still answered.
    const auto settle = [this] {
        SettleBattles(m_world);
        m_world.Commit();
    };
    if (!Guard("the battles whose time is over", settle)) m_world.RollBack();
    try {
        // Whoever tells more than any client has to say would only hold up the others.
        Require(path == filePath || World::SizeOf(arguments.members()) <= longestRequest, "too long");
        if (!handler) return Login(arguments, session);
        Holder* const player = m_world.Find(session.uid);
        if (!player) return {{"success", false}, {"result", "session expired"}};
        m_world.lastSeen[session.uid] = m_world.Now();
        Call call{arguments, m_world, *player, m_sockets};
        const int vipPointsBefore = Number(player->user(), "vip_point");
        // The last key among the letters, 0 without any. It tells more than the count: when a
        // handler removes letter 4 from 4 and 7 and adds 8, there are two as before, but 8 > 7.
        const auto latestLetter = [letters = &(*player)["_mails"]] {
            return letters->size() == 0 ? 0 : std::prev(letters->end())->first;
        };
        const auto letterBefore = latestLetter();
        handler(call);
        // Stands before the commit, so that its refusal still undoes what the handler did.
        m_world.RequireRoom(player->uid);
        if (latestLetter() > letterBefore) call.reply["existNewMail"] = true;
        m_world.Commit();
        for (auto& [name, value] : player->TakeNews()) call.myData[name] = std::move(value);
        const int vipPoints = Number(player->user(), "vip_point");
        if (vipPoints > vipPointsBefore &&
            LevelUtil::GetVipLevel(vipPoints) > LevelUtil::GetVipLevel(vipPointsBefore))
            call.myData["user"].as_object()["vip_level_up"] = true;
        if (!call.myData.empty()) call.packet["myData"] = std::move(call.myData);
        call.reply["success"] = true;
        call.reply["packet"] = std::move(call.packet);
        return std::move(call.reply);
    } catch (const Refusal& refusal) {
        // A Refusal is an expected no: the client is told the reason and nothing is logged. Any
        // other exception is logged, and the client hears only of a bad request.
        m_world.RollBack();
        json::object reply = refusal.reply;
        reply["success"] = false;
        if (*refusal.what()) reply["errorType"] = refusal.what();
        if (const json::value* const continued = arguments.Find("continued");
            continued && continued->is_bool() && continued->get_bool())
            reply["battleSrlInvalid"] = true;  // the device needn't keep the battle
        return reply;
    } catch (const std::exception& error) {
        m_world.RollBack();
        LogWarning("the local game server can't answer " + path + ": " + error.what());
        return {{"success", false}, {"errorType", "bad request"}};
    }
}

// Hears an event of a socket. Events have no reply: the handler sends what has to be told.
void GameServer::Hear(const SocketEvent& event, SocketIoServer::Peer& peer, const JsonObject& data) {
    // Runs under the lock that InTurn has taken, which tables() and the world need. A failure
    // undoes the handler's changes to the world and is only logged.
    const PermanentData::Use use(tables());
    try {
        Holder* const player = m_world.Find(peer.uid());
        Require(player, "unknown player");
        SocketCall call{data, m_world, *player, m_sockets, peer};
        event.handler(call);
        m_world.RequireRoom(player->uid);
        m_world.Commit();
    } catch (const std::exception& error) {
        m_world.RollBack();
        LogWarning("the local game server refuses " + std::string(event.name) + ": " + error.what());
    }
}

json::value GameServer::Login(const JsonObject& arguments, Session& session) {
    const std::string authId = NameIn(arguments, "authID", "Invalid UserID");
    // The packaged reply is the mould for every login. Without the file, as_object throws on null
    // and the login fails as a bad request.
    json::object reply = ParseJson(ReadFile("/user/login").value_or("null")).as_object();
    json::object packet = reply.at("packet").as_object();
    SettleClosedAccounts(m_world, authId);
    const bool isNew = !FindAccount(m_world, authId);
    // Asked before MakeAccount, so a newcomer who is refused here leaves no account behind.
    if (isNew) RequireRoomForNewcomer(m_world);
    Holder& player = isNew
                         ? MakeAccount(m_world, authId, packet["myData"].as_object(),
                                       m_settings.Text("BEGINNING"), m_settings.Number("BEGINNING_STORED", 0))
                         : *FindAccount(m_world, authId);
    // These steps run at every login, also for new accounts, so they must leave alone what is
    // already in order.
    OpenFeatures(player);
    ReturnTickets(player);
    SettleGuilds(m_world);   // older worlds have no guilds yet
    OpenStorybooks(player);  // older worlds have storybooks without a stage
    MendAttendance(player);
    SettleBoxes(m_world, player);
    SettleDates(player);
    ForgetOldBattles(player, m_world.Now());
    ForgetOldMail(m_world, player);
    // A battle that the device has kept can't be won again when it is over.
    const auto saved = arguments.Get("clientBattleSrl", std::uint64_t{0});
    const bool isUnnumbered = saved == 0 && arguments.Get("hasClientBattle", false);  // asks when it goes on
    // An unnumbered battle may go on without ContinueBattle, as there is no number to look for.
    // battleSrlInvalid is told only when the device named a battle.
    const bool canContinue = isUnnumbered || ContinueBattle(m_world, player, saved);
    if (saved != 0) packet["battleSrlInvalid"] = !canContinue;
    TellOwnGuild(m_world, player, packet);
    MatchServer::TellInterrupted({m_world, m_sockets}, player, packet);
    CountLogin(m_world, player);
    m_world.Commit();
    m_world.lastSeen[player.uid] = m_world.Now();
    if (isNew) DropIdleNewcomers(m_world, player);
    // Set only after the commit, so a login that fails before it leaves the session with its
    // former player.
    session.uid = player.uid;
    if (const json::object* const pedlar = player["_pedlar"].Find(1);
        pedlar && pedlar->contains("until"))  // the pedlar's shop may still be open
        reply["packManLimitTime"] = pedlar->at("until");
    json::object myData = player.All();
    player.TakeNews();  // myData has all news already
    myData["matchUps"] = {{"upserted", MatchUpsOf(m_world, player)}};
    myData["time"] = TimeOf(m_world);
    // The config tells which features there are.
    if (const auto config = ReadFile("/config")) {
        myData["config"] = ParseJson(*config);
        json::object& features = myData["config"].as_object();
        features["customEvent"] = {{"filePath", url() + "/events"}};
        features["harvest"] = {{"interval", TaxInterval(m_world)}};
    }
    packet["userCreated"] = isNew;
    packet["myData"] = std::move(myData);
    reply["packet"] = std::move(packet);
    return reply;
}

// Reads a packaged file of the server, never what the client in the same process has downloaded.
std::optional<std::string> GameServer::ReadFile(const std::string& path) const {
    const auto* const file = m_content.Find("server" + path, {".json", ""});
    return file ? engine::ReadFile(*file) : std::nullopt;
}

GameServer::Session* GameServer::FindSession(const ServerRequest& request) {
    std::string_view cookie = FindHeader(request.headers, "Cookie");
    // From "a=1; Zorvik=42; b=2" this cuts 42. Without the cookie the text is empty and no session
    // is found, because each has an id from NewId.
    const std::size_t begin = cookie.find(cookieName);
    cookie = begin == cookie.npos ? "" : cookie.substr(begin + cookieName.size());
    cookie = cookie.substr(0, cookie.find(';'));
    const auto known = std::ranges::find(m_sessions, cookie, &Session::cookie);
    return known != m_sessions.end() ? &*known : nullptr;
}

Headers GameServer::CookieOf(const Session* session) {
    if (!session) return {};
    return {{"Set-Cookie", std::string(cookieName) + session->cookie + "; Path=/"}};
}

// Opens a session for the player who has just logged in, in place of the one in which that was asked. Only
// players have sessions, and each a few: the oldest makes way.
GameServer::Session& GameServer::OpenSession(const Session& former) {
    constexpr std::ptrdiff_t mostOfAPlayer = 4;
    const std::string uuid = NewId();
    // The uid is copied first, because former may be the very session that is removed next.
    // lastKeys are for the login's answer, and the next request is expected with sequence 1.
    Session session{.cookie = NewId(), .uid = former.uid, .keys = {uuid, 1}, .lastKeys = {uuid}};
    m_sessions.remove_if([&](const Session& other) { return &other == &former; });
    // New sessions are added at the end, so the first one found is the oldest: with four there,
    // the fifth login removes it. The former one has gone already and doesn't count.
    if (std::ranges::count(m_sessions, session.uid, &Session::uid) >= mostOfAPlayer)
        m_sessions.erase(std::ranges::find(m_sessions, session.uid, &Session::uid));
    return m_sessions.emplace_back(std::move(session));
}

// The tables that the packaged content lacks, for this year and the next two.
static BundleStore::Files MakeTables(const Resources& content, const World& world) {
    const auto read = [&](const std::string& path) {
        const std::filesystem::path* const file = content.Find(path);
        return file ? engine::ReadFile(*file) : std::nullopt;
    };
    return AddLaterMonths(read, world.Now().year() + 2);
}

// Built at the first call and then kept, without a lock of its own: callers hold m_mutex, as they
// do for bundles().
PermanentData& GameServer::tables() {
    if (!m_tables) {
        m_tables = std::make_unique<PermanentData>();
        const BundleStore::Files made = MakeTables(m_content, m_world);
        if (m_content.Find("PermanentData/Units.asset"))
            m_tables->Reload([&](const std::string& asset) {
                // A made table goes before the packaged one of the same name.
                const auto own = made.find(asset);
                return own == made.end() ? m_content.Read(asset) : own->second;
            });
    }
    return *m_tables;
}

const BundleStore& GameServer::bundles() {
    if (!m_bundles) {
        BundleStore::Files made;
        for (auto& [path, table] : MakeTables(m_content, m_world)) made["years/tables/" + path] = table;
        // ServeFile hands these files out under patchFolder, so the store's addresses must begin
        // with it.
        m_bundles.emplace(m_content.List("bundles"), m_settings.Text("BUNDLE_KEY"),
                          url() + std::string(patchFolder), made);
    }
    return *m_bundles;
}
