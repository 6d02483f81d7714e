/*
 * Fills a reused cell: item, tint, handlers and selection are all overwritten, so nothing of the
 * former entry stays.
 */
#include "ui/widgets/goods/reuse_item_list.h"

COMPONENT(ReuseItemList)

void ReuseItemList::UpdateData(const std::shared_ptr<ItemCellData>& data) {
    auto* const icon = object().GetInChildren<ItemUI>(true);
    if (!icon) return;
    icon->SetUserItem(data->userItem);
    icon->SetColor(data->dim ? engine::Color{0.3f, 0.3f, 0.3f} : engine::Color());
    icon->OnClickHandler = [data](ItemUI&) { data->OnItemClicked(*data); };
    icon->OnDoubleClickHandler = [data](ItemUI&) { data->OnItemDoubleClicked(*data); };
    // Clearing focus keeps the tap from repeating when the entry scrolls back. The handlers must
    // be set before it.
    if (std::exchange(data->focus, false)) {
        icon->OnClick();
        data->isSelected = true;
    }
    icon->SetIsSelected(data->isSelected);
}
