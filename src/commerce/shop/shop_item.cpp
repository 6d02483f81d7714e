/*
 * Registers the item's fields with the engine and shows or hides the mark of the chosen item.
 */
#include "commerce/shop/shop_item.h"

#include "ui/widget_util.h"

COMPONENT(ShopItem)

void ShopItem::Describe(engine::ComponentClass& type) {
    type.Field("itemId", &ShopItem::itemId);
    type.Field("marker", &ShopItem::m_marker);
}
void ShopItem::ActivateMarker() { Util::SetObjectVisible(m_marker, true); }
void ShopItem::DeactivateMarker() { Util::SetObjectVisible(m_marker, false); }
