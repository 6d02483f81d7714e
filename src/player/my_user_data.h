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
    bool online = false;  // since the server has told anything

    UserBattleResult battleResult;

    // Whether others can attack the player's towns, for how long they can't, and its end after an attack of
    // the player's own.
    ProtectionStatus protectionStatus() const;
    TimeSpan protectionDuration() const;
    void CancelToProtection();

    // ---- Requests. What has changed comes with their replies.

    void RefreshUserData();
    void UpdateUnitFavorite(std::uint64_t srl, int isFavorite);
    // Buys with gold what is missing to these amounts, and tells whether it worked. Nothing happens without
    // enough gold.
    void ExchangeByGold(int silver, int food, engine::Callback<void(bool)> callback);

    // How far the player has come, for the statistics that go with a day's gift.
    std::string GetInfoUserDataForZtLog() const;

    // From now on the player hears of goods that were given by mistake and are taken back.
    void SetRetrieveDatasCallback();

private:
    void OnTownsChanged();
    void OnSaveFlagsChanged();
};

inline MyUserData& Mine() { return MyUserData::instance(); }
