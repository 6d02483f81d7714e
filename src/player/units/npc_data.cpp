/*
 * Fills an NPC's data with items, heroes and techs, partly copied from another player. A copied
 * hero or treasure is first made anew in this object's own lists and then filled from its source,
 * so it goes by the serial that it gets here. The instance functions at the end each pick one of
 * four places in UserDataSet.
 */
#include "player/units/npc_data.h"

#include "data/tables/items.h"
#include "player/land/user_techs.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"

NPCData::NPCData(std::uint64_t uid) { info->uid = uid; }

std::uint64_t NPCData::AddConsumable(int itemID, int amount) {
    const Item* const row = Rows<Item>()[itemID];
    // An unknown item gives serial 0, while a known one from another slot throws.
    if (!row) return 0;
    if (row->slot != ToInt(EnumData::ItemSlotType::CONSUMABLE))
        throw std::invalid_argument(std::to_string(itemID) + " is not consumable.");
    const std::uint64_t srl = items->NextSerial();
    items->Add(srl, UserItem::MakeNPCConsumableItem(srl, itemID, amount));
    return srl;
}

void NPCData::CopyUnit(const UserData& srcUserData, int unitId) {
    const auto& source = srcUserData.units->GetUserUnitFromID(unitId);
    if (!source) return;
    // DeepCopy needs a unit to write into, so AddUnit makes one first. The treasures are set again
    // afterwards, since the source's serials belong to the source's items.
    const std::uint64_t srl = AddUnit(unitId, source->nickName, source->jobLevel(), source->level());
    UserUnit& copy = *(*units)[srl];
    source->DeepCopy(copy, false);
    using enum UserUnit::EquipSlot;
    for (const auto slot : {WeaponTreasure, ArmorTreasure, KitTreasure}) {
        // A treasure that isn't found gives 0, which leaves the copy's slot empty.
        const std::uint64_t worn = CopyItem(srcUserData, source->EquippedTreasureSrl(slot));
        copy.SetEquippedTreasure(slot, 0);  // the copied treasure may have the serial of its source
        copy.SetEquippedTreasure(slot, worn);
    }
}
std::uint64_t NPCData::CopyItem(const UserData& srcUserData, std::uint64_t itemSrl) {
    const auto& source = (*srcUserData.items)[itemSrl];
    if (!source) return 0;
    const std::uint64_t srl = UserDataUtil::MakeNewEquipable(*items, source->id, source->level());
    if (const auto& copy = (*items)[srl]) source->DeepCopy(*copy);
    return srl;
}
void NPCData::CopyTech(const UserTechs& srcTechs) {
    // Clearing first drops techs that the source doesn't have.
    techs->Clear();
    for (const auto& [techId, tech] : srcTechs.byKey()) techs->Add(techId, tech);
}

NPCData* OwnAllyData::instance() { return UserDataSet::instance().GetNpcData(1); }
NPCData* EnemyData::instance() { return UserDataSet::instance().GetNpcData(2); }
NPCData* EnemyAllyData::instance() { return UserDataSet::instance().GetNpcData(3); }
NPCData* EventNPCData::instance() { return UserDataSet::instance().GetNpcData(4); }
