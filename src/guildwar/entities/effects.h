// The sums of passives and of damage over time, for corps and buildings alike. Each sum is kept until it can
// change, since every frame asks for it.
#pragma once

#include <map>
#include <span>
#include <vector>

#include "core/enums/guild_war.h"

struct GuildWarPassiveList;
struct GuildWarPassiveAttribute;
struct GuildWarPassive;

namespace GuildWar {

// The rows that a passive's id leads to; each may be missing.
struct PassiveRows {
    void Find(int p_passive_list);

    int passiveListId = 0;
    const GuildWarPassiveList* p_passiveList = nullptr;
    const GuildWarPassiveAttribute* p_passiveAttribute = nullptr;
    const GuildWarPassive* p_passive = nullptr;
};

// Damage in ticks: those that the server has dealt already, and those to come. Dates are milliseconds.
struct DamageTicks {
    std::int64_t first = 0, last = 0, next = 0, end = 0, interval = 0;
    static constexpr int most = 1000;

    explicit DamageTicks(const auto& damage)
        : first(damage.first_tick_date()),
          last(damage.last_tick_date()),
          next(damage.next_tick_date()),
          end(damage.end_date()),
          interval(std::int64_t{damage.damage_interval()} * 1000) {}

    // How many of the coming ticks are due by then.
    int CountDue(std::int64_t now) const { return CountUntil(now, next, end); }
    // The date of the next tick after that date; 0: none does.
    std::int64_t NextAfter(std::int64_t now) const;
    // All ticks after one date, up to another.
    int CountBetween(std::int64_t after, std::int64_t until) const;

private:
    int CountUntil(std::int64_t date, std::int64_t from, std::int64_t to) const;
};

// The damage of one tick to a strength of at most `whole`.
std::int64_t DamageOfTick(int damage_type, int damage_power, int whole);

class PassiveEffects {
public:
    // Values by passive: the sum of all that are active, or the highest.
    const std::map<int, int>& Values(const auto& passives, int now) {
        if (IsStale(m_valuesUntil, m_valuesSeen, passives, now)) {
            m_values.clear();
            for (const auto& passive : passives)
                if (IsActive(passive.end_date(), now, m_valuesUntil)) AddValue(passive.rows);
        }
        return m_values;
    }
    // The marks of passives that end, each mark once.
    const std::vector<PassiveMarkerType>& Markers(const auto& passives, int now) {
        if (IsStale(m_markersUntil, m_markersSeen, passives, now)) {
            m_markers.clear();
            for (const auto& passive : passives)
                if (passive.end_date() > now && IsActive(passive.end_date(), now, m_markersUntil))
                    AddMarker(passive.rows);
        }
        return m_markers;
    }
    // The damage that is due by now and stands in no record yet.
    int Damage(const auto& damages, int now, int whole) {
        if (!IsStale(m_damageUntil, m_damageSeen, damages, now)) return m_damage;
        std::int64_t sum = 0;
        for (const auto& damage : damages) {
            const DamageTicks ticks(damage);
            sum += ticks.CountDue(now) * DamageOfTick(damage.damage_type(), damage.damage_power(), whole);
            if (const auto next = ticks.NextAfter(now)) m_damageUntil = std::min(m_damageUntil, next - 1);
        }
        return m_damage = static_cast<int>(std::clamp<std::int64_t>(sum, 0, INT32_MAX));
    }
    // Drops all sums that are kept, after a change that no list tells of.
    void Reset() { m_valuesUntil = m_markersUntil = m_damageUntil = -1; }

private:
    // Whether a sum that is kept is out of date. The new sum then holds without end, until a passive or
    // damage is found that ends it.
    static bool IsStale(std::int64_t& until, int& seen, const auto& list, int now) {
        if (now <= until && seen == list.changes()) return false;
        until = INT64_MAX;
        seen = list.changes();
        return true;
    }
    static bool IsActive(int end, int now, std::int64_t& until) {
        if (end <= 0) return true;
        if (end < now) return false;
        until = std::min<std::int64_t>(until, end);
        return true;
    }
    void AddValue(const PassiveRows& rows);
    void AddMarker(const PassiveRows& rows);

    std::map<int, int> m_values;
    std::vector<PassiveMarkerType> m_markers;
    int m_damage = 0;
    std::int64_t m_valuesUntil = -1, m_markersUntil = -1, m_damageUntil = -1;
    int m_valuesSeen = 0, m_markersSeen = 0, m_damageSeen = 0;
};

}  // namespace GuildWar
