/*
 * Creates the panel from its prefab under the UI root, then shows it.
 */
#include "ui/popups/help_panel.h"

#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"

COMPONENT(HelpPanel)

void HelpPanel::Show() {
    if (auto* const panel = Util::InstantiateOnUIRoot<HelpPanel>(PrefabsLib::helpPanel())) panel->ShowPanel();
}
