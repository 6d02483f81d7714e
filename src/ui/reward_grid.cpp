/*
 * Fills a grid with icons for rewards or for the yield of a battle field, taking the cells from
 * object pools. Both AddRewardUI functions go through Refill, which empties the grid, runs their
 * fill and lays out the cells. The fills call AddReward, which picks the icon by the reward's type
 * and gets it from AddIcon, which builds on AddCell. A pooled icon may still have the settings of
 * its last use, so settings that differ between uses have to be set anew each time.
 */
#include "ui/reward_grid.h"

#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_fields.h"
#include "engine/device/collider.h"
#include "engine/widgets/grid.h"
#include "player/goods/goods.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/prefab_instance.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

using EnumData::GoodsType;
using Util::RewardIcons;

namespace {

// Adds a cell from the scene's pool to the grid; none without a template.
template <class Cell>
Cell* AddCell(engine::Object& grid, std::string_view pool, const engine::Object* prefab, float scale,
              int depth) {
    GameObjectPool& pools = GameObjectPool::instance();
    // The pool is made at first use and found by name afterwards, when prefab no longer matters. A
    // pool name therefore has to stand for one prefab.
    if (!pools.IsExist(pool)) pools.MakePool(pool, prefab, false, 1);
    engine::Object* const cell = pools.GetObject(pool);
    if (!cell) return nullptr;
    cell->SetParent(&grid, false);
    Util::InitLocalTransform(cell);
    // Set after the transform is reset, so that the reset cannot undo the scale.
    cell->SetLocalScale({scale, scale});
    cell->SetActive(true);
    if (auto* const widgets = cell->Get<PrefabInstance>()) widgets->SetDepth(depth);
    return cell->GetInChildren<Cell>(true);
}
template <class Icon>
Icon* AddIcon(engine::Object& grid, std::string_view pool, const engine::Object* prefab,
              const RewardIcons& icons) {
    Icon* const icon = AddCell<Icon>(grid, pool, prefab, icons.scale, icons.depth);
    if (!icon) return nullptr;
    icon->OnClickHandler = [](Icon& touched) { IconTooltip::Show(touched); };
    // Another screen may have had this icon before, and let taps through.
    for (auto* const collider : icon->object().template GetAllInChildren<engine::BoxCollider>(true))
        collider->SetEnabled(icons.takesTaps);
    return icon;
}

// Shows a reward's range below its icon, in place of the amount on it, or hides the range that an icon from
// the pool still has.
void ShowRange(const engine::Object& icon, const RewardInfo& reward, bool isWanted) {
    // Bounds of 2 and 5 give "x2~5"; equal bounds are no range, and the icon keeps its plain
    // amount. Callers run this after SetReward, so that an amount written there does not come back
    // beside the range.
    const bool isRange = isWanted && reward.min != reward.max;
    Util::SetObjectVisible(icon.Find("range"), isRange);
    if (!isRange) return;
    Util::SetUILabel(icon.Find("desc"), "");
    Util::SetUILabel(icon.Find("range"), {"x{0}~{1}", Util::Commify(reward.min), Util::Commify(reward.max)});
}

// Adds a reward's icon to the grid; false when the reward has none.
bool AddReward(engine::Object& grid, const RewardInfo& reward, const RewardIcons& icons) {
    switch (reward.type) {
        using enum RewardInfo::Type;
        case Good: {
            const GoodsType type{reward.id};
            // False here lets a caller that wants only the first icon go on to the next reward.
            if (type == GoodsType::Exploit) return false;
            auto* const icon = AddIcon<GoodUI>(grid, "goodUI", PrefabsLib::goodUI(), icons);
            if (!icon) return false;
            icon->SetReward(reward);
            ShowRange(icon->object(), reward, icons.showsRange);
            icon->SetIsScrollable(true);
            if (type == GoodsType::Trace && !UserOptions::instance().raidEnable)
                icon->object().parent()->SetActive(false);
            return true;
        }
        case Item:
        case TimeBox: {
            auto* const icon = AddIcon<ItemUI>(grid, "itemUI", PrefabsLib::itemUI(), icons);
            if (!icon) return false;
            icon->showDesc = true;
            // Clears the mark that the icon may still have from its last use.
            if (UILabelLocalized* const mark = icon->centerDesc()) mark->SetContext({});
            icon->IsCountable = icon->countEnabled = icons.countable;
            icon->SetReward(reward);
            // A time box shares this icon but shows no range. The call is needed all the same, to
            // hide a range left by an item.
            ShowRange(icon->object(), reward, icons.showsRange && reward.type == Item);
            icon->SetIsScrollable(true);
            return true;
        }
        case Unit: {
            auto* const icon = AddIcon<UnitUI>(grid, "unitUI", PrefabsLib::unitUI(), icons);
            if (icon) icon->SetReward(reward);
            // The pointer becomes the result: false when no icon could be made.
            return icon;
        }
        case Rune: {
            auto* const icon = AddIcon<RuneUI>(grid, "runeUI", PrefabsLib::runeUI(), icons);
            if (!icon) return false;
            icon->showDesc = true;
            icon->SetReward(reward, true);
            icon->SetIsScrollable(false);
            return true;
        }
    }
    return false;
}

// Empties a grid, has it filled, and lays out its cells.
template <class Fill>
void Refill(engine::Object* grid, const Fill& fill) {
    if (!grid) return;
    auto* const layout = grid->Get<engine::Grid>();
    // Only a real grid is emptied, but fill runs either way, so on another object the new cells
    // join those already there.
    if (layout) Extensions::DisposeChild(*grid);
    fill(*grid);
    if (layout) layout->Reposition();
}

}  // namespace

void Util::AddRewardUI(engine::Object* grid, std::span<const RewardInfo> rewards, const RewardIcons& icons) {
    Refill(grid, [&](engine::Object& cells) {
        // A limit of 0 or less means none. With a limit of 4, four rewards are all shown, while
        // six give three icons and a last cell that counts the other 3. A limit of 1 with several
        // rewards leaves just the counting cell.
        const auto limit = static_cast<std::size_t>(std::max(0, icons.showLimit));
        const bool isShortened = limit >= 1 && rewards.size() > limit;
        const std::size_t shown = isShortened ? limit - 1 : rewards.size();
        // AddReward is tested first, so a reward without an icon does not use up the single place.
        // The return leaves only this fill; Refill still lays out the grid.
        for (const RewardInfo& reward : rewards.first(shown))
            if (AddReward(cells, reward, icons) && icons.showFirstOne) return;
        if (!isShortened) return;
        if (auto* const over = AddCell<ItemOverUI>(cells, "overUI", PrefabsLib::itemOverUI(), 1, icons.depth))
            over->SetCount(static_cast<int>(rewards.size() - shown));
    });
}

void Util::AddRewardUI(engine::Object* grid, const BattleField& field, const RewardIcons& icons) {
    Refill(grid, [&](engine::Object& cells) {
        // Each of the two yields is a good or, failing that, an item; one that is neither adds no
        // cell. showLimit and showFirstOne play no part here.
        for (const auto& [type, value] : {std::pair(field.productionType0, field.productionValue0),
                                          std::pair(field.productionType1, field.productionValue1)}) {
            const EnumData::BattleFieldRewardType yield{type};
            const GoodsType goods = GetBattleFieldRewardGoodsType(yield);
            if (goods != GoodsType::None)
                AddReward(cells, {.type = RewardInfo::Type::Good, .id = ToInt(goods), .count = value}, icons);
            else if (const int itemId = GetBattleFieldRewardItemId(yield))
                AddReward(cells, RewardInfo::CreateItemInfo(itemId, value), icons);
        }
    });
}
