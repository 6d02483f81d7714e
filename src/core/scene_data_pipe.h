// Carries the settings of the coming battle into its scene, and the outcome back out.
#pragma once

#include <unordered_set>

#include "core/dictionary.h"
#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "core/enums/sides.h"
#include "core/enums/world.h"
#include "core/json.h"
#include "core/singleton.h"
#include "engine/callback.h"

class OptimizedBinaryReader;
class OptimizedBinaryWriter;
class UserTown;

// The raid that the player has chosen; -1 before that.
struct RaidSelectInfo {
    int RaidType = -1, UseType = -1, Difficulty = -1;  // EnumData::RaidType, RaidUseType, RaidDifficulty
    std::uint64_t RaidId = 0;
};

class SceneDataPipe : public Singleton<SceneDataPipe> {
public:
    EnumData::BattleMode battleMode() const { return m_battleMode; }
    void SetBattleMode(EnumData::BattleMode mode);
    engine::Event<> OnBattleModeChanged;
    bool isScenarioMode() const { return m_battleMode == EnumData::BattleMode::Scenario; }
    bool isMultiplayMode() const;

    std::shared_ptr<UserTown> opponentTown;  // as the opponent's data tells of it; none when that has no town
    // After that data has come: the town that the world map is about, or else one that is the opponent's.
    void SetOpponentTown();

    int battlemapID = 0;
    int tutorialId = 0;    // the step that is played (TutorialFlows)
    int storybookId = 0;   // Storybooks id
    int scenarioId = 0;    // Scenarios id
    int arenaStageId = 0;  // ArenaStages id
    RaidSelectInfo raidSelectInfo;
    // Incidents that the game plays one after the other, or again and again.
    EnumData::AutoInstanceType autoInstanceProcessType = EnumData::AutoInstanceType::Normal;
    bool isSequentialInstanceMode() const {
        return m_battleMode == EnumData::BattleMode::Instance &&
               autoInstanceProcessType == EnumData::AutoInstanceType::Sequential;
    }
    EnumData::ScenarioModeLevel scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    bool isScenarioClassicMode() const {
        return isScenarioMode() && scenarioModeLevel == EnumData::ScenarioModeLevel::Classic;
    }
    bool isScenarioHardMode() const {
        return isScenarioMode() && scenarioModeLevel == EnumData::ScenarioModeLevel::Hard;
    }
    bool isLoadedBattle = false;  // one that was left goes on
    // The average level of those whom the player sends, by which the computer's units are as strong as they
    // are.
    int deckLevelAvg = 0;

    // Whom the player sends, by their places on the map.
    struct UnitPickInfo {
        std::uint64_t srl = 0;
        int unitID = 0;
        bool forceOrManual = false;
        int order = 0;  // -1 when none is given
    };
    Dictionary<int, UnitPickInfo> pickedUnitSrls;
    std::string GetPickedUnitSrlsString() const;  // whom the player has sent, for requests

    // ---- A battle that is kept on the device, so that it can be left and gone on with

    bool isBattleSave() const;          // such a one is being played …
    std::uint64_t battleSrl = 0;        // its serial on the server
    std::string exceptionWhileLoading;  // why it can't go on; empty when nothing was wrong
    json::value myData;                 // the player's data as the login has told it, until it goes on
    // All that it was begun with, for its header.
    void WriteInvariants(OptimizedBinaryWriter& writer) const;
    bool ReadInvariants(OptimizedBinaryReader& reader);
    static std::string ReadSavedAuthId(OptimizedBinaryReader& reader);  // whose it is

    // The level at which all heroes fight, in the arena and the classic scenario; 0: each at its own.
    int defaultUnitCustomLevel = 0;
    bool isUsingUnitCustomLevel() const {
        return defaultUnitCustomLevel != 0 &&
               (isScenarioClassicMode() || m_battleMode == EnumData::BattleMode::Arena);
    }

    // What the classic scenario shuts off: research, and kinds of treasures and all runes of some sides.
    std::unordered_set<int> techIDsToRestrict;
    std::unordered_set<EnumData::TreasureType> treasureFilterTypeRestriction;
    std::unordered_set<Zorvik::UnitSide> treasureFilterUnitSideRestriction, runeFilterUnitSideRestriction;
    bool CanUseTech(int techId) const;
    bool CanUseTreasure(EnumData::TreasureType treasureType, Zorvik::UnitSide unitSide) const;
    bool CanUseRune(Zorvik::UnitSide unitSide) const;

    // The outcome.
    int highestDamage = 0;  // that the player has dealt at once

private:
    EnumData::BattleMode m_battleMode = EnumData::BattleMode::Scenario;
};
