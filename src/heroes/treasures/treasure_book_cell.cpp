#include "heroes/treasures/treasure_book_cell.h"

#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(TreasureBookCell)

void TreasureBookCell::UpdateData(const TreasureBookCellData::Pointer& data) {
    auto* const icon = object().GetInChildren<ItemUI>(true);
    if (!icon) return;
    const UserItems& mine = *Mine().items;
    icon->checkIsOwned = data->checkIsOwned;
    icon->checkIsDisable = data->isHasItemCheck;
    icon->showDesc = data->showReinforceInfo;
    const auto& own = mine[data->itemSrl] ? mine[data->itemSrl] : mine.GetItem(data->itemID);
    own ? icon->SetUserItem(own) : icon->SetItem(data->itemID);
    data->showEquippedInfo ? icon->SetShowEquippedInfo(nullptr, true, false) : icon->HideEquippedInfo();
    icon->SetIsSelected(data->isFocused);
    icon->SetIsScrollable(true);
    if (UILabelLocalized* const mark = icon->centerDesc()) {
        mark->SetKey(data->isHasItemCheck ? "보유" : "");
        mark->SetColor({1, 0.92f, 0.016f});
    }
    icon->OnClickHandler = [data](ItemUI&) { data->OnClickHandler(data); };
}
