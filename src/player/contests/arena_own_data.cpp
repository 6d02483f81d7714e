/*
 * Mirrors the heroes and treasures of the arena run as ordinary units and items of a separate
 * user, registered under ARENA_UID. The run's own lists stay with the player's data, so most
 * methods translate between the serials there and those here. Heroes are matched by unit id when
 * they are upserted, and by serial afterwards.
 */
#include "player/contests/arena_own_data.h"

#include "core/battle/scene_data_pipe.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/unit_in_battle.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"

// These values are copied once; later changes to the player's info don't reach this object.
ArenaOwnData::ArenaOwnData() : NPCData(ARENA_UID) {
    const UserInfo& player = *Mine().info;
    info->nationName = player.nationName;
    info->kingUnit = player.kingUnit;
    info->FaceUnitID = player.FaceUnitID;
    info->SkinItemID = player.SkinItemID;
}
ArenaOwnData& ArenaOwnData::instance() {
    UserDataSet& players = UserDataSet::instance();
    if (auto* const held = dynamic_cast<ArenaOwnData*>(players.GetUserData(ARENA_UID))) return *held;
    const auto made = std::make_shared<ArenaOwnData>();
    players.Register(*made);
    return *made;
}
bool ArenaOwnData::hasInstance() {
    return UserDataSet::HasInstance() && UserDataSet::instance().GetUserData(ARENA_UID);
}

// Brings the hero in line with arenaUnit and can be called repeatedly: a hero with this unit id is
// reused, otherwise one is added. Equipment and arena passives are then replaced.
std::uint64_t ArenaOwnData::UpsertUserUnit(const UserArenaUnit& arenaUnit) {
    const MyUserData& mine = Mine();
    UserUnits::Pointer unit = units->GetUserUnitFromID(arenaUnit.unitId);
    if (!unit) {
        // A new hero wears the skin of the player's own hero with the same id, or 0 if the player
        // has none.
        const auto& own = mine.units->GetUserUnitFromID(arenaUnit.unitId);
        unit = (*units)[UserDataUtil::AddNewUserUnit(*units, ARENA_UID, arenaUnit.unitId, "", 1, 1,
                                                     own ? own->skinItemId : 0)];
    }
    const auto equip = [&](UserUnit::EquipSlot slot, std::uint64_t treasureSrl) {
        unit->SetEquippedTreasure(slot, mine.userArenaTreasures->Srl2ItemSrl(treasureSrl));
    };
    equip(UserUnit::EquipSlot::WeaponTreasure, arenaUnit.weapon);
    equip(UserUnit::EquipSlot::ArmorTreasure, arenaUnit.armor);
    equip(UserUnit::EquipSlot::KitTreasure, arenaUnit.kit);

    constexpr auto origin = SpActionBase::Origin::Arena;
    // Removing the earlier arena actions first keeps passives from piling up when the hero is
    // updated again.
    unit->RemoveSpAction(origin);
    for (const std::uint64_t passiveSrl : arenaUnit.passives)
        if (const auto& passive = (*mine.userArenaPassives)[passiveSrl])
            if (auto made = SpActionBase::CreateFromArenaPassiveList(*unit, passive->passiveId, origin))
                unit->AddSpAction(std::move(made));
    // Raised last, so that listeners find the equipment and passives already in place.
    unit->deserializeCallback.Raise();
    return unit->srl;
}

std::uint64_t ArenaOwnData::UpsertUserItemTreasure(int itemId) {
    return UserDataUtil::MakeNewEquipable(*items, itemId, 1);
}
void ArenaOwnData::RemoveUserItemTreasure(std::uint64_t itemSrl) {
    if (const auto& item = (*items)[itemSrl]) item->count = 0;  // for others who still hold the item
    items->Remove(itemSrl);
}

// Besides listing the heroes, each call sets persist on those it returns: true in arena mode,
// false otherwise. Deleted entries and those without a matching unit are left out and keep their
// flag.
UserUnits::List ArenaOwnData::GetUserUnits() const {
    const bool isArena = TheBattle().isArenaMode();
    const UserArenaUnits& arenaUnits = *Mine().userArenaUnits;
    UserUnits::List heroes;
    for (const auto& arenaUnit : arenaUnits) {
        const auto& unit = (*units)[arenaUnits.Srl2UnitSrl(arenaUnit->srl)];
        if (arenaUnit->deleted || !unit) continue;
        unit->persist = isArena;
        heroes.push_back(unit);
    }
    return heroes;
}
std::uint64_t ArenaOwnData::GetUnitEquippedSrl(std::uint64_t itemSrl) const {
    const UserUnit* const wearer = units->WearerOf(itemSrl);
    // The wearer is found by its serial in this object, which is then translated back to the arena
    // run's serial.
    return wearer ? Mine().userArenaUnits->UnitSrl2Srl(wearer->srl) : 0;
}
std::vector<std::uint64_t> ArenaOwnData::GetInventoryItems(EnumData::ItemSlotType slotType,
                                                           const UserUnit* userUnit,
                                                           bool exceptEquipped) const {
    const UserArenaTreasures& treasures = *Mine().userArenaTreasures;
    std::vector<std::uint64_t> srls = UserData::GetInventoryItems(slotType, userUnit, exceptEquipped);
    // The base class picks by slot and equipment; this drops items whose treasure is gone or
    // deleted, or doesn't suit the hero. Without a hero the treasure is asked about id 0.
    std::erase_if(srls, [&](std::uint64_t itemSrl) {
        const auto& treasure = treasures[treasures.ItemSrl2Srl(itemSrl)];
        return !treasure || treasure->deleted || !treasure->IsFor(userUnit ? userUnit->id : 0);
    });
    return srls;
}

void ArenaOwnData::Serialize(JsonWriter& writer) const {
    const UserArenaUnits& arenaUnits = *Mine().userArenaUnits;
    writer.BeginObject();
    writer.Key("arenaUnits");
    writer.BeginArray();
    for (const auto& unit : *units) {
        // Clones, units without a data row and units of another side are not reported. For the
        // rest the arena entry is written, not the unit itself.
        if (unit->isClone || !unit->unitData || unit->unitData->unitSide() != Zorvik::UnitSide::OWN) continue;
        if (const auto& arenaUnit = arenaUnits.GetArenaUnit(unit.get())) writer.Write(*arenaUnit);
    }
    writer.EndArray();
    writer.EndObject();
}
