// All players who take part in the game, and what others show of themselves.
#pragma once

#include "core/dictionary.h"
#include "core/singleton.h"
#include "player/user_info.h"

class MyUserData;
class NPCData;
class OpponentUserData;
class UserData;

class UserDataSet : public Singleton<UserDataSet> {
public:
    // Each is made when it is first asked for. The player's own goes with a restart, the opponent's before
    // the next opponent comes.
    MyUserData& GetMyUserData();
    bool HasMyUserData() const { return m_myUserData != nullptr; }
    void DestroyMyUserData();
    OpponentUserData& GetOpponentUserData();
    void DestroyOpponentUserData();
    NPCData* GetNpcData(std::uint64_t uid);  // see npc_data.h

    // None when nobody of that id takes part.
    UserData* GetUserData(std::uint64_t uid) const;
    const Dictionary<std::uint64_t, std::shared_ptr<UserData>>& Set() const { return m_uid2UserData; }
    // By the id that it has now; another one of that id gives way.
    void Register(UserData& data);
    void Unregister(const UserData& data);

    // What a player shows to others: as it is known, and asked from the server when it isn't. It tells by its
    // deserializeCallback when the answer has come.
    UserInfo& RegisterUserInfo(std::uint64_t uid);
    // Calls once it is known, for the player's own at once; never when the server doesn't know either.
    void GetUserInfoAsync(std::uint64_t uid, engine::Callback<void(UserInfo&)> callback);

private:
    struct KnownInfo {
        explicit KnownInfo(std::uint64_t uid) : info(uid) {}
        UserInfo info;
        engine::RoutineHandle request;
    };
    KnownInfo& Ask(std::uint64_t uid);
    engine::Routine RequestUserInfo(std::uint64_t uid);
    engine::Routine GetUserInfoCoroutine(std::uint64_t uid, engine::Callback<void(UserInfo&)> callback);

    std::shared_ptr<MyUserData> m_myUserData;
    std::shared_ptr<OpponentUserData> m_opponentUserData;
    Dictionary<std::uint64_t, std::shared_ptr<UserData>> m_uid2UserData;
    std::map<std::uint64_t, std::unique_ptr<KnownInfo>> m_userInfos;
};
