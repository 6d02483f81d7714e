/*
 * Runs the treasure-making pages, from showing a recipe to presenting the finished treasures.
 * GetRecipe is the root of the data: description, chances, material rows, offer and purchase all
 * ask it again, and each copes with a null recipe. The count, the day and the excluded slots come
 * from the workshop, which the whole page shares. Run repeats the stock checks by itself, asks for
 * payment, crafts what is missing, sends the request and hands the reply to Finish.
 */
#include "heroes/treasures/recipe_page.h"

#include <numeric>

#include "core/texts/number_util.h"
#include "data/tables/items.h"
#include "engine/widgets/grid.h"
#include "heroes/items/immediate_craft.h"
#include "heroes/items/popup_item_craft.h"
#include "heroes/items/popup_item_place.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "heroes/treasures/popup_treasure_craft_result.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/crafting.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(TreasureCraftPage)
COMPONENT(TreasurePiecePage)

using ConsumingGoodsPopupController::Cost;
using EnumData::GoodsType;
using EnumData::ItemType;
using EnumData::TreasureMixType;
using Toast = PanelPopupCenterText;

// ---- Recipes in general

LocalizedText RecipePage::GetDescription() const {
    const TreasureMix* const recipe = GetRecipe();
    return recipe ? LocalizedText(recipe->perDescription) : LocalizedText();
}

std::vector<WorkshopPage::Chance> RecipePage::GetChances() const {
    const TreasureMix* const recipe = GetRecipe();
    if (!recipe) return {};
    std::vector<Chance> chances;
    const auto add = [&](const auto& weights, const auto& nameOf) {
        // Each list of weights is a distribution of its own, so tiers and slots each have their
        // own total. Weights 1, 0 and 3 give 1 of 4 and 3 of 4. An empty list never reaches the
        // division, because its loop doesn't run.
        const int sum = std::reduce(weights.begin(), weights.end());
        // Entries without weight are left out, but the name still comes from the original index,
        // so later names don't shift.
        for (std::size_t i = 0; i < weights.size(); ++i)
            if (weights[i] > 0) chances.push_back({nameOf(static_cast<int>(i)), Percent(weights[i], sum)});
    };
    add(TreasureWorkshop::TierWeights(*recipe), [](int i) { return LocalizedText("{0}등급", i + 1); });
    // The index of a weight is also the index into the names, so their order must match and there
    // may be no more than three weights.
    add(TreasureWorkshop::SlotWeights(*recipe, workshop().exclude()), [](int i) {
        constexpr const char* names[] = {"무기", "방어구", "보조구"};
        return LocalizedText(names[i]);
    });
    return chances;
}

std::string RecipePage::Excluded() const {
    std::vector<int> slots;
    for (const auto slot : workshop().exclude()) slots.push_back(ToInt(slot));
    JsonWriter writer;
    writer.Write(slots);
    return writer.text();
}

std::vector<Cost> RecipePage::CostsOf(int silver, int count) const {
    const TreasureMix* const recipe = GetRecipe();
    // Gold is due per excluded slot and per treasure: with setGold 10, two excluded slots and a
    // count of 3 it is 10 * 2 * 3 = 60. Silver, by contrast, arrives here as a finished total.
    const int gold = recipe ? recipe->setGold * static_cast<int>(workshop().exclude().size()) * count : 0;
    // Silver stays the first entry even when its amount is 0, since Run adds to costs[0]. Gold
    // only follows when some is due.
    std::vector<Cost> costs{{GoodsType::Silver, silver}};
    if (gold > 0) costs.push_back({GoodsType::Gold, gold});
    return costs;
}
std::vector<Price> RecipePage::PricesOf(const std::vector<Cost>& costs) {
    std::vector<Price> prices;
    for (const auto& [type, amount] : costs) prices.emplace_back(type, amount);
    return prices;
}

void RecipePage::Finish(const TreasureMix& recipe, const Reply& reply, std::string_view member,
                        std::string_view cause, const std::vector<Cost>& costs) const {
    // Zero amounts are skipped because the silver entry exists even for a free recipe. Gold gets
    // its own label, which keeps the fee for excluding slots apart from the making itself.
    for (const auto& [type, amount] : costs)
        if (amount > 0)
            PluginManager::TrackCommodity(
                type, type == GoodsType::Gold ? Format("{0}(조건 설정)", cause) : std::string(cause), amount,
                true);
    const auto srls = reply.body().Get(member, std::vector<std::uint64_t>());
    PopupTreasureCraftResult::Show(workshop().craftType(), recipe, srls, workshop().exclude());
    PopupTreasureCraftResult::CountMade(workshop().craftType(), srls);
    // The popup and CountMade serve every craft type, but what follows is for Compose alone. The
    // two achievements count differently: a reply with three treasures adds 1 to the first and 3
    // to the second.
    if (workshop().craftType() != PanelTreasureCraft::TreasureCraftType::Compose) return;
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_CRAFT_ITEM, 0, 1);
    PluginManager::SteamAchievementAdvance(EnumData::SteamAchievement::ACH_TREASURE_COMPOSE,
                                           static_cast<int>(srls.size()));
}

// ---- Recipes for materials or shards

const TreasureMix* MakingPage::GetRecipe() const {
    // The day matters only for Craft. Shard recipes are picked by the chosen tier, which is an
    // index into their list and not a tier number; an index past the end gives null.
    if (IsCraft()) return TreasureWorkshop::GetRecipe(m_type, 1, workshop().day());
    const auto recipes = TreasureWorkshop::GetPieceRecipes();
    return tier < recipes.size() ? recipes[tier] : nullptr;
}
std::vector<LocalizedText> MakingPage::GetTiers() const {
    std::vector<LocalizedText> labels;
    if (IsCraft()) return labels;
    // The labels keep the order of GetPieceRecipes, because GetRecipe uses the index of the chosen
    // label to find the recipe again. Equal bounds give a single tier, others a range such as 1~3.
    for (const TreasureMix* const recipe : TreasureWorkshop::GetPieceRecipes())
        labels.push_back(recipe->tierMin == recipe->tierMax
                             ? LocalizedText("{0} 등급", recipe->tierMin)
                             : LocalizedText("{0}~{1}등급", recipe->tierMin, recipe->tierMax));
    return labels;
}
UserItems::List MakingPage::GetItems() const {
    return Mine().items->GetItemWithType(IsCraft() ? ItemType::CRAFT_INGREDIENT
                                                   : ItemType::TOKEN_EXCHANGE_TREASURE);
}
LocalizedText MakingPage::GetCountLabel() const {
    return {IsCraft() ? "{0}개 생성" : "{0}개 조합", workshop().count()};
}

void MakingPage::UpdateUI() {
    const TreasureMix* const recipe = GetRecipe();
    const engine::Object* const row = object().Find("Materials");
    // The slots are fixed children of the row. Those beyond the recipe's materials get id 0 and
    // are hidden when no item is found for it; without a recipe this goes for all slots.
    for (int i = 0; row && i < row->childCount(); ++i) {
        engine::Object& slot = *row->Child(i);
        const int itemId = recipe ? recipe->mixId.Get(static_cast<std::size_t>(i), 0) : 0;
        const Item* const item = Rows<Item>()[itemId];
        slot.SetActive(item);
        if (!item) continue;
        // Worn items don't count as owned. The need grows with the count: 5 per treasure and a
        // count of 3 make 15, so 12 owned are short.
        const int owned = Mine().items->GetItemCountNotEquipped(itemId),
                  need = recipe->cnt[i] * workshop().count();
        const bool isShort = owned < need;
        // This asks about a single piece, so the hint can say that crafting is possible although
        // the whole shortage can't be covered. Run checks the full amount.
        const bool canCraft = Crafting().CanCraftRecursively(itemId, 1);
        const engine::Color color = isShort ? Util::lacking : Util::payable;
        // The at() can't go out of range here: an item was found, so there is a recipe, and for
        // shards that means the tier is a valid index.
        Util::SetUILabel(slot.Find("Name"), color,
                         IsCraft() ? LocalizedText(item->name)
                                   : LocalizedText("{0} 보물 조각", GetTiers().at(tier).Build()));
        Util::SetUILabel(slot.Find("Count"), color, {"{0} / {1}", Util::Commify(owned), Util::Commify(need)});
        Util::SetUILabel(slot.Find("Hint"), !isShort ? "" : canCraft ? "조합 가능" : "입수 정보");
        auto* const icon = slot.GetInChildren<ItemUI>(true);
        if (!icon) continue;
        icon->SetItem(itemId);
        // The need is captured as a number, so the click shows the amount that was current at this
        // update. A material with a usable mix opens crafting; others open the list of places to
        // get them.
        icon->OnClickHandler = [item, need](ItemUI&) {
            const Mix* const way = Rows<Mix>()[item->id];
            way && way->isUse == 1 ? PopupItemCraft::Show(*item) : PopupItemPlace::Show(*item, need);
        };
    }
    // Must come after the loop, as the layout depends on which slots are active.
    if (row) row->Get<engine::Grid>()->Reposition();
}

WorkshopPage::Offer MakingPage::GetOffer() const {
    // The price covers the recipe itself. Silver for crafting missing materials is only worked out
    // in Run, so the payment question can ask for more than the offer shows.
    const TreasureMix* const recipe = GetRecipe();
    const int count = workshop().count();
    return {IsCraft() ? "생성" : "조합",
            recipe ? PricesOf(CostsOf(recipe->mixSilver * count, count)) : std::vector<Price>(),
            recipe != nullptr};
}

engine::Routine MakingPage::Run(bool) {
    const TreasureMix* const recipe = GetRecipe();
    if (!recipe) co_return;
    // Read once before the first wait, so the question, the costs and the request agree even if
    // the count on the page changes meanwhile.
    const int count = workshop().count();

    // The owned materials are reserved first, so that missing ones are crafted only from what is left.
    Crafting plan;
    std::vector<MissingMaterial> missing;
    // Reserve's result is the part that the stock can't cover: if 10 are needed and 7 are free, 3
    // go to the missing list.
    for (int i = 0; i < static_cast<int>(recipe->mixId.size()); ++i)
        if (const int amount = plan.Reserve(recipe->mixId[i], recipe->cnt[i] * count); amount > 0)
            missing.push_back({recipe->mixId[i], amount, 0});
    // All shortages are checked for a way to craft them before any cost is worked out. Shards have
    // no such way, so any shortage ends their run; past this loop, missing materials exist only
    // for Craft.
    for (const MissingMaterial& material : missing) {
        const Mix* const way = Rows<Mix>()[material.itemId];
        if (IsCraft() && way && way->isUse == 1) continue;
        const Item* const item = Rows<Item>()[material.itemId];
        Toast::Show(IsCraft() && item ? LocalizedText("{0}가 부족합니다.", item->name)
                                      : LocalizedText("재료 아이템이 부족합니다."),
                    1.6f);
        co_return;
    }
    int silver = 0;
    for (MissingMaterial& material : missing) {
        // The check works on a copy, so it leaves no trace in the plan. The cost is then taken
        // from the plan itself, which reserves the ingredients, so that the next material can't
        // count on the same ones.
        if (!Crafting(plan).CanCraftRecursively(material.itemId, material.amount)) {
            Toast::Show("금사 혹은 은사 조합 재료가 부족합니다.", 1.6f);
            co_return;
        }
        // Stores the cost with its material, for CraftImmediately later, and adds it to the total
        // in one step.
        silver += material.silver = plan.GetCraftCostRecursively(material.itemId, material.amount);
    }

    // Kept apart from the full costs because Finish tracks only these. With 200 silver for the
    // recipe and 50 for materials, the player is asked for 250 and Finish reports 200.
    const std::vector<Cost> ownCosts = CostsOf(recipe->mixSilver * count, count);
    std::vector<Cost> costs = ownCosts;
    costs[0].amount += silver;
    const LocalizedText text =
        !missing.empty() ? LocalizedText("부족한 금사, 은사를 자동 조합해서\n{0}개 생성합니다.", count)
        : IsCraft() ? LocalizedText("{0}개 생성합니다.", count)
                    : LocalizedText("{0}개 조합합니다.", count);
    // lists the ingredients of crafted materials, but not these materials themselves
    Dictionary<int, int> taken = plan.reserved();
    for (const MissingMaterial& material : missing) taken.Remove(material.itemId);
    const PaymentQuestion question{
        .title = IsCraft() ? "보물 생성" : "조각 조합",
        .text = text,
        .button = IsCraft() ? "생성" : "조합",
        .fill = [taken](PanelPopup2Buttons& popup) { PopupCenter::SetItemList(popup, taken); }};
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(question, costs)) co_return;

    // Nothing is crafted before the player has agreed to pay. The crafts run one after another,
    // and a failed one ends the run before the treasure request is sent.
    for (const MissingMaterial& material : missing)
        if (!co_await CraftImmediately(material.itemId, material.amount, material.silver)) co_return;
    // The two requests differ in path, in the name of the count and in the reply member that
    // Finish reads below; these must change together.
    const Reply reply =
        co_await HttpRequest::SendAndWait(IsCraft() ? "/item/craftTreasure" : "/item/exchangeTreasure",
                                          {{"treasureMixId", recipe->id},
                                           {IsCraft() ? "craftCount" : "count", count},
                                           {"exclude", Excluded()}});
    if (!reply.success()) {
        Explain(reply);
        co_return;
    }
    Finish(*recipe, reply, IsCraft() ? "crafted" : "exchanged", question.title.key(), ownCosts);
}
