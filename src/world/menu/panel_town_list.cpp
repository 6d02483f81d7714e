/*
 * Shows the towns as a sorted list of rows, one of which is focused, and offers what can be done
 * with the focused town or with all of them. The panel keeps only town ids; each row looks its
 * town up again when it is drawn, so new data need no copying. While the list is open it listens
 * to changes of the towns and to the back button, and closing it ends both. A tap on a row goes up
 * to the panel, which moves the focus, redraws the two rows concerned and leads the camera to the
 * town.
 */
#include "world/menu/panel_town_list.h"

#include "core/back_button.h"
#include "core/features.h"
#include "core/scene_util.h"
#include "data/tables/units.h"
#include "engine/widgets/sprite.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/application_popups.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/value_tweens.h"
#include "ui/widget_util.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/harvest_town.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"
#include "world/nation/popularity.h"
#include "world/town/popup_town_info_list.h"
#include "world/town/town_buttons.h"

using EnumData::GoodsType;

COMPONENT(PanelTownList)
COMPONENT(TownListItem)

void PanelTownList::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Field("grid", &PanelTownList::m_grid);
    type.Operation("UpdateTown", &PanelTownList::UpdateTown);
    type.Operation("SortByRegion", &PanelTownList::SortBy<sortType::regionName>);
    type.Operation("SortByName", &PanelTownList::SortBy<sortType::townName>);
    type.Operation("SortByStatus", &PanelTownList::SortBy<sortType::status>);
    type.Operation("SortByMayor", &PanelTownList::SortBy<sortType::mayor>);
    type.Operation("SortByPopularity", &PanelTownList::SortBy<sortType::popularity>);
    type.Operation("HarvestAll", &PanelTownList::HarvestAll);
    type.Operation("GoMyCapital", &PanelTownList::GoMyCapital);
    type.Operation("GoToSelectedTown", &PanelTownList::GoToSelectedTown);
    type.Operation("OnTownInfoListBtn", &PanelTownList::OnTownInfoListBtn);
    type.Operation("ShowTownPopularity", &PanelTownList::ShowTownPopularity);
}

void PanelTownList::Close() {
    UIComponents& screens = UIComponents::instance();
    for (const char* const list : {"TownList", "Towncitylist"})  // on the map, and within a town
        if (screens.IsActiveSelf(list)) screens.Item(list)->Get<PanelTownList>()->ClosePanel();
}
void PanelTownList::TogglePanel(bool isVisible) {
    if (isVisible)
        ShowPanel();
    else
        ClosePanel();
}

// The list opens again when the player returns to the map from another scene.
void PanelTownList::ShowPanelImpl() {
    PanelAreaInfo::ClosePopup();
    WorldMapControlFlow::instance().isOpenTownList = true;
    const UserTowns& towns = *Mine().towns;
    // The town the player is acting in takes the focus if it is their own castle. Otherwise the
    // earlier focus stays, and the capital is taken only when there has been none, which the id 0
    // stands for.
    if (const auto& acting = towns[ActingTownId()]; acting && acting->IsOwnCastle())
        m_focusedTownID = acting->id;
    else if (m_focusedTownID == 0)
        m_focusedTownID = towns.GetCapitalTownId();
    // Closing must remove exactly this pair of object and method, as it does below, or the towns
    // would go on calling a closed list.
    Mine().towns->deserializeCallback.Add({this, &PanelTownList::UpdateGrid});
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->AddBackButtonListener({this, &PanelTownList::ClosePanel});
    Util::SetObjectVisible(object().Find("3Btn/Btn_tax"), Features::Manager::IsEnabled("전체징수"));
    OnTownListToggled.Raise(false);
    ShowArrows();
    UpdateGrid();
    // The search needs the ids that UpdateGrid has just put in order. A focused town that isn't in
    // the list leaves the grid where it is.
    const auto focused = std::ranges::find(m_towns, m_focusedTownID);
    if (focused != m_towns.end()) m_grid->SetPostion(static_cast<int>(focused - m_towns.begin()));
}
void PanelTownList::ClosePanelImpl() {
    if (WorldMapController* const map = WorldMapController::instance()) map->UnfocusTown();
    OnTownListToggled.Raise(true);
    WorldMapControlFlow::instance().isOpenTownList = false;
    Mine().towns->deserializeCallback.Remove({this, &PanelTownList::UpdateGrid});
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &PanelTownList::ClosePanel});
}
void PanelTownList::OnDestroyed() {
    // The panel can be destroyed while it is open, and then the towns would keep a callback into a
    // dead object.
    Mine().towns->deserializeCallback.Remove({this, &PanelTownList::UpdateGrid});
}

void PanelTownList::UpdateGrid() {
    m_towns.clear();
    // The ids are collected anew each time, as new data may add or remove towns as well as change
    // their order.
    for (const auto& town : WorldMapControlFlow::GetSortedTownList(ms_curSortingOrder, ms_isDescend))
        m_towns.push_back(town->id);
    m_grid->ChangeItem(m_towns);
}
void PanelTownList::UpdateTown(int townId) {
    const auto place = std::ranges::find(m_towns, townId);
    // An id that isn't in the list is ignored, so callers may pass 0 or a town that has been lost.
    if (place != m_towns.end()) m_grid->UpdateCellData(static_cast<int>(place - m_towns.begin()));
}

// ---- The order of towns

// A second tap on a column reverses the order.
void PanelTownList::SortingList(sortType order) {
    // This must be worked out before the new column is stored. Tapping Status while the list is
    // sorted by region gives ascending order, a second tap descending, a third ascending again;
    // another column starts ascending.
    ms_isDescend = order == ms_curSortingOrder && !ms_isDescend;
    ms_curSortingOrder = order;
    ShowArrows();
    UpdateGrid();
}
void PanelTownList::ShowArrows() const {
    constexpr std::pair<const char*, sortType> columns[] = {{"Header/Region", sortType::regionName},
                                                            {"Header/Town", sortType::townName},
                                                            {"Header/Status", sortType::status},
                                                            {"Header/Mayor", sortType::mayor},
                                                            {"Header/Popularity", sortType::popularity}};
    for (const auto& [path, order] : columns) {
        engine::Object* const column = object().Find(path);
        auto* const arrow = Util::GetSpecificComponent<engine::Sprite>(column, "arrow");
        if (!arrow) continue;
        // Only the column in use shows its arrow. The others are turned as well, which isn't seen.
        arrow->object().SetActive(order == ms_curSortingOrder);
        arrow->object().SetLocalRotation(ms_isDescend ? -90.0f : 90.0f);
    }
}

// ---- The player's actions

void PanelTownList::ClickTownListItem(int townId) {
    // The focus has to move before the rows are redrawn, because each row compares its id with
    // focusedTownID to set its background. The old row loses it and the new one gains it.
    const int before = std::exchange(m_focusedTownID, townId);
    UpdateTown(before);
    UpdateTown(townId);
    // The camera puts the town into the middle of the part that the list doesn't cover.
    constexpr engine::Vec2 covered{0, 1.3f};
    const WorldMapController* const map = WorldMapController::instance();
    const engine::Object* const marker = map ? map->GetTownObj(townId) : nullptr;
    auto* const camera = WorldMapCameraController::instance();
    // Aiming below the town moves it up in the view: for a marker at (3, 5) the camera goes to (3,
    // 3.7).
    if (marker && camera) camera->ZoomAndMoveCamera(marker->position().xy() - covered, 1, 0.5f);
}

void PanelTownList::HarvestAll() { StartRoutine(SendHarvestAll()); }
engine::Routine PanelTownList::SendHarvestAll() {
    // When this returns true, no harvest is started.
    if (Harvest::TellStoresAreFull()) co_return;
    // The towns are harvested in the order in which the list shows them. The sums are read only
    // after this wait, and if both are 0 no result is shown.
    co_await WorldMapControlFlow::HarvestAll(ms_curSortingOrder, ms_isDescend);
    const WorldMapControlFlow& taxes = WorldMapControlFlow::instance();
    if (taxes.sumFood != 0 || taxes.sumSilver != 0) Util::ShowHarvestAll(taxes.sumFood, taxes.sumSilver);
    m_grid->Refresh();
}

void PanelTownList::GoMyCapital() {
    const int capital = Mine().towns->GetCapitalTownId();
    // The id 0 means that there is no capital to go to.
    if (capital == 0) return;
    if (WorldMapController* const map = WorldMapController::instance()) map->GoMyCapital();
    ClickTownListItem(capital);  // leads the camera on, beside the list
}

void PanelTownList::GoToSelectedTown() {
    // The focused town may no longer be among the player's towns.
    const auto& town = (*Mine().towns)[m_focusedTownID];
    if (!town) return;
    // A town under attack can't be entered. The player is told how long it lasts, and the list
    // stays open.
    if (town->isUnderAttack())
        return PanelPopupCenterText::Show(
            Util::GetTownInvadedMessage(town->townStatus(), TimeSpan::FromSeconds(town->remainSec())), 1);
    const int townId = m_focusedTownID;
    ClosePanel();
    // Within a town the scene changes over to the other town; from the map, the control flow opens
    // it.
    if (TownButtons* const scene = TownButtons::instance())
        scene->ChangeTown(townId);
    else
        WorldMapControlFlow::instance().ManageTown(townId);
}

void PanelTownList::ShowTownPopularity() {
    if (m_focusedTownID != 0) PanelPopupPopularityTown::Show(m_focusedTownID);
}

// PopupTownInfoList shows the same towns with their yields and defenders.
void PanelTownList::OnTownInfoListBtn() { PopupTownInfoList::Show(); }

// ---- A row of the list

void TownListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &TownListItem::OnClick);
}

void TownListItem::OnClick() {
    if (WorldMapController* const map = WorldMapController::instance()) map->UnfocusTown();
    // The row only reports its id. The focus belongs to the panel, which has to redraw the row
    // that had it before as well.
    if (auto* const list = object().GetInParents<PanelTownList>()) list->ClickTownListItem(m_townId);
}

// Draws how full a town's store is. The maximum is at least 1, so a town without storage doesn't
// divide by zero, and the amount is cut off at the maximum. Of 200, an amount of 120 gives a share
// of 0.6 and a yellow bar, exactly 100 is still red, and 200 or more is green with the effect.
static void ShowStore(engine::Object* gauge, const UserTown& town, GoodsType goods) {
    auto* const bar = gauge ? Util::GetSpecificComponent<engine::Sprite>(gauge, "bar") : nullptr;
    if (!bar) return;
    const int max = std::max(town.GetTownStorageMax(goods), 1),
              now = std::min(town.GetHarvestAmount(goods), max);
    const float share = static_cast<float>(now) / static_cast<float>(max);
    const bool isFull = now == max;
    // The movement starts from what the bar shows now: a fill of 0.25 with a maximum of 200 starts
    // at 50.
    GaugeScaleTween::Apply(bar, nullptr, static_cast<int>(bar->fillAmount * static_cast<float>(max)), now,
                           max, 0.5f);
    Util::SetUISpriteColor(gauge->Find("bar"), isFull         ? engine::Color{0, 1, 0}
                                               : share > 0.5f ? engine::Color{1, 0.92f, 0.016f}
                                                              : engine::Color{1, 0, 0});
    Util::SetObjectVisible(gauge->Find("effect"), isFull);
}

// Rows are used again for other towns, so each mark is set both ways and a missing mayor clears
// the label; otherwise the row would keep traces of its last town.
void TownListItem::UpdateData(const int& townId) {
    m_townId = townId;
    const auto& town = (*Mine().towns)[townId];
    if (!town) return;
    const auto* const list = object().GetInParents<PanelTownList>();
    Util::SetObjectVisible(object().Find("bg"), list && list->focusedTownID() == townId);
    Util::SetObjectVisible(object().Find("icon_capital"), town->isCapital);
    Util::SetObjectVisible(object().Find("icon_battle"), town->isUnderAttack());
    constexpr engine::Color ofCapital{1, 0.376f, 0};
    const engine::Color color = town->isCapital ? ofCapital : engine::Color();
    const auto mayor = town->mayerUnit();
    Util::SetUILabel(object().Find("name_area"), color, town->localizedRegionName());
    Util::SetUILabel(object().Find("name_city"), color, town->localizedTownName());
    Util::SetUILabel(object().Find("name_governor"), color,
                     mayor ? LocalizedText(mayor->unitInfo()->name) : "");
    ShowPopularityGrade(object().Find("riot_value"), town->popularityGrade());
    ShowStore(object().Find("icon_storage_full_food"), *town, GoodsType::Food);
    ShowStore(object().Find("icon_storage_full_silver"), *town, GoodsType::Silver);
}
