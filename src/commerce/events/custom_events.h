// Events that the server makes up while the game runs: what there is to do, how far the player is, and what
// it brings.
#pragma once

#include "core/enum.h"
#include "player/goods/reward_info.h"
#include "player/records.h"

namespace EnumData {

ENUM(CustomEventIngameType, Normal, World, Bingo)
ENUM(CustomEventUnitType, None, Attend, Victory, Clear, Levelup, Promotion, Spend, Rank, Scenario, Enhance,
     Dependent, TreasureCompose, Contribution, Ranking, BingoOpen, BingoComplete, Total)
ENUM(RewardConditionType, None, PointOver, RankNumberRange, RankPercentRange)

}  // namespace EnumData

// The players for whom an event is. A condition that isn't told lets everybody in.
struct EventFilter {
    int rankMin = -1, rankMax = -1;  // levels of the lord
    DateTime createDate;             // the earliest day on which accounts may have been created
    int platformCode = -1;

    void Read(const JsonObject& json);
    bool Check() const;
};

struct CustomEventIngame {
    using Type = EnumData::CustomEventIngameType;

    std::uint64_t id = 0;
    int orderId = 0;
    int type = 0;  // a Type, or one that this client doesn't know
    std::string title, description, imagePath;
    DateTime startDate, endDate;  // by the clock of the game's zone
    EventFilter filter;

    void Read(const JsonObject& json);
    bool IsActivated() const;
};

// Something to do in an event.
struct CustomEventUnit {
    using Type = EnumData::CustomEventUnitType;

    std::uint64_t id = 0, eventId = 0;
    int orderId = 0, typeId = 0, goal = 0;
    std::string description, description2;
    int checkVal1 = 0, checkVal2 = 0;  // values whose meaning depends on the type
    std::vector<RewardInfo> rewards;

    void Read(const JsonObject& json);
    bool IsOf(Type type) const { return typeId == ToInt(type); }
    // all players work on it together
    bool isWorldUnit() const { return IsOf(Type::Contribution) && checkVal1 == 1; }
};

// How far the player is with a unit.
struct CustomEventUser {
    std::uint64_t eventUnitId = 0;
    int recordValue = 0;
    std::vector<std::uint64_t> rewardSrl;  // serials of the unit's rewards that were taken
    DateTime rewardDate;

    void Read(const JsonObject& json);
};

// A reward on the way of a unit, or for a rank.
struct CustomEventReward {
    std::uint64_t srl = 0, eventUnitId = 0;
    int orderId = 0, conditionType = 0;
    std::string description;
    std::int64_t goalMin = 0, goalMax = 0;
    std::vector<RewardInfo> rewards;

    void Read(const JsonObject& json);
    bool CanBeGivenFor(std::int64_t value) const;
};

struct CustomEventRewardLog {
    std::uint64_t eventRewardSrl = 0;
    void Read(const JsonObject& json) { json.Read("event_reward_srl", eventRewardSrl); }
};

// The player's bingo board has a bit for each open cell, row by row, and three more for the special ones.
struct BingoEventUser {
    std::uint64_t eventIngameId = 0;
    int bingoBoard = 0, bingoPoint = 0, bingoLine = 0;

    void Read(const JsonObject& json);

    static constexpr int width = 5, cells = 25, specialCells = 3;
    bool HasClosedSigns() const { return bingoLine <= 12; }
    static std::vector<int> LinesThrough(int cell);  // each line is the bits of its cells
    static bool IsInLine(int board, int cell);       // whether a complete line goes through the cell
};

// All that the server tells of events. What it answers after a reward was taken is merged in.
struct CustomEvents {
    template <class Record>
    using Collection = Records<Record>;

    Collection<CustomEventIngame> ingames{"eventIngames", "id"};
    Collection<CustomEventUnit> units{"eventUnits", "id"};
    Collection<CustomEventUser> users{"eventUsers", "event_unit_id"};
    Collection<CustomEventReward> rewards{"eventRewards", "srl"};
    Collection<CustomEventRewardLog> rewardLogs{"eventRewardLogs", "event_reward_srl"};
    Collection<BingoEventUser> bingoUsers{"eventBingoUsers", "event_ingame_id"};
    std::map<std::uint64_t, int> worldRecordValues;  // the progress of all players together, by unit

    void Deserialize(const JsonObject& packet);

    // The lists have the order that the server wants.
    std::vector<const CustomEventIngame*> GetEvents() const;  // only events that the player may see
    std::vector<const CustomEventUnit*> GetEventUnits(std::uint64_t eventId) const;
    std::vector<const CustomEventReward*> GetRewards(std::uint64_t unitId) const;
    const CustomEventUnit* FindUnit(std::uint64_t eventId, CustomEventUnit::Type type) const;

    int ValueOf(const CustomEventUnit& unit) const;
    bool isClear(const CustomEventUnit& unit) const;
    bool canGetReward(const CustomEventUnit& unit) const;
    bool isClear(const CustomEventReward& reward) const;
    bool canGetReward(const CustomEventReward& reward) const;
    bool CanOpenBingo(const CustomEventIngame& event) const;  // the player can pay for one more sign
    struct State {
        // isNew: a reward waits, or a sign can be opened; isClear: all rewards were taken
        bool isNew = false, isClear = false;
    };
    State CheckEventState(const CustomEventIngame& event) const;
};
