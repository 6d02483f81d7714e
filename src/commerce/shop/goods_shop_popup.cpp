/*
 * Sells a product for goods of the game. Show looks up the product's row and starts Buy, a routine
 * that asks the player, makes sure the goods suffice and sends the purchase to the server. After a
 * success it reports the purchase, shows the rewards and refreshes the shop's grid. A step that
 * fails or is declined ends the routine, and before the request that means nothing is bought.
 */
#include "commerce/shop/goods_shop_popup.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/panel_popup_cash_shop.h"
#include "core/texts/number_util.h"
#include "data/tables/shops.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/stock_messages.h"

using EnumData::GoodsType;

// What is in the product, as "작은 회복약 x5, 해독제 x3".
static std::string ContentOf(const GoodsShop& row) {
    std::string content;
    for (const RewardInfo& reward :
         RewardInfo::GetRewardInfos(row.reward0, EnumData::RewardType{row.type0})) {
        if (!content.empty()) content += ", ";
        content += reward.GetNameWithAmount().Build();
        if (reward.type != RewardInfo::Type::Good) content += Format(" x{0}", reward.amountToShow());
    }
    return content;
}

// The product is taken by value, because the routine goes on after Show has returned and the
// caller's product may be gone by then.
static engine::Routine Buy(CashShopItemInfo product, const GoodsShop& row) {
    const GoodsType goods{row.goodType};
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("구매");
    const LocalizedText question{
        "{0}을(를) {1}개 사용해 {2}를 구매할 수 있습니다.\n해당 상품을 구매하시겠습니까?",
        Util::GetGoodsTypeName(goods), Util::Commify(row.cost), row.title};
    popup->SetLabel4({"{0}\n{1}", ContentOf(row), question.Build()});
    popup->SetPurchase("구매", {goods, row.cost});
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    // Gold that falls short ends the purchase with a popup for the missing amount: with a cost of
    // 500 and 320 owned, 180. Other goods can be made up for in WaitForPayment, and the purchase
    // then goes on.
    if (!Util::CanUseGoods(goods, row.cost)) {
        if (Util::IsGoldGoodsType(goods)) {
            PanelPopupNeedGold::Show(row.cost - Util::GetOwnedGoods(goods));
            co_return;
        }
        // The player has already said yes to this question, so the starting popup is skipped.
        const PaymentQuestion help{
            .title = "구매", .text = question, .button = "구매", .skipStartingPopup = true};
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(help, {{goods, row.cost}})) co_return;
    }
    const UserInfo& player = *Mine().info;
    // Copied before the request, so that the report below tells the gold held before the purchase
    // even if the player's data changes meanwhile.
    const int freeGold = player.freeGold, chargedGold = player.chargedGold;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/goodsshop/goodsShopBuyItem", {{"pdID", product.id}, {"market", ZorvikIABManager::market()}});
    if (reply.failed()) PanelPopupCenterText::Show("구매에 실패하였습니다.", PanelPopupCenterText::toRead);
    if (!reply.success()) co_return;
    const std::string limit = product.saleType == CashShopItemInfo::SaleType::Unlimited
                                  ? "0"
                                  : Format("{0}/{1}", product.saleCount, product.buyCount);
    PluginManager::TrackGoodsShop(row.name, limit, row.cost, freeGold, chargedGold);
    PluginManager::TrackCommodity(goods, "금전상품 구매", row.cost, true);
    PopupGetReward::Show(RewardInfo::Deserialize(reply.body().Object("goodsShopItems")));
    PanelPopupCashShop::RefreshGoodShopGrid();
}

void GoodsShopPopup::Show(const CashShopItemInfo& product) {
    // Without a row nothing happens. The routine is started on HttpRequest's instance, not on the
    // cell that was tapped, so it doesn't depend on that cell.
    if (const GoodsShop* const row = Rows<GoodsShop>()[product.id])
        HttpRequest::instance().StartRoutine(Buy(product, *row));
}
