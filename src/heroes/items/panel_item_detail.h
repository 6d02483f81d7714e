// A card about an item: one of the player's, one of the catalogue, or what a store has of it.
#pragma once

#include "commerce/store/store_item.h"
#include "core/texts/localized_text.h"
#include "engine/objects/object.h"

class PanelItemDetail : public engine::Component {
public:
    // None keeps the item, and forgets whose it was.
    void UpdateUserItemDetail(std::shared_ptr<UserItem> userItem);
    void UpdateItemDetail(const Item* item);
    void UpdateStoreItemDetail(const StoreItem& entry);

private:
    void UpdateUI() const;
    LocalizedText GetCount() const;

    std::shared_ptr<UserItem> m_userItem;
    const Item* m_item = nullptr;
    std::optional<int> m_stock;  // of a store; -1: as much as anybody wants
};

// The same in rows, one below the other, as tooltips have them, with a way to where it can be got.
class PanelItemInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetItemData(const Item* item);
    const Item* itemData() const { return m_itemData; }

private:
    void ShowObtainInfo();

    const Item* m_itemData = nullptr;
};
