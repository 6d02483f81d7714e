/*
 * Shows either a goods price or an item price in the button's "Icon" child. Both Initialize
 * overloads store the price and call UpdateUI, which chooses by the item type and runs again when
 * the player's info or items are loaded anew.
 */
#include "ui/widgets/buttons/button_purchase.h"

#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/price.h"

COMPONENT(ButtonPurchase)

void ButtonPurchase::Show(engine::Object* button, EnumData::GoodsType goods, int price) {
    if (button) button->GetOrAdd<ButtonPurchase>()->Initialize(goods, price);
}
void ButtonPurchase::Initialize(EnumData::GoodsType goodType, int price) {
    m_goodType = goodType;
    // An item type left from an earlier call would make UpdateUI show an item price.
    m_itemType = {};
    m_price = price;
    UpdateUI();
}
void ButtonPurchase::Initialize(EnumData::ItemType itemType, int price) {
    m_itemType = itemType;
    m_price = price;
    UpdateUI();
}

void ButtonPurchase::UpdateUI() {
    engine::Object* const icon = object().Find("Icon");
    if (m_itemType == EnumData::ItemType::NONE) return Price(m_goodType, m_price).Show(icon);
    int owned = 0;
    // Entries of the same type add up: 3 and 4 can pay a price of 7.
    for (const auto& item : Mine().items->GetItemWithType(m_itemType)) owned += item->count;
    Price(Util::GetItemSpriteNameOfIconAtlas(m_itemType, 0), m_price, owned >= m_price).Show(icon);
}

void ButtonPurchase::OnCreated() {
    MyUserData& mine = Mine();
    mine.info->deserializeCallback.Add({this, &ButtonPurchase::UpdateUI});
    mine.items->deserializeCallback.Add({this, &ButtonPurchase::UpdateUI});
}
