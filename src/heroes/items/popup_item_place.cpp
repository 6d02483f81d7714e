/*
 * Shows the battles that can bring one item and leads the player to the chosen one. Show finds and
 * sorts the places once, and UpdateUI turns them into fresh row data on each refresh. A pressed
 * row hands its place back through the callback to OnSelected, which stores it and redraws, so
 * that the highlight and the confirm button both follow m_selected. OnConfirm then picks the route
 * from the battle mode of the stored place.
 */
#include "heroes/items/popup_item_place.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/navigation/go_to_scenario.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/goods/item_ui.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PopupItemPlace)
COMPONENT(ItemPlaceListItem)

using EnumData::BattleMode;
using Toast = PanelPopupCenterText;

void PopupItemPlace::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnConfirm", &PopupItemPlace::OnConfirm);
}

// Places that can be played now come first.
static std::vector<BattleMapInfo> FindPlaces(const Item& item) {
    // Scenario treasures and other items are looked up by different functions, and the same flag
    // decides the sort order below.
    const bool isTreasure = item.tresureType == ToInt(EnumData::TreasureType::SCENARIO);
    std::vector<BattleMapInfo> places = isTreasure ? Util::GetBattleMapInfoWithTreasureID(item.id)
                                                   : Util::GetBattleMapInfoWithItemID(item.id);
    // Tuples compare from left to right, and false sorts before true, so playable places lead. The
    // minus sign turns the second key around: among playable places for an ordinary item, levels
    // 10 and 30 become -10 and -30, and level 30 comes first. A place of level 50 that cannot be
    // played still follows both. The id settles ties.
    std::ranges::stable_sort(places, {}, [isTreasure](const BattleMapInfo& place) {
        return std::tuple(!place.canPlay, isTreasure ? -ToInt(place.battleMode) : -place.minLevel, place.id);
    });
    return places;
}

// The popup keeps a pointer to the item, so the item must outlive it. The fields are filled before
// the panel is shown, because UpdateUI, which OnFocusOn also runs, reads m_item without a null
// check.
void PopupItemPlace::Show(const Item& item, int needCount) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupItemPlace>(PrefabsLib::itemPlacePopup());
    if (!popup) return;
    popup->m_item = &item;
    popup->m_needCount = needCount;
    popup->m_places = FindPlaces(item);
    popup->ShowPanel();
    popup->UpdateUI();
}

void PopupItemPlace::UpdateUI() {
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) icon->SetItem(m_item->id);
    Util::SetUILabel(object().Find("Name"), m_item->name);
    const int owned = Mine().items->GetItemCountNotEquipped(m_item->id);
    // With 3 owned and 10 needed the label reads "(3/10)" in the lacking style, and 10 of 10
    // already counts as payable. A need below 1 leaves the label empty.
    Util::SetUILabel(object().Find("Count"), owned < m_needCount ? Util::lacking : Util::payable,
                     m_needCount < 1
                         ? LocalizedText()
                         : LocalizedText("({0}/{1})", Util::Commify(owned), Util::Commify(m_needCount)));
    std::vector<ItemPlaceCellData> cells;
    for (const BattleMapInfo& place : m_places)
        cells.push_back(
            {place, m_selected && m_selected->IsSamePlace(place), {this, &PopupItemPlace::OnSelected}});
    Util::SetObjectVisible(object().Find("EmptyList"), cells.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
    // The button is dimmed until a playable place is selected. OnConfirm tests the same condition
    // again, so it does not depend on the dimming.
    ButtonDim::Toggle(object().Find("BtnConfirm"), !CanGo());
}
void PopupItemPlace::OnSelected(const BattleMapInfo& place) {
    // The reference can point into the row's own data, which a refresh may overwrite. The place is
    // therefore copied first and not read after UpdateUI.
    m_selected = place;
    UpdateUI();
}

// ---- Leading to a place

namespace {

void GoToTown(const BattleMapInfo& place) {
    const bool isSiege = place.battleMode == BattleMode::Siege;
    // The rank limit holds for sieges only, and a player exactly at the minimum rank may go on.
    if (isSiege && Mine().info->level() < ClientConst::RECON_ATTACK_MIN_LEVEL)
        return Toast::Show(
            {"공성전은 군주Rank {0}부터 진행 가능합니다.", ClientConst::RECON_ATTACK_MIN_LEVEL}, 1);
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    isSiege ? flow.ReconTown(place.id) : flow.ReconTownOnShamBattle(place.id);
}

void GoToInstance(const BattleMapInfo& place) {
    const Instance* const instance = Rows<Instance>()[place.id];
    // An unknown instance leaves the shared battle data untouched.
    if (!instance) return;
    SceneDataPipe& battle = TheBattle();
    battle.SetBattleMode(BattleMode::Instance);
    // State 0 marks a special instance, which also needs the day of the week. That day is taken
    // from server time, not from the device's clock. Mode and instance are both stored before the
    // scene changes.
    if (instance->state == 0)
        battle.lastInstanceInfo.SetSpecialMode(instance->specialType, Util::CalcDayOfWeek(ServerTime::Now()),
                                               instance->id);
    else
        battle.lastInstanceInfo.SetNormalMode(instance->state, instance->id);
    WorldMapControlFlow::ChangeScene("Instance", false);
}

}  // namespace

void PopupItemPlace::OnConfirm() {
    // This check also makes it valid to dereference m_selected below.
    if (!CanGo()) return;
    switch (m_selected->battleMode) {
        case BattleMode::Siege:
        case BattleMode::Sham:
            return GoToTown(*m_selected);
        case BattleMode::Instance:
            return GoToInstance(*m_selected);
        // Modes without a case of their own are treated as scenarios, so a new kind of battle
        // needs its own case here and in NamesOf.
        default:
            return Util::GoToScenario(m_selected->id, m_selected->scenarioMode);
    }
}

// ---- A row of the list

void ItemPlaceListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &ItemPlaceListItem::Select);
}

// The kind of place, and the place's name.
static std::pair<std::string_view, std::string_view> NamesOf(const BattleMapInfo& place) {
    // The id of a place belongs to a different table for each mode, so the mode must be known
    // before the lookup. A missing row gives an empty name instead of a failure.
    switch (place.battleMode) {
        case BattleMode::Siege:
        case BattleMode::Sham: {
            const Town* const town = Rows<Town>()[place.id];
            return {place.battleMode == BattleMode::Siege ? "전략" : "모의", town ? town->name : Text()};
        }
        case BattleMode::Instance: {
            const Instance* const instance = Rows<Instance>()[place.id];
            const State* const state = instance ? Rows<State>()[instance->state] : nullptr;
            return {state ? state->name : Text("인던"), instance ? instance->name : Text()};
        }
        default: {
            const Scenario* const scenario = Rows<Scenario>()[place.id];
            const Storybook* const storybook = scenario ? Rows<Storybook>()[scenario->StorybookId] : nullptr;
            return {storybook ? storybook->name : Text(), scenario ? scenario->accidentName : Text()};
        }
    }
}

void ItemPlaceListItem::UpdateData(const ItemPlaceCellData& data) {
    // The row keeps its own copy, because Select later needs both the place and the callback.
    m_data = data;
    const BattleMapInfo& place = data.battleMapInfo;
    const auto [kind, name] = NamesOf(place);
    // The classic mode is tested first and wins if both hold. With neither, the label has no
    // bracketed part.
    const char* const mode = place.classicMode() ? "무극" : place.hardMode() ? "극한" : nullptr;
    Util::SetUILabel(object().Find("Label"), mode ? LocalizedText("{0} : {1} ({2})", kind, name, mode)
                                                  : LocalizedText("{0} : {1}", kind, name));
    Util::SetObjectVisible(object().Find("Dim"), !place.canPlay);
    Util::SetObjectVisible(object().Find("Focus"), data.selected);
}
