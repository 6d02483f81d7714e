// Shows a price on a button, in red as long as the player can't pay it.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/object.h"

class ButtonPurchase : public engine::Component {
public:
    static void Show(engine::Object* button, EnumData::GoodsType goods, int price);

    void Initialize(EnumData::GoodsType goodType, int price);
    void Initialize(EnumData::ItemType itemType, int price);  // the price is so many items of that type
    void UpdateUI();

    void OnCreated() override;

private:
    EnumData::GoodsType m_goodType{};
    EnumData::ItemType m_itemType{};  // the type of an item price
    int m_price = 0;
};
