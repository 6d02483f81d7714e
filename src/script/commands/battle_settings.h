// Commands that say what a battle is about. Screens read them before the battle begins (EventScenario::Find).
#pragma once

#include "script/commands/run_memory.h"
#include "script/event_scenario.h"
#include "script/target_info.h"

// A save flag that must have this value: the player has made that decision.
struct SaveFlagInfo {
    int id = 0, value = 0;  // SaveFlags id
    PARAMETERS(id, value)
    bool Holds() const;
};
// A hero who counts as dead once the flag is set.
struct UnitSaveFlag {
    int id = 0, flag = 0;  // Units id, SaveFlags id
    PARAMETERS(id, flag)
};

// The heroes whom the player must send into battle, and those who may not fight (Units ids).
struct DeckRule : EventCmdBase {
    std::vector<int> enableUnitID, disableUnitID;
    std::vector<UnitSaveFlag> unitSaveFlag;
    std::vector<SaveFlagInfo> saveFlagInfo;
    bool isMet = true;  // whether all of saveFlagInfo held when the script was loaded

    void ImportXmlData(const ScriptElement& script) override;
    void Extract(const std::vector<int>& forced) const;  // writes the rule into SceneDataPipe
};
struct EventCmd0x06 final : DeckRule {
    COMMAND(EventCmd0x06, 601, "BattleDeckSet", forceEnableZorvik, enableUnitID, disableUnitID, unitSaveFlag,
            saveFlagInfo)
    bool forceEnableZorvik = false;  // the lead hero must fight, too
    std::vector<int> ForcedUnits() const;
};
struct EventCmd0x4A final : DeckRule {
    COMMAND(EventCmd0x4A, 604, "BattleDeckSetBattle", enableUnitID, disableUnitID, unitSaveFlag, saveFlagInfo)
    void Do() override;
};

// The leaders of both sides, and whether the fall of one decides the battle.
struct EventCmd0x45 final : RecordedCmd {
    COMMAND(EventCmd0x45, 607, "BattleInfo", flag_1, flag_2, grade, valor_1, enemyUnitID, valor_2, myUnitID,
            weather)
    bool flag_1 = false, flag_2 = false;
    int grade = 0;
    int valor_1 = 0, enemyUnitID = 0;  // the enemy's leader
    int valor_2 = 0, myUnitID = 0;     // the player's leader
    int weather = 0;
    void _Apply() override;
};

// The conditions of victory and defeat.
struct EventCmd0x19 final : RecordedCmd {
    COMMAND(EventCmd0x19, 611, "VictoryCondition", victoryString, loseString, autoWin, autoLose)
    bool CanBeDisabled() const override { return false; }
    std::string victoryString, loseString;   // keys of Localization
    bool autoWin = false, autoLose = false;  // the string above says all: no usual conditions are added

    engine::Routine Run() override;
    engine::Routine Skip() override { return RecordedCmd::Run(); }
    void _Apply() override;
    void _Revert() override;
    std::string BuildWinCondition() const;
    std::string BuildLoseCondition() const;

private:
    RunMemory<std::pair<std::string, std::string>> m_before;  // the conditions before each run
};

// Whether this player is still catching up with a running match: commands then show nothing that takes time.
bool CatchesUpWithMatch();

// A duel between one of the player's units and an enemy.
struct EventCmd0x68 final : EventCmdBase {
    COMMAND(EventCmd0x68, 401, "DualUnitPortrait", targetUnitInfo1, targetUnitInfo2, group1, group2)
    TargetInfo targetUnitInfo1, targetUnitInfo2;  // the player's unit, and the enemy
    int group1 = 0, group2 = 0;                   // the kingdoms of the two units
    engine::Routine Run() override;
    engine::Routine Skip() override;  // a skipped duel counts as fought

private:
    void Record() const;
};
using DuelOfUnitsCmd = EventCmd0x68;

// The equipment of a unit.
struct EventCmd0x48 final : RecordedCmd {
    COMMAND(EventCmd0x48, 610, "ItemEnemyEquip", weaponItem, weaponLevel, instrumentItem, instrumentLevel,
            extraItem, unitID, targetUnitInfo)
    int weaponItem = 0, weaponLevel = 0;  // Items id; level 0: the level that suits the unit's
    int instrumentItem = 0, instrumentLevel = 0;
    int extraItem = 0;
    int unitID = 0;  // 0: targetUnitInfo says which unit
    TargetInfo targetUnitInfo;
    void _Apply() override;
};
using EquipmentCmd = EventCmd0x48;
