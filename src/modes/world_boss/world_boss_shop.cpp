/*
 * Shows the season shop, exchanges tokens for goods, and fetches and shows the ranking. UpdateUI
 * makes one row for each tier of the current season, and UpdateTier puts that tier's offers into
 * the slots of its row. A click on an offer goes to OnSelect, which either refuses it or starts
 * Exchange. Exchange asks for an amount, sends it, merges the answer into BossTrial() and redraws.
 * The shop keeps no counts of its own: tokens and purchases are read from BossTrial() at each
 * redraw, so new data must be merged before UpdateUI runs.
 */
#include "modes/world_boss/world_boss_shop.h"

#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/kinds.h"
#include "data/tables/world_boss.h"
#include "guild/guild_ui_mark_name.h"
#include "modes/world_boss/popup_worldboss.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/reward_item_ui.h"

COMPONENT(UIWorldBossShop)
COMPONENT(WorldBossRankingListItem)
COMPONENT(PopupTotalRanking)

void UIWorldBossShop::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickRanking", &UIWorldBossShop::OnClickRanking);
}
void UIWorldBossShop::OnClickRanking() {
    // The ranking popup is searched for under the whole screen, not under the shop, so it may sit
    // anywhere in the screen's tree.
    auto* const screen = object().GetInParents<PopupWorldboss>();
    if (auto* const ranking = screen ? screen->object().GetInChildren<PopupTotalRanking>(true) : nullptr)
        ranking->ShowPanel();
}

// Season, player record and tier can each be missing, for example before the first reply. The
// labels then show 0 or no tier name, and the list gets no rows.
void UIWorldBossShop::UpdateUI() {
    const WorldBossServerSeason* const season = BossTrial().Season();
    const WorldBossSeasonInfo* const mine = BossTrial().curSeasonInfo();
    const WorldBossTier* const tier = BossTrial().curTier();
    const WorldBossSeason* const row = season ? Rows<WorldBossSeason>()[season->seasonId] : nullptr;
    // Until the season is off the rank can still change, so the tier is called an expected one.
    Util::SetUILabel(object().Find("Tier"),
                     {BossTrial().isSeasonOff() ? "나의 공신 등급 : {0}" : "나의 예상 공신 등급 : {0}",
                      tier ? LocalizedText(tier->name).Build() : ""});
    Util::SetUILabel(object().Find("Token"), {"{0}/{1}", Util::Commify(mine ? mine->token : 0),
                                              Util::Commify(mine ? mine->totalToken : 0)});
    Util::SetUILabel(object().Find("MaxToken"), Util::Commify(row ? row->maxPoint : 0));

    engine::Object* const rows = object().Find("List/Tiers");
    if (!rows) return;
    std::vector<const WorldBossTier*> tiers;
    for (const WorldBossTier& each : Rows<WorldBossTier>())
        if (season && each.seasonId == season->seasonId) tiers.push_back(&each);
    Util::MakeRows(*rows, tiers.size());
    for (std::size_t i = 0; i < tiers.size(); ++i) UpdateTier(*rows->Child(static_cast<int>(i)), *tiers[i]);
}

// Upper limit of the amount slider for one exchange, whatever stock is left.
static constexpr int mostAtOnce = 10;

// A tier can limit the exchanges of all its offers together.
static int GetTierStock(const WorldBossTier& tier) {
    // With a maxRewardStock of 5 and two offers of this tier bought 2 times and once, 5 - 2 - 1
    // leaves 2. The result means something only if maxRewardStock is above 0, which both callers
    // check before they use or show it.
    int left = tier.maxRewardStock;
    for (const WorldBossShop& offer : Rows<WorldBossShop>())
        if (offer.seasonId == tier.seasonId && offer.grade == tier.grade)
            left -= BossTrial().GetPurchaseCount(offer.id);
    return left;
}
int UIWorldBossShop::GetExchangesLeft(const WorldBossShop& offer, const WorldBossTier& tier) const {
    if (offer.stock < 1) return mostAtOnce;  // no stock: the offer never runs out
    // The tighter of the two limits wins: an offer with stock 5, bought once, has 4 left, but if
    // its tier has only 2 left, the answer is 2. The result is never below 0.
    int left = offer.stock - BossTrial().GetPurchaseCount(offer.id);
    if (tier.maxRewardStock > 0) left = std::min(left, GetTierStock(tier));
    return std::max(0, left);
}

void UIWorldBossShop::UpdateTier(const engine::Object& row, const WorldBossTier& tier) {
    constexpr engine::Color metals[] = {{1, 0.85f, 0.45f}, {0.82f, 0.88f, 0.95f}, {0.86f, 0.6f, 0.42f}};
    // Grade 1 is the best and takes the first colour. Grades outside the table are clamped, so
    // grade 4 gets the colour of grade 3 and the index stays within the array.
    const int metal = std::clamp(tier.grade, 1, static_cast<int>(std::size(metals))) - 1;
    Util::SetUILabel(row.Find("Title"), metals[metal], tier.name);
    Util::SetUISpriteColor(row.Find("Metal"), metals[metal]);
    Util::SetObjectVisible(row.Find("Stock"), tier.maxRewardStock > 0);
    Util::SetUILabel(row.Find("Stock"), {"{0}회 교환 가능", GetTierStock(tier)});
    const engine::Object* const slots = row.Find("Offers");
    int slot = 0;
    for (const WorldBossShop& offer : Rows<WorldBossShop>()) {
        // The slots are fixed children of the row. Offers beyond their number are not shown.
        if (offer.seasonId != tier.seasonId || offer.grade != tier.grade || !slots ||
            slot >= slots->childCount())
            continue;
        const auto rewards = RewardInfo::GetRewardInfos(offer.rewardId, EnumData::RewardType{});
        // An offer without rewards is skipped before slot is advanced, so it leaves no gap.
        if (rewards.empty()) continue;
        engine::Object* const place = slots->Child(slot++);
        place->SetActive(true);
        const int left = GetExchangesLeft(offer, tier);
        if (auto* const icon = place->GetInChildren<RewardItemUI>(true)) {
            // The callback keeps references to the offer and the tier. Both are rows of the data
            // tables, not locals of this method, so they are still there when the click comes. If
            // OnSelect refuses, the click shows the tooltip instead.
            icon->SetRewardInfo(rewards.front(), {this, [this, &offer, &tier](RewardItemUI& shown) {
                                                      if (!OnSelect(offer, tier)) shown.ShowTooltip();
                                                  }});
            icon->SetIsDim(left == 0);
        }
        Util::SetUILabel(place->Find("Left"),
                         offer.stock > 0 ? LocalizedText("{0}회 남음", left) : LocalizedText());
        Util::SetAmount(place->Find("Cost"), offer.cost,
                        static_cast<std::uint64_t>(offer.cost) <= BossTrial().myToken());
    }
    // Slots left over from an earlier, longer fill must be hidden.
    for (; slots && slot < slots->childCount(); ++slot) slots->Child(slot)->SetActive(false);
}

// Players may also buy the offers of lower tiers.
bool UIWorldBossShop::OnSelect(const WorldBossShop& offer, const WorldBossTier& tier) {
    // A lower grade is a better tier: a player of grade 2 may buy from grades 2 and 3, but not
    // from 1. A player without a tier may buy nothing.
    const WorldBossTier* const mine = BossTrial().curTier();
    const int most = std::min(mostAtOnce, GetExchangesLeft(offer, tier));
    const char* const why = !BossTrial().isSeasonOff() ? "논공행상 기간에 이용할 수 있습니다."
                            : !mine || mine->grade > tier.grade
                                ? "이 물품을 교환할 수 있는 공신 등급이 아닙니다."
                                : nullptr;
    if (why) PanelPopupCenterText::Show(why, 2);
    // A sold-out offer is refused without a message; its icon is already dimmed.
    if (why || most <= 0) return false;
    // Only one exchange runs at a time. A click during it starts nothing, but still counts as
    // handled, so no tooltip opens.
    if (!m_request.IsRunning()) m_request = StartRoutine(Exchange(offer, most));
    return true;
}

engine::Routine UIWorldBossShop::Exchange(const WorldBossShop& offer, int most) {
    const int token = static_cast<int>(BossTrial().myToken());
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    // The slider's callback writes the amount and this routine reads it after the answer. Shared
    // ownership keeps it valid for whichever of them lives longer. It starts at 1, as do the
    // slider, the text and the price, for players who never move the slider.
    const auto count = std::make_shared<int>(1);
    const auto priceOf = [&offer, token](int amount) {
        return Price("icon_raid_ticket_80x80", amount * offer.cost, amount * offer.cost <= token);
    };
    question->SetTitle("보상품 교환");
    question->SetSlider({.min = 1, .max = most, .value = 1}, offer.cost, token,
                        {"선택한 물품을 {0}회 교환합니다.", 1});
    question->SetPurchase("확인", priceOf(1));
    question->OnSlider.Add([count, question, priceOf](int amount) {
        *count = amount;
        question->SetLabel1({"선택한 물품을 {0}회 교환합니다.", amount});
        question->UpdatePurchase(priceOf(amount));
    });
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // Spares a request that can't be paid: with 500 tokens and a cost of 120, an amount of 5 needs
    // 600 and stops here.
    if (token < *count * offer.cost) {
        PanelPopup1BtnConfirm::ShowPopup("무훈 부족", "교환에 필요한 무훈이 부족합니다.");
        co_return;
    }
    const Reply reply = co_await HttpRequest::SendAndWait("/worldboss/buyShopProduct",
                                                          {{"shop_id", offer.id}, {"amount", *count}});
    if (reply.failed()) PanelPopup1BtnConfirm::ShowPopup("구매 실패", "상품 구매에 실패하였습니다.");
    if (!reply.success()) co_return;
    // Reached only after success, so failed purchases don't count towards achievements or
    // missions.
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::WORLDBOSS_BUY_IN_SHOP, 0,
                                             *count);
    CommonMissionsDistribution::CheckMissions();
    // Brings the new token and purchase counts, which UpdateUI then reads. In the other order the
    // shop would show the old ones.
    BossTrial().Deserialize(reply);
    UpdateUI();
    PanelPopupCenterText::Show("구매하신 물품이 서신으로 발송되었습니다.", 1.5f);
}

// ---- The ranking

void WorldBossRanking::Entry::Read(const JsonObject& json) {
    // The rank is not read here; the constructor of WorldBossRanking sets it.
    json.Read("nickName", name);
    json.Read("id", userId);
    json.Read("point", rankPoint);
    json.Read("faceUnitId", faceUnitId);
    if (faceUnitId == 0) json.Read("kingUnit", faceUnitId);  // no face was chosen
    json.Read("skinItemId", skinItemId);
}

engine::RoutineOf<Reply> WorldBossRanking::Ask() {
    co_return co_await HttpRequest::SendAndWait(
        "/ranking/getRankInfo", {{"rankID", Ids::worldBossRanking}, {"targetId", Mine().info->uid}});
}
WorldBossRanking::WorldBossRanking(const Reply& reply) {
    const UserInfo& player = *Mine().info;
    // Name and face of the player's own entry come from the local user data; the reply gives only
    // rank and points. myRankIdx counts from 0, and a missing one is taken as -1, so the rank
    // becomes 0, which the list item shows as "-".
    mine = {.userId = player.uid,
            .name = player.nationName,
            .rank = reply.body().Get("myRankIdx", -1) + 1,
            .rankPoint = reply.body().Object("myRank").Get("point", std::uint64_t{0}),
            .faceUnitId = player.VisibleFaceUnitID(),
            .skinItemId = player.SkinItemID};
    reply.body().Read("ranklist", all);
    // The rank is the place in the list, so this relies on the server sending the best player
    // first.
    for (std::size_t i = 0; i < all.size(); ++i) all[i].rank = static_cast<int>(i) + 1;
}

void WorldBossRankingListItem::UpdateData(const WorldBossRanking::Entry& entry) {
    Util::SetUILabel(object().Find("Rank"), entry.rank < 1 ? "-" : Util::Commify(entry.rank));
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(entry.name)});
    Util::SetUILabel(object().Find("Points"), Util::Commify(entry.rankPoint));
    if (auto* const guild = object().GetInChildren<GuildUIMarkName>(true)) guild->SetUserId(entry.userId);
}

engine::Routine PopupTotalRanking::Fill() const {
    // Without a successful reply the popup keeps what it showed before.
    const Reply reply = co_await WorldBossRanking::Ask();
    if (!reply.success()) co_return;
    WorldBossRanking ranking(reply);
    if (auto* const mine = Util::GetSpecificComponent<WorldBossRankingListItem>(&object(), "Mine"))
        mine->UpdateData(ranking.mine);
    if (auto* const list = Util::GetSpecificComponent<UIReuseGrid>(&object(), "List/Scroll View/Grid"))
        list->ChangeItem(std::move(ranking.all));
}
