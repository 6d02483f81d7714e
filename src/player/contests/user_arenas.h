// The player's arena runs: levels of growing difficulty, with heroes that the run hands out
// (player/contests/user_arena_units.h) and a shop in between. The server keeps all of it.
#pragma once

#include "core/enums/modes.h"
#include "player/records.h"

struct ArenaLevel;
struct ArenaNPCFormation;
struct ArenaStage;

// A hero in a line-up or in the shop.
struct ArenaUnitEntry {
    int unitId = 0;     // Units id; 0: nobody
    int settingId = 0;  // ArenaNPCSettings id of an enemy, or ArenaPresets id of an offer
    int weaponId = 0, armorId = 0, kitId = 0;  // Items ids of treasures
    std::vector<int> passives;                 // ArenaPassiveLists ids

    void Read(const JsonObject& json);
};

struct UserArena {
    std::uint64_t srl = 0, uid = 0;
    int stageGroup = 0;
    EnumData::ArenaState state = EnumData::ArenaState::Open;
    int scenario = 0;  // ArenaScenarios id; 0: none chosen yet
    int curLevel = 0;
    int coin = 0;           // coins for the shop
    int openShopLevel = 0;  // the level at which the shop is open
    int shopItemCnt = 0, shopRefreshCnt = 0;
    bool receivedReward = false;  // true when the run is over

    void Read(const JsonObject& json);
    int clearLevel() const { return state == EnumData::ArenaState::Complete ? curLevel : curLevel - 1; }
    bool IsOpenShop() const {
        return openShopLevel == curLevel && curLevel >= 1 && state == EnumData::ArenaState::Open;
    }
};
class UserArenas : public Records<UserArena> {
public:
    UserArenas() : Records("userArenas") {}

    // The latest run that isn't over, and the player's level and group in it.
    Pointer GetCurrentArenaInfo() const;
    std::shared_ptr<struct UserArenaLevel> GetCurrentArenaLevel() const;
    std::shared_ptr<struct UserArenaUnitGroup> GetCurrentUnitGroup() const;
};

struct UserArenaLevel {
    std::uint64_t srl = 0, uid = 0;
    int level = 0;    // 0 before the first battle
    int stageId = 0;  // ArenaStages id
    std::vector<ArenaUnitEntry> npcGroup;
    bool clear = false;
    std::array<bool, 3> missions{};  // whether each of the stage's missions is complete
    // The supplies that the player may choose, and has chosen; null: none.
    json::value supplyList, decideList;
    int battleCnt = 0, refreshCnt = 0;

    void Read(const JsonObject& json);
    int stamp() const { return static_cast<int>(std::ranges::count(missions, true)); }
    const ArenaLevel* GetPd() const;
    const ArenaStage* GetStagePd() const;
    const ArenaNPCFormation* GetNpcFormationPd() const;
};
class UserArenaLevels : public Records<UserArenaLevel, int> {
public:
    UserArenaLevels() : Records("userArenaLevels", "level") {}
    static int maxLevel();
};

// The player's results in an arena scenario.
struct UserArenaScenario {
    std::uint64_t srl = 0, uid = 0;
    int scenarioId = 0;  // ArenaScenarios id
    bool purchased = false;
    int tryCnt = 0, winCnt = 0, clearCnt = 0, perfectCnt = 0;
    int bestLevel = 0, bestStamp = 0;

    void Read(const JsonObject& json);
};
class UserArenaScenarios : public Records<UserArenaScenario, int> {
public:
    UserArenaScenarios() : Records("userArenaScenarios", "scenario_id") {}
};

// The result of an earlier run.
struct UserArenaRecord {
    std::uint64_t srl = 0, uid = 0;
    int clearLevel = 0, stamp = 0;
    std::vector<ArenaUnitEntry> unitGroup;
    DateTime battleDate;
    bool isLock = false;  // the player keeps the record

    void Read(const JsonObject& json);
};
class UserArenaRecords : public Records<UserArenaRecord> {
public:
    UserArenaRecords() : Records("userArenaRecords") {}
};

struct UserArenaShopItem {
    std::uint64_t srl = 0, uid = 0;
    int index = 0;  // the place in the shop
    EnumData::ArenaPresetType saleType = EnumData::ArenaPresetType::Preset;
    int saleId = 0;             // ArenaPresets id, or ArenaGetBonuses id
    ArenaUnitEntry saleDetail;  // the hero on sale; empty for a bonus
    int cost = 0;               // in coins of the run
    bool purchased = false;

    void Read(const JsonObject& json);
};
class UserArenaShopItems : public Records<UserArenaShopItem, int> {
public:
    UserArenaShopItems() : Records("userArenaShopItems", "shop_index") {}
};
