/*
 * Builds a temporary hero from an arena fighter's ids and opens the hero popup on it. The unit
 * comes first, then its level, its treasures and its passives, so that the popup gets a finished
 * hero. Ids without a unit or passive row are skipped.
 */
#include "heroes/details/hero_in_arena.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "player/contests/user_arenas.h"
#include "player/units/user_unit.h"
#include "pvp/arena/arena_util.h"

namespace {

// In the arena treasures count as fully grown.
int HighestExp(const UserItem* item, int LevelExp::*sum) {
    // Follows the item to its highest level and takes the experience summed up to there; 0 if
    // either row is missing.
    const Item* const row = item ? Rows<Item>()[item->id] : nullptr;
    const LevelExp* const level = row ? Rows<LevelExp>()[row->maxLv] : nullptr;
    return level ? level->*sum : 0;
}

}  // namespace

bool IsSeenInArena(const UserUnit& hero) {
    // The second test finds temporary heroes outside the arena, which have no uid of their own.
    return TheBattle().isArenaMode() || (hero.uid == 0 && hero.useCustomLevelMode());
}

void ShowHeroInArena(const ArenaUnitEntry& fighter, int unitLevel, int skinItemId,
                     DepthManager::Grade depth) {
    if (!Rows<Unit>()[fighter.unitId]) return;
    const auto hero = std::make_shared<UserUnit>(
        UserUnit::Description{.id = fighter.unitId, .jobLevel = 1, .skinItemId = skinItemId});
    ArenaUtil::DictateLevel(*hero, unitLevel);
    using Slot = UserUnit::EquipSlot;
    // The kit has no sum of experience and so stays as it is first made.
    for (const auto& [itemId, slot, sum] :
         {std::tuple(fighter.weaponId, Slot::WeaponTreasure, &LevelExp::weaponExpSum),
          std::tuple(fighter.armorId, Slot::ArmorTreasure, &LevelExp::armorExpSum),
          std::tuple(fighter.kitId, Slot::KitTreasure, static_cast<int LevelExp::*>(nullptr))}) {
        // An id below 1 means that the slot is empty.
        if (itemId < 1) continue;
        // Made without experience first, because HighestExp reads the highest level through the
        // item; then made again with the result.
        auto item = UserItem::MakeBaseEquipableItem(0, itemId, 0);
        if (sum) item = UserItem::MakeBaseEquipableItem(0, itemId, HighestExp(item.get(), sum));
        hero->SetEquipment(std::move(item), slot);
    }
    for (const int passive : fighter.passives)
        if (Rows<ArenaPassiveList>()[passive])
            hero->AddSpAction(
                SpActionBase::CreateFromArenaPassiveList(*hero, passive, SpActionBase::Origin::Arena));
    PanelUnitTreeInfo::ShowPopup(hero, {}, PanelUnitTreeInfo::UnitInfo::Info, depth);
}
