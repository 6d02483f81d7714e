// The player's ride through the gates of the thousand battle, as the server tells it. In a season, heroes who
// have fought rest until they are recovered.
#pragma once

#include <map>

#include "core/date_time.h"
#include "core/enums/items.h"
#include "core/json.h"
#include "core/of_player.h"

class Reply;
struct ThousandBattle;

struct ThousandBattleInfo {
    // An enemy at the next gate.
    struct UnitInfoBase {
        int unitId = 0;  // BossSettings id; for soldiers a Units id
        int weaponTreasureId = 0, armorTreasureId = 0, kitTreasureId = 0;  // Items ids
        std::vector<int> passives;                                         // ThousandPassives ids
        bool used = false;                  // whether the gate's script has a place for the enemy
        int correctedLevel = 0;             // levels above the map's lowest
        std::map<int, int> scriptPassives;  // Passives id -> value, added by the gate's script
        int GetUnitId(bool isSoldier) const;
    };
    struct UnitInfo {
        std::vector<UnitInfoBase> bosses, elites, soldiers;
        int soldierId = 0;
    };

    int infoId = 0;
    int currentId = 0;            // the next gate, from 0; one more than the last when all have fallen
    int seasonStartStageId = -1;  // the player may pay to pass the gates up to this one
    std::vector<std::uint64_t> usedUnits;  // heroes' serials
    int maxRecoveryCount = 0, recoveryCount = 0;
    DateTime expireDate;
    int deckCostMultiplier = 100;  // percent of the usual food that a march costs
    UnitInfo unitInfo;

    bool isBelowStartStage() const { return currentId <= seasonStartStageId; }
    void Deserialize(const JsonObject& json);

private:
    void ExtractScriptInfo();
};

class ThousandBattleManager {
public:
    static ThousandBattleManager& instance() {
        static OfPlayer<ThousandBattleManager> manager;
        return *manager;
    }
    ThousandBattleInfo currentInfo;
    std::string jsonThousandBattleInfo;  // the server's JSON, kept for the battle's save
    bool needAnimate = false;            // a gate has just fallen, and the lobby shows it

    void Deserialize(const Reply& reply);
    void Restore(const std::string& saved);

    static const ThousandBattle* GetStageInfo(int stage);
    const ThousandBattle* currentStage() const { return GetStageInfo(currentInfo.currentId); }
    static int lastStage();
    static int PassSectionCost(int stage);  // in food
    static int LastPassStage();             // the number of the last gate that can ever be passed for food
    // counts the rewards of the gates before the stage
    static int GetTotalRewardCount(int stage, EnumData::ItemType itemType);
    bool IsUsedUnit(std::uint64_t srl) const;
};

inline ThousandBattleManager& RideOfThousand() { return ThousandBattleManager::instance(); }
