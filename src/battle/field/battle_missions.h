// Missions of a story battle or an instance beside the victory, with a stamp for each: to win in time, to
// spare a unit, to do without treasures. Code that breaks or fulfils a mission calls RecordMissionStatus.
#pragma once

#include <memory>

#include "core/battle/record_stream.h"
#include "core/enums/battle.h"
#include "core/enums/missions.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

struct Item;
struct Mission;
class UnitData;
class UserUnit;

struct BattleMissionState final : IWritable {
    BattleMissionState() = default;
    std::array<bool, 3> unit{};  // for each hero that the mission names: whether what is asked holds
    int count = 0;
    bool success = false, fail = false;
    RECORD(BattleMissionState, 42, unit[0], unit[1], unit[2], count, success, fail)

    bool operator==(const BattleMissionState& other) const {
        return std::tie(unit, count, success, fail) ==
               std::tie(other.unit, other.count, other.success, other.fail);
    }
};

struct BattleMission {
    using Type = EnumData::BattleMissionType;

    explicit BattleMission(const Mission& row);

    const Mission* row;
    BattleMissionState state;

    Type missionType() const;
    bool IsSucceed() const;  // missions about survival hold until they fail
    EnumData::MISSION_STATUS GetMissionState() const;
    // Whether the troop is one that the mission asks for; none for missions that the battle decides.
    static std::optional<bool> IsKeptBy(std::span<const UserUnit* const> troop, const Mission& row);
};

class BattleMissions : public SceneSingleton<BattleMissions> {
public:
    using Type = BattleMission::Type;

    void OnCreated() override { InitMissions(); }
    // Missions start anew when they differ from those before. A battle without missions keeps the old ones.
    void InitMissions();
    const std::vector<BattleMission>& missions() const { return m_missions; }
    // The mission that the player's guild has for this very scenario, if any.
    const BattleMission* mission4th() const { return m_mission4th ? &*m_mission4th : nullptr; }
    BattleMission* operator[](int missionId);

    // Tells the missions of a type that something has happened; Judge shows what each type expects as
    // arguments. Changes can be undone.
    void RecordMissionStatus(Type type, int arg1 = 0, int arg2 = 0);
    void UpdateKillMissions(std::span<UnitData* const> targets, const UnitData* attacker);
    void UpdateSurviveMission();
    void UpdateKillAllMission();
    // item: the one that was used; none: the battle is over
    void UpdateNoConsumablesMission(const Item* item);
    bool WouldFailByConsumables() const;    // whether a mission that can still be achieved forbids items
    engine::Event<> OnMissionStateChecked;  // raised after RecordMissionStatus and UpdateNoConsumablesMission

    std::vector<const BattleMission*> GetSortedMissions() const;  // achieved missions come first
    int GetVictoryGrade() const;                                  // how many missions are achieved

private:
    static void Judge(BattleMission& mission, int arg1, int arg2);
    engine::Routine SetMission4th(const Mission* row);  // while a saved battle is done again, it waits

    std::vector<int> m_ids;  // Missions ids, as the battle names them
    std::vector<BattleMission> m_missions;
    std::optional<BattleMission> m_mission4th;
};
