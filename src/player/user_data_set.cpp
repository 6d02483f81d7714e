/*
 * Owns the data of everyone in the game and finds it by uid. The player's and the opponent's data
 * have pointers of their own, while m_uid2UserData shares ownership of whatever was registered.
 * Data therefore has to be unregistered as well as released before it can go away. Public
 * information about other players is kept apart in m_userInfos, where one request per uid serves
 * all who ask.
 */
#include "player/user_data_set.h"

#include "core/of_player.h"
#include "core/restart.h"
#include "net/http_request.h"
#include "player/contests/opponent_user_data.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"

namespace {
// HasInstance is asked first so that a restart doesn't make the set just to empty it.
const bool dropsMyUserData = Steps<RestartStep>::Fill(RestartStep::dropMyUserData, [] {
    if (UserDataSet::HasInstance()) UserDataSet::instance().DestroyMyUserData();
});

// The data of players who have left: their screens refer to it until the scene has gone.
OfPlayer<std::vector<std::shared_ptr<MyUserData>>> former;
}  // namespace

MyUserData& UserDataSet::GetMyUserData() {
    if (!m_myUserData) m_myUserData = std::make_shared<MyUserData>();
    return *m_myUserData;
}
// Unregister reads the uid from the data, so it has to run before the pointer is moved away.
// Moving the data into former keeps references from GetMyUserData valid, and the next call of that
// method makes fresh data.
void UserDataSet::DestroyMyUserData() {
    if (!m_myUserData) return;
    m_myUserData->online = false;
    Unregister(*m_myUserData);
    former->push_back(std::exchange(m_myUserData, nullptr));
}

OpponentUserData& UserDataSet::GetOpponentUserData() {
    if (!m_opponentUserData) m_opponentUserData = std::make_shared<OpponentUserData>();
    return *m_opponentUserData;
}
void UserDataSet::DestroyOpponentUserData() {
    // The map holds a shared_ptr too. If the entry stayed, the old opponent would live on and
    // still be found by uid.
    if (m_opponentUserData) Unregister(*m_opponentUserData);
    m_opponentUserData.reset();
}

NPCData* UserDataSet::GetNpcData(std::uint64_t uid) {
    // The cast gives null when the uid belongs to data of another kind, such as the player's own.
    if (const auto* const found = m_uid2UserData.Find(uid)) return dynamic_cast<NPCData*>(found->get());
    const auto side = std::make_shared<NPCData>(uid);
    // The map's shared_ptr keeps the new side alive after the local one is gone, which needs
    // willRegister to be true.
    Register(*side);
    return side.get();
}

UserData* UserDataSet::GetUserData(std::uint64_t uid) const {
    if (const auto* const found = m_uid2UserData.Find(uid)) return found->get();
    // The player's data is found even while it isn't registered under its uid.
    return m_myUserData && m_myUserData->info->uid == uid ? m_myUserData.get() : nullptr;
}
void UserDataSet::Register(UserData& data) {
    // shared_from_this needs data that a shared_ptr already owns, so this can't be called from a
    // constructor. The key is the uid at this moment: before a uid changes, the data has to be
    // unregistered under the old one.
    if (data.willRegister) m_uid2UserData[data.info->uid] = data.shared_from_this();
}
void UserDataSet::Unregister(const UserData& data) {
    if (data.willRegister) m_uid2UserData.Remove(data.info->uid);
}

// ---- UserInfo of other players

UserInfo& UserDataSet::RegisterUserInfo(std::uint64_t uid) { return Ask(uid).info; }

UserDataSet::KnownInfo& UserDataSet::Ask(std::uint64_t uid) {
    auto& known = m_userInfos[uid];
    // A player whom the server doesn't know is kept as well, and isn't asked for twice.
    if (known) return *known;
    // The entry is stored before the request starts, because RequestUserInfo looks it up in
    // m_userInfos to fill it.
    known = std::make_unique<KnownInfo>(uid);
    KnownInfo& asked = *known;
    asked.request = StartRoutine(RequestUserInfo(uid));
    return asked;
}

engine::Routine UserDataSet::RequestUserInfo(std::uint64_t uid) {
    const Reply reply = co_await HttpRequest::SendAndWait("/user/getUserInfo", {{"uid", uid}},
                                                          {.showNetworkIndicator = false});
    if (!reply.success() || reply.body().Get("invalidID", false)) co_return;
    // The answer goes to the entry for the userID in the reply, not for the uid that was sent.
    // After a failure the info just stays not deserialized.
    const auto known = m_userInfos.find(reply.body().Get("userID", std::uint64_t{0}));
    if (known != m_userInfos.end()) known->second->info.Deserialize(reply.body());
}

void UserDataSet::GetUserInfoAsync(std::uint64_t uid, engine::Callback<void(UserInfo&)> callback) {
    StartRoutine(GetUserInfoCoroutine(uid, std::move(callback)));
}
engine::Routine UserDataSet::GetUserInfoCoroutine(std::uint64_t uid,
                                                  engine::Callback<void(UserInfo&)> callback) {
    UserInfo& mine = *GetMyUserData().info;
    if (uid == mine.uid) {
        callback(mine);
        co_return;
    }
    KnownInfo& known = Ask(uid);
    // Later callers wait for the request that the first one started. The flag is tested again
    // afterwards, because the request can end without any information, and then the callback isn't
    // called.
    if (!known.info.deserialized) co_await known.request;
    if (known.info.deserialized) callback(known.info);
}
