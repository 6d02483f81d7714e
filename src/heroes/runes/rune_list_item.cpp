/*
 * Shows one rune cell in a reused list item, and supplies the sorted inventory from which such
 * lists are filled.
 */
#include "heroes/runes/rune_list_item.h"

#include "data/tables/runes.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(RuneListItem)

void RuneListItem::UpdateData(const RuneCell::Pointer& cell) {
    const auto* const place = object().GetInChildren<RuneSlotUI>(true);
    if (!place) return;
    if (RuneUI* const icon = place->runeUI()) {
        icon->showDesc = cell->showsAmount;
        icon->wearing = cell->wearing;
        icon->isDim = cell->isDim;
        // Replaces the handler of the cell shown before; holding the pointer by value keeps this
        // cell alive.
        icon->OnDoubleClickHandler = [cell](RuneUI&) { cell->OnDoubleClickHandler(cell); };
    }
    place->SetUserRuneItem(cell->rune);
    place->SetOnClick([cell] { cell->OnClickHandler(cell); });
    Util::SetObjectVisible(object().Find("Select"), cell->isSelected);
}

std::vector<std::shared_ptr<UserRuneItem>> RuneUtil::GetSortedRunes(bool bestFirst) {
    // Callers dereference runeInfo() unchecked and rely on this condition.
    auto runes = Mine().userRuneItems->Where(
        [](const UserRuneItem& rune) { return rune.amount > 0 && rune.runeInfo(); });
    std::ranges::stable_sort(runes, {}, [=](const auto& rune) {
        const Rune& row = *rune->runeInfo();
        // Tiers 1, 3, 2 become 1, 2, 3, or 3, 2, 1 with bestFirst; type descends either way.
        return std::tuple(bestFirst ? -row.tier : row.tier, -row.type, row.mainStat, rune->passiveId);
    });
    return runes;
}
