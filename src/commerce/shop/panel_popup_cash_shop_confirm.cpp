/*
 * Shows what a product contains, its price, how often it can be bought and a legal notice, and
 * runs the caller's callback once the player confirms. CreatePopup stores its arguments before it
 * calls ShowPanel, because ShowPanelImpl fills the widgets from those members and from the
 * product's CashShop row. The buttons reach their handlers by the names that Describe registers.
 */
#include "commerce/shop/panel_popup_cash_shop_confirm.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/outside_pages.h"
#include "data/tables/shops.h"
#include "ui/construction.h"
#include "ui/price.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopUpCashShopConfirm)

using EnumData::CountryCode;
using EnumData::GoodsType;

void PanelPopUpCashShopConfirm::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickConfirm", &PanelPopUpCashShopConfirm::OnClickConfirm);
    type.Operation("OnClickDetail", &PanelPopUpCashShopConfirm::OnClickDetail);
}

void PanelPopUpCashShopConfirm::CreatePopup(int cashShopId, int buyCount, std::string price,
                                            std::vector<RewardInfo> rewards,
                                            engine::Callback<void()> onConfirm) {
    auto* const popup = Util::InstantiateOnUIRoot<PanelPopUpCashShopConfirm>(PrefabsLib::cashShopPayment());
    if (!popup) return;
    popup->m_productId = cashShopId;
    popup->m_buyCount = buyCount;
    popup->m_price = std::move(price);
    popup->m_rewards = std::move(rewards);
    popup->m_onConfirm = std::move(onConfirm);
    popup->ShowPanel();
}

void PanelPopUpCashShopConfirm::ShowPanelImpl() {
    const auto part = [&](const char* path) { return object().Find(path); };
    // The price comes from the caller and is set even if the id has no row. In that case the other
    // widgets stay as the prefab has them.
    Util::SetUILabel(part("Buy/Text"), m_price);
    const CashShop* const row = Rows<CashShop>()[m_productId];
    if (!row) return;
    Util::SetUILabel(part("Title/Label"), row->title);
    // Rewards handed in by the caller take the place of the single item. The parts under Item are
    // still filled below, but stay hidden.
    Util::SetObjectVisible(part("Item"), m_rewards.empty());
    Util::SetObjectVisible(part("Rewards"), !m_rewards.empty());
    Util::AddRewardUI(part("Rewards"), m_rewards, {.scale = 0.9f, .depth = 3});

    Util::SetUITexture(part("Item/Picture"), SpritesLib::GetShopIcon(row->texture));
    const GoodsType goods{row->rType};
    // One of three views is chosen: goods with a name show icon and text, otherwise the rewards of
    // reward0 are listed, and if there are none the description appears. With goods None and two
    // rewards in reward0, only the list is seen.
    const bool bringsGoods = goods != GoodsType::None && !row->name.empty();
    const auto items = bringsGoods ? std::vector<RewardInfo>()
                                   : RewardInfo::GetRewardInfos(row->reward0, EnumData::RewardType::Normal);
    Util::AddRewardUI(part("Item/Items"), items, {.scale = 0.66f, .depth = 3});
    Util::SetObjectVisible(part("Item/Content"), bringsGoods);
    Util::SetObjectVisible(part("Item/Desc"), !bringsGoods && items.empty());
    Util::SetUILabel(part("Item/Desc"), row->desc);
    if (goods != GoodsType::None) Util::SetUISprite(part("Item/Content/Icon"), Price(goods, 0).icon);
    Util::SetUILabel(part("Item/Content/Text"), row->name);
    // Ribbons that only praise the product are shown in the shop's list, not here.
    const CashShopItemInfo::SaleRibbon ribbon{row->saleRibbon};
    using enum CashShopItemInfo::SaleRibbon;
    // The comparison relies on the order of the enumerators, so a ribbon inserted between First
    // and OncePerDay would show here as well.
    Util::SetObjectVisible(part("Item/Ribbon"), ribbon >= First && ribbon <= OncePerDay);
    Util::SetUILabel(part("Item/Ribbon/Label"), CashShopItemInfo::GetSaleRibbonToString(ribbon));
    // With a buyCount of 2 and a saleCount of 5 the label reads 2/5. At 5 of 5, or with a
    // saleCount of 0, it is hidden.
    Util::SetObjectVisible(part("Limit"), m_buyCount < row->saleCount);
    Util::SetUILabel(part("Limit"), {"{0}/{1} 구매가능", m_buyCount, row->saleCount});

    const bool isChain = row->scope == ToInt(CashShopItemInfo::ScopeType::LinkedGoods);
    const CountryCode country = Util::GetCountryCode();
    // The text is set even where the notice is hidden. Japan's text goes before the one for linked
    // goods.
    Util::SetObjectVisible(part("Law"), country != CountryCode::TWN && country != CountryCode::GLB);
    Util::SetUILabel(part("Law"), country == CountryCode::JPN
                                      ? "미성년자는 친권자의 동의를 얻은 후 구매해 주세요."
                                  : isChain ? "연계 상품은 앞의 상품을 사용하면 청약을 철회할 수 없습니다."
                                            : "사용하지 않은 상품은 7일 안에 청약을 철회할 수 있습니다.");
}

void PanelPopUpCashShopConfirm::OnClickDetail() { Util::ShowTerms(); }
void PanelPopUpCashShopConfirm::OnClickConfirm() {
    // The callback runs before ClosePanel, while the popup is still there.
    engine::TakeAndCall(m_onConfirm);
    ClosePanel();
}
