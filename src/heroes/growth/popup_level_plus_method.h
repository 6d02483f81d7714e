// Lets the player choose the means of payment: goods, or one of several items.
#pragma once

#include "core/enum.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupLevelPlusMethod : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(IdType, Goods, Item)
    struct ItemData {
        IdType type = IdType::Goods;
        int id = 0;     // a GoodsType or an Items id
        int count = 0;  // how much the player has
        int index = 0;  // free for the caller's use
    };

    static void Describe(engine::ComponentClass& type);
    static PopupLevelPlusMethod* Show(LocalizedText title, const std::vector<ItemData>& choices,
                                      const ItemData& current,
                                      engine::Callback<void(const ItemData&)> onChange);

    void OnTappingOutSide() override { ClosePanel(); }

private:
    void OnChange();

    ItemData m_selected;
    engine::Callback<void(const ItemData&)> m_onChange;
};
