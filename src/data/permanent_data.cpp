/*
 * Fills the tables and settles which PermanentData a thread works with. Reload first reads the
 * assets on the calling thread, then shares out the loading among several threads, and reports
 * errors only when all of them are done. PlaceOf and At translate between a row type and the place
 * of its table in the load order.
 */
#include "data/permanent_data.h"

#include <atomic>
#include <cassert>
#include <thread>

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

// Defined here because the header only declares the row structs, while building and destroying the
// tables can need them complete.
PermanentData::PermanentData() = default;
PermanentData::~PermanentData() = default;

PermanentData& PermanentData::instance() {
    static PermanentData data;
    return TableBase::inUse ? *static_cast<PermanentData*>(TableBase::inUse) : data;
}

// Row types are compared by address, and exactly one table must have the given type. The place is
// the same in every PermanentData, since their members are built in the same order.
int TableBase::PlaceOf(const RowType& rowType) {
    const auto tables = Tables().tables();
    const auto isOne = [&](const TableBase* table) { return &table->rowType() == &rowType; };
    assert(std::ranges::count_if(tables, isOne) == 1);
    return static_cast<int>(std::ranges::find_if(tables, isOne) - tables.begin());
}
const TableBase& TableBase::At(int place) { return *Tables().tables()[place]; }

PermanentData::Use::Use(PermanentData& data) { TableBase::inUse = &data; }
// Goes back to the shared tables, not to those of an earlier Use, so a thread should have one Use
// at a time.
PermanentData::Use::~Use() { TableBase::inUse = nullptr; }

void PermanentData::Reload(const ReadAsset& readAsset) {
    std::vector<std::optional<std::string>> assets;
    std::size_t size = 0;
    // One thread asks for the assets in turn, so readAsset needn't cope with parallel calls.
    for (const TableBase* table : m_loadOrder) {
        assets.push_back(readAsset("PermanentData/" + table->name() + ".asset"));
        if (assets.back()) size += assets.back()->size();
    }

    std::vector<std::exception_ptr> errors(m_loadOrder.size());
    std::atomic<std::size_t> next = 0;
    const auto loadTables = [&] {
        // The atomic counter hands each index to one thread only, so no two threads touch the same
        // table, asset or error.
        for (std::size_t i; (i = next++) < m_loadOrder.size();) {
            try {
                m_loadOrder[i]->Load(std::move(assets[i]));
            } catch (...) {
                // An exception that left a helper's function would end the program, so it is kept
                // for the calling thread.
                errors[i] = std::current_exception();
            }
        }
    };
    {
        // The player waits until the tables are loaded, so another core helps for each megabyte.
        std::vector<std::jthread> helpers(
            std::min<std::size_t>(std::thread::hardware_concurrency(), size >> 20));
        // With 3.5 MB of assets and 8 cores, 3 helpers start; below 1 MB there are none and the
        // calling thread does it all. The helpers are joined at the end of the block, before the
        // errors are read.
        for (std::jthread& helper : helpers) helper = std::jthread(loadTables);
        loadTables();
    }
    // Of several errors, the one of the earliest table in the load order is thrown, whichever
    // thread met it first.
    for (const std::exception_ptr& error : errors)
        if (error) std::rethrow_exception(error);
}

void PermanentData::Reload() {
    Reload(
        [](const std::string& path) { return ResourceManager::instance().LoadResource<std::string>(path); });
}
