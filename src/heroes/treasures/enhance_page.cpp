/*
 * Runs the enhancement of one chosen treasure, from picking it to showing the server's result. The
 * treasure, the help against a failure and the number of fixed levels are the shared state: the
 * preview, both offers and the request are derived from them, and a new choice resets the other
 * two. Player actions change this state and then call workshop().UpdateChoice(). An attempt first
 * passes Refusal, then the question or payment in AskToPay, and the request goes out after that; a
 * successful reply clears the fixed levels and leads to the result popup and the mission counts.
 */
#include "heroes/treasures/enhance_page.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/treasure_passives.h"
#include "data/treasure_workshop.h"
#include "engine/widgets/grid.h"
#include "guild/missions/guild_missions.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "heroes/treasures/popup_treasure_enhance_passive_list.h"
#include "heroes/treasures/popup_treasure_enhance_result.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/goods/item_stats.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(TreasureEnhancePage)

using EnumData::GuildMissionCheckType;
using EnumData::TreasureType;
using GuildMissions::FlushType;
using Toast = PanelPopupCenterText;
using ItemCost = ConsumingItemsPopupController::Cost;

static int FreeUses() { return Mine().dailyCounts->GetFreeEnhanceCount(); }

void TreasureEnhancePage::Describe(engine::ComponentClass& type) {
    type.Operation("EnhanceFixedPlusClicked", &TreasureEnhancePage::AddFixedLevel);
    type.Operation("EnhanceFixedMinusClicked", &TreasureEnhancePage::RemoveFixedLevel);
    type.Operation("EnhanceKeeperUseButtonClicked", &TreasureEnhancePage::UseKeeper);
    type.Operation("EnhanceGuaranteeUseButtonClicked", &TreasureEnhancePage::UseGuarantee);
    type.Operation("ShowTreasurePassiveList", &TreasureEnhancePage::ShowTreasurePassiveList);
}

// ---- The chosen treasure

std::vector<LocalizedText> TreasureEnhancePage::GetAllTiers() {
    std::vector<LocalizedText> labels;
    for (int i = 1; i <= TreasureWorkshop::tiers; ++i) labels.emplace_back("{0} 등급", i);
    labels.emplace_back("장수전용");
    labels.emplace_back("제작보물");
    return labels;
}
UserItems::List TreasureEnhancePage::GetTreasures(std::size_t index) {
    // Positions past the ordinary tiers stand for the treasure types that follow MULTIPLAY1 in the
    // enum, looked up at the highest tier. If tiers is 7, index 6 gives beyond 0, an ordinary
    // query, while index 7 gives beyond 1 and so the type one after MULTIPLAY1. This relies on
    // consecutive enum values.
    const int tier = static_cast<int>(index) + 1, beyond = tier - TreasureWorkshop::tiers;
    return beyond <= 0 ? Mine().items->GetItemWithTreasureType(TreasureType::MULTIPLAY1, tier)
                       : Mine().items->GetItemWithTreasureType(
                             TreasureType{ToInt(TreasureType::MULTIPLAY1) + beyond}, TreasureWorkshop::tiers);
}
std::vector<LocalizedText> TreasureEnhancePage::GetTiers() const { return GetAllTiers(); }
UserItems::List TreasureEnhancePage::GetItems() const { return GetTreasures(tier); }

bool TreasureEnhancePage::IsChosen(std::uint64_t itemSrl) const {
    return m_treasure && m_treasure->srl == itemSrl;
}
void TreasureEnhancePage::Take(Treasure treasure) {
    // Help and fixed levels were picked for the previous treasure's level and rates, so they are
    // dropped with it. Clear and UpdateUI pass nullptr to empty the page.
    m_treasure = std::move(treasure);
    m_help = Help::none;
    m_fixedLevels = 0;
}
engine::Routine TreasureEnhancePage::Choose(Treasure treasure) {
    // Choosing the chosen treasure again releases it. That case passes the level check below, so a
    // treasure that has just reached the highest level can still be taken off.
    const bool isGivenBack = IsChosen(treasure->srl);
    if (!isGivenBack && treasure->dbEnhanceLevel() >= ClientConst::maxTreasureEnhanceLevel) {
        Toast::Show("더 이상 강화 할 수 없습니다.", 2);
        co_return;
    }
    // Has to precede Take, which overwrites the m_treasure that is passed here as the old side.
    PlaySwap(m_treasure, treasure);
    Take(isGivenBack ? nullptr : treasure);
    workshop().UpdateChoice();
    // The chances above stay free to be read.
    Toast::ShowCenterMiddle(isGivenBack ? "보물이 해제되었습니다." : "보물이 선택되었습니다.", 2);
}

const TreasureEnhance* TreasureEnhancePage::NextStep() const {
    // Looks up the row for the level after the current one: a treasure at +4 gets the data for +5.
    // Callers check for nullptr before they read rates or needs.
    return m_treasure ? PermanentDataUtil::GetTreasureEnhanceData(m_treasure->itemInfo->tier,
                                                                  m_treasure->itemInfo->enhanceType,
                                                                  m_treasure->dbEnhanceLevel() + 1)
                      : nullptr;
}

// ---- Possible results

void TreasureEnhancePage::UpdateUI() {
    // A treasure that has left the inventory can't stay chosen; dropping it first lets the rest of
    // this method work on one consistent state.
    if (m_treasure && !(*Mine().items)[m_treasure->srl]) Take(nullptr);
    ShowTreasure(object().Find("Treasure"), m_treasure);
    Util::SetUILabel(object().Find("Name"),
                     m_treasure
                         ? LocalizedText("+{0} {1}", m_treasure->dbEnhanceLevel(), m_treasure->itemInfo->name)
                         : LocalizedText("보물을 선택해 주세요."));
    Util::SetObjectVisible(object().Find("Fixed"), m_treasure != nullptr);
    ButtonDim::Toggle(object().Find("BtnTreasurePassiveList"), !m_treasure);
    constexpr engine::Color open{1, 1, 1}, closed{0.5f, 0.5f, 0.5f};
    if (m_treasure)
        Util::SetUILabel(
            object().Find("Fixed/LV"),
            m_treasure->dbEnhanceLevel() < ClientConst::treasureEnhanceFixedLimitLevel ? open : closed,
            m_fixedLevels == 0
                ? LocalizedText("LV.{0}", m_treasure->dbEnhanceLevel())
                : LocalizedText("LV.{0} [FFC400]+{1}[-]", m_treasure->dbEnhanceLevel(), m_fixedLevels));

    const TreasureEnhance* const step = NextStep();
    const bool isSure = m_help == Help::guarantee || m_fixedLevels > 0;
    const int succeeds = !step ? 0 : isSure ? 100 : step->succeedRate;
    int keeps = !step || isSure ? 0 : step->keepRate, fails = !step || isSure ? 0 : step->failRate;
    // The keeper turns the whole failure share into keeping. With 20 for keeping and 30 for
    // failing, keeps becomes 50 and fails 0, since std::exchange returns the old value while it
    // clears the variable.
    if (m_help == Help::keeper) keeps += std::exchange(fails, 0);
    ShowOutcome("Succeed", succeeds, std::max(m_fixedLevels, 1), true);
    // Keeping is also shown when failing is impossible, even at 0%, so at least one of Keep and
    // Fail stays visible.
    ShowOutcome("Keep", keeps, 0, keeps > 0 || fails == 0);
    ShowOutcome("Fail", fails, -1, fails > 0);
    object().Find("Outcomes")->Get<engine::Grid>()->Reposition();

    const auto showHelp = [&](std::string_view name, Help help, int itemId, int need) {
        const engine::Object* const box = object().Find(name);
        if (!box) return;
        const int owned = Util::GetItemCount(itemId);
        Util::SetObjectVisible(box->Find("Box/Mark"), m_help == help);
        Util::SetUILabel(box->Find("Value"), owned < need ? Util::lacking : Util::payable,
                         {"{0} / {1}", owned, need});
    };
    showHelp("Keeper", Help::keeper, ClientConst::treasureEnhanceKeeperId, step ? step->needKeeper : 0);
    showHelp("Guarantee", Help::guarantee, ClientConst::treasureEnhanceGuaranteeId,
             step ? step->needGuarantee : 0);
}

void TreasureEnhancePage::ShowOutcome(std::string_view name, int rate, int change, bool isVisible) const {
    engine::Object* const block = object().Find("Outcomes/" + std::string(name));
    Util::SetObjectVisible(block, isVisible);
    if (!block || !isVisible) return;
    // A change of 0 counts as possible even at a rate of 0, so Keep still shows the present stats
    // of a chosen treasure. A success without a chance gets a dash for its rate.
    const bool isPossible = m_treasure && (rate > 0 || change == 0);
    Util::SetUILabel(block->Find("Rate"), isPossible ? LocalizedText("{0}%", rate) : LocalizedText("-"));
    if (change > 0) Util::SetUILabel(block->Find("Title"), {"강화 성공 ({0}단계 상승)", change});

    const int level = m_treasure ? m_treasure->dbEnhanceLevel() : 0;
    const TroopStat now = isPossible ? m_treasure->dbStat() : TroopStat();
    // Swaps the enhancement's share of the stats for that of the resulting level. If 20 of 120
    // attack come from enhancement and the next level gives 26, the result is 120 - 20 + 26 = 126,
    // shown with a rise of 6.
    const TroopStat then = !isPossible ? now
                                       : now - m_treasure->dbEnhanceStat() +
                                             Util::GetTreasurerEnhanceStat(m_treasure->id, level + change);
    constexpr std::pair<const char*, int TroopStat::*> stats[] = {
        {"atk", &TroopStat::atk}, {"def", &TroopStat::def}, {"int", &TroopStat::inte},
        {"agi", &TroopStat::agi}, {"mor", &TroopStat::mor}, {"move", &TroopStat::move}};
    for (const auto& [stat, member] : stats) {
        const int value = then.*member, rise = value - now.*member;
        Util::SetUILabel(block->Find("Status/" + std::string(stat)),
                         value == 0 ? LocalizedText("-")
                         : rise < 0 ? LocalizedText("{0} [6FB6FFFF]▼{1}", value, -rise)
                         : rise > 0 ? LocalizedText("{0} [FF6A5AFF]▲{1}", value, rise)
                                    : LocalizedText("{0}", value));
    }
    const LocalizedText grows =
        isPossible ? Util::GetTreasureGrowPassiveDeltaString(
                         m_treasure->itemInfo->tier, m_treasure->itemInfo->enhanceType, level, level + change)
                   : LocalizedText();
    Util::SetUILabel(block->Find("GrowPassive"), grows.IsEmpty() ? LocalizedText("없음") : grows);
    const int listId = isPossible ? Util::GetTreasureGrowPassiveListId(m_treasure->id, level + change) : 0;
    const auto* const icon = block->GetInChildren<EnhancePassiveUI>(true);
    const PassiveList* const entry = Rows<PassiveList>()[listId];
    Util::SetObjectVisible(icon ? &icon->object() : nullptr, entry);
    if (!icon || !entry) return;
    icon->UpdateGrowPassiveUI(m_treasure->id, level + change);
    // The handler keeps the pointer to the table row, not a copy, so the row has to stay loaded
    // for as long as the icon can be clicked.
    icon->SetClickHandler([entry] {
        Util::ShowTooltip(PrefabsLib::passiveTooltip(),
                          {.type = TooltipSubject::Type::Passive,
                           .id = entry->passive,
                           .passive = {.passiveId = entry->passive, .val = entry->val},
                           .passiveList = entry});
    });
}

void TreasureEnhancePage::ShowTreasurePassiveList() {
    if (m_treasure) PopupTreasureEnhancePassiveList::Show(*m_treasure->itemInfo);
}

// ---- Tickets that the player adds

void TreasureEnhancePage::AddFixedLevel() {
    if (!m_treasure) return;
    const int level = m_treasure->dbEnhanceLevel(), free = FreeUses();
    // The levels already added count towards the limit. With the limit of 7 that the message
    // names, a treasure at +5 takes two fixed levels and the third click is refused.
    if (level + m_fixedLevels >= ClientConst::treasureEnhanceFixedLimitLevel)
        return Toast::Show("LV7 이상인 경우 확정 강화를 실행할 수 없습니다.", 2);
    // The free uses are compared with the cost after this click, two for each fixed level: with
    // one level set, 2 * 1 + 2 = 4 are needed, so 3 bring up the message. At level 0 neither
    // message appears.
    if (level > 0 && free > 0 && free < 2 * m_fixedLevels + 2)
        Toast::Show("무료 강화 횟수가 부족하여 확정 강화를 실행할 수 없습니다.", 2);
    else if (level > 0 && m_fixedLevels == 0 && free > 1)
        Toast::Show("확정 강화 시 무료 강화 2회가 소비됩니다.", 2);
    ++m_fixedLevels;
    workshop().UpdateChoice();
}
void TreasureEnhancePage::RemoveFixedLevel() {
    if (!m_treasure || m_fixedLevels == 0) return;
    --m_fixedLevels;
    workshop().UpdateChoice();
}

engine::Routine TreasureEnhancePage::Switch(Help help) {
    const bool isKeeper = help == Help::keeper;
    // Only switching a help on needs the checks and the question; pressing the active one falls
    // through and takes it off. Since m_help holds one value, switching on the second replaces the
    // first.
    if (m_help != help) {
        const TreasureEnhance* const step = NextStep();
        // The treasure is tested before the table row and the row before its rate. A step that
        // can't fail leaves nothing to protect, hence the demand for a failRate above 0.
        const char* const refusal = !m_treasure ? "보물을 선택해 주세요."
                                    : !step     ? "보물의 강화 단계가 마지막 단계입니다."
                                    : step->failRate > 0 ? nullptr
                                    : isKeeper
                                        ? "보물 강화 보존권은 단계 하락이 되는 구간에서만 사용이 가능합니다."
                                        : "보물 강화 확정권은 단계 하락이 되는 구간에서만 사용이 가능합니다.";
        if (refusal) {
            Toast::Show(refusal, 2);
            co_return;
        }
        // The chosen treasure can change while the question is open. Its srl is kept to drop the
        // answer if it was meant for another one.
        const std::uint64_t srl = m_treasure->srl;
        if (!co_await Ask(
                isKeeper ? "보존권 사용 확인" : "확정권 사용 확인",
                isKeeper
                    ? "강화 보존권을 사용하면, 실패 시 현 단계를 유지합니다.\n강화 보존권을 사용하시겠습니까?"
                    : "강화 확정권을 사용하면, 강화가 100% 성공합니다.\n강화 확정권을 사용하시겠습니까?",
                "확인") ||
            !IsChosen(srl))
            co_return;
    }
    m_help = m_help == help ? Help::none : help;
    workshop().UpdateChoice();
}

// ---- Enhancing

WorkshopPage::Offer TreasureEnhancePage::GetOffer() const {
    const auto price = m_treasure ? TreasureWorkshop::GetEnhancePrice(
                                        *m_treasure->itemInfo, m_treasure->dbEnhanceLevel(), m_fixedLevels)
                                  : TreasureWorkshop::EnhancePrice();
    // Any free use left takes precedence over goods, even if too few remain for the fixed levels.
    // The last field is then false: 3 free uses against a price of 4 don't cover the attempt.
    if (const int free = FreeUses(); free > 0)
        return {{"무료 강화 ({0}회)", free}, {}, !m_treasure || free >= price.freeUses};
    return {"강화", {{price.goodsType, price.goods}}};
}
std::optional<WorkshopPage::Offer> TreasureEnhancePage::GetTicketOffer() const {
    const int tickets = m_treasure ? TreasureWorkshop::GetEnhancePrice(
                                         *m_treasure->itemInfo, m_treasure->dbEnhanceLevel(), m_fixedLevels)
                                         .tickets
                                   : 0;
    return OfferForItems("강화권", ClientConst::treasureEnhanceTicketId, tickets);
}

const char* TreasureEnhancePage::Refusal() const {
    // The order matters, as the level needs a treasure and the help counts need a step. Goods and
    // enhancement tickets aren't tested here; the payment in AskToPay deals with them.
    if (!m_treasure) return "보물을 선택해 주세요.";
    if (m_treasure->dbEnhanceLevel() >= ClientConst::maxTreasureEnhanceLevel)
        return "보물의 강화 단계가 마지막 단계입니다.";
    const TreasureEnhance* const step = NextStep();
    if (!step) return "재료 아이템이 부족합니다.";
    if (m_help == Help::keeper && Util::GetItemCount(ClientConst::treasureEnhanceKeeperId) < step->needKeeper)
        return "보물 강화 보존권이 부족합니다.";
    if (m_help == Help::guarantee &&
        Util::GetItemCount(ClientConst::treasureEnhanceGuaranteeId) < step->needGuarantee)
        return "보물 강화 확정권이 부족합니다.";
    return nullptr;
}

engine::RoutineOf<bool> TreasureEnhancePage::AskToPay(Treasure treasure, int fixedLevels, bool withTickets,
                                                      ItemCost help) {
    const int level = treasure->dbEnhanceLevel(), target = level + fixedLevels;
    const Text name = treasure->itemInfo->name;
    // Paying with tickets leaves free uses aside, so 0 sends that case past the free branch to a
    // payment.
    const int free = withTickets ? 0 : FreeUses();
    LocalizedText text;
    if (withTickets)
        text = fixedLevels > 0 ? LocalizedText(
                                     "강화권을 사용하여 +{0} {1}를 +{2}까지 확정 강화합니다.\n"
                                     "(+2~+7까지 강화 비용이 2배로 계산됩니다.)",
                                     level, name, target)
                               : LocalizedText("강화권을 사용하여 +{0} {1}을(를) 강화합니다.", level, name);
    else if (free > 0)
        text = fixedLevels > 0
                   ? LocalizedText(
                         "무료로 +{0} {1}를 +{2}까지 확정 강화합니다.\n(+2~+7까지 무료 강화 횟수가 "
                         "2배로 계산됩니다.)\n(오늘 남은 확정 무료 강화 횟수 : {3} 회)",
                         level, name, target, free)
                   : LocalizedText("무료로 +{0} {1}을(를) 강화합니다.\n(오늘 남은 무료 강화 횟수 : {2} 회)",
                                   level, name, free);
    else
        text = fixedLevels > 0 ? LocalizedText(
                                     "+{0} {1}를 +{2}까지 확정 강화합니다.\n"
                                     "(+2~+7까지 강화 비용이 2배로 계산됩니다.)",
                                     level, name, target)
                               : LocalizedText("+{0} {1}을(를) 강화합니다.", level, name);
    // The help is named in the text because the cost lists below hold just the tickets or the
    // goods. Wrapping the built text keeps one addition for all six wordings.
    if (help.count > 0)
        text = {"{0}\n{1} {2}개도 사용합니다.", text.Build(), Rows<Item>()[help.itemId]->name, help.count};
    if (free > 0) co_return co_await Ask("보물 강화", text, "강화");
    const PaymentQuestion question{.title = "보물 강화", .text = text, .button = "강화"};
    const auto price = TreasureWorkshop::GetEnhancePrice(*treasure->itemInfo, level, fixedLevels);
    if (withTickets)
        co_return co_await ConsumingItemsPopupController::WaitForPayment(
            question, {{ClientConst::treasureEnhanceTicketId, price.tickets}});
    co_return co_await ConsumingGoodsPopupController::WaitForPayment(question,
                                                                     {{price.goodsType, price.goods}});
}

// Takes the attempts as a number because one request with fixed levels counts as that many: going
// from +3 to +6 adds 3 to the missions.
static void CountEnhancement(const UserItem& treasure, int attempts, bool isSuccess) {
    if (treasure.itemInfo->tier >= TreasureWorkshop::highTier) {
        using EnumData::AchievementCheckType;
        MyUserData& mine = Mine();
        mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::DO_ENHANCE_TIER_67, 0,
                                                   attempts);
        mine.achievements->OnUpdateAchievement(AchievementCheckType::DO_ENHANCE_TIER_67, 0, attempts);
        if (treasure.dbEnhanceLevel() >= ClientConst::maxTreasureEnhanceLevel)
            mine.achievements->OnUpdateAchievement(AchievementCheckType::DO_ENHANCE_TIER_67_FULL, 0, 1);
        CommonMissionsDistribution::CheckMissions();
    }
    // Both guild updates are marked Manually, so the Flush at the end has to follow them.
    GuildMissions::OnUpdateMission(GuildMissionCheckType::ENHANCE_TREASURE_ANY, attempts,
                                   FlushType::Manually);
    if (isSuccess)
        GuildMissions::OnUpdateMission(GuildMissionCheckType::ENHANCE_TREASURE_SUCCESS, attempts,
                                       FlushType::Manually);
    GuildMissions::Flush();
}

engine::Routine TreasureEnhancePage::Run(bool withTickets) {
    if (const char* const refusal = Refusal()) {
        Toast::Show(refusal, 1.6f);
        co_return;
    }
    // The treasure, its level and the fixed levels are recorded before the first wait, since the
    // page can change while the question is open.
    const Treasure treasure = m_treasure;
    const TreasureEnhance* const step = NextStep();
    const int level = treasure->dbEnhanceLevel(), fixedLevels = m_fixedLevels;
    const int attempts = std::max(fixedLevels, 1);
    const auto price = TreasureWorkshop::GetEnhancePrice(*treasure->itemInfo, level, fixedLevels);
    // Read before the request, as the attempt can use up the last free uses; the tracking below
    // needs to know how this one was paid.
    const bool isFree = FreeUses() > 0;
    const ItemCost help =
        m_help == Help::keeper      ? ItemCost{ClientConst::treasureEnhanceKeeperId, step->needKeeper}
        : m_help == Help::guarantee ? ItemCost{ClientConst::treasureEnhanceGuaranteeId, step->needGuarantee}
                                    : ItemCost();
    if (!co_await AskToPay(treasure, fixedLevels, withTickets, help)) co_return;

    // tryLevel is the level aimed at. From +4 an ordinary attempt sends 5 with 0 fixed levels, and
    // two fixed levels send 6 with 2.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/Item/enhanceTreasure", {{"srl", treasure->srl},
                                  {"tryLevel", level + attempts},
                                  {"fixedIncreaseLevel", fixedLevels},
                                  {"useTicket", withTickets ? 1 : 0},
                                  {"useKeeper", m_help == Help::keeper ? 1 : 0},
                                  {"useGuarantee", m_help == Help::guarantee ? 1 : 0}});
    // A failed request leaves the choice and the fixed levels as they are, so the player can try
    // again.
    if (!reply.success()) co_return;
    // Fixed levels hold for one attempt. They are cleared before FollowChanged, so whatever it
    // reads from the page no longer includes them.
    m_fixedLevels = 0;
    workshop().FollowChanged(treasure->srl);
    // The change in level: above 0 counts as a success below. A missing field reads as 0, no
    // change.
    const int change = reply.body().Get("enhanceResult", 0);
    PopupTreasureEnhanceResult::Show(treasure, change, reply.body().Get("paybackKeeper", 0),
                                     reply.body().Get("paybackGuarantee", 0));
    CheckWearer(*treasure);
    PluginManager::TrackEnhance(treasure->srl, change, m_help == Help::keeper, step->goodsValue);
    if (!withTickets && !isFree)
        PluginManager::TrackCommodity(price.goodsType, "보물강화", price.goods, true);
    CountEnhancement(*treasure, attempts, change > 0);
}
