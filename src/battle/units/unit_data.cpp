/*
 * Ties a hero to its unit for one battle and keeps what others derive from that unit in step with
 * it. The constructor makes the hero point back to the unit, and the destructor undoes the
 * battle's marks on the hero if that pointer still leads here. Setters for side, tile and
 * visibility first store the value, then drop the stats of all units through TroopMan, and last
 * tell the figure, if there is one. SetCompleteAction closes or reopens a unit's action, with
 * counters kept in its passives. The further tiles of a large unit share its hero, and follow when
 * it is shown or hidden.
 */
#include "battle/units/unit_data.h"

#include "battle/ai/ai_manager.h"
#include "battle/effects/effect_sp_action.h"
#include "battle/field/geo_man.h"
#include "battle/rules/attack_result.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_battle.h"
#include "data/tables/units.h"
#include "player/goods/user_items.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_data_set.h"

// Event scripts call a unit without a name of its own, and every hero of the player's, by the name in the
// game data.
static std::string NameOf(const UserUnit& hero) {
    // Without a row in the table the name stays empty.
    const Unit* const row = Rows<Unit>()[hero.id];
    return hero.nickName.empty() && row ? std::string(row->name) : hero.nickName;
}

// Members are initialised in the order of their declaration, so nickName is read from userUnit
// before m_userUnit takes the pointer over.
UnitData::UnitData(std::shared_ptr<UserUnit> userUnit, UnitSide side, IntVector2 gridPos)
    : nickName(NameOf(*userUnit)),
      reservedPos(gridPos),
      spawnGridPos(gridPos),
      m_userUnit(std::move(userUnit)),
      m_unitSide(side),
      m_gridPos(gridPos) {
    // The destructor compares this pointer with itself. When another unit is made for the same
    // hero, it takes the hero over, and the older one then leaves the hero alone.
    m_userUnit->unitData = this;
    m_userUnit->unitSideManually = side;
    m_userUnit->ResetStatesforBattleStart();
    m_userUnit->RemoveBlacklistSpActions();
    m_userUnit->InvalidateSkillArr();  // the hero's level may have risen since its last battle
}

UnitData::~UnitData() {
    // the hero belongs to another unit by now, or this is a further tile of a large one
    if (m_userUnit->unitData != this) return;
    m_userUnit->TakeBackLentEquipment();
    m_userUnit->ResetStatesforBattleStart();
    m_userUnit->RestoreBlacklistSpActions();
    m_userUnit->resChangeCallback.Clear();
    m_userUnit->ClearEventSkill();
    if (!m_userUnit->persist) ForgetHero();
}

// A hero that was made for this battle only goes with its treasures. Those of a double are its hero's.
void UnitData::ForgetHero() {
    // There may be no user data at all, or none for this player; then there is nothing to remove
    // from.
    const UserData* const owner =
        UserDataSet::HasInstance() ? UserDataSet::instance().GetUserData(uid()) : nullptr;
    // The stored hero must be this very object, so that another one kept under the same srl isn't
    // removed.
    if (!owner || (*owner->units)[srl()] != m_userUnit) return;
    // m_userUnit still shares the hero, so its treasures can be read after the removal.
    owner->units->Remove(srl());
    if (m_userUnit->isClone) return;
    for (const std::uint64_t treasure :
         {m_userUnit->weaponTre(), m_userUnit->armorTre(), m_userUnit->kitTre()})
        if (treasure != 0) owner->items->Remove(treasure);
}

void UnitData::Turn(Zorvik::UnitDirection direction) {
    faceDirection = direction;
    if (figure) figure->OnTurned();
}

UnitLook UnitData::look() const {
    UnitLook look = LookOf(*m_userUnit);
    look.unitSide = m_unitSide;
    look.faceDirection = faceDirection;
    // A borrowed shape replaces both ids, and skin 0 keeps the hero's own skin from being carried
    // over to it. Side and direction stay those of this unit.
    if (m_shapeUnitId != 0) {
        look.unitId = look.lookUnitId = m_shapeUnitId;
        look.skinId = 0;
    }
    return look;
}
void UnitData::ChangeShapeByUnitId(int unitId) {
    m_shapeUnitId = unitId;
    if (figure) figure->OnUnitChanged();
}

void UnitData::SetUnitSide(UnitSide side) {
    m_unitSide = m_userUnit->unitSideManually = side;
    TroopMan::instance().InvalidateAllUnitStats();
    if (figure) figure->OnUnitChanged();
}

bool UnitData::IsEnemySide(UnitSide side) const { return UnitCommonFunc::IsHostile(m_unitSide, side); }

// Compares values, not addresses, so a further tile of a large unit counts as the same unit as its
// parent while name and side agree.
bool UnitData::IsSameUnit(const UnitData& other) const {
    return unitId() == other.unitId() && nickName == other.nickName && m_unitSide == other.m_unitSide &&
           srl() == other.srl();
}

void UnitData::SetGridPos(IntVector2 gridPos) {
    reservedPos = gridPos;
    // exchange returns the old tile. Setting (2,3) on a unit that stands on (2,3) keeps all stats,
    // but the figure is still told.
    if (std::exchange(m_gridPos, gridPos) != gridPos) TroopMan::instance().InvalidateAllUnitStats();
    if (figure) figure->OnMoved();
}

// Any tile of a large unit leads to the one figure of the unit itself.
UnitFigure* UnitFigure::Of(const UnitData* unit) { return unit ? unit->baseUnit().figure.get() : nullptr; }

int UnitData::GetTileId() const { return GeoMan::instance().GetTileByGridPos(m_gridPos); }

void UnitData::SetUnitSize(IntVector2 size) {
    m_unitSize = size;
    // half is the number of tiles on either side of the middle one. With 1 in both directions the
    // loops give nine offsets, from (-1,-1) to (1,1), the unit's own (0,0) among them. As they run
    // from -half to half, the square is always an odd number of tiles wide.
    const IntVector2 half = size / 2.0f;
    m_unitGridList.clear();
    for (int x = -half.x; x <= half.x; ++x)
        for (int y = -half.y; y <= half.y; ++y) m_unitGridList.emplace_back(x, y);
}

void UnitData::SetActive(bool active) {
    // Besides saving work, this ends the recursion below: the large unit meets itself in the loop,
    // but already has the new state.
    if (std::exchange(m_isActive, active) == active) return;
    TroopMan::instance().InvalidateAllUnitStats();
    if (figure) figure->OnActiveChanged();
    // Further tiles have isExUnit set too, so isExtraTile is needed to let the large unit alone
    // pass the change on.
    if (!isExUnit || isExtraTile()) return;
    for (UnitData* const part : TroopMan::instance().allUnitData())
        if (&part->baseUnit() == this) part->SetActive(active);
}

void UnitData::SetHiddenByEvent(bool hidden) {
    m_isHiddenByEvent = hidden;
    SetActive(!hidden);
}

static void ResetCounter(const UnitData& unit, UnitData::spAction id, std::string_view name) {
    if (SpActionBase* const passive = unit.Get(id)) passive->SetIntState(name, 0);
}

// Passives that let the unit act twice in a turn count its actions.
bool UnitData::CanActAgain() {
    // Asking changes the counters, so this must be called once for an action that ends.
    // SetCompleteAction skips it when the whole turn is over.
    SpActionBase* const twice = Get(spAction::CONTINUOUS_ACTION);
    SpActionBase* const guerrilla = Get(spAction::GUERRILLA);
    // After this skill the unit can act again whatever its passives say; they count the action all
    // the same.
    bool canActAgain = lastUsedSkillId == ToInt(EnumData::Skills::BIRD_FIRE_RETURN);
    // A counter at 0 becomes 1 and allows another action; the next time it becomes 2 and allows
    // none. It starts again when SetCompleteAction resets it.
    const auto count = [&](SpActionBase& passive) {
        const int actions = passive.IntState("m_actionCnt") + 1;
        passive.SetIntState("m_actionCnt", actions);
        canActAgain |= actions <= 1;
    };
    // This passive counts while its remaining turns are below its value: with a value of 2, it
    // does at 1 remaining turn but not at 2.
    if (twice && twice->term.remainedTurn < twice->spActionValue()) count(*twice);
    if (guerrilla) count(*guerrilla);
    return canActAgain;
}

void UnitData::SetCompleteAction(bool complete, EnumData::UnitActionChangeReason reason) {
    using enum EnumData::UnitActionChangeReason;
    // Here the counters of extra actions go back to 0 and the unit may move again, whichever way
    // complete is set. Reasons that neither branch names change just the flag.
    if (reason == turnChange || reason == skillReturn) {
        ResetCounter(*this, spAction::CONTINUOUS_ACTION, "m_actionCnt");
        ResetCounter(*this, spAction::GUERRILLA, "m_actionCnt");
        SetCompleteMove(false);
    } else if (complete && (reason == normal || reason == turnComplete)) {
        // These counters run within a single action, so they are cleared even if the unit may act
        // again.
        ResetCounter(*this, spAction::REVENGE_ATK, "m_hitCount");
        ResetCounter(*this, spAction::FIGHT_HARD_ATK, "m_hitCount");
        ResetCounter(*this, spAction::OVERWHELMING_STRENGTH, "m_addHitCount");
        if (SpActionBase* const passive = Get(spAction::THREE_HIT_SPEARMANSHIP)) passive->ResetIntState();
        m_userUnit->InvalidateStat();
        // turnComplete is tested first, so that ending the turn neither counts an action nor
        // grants one.
        complete = reason == turnComplete || !CanActAgain();
        if (!complete) m_userUnit->isCompleteMove = false;  // a unit that can act again can also move again
    }
    // A unit that was granted another action usually still has false here and leaves: its AI isn't
    // reset, the action isn't added to the owner's count, and no event is raised.
    if (std::exchange(m_userUnit->isCompleteAction, complete) == complete) return;

    if (!complete) nAI::AiManager::ResetUnitAi(*this, reason);
    if (complete && m_unitSide == UnitSide::OWN) ++runningBattle.ownerActionCount;
    if (figure) {
        if (!complete) figure->Enqueue("FsmStart");
        if (complete && reason != eventEntryReturn) figure->Enqueue("Stop");
        figure->OnActionChanged();
    }
    // Raised last, so that listeners find the flag, the owner's count and the figure already up to
    // date.
    TroopMan::instance().onActionChanged.Raise(*this, reason);
}

void UnitData::OnEndTurn() {
    const auto passives = m_userUnit->spActions();  // a copy, since some passives end here
    // A passive whose initial duration is 0 or less has no limit in turns and is left alone.
    for (const SpActionPointer& passive : passives)
        if (passive->term.initTurnDuration > 0)
            std::make_shared<EffectSpActionConsumeTurn>(*this, *passive)->Apply();
}

void UnitData::SetCompleteMove(bool complete) {
    m_userUnit->isCompleteMove = complete;
    TroopMan::instance().InvalidateAllUnitStats();
}

int UnitData::OnGetCalculatedInt(spAction id, int value, bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedInt(value, isSimulate) : value;
}
float UnitData::OnGetCalculatedFloat(spAction id, float value, bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedFloat(value, isSimulate) : value;
}
float UnitData::OnGetCalculatedFloatBySkillID(spAction id, int skillId, float value, bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedFloatBySkillID(skillId, value, isSimulate) : value;
}
float UnitData::OnGetCalculatedFloatByUnitData(spAction id, UnitData& other, float value,
                                               bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedFloatByUnitData(other, value, isSimulate) : value;
}

// ---- Passives that took part in an action

void UnitData::SetAppliedPassive(SpActionPointer passive) {
    // Filed under the blow that is being dealt now. The same passive is noted once for a blow, so
    // one that took part in two blows comes twice out of GetAppliedPassives.
    std::vector<SpActionPointer>& applied = appliedPassives[UnitCommonFunc::currentAttackCount];
    if (std::ranges::find(applied, passive) == applied.end()) applied.push_back(std::move(passive));
}
std::vector<UnitData::SpActionPointer> UnitData::GetAppliedPassives(spAction id) const {
    std::vector<SpActionPointer> passives;
    for (const auto& [blow, applied] : appliedPassives)
        for (const SpActionPointer& passive : applied)
            if (passive->id() == ToInt(id)) passives.push_back(passive);
    return passives;
}
void UnitData::ClearAppliedPassives() { appliedPassives.Clear(); }
void UnitData::RemoveAppliedPassives(spAction id, int blow) {
    std::erase_if(appliedPassives[blow], [=](const auto& passive) { return passive->id() == ToInt(id); });
}
std::string_view UnitData::GetAppliedPassiveEffectPostfix() const {
    for (const auto& [blow, applied] : appliedPassives)
        for (const SpActionPointer& passive : applied)
            if (const std::string_view postfix = passive->spActionData().postFixEffect; !postfix.empty())
                return postfix;
    return {};
}
void UnitData::RemoveAppliedPassiveEffectPostfix() {
    for (auto& [blow, applied] : appliedPassives)
        std::erase_if(applied, [](const SpActionPointer& passive) {
            return !passive->spActionData().postFixEffect.empty();
        });
}

void UnitData::ConsumeSpActionCount() {
    const auto passives = m_userUnit->spActions();  // a copy, since some passives end here
    // The copy shares the passives, so one that ends here stays valid until the loop is done.
    // Those without a limit on uses, or with none left, are passed over.
    for (const SpActionPointer& passive : passives | std::views::reverse)
        if (passive->term.initCountLimitation > 0 && passive->term.remainedCount > 0)
            std::make_shared<EffectSpActionConsumeCount>(*this, *passive)->Apply();
}

void UnitData::SetCauseOfDamage(spAction id) {
    // Keeps the list free of duplicates, in the order in which the causes first came up.
    if (!IsAffectedBySpecificPassive({id})) causeOfDamage.push_back(id);
}
bool UnitData::IsAffectedBySpecificPassive(std::initializer_list<spAction> ids) const {
    return std::ranges::any_of(
        ids, [this](spAction id) { return std::ranges::find(causeOfDamage, id) != causeOfDamage.end(); });
}

// The hero's pointer is left on the parent, which is why the destructor of a further tile does
// nothing to the hero. A parent on (5,5) with the offset (1,0) puts this tile on (6,5).
UnitData::UnitData(const UnitData& parent, IntVector2 offset)
    : nickName(parent.nickName),
      reservedPos(parent.m_gridPos + offset),
      spawnGridPos(reservedPos),
      m_userUnit(parent.m_userUnit),
      m_unitSide(parent.m_unitSide),
      m_gridPos(reservedPos) {}

ExtremeUnitData::ExtremeUnitData(UnitData& parentData, IntVector2 offset)
    : UnitData(parentData, offset), parentData(parentData), offset(offset) {
    isExUnit = true;
    // Copied once, so the parent's flag must be set before its further tiles are made.
    isMapObjectUnit = parentData.isMapObjectUnit;
}
