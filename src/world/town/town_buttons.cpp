/*
 * Handles the buttons around the town scene: moving to another town, opening other screens, and
 * showing the levels of the nation's stores. ChangeTown is the path by which the arrows, the list
 * of towns and the popup for several buildings switch the scene. It checks the town first, then
 * makes it the acting one and redraws what depends on it. The arrows have to be renewed whenever
 * the acting town or the order of the list changes.
 */
#include "world/town/town_buttons.h"

#include "battle/deck/battle_deck.h"
#include "data/tables/towns.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/application_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/court/panel_governor_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_town_list.h"
#include "world/soldiers/panel_soldier_training.h"
#include "world/town/panel_popup_upgrade_building.h"
#include "world/town/panel_popup_upgrade_building_all.h"
#include "world/town/popup_town_info_list.h"
#include "world/town/town_info.h"
#include "world/town/town_main_controller.h"

using EnumData::TownBuildingType;

COMPONENT(TownButtons)

void TownButtons::Describe(engine::ComponentClass& type) {
    type.Operation("PrevTown", &TownButtons::PrevTown);
    type.Operation("NextTown", &TownButtons::NextTown);
    type.Operation("GoBack", &TownButtons::GoBack);
    type.Operation("GoRecon", &TownButtons::GoRecon);
    type.Operation("SetDefenseDeck", &TownButtons::SetDefenseDeck);
    type.Operation("UpgradeTotalFood", &TownButtons::UpgradeTotalFood);
    type.Operation("UpgradeTotalSilver", &TownButtons::UpgradeTotalSilver);
    type.Operation("ShowSoldierUI", &TownButtons::ShowSoldierUI);
    type.Operation("ShowTownList", &TownButtons::ShowTownList);
    type.Operation("OnClickTownManagement", &TownButtons::OnClickTownManagement);
}

void TownButtons::UpdateButtonsUI() {
    // The two store levels belong to the player, not to a town, so they are shown even when there
    // is no acting town.
    const UserInfo& user = *Mine().info;
    Util::SetUILabel(object().Find("BtnTotalFood/LV"), {"LV.{0}", user.maxFoodLev});
    Util::SetUILabel(object().Find("BtnTotalSilver/LV"), {"LV.{0}", user.maxSilverLev});
    const auto town = ActingTown();
    Util::SetObjectVisible(object().Find("BtnMoveCapital"), town && !town->isCapital);
    // A missing town gives two null neighbours, which hides both arrows below.
    std::tie(m_prev, m_next) = TownNeighbours(town.get());
    for (const auto& [name, neighbour] : {std::pair("BtnLeft", m_prev), std::pair("BtnRight", m_next)}) {
        engine::Object* const arrow = object().Find(name);
        Util::SetObjectVisible(arrow, neighbour != nullptr);
        if (arrow && neighbour) Util::SetUILabel(arrow->Find("Label"), neighbour->townInfo->name);
    }
}

// ---- The way to other towns

void TownButtons::GoTo(const UserTown* town) {
    // The neighbour was stored when the buttons were last drawn and may have changed hands since,
    // so its ownership is tested at the tap. The result is dropped because ChangeTown reports an
    // attack itself.
    if (town && town->IsOwnTerritory()) ChangeTown(town->id);
}

// Returns false with nothing changed if the town is unknown or under attack. Callers rely on this:
// the list stays open and the upgrade popup keeps its former town.
bool TownButtons::ChangeTown(int townId) {
    const auto& town = (*Mine().towns)[townId];
    if (!town) return false;
    if (town->isUnderAttack()) {
        PanelPopupCenterText::Show(
            Util::GetTownInvadedMessage(town->townStatus(), TimeSpan::FromSeconds(town->remainSec())), 1);
        return false;
    }
    // Has to precede the redrawing below; UpdateButtonsUI, for one, takes its town and neighbours
    // from the acting town.
    ActingTownId() = townId;
    if (TownMainController* const scene = TownMainController::instance()) scene->Init();
    TownInfo::Refresh();
    PanelGovernorInfo::RefreshUI(townId);
    UpdateButtonsUI();
    return true;
}

// ---- Ways to other screens

void TownButtons::GoBack() { WorldMapControlFlow::ChangeScene("WorldMap", false); }
void TownButtons::GoRecon() { WorldMapControlFlow::ChangeScene("Recon", false); }

void TownButtons::SetDefenseDeck() {
    if (!BattleDeck::Begin({.mode = EnumData::BattleMode::DefenseDeck})) return;
    if (TownMainController* const scene = TownMainController::instance())
        scene->ShowBattleDeckUI(true, false);
}

// The stores belong to the nation, so the popup treats these types apart from the buildings of the
// acting town.
void TownButtons::UpgradeTotalFood() { PanelPopupUpgradeBuilding::Show(TownBuildingType::USER_TOTAL_FOOD); }
void TownButtons::UpgradeTotalSilver() {
    PanelPopupUpgradeBuilding::Show(TownBuildingType::USER_TOTAL_SILVER);
}
void TownButtons::ShowSoldierUI() { PanelSoldierTraining::Show(); }
void TownButtons::ShowTownList() {
    engine::Object* const list = UIComponents::instance().Item("Towncitylist");
    // Passes the opposite of the present state, so the same button opens and closes the list.
    if (list) list->Get<PanelTownList>()->TogglePanel(!list->IsActiveSelf());
}
// Passes false because the popup is opened from the scene here, so it has no list of towns to
// close and bring back.
void TownButtons::OnClickTownManagement() { PanelPopupUpgradeBuildingAll::Show(ActingTown(), false); }
