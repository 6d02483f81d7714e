/*
 * Fills one day of the gift calendar from table rows. The country index picks a reward id and its
 * type from the gift's row, and the reward id then finds both the VIP row and the list of rewards.
 * The first of these rewards fills the icon, the name and the amount.
 */
#include "ui/widgets/goods/daily_gift_list_item.h"

#include "core/texts/languages.h"
#include "core/texts/number_util.h"
#include "data/tables/rewards.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/reward_item_ui.h"

COMPONENT(DailyGiftListItem)

void DailyGiftListItem::SetDailyGift(int dailyGiftId) const {
    const DailyGift* const gift = Rows<DailyGift>()[dailyGiftId];
    if (!gift) return;
    const auto country = static_cast<std::size_t>(Util::GetCountryCodeIndex());
    const int rewardId = gift->reward[country];
    const RewardVip* const vip = Rows<RewardVip>()[rewardId];
    const int vipLevel = vip ? vip->vipLv[1] : 0;  // the VIP level that gets more
    Util::SetUILabel(object().Find("DayNum"), std::to_string(gift->day));
    // Days 7, 14, 21 and so on get the special background.
    Util::SetObjectVisible(object().Find("BgSpecial"), gift->day % 7 == 0);
    Util::SetObjectVisible(object().Find("TagVIP"), vipLevel > 0);
    Util::SetUILabel(object().Find("TagVIP/Label"), {"VIP{0}", vipLevel});

    const auto rewards = RewardInfo::GetRewardInfos(rewardId, EnumData::RewardType{gift->type[country]});
    auto* const icon = object().GetInChildren<RewardItemUI>(true);
    Util::SetObjectVisible(icon ? &icon->object() : nullptr, !rewards.empty());
    // From here on rewards[0] exists and there is an icon to fill.
    if (!icon || rewards.empty()) return;
    icon->SetRewardInfo(rewards[0]);
    const auto hideNumber = [](const auto* shown) {  // the number stands below the icon
        if (shown) Util::SetUILabel(shown->object().Find("desc"), "");
    };
    // Has to come after SetRewardInfo, since GoodUI and ItemUI write "desc" again when they show a
    // reward.
    hideNumber(icon->object().GetInChildren<GoodUI>());
    hideNumber(icon->object().GetInChildren<ItemUI>());
    Util::SetUILabel(object().Find("GiftName"), rewards[0].GetName());
    const int amount = rewards[0].min;
    Util::SetUILabel(object().Find("GiftValue"),
                     amount > 0 ? LocalizedText("x{0}", Util::Commify(amount)) : LocalizedText());
}
