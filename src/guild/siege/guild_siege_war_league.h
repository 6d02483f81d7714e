// The season of the guild sieges and the league in which two guilds fight them. There are two wars: in each
// the guilds first arrange their defences and then attack.
#pragma once

#include "guild/siege/guild_siege_war_stats.h"
#include "player/records.h"

namespace WarSequence {
constexpr int Def1 = 0, Atk1 = 1, Def2 = 2, Atk2 = 3;
}

struct GuildSiegeWarSchedule {
    DateTime begin, end;
    std::array<int, 4> termMins{};  // minutes of each sequence
    int autoStartMinutes = 0;
    float autoChangePer = 0;
    std::string limitDay, nextLimitDay;
    bool isAppliedNext = false;  // the guild takes part in the next season

    void Read(const JsonObject& json);

    bool isValid() const;  // the schedule is this season's
    int sequence() const;  // a WarSequence; -1 after the last
    int warOrder() const;  // 1 or 2
    bool isSetDefenceSequence() const;
    bool isAttackSequence() const;
    // Begin and end of a war's attacks.
    DateTime GetWarBegin(int order) const;
    DateTime GetWarEnd(int order) const;

private:
    DateTime EndOf(int sequence) const;
};

struct GuildSiegeWarWar {
    CLASS_ENUM(GuildSiegeWarPhase, Stanby, Facility, Fortress, Result)

    std::uint64_t warId = 0, leagueId = 0, atkGuildId = 0, defGuildId = 0;
    int warOrder = 0;
    int atkPoint = 0, defPoint = 0;
    GuildSiegeWarPhase phase = GuildSiegeWarPhase::Stanby;  // only the server changes the phase
    int battleCnt = 0, reconNum = 0;
    DateTime startDate, changeDate;

    void Read(const JsonObject& json);
    const char* GetPhaseStr() const;  // a key of the texts
};

// A battle that a member of the player's guild has fought.
struct GuildSiegeWarBattle {
    std::uint64_t battleId = 0, leagueId = 0, warId = 0, userId = 0;
    int facilityId = 0;
    bool atkWin = false;
    void Read(const JsonObject& json);
};
struct GuildSiegeWarBattleAtk : GuildSiegeWarBattle {
    std::uint64_t defUserId = 0;
    int atkPoint = 0;
    void Read(const JsonObject& json);
};
struct GuildSiegeWarBattleDef : GuildSiegeWarBattle {
    std::uint64_t atkUserId = 0;
    int defPoint = 0;
    void Read(const JsonObject& json);
};

class GuildSiegeWarLeague {
public:
    void Read(const JsonObject& json);  // from a "leagueData", which tells only what has changed
    engine::Event<> DeserializeLeagueCallback;
    void Clear();

    std::uint64_t leagueId = 0;  // 0 when the guild is in no league
    std::uint64_t guildId01 = 0, guildId02 = 0;
    std::string limitDay;
    int tier = 0;

    // Each of these lists raises its deserializeCallback when it changes.
    Records<GuildSiegeWarWar> wars{"wars", "war_id"};
    Records<GuildSiegeWarBattleAtk> atks{"atks", "battle_id"};
    Records<GuildSiegeWarBattleDef> defs{"defs", "battle_id"};

    // In each order the player's guild has one war to attack in and one to defend in; none while it is in no
    // league.
    const GuildSiegeWarWar* GetAtkWar(int order) const;
    const GuildSiegeWarWar* GetDefWar(int order) const;
    std::uint64_t GetEnemyGuildId() const;

    // The members of the player's guild who have points, the best first. UpdateMemberRankInfo counts them
    // anew.
    std::vector<GuildSiegeWarRankInfo> atkRanking, defRanking;
    void UpdateMemberRankInfo();
};
