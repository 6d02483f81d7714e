// The data of all players who take part in the game, and the public information about other players.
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
    // Both are made when they are first asked for. A restart destroys the player's data, and a new opponent
    // destroys the data of the last one.
    MyUserData& GetMyUserData();
    bool HasMyUserData() const { return m_myUserData != nullptr; }
    void DestroyMyUserData();
    OpponentUserData& GetOpponentUserData();
    void DestroyOpponentUserData();
    NPCData* GetNpcData(std::uint64_t uid);  // see npc_data.h

    // Null when nobody with this uid takes part.
    UserData* GetUserData(std::uint64_t uid) const;
    const Dictionary<std::uint64_t, std::shared_ptr<UserData>>& Set() const { return m_uid2UserData; }
    // Registers data under its present uid, in place of any other data with that uid.
    void Register(UserData& data);
    void Unregister(const UserData& data);

    // The public information about a player. When it isn't known yet, the server is asked, and
    // deserializeCallback is raised after the answer.
    UserInfo& RegisterUserInfo(std::uint64_t uid);
    // Calls back when the information is known, at once for the player's own; never when the server doesn't
    // know the uid.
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
