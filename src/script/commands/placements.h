// Commands that put units on the map. Screens ask for them before a battle begins (EventScenario::Find).
#pragma once

#include "core/enums/units.h"
#include "core/enums/world.h"
#include "script/commands/run_memory.h"
#include "script/event_cmd_base.h"
#include "script/target_info.h"

class UserData;
class UserUnit;

struct UnitInfo {
    int unitID = 0;  // Units id
    std::string nickName;
    PARAMETERS(unitID, nickName)
};

// Several placements of the same kind in a row happen in one frame.
struct PlacementCmd : RecordedCmd {
    engine::Routine Run() override;
    void _Apply() override;
    bool _ApplyOnLoading() override {
        _Apply();
        return true;
    }
    void _Revert() override;

protected:
    virtual UnitData* Place() { return nullptr; }  // none when no unit comes
    virtual std::vector<UnitData*> PlaceAll() { return {Place()}; }

private:
    std::vector<std::vector<UnitData*>> m_placed, m_takenBack;  // the units of each run
};

// A hero whom the player sends into battle, by the place in the deck.
struct EventCmd0x4B final : PlacementCmd {
    COMMAND(EventCmd0x4B, 602, "BattleOurDeck", bfIndex, direction, position, hide, groupNo, friendNo, cashNo,
            optimalJob, formationIndex, pvpPositionType)
    int bfIndex = 0;
    Zorvik::UnitDirection direction = {};
    IntVector2 position;
    bool hide = false;
    int groupNo = 0, friendNo = 0, cashNo = 0;
    EnumData::BattleOwnTeamDeckType optimalJob = {};
    int formationIndex = 0;
    EnumData::PvpPositionType pvpPositionType = {};

    void _Apply() override;
    void _Revert() override;

protected:
    UnitData* Place() override;

private:
    UnitData* FindDeployed() const;

    // The state of a hero who stood on the map already, and was only moved.
    struct Before {
        UnitData* unit;
        IntVector2 gridPos;
        bool isHidden;
        Zorvik::UnitDirection direction;
    };
    RunMemory<std::optional<Before>> m_before;  // nothing for a run that has placed the hero
};
using OurDeckCmd = EventCmd0x4B;

// An ally whom the computer leads.
struct EventCmd0x46 final : PlacementCmd {
    COMMAND(EventCmd0x46, 608, "BattleAllySet", hide, unitInfo, position, direction, levelPlus, grade, aiType,
            aiTargetUnitInfo, aiTargetPos, bfIndex)
    bool hide = false;
    UnitInfo unitInfo;
    IntVector2 position;
    Zorvik::UnitDirection direction = {};
    int levelPlus = 0;  // levels above the player's
    int grade = 0;
    int aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;
    int bfIndex = -1;

protected:
    UnitData* Place() override;
};

// An enemy, or with `relief` one of the enemy's allies.
struct EventCmd0x47 final : PlacementCmd {
    COMMAND(EventCmd0x47, 609, "BattleEnemySet", relief, hide, unitInfo, position, direction, levelPlus,
            grade, aiType, aiTargetUnit, aiTargetPos, bfIndex, deckID)
    bool relief = false, hide = false;
    UnitInfo unitInfo;
    IntVector2 position;
    Zorvik::UnitDirection direction = {};
    int levelPlus = 0, grade = 0, aiType = 0;
    TargetInfo aiTargetUnit;
    IntVector2 aiTargetPos;
    int bfIndex = -1;
    int deckID = 0;  // from 1 on: the mercenary with that number in the town's defence

protected:
    UnitData* Place() override;
};
using EnemyCmd = EventCmd0x47;

// A unit that fights for the player without being one of the player's heroes.
struct EventCmd621 final : PlacementCmd {
    COMMAND(EventCmd621, 621, "BattleOwnSet", unitInfo, position, direction, hide, grade, groupNo)
    UnitInfo unitInfo;
    IntVector2 position;
    Zorvik::UnitDirection direction = {};
    bool hide = false;
    int grade = 0;  // the level
    int groupNo = 0;

protected:
    UnitData* Place() override;
};

// The opponent's hero who stands on this place of the defence.
struct EventCmd620 final : PlacementCmd {
    COMMAND(EventCmd620, 620, "BattleDefenceDeck", bfIndex, position, direction, hide, optimalJob, groupNo,
            cashNo, aiType, aiTargetUnitInfo, aiTargetPos, formationIndex, pvpPositionType)
    int bfIndex = 0;
    IntVector2 position;
    Zorvik::UnitDirection direction = {};
    bool hide = false;
    EnumData::BattleOwnTeamDeckType optimalJob = {};
    int groupNo = 0, cashNo = 0, aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;
    int formationIndex = 0;
    EnumData::PvpPositionType pvpPositionType = {};

protected:
    UnitData* Place() override;

private:
    UnitData* PlaceHero(const UserData& opponent, int unitId) const;
    UnitData* PlaceOpponentOfArena() const;
};
using DefenceDeckCmd = EventCmd620;

// The defenders of an area of a battle field. Their places fill the area row by row.
struct EventCmd631 final : PlacementCmd {
    COMMAND(EventCmd631, 631, "BattleFieldDefenseDeck", bfGroup, bfMaxCount, rect, direction, aiType,
            aiTargetUnit, aiTargetPos)
    int bfGroup = 0;     // EnumData::BattleFieldAreaType
    int bfMaxCount = 0;  // the most heroes in the area
    IntRect rect;
    Zorvik::UnitDirection direction = {};
    int aiType = 0;
    TargetInfo aiTargetUnit;
    IntVector2 aiTargetPos;

    // Places the soldiers of a deck, one on each side of the area's corner.
    std::vector<UnitData*> PlaceSoldiers(const UserData& owner, int deckId, Zorvik::UnitSide side) const;

protected:
    std::vector<UnitData*> PlaceAll() override;

private:
    UnitData* PlaceHero(const UserData& opponent, int unitId, int place) const;
};
using DefenceAreaCmd = EventCmd631;

// A tower of the town that is fought over; the castle's level says which one.
struct EventCmd623 final : PlacementCmd {
    COMMAND(EventCmd623, 623, "BattleTowerSet", slotIdx, position)
    int slotIdx = 0;
    IntVector2 position;

protected:
    UnitData* Place() override;
};

// How much stronger than its kind a unit is, in percent.
struct StatBonus {
    int addStrPct = 0, addChaPct = 0, addWisPct = 0, addDexPct = 0, addLuckPct = 0;
    int addAtkPct = 0, addDefPct = 0, addIntePct = 0, addAgiPct = 0, addMorPct = 0, addHpPct = 0,
        addMpPct = 0;

protected:
    void Strengthen(UserUnit& unit) const;
};

// The boss of the raid that the player has chosen, with the HP and MP that are left.
struct EventCmd633 final : PlacementCmd, StatBonus {
    COMMAND(EventCmd633, 633, "BattleBossSet", position, raidType, raidUseType, raidDifficulty, nick,
            direction, hide, aiType, aiTargetUnitInfo, aiTargetPos, addStrPct, addChaPct, addWisPct,
            addDexPct, addLuckPct, addAtkPct, addDefPct, addIntePct, addAgiPct, addMorPct)
    IntVector2 position;
    EnumData::RaidType raidType = EnumData::RaidType::NONE;
    EnumData::RaidUseType raidUseType = EnumData::RaidUseType::NONE;
    EnumData::RaidDifficulty raidDifficulty = EnumData::RaidDifficulty::NONE;
    std::string nick;
    Zorvik::UnitDirection direction = {};
    bool hide = false;
    int aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;

protected:
    UnitData* Place() override;
};

// An enemy who holds a gate of the thousand battle: a boss, an elite or an ordinary soldier.
struct ThousandSlotCmd : PlacementCmd, StatBonus {
    int bfIndex = 0;
    IntVector2 position;
    Zorvik::UnitDirection direction = {};
    bool hide = false;
    int aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;
    int correctedLevel = 0;  // levels above the map's lowest
    int slotIndex = 0;       // the place in the server's list of enemies

protected:
    UnitData* PlaceEnemy(int unitId, Zorvik::TroopsGrade grade) const;
};
struct EventCmd628 final : ThousandSlotCmd {
    COMMAND(EventCmd628, 628, "ThousandBossSlot", bfIndex, position, direction, hide, aiType,
            aiTargetUnitInfo, aiTargetPos, correctedLevel, slotIndex, isElite, addStrPct, addChaPct,
            addWisPct, addDexPct, addLuckPct, addAtkPct, addDefPct, addIntePct, addAgiPct, addMorPct,
            addHpPct, addMpPct)
    bool isElite = false;

protected:
    UnitData* Place() override;
};
using ThousandBossCmd = EventCmd628;
struct EventCmd629 final : ThousandSlotCmd {
    COMMAND(EventCmd629, 629, "ThousandNormalSlot", bfIndex, position, direction, hide, aiType,
            aiTargetUnitInfo, aiTargetPos, correctedLevel, slotIndex, addStrPct, addChaPct, addWisPct,
            addDexPct, addLuckPct, addAtkPct, addDefPct, addIntePct, addAgiPct, addMorPct, addHpPct, addMpPct)

protected:
    UnitData* Place() override;
};

// Gives passives to units from then on, or takes them away.
struct UnitPassiveCmd : RecordedCmd {
    TargetInfo targetUnitInfo;
    int spActionID = 0, spActionValue = 0;  // Passives id
    int passiveListID = 0;                  // PassiveLists id of a further passive
    bool addPassive = true;                 // false: the passives are taken away
};

// The world boss begins each battle unharmed: its damage counts for all who fight it.
struct EventCmd641 final : PlacementCmd, StatBonus {
    COMMAND(EventCmd641, 641, "WorldBossSlot", direct, hide, pos, aiType, aiTargetUnitInfo, aiTargetPos, nick,
            addStrPct, addChaPct, addWisPct, addDexPct, addLuckPct, addAtkPct, addDefPct, addIntePct,
            addAgiPct, addMorPct)
    Zorvik::UnitDirection direct = {};
    bool hide = false;
    IntVector2 pos;
    int aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;
    std::string nick;

protected:
    UnitData* Place() override;
};
