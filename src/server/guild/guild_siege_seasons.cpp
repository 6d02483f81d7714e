// Schedules the sieges between guilds, and keeps the state of their wars.
#include "guild/siege/siege_slots.h"
#include "server/guild/guild_siege.h"
#include "server/people/mail.h"

using GuildPermission = EnumData::GuildPermission;

namespace Siege {

namespace {

// The steps of one war, in the order in which it passes through them. The order matters: Move
// compares phases with >=, and ToldLeague sends the client the bare number. No record holds a
// phase; PhaseAt works it out from the time whenever somebody asks.
enum class Phase { Standby, Facility, Fortress, Result };

// One record for each guild that has come into contact with sieges, under the guild's own id. It
// is apart from the record in "guilds", which holds experience and the automatic application.
ServerRecords& Guilds(World& world) { return world.common()["siegeGuilds"]; }
ServerRecords& Wars(World& world) { return world.common()["siegeWars"]; }
// A missing member reads as 0, and 0 stands for "none" in leagues, opponents and wars alike.
Key IdOf(const json::object& record, const char* member) { return JsonObject(record).Get(member, Key{0}); }

// The id of a season is the time when it begins.
Key SeasonAt(DateTime begin) { return static_cast<Key>(begin.ticks()); }

// A war moves on by itself when no officer does it.
Phase PhaseAt(const World& world, const json::object& war, DateTime time) {
    // The season of the war itself, not the present one, so that a war of an earlier season comes
    // out as Result.
    const Season season = SeasonOf(world, war);
    const int order = Number(war, "war_order");
    // The earlier of two moments counts: the automatic one, or the date that an officer's request
    // wrote. Without such a date MaxValue leaves the automatic one. With 1260 minutes, Facility
    // comes 315 minutes after the war's begin at the latest, Fortress after 630.
    const auto hasCome = [&](const char* date, double part) {
        const DateTime byItself = season.WarBegin(order) + TimeSpan::FromMinutes(season.minutes * part);
        return time >= std::min(byItself, JsonObject(war).Get(date, DateTime::MaxValue));
    };
    // Asked from the last phase backwards, because the conditions of earlier phases still hold
    // later on.
    return time >= season.WarEnd(order)     ? Phase::Result
           : hasCome("change_date", 1 / 2.) ? Phase::Fortress
           : hasCome("start_date", 1 / 4.)  ? Phase::Facility
                                            : Phase::Standby;
}
Phase PhaseOf(const World& world, const json::object& war) { return PhaseAt(world, war, world.Now()); }

// ---- Leagues

int PointsOf(World& world, Key league, Key guildId) {
    int points = 0;
    // A guild attacks in some of the league's wars and defends in the others, so each war adds the
    // points of its side. The guild must be one of the league's two: a stranger would be counted
    // as the defender everywhere.
    for (const auto& [srl, war] : Wars(world))
        if (IdOf(war, "league_id") == league)
            points +=
                IdOf(war, "atk_guild_id") == guildId ? Number(war, "atk_point") : Number(war, "def_point");
    return points;
}
// Whether somebody still fights a battle that counts for the league.
bool IsBeingFought(World& world, Key league) {
    // A player's battle counts when it is open, belongs to a siege, and its war is part of this
    // league. Enter waits for such battles before it settles, as their points may still change the
    // outcome.
    return std::ranges::any_of(world.holders(), [&](auto& holder) {
        const json::object* const battle = holder.second["_battle"].Find(1);
        if (!battle || IdOf(*battle, "openSrl") == 0 || IdOf(*battle, "guildSiege") == 0) return false;
        const json::object* const war = Wars(world).Find(IdOf(*battle, "siegeWar"));
        return war && IdOf(*war, "league_id") == league;
    });
}
// Decides who has won the league of the guild's last season, and tells its players.
void Settle(World& world, json::object& guild, Key guildId) {
    // Both ids are read before they are cleared. Clearing them lets each guild settle a league
    // only once: the next call finds 0 and returns.
    const Key league = IdOf(guild, "last_league"), opponent = IdOf(guild, "last_opponent");
    SetAll(guild, {"last_league", "last_opponent"}, 0);
    if (league == 0) return;
    const int lead = PointsOf(world, league, guildId) - PointsOf(world, league, opponent);
    // A draw changes neither the counters nor the rating; the players get a letter all the same.
    if (lead != 0) {
        const char* const outcome = lead > 0 ? "win" : "lose";
        guild[outcome] = NumberOf(guild, outcome) + 1;
        // The rating begins at 1000, gains 20 or loses 15, and stops at zero: a loss at 10 gives
        // 0, not -5.
        guild["mmr"] = std::max<std::int64_t>(0, NumberOf(guild, "mmr", 1000) + (lead > 0 ? 20 : -15));
    }
    // Those who are in the guild now get the letter, whoever fought; members played by the
    // computer get none.
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (!member.contains("computer") && GuildOf(world, uid) == guildId)
            SendMail(world, world.Of(uid),
                     {{"type", mailOfTheGame},
                      {"title", "연합 공방전"},
                      {"message", lead > 0 ? "우리 연합이 공방전 리그에서 승리하였습니다."
                                  : lead < 0 ? "우리 연합이 공방전 리그에서 패배하였습니다."
                                             : "우리 연합의 공방전 리그가 무승부로 끝났습니다."}});
}

// Ends the league's wars whose time is over. Nobody may have looked at them: the computer's people have
// attacked all the same. After each war all defenders stand again.
void FinishWars(World& world, Key league) {
    // The first wars are finished completely before the second ones, since Prepare must put the
    // defenders back on their feet in between.
    for (const int order : {1, 2}) {
        // The ids are gathered first, so that no record changes while the loop still walks over
        // the wars.
        std::vector<Key> ended;
        for (const auto& [srl, war] : Wars(world))
            if (IdOf(war, "league_id") == league && Number(war, "war_order") == order &&
                !war.contains("is_finished") && PhaseOf(world, war) == Phase::Result)
                ended.push_back(srl);
        // All attacks of this order come before the first Prepare; otherwise defenders could be
        // restored while a war of the same order is still to be fought out.
        for (const Key srl : ended) LetPeopleAttack(world, srl);
        for (const Key srl : ended) {
            json::object& war = Wars(world).Change(srl);
            // Keeps the war from being finished again, and lets ForgetOldBattles drop its battles.
            war["is_finished"] = 1;
            // The defending guild may no longer exist; then there is nobody to prepare.
            if (world.common()["guilds"].Find(IdOf(war, "def_guild_id")))
                Prepare(world, IdOf(war, "def_guild_id"));
        }
    }
}

// Defenders' records count the battles of a month. A war that isn't finished yet needs its own, however old
// they are: they tell who has attacked.
void ForgetOldBattles(World& world) {
    ServerRecords& battles = world.common()["siegeBattles"];
    std::vector<Key> old;
    for (const auto& [srl, battle] : battles) {
        const json::object* const war = Wars(world).Find(IdOf(battle, "war_id"));
        // A battle goes when its war is gone or finished and it is older than 30 days. One without
        // a date reads as MinValue and so counts as old.
        if ((!war || war->contains("is_finished")) &&
            JsonObject(battle).Get("reg_date", DateTime::MinValue) < world.Now() - TimeSpan::FromDays(30))
            old.push_back(srl);
    }
    for (const Key srl : old) battles.Remove(srl);
}

// Brings the guild into the present season and war: for each war all defenders stand again. The last season
// is settled as soon as its battles are over.
json::object& Enter(World& world, Key guildId) {
    const Season season = SeasonOf(world);
    const json::object* const known = Guilds(world).Find(guildId);
    // Season and war are kept as one number, the season's id plus the war's order. Ids are ticks
    // and seasons begin minutes apart at least, so the small addition can't run into another
    // season.
    const bool isHere = known && IdOf(*known, "war") == season.id() + static_cast<Key>(season.warOrder());
    // The usual case: the guild is in the present war and has no earlier league left to settle.
    if (isHere && IdOf(*known, "last_league") == 0) return Guilds(world).Change(guildId);
    json::object& guild = Guilds(world).ChangeOrAdd(guildId);
    // Must come before the season changes below, while the record still names the league whose
    // wars are to be finished.
    if (!isHere) FinishWars(world, IdOf(guild, "league"));
    if (IdOf(guild, "season") != season.id()) {
        // If an even older league is still open, it is settled now, battles or not, because the
        // next lines overwrite its ids.
        Settle(world, guild, guildId);
        guild["last_league"] = IdOf(guild, "league");
        guild["last_opponent"] = IdOf(guild, "opponent");
        guild["season"] = season.id();
        ForgetOldBattles(world);
        // With league 0 the guild is free again, and LeagueOf may match it anew.
        SetAll(guild, {"league", "opponent"}, 0);
    }
    // Also reached within the same war, by guilds that had to wait for a battle. With no last
    // league, Settle returns at once.
    if (!IsBeingFought(world, IdOf(guild, "last_league"))) Settle(world, guild, guildId);
    // Prepare must run only once per war: a second time it would raise defenders who have already
    // been beaten.
    if (isHere) return guild;
    guild["war"] = season.id() + static_cast<Key>(season.warOrder());
    Prepare(world, guildId);
    return guild;
}

bool AppliesByItself(World& world, Key guildId, Key season) {
    const json::object& guild = world.common()["guilds"][guildId];
    // Ids of seasons are times, so <= means that the setting holds from that season on. Without
    // "autoapply_from" it holds for all seasons.
    return Number(guild, "autoapply_siegewar") != 0 && IdOf(guild, "autoapply_from") <= season;
}
bool TakesPart(World& world, Key guildId, Key season) {
    const json::object* const guild = Guilds(world).Find(guildId);
    return (guild && IdOf(*guild, "applied") == season) || AppliesByItself(world, guildId, season);
}
// Finds the opponent whose experience is nearest to the guild's.
void Match(World& world, Key guildId) {
    const Key season = SeasonOf(world).id();
    const auto experience = [&](Key id) { return NumberOf(world.common()["guilds"][id], "exp"); };
    Key opponent = 0;
    for (const auto& [other, record] : world.common()["guilds"]) {
        if (other == guildId || !TakesPart(world, other, season)) continue;
        // Enter comes first because the record may still name a league of an earlier season. What
        // is left after it is a league of this season, so that guild is taken.
        if (IdOf(Enter(world, other), "league") != 0) continue;
        const auto distance = [&](Key id) { return std::abs(experience(id) - experience(guildId)); };
        // Of two equally near guilds the first one met stays. With 500 experience, a guild at 560
        // (distance 60) beats one at 420 (distance 80).
        if (opponent == 0 || distance(other) < distance(opponent)) opponent = other;
    }
    // The guild stays without a league, and the next call of LeagueOf tries again.
    if (opponent == 0) return;
    ServerRecords& leagues = world.common()["siegeLeagues"];
    const Key league = leagues.KeyOf(leagues.Add({{"guild_id_01", guildId}, {"guild_id_02", opponent}}));
    // Writes both sides together, so that no guild has a league without an opponent. Each guild
    // attacks in two wars, order 1 and 2, which makes four wars in a league; WarOf relies on there
    // being one war for each order and side.
    for (const auto& [one, other] : {std::pair(guildId, opponent), {opponent, guildId}}) {
        json::object& guild = Guilds(world).Change(one);
        guild["league"] = league;
        guild["opponent"] = other;
        for (const int order : {1, 2})
            Wars(world).Add({{"league_id", league},
                             {"season", season},
                             {"war_order", order},
                             {"atk_guild_id", one},
                             {"def_guild_id", other},
                             {"atk_point", 0},
                             {"def_point", 0},
                             {"battle_cnt", 0},
                             {"recon_num", 0}});
    }
}

// ---- Requests

void GetSchedule(Call& call) {
    const Season season = SeasonOf(call.world);
    const Key guildId = OwnGuild(call);
    // The end of the second war is also the begin of the next season, so SeasonAt makes that
    // season's id from it.
    const DateTime next = season.WarEnd(2);
    // "autoStart" is the same quarter after which PhaseAt opens the facilities; the two must
    // change together.
    call.reply["schedule"] = {{"begin", DateOf(season.begin)},
                              {"end", DateOf(next)},
                              {"terms", json::array(4, season.minutes)},
                              {"autoStart", season.minutes / 4},
                              {"autoChange", 50},
                              {"limitDay", season.begin.ToString("yyyyMMdd")},
                              {"nextLimitDay", next.ToString("yyyyMMdd")},
                              {"isAppliedNext", TakesPart(call.world, guildId, SeasonAt(next))}};
}
void Apply(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarRegist);
    const Key next = SeasonAt(SeasonOf(call.world).WarEnd(2));
    // An application is for the next season only. A guild that applies automatically for it is
    // refused as well, like one that asks twice.
    Require(!TakesPart(call.world, guildId, next), "gswar_already_applied");
    Guilds(call.world).ChangeOrAdd(guildId)["applied"] = next;
}
void SetAutoApply(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarRegist);
    // The setting lives in the guild's general record, where AppliesByItself reads it, not in the
    // siege record.
    json::object& guild = call.world.common()["guilds"].Change(guildId);
    guild["autoapply_siegewar"] = call.arguments.Get("autoApply", false) ? 1 : 0;
    guild["autoapply_from"] =
        SeasonAt(SeasonOf(call.world).WarEnd(2));  // the present season goes on as it is
}

// Officers move on the war in which their guild attacks, unless it has come that far by itself.
void Move(Call& call, Phase from, const char* date) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    const Key warId = WarOf(call.world, guildId, true);
    // The client must name the very war in which its guild attacks now. The check for 0 is needed
    // since a missing argument and a missing war would both be 0 and seem to match.
    Require(warId != 0 && warId == call.arguments.Get("war_id", Key{0}), "gswar_not_found_war");
    json::object& war = Wars(call.world).Change(warId);
    const Phase phase = PhaseOf(call.world, war);
    // A phase beyond `from` is accepted: the war may have moved on by itself just before the
    // request. One that hasn't reached `from` is refused, so the fortress can't be opened during
    // Standby.
    Require(SeasonOf(call.world).isAttack() && phase >= from && phase != Phase::Result,
            "gswar_err_not_in_attack_phase");
    // Written only while the war still stands at `from`, so an earlier date is never replaced by a
    // later one.
    if (phase == from) war[date] = DateOf(call.world.Now());
    Tell(call);
}
void StartWar(Call& call) { Move(call, Phase::Standby, "start_date"); }
void ChangePhase(Call& call) { Move(call, Phase::Facility, "change_date"); }

void GetLeagueData(Call& call) {
    // Even this question can change the world: LeagueOf brings the guild into the present season
    // and may find it an opponent.
    Require(LeagueOf(call.world, OwnGuild(call)) != 0, "gswar_err_not_in_league");
    Tell(call);
}

const Serves seasons({{"/guildSiegeWar/getSchedule", GetSchedule},
                      {"/guildSiegeWar/apply", Apply},
                      {"/guildSiegeWar/setAutoApply", SetAutoApply},
                      {"/guildSiegeWar/startWar", StartWar},
                      {"/guildSiegeWar/changePhase", ChangePhase},
                      {"/guildSiegeWar/getLeagueData", GetLeagueData}});

}  // namespace

// A season has four equal parts of 21 hours, 84 hours in all. It follows from the clock alone, so
// it is the same for all guilds and nothing needs to be stored.
Season SeasonOf(const World& world) {
    constexpr double hours = 21;  // two seasons a week
    // A strongly shortened season could come out at zero minutes; at least 1 keeps the divisions
    // below valid.
    const int minutes =
        std::max(1, static_cast<int>(world.Shorten(TimeSpan::FromHours(hours)).totalMinutes()));
    const auto now = static_cast<std::int64_t>((world.Now() - DateTime::UnixEpoch).totalMinutes());
    // The whole-number division rounds down to the last begin of a season. With 1260 minutes a
    // season takes 5040: at minute 12000 it began at 10080, and 1920 / 1260 gives part 1 of 0 to
    // 3.
    const std::int64_t begin = now / (4 * minutes) * (4 * minutes);
    return {DateTime(DateTime::UnixEpoch.ticks()) + TimeSpan::FromMinutes(static_cast<double>(begin)),
            minutes, static_cast<int>((now - begin) / minutes)};
}

Season SeasonOf(const World& world, const json::object& war) {
    // Only the begin is exchanged. The running part stays that of the present season, so the
    // result is good for the war's begin and end, not for asking which war is on.
    Season season = SeasonOf(world);
    season.begin = DateTime(static_cast<std::int64_t>(IdOf(war, "season")));
    return season;
}

void SettleWars(World& world, Key guildId) {
    // Guilds without a siege record are left alone, as Enter would add one.
    if (Guilds(world).Find(guildId)) Enter(world, guildId);
}
Key LeagueOf(World& world, Key guildId) {
    const json::object& guild = Enter(world, guildId);
    // Match writes the league into this same record, which is why it is read again below. The
    // reference must stay valid while Match adds records of other guilds.
    if (IdOf(guild, "league") == 0 && TakesPart(world, guildId, SeasonOf(world).id())) Match(world, guildId);
    return IdOf(guild, "league");
}
Key OpponentOf(World& world, Key guildId) {
    if (LeagueOf(world, guildId) == 0) return 0;
    const Key opponent = IdOf(Guilds(world)[guildId], "opponent");
    if (!world.common()["guilds"].Find(opponent)) return 0;  // the guild was dissolved
    // The opponent's players may not have looked in yet; without this its defenders wouldn't be
    // ready for the present war.
    Enter(world, opponent);
    return opponent;
}
Key WarOf(World& world, Key guildId, bool attacks) {
    const Key league = LeagueOf(world, guildId);
    // Gives the war of the present order in which the guild has the wanted side, or 0 when it has
    // no league.
    for (const auto& [srl, war] : Wars(world))
        if (league != 0 && IdOf(war, "league_id") == league &&
            IdOf(war, attacks ? "atk_guild_id" : "def_guild_id") == guildId &&
            Number(war, "war_order") == SeasonOf(world).warOrder())
            return srl;
    return 0;
}
bool IsOpen(World& world, Key warId, Slot slot, DateTime time) {
    const Phase phase = PhaseAt(world, Wars(world)[warId], time);
    // Each kind of slot is open in its own phase only: once the fortress can be attacked, the
    // other slots are closed.
    return phase == (GuildManager::IsFortressSlot(slot) ? Phase::Fortress : Phase::Facility);
}

json::object ToldLeague(World& world, Key guildId) {
    const Key league = LeagueOf(world, guildId);
    if (league == 0) return {{"league", {{"league_id", 0}}}};
    json::object told = world.common()["siegeLeagues"][league];
    told["league_id"] = league;
    told["tier"] = 1;
    told["limit_day"] = SeasonOf(world).WarEnd(2).ToString("yyyyMMdd");
    json::array wars, attacks, defences, former;
    for (const auto& [srl, record] : Wars(world)) {
        if (IdOf(record, "league_id") != league) continue;
        json::object war = record;
        war["war_id"] = srl;
        war["phase"] = ToInt(PhaseOf(world, record));
        wars.push_back(std::move(war));
    }
    // Battles of the present league are told in full. Those of other leagues in which the guild
    // took part are named as deleted, so that the client drops them.
    for (const auto& [srl, record] : world.common()["siegeBattles"]) {
        if (IdOf(record, "league_id") != league) {
            if (IdOf(record, "atk_guild_id") == guildId || IdOf(record, "def_guild_id") == guildId)
                former.push_back({{"battle_id", srl}});
            continue;
        }
        const bool isAttack = IdOf(record, "atk_guild_id") == guildId;
        json::object battle = record;
        battle["battle_id"] = srl;
        // Either way this is the guild's own player: the attacker among its attacks, the defender
        // among its defences.
        battle["user_id"] = record.at(isAttack ? "atk_user_id" : "def_user_id");
        (isAttack ? attacks : defences).push_back(std::move(battle));
    }
    // Both lists get the same former ids. The copy has to be made before the move, or "atks" would
    // find the array empty.
    return {{"league", std::move(told)},
            {"wars", {{"upserted", std::move(wars)}}},
            {"atks", {{"upserted", std::move(attacks)}, {"deleted", former}}},
            {"defs", {{"upserted", std::move(defences)}, {"deleted", std::move(former)}}}};
}
json::object ToldStanding(World& world, Key guildId) {
    json::object told = Enter(world, guildId);
    told["guild_id"] = guildId;
    told["tier"] = 1;
    // Written back so that the comparison below has a number even for a guild that hasn't finished
    // a league.
    told["mmr"] = NumberOf(told, "mmr", 1000);
    told["rank"] = 1;
    // The rank is one more than the number of guilds with a higher rating, so equals share it:
    // 1020, 1020 and 1000 give ranks 1, 1 and 3.
    for (const auto& [other, guild] : Guilds(world))
        if (NumberOf(guild, "mmr", 1000) > NumberOf(told, "mmr")) told["rank"] = NumberOf(told, "rank") + 1;
    return told;
}

}  // namespace Siege
