// The guild war that the player has entered. It follows its server: a snapshot first, then numbered steps,
// which come with replies and over a socket, in any order, and are applied in theirs.
//
//     GuildWar::Manager::instance().OnLoginResult = {this, &Lobby::OnEntered};
//     GuildWar::Manager::OnLogin(season, detail, battleWorld, town);
#pragma once

#include <map>

#include "core/singleton.h"
#include "guildwar/backend/session.h"
#include "guildwar/entities/data_tables.h"

namespace GuildWar {

class Manager : public Singleton<Manager> {
public:
    // Tells once whether the war could be entered.
    engine::Callback<void(bool)> OnLoginResult;
    static void OnLogin(int season_key, int season_detail_key, int p_battleworld_id, int p_guildwar_town_id);
    // Leaves the war in the next frame. Does nothing when no war was entered.
    static void OnLogout();

    DataTables* GetDataTable() const { return m_tables.get(); }  // none before the first snapshot
    WorldData* GetWorldData() const { return m_tables ? m_tables->worldData() : nullptr; }
    int GetWorldSeq() const { return m_tables ? m_tables->GetSeq() : -1; }
    const WorldMetaData& world() const { return m_world; }

    // Orders answer the number under which their outcome is told, or -1 without a world. Success is told once
    // the world shows it; otherwise there is a text for the player.
    engine::Event<int> onBeforeResponse;
    engine::Event<int, const std::string&> onResponse;
    // Tells why the server no longer lets the player follow the war.
    engine::Event<const std::string&> onShutOut;

    int RequestCreateCorps(TileKey at, int jobId, int jobTypeId, int faceUnitId, int faceSkinItemId,
                           int militaryPower, bool isFree);
    int RequestMoveCorps(const std::vector<TileKey>& way, int corpsId);
    struct CorpsFunctionTarget {
        int type = 0;  // EBattleFieldObjectType
        int corpsId = 0, placeId = 0;
        TileKey tile;
    };
    int RequestDoCorpsFunction(const CorpsData& source, const GuildWarCombatActiveFunction& function,
                               const CorpsFunctionTarget& target);
    int RequestCorpsDismiss(int corpsId);
    int RequestRefreshTrandingPost();
    int RequestCreateUser();
    int RequestChangeUserFace(int faceUnitId, int faceSkinItemId);
    int RequestMountSiegeWeapon(const CorpsData& corps, int siegeWeaponId);
    int RequestDismountSiegeWeapon(const CorpsData& corps, int siegeWeaponId);
    int RequestNoticePing(int pingId, TileKey at);

    void OnUpdate() override;
    void OnDestroyed() override { m_tables.reset(); }

private:
    enum class Stage { Idle, Entering, Following };

    engine::Routine Enter();
    engine::Routine FetchWorldData();
    void EndLogin(bool isThere);
    bool NeedGetWorldData() const;
    void CheckShutOut(const Reply& reply);
    // Answers whether the player can go on with it; data of another world is only left out.
    bool TakeWorldData(const JsonObject& packet);
    // Answers whether the text held a whole snapshot.
    bool ApplySnapshot(const std::string& base64);
    void AddSteps(const JsonObject& steps);
    void ApplySteps();

    int Send(const char* path, RequestArguments arguments);
    int SendMount(const char* path, const CorpsData& corps, int siegeWeaponId);
    engine::Routine Order(int index, std::string path, RequestArguments arguments);
    RequestArguments Season() const;

    Stage m_stage = Stage::Idle;
    bool m_isLeaving = false, m_isFetching = false;
    int m_season_key = 0, m_season_detail_key = 0, m_p_battleworld_id = 0, m_p_guildwar_town_id = 0;
    WorldMetaData m_world;
    engine::Ref<Session> m_session;
    std::unique_ptr<DataTables> m_tables;

    std::map<int, std::string> m_steps;  // steps that wait for an earlier one
    struct Waiting {
        int index, sequence;
    };
    std::vector<Waiting> m_waiting;  // orders whose effect is still to come
    int m_nextIndex = 0, m_latestSequence = -1, m_requiredSequence = -1;
    float m_sinceData = 60, m_sinceNews = 0, m_sinceCheck = 1;  // seconds
};

// The tables of the war that the player follows; none outside a war.
inline DataTables* WarTables() {
    return Manager::HasInstance() ? Manager::instance().GetDataTable() : nullptr;
}

}  // namespace GuildWar
