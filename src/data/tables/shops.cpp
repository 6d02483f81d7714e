/*
 * Tells whether a shop box is on sale; a null box or a period that can't be read counts as not.
 */
#include "data/tables/shops.h"

#include "core/game_time.h"
#include "data/period.h"

bool PermanentDataUtil::IsOnTreasureBox(DateTime now, const BoxShop* pdBoxShop) {
    if (!pdBoxShop) return false;
    const auto sale = ReadPeriod(pdBoxShop->startDate, pdBoxShop->endDate, Util::GetGMTTime);
    return sale && sale->start <= now && now <= sale->end;
}
