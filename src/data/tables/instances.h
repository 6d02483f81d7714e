#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>

#include "data/table.h"

// A battle outside the story that opens and closes by conditions.
struct Instance {
    static constexpr int silverMine = 5, boss = 10, pedlar = 11;  // types with rules of their own

    Text name;
    int id;
    int entry;       // EnumData::InstanceEntry
    int eventType;   // kind of instance, EnumData::EventType
    int difficulty;  // stars on the lobby slot (not for eventType 0)
    int type;
    int grade;
    Text prefab;
    Text forcePrefab;
    int idxAuto;      // the instance's place among those of its state
    int canRepeat;    // 1: several battles in a row
    int specialType;  // SpecialInstances
    int majorReward;  // Items id of the main reward, or 1 to 9 for a mark of its own
    int isFlip;
    int state;        // States id: the state the instance belongs to
    int stateScope;   // towns of the state that must be the player's; 0: all; below 0: so many that are not
    int town;         // Towns
    int x;            // pixels on the world map
    int y;            // pixels on the world map; on the lobby picture 0 to 500, from the top
    int objectiveId;  // CommonMissions id that gates the appearance; 0: none
    int weekday;      // a digit for each day of the week
    int rank;
    int minRank;    // lord levels
    int maxRank;    // 0: none
    int unitCount;  // how many heroes the player must have at least
    int treeCount;
    Ints unit;    // Units ids of heroes whom the player must all have
    Ints item;    // Items ids that the player must all have
    int getFlag;  // SaveFlags id of a flag that the instance needs; 0: none
    int getVal;   // the value that getFlag must have
    int setFlag, setVal;
    int vipLv;   // the VIP level that the player needs; 0: none
    int dayCnt;  // how often a day the instance can be cleared
    Text startDate, endDate;
    int foodCnt;    // food that the player must hold, without paying it
    int silverCnt;  // silver that the player must hold
    int goldCnt;    // gold that the player must hold
    int honorCnt;   // stamps that the player must hold
    int replay;
    int food;      // entry cost in food
    int silver;    // entry cost in silver (goods type Silver)
    int gold;      // entry cost in gold (goods type Gold)
    int honor;     // entry cost in goods type Stamp
    int cloud;     // Clouds id, as in Towns
    Ints itemUse;  // Items ids that entering costs; players see the first
    int expire;    // minutes until the instance closes; 0: it stays open
    int expireFlag, expireFlagVal;
    int coolTime;         // minutes from its end until it can come back
    int coolTimeFlag;     // SaveFlags id of the flag that is set when coolTime is over
    int coolTimeFlagVal;  // the value to which coolTimeFlag is set
    Text eventScript;
    int battlemap;  // BattleMaps
    int canPassive;
    int mission1;  // Missions
    int mission2;  // Missions id: the second battle mission
    int mission3;  // Missions id: the third battle mission
    int type1, reward1, type2, reward2, type3, reward3;
    int type0;    // how reward0 is resolved, EnumData::RewardType
    int reward0;  // an id, which type0 explains; 0: no reward is shown
    int time;     // minutes that the battle takes, roughly
    Text desc;
    int autoClear;       // 1: may be auto-cleared once all three stamps were won
    int needAutoTicket;  // tickets that an auto-clear costs
    int country;
    COLUMNS(name, id, entry, eventType, difficulty, type, grade, prefab, forcePrefab, idxAuto, canRepeat,
            specialType, majorReward, isFlip, state, stateScope, town, x, y, objectiveId, weekday, rank,
            minRank, maxRank, unitCount, treeCount, unit, item, getFlag, getVal, setFlag, setVal, vipLv,
            dayCnt, startDate, endDate, foodCnt, silverCnt, goldCnt, honorCnt, replay, food, silver, gold,
            honor, cloud, itemUse, expire, expireFlag, expireFlagVal, coolTime, coolTimeFlag, coolTimeFlagVal,
            eventScript, battlemap, canPassive, mission1, mission2, mission3, type1, reward1, type2, reward2,
            type3, reward3, type0, reward0, time, desc, autoClear, needAutoTicket, country)
};

// A category of special instances.
struct SpecialInstance {
    Text name;  // the category title
    int id;
    Text image;
    int entranceType;   // how the entrance line is shown
    Text entranceDesc;  // the entrance line
    Text typeDesc;
    COLUMNS(name, id, image, entranceType, entranceDesc, typeDesc)
};

enum class DayOfWeek;

// Conditions that a player meets before an instance shows up.
struct InstanceSeeker {
    struct StateTowns {
        int own = 0, others = 0;
        bool isConquered = false;
    };

    int level = 1, vipLevel = 0;
    int unitCount = 0, openTreeCount = 0;
    std::int64_t food = 0, silver = 0, gold = 0, stamps = 0;
    DayOfWeek today{};  // in the game's zone
    std::function<std::optional<int>(int flagId)> saveFlag;
    std::function<StateTowns(int stateId)> townsOfState;
    std::function<bool(int id)> ownsUnit, hasItem, ownsCloud;
};

namespace PermanentDataUtil {

// Whether an instance may show up for the player, as far as it isn't open or on cool time already. A flag
// that the end of another instance's cool time is about to set counts as set.
bool CanAppear(const Instance& instance, const InstanceSeeker& player,
               std::span<const Instance* const> endingCoolTimes = {});

// The normal instances of a state in their order, and the special ones of a SpecialInstances category.
std::span<const Instance* const> GetNormalInstancesByStateId(int stateId);
std::span<const Instance* const> GetSpecialIntancesByType(int type);
bool CheckInstanceWeekday(const Instance& inst, DayOfWeek dayOfWeek);

}  // namespace PermanentDataUtil

namespace Util {

const Instance* GetInscanceFromBattleMapId(int battleMapId);
bool IsDailyDungeon(const Instance& instance);
bool IsSilverDungeon(const Instance& instance);

}  // namespace Util
