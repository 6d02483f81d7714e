/*
 * Shows the mayor of one town, whose id the panel keeps, and redraws title, name, face and effects
 * from the player's data. Other code reaches the panel through static functions, which look it up
 * by name at every call and do nothing when it is absent. The id is first the acting town, and
 * RefreshUI can replace it. A tap on the face or on the button opens the choice of another mayor.
 */
#include "world/court/panel_governor_info.h"

#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/unit_ui.h"
#include "world/court/panel_change_king.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PanelGovernorInfo)

void PanelGovernorInfo::Describe(engine::ComponentClass& type) {
    type.Operation("OnChangeMayor", &PanelGovernorInfo::OnChangeMayor);
}

PanelGovernorInfo* PanelGovernorInfo::Find() {
    engine::Object* const box = Util::GetUIObjectOnRoot("Profile_ governor");
    return box ? box->Get<PanelGovernorInfo>() : nullptr;
}
void PanelGovernorInfo::Toggle(bool show) {
    if (PanelGovernorInfo* const box = Find()) box->object().SetActive(show);
}
void PanelGovernorInfo::RefreshUI(int townId) {
    PanelGovernorInfo* const box = Find();
    if (!box) return;
    box->m_townId = townId;
    box->UpdateUI();
}
// News of other towns is dropped: while the panel shows town 5, a call for town 7 draws nothing.
void PanelGovernorInfo::OnMayorUpdated(int townId) {
    if (PanelGovernorInfo* const box = Find(); box && box->m_townId == townId) box->UpdateUI();
}

void PanelGovernorInfo::OnStarted() {
    m_townId = ActingTownId();
    UpdateUI();
}

void PanelGovernorInfo::UpdateUI() {
    const Town* const row = Rows<Town>()[m_townId];
    Util::SetUILabel(object().Find("Town"),
                     {"{0} {1}", row ? std::string_view(row->name) : std::string_view(), "태수"});
    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[m_townId];
    // A town without an entry counts as one without a mayor: the name becomes empty, the face
    // unknown, and the effects get null for both hero and town.
    const auto mayor = town ? player.GetMayorUnit(m_townId) : nullptr;
    Util::SetUILabel(object().Find("Name"),
                     mayor ? std::string_view(mayor->unitInfo()->name) : std::string_view());
    if (auto* const face = object().GetInChildren<UnitUI>(true)) {
        if (mayor)
            face->SetUserUnit(mayor.get());
        else
            face->SetUnknown();
        // The handler is assigned, not added, so repeated updates still open the choice once for
        // each tap.
        face->OnClickHandler = [](UnitUI&) { PanelChangeKing::ShowChangeMayor(); };
    }
    if (auto* const effect = object().GetInChildren<MayorEffectUI>(true))
        effect->SetMayorEffect(mayor, mayor ? town : nullptr);
}

void PanelGovernorInfo::OnChangeMayor() { PanelChangeKing::ShowChangeMayor(); }
