/*
 * Shows the player's heroes in rows of eight columns and opens the one that is tapped. Changes of
 * category, order, filter or hero data don't touch the rows themselves: they set m_isOld, and
 * OnLateUpdate then rebuilds headers and rows through UpdateUI and GetUnits. Sort type and
 * direction are kept in Mine().units and so outlive the popup, while the category starts at Basic
 * in each new one.
 */
#include "heroes/lists/popup_hero_list.h"

#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/device/sound.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/lists/hero_list_text_cell.h"
#include "heroes/lists/list_sort_popups.h"
#include "heroes/lists/panel_popup_hero_list_filter.h"
#include "player/land/user_defense_decks.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/units/unit_sorting.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_button.h"

COMPONENT(PopupHeroList)

using EnumData::FilterMode;
using EnumData::SortType;

namespace {

using Columns = std::array<SortType, 8>;
const Columns& ColumnsOf(UnitInfoCategory category) {
    using enum SortType;
    // The category's number is the index here, so these rows must stay in the order of
    // UnitInfoCategory. The table is static, so the returned reference stays valid.
    static constexpr Columns columns[] = {{NAME, LEV, ENG, COST, BAT, JOBTYPE, JOB, TOWN},
                                          {NAME, LEV, ATK, DEF, INT, AGI, MOR, MOVE},
                                          {NAME, LEV, CHARTYPE, STR, CHA, WIS, DEX, LUCK},
                                          {NAME, LEV, WEAPON, ARMOR, KIT, WEAPON_T, ARMOR_T, KIT_T}};
    return columns[ToInt(category)];
}

// The key contains the uid, so accounts that share a device keep separate switches.
std::string FilterOnKey() { return Format("ListFilterOn_{0}", Mine().info->uid); }

}  // namespace

void PopupHeroList::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OpenCategories", &PopupHeroList::OpenCategories);
    type.Operation("OnFilterPress", &PopupHeroList::OnFilterPress);
}

void PopupHeroList::Show(const UnitPointer& focused) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupHeroList>(PrefabsLib::unitListPopup());
    if (!popup) return;
    popup->m_userUnit = focused;
    popup->ShowPanel();
}

void PopupHeroList::OnCreated() {
    const engine::Object* const headers = object().Find("Headers");
    // A header's place among the children is its column number. There may be at most eight,
    // because at() throws beyond the end of Columns.
    for (int i = 0; headers && i < headers->childCount(); ++i)
        Util::SetButtonClick(headers->Child(i), {this, [this, i] { SortBy(static_cast<std::size_t>(i)); }});
    Mine().units->deserializeCallback.Add({this, &PopupHeroList::Invalidate});
}

void PopupHeroList::ShowPanelImpl() {
    Mine().units->UpdateDefenseInfo(*Mine().defenseDecks);
    Mine().units->SetSorting(SortType::NAME, Mine().units->sortDescend());
    // Load stands first so that it runs even if the stored switch is off. The filter starts
    // switched on only if both are true.
    m_turnOnFilter = m_filter.Load(FilterMode::UnitList) && engine::Stored().GetBool(FilterOnKey());
    Invalidate();
}

// ---- Category, order and filter

void PopupHeroList::OpenCategories() {
    auto* const popup = object().GetInChildren<PanelHeroListSort>(true);
    if (!popup) return;
    popup->Show<UnitInfoCategory>(m_unitInfoCategory, {this, [this, popup](UnitInfoCategory category) {
                                                           m_unitInfoCategory = category;
                                                           // The old sort column may be missing in the new
                                                           // category: ENG, for example, is only in Basic. NAME
                                                           // is in all four, so one header is still marked as
                                                           // sorted. The direction stays.
                                                           Mine().units->SetSorting(
                                                               SortType::NAME, Mine().units->sortDescend());
                                                           Invalidate();
                                                           popup->Close();
                                                       }});
}

void PopupHeroList::SortBy(std::size_t column) {
    const SortType type = ColumnsOf(m_unitInfoCategory).at(column);
    // Tapping the sorted column flips the direction, another column keeps it. If LEV is sorted
    // with sortDescend() false, tapping LEV gives false != true, which is true; tapping NAME gives
    // false != false, which stays false.
    Mine().units->SetSorting(type, Mine().units->sortDescend() != (type == Mine().units->sortType()));
    Invalidate();
}

void PopupHeroList::OnFilterPress() {
    // Switching off needs no popup. Switching on happens only when the popup is confirmed, with
    // the filter that it hands over.
    if (m_turnOnFilter) return SetFilter(false);
    auto* const popup = PanelPopupHeroListFilter::Create(FilterMode::UnitList);
    if (!popup) return;
    popup->onClickConfirm = {this, [this](const HeroListFilter& filter) {
                                 m_filter = filter;
                                 SetFilter(true);
                             }};
    popup->onCancel = {this, [this] { SetFilter(false); }};
    popup->ShowPanel();
}
void PopupHeroList::SetFilter(bool isOn) {
    m_turnOnFilter = isOn;
    engine::Stored().SetBool(FilterOnKey(), isOn);
    engine::SoundManager::PlaySE(isOn ? SoundsLib::m_audioclip_confirm() : SoundsLib::m_audioclip_close());
    Invalidate();
}

// ---- The list

void PopupHeroList::OnLateUpdate() {
    // Several changes between two calls cost only one rebuild. The flag is cleared before
    // UpdateUI, so a change reported during the rebuild isn't lost but leads to another one.
    if (std::exchange(m_isOld, false)) UpdateUI();
}

void PopupHeroList::UpdateUI() {
    constexpr engine::Color gold{1, 0.816f, 0.336f}, white;
    const Columns& columns = ColumnsOf(m_unitInfoCategory);
    Util::SetUILabel(object().Find("Category/Label"), EnumData::GetEnumDescription(m_unitInfoCategory));
    Util::ShowFilterButton(object().Find("Filter"), m_turnOnFilter);
    const engine::Object* const headers = object().Find("Headers");
    for (int i = 0; headers && i < headers->childCount(); ++i) {
        const SortType type = columns.at(static_cast<std::size_t>(i));
        const bool isSorted = type == Mine().units->sortType();
        if (auto* const header = headers->Child(i)->Get<ZorvikButton>()) header->UpdateButtonUI(isSorted);
        Util::SetUILabel(headers->Child(i)->Find("Label"), isSorted ? gold : white,
                         isSorted ? LocalizedText("{0} {1}", Util::GetSortingLabel(type),
                                                  Mine().units->sortDescend() ? "▲" : "▼")
                                  : LocalizedText(Util::GetSortingLabel(type)));
    }

    // Set together with the rows, because SelectUnit looks up a tapped hero in this list.
    m_listed = GetUnits();
    std::vector<HeroListTextCellData> entries;
    entries.reserve(m_listed.size());
    for (const UnitPointer& hero : m_listed)
        entries.push_back(
            {hero, columns, m_userUnit && hero->id == m_userUnit->id, {this, [this](UserUnit& chosen) {
                                                                           SelectUnit(chosen);
                                                                       }}});
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(entries));
    Util::SetObjectVisible(object().Find("Empty"), m_listed.empty());
}

std::vector<PopupHeroList::UnitPointer> PopupHeroList::GetUnits() const {
    std::vector<UnitPointer> units = Mine().units->unitList();
    // These heroes come from TroopMan and not from the list in Mine().units, so the sort type and
    // direction kept there are applied here by hand.
    if (LoadedSceneCheckUtil::isBattleState() && runningBattle.isBattleStart) {
        units.clear();
        for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN))
            units.push_back(unit->sharedUserUnit());
        CompareFunc::Sort(units, Util::GetSortingFunc(Mine().units->sortType()));
        if (Mine().units->sortDescend()) std::ranges::reverse(units);
    }
    std::vector<UnitPointer> sorted;
    // Each pass takes the heroes with one value of isFavorite(), 0 first, and reads `units` from
    // back to front. Heroes A, B, C with the values 0, 1, 0 are therefore listed as C, A, B.
    for (const int favorite : {0, 1, 2})
        for (const UnitPointer& hero : std::views::reverse(units))
            if (hero->persist && hero->isFavorite() == favorite &&
                (!m_turnOnFilter || m_filter.IsCheckedFilter(*hero)))
                sorted.push_back(hero);
    return sorted;
}

void PopupHeroList::SelectUnit(const UserUnit& chosen) {
    // The row hands back a plain reference. Comparing addresses finds the shared pointer to the
    // same hero, which is what gets passed on. If the hero is no longer listed, the popup stays
    // open.
    const auto hero = std::ranges::find(m_listed, &chosen, &UnitPointer::get);
    if (hero == m_listed.end()) return;
    if (auto* const details = PanelUnitTreeInfo::instance())
        details->SetUserUnit(*hero);
    else
        PanelUnitTreeInfo::ShowPopup(*hero);
    ClosePanel();
}
