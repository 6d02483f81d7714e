// A box of the box shop: how the player can pay for it now. A box has several ways to be bought, which are
// columns of its row.
#pragma once

#include "core/date_time.h"
#include "core/enums/items.h"
#include "data/tables/shops.h"

class TreasureBoxItemInfo {
public:
    explicit TreasureBoxItemInfo(const BoxShop& row) : row(&row) {}
    const BoxShop* row;

    enum class PopupMode { Free, TokenOrGoods, Goods, Token, None };
    struct Way {
        PopupMode mode = PopupMode::None;
        int costIdx = -1;  // the column of the row
    };
    // The best way among those after the column `after`.
    Way GetMode(int after = -1) const;

    // Whether the player has enough goods for `count` boxes.
    bool AvailableByGoods(int count, int costIdx) const;
    bool AvailableByToken(int count, int costIdx) const;
    bool AvailableByFree() const { return CanBuyFree() && !IsOnCoolTime(); }
    bool CanBuyFree() const { return row->coolTime > 0; }
    bool CanBuyGoods() const;
    bool CanBuyToken() const;
    EnumData::GoodsType GetCostGoodsType(int costIdx) const {
        return EnumData::GoodsType{row->goodType[costIdx]};
    }

    bool IsOnCoolTime() const;
    TimeSpan GetLastCooltime() const;  // until the box is free again; not below zero
    bool LimitedTimeOffer() const { return !row->startDate.empty() || !row->endDate.empty(); }
    TimeSpan GetLastTermtime() const;  // until the box's sale ends; not below zero
    bool IsOnSale() const;
    // How many boxes the player has opened of those that bring something extra.
    int GetMileage() const;
};
