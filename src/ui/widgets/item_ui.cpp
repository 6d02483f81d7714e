/*
 * Shows an item's picture and amount, and keeps the id for whoever handles the click.
 */
#include "ui/widgets/item_ui.h"

#include "core/number_util.h"
#include "core/sprites_lib.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "ui/widget_util.h"

COMPONENT(ItemUI)

void ItemUI::Describe(engine::ComponentClass& type) { type.Operation("OnClick", &ItemUI::OnClick); }

void ItemUI::SetItem(int itemID, int amount) {
    m_itemID = itemID;
    const auto picture = SpritesLib::GetItemTexture(PermanentData::instance().items[itemID]);
    // An item without a picture gets the general one for missing items.
    Util::SetUITexture(object().Find("iconFrame/icon"), picture ? picture : SpritesLib::GetNoItemTexture());
    // An amount of 0, the default, hides the number, as does a negative one; the label is written
    // all the same.
    Util::SetObjectVisible(object().Find("desc"), amount > 0);
    Util::SetUILabel(object().Find("desc"), {"x{0}", Util::Commify(amount)});
}
