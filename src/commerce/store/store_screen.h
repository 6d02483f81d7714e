// The base of the stores and the exchange: a list, the chosen goods and their number, and the button that
// trades.
#pragma once

#include "commerce/store/store_item.h"
#include "core/texts/localized_text.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class StoreScreen;

struct StoreRow {
    StoreItem entry;
    bool isSelected = false;
    engine::Ref<StoreScreen> screen;
};

class StoreItemUI : public UIReuseScrollViewCell<StoreRow> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const StoreRow& row) override;

private:
    void SelectItem();
    StoreRow m_row;
};

class StoreScreen : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    void Select(const StoreItem& entry);
    void OnStarted() override;

protected:
    // The chosen entry stays chosen as long as the list has it.
    void ShowItems(std::vector<StoreItem> items, const LocalizedText& whyEmpty);
    bool IsEmpty() const { return m_items.empty(); }
    void ScrollToTop() const;  // for another list than before
    // Buys or sells `count` pieces of the entry, after a tap on the button.
    virtual engine::Routine Trade(StoreItem entry, int count) = 0;

    // Asks the player whether to pay for the entry.
    static engine::RoutineOf<bool> Confirm(StoreItem entry, int count);

private:
    void ShowSelection();
    void ShowPrice(int count);
    void ShowPrices();
    void OnClickTrade();
    void ShowDetails();
    void ShowRows();

    std::vector<StoreItem> m_items;
    std::optional<StoreItem> m_selected;
};
