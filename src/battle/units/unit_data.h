// A unit in a battle: where it stands, what it has done in its turn, and what its passives and conditions do
// to the units around it. Its numbers are those of its hero.
//
// Units belong to TroopMan and stay in memory until the battle is over, so rules may hold on to them, even to
// one that was taken off the map.
#pragma once

#include <memory>
#include <span>

#include "battle/ai/ai_orders.h"
#include "battle/units/spawn_info.h"
#include "core/dictionary.h"
#include "core/enums/battle.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"
#include "core/int_vector2.h"
#include "engine/objects/callback.h"
#include "player/units/unit_in_battle.h"
#include "player/units/unit_look.h"
#include "player/units/user_unit.h"

class EffectBase;
class LocalizedText;
class UnitFigure;

class UnitData : public UnitInBattle {
public:
    using spAction = EnumData::spAction;
    using SpActionPointer = std::shared_ptr<SpActionBase>;
    using UnitSide = Zorvik::UnitSide;

    // The constructor binds the hero, and resets what earlier battles did to it.
    UnitData(std::shared_ptr<UserUnit> userUnit, UnitSide side, IntVector2 gridPos);
    ~UnitData() override;

    UserUnit& userUnit() const { return *m_userUnit; }
    const std::shared_ptr<UserUnit>& sharedUserUnit() const { return m_userUnit; }
    std::uint64_t uid() const { return m_userUnit->uid; }
    std::uint64_t srl() const { return m_userUnit->srl; }
    int unitId() const { return m_userUnit->id; }

    std::string nickName;         // event scripts call the unit by this name
    std::uint32_t unitIndex = 0;  // the place in the order of joining, from 1; records name the unit by it
    int bfIndex = -1;  // the place in the map's plan, by which event scripts can call the unit, too
    // use Turn to show the change as well
    Zorvik::UnitDirection faceDirection = Zorvik::UnitDirection::front;
    void Turn(Zorvik::UnitDirection direction);
    UnitLook look() const;
    void ChangeShapeByUnitId(int unitId);  // shows the unit as another from now on; 0: as itself
    std::string ToString() const { return nickName + m_gridPos.ToString(); }

    // ---- Sides

    UnitSide unitSide() const override { return m_unitSide; }
    void SetUnitSide(UnitSide side);  // TroopMan::ChangeUnitSide also moves the unit to the other troop
    bool IsEnemySide(UnitSide side) const;
    bool IsSameUnit(const UnitData& other) const;

    // ---- Where the unit stands

    IntVector2 gridPos() const { return m_gridPos; }
    void SetGridPos(IntVector2 gridPos);
    IntVector2 reservedPos;  // where a move that is still shown will end
    IntVector2 spawnGridPos;
    int GetTileId() const override;
    int GetTileJobDefenese() const { return m_userUnit->GetTileJobDefenese(GetTileId()); }

    // A large unit stands on all tiles of a square around its own. Each of the other tiles has an
    // ExtremeUnitData.
    IntVector2 unitSize() const { return m_unitSize; }
    void SetUnitSize(IntVector2 size);
    // offsets from the unit's own tile
    const std::vector<IntVector2>& unitGridList() const { return m_unitGridList; }
    // the large unit itself, when this is one of its further tiles
    virtual UnitData& baseUnit() { return *this; }
    const UnitData& baseUnit() const { return const_cast<UnitData*>(this)->baseUnit(); }
    float drawOffset = 0;  // how much higher the unit is drawn, lest two of a row flicker
    bool isExtraTile() const { return &baseUnit() != this; }
    bool isExUnit = false;  // a large unit, or a further tile of one
    bool isMapObjectUnit = false;
    bool isLeader() const { return m_userUnit->troopsGrade == ToInt(Zorvik::TroopsGrade::Leader); }
    SpawnInfo spawnInfo;  // for buildings that make units

    // ---- Whether the unit lives and can be seen

    bool isActive() const { return m_isActive; }
    void SetActive(bool active);
    bool isHiddenByEvent() const { return m_isHiddenByEvent; }
    void SetHiddenByEvent(bool hidden);
    bool isAlive() const { return m_userUnit->isAlive(); }
    bool isDead() const { return m_userUnit->isDead(); }
    bool IsDead() const { return isDead() || !m_isActive; }  // fallen, or not to be seen
    bool isComa() const { return isDead() && m_isActive; }   // fallen, but still lying on the map
    bool isRetreatUnit = false;
    UnitData* lastHitter = nullptr;  // the unit that struck this one down
    // the turn in which the unit fell; -1: it lives
    int deadUnitTurn() const { return isDead() ? m_deadUnitTurn : -1; }
    void SetDeadUnitTurn(int turn) { m_deadUnitTurn = turn; }
    bool IsNoMoveUnit() const override { return m_userUnit->isNonAggressionUnit(); }

    // ---- The unit's turn

    bool isCompleteAction() const { return m_userUnit->isCompleteAction; }
    // complete: the unit has acted, unless a passive lets it act again. Otherwise it can act anew.
    void SetCompleteAction(bool complete, EnumData::UnitActionChangeReason reason);
    bool isCompleteMove() const { return m_userUnit->isCompleteMove; }
    void SetCompleteMove(bool complete);
    int lastUsedSkillId = 0;  // skills of items don't count
    void OnEndTurn();
    // Counts that the battle keeps for a unit: how often it has taken part in pincer attacks, was swapped and
    // came back to life, how it stood at the start, and how many turns of its own it has completed.
    CLASS_ENUM(SpecificCount, Pincer, SwapSlot, StartPosX, StartPosY, StartDir, RevivalCnt, ActionTurn, Num)
    std::array<int, static_cast<std::size_t>(SpecificCount::Num)> specificCounts{};
    int actionTurn() const { return specificCounts[static_cast<std::size_t>(SpecificCount::ActionTurn)]; }
    AiOrders aiOrders;  // orders for a unit that the computer leads

    // ---- What the unit can reach with its own attack

    std::vector<IntVector2> GetAttackableGrid(IntVector2 from) const;
    // only tiles of the extended reach
    std::vector<IntVector2> GetExpendedAttackableGrid(IntVector2 from) const;
    bool CanAttack() const;                         // whether no condition keeps the unit from attacking
    bool IsAvailableAttack(IntVector2 from) const;  // whether any enemy is in reach
    // Whether the unit can attack that target. A counter-attack can reach further.
    bool IsAvailableAttackByTargetObj(const UnitData& target, bool isCounter = false) const {
        return IsAvailableAttackByTargetObj(m_gridPos, target, isCounter);
    }
    bool IsAvailableAttackByTargetObj(IntVector2 from, const UnitData& target, bool isCounter) const;
    std::vector<UnitData*> GetAttackable(IntVector2 from) const;
    // Whether the unit's shot goes through the first of several targets.
    bool CanApplyPenetrationShot(int targetCount, int targetIndex) const;

    // ---- Whether the unit can use a skill now, and if not, why

    bool CanUseOwnedSkill(int skillId, LocalizedText& reason);
    // also for skills that the unit doesn't know, like an item's
    bool CanUseSkill(int skillId, LocalizedText& reason);
    UserUnit::SkillCost GetSkillCost(int skillId) const;
    bool HasEnoughRes(int skillId) const;
    bool CanUseSkillOnWeather(int skillId, Zorvik::Weather weather) const;
    bool CanUseSkillOnTile(int skillId, int tileId) const;
    bool CheckEnvoySkill(int skillId) const;
    bool CheckSongSkill(int skillId) const;
    // Skills that the unit copies from those beside it (passive 169), in the order in which they are found.
    std::vector<int> GetImitatedSkills() const;
    int GetSkillAttackRangeType(int skillId) const;
    int GetItemRangeType(int itemId) const;

    // ---- Where the unit can go

    std::vector<IntVector2> GetMovableGrid();                   // in this turn; the unit's own tile included
    bool CanMoveOn(IntVector2 gridPos) const;                   // with a single step
    bool CanMoveOn(const std::vector<IntVector2>& path) const;  // along a path that starts at the unit's tile

    // ---- Values after the unit's passives. Only a passive with the given behaviour changes a value.

    int OnGetCalculatedInt(spAction id, int value, bool isSimulate = false) const;
    float OnGetCalculatedFloat(spAction id, float value, bool isSimulate = false) const;
    float OnGetCalculatedFloatBySkillID(spAction id, int skillId, float value, bool isSimulate = false) const;
    float OnGetCalculatedFloatByUnitData(spAction id, UnitData& other, float value,
                                         bool isSimulate = false) const;
    bool Has(spAction id) const { return m_userUnit->HasActiveSpAction(id); }
    // The passive with that behaviour. One of the unit's own goes before one that only borrows the behaviour.
    SpActionBase* Get(spAction id) const { return m_userUnit->GetOwnSpAction(id); }
    // Get with a class answers the passive as the class of its behaviour.
    template <class SpAction>
    SpAction* Get() const {
        return dynamic_cast<SpAction*>(Get(SpAction::ID));
    }

    // Applied passives took part in the present action, and are shown after it. They are kept by the index of
    // the blow.
    void SetAppliedPassive(SpActionPointer passive);
    Dictionary<int, std::vector<SpActionPointer>> appliedPassives;
    std::vector<SpActionPointer> GetAppliedPassives(spAction id) const;
    void ClearAppliedPassives();
    void RemoveAppliedPassives(spAction id, int blow);
    // The postfix for the name of the clip that shows a hit, from the first applied passive that has one.
    std::string_view GetAppliedPassiveEffectPostfix() const;
    void RemoveAppliedPassiveEffectPostfix();  // forgets the applied passives that have a postfix
    void ConsumeSpActionCount();               // to be called after an attack
    std::vector<spAction> causeOfDamage;       // passives that had to do with the damage that the unit took
    void SetCauseOfDamage(spAction id);
    bool IsAffectedBySpecificPassive(std::initializer_list<spAction> ids) const;

    // ---- Conditions, and the auras that some of them spread

    bool HasConditions(EnumData::Conditions id) const { return m_userUnit->HasConditions(id); }
    bool HasAnyConditions(std::initializer_list<EnumData::Conditions> ids) const;
    bool HasAnyConditionByType(EnumData::ConditionType type) const;
    // The unit that has provoked this one, which may attack nobody else; none once the provoker has fallen.
    const UnitData* provoker() const;
    bool HasAnyDebuffCondition() const { return GetDebuffConditionCount() > 0; }
    int GetDebuffConditionCount() const;
    UnitConditions::Change AddUnitCondition(int triggerSkillId, int conditionId, UnitData* triggerUnit);
    // puts a condition back as it was
    void AddUnitCondition(const std::shared_ptr<UnitCondition>& condition);
    void RemoveUnitCondition(int conditionId);
    void RemoveUnitCondition(const UnitCondition& condition);
    void RemoveAllUnitCondition();
    // Ends the conditions by which this unit has marked others, once it has fallen. The effects are applied
    // already, and are returned to be shown.
    std::vector<std::shared_ptr<EffectBase>> ConditionTriggerUnitDied();

    bool HasAuraCondition() const { return !appliedAuraUnits.empty(); }
    std::vector<IntVector2> GetAuraRange(const UnitCondition& condition) const;
    std::vector<UnitData*> GetAuraTargets(const UnitCondition& condition);
    // Gives the aura's passive to units that it reaches only now, and takes it from those that it no longer
    // reaches. Returns the passives that it has given, to be shown.
    std::vector<SpActionPointer> SpreadAura(const UnitCondition& condition);
    void UpdateAuraUnits(const UnitCondition& condition) override { SpreadAura(condition); }
    std::vector<SpActionPointer> UpdateMovedAuraAura();  // to be called when any unit has moved
    void RemoveCondAuraUnit(int conditionId) override;
    void RemoveAppliedAuraPassive(const UnitData& granting);
    // units that this one's auras reach, by condition
    Dictionary<int, std::vector<UnitData*>> appliedAuraUnits;
    // passives that this unit has from the auras of others
    Dictionary<const UnitData*, SpActionPointer> appliedAuraPassive;

    UnitSurroundings LookAround() const override;

    engine::Ref<UnitFigure> figure;

protected:
    // For a further tile of a large unit, to which the hero stays bound.
    UnitData(const UnitData& parent, IntVector2 offset);

private:
    void ForgetHero();
    bool CanActAgain();

    const std::shared_ptr<UserUnit> m_userUnit;
    UnitSide m_unitSide;
    IntVector2 m_gridPos;
    IntVector2 m_unitSize{1, 1};
    std::vector<IntVector2> m_unitGridList{{0, 0}};
    bool m_isActive = true, m_isHiddenByEvent = false;
    int m_deadUnitTurn = -1;
    int m_shapeUnitId = 0;
};

// One of the tiles that a large unit stands on. It joins the troop like a unit, and shares its hero.
class ExtremeUnitData final : public UnitData {
public:
    ExtremeUnitData(UnitData& parentData, IntVector2 offset);
    UnitData& baseUnit() override { return parentData; }
    UnitData& parentData;
    const IntVector2 offset;  // offset from the parent's tile
};
