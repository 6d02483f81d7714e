/*
 * Keeps one effect object on the UI root in step with the turn flow: each status change is turned
 * into a kind of effect, and unless that kind is KeepState, the object on show gives way to the
 * new one or to nothing.
 */
#include "battle/show/battle_screen_fx.h"

#include "battle/flow/control_flow.h"
#include "battle/units/unit_data.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"

using enum EnumData::UnitScreenFx;
using EnumData::UnitResType;

void BattleScreenFxController::OnCreated() {
    Turns().OnStatusChanged.Add({this, &BattleScreenFxController::UpdateUnitScreenFxForControlFlow});
}

BattleScreenFxController::Fx BattleScreenFxController::GetScreenFxTypeForUnit(ControlStatus status,
                                                                              const UnitData& unit) {
    if (status == ControlStatus::IDLE || status == ControlStatus::DOSOMETHING) return None;
    // Between selections the last effect stays; only SELECT_UNIT weighs the unit anew.
    if (status != ControlStatus::SELECT_UNIT) return KeepState;
    if (unit.unitSide() != Zorvik::UnitSide::OWN || runningBattle.isEntrust()) return None;
    using enum EnumData::Conditions;
    // The first match wins: a poisoned unit below groggyHpPct shows Groggy, and Mana comes last.
    if (unit.userUnit().GetResPercentage(UnitResType::HP) < ClientConst::groggyHpPct) return Groggy;
    if (unit.HasAnyConditions({POISON_ID, DEADLY_POISON_ID})) return Poison;
    return unit.userUnit().GetResPercentage(UnitResType::MP) < ClientConst::lowManaPct ? Mana : None;
}

void BattleScreenFxController::UpdateUnitScreenFxForControlFlow(ControlStatus status) {
    const UnitData* const unit = Turns().controllingUnit();
    // Without a controlling unit the kind is None, not KeepState, so the effect goes away.
    const Fx effect = unit ? GetScreenFxTypeForUnit(status, *unit) : None;
    if (effect == KeepState) return;
    if (m_shown) m_shown->Destroy();
    m_shown = effect == None ? nullptr
                             : Util::InstantiateOnUIRoot(PrefabsLib::GetUnitScreenFxPrefab(EnumName(effect)));
}
