// A unit in a battle: where it stands, what it has done in its turn, and what its passives and conditions do
// to the units around it. Its numbers are those of its hero.
//
// Units belong to TroopMan and stay in memory until the battle is over, so rules may hold on to them. One
// that was taken off the map for good answers none to every Ref.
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

    // Binds the hero: nothing stays of what earlier battles did to it.
    UnitData(std::shared_ptr<UserUnit> userUnit, UnitSide side, IntVector2 gridPos);
    ~UnitData() override;

    UserUnit& userUnit() const { return *m_userUnit; }
    const std::shared_ptr<UserUnit>& sharedUserUnit() const { return m_userUnit; }
    std::uint64_t uid() const { return m_userUnit->uid; }
    std::uint64_t srl() const { return m_userUnit->srl; }
    int unitId() const { return m_userUnit->id; }

    std::string nickName;         // by which event scripts call it
    std::uint32_t unitIndex = 0;  // its place in the order of joining, from 1; records name it by that
    int bfIndex = -1;             // its place in the map's plan, by which event scripts call it too
    Zorvik::UnitDirection faceDirection = Zorvik::UnitDirection::front;  // Turn also shows it
    void Turn(Zorvik::UnitDirection direction);
    UnitLook look() const;
    void ChangeShapeByUnitId(int unitId);  // shows it as that unit from now on; 0: as itself
    std::string ToString() const { return nickName + m_gridPos.ToString(); }

    // ---- Sides

    UnitSide unitSide() const override { return m_unitSide; }
    void SetUnitSide(UnitSide side);  // TroopMan::ChangeUnitSide also moves it to the other troop
    bool IsEnemySide(UnitSide side) const;
    bool IsSameUnit(const UnitData& other) const;

    // ---- Where it stands

    IntVector2 gridPos() const { return m_gridPos; }
    void SetGridPos(IntVector2 gridPos);
    IntVector2 reservedPos;  // where a move that is still shown will end
    IntVector2 spawnGridPos;
    int GetTileId() const override;
    int GetTileJobDefenese() const { return m_userUnit->GetTileJobDefenese(GetTileId()); }

    // A large unit stands on all tiles of a square around its own; the others have an ExtremeUnitData each.
    IntVector2 unitSize() const { return m_unitSize; }
    void SetUnitSize(IntVector2 size);
    const std::vector<IntVector2>& unitGridList() const { return m_unitGridList; }  // from its own tile
    virtual UnitData& baseUnit() { return *this; }  // that one, for the further tiles of a large unit
    const UnitData& baseUnit() const { return const_cast<UnitData*>(this)->baseUnit(); }
    float drawOffset = 0;  // how much higher it is drawn, lest two of a row flicker
    bool isExtraTile() const { return &baseUnit() != this; }
    bool isExUnit = false;  // large, or a further tile of such a unit
    bool isMapObjectUnit = false;
    bool isLeader() const { return m_userUnit->troopsGrade == ToInt(Zorvik::TroopsGrade::Leader); }
    SpawnInfo spawnInfo;  // of a building that makes units

    // ---- Alive, and to be seen

    bool isActive() const { return m_isActive; }
    void SetActive(bool active);
    bool isHiddenByEvent() const { return m_isHiddenByEvent; }
    void SetHiddenByEvent(bool hidden);
    bool isAlive() const { return m_userUnit->isAlive(); }
    bool isDead() const { return m_userUnit->isDead(); }
    bool IsDead() const { return isDead() || !m_isActive; }  // as far as the others on the map are concerned
    bool isComa() const { return isDead() && m_isActive; }   // it lies there still
    bool isRetreatUnit = false;
    UnitData* lastHitter = nullptr;                                      // who struck it down
    int deadUnitTurn() const { return isDead() ? m_deadUnitTurn : -1; }  // the turn in which it fell
    void SetDeadUnitTurn(int turn) { m_deadUnitTurn = turn; }
    bool IsNoMoveUnit() const override { return m_userUnit->isNonAggressionUnit(); }

    // ---- Its turn

    bool isCompleteAction() const { return m_userUnit->isCompleteAction; }
    // It has acted, unless a passive lets it act again; or it can act anew.
    void SetCompleteAction(bool complete, EnumData::UnitActionChangeReason reason);
    bool isCompleteMove() const { return m_userUnit->isCompleteMove; }
    void SetCompleteMove(bool complete);
    int lastUsedSkillId = 0;  // but for those of items
    void OnEndTurn();
    // What the battle remembers of it: how often it has taken part in pincer attacks, was swapped and came
    // back to life, how it stood at the start, and how many turns of its own it has completed.
    CLASS_ENUM(SpecificCount, Pincer, SwapSlot, StartPosX, StartPosY, StartDir, RevivalCnt, ActionTurn, Num)
    std::array<int, static_cast<std::size_t>(SpecificCount::Num)> specificCounts{};
    int actionTurn() const { return specificCounts[static_cast<std::size_t>(SpecificCount::ActionTurn)]; }
    AiOrders aiOrders;  // while the computer leads it

    // ---- What it can reach with its own attack

    std::vector<IntVector2> GetAttackableGrid(IntVector2 from) const;
    std::vector<IntVector2> GetExpendedAttackableGrid(IntVector2 from) const;  // only by its extended reach
    bool CanAttack() const;                         // no condition keeps it from that
    bool IsAvailableAttack(IntVector2 from) const;  // somebody
    // An enemy. A counter-attack can reach further.
    bool IsAvailableAttackByTargetObj(const UnitData& target, bool isCounter = false) const {
        return IsAvailableAttackByTargetObj(m_gridPos, target, isCounter);
    }
    bool IsAvailableAttackByTargetObj(IntVector2 from, const UnitData& target, bool isCounter) const;
    std::vector<UnitData*> GetAttackable(IntVector2 from) const;
    // Whether its shot goes through the first of several targets.
    bool CanApplyPenetrationShot(int targetCount, int targetIndex) const;

    // ---- Whether it can use a skill now, and if not, why

    bool CanUseOwnedSkill(int skillId, LocalizedText& reason);
    bool CanUseSkill(int skillId, LocalizedText& reason);  // one that it needn't know, like an item's
    UserUnit::SkillCost GetSkillCost(int skillId) const;
    bool HasEnoughRes(int skillId) const;
    bool CanUseSkillOnWeather(int skillId, Zorvik::Weather weather) const;
    bool CanUseSkillOnTile(int skillId, int tileId) const;
    bool CheckEnvoySkill(int skillId) const;
    bool CheckSongSkill(int skillId) const;
    // Skills of the units beside it that it copies (passive 169), in the order in which they are found.
    std::vector<int> GetImitatedSkills() const;
    int GetSkillAttackRangeType(int skillId) const;
    int GetItemRangeType(int itemId) const;

    // ---- Where it can go

    std::vector<IntVector2> GetMovableGrid();                   // in this turn; its own tile too
    bool CanMoveOn(IntVector2 gridPos) const;                   // by one step
    bool CanMoveOn(const std::vector<IntVector2>& path) const;  // that starts where it stands

    // ---- What its passives make of a value: that of the one with this behaviour, if it has any

    int OnGetCalculatedInt(spAction id, int value, bool isSimulate = false) const;
    float OnGetCalculatedFloat(spAction id, float value, bool isSimulate = false) const;
    float OnGetCalculatedFloatBySkillID(spAction id, int skillId, float value, bool isSimulate = false) const;
    float OnGetCalculatedFloatByUnitData(spAction id, UnitData& other, float value,
                                         bool isSimulate = false) const;
    bool Has(spAction id) const { return m_userUnit->HasActiveSpAction(id); }
    // One of its own goes before one that only borrows the behaviour, and takes that in.
    SpActionBase* Get(spAction id) const { return m_userUnit->GetOwnSpAction(id); }
    // … as the class that the behaviour has.
    template <class SpAction>
    SpAction* Get() const {
        return dynamic_cast<SpAction*>(Get(SpAction::ID));
    }

    // Those that took part in the present action, by the blow; they are shown after it.
    void SetAppliedPassive(SpActionPointer passive);
    Dictionary<int, std::vector<SpActionPointer>> appliedPassives;
    std::vector<SpActionPointer> GetAppliedPassives(spAction id) const;
    void ClearAppliedPassives();
    void RemoveAppliedPassives(spAction id, int blow);
    // What the first of them with such a say adds to the name of the clip that shows a hit.
    std::string_view GetAppliedPassiveEffectPostfix() const;
    void RemoveAppliedPassiveEffectPostfix();  // those that have one are forgotten
    void ConsumeSpActionCount();               // after an attack
    std::vector<spAction> causeOfDamage;       // that had to do with what it suffered
    void SetCauseOfDamage(spAction id);
    bool IsAffectedBySpecificPassive(std::initializer_list<spAction> ids) const;

    // ---- Conditions, and the auras that some of them spread

    bool HasConditions(EnumData::Conditions id) const { return m_userUnit->HasConditions(id); }
    bool HasAnyConditions(std::initializer_list<EnumData::Conditions> ids) const;
    bool HasAnyConditionByType(EnumData::ConditionType type) const;
    // Who is provoked has eyes for nobody else; none once that one has fallen.
    const UnitData* provoker() const;
    bool HasAnyDebuffCondition() const { return GetDebuffConditionCount() > 0; }
    int GetDebuffConditionCount() const;
    UnitConditions::Change AddUnitCondition(int triggerSkillId, int conditionId, UnitData* triggerUnit);
    void AddUnitCondition(const std::shared_ptr<UnitCondition>& condition);  // back as it was
    void RemoveUnitCondition(int conditionId);
    void RemoveUnitCondition(const UnitCondition& condition);
    void RemoveAllUnitCondition();
    // It has fallen: what it has marked others with ends. Those changes are made, and are handed back to be
    // shown.
    std::vector<std::shared_ptr<EffectBase>> ConditionTriggerUnitDied();

    bool HasAuraCondition() const { return !appliedAuraUnits.empty(); }
    std::vector<IntVector2> GetAuraRange(const UnitCondition& condition) const;
    std::vector<UnitData*> GetAuraTargets(const UnitCondition& condition);
    // Gives the aura's passive to those whom it reaches now, and takes it from those whom it no longer does.
    // The passives that it has given, to be shown.
    std::vector<SpActionPointer> SpreadAura(const UnitCondition& condition);
    void UpdateAuraUnits(const UnitCondition& condition) override { SpreadAura(condition); }
    std::vector<SpActionPointer> UpdateMovedAuraAura();  // somebody has moved
    void RemoveCondAuraUnit(int conditionId) override;
    void RemoveAppliedAuraPassive(const UnitData& granting);
    Dictionary<int, std::vector<UnitData*>> appliedAuraUnits;         // whom its auras reach, by condition
    Dictionary<const UnitData*, SpActionPointer> appliedAuraPassive;  // what it has from the auras of others

    UnitSurroundings LookAround() const override;

    engine::Ref<UnitFigure> figure;

protected:
    // A further tile of a large unit, whose hero is bound to that.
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
    const IntVector2 offset;  // from the parent's tile
};
