/*
 * Shows how many heroes were given and their names in one line, separated by commas. Show stores
 * the units before ShowPanel, because the labels are filled from m_userUnits when the popup
 * appears and again when it regains the focus.
 */
#include "ui/popups/panel_popup_recommended_units.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupRecommendedUnits)

void PanelPopupRecommendedUnits::Show(std::vector<std::shared_ptr<UserUnit>> userUnits) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PanelPopupRecommendedUnits>(PrefabsLib::toolTipRecommendedUnits());
    if (!popup) return;
    popup->SetUnits(std::move(userUnits));
    popup->ShowPanel();
}

void PanelPopupRecommendedUnits::SetUnits(std::vector<std::shared_ptr<UserUnit>> userUnits) {
    m_userUnits = std::move(userUnits);
}

void PanelPopupRecommendedUnits::UpdateUI() {
    Util::SetUILabel(object().Find("Count"), {"총 {0}명", m_userUnits.size()});
    auto* const names = Util::GetSpecificComponent<UILabelLocalized>(&object(), "Names");
    if (!names) return;
    // Emptied first, since a repeated UpdateUI would otherwise append the names to those already
    // there.
    names->SetKey("");
    for (const auto& unit : m_userUnits)
        names->Append({unit == m_userUnits.front() ? "{0}" : ", {0}", unit->unitInfo()->name});
}
