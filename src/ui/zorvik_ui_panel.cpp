/*
 * Shows and hides a panel. Both ways call the base first and then stop if the panel is already in
 * the wished state, so the hooks and the battle's time check run once for each change.
 */
#include "ui/zorvik_ui_panel.h"

#include "battle/unit_selection_guider.h"
#include "core/loaded_scene_check_util.h"
#include "ui/ui_components.h"

void ZorvikUIPanel::Describe(engine::ComponentClass& type) {
    type.Operation("ShowPanel", &ZorvikUIPanel::ShowPanel);
    type.Operation("ClosePanel", &ZorvikUIPanel::ClosePanel);
}

void ZorvikUIPanel::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    if (object().IsActiveSelf()) return;
    object().SetActive(true);
    // The default is added only if no other action has been set before; it is raised on closing.
    if (UpdateButtonStates.IsEmpty())
        UpdateButtonStates.Add({&UIComponents::instance(), &UIComponents::UpdateButtonStatesForClosePanel});
    ShowPanelImpl();
    OnShowPanel();
    if (LoadedSceneCheckUtil::isBattleMap()) UnitSelectionGuider::instance().StopCheckTime();
}

void ZorvikUIPanel::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    if (!object().IsActiveSelf()) return;
    ClosePanelImpl();
    object().SetActive(false);
    UpdateButtonStates.Raise();
    OnClosePanel();
    if (LoadedSceneCheckUtil::isBattleMap()) UnitSelectionGuider::instance().StartCheckTime();
}
