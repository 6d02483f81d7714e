/*
 * Turns the table of enhancement passives into the lines shown for a treasure's place. Combine
 * filters the rows by unlock level, type and tier, then groups them by passive and by a key that
 * the caller's function supplies. AppendInfo feeds the rows of a group into one CombinedData,
 * which tracks the spread of values and rates and the distinct tiles and conditions for its texts.
 * Its name and descriptions look up the recorded row, so they need at least one AppendInfo before.
 */
#include "heroes/treasures/enhance_passives.h"

#include "core/dictionary.h"
#include "core/enums/items.h"
#include "core/rounding.h"
#include "core/texts/localization.h"
#include "data/kinds.h"
#include "data/passive_util.h"
#include "data/skill_util.h"
#include "data/tables/conditions.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/tiles.h"
#include "data/tables/treasures.h"
#include "data/treasure_passives.h"

using Combined = EnhancePassives::Combined;
using CombinedData = TreasureEnhancePassiveCombinedData;

// ---- Combining similar effects

void CombinedData::Range::Add(int value) {
    // 0 marks a bound without a value, so adding 0 changes nothing. Adding 5, 0 and 3 leaves min 3
    // and max 5, which Text writes as "3~5", or as "5" with maxOnly.
    if (value == 0) return;
    min = min == 0 ? value : std::min(min, value);
    max = std::max(max, value);
}
std::string CombinedData::Range::Text(bool maxOnly) const {
    if (max == 0) return {};
    return min == max || maxOnly ? std::to_string(max) : Format("{0}~{1}", min, max);
}

const PassiveList& CombinedData::passiveList() const {
    return *Rows<PassiveList>()[Rows<TreasureEnhancePassive>()[m_treasureEnhancePassiveId]->passiveListId];
}

void CombinedData::AppendInfo(const PassiveList& list, const TreasureEnhancePassive& enhancePassive) {
    // The test for 0 has to come first, as passiveList() has no recorded row to look up until
    // then. A later row takes over if its rate or its value is higher than the recorded one's.
    if (m_treasureEnhancePassiveId == 0 || passiveList().triggerRateValue < list.triggerRateValue ||
        passiveList().val < list.val)
        m_treasureEnhancePassiveId = enhancePassive.id;
    m_value.Add(list.val);
    m_rate.Add(list.triggerRateValue);
    // Keeps distinct values in the order of arrival. The -1 for a missing condition is dropped
    // here by the test for values above 0.
    const auto add = [](std::vector<int>& values, int value) {
        if (value > 0 && std::ranges::count(values, value) == 0) values.push_back(value);
    };
    add(m_tile, Rows<Passive>()[list.passive]->triggerTileValue);
    add(m_condition1, list.conditionVal.Get(0, -1));
    add(m_condition2, list.conditionVal.Get(1, -1));
}

Text CombinedData::GetName() const {
    return Util::GetPassiveName(Rows<Passive>()[passiveList().passive], passiveList().val);
}

// Lists the names; with several of them it adds that only one takes effect.
template <class NameOf>
static std::string Names(const std::vector<int>& values, const char* color, const NameOf& nameOf) {
    std::string names;
    for (const int value : values) names += (names.empty() ? "" : ", ") + Localization::Get(nameOf(value));
    if (values.size() > 1) names += Format(" {0} 1", Localization::Get("중"));
    return names.empty() || !*color ? names : color + names + "[-]";
}

LocalizedText CombinedData::Describe(bool maxOnly, bool shortDesc) const {
    constexpr int skillPower = Ids::partOfSkillPower;
    const Passive& passive = *Rows<Passive>()[passiveList().passive];
    std::string value = m_value.Text(maxOnly);
    // For skill power the value is a percentage of the attack skill power range. With a range of
    // 200 to 300 and values from 10 to 20 the text is "20~60", and maxOnly has no effect on it.
    if (passive.id == skillPower || passive.inheritId == skillPower) {
        const auto [low, high] = SkillUtil::GetAtkSkillPowerRange();
        value = Format("{0}~{1}", CeilToInt(low * m_value.min * 0.01), CeilToInt(high * m_value.max * 0.01));
    }
    const auto tileName = [](int id) {
        const Tile* const tile = Rows<Tile>()[id];
        return tile ? tile->name : Text();
    };
    const auto conditionName = [](int id) {
        const Condition* const condition = Rows<Condition>()[id + firstConditionId];
        return condition ? condition->name : Text();
    };
    return {shortDesc ? passive.shortestDesc : Util::GetPassiveDesc(&passive, passiveList().val),
            value,
            Names(m_tile, "", tileName),
            m_rate.Text(maxOnly),
            Names(m_condition1, "[1DDB16]", conditionName),
            Names(m_condition2, "[FF0000]", conditionName)};
}

// ---- The effects of a treasure

using KeyOf = int(const PassiveList& list, const Passive& passive);

static int CheckCriterion(const Passive& passive) {
    if (passive.groupingCriterion < 0 || passive.groupingCriterion > 4)
        throw std::runtime_error(Format("Invalid grouping criterion {0} for passive [{1}]",
                                        passive.groupingCriterion, passive.id));
    return passive.groupingCriterion;
}
// Effects with the same key are combined into one line; those with a key below 0 are left out.
static int KeyToList(const PassiveList& list, const Passive& passive) {
    switch (CheckCriterion(passive)) {
        case 0:
            return 0;
        case 1:
            return passive.triggerTileValue;
        case 2:
            return list.triggerRateValue;
        default:
            // Criterion 3 reads condition 0 and criterion 4 condition 1. A row without that
            // condition gets -1, and Combine skips it.
            return list.conditionVal.Get(static_cast<std::size_t>(passive.groupingCriterion) - 3, -1);
    }
}
static int KeyToSelect(const PassiveList& list, const Passive& passive) {
    const int conditions = static_cast<int>(list.conditionVal.size());
    // Rows grouped by rate are split by their last condition instead when they have two or more,
    // so different rates for that condition share one line.
    return CheckCriterion(passive) == 2 && conditions >= 2 ? list.conditionVal[conditions - 1]
                                                           : KeyToList(list, passive);
}

static Combined Combine(const Item& treasure, int enhanceType, int place, KeyOf* keyOf) {
    Dictionary<int, Dictionary<int, std::shared_ptr<CombinedData>>> groups;
    const int level = Util::GetTreasurePassiveUnlockLevel(place);
    for (const TreasureEnhancePassive& row : Rows<TreasureEnhancePassive>()) {
        // Rows for lower tiers stay in: a tier 5 treasure takes rows up to tier 5.
        if (row.enhanceLv != level || row.enhanceType != enhanceType || row.itemTier > treasure.tier)
            continue;
        const PassiveList* const list = Rows<PassiveList>()[row.passiveListId];
        const Passive* const passive = list ? Rows<Passive>()[list->passive] : nullptr;
        const int key = passive ? keyOf(*list, *passive) : -1;
        if (key < 0) continue;
        auto& line = groups[passive->id][key];
        if (!line) line = std::make_shared<CombinedData>();
        line->AppendInfo(*list, row);
    }
    Combined lines;
    for (const auto& [passive, group] : groups)
        for (const auto& [key, line] : group) lines.push_back(line);
    return lines;
}

Combined EnhancePassives::GetPossible(const Item& treasure, int place) {
    return Combine(treasure, treasure.enhanceType, place, KeyToList);
}
Combined EnhancePassives::GetSelectable(const Item& treasure, int place) {
    using EnumData::EnhanceType;
    // All weapon types choose from the Hybrid rows; the test relies on the weapon types being
    // consecutive in the enum.
    const bool isWeapon = treasure.enhanceType >= ToInt(EnhanceType::Melee) &&
                          treasure.enhanceType <= ToInt(EnhanceType::Hybrid);
    const Combined all =
        Combine(treasure, isWeapon ? ToInt(EnhanceType::Hybrid) : treasure.enhanceType, place, KeyToSelect);
    Combined best;
    for (const auto& line : all) {
        const PassiveList& own = line->passiveList();
        // A line has to be beaten in both rate and value to drop out. 10% with 5 falls to 15% with
        // 8 but stays beside 15% with 5; the strict comparison also keeps a line from beating
        // itself.
        const bool isSurpassed = std::ranges::any_of(all, [&](const auto& other) {
            const PassiveList& list = other->passiveList();
            return list.passive == own.passive && list.triggerRateValue > own.triggerRateValue &&
                   list.val > own.val;
        });
        if (!isSurpassed) best.push_back(line);
    }
    return best;
}
