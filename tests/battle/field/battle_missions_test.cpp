/*
 * Plays small battles with three missions each and checks which ones count as achieved after every
 * step. The fixture fills the tables, picks the scenario and initializes the BattleMissions
 * singleton; the tests then report turns, deaths or the state of the troop, and read the result as
 * a string with one character per mission. Missions, current turn and history are shared globals,
 * so the order of the reports matters.
 */
#include "battle/field/battle_missions.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "data/tables/missions.h"
#include "support/sample_battle.h"

using Type = BattleMission::Type;
using Zorvik::UnitSide;

namespace {

struct MissionBattle : SampleBattle {
    // Up to three missions, a row each: id, type, two heroes, force, count, turns.
    explicit MissionBattle(const std::string& missions)
        : SampleBattle(
              {}, {{"Scenarios", Sheet("id:int missionsId01:int missionsId02:int missionsId03:int\n1 1 2 3")},
                   {"Missions", Sheet("id:int mission:int unitId01:int unitId02:int forceType:int count:int "
                                      "limitTurn:int\n" +
                                      missions)}}) {
        // Set before InitMissions runs, because this scenario's row names missions 1, 2 and 3. The
        // rows passed in therefore need those ids.
        SceneDataPipe::instance().scenarioId = 1;
        this->missions.InitMissions();
    }
    // Empties the HP directly and reports the death itself, so only the mission logic is at work.
    // A null killer is a death credited to no one.
    static void Kill(UnitData& unit, const UnitData* killer = nullptr) {
        unit.userUnit().res().Set(EnumData::UnitResType::HP, 0);
        UnitData* const fallen[] = {&unit};
        BattleMissions::instance().UpdateKillMissions(fallen, killer);
    }
    // Failed and still open missions both show as '-', so tests that must tell them apart ask
    // GetMissionState.
    static std::string Stamps() {
        std::string stamps;
        for (const BattleMission& mission : BattleMissions::instance().missions())
            stamps += mission.IsSucceed() ? 'x' : '-';
        return stamps;
    }
    BattleMissions& missions = BattleMissions::instance();
};

}  // namespace

TEST(BattleMissions, WinInTime) {
    MissionBattle battle("1 0 0 0 0 0 3\n2 0 0 0 0 0 0\n3 14 0 0 0 0 0");
    const auto turn = [&](int number) {
        runningBattle.currentTurn = number;
        battle.missions.RecordMissionStatus(Type::Win, number);
    };
    turn(2);
    turn(3);
    // With a limit of 3, turn 2 leaves the mission open and turn 3 already fails it.
    EXPECT_EQ(battle.missions.missions()[0].GetMissionState(), EnumData::MISSION_STATUS::Fail);
    turn(2);  // the turn was undone
    EXPECT_EQ(battle.missions.missions()[0].GetMissionState(), EnumData::MISSION_STATUS::None);
    turn(3);
    // Passes -1 instead of a turn number. Mission 2, which has no limit, ends up achieved, while
    // mission 1 keeps its failure from turn 3.
    battle.missions.RecordMissionStatus(Type::Win, -1);
    battle.missions.UpdateNoConsumablesMission(nullptr);
    battle.missions.InitMissions();  // a screen that shows the missions does this
    EXPECT_EQ(battle.Stamps(), "-xx");
    EXPECT_EQ(battle.missions.GetVictoryGrade(), 2);
    // The missed mission sorts behind the achieved ones, although its id is the lowest.
    EXPECT_EQ(battle.missions.GetSortedMissions()[2]->row->id, 1);
}

TEST(BattleMissions, CountTheFallen) {
    // The missions: kill both heroes; kill the first one by the second one's hand; kill two enemies.
    MissionBattle battle("1 5 1 2 2 0 0\n2 6 2 1 2 0 0\n3 7 0 0 2 2 0");
    // The killer has hero id 2 and the victim id 1, matching the order of the two ids in mission
    // 2's row.
    UnitData& friendly = battle.Add("a", {0, 0}, UnitSide::OWN, 2);
    UnitData& first = battle.Add("b", {1, 0}, UnitSide::ENEMY, 1);
    UnitData& second = battle.Add("c", {2, 0}, UnitSide::ENEMY, 2);
    battle.Kill(first, &friendly);
    EXPECT_EQ(battle.Stamps(), "-x-");
    battle.Kill(second);
    EXPECT_EQ(battle.Stamps(), "xxx");

    // The records can be taken back, and do the same once they were read from a saved battle.
    auto& records = BattleRecorder::Manager::history.curTurn()->actions;
    OptimizedBinaryWriter writer;
    writer.Write(*records.back());
    const auto saved = OptimizedBinaryReader(writer.bytes()).Read<BattleRecorder::Action>();
    // Runs from newest to oldest, so that each record finds the state it left behind.
    for (auto record = records.rbegin(); record != records.rend(); ++record) (*record)->_Revert();
    EXPECT_EQ(battle.Stamps(), "---");
    saved->_Apply();
    // The second death completed missions 1 and 3, yet its last record brings back only the third
    // stamp.
    EXPECT_EQ(battle.Stamps(), "--x");
}

TEST(BattleMissions, SpareYourOwn) {
    // The missions: the first hero lives; all heroes live; all but one live.
    MissionBattle battle("1 9 1 0 0 0 0\n2 10 0 0 0 0 0\n3 11 0 0 0 2 0");
    UnitData& hero = battle.Add("a", {0, 0});
    UnitData& guard = battle.Add("b", {1, 0}, UnitSide::OWN, 2);
    // A unit hidden by an event is not taken for a fallen one.
    battle.Add("c", {2, 0}, UnitSide::OWN, 2).SetHiddenByEvent(true);
    battle.missions.UpdateSurviveMission();
    EXPECT_EQ(battle.Stamps(), "xxx");
    battle.Kill(guard);
    // The third mission has a count of 2: it bears one loss and fails at the second.
    EXPECT_EQ(battle.Stamps(), "x-x");
    battle.Kill(hero);
    EXPECT_EQ(battle.Stamps(), "---");
}

TEST(BattleMissions, JudgeTheTroop) {
    // The missions: two heroes at most; little cost; all enemies gone.
    MissionBattle battle("1 1 0 0 0 2 0\n2 16 0 0 0 40 0\n3 8 0 0 2 0 0");
    UnitData& unit = battle.Add("a", {0, 0}, UnitSide::OWN, 2);
    UnitData& enemy = battle.Add("b", {1, 0}, UnitSide::ENEMY);
    // Judges anew after each change to the troop, so a stamp can be lost as well as gained.
    const auto judge = [&] {
        battle.missions.InitMissions();
        for (const Type type : {Type::EntryCount, Type::LessCost, Type::KillAll})
            battle.missions.RecordMissionStatus(type);
        return battle.Stamps();
    };
    EXPECT_EQ(judge(), "xx-");
    enemy.isRetreatUnit = true;
    enemy.SetActive(false);
    EXPECT_EQ(judge(), "xx-") << "a unit that fled was not beaten";
    enemy.isRetreatUnit = false;
    EXPECT_EQ(judge(), "xxx");
    battle.Add("d", {1, 1}, UnitSide::OWN, 1);
    battle.Add("e", {1, 2}, UnitSide::OWN, 1);
    // Three own units exceed both the limit of two and the cost of 40, while the beaten enemy
    // still counts.
    EXPECT_EQ(judge(), "--x");
    (void)unit;
}
