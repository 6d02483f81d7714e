#include "data/permanent_data.h"

#include "core/resource_manager.h"
#include "data/row_type.h"
#include "data/tables/ai.h"
#include "data/tables/arena.h"
#include "data/tables/battle_fields.h"
#include "data/tables/battle_formations.h"
#include "data/tables/battle_maps.h"
#include "data/tables/competitions.h"
#include "data/tables/conditions.h"
#include "data/tables/guild_siege.h"
#include "data/tables/guild_war.h"
#include "data/tables/guilds.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/map_objects.h"
#include "data/tables/missions.h"
#include "data/tables/passives.h"
#include "data/tables/raids.h"
#include "data/tables/rankings.h"
#include "data/tables/relations.h"
#include "data/tables/rewards.h"
#include "data/tables/runes.h"
#include "data/tables/seasons.h"
#include "data/tables/shops.h"
#include "data/tables/skills.h"
#include "data/tables/soldiers.h"
#include "data/tables/sounds.h"
#include "data/tables/stickers.h"
#include "data/tables/story.h"
#include "data/tables/texts.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/tiles.h"
#include "data/tables/time_boxes.h"
#include "data/tables/towns.h"
#include "data/tables/treasures.h"
#include "data/tables/tutorials.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"

PermanentData::PermanentData() = default;
PermanentData::~PermanentData() = default;

PermanentData& PermanentData::instance() {
    static PermanentData data;
    return data;
}

void PermanentData::Reload(const ReadAsset& readAsset) {
    for (TableBase* table : m_loadOrder) table->Load(readAsset("PermanentData/" + table->name() + ".asset"));
}

void PermanentData::Reload() {
    Reload(
        [](const std::string& path) { return ResourceManager::instance().LoadResource<std::string>(path); });
}
