// Products each of which opens the next. They are on offer for some time, and some chains can be begun anew
// once the last one was bought.
#pragma once

#include "engine/objects/routine.h"
#include "player/goods/cash_shop_item_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class CashShopGridItem;
struct LinkedGoods;
struct UserLinkedGoods;

class PopupLinkedGoods : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const LinkedGoods& offer);

    void OnFocusOn() override { UpdateUI(); }  // a product may have been bought

private:
    void ShowPanelImpl() override { UpdateUI(); }
    void UpdateUI();
    engine::Routine RequestProducts();
    void ShowProduct(CashShopGridItem& cell, const CashShopItemInfo& product, int index) const;
    void OnClickReset();
    engine::Routine Reset();

    const LinkedGoods* m_linkedGoodsPd = nullptr;
    engine::RoutineHandle m_request;
};

// The world map's button is only shown while something is on offer.
class WorldMapLinkedGoodsButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void UpdateEachSecond();
    void ChooseOffer();
    void OnClick();

    const LinkedGoods* m_offer = nullptr;  // the offer that the button leads to
};
