/*
 * Writes the player's choice into the status, skill id and item id of ControlFlow, where it waits
 * for a target. TakeSkill gives the order itself, through Cast, when the skill needs no target.
 */
#include "battle/hud/battle_choice.h"

#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/rules/skill_util.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/sounds_lib.h"
#include "data/tables/skills.h"
#include "engine/device/sound.h"
#include "ui/show_info_msg.h"

bool BattleChoice::IsPossible() {
    const BattleMatch* const match = BattleMatch::Current();
    return !match || !match->IsDeciding();
}

void BattleChoice::TakeAttack(ControlStatus status) {
    UnitData* const unit = Turns().controllingUnit();
    BattleMatch* const match = BattleMatch::Current();
    // In a match the status isn't set here but handed to BeginAttack along with the unit; without
    // a unit nothing happens.
    if (!match)
        Turns().SetControlStatus(status);
    else if (unit)
        match->BeginAttack(*unit, status);
}

bool BattleChoice::TakeSkill(int skillId, int itemId, ControlStatus status) {
    ControlFlow& turns = Turns();
    UnitData* const unit = turns.controllingUnit();
    if (!unit || !IsPossible()) return false;
    // The check below depends on the item id, so it is set first and put back on refusal. The
    // status is untouched until the check has passed.
    const int itemBefore = runningBattle.controlItemId;
    turns.SetControlItemId(itemId);  // a skill costs nothing when an item casts it
    LocalizedText reason;
    if (!(itemId ? unit->CanUseSkill(skillId, reason) : unit->CanUseOwnedSkill(skillId, reason))) {
        turns.SetControlItemId(itemBefore);
        turns.SetControlSkillId(0);
        if (unit->figure) ShowInfoMsg::On(unit->figure->object(), reason, 1);
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_fail());
        return false;
    }
    // Status first: the action guide clears its lines on ARTIFICE and would wipe out the skill's
    // name if the id came earlier.
    turns.SetControlStatus(status);
    turns.SetControlSkillId(skillId);
    if (SkillUtil::WorksByItself(skillId)) Cast(*unit, *unit, skillId);
    return true;
}

void BattleChoice::Cast(UnitData& unit, UnitData& target, int skillId) {
    // Takes the item from the running battle, so that id must still be set when the target is
    // chosen.
    Orders::Give({.deed = Order::Deed::Skill,
                  .unit = unit,
                  .target = &target,
                  .skillId = skillId,
                  .itemId = runningBattle.controlItemId});
}

void BattleChoice::TakeItem(int itemId, ControlStatus status) {
    ControlFlow& turns = Turns();
    turns.SetControlStatus(status);
    turns.SetControlItemId(itemId);
}
