// The price on a button: red until the player can pay it, also when that changes.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/object.h"

class ButtonPurchase : public engine::Component {
public:
    void Initialize(EnumData::GoodsType goodType, int price);
    void Initialize(EnumData::ItemType itemType, int price);  // so many items of that kind
    void UpdateUI();

    void OnCreated() override;

private:
    EnumData::GoodsType m_goodType{};
    EnumData::ItemType m_itemType{};  // none for goods
    int m_price = 0;
};
