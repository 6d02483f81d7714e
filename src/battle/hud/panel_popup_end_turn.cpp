/*
 * Builds a popup with four buttons that settles who finishes the player's turn: the computer for
 * this turn, the computer until the battle ends, or nobody, with the remaining units set to done.
 * CreateInstance makes the popup and binds the deeds to its buttons; OnSetContext fills in the
 * texts and the condition for the confirm button.
 */
#include "battle/hud/panel_popup_end_turn.h"

#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "net/plugin_manager.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupEndTurn)

static void LeaveBattleToComputer() {
    UIComponents::instance().TurnOffAllButtons();
    AiTurns::instance().TurnOnAI();
    PluginManager::TrackCommodity(EnumData::GoodsType::Silver, "총위임", 0, true);
}

// With an ordered unit turn just the turn's owner is finished; otherwise it is the current side's
// units that are active and not yet done. If no unit is left, no routine starts.
static void CompleteActionAllUnits() {
    constexpr auto reason = EnumData::UnitActionChangeReason::turnComplete;
    ControlFlow::Units units;
    if (runningBattle.isOrderedUnitTurn) {
        UnitData* const unit = UnitTurns().unitTurnOwner();
        if (!unit) return;
        // In multiplay the end of the unit's turn is given as an order to stay, and nothing is
        // completed here directly.
        if (TheBattle().isMultiplayMode())
            return void(Orders::Give({.deed = Order::Deed::Stay, .unit = *unit}));
        units = {unit};
    } else {
        for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(runningBattle.currentTurnOwner))
            if (unit->isActive() && !unit->isCompleteAction()) units.push_back(unit);
    }
    if (!units.empty()) Turns().StartRoutine(Turns().UnitActionCompleted(units, reason));
}

PanelPopupEndTurn* PanelPopupEndTurn::CreateInstance() {
    engine::Object* const object =
        Util::InstantiateOnUIRoot(PrefabsLib::m_common_popupBtn4(), {.targetName = "PanelPopupEndTurn"});
    auto* const popup = object ? object->Add<PanelPopupEndTurn>() : nullptr;
    if (!popup) return nullptr;
    // Button 3, the cancel, gets no deed here.
    const auto bind = [popup](PopupEvent& button, void (*deed)()) {
        button.Add({popup, [popup, deed] {
                        popup->ClosePanel();  // closed first, so that the battle goes on
                        deed();
                    }});
    };
    bind(popup->OnBtn1, [] { AiTurns::instance().TurnOnAIAtMyTurn(); });
    bind(popup->OnBtn2, LeaveBattleToComputer);
    bind(popup->OnBtn4, CompleteActionAllUnits);
    return popup;
}

void PanelPopupEndTurn::OnSetContext() {
    const SceneDataPipe& battle = TheBattle();
    const UnitData* const unit = battle.isMultiplayMode() ? UnitTurns().unitTurnOwner() : nullptr;
    SetTitle("확인 메세지");
    SetLabel2("행동을 마치지 않은 부대가 남아 있습니다.\n정말 턴을 종료하시겠습니까?");
    Util::SetObjectVisible(Part("4btn/Hint"), true);
    Util::SetUILabel(Part("4btn/Hint"), "위임은 이번 턴만, 총위임은 전투가 끝날 때까지 컴퓨터가 지휘합니다.");
    SetButton(1, "위임");
    SetButton(2, "총위임");
    SetButton(3, "취소");
    // In multiplay the condition holds only while the turn's owner is an own unit; without an
    // owner, unit is null and it fails. In other modes it is true.
    SetButton(4, "확인", orange,
              !battle.isMultiplayMode() || (unit && unit->unitSide() == Zorvik::UnitSide::OWN));
}
