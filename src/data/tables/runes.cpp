#include "data/tables/runes.h"

#include "core/build.h"
#include "data/permanent_data.h"

bool PermanentDataUtil::isRuneShopValid(int id) {
    const RuneBoxShop* const shop = PermanentData::instance().runeBoxShops[id];
    return shop && Util::OpenedContentByCountryCode(shop->country);
}

Text PermanentDataUtil::GetRuneShopDesc(int id) {
    const RuneBoxShop* const shop = PermanentData::instance().runeBoxShops[id];
    return shop ? shop->perDesc : Text();
}

const Rune* PermanentDataUtil::GetRune(EnumData::RuneType runeType, EnumData::RuneMainStat mainStat,
                                       int minTier) {
    return PermanentData::instance().runes.First([&](const Rune& rune) {
        return rune.type == ToInt(runeType) && rune.mainStat == ToInt(mainStat) && rune.tier == minTier;
    });
}

std::vector<const Rune*> PermanentDataUtil::GetRunes(EnumData::RuneType runeType,
                                                     EnumData::RuneMainStat mainStat, int minTier) {
    return PermanentData::instance().runes.Where([&](const Rune& rune) {
        return rune.type == ToInt(runeType) && rune.mainStat == ToInt(mainStat) && rune.tier >= minTier;
    });
}
