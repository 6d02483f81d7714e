// Small records that go with a battle: its raid, world boss or instance, and the rewards that the player can
// find.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "core/client_const.h"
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
    bool operator==(const RaidSelectInfo&) const = default;
};

struct WorldBossInfo {
    int WorldBossId = 0;   // WorldBosses id
    int BossUnitId = 0;    // Units id
    std::string yyyymmdd;  // the season's day, as the server names it
    int phase = 0;
    std::array<int, ClientConst::MaxRandomPassiveCount> randomPassives{};  // WorldBossPassives ids
    int GetRandomPassive(std::size_t index) const {
        return index < randomPassives.size() ? randomPassives[index] : 0;
    }
    bool operator==(const WorldBossInfo&) const = default;
};

// The player's last place in the lobby of instances; -1 for what isn't known.
struct LastInstanceInfo {
    EnumData::EventType Mode = EnumData::EventType::None;
    int CategoryId = -1;  // for a special instance, with its day
    DayOfWeek Day{};
    int StateId = -1;  // for a normal instance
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
    int bfIndex = 0;  // the slot's number in the map's script
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::OWN;
    IntVector2 spawnPos = {};
    Zorvik::UnitDirection spawnDirection = Zorvik::UnitDirection::back;
    // the kind of hero who fits best
    EnumData::BattleOwnTeamDeckType optimalJob = EnumData::BattleOwnTeamDeckType::NONE;
    bool isHidden = false;           // hidden at the battle's start
    int groupNo = 0;                 // the slot's squad, from 0
    int friendNo = 0, cashedNo = 0;  // numbers of the script
    int formationIndex = 0;          // the place in the formation, against players
    // the formation's line, against players
    EnumData::PvpPositionType pvpPositionType = EnumData::PvpPositionType::NONE;
    bool operator==(const SlotInfo&) const = default;
};

// A set of rewards of which the player can find one in the battle.
struct BattleReward {
    int setId = 0;
    std::shared_ptr<const std::vector<RewardInfo>> rewardInfo;  // shared by equal sets
    bool applyed = false;                                       // the reward was found
    bool operator==(const BattleReward&) const = default;
};
