/*
 * Does the arithmetic behind the kept sums of passives and damage. PassiveRows follows an id
 * through three tables, and AddValue and AddMarker fold the rows it found into the sums.
 * DamageTicks counts ticks by date, so damage can be worked out without a message for each tick.
 */
#include "guildwar/entities/effects.h"

#include "data/tables/guild_war.h"

namespace GuildWar {

void PassiveRows::Find(int p_passive_list) {
    if (p_passive_list == passiveListId) return;
    *this = {.passiveListId = p_passive_list, .p_passiveList = Rows<GuildWarPassiveList>()[p_passive_list]};
    // Each step needs the one before, so a p_passive that is set proves that the other two rows
    // are set as well. AddValue relies on this.
    if (p_passiveList)
        p_passiveAttribute = Rows<GuildWarPassiveAttribute>()[p_passiveList->passiveAttributeId];
    if (p_passiveAttribute) p_passive = Rows<GuildWarPassive>()[p_passiveAttribute->passiveId];
}

int DamageTicks::CountUntil(std::int64_t date, std::int64_t from, std::int64_t to) const {
    const std::int64_t until = std::min(date, to);
    // Both ends count: from 1000 every 5000, the date 12000 gives 11000 / 5000 + 1 = 3 ticks. A
    // start below 1 means no ticks.
    if (from < 1 || until < from) return 0;
    // Also keeps the division below from dividing by zero.
    if (interval <= 0) return most;
    return static_cast<int>(std::min<std::int64_t>((until - from) / interval + 1, most));
}

std::int64_t DamageTicks::NextAfter(std::int64_t now) const {
    if (next < 1) return 0;
    const std::int64_t date = next + CountDue(now) * interval;
    // The date fails the first test when the count has reached its cap or the interval is 0.
    return date > now && date <= end ? date : 0;
}

int DamageTicks::CountBetween(std::int64_t after, std::int64_t until) const {
    const auto count = [&](std::int64_t date) { return CountUntil(date, first, last) + CountDue(date); };
    // A tick on `after` is left out and one on `until` is counted.
    return std::min(most, count(until)) - std::min(most, count(after));
}

std::int64_t DamageOfTick(int damage_type, int damage_power, int whole) {
    if (damage_type == 1) return damage_power;
    // Type 2 is in ten-thousandths: 500 of a whole of 2000 is 100. The product is 64 bits wide so
    // that it cannot overflow.
    return damage_type == 2 ? std::int64_t{whole} * damage_power / 10000 : 0;
}

void PassiveEffects::AddValue(const PassiveRows& rows) {
    if (!rows.p_passive) return;
    int& value = m_values[rows.p_passive->id];
    const int added = rows.p_passiveList->passiveValue;
    // A new entry starts at 0. Values 10 and 30 give 40 when they accumulate, otherwise 30.
    value = rows.p_passiveAttribute->accumulate == 1 ? value + added : std::max(value, added);
}

void PassiveEffects::AddMarker(const PassiveRows& rows) {
    if (!rows.p_passive || rows.p_passive->passiveMarkerType < 1) return;
    const auto marker = static_cast<PassiveMarkerType>(rows.p_passive->passiveMarkerType);
    if (std::ranges::find(m_markers, marker) == m_markers.end()) m_markers.push_back(marker);
}

}  // namespace GuildWar
