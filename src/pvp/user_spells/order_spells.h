// What spells of players do to the order in which units take their turns. Each mark works once, and goes with
// the battle's scene.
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

    // For whoever keeps the order.
    static bool TakePauseOrder(const UnitData& unit) {  // it lets this turn pass
        return hasInstance() && instance().m_paused.erase(&unit) > 0;
    }
    static std::optional<std::size_t> TakeSwapOrder(const UnitData& unit) {  // its place from now on
        if (!hasInstance()) return std::nullopt;
        const auto mark = instance().m_places.extract(&unit);
        return mark ? std::optional(mark.mapped()) : std::nullopt;
    }

private:
    std::set<const UnitData*> m_paused;
    std::map<const UnitData*, std::size_t> m_places;
};
