/*
 * Shows the treasures of one source and one place in a grid, and on each source tab how many of
 * its treasures the player owns. The selected tabs' positions among their siblings are turned into
 * enum values, which pick a group of the table below and filter it. A change of tab or of the
 * own-only switch builds the list of ids again from the current selection, so the panel keeps no
 * list that could grow stale.
 */
#include "heroes/treasures/panel_treasure_book.h"

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/derived.h"
#include "data/tables/items.h"
#include "heroes/treasures/treasure_catalogue.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelTreasureBook)

using EnumData::ItemSlotType;
using EnumData::TreasureTapMenu;
using EnumData::TreasureType;

namespace {

// All treasures of the game data, grouped by their source.
Derived treasures([] {
    RowGroups<Item> groups;
    for (const Item& item : Rows<Item>())
        if (item.tresureType != 0 && Util::OpenedContentByCountryCode(item.country))
            groups.Add(item.tresureType, item);
    // The id comes last to give treasures of equal type and tier a fixed order in the grid.
    groups.SortBy([](const Item* item) { return std::tuple(item->itemType, item->tier, item->id); });
    return groups;
});

// The tabs stand in the order of TreasureType, beginning with SCENARIO.
TreasureType SourceOf(const ZorvikButton& tab) {
    return TreasureType{tab.object().siblingIndex() + ToInt(TreasureType::SCENARIO)};
}
bool IsOwned(const Item* item) { return Mine().items->HasItemByItemId(item->id); }
bool IsWornAt(const Item* item, TreasureTapMenu place) {
    // One constant offset maps places to slots: Weapon gives WEAPON_TREASURE, and the next place
    // gives the next slot. Both enums must therefore keep their places in the same order without
    // gaps.
    const int ofWeapons = ToInt(ItemSlotType::WEAPON_TREASURE) - ToInt(TreasureTapMenu::Weapon);
    return place == TreasureTapMenu::All || item->slot == ofWeapons + ToInt(place);
}

}  // namespace

void PanelTreasureBook::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ToggleMyTreasureShow", &PanelTreasureBook::ToggleMyTreasureShow);
}

void PanelTreasureBook::ShowAsPopup() {
    if (auto* const book = Util::InstantiateOnUIRoot<PanelTreasureBook>(PrefabsLib::treasureBookPanel()))
        book->ShowPanel();
}

void PanelTreasureBook::ShowPanelImpl() {
    ZorvikTabButtons* const sources = Tabs("Sources");
    ZorvikTabButtons* const places = Tabs("Places");
    if (!sources || !places) return;
    for (const ZorvikButton* const tab : sources->buttons()) {
        const auto all = (*treasures)[ToInt(SourceOf(*tab))];
        // The count covers the whole source, whatever place is selected and whether or not the
        // own-only switch is on.
        Util::SetUILabel(tab->object().Find("Count"),
                         {"{0}/{1}", std::ranges::count_if(all, IsOwned), all.size()});
    }
    // Both strips need a selection before UpdateGrid, which dereferences it. The handlers are
    // added last, so that these first selections don't each build the grid as well.
    places->SelectTab("BtnAll");
    sources->SelectTab(TheBattle().isScenarioMode() ? "BtnChronicle" : "BtnMulti");
    UpdateGrid();
    for (ZorvikTabButtons* const tabs : {sources, places})
        tabs->OnTabChanged.Add({this, [this](ZorvikButton&) { UpdateGrid(); }});
}

ZorvikTabButtons* PanelTreasureBook::Tabs(std::string_view name) const {
    return Util::GetSpecificComponent<ZorvikTabButtons>(&object(), name);
}

void PanelTreasureBook::ToggleMyTreasureShow() {
    m_showOnlyMyTreasure = !m_showOnlyMyTreasure;
    UpdateGrid();
}

void PanelTreasureBook::UpdateGrid() const {
    const TreasureType source = SourceOf(*Tabs("Sources")->selected());
    const TreasureTapMenu place{Tabs("Places")->selected()->object().siblingIndex()};
    std::vector<int> ids;
    for (const Item* const item : (*treasures)[ToInt(source)])
        if (IsWornAt(item, place) && (!m_showOnlyMyTreasure || IsOwned(item))) ids.push_back(item->id);
    if (auto* const catalogue = object().GetInChildren<TreasureCatalogue>(true)) catalogue->Show(ids);
}
