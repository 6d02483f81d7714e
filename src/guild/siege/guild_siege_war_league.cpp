/*
 * Turns the server's JSON into the siege season, its wars and its battles, and answers questions
 * about them. The schedule works out the running sequence against the server's time on each call,
 * so nothing has to be moved on as time passes. The league keeps its wars and battles in record
 * lists and finds the player's side in them by the guild's id. The rankings are not kept up to
 * date with the battles: they are counted when UpdateMemberRankInfo is called.
 */
#include "guild/siege/guild_siege_war_league.h"

#include "guild/guild_manager.h"
#include "net/server_time.h"

// ---- Results

void GuildSiegeWarStat::Read(const JsonObject& json) {
    json.Read("guild_id", guildId);
    json.Read("tier", tier);
    json.Read("mmr", mmr);
    json.Read("rank", rank);
    json.Read("win", win);
    json.Read("lose", lose);
}
void GuildSiegeWarUserStat::Read(const JsonObject& json) {
    json.Read("user_id", userId);
    json.Read("guild_id", guildId);
    json.Read("atk_point", atkPoint);
    json.Read("def_point", defPoint);
}
void GuildSiegeWarWarStat::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("league_id", leagueId);
    json.Read("war_id", warId);
    json.Read("atk_point", atkPoint);
    json.Read("def_point", defPoint);
}
void GuildSiegeWarUserInfo::Read(const JsonObject& json) {
    json.Read("defence_win", defenceWin);
    json.Read("defence_lose", defenceLose);
    json.Read("pvp_rank", annihilationRank);
    json.Read("pvp_rank_total", annihilationRankTotal);
}

// ---- The season

void GuildSiegeWarSchedule::Read(const JsonObject& json) {
    json.Read("begin", begin);
    json.Read("end", end);
    json.Read("terms", termMins);
    json.Read("autoStart", autoStartMinutes);
    json.Read("autoChange", autoChangePer);
    json.Read("limitDay", limitDay);
    json.Read("nextLimitDay", nextLimitDay);
    json.Read("isAppliedNext", isAppliedNext);
}

// Adds up the terms from 0 to the given sequence, that one included. With terms of 60, 120, 60 and
// 120 minutes, EndOf(2) is begin plus 240 minutes. The index isn't checked, so the sequence must
// not be above 3.
DateTime GuildSiegeWarSchedule::EndOf(int sequence) const {
    DateTime date = begin;
    for (int i = 0; i <= sequence; ++i)
        date = date + TimeSpan::FromMinutes(termMins[static_cast<std::size_t>(i)]);
    return date;
}
bool GuildSiegeWarSchedule::isValid() const {
    const DateTime now = ServerTime::Now();
    return begin <= now && now <= end;
}
// The first sequence whose end is still ahead is the running one; the exact moment of an end
// belongs to the next. Before the season begins this answers 0 as well, so ask isValid to tell the
// two apart.
int GuildSiegeWarSchedule::sequence() const {
    for (int i = 0; i < std::ssize(termMins); ++i)
        if (EndOf(i) > ServerTime::Now()) return i;
    return -1;
}
// The order turns to 2 as soon as the first attacks end, so it already means the second war while
// Def2 runs. It stays 2 after the season.
int GuildSiegeWarSchedule::warOrder() const { return EndOf(WarSequence::Atk1) > ServerTime::Now() ? 1 : 2; }
bool GuildSiegeWarSchedule::isSetDefenceSequence() const {
    return sequence() == WarSequence::Def1 || sequence() == WarSequence::Def2;
}
bool GuildSiegeWarSchedule::isAttackSequence() const {
    return sequence() == WarSequence::Atk1 || sequence() == WarSequence::Atk2;
}
// A war's attacks begin where the arranging of its defences ends. For an order other than 1 or 2
// both begin and end are the season's end.
DateTime GuildSiegeWarSchedule::GetWarBegin(int order) const {
    return order == 1 ? EndOf(WarSequence::Def1) : order == 2 ? EndOf(WarSequence::Def2) : end;
}
DateTime GuildSiegeWarSchedule::GetWarEnd(int order) const {
    // The second war closes with the end that the server told, not with the sum of the terms.
    return order == 1 ? EndOf(WarSequence::Atk1) : end;
}

// ---- Wars and battles

void GuildSiegeWarWar::Read(const JsonObject& json) {
    json.Read("war_id", warId);
    json.Read("league_id", leagueId);
    json.Read("war_order", warOrder);
    json.Read("atk_guild_id", atkGuildId);
    json.Read("def_guild_id", defGuildId);
    json.Read("atk_point", atkPoint);
    json.Read("def_point", defPoint);
    json.Read("phase", phase);
    json.Read("battle_cnt", battleCnt);
    json.Read("recon_num", reconNum);
    json.Read("start_date", startDate);
    json.Read("change_date", changeDate);
}
const char* GuildSiegeWarWar::GetPhaseStr() const {
    // Indexed by the phase, so the texts must keep the order and the number of the values in
    // GuildSiegeWarPhase.
    constexpr const char* names[] = {"공략 대기 단계", "기관 공략 단계", "요새 공략 단계", "공략 종료 단계"};
    return names[ToInt(phase)];
}

void GuildSiegeWarBattle::Read(const JsonObject& json) {
    json.Read("battle_id", battleId);
    json.Read("league_id", leagueId);
    json.Read("war_id", warId);
    json.Read("facility_id", facilityId);
    json.Read("user_id", userId);
    // The result comes as a number, of which only 1 is a win. Without the key, atkWin keeps its
    // value.
    if (json.Find("atk_win")) atkWin = json.Get("atk_win", 0) == 1;
}
void GuildSiegeWarBattleAtk::Read(const JsonObject& json) {
    // Read isn't virtual, so each kind of battle has to call the base itself to get the shared
    // fields.
    GuildSiegeWarBattle::Read(json);
    json.Read("def_user_id", defUserId);
    json.Read("atk_point", atkPoint);
}
void GuildSiegeWarBattleDef::Read(const JsonObject& json) {
    GuildSiegeWarBattle::Read(json);
    json.Read("atk_user_id", atkUserId);
    json.Read("def_point", defPoint);
}

// ---- The league

void GuildSiegeWarLeague::Read(const JsonObject& json) {
    if (json.Find("league")) {
        const JsonObject told = json.Object("league");
        // The old wars must go before the new id is stored, or WarOf could find a war of the
        // former league. A reply without an id counts as the same league, because the known id is
        // the default.
        if (leagueId != 0 && told.Get("league_id", leagueId) != leagueId) wars.Clear();
        told.Read("league_id", leagueId);
        told.Read("limit_day", limitDay);
        told.Read("tier", tier);
        told.Read("guild_id_01", guildId01);
        told.Read("guild_id_02", guildId02);
        // Listeners are called before the lists below are read, so they see the new ids but not
        // yet the wars and battles of this reply.
        DeserializeLeagueCallback.Raise();
    }
    // The lists stand beside "league" in the JSON, not inside it, so they are read even when
    // "league" is absent.
    wars.Deserialize(json);
    atks.Deserialize(json);
    defs.Deserialize(json);
}

void GuildSiegeWarLeague::Clear() {
    leagueId = guildId01 = guildId02 = 0;
    wars.Clear();
    atks.Clear();
    defs.Clear();
    atkRanking.clear();
    defRanking.clear();
}

namespace {

// The member pointer picks which guild of the war must be the player's. The result is null when no
// war fits. Don't keep it across a Read or Clear of the league, which can drop the war.
const GuildSiegeWarWar* WarOf(const GuildSiegeWarLeague& league, int order,
                              std::uint64_t GuildSiegeWarWar::*side) {
    const std::uint64_t mine = GuildManager::myGuildId();
    return league.wars
        .First([&](const GuildSiegeWarWar& war) { return war.warOrder == order && war.*side == mine; })
        .get();
}

// Equal scores share a place, and the next lower score skips as many places.
template <class Battle>
std::vector<GuildSiegeWarRankInfo> Rank(const Records<Battle>& battles, int Battle::*point,
                                        GuildSiegeWarRankInfo GuildMember::*info) {
    const GuildMembers& members = MyGuildData::instance().members;
    // Starting each member again at score 0 and rank -1 keeps a second call from counting battles
    // twice. Members without points stay at that rank.
    for (const auto& member : members)
        (*member).*info = {.userId = member->uid, .guildId = member->guildId, .name = member->name};
    // Battles of users who aren't among the members now are skipped.
    for (const auto& battle : battles)
        if (GuildMember* const member = members[battle->userId]) (member->*info).score += (*battle).*point;

    std::vector<GuildMember*> best;
    for (const auto& member : members)
        if (((*member).*info).score > 0) best.push_back(member.get());
    // The stable sort leaves members with equal scores in the order of the member list.
    std::ranges::stable_sort(best, std::greater(),
                             [&](GuildMember* member) { return (member->*info).score; });
    std::vector<GuildSiegeWarRankInfo> ranking;
    for (GuildMember* const member : best) {
        GuildSiegeWarRankInfo& own = member->*info;
        const bool isShared = !ranking.empty() && ranking.back().score == own.score;
        // A new place is one more than the number of entries so far. Scores of 50, 30, 30 and 10
        // get the ranks 1, 2, 2 and 4: the second 30 takes over the 2, and the 10 comes after
        // three entries.
        own.rank = isShared ? ranking.back().rank : static_cast<int>(ranking.size()) + 1;
        // Copied only once the rank is set, so that the list and the member's own info agree.
        ranking.push_back(own);
    }
    return ranking;
}

}  // namespace

const GuildSiegeWarWar* GuildSiegeWarLeague::GetAtkWar(int order) const {
    return WarOf(*this, order, &GuildSiegeWarWar::atkGuildId);
}
const GuildSiegeWarWar* GuildSiegeWarLeague::GetDefWar(int order) const {
    return WarOf(*this, order, &GuildSiegeWarWar::defGuildId);
}
std::uint64_t GuildSiegeWarLeague::GetEnemyGuildId() const {
    // This gives guildId01 whenever that isn't the player's guild, even without a league, so check
    // first that there is one.
    return guildId01 == GuildManager::myGuildId() ? guildId02 : guildId01;
}

// Besides the two lists this fills atkInfo and defInfo of the members. Call it again after the
// battles or the members have changed.
void GuildSiegeWarLeague::UpdateMemberRankInfo() {
    atkRanking = Rank(atks, &GuildSiegeWarBattleAtk::atkPoint, &GuildMember::atkInfo);
    defRanking = Rank(defs, &GuildSiegeWarBattleDef::defPoint, &GuildMember::defInfo);
}
