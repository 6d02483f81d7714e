// The effects that enhancement can bring to a treasure, and the choice among them with tickets.
#pragma once

#include "heroes/treasures/enhance_passives.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserItem;
class ZorvikButton;

struct TreasureEnhancePassiveCellData {
    std::shared_ptr<TreasureEnhancePassiveCombinedData> combinedData;
    bool selected = false;
    bool useMaxOnly = false;
    engine::Callback<void(int)> OnClickHandler;  // gets the cell's index in the list
};
class TreasureEnhancePassiveCell
    : public UIReuseScrollViewCell<std::shared_ptr<TreasureEnhancePassiveCellData>> {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("Choose", &TreasureEnhancePassiveCell::Choose);
    }
    void UpdateData(const std::shared_ptr<TreasureEnhancePassiveCellData>& data) override;

private:
    void Choose() { m_data->OnClickHandler(Index); }
    std::shared_ptr<TreasureEnhancePassiveCellData> m_data;
};

class PopupTreasureEnhancePassiveList : public ZorvikUIModalPopup {
public:
    static void Show(const Item& treasure);

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& button);

    const Item* m_item = nullptr;
};

class PopupSelectTreasurePassive : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // `place` is one of the treasure's two places. The callback runs when the treasure has the effect.
    static void Show(std::shared_ptr<UserItem> treasure, int place, engine::Callback<void()> completed);

private:
    void ShowPanelImpl() override;
    void Select(int index);
    void OnSelectButton();
    bool CheckSamePassive(const PassiveList& list) const;

    std::shared_ptr<UserItem> m_treasure;
    int m_place = 0;
    engine::Callback<void()> m_completed;
    std::vector<std::shared_ptr<TreasureEnhancePassiveCellData>> m_cells;
    int m_selected = 0;
};
