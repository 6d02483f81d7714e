/*
 * Turns a player's choice into a sent order, and an order that arrives into a change of the
 * battle. On the first path Action(int) begins an aim, SelectUnit fills it, and Emit hands it over
 * and drops it; nothing in the battle has changed by then. On the second path
 * Action(BattleControl) checks the order, builds an aim of its own from it and starts Apply, which
 * does the work over several frames. The control status ties the two together: USER_SPELL while
 * units are picked, DOSOMETHING while a spell works, IDLE afterwards.
 */
#include "pvp/user_spells/user_spell_action.h"

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_match.h"
#include "data/tables/skills.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "pvp/user_spells/user_spell_screens.h"
#include "script/event_scenario.h"
#include "ui/popups/panel_popup_center_text.h"

using Zorvik::UnitSide;

// CastUserSpell uses effectFunc as an index into its table of functions, so a row whose value
// isn't in UserSpellType counts as no spell at all.
static const UserSpell* FindSpell(int id) {
    const UserSpell* const spell = Rows<UserSpell>()[id];
    const bool isKnown = spell && TableOf<EnumData::UserSpellType>().Find(spell->effectFunc);
    return isKnown ? spell : nullptr;
}

void UserSpellError::ShowError(const char* message) { PanelPopupCenterText::Show(message, 1.6f); }

// ---- The player's own spells

void UserSpellAction::Action(int spellId) {
    // A new choice replaces an aim that was still waiting for targets. A spell that needs nobody
    // picked is complete at once and is sent without entering USER_SPELL.
    const UserSpell* const spell = FindSpell(spellId);
    if (!spell) return;
    m_aim.emplace(*spell, UnitSide::OWN);
    if (m_aim->isComplete())
        Emit();
    else
        Turns().SetControlStatus(ControlStatus::USER_SPELL);
}

void UserSpellAction::SelectUnit(UnitData& unit) {
    if (!m_aim || runningBattle.controlStatus != ControlStatus::USER_SPELL) return;
    // A wrong pick costs nothing: the aim and the status stay, and the player can pick again.
    if (!m_aim->Accepts(unit)) return UserSpellError::ShowError(UserSpellError::ERR_SELECT_TARGET);
    m_aim->Add(unit);
    if (m_aim->isComplete())
        Emit();
    else
        Turns().SetControlStatus(ControlStatus::USER_SPELL);  // the player picks the next unit
}

void UserSpellAction::Emit() {
    // The aim has to be handed over before ResetData destroys it. It is dropped even if sending
    // fails, so the player then starts again from the list.
    const bool isSent = BattlePlayManager::instance().EmitUserSpell(*m_aim);
    ResetData();
    if (!isSent) UserSpellError::ShowError(UserSpellError::ERR_OTHER);
}

void UserSpellAction::ResetData() {
    m_aim.reset();
    // Other statuses are left alone, because whoever set them is still using them.
    if (runningBattle.controlStatus == ControlStatus::USER_SPELL)
        Turns().SetControlStatus(ControlStatus::IDLE);
}

// ---- Spells that come from the match

const char* UserSpellAction::Action(const BattlePlay::BattleControl& control) {
    // The checks come before the first change, so a refused order leaves the battle and the local
    // player's aim as they were.
    const UserSpell* const spell = FindSpell(control.skillId);
    BattlePlay::BattlePlayData& match = *Match().battlePlayData;
    const BattlePlay::BattleUser* const player = match[control.uid];
    if (!UserSpellRule::IsOn() || !spell || !player) return "there is no such spell";
    const UnitSide caster = match.SlotToSide(player->slot);
    if (caster != runningBattle.currentTurnOwner) return "it isn't the player's turn";
    if (const UnitData* const unit = UnitTurns().unitTurnOwner(); unit && unit->isCompleteMove())
        return "a unit is in the middle of its turn";
    if (!UserSpellRule::instance().wallet(caster).CanBuy(spell->cost)) return "the player can't pay it";
    SpellAim aim(*spell, caster);
    for (std::size_t i = 0; i < control.targetUnitIds.size(); ++i) {
        const bool isOnCastersSide = control.targetUnitSides[i] == 1;
        // The order names sides as the caster sees them, with 1 for the caster's own. If the
        // opponent casts, an entry of 1 gives true == false and so ENEMY here, and another value
        // gives false == false and so OWN.
        const UnitSide side = isOnCastersSide == (caster == UnitSide::OWN) ? UnitSide::OWN : UnitSide::ENEMY;
        UnitData* const unit = TroopMan::instance().GetUnitID2Unit(control.targetUnitIds[i], "", side);
        if (!unit || !aim.Accepts(*unit)) return "it can't be aimed there";
        // Units are added in the order they were sent, since Accepts may compare a unit with the
        // first one picked.
        aim.Add(*unit);
    }
    if (!aim.isComplete()) return "it isn't aimed at all whom it needs";
    Turns().CancelAllAction(true);
    // Drops a choice of targets that this client's player may have begun meanwhile.
    ResetData();
    Turns().SetControlStatus(ControlStatus::DOSOMETHING);  // blocks other actions while the spell works
    // The routine holds the aim by value, so the aim outlives this call while the routine waits.
    StartRoutine(Apply(std::move(aim)));
    return nullptr;
}

engine::Routine UserSpellAction::Apply(SpellAim aim) {
    // While a battle is being continued or loaded for watching, the banner, waits, camera and
    // animations are left out. Effects and payment stay the same, so the state ends up equal.
    const bool isSeen = !runningMatch.isContinuedBattle && !runningMatch.isLoadingBattleForWatching;
    if (isSeen) {
        constexpr float read = 3.5f, untilItStrikes = 1.5f;
        const engine::Ref banner = PopupPlayUserSpell::Show(aim.spell);
        if (banner) co_await engine::Seconds(read);
        if (banner) banner->ClosePanel();
        // With a banner the effects start after 3.5 + 1.5 = 5 seconds, without one after 1.5.
        co_await engine::Seconds(untilItStrikes);
    }
    // The units are changed here already; the animations below only show it. Spells about the
    // order of turns return no effects, so the camera stays put for them.
    const std::vector<EffectBase::Pointer> effects = CastUserSpell(aim.spell, aim.targets());
    if (isSeen && Turns().view && !effects.empty()) Turns().view->MoveCamera(*effects[0]->targetUnitData());
    std::vector<engine::RoutineHandle> shows;
    for (const EffectBase::Pointer& effect : effects)
        if (isSeen) shows.push_back(StartRoutine(effect->Animate()));
    UserSpellRule::instance().Buy(aim.caster, aim.spell.cost);
    // The animations were all started before the first wait, so together they take as long as the
    // longest one.
    for (const engine::RoutineHandle& show : shows) co_await show;
    co_await Turns().ProcessComaUnits();
    co_await EventScenario::instance().RunAsRoutine();  // the spell may have decided the battle
    // After the end of the battle the status isn't set back to IDLE here, and applySpellCallBack
    // isn't raised.
    if (runningBattle.isEndBattle) co_return;
    Turns().SetControllingUnit(nullptr);
    Turns().SetControlStatus(ControlStatus::IDLE);
    applySpellCallBack.Raise();
}
