// The icon of goods, such as silver, with their amount. Icons of items are ItemUI; the player's own amounts
// are shown by GoodsUI.
#pragma once

#include "core/enums/items.h"
#include "player/goods/reward_info.h"
#include "ui/widgets/goods/icon.h"

class GoodUI : public Icon<GoodUI> {
public:
    static void Describe(engine::ComponentClass& type) { Icon::Describe(type); }

    void SetGoods(EnumData::GoodsType type, int amount);
    void SetReward(const RewardInfo& reward);  // throws for rewards that are no goods
    const std::optional<RewardInfo>& rewardInfo() const { return m_reward; }

private:
    void Show(EnumData::GoodsType type, int amount, std::string_view frameName) const;

    std::optional<RewardInfo> m_reward;
};
