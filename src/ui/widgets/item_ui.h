// An item's icon: its picture and, for what is counted, how many there are.
#pragma once

#include "engine/callback.h"
#include "engine/object.h"

class ItemUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetItem(int itemID, int amount = 0);
    int itemID() const { return m_itemID; }
    engine::Callback<void(ItemUI&)> OnClickHandler;

private:
    void OnClick() { OnClickHandler(*this); }

    int m_itemID = 0;
};
