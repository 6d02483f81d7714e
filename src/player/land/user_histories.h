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
    std::uint64_t atk = 0, def = 0;  // ids of the attacker and the defender
    int townID = 0;
    bool win = false;  // the attacker has won
    int food = 0, silver = 0, honor = 0;
    bool gotReward = false;                                          // the honour has been claimed
    DateTime time;                                                   // in the device's time zone
    BattleResultType battleResult = BattleResultType::AttackFailed;  // the result for this player

    void Read(const JsonObject& json);

    bool didIAttack() const { return battleResult <= BattleResultType::AttackFailed; }
    bool didIWon() const { return didIAttack() == win; }
    UserInfo& opponent() const;
    LocalizedText message() const;  // the winner's own words, or a prepared text

private:
    std::string m_message;
};

// The battles for a town up to the one in which it changed hands, the newest first.
struct BattleList {
    std::vector<BattleData> battles;

    int winCount() const;
    int loseCount() const { return static_cast<int>(battles.size()) - winCount(); }
    // Gains are what the player took as attacker, losses what attackers took from the player.
    int silverGain() const { return Sum(&BattleData::silver, true); }
    int silverLoss() const { return Sum(&BattleData::silver, false); }
    int foodGain() const { return Sum(&BattleData::food, true); }
    int foodLoss() const { return Sum(&BattleData::food, false); }

    int totalHonor() const;
    int honor() const;  // the honour that can still be claimed
    bool haveReward() const;
    int GotRewards();                          // marks the honour as claimed and returns it
    void Serialize(JsonWriter& writer) const;  // writes the serials of battles with unclaimed honour

private:
    int Sum(int BattleData::*goods, bool ofAttacks) const;
};

struct BattleHistory {
    std::vector<BattleList> battleLists;  // the newest first

    void Add(const BattleData& battle);  // battle has to be later than those before
    const BattleData* lastBattle() const {
        return battleLists.empty() ? nullptr : &battleLists[0].battles[0];
    }
};

class UserHistories {
public:
    // A reply contains the whole history or nothing of it.
    void Deserialize(const JsonObject& myData);
    engine::Event<> deserializeCallback;

    // The history of each town. It is shared so that a screen can keep showing it after the next reply.
    Dictionary<int, std::shared_ptr<BattleHistory>> battleHistory;
};
