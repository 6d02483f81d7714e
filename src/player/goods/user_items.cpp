/*
 * Keeps the player's inventory in step with the server's replies and answers questions about it.
 * Deserialize compares a reply with the held piles to find the gains, merges it, rebuilds the
 * index by id, tells listeners and finally hands the enhancements to their items. GetItem reads
 * that index, while the counts and the searches by kind walk the records themselves, so these also
 * see items added since the last reply. ConsumeItem lowers a pile, and RevertConsumeItem puts the
 * item back by the serial that it returned.
 */
#include "player/goods/user_items.h"

#include "data/derived.h"
#include "data/tables/items.h"
#include "net/plugin_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/user_options.h"

PLAYER_PART(UserItems)

namespace {

Derived typesOnInventory([] {
    std::unordered_set<int> types;
    for (const ItemLocker& row : Rows<ItemLocker>()) types.insert(row.itemtype);
    return types;
});

}  // namespace

// ---- Replies

void UserItems::Deserialize(const JsonObject& myData) {
    if (!empty()) {  // the items of the first load are no gains
        // Has to come before Merge, which overwrites the held counts that the gains are measured
        // against.
        const auto gained = GetAddedItems(DeltaOf(myData));
        if (!gained.empty()) CommonMissionsDistribution::CheckItem(gained);
    }
    if (const Changes changes = Merge(myData)) {
        // Rebuilt from scratch so that removed items drop out. If several entries share an id, the
        // last one in the order of byKey stays in the index.
        m_id2Items.clear();
        for (const auto& [itemSrl, item] : byKey()) m_id2Items[item->id] = item;
        for (UserItem* const item : changes.added) {
            item->isAdded = true;
            if (m_trackGetItem) PluginManager::TrackGetEquipment(item->srl);
        }
        // Listeners run after the index is complete, so they can call GetItem.
        for (const UserItem* const item : changes.upserted) item->updatedCallback.Raise();
        deserializeCallback.Raise();
    }
    // Stands outside of the block above, so enhancements are read even when Merge changed no item.
    // It follows Merge so that new treasures are found.
    if (UserOptions::instance().treasureEnhanceEnabled) DeserializeEnhances(myData);
}

std::vector<GainedItem> UserItems::GetAddedItems(const JsonObject& delta) const {
    std::vector<GainedItem> gained;
    for (const json::value& row : delta.Array("upserted")) {
        try {
            const JsonObject json(row);
            const UserItem* const held = (*this)[json.Get("srl", std::uint64_t{0})].get();
            // With 3 held, a new amount of 5 is a gain of 2; a new amount of 2 gives -1 and isn't
            // listed. An item not held yet gains its whole amount.
            const int count = json.Get("amount", 0) - (held ? held->count : 0);
            const Item* const item = held ? held->itemInfo : Rows<Item>()[json.Get("item_id", 0)];
            if (item && count > 0) gained.push_back({item, count});
        } catch (const JsonError&) {  // Merge reports the broken row
        }
    }
    return gained;
}

void UserItems::DeserializeEnhances(const JsonObject& myData) {
    for (const json::value& row : myData.Object("treasureEnhances").Array("upserted")) {
        engine::Guard("treasureEnhances", [&] {
            const JsonObject json(row);
            if (const Pointer& item = (*this)[json.Get("item_srl", std::uint64_t{0})])
                item->DeserailizeEnhance(json);
        });
    }
}

void UserItems::TurnOffUpsertedMark() {
    ClearIsAdded();
    m_trackGetItem = true;
}

std::uint64_t UserItems::NextSerial() const {
    // The counter moves before the test, so two calls give different serials even if the first
    // item was never added, and the starting 0, which ConsumeItem returns for none, isn't handed
    // out. The counter is static: inventories share it.
    do ++ms_srl;
    while (byKey().ContainsKey(ms_srl));
    return ms_srl;
}

// ---- Items by id

const UserItems::Pointer& UserItems::GetItem(int itemId) const {
    // The function returns a reference, so the empty result needs an object that outlives the
    // call.
    static const Pointer none;
    const auto item = m_id2Items.find(itemId);
    return item == m_id2Items.end() ? none : item->second;
}
int UserItems::GetItemCount(int itemId) const {
    int count = 0;
    for (const Pointer& item : *this)
        if (item->id == itemId) count += item->count;
    return count;
}
int UserItems::GetItemCountNotEquipped(int itemId) const {
    int count = 0;
    for (const Pointer& item : *this)
        if (item->id == itemId && !item->IsEquipped()) count += item->count;
    return count;
}
UserItems::Pointer UserItems::GetItemNotEquipped(int itemId) const {
    // Entries with a count of 0 can remain after ConsumeItem, hence the test of the count.
    for (const auto& [itemSrl, item] : byKey())
        if (item->id == itemId && item->count > 0 && !item->IsEquipped()) return item;
    return nullptr;
}
std::vector<std::uint64_t> UserItems::GetNotEquippedEquipmentSrls(int itemId) const {
    std::vector<std::uint64_t> srls;
    for (const Pointer& item : *this)
        if (item->id == itemId && !item->IsEquipped()) srls.push_back(item->srl);
    return srls;
}

// ---- Items by kind

UserItems::List UserItems::GetItemWithType(EnumData::ItemType itemType) const {
    return Where([=](const UserItem& item) { return item.itemInfo->itemType == ToInt(itemType); });
}
UserItems::List UserItems::GetItemWithTreasureType(EnumData::TreasureType treasureType, int tier,
                                                   int enhanceLevel) const {
    // The tier must match exactly, while the enhancement is a minimum. It is the level that counts
    // under a fair rule, not the stored one.
    return Where([=](const UserItem& item) {
        return item.itemInfo->tresureType == ToInt(treasureType) && item.itemInfo->tier == tier &&
               item.EnhanceLevel() >= enhanceLevel;
    });
}
static auto IsWithPassive(EnumData::ItemType itemType, int passive) {
    return [=](const UserItem& item) {
        return item.itemInfo->itemType == ToInt(itemType) && item.itemInfo->passive.Contains(passive);
    };
}
UserItems::List UserItems::GetItemWithItemTypeAndPassiveId(EnumData::ItemType itemType, int passive) const {
    return Where(IsWithPassive(itemType, passive));
}
bool UserItems::HasItemWithItemTypeAndPassiveId(EnumData::ItemType itemType, int passive) const {
    return Any(IsWithPassive(itemType, passive));
}

// ---- Items that battles use up

static bool IsConsumable(const UserItem& item) {
    return item.count > 0 && item.itemInfo->slot == ToInt(EnumData::ItemSlotType::CONSUMABLE);
}
UserItems::List UserItems::GetConsumables() const {
    List items;
    for (const auto& [itemSrl, item] : byKey())
        if (IsConsumable(*item)) items.push_back(item);
    return items;
}
bool UserItems::HasConsumables() const { return Any(IsConsumable); }

std::uint64_t UserItems::ConsumeItem(int itemId) {
    for (const auto& [itemSrl, item] : byKey()) {
        if (item->id != itemId) continue;
        if (item->count < 1) return 0;
        // The entry stays even at 0, so that RevertConsumeItem can find it by the returned serial.
        --item->count;
        return itemSrl;
    }
    return 0;
}
void UserItems::RevertConsumeItem(std::uint64_t srl) {
    const Pointer& item = (*this)[srl];
    // A count of 0 is accepted, because using up the last one leaves just that; an unknown serial
    // or a negative count throws.
    if (!item || item->count < 0) throw std::runtime_error("Error in Item quantity. Quantity is 0 or less.");
    ++item->count;
}

// ---- New items

void UserItems::ClearIsAdded() {
    for (const Pointer& item : *this) item->isAdded = false;
}
UserItems::List UserItems::GetAddedItemsOnInventory() const {
    return Where([](const UserItem& item) {
        return item.isAdded && item.count > 0 && typesOnInventory->contains(item.itemInfo->itemType);
    });
}

std::string_view Util::GetInventorySortingLabel(EnumData::InvenItemSortType type) {
    if (type == EnumData::InvenItemSortType::TYPE) return "종류 별";
    if (type == EnumData::InvenItemSortType::NAME) return "이름 별";
    throw std::invalid_argument("처리되지 않은 정렬타입");
}
Util::ItemComparison Util::GetInvenItemSortingFunc(EnumData::InvenItemSortType type, bool descending) {
    using namespace CompareFunc;
    // The conversion to ItemComparison gives both branches of the conditional one type.
    if (type == EnumData::InvenItemSortType::TYPE)
        return descending ? ItemComparison(Descending(ByUserItemType)) : ByUserItemType;
    if (type == EnumData::InvenItemSortType::NAME)
        return descending ? ItemComparison(Descending(ByUserItemName)) : ByUserItemName;
    throw std::invalid_argument("처리되지 않은 정렬타입");
}

bool Util::HasStickerSet(int stickerSetId) {
    const auto bringsIt = [=](const Item& item) {
        return item.itemType == ToInt(EnumData::ItemType::EMOTICON) && item.stickerId == stickerSetId;
    };
    // The same test runs on the held items and then on the whole table. A held entry counts even
    // when its amount is 0.
    return Mine().items->First([&](const UserItem& item) { return bringsIt(*item.itemInfo); }) ||
           !Rows<Item>().First(bringsIt);
}
