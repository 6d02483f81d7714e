#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>

#include "data/columns.h"

// A battle outside the story that opens and closes by conditions.
struct Instance {
    Text name;
    int id;
    int entry;       // how a world-map instance (eventType 3) is placed, EnumData::InstanceEntry
    int eventType;   // kind of instance, EnumData::EventType
    int difficulty;  // stars on the lobby slot (not for eventType 0)
    int type;        // special handling: 5, 10 and 11
    int grade;
    Text prefab;  // name of the icon variant of the instance's world-map object
    Text forcePrefab;
    int idxAuto;      // order of the normal instances of one state, ascending
    int canRepeat;    // 1: the instance is played in consecutive battles
    int specialType;  // SpecialInstances id: the category under which the special tab lists the instance
    int majorReward;  // Items id of the main reward, or 1 to 9 for a mark of its own
    int isFlip;
    int state;        // States id: the state the instance belongs to
    int stateScope;   // towns of the state that must be the player's; 0: all; below 0: so many that are not
    int town;         // Towns id: the town that the instance covers (entry 1) or stands next to (entry 2)
    int x;            // for entry 0, the horizontal world-map position in pixels
    int y;            // likewise; on the lobby picture 0 to 500, from the top
    int objectiveId;  // CommonMissions id that gates the appearance; 0: none
    int weekday;      // days of the week on which the instance is open, as seven decimal digits
    int rank;         // step of the instance within its special category
    int minRank;      // lowest lord level at which the instance shows up and may be entered
    int maxRank;      // highest lord level at which the instance shows up; 0: no maximum
    int unitCount;    // fewest heroes that the player must own for the instance to appear
    int treeCount;    // fewest unit trees that the player must have opened
    Ints unit;        // Units ids that the player must all own for the instance to appear
    Ints item;        // Items ids that the player must all own for the instance to appear
    int getFlag;      // id of a save flag that gates the appearance; 0: none
    int getVal;       // value that the save flag getFlag must hold; a flag that the player lacks counts as 0
    int setFlag, setVal;
    int vipLv;   // lowest VIP level at which the instance shows up; 0: no minimum
    int dayCnt;  // clears allowed
    Text startDate, endDate;
    int foodCnt;    // food that the player must hold for the instance to appear; 0: none
    int silverCnt;  // silver that the player must hold likewise
    int goldCnt;    // gold that the player must hold likewise
    int honorCnt;   // amount of goods type Stamp that the player must hold likewise
    int replay;
    int food;      // entry cost in food (goods type Food), shown in the area panel
    int silver;    // entry cost in silver (goods type Silver)
    int gold;      // entry cost in gold (goods type Gold)
    int honor;     // entry cost in goods type Stamp
    int cloud;     // id of a cloud of towns (the value of the cloud column of Towns)
    Ints itemUse;  // Items ids that entering costs; the area panel shows the first one with the entry cost
    int expire;    // minutes that the instance stays open after its opening date; below 1: it never expires
    int expireFlag, expireFlagVal;
    int coolTime;         // minutes after its closing date during which the instance cannot appear again
    int coolTimeFlag;     // id of a save flag that the end of the cool time is to set; 0: none
    int coolTimeFlagVal;  // value that coolTimeFlag is to take at the end of the cool time
    Text eventScript;     // name of the event script that runs the instance's battle
    int battlemap;  // BattleMaps id: the instance's battle map (its level range is shown as "{0} ~ {1}")
    int canPassive;
    int mission1;  // Missions id: the first battle mission of the instance's battle
    int mission2;  // Missions id: the second battle mission
    int mission3;  // Missions id: the third battle mission
    int type1, reward1, type2, reward2, type3, reward3;
    int type0;    // how reward0 is resolved, EnumData::RewardType
    int reward0;  // the instance's clear reward, resolved by type0; below 1: the instance shows no reward
    int time;     // expected play time in minutes, shown as "약 {0}분" in the area panel
    Text desc;
    int autoClear;       // 1: may be auto-cleared once all three stamps were won
    int needAutoTicket;  // auto clears that one auto clear of this instance uses up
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
    Text typeDesc;      // the category description in the instance information panel
    COLUMNS(name, id, image, entranceType, entranceDesc, typeDesc)
};

enum class DayOfWeek;

// What instances ask of a player before they show up.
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
