/*
 * Opens a tabbed popup whose contents come from the mode it is given: the mode supplies the tab
 * labels, and the position of a pressed tab among its siblings selects the items passed to the
 * catalogue.
 */
#include "heroes/treasures/popup_obtainable_treasure_book.h"

#include "core/looks/prefabs_lib.h"
#include "heroes/treasures/treasure_catalogue.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupObtainableTreasureBook)

void PopupObtainableTreasureBook::Show(std::unique_ptr<TreasureBook::ObtainableBookMode> mode) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupObtainableTreasureBook>(PrefabsLib::obtainableTreasurePopup());
    if (!popup) return;
    popup->m_mode = std::move(mode);
    popup->ShowPanel();
}

void PopupObtainableTreasureBook::ShowPanelImpl() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!m_mode || !tabs) return;
    const std::vector<std::string_view> labels = m_mode->GetTabs();
    // The template has a fixed set of buttons. With two labels and four buttons, the last two are
    // hidden.
    for (std::size_t i = 0; i < tabs->buttons().size(); ++i) {
        engine::Object& tab = tabs->buttons()[i]->object();
        tab.SetActive(i < labels.size());
        if (i < labels.size()) Util::SetUILabel(tab.Find("Label"), labels[i]);
    }
    // The handler is added before the first tab is selected, so that a change reported by the
    // selection already reaches it.
    tabs->OnTabChanged.Add({this, &PopupObtainableTreasureBook::OnTabChanged});
    tabs->SelectTab(0);
}

void PopupObtainableTreasureBook::OnTabChanged(ZorvikButton& button) {
    if (auto* const catalogue = object().GetInChildren<TreasureCatalogue>(true))
        catalogue->Show(m_mode->GetObtainableItems(button.object().siblingIndex()));
}
