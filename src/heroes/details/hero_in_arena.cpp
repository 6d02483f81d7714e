#include "heroes/details/hero_in_arena.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/arena/arena_util.h"

namespace {

// Heroes have the arena's levels while an object of this class exists.
class AsInArena {
public:
    explicit AsInArena(int unitLevel) {
        Scene().SetBattleMode(EnumData::BattleMode::Arena);
        Scene().defaultUnitCustomLevel = unitLevel;
    }
    ~AsInArena() {
        if (!SceneDataPipe::HasInstance()) return;
        if (Scene().isArenaMode()) {  // else the popup closes because the player has chosen another battle
            Scene().SetBattleMode(m_mode);
            Scene().defaultUnitCustomLevel = m_level;
        }
        // The player's heroes take the arena's level when a reply tells of them meanwhile.
        if (!Scene().isUsingUnitCustomLevel() && MyUserData::hasInstance())
            for (const auto& unit : *Mine().units) unit->ResetCustomLevelMode();
    }
    AsInArena(const AsInArena&) = delete;

private:
    static SceneDataPipe& Scene() { return TheBattle(); }
    const EnumData::BattleMode m_mode = Scene().battleMode();
    const int m_level = Scene().defaultUnitCustomLevel;
};

// In the arena treasures count as fully grown.
int HighestExp(const UserItem* item, int LevelExp::*sum) {
    const Item* const row = item ? Rows<Item>()[item->id] : nullptr;
    const LevelExp* const level = row ? Rows<LevelExp>()[row->maxLv] : nullptr;
    return level ? level->*sum : 0;
}

}  // namespace

void ShowHeroInArena(const ArenaUnitEntry& fighter, int unitLevel, int skinItemId) {
    if (!Rows<Unit>()[fighter.unitId]) return;
    const auto arena = std::make_shared<AsInArena>(unitLevel);
    const auto hero = std::make_shared<UserUnit>(
        UserUnit::Description{.id = fighter.unitId, .jobLevel = 1, .skinItemId = skinItemId});
    ArenaUtil::DictateLevel(*hero, unitLevel);
    using Slot = UserUnit::EquipSlot;
    for (const auto& [itemId, slot, sum] :
         {std::tuple(fighter.weaponId, Slot::WeaponTreasure, &LevelExp::weaponExpSum),
          std::tuple(fighter.armorId, Slot::ArmorTreasure, &LevelExp::armorExpSum),
          std::tuple(fighter.kitId, Slot::KitTreasure, static_cast<int LevelExp::*>(nullptr))}) {
        if (itemId < 1) continue;
        auto item = UserItem::MakeBaseEquipableItem(0, itemId, 0);
        if (sum) item = UserItem::MakeBaseEquipableItem(0, itemId, HighestExp(item.get(), sum));
        hero->SetEquipment(std::move(item), slot);
    }
    for (const int passive : fighter.passives)
        if (Rows<ArenaPassiveList>()[passive])
            hero->AddSpAction(
                SpActionBase::CreateFromArenaPassiveList(*hero, passive, SpActionBase::Origin::Arena));
    // The callback keeps `arena` until the popup is destroyed or closed.
    PanelUnitTreeInfo::ShowPopup(hero, [arena] {});
}
