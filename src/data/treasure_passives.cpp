/*
 * Looks up the passives that enhancement gives to treasures, draws one by weight, and puts them
 * into words. The drawn passives come from TreasureEnhancePassive rows, and their name, type and
 * description all go through PassiveListOf. The growing one comes from TreasureEnhance rows by
 * tier, type and level, and both questions about it go through GrowingPassive. These two helpers
 * turn a missing row into 0 or null, which their callers test before going on.
 */
#include "data/treasure_passives.h"

#include "core/battle/random_generater.h"
#include "core/client_const.h"
#include "data/passive_util.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "engine/log.h"

namespace {

// The PassiveLists id of a TreasureEnhancePassives row; 0 for none.
int PassiveListOf(int passiveTriggerId) {
    const TreasureEnhancePassive* const row = Rows<TreasureEnhancePassive>()[passiveTriggerId];
    if (!row) engine::LogWarning(Format("Can't find reinforce passive {0}", passiveTriggerId));
    return row ? row->passiveListId : 0;
}

const PassiveList* GrowingPassive(int itemTier, int enhanceType, int level) {
    const TreasureEnhance* const row =
        PermanentDataUtil::GetTreasureEnhanceData(itemTier, enhanceType, level);
    return row ? Rows<PassiveList>()[row->growPassiveListId] : nullptr;
}

}  // namespace

int Util::GetTreasurePassiveUnlockLevel(int index) {
    // Any index but 0 and 1 is answered here, so that the array is not read beyond those two
    // places.
    return index == 0 || index == 1 ? ClientConst::treasureEnhancePassiveUnlockLevel[index] : 0;
}

Text Util::GetTreasureEnhancePassiveName(int passiveTriggerId) {
    const int list = PassiveListOf(passiveTriggerId);
    return list ? GetPassiveNameByList(list) : Text();
}
std::string_view Util::GetTreasureEnhancePassiveType(int passiveTriggerId) {
    const int list = PassiveListOf(passiveTriggerId);
    return list ? GetPassiveType(list) : std::string_view();
}
LocalizedText Util::GetTreasureEnhancePassiveDesc(int passiveTriggerId, bool useShortDesc) {
    const int list = PassiveListOf(passiveTriggerId);
    return list ? GetPassiveDescByList(list, useShortDesc) : LocalizedText();
}

const TreasureEnhancePassive* Util::GetRandomTreasureEnhancePassive(int tier, int enhanceType,
                                                                    int unlockLevel, int ignore) {
    const auto candidates = Rows<TreasureEnhancePassive>().Where([&](const TreasureEnhancePassive& row) {
        return row.id != ignore && row.itemTier == tier && row.enhanceType == enhanceType &&
               row.enhanceLv == unlockLevel && row.rate > 0;
    });
    if (candidates.empty()) return nullptr;
    std::vector<int> rates;
    // The weights are gathered in the order of the candidates, since Pick gets them as two
    // parallel lists.
    for (const TreasureEnhancePassive* const row : candidates) rates.push_back(row->rate);
    return RandomGenerater::Pick(candidates, rates);
}

LocalizedText Util::GetTreasureGrowPassiveDeltaString(int itemTier, int enhanceType, int curLevel,
                                                      int changedLevel) {
    const PassiveList* const now = GrowingPassive(itemTier, enhanceType, curLevel);
    const PassiveList* const then = GrowingPassive(itemTier, enhanceType, changedLevel);
    // A level without a passive counts as a value of 0, so one missing side still gives a text;
    // only two missing sides or two different passives give none.
    if ((!now && !then) || (now && then && now->passive != then->passive)) return {};
    const Passive* const passive = Rows<Passive>()[(now ? now : then)->passive];
    if (!passive) return {};
    const int before = now ? now->val : 0, after = then ? then->val : 0;
    if (after == 0) return "없음";
    const Text name = GetPassiveName(passive, after);
    if (after == before) return {"{0} {1}[FFFFFFFF](-)", name, after};
    // From 30 to 20 this shows the new value 20 with ▼10; from no passive to 5 it shows 5 with ▲5.
    return after < before ? LocalizedText("{0} {1}[0075FFFF](▼{2})", name, after, before - after)
                          : LocalizedText("{0} {1}[D60000FF](▲{2})", name, after, after - before);
}

int Util::GetTreasureNextGrowLevel(int itemTier, int enhanceType, int level) {
    const PassiveList* const now = GrowingPassive(itemTier, enhanceType, level);
    // Rows are compared by address, so another PassiveList row counts as a change. Levels without
    // a passive are passed over, and from the highest level on the loop doesn't run and the answer
    // is 0.
    for (int next = level + 1; next <= ClientConst::maxTreasureEnhanceLevel; ++next)
        if (const PassiveList* const then = GrowingPassive(itemTier, enhanceType, next); then && then != now)
            return next;
    return 0;
}
