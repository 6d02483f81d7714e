/*
 * Works out how much of a rune passive's value a hero gets and puts it into text. StatFor picks
 * the hero's stat and its threshold, GetRunePassiveFixValue scales the value by them, and the two
 * descriptions show the full value beside the scaled one. The remaining functions map names,
 * materials and server errors to what screens show.
 */
#include "player/goods/rune_util.h"

#include "core/client_const.h"
#include "data/passive_util.h"
#include "data/tables/passives.h"
#include "player/units/user_unit.h"

using EnumData::PassiveBaseStat;

std::string RuneUtil::GetRuneNameWithPrefix(std::string_view name, std::string_view prefix) {
    // The arguments go in the order prefix, name, the reverse of most callers' reading, because
    // the text numbers them so; a translation can place {0} and {1} as its language needs.
    return LocalizedText("접두사는{0} 보패이름은{1} 순서대로 해주세요", prefix, name).Build();
}

// The hero's stat that a rune's passive goes by, and the stat with which the passive has its whole value.
struct BaseStat {
    // GetRunePassiveFixValue divides by enough, so the constants behind it must not be 0.
    int stat, enough;
};
static std::optional<BaseStat> StatFor(const Passive& passive, const UserUnit& unit) {
    switch (PassiveBaseStat{passive.mainBaseStat}) {
        case PassiveBaseStat::STR:
            return {{unit.str(), ClientConst::maxStrForRune}};
        case PassiveBaseStat::CHA:
            return {{unit.cha(), ClientConst::maxChaForRune}};
        case PassiveBaseStat::WIS:
            return {{unit.wis(), ClientConst::maxWisForRune}};
        case PassiveBaseStat::DEX:
            return {{unit.dex(), ClientConst::maxDexForRune}};
        case PassiveBaseStat::LUCK:
            return {{unit.luck(), ClientConst::maxLuckForRune}};
        default:
            // No stat means that the passive doesn't depend on the hero, and its value is left
            // whole.
            return std::nullopt;
    }
}

namespace Util {

float GetRunePassiveFixValue(const UserUnit& unit, const Passive& passive, int passiveValue) {
    const auto value = static_cast<float>(passiveValue);
    const auto base = StatFor(passive, unit);
    if (!base) return value;
    // The stat is capped, so a surplus adds nothing. With a value of 200 and a threshold of 100, a
    // stat of 60 gives 120, and a stat of 150 gives 200. Dividing as float keeps the fraction.
    return value / static_cast<float>(base->enough) * static_cast<float>(std::min(base->stat, base->enough));
}

std::string GetRunePassiveShortDesc(const UserUnit& unit, const Passive& passive, int passiveValue,
                                    int level) {
    // At least 1, so that a divisorVal of 0 can't cause a division by zero.
    const auto divisor = static_cast<float>(std::max(1, passive.divisorVal));
    // The full value comes first, then the hero's share in color. A value of 200 with a divisor of
    // 10 and a share of 120 reads 0~20(12).
    const std::string range =
        Format("0~{0:#0.##}([19FF18]{1:#0.##}[-])", static_cast<float>(passiveValue) / divisor,
               GetRunePassiveFixValue(unit, passive, passiveValue) / divisor);
    return level < 1 ? range : LocalizedText("LV.{0}", level).Build() + " : " + range;
}
LocalizedText GetRunePassiveFullDesc(const UserUnit& unit, int passiveId, int passiveValue) {
    const Passive* const passive = Rows<Passive>()[passiveId];
    if (!passive) return {};
    // The range is passed as the argument of the passive's description, without a level prefix
    // because level defaults to 0.
    return {GetPassiveDesc(passive, passiveValue), GetRunePassiveShortDesc(unit, *passive, passiveValue)};
}

std::string_view GetRuneDecompositionSpriteName(int itemId) {
    switch (itemId) {
        case ClientConst::RaidStuffSoulBD:
            return "icon_soul1_80x80";
        case ClientConst::RaidStuffSoulVB:
            return "icon_soul2_80x80";
        case ClientConst::RaidStuffSoulWT:
            return "icon_soul3_80x80";
        case ClientConst::RaidStuffSoulBT:
            return "icon_soul4_80x80";
        default:
            return "";
    }
}

int GetRuneErrorCode(std::string_view errorType) {
    // The number follows from the place in the list: "disabled" is 3001, "notFoundSlot" 3005 and
    // "itemCount" 3015. New errors belong at the end, or the later numbers shift.
    constexpr int first = 3001, unknown = 3333;
    static constexpr std::string_view errors[] = {
        "disabled",        "notItem",          "notGoods",     "undefinedBoxId", "notFoundSlot",
        "slotIdisZero",    "maxLevel",         "notFoundUnit", "alreadyRune",    "notFoundPDData",
        "alreadyMaxLevel", "targetLevelError", "alreadySetId", "invenCount",     "itemCount"};
    const auto error = std::ranges::find(errors, errorType);
    return error == std::end(errors) ? unknown : first + static_cast<int>(error - errors);
}

}  // namespace Util
