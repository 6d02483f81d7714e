// One guild war as the client knows it. A batch is a snapshot, steps, or both, and is told at its end:
//
//     tables.ApplySnapshot(*root);  tables.ApplyStep(*next);  tables.Tell();
#pragma once

#include "guildwar/entities/building.h"
#include "guildwar/entities/corps.h"
#include "guildwar/entities/tile_candidates.h"

struct GuildWarMapData;

namespace GuildWar {

class WorldData : public World {
public:
    const std::string& map() const { return m_map; }
    engine::Event<WorldData&> onUpdate;

private:
    friend DataTables;
    std::string m_map;
};

// A message about combat with two texts: one for the members of `guild_id`, the other for everybody else.
struct DirectionCombatMessageData : DirectionCombatMessage {
    std::string paramsGuild, paramsOther;
};

class DataTables : public engine::Living {
public:
    // `me` is the player's guild and user.
    DataTables(const GuildWarMapData& map, UserKey me);
    ~DataTables();
    DataTables(const DataTables&) = delete;

    void ApplySnapshot(const data& root);
    void ApplyStep(const data& root);
    // Links what has changed, then raises all events.
    void Tell();

    int GetClanDbShard() const { return m_worldSeq ? m_worldSeq->clan_db_shard() : 0; }
    int GetWorldId() const { return m_worldSeq ? m_worldSeq->world_id() : 0; }
    int GetSeq() const { return m_seq; }  // the last step that was applied; -1 before the first
    WorldData* worldData() const { return m_world.get(); }
    const WorldSeq* worldSeqData() const { return m_worldSeq ? &*m_worldSeq : nullptr; }

    GuildData* myGuild() const { return guildDataTables[GuildKey(m_me.guild_id())]; }
    UserData* myUser() const { return userDataTables[m_me]; }
    engine::Event<> myUserUpdated;  // the player has joined or left the war
    int myGuildVisionSeq() const { return myGuild() ? myGuild()->visionDataSeq() : -1; }

    // Milliseconds since the war began: 1 at least, and its length at most; 0 without a world.
    int GetCurrentTimeStamp() const { return TimeStampOf(m_now); }
    // The time stamp of the frame before.
    int GetPreviousTimeStamp() const { return TimeStampOf(m_previous); }
    int GetMaxTimeStamp() const;
    int GetLeftTime() const;
    void UpdateTimeStamp(std::int64_t unixMilliseconds);  // once a frame

    DataTable<BuildingData> buildingDataTables;
    DataTable<BuildingCustomFunctionData> buildingCustomFunctionDataTables;
    DataTable<BuildingHistoryData> buildingHistoryDataTables;
    DataTable<BuildingPassiveData> buildingPassiveDataTables;
    DataTable<BuildingPassiveDamageData> buildingPassiveDamageDataTables;
    DataTable<CorpsData> corpsDataTables;
    DataTable<CorpsCustomFunctionData> corpsCustomFunctionDataTables;
    DataTable<CorpsFunctionData> corpsFunctionDataTables;
    DataTable<CorpsHistoryData> corpsHistoryDataTables;
    DataTable<CorpsInformationData> corpsInformationDataTables;
    DataTable<CorpsPassiveData> corpsPassiveDataTables;
    DataTable<CorpsPassiveDamageData> corpsPassiveDamageDataTables;
    DataTable<CorpsSiegeWeaponData> corpsSiegeWeaponDataTables;
    DataTable<GuildData> guildDataTables;
    DataTable<GuildCorpsPassiveData> guildCorpsPassiveDataTables;
    DataTable<GuildCustomFunctionData> guildCustomFunctionDataTables;
    DataTable<GuildFunctionData> guildFunctionDataTables;
    DataTable<GuildHistoryData> guildHistoryDataTables;
    DataTable<GuildMemberGradeData> guildMemberGradeDataTables;
    DataTable<TileEffectData> tileEffectDataTables;
    DataTable<UserData> userDataTables;
    DataTable<UserCorpsData> userCorpsDataTables;
    DataTable<UserHistoryData> userHistoryDataTables;
    DataTable<UserSiegeWeaponData> userSiegeWeaponDataTables;
    DataTable<UserStatsData> userStatsDataTables;
    DataTable<UserTradingPostData> userTradingPostDataTables;
    DataTable<VisionData> visionDataTables;
    DataTable<VisionBuildingData> visionBuildingDataTables;
    DataTable<VisionCorpsData> visionCorpsDataTables;
    TileTable tileDataTables;

    // Events that the server tells once; they are raised after all changes.
    engine::Event<const DirectionCombatSource&> onDirectionCombatSource;
    engine::Event<const DirectionCombatTarget&> onDirectionCombatTarget;
    engine::Event<const DirectionChangeHp&> onDirectionChangeHp;
    engine::Event<const DirectionCorpsMoved&> onDirectionCorpsMoved;
    engine::Event<const DirectionCombatMessageData&> onDirectionCombatMessage;
    engine::Event<const DirectionPing&> onDirectionPing;

    CameraData cameraData;
    ClientVisionData clientVisionData{*this};
    TileCandidatesData tileCandidatesData{*this};

private:
    // Calls with each table, the records of its kind in a buffer and the keys of those that have gone.
    void ForEachKind(auto call);
    void ReadWorld(const data& root);
    void ReadDirections(const data& root);
    int TimeStampOf(std::int64_t unixMilliseconds) const;

    const UserKey m_me;
    bool m_wasThere = false;  // the player's own user, when it was told last
    std::unique_ptr<WorldData> m_world;
    std::optional<WorldSeq> m_worldSeq;
    bool m_isWorldModified = false;
    int m_seq = -1;
    std::int64_t m_now = 0, m_previous = 0;
    std::vector<std::function<void()>> m_directions;
};

}  // namespace GuildWar
