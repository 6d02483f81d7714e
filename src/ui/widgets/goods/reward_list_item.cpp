/*
 * Fills a row from one reward. SetReward gives the icon a copy without its number and writes the
 * text that AmountOf chooses beside it: a job name for heroes, the type for equipment, or else the
 * amount.
 */
#include "ui/widgets/goods/reward_list_item.h"

#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/reward_item_ui.h"

COMPONENT(RewardListItem)

// The amount of a reward; for equipment and heroes, which come one at a time, their kind.
static LocalizedText AmountOf(const RewardInfo& reward) {
    const std::string amount = reward.amountToShow() > 0 ? Util::Commify(reward.amountToShow()) : "";
    if (reward.type == RewardInfo::Type::Unit) {
        // A missing unit or job row gives an empty text.
        const Unit* const unit = Rows<Unit>()[reward.id];
        const JobType* const line = unit ? Rows<JobType>()[unit->jobType] : nullptr;
        return line ? line->name : Text();
    }
    const Item* const item = reward.type == RewardInfo::Type::Item ? Rows<Item>()[reward.id] : nullptr;
    if (Util::IsEquip(item)) return Util::GetItemTypeDesc(EnumData::ItemType{item->itemType});
    // Goods and items that don't come in piles show the bare number; the rest get a counter word.
    // A pile of 3 reads "3개", while 3 of some goods read "3". An amount of 0 stays empty either
    // way.
    const bool isPlain = reward.type == RewardInfo::Type::Good ||
                         (item && !Util::IsCountable(EnumData::ItemSlotType{item->slot}));
    return isPlain || amount.empty() ? LocalizedText(amount) : LocalizedText("{0}개", amount);
}

void RewardListItem::SetReward(const RewardInfo& reward) const {
    if (auto* const icon = object().GetInChildren<RewardItemUI>(true)) {
        RewardInfo plain = reward;
        plain.count = plain.min = plain.max = 0;  // the row shows the number beside the icon
        icon->SetRewardInfo(plain);
    }
    Util::SetUILabel(object().Find("ItemName"), reward.GetName());
    Util::SetUILabel(object().Find("ItemType"), AmountOf(reward));
    Util::SetObjectVisible(object().Find("Desc"), reward.isMail);
}
