// A product of the cash shop, as the server offers it now.
#pragma once

#include "core/json.h"
#include "engine/log.h"

class CashShopItemInfo {
public:
    void Read(const JsonObject&) { NOT_BUILT("products of the cash shop"); }
    bool IsOnSalesPeriod() const { return true; }
};
