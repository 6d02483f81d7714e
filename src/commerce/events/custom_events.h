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

// For whom an event is. What isn't told lets everybody in.
struct EventFilter {
    int rankMin = -1, rankMax = -1;  // the lord's level
    DateTime createDate;             // of accounts, at the earliest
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
    int checkVal1 = 0, checkVal2 = 0;  // by type
    std::vector<RewardInfo> rewards;

    void Read(const JsonObject& json);
    bool IsOf(Type type) const { return typeId == ToInt(type); }
    bool isWorldUnit() const { return IsOf(Type::Contribution) && checkVal1 == 1; }  // what all do together
};

// How far the player is with one.
struct CustomEventUser {
    std::uint64_t eventUnitId = 0;
    int recordValue = 0;
    std::vector<std::uint64_t> rewardSrl;  // the rewards on its way that were taken
    DateTime rewardDate;                   // when its own was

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

// The player's board: a bit for each open cell, row by row, and three more for the special ones.
struct BingoEventUser {
    std::uint64_t eventIngameId = 0;
    int bingoBoard = 0, bingoPoint = 0, bingoLine = 0;

    void Read(const JsonObject& json);

    static constexpr int width = 5, cells = 25, specialCells = 3;
    static std::vector<int> LinesThrough(int cell);  // as the bits of their cells
    static bool IsInLine(int board, int cell);       // that is complete
};

// All that the server tells at once. What it says after a reward was taken is merged into it.
struct CustomEvents {
    template <class Record>
    using Collection = Records<Record>;

    Collection<CustomEventIngame> ingames{"eventIngames", "id"};
    Collection<CustomEventUnit> units{"eventUnits", "id"};
    Collection<CustomEventUser> users{"eventUsers", "event_unit_id"};
    Collection<CustomEventReward> rewards{"eventRewards", "srl"};
    Collection<CustomEventRewardLog> rewardLogs{"eventRewardLogs", "event_reward_srl"};
    Collection<BingoEventUser> bingoUsers{"eventBingoUsers", "event_ingame_id"};
    std::map<std::uint64_t, int> worldRecordValues;  // what all players have done together, by unit

    void Deserialize(const JsonObject& packet);

    // In their order.
    std::vector<const CustomEventIngame*> GetEvents() const;  // that the player may see
    std::vector<const CustomEventUnit*> GetEventUnits(std::uint64_t eventId) const;
    std::vector<const CustomEventReward*> GetRewards(std::uint64_t unitId) const;
    const CustomEventUnit* FindUnit(std::uint64_t eventId, CustomEventUnit::Type type) const;

    int ValueOf(const CustomEventUnit& unit) const;
    bool isClear(const CustomEventUnit& unit) const;
    bool canGetReward(const CustomEventUnit& unit) const;
    bool isClear(const CustomEventReward& reward) const;
    bool canGetReward(const CustomEventReward& reward) const;
    struct State {
        bool isNew = false, isClear = false;  // something waits; nothing is left
    };
    State CheckEventState(const CustomEventIngame& event) const;
};
