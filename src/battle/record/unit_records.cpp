/*
 * Turns changes of units into actions that can be undone and redone. A Record function builds an
 * action, which copies what it needs from the unit, and hands it to the history; undo and redo
 * later call _Revert and _Apply on it. Actions that read the old value from the unit must be built
 * before the unit is changed, while a movement is built afterwards. Units are kept by index and
 * looked up at each use, so an action holds no pointer to them.
 */
#include "battle/record/unit_records.h"

#include "battle/ai/ai_manager.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"

using EnumData::spAction;
using Zorvik::UnitDirection;
using Zorvik::UnitSide;

namespace BattleRecorder {

namespace {

// A change of one unit, which is always worth keeping.
class UnitChange : public Action {
public:
    bool NeedToRecord() const override { return true; }

protected:
    UnitChange() = default;
    explicit UnitChange(const UnitData& unit) : m_unitObj(&unit) {}

    // A unit may have no figure on the field; its data is changed all the same.
    void Refresh() const {
        if (UnitFigure* const figure = m_unitObj->figure) figure->Enqueue("FsmStart");
    }
    // Access by * or -> throws when the troop has no such unit. A change that may be skipped then
    // has to ask unitData() instead, as SpActionIntStateChange does.
    UnitObject m_unitObj;
};

class Movement final : public UnitChange {
public:
    // Built when the unit already stands on its new tile: the target is read from the unit, and
    // the start has to be handed in. For a walk from (3, 4) to (5, 4), fromPos is (3, 4) and
    // gridPos() gives (5, 4).
    Movement(const UnitData& unit, IntVector2 fromPos, UnitDirection fromDir)
        : UnitChange(unit),
          m_fromPos(fromPos),
          m_toPos(unit.gridPos()),
          m_fromDir(fromDir),
          m_toDir(unit.faceDirection) {}
    RECORD(Movement, 8, m_unitObj, m_fromPos, AsByte(m_fromDir), m_toPos, AsByte(m_toDir))
    void _Apply() override { Place(m_toPos, m_toDir, true); }
    // Also gives the unit its move back, so that it can walk again.
    void _Revert() override { Place(m_fromPos, m_fromDir, false); }

private:
    void Place(IntVector2 gridPos, UnitDirection direction, bool hasMoved) {
        m_unitObj->SetGridPos(gridPos);
        m_unitObj->Turn(direction);
        Refresh();
        m_unitObj->SetCompleteMove(hasMoved);
        // Comes after the new position is set, so that the auras are worked out with the unit on
        // its new tile.
        TroopMan::instance().UpdateAllSongAura();
    }
    IntVector2 m_fromPos, m_toPos;
    UnitDirection m_fromDir{}, m_toDir{};
};

class ChangeDirection final : public UnitChange {
public:
    // The old direction is read from the unit, so the action must be built before the unit turns.
    ChangeDirection(const UnitData& unit, UnitDirection toDir)
        : UnitChange(unit), m_fromDir(unit.faceDirection), m_toDir(toDir) {}
    RECORD(ChangeDirection, 36, m_unitObj, AsByte(m_fromDir), AsByte(m_toDir))
    void _Apply() override { Turn(m_toDir); }
    void _Revert() override { Turn(m_fromDir); }

private:
    void Turn(UnitDirection direction) {
        m_unitObj->Turn(direction);
        Refresh();
    }
    UnitDirection m_fromDir{}, m_toDir{};
};

class ChangeUnitSide final : public UnitChange {
public:
    // Takes the side that the unit still has, so it must be built before the change.
    ChangeUnitSide(const UnitData& unit, UnitSide side)
        : UnitChange(unit), m_prevUnitSide(unit.unitSide()), m_unitSide(side) {}
    RECORD(ChangeUnitSide, 48, m_unitObj, AsByte(m_prevUnitSide), AsByte(m_unitSide))
    void _Apply() override { MoveTo(m_unitSide); }
    void _Revert() override { MoveTo(m_prevUnitSide); }

private:
    void MoveTo(UnitSide side) {
        // A side can come from a record as a plain byte, so its range is checked before it is
        // used, for undo as well as for redo.
        if (side >= UnitSide::NUM)
            throw RecordError("the record is corrupt: it names a side that isn't there");
        TroopMan::instance().ChangeUnitSide(*m_unitObj, side);
        // A unit that joins the side whose turn it is gets its AI reset, unless the player is in
        // control.
        if (side == runningBattle.currentTurnOwner && !runningBattle.isUserMode())
            nAI::AiManager::ResetUnitAi(*m_unitObj, EnumData::UnitActionChangeReason::eventEntryReturn);
    }
    UnitSide m_prevUnitSide{}, m_unitSide{};
};

// One flag serves both ways. With dead true, applying takes the unit off the field and reverting
// brings it back; with dead false, it is the other way round.
class Death final : public UnitChange {
public:
    Death(const UnitData& unit, bool dead) : UnitChange(unit), m_dead(dead) {}
    RECORD(Death, 7, m_unitObj, m_dead)
    void _Apply() override { Show(!m_dead); }
    void _Revert() override { Show(m_dead); }

private:
    void Show(bool isThere) {
        UnitData& unit = *m_unitObj;
        unit.SetActive(isThere);
        // Only a return is played on the figure.
        if (unit.figure && isThere) unit.figure->Enqueue("Resurrection");
    }
    bool m_dead = false;
};

// Keeps no state of its own: applying flips the flag, and reverting flips it again. This holds as
// long as the two take turns; applying it twice in a row would cancel itself.
class Hide final : public UnitChange {
public:
    explicit Hide(const UnitData& unit) : UnitChange(unit) {}
    RECORD(Hide, 47, m_unitObj)
    void _Apply() override { m_unitObj->SetHiddenByEvent(!m_unitObj->isHiddenByEvent()); }
    void _Revert() override { _Apply(); }
};

class LastSkillChange final : public UnitChange {
public:
    // The former skill is read from the unit, so lastUsedSkillId may be overwritten only after
    // this.
    LastSkillChange(const UnitData& unit, int skillId)
        : UnitChange(unit), m_prevSkillId(unit.lastUsedSkillId), m_skillId(skillId) {}
    RECORD(LastSkillChange, 68, m_unitObj, m_prevSkillId, m_skillId)
    void _Apply() override { m_unitObj->lastUsedSkillId = m_skillId; }
    void _Revert() override { m_unitObj->lastUsedSkillId = m_prevSkillId; }

private:
    int m_prevSkillId = 0, m_skillId = 0;
};

class SpActionIntStateChange final : public UnitChange {
public:
    SpActionIntStateChange(const UnitData& unit, int spActionId, std::string_view name, int oldValue,
                           int newValue)
        : UnitChange(unit),
          m_spActionId(spActionId),
          m_fieldName(name),
          m_oldValue(oldValue),
          m_newValue(newValue) {}
    RECORD(SpActionIntStateChange, 9, m_unitObj, m_spActionId, m_fieldName, m_oldValue, m_newValue)
    void _Apply() override { Set(m_newValue); }
    void _Revert() override { Set(m_oldValue); }

private:
    void Set(int value) {
        // Unlike the other changes of a unit, this one is passed over silently when the unit or
        // its special action isn't there.
        const UnitData* const unit = m_unitObj.unitData();
        SpActionBase* const passive = unit ? unit->Get(static_cast<spAction>(m_spActionId)) : nullptr;
        if (passive) passive->RestoreIntState(m_fieldName, value);
    }
    int m_spActionId = 0;
    std::string m_fieldName;
    int m_oldValue = 0, m_newValue = 0;
};

// Units that can't act, because the start of a turn has kept them from it.
class KeptUnits final : public Action {
public:
    // A snapshot of the moment: living units that are already done with their action. It must be
    // taken before anything makes them ready again.
    KeptUnits() {
        for (const UnitData* const unit : TroopMan::instance().allUnitData())
            if (unit->isAlive() && unit->isCompleteAction()) m_units.push_back(unit->unitIndex);
    }
    RECORD(KeptUnits, 75, m_units)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Keep(true); }
    void _Revert() override { Keep(false); }

private:
    void Keep(bool areDone) const {
        // The count is put back at the end, so that marking units doesn't change it: 2 stays 2,
        // even if three units are marked as done.
        const int count = runningBattle.ownerActionCount;  // the player has done nothing by that
        // An index that no longer finds a unit is passed over.
        for (const std::uint32_t index : m_units)
            if (UnitData* const unit = TroopMan::instance().GetUnitByIndex(index))
                unit->SetCompleteAction(areDone, EnumData::UnitActionChangeReason::revert);
        runningBattle.ownerActionCount = count;
    }
    std::vector<std::uint32_t> m_units;
};

}  // namespace

namespace Manager {

void RecordMovement(UnitData& unit, IntVector2 fromPos, UnitDirection fromDir) {
    Record(std::make_shared<Movement>(unit, fromPos, fromDir));
    unit.SetCompleteMove(true);
}
bool IsMovement(const Action& action) { return dynamic_cast<const Movement*>(&action) != nullptr; }
// Does nothing when the last action isn't a movement or when there is none.
void CancelMovement() {
    auto* const movement = dynamic_cast<Movement*>(GetLastAction());
    if (!movement) return;
    // Reverted before it is removed, since the history may hold the last reference and movement is
    // a bare pointer.
    movement->_Revert();
    history.curTurn()->actions.pop_back();
}

void RecordChangeDirection(UnitData& unit, UnitDirection toDir) {
    // A turn that changes nothing would only fill the record, so it is left out.
    if (unit.faceDirection == toDir || toDir == UnitDirection::num) return;
    Record(std::make_shared<ChangeDirection>(unit, toDir));
    unit.Turn(toDir);
}
void RecordTurnTowards(UnitData& unit, const UnitData& other) {
    // On the same tile there is no direction to turn to.
    if (unit.gridPos() == other.gridPos()) return;
    using CoordinateSystem::convertGridPosToWorldPos;
    RecordChangeDirection(unit, UnitCommonFunc::getUnitDirection(convertGridPosToWorldPos(unit.gridPos()),
                                                                 convertGridPosToWorldPos(other.gridPos())));
}
void RecordChangeUnitSide(UnitData& unit, UnitSide side) {
    const auto change = std::make_shared<ChangeUnitSide>(unit, side);
    // Applied before it is recorded: if the side is out of range this throws, and the history
    // stays as it was.
    change->_Apply();
    Record(change);
}
void RecordDeath(const UnitData& unit, bool dead) { Record(std::make_shared<Death>(unit, dead)); }
void RecordHide(const UnitData& unit) { Record(std::make_shared<Hide>(unit)); }
void RecordLastSkill(UnitData& unit, int skillId) {
    if (unit.lastUsedSkillId == skillId) return;
    Record(std::make_shared<LastSkillChange>(unit, skillId));
    unit.lastUsedSkillId = skillId;
}
void RecordSpActionIntState(const UnitData& unit, int spActionId, std::string_view name, int oldValue,
                            int newValue) {
    Record(std::make_shared<SpActionIntStateChange>(unit, spActionId, name, oldValue, newValue));
}

void RecordKeptUnits() { Record(std::make_shared<KeptUnits>()); }
// Looks from the end, so the latest snapshot of the turn counts. It is applied without being
// recorded again; with no turn or no snapshot nothing happens.
void KeepUnitsAgain() {
    const Turn* const turn = history.curTurn();
    if (!turn) return;
    for (const auto& action : turn->actions | std::views::reverse)
        if (auto* const kept = dynamic_cast<KeptUnits*>(action.get())) return kept->_Apply();
}

}  // namespace Manager
}  // namespace BattleRecorder
