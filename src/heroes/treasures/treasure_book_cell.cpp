/*
 * Fills the cells of treasure lists from shared cell data and passes clicks back to the data's
 * handler. The base cell sets up the icon; the recipe row runs that first, then adds the book's
 * name and keeps the data for its own click operation.
 */
#include "heroes/treasures/treasure_book_cell.h"

#include "data/tables/items.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(TreasureBookCell)
COMPONENT(TreasureRecipeListItem)

void TreasureBookCell::UpdateData(const TreasureBookCellData::Pointer& data) {
    auto* const icon = object().GetInChildren<ItemUI>(true);
    if (!icon) return;
    const UserItems& mine = *Mine().items;
    icon->checkIsOwned = data->checkIsOwned;
    icon->checkIsDisable = data->isHasItemCheck;
    icon->showDesc = data->showReinforceInfo;
    // An inventory id wins. Otherwise the player's own copy of the same item is used, and only if
    // there is none does the plain game data appear.
    const auto& own = mine[data->itemSrl] ? mine[data->itemSrl] : mine.GetItem(data->itemID);
    own ? icon->SetUserItem(own) : icon->SetItem(data->itemID);
    data->showEquippedInfo ? icon->SetShowEquippedInfo(nullptr, true, false) : icon->HideEquippedInfo();
    icon->SetIsSelected(data->isFocused);
    icon->SetIsScrollable(true);
    if (UILabelLocalized* const mark = icon->centerDesc()) {
        // Cells are reused while scrolling, so the text must be cleared as well as set.
        mark->SetKey(data->isHasItemCheck ? "보유" : "");
        mark->SetColor({1, 0.92f, 0.016f});
    }
    icon->OnClickHandler = [data](ItemUI&) { data->OnClickHandler(data); };
}

void TreasureRecipeListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &TreasureRecipeListItem::OnClick);
}
void TreasureRecipeListItem::UpdateData(const TreasureBookCellData::Pointer& data) {
    TreasureBookCell::UpdateData(data);
    // OnClick reads this without a test, so it has to be set on each update.
    m_data = data;
    constexpr engine::Color owned, missing{0.5f, 0.5f, 0.5f};
    const Item* const book = Rows<Item>()[data->itemID];
    Util::SetUILabel(object().Find("Name"), Util::GetItemCount(data->itemID) > 0 ? owned : missing,
                     book ? book->name : Text());
}
