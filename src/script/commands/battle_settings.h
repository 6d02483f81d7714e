// Commands that say what a battle is about. Screens ask for them before it begins (EventScenario::Find).
#pragma once

#include "core/enums/signs.h"
#include "script/commands/run_memory.h"
#include "script/event_scenario.h"
#include "script/target_info.h"

// A decision of the player's that must have been made like that.
struct SaveFlagInfo {
    int id = 0, value = 0;  // SaveFlags id
    PARAMETERS(id, value)
    bool Holds() const;
};
// A hero who counts as dead once that flag is set.
struct UnitSaveFlag {
    int id = 0, flag = 0;  // Units id, SaveFlags id
    PARAMETERS(id, flag)
};

// Whom the player must send, and who may not fight: Units ids.
struct DeckRule : EventCmdBase {
    std::vector<int> enableUnitID, disableUnitID;
    std::vector<UnitSaveFlag> unitSaveFlag;
    std::vector<SaveFlagInfo> saveFlagInfo;
    bool isMet = true;  // all these decisions were made when the script was loaded

    void ImportXmlData(const ScriptElement& script) override;
    void Extract(const std::vector<int>& forced) const;  // into SceneDataPipe
};
struct EventCmd0x06 final : DeckRule {
    COMMAND(EventCmd0x06, 601, "BattleDeckSet", forceEnableZorvik, enableUnitID, disableUnitID, unitSaveFlag,
            saveFlagInfo)
    bool forceEnableZorvik = false;  // the lead hero too
    std::vector<int> ForcedUnits() const;
};
struct EventCmd0x4A final : DeckRule {
    COMMAND(EventCmd0x4A, 604, "BattleDeckSetBattle", enableUnitID, disableUnitID, unitSaveFlag, saveFlagInfo)
    void Do() override;
};

// Who leads, and what the fall of a leader means.
struct EventCmd0x45 final : RecordedCmd {
    COMMAND(EventCmd0x45, 607, "BattleInfo", flag_1, flag_2, grade, valor_1, enemyUnitID, valor_2, myUnitID,
            weather)
    bool flag_1 = false, flag_2 = false;
    int grade = 0;
    int valor_1 = 0, enemyUnitID = 0;  // the enemy's
    int valor_2 = 0, myUnitID = 0;     // the player's
    int weather = 0;
    void _Apply() override;
};

// How it is won and lost.
struct EventCmd0x19 final : RecordedCmd {
    COMMAND(EventCmd0x19, 611, "VictoryCondition", victoryString, loseString, autoWin, autoLose)
    bool CanBeDisabled() const override { return false; }
    std::string victoryString, loseString;   // keys of Localization
    bool autoWin = false, autoLose = false;  // nothing else is said of it

    engine::Routine Run() override;
    engine::Routine Skip() override { return RecordedCmd::Run(); }
    void _Apply() override;
    void _Revert() override;
    std::string BuildWinCondition() const;
    std::string BuildLoseCondition() const;

private:
    RunMemory<std::pair<std::string, std::string>> m_before;  // how it was won and lost
};

// Whoever comes into a match that goes on sees it once he has caught up: nothing holds him up before.
bool CatchesUpWithMatch();

// Two who challenge each other when they meet.
struct EventCmd0x68 final : EventCmdBase {
    COMMAND(EventCmd0x68, 401, "DualUnitPortrait", targetUnitInfo1, targetUnitInfo2, group1, group2)
    TargetInfo targetUnitInfo1, targetUnitInfo2;  // the player's, and the enemy
    int group1 = 0, group2 = 0;                   // their kingdoms
    engine::Routine Run() override;
    engine::Routine Skip() override;  // counts as fought

private:
    void Record() const;
};

// What a unit wears.
struct EventCmd0x48 final : RecordedCmd {
    COMMAND(EventCmd0x48, 610, "ItemEnemyEquip", weaponItem, weaponLevel, instrumentItem, instrumentLevel,
            extraItem, unitID, targetUnitInfo)
    int weaponItem = 0, weaponLevel = 0;  // Items id; level 0: as suits the unit's
    int instrumentItem = 0, instrumentLevel = 0;
    int extraItem = 0;
    int unitID = 0;  // or else:
    TargetInfo targetUnitInfo;
    void _Apply() override;
};
