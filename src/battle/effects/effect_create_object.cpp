/*
 * Places an object on the map or changes the state of one already there, then brings the
 * conditions of the unit on that spot in line with it. _Apply and _Revert both hand m_prevState to
 * the object and keep what it returns for the next call, so they work as a pair that takes turns.
 * CheckBattleMapObject gives or releases conditions through effects of their own.
 */
#include "battle/effects/effect_create_object.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/geo_man.h"
#include "battle/field/ignition.h"
#include "battle/flow/fast_forward.h"
#include "battle/record/battle_recorder.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"

using EnumData::Conditions;

void EffectCreateObject::_Apply() {
    GeoMan& map = GeoMan::instance();
    const bool burns = m_objectId == fire || m_objectId == scorchedEarth;
    // Leaves before m_mapObject is set, so a fire that never caught leaves _Revert nothing to do.
    if (burns && Battle::Ignition::GetTileIgnitionRate(m_pos) < 1) return;
    m_mapObject = map.GetMapObjectByGridPos(m_objectId, m_pos);
    if (m_mapObject) {
        m_prevState = m_mapObject->ChangeStatusByEvent(m_prevState);
    } else {
        const bool isOurs = !m_triggerUnit->IsEnemySide(Zorvik::UnitSide::OWN);
        m_mapObject =
            &map.CreateNewMapObject({.id = m_objectId,
                                     .pivotPos = m_pos,
                                     .initState = 1,
                                     .appearance = 1,
                                     .side = isOurs ? Zorvik::ObjectSide::OWN : Zorvik::ObjectSide::ENEMY});
        // A new object has no earlier state, so the first _Revert puts it in the destroyed one.
        m_prevState = BattleMapObject::destroyStatusId;
    }
    if (UnitData* const unit = TroopMan::instance().FindUnitOnGrid(m_pos)) CheckBattleMapObject(*unit);
}
void EffectCreateObject::_Revert() {
    if (m_mapObject) m_prevState = m_mapObject->ChangeStatusByEvent(m_prevState);
}

// The pointer is taken by value: the coroutine keeps its own copy, so the effect lives until it
// has been shown.
static engine::Routine Show(EffectBase::Pointer effect) { co_await effect->Animate(); }

// The effect is shown without waiting for it.
static void ApplyAndShow(UnitData& unit, const EffectBase::Pointer& effect) {
    // The effect is applied in any case. A missing figure, fast forward or a replay only drops the
    // showing.
    effect->Apply();
    if (unit.figure && !FastForward::skipAnimate() && !BattleRecorder::Manager::Replay::isGoingOn)
        unit.figure->StartRoutine(Show(effect));
}

void CheckBattleMapObject(UnitData& unit) {
    constexpr struct {
        int mapObjectId;
        Conditions condition;
    } places[] = {{EffectCreateObject::sacredPlace, Conditions::LAST_BREATH},
                  {EffectCreateObject::sacredGround, Conditions::SACRED_DEF_CONDITION}};
    const auto& objects = GeoMan::instance().GetMapObjectsByGridPos(unit.gridPos());
    for (const auto& [id, condition] : places) {
        // An object that is still listed but no longer active counts as gone.
        const bool isThere = std::ranges::any_of(objects, [id](const BattleMapObject* object) {
            return object->mapObjectId() == id && object->isActive();
        });
        const bool has = unit.HasConditions(condition);
        // Acts only where place and condition disagree, so calling this again with nothing changed
        // has no effect.
        if (isThere && !has) ApplyAndShow(unit, std::make_shared<EffectCondition>(unit, unit, condition));
        if (!isThere && has)
            ApplyAndShow(unit, std::make_shared<EffectOneConditionRelease>(unit, unit, condition));
    }
}
