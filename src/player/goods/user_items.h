// A player's inventory.
#pragma once

#include "core/enums/items.h"
#include "player/goods/user_item.h"
#include "player/records.h"

class UserItems : public Records<UserItem> {
public:
    using List = std::vector<Pointer>;

    UserItems() : Records("items") {}
    void Deserialize(const JsonObject& myData);
    // What was there at login is nothing new; what comes from now on is told to the statistics too.
    void TurnOffUpsertedMark();

    // Free for an item that the server knows nothing of.
    std::uint64_t NextSerial() const;

    // ---- By item id. The first two go by the last reply, and don't see what was added here since.

    const Pointer& GetItem(int itemId) const;
    bool HasItemByItemId(int itemId) const { return GetItem(itemId) != nullptr; }
    bool HasConsumable(int itemId) const { return HasItemByItemId(itemId) && GetItem(itemId)->count > 0; }
    int GetItemCount(int itemId) const;  // of all piles together
    int GetItemCountNotEquipped(int itemId) const;
    Pointer GetItemNotEquipped(int itemId) const;
    std::vector<std::uint64_t> GetNotEquippedEquipmentSrls(int itemId) const;
    bool isEquip(std::uint64_t itemSrl) const {
        const Pointer& item = (*this)[itemSrl];
        return item && item->IsEquipped();
    }

    // ---- By kind

    List GetItemWithType(EnumData::ItemType itemType) const;
    List GetItemWithTreasureType(EnumData::TreasureType treasureType, int tier, int enhanceLevel = 0) const;
    List GetItemWithItemTypeAndPassiveId(EnumData::ItemType itemType, int passive) const;
    bool HasItemWithItemTypeAndPassiveId(EnumData::ItemType itemType, int passive) const;

    // ---- What battles use up

    List GetConsumables() const;
    bool HasConsumables() const;
    // Uses one up and answers its pile's serial, by which it can be given back. 0: there was none.
    std::uint64_t ConsumeItem(int itemId);
    void RevertConsumeItem(std::uint64_t srl);

    // ---- New items

    bool isAdded() const { return Any(&UserItem::isAdded); }
    void ClearIsAdded();
    List GetAddedItemsOnInventory() const;  // those that the inventory screen shows

private:
    std::vector<struct GainedItem> GetAddedItems(const JsonObject& delta) const;
    void DeserializeEnhances(const JsonObject& myData);

    static inline std::uint64_t ms_srl = 0;
    std::unordered_map<int, Pointer> m_id2Items;
    bool m_trackGetItem = false;
};

namespace Util {

// What the inventory can be sorted by. These throw for anything else.
std::string_view GetInventorySortingLabel(EnumData::InvenItemSortType type);
using ItemComparison = std::function<int(const UserItem&, const UserItem&)>;
ItemComparison GetInvenItemSortingFunc(EnumData::InvenItemSortType type, bool descending);

// Whether the player can send the stickers of a set: one that no item brings is open to all.
bool HasStickerSet(int stickerSetId);

}  // namespace Util
