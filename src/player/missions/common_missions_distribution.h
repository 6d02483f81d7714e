// Counts what happens to the player towards missions and achievements, and sends it to the server once
// nothing more has come for a second. A feature reports an event with one of these, and then calls
// CheckMissions:
//
//     CommonMissionsDistribution::Count(EnumData::CommonMissionCheckType::VICTORY_RAID, raidId);
//     CommonMissionsDistribution::CheckMissions();
//
// What only achievements or only missions know goes to UserAchievements or UserCommonMissions.
#pragma once

#include <array>
#include <set>
#include <vector>

#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "core/enums/sides.h"
#include "core/singleton.h"

struct CommonMission;
struct Item;

struct GainedItem {
    const Item* itemInfo;
    int count;
};

struct DefeatedUnit {
    Zorvik::UnitSide side;
    int unitId;  // Units id
    int jobType, cost;
    bool isGeneral;
    bool operator==(const DefeatedUnit&) const = default;
};

class CommonMissionsDistribution : public Singleton<CommonMissionsDistribution> {
public:
    // Towards missions and achievements both: see UserCommonMissions::OnUpdateCommonMission.
    static void Count(EnumData::CommonMissionCheckType what, int about = 0, int amount = 1,
                      bool isOverwrite = false);
    // What has been counted is to be sent. Cheap enough to be called after every event.
    static void CheckMissions();

    // The reward of a mission was taken, which other missions may ask for.
    static void CheckCommonMissionComplete(int missionId);

    // ---- The player. Of other players these count nothing.

    static void CheckGoods(std::uint64_t uid, int before, int now, EnumData::GoodsType type);
    static void CheckUserLevelUp(std::uint64_t uid, int level);
    static void CheckItem(const std::vector<GainedItem>& items);

    // ---- Heroes, and lineages of whom every one has reached something

    static void CheckGetUnit(const std::vector<int>& unitIds);  // those who have joined: Units ids
    static void CheckUnitUpgrade(int levels);                   // that a hero has gained
    static void CheckUnitMIssions();  // a hero has grown: level, class or reinforcement
    static void CheckUnitTraining(int trainedPoints);
    static void CheckUnitPassive();

    // ---- Those who fall in a battle count at its end; when the blow is undone, they haven't fallen.

    static void ApplyUnitDefeatInfo(const DefeatedUnit& unit);
    static void RevertUnitDefeatInfo(const DefeatedUnit& unit);
    static void ClearDefeatUnits();
    static void CheckDefeatUnits();

    // ---- After a login: what the player has already reached counts towards missions that are new since.

    static void CheckAllCommonMissionsAndAchievements();

    void OnUpdate() override;

private:
    static void CheckWhatIsReached();

    struct Kind;
    static const Kind kinds[2];  // missions and achievements
    struct Upload {
        double lastReport = 0;  // real time; 0: nothing is to be sent
        bool isOnItsWay = false;
    };

    void CheckGrownLineages();
    engine::Routine Send(std::size_t kind);

    std::array<Upload, 2> m_uploads;
    // Missions that the server has answered since the login. What it doesn't take isn't found reached again.
    std::set<int> m_answered;
    bool m_hasGrownHeroes = false;  // since the lineages were looked through
    std::vector<DefeatedUnit> m_defeatUnits;
};
