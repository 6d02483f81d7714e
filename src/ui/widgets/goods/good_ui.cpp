/*
 * Draws the picture, frame and amount of goods; SetGoods and SetReward both end in Show and differ
 * in whether rewardInfo() has a reward to give afterwards.
 */
#include "ui/widgets/goods/good_ui.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "player/goods/goods.h"
#include "ui/widget_util.h"

COMPONENT(GoodUI)

void GoodUI::SetGoods(EnumData::GoodsType type, int amount) {
    m_reward.reset();
    Show(type, amount, "itembox");
}
void GoodUI::SetReward(const RewardInfo& reward) {
    // Checked before anything is stored, so a reward of another type leaves the icon as it was.
    if (reward.type != RewardInfo::Type::Good)
        throw std::invalid_argument("GoodUI : invalid reawrdInfo.type : " + EnumName(reward.type));
    m_reward = reward;
    Show(EnumData::GoodsType{reward.id}, reward.amountToShow(), reward.iconFrame());
}

void GoodUI::Show(EnumData::GoodsType type, int amount, std::string_view frameName) const {
    using enum EnumData::GoodsType;
    if (type == GuildMoney) type = Silver;  // prices show it so, too
    Util::SetUITexture(object().Find("iconFrame/icon"),
                       SpritesLib::GetItemTexture(Util::GetGoodsSpriteAtlasName(type),
                                                  Util::GetGoodsSpriteNameOfItemAtlas1(type)));
    if (IconFrame* const shown = frame()) shown->SetLook(std::string(frameName));
    // An amount of 0 hides the number, for goods that are shown without one.
    Util::SetObjectVisible(object().Find("desc"), amount >= 1);
    Util::SetUILabel(object().Find("desc"), Util::Commify(amount));
}
