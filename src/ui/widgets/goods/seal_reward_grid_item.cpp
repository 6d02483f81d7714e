/*
 * Fills a grid cell with an item and, for a grade above 0, a stamp with the grade's number.
 */
#include "ui/widgets/goods/seal_reward_grid_item.h"

#include "core/enum.h"
#include "core/scene_util.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(SealRewardGridItem)

void SealRewardGridItem::UpdateUI(const RewardInfo& reward, int grade) {
    engine::Object* const number = object().Find("text");
    // Stamp and number appear together: without a "text" child even grade 3 shows no stamp.
    const bool hasGrade = grade > 0 && number;
    Util::SetObjectVisible(number, hasGrade);
    Util::SetObjectVisible(object().Find("Stamp"), hasGrade);
    if (hasGrade) Util::SetUILabel(number, std::to_string(grade));

    auto* const item = object().GetInChildren<ItemUI>(true);
    if (!item) return;
    item->object().SetActive(true);
    // ItemUI takes id 0 as no item and would show an empty icon, so it is refused here.
    if (reward.id == 0)
        throw std::runtime_error("SealRewardGridItem // type: " + EnumName(reward.type) +
                                 ", Wrong ItemId Input. id: 0");
    item->SetItem(reward.id);
    item->SetIsScrollable(true);
}
