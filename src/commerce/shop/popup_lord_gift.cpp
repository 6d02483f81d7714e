/*
 * Offers a gift whose rewards come in steps, each tied to a rank, and lets the player take them
 * once the gift is bought and the rank is reached. Show starts Open on the tapped button, and Open
 * checks the store before it creates the popup. ShowPanelImpl draws everything from m_product,
 * m_isPurchased and m_taken, so it has to be called again after one of them changes, as Refresh
 * and GetReward do. The button that opened the popup is kept, to ask it for the purchase state and
 * to tell it which steps were taken.
 */
#include "commerce/shop/popup_lord_gift.h"

#include "commerce/purchase/purchase_item.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/panel_popup_base_shop.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/outside_pages.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "engine/widgets/grid.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "heroes/treasures/ticket_choice.h"
#include "net/http_request.h"
#include "player/goods/daily_gifts.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/lord_gift_button.h"

COMPONENT(PopupLordGift)

using EnumData::GoodsType;
using EnumData::RewardType;

static std::vector<RewardInfo> RewardsOf(const RankUpGiftReward& steps, int index) {
    // reward and rewardType are parallel lists, and the index is that of the step, not the rank.
    return RewardInfo::GetRewardInfos(steps.reward[index], RewardType{steps.rewardType[index]});
}

void PopupLordGift::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Purchase", &PopupLordGift::Purchase);
    type.Operation("ShowTerms", &PopupLordGift::ShowTerms);
}

void PopupLordGift::Show(const CashShopItemInfo& product, int rankupGiftId, bool isPurchased,
                         const std::set<int>& taken, LordGiftButton& button) {
    button.StartRoutine(Open(product, rankupGiftId, isPurchased, taken, &button));
}
// The arguments are taken by value because the routine outlives the call of Show, whose references
// may be gone after the first wait. It runs on the button, since the popup doesn't exist yet.
engine::Routine PopupLordGift::Open(CashShopItemInfo product, int rankupGiftId, bool isPurchased,
                                    std::set<int> taken, engine::Ref<LordGiftButton> button) {
    co_await PanelPopupBaseShop::CheckStore();
    auto* const popup = Util::InstantiateOnUIRoot<PopupLordGift>(PrefabsLib::lordGiftPopup());
    if (!popup) co_return;
    popup->m_product = std::move(product);
    popup->m_rankupGiftId = rankupGiftId;
    popup->m_isPurchased = isPurchased;
    popup->m_taken = std::move(taken);
    popup->m_button = button;
    popup->ShowPanel();
}

void PopupLordGift::Refresh() {
    engine::Object* const object = UIComponents::instance().Item("LordGift");
    auto* const popup = object ? object->Get<PopupLordGift>() : nullptr;
    // Nothing is updated when no popup is open or its button is gone, as the state is asked for
    // through the button.
    if (!popup || !popup->m_button) return;
    popup->m_button->Refresh({popup, [popup](bool isPurchased) {
                                  popup->m_isPurchased = isPurchased;
                                  popup->ShowPanelImpl();
                              }});
}

void PopupLordGift::ShowPanelImpl() {
    const RankUpGift* const gift = Rows<RankUpGift>()[m_rankupGiftId];
    const RankUpGiftReward* const steps = Util::GetRankupGiftReward(m_rankupGiftId);
    if (!gift || !steps) return;
    const auto part = [&](const char* path) { return object().Find(path); };
    Util::SetUILabel(part("Title/Label"), gift->iconText);
    Util::SetUILabel(part("Talk/Text"), gift->dialog);
    Util::SetUITexture(part("Face"), SpritesLib::GetFaceWithName(gift->faceTexture));

    int gold = 0;
    engine::Object* const grid = part("Steps");
    // The method runs again after a purchase and after each reward, so the old cells must go first
    // or the steps would appear twice. Going from the last child to the first keeps the remaining
    // indices right: with three children it removes 2, 1 and 0.
    for (int i = grid ? grid->childCount() : 0; i > 0; --i) grid->Child(i - 1)->DestroyNow();
    for (int i = 0; i < steps->lordRank.size(); ++i) {
        // Adds up the gold of all steps, taken or not, using the lower bound of each reward. Steps
        // with 100, 200 and 300 gold show a total of 600.
        for (const RewardInfo& reward : RewardsOf(*steps, i))
            if (reward.type == RewardInfo::Type::Good && Util::IsGoldGoodsType(GoodsType{reward.id}))
                gold += reward.min;
        if (engine::Object* const cell = Util::InstantiateOn(PrefabsLib::lordGiftGridItem(), grid))
            ShowStep(*cell, i);
    }
    if (auto* const layout = grid ? grid->Get<engine::Grid>() : nullptr) layout->Reposition();

    Util::SetObjectVisible(part("Total"), gold > 0);
    Util::SetUILabel(part("Total"), {"{0} {1}", LocalizedText{"금전 {0}", Util::Commify(gold)}.Build(),
                                     LocalizedText{"({0} 상당)", gift->aproxPrice}.Build()});
    const TimeSpan left = m_product.GetRemainTime();
    // The countdown needs time left, a real end date (MaxValue stands for none) and a gift not yet
    // bought. Otherwise the hint explains how the rewards are earned.
    const bool isLimited = left > TimeSpan() && m_product.endTime != DateTime::MaxValue && !m_isPurchased;
    Util::SetUILabel(part("Hint"), isLimited
                                       ? LocalizedText{"남은 판매 기간 : {0}", Util::GetRemainingTime(left)}
                                       : "구매 후 군주 RANK를 달성하면 보상을 획득 할 수 있습니다.");
    Util::SetObjectVisible(part("Buy"), !m_isPurchased);
    Util::SetObjectVisible(part("Terms"), !m_isPurchased);
    Util::SetObjectVisible(part("Active"), m_isPurchased);
    Util::SetUILabel(part("Buy/Text"), m_product.price);
}

void PopupLordGift::ShowStep(engine::Object& cell, int index) {
    // The pointer needs no test here, because ShowPanelImpl returns before it draws a cell when
    // the gift has no steps.
    const RankUpGiftReward& steps = *Util::GetRankupGiftReward(m_rankupGiftId);
    const int rank = steps.lordRank[index];
    // m_taken holds the indices of steps, not ranks.
    const bool isTaken = m_taken.contains(index);
    const auto rewards = RewardsOf(steps, index);
    Util::SetUILabel(cell.Find("Rank"), {"군주 Rank {0} 달성", rank});
    Util::AddRewardUI(cell.Find("Reward"), rewards, {.depth = 4, .showFirstOne = true});
    // The first reward alone gives the cell its name.
    if (!rewards.empty()) Util::SetUILabel(cell.Find("Name"), rewards[0].GetName());
    Util::SetObjectVisible(cell.Find("Received"), isTaken);
    Util::SetObjectVisible(cell.Find("Take"), !isTaken);
    // A dimmed button still says when tapped what is missing.
    engine::Object* const button = cell.Find("Take");
    // This decides only the colours. GetReward makes both tests again when the button is tapped
    // and names the one that failed.
    const bool isDue = m_isPurchased && Mine().info->level() >= rank;
    Util::SetUISpriteColor(button, isDue ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f});
    Util::SetLabelColor(button->Find("Label"),
                        isDue ? engine::Color{0.96f, 0.92f, 0.82f} : engine::Color{0.6f, 0.6f, 0.6f});
    Util::ReplaceButtonClick(button, {this, [this, index] { StartRoutine(GetReward(index)); }});
}

void PopupLordGift::Purchase() {
    PurchaseItem(std::string(Localization::Get(m_product.name)), m_product.price, m_product.productId);
}
void PopupLordGift::ShowTerms() { Util::ShowTerms(); }

engine::Routine PopupLordGift::GetReward(int index) {
    const RankUpGiftReward& steps = *Util::GetRankupGiftReward(m_rankupGiftId);
    // A step already taken ends silently. The purchase is tested before the rank, so a player who
    // lacks both is told to buy first.
    if (m_taken.contains(index)) co_return;
    if (!m_isPurchased) {
        PanelPopupCenterText::Show("먼저 꾸러미를 구매해 주세요.", 1.6f);
        co_return;
    }
    if (Mine().info->level() < steps.lordRank[index]) {
        PanelPopupCenterText::Show("군주 RANK가 부족합니다.", 2);
        co_return;
    }
    // No value ends the routine before anything is sent. A value of 0 goes on, but leaves
    // selectedId out of the request.
    const std::optional<int> chosen = co_await TicketChoice::Ask(RewardsOf(steps, index));
    if (!chosen) co_return;
    RequestArguments arguments{{"cashshopId", m_product.id},
                               {"rankupGiftId", m_rankupGiftId},
                               {"rankupGiftIndex", index},
                               {"market", ZorvikIABManager::market()}};
    if (*chosen != 0) arguments.push_back({"selectedId", *chosen});
    const Reply reply = co_await HttpRequest::SendAndWait("/cashshop/requestRankupGiftReward", arguments);
    if (!reply.success()) co_return;
    // The step marked as taken is the one the server names in its reply, not the one that was
    // tapped.
    const int taken = reply.body().Get("rankupGiftIndex", 0);
    m_taken.insert(taken);
    // This destroys the tapped cell along with the others. The routine can go on because it was
    // started on the popup, not on the cell.
    ShowPanelImpl();
    // The button may have vanished during the waits, so it is tested before it is told.
    if (m_button) m_button->SetGotReward(taken);
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("rewardSet"));
    // A single treasure among the rewards sends the whole set to the treasure popup. An item
    // without a row counts as no treasure.
    const bool isTreasure = std::ranges::any_of(rewards, [](const RewardInfo& reward) {
        const Item* const item = reward.type == RewardInfo::Type::Item ? Rows<Item>()[reward.id] : nullptr;
        return item && Util::IsTreasure(EnumData::ItemSlotType{item->slot});
    });
    isTreasure ? PopupTreasureSelectDirect::Show(rewards) : PopupGetReward::Show(rewards);
}
