// Counts what a battle field yields, goods or materials. The pictures for each of them stand below it.
#pragma once

#include "ui/widgets/goods/goods_ui.h"

class RewardProgressbarUI : public GoodsUI {
public:
    static void Describe(engine::ComponentClass& type) { GoodsUI::Describe(type); }

    void SetType(EnumData::GoodsType type) override;
    void SetType(EnumData::ItemType type);
};
