// Counts events towards missions and achievements, and sends the counts to the server when no event has come
// for a second. A feature reports an event with one of these functions, and then calls CheckMissions:
//
//     CommonMissionsDistribution::Count(EnumData::CommonMissionCheckType::VICTORY_RAID, raidId);
//     CommonMissionsDistribution::CheckMissions();
//
// Events that only achievements or only missions count go to UserAchievements or UserCommonMissions.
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

// Something that the player's units have done in a battle: a blow, a skill, a used item.
struct BattleDeed {
    EnumData::AchievementCheckType what;
    bool isForMissions;  // else only achievements know it
    bool operator==(const BattleDeed&) const = default;
};

class CommonMissionsDistribution : public Singleton<CommonMissionsDistribution> {
public:
    // Counts an event towards both missions and achievements; for the parameters see
    // UserCommonMissions::OnUpdateCommonMission.
    static void Count(EnumData::CommonMissionCheckType what, int about = 0, int amount = 1,
                      bool isOverwrite = false);
    // Has the counts sent soon. Call it after every event; it is cheap.
    static void CheckMissions();

    // Call this when the player has taken a mission's reward: other missions may ask for that.
    static void CheckCommonMissionComplete(int missionId);

    // ---- Events of the player. Calls with another player's uid count nothing

    static void CheckGoods(std::uint64_t uid, int before, int now, EnumData::GoodsType type);
    static void CheckUserLevelUp(std::uint64_t uid, int level);
    static void CheckItem(const std::vector<GainedItem>& items);
    static void CheckSaveFlag();  // call this when the player's save flags have changed

    // ---- Events of heroes, and of lineages in which every hero has reached something

    // unitIds: the Units ids of the heroes in the reply that brought some; gained: how many are new
    static void CheckGetUnit(const std::vector<int>& unitIds, int gained = 1);
    static void CheckUnitUpgrade(int levels);  // the levels that a hero has gained
    static void CheckUnitMIssions();  // call this when a hero's level, class or reinforcement has grown
    static void CheckUnitTraining(int trainedPoints);
    static void CheckUnitPassive();

    // ---- Defeated units and deeds. They count at the end of the battle, unless they are undone before

    static void ApplyUnitDefeatInfo(const DefeatedUnit& unit);
    static void RevertUnitDefeatInfo(const DefeatedUnit& unit);
    static void ApplyDeed(const BattleDeed& deed);
    static void RevertDeed(const BattleDeed& deed);
    static void ClearDefeatUnits();  // forgets the deeds, too
    static void CheckDefeatUnits();  // counts both

    // ---- Login: what the player has reached already counts towards new missions

    static void CheckAllCommonMissionsAndAchievements();

    void OnUpdate() override;

private:
    static void CheckWhatIsReached();

    struct Kind;
    static const Kind kinds[2];  // for missions and for achievements
    struct Upload {
        double lastReport = 0;  // in real time; 0: nothing is to be sent
        bool isOnItsWay = false;
    };

    void CheckGrownLineages();
    engine::Routine Send(std::size_t kind);

    std::array<Upload, 2> m_uploads;
    // Missions whose counts the server has answered since the login. CheckWhatIsReached leaves them out, so
    // that refused ones aren't sent again and again.
    std::set<int> m_answered;
    bool m_hasGrownHeroes = false;  // heroes have grown since the last look at the lineages
    std::vector<DefeatedUnit> m_defeatUnits;
    std::vector<BattleDeed> m_deeds;
};
