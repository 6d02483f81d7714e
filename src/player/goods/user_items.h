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
    // Items that were there at login aren't new. From this call on, new equipment is reported to the
    // statistics.
    void TurnOffUpsertedMark();

    // A free serial for an item that the server doesn't know.
    std::uint64_t NextSerial() const;

    // ---- Items by id. GetItem and HasItemByItemId only know the items of the last reply, not those added
    // here since.

    const Pointer& GetItem(int itemId) const;
    bool HasItemByItemId(int itemId) const { return GetItem(itemId) != nullptr; }
    bool HasConsumable(int itemId) const { return HasItemByItemId(itemId) && GetItem(itemId)->count > 0; }
    int GetItemCount(int itemId) const;  // the sum of all piles
    int GetItemCountNotEquipped(int itemId) const;
    Pointer GetItemNotEquipped(int itemId) const;
    std::vector<std::uint64_t> GetNotEquippedEquipmentSrls(int itemId) const;
    bool isEquip(std::uint64_t itemSrl) const {
        const Pointer& item = (*this)[itemSrl];
        return item && item->IsEquipped();
    }

    // ---- Items by kind

    List GetItemWithType(EnumData::ItemType itemType) const;
    List GetItemWithTreasureType(EnumData::TreasureType treasureType, int tier, int enhanceLevel = 0) const;
    List GetItemWithItemTypeAndPassiveId(EnumData::ItemType itemType, int passive) const;
    bool HasItemWithItemTypeAndPassiveId(EnumData::ItemType itemType, int passive) const;

    // ---- Items that battles use up

    List GetConsumables() const;
    bool HasConsumables() const;
    // Uses up one item and returns the serial of its pile, for RevertConsumeItem; 0 when there was none.
    std::uint64_t ConsumeItem(int itemId);
    void RevertConsumeItem(std::uint64_t srl);

    // ---- New items

    bool isAdded() const { return Any(&UserItem::isAdded); }
    void ClearIsAdded();
    List GetAddedItemsOnInventory() const;  // only items that the inventory screen shows

private:
    std::vector<struct GainedItem> GetAddedItems(const JsonObject& delta) const;
    void DeserializeEnhances(const JsonObject& myData);

    static inline std::uint64_t ms_srl = 0;
    std::unordered_map<int, Pointer> m_id2Items;
    bool m_trackGetItem = false;
};

namespace Util {

// The label and the order of each way to sort the inventory. Both throw for an unknown type.
std::string_view GetInventorySortingLabel(EnumData::InvenItemSortType type);
using ItemComparison = std::function<int(const UserItem&, const UserItem&)>;
ItemComparison GetInvenItemSortingFunc(EnumData::InvenItemSortType type, bool descending);

// Whether the player can send the stickers of a set. A set that no item unlocks is open to all.
bool HasStickerSet(int stickerSetId);

}  // namespace Util
