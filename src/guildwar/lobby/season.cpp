/*
 * Keeps what server replies tell of the guild war and answers questions about it.
 * OnGuildWarResponse passes the "guild_war" object to GuildWarSeason::Read, which merges its rows
 * into those already held; the questions then search these rows and change nothing. Most of them
 * take a schedule detail, which CurrentDetail finds, and compare its keys with those of towns and
 * declarations. Several return pointers into the stored rows, so these must not be kept across a
 * later reply or a change of guild.
 */
#include "guildwar/lobby/season.h"

#include <set>

#include "data/tables/guild_war.h"
#include "guild/guild_manager.h"
#include "guildwar/entities/rules.h"

COMPONENT(MyGuildWar)

using GuildWar::EGuildWarAttendStatus;
using GuildWar::GuildWarScheduleDetailDateType;

GuildWarSeason& MyGuildWar::season() {
    MyGuildWar& mine = instance();
    const std::uint64_t guildId = GuildManager::myGuildId();
    // The exchange stores the present guild id and compares the former one in a single step, so
    // the guild's own rows are dropped once per change. Code that reached m_season by another way
    // would miss this check.
    if (std::exchange(mine.m_guildId, guildId) != guildId) mine.m_season.ForgetGuild();
    return mine.m_season;
}

void MyGuildWar::OnGuildWarResponse(const Reply& reply) {
    // The guild's part comes first: if it changes the guild id, season() drops the old guild's
    // rows before the new ones are read. The other way round, the next call of season() would wipe
    // the rows just read.
    GuildManager::OnGuildResponse(reply);
    season().Read(reply.packet().Object("guild_war"));
}

// ---- Records

void GuildWarSchedule::Read(const JsonObject& json) {
    json.Read("season_key", seasonKey);
    json.Read("season_start", seasonStart);
    json.Read("season_end", seasonEnd);
}

void GuildWarScheduleDetail::Read(const JsonObject& json) {
    json.Read("season_key", seasonKey);
    json.Read("season_detail_key", seasonDetailKey);
    json.Read("p_battleworld_id", pBattleWorldId);
    json.Read("reward_grade", rewardGrade);
    json.Read("season_detail_start", seasonDetailStart);
    json.Read("season_detail_end", seasonDetailEnd);
    json.Read("adjacent_town_attend_start", adjacentTownAttendStart);
    json.Read("adjacent_town_attend_end", adjacentTownAttendEnd);
    json.Read("normal_attend_start", normalAttendStart);
    json.Read("normal_attend_end", normalAttendEnd);
    json.Read("first_come_attend_start", firstComeAttendStart);
    json.Read("first_come_attend_end", firstComeAttendEnd);
    json.Read("combat_start", combatStart);
    json.Read("combat_end", combatEnd);
}

// Takes the first window that holds the moment, with both ends excluded. The wait for combat has
// no dates of its own: if first-come declarations end at 12:00 and combat starts at 13:00, 12:30
// is combat_wait. Before the first window it is armistice; a gap between windows and the time
// after combat give None.
GuildWarScheduleDetailDateType GuildWarScheduleDetail::DateTypeAt(DateTime now) const {
    using enum GuildWarScheduleDetailDateType;
    const auto isIn = [now](DateTime start, DateTime end) { return start < now && now < end; };
    if (isIn(adjacentTownAttendStart, adjacentTownAttendEnd)) return adjacent_town;
    if (isIn(normalAttendStart, normalAttendEnd)) return normal;
    if (isIn(firstComeAttendStart, firstComeAttendEnd)) return first_come;
    if (isIn(firstComeAttendEnd, combatStart)) return combat_wait;
    if (isIn(combatStart, combatEnd)) return combat;
    return now < adjacentTownAttendStart ? armistice : None;
}

void GuildWarScheduleDetailGroup::Read(const JsonObject& json) {
    json.Read("season_key", seasonKey);
    json.Read("group_index", groupIndex);
    json.Read("season_detail_key", seasonDetailKey);
}

void GuildWarWorldTown::Read(const JsonObject& json) {
    json.Read("season_key", seasonKey);
    json.Read("p_battleworld_id", pBattleWorldId);
    json.Read("p_guildwar_town_id", pGuildwarTownId);
    json.Read("owner_guild_id", ownerGuildId);
    json.Read("owner_name", ownerName);
    // GuildWarRows reads a known row again in place, so a row told without an emblem keeps the
    // sprite it has.
    if (json.Find("owner_emblem")) ownerEmblemSprite = json.Object("owner_emblem").Get("sprite", 0);
}
bool GuildWarWorldTown::isOwnerNPC() const { return ownerGuildId == 0 || GuildWar::IsNpcGuild(ownerGuildId); }

void GuildWarAttend::Read(const JsonObject& json) {
    json.Read("guild_id", guildId);
    json.Read("attend_slot", slot);
    json.Read("season_key", seasonKey);
    json.Read("season_detail_key", seasonDetailKey);
    json.Read("p_guildwar_town_id", pGuildwarTownId);
    json.Read("p_battleworld_id", pBattleWorldId);
    isAdjacentTown = json.Get("is_adjacent_town", 0) == 1;
    json.Read("guild_name", guildName);
    if (json.Find("emblem")) emblemSprite = json.Object("emblem").Get("sprite", 0);
    json.Read("guildwar_rank", guildWarRank);
    json.Read("attend_date", attendDate);
    // The present status is the default, so a row told again without one keeps it; the flag for
    // the adjacent town, by contrast, falls back to false.
    status = static_cast<EGuildWarAttendStatus>(json.Get("status", ToInt(status)));
}

void GuildWarBattleJoin::Read(const JsonObject& json) {
    json.Read("user_id", userId);
    json.Read("guild_id", guildId);
    json.Read("season_key", seasonKey);
    json.Read("season_detail_key", seasonDetailKey);
    json.Read("p_guildwar_town_id", pGuildwarTownId);
    json.Read("p_battleworld_id", pBattleWorldId);
    json.Read("join_date", joinDate);
}

void GuildWarUserBaseData::Read(const JsonObject& json) {
    json.Read("guildwar_gold", gold);
    json.Read("base_atk", base_atk);
    json.Read("base_def", base_def);
    json.Read("base_inte", base_inte);
    json.Read("base_agi", base_agi);
    json.Read("base_mor", base_mor);
}

void GuildWarSeason::Read(const JsonObject& guild_war) {
    schedules.Read(guild_war.Array("schedules"));
    groups.Read(guild_war.Array("scheduleDetailGroups"));
    details.Read(guild_war.Array("scheduleDetails"));
    towns.Read(guild_war.Array("guildWarTowns"));
    // These rows come from several guilds, and GuildWarAttend::key() holds just world and slot, so
    // merging them by key would let one guild's row overwrite another's. The player's own guild
    // has no such clash and uses the plain merge.
    ReadAttends(guild_war.Array("opponentAttendDatas"));
    myGuildAttends.Read(guild_war.Array("attendDatas"));
    myGuildBattleJoins.Read(guild_war.Array("battleJoinDatas"));
    myUser.Read(guild_war.Object("guildwar_user_basedata"));
    guild_war.Read("my_guild_exp", myGuildExp);
    for (const json::value& row : guild_war.Array("attendGuildPoints")) {
        const JsonObject points(row);
        // Points replace the guild's former value rather than add to it; rows without a guild id
        // are skipped.
        if (const auto guild = points.Get("attendGuildId", std::uint64_t{0}))
            attendGuildPoints[guild] = points.Get("guildPoint", std::uint64_t{0});
    }
}

// Declarations in attendsAll, the guilds' activity points and the player's own funds stay as well.
void GuildWarSeason::ForgetGuild() {
    myGuildAttends = {};
    myGuildBattleJoins = {};
    myGuildExp = 0;
}

// Takes over all declarations on the towns that are named: earlier ones on these towns have gone.
void GuildWarSeason::ReadAttends(const json::array& rows) {
    // If guilds 1 and 2 are known on town 7 and the reply names guild 3 there, guild 3 alone
    // remains; town 8, which isn't named, keeps its rows. The war isn't part of the place, so
    // declarations from earlier wars on a named town go too. Within one reply, a guild's later row
    // replaces its earlier one.
    std::vector<GuildWarAttend> told;
    const auto placeOf = [](const GuildWarAttend& attend) {
        return std::pair(attend.pBattleWorldId, attend.pGuildwarTownId);
    };
    std::set<std::pair<int, int>> places;
    for (const json::value& row : rows) {
        GuildWarAttend attend;
        attend.Read(row);
        places.insert(placeOf(attend));
        std::erase_if(told, [&](const GuildWarAttend& other) {
            return placeOf(other) == placeOf(attend) && other.guildId == attend.guildId;
        });
        told.push_back(std::move(attend));
    }
    // Old rows are removed after the loop, once all named places are known, and before the new
    // ones join the list.
    std::erase_if(attendsAll, [&](const GuildWarAttend& old) { return places.contains(placeOf(old)); });
    std::ranges::move(told, std::back_inserter(attendsAll));
}

// ---- Questions

int GuildWarSeason::GetCurrentSeasonKey(DateTime now) const {
    for (const GuildWarSchedule& season : schedules)
        if (season.seasonStart < now && now < season.seasonEnd) return season.seasonKey;
    return 0;
}

const GuildWarScheduleDetail* GuildWarSeason::CurrentDetail(int seasonKey, int battleWorldId,
                                                            DateTime now) const {
    // A war counts as running until its combat or its detail ends, whichever is earlier. Otherwise
    // the nearest later start wins, then the latest earlier one. With starts on days 1, 8 and 15
    // and the second combat over, day 10 gives the third war; after the third has ended too, it
    // gives the third again.
    const GuildWarScheduleDetail *next = nullptr, *last = nullptr;
    for (const GuildWarScheduleDetail& detail : details) {
        if (detail.seasonKey != seasonKey || detail.pBattleWorldId != battleWorldId) continue;
        const DateTime start = detail.seasonDetailStart;
        if (start < now && now < detail.seasonDetailEnd && now <= detail.combatEnd) return &detail;
        if (start < now) {
            if (!last || last->seasonDetailStart < start) last = &detail;
        } else if (!next || start < next->seasonDetailStart) {
            next = &detail;
        }
    }
    return next ? next : last;
}

std::vector<const GuildWarAttend*> GuildWarSeason::AttackersOf(const GuildWarScheduleDetail& detail,
                                                               int townId) const {
    std::vector<const GuildWarAttend*> attackers;
    for (const GuildWarAttend& attend : attendsAll)
        if (attend.pGuildwarTownId == townId && attend.pBattleWorldId == detail.pBattleWorldId &&
            attend.seasonDetailKey == detail.seasonDetailKey && !attend.isCancelled())
            attackers.push_back(&attend);
    return attackers;
}

bool GuildWarSeason::IsDecided(const GuildWarScheduleDetail& detail, int townId) const {
    // An empty list of attackers isn't enough, as a town on which nobody declared war has one too.
    // Two cancelled declarations make the town decided; one cancelled and one standing don't, nor
    // does none at all.
    return AttackersOf(detail, townId).empty() &&
           std::ranges::any_of(attendsAll, [&](const GuildWarAttend& attend) {
               return attend.pBattleWorldId == detail.pBattleWorldId && attend.pGuildwarTownId == townId &&
                      attend.seasonDetailKey == detail.seasonDetailKey;
           });
}

// Cancelled declarations count here. Of two with the same date the later row wins.
const GuildWarAttend* GuildWarSeason::LatestAttend(int seasonKey) const {
    const GuildWarAttend* latest = nullptr;
    for (const GuildWarAttend& attend : myGuildAttends)
        if (attend.seasonKey == seasonKey && (!latest || latest->attendDate <= attend.attendDate))
            latest = &attend;
    return latest;
}

// Searches all wars known, so the result may belong to an earlier one; its place() tells which. Of
// two joins with the same date the earlier row wins.
const GuildWarBattleJoin* GuildWarSeason::JoinOf(std::uint64_t userId) const {
    const GuildWarBattleJoin* latest = nullptr;
    for (const GuildWarBattleJoin& join : myGuildBattleJoins)
        if (join.userId == userId && (!latest || latest->joinDate < join.joinDate)) latest = &join;
    return latest;
}

// Without a town, value_or puts in the declaration's own town, so that comparison holds for each
// row and any standing declaration in this war and world is enough.
bool GuildWarSeason::HasDeclared(const GuildWarScheduleDetail& detail, std::optional<int> townId) const {
    return std::ranges::any_of(myGuildAttends, [&](const GuildWarAttend& attend) {
        return attend.seasonDetailKey == detail.seasonDetailKey &&
               attend.pBattleWorldId == detail.pBattleWorldId && !attend.isCancelled() &&
               attend.pGuildwarTownId == townId.value_or(attend.pGuildwarTownId);
    });
}

// Finds the war's group and then the group with the index one lower in the same season: index 4
// looks for 3. The guild's record of its last neighbour must name exactly that war, this world and
// this town. Where no lower index is known, as at the start of a season, nothing is ruled out.
bool GuildWarSeason::WasLastNeighbour(const GuildWarScheduleDetail& detail, int townId,
                                      const GuildInfo& guild) const {
    const auto current = std::ranges::find_if(groups, [&](const GuildWarScheduleDetailGroup& group) {
        return group.seasonKey == detail.seasonKey && group.seasonDetailKey == detail.seasonDetailKey;
    });
    if (current == groups.end()) return false;
    const auto* const before = groups.Find(std::array{current->seasonKey, current->groupIndex - 1});
    return before && before->seasonKey == guild.guildwar_adjacent_season_key &&
           before->seasonDetailKey == guild.guildwar_adjacent_season_detail_key &&
           detail.pBattleWorldId == guild.guildwar_adjacent_battleworld_id &&
           townId == guild.guildwar_adjacent_town_id;
}

bool GuildWarSeason::RepeatsNeighbour(const GuildWarScheduleDetail& detail, int townId,
                                      const GuildWarMember& me) const {
    // Beyond the record of the last war, the guild must now hold a town in this world that is
    // linked to the target.
    return WasLastNeighbour(detail, townId, me.guild) &&
           std::ranges::any_of(towns, [&](const GuildWarWorldTown& town) {
               const GuildWarTown* const row = Rows<GuildWarTown>()[town.pGuildwarTownId];
               return me.guildId != 0 && town.ownerGuildId == me.guildId &&
                      town.pBattleWorldId == detail.pBattleWorldId && row &&
                      std::ranges::count(row->linkedTown, townId) > 0;
           });
}

std::map<int, GuildWarSeason::TownState> GuildWarSeason::TownStates(const GuildWarScheduleDetail& detail,
                                                                    const GuildWarMember& me,
                                                                    DateTime now) const {
    using enum GuildWarScheduleDetailDateType;
    // emplace leaves an existing entry alone, so the order of the steps below sets the priority: a
    // town that the guild defends stays Defencing even if a later step names it. Towns without an
    // entry have no state to show.
    std::map<int, TownState> states;
    const auto type = detail.DateTypeAt(now);
    const bool isFight = type == combat_wait || type == combat;
    if (type == None || type == armistice) return states;

    // Holding towns in another world alone leaves this set filled but the list for this world
    // empty, so no town is offered here.
    std::set<int> mine;  // the guild's towns in all worlds
    std::vector<const GuildWarWorldTown*> here;
    for (const GuildWarWorldTown& town : towns) {
        if (me.guildId == 0 || town.ownerGuildId != me.guildId) continue;
        mine.insert(town.pGuildwarTownId);
        if (town.pBattleWorldId == detail.pBattleWorldId) here.push_back(&town);
    }
    if (isFight)
        for (const GuildWarWorldTown* const town : here)
            states.emplace(town->pGuildwarTownId, TownState::Defencing);
    bool hasDeclared = false;
    for (const GuildWarAttend& attend : myGuildAttends) {
        if (attend.seasonDetailKey != detail.seasonDetailKey || attend.isCancelled()) continue;
        // Set before the world is compared: a declaration in another world of the same war also
        // uses up the guild's choice, and no further towns are offered.
        hasDeclared = true;
        if (attend.pBattleWorldId == detail.pBattleWorldId)
            states.emplace(attend.pGuildwarTownId, isFight ? TownState::Attacking : TownState::Attended);
    }
    if (isFight || hasDeclared) return states;

    // A guild with towns declares war on their neighbours; one without may choose any town.
    const auto& rows = Rows<GuildWarTown>();
    if (mine.empty()) {
        for (const GuildWarTown& row : rows) {
            const auto* const town =
                towns.Find(GuildWarWorldTown::Key{detail.seasonKey, detail.pBattleWorldId, row.id});
            // Towns with an ownerCheck of 1 are offered to a guild without land just when another
            // player guild holds them. This fits CheckDeclare, which asks for a neighbouring town
            // if such a town has an NPC owner or none.
            if (row.ownerCheck != 1 || (town && !town->isOwnerNPC()))
                states.emplace(row.id, TownState::Attendable);
        }
    }
    for (const GuildWarWorldTown* const town : here) {
        const GuildWarTown* const row = rows[town->pGuildwarTownId];
        if (!row) continue;
        // Skips ids that aren't positive, towns the guild already holds, and the neighbour it
        // attacked in the war before.
        for (const int id : row->linkedTown)
            if (id > 0 && !mine.contains(id) && !WasLastNeighbour(detail, id, me.guild))
                states.emplace(id, TownState::Attendable);
    }
    return states;
}

GuildWarSeason::DeclareCheck GuildWarSeason::CheckDeclare(const GuildWarScheduleDetail& detail, int townId,
                                                          const GuildWarMember& me) const {
    using enum EnumData::GuildJopType;
    constexpr int leastLevel = 5;
    DeclareCheck check;
    // The three conditions are set apart so that a caller can tell which one failed. Grade needs
    // one of three guild jobs and a guild level of at least 5: a Commander in a guild of level 4
    // fails it.
    check.isFree = !HasDeclared(detail);
    check.hasGrade =
        (me.job == Commander || me.job == Adviser || me.job == General) && me.guild.level >= leastLevel;
    const auto townOf = [&](int id) {
        return towns.Find(GuildWarWorldTown::Key{detail.seasonKey, detail.pBattleWorldId, id});
    };
    const GuildWarTown* const row = Rows<GuildWarTown>()[townId];
    const GuildWarWorldTown* const town = townOf(townId);
    // ownsNeighbour stays true wherever the question doesn't arise: after an earlier declaration,
    // for an unknown town, or when a player guild holds the target. A true value therefore doesn't
    // prove that the guild owns a neighbour.
    if (check.isFree && row && row->ownerCheck == 1 && (!town || town->isOwnerNPC()))
        check.ownsNeighbour = std::ranges::any_of(row->linkedTown, [&](int id) {
            const GuildWarWorldTown* const neighbour = id > 0 ? townOf(id) : nullptr;
            return neighbour && me.guildId != 0 && neighbour->ownerGuildId == me.guildId;
        });
    return check;
}

bool GuildWarSeason::CanJoin(const GuildWarScheduleDetail& detail, int townId,
                             const GuildWarMember& me) const {
    const GuildWarWorldTown* const town =
        towns.Find(GuildWarWorldTown::Key{detail.seasonKey, detail.pBattleWorldId, townId});
    // Owners join as defenders, which needs at least one standing attack. Other guilds need a
    // declaration of their own with the status Complete; one that is still at Attend isn't enough.
    if (town && me.guildId != 0 && town->ownerGuildId == me.guildId)
        return !AttackersOf(detail, townId).empty();
    return std::ranges::any_of(myGuildAttends, [&](const GuildWarAttend& attend) {
        return attend.status == EGuildWarAttendStatus::Complete && attend.pGuildwarTownId == townId &&
               attend.pBattleWorldId == detail.pBattleWorldId &&
               attend.seasonDetailKey == detail.seasonDetailKey && attend.guildId == me.guildId;
    });
}

std::optional<std::uint64_t> GuildWarSeason::MinimumActivity(const GuildWarScheduleDetail& detail, int townId,
                                                             DateTime now) const {
    using enum GuildWarScheduleDetailDateType;
    const auto attackers = AttackersOf(detail, townId);
    const GuildWarTown* const row = Rows<GuildWarTown>()[townId];
    // 0 means that a place is still free, or that the town has no row; an empty result means that
    // no attacker can be pushed out.
    if (!row || std::ssize(attackers) < GuildWar::MostAttackers(*row)) return 0;
    const auto type = detail.DateTypeAt(now);
    std::optional<std::uint64_t> least;
    if (type != adjacent_town && type != normal) return least;
    for (const GuildWarAttend* const attend : attackers) {
        const auto points = attendGuildPoints.find(attend->guildId);
        // In the normal phase, attackers who declared as neighbours can't be pushed out, and
        // guilds without known points are left out in both phases. With 900, 500 and 700 points
        // the result is 500; if the guild with 500 is a neighbour, it is 700 in the normal phase.
        if (points == attendGuildPoints.end() || (type == normal && attend->isAdjacentTown)) continue;
        least = std::min(least.value_or(points->second), points->second);
    }
    return least;
}
