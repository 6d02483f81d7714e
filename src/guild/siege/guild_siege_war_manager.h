// The season of the guild sieges in which the player's guild takes part: what is going on now, and the
// requests that move it on.
//
//     GuildSiegeWarManager& siege = SiegeWar();
//     if (!co_await siege.GetSchedule()) co_return;       // there is no season now
//     if (siege.CanAttackNow()) …
//
// Requests return whether they succeeded; after a refusal the player has been told why. They are sent once
// they are awaited or started.
#pragma once

#include "core/singleton.h"
#include "guild/siege/guild_siege_war_decks.h"
#include "guild/siege/guild_siege_war_league.h"
#include "net/http_request.h"

class GuildData;

class GuildSiegeWarManager : public Singleton<GuildSiegeWarManager> {
public:
    using Done = engine::RoutineOf<bool>;
    using UsedType = GuildSiegeWarAttackDeck::UsedType;

    void Clear();  // for a change of the guild

    GuildSiegeWarLeague league;
    // The last known schedule.
    const std::optional<GuildSiegeWarSchedule>& schedule() const { return m_schedule; }

    // ---- The present state. Without a schedule everything is over, and nothing has a date.

    DateTime begin() const { return m_schedule ? m_schedule->begin : DateTime::MinValue; }
    int sequence() const { return m_schedule ? m_schedule->sequence() : -1; }  // a WarSequence, or -1
    bool isSetDefenceSequence() const { return m_schedule && m_schedule->isSetDefenceSequence(); }
    bool isAttackSequence() const { return m_schedule && m_schedule->isAttackSequence(); }
    bool isInLeagueNow() const { return league.leagueId != 0; }

    const GuildSiegeWarWar* GetCurrentAtkWar() const;  // none between wars
    const GuildSiegeWarWar* GetCurrentDefWar() const;
    DateTime GetWarBegin() const;
    DateTime GetWarEnd() const;
    bool IsWarStarted() const;
    bool IsWarEnded() const;
    bool CanAttackNow() const;
    // The state of heroes after an attack in this war.
    static UsedType GetAttackUnitUsedType(const GuildSiegeWarWar* war);

    // The remaining time, such as "1일 3시간 5분"; empty when it is over.
    std::string GetTimeRemainedUntilLeagueEnd() const;
    std::string GetTimeRemainedUntilWarEnd() const;

    std::shared_ptr<GuildData> GetEnemyGuildData() const;  // none outside of a league
    void UpdateMemberRankInfo();

    // ---- Requests

    // Whether there is a season now. The server is asked only when the known season is over; the player
    // doesn't hear of a failure.
    Done GetSchedule(bool showIndicator = true);
    Done AskForSchedule(bool showIndicator);  // also when the known one is still valid
    Done Apply();                             // applies for the next season, after a question
    Done SetAutoApply();                      // turns automatic applications on or off
    Done GetGuildSiegeWarInfo();
    Done GetLeagueData();
    Done StartWar();
    Done ChangePhase(std::uint64_t warId);  // moves the war on to the fortresses

    // The attack that is being prepared.
    std::uint64_t leagueId = 0, warId = 0, atkDeckSrl = 0, defDeckSrl = 0;
    std::vector<int> unitList;  // Units ids
    UsedType usedType = UsedType::Loaded;
    int facilityId = 0;
    EnumData::GuildSiegeFacilitySlot facilityWarSlot = EnumData::GuildSiegeFacilitySlot::Invalid;
    std::uint64_t enemyGuildId = 0, enemyUserId = 0;
    int defencedeckSlot = 0;

    RequestArguments AboutTarget() const;  // names the attacked deck
    Done StartBattle();
    // Sends the outcome and the heroes who are left on either side. Returns the reply, which tells what the
    // battle has brought.
    engine::RoutineOf<Reply> EndBattle(RequestArguments outcome);

    // Takes over what a reply tells of the season, the guilds and the player, or tells the player why the
    // request was refused. Returns whether the reply was good.
    bool CommonCallback(const Reply& reply);

private:
    Done Send(const char* path, RequestArguments arguments);
    RequestArguments AboutBattle() const;

    std::optional<GuildSiegeWarSchedule> m_schedule;
};

inline GuildSiegeWarManager& SiegeWar() { return GuildSiegeWarManager::instance(); }
