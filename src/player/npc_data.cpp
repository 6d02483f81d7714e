/*
 * Gives NPC data its uid and looks up the four fixed NPC entries, ids 1 to 4, in the UserDataSet.
 */
#include "player/npc_data.h"

#include "player/user_data_set.h"

NPCData::NPCData(std::uint64_t uid) { info->uid = uid; }

NPCData* OwnAllyData::instance() { return UserDataSet::instance().GetNpcData(1); }
NPCData* EnemyData::instance() { return UserDataSet::instance().GetNpcData(2); }
NPCData* EnemyAllyData::instance() { return UserDataSet::instance().GetNpcData(3); }
NPCData* EventNPCData::instance() { return UserDataSet::instance().GetNpcData(4); }
