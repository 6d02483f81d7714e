/*
 * Lists the player's units in a panel and lets one of them be picked, beside a button that counts
 * those still able to act. Opening the panel builds a slot for each unit and selects the first
 * living one. SelectUnit moves the focus, the flickering, the cursor and the camera to the chosen
 * unit, and ClosePanelImpl takes back the flickering and the cursor.
 */
#include "battle/hud/panel_own_troop_info.h"

#include "battle/flow/control_flow.h"
#include "battle/hud/unit_slot.h"
#include "battle/show/unit_cursor.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/scene_util.h"
#include "engine/widgets/grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"

COMPONENT(PanelOwnTroopInfo)

using Zorvik::UnitSide;

// How many of the player's units can still act.
static LocalizedText CountOwn(const char* format) {
    const TroopMan& troops = TroopMan::instance();
    return {format, troops.GetActionNoCompletedUnitCnt(UnitSide::OWN),
            troops.GetAvailableUnitCnt(UnitSide::OWN)};
}

namespace {

class ClickTroopInfo : public ZorvikUIButton {
    void OnCreated() override {
        ControlFlow& turns = Turns();
        // These events can change the numbers while the button is on the screen; OnEnabled covers
        // what happened while it was off.
        for (engine::Event<>* const event :
             {&turns.OnActionReverted, &turns.OnActionCountChanged, &turns.OnTurnOwnerChanged})
            event->Add({this, &ClickTroopInfo::UpdateUnitCount});
    }
    void OnEnabled() override { UpdateUnitCount(); }
    void UpdateUnitCount() { Util::SetUILabel(object().Find("Num"), CountOwn("({0}/{1})")); }

    void UpdateButtonState() override { UIComponents::instance().TurnOffAllButtons(); }
    void OnClickImpl() override {
        engine::Object* const found = UIComponents::instance().Item("OwnTroopPanel");
        if (auto* const panel = found ? found->Get<PanelOwnTroopInfo>() : nullptr) panel->ShowPanel();
    }
};
COMPONENT(ClickTroopInfo)

}  // namespace

void PanelOwnTroopInfo::ShowPanelImpl() {
    engine::Object* const grid = object().Find("UnitSlot/Scroll View/Grid");
    if (!grid) return;
    Extensions::DeleteChild(*grid);
    engine::Ref<engine::Object> first;
    UnitData* firstUnit = nullptr;
    for (UnitData* const unit : TroopMan::instance().GetOrderedUnits(UnitSide::OWN)) {
        // The count before the slot is added is the new slot's index. The click handler needs it,
        // because the slot doesn't exist yet when the handler is made. The children must therefore
        // keep their order while the panel is open.
        const int place = grid->childCount();
        engine::Object* const slot =
            UnitSlot::Create(*grid, *unit, {this, [=, this] { SelectUnit(grid->Child(place), *unit); }});
        // Dead units get a slot too but can't be the first choice, since SelectUnit refuses them.
        if (slot && !firstUnit && unit->isAlive()) first = slot, firstUnit = unit;
    }
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
    Util::SetUILabel(object().Find("Turn"), CountOwn("{0}/{1}"));
    if (firstUnit) SelectUnit(first, *firstUnit);
}

void PanelOwnTroopInfo::SelectUnit(engine::Ref<engine::Object> slot, UnitData& unit) {
    // A click on a dead unit leaves the earlier selection as it is.
    if (unit.isDead()) return;
    // The old selection is cleared before the new one is marked. If the same unit is picked again,
    // the reverse order would leave it without flickering and focus.
    if (m_selectedUnit && m_selectedUnit->figure) m_selectedUnit->figure->SetFlickering(false);
    UnitSlot::SetFocus(m_selectedSlot, false);
    m_selectedSlot = slot;
    m_selectedUnit = &unit;
    UnitSlot::SetFocus(slot, true);
    UnitSlot::ShowDetails(object(), unit);
    if (unit.figure) unit.figure->SetFlickering(true, 0);
    UnitCursor::instance().Focus(&unit);
    if (BattleView* const view = Turns().view) view->MoveCamera(unit);
}

void PanelOwnTroopInfo::ClosePanelImpl() {
    // The figure outlives the panel and would go on flickering on the map.
    if (m_selectedUnit && m_selectedUnit->figure) m_selectedUnit->figure->SetFlickering(false);
    m_selectedUnit = nullptr;
    UnitCursor::instance().Focus(nullptr);
    if (engine::Object* const grid = object().Find("UnitSlot/Scroll View/Grid"))
        Extensions::DeleteChild(*grid);
}
