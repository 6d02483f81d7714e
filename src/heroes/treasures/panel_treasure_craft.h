// The workshop of treasures. Its tabs are WorkshopPages, which do the work.
#pragma once

#include "core/enum.h"
#include "core/enums/items.h"
#include "heroes/lists/list_sort_popups.h"
#include "heroes/treasures/treasure_book_cell.h"
#include "heroes/treasures/treasure_list_filter.h"
#include "heroes/treasures/workshop_page.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelTreasureCraft : public ZorvikReusableUIModalPopup {
public:
    CLASS_ENUM(TreasureCraftType, Craft, Compose, Change, Piece, Enhance, PassiveChange, PassiveChangeFixed,
               TreasureCreate, TreasureSocketPassive)

    static void Describe(engine::ComponentClass& type);
    static void Show(TreasureCraftType craftType = TreasureCraftType::Craft);
    // Call it after something was crafted on another screen.
    static void Refresh();

    TreasureCraftType craftType() const { return m_craftType; }
    // The settings for recipes: the number of treasures, and the excluded slots.
    int count() const { return m_count; }
    const std::vector<EnumData::ItemSlotType>& exclude() const { return m_exclude; }
    // The day whose chances are shown. The server refuses recipes of another day.
    DayOfWeek day() const { return m_day; }

    // Call it when the player's items or the page's list have changed.
    void Invalidate() { m_isOld = m_isListOld = true; }
    void UpdateChoice() { m_isOld = true; }  // call it when only the chosen treasures have changed
    // Scrolls to a treasure that has changed, as it may have moved in the list.
    void FollowChanged(std::uint64_t itemSrl) {
        m_followedSrl = itemSrl;
        Invalidate();
    }
    // Shows a treasure's details, with a button that adds it to the page or removes it.
    void ShowRegisterTooltip(std::shared_ptr<UserItem> treasure);
    // The treasures of the list, in its order.
    std::vector<std::shared_ptr<UserItem>> GetListed() const;

    void OnCreated() override;
    void OnLateUpdate() override;
    void Reset() override {}

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    WorkshopPage* Page() const { return m_pages[static_cast<std::size_t>(ToInt(m_craftType))]; }

    void OnTabChanged(ZorvikButton& button);
    void SetCount(int count);
    void ShowItemTierList();
    void OnClickFilter();
    void SetFilter(bool isOn);
    void ToggleExclude(EnumData::ItemSlotType slot);
    void ShowCraftCountList();

    void UpdateList(const WorkshopPage& page);
    void UpdateChances(const WorkshopPage& page) const;
    void UpdateSettings(const WorkshopPage& page) const;
    void UpdateButtons(const WorkshopPage& page) const;

    void OnSelectItem(const TreasureBookCellData::Pointer& cell);
    void CraftTreasure() { Run(false); }
    void CraftByTicket() { Run(true); }
    void Run(bool withTickets);
    void ShowObtainableTreasure();
    void ShowTreasureBook();
    void ShowCreCompEventEx();

    TreasureCraftType m_craftType = TreasureCraftType::Craft;
    std::array<engine::Ref<WorkshopPage>, 9> m_pages;  // each page is made when it is first shown
    int m_count = 1;
    std::vector<EnumData::ItemSlotType> m_exclude;
    DayOfWeek m_day{};
    TreasureListFilter m_filter;
    bool m_turnOnFilter = false;
    bool m_isOld = false, m_isListOld = false;
    bool m_beginsAnew = false;  // the list scrolls back to its first row
    std::vector<TreasureBookCellData::Pointer> m_cells;
    std::uint64_t m_followedSrl = 0;
    engine::RoutineHandle m_work;
};

// The drop-down list of tiers.
class TreasureTierList : public ListSortPopup {
public:
    void Show(const std::vector<LocalizedText>& tiers, std::size_t current,
              engine::Callback<void(int)> choose);
};

// The popup about the events on each day of the week; its text stands in the template.
class PopupTreasureCraftEventEx : public ZorvikUIModalPopup {};
