// Requests about the items that heroes wear and players craft.
#include "data/tables/items.h"
#include "core/client_const.h"
#include "data/item_kinds.h"
#include "data/job_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "server/goods.h"
#include "server/heroes/decks.h"

using EnumData::GoodsType;
using EnumData::ItemSlotType;
using Key = ServerRecords::Key;

namespace {

// ---- Wearing

constexpr const char* treasures[] = {"weapon_tr", "armor_tr", "kit_tr"};  // members of heroes and of sets

// Treasures stay in the inventory, and one hero at a time wears them.
void PutOnTreasure(Call& call, json::object& hero, ItemSlotType slot, Key treasure) {
    // Treasure slots are numbered on from WEAPON_TREASURE in the order of the array, so the third
    // treasure slot gives index 2. The index isn't tested here: callers must pass a treasure slot.
    const char* const place = treasures[ToInt(slot) - ToInt(ItemSlotType::WEAPON_TREASURE)];
    // Keys are gathered first and the heroes changed in a second loop, so that no record is
    // changed while the loop still walks over them. Treasure 0 finds no wearers, because taking
    // off concerns this hero alone.
    std::vector<Key> wearers;
    for (const auto& [srl, other] : call.player["units"])
        if (treasure != 0 && IdOf(other, place) == treasure) wearers.push_back(srl);
    for (const Key srl : wearers) call.player["units"].Change(srl)[place] = 0;
    // This has to come after the clearing: a hero who already wears the treasure is among the
    // wearers and would otherwise end up without it.
    hero[place] = treasure;
}

// Weapon, armour and kit belong to the hero; the piece that it wore before comes back. 0 only takes that off.
void PutOnPiece(Call& call, json::object& hero, ItemSlotType slot, Key piece) {
    // The order follows ItemSlotType, where WEAPON counts as 1. A kit has no experience, hence the
    // null name that is tested before each use below.
    const struct {
        const char *id, *exp;
    } places[] = {{"weapon", "weapon_exp"}, {"armor", "armor_exp"}, {"kit", nullptr}};
    const auto& place = places[ToInt(slot) - 1];
    // This is a copy, since its id and experience are still read after GiveItems has changed the
    // inventory.
    const json::object item = piece == 0 ? json::object() : call.player["items"][piece];
    if (const int before = Number(hero, place.id); before > 0)
        GiveItems(call.player, before, 1, place.exp ? Number(hero, place.exp) : 0);
    hero[place.id] = Number(item, "item_id");
    if (place.exp) hero[place.exp] = Number(item, "exp");
    if (piece == 0) return;
    // The amount is read again, after the old piece came back, because that may have changed this
    // very stack. A stack of 3 goes down to 2; a stack of 1 is removed rather than kept with
    // amount 0.
    const int left = Number(call.player["items"][piece], "amount") - 1;
    if (left > 0)
        call.player["items"].Change(piece)["amount"] = left;
    else
        call.player["items"].Remove(piece);
}

// Refuses an item that this hero can't wear in this slot. The job comes from the unit's job type
// together with the hero's job level, so the same hero may be allowed other item types after a
// promotion. Both table rows are tested before the job lookup reads from them.
void CheckWearing(Call& call, const json::object& hero, ItemSlotType slot, Key srl) {
    const Item* const item = Rows<Item>()[Number(call.player["items"][srl], "item_id")];
    const Unit* const unit = Rows<Unit>()[Number(hero, "unit_id")];
    Require(item && unit && ItemSlotType{item->slot} == slot, "invalid slot");
    const Job* const job = Rows<Job>()[Util::GetJobId(unit->jobType, Number(hero, "job_level"))];
    Require(job && job->itemType.Contains(item->itemType) && LevelOf(hero) >= item->unitLv, "invalid item");
}

void EquipItem(Call& call) {
    const ItemSlotType slot{call.arguments.Get("slotType", 0)};
    const Key item = call.arguments.Get("itemSrl", Key{0});
    json::object& hero = call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}));
    // PutOnTreasure and PutOnPiece turn the slot into an array index without a test of their own,
    // so the range has to be settled before either is called.
    Require(Util::IsTreasure(slot) || (slot >= ItemSlotType::WEAPON && slot <= ItemSlotType::KIT),
            "invalid slot");
    // Key 0 means taking off, which needs no fitting item.
    if (item != 0) CheckWearing(call, hero, slot, item);
    Util::IsTreasure(slot) ? PutOnTreasure(call, hero, slot, item) : PutOnPiece(call, hero, slot, item);
    call.reply["itemSrl"] = item;
}

// Differs from EquipItem in three ways: treasures are refused, the item is checked even when its
// key is 0, and the reply doesn't repeat the key.
void UpgradeUnitItem(Call& call) {
    const ItemSlotType slot{call.arguments.Get("slot", 0)};
    const Key item = call.arguments.Get("newItemSrl", Key{0});
    json::object& hero = call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}));
    Require(slot >= ItemSlotType::WEAPON && slot <= ItemSlotType::KIT, "invalid slot");
    CheckWearing(call, hero, slot, item);
    PutOnPiece(call, hero, slot, item);
}

// ---- Sets of treasures, for the heroes of a class

// The first sets are everybody's, the others are bought by giving them a name.
json::object& SetOf(Call& call, bool canBuy) {
    // A set is found by its class and number, not by its record key. A pair that has no record yet
    // gets one at the end.
    const int jobType = call.arguments.Get("jobType", 0), deckId = call.arguments.Get("deckId", 0);
    Require(Rows<JobType>()[jobType] && deckId >= 1 && deckId <= ClientConst::QuickEquipSlotNum,
            "invalid set");
    ServerRecords& sets = call.player["treasureQuickSlots"];
    // Counts the sets of this class beyond the free ones, for the price. The count may be
    // incomplete when the wanted set turns up, but then the function returns without using it.
    int bought = 0;
    for (const auto& [srl, set] : sets) {
        if (Number(set, "job_type") != jobType) continue;
        if (Number(set, "deck_id") == deckId) return sets.Change(srl);
        bought += Number(set, "deck_id") > ClientConst::QuickEquipFreeNum;
    }
    if (deckId > ClientConst::QuickEquipFreeNum) {
        Require(canBuy, "invalid set");
        // Each further set costs more: the first takes QuickSlotCost once, and with two bought
        // already the third takes it three times.
        Pay(call.player, GoodsType::Gold, ClientConst::QuickSlotCost * (bought + 1));
    }
    return sets.Add({{"job_type", jobType},
                     {"deck_id", deckId},
                     {"name", ""},
                     {"weapon_tr", 0},
                     {"armor_tr", 0},
                     {"kit_tr", 0}});
}
void NameSet(Call& call) {
    const std::string name = call.arguments.Get("name", "");
    // size() counts bytes, and a UTF-8 character takes up to four, so a name of QuickSlotNameLen
    // characters fits in any script. The test precedes SetOf, which may take gold.
    Require(name.size() <= 4 * ClientConst::QuickSlotNameLen, "invalid name");
    SetOf(call, true)["name"] = name;
}
// Item 0 empties the place. No hero is named here, so only the slot of the item is compared, not
// job or level. A set that would have to be bought is refused, because SetOf is called without
// leave to buy.
void FillSet(Call& call) {
    const ItemSlotType slot{call.arguments.Get("slotType", 0)};
    const Key item = call.arguments.Get("itemSrl", Key{0});
    Require(Util::IsTreasure(slot), "invalid slot");
    if (item != 0) {
        const Item* const row = Rows<Item>()[Number(call.player["items"][item], "item_id")];
        Require(row && ItemSlotType{row->slot} == slot, "invalid item");
    }
    SetOf(call, false)[treasures[ToInt(slot) - ToInt(ItemSlotType::WEAPON_TREASURE)]] = item;
    call.reply["itemSrl"] = item;
}
void PutOnSet(Call& call, const json::object& set) {
    // Places that the set leaves open stay as they are, but an empty set takes everything off.
    json::object& hero = call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}));
    // Decided over all three places beforehand, since a single 0 means "leave it" in a partly
    // filled set but "take it off" in an empty one.
    const bool isEmpty =
        std::ranges::all_of(treasures, [&](const char* place) { return IdOf(set, place) == 0; });
    // A treasure that has left the inventory since the set was filled is skipped, and the hero
    // keeps what it wears there. A set of 12, 0, 0 thus changes the weapon treasure at most.
    for (int i = 0; i < std::ssize(treasures); ++i)
        if (const Key item = IdOf(set, treasures[i]); isEmpty || call.player["items"].Find(item))
            PutOnTreasure(call, hero, ItemSlotType{ToInt(ItemSlotType::WEAPON_TREASURE) + i}, item);
}
void EquipSet(Call& call) {
    PutOnSet(call, call.player["treasureQuickSlots"][call.arguments.Get("srl", Key{0})]);
}

// ---- Crafting

constexpr int mostAtOnce = 10000;

// An item without a recipe and one whose recipe is switched off are refused alike, so callers can
// use the reference without a test.
const Mix& RecipeOf(int itemId) {
    const Mix* const recipe = Rows<Mix>()[itemId];
    Require(recipe && recipe->isUse == 1, "invalid item");
    return *recipe;
}
// Recipe counts and prices are multiplied by this number as plain ints, so the upper bound also
// limits those products.
int AmountOf(Call& call) {
    const int amount = call.arguments.Get("itemAmount", 0);
    Require(amount >= 1 && amount <= mostAtOnce, "invalid amount");
    return amount;
}

void CraftItem(Call& call) {
    const Mix& recipe = RecipeOf(call.arguments.Get("itemID", 0));
    const int amount = AmountOf(call);
    // mixId and cnt run in parallel: a count of 3 for 5 items takes 15 of that material.
    for (int i = 0; i < static_cast<int>(recipe.mixId.size()); ++i)
        PayItems(call.player, recipe.mixId[i], recipe.cnt[i] * amount);
    Pay(call.player, GoodsType::Silver, recipe.price * amount);
    GiveItems(call.player, recipe.id, amount);
}

// Crafts the item with all materials that are missing. Returns the price in silver.
int CraftWithMaterials(Call& call, int itemId, int amount, int depth = 0) {
    const Mix& recipe = RecipeOf(itemId);
    // Ends the recursion if a recipe leads back to itself. Depth starts at 0, so ten levels are
    // allowed.
    Require(depth < 10, "invalid item");
    int silver = recipe.price * amount;
    for (int i = 0; i < static_cast<int>(recipe.mixId.size()); ++i) {
        const int need = recipe.cnt[i] * amount;
        // With 10 needed and 4 at hand, 6 are crafted, which puts them into the inventory, and
        // then all 10 are taken. A missing material must have a usable recipe itself, or RecipeOf
        // refuses the whole request.
        const int missing = std::max(0, need - CountItems(call.player, recipe.mixId[i]));
        if (missing > 0) silver += CraftWithMaterials(call, recipe.mixId[i], missing, depth + 1);
        // Taken before the next material is looked at, so that its own recipe can't count the same
        // pieces again.
        PayItems(call.player, recipe.mixId[i], need);
    }
    GiveItems(call.player, itemId, amount);
    return silver;
}
void CraftItemImmediately(Call& call) {
    const int amount = AmountOf(call);
    // The crafting runs first, as the argument of Pay, and the silver for all levels is then
    // charged in one sum. The request spells itemId here but itemID in CraftItem.
    Pay(call.player, GoodsType::Silver, CraftWithMaterials(call, call.arguments.Get("itemId", 0), amount));
}

// Any number other than 0 is stored as 1.
void LockItem(Call& call) {
    call.player["items"].Change(call.arguments.Get("itemSrl", Key{0}))["locked"] =
        call.arguments.Get("locked", 0) != 0 ? 1 : 0;
}

// Binds each request path to its handler. EquipQuickSlotEmpty has no handler of its own: it hands
// PutOnSet a set without members, which counts as empty and takes all treasures off.
const Serves items({{"/item/EquipItem", EquipItem},
                    {"/item/lock", LockItem},
                    {"/unit/upgradeUnitItem", UpgradeUnitItem},
                    {"/user/updateQuickSlotName", NameSet},
                    {"/user/EquipQuickSlotItem", FillSet},
                    {"/user/EquipQuickSlot", EquipSet},
                    {"/user/EquipQuickSlotEmpty", [](Call& call) { PutOnSet(call, {}); }},
                    {"/item/craftItem", CraftItem},
                    {"/item/craftItemImmediately", CraftItemImmediately}});

}  // namespace
