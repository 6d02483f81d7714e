/*
 * Handles the slots of treasures that are used up as material, and the two pages that use them.
 * m_srls holds one entry per slot, 0 for an empty one; Choose and AutoSelect fill it, UpdateUI
 * frees the entries of vanished treasures, and GetMaterials checks the rest when Run starts.
 * Composing sends all materials in a single request, while changing sends one request per treasure
 * and merges the results for one popup. Costs feeds both the offer and the payment, so the two
 * follow the same calculation.
 */
#include "heroes/treasures/material_pages.h"

#include "core/features.h"
#include "data/tables/items.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "heroes/treasures/popup_treasure_craft_result.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/reward_info.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(TreasureComposePage)
COMPONENT(TreasureChangePage)

using ConsumingGoodsPopupController::Cost;
using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

// ---- Slots

void MaterialPage::Describe(engine::ComponentClass& type) {
    type.Operation("AutoSelect", &MaterialPage::AutoSelect);
}

std::size_t MaterialPage::Count() const {
    return m_srls.size() - static_cast<std::size_t>(std::ranges::count(m_srls, 0U));
}

std::vector<LocalizedText> MaterialPage::GetTiers() const {
    std::vector<LocalizedText> labels;
    for (int i = 1; i <= GetTierCount(); ++i) labels.emplace_back("{0}등급", i);
    return labels;
}
UserItems::List MaterialPage::GetItems() const {
    return Mine().items->GetItemWithTreasureType(EnumData::TreasureType::MULTIPLAY1,
                                                 static_cast<int>(tier) + 1);
}

void MaterialPage::UpdateUI() {
    m_srls.resize(GetSlotCount());
    for (std::uint64_t& srl : m_srls)
        if (!(*Mine().items)[srl]) srl = 0;
    // Slots open in groups, as the treasures of a group are used together.
    const auto firstEmpty = static_cast<std::size_t>(std::ranges::find(m_srls, 0U) - m_srls.begin());
    // Rounds up to the end of the group that holds the first empty slot. In groups of 2, a first
    // empty slot at index 3 opens (3 / 2 + 1) * 2 = 4 slots, and at index 4 it opens 6.
    const std::size_t open = (firstEmpty / GetLeastCount() + 1) * GetLeastCount();
    const engine::Object* const slots = object().Find("Slots");
    for (std::size_t i = 0; slots && i < m_srls.size() && static_cast<int>(i) < slots->childCount(); ++i) {
        engine::Object* const slot = slots->Child(static_cast<int>(i));
        ShowTreasure(slot, (*Mine().items)[m_srls[i]]);
        Util::SetObjectVisible(slot->Find("Dim"), GetLeastCount() > 1 && i >= open && m_srls[i] == 0);
    }
}

engine::Routine MaterialPage::Choose(Treasure treasure) {
    // Choosing a treasure again frees its slot and leaves a gap; the others keep their places, and
    // the next one chosen fills the first gap.
    if (const auto slot = std::ranges::find(m_srls, treasure->srl); slot != m_srls.end()) {
        *slot = 0;
        workshop().UpdateChoice();
        Toast::Show("보물이 해제되었습니다.", 2);
        co_return;
    }
    if (!treasure->locked && std::ranges::count(m_srls, 0U) == 0) {
        Toast::Show("비어있는 슬롯이 없습니다.", 2);
        co_return;
    }
    if (!co_await CanUseUp(treasure, GetTexts())) co_return;
    // Searched again, as the slots can change while CanUseUp waits, and there may be no empty one
    // left.
    const auto slot = std::ranges::find(m_srls, 0U);
    if (slot == m_srls.end()) co_return;
    *slot = treasure->srl;
    workshop().UpdateChoice();
    Toast::Show("보물이 선택되었습니다.", 2);
}

void MaterialPage::AutoSelect() {
    if (std::ranges::count(m_srls, 0U) == 0) return Toast::Show("비어있는 슬롯이 없습니다.", 2);
    std::vector<std::uint64_t> candidates;
    // Takes nothing that would need a question or be refused by GetMaterials: locked and worn
    // treasures are out, and so are enhanced ones.
    for (const auto& treasure : workshop().GetListed())
        if (!IsChosen(treasure->srl) && !treasure->locked && treasure->dbEnhanceLevel() == 0 &&
            !treasure->IsEquipped())
            candidates.push_back(treasure->srl);
    const std::size_t filled = Count();
    // Limits the number to the empty slots, then lowers it until the filled slots make whole
    // groups. With 3 filled, 2 candidates and groups of 2, a total of 5 isn't even, so 1 is added.
    std::size_t added = std::min(candidates.size(), m_srls.size() - filled);
    while (added > 0 && (added + filled) % GetLeastCount() != 0) --added;
    if (added == 0) return;
    for (std::size_t i = 0; i < added; ++i) *std::ranges::find(m_srls, 0U) = candidates[i];
    workshop().UpdateChoice();
    PanelPopupConfirm::ShowPopup(GetLeastCount() > 1 ? "보물 합성 일괄 선택" : "보물 변환 일괄 선택",
                                 {"{0}개의 보물이 선택됐습니다.\n(강화, 착용, 잠긴 보물 제외)", added});
}

std::vector<std::uint64_t> MaterialPage::GetMaterials() const {
    std::vector<std::uint64_t> srls;
    bool isLocked = false, isWorn = false;
    for (const std::uint64_t srl : m_srls) {
        const auto& treasure = (*Mine().items)[srl];
        if (!treasure) continue;
        srls.push_back(srl);
        isLocked = isLocked || treasure->locked;
        isWorn = isWorn || treasure->IsEquipped();
    }
    // An empty result tells the callers to stop, after the reason has been shown. Lock and wear
    // are tested here as well because both can change after the choice.
    const char* const obstacle = srls.empty() || srls.size() % GetLeastCount() != 0
                                     ? "재료 아이템이 부족합니다."
                                 : isLocked ? "잠긴 보물이 선택되었습니다."
                                 : isWorn   ? "착용한 보물이 선택되었습니다."
                                            : nullptr;
    if (!obstacle) return srls;
    Toast::Show(obstacle, 1.6f);
    return {};
}

// ---- Composing two treasures

WorkshopPage::MaterialTexts TreasureComposePage::GetTexts() const {
    return {"착용 보물 합성", "합성 시 착용 상태가 해제됩니다.\n재료로 사용하시겠습니까?", "강화 보물 합성",
            "합성 시 강화 효과가 사라집니다.\n재료로 사용하시겠습니까?"};
}
const TreasureMix* TreasureComposePage::GetRecipe() const {
    // tier is an index from 0, and the recipe is asked for one tier above the listed treasures:
    // index 0 lists tier 1 and composes tier 2.
    return TreasureWorkshop::GetRecipe(EnumData::TreasureMixType::Compose, static_cast<int>(tier) + 2,
                                       workshop().day());
}
std::vector<Cost> TreasureComposePage::Costs(int count) const {
    constexpr int discount = 2400027;
    const TreasureMix* const recipe = GetRecipe();
    return CostsOf(
        recipe ? TreasureWorkshop::ComposeSilver(*recipe, count, Features::Manager::GetValue(discount)) : 0,
        count);
}
WorkshopPage::Offer TreasureComposePage::GetOffer() const {
    const auto filled = static_cast<int>(m_srls.size()) - static_cast<int>(std::ranges::count(m_srls, 0U));
    // An odd treasure is left out of the price: 5 filled slots make 5 / 2 = 2 pairs.
    return {"합성", PricesOf(Costs(filled / 2))};
}

engine::Routine TreasureComposePage::Run(bool) {
    // The recipe and the costs are fixed before the waits, so the payment, the request and Finish
    // refer to the same ones even if the tier changes meanwhile.
    const TreasureMix* const recipe = GetRecipe();
    const std::vector<std::uint64_t> srls = GetMaterials();
    if (!recipe || srls.empty()) co_return;
    const int count = static_cast<int>(srls.size()) / 2;
    const std::vector<Cost> costs = Costs(count);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "보물 합성", .text = {"{0}개 합성합니다.", count}, .button = "합성"}, costs))
        co_return;
    JsonWriter materials;
    materials.Write(srls);
    const Reply reply =
        co_await HttpRequest::SendAndWait("/item/composeTreasure", {{"treasureMixId", recipe->id},
                                                                    {"craftCount", count},
                                                                    {"exclude", Excluded()},
                                                                    {"srls", materials.text()}});
    reply.success() ? Finish(*recipe, reply, "crafted", "보물 합성", costs) : Explain(reply);
}

// ---- Changing treasures

WorkshopPage::MaterialTexts TreasureChangePage::GetTexts() const {
    return {"착용 보물 변환", "변환 시 착용 상태가 해제됩니다.\n재료로 사용하시겠습니까?", "강화 보물 변환",
            "변환 시 강화 효과가 사라집니다.\n재료로 사용하시겠습니까?"};
}

std::vector<WorkshopPage::Chance> TreasureChangePage::GetChances() const {
    const TreasureChange* const row = Change();
    if (!row) return {};
    std::vector<Chance> chances;
    const auto add = [&](LocalizedText what, int weight) {
        if (weight > 0) chances.push_back({std::move(what), weight});
    };
    const auto addItem = [&](int reward, int rewardType, int weight) {
        if (weight <= 0) return;
        Chance& chance = chances.emplace_back("재료", weight);
        for (const RewardInfo& each : RewardInfo::GetRewardInfos(reward, EnumData::RewardType{rewardType}))
            if (each.type == RewardInfo::Type::Item) chance.items.emplace_back(each.id, each.min);
    };
    add({"{0}등급", row->tier + 1}, row->tierPlusPer);
    add({"{0}등급", row->tier}, row->tierKeepPer);
    add({"{0}등급", row->tier - 1}, row->tierKeepMinusPer);
    addItem(row->minusReward, row->minusRewardType, row->tierMinusPer);
    addItem(row->itemReward, row->itemRewardType, row->itemPer);
    addItem(row->itemReward2, row->itemRewardType2, row->itemPer2);
    // Up to here percent holds raw weights, which needn't add up to 100. Weights of 10, 20 and 10
    // sum to 40, so the second becomes its share of 20 in 40. Weights of 0 were left out, so the
    // sum can't be 0 when there is something to convert.
    int sum = 0;
    for (const Chance& chance : chances) sum += chance.percent;
    for (Chance& chance : chances) chance.percent = Percent(chance.percent, sum);
    return chances;
}

std::vector<Cost> TreasureChangePage::Costs(int count) const {
    const TreasureChange* const row = Change();
    if (!row) return {};
    // Any cost type other than silver is charged as gold.
    const bool isSilver = GoodsType{row->changeCostType} == GoodsType::Silver;
    return {{isSilver ? GoodsType::Silver : GoodsType::Gold, row->changeCost * count}};
}
WorkshopPage::Offer TreasureChangePage::GetOffer() const {
    return {"변환", PricesOf(Costs(static_cast<int>(m_srls.size()) -
                                   static_cast<int>(std::ranges::count(m_srls, 0U))))};
}

engine::Routine TreasureChangePage::Run(bool) {
    const TreasureChange* const row = Change();
    const std::vector<std::uint64_t> srls = GetMaterials();
    if (!row || srls.empty()) co_return;
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "보물 변환", .text = {"{0}개의 보물을 변환합니다.", srls.size()}, .button = "변환"},
            Costs(static_cast<int>(srls.size()))))
        co_return;

    // Treasures are changed one by one, until the server refuses one.
    std::vector<PopupTreasureCraftResult::Result> results;
    int changedCount = 0;
    for (const std::uint64_t srl : srls) {
        const Reply reply = co_await HttpRequest::SendAndWait("/item/changeTreasure",
                                                              {{"treasureChangeId", row->id}, {"srl", srl}});
        // Earlier changes stand when one is refused, so the loop ends but their results are still
        // shown.
        if (!reply.success()) {
            Explain(reply);
            break;
        }
        ++changedCount;
        for (const json::value& changed : reply.body().Array("changed")) {
            const JsonObject entry(changed);
            const auto itemSrl = entry.Get("srl", std::uint64_t{0});
            // Several changes can bring the same item. Amounts of 3 and then 2 for one srl become
            // a single entry of 5.
            const auto known = std::ranges::find(results, itemSrl, &PopupTreasureCraftResult::Result::srl);
            if (known == results.end())
                results.push_back({itemSrl, entry.Get("amount", 0)});
            else
                known->amount += entry.Get("amount", 0);
        }
    }
    if (changedCount == 0) co_return;
    // Counts what was really changed: if the third of five is refused, the costs of 2 are tracked,
    // not those of the 5 that were confirmed.
    for (const auto& [type, amount] : Costs(changedCount))
        PluginManager::TrackCommodity(type, "보물 변환", amount, true);
    // Has to run before the sort, which dereferences the item of each result.
    std::erase_if(results, [](const auto& result) { return !(*Mine().items)[result.srl]; });
    // treasures come first, the best ones at the top
    std::ranges::stable_sort(results, {}, [](const auto& result) {
        const UserItem& item = *(*Mine().items)[result.srl];
        // false sorts before true and the tier is negated, so treasures lead from the highest tier
        // down; equal tiers go by id.
        return std::tuple(!item.isTreasure(), -item.itemInfo->tier, item.id);
    });
    PopupTreasureCraftResult::Show("보물 변환", std::move(results));
}
