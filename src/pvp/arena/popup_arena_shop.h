// The arena's shop, which opens at some levels: heroes, treasures and passives for this run, paid with its
// coins.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct ArenaGetBonus;
struct UserArenaShopItem;

class PopupArenaShop : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // opens the shop once the server has told its offers

private:
    using ItemPointer = std::shared_ptr<UserArenaShopItem>;

    static engine::Routine Open();
    static engine::RoutineOf<bool> RequestShopItems();
    static engine::RoutineOf<bool> SendOpenShop();
    void ShowPanelImpl() override;

    void UpdateUI();
    void UpdateUnitItemUI(engine::Object& row, const UserArenaShopItem& item) const;
    void UpdateBonusItemUI(engine::Object& row, const UserArenaShopItem& item,
                           const engine::Callback<void()>& select) const;
    void UpdateRightUI() const;
    void OnSelectItem(int shopIndex);

    void OnRefreshButton();
    void OnPurchaseButton();
    void OnPromotionButton();
    engine::Routine Refresh();
    engine::Routine Purchase(ItemPointer item);

    int m_selected = 0;  // index of the selected offer
    engine::RoutineHandle m_request;
};
