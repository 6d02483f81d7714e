// A card about an item of the game data, in the rows of a tooltip, with a button to the places where it can
// be got.
#pragma once

#include "engine/objects/object.h"

struct Item;

class PanelItemInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetItemData(const Item* item);
    const Item* itemData() const { return m_itemData; }

private:
    void ShowObtainInfo();

    const Item* m_itemData = nullptr;
};
