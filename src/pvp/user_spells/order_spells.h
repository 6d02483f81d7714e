// Changes that players' spells make to the order of turns. Each change works once, and is forgotten with the
// battle's scene.
#pragma once

#include <map>
#include <optional>
#include <set>

#include "core/singleton.h"

class UnitData;

class OrderSpells : public SceneSingleton<OrderSpells> {
public:
    void Pause(const UnitData& unit) { m_paused.insert(&unit); }
    void Move(const UnitData& unit, std::size_t place) { m_places[&unit] = place; }

    // For the code that computes the order of turns: each change is removed when it is taken.
    static bool TakePauseOrder(const UnitData& unit) {  // the unit misses this turn
        return hasInstance() && instance().m_paused.erase(&unit) > 0;
    }
    static std::optional<std::size_t> TakeSwapOrder(const UnitData& unit) {  // the unit's new place
        if (!hasInstance()) return std::nullopt;
        const auto mark = instance().m_places.extract(&unit);
        return mark ? std::optional(mark.mapped()) : std::nullopt;
    }

private:
    std::set<const UnitData*> m_paused;
    std::map<const UnitData*, std::size_t> m_places;
};
