/*
 * Plans and carries out raising a hero by several reinforcement levels, including the items it
 * must wear for each one. The constructor walks through the levels and collects changes,
 * materials, silver and the first obstacle, without sending anything. CarryOut then repeats the
 * walk with requests: for each level it crafts, puts on and reinforces. The plan rests on the
 * stock and the hero as they were when it was made, so it should be carried out before these
 * change.
 */
#include "heroes/growth/growth_plan.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/growth_price.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "guild/missions/guild_missions.h"
#include "heroes/growth/growth_report.h"
#include "heroes/items/immediate_craft.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/crafting.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/unit_growth.h"
#include "ui/effects.h"

using engine::RoutineOf;
using EnumData::GoodsType;
using EnumData::GuildMissionCheckType;
using EnumData::ItemSlotType;
using GuildMissions::FlushType;

// ---- Planning

GrowthPlan::GrowthPlan(const UserUnit& hero, int toReinforceLevel, int heroLevel,
                       std::string_view lackOfMaterials)
    : m_toLevel(toReinforceLevel), m_lackOfMaterials(lackOfMaterials) {
    // One stock serves all levels, so an item or material reserved for one step is not counted
    // again for a later one.
    Crafting stock;
    // Each pass covers the step from `level` to `level + 1`: going from 3 to 5 adds the prices of
    // levels 4 and 5. The first obstacle ends the planning.
    for (int level = hero.reinforceLevel(); level < toReinforceLevel && refusal.IsEmpty(); ++level) {
        refusal = Prepare(hero, heroLevel, stock, level);
        silver += GrowthPrice::OfReinforcement(level + 1);
    }
    materials = stock.reserved();
    for (const Change& change : changes)
        if (!change.isCrafted) --materials[change.item->id];  // the old item is only put on, not used up
    // Within a level, pieces that are ready come before those to be crafted. The sort is stable,
    // so pieces of the same kind keep the order of the slots.
    std::ranges::stable_sort(
        changes, {}, [](const Change& change) { return std::pair(change.reinforceLevel, change.isCrafted); });
}

// What the hero will wear when a step begins. A crafted piece is new, and must reach its highest level before
// it can make way for the next.
std::shared_ptr<UserItem> GrowthPlan::WornBefore(const UserUnit& hero, ItemSlotType slot,
                                                 int reinforceLevel) const {
    // For a step at level 4 this looks for the change planned at level 3 in the same slot.
    const auto put = std::ranges::find_if(changes, [=](const Change& change) {
        return change.reinforceLevel == reinforceLevel - 1 && change.slot == slot;
    });
    // Without a planned change, the hero still wears what it has on now. This is so for the first
    // step, and for a slot that was already upgraded before it.
    if (put == changes.end()) return hero.GetEquipment(slot);
    return put->isCrafted ? UserItem::MakeBaseEquipableItem(0, put->item->id, 0)
                          : Mine().items->GetItemNotEquipped(put->item->id);
}

// Adds the items that the hero must wear before the next reinforcement, and returns what prevents it; empty
// when nothing does.
LocalizedText GrowthPlan::Prepare(const UserUnit& hero, int heroLevel, Crafting& stock, int reinforceLevel) {
    const bool isNow = reinforceLevel == hero.reinforceLevel();
    const Ints& itemTypes = hero.job()->itemType;
    for (const ItemSlotType slot : EnumData::gearSlots) {
        // Only at the hero's present level can a slot already hold its next item; later steps
        // start with all slots open.
        if (isNow && UnitGrowth::DidUpgradeItem(hero, slot)) continue;
        // Slot values start at 1 and the list at 0, so slot 1 reads entry 0. A class with a
        // shorter list gets type 0.
        const int itemType = itemTypes.Get(static_cast<std::size_t>(ToInt(slot)) - 1, 0);
        const auto worn = WornBefore(hero, slot, reinforceLevel);
        if (!worn) return itemType == 0 ? m_lackOfMaterials : "장비 착용 필요";
        if (!worn->isMaxLevel()) return {"{0}: 최대 레벨로 강화 필요", worn->itemInfo->name};
        // The tier runs two ahead of the present level: the step from level 3 to 4 needs an item
        // of tier 5.
        const Item* const item = PermanentDataUtil::GetItemWithTier(reinforceLevel + 2, itemType);
        if (!item) return m_lackOfMaterials;
        if (heroLevel < item->unitLv) return {"장수 LV.{0} 필요", item->unitLv};
        // Added before the materials are checked, so a plan refused for lack of them still lists
        // the piece.
        Change& change = changes.emplace_back(Change{reinforceLevel, slot, item});
        // Zero means that nothing is left to craft, because the stock has the piece.
        if (stock.Reserve(item->id, 1) == 0) continue;
        change.isCrafted = true;
        // Tried on a copy, so that the trial leaves the reservations in `stock` alone. The cost is
        // then taken from `stock` itself.
        if (!Crafting(stock).CanCraftRecursively(item->id, 1)) return m_lackOfMaterials;
        change.silver = stock.GetCraftCostRecursively(item->id, 1);
        silver += change.silver;
    }
    return {};
}

std::string GrowthPlan::NamesOfItems() const {
    std::string names;
    // Names only the changes whose kind agrees with HasCrafts(), so pieces to craft and pieces
    // that are ready never stand in one list.
    for (const Change& change : changes)
        if (change.isCrafted == HasCrafts())
            names += (names.empty() ? "" : ", ") + LocalizedText(change.item->name).Build();
    return names;
}

// ---- Carrying out

RoutineOf<bool> GrowthPlan::CarryOut(std::shared_ptr<UserUnit> hero, GrowthPlan plan) {
    // Hero and plan are taken by value because the routine outlives the call while it waits for
    // replies. A failure ends it at once, and the steps already done stay done.
    for (int level = hero->reinforceLevel(); level < plan.m_toLevel; ++level) {
        const auto isOfStep = [level](const Change& change) { return change.reinforceLevel == level; };
        for (const Change& change : plan.changes)
            if (isOfStep(change) && change.isCrafted &&
                !co_await CraftImmediately(change.item->id, 1, change.silver))
                co_return false;
        // Starts only after all crafts of this level have succeeded, since PutOnNextItem looks for
        // the new piece among the player's items.
        for (const Change& change : plan.changes)
            if (isOfStep(change) && !co_await PutOnNextItem(hero, change.slot)) co_return false;
        if (!co_await Reinforce(hero)) co_return false;
    }
    co_return true;
}

RoutineOf<bool> GrowthPlan::PutOnNextItem(std::shared_ptr<UserUnit> hero, ItemSlotType slot) {
    // The item is looked up again from the hero's present state instead of being taken from the
    // plan. It must be in stock, and the worn piece must be at its highest level.
    const Item* const next = UnitGrowth::GetNextItem(*hero, slot);
    const auto item = next ? Mine().items->GetItemNotEquipped(next->id) : nullptr;
    if (!item || !UnitGrowth::IsEquipMaxLevel(*hero, slot) || !UnitGrowth::CanEquipNextItem(*hero, slot))
        co_return false;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/unit/upgradeUnitItem", {{"unitSrl", hero->srl}, {"slot", ToInt(slot)}, {"newItemSrl", item->srl}});
    if (!reply.success()) co_return false;
    hero->SetStat(true);
    // Weapon and armor have their own effects; the other slots share one.
    Util::PlayOnUIRoot(slot == ItemSlotType::WEAPON  ? PrefabsLib::weaponChangeEffect()
                       : slot == ItemSlotType::ARMOR ? PrefabsLib::armorChangeEffect()
                                                     : PrefabsLib::kitChangeEffect());
    co_return true;
}

RoutineOf<bool> GrowthPlan::Reinforce(std::shared_ptr<UserUnit> hero) {
    // The price is read before the request, because the hero's level may have risen once the reply
    // is in, and the same call would then give the price of the next step.
    const int silver = GrowthPrice::OfReinforcement(hero->reinforceLevel() + 1);
    const Reply reply = co_await HttpRequest::SendAndWait("/unit/reinforceUnit", {{"unitSrl", hero->srl}});
    if (!reply.success()) co_return false;
    hero->SetStat(true);
    Util::PlayOnUIRoot(PrefabsLib::unitReinforceEffect());
    PluginManager::TrackCommodity(GoodsType::Silver, "장수 강화", silver, true);
    GrowthReport{.reinforcements = 1}.Send(*hero);
    // The mission receives the level that the hero has after the reply.
    GuildMissions::OnUpdateMission(GuildMissionCheckType::GET_REINFORCE, 1, FlushType::Immediately,
                                   {hero->reinforceLevel()});
    co_return true;
}
