/*
 * Shows a list of game-data treasures beside the details of the selected one. Show builds fresh
 * cells and selects the first; clicks on cells arrive at the same Select, so list and details
 * change together.
 */
#include "heroes/treasures/treasure_catalogue.h"

#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"

COMPONENT(TreasureCatalogue)

void TreasureCatalogue::Describe(engine::ComponentClass& type) {
    type.Field("checkIsOwned", &TreasureCatalogue::checkIsOwned);
}

void TreasureCatalogue::Show(const std::vector<int>& itemIds) {
    std::vector<TreasureBookCellData::Pointer> cells;
    cells.reserve(itemIds.size());
    for (const int id : itemIds) {
        auto& cell = *cells.emplace_back(std::make_shared<TreasureBookCellData>());
        cell.itemID = id;
        cell.checkIsOwned = checkIsOwned;
        // The cell's flag combines the setting with actual ownership, so the cell needs no check
        // of its own.
        cell.isHasItemCheck = isHasItemCheck && Mine().items->HasItemByItemId(id);
        cell.OnClickHandler = {this, &TreasureCatalogue::Select};
    }
    // Drops the selection of the previous list, so that an empty new list reports id 0.
    m_selected = nullptr;
    Util::SetObjectVisible(object().Find("Empty"), cells.empty());
    // Fetched before the cells are moved into the grid below.
    const auto first = cells.empty() ? nullptr : cells.front();
    if (auto* const details = object().GetInChildren<TooltipContentsGenerator>(true))
        details->object().SetActive(first != nullptr);
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    grid->ChangeItem(std::move(cells));
    grid->SetPostion(0);
    if (first) Select(first);
}

void TreasureCatalogue::Select(const TreasureBookCellData::Pointer& cell) {
    // Clearing before setting also makes a second click on the same cell work: its flag goes off
    // and on again.
    if (m_selected) m_selected->isFocused = false;
    m_selected = cell;
    cell->isFocused = true;
    object().GetInChildren<UIReuseGrid>(true)->Refresh();
    auto* const details = object().GetInChildren<TooltipContentsGenerator>(true);
    if (!details) return;
    details->Embed();
    details->UpdateTooltip({.id = cell->itemID});
}
