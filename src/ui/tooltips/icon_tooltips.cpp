/*
 * Turns a tapped icon into the prefab and the TooltipSubject that fit it and hands both to
 * Util::ShowTooltip. Each overload first tests the data its icon holds and does nothing if that is
 * missing. Rows are passed by id, while rewards and worn items go along as objects, so that the
 * tooltip can read their own state.
 */
#include "ui/tooltips/icon_tooltips.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

using Type = TooltipSubject::Type;

void IconTooltip::Show(const GoodUI& icon) {
    if (const auto& reward = icon.rewardInfo())
        Util::ShowTooltip(PrefabsLib::goodsTooltip2(),
                          {.type = Type::Goods, .id = reward->id, .reward = reward});
}
// Icons of boxes have no tooltip.
void IconTooltip::Show(const ItemUI& icon) {
    if (const Item* const item = icon.itemData())
        Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(),
                          {.type = Type::Item, .id = item->id, .reward = icon.rewardInfo()});
}
// Passes the item itself and its hero besides the id; the kind stays at TooltipSubject's default.
void IconTooltip::Show(const ItemUI& icon, std::shared_ptr<UserUnit> wearer) {
    if (const auto& item = icon.userItem())
        Util::ShowTooltip(PrefabsLib::itemTooltip(),
                          {.id = item->id, .userUnit = std::move(wearer), .userItem = item});
}
void IconTooltip::Show(const RuneUI& icon) {
    if (const Rune* const rune = icon.runePd())
        Util::ShowTooltip(PrefabsLib::runeTooltip(),
                          {.type = Type::Rune, .id = rune->id, .runePassive = icon.runePassivePd()});
}
// An id of 0 or less stands for an icon without a unit.
void IconTooltip::Show(const UnitUI& icon) {
    if (icon.UnitId() > 0)
        Util::ShowTooltip(PrefabsLib::unitTooltip2(), {.type = Type::Unit,
                                                       .id = icon.UnitId(),
                                                       .reward = icon.rewardInfo(),
                                                       .skinItemId = icon.SkinItemId()});
}
