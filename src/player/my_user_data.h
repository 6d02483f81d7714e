// The data of the player who is logged in.
#pragma once

#include "player/contests/user_battle_result.h"
#include "player/user_data.h"
#include "player/user_info.h"

class MyUserData : public UserData {
public:
    CLASS_ENUM(ProtectionStatus, NoProtected, Protected, AbsoluteProtected)

    MyUserData();
    static MyUserData& instance();
    static bool hasInstance();

    void Deserialize(const JsonObject& myData);
    bool online = false;  // the server has sent data of the player

    UserBattleResult battleResult;

    // Whether others can attack the player's towns, and how long the protection lasts. CancelToProtection
    // ends it, as an attack by the player does.
    ProtectionStatus protectionStatus() const;
    TimeSpan protectionDuration() const;
    void CancelToProtection();

    // ---- Requests. The replies update the data

    void RefreshUserData();
    void UpdateUnitFavorite(std::uint64_t srl, int isFavorite);
    // Buys with gold what the player lacks to have these amounts. The callback gets whether it worked; it
    // isn't called when the player lacks the gold.
    void ExchangeByGold(int silver, int food, engine::Callback<void(bool)> callback);

    // The player's progress as JSON, for the statistics that are sent with a daily gift.
    std::string GetInfoUserDataForZtLog() const;

    // From this call on a popup tells the player when goods that were given by mistake are taken back.
    void SetRetrieveDatasCallback();

private:
    void OnTownsChanged();
    void OnSaveFlagsChanged();
};

inline MyUserData& Mine() { return MyUserData::instance(); }
