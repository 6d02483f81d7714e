/*
 * Creates the popup, fills it with the hero and shows it. The Confirm button is bound to
 * ClosePanel, so it takes the same way out as other closings, and the stored callback is run
 * there.
 */
#include "heroes/lists/panel_popup_add_unit_one.h"

#include "core/looks/prefabs_lib.h"
#include "heroes/lists/hero_info_tag.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/widgets/heroes/unit_common_profile.h"

COMPONENT(PanelPopupAddUnitOne)

void PanelPopupAddUnitOne::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Confirm", &PanelPopupAddUnitOne::ClosePanel);
}

void PanelPopupAddUnitOne::Show(const UserUnit& hero, engine::Callback<void()> onConfirm) {
    auto* const popup = Util::InstantiateOnUIRoot<PanelPopupAddUnitOne>(PrefabsLib::getUnitOne());
    if (!popup) return onConfirm();  // the caller may be waiting for the callback
    // Stored before ShowPanel, so the callback is in place as soon as the popup can be closed.
    popup->m_onConfirm = std::move(onConfirm);
    if (auto* const profile = popup->object().GetInChildren<UnitCommonProfile>(true)) profile->UpdateUI(hero);
    if (const auto* const tags = popup->object().GetInChildren<HeroInfoTag>(true)) tags->SetUnitId(hero.id);
    popup->ShowPanel();
}
