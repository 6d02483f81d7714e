/*
 * Writes a battle's result as one JSON object, with the relations under their key.
 */
#include "player/user_battle_result.h"

#include "engine/log.h"

void UserBattleResult::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    NOT_BUILT("the report of a battle: units, items, save flags and turns");
    writer.Write("relation", m_relations);
    writer.EndObject();
}
