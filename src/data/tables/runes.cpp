/*
 * Answers questions about runes and their shop from the data tables: prices, lookups by type and
 * main stat, completed sets and the experience that passes to a replacing rune. Each call reads
 * the tables afresh and keeps no state. Ids without a row give false, an empty text, null or 0.
 */
#include "data/tables/runes.h"

#include "core/build.h"

bool PermanentDataUtil::isRuneShopValid(int id) {
    const RuneBoxShop* const shop = Rows<RuneBoxShop>()[id];
    return shop && Util::OpenedContentByCountryCode(shop->country);
}

Text PermanentDataUtil::GetRuneShopDesc(int id) {
    const RuneBoxShop* const shop = Rows<RuneBoxShop>()[id];
    return shop ? shop->perDesc : Text();
}

int PermanentDataUtil::GetRuneBoxPrice(const RuneBoxShop& box, int count) {
    // 10 boxes cost 10 prices, 11 also cost 10, and 22 cost 20.
    return box.needItemCount * (count - count / 11);
}

const Rune* PermanentDataUtil::GetRune(EnumData::RuneType runeType, EnumData::RuneMainStat mainStat,
                                       int minTier) {
    return Rows<Rune>().First([&](const Rune& rune) {
        return rune.type == ToInt(runeType) && rune.mainStat == ToInt(mainStat) && rune.tier == minTier;
    });
}

std::vector<const Rune*> PermanentDataUtil::GetRunes(EnumData::RuneType runeType,
                                                     EnumData::RuneMainStat mainStat, int minTier) {
    return Rows<Rune>().Where([&](const Rune& rune) {
        return rune.type == ToInt(runeType) && rune.mainStat == ToInt(mainStat) && rune.tier >= minTier;
    });
}

const RuneSet* PermanentDataUtil::GetCompleteRuneSet(std::span<const int> runeIds) {
    const auto hasLike = [&](int type, int mainStat, int tier) {
        return std::ranges::any_of(runeIds, [&](int id) {
            const Rune* const rune = Rows<Rune>()[id];
            return rune && rune->type == type && rune->mainStat == mainStat && rune->tier >= tier;
        });
    };
    const RuneSet* best = nullptr;
    for (const RuneSet& set : Rows<RuneSet>()) {
        // Skips sets that can't beat the best so far; being strict, it keeps the first of equal
        // tiers and passes over sets with a minTier below 1.
        if (set.minTier <= (best ? best->minTier : 0)) continue;
        bool isComplete = true;
        for (int i = 0; i < set.type.size() && isComplete; ++i) {
            const auto at = static_cast<std::size_t>(i);
            isComplete = hasLike(set.type[at], set.mainStat[at], set.minTier);
        }
        if (isComplete) best = &set;
    }
    return best;
}

bool PermanentDataUtil::IsMaxRuneTier(int tier) {
    // Runes not opened for the country don't count, so a higher tier found only among them still
    // leaves this true.
    return std::ranges::all_of(Rows<Rune>(), [=](const Rune& rune) {
        return rune.tier <= tier || !Util::OpenedContentByCountryCode(rune.country);
    });
}

int PermanentDataUtil::GetRuneRestoreRatio(int sourceRuneId, int targetRuneId) {
    const Rune *const source = Rows<Rune>()[sourceRuneId], *const target = Rows<Rune>()[targetRuneId];
    // The ratio row's id is the source rune's tier.
    const RuneChangeRatio* const ratio = source && target ? Rows<RuneChangeRatio>()[source->tier] : nullptr;
    if (!ratio || target->tier < 1 || target->tier > ratio->dstTier.size()) return 0;
    const int percentage = ratio->dstTier[static_cast<std::size_t>(target->tier - 1)];
    // Percent times 10 gives thousandths; a different type halves it, so 80 percent becomes 800 or
    // 400.
    return percentage * (source->type == target->type ? 10 : 5);
}
int PermanentDataUtil::GetRuneRestoreExp(int sourceRuneId, int targetRuneId, int exp) {
    // Widened to 64 bits before multiplying, since exp times the ratio can exceed an int.
    const std::int64_t thousandths = std::int64_t{exp} * GetRuneRestoreRatio(sourceRuneId, targetRuneId);
    // Rounds up: 101 exp at 400 thousandths gives 41, while a ratio of 0 still gives 0.
    return static_cast<int>((thousandths + 999) / 1000);
}
