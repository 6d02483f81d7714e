#include "battle/ai/action_process.h"

#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/format.h"
#include "data/tables/items.h"
#include "script/event_scenario.h"
#include "ui/popups/panel_popup_center_text.h"

using nAI::Action;
using Zorvik::UnitSide;

// The unit is selected as by the player, since event scripts may do something first.
static engine::Routine Perform(Order order) {
    ControlFlow& turns = Turns();
    UnitData& unit = order.unit;
    turns.SetControlStatus(ControlStatus::SELECT_UNIT);
    turns.SetControllingUnit(&unit);
    runningScript.lastActUnit = &unit;
    co_await EventScenario::instance().RunAsRoutine();
    if (runningBattle.isEndBattle) co_return;
    const char* const refusal = Orders::WhyNot(order);
    if (refusal) {  // the script can have felled the unit, or taken its target away
        engine::LogWarning(Format("{0} does nothing: {1}", unit.ToString(), refusal));
        turns.UnitActionCompleted(unit);
        co_return;
    }
    if (order.deed == Order::Deed::Stay && order.from == unit.gridPos()) order.from.reset();
    if (order.from && turns.view) {
        co_await turns.view->ShowSelection(unit);
        turns.view->MoveCamera(unit);
    }
    co_await Orders::CarryOut(order);
}

Order nAI::OrderOf(const Action& action) {
    constexpr Order::Deed deeds[] = {Order::Deed::Stay, Order::Deed::Attack, Order::Deed::Skill,
                                     Order::Deed::Item};
    return {.deed = deeds[ToInt(action.type)],
            .unit = *action.actor,
            .target = action.target,
            .from = action.tiles[0].node->gridPos,  // copied, since the search may go on while the unit walks
            .skillId = action.skillID,
            .itemId = action.itemID,
            .landing = action.teleportGridPos};
}

engine::Routine nAI::CarryOut(Action action) {
    const Order order = OrderOf(action);
    BattleMatch* const match = BattleMatch::Current();
    // Supplies are the player's own: nobody should miss them without a word.
    if (const Item* const item = Rows<Item>()[order.itemId];
        item && order.deed == Order::Deed::Item && order.unit.unitSide() == UnitSide::OWN && Turns().view)
        PanelPopupCenterText::Show({"{0}을(를) 사용합니다.", item->name}, 1);
    if (match && action.actor->unitSide() == UnitSide::OWN)
        co_await match->Insist(order);
    else
        co_await Perform(order);
}

engine::Routine nAI::ProcessPvpAI(Order order) {
    // the order must not change whether this player leaves the turn to the computer
    const bool isEntrusted = runningBattle.entrustTurn;
    co_await Perform(order);
    runningBattle.entrustTurn = isEntrusted;
}
