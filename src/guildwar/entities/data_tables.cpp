/*
 * Keeps the state of one war in step with the server's buffers and tells listeners about it.
 * ApplySnapshot and ApplyStep only store records, the world and one-time events; nothing is raised
 * until Tell, which links all tables first, so that handlers meet a complete batch. ForEachKind is
 * the one list of tables that reading, linking, telling and clearing share. The clock is separate:
 * UpdateTimeStamp sets it, and the time getters measure it against the world's start and end.
 */
#include "guildwar/entities/data_tables.h"

#include "guildwar/store/map_data.h"

namespace GuildWar {

// Calls with each table, in the order in which tables are read, linked and told.
void DataTables::ForEachKind(auto call) {
    // A new kind of record needs a line here, or it is not read, linked, told or cleared. Tiles
    // have none, because the constructor makes them from the map.
    call(buildingDataTables, &data::building, &data::building_deleted);
    call(buildingCustomFunctionDataTables, &data::building_custom_function,
         &data::building_custom_function_deleted);
    call(buildingHistoryDataTables, &data::building_history, &data::building_history_deleted);
    call(buildingPassiveDataTables, &data::building_passive, &data::building_passive_deleted);
    call(buildingPassiveDamageDataTables, &data::building_passive_damage,
         &data::building_passive_damage_deleted);
    call(corpsDataTables, &data::corps, &data::corps_deleted);
    call(corpsCustomFunctionDataTables, &data::corps_custom_function, &data::corps_custom_function_deleted);
    call(corpsFunctionDataTables, &data::corps_function, &data::corps_function_deleted);
    call(corpsHistoryDataTables, &data::corps_history, &data::corps_history_deleted);
    call(corpsInformationDataTables, &data::corps_information, &data::corps_information_deleted);
    call(corpsPassiveDataTables, &data::corps_passive, &data::corps_passive_deleted);
    call(corpsPassiveDamageDataTables, &data::corps_passive_damage, &data::corps_passive_damage_deleted);
    call(corpsSiegeWeaponDataTables, &data::corps_siege_weapon, &data::corps_siege_weapon_deleted);
    call(guildDataTables, &data::guild, &data::guild_deleted);
    call(guildCorpsPassiveDataTables, &data::guild_corps_passive, &data::guild_corps_passive_deleted);
    call(guildCustomFunctionDataTables, &data::guild_custom_function, &data::guild_custom_function_deleted);
    call(guildFunctionDataTables, &data::guild_function, &data::guild_function_deleted);
    call(guildHistoryDataTables, &data::guild_history, &data::guild_history_deleted);
    call(guildMemberGradeDataTables, &data::guild_member_grade, &data::guild_member_grade_deleted);
    call(tileEffectDataTables, &data::tile_effect, &data::tile_effect_deleted);
    call(userDataTables, &data::user, &data::user_deleted);
    call(userCorpsDataTables, &data::user_corps, &data::user_corps_deleted);
    call(userHistoryDataTables, &data::user_history, &data::user_history_deleted);
    call(userSiegeWeaponDataTables, &data::user_siege_weapon, &data::user_siege_weapon_deleted);
    call(userStatsDataTables, &data::user_stats, &data::user_stats_deleted);
    call(userTradingPostDataTables, &data::user_trading_post, &data::user_trading_post_deleted);
    call(visionDataTables, &data::vision, &data::vision_deleted);
    call(visionBuildingDataTables, &data::vision_building, &data::vision_building_deleted);
    call(visionCorpsDataTables, &data::vision_corps, &data::vision_corps_deleted);
}

DataTables::DataTables(const GuildWarMapData& map, UserKey me) : m_me(me) {
    tileDataTables.mapSizeX = map.XCount;
    tileDataTables.mapSizeY = map.YCount;
    // Places lie row by row: on a map 10 wide, tile (3, 2) is at 3 + 2 * 10 = 23. A place that the
    // map has no entry for stays null. The places own the tiles, and m_all only points to them.
    tileDataTables.m_places.resize(static_cast<std::size_t>(map.XCount * map.YCount));
    for (const GuildWarMapData::Entry& entry : map.Tiles) {
        auto& place =
            tileDataTables.m_places[static_cast<std::size_t>(entry.GridPos.x + entry.GridPos.y * map.XCount)];
        place = std::make_unique<TileData>(*this, entry.GridPos, entry.Id);
        tileDataTables.m_all.push_back(place.get());
    }
}

// Entities may outlive the tables, and forget them here.
DataTables::~DataTables() {
    // This runs before any member is destroyed, so all tables still exist while each one is
    // cleared.
    ForEachKind([&](auto& table, auto, auto) { table.Clear(*this); });
}

void DataTables::ApplySnapshot(const data& root) {
    // One-time events are read from steps only, not from a snapshot.
    ForEachKind(
        [&](auto& table, auto records, auto) { table.ApplySnapshot(*this, (root.*records)(), root); });
    ReadWorld(root);
}

void DataTables::ApplyStep(const data& root) {
    ForEachKind([&](auto& table, auto records, auto deleted) {
        table.ApplyStep(*this, (root.*deleted)(), (root.*records)(), root);
    });
    ReadDirections(root);
    ReadWorld(root);
}

void DataTables::ReadWorld(const data& root) {
    if (const auto* const world = root.world()) {
        // The object is made once and then overwritten in its base part, so pointers to it and the
        // listeners of onUpdate survive later worlds.
        if (!m_world) m_world = std::make_unique<WorldData>();
        static_cast<GuildWarFlatBuffer::World&>(*m_world) = *world;
        // The name is copied out of the buffer, which may be gone when it is read.
        m_world->m_map = TextOf(root, world->map());
        m_isWorldModified = true;
    }
    if (!root.world_seq()) return;
    m_worldSeq = *root.world_seq();
    // The step number only rises: after 57, a batch with 41 leaves it at 57. A buffer without
    // world_seq leaves it alone too.
    m_seq = std::max(m_seq, m_worldSeq->seq());
}

void DataTables::ReadDirections(const data& root) {
    // Each record is copied into its call, since the buffer need not last until Tell. The event is
    // held by reference, which is sound because it and the queue belong to the same object. Events
    // wait in the order of the lines below, not in one order across kinds.
    const auto keep = [&](const auto* records, auto& event) {
        if (!records) return;
        for (const auto* const record : *records)
            m_directions.push_back([&event, copy = *record] { event.Raise(copy); });
    };
    keep(root.direction_combat_source(), onDirectionCombatSource);
    keep(root.direction_combat_target(), onDirectionCombatTarget);
    keep(root.direction_change_hp(), onDirectionChangeHp);
    keep(root.direction_corps_moved(), onDirectionCorpsMoved);
    if (root.direction_combat_message())
        for (const DirectionCombatMessage* const record : *root.direction_combat_message()) {
            // The texts lie outside the record, so they are taken from the buffer now along with
            // it.
            const DirectionCombatMessageData message{*record, TextOf(root, record->message_params_guild()),
                                                     TextOf(root, record->message_params_other())};
            m_directions.push_back([this, message] { onDirectionCombatMessage.Raise(message); });
        }
    keep(root.direction_ping(), onDirectionPing);
}

void DataTables::Tell() {
    // Linking and each kind of telling are separate passes over all tables. In one pass, a handler
    // could meet a record whose partner in a later table is not linked yet.
    ForEachKind([&](auto& table, auto, auto) { table.Link(*this); });
    ForEachKind([](auto& table, auto, auto) { table.TellUpdates(); });
    // The flag is cleared before the event is raised, and it is set only where m_world exists.
    if (std::exchange(m_isWorldModified, false)) m_world->onUpdate.Raise(*m_world);
    ForEachKind([](auto& table, auto, auto) { table.TellMembers(); });
    const bool isThere = myUser() != nullptr;
    // Raised only when the presence of the player's user differs from the last Tell, not on every
    // change to that user.
    if (std::exchange(m_wasThere, isThere) != isThere) myUserUpdated.Raise();
    // The queue is emptied before the calls, so an event that a handler adds waits for the next
    // Tell and does not disturb this loop.
    for (const auto& tell : std::exchange(m_directions, {})) tell();
}

void DataTables::UpdateTimeStamp(std::int64_t unixMilliseconds) {
    // The first call has no earlier frame, so both times are set alike and no jump from 0 appears.
    m_previous = m_now ? m_now : unixMilliseconds;
    m_now = unixMilliseconds;
}
int DataTables::GetMaxTimeStamp() const {
    return m_world ? static_cast<int>(m_world->play_end() - m_world->play_start()) : 0;
}
int DataTables::TimeStampOf(std::int64_t unixMilliseconds) const {
    if (!m_world) return 0;
    // With a start of 1000 and an end of 9000, the time 400 gives 1, 3500 gives 2500 and 12000
    // gives 8000. The floor of 1 keeps a war that has not begun apart from 0, which means no
    // world.
    const auto since = std::min(unixMilliseconds, m_world->play_end()) - m_world->play_start();
    return static_cast<int>(std::max<std::int64_t>(1, since));
}
int DataTables::GetLeftTime() const {
    if (!m_world) return 0;
    // Before the start the whole length is left. With a start of 1000 and an end of 9000, the time
    // 400 gives 8000, 3500 gives 5500 and 12000 gives 0.
    const auto left = m_world->play_end() - std::max(m_now, m_world->play_start());
    return static_cast<int>(std::max<std::int64_t>(0, left));
}

}  // namespace GuildWar
