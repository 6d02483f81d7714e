/*
 * Ranks the player's castles by the chosen column and shows them in a grid whose selected row is
 * the acting town, an id shared with other screens. A refresh ranks the towns, makes sure that the
 * acting town is one of the player's, and then draws the rows, the head and the buttons of the
 * scene behind. In the town scene, opening the list remembers the scene's town and closing it
 * restores that one, so a selection made in between is temporary unless the player goes there. The
 * resulting order also decides which towns count as neighbours elsewhere.
 */
#include "world/town/popup_town_info_list.h"

#include "battle/deck/battle_deck.h"
#include "core/back_button.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/town_util.h"
#include "engine/widgets/panel.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/court/panel_change_king.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_town_list.h"
#include "world/town/building_upgrades.h"
#include "world/town/panel_popup_upgrade_building_all.h"
#include "world/town/town_buttons.h"
#include "world/town/town_display.h"
#include "world/town/town_main_controller.h"

using EnumData::TownBuildingType;
using EnumData::TownSortType;

COMPONENT(PopupTownInfoList)
COMPONENT(TownInfoListItem)
COMPONENT(TownInfoListSort)

void PopupTownInfoList::Describe(engine::ComponentClass& type) {
    type.Field("grid", &PopupTownInfoList::m_grid);
    type.Operation("ClosePanel", &PopupTownInfoList::ClosePanel);
    type.Operation("AdjustPanelDepth", &PopupTownInfoList::AdjustDepth);
    type.Operation("SortByName", &PopupTownInfoList::SortBy<TownSortType::NAME>);
    type.Operation("SortByMayor", &PopupTownInfoList::SortBy<TownSortType::MAYOR_LV>);
    type.Operation("SortByDefense", &PopupTownInfoList::SortBy<TownSortType::DEFENSE_DECK_COUNT>);
    type.Operation("SortByFood", &PopupTownInfoList::SortBy<TownSortType::FOOD_PLANT_LV>);
    type.Operation("SortBySilver", &PopupTownInfoList::SortBy<TownSortType::SILVER_PLANT_LV>);
    type.Operation("OnBtnGoToTown", &PopupTownInfoList::OnBtnGoToTown);
    type.Operation("OnBtnTownManagement", &PopupTownInfoList::OnBtnTownManagement);
    type.Operation("OnBtnMayorChange", &PopupTownInfoList::OnBtnMayorChange);
    type.Operation("OnBtnDefenseDeck", &PopupTownInfoList::OnBtnDefenseDeck);
}

// The result may be null, for instance for the acting town 0 that UpdateUI sets when the player
// has no towns, so callers have to test it.
static std::shared_ptr<UserTown> TownOf(int townId) { return (*Mine().towns)[townId]; }

// ---- Opening and closing

PopupTownInfoList* PopupTownInfoList::GetInstance() {
    UIComponents& screens = UIComponents::instance();
    // The name has to match the targetName that Show gives to a new popup; otherwise Close and
    // RefreshUI wouldn't find it and Show would create another.
    return screens.IsExist("TownInfoList") ? screens.Item("TownInfoList")->Get<PopupTownInfoList>() : nullptr;
}

void PopupTownInfoList::Show() {
    PopupTownInfoList* list = GetInstance();
    if (!list)
        list = Util::InstantiateOnUIRoot<PopupTownInfoList>(PrefabsLib::popupTownInfoList(),
                                                            {.targetName = "TownInfoList"});
    // An existing popup comes back with its former column and direction, as ShowPanel doesn't
    // reset them.
    if (list) list->ShowPanel();
}
void PopupTownInfoList::Close() {
    if (PopupTownInfoList* const list = GetInstance()) list->ClosePanel();
}
void PopupTownInfoList::RefreshUI() {
    if (PopupTownInfoList* const list = GetInstance()) list->UpdateUI();
}
void PopupTownInfoList::AdjustPanelDepth(bool isBelowDeck) {
    if (PopupTownInfoList* const list = GetInstance()) list->AdjustDepth(isBelowDeck);
}
void PopupTownInfoList::AdjustDepth(bool isBelowDeck) {
    constexpr int above = 51, below = 1;
    if (auto* const panel = object().Get<engine::Panel>()) panel->SetDepth(isBelowDeck ? below : above);
    // The list is drawn again when it returns to the front, because the number of defenders may
    // have changed while the deck screen lay above it.
    if (!isBelowDeck) UpdateUI();
}

void PopupTownInfoList::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    // Must be read before UpdateUI, which may replace the acting town; ClosePanel needs the
    // original one.
    m_shownTown = LoadedSceneCheckUtil::isTownMap() ? ActingTownId() : 0;
    // Comes before UpdateUI, which corrects the acting town only while this object is active.
    setVisible(true);
    UpdateUI();
}
void PopupTownInfoList::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    // Undoes selections made in the list, since the scene still shows its former town. In other
    // scenes m_shownTown is 0 and the selected town stays the acting one. Code that picks a new
    // acting town therefore has to close the list first or set m_shownTown.
    if (m_shownTown != 0) ActingTownId() = m_shownTown;
    setVisible(false);
}
void PopupTownInfoList::OnEnabled() {
    // Listens only while enabled, so that a hidden list doesn't react to the back button.
    // OnDisabled has to name the same object and method to take the listener off again.
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->AddBackButtonListener({this, &PopupTownInfoList::ClosePanel});
}
void PopupTownInfoList::OnDisabled() {
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &PopupTownInfoList::ClosePanel});
}

// ---- The list of towns

static std::pair<int, int> YieldOf(const UserTown& town, TownBuildingType plant) {
    // The leader's bonus is a percentage on top of the plant's value, and fractions are dropped: a
    // value of 55 with a bonus of 15 gives 63.25 and so 63. The bonus is returned as well, for the
    // label and to order towns with equal yields.
    const int bonus = town.GetLeaderEffectBonus(plant);
    const float whole = static_cast<float>(town.GetFunctionValue(plant) * (100 + bonus)) * 0.01f;
    return {static_cast<int>(std::floor(whole)), bonus};
}

// Towns are listed by ascending rank: the best mayors and yields come first, and towns with a full defence.
static std::pair<int, int> RankOf(const UserTown& town, TownSortType type) {
    // Turns "more is better" into an ascending rank: a yield of 1200 with bonus 10 becomes (-1200,
    // -10) and comes before (-900, 0).
    const auto negated = [](std::pair<int, int> yield) { return std::pair(-yield.first, -yield.second); };
    switch (type) {
        case TownSortType::MAYOR_LV: {
            const auto mayor = Mine().GetMayorUnit(town.id);
            // A mayor of level 5 ranks as -5, so a town without a mayor, at 0, comes after those
            // that have one.
            return {mayor ? -mayor->level() : 0, 0};
        }
        case TownSortType::DEFENSE_DECK_COUNT:
            // Not negated: no free slots means a full defence, and 0 is the lowest rank.
            return {TownDisplay::FreeDefenceSlots(town), 0};
        case TownSortType::FOOD_PLANT_LV:
            return negated(YieldOf(town, TownBuildingType::FOOD_PLANT));
        case TownSortType::SILVER_PLANT_LV:
            return negated(YieldOf(town, TownBuildingType::SILVER_PLANT));
        default:
            // Sorting by name gives the towns equal ranks, which leaves them in the order of names
            // that UpdateUI starts with.
            return {};
    }
}

void PopupTownInfoList::UpdateUI() {
    std::vector<std::pair<std::pair<int, int>, int>> ranked;  // filled in the order of names
    for (const auto& town :
         WorldMapControlFlow::GetSortedTownList(WorldMapControlFlow::sortType::townName, false))
        ranked.emplace_back(RankOf(*town, m_sortType), town->id);
    // The sort must be stable: towns of equal rank stay in the order of names, and sorting by name
    // relies on nothing else.
    std::ranges::stable_sort(ranked, {}, [](const auto& each) { return each.first; });
    // Reverses the ties as well. That is how the order of names can be turned round, though its
    // ranks are equal.
    if (m_isReversed) std::ranges::reverse(ranked);
    m_towns.clear();
    for (const auto& [rank, id] : ranked) m_towns.push_back(id);
    // While the list is hidden, the player may act on a town of others.
    if (const auto acting = TownOf(ActingTownId());
        object().IsActive() && (!acting || !acting->IsOwnCastle()))
        ActingTownId() = m_towns.empty() ? 0 : m_towns.front();
    // The rows and the head read the acting town, so both are drawn after it has been corrected
    // above.
    m_grid->ChangeItem(m_towns);
    ShowHead();
    // The arrows of the scene follow this list's order and have to be renewed with it.
    // UpdateButtonsUI works from the acting town, so it is left out while another town is
    // selected; the arrows would otherwise lead away from a town that the scene doesn't show.
    if (TownButtons* const buttons = m_shownTown == ActingTownId() ? TownButtons::instance() : nullptr)
        buttons->UpdateButtonsUI();
}

void PopupTownInfoList::ShowHead() const {
    constexpr std::pair<const char*, TownSortType> columns[] = {
        {"Header/Name", TownSortType::NAME},
        {"Header/Mayor", TownSortType::MAYOR_LV},
        {"Header/Defense", TownSortType::DEFENSE_DECK_COUNT},
        {"Header/Food", TownSortType::FOOD_PLANT_LV},
        {"Header/Silver", TownSortType::SILVER_PLANT_LV}};
    for (const auto& [path, type] : columns) {
        engine::Object* const arrow = object().Find(std::string(path) + "/arrow");
        if (!arrow) continue;
        arrow->SetActive(type == m_sortType);
        arrow->SetLocalRotation(m_isReversed ? 90.0f : -90.0f);
    }
    const auto town = TownOf(ActingTownId());
    const int free = town ? TownDisplay::FreeDefenceSlots(*town) : 0;
    Util::SetObjectVisible(object().Find("Buttons/Defense/NumBg"), free > 0);
    Util::SetUILabel(object().Find("Buttons/Defense/NumBg/Num"), std::to_string(free));
}

// A second tap on a column reverses the order.
void PopupTownInfoList::Sort(TownSortType type) {
    // Compares with the former column, so it has to run before m_sortType changes. Starting from
    // names ascending, a tap on the name column gives descending, and a tap on food then starts in
    // the normal direction.
    m_isReversed = type == m_sortType && !m_isReversed;
    m_sortType = type;
    UpdateUI();
}

void PopupTownInfoList::Select(int townId) {
    ActingTownId() = townId;
    // Redrawing is enough, since the order doesn't depend on which town is selected. The scene
    // behind and m_shownTown stay as they are.
    m_grid->Refresh();
    ShowHead();
}

// ---- Actions on the acting town

void PopupTownInfoList::OnBtnGoToTown() {
    const auto town = TownOf(ActingTownId());
    if (!town) return;
    if (TownButtons* const scene = TownButtons::instance()) {
        // On a refusal ChangeTown has already told the player why, and the list stays open with
        // fresh data.
        if (!scene->ChangeTown(town->id)) return UpdateUI();
        // Without this, ClosePanel would set the acting town back to the one that the scene has
        // just left.
        m_shownTown = town->id;
        PanelTownList::Close();
        return ClosePanel();
    }
    // Outside the town scene ChangeTown isn't involved, so the same test for an attack is made
    // here before leaving.
    if (town->isUnderAttack()) {
        PanelPopupCenterText::Show(
            Util::GetTownInvadedMessage(town->townStatus(), TimeSpan::FromSeconds(town->remainSec())), 1);
        return UpdateUI();
    }
    ClosePanel();
    PanelTownList::Close();
    WorldMapControlFlow::instance().ManageTown(town->id);
}
void PopupTownInfoList::OnBtnTownManagement() {
    // The flag makes the popup close this list and open it again afterwards. A null town is turned
    // away there.
    PanelPopupUpgradeBuildingAll::Show(TownOf(ActingTownId()), true);
}
void PopupTownInfoList::OnBtnMayorChange() { PanelChangeKing::ShowChangeMayor(); }
void PopupTownInfoList::OnBtnDefenseDeck() {
    if (!BattleDeck::Begin({.mode = EnumData::BattleMode::DefenseDeck})) return;
    // The deck opens in whichever scene is present; a controller that isn't there is null and
    // skipped.
    if (WorldMapController* const map = WorldMapController::instance()) map->ShowBattleDeckUI(true, false);
    if (TownMainController* const scene = TownMainController::instance())
        scene->ShowBattleDeckUI(true, false);
}

void TownInfoListSort::Show(engine::Callback<void(TownSortType)> choose) {
    std::vector<Choice> choices;
    // Relies on the sort types running from 0 to COUNT without gaps; the number doubles as the id
    // of the choice.
    for (int type = 0; type < ToInt(TownSortType::COUNT); ++type)
        choices.push_back({type, Util::GetTownInfoSortingLabel(TownSortType{type})});
    ShowChoices(choices, -1, Typed(std::move(choose)));
}

// ---- A row of the list

void TownInfoListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnSelectItem", &TownInfoListItem::OnSelectItem);
}

void TownInfoListItem::OnSelectItem() {
    // The row finds its list among its parents instead of keeping a pointer, so a tap outside such
    // a list does nothing.
    if (auto* const list = object().GetInParents<PopupTownInfoList>()) list->Select(m_townId);
}

void TownInfoListItem::UpdateData(const int& townId) {
    // Cells are reused for other towns, so the id changes with each call, and empty cases such as
    // a missing mayor are written too; otherwise the former town's text would remain.
    m_townId = townId;
    const auto town = TownOf(townId);
    if (!town) return;
    const MyUserData& player = Mine();
    Util::SetObjectVisible(object().Find("Select"), townId == ActingTownId());
    TownDisplay::ShowPicture(object().Find("Picture"), *town);
    Util::SetUILabel(object().Find("Name"), town->townInfo->name);
    const auto mayor = player.GetMayorUnit(townId);
    Util::SetUILabel(object().Find("MayorLv"), mayor ? LocalizedText("LV {0}", mayor->level()) : "");
    Util::SetUILabel(object().Find("MayorName"), mayor ? LocalizedText(mayor->unitInfo()->name) : "-");
    for (const auto& [name, plant] : {std::pair("Farm", TownBuildingType::FOOD_PLANT),
                                      std::pair("Market", TownBuildingType::SILVER_PLANT)}) {
        const TownFunctionGroup* const group = BuildingUpgrades::GroupOf(townId, plant);
        // Uses the same figure as the ranking, so the numbers agree with the order. The bonus is
        // already part of the yield: a value of 55 with a bonus of 15 reads 63 (+15%).
        const auto [yield, bonus] = YieldOf(*town, plant);
        Util::SetUILabel(object().Find(std::string(name) + "Title"),
                         group ? std::string_view(group->name) : "");
        Util::SetUILabel(object().Find(name),
                         bonus > 0 ? LocalizedText("{0} (+[FFCD00]{1}%[-])", Util::Commify(yield), bonus)
                                   : LocalizedText(Util::Commify(yield)));
    }
    Util::SetUILabel(object().Find("Defenders"),
                     {"{0}/{1}", player.defenseDecks->GetNumUnitsIn(townId), town->GetDefenceSlotCount()});
}

// ---- Neighbours in the list

std::pair<std::shared_ptr<UserTown>, std::shared_ptr<UserTown>> TownNeighbours(const UserTown* town) {
    if (!town) return {};
    std::vector<int> ids;
    if (const PopupTownInfoList* const list = PopupTownInfoList::GetInstance()) ids = list->towns();
    // The list may not exist, or may not contain this town, as with one gained since its last
    // refresh. The order of names replaces it then.
    if (std::ranges::count(ids, town->id) == 0) {
        ids.clear();
        for (const auto& each :
             WorldMapControlFlow::GetSortedTownList(WorldMapControlFlow::sortType::townName, false))
            ids.push_back(each->id);
    }
    const auto place = std::ranges::find(ids, town->id);
    if (ids.size() < 2 || place == ids.end()) return {};
    // The order is a ring: with ids 3, 7 and 9, town 3 has 9 before it and 7 after it. With two
    // towns both neighbours are the same one.
    const auto before = place == ids.begin() ? ids.back() : *(place - 1);
    const auto after = place + 1 == ids.end() ? ids.front() : *(place + 1);
    return {TownOf(before), TownOf(after)};
}
