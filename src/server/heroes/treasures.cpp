// The workshop of treasures: making, composing, changing and enhancing them, and their effects.
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/item_kinds.h"
#include "data/obtainable_items.h"
#include "data/tables/items.h"
#include "data/treasure_workshop.h"
#include "server/goods.h"
#include "server/land/towns.h"
#include "server/people/accounts.h"

using namespace TreasureWorkshop;
using EnumData::GoodsType;
using EnumData::TreasureMixType;
using EnumData::TreasureType;
using Key = ServerRecords::Key;

namespace {

constexpr int maxCount = 7;                                          // treasures made at once
constexpr const char* worn[] = {"weapon_tr", "armor_tr", "kit_tr"};  // members of a hero's record, as `slots`

// The element type decides how the entries are read: keys for "srls", plain numbers for "exclude".
template <class Element>
std::vector<Element> ListOf(const Call& call, const char* argument) {  // the list is sent as text
    std::vector<Element> list;
    ReadJson(call.arguments.Nested(argument), list);
    return list;
}

// ---- Treasures of the player

struct Owned {
    // The key tells which of the player's items it is; the row tells its tier, slot and type.
    Key srl;
    const Item* row;
};
// Goes from the key to the player's item and from there to the row of its kind. The test of the
// slot keeps other items out of the workshop.
Owned TreasureOf(Call& call, Key srl) {
    const Item* const row = Rows<Item>()[Number(call.player["items"][srl], "item_id")];
    Require(row && Util::IsTreasure(ItemSlotType{row->slot}), "no such treasure");
    return {srl, row};
}
Owned TreasureOf(Call& call, const char* argument) {
    return TreasureOf(call, call.arguments.Get(argument, Key{0}));
}

// A treasure that is used up must be neither locked nor worn.
Owned MaterialOf(Call& call, Key srl) {
    // Enhancing and choosing effects start from TreasureOf instead, so locked or worn treasures
    // are still open to them.
    const Owned treasure = TreasureOf(call, srl);
    Require(Number(call.player["items"][srl], "locked") == 0, "locked item");
    // The key is compared with all three places of every hero the player has.
    for (const auto& [key, hero] : call.player["units"])
        for (const char* const place : worn) Require(IdOf(hero, place) != srl, "worn item");
    return treasure;
}
// The enhancement is stored under the treasure's own key and would outlive it, so both go
// together. Treasures that were never enhanced may have no such record, hence the search first.
void UseUp(Call& call, const Owned& treasure) {
    call.player["items"].Remove(treasure.srl);
    if (call.player["treasureEnhances"].Find(treasure.srl))
        call.player["treasureEnhances"].Remove(treasure.srl);
}

// ---- Chances

template <std::size_t size>
std::size_t Draw(World& world, const std::array<int, size>& weights) {
    const int sum = std::accumulate(weights.begin(), weights.end(), 0);
    // Weights that are all 0 would send the loop below past the end of the array.
    Require(sum > 0, "nothing to draw");
    // The number drawn is counted down by each weight until nothing is left. With weights 50, 30
    // and 20, numbers 1 to 50 give index 0, 51 to 80 give 1 and 81 to 100 give 2. An index with
    // weight 0 is never drawn.
    int left = world.Draw(1, sum);
    std::size_t drawn = 0;
    while ((left -= weights[drawn]) > 0) ++drawn;
    return drawn;
}
// The slot is an index from 0, as Draw returns it, while the treasure book is asked from 1. All
// treasures that fit have the same chance, and the result is the key of the new one.
Key GiveTreasure(Call& call, int tier, std::size_t slot) {
    const std::vector<int> ids =
        TreasureBook::ObtainableTreasure({tier}, {}).GetObtainableItems(static_cast<int>(slot) + 1);
    Require(!ids.empty(), "nothing to draw");
    return GiveItems(call.player,
                     ids[static_cast<std::size_t>(call.world.Draw(0, static_cast<int>(ids.size()) - 1))], 1);
}

// ---- Recipes

const TreasureMix& RecipeOf(Call& call, TreasureMixType type) {
    const TreasureMix* const recipe = Rows<TreasureMix>()[call.arguments.Get("treasureMixId", 0)];
    Require(recipe && recipe->mixType == ToInt(type), "invalid recipe");
    // Recipes for pieces work on any day, the others only on their own weekday. The refusal
    // carries the server's time.
    if (type != TreasureMixType::Piece &&
        recipe->day != static_cast<int>(Util::CalcDayOfWeek(call.world.Now())))
        throw Refusal("Invalid weekday", {{"packet", {{"myData", {{"time", TimeOf(call.world)}}}}}});
    return *recipe;
}
std::vector<ItemSlotType> ExcludedBy(Call& call) {
    std::vector<ItemSlotType> exclude;
    for (const int slot : ListOf<int>(call, "exclude")) {
        // Each slot must be known and named once. A repeated one would be charged for again and
        // would count towards the limit below.
        Require(std::ranges::count(slots, ItemSlotType{slot}) == 1 &&
                    std::ranges::count(exclude, ItemSlotType{slot}) == 0,
                "invalid slot");
        exclude.push_back(ItemSlotType{slot});
    }
    // At least one slot must remain, or there would be nothing to draw.
    Require(exclude.size() < places, "invalid slot");
    return exclude;
}

// The common part of crafting, exchanging and composing: it takes the price, draws a tier and a
// slot for each treasure, and notes the result for RetryTreasure. The silver is passed in as the
// total, since composing has a discount; the gold and the materials are multiplied by the count
// here.
json::array Make(Call& call, const TreasureMix& recipe, int count, int silver) {
    Require(count >= 1 && count <= maxCount, "invalid count");
    const std::vector<ItemSlotType> exclude = ExcludedBy(call);
    Pay(call.player, GoodsType::Silver, silver);
    // Gold is paid only for excluded slots. At 10 gold, 2 slots and 3 treasures cost 10 * 2 * 3 =
    // 60.
    Pay(call.player, GoodsType::Gold, recipe.setGold * static_cast<int>(exclude.size()) * count);
    for (int i = 0; i < static_cast<int>(recipe.mixId.size()); ++i)
        PayItems(call.player, recipe.mixId[i], recipe.cnt[i] * count);
    json::array made;
    // The treasures made last can be drawn again, once.
    json::object& note = call.player["_workshop"].ChangeOrAdd(1);
    for (int i = 0; i < count; ++i) {
        // Draw counts from 0 and tiers from 1.
        const int tier = static_cast<int>(Draw(call.world, TierWeights(recipe))) + 1;
        const std::size_t slot = Draw(call.world, SlotWeights(recipe, exclude));
        made.emplace_back(GiveTreasure(call, tier, slot));
    }
    // A recipe that allows no retry leaves 0, which also ends the chance to retry an earlier
    // making.
    note["recipe"] = recipe.retryUse == 1 ? recipe.id : 0;
    note["made"] = made;
    return made;
}

void CraftTreasure(Call& call) {
    const TreasureMix& recipe = RecipeOf(call, TreasureMixType::Craft);
    const int count = call.arguments.Get("craftCount", 0);
    call.reply["crafted"] = Make(call, recipe, count, recipe.mixSilver * count);
}
// Differs from crafting in the kind of recipe, which isn't tied to a weekday, and in the names of
// the argument and the reply.
void ExchangeTreasure(Call& call) {
    const TreasureMix& recipe = RecipeOf(call, TreasureMixType::Piece);
    const int count = call.arguments.Get("count", 0);
    call.reply["exchanged"] = Make(call, recipe, count, recipe.mixSilver * count);
}
void ComposeTreasure(Call& call) {
    const TreasureMix& recipe = RecipeOf(call, TreasureMixType::Compose);
    const auto srls = ListOf<Key>(call, "srls");
    const int count = call.arguments.Get("craftCount", 0);
    // Two different materials are needed for each treasure. For a count of 2, the keys 7, 7, 8, 9
    // are four in the list but three in the set, so they are refused.
    Require(count >= 1 && static_cast<int>(std::set(srls.begin(), srls.end()).size()) == count * 2 &&
                static_cast<int>(srls.size()) == count * 2,
            "invalid materials");
    std::vector<Owned> materials;
    for (const Key srl : srls) {
        const Owned& material = materials.emplace_back(MaterialOf(call, srl));
        // Materials come from the tier just below the lowest one the recipe gives: a recipe that
        // starts at tier 4 takes tier 3.
        Require(material.row->tier == recipe.tierMin - 1 &&
                    TreasureType{material.row->tresureType} == TreasureType::MULTIPLAY1,
                "invalid materials");
    }
    call.reply["crafted"] =
        Make(call, recipe, count, ComposeSilver(recipe, count, VipValue(call.player, "보물 합성 할인")));
    // All the materials were checked before anything was made, and now they go.
    for (const Owned& material : materials) UseUp(call, material);
}

void RetryTreasure(Call& call) {
    json::object& note = call.player["_workshop"].ChangeOrAdd(1);
    const int recipeId = call.arguments.Get("treasureMixId", 0);
    // A used or refused note holds 0, and so does a missing argument. Without the first test the
    // two would match.
    Require(recipeId != 0 && Number(note, "recipe") == recipeId, "nothing to retry");
    // The row needs no test: the id equals the one in the note, which Make took from an existing
    // row.
    const TreasureMix& recipe = *Rows<TreasureMix>()[recipeId];
    std::vector<Key> made;
    ReadJson(note["made"], made);
    const auto srls = ListOf<Key>(call, "srls");
    const std::vector<ItemSlotType> exclude = ExcludedBy(call);
    // The same treasure must not be handed in twice for two new ones.
    Require(!srls.empty() && std::set(srls.begin(), srls.end()).size() == srls.size(), "invalid treasures");
    json::array crafted;
    for (const Key srl : srls) {
        // Only treasures from the last making qualify, though the player may choose some of them.
        Require(std::ranges::count(made, srl) == 1, "invalid treasures");
        // A treasure that has been locked or put on since it was made can't be drawn again.
        const Owned former = MaterialOf(call, srl);
        Pay(call.player, GoodsType::Gold, RetryGold(recipe, former.row->tier));
        // The tier stays as it was. Only the slot and the treasure are drawn anew, with the
        // exclusions of this request.
        crafted.emplace_back(
            GiveTreasure(call, former.row->tier, Draw(call.world, SlotWeights(recipe, exclude))));
        UseUp(call, former);
    }
    // One retry uses up the whole note, including the treasures that weren't handed in.
    note["recipe"] = 0;
    call.reply["crafted"] = std::move(crafted);
}

void ChangeTreasure(Call& call) {
    const Owned treasure = MaterialOf(call, call.arguments.Get("srl", Key{0}));
    const TreasureChange* const row = Rows<TreasureChange>()[call.arguments.Get("treasureChangeId", 0)];
    Require(row && row->tier == treasure.row->tier &&
                TreasureType{treasure.row->tresureType} == TreasureType::MULTIPLAY1,
            "invalid treasure");
    Pay(call.player, GoodsType{row->changeCostType}, row->changeCost);
    // The order of the weights matters: the first three results give a treasure and the last three
    // a reward, and the code below reckons with the index.
    const std::size_t drawn =
        Draw(call.world, std::array{row->tierPlusPer, row->tierKeepPer, row->tierKeepMinusPer,
                                    row->tierMinusPer, row->itemPer, row->itemPer2});
    json::array changed;
    if (drawn < 3) {
        // From tier 4, the results 0, 1 and 2 give tiers 5, 4 and 3.
        const int tier = row->tier + 1 - static_cast<int>(drawn);
        // The new slot is drawn evenly from all of them, whatever the slot of the old treasure
        // was.
        const Key srl = GiveTreasure(call, tier, static_cast<std::size_t>(call.world.Draw(0, places - 1)));
        changed.push_back({{"srl", srl}, {"amount", 1}});
    } else {
        // In the order of the weights above: results 3, 4 and 5 become indexes 0, 1 and 2.
        const std::pair<int, int> rewards[] = {{row->minusRewardType, row->minusReward},
                                               {row->itemRewardType, row->itemReward},
                                               {row->itemRewardType2, row->itemReward2}};
        json::object given;
        GiveReward(call, EnumData::RewardType{rewards[drawn - 3].first}, rewards[drawn - 3].second, given);
        // The reward lists its items by their kind, but this reply needs the keys of the player's
        // piles, so each one is looked up.
        for (const json::value& item : JsonObject(given).Array("items")) {
            const JsonObject entry(item);
            const json::object* const pile = call.player["items"].First("item_id", entry.Get("itemID", 0));
            changed.push_back(
                {{"srl", call.player["items"].KeyOf(*pile)}, {"amount", entry.Get("amount", 0)}});
        }
    }
    call.reply["changed"] = std::move(changed);
    UseUp(call, treasure);
}

// ---- Enhancement

json::object& EnhancementOf(Call& call, const Owned& treasure) {
    // The record shares the treasure's key, which UseUp relies on. It is added on the first visit,
    // whether the treasure gets enhanced or not.
    json::object& record = call.player["treasureEnhances"].ChangeOrAdd(treasure.srl);
    for (const char* const member : {"level", "max_level", "passive1", "passive2"})
        if (!record.contains(member)) record[member] = 0;  // clients need all members
    return record;
}

void EnhanceTreasure(Call& call) {
    const Owned treasure = TreasureOf(call, "srl");
    json::object& record = EnhancementOf(call, treasure);
    const int level = Number(record, "level"), fixedLevels = call.arguments.Get("fixedIncreaseLevel", 0);
    // The row of the next level holds the chances and the number of keepers and guarantees.
    // Without one the treasure can't rise any further.
    const TreasureEnhance* const step =
        PermanentDataUtil::GetTreasureEnhanceData(treasure.row->tier, treasure.row->enhanceType, level + 1);
    // The client must name the level it expects: from level 4 that is 5, or 7 with 3 fixed levels.
    // A request made for a level that has changed since is refused. Fixed levels have a lower
    // limit of their own to respect.
    Require(step && level < ClientConst::maxTreasureEnhanceLevel && fixedLevels >= 0 &&
                (fixedLevels == 0 || level + fixedLevels <= ClientConst::treasureEnhanceFixedLimitLevel) &&
                call.arguments.Get("tryLevel", 0) == level + std::max(fixedLevels, 1),
            "invalid level");

    const EnhancePrice price = GetEnhancePrice(*treasure.row, level, fixedLevels);
    json::object& counts = CountsOfToday(call);
    const int used = Number(counts, "free_enhance_count");
    // Paid in one way only: with tickets if the player asks for it, else with the free uses of the
    // day, and with goods once these are used up.
    if (call.arguments.Get("useTicket", 0) == 1) {
        PayItems(call.player, ClientConst::treasureEnhanceTicketId, price.tickets);
    } else if (VipValue(call.player, "무료 보물 강화") > used) {
        // Free uses that don't suffice aren't topped up with goods. With 3 allowed, 2 used and 2
        // needed, 2 + 2 exceeds 3 and the request is refused.
        Require(VipValue(call.player, "무료 보물 강화") >= used + price.freeUses, "not enough free uses");
        counts["free_enhance_count"] = used + price.freeUses;
    } else {
        Pay(call.player, price.goodsType, price.goods);
    }
    // Fixed levels are sure by themselves and need no guarantee item.
    const bool keeps = call.arguments.Get("useKeeper", 0) == 1,
               isSure = call.arguments.Get("useGuarantee", 0) == 1 || fixedLevels > 0;
    // Keepers and guarantees are paid before the draw, so they are spent even if the result would
    // have been the same without them.
    if (keeps) PayItems(call.player, ClientConst::treasureEnhanceKeeperId, step->needKeeper);
    if (call.arguments.Get("useGuarantee", 0) == 1)
        PayItems(call.player, ClientConst::treasureEnhanceGuaranteeId, step->needGuarantee);

    constexpr std::size_t succeeds = 0, falls = 2;
    const std::size_t drawn =
        isSure ? succeeds : Draw(call.world, std::array{step->succeedRate, step->keepRate, step->failRate});
    // Success brings the fixed levels or else one, and a fall costs one. A keeper turns the fall
    // into no change.
    const int change = drawn == succeeds ? std::max(fixedLevels, 1) : drawn == falls && !keeps ? -1 : 0;
    record["level"] = level + change;
    // The highest level reached stays when the level falls. The effect places are unlocked by it,
    // so a fall doesn't close them.
    record["max_level"] = std::max(Number(record, "max_level"), level + change);
    call.reply["enhanceResult"] = change;
    SetAll(call.reply, {"paybackKeeper", "paybackGuarantee"}, 0);
}

// ---- Effects: some are drawn, and the player decides which one stays

constexpr int mostDraws = 5;
// A decision leaves null in the member, so finding it isn't enough: only an object is an open
// choice.
bool IsUndecided(const json::object& record) {
    const auto* const suggested = record.if_contains("suggested_passive");
    return suggested && suggested->is_object();
}
// Draws effects by their rates, each time from all candidates, so the same one can come up twice.
// The list is filled up with zeros to five entries: two draws may give 31, 8, 0, 0, 0. The zeros
// can't be chosen, as both deciding handlers refuse them among the suggestions.
template <class Row>
json::array DrawEffects(World& world, const std::vector<const Row*>& candidates, int count) {
    int sum = 0;
    for (const Row* const row : candidates) sum += row->rate;
    // This also catches an empty list of candidates, whose sum is 0.
    Require(sum > 0, "nothing to draw");
    json::array ids;
    for (int i = 0; i < count; ++i) {
        // The same counting down as in Draw above, over rows instead of an array.
        int left = world.Draw(1, sum);
        auto drawn = candidates.begin();
        while ((left -= (*drawn)->rate) > 0) ++drawn;
        ids.emplace_back((*drawn)->id);
    }
    while (ids.size() < mostDraws) ids.emplace_back(0);
    return ids;
}

constexpr const char* passives[] = {"passive1", "passive2"};

// The index of the place also picks the unlock level, the prices and the member in `passives`, so
// it is checked before any of them is read. A missing argument becomes -1 and is refused instead
// of meaning the first place.
std::size_t EffectPlaceOf(Call& call, const json::object& enhancement) {
    const int place = call.arguments.Get("passiveIndex", -1);
    Require((place == 0 || place == 1) &&
                Number(enhancement, "max_level") >= ClientConst::treasureEnhancePassiveUnlockLevel[place],
            "invalid place");
    return static_cast<std::size_t>(place);
}

void ChangeEnhancePassive(Call& call) {
    const Owned treasure = TreasureOf(call, "srl");
    json::object& record = EnhancementOf(call, treasure);
    const std::size_t place = EffectPlaceOf(call, record);
    const int count = call.arguments.Get("requestCount", 0);
    // An open choice must be decided first, or the new suggestions would overwrite it.
    Require(count >= 1 && count <= mostDraws && !IsUndecided(record), "invalid count");
    json::object& counts = CountsOfToday(call);
    const int used = Number(counts, "free_change_passive_count");
    // Free changes are for one draw at a time. While any are left today, a request for more draws
    // is refused, not charged.
    if (VipValue(call.player, "무료 강화 효과 부여") > used) {
        Require(count == 1, "invalid count");
        counts["free_change_passive_count"] = used + 1;
    } else {
        Pay(call.player, GoodsType::Silver, ClientConst::treasureEnhancePassiveSetCost[place] * count);
    }
    // Candidates share the treasure's enhance type, don't exceed its tier and belong to the unlock
    // level of this very place.
    std::vector<const TreasureEnhancePassive*> candidates;
    for (const TreasureEnhancePassive& row : Rows<TreasureEnhancePassive>())
        if (row.enhanceType == treasure.row->enhanceType && row.itemTier <= treasure.row->tier &&
            row.enhanceLv == ClientConst::treasureEnhancePassiveUnlockLevel[place])
            candidates.push_back(&row);
    // Nothing changes on the treasure yet. The suggestions wait in the record, with their place,
    // until DecidePassiveChange.
    record["suggested_passive"] = {{"index", place}, {"ids", DrawEffects(call.world, candidates, count)}};
    // Tickets come with each draw, free ones included. SelectEnhancePassive takes them as its
    // price.
    GiveItems(call.player, ClientConst::treasureEnhancePassiveTicketId,
              ClientConst::paybackPassiveTicketCnt[place] * count);
}

void DecidePassiveChange(Call& call) {
    json::object& record = EnhancementOf(call, TreasureOf(call, "srl"));
    const std::size_t place = EffectPlaceOf(call, record);
    const json::value suggested = JsonObject(record).Nested("suggested_passive");
    // The choice must be made for the place it was drawn for. Without a suggestion the index is
    // -1, which matches neither place.
    Require(JsonObject(suggested).Get("index", -1) == static_cast<int>(place), "nothing to decide");
    // Any other value keeps the present effect and only ends the choice.
    if (call.arguments.Get("selectNew", 0) == 1) {
        const int chosen = call.arguments.Get("selectedPassiveId", 0);
        const auto ids = JsonObject(suggested).Get("ids", std::vector<int>());
        Require(chosen > 0 && std::ranges::count(ids, chosen) > 0, "invalid effect");
        record[passives[place]] = chosen;
    }
    // Null closes the choice, and new effects can be drawn again.
    record["suggested_passive"] = nullptr;
}

// The way without luck: the player names an effect and pays tickets, and it is set at once, with
// no suggestion to decide on.
void SelectEnhancePassive(Call& call) {
    const Owned treasure = TreasureOf(call, "srl");
    json::object& record = EnhancementOf(call, treasure);
    const std::size_t place = EffectPlaceOf(call, record);
    const TreasureEnhancePassive* const row =
        Rows<TreasureEnhancePassive>()[call.arguments.Get("enhancePassiveId", 0)];
    // The named effect must belong to the unlock level of this place and not exceed the treasure's
    // tier.
    Require(row && row->enhanceLv == ClientConst::treasureEnhancePassiveUnlockLevel[place] &&
                row->itemTier <= treasure.row->tier,
            "invalid effect");
    PayItems(call.player, ClientConst::treasureEnhancePassiveTicketId,
             ClientConst::treasureEnhancePassiveSetCostTicket[place]);
    record[passives[place]] = row->id;
}

// ---- Heroes' own treasures

void CraftHeroOwnedTreasure(Call& call) {
    // The word `struct` is needed because the handler above has the same name and would hide the
    // type.
    const struct CraftTreasure* const recipe =
        Rows<struct CraftTreasure>()[call.arguments.Get("recipe_id", 0)];
    // The player must own the recipe. It is only counted here; the price is the stones and the two
    // treasures.
    Require(recipe && CountItems(call.player, recipe->recipe) > 0, "invalid recipe");
    const Owned base = MaterialOf(call, call.arguments.Get("base_srl", Key{0}));
    const Owned stuff = MaterialOf(call, call.arguments.Get("stuff_srl", Key{0}));
    // One treasure can't serve as both. The base is the exact one the recipe asks for, while the
    // other may be any of the last tier with the right type.
    Require(base.srl != stuff.srl && base.row->id == recipe->baseTreasure && stuff.row->tier == tiers &&
                TreasureType{stuff.row->tresureType} == TreasureType::MULTIPLAY1,
            "invalid materials");
    PayItems(call.player, stone, recipe->craftStoneCount);
    call.packet["srl"] = GiveItems(call.player, recipe->resultTreasure, 1);
    UseUp(call, base);
    UseUp(call, stuff);
}

void ChangeSocketPassive(Call& call) {
    const Owned treasure = TreasureOf(call, "item_srl");
    // The recipe is found backwards, from its result, so only treasures that some recipe makes
    // have a socket to change.
    const struct CraftTreasure* const recipe = Rows<struct CraftTreasure>().First(
        [&](const struct CraftTreasure& row) { return row.resultTreasure == treasure.row->id; });
    const int count = call.arguments.Get("requestCount", 0);
    Require(recipe && CountItems(call.player, recipe->recipe) > 0, "invalid recipe");
    ServerRecords& sockets = call.player["treasureSockets"];
    // Sockets have keys of their own and point to their treasure by "item_srl", unlike
    // enhancements, which share its key. A treasure without a socket record gets one with no
    // effect.
    const json::object* const known = sockets.First("item_srl", static_cast<std::int64_t>(treasure.srl));
    json::object& socket = known ? sockets.Change(sockets.KeyOf(*known))
                                 : sockets.Add({{"item_srl", treasure.srl}, {"passive_id", 0}});
    Require(count >= 1 && count <= mostDraws && !IsUndecided(socket), "invalid count");
    PayItems(call.player, stone, recipe->passiveStoneCount * count);
    std::vector<const CraftTreasurePassive*> candidates;
    // Here the enhance type alone decides; tier and level don't matter.
    for (const CraftTreasurePassive& row : Rows<CraftTreasurePassive>())
        if (row.enhanceType == treasure.row->enhanceType) candidates.push_back(&row);
    socket["suggested_passive"] = {{"ids", DrawEffects(call.world, candidates, count)}};
    // Any "prev_passive_id" but 0 tells that the choice is still open.
    socket["prev_passive_id"] = Number(socket, "passive_id") > 0 ? Number(socket, "passive_id") : -1;
    // This is the key of the socket, not of the treasure.
    call.packet["srl"] = sockets.KeyOf(socket);
}

void DecideSocketPassive(Call& call) {
    ServerRecords& sockets = call.player["treasureSockets"];
    // The "srl" of this request is the treasure's key, not the socket's.
    const json::object* const known = sockets.First("item_srl", call.arguments.Get("srl", std::int64_t{0}));
    Require(known && IsUndecided(*known), "nothing to decide");
    json::object& socket = sockets.Change(sockets.KeyOf(*known));
    const int chosen = call.arguments.Get("selectedPassiveId", 0);
    const json::value suggested = JsonObject(socket).Nested("suggested_passive");
    const auto ids = JsonObject(suggested).Get("ids", std::vector<int>());
    // Choosing the present effect keeps it. A choice of 0 passes only while the socket has no
    // effect, since 0 is then the present one; as a suggestion it is refused.
    Require(chosen == Number(socket, "passive_id") || (chosen > 0 && std::ranges::count(ids, chosen) > 0),
            "invalid effect");
    socket["passive_id"] = chosen;
    // Both members must be reset together: 0 closes the choice for the client, and null does so
    // for IsUndecided.
    socket["prev_passive_id"] = 0;
    socket["suggested_passive"] = nullptr;
}

const Serves treasures({{"/item/craftTreasure", CraftTreasure},
                        {"/item/exchangeTreasure", ExchangeTreasure},
                        {"/item/composeTreasure", ComposeTreasure},
                        {"/item/retryTreasure", RetryTreasure},
                        {"/item/changeTreasure", ChangeTreasure},
                        {"/Item/enhanceTreasure", EnhanceTreasure},
                        {"/Item/changeEnhancePassive", ChangeEnhancePassive},
                        {"/item/decidePassiveChange", DecidePassiveChange},
                        {"/item/selectEnhancePassive", SelectEnhancePassive},
                        {"/item/craftHeroOwnedTreasure", CraftHeroOwnedTreasure},
                        {"/item/changeTreasureSocketPassive", ChangeSocketPassive},
                        {"/item/decideSocketPassiveChange", DecideSocketPassive}});

}  // namespace
