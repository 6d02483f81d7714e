// The player's ride through the gates of the thousand battle, as the server tells it: a season in which
// whoever has fought rests until he is recovered.
#pragma once

#include <map>

#include "core/date_time.h"
#include "core/enums/items.h"
#include "core/json.h"

class Reply;
struct ThousandBattle;

struct ThousandBattleInfo {
    // An enemy at the next gate.
    struct UnitInfoBase {
        int unitId = 0;  // BossSettings id; of soldiers: Units id
        int weaponTreasureId = 0, armorTreasureId = 0, kitTreasureId = 0;  // Items ids
        std::vector<int> passives;                                         // ThousandPassives ids
        bool used = false;                  // the gate's script has a place for it
        int correctedLevel = 0;             // above the map's lowest
        std::map<int, int> scriptPassives;  // Passives id -> value, which the script adds
        int GetUnitId(bool isSoldier) const;
    };
    struct UnitInfo {
        std::vector<UnitInfoBase> bosses, elites, soldiers;
        int soldierId = 0;
    };

    int infoId = 0;
    int currentId = 0;            // the gate that comes next, from 0; beyond the last when all have fallen
    int seasonStartStageId = -1;  // up to here the player may pay to pass
    std::vector<std::uint64_t> usedUnits;  // heroes' serials
    int maxRecoveryCount = 0, recoveryCount = 0;
    DateTime expireDate;
    int deckCostMultiplier = 100;  // what it takes of the usual food, in percent
    UnitInfo unitInfo;

    bool isBelowStartStage() const { return currentId <= seasonStartStageId; }
    void Deserialize(const JsonObject& json);

private:
    void ExtractScriptInfo();
};

class ThousandBattleManager {
public:
    static ThousandBattleManager& instance() {
        static ThousandBattleManager manager;
        return manager;
    }
    ThousandBattleInfo currentInfo;
    std::string jsonThousandBattleInfo;  // as it came, for the battle's save
    bool needAnimate = false;            // a gate has just fallen

    void Deserialize(const Reply& reply);
    void Restore(const std::string& saved);

    static const ThousandBattle* GetStageInfo(int stage);
    const ThousandBattle* currentStage() const { return GetStageInfo(currentInfo.currentId); }
    static int lastStage();
    static int PassSectionCost(int stage);  // food
    static int LastPassStage();             // how far passing can ever go, as a gate's number
    static int GetTotalRewardCount(int stage, EnumData::ItemType itemType);  // of the gates before it
    bool IsUsedUnit(std::uint64_t srl) const;
};

inline ThousandBattleManager& RideOfThousand() { return ThousandBattleManager::instance(); }
