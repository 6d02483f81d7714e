/*
 * Picks the shop product that fits the current package, country and market, and asks the server
 * whether it is on sale, bought and partly paid out. Offer starts each round: it clears the old
 * state, fills the icon and calls Refresh, whose reply goes through TakeAnswer to UpdateUI or
 * Withdraw. SetGotReward also ends in UpdateUI, which moves on to the next package once every
 * reward is taken. Until a reply has set m_isKnown, a tap can only ask again.
 */
#include "ui/widgets/buttons/lord_gift_button.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/popup_lord_gift.h"
#include "core/enums/shops.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/languages.h"
#include "data/tables/rewards.h"
#include "data/tables/shops.h"
#include "net/http_request.h"
#include "player/goods/daily_gifts.h"
#include "player/my_user_data.h"
#include "ui/cells.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

COMPONENT(LordGiftButton)

void LordGiftButton::Describe(engine::ComponentClass& type) {
    type.Field("rankupGiftId", &LordGiftButton::m_rankupGiftId);
    type.Operation("ShowRankupGift", &LordGiftButton::ShowRankupGift);
}

void LordGiftButton::OnStarted() { Offer(m_rankupGiftId); }

// Forgets the previous package's answers before anything can return early, so that the old
// purchase and its taken rewards don't count for the new one.
void LordGiftButton::Offer(int rankupGiftId) {
    m_rankupGiftId = rankupGiftId;
    m_isPurchased = m_isKnown = false;
    m_taken.clear();
    const RankUpGift* const gift = Rows<RankUpGift>()[rankupGiftId];
    const CashShop* const product = Rows<CashShop>().First([&](const CashShop& row) {
        return row.type == ToInt(EnumData::SubScriptionType::RankUpGift) &&
               row.rankUpGiftID == rankupGiftId && Util::OpenedContentByCountryCode(row.country) &&
               Util::IsValidMarket(row.market, ZorvikIABManager::market());
    });
    if (!gift || !product) return Withdraw();
    SetShown(true);
    m_cashshopId = product->id;
    Util::SetUITexture(object().Find("icon"), SpritesLib::GetRankupGiftIcon(gift->icon));
    Util::SetUILabel(object().Find("iconText"), gift->iconText);
    Refresh({});
}
// Hides a package that isn't sold here, or not any more.
void LordGiftButton::Withdraw() {
    m_rankupGiftId = 0;
    SetShown(false);
}
void LordGiftButton::OfferNext() {
    // The chain is linked backwards: the next row names the current id in needComplete. If there
    // is none, id 0 is offered, which stands for no package.
    const RankUpGift* const next = Rows<RankUpGift>().First(&RankUpGift::needComplete, m_rankupGiftId);
    Offer(next ? next->id : 0);
}

// No routine waits for the answer: it would end when a list hides the button meanwhile.
void LordGiftButton::Refresh(engine::Callback<void(bool)> callback) {
    HttpRequest::Send("/cashshop/getRankupGiftHistories",
                      {{"cashshopId", m_cashshopId}, {"market", ZorvikIABManager::market()}},
                      {this, [this, callback = std::move(callback)](const Reply& reply) {
                           TakeAnswer(reply);
                           callback(m_isPurchased);
                       }});
}

void LordGiftButton::TakeAnswer(const Reply& reply) {
    const JsonObject packet = reply.body();
    // A failed or incomplete reply changes nothing, so an earlier answer stays in force.
    if (reply.success() && packet.Find("cashshopItemInfo")) {
        m_product.Read(packet.Object("cashshopItemInfo"));
        m_isKnown = true;
        m_isPurchased = packet.Get("cashshopItemPurchased", false);
        m_taken.clear();
        for (const JsonObject taken : packet.Array("rankupGiftHistories"))
            if (const int index = taken.Get("rankupgift_index", -1); index >= 0) m_taken.insert(index);
        // A bought package stays whatever the sales period and level, since it may still have
        // rewards to pay; only a new offer must meet both.
        if (m_isPurchased || (m_product.IsOnSalesPeriod() && IsForLevel()))
            UpdateUI();
        else
            Withdraw();
    }
}

void LordGiftButton::SetGotReward(int rankupGiftIndex) {
    m_taken.insert(rankupGiftIndex);
    UpdateUI();
}

void LordGiftButton::UpdateUI() {
    const RankUpGiftReward* const rewards = Util::GetRankupGiftReward(m_rankupGiftId);
    if (!rewards) return;
    const int level = Mine().info->level();
    bool canTake = false;
    // With ranks 10, 20 and 30, level 20 and place 0 taken, place 1 makes canTake true. Once 3
    // places are taken, the package is finished.
    for (int i = 0; i < rewards->lordRank.size(); ++i)
        canTake |= !m_taken.contains(i) && level >= rewards->lordRank[static_cast<std::size_t>(i)];
    Util::SetObjectVisible(object().Find("newtag"), m_isPurchased && canTake);
    if (m_isPurchased && static_cast<int>(m_taken.size()) >= rewards->lordRank.size()) OfferNext();
}

bool LordGiftButton::IsForLevel() const {
    const RankUpGift* const gift = Rows<RankUpGift>()[m_rankupGiftId];
    return gift && Mine().info->level() <= gift->maxLordRank;
}
void LordGiftButton::Toggle(bool isOn) const {
    const bool isOffered = Rows<RankUpGift>()[m_rankupGiftId] != nullptr;
    // A player who has outgrown maxLordRank still sees a package that was bought.
    SetShown(isOn && isOffered && (m_isPurchased || IsForLevel()));
}
void LordGiftButton::SetShown(bool isShown) const { Util::ShowInRow(object(), isShown); }

void LordGiftButton::ShowRankupGift() {
    if (!m_isKnown) {
        PanelPopupConfirm::ShowPopup("오류", "상품 정보를 받아오지 못했습니다.");
        return Refresh({});
    }
    PopupLordGift::Show(m_product, m_rankupGiftId, m_isPurchased, m_taken, *this);
}
