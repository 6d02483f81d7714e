// The workshop of treasures. What it does stands in its pages: see workshop_page.h.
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
    // Something was crafted elsewhere.
    static void Refresh();

    TreasureCraftType craftType() const { return m_craftType; }
    // What the player has set for recipes.
    int count() const { return m_count; }
    const std::vector<EnumData::ItemSlotType>& exclude() const { return m_exclude; }
    // Whose chances are shown: the server refuses yesterday's recipes.
    DayOfWeek day() const { return m_day; }

    // The player's things have changed, or the page's list.
    void Invalidate() { m_isOld = m_isListOld = true; }
    void UpdateChoice() { m_isOld = true; }  // only what the page was given
    // The treasure has changed, and may stand elsewhere in the list now: it stays in sight.
    void FollowChanged(std::uint64_t itemSrl) {
        m_followedSrl = itemSrl;
        Invalidate();
    }
    // All about a treasure, and a button that gives it to the page or takes it back.
    void ShowRegisterTooltip(std::shared_ptr<UserItem> treasure);
    // In the order of the list.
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
    std::array<engine::Ref<WorkshopPage>, 9> m_pages;  // made when they are first seen
    int m_count = 1;
    std::vector<EnumData::ItemSlotType> m_exclude;
    DayOfWeek m_day{};
    TreasureListFilter m_filter;
    bool m_turnOnFilter = false;
    bool m_isOld = false, m_isListOld = false;
    bool m_beginsAnew = false;  // the list, from its first row
    std::vector<TreasureBookCellData::Pointer> m_cells;
    std::uint64_t m_followedSrl = 0;
    engine::RoutineHandle m_work;
};

// The tiers of the list.
class TreasureTierList : public ListSortPopup {
public:
    void Show(const std::vector<LocalizedText>& tiers, std::size_t current,
              engine::Callback<void(int)> choose);
};

// What the days of the week bring: all of it stands in its template.
class PopupTreasureCraftEventEx : public ZorvikUIModalPopup {};
