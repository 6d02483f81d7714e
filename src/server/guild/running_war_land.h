// What the sources of RunningWar share: running_war.cpp has the war's course and the computer's part in it,
// running_war_corps.cpp what corps do, running_war_sight.cpp the land and who sees what of it.
#pragma once

#include "data/tables/guild_war.h"
#include "guildwar/entities/rules.h"
#include "server/guild/running_war.h"

namespace GuildWar {

constexpr int impassable = 255, farthestMove = 3;

inline IntVector2 PlaceOf(const auto& record) { return {record.pos_x(), record.pos_y()}; }
inline std::int16_t Short(auto number) { return static_cast<std::int16_t>(number); }
inline void SetPlace(auto& record, IntVector2 at) {
    record.mutate_pos_x(Short(at.x));
    record.mutate_pos_y(Short(at.y));
}

inline const GuildWarBuildingBattleData* BattleDataOf(const Building& building) {
    const GuildWarBuilding* const row = Rows<GuildWarBuilding>()[building.building_id()];
    return row ? Rows<GuildWarBuildingBattleData>()[row->buildingBattleData] : nullptr;
}
inline int MaxHpOf(const Building& building) {
    const auto* const row = BattleDataOf(building);
    return row ? row->hP : 0;
}
// The damage of an attack, by the attacker's and the defender's stats.
inline int DamageOf(int attack, int defence) {
    return std::max(1, 2 * attack * attack / std::max(1, attack + defence));
}

}  // namespace GuildWar
