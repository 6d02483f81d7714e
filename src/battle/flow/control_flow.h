// Leads a battle from turn to turn: whose turn it is, what happens as it begins, what follows each action,
// and when it ends. The flow's decisions stand in runningBattle; the battle's screens and rules listen to the
// events.
//
// A turn belongs to a side or, in competitions and in the arena, to one unit after the other: UnitTurnOrder.
// AiTurns has the computer lead units, FastForward hurries, and BattleClock ends what takes too long.
#pragma once

#include <optional>
#include <set>

#include "battle/flow/battle_view.h"
#include "core/battle/running_battle.h"
#include "core/enums/battle.h"
#include "core/enums/units.h"
#include "core/int_vector2.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

class SpActionBase;
class UnitData;

class ControlFlow : public SceneSingleton<ControlFlow> {
public:
    using UnitSide = Zorvik::UnitSide;
    using Units = std::vector<UnitData*>;
    using Reason = EnumData::UnitActionChangeReason;

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    engine::Ref<BattleView> view;

    // ---- The course of a battle, in this order

    void InitializeTurnLimitation();
    void InitializeTurn();  // needs the map, and all that a save brings
    void BattleStart();
    void StartFlow();  // begins the first turn, or goes on with the one in which the battle was left
    void BattleEnd();
    void Clear();  // called when the same battle begins anew
    engine::Event<> OnBattleStart, OnBattleEnd;

    // ---- Selecting units and commands, by the player or the computer

    void SetControlStatus(ControlStatus status);
    ControlStatus controlBeforeStatus() const { return m_controlBeforeStatus; }
    engine::Event<ControlStatus> OnStatusChanged;  // tells the new status, also when it is the old one

    UnitData* controllingUnit() const { return m_controllingUnit; }  // the selected unit
    void SetControllingUnit(UnitData* unit);
    engine::Event<> OnControllingUnitChanged;
    UnitData* targetUnitData = nullptr;  // the unit at which the command is aimed

    // The skill and the item of the selected unit's command; 0: none.
    void SetControlSkillId(int skillId);
    void SetControlItemId(int itemId);
    engine::Event<> OnControlSKillIdChanged, OnControlItemIdChanged;
    static bool isSkillByItem();  // the chosen item works like a skill

    // The kind of the attack that is under way, and of the one that it follows from.
    EnumData::AttackType atkType = EnumData::AttackType::normalAttack;
    EnumData::AttackType flowAtkType = EnumData::AttackType::normalAttack;

    // Takes back the last thing that the player has decided. A tap on the unit that has moved is a decision,
    // too. False when nothing can be taken back.
    bool OnCancelAction(std::optional<IntVector2> tapped = {});
    void CancelAllAction(bool cancelSelectUnit);

    bool CanSkipTurnStatus() const;
    // Skips what the selected unit could still do. A match's server is asked first, and SkipTurn follows its
    // answer.
    void SkipControllingUnitAction();
    void SkipTurn();  // skips the rest of the present unit's turn at once

    // BackupStatus keeps the status and the selected unit while an event script leads.
    void BackupStatus();
    void RecoverStatus();

    // ---- Whose turn it is

    void SetCurrentTurn(int turn);
    engine::Event<> OnTurnCycleCompleted;     // a turn has got its number
    engine::Event<> OnTurnLimitationChanged;  // changed by a script, or for gold
    // Begins the side's turn. A side that has the turn already just goes on: for a new turn, set the owner to
    // nobody (NUM) before.
    void SetCurrentTurnOwner(UnitSide side);
    engine::Event<> OnTurnOwnerChanged;  // raised when a side gets the turn, not when nobody has it
    bool IsPriorTurn(UnitSide side) const;
    void ProcessTurnStart();

    // ---- Commands to units. An attack, a skill and an item complete the unit's action.

    engine::Routine Move(UnitData* unit, IntVector2 toGridPos);
    // goes as near as the unit gets, however far that is
    engine::Routine MoveByEvent(UnitData* unit, IntVector2 toGridPos);
    engine::Routine Teleport(UnitData* unit, IntVector2 toGridPos, int skillId);
    void Attack(UnitData& unit, UnitData& target, EnumData::AttackType type, bool isPincer);
    // skillId: the unit's own skill, or that of the chosen item
    void UseSkill(UnitData& unit, UnitData& target, int skillId);
    void UseItem(UnitData& unit, UnitData& target, int itemId);

    // ---- Actions

    // The unit has done what it wanted. What follows from that goes on by itself: the side's turn may end.
    void UnitActionCompleted(UnitData& unit);
    // completes the units' actions one after the other
    engine::Routine UnitActionCompleted(Units units, Reason reason);
    engine::Event<> OnUnitActionCompleted;

    void EndTurnSide();
    void AvailableTurnSide();  // begins the turn of the first side that has anybody
    void EndTurn();
    void NextTurn();
    // The side gets the turn after the present action; sides in between lose theirs.
    void SetPendingTurnSide(UnitSide side);
    bool NeedToPassTurnTo(UnitSide side) const;

    // ProcessComaUnits takes all units that have fallen off the map, Die takes one.
    engine::Routine ProcessComaUnits();
    engine::Routine Die(UnitData* unit, bool showAnimation, bool moveCamera);
    // The steps of flows take no time in a battle without a view.
    // applies the effect and shows it; nullptr does nothing
    engine::Routine Carry(std::shared_ptr<EffectBase> effect);
    engine::Routine Do(SpActionBase* passive);  // runs the passive when its time has come
    engine::Routine DoLastDeeds(UnitData* fallen);
    engine::Routine Pause(float seconds);
    // The battle goes on whatever happens: an error costs the unit its action.
    engine::Routine CarryOut(UnitData* unit, engine::Routine order);

    // ---- After an undo, called by the recorder

    // emergency: the player hasn't asked for the undo
    void OnRevertAction(int numUndoActions, bool emergency);
    void OnRevertTurn();
    engine::Event<> OnActionReverted, OnTurnReverted;
    static int lastUndoActionCount();  // how many actions the player can still take back
    int usedUndoTurnCount = 0;

    // ---- Hints for the player

    // The player's units flicker at the start of a turn, to show that they can act.
    bool unitTurnNotificationing() const { return m_notification.IsRunning(); }
    void StopAllUnitFlickering();

    struct ActionCount {
        int done = 0, total = 0;
    };
    static ActionCount GetActionCount();  // counts the sides that act together now
    engine::Event<> OnActionCountChanged;

private:
    // The start of a turn
    engine::Routine TurnStart();
    engine::Routine TurnSideAnimation();
    engine::Routine DoSpActionTurnStart();
    engine::Routine ConditionPenalty(UnitData* unit);
    engine::Routine AllOnceConditionPenalty(Units units);
    engine::Routine TerrainPenalty(UnitData* unit);
    engine::Routine Bonus(UnitData* unit);
    engine::Routine UnitTurnNotification(Units units);
    UnitData* GetUnitToLookAt() const;
    void HandOver();

    // Sides and actions
    engine::Routine RunEvents();
    engine::Routine Walk(UnitData* unit, std::vector<IntVector2> path);
    BattleView::Passives Arrive(UnitData& unit, IntVector2 from, Zorvik::UnitDirection faced, int steps);
    engine::Routine RunAttack(UnitData* unit, UnitData* target, EnumData::AttackType type, bool isPincer);
    engine::Routine RunUseSkill(UnitData* unit, UnitData* target, int skillId);
    engine::Routine RunUseItem(UnitData* unit, UnitData* target, int itemId);
    engine::Routine ActionComplete(UnitData* unit);
    void CompleteAction(UnitData& unit, Reason reason);
    void StartFirstTurn();
    void PassTurnSideTo();
    void NextTurnSide(UnitSide current, bool frontCheck);
    void BeginTurnOf(UnitSide side);  // side: NUM is nobody
    void StayInRecordedTurn();
    void StayInRecordedUnitTurn();
    UnitSide GetAvailableTurnSide(UnitSide current, bool frontCheck) const;
    UnitSide FirstSide() const { return runningBattle.isOwnGroupFirst ? UnitSide::OWN : UnitSide::ENEMY; }
    UnitSide SideAfter(UnitSide side) const;
    void DescribeControllingUnit();

    ControlStatus m_controlBeforeStatus = ControlStatus::IDLE, m_statusBeforeEvent = ControlStatus::IDLE;
    UnitData *m_controllingUnit = nullptr, *m_unitBeforeEvent = nullptr;
    UnitSide m_pendingTurnOwner = UnitSide::NUM;
    engine::RoutineHandle m_notification;
    int m_turnStarts = 0;  // turns begun so far; a routine of an earlier turn stops when this has changed
    // the turn had begun before an undo or a save: its start does nothing to units again
    bool m_hasTurnBegun = false;
    bool m_hasSkippedLoadedTurn = false;
    std::set<const UnitData*> m_dying;
};

inline ControlFlow& Turns() { return ControlFlow::instance(); }
