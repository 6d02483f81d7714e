// The battles for the player's towns, as the history shows them.
#pragma once

#include "core/dictionary.h"
#include "core/json.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"

class UserInfo;

enum class BattleResultType { AttackSuccess, AttackFailed, DefenceSuccess, DefenceFailed };

struct BattleData {
    int srl = 0;
    std::uint64_t atk = 0, def = 0;  // the players
    int townID = 0;
    bool win = false;  // the attacker has won
    int food = 0, silver = 0, honor = 0;
    bool gotReward = false;                                          // the honour was claimed
    DateTime time;                                                   // in the device's zone
    BattleResultType battleResult = BattleResultType::AttackFailed;  // as the player sees it

    void Read(const JsonObject& json);

    bool didIAttack() const { return battleResult <= BattleResultType::AttackFailed; }
    bool didIWon() const { return didIAttack() == win; }
    UserInfo& opponent() const;
    LocalizedText message() const;  // the winner's own words, or a prepared text

private:
    std::string m_message;
};

// Battles for one town up to the one in which it changed hands, the newest first.
struct BattleList {
    std::vector<BattleData> battles;

    int winCount() const;
    int loseCount() const { return static_cast<int>(battles.size()) - winCount(); }
    // What attackers took: the player, and from the player.
    int silverGain() const { return Sum(&BattleData::silver, true); }
    int silverLoss() const { return Sum(&BattleData::silver, false); }
    int foodGain() const { return Sum(&BattleData::food, true); }
    int foodLoss() const { return Sum(&BattleData::food, false); }

    int totalHonor() const;
    int honor() const;  // that waits to be claimed
    bool haveReward() const;
    int GotRewards();                          // claims it
    void Serialize(JsonWriter& writer) const;  // the battles whose honour waits

private:
    int Sum(int BattleData::*goods, bool ofAttacks) const;
};

struct BattleHistory {
    std::vector<BattleList> battleLists;  // the newest first

    void Add(const BattleData& battle);  // later than those before
    const BattleData* lastBattle() const {
        return battleLists.empty() ? nullptr : &battleLists[0].battles[0];
    }
};

class UserHistories {
public:
    // The server tells the whole history, or nothing of it.
    void Deserialize(const JsonObject& myData);
    engine::Event<> deserializeCallback;

    // By town. Who shows one keeps it beyond the next reply.
    Dictionary<int, std::shared_ptr<BattleHistory>> battleHistory;
};
