/*
 * Takes a chosen way to buy a box from the first question to the screen with its contents. Buy is
 * a coroutine that goes through the steps in order: room for runes, AskToPay, the check of the
 * means, the request, missions and statistics, and last the reward popup or TreasureBoxOpen. The
 * asking functions hand back an optional Payment, and an empty one ends the purchase before
 * anything is sent. From the payment and the box's option Buy derives an Opening, which decides
 * the request's path, how the boxes are counted and which screen follows.
 */
#include "commerce/boxes/treasure_purchase_popup.h"

#include "commerce/boxes/panel_popup_box_shop.h"
#include "commerce/boxes/treasure_box_open.h"
#include "core/build.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "guild/missions/guild_missions.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/user_runes.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/stock_messages.h"

using EnumData::GoodsType;
using EnumData::TreasureBoxOption;
using PopupMode = TreasureBoxItemInfo::PopupMode;
using TreasurePurchasePopup::TreasureBoxItemType;
using TreasurePurchasePopup::TreasureBoxResult;
using Results = std::vector<TreasureBoxResult>;

namespace {

// ---- Runes need room

bool CanGiveRunes(const BoxShop& box) {
    // One ratio row of the box's type is enough, if it is open for its country and has a rune tier
    // of at least 0 and a rune type of at least 1.
    return std::ranges::any_of(Rows<ItemRatio>(), [&](const ItemRatio& row) {
        return row.boxType == box.boxType && Util::OpenedContentByCountryCode(row.country) &&
               row.runeTier >= 0 && row.runeType >= 1;
    });
}
bool HasRoom(const BoxShop& box) {
    const TreasureBoxOption option{box.boxOption};
    // The room asked for is 1 rune for Normal and 11 for Package, whatever the draw then brings.
    // Other options need 0 and pass without a look at the inventory.
    const int runes = option == TreasureBoxOption::Normal ? 1 : option == TreasureBoxOption::Package ? 11 : 0;
    if (runes == 0 || !CanGiveRunes(box) || !Mine().userRuneItems->isInvenMaxAmount(runes)) return true;
    PanelPopup1BtnConfirm::ShowPopup("보패 보유량 초과",
                                     "보패 보유량을 초과하여\n상자를 수령할 수 없습니다.");
    return false;
}

// ---- The payment

struct Payment {
    const char* openCostType;  // "G" goods, "T" tokens, "F" nothing
    int costIdx = -1;
    int count = 1;  // how many boxes are opened at once
};

const Item* TokenOf(const BoxShop& box, int costIdx) { return Rows<Item>()[box.needItemId[costIdx]]; }

void TellMissingGoods(const TreasureBoxItemInfo& box, const Payment& payment) {
    // For gold the popup gets the shortfall: 3 boxes at 500 with 1200 owned make 300. Other goods
    // are only named.
    const GoodsType type = box.GetCostGoodsType(payment.costIdx);
    if (type == GoodsType::Gold)
        PanelPopupNeedGold::Show(payment.count * box.row->cost[payment.costIdx] - Util::GetOwnedGoods(type));
    else
        PanelPopupConfirm::ShowPopup("확인(알림)", {"{0}이(가) 부족합니다.", Util::GetGoodsTypeName(type)});
}
engine::Routine TellMissingTokens(TreasureBoxItemInfo box, int costIdx) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    const EnumData::ShortCutType place{box.row->getPlace};
    // Without a place to send the player to, a confirm button stands in for the choice between
    // going there and cancelling.
    const bool hasPlace = box.row->getPlace != 0 && place != EnumData::ShortCutType::NONE;
    popup->SetTitle("수량 부족");
    popup->SetLabel1(box.row->desc);
    popup->SetResource(Price::OfItem(box.row->needItemId[costIdx], box.row->needItemCount[costIdx]));
    if (hasPlace) {
        popup->SetYes("바로 가기");
        popup->SetCancel("취소");
    } else {
        popup->SetConfirm({});
    }
    popup->ShowPanel();
    // The wait stands first in the condition, so the popup is waited for even when there is no
    // place to go to.
    if (co_await WaitForYes(popup) && hasPlace)
        CommonMissionShortCut::ShortCut(place, 0, {.closeAllPanelPopup = true});
}

engine::RoutineOf<bool> AskWhetherToPayGold() {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    // No popup counts as a no, so nothing is paid without the player's consent.
    if (!popup) co_return false;
    popup->SetTitle("확인");
    popup->SetLabel2("교환권으로 구매가 가능합니다. 금전으로 구매하시겠습니까?");
    popup->SetYes({});
    popup->SetCancel("취소");
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

bool HasSlider(const BoxShop& box) {
    return TreasureBoxOption{box.boxOption} == TreasureBoxOption::HeavyBuying;
}
constexpr QuantitySlider::Range sliderRange{.min = 1, .max = 1000, .value = 1};

// costIdx has to be tested before openCount is read with it, since a Way starts out with -1.
LocalizedText TitleOf(const BoxShop& box, int costIdx) {
    return TreasureBoxOption{box.boxOption} == TreasureBoxOption::Package || HasSlider(box) || costIdx < 0
               ? LocalizedText("구매")
               : LocalizedText{"{0}회 구매", box.openCount[costIdx]};
}

// The popup stays open until the player closes it or can pay in the chosen way.
engine::RoutineOf<std::optional<Payment>> AskForTokenOrGoods(TreasureBoxItemInfo box, int i) {
    const BoxShop& row = *box.row;
    const bool isSlider = HasSlider(row);
    const engine::Ref popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) co_return std::nullopt;
    const GoodsType goods = box.GetCostGoodsType(i);
    const Item* const token = TokenOf(row, i);
    popup->SetTitle(TitleOf(row, i));
    popup->SetLabel2(
        {"{0} {1}개 또는 {2}을(를) 사용해 구매할 수 있습니다.\n해당 보물상자를 구매하시겠습니까?",
         token ? token->name : Text(), Util::Commify(row.needItemCount[i]), Util::GetGoodsTypeName(goods)});
    popup->SetButton2("교환", Price::OfItem(row.needItemId[i], row.needItemCount[i]));
    popup->SetButton3("구매", {goods, row.cost[i]});
    if (isSlider)
        popup->SetSlider(sliderRange, {row.needItemCount[i], Util::GetItemCount(row.needItemId[i])},
                         {row.cost[i], Util::GetOwnedGoods(goods)},
                         {"{0} 또는 {1}을(를) 사용해 구매할 수 있습니다.", token ? token->name : Text(),
                          Util::GetGoodsTypeName(goods)});
    popup->StaysOpen = true;
    popup->ShowPanel();
    while (popup) {
        const PopupAnswer answer = co_await WaitForAnswer(popup);
        // The popup can be gone when the wait ends, so the Ref is tested again before the slider
        // is read.
        if (!popup) break;
        const int count = isSlider ? popup->GetSliderValue() : 1;
        const bool isToken = answer == PopupAnswer::second;
        // Anything but the second and third button closes the popup. Too few tokens bring a
        // message and another round, and so does a no to the question about gold. A lack of goods
        // is not caught here but later, in Buy.
        if (!isToken && answer != PopupAnswer::third) {
            popup->ClosePanel();
        } else if (isToken && !box.AvailableByToken(count, i)) {
            PanelPopupConfirm::ShowPopup("확인(알림)",
                                         {"{0}이(가) 부족합니다.", token ? token->name : Text()});
        } else if (isToken || co_await AskWhetherToPayGold()) {
            if (popup) popup->ClosePanel();
            co_return Payment{isToken ? "T" : "G", i, count};
        }
    }
    co_return std::nullopt;
}

// AskToPay gives no payment when the player doesn't want the box or can't pay for it.
engine::RoutineOf<std::optional<Payment>> AskToPay(TreasureBoxItemInfo box, TreasureBoxItemInfo::Way way) {
    if (way.mode == PopupMode::TokenOrGoods) co_return co_await AskForTokenOrGoods(box, way.costIdx);

    const BoxShop& row = *box.row;
    const int i = way.costIdx;
    // Free is settled before any column is read, because its costIdx may be -1. The other ways
    // must bring a real column, as the lines below index the row with it.
    if (way.mode == PopupMode::Free) co_return Payment{"F", i};  // there is nothing to ask
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return std::nullopt;
    popup->SetTitle(TitleOf(row, i));
    // Shared with the purchase handler, which stores the slider's value while the popup still
    // exists; after WaitForYes it may be closed. Without a slider the count stays 1.
    const auto count = std::make_shared<int>(1);
    const bool isToken = way.mode == PopupMode::Token;
    const Item* const token = isToken ? TokenOf(row, i) : nullptr;
    const std::string_view unit = token ? token->name : Util::GetGoodsTypeName(box.GetCostGoodsType(i));
    const int each = isToken ? row.needItemCount[i] : row.cost[i];
    popup->SetLabel2({"{0}을(를) {1}개 사용해 {2}를 구매할 수 있습니다.\n해당 보물상자를 구매하시겠습니까?",
                      unit, Util::Commify(each), row.name});
    popup->SetPurchase(
        "구매", isToken ? Price::OfItem(row.needItemId[i], each) : Price(box.GetCostGoodsType(i), each));
    // Tokens get no slider here, so a token payment from this popup is for a count of 1, unlike
    // one from AskForTokenOrGoods.
    if (HasSlider(row) && !isToken) {
        popup->SetSlider(sliderRange, each, Util::GetOwnedGoods(box.GetCostGoodsType(i)),
                         {"{0}을(를) 사용해 {1}를 구매할 수 있습니다.", unit, row.name});
        popup->OnPurchase.Add([popup, count] { *count = popup->GetSliderValue(); });
    }
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return std::nullopt;
    co_return Payment{isToken ? "T" : "G", i, *count};
}

// ---- Missions and statistics

// The kind of opening that the server was asked for: some boxes one by one, a package, or a pile of books.
enum class Opening { boxes, package, pile };

void CheckAllMissions(const BoxShop& box, const Payment& payment, Opening opening, const Results& results) {
    using Achievement = EnumData::AchievementCheckType;
    using Guild = EnumData::GuildMissionCheckType;
    const TreasureBoxOption option{box.boxOption};
    const bool isSingle = results.size() == 1 && opening == Opening::boxes;
    // A single result counts only for Normal and NormalOrPackage boxes, any other opening only if
    // the option is neither Normal nor None. So eleven results from a NormalOrPackage box count,
    // while eleven from a Normal box leave here, and the statistics below are skipped with the
    // missions.
    if (isSingle ? option != TreasureBoxOption::Normal && option != TreasureBoxOption::NormalOrPackage
                 : option == TreasureBoxOption::Normal || option == TreasureBoxOption::None)
        return;
    // A pile counts the number chosen on the slider, a package counts 1, and the rest count the
    // openCount of the column paid with. The test for a negative costIdx must come before that
    // index.
    const int opened = opening == Opening::pile                             ? payment.count
                       : opening == Opening::package || payment.costIdx < 0 ? 1
                                                                            : box.openCount[payment.costIdx];
    // A positive achievementCnt overrides the number opened: with an openCount of 10, an
    // achievementCnt of 0 gives 10 and one of 11 gives 11. Achievements and common missions use
    // this amount, the guild mission below uses opened.
    const int amount = isSingle ? 1 : box.achievementCnt > 0 ? box.achievementCnt : opened;
    const MyUserData& mine = Mine();
    mine.achievements->OnUpdateAchievement(Achievement::GET_TREASURE_BOX_ANY, 0, amount);
    // Rows that share a boxId above 0 count towards the same target; a row without one counts
    // under its own id.
    mine.achievements->OnUpdateAchievement(Achievement::GET_TREASURE_BOX_TARGET,
                                           box.boxId > 0 ? box.boxId : box.id, amount);
    mine.achievements->OnUpdateAchievement(Achievement::OPEN_TREASUREBOX_GROUP, box.groupId, amount);
    mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::GET_TREASURE_BOX_ANY, 0,
                                               amount);
    CommonMissionsDistribution::CheckMissions();
    for (const TreasureBoxResult& result : results) {
        // A lone replaced result brings no guild progress and is not tracked. In larger openings
        // replaced results do count.
        if (isSingle && result.isReplaced()) continue;
        const Item* const item = result.type == TreasureBoxItemType::Item ? Rows<Item>()[result.id] : nullptr;
        const Rune* const rune = result.type == TreasureBoxItemType::Rune ? Rows<Rune>()[result.id] : nullptr;
        if (item && Util::IsTreasure(EnumData::ItemSlotType{item->slot}))
            GuildMissions::OnUpdateMission(Guild::GET_ITEM_TREASURE_TIER, isSingle ? 1 : result.count,
                                           GuildMissions::FlushType::Manually, {item->tier});
        PluginManager::TrackGotcha(payment.openCostType, box.id,
                                   rune   ? rune->name
                                   : item ? item->name
                                          : Text(),
                                   result.count);
    }
    // isSingle is tested first because results may be empty, and results[0] is certain to exist
    // only for a single one. The guild updates are marked Manually, so Flush has to follow the
    // last of them. When this branch is skipped, the loop has made no guild update either.
    if (!isSingle || !results[0].isReplaced()) {
        GuildMissions::OnUpdateMission(Guild::GET_TREASURE_BOX_ANY, isSingle ? 1 : opened,
                                       GuildMissions::FlushType::Manually, {0});
        GuildMissions::Flush();
    }
    if (*payment.openCostType == 'G')
        PluginManager::TrackCommodity(GoodsType::Gold, "보물 상자 구매", opened * box.cost[payment.costIdx],
                                      true);
}

// ---- From the question to the opened boxes

engine::Routine Buy(TreasureBoxItemInfo box, TreasureBoxItemInfo::Way way) {
    // Checked before any question, so that nobody is asked to pay for a box that can't be
    // received.
    if (!HasRoom(*box.row)) co_return;
    const std::optional<Payment> payment = co_await AskToPay(box, way);
    if (!payment) co_return;
    const bool isFree = *payment->openCostType == 'F', isToken = *payment->openCostType == 'T';
    // The questions may have been open for a while, so the means are checked here, right before
    // sending. A free box that is still cooling down ends the purchase silently; missing tokens or
    // goods get a message.
    if (isFree && !box.AvailableByFree()) co_return;
    if (isToken && !box.AvailableByToken(payment->count, payment->costIdx)) {
        co_await TellMissingTokens(box, payment->costIdx);
        co_return;
    }
    if (!isFree && !isToken && !box.AvailableByGoods(payment->count, payment->costIdx)) {
        TellMissingGoods(box, *payment);
        co_return;
    }

    const TreasureBoxOption option{box.row->boxOption};
    // Free is tested first: a free opening is sent as plain boxes even when the option is
    // HeavyBuying or Package.
    const Opening opening = isFree                                     ? Opening::boxes
                            : option == TreasureBoxOption::HeavyBuying ? Opening::pile
                            : option == TreasureBoxOption::Package     ? Opening::package
                                                                       : Opening::boxes;
    const char* const path = opening == Opening::pile      ? "/treasurebox/openTrainingManuals"
                             : opening == Opening::package ? "/treasurebox/openPackageBox"
                                                           : "/treasurebox/openBox";
    RequestArguments arguments{
        {"boxId", box.row->id}, {"openCostType", payment->openCostType}, {"costIdx", payment->costIdx}};
    // Only a pile sends how many boxes to open. The count is 1 for the others, since a different
    // one can come only from the slider, which is limited to HeavyBuying.
    if (opening == Opening::pile)
        arguments = {{"boxId", box.row->id},
                     {"costIdx", payment->costIdx},
                     {"openCount", payment->count},
                     {"openCostType", payment->openCostType}};
    // Read before the request, so that it is the number from before this opening; the results are
    // added to it below.
    const int mileage = box.GetMileage();
    const Reply reply = co_await HttpRequest::SendAndWait(path, arguments);
    // After a failed request no mission is counted, nothing is tracked and no screen is shown.
    if (!reply.success()) co_return;
    Results results;
    reply.With("gainedItems").Read("gainedItems", results);
    CheckAllMissions(*box.row, *payment, opening, results);
    if (opening == Opening::pile) {
        // A pile goes to the common reward popup and has no cards, announcements or bonus.
        std::vector<RewardInfo> rewards;
        for (const TreasureBoxResult& result : results)
            rewards.push_back(result.type == TreasureBoxItemType::Rune
                                  ? RewardInfo::CreateRuneInfo(result.id, 0, result.count)
                                  : RewardInfo::CreateItemInfo(result.id, result.count));
        PopupGetReward::Show(RewardInfo::DistinctRewards(rewards));
    } else {
        const int bonus = reply.With("bonusRewardId").Get("bonusRewardId", 0);
        for (const TreasureBoxResult& result : results)
            if (result.type == TreasureBoxItemType::Item && !result.isReplaced())
                TreasureBoxOpen::Announce(box.row->name, result.id);
        // Whole division tells how often bonusCount fits into the boxes opened before plus the
        // results now: a mileage of 9, 11 results and a bonusCount of 10 give 20 / 10 = 2. A
        // mileage of 3 with 1 result gives 0, which std::max raises to 1. The shares matter only
        // when the reply names a bonusRewardId, as Show ignores them otherwise.
        const int shares =
            box.row->bonusCount > 0 ? (mileage + static_cast<int>(results.size())) / box.row->bonusCount : 1;
        TreasureBoxOpen::Show({SpritesLib::GetShopIcon(box.row->icon), box.row->boxEffect}, results, bonus,
                              std::max(shares, 1));
    }
    PanelPopupBoxShop::RefreshBoxTicket();
}

}  // namespace

void TreasureBoxResult::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("id", id);
    json.Read("count", count);
    json.Read("type", type);
    json.Read("replaceItemId", replaceItemId);
    json.Read("replaceItemCount", replaceItemCount);
    json.Read("cardTier", cardTier);
    // Has to follow the reading of both type and id. Goods arrive with a GoodsType as their id,
    // which becomes an Items id here, so that names and icons are looked up as for items.
    if (type == TreasureBoxItemType::Goods) id = Util::GoodTypeToItemID(GoodsType{id});
}

int TreasureBoxResult::GetTier() const {
    if (type == TreasureBoxItemType::Rune) {
        // Indexed by the rune's own tier: 3 becomes 4, and 4 becomes 6, which the cards treat as
        // rare. Tiers outside 1 to 4 give 0, and so does a serial not found among the player's
        // runes, so the rune must have been added to them before this is called.
        constexpr std::array looks{0, 0, 1, 4, 6};
        const auto& rune = (*Mine().userRuneItems)[srl];
        const int tier = rune && rune->runeInfo() ? rune->runeInfo()->tier : 0;
        return tier > 0 && tier < std::ssize(looks) ? looks[static_cast<std::size_t>(tier)] : 0;
    }
    // A cardTier in the reply goes before the item's own tier. Without it, items that are no
    // treasures give 0 whatever tier their row has.
    if (cardTier > 0) return cardTier;
    const Item* const item = Rows<Item>()[id];
    return item && Util::IsTreasure(EnumData::ItemSlotType{item->slot}) ? item->tier : 0;
}

void TreasurePurchasePopup::CreateTreasurePurchasePopup(const TreasureBoxItemInfo& box,
                                                        TreasureBoxItemInfo::Way way) {
    // Buy takes its arguments by value, because it goes on after this call has returned and the
    // caller's box may be gone by then. The row that the box points to is not copied and has to
    // outlive the purchase.
    HttpRequest::instance().StartRoutine(Buy(box, way));
}
