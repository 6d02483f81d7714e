// A box whose rewards the player sees before buying it: to buy it, to have others dealt, or to leave it for
// later.
#pragma once

#include "commerce/boxes/treasure_box_open.h"
#include "player/goods/user_boxes.h"

class SelectBoxOpen : public TreasureBoxOpen {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(int cashShopId);  // shows what was dealt to the player, and nothing if nothing was
    static void CloseBought();

private:
    static engine::Routine Open(UserSelectBoxes::Pointer box);
    void OnAllOpen() override;
    void OnOpenRefreshClicked() { StartRoutine(Refresh()); }
    engine::Routine Refresh();
    void OnBuyClicked() { StartRoutine(Buy()); }
    engine::Routine Buy();
    void SetProduct(const std::string& productId);  // the product's id at the store, which knows the price

    UserSelectBoxes::Pointer m_box;
    std::string m_productId, m_price;
};

// The button is only shown on the world map while such a box is on sale.
class SelectBoxWorldmapButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;

private:
    void OnTimer();
    void OnClick() { StartRoutine(Open()); }
    engine::Routine Open();
};
