/*
 * Writes the battle's report from the player's data as it is at that moment, since only srls and
 * ids were collected during the battle. Writing it also saves the local flags, so it isn't free of
 * side effects.
 */
#include "player/contests/user_battle_result.h"

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/scripts.h"
#include "data/tables/story.h"
#include "player/goods/user_items.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"

void UserBattleResult::Serialize(JsonWriter& writer) const {
    const MyUserData& mine = Mine();
    writer.BeginObject();
    mine.units->Serialize(writer);
    writer.Key("items");
    writer.BeginArray();
    for (const std::uint64_t srl : m_items)
        if (const auto& item = (*mine.items)[srl]) writer.Write(*item);
    writer.EndArray();
    writer.Key("saveFlags");
    writer.BeginArray();
    for (const int id : m_saveFlags) {
        const SaveFlag* const row = Rows<SaveFlag>()[id];
        const auto& flag = (*mine.saveflags)[id];
        // Flags of other use types stay out of the report, as do ids without a row or a record.
        if (flag && row && row->useType == ToInt(EnumData::SaveFlagUseType::Server)) writer.Write(*flag);
    }
    writer.EndArray();
    mine.saveflags->SaveLocalSaveFlags();
    // The count starts at 0, so a currentTurn of 4 is reported as 5.
    writer.Write("turn", runningBattle.currentTurn + 1);
    writer.Write("maxTurn", runningBattle.turnLimitation());
    writer.Write("relation", m_relations);
    writer.Write("maxDamage", TheBattle().highestDamage);
    writer.EndObject();
}
