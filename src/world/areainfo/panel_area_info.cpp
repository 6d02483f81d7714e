/*
 * Opens the panel for a place on the world map, chooses what to draw in it and keeps it up to date
 * while it is seen. The static Show methods look the place up, set all four members that describe
 * it, so that nothing of the former place remains, and call ShowPanel, which ends in UpdateUI.
 * UpdateUI picks the drawing method by the first member that is set. While the panel is enabled, a
 * timer calls Tick for the figures that change with time, and the back button or a drag of the map
 * closes it.
 */
#include "world/areainfo/panel_area_info.h"

#include "core/back_button.h"
#include "core/central_timer.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/battle_fields.h"
#include "data/tables/instances.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_town_list.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(PanelAreaInfo)

void PanelAreaInfo::Describe(engine::ComponentClass& type) {
    // Operations are registered under strings, so a method can be renamed in C++ while its string,
    // and with it whatever calls by that string, stays as it is.
    type.Operation("ClosePanel", &PanelAreaInfo::ClosePanel);
    type.Operation("EnterInstance", &PanelAreaInfo::EnterInstance);
    type.Operation("AutoClearInstance", &PanelAreaInfo::AutoClearInstance);
    type.Operation("Recon", &PanelAreaInfo::Recon);
    type.Operation("ManageTown", &PanelAreaInfo::ManageTown);
    type.Operation("SetDefenceUnitDeck", &PanelAreaInfo::SetDefenceUnitDeck);
    type.Operation("CollectTax", &PanelAreaInfo::CollectTax);
    type.Operation("SetBattleFieldDefenseDeck", &PanelAreaInfo::SetBattleFieldDefenseDeck);
    type.Operation("ShowBattleInfo", &PanelAreaInfo::ShowBattleInfo);
}

// ---- Opening and closing

static constexpr std::string_view panelName = "Tooltip_AreaInfo";

PanelAreaInfo* PanelAreaInfo::Open() {
    UIComponents& screens = UIComponents::instance();
    // A hidden panel still exists but counts as not open. ClosePopup, RefreshUI and the other
    // static helpers rely on this to leave it alone.
    return screens.IsActiveSelf(panelName) ? screens.Item(panelName)->Get<PanelAreaInfo>() : nullptr;
}
// Finds the panel even when it is hidden, unlike Open, and builds it from the prefab only if there
// is none. The new object is given the same panelName that the lookups here use. The result may be
// null, and the callers test it.
PanelAreaInfo* PanelAreaInfo::GetOrCreate() {
    if (engine::Object* const panel = UIComponents::instance().Item(panelName))
        return panel->Get<PanelAreaInfo>();
    return Util::InstantiateOnUIRoot<PanelAreaInfo>(PrefabsLib::areaInfo(), {.targetName = panelName});
}

void PanelAreaInfo::Show(int townId) {
    const MyUserData& player = Mine();
    // Looked up before the panel is, so that an unknown town creates nothing and leaves an open
    // panel as it was.
    const auto& town = (*player.towns)[townId];
    PanelAreaInfo* const panel = town ? GetOrCreate() : nullptr;
    if (!panel) return;
    panel->m_userTown = town;
    // An instance may stand in for the town. Both members are then set, and UpdateUI prefers the
    // instance.
    panel->m_userInstance = player.instances->GetInstanceOverriding(townId);
    panel->m_battleField = nullptr;
    panel->m_userBattleField = nullptr;
    panel->ShowPanel();
}

void PanelAreaInfo::ShowInstance(int instanceId) {
    const MyUserData& player = Mine();
    const auto& instance = (*player.instances)[instanceId];
    PanelAreaInfo* const panel = instance ? GetOrCreate() : nullptr;
    if (!panel) return;
    // Only an instance with the Override entry belongs to a town. Its town is kept beside it, the
    // same pair that Show leaves behind; for other instances the town is null.
    const bool isTowns = instance->instData->entry == ToInt(EnumData::InstanceEntry::Override);
    panel->m_userTown = isTowns ? (*player.towns)[instance->instData->town] : nullptr;
    panel->m_userInstance = instance;
    panel->m_battleField = nullptr;
    panel->m_userBattleField = nullptr;
    panel->ShowPanel();
}

void PanelAreaInfo::ShowBattleField(int battleFieldId) {
    // Unlike towns and instances, a field comes from the data table, so it can be shown without
    // the player holding it.
    const BattleField* const field = Rows<BattleField>()[battleFieldId];
    PanelAreaInfo* const panel = field ? GetOrCreate() : nullptr;
    if (!panel) return;
    panel->m_userTown = nullptr;
    panel->m_userInstance = nullptr;
    panel->m_battleField = field;
    // Null for a field the player doesn't hold, which is what makes ShowBattleField offer the
    // recon button.
    panel->m_userBattleField = (*Mine().battleFields)[battleFieldId];
    panel->ShowPanel();
}

void PanelAreaInfo::ClosePopup() {
    if (PanelAreaInfo* const panel = Open()) panel->ClosePanel();
}

// A panel about a battle field goes on showing that field.
void PanelAreaInfo::RefreshUI() {
    PanelAreaInfo* const panel = Open();
    if (!panel) return;
    const int actingTown = ActingTownId();
    // The instance isn't looked up again: if one is set it goes on being shown, because UpdateUI
    // tests it before the town.
    if (!panel->m_battleField) panel->m_userTown = (*Mine().towns)[actingTown];
    panel->UpdateUI();
}

const BattleField* PanelAreaInfo::battleField() {
    const PanelAreaInfo* const panel = Open();
    return panel ? panel->m_battleField : nullptr;
}
void PanelAreaInfo::EnableReconBtn(bool isEnable) {
    if (const PanelAreaInfo* const panel = Open())
        Util::SetButtonEnable(panel->Part("BottomBtn/BtnRecon"), isEnable);
}

void PanelAreaInfo::ShowPanel() {
    PanelTownList::Close();  // the town list takes the same room
    // The base class opens the panel first; the contents are drawn last, when the object is
    // visible and the main menu is out of the way.
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    PanelWorldMapMain::Toggle(false);
    setVisible(true);
    UpdateUI();
}
// Reached from the back button, a drag of the map, the panel's own buttons and ClosePopup. It
// undoes what ShowPanel did: the panel is hidden and the main menu returns.
void PanelAreaInfo::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    // The map controller may be gone already, for example while the scene is being left.
    if (WorldMapController* const map = WorldMapController::instance()) map->UnfocusTown();
    setVisible(false);
    PanelWorldMapMain::Toggle(true);
}

void PanelAreaInfo::OnEnabled() {
    // Timer and back button are tied to being enabled, so a hidden panel neither ticks nor catches
    // the back button. OnDisabled must remove exactly the same pairs of object and method.
    CentralTimer::instance().AddTimer(1, {this, &PanelAreaInfo::Tick});
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->AddBackButtonListener({this, &PanelAreaInfo::ClosePanel});
}
void PanelAreaInfo::OnDisabled() {
    // The timer may have been destroyed before the panel when everything is torn down, so its
    // existence is asked about first.
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &PanelAreaInfo::Tick});
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &PanelAreaInfo::ClosePanel});
}
// The panel closes when the player drags the map.
void PanelAreaInfo::OnUpdate() {
    const auto* const camera = WorldMapCameraController::instance();
    if (camera && camera->isPanning()) ClosePanel();
}

// ---- Contents

void PanelAreaInfo::ShowGroups(const std::vector<std::string_view>& shown) const {
    // The full list of what can be switched. A group that a drawing method asks for but that is
    // missing here would be neither shown nor hidden, so a new group must be added in both places.
    constexpr std::string_view groups[] = {"Top/name",
                                           "Top/AreaType",
                                           "Top/State",
                                           "Top/inst_stateCondition",
                                           "Top/Sprite",
                                           "Top/inst_unit",
                                           "Top/governor",
                                           "Top/inst_MayorEffect",
                                           "Top/governorskill",
                                           "Top/AutoClear",
                                           "Top/AutoClearState",
                                           "Top/BattleFieldType",
                                           "InfoListTown",
                                           "InfoListTown2",
                                           "InfoListNoTown",
                                           "InfoListEvent",
                                           "InfoListBattleField",
                                           "BottomResources",
                                           "BottomItemList",
                                           "BattleFieldGoods",
                                           "BottomBtn/BtnEnter",
                                           "BottomBtn/BtnAutoClear",
                                           "BottomBtn/BtnRecon",
                                           "BottomBtn/BtnManageTown",
                                           "BottomBtn/BtnDefense",
                                           "BottomBtn/BtnTax",
                                           "BottomBtn/BtnBattleFieldDefense",
                                           "BottomBtn/BtnBattleFieldRecon"};
    // Whole paths are compared, so asking for "Top/AutoClear" doesn't bring up
    // "Top/AutoClearState". Each group is set on every call, which clears away what the former
    // place had shown.
    for (const std::string_view group : groups)
        Util::SetObjectVisible(Part(group), std::ranges::count(shown, group) > 0);
}

void PanelAreaInfo::UpdateUI() {
    // The instance comes before the town because both are set when an instance stands in for a
    // town. With no member set nothing is drawn.
    if (m_userInstance)
        ShowInstance();
    else if (m_userTown)
        ShowTown();
    else if (m_battleField)
        ShowBattleField();
}

// Refreshes the amounts that grow by themselves, and the whole panel when the town has changed hands.
void PanelAreaInfo::Tick() {
    // Nothing about an instance grows with time. The return also matters when a town is set beside
    // it: ShowInstance doesn't renew m_isOwnTown, so the comparison below could ask for a full
    // drawing on every tick.
    if (m_userInstance) return;
    // ShowTown stores the new ownership, so the change leads to one full drawing and the next
    // ticks are light again.
    if (m_userTown && m_userTown->IsOwnTerritory() != m_isOwnTown) return UpdateUI();
    // Only castles gather goods, so the player's other towns need no refresh.
    if (m_userTown && m_userTown->IsOwnCastle()) ShowHarvest();
    // Besides the time and the gauges, this call notices the end of a holding and then asks the
    // map for news.
    if (m_userBattleField) ShowOccupation();
}
