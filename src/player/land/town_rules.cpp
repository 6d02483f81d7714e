/*
 * Combines the game's tables with the current player's towns, goods and research to answer
 * questions about prices, plunder and colours. Each function reads the player's data afresh
 * through Mine() and changes nothing. Ids without a row lead to 0, or to the default colour for a
 * town, so callers can't tell a missing row from a real zero.
 */
#include "player/land/town_rules.h"

#include "core/features.h"
#include "core/rounding.h"
#include "data/kinds.h"
#include "data/tables/jobs.h"
#include "data/tables/towns.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

using EnumData::GoodsType;

int TownUtil::GetBuildingLevel(const UserTown* userTown, TownBuildingType buildingType) {
    return userTown ? userTown->GetBuildingLevel(buildingType) : 1;
}

int TownUtil::GetBuildingUpgradeCost(UpgradeCostType costType, int funcId) {
    const TownFunction* const function = Rows<TownFunction>()[funcId];
    if (!function) return 0;
    // The discount from research applies to food, silver and the gold price; the two level
    // requirements are returned as they stand.
    const int discount = Features::Manager::GetValue("거점시설강화(할인)");
    const auto price = [=](int full) { return GetDiscountedPrice(full, discount); };
    const auto inGold = [&](int full, GoodsType type) {
        // The discount comes off before the exchange, and food and silver are exchanged separately
        // because each has its own rate. GOLD is the sum of both results.
        return Util::GetExchangeGold(price(full), Util::ExchangeGoldRate(type));
    };
    switch (costType) {
        case UpgradeCostType::LORDLV:
            return function->needLordLV;
        case UpgradeCostType::CASTLE:
            return function->needCastleLV;
        case UpgradeCostType::FOOD:
            return price(function->needFood);
        case UpgradeCostType::SILVER:
            return price(function->needSilver);
        case UpgradeCostType::GOLD:
            return inGold(function->needSilver, GoodsType::Silver) +
                   inGold(function->needFood, GoodsType::Food);
    }
    return 0;
}

engine::Color TownUtil::GetTownNameColor(int townId) {
    const UserTowns& towns = *Mine().towns;
    const auto& town = towns[townId];
    if (town && town->IsNPCTown())
        return towns.IsBorder(townId) ? engine::Color{0.549f, 0.843f, 1}
                                      : engine::Color{0.596f, 0.596f, 0.596f};
    // The player's own towns, castles that aren't free towns, and unknown towns share the default
    // colour.
    const bool isOthers = town && !town->IsOwnTerritory() && !town->isCastle();
    return isOthers ? engine::Color{0.094f, 0.686f, 1} : engine::Color{};
}

int TownUtil::GetPlunderableAmount(int townId, GoodsType goodsType) {
    if (goodsType != GoodsType::Food && goodsType != GoodsType::Silver) return 0;
    const bool isSilver = goodsType == GoodsType::Silver;
    // The amounts of a found opponent take precedence; the calculation below is used only while
    // the town has no match-up.
    const auto& known = (*Mine().towns)[townId];
    if (const auto opponent = known ? known->matchUp() : nullptr)
        return isSilver ? opponent->plunderSilver : opponent->plunderFood;
    const Town* const town = Rows<Town>()[townId];
    const LevelExp* const level = Rows<LevelExp>()[Mine().info->level()];
    if (!town || !level) return 0;
    const int looting = isSilver ? level->silverLooting : level->foodLooting;
    // The share falls by 50 percent points per grade: with a looting value of 100, grade 2 gives
    // 100 * 200 * 0.01 = 200, and grade 6 gives 0.
    return TruncToInt(static_cast<float>(looting * (300 - 50 * town->grade)) * 0.01f);
}

int TownUtil::GetOwnResourceAmountByPopularityRecoverType(PopularityRecoveryType recoverType) {
    const MyUserData& player = Mine();
    switch (recoverType) {
        case PopularityRecoveryType::Party:
            return player.info->food();
        case PopularityRecoveryType::Mercy:
            return player.info->silver();
        case PopularityRecoveryType::Sweep:
            return player.items->GetItemCount(Ids::royalLetter);
        default:
            return 0;
    }
}
