// Leads a battle from turn to turn: whose turn it is, what happens as it begins, what follows each action,
// and when it ends. What it decides stands in runningBattle; whoever shows it or takes part in it listens.
//
// A turn belongs to a side or, in competitions and in the arena, to one unit after the other.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <span>

#include "battle/flow/battle_view.h"
#include "core/battle/running_battle.h"
#include "core/date_time.h"
#include "core/enums/battle.h"
#include "core/enums/units.h"
#include "core/int_vector2.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

class BattleTimer;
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

    // ---- From start to end, in this order

    void InitializeTurnLimitation();
    void InitializeTurn();  // the map stands, and what a save brings has happened
    void BattleStart();
    void StartFlow();  // the first turn begins, or the one in which the battle was left goes on
    void BattleEnd();
    void Clear();  // the same battle begins anew
    engine::Event<> OnBattleStart, OnBattleEnd;

    // ---- What the player does, or the computer

    void SetControlStatus(ControlStatus status);
    ControlStatus controlBeforeStatus() const { return m_controlBeforeStatus; }
    engine::Event<ControlStatus> OnStatusChanged;  // the new one, also when it is the old one

    UnitData* controllingUnit() const { return m_controllingUnit; }  // that is selected
    void SetControllingUnit(UnitData* unit);
    engine::Event<> OnControllingUnitChanged;
    UnitData* targetUnitData = nullptr;  // at which its command is aimed

    // The skill and the item of its command; 0: none.
    void SetControlSkillId(int skillId);
    void SetControlItemId(int itemId);
    engine::Event<> OnControlSKillIdChanged, OnControlItemIdChanged;
    static bool isSkillByItem();  // the item is one that works like a skill

    // The kind of the attack that is under way, and of the one that it follows from.
    EnumData::AttackType atkType = EnumData::AttackType::normalAttack;
    EnumData::AttackType flowAtkType = EnumData::AttackType::normalAttack;

    // Takes back the last thing that the player has decided. A tap on the unit that has moved is a decision,
    // too. False when nothing can be taken back.
    bool OnCancelAction(std::optional<IntVector2> tapped = {});
    void CancelAllAction(bool cancelSelectUnit);

    // An event script takes over for a while.
    void BackupStatus();
    void RecoverStatus();

    // ---- Whose turn it is

    void SetCurrentTurn(int turn);
    engine::Event<> OnTurnCycleCompleted;     // a turn has got its number
    engine::Event<> OnTurnLimitationChanged;  // by a script, or for gold
    // Begins the side's turn. One that has it already goes on; for a new turn it must be nobody's before.
    void SetCurrentTurnOwner(UnitSide side);
    engine::Event<> OnTurnOwnerChanged;  // to a side, not to none between sides
    bool IsPriorTurn(UnitSide side) const;
    void ProcessTurnStart();

    // ---- What units are told to do. An attack, a skill and an item complete their action.

    engine::Routine Move(UnitData* unit, IntVector2 toGridPos);
    engine::Routine MoveByEvent(UnitData* unit, IntVector2 toGridPos);  // or as near as it gets, however far
    engine::Routine Teleport(UnitData* unit, IntVector2 toGridPos, int skillId);
    void Attack(UnitData& unit, UnitData& target, EnumData::AttackType type, bool isPincer);
    void UseSkill(UnitData& unit, UnitData& target, int skillId);  // its own, or that of the chosen item
    void UseItem(UnitData& unit, UnitData& target, int itemId);

    // ---- Actions

    // It has done what it wanted. What follows from that goes on by itself: the side's turn may end.
    void UnitActionCompleted(UnitData& unit);
    engine::Routine UnitActionCompleted(Units units, Reason reason);  // one after the other
    engine::Event<> OnUnitActionCompleted;

    void EndTurnSide();
    void AvailableTurnSide();  // the first side that has anybody begins
    void EndTurn();
    void NextTurn();
    // After the present action that side goes on, whoever is left in between.
    void SetPendingTurnSide(UnitSide side);
    bool NeedToPassTurnTo(UnitSide side) const;

    // Units that have fallen leave the map, all or one.
    engine::Routine ProcessComaUnits();
    engine::Routine Die(UnitData* unit, bool showAnimation, bool moveCamera);
    // The steps of flows. Nobody waits in a battle without a view.
    engine::Routine Carry(std::shared_ptr<EffectBase> effect);  // applies it and shows it; none is none
    engine::Routine Do(SpActionBase* passive);                  // what it does when its time has come
    engine::Routine DoLastDeeds(UnitData* fallen);
    engine::Routine Pause(float seconds);

    // ---- Units that take turns one by one: a pair of each party's, the quicker one first

    Units unitTurnOrder;  // the party that has fewer begins again
    UnitData* unitTurnOwner() const;
    void SetCurrentUnitIdx(int idx);
    bool StillHasItsTurn(const UnitData& unit) const;  // or has it now; of sides everybody does
    // How many unit turns the battle has seen.
    int currentUnitTurn() const {
        return runningBattle.currentUnitIdx +
               runningBattle.currentTurn * static_cast<int>(unitTurnOrder.size());
    }
    int currentUnitTurnIdx = -1;  // counted from the start on, by which players of a match speak of them
    void InitUnitTurn();
    void InvalidateUnitTurnOrder() { ++m_orderVersion; }
    void UpdateUnitTurnOrder(bool sortAgi);  // when anything has changed
    engine::Event<> OnUpdatedUnitTurnOrder, OnUnitTurnCompleted, OnUnitTagCompleted;
    static Units BuildUnitTurnOrderOneByOne(const Units& own, const Units& opponents);
    static void SortUnitTurnOrderOneByOne(Units& order, bool sortAgi);
    static void SortUnitByAgi(Units& units);
    static void SortUnitOrder(Units& units, std::span<const int> unitIds);
    bool IsOneByOnePair(const UnitData& a, const UnitData& b) const;
    Units GetAlternativeUnitOrder() const;  // those of the side whose turn it is and the others, in turn

    // How units take turns in the next match; the device keeps it.
    CLASS_ENUM(TurnType, BySide, OneByOne)
    static inline TurnType PvpTurnType = TurnType::BySide;
    static void LoadLastTurnType();
    static void SaveTurnTypeTo(TurnType type);

    // ---- The computer's part

    void StartAI();
    void TurnOnAIAtMyTurn();  // for the rest of the player's turn …
    void TurnOnAI();          // … or of the battle
    void TurnOffAI();
    engine::Event<> OnEntrustChanged;
    static Units OrderUnitDatasToProcessAi(UnitSide side);
    static void ReorderAiUnitDatasForNeighbors(Units& units);

    // The battle hurries while the player has nothing to decide. Paid for once, if not subscribed to.
    void ToggleFastForward();
    engine::Routine Hurry();                // at its price, without a question
    engine::Routine HurryBySubscription();  // asks, and tells how long it still lasts
    static int GetFastForwardCost();        // in gold
    void SetFastforward(bool on);
    engine::Event<bool> OnFastForwardChange;
    bool skipAnimate() const;  // attacks are only carried out

    // ---- Battles against the clock

    void SetBattleTimer(bool opponentWait);  // in modes that have one
    // Of the unit turns of a match, as the opponent's client tells.
    void SetExpireTime(int unitTurnIdx, DateTime expireTime);
    void AddUnitTurnTime(int seconds, int alarmSeconds);
    bool CanSkipTurnStatus() const;
    // What the unit could still do is left out. A match's server is asked for that first …
    void SkipControllingUnitAction();
    void SkipTurn();  // … and has answered

    // ---- What was undone, as the recorder tells

    // In an emergency nobody has asked for it.
    void OnRevertAction(int numUndoActions, bool emergency);
    void OnRevertTurn();
    engine::Event<> OnActionReverted, OnTurnReverted;
    static int lastUndoActionCount();  // how many actions the player can still take back
    int usedUndoTurnCount = 0;

    // ---- What the player should know

    // At the start of a turn the player's units show that they can act.
    bool unitTurnNotificationing() const { return m_notification.IsRunning(); }
    void StopAllUnitFlickering();

    struct ActionCount {
        int done = 0, total = 0;
    };
    static ActionCount GetActionCount();  // of the sides that act together now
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
    engine::Routine CarryOut(UnitData* unit, engine::Routine order);
    engine::Routine RunAttack(UnitData* unit, UnitData* target, EnumData::AttackType type, bool isPincer);
    engine::Routine RunUseSkill(UnitData* unit, UnitData* target, int skillId);
    engine::Routine RunUseItem(UnitData* unit, UnitData* target, int itemId);
    engine::Routine ActionComplete(UnitData* unit);
    void CompleteAction(UnitData& unit, Reason reason);
    void StartFirstTurn();
    void PassTurnSideTo();
    void NextTurnSide(UnitSide current, bool frontCheck);
    void BeginTurnOf(UnitSide side);  // or of nobody
    void StayInRecordedTurn();
    void StayInRecordedUnitTurn();
    void KeepWhoHasActedFirst();
    UnitSide GetAvailableTurnSide(UnitSide current, bool frontCheck) const;
    UnitSide FirstSide() const { return runningBattle.isOwnGroupFirst ? UnitSide::OWN : UnitSide::ENEMY; }
    UnitSide SideAfter(UnitSide side) const;
    void DescribeControllingUnit();

    // The order of units
    void NextUnit(bool frontCheck);
    bool GoToNextUnit();
    void NoteControlTurn() const;
    void SkipUnitsThatCantAct();
    void ReadSpeeds() const;
    void FinishTurnCycle();
    void OnUnitTurnComplete(UnitData& unit);
    void RefreshOrderAtTurnStart();
    void RepairUnitInTurn();
    void ChangeUnitInTurn(const UnitData* from, const UnitData* to);
    void DescribeUnitInTurn();
    bool SetUnitTag();
    bool SetDeadTag();
    void ReplaceInOrder(UnitData& unit, UnitData& replacement);

    // The clock
    struct Deadline {
        DateTime expireTime = DateTime::MaxValue;
        int alarmSeconds = 0;
    };
    Deadline GetDeadline() const;
    DateTime GetExpireTimeOfUnitTurn() const;
    static BattleTimer* battleTimer();
    void StartTimer(Deadline deadline, bool init, bool opponentWait);
    void OnAlarm(int secondsLeft);
    void OnTimeOver();
    engine::Routine EndByTime();

    // The computer
    engine::Routine PayFastForward();
    Units CollectAiUnits() const;
    void Entrust(bool turn, bool battle);
    void OnUnitAIComplete();

    ControlStatus m_controlBeforeStatus = ControlStatus::IDLE, m_statusBeforeEvent = ControlStatus::IDLE;
    UnitData *m_controllingUnit = nullptr, *m_unitBeforeEvent = nullptr;
    UnitSide m_pendingTurnOwner = UnitSide::NUM;
    engine::RoutineHandle m_notification;
    int m_turnStarts = 0;         // so many have begun; whatever belongs to an earlier one is out of date
    bool m_hasTurnBegun = false;  // before, and was undone or left: it does nothing to units any more
    bool m_hasSkippedLoadedTurn = false;
    std::set<const UnitData*> m_dying;
    Units m_ownOrder, m_opponentOrder;
    bool m_isTimeShort = false;
    std::map<int, DateTime> m_expireTimes;  // of unit turns to come
    int m_orderVersion = 0, m_orderSortedVersion = -1;
    bool m_hasUnitTurnChanged = false;  // another pair acts now
};

inline ControlFlow& Turns() { return ControlFlow::instance(); }
