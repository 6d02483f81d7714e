/*
 * Works out what growth costs from the LevelExp rows, an item's passives and the silver prices in
 * ClientConst. LevelOf picks the columns for a kind, and InStamps and InItems calculate with its
 * result.
 */
#include "data/growth_price.h"

#include <span>

#include "core/client_const.h"
#include "core/enums/items.h"
#include "core/rounding.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"

using GrowthPrice::Kind;

static int PassiveFor(Kind kind) {
    // The order must follow Kind, whose value is the index.
    constexpr int passives[] = {ClientConst::ExpItemPassiveId, ClientConst::WeaponExpItemPassiveId,
                                ClientConst::ArmorExpItemPassiveId};
    return passives[static_cast<int>(kind)];
}

GrowthPrice::Level GrowthPrice::LevelOf(Kind kind, int level) {
    const LevelExp* const row = Rows<LevelExp>()[level];
    if (!row) return {};
    switch (kind) {
        case Kind::unit:
            return {row->unitExpSum, row->unitNeedEXP, row->unitExpHonor};
        case Kind::weapon:
            return {row->weaponExpSum, row->weaponNeedEXP, row->weaponExpHonor};
        case Kind::armor:
            return {row->armorExpSum, row->armorNeedEXP, row->armorExpHonor};
    }
    return {};
}

int GrowthPrice::InStamps(Kind kind, int level, int exp, int targetLevel) {
    if (targetLevel <= level) return 0;
    const Level now = LevelOf(kind, level);
    // Also catches a level without a row, and prevents a division by zero.
    if (now.needExp <= 0) return impossible;
    // With expSum 100, needExp 50, 10 stamps and exp 120, 30 of 50 are missing, which costs 6
    // stamps.
    int price =
        CeilToInt(static_cast<float>(now.stamps) * static_cast<float>(now.expSum + now.needExp - exp) /
                  static_cast<float>(now.needExp));
    for (int each = level + 1; each < targetLevel; ++each) price += LevelOf(kind, each).stamps;
    return price;
}

bool GrowthPrice::Teaches(Kind kind, const Item& item) {
    return item.itemType == ToInt(EnumData::ItemType::CONSUME_SPACTION) &&
           std::ranges::count(item.passive, PassiveFor(kind)) > 0;
}
int GrowthPrice::InItems(Kind kind, const Item& item, int exp, int targetLevel) {
    // A passive that isn't found gets the place behind the last one.
    const auto place = std::ranges::find(item.passive, PassiveFor(kind)) - item.passive.begin();
    if (place >= std::ssize(item.passiveVal) || item.passiveVal[static_cast<int>(place)] <= 0)
        return impossible;
    constexpr int factor = 3;  // an item gives so many times the passive's value
    // Nothing is missing once exp has reached the target's start. Otherwise 650 missing with a
    // value of 100 takes 650 / 300, rounded up to 3 items.
    const int missing = std::max(LevelOf(kind, targetLevel).expSum - exp, 0);
    return CeilToInt(static_cast<float>(missing) /
                     static_cast<float>(item.passiveVal[static_cast<int>(place)] * factor));
}

static int PriceAt(std::span<const int> prices, int level) {
    // Negative levels take the first price. They are raised to 0 before the cast, which would make
    // them huge. The list must not be empty.
    return prices[std::min(static_cast<std::size_t>(std::max(level, 0)), prices.size() - 1)];
}
int GrowthPrice::OfPromotion(int jobLevel) { return PriceAt(ClientConst::silverByClassUp, jobLevel); }
int GrowthPrice::OfReinforcement(int reinforceLevel) {
    return PriceAt(ClientConst::UNIT_REINFORCE_COST, reinforceLevel);
}
