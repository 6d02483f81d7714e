// The season of the guild sieges that the player's guild takes part in: what is going on now, and the
// requests that move it.
//
//     GuildSiegeWarManager& siege = SiegeWar();
//     if (!co_await siege.GetSchedule()) co_return;       // there is no season now
//     if (siege.CanAttackNow()) …
//
// Requests answer whether it was done; the player has been told why not. They are on their way once they are
// awaited or started.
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

    void Clear();  // for another guild

    GuildSiegeWarLeague league;
    const std::optional<GuildSiegeWarSchedule>& schedule() const { return m_schedule; }  // the last one

    // ---- Now. Without a schedule everything is over, and nothing has a date.

    DateTime begin() const { return m_schedule ? m_schedule->begin : DateTime::MinValue; }
    int sequence() const { return m_schedule ? m_schedule->sequence() : -1; }  // a WarSequence, or -1
    bool isSetDefenceSequence() const { return m_schedule && m_schedule->isSetDefenceSequence(); }
    bool isAttackSequence() const { return m_schedule && m_schedule->isAttackSequence(); }
    bool isInLeagueNow() const { return league.leagueId != 0; }

    const GuildSiegeWarWar* GetCurrentAtkWar() const;  // none in between
    const GuildSiegeWarWar* GetCurrentDefWar() const;
    DateTime GetWarBegin() const;
    DateTime GetWarEnd() const;
    bool IsWarStarted() const;
    bool IsWarEnded() const;
    bool CanAttackNow() const;
    static UsedType GetAttackUnitUsedType(const GuildSiegeWarWar* war);  // what an attack makes of heroes

    // "1일 3시간 5분"; empty when it has come.
    std::string GetTimeRemainedUntilLeagueEnd() const;
    std::string GetTimeRemainedUntilWarEnd() const;

    std::shared_ptr<GuildData> GetEnemyGuildData() const;  // none outside of a league
    void UpdateMemberRankInfo();

    // ---- Requests

    // Whether there is a season now. It is asked for only when the one that is known is over; nobody is
    // bothered by a failure.
    Done GetSchedule(bool showIndicator = true);
    Done Apply();         // for the next season, after a question
    Done SetAutoApply();  // or not any longer
    Done GetGuildSiegeWarInfo();
    Done GetLeagueData();
    Done StartWar();
    Done ChangePhase(std::uint64_t warId);  // on to the fortresses

    // The attack that is being prepared.
    std::uint64_t leagueId = 0, warId = 0, atkDeckSrl = 0, defDeckSrl = 0;
    std::vector<int> unitList;  // Units ids
    UsedType usedType = UsedType::Loaded;
    int facilityId = 0;
    EnumData::GuildSiegeFacilitySlot facilityWarSlot = EnumData::GuildSiegeFacilitySlot::Invalid;
    std::uint64_t enemyGuildId = 0, enemyUserId = 0;
    int defencedeckSlot = 0;

    Done StartBattle();
    // With the outcome and who is left on either side. Answers the reply, which tells what it has brought.
    engine::RoutineOf<Reply> EndBattle(RequestArguments outcome);

    // Takes over what a reply tells of the season, the guilds and the player; or tells the player why the
    // request was refused. Whether it was good.
    bool CommonCallback(const Reply& reply);

private:
    Done Send(const char* path, RequestArguments arguments);
    RequestArguments AboutBattle() const;

    std::optional<GuildSiegeWarSchedule> m_schedule;
};

inline GuildSiegeWarManager& SiegeWar() { return GuildSiegeWarManager::instance(); }
