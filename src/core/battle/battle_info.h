// Small records that go with a battle: which raid, world boss or instance it is about, and what the player
// can find in it.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/enums/shops.h"
#include "core/enums/sides.h"
#include "core/enums/units.h"
#include "core/int_vector2.h"

struct RewardInfo;

// The raid that the player has chosen; -1 before that.
struct RaidSelectInfo {
    int RaidType = -1, UseType = -1, Difficulty = -1;  // EnumData::RaidType, RaidUseType, RaidDifficulty
    std::uint64_t RaidId = 0;
};

struct WorldBossInfo {
    int WorldBossId = 0;   // WorldBosses id
    int BossUnitId = 0;    // Units id
    std::string yyyymmdd;  // its day, as the server names it
    int phase = 0;
    std::array<int, 5> randomPassives{};  // WorldBossPassives ids
    int GetRandomPassive(std::size_t index) const {
        return index < randomPassives.size() ? randomPassives[index] : 0;
    }
};

// Where in the lobby of instances the player was last; -1 for what isn't known. A page that the player hasn't
// been to since stays where it was.
struct LastInstanceInfo {
    EnumData::EventType Mode = EnumData::EventType::None;
    int CategoryId = -1;  // of a special instance, which belongs to a day …
    DayOfWeek Day{};
    int StateId = -1;  // … and of a normal one
    int InstanceId = -1;

    void SetNormalMode(int stateId, int instanceId) {
        Mode = EnumData::EventType::Normal;
        StateId = stateId;
        InstanceId = instanceId;
    }
    void SetSpecialMode(int categoryId, DayOfWeek day, int instanceId) {
        Mode = EnumData::EventType::Special;
        CategoryId = categoryId;
        Day = day;
        InstanceId = instanceId;
    }
    void SetLimitedMode(int instanceId) {
        Mode = EnumData::EventType::Limited;
        InstanceId = instanceId;
    }
};

// A place on the map at which a unit can begin.
struct SlotInfo {
    int bfIndex = 0;  // its place in the map's plan
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::OWN;
    IntVector2 spawnPos = {};
    Zorvik::UnitDirection spawnDirection = Zorvik::UnitDirection::back;
    EnumData::BattleOwnTeamDeckType optimalJob = EnumData::BattleOwnTeamDeckType::NONE;  // who fits best
    bool isHidden = false;                                                               // at first
    int groupNo = 0;                                                                     // its squad, from 0
    int friendNo = 0, cashedNo = 0;                                                      // of the script
    int formationIndex = 0;                                                       // against players …
    EnumData::PvpPositionType pvpPositionType = EnumData::PvpPositionType::NONE;  // … and its line
};

// A set of things of which the player can find one in the battle.
struct BattleReward {
    int setId = 0;
    std::shared_ptr<const std::vector<RewardInfo>> rewardInfo;  // shared by equal sets
    bool applyed = false;                                       // it was found
};
