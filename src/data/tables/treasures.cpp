/*
 * Finds enhancement rows through a map keyed by tier, type and level, and scans the table for the
 * highest level.
 */
#include "data/tables/treasures.h"

#include "data/derived.h"

const TreasureEnhance* PermanentDataUtil::GetTreasureEnhanceData(int tier, int enhanceType,
                                                                 int enhanceLevel) {
    using Key = std::tuple<int, int, int>;
    static Derived rows([] {
        std::map<Key, const TreasureEnhance*> result;
        for (const TreasureEnhance& row : Rows<TreasureEnhance>())
            result.try_emplace(Key(row.itemTier, row.enhanceType, row.enhanceLv), &row);
        return result;
    });
    const auto row = rows->find(Key(tier, enhanceType, enhanceLevel));
    return row == rows->end() ? nullptr : row->second;
}

int PermanentDataUtil::MaxTreasureEnhanceLevel() {
    // Remains the result for an empty table.
    int highest = 0;
    for (const TreasureEnhance& row : Rows<TreasureEnhance>()) highest = std::max(highest, row.enhanceLv);
    return highest;
}
