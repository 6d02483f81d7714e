/*
 * Fills the record of a guild member from the server's JSON and works out what its figures are
 * worth at the current server time. Several kinds of reply are read into the same fields, so one
 * record can be completed step by step. Weekly figures are stored with their week and compared
 * with the server's clock when they are asked for, so they drop to 0 in a new week without a new
 * reply. The defence decks and the siege user info are created when their first data arrives.
 */
#include "guild/guild_member.h"

#include "core/game_time.h"
#include "core/texts/localized_text.h"
#include "data/level_util.h"
#include "data/tables/guilds.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war_decks.h"
#include "net/server_time.h"
#include "player/missions/common_missions_distribution.h"

namespace {

// The first day of this week, or of an earlier one, in the game's zone, as the server writes it.
int WeekSince(DayOfWeek firstDay, int weeksAgo = 0) {
    // On Wednesday, 11 March 2020, Monday gives 20200309, or 20200302 for a week ago. The days are
    // subtracted before the date is split into digits, so that months and years roll over.
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    const DateTime first = Util::BeginOfWeek(now, firstDay) - TimeSpan::FromDays(7 * weeksAgo);
    return first.year() * 10000 + first.month() * 100 + first.day();
}

// Reads a figure and its week. When the week is missing, some figures keep the known one, others no longer
// count.
template <class Figure>
void ReadFigure(const JsonObject& json, const std::string& key, const char* weekKey, bool keepsWeek,
                Figure& figure) {
    json.Read(key, figure.value);
    // Week 0 equals no real week, so a figure whose week isn't sent counts as 0.
    if (!keepsWeek) figure.week = 0;
    json.Read(key + weekKey, figure.week);
}

}  // namespace

int GuildMember::WeeklyFigure::Now() const {
    return latest.week == WeekSince(DayOfWeek::Monday) ? latest.value : 0;
}
// Once the week has turned, the latest figure of an older reply is the one of last week. With
// latest 50 of 20200309 and before 30 of 20200302, on 16 March 2020 Now gives 0 and this gives 50.
int GuildMember::WeeklyFigure::Before() const {
    const int lastWeek = WeekSince(DayOfWeek::Monday, 1);
    return before.week == lastWeek ? before.value : latest.week == lastWeek ? latest.value : 0;
}
int GuildMember::weeklyCompetitionPoint() const {
    return m_competitionPoint.week == WeekSince(DayOfWeek::Wednesday) ? m_competitionPoint.value : 0;
}
int GuildMember::dailyRaidRage() const {
    return Util::GetGMTTime(m_rageAddedDate).date() == Util::GetGMTTime(ServerTime::Now()).date()
               ? m_dailyRaidRage
               : 0;
}

// The required keys are checked before anything is written, so a reply that lacks one leaves the
// record as it was.
void GuildMember::Read(const JsonObject& json) {
    for (const char* const key : {"user_id", "guild_id", "guild_point", "name", "exp", "guild_job",
                                  "total_contribution", "total_activity_point"})
        if (!json.Find(key)) throw JsonError("a guild member without " + std::string(key));
    json.Read("user_id", uid);
    json.Read("guild_id", guildId);
    const int pointsBefore = guildPoint;
    json.Read("guild_point", guildPoint);
    json.Read("name", name);
    json.Read("exp", exp);
    rank = LevelUtil::GetUserLevel(exp);
    const std::string job = text::ToLower(json.Get("guild_job", ""));
    // Only the first letter counts, in lower case: a text that begins with "C" becomes Job{'c'}.
    guildJob = job.empty() ? Job::Independent : Job{job[0]};
    json.Read("reg_date", regDate);
    json.Read("upd_date", updDate);
    json.Read("leave_date", leaveDate);
    json.Read("join_date", joinDate);
    json.Read("free_date", freeDate);
    json.Read("last_played", lastPlayedDate);
    json.Read("total_contribution", totalContribution);
    json.Read("total_activity_point", totalActivityPoint);

    json.Read("daily_raid_rage", m_dailyRaidRage);
    json.Read("rage_added_date", m_rageAddedDate);
    ReadFigure(json, "weekly_raid_rage", "_mow", false, m_raidRage.latest);
    ReadFigure(json, "before_weekly_raid_rage", "_mow", true, m_raidRage.before);
    ReadFigure(json, "weekly_contribution", "_mow", false, m_contribution.latest);
    ReadFigure(json, "before_weekly_contribution", "_mow", false, m_contribution.before);
    ReadFigure(json, "weekly_activity_point", "_mow", true, m_activityPoint.latest);
    ReadFigure(json, "before_weekly_activity_point", "_mow", true, m_activityPoint.before);
    ReadFigure(json, "weekly_competition_point", "_wow", false, m_competitionPoint);
    // Compares addresses, not ids: only the record that the manager holds as the player's own
    // reports its change of points, a copy of it doesn't. pointsBefore has to be taken before
    // guild_point is read.
    if (this == GuildManager::myInfo())
        CommonMissionsDistribution::CheckGoods(uid, pointsBefore, guildPoint,
                                               EnumData::GoodsType::GuildPoint);
    deserializeCallback.Raise();
}
// Reads no user id, so the caller has to pick the right record first. The level sent here replaces
// the one that Read works out from exp.
void GuildMember::ReadDetail(const JsonObject& json) {
    json.Read("rank", rank);
    json.Read("name", name);
    json.Object("combat_power").Read("point", combatPower);
    json.Read("last_played", lastPlayedDate);
}
void GuildMember::ReadApplicant(const JsonObject& json) {
    json.Read("user_id", uid);
    json.Read("guild_id", guildId);
    json.Read("reg_date", regDate);
    json.Read("upd_date", updDate);
    joinDate = regDate;  // the day when they asked to join
    lastPlayedDate = updDate;
    guildJob = Job::Applicant;
}
void GuildMember::ReadDonations(const json::array& donations) {
    // The sums start again with each list, so reading the same list twice doesn't double them, and
    // an empty list leaves 0.
    donatedGold = donatedSilver = 0;
    for (const json::value& json : donations) {
        const JsonObject donation(json);
        donatedGold += donation.Get("gold", 0);
        donatedSilver += donation.Get("silver", 0);
    }
}

void GuildMember::ForgetSieges() {
    siegeWarDefenceDecks.reset();
    siegeWarAttackDeck.reset();
    supportDeck.reset();
    siegeWarUserInfo.reset();
    stat = {};
    warStat = {};
    atkInfo = defInfo = {};
}

int GuildMember::GetPresentLimit(const GuildPresent& present) const {
    if (present.contribution.empty()) return 0;
    // The last bound may be 0: that tier has no upper end.
    const auto bound =
        std::ranges::find_if(present.contribution, [this](int most) { return most >= totalActivityPoint; });
    // With the bounds 100, 500, 0, a member with 80 or 100 points gets index 0, and one with 300
    // gets 1. 900 points match no bound and give 3, one past the end, for which Nearest has to
    // supply the last limit.
    return present.maxLimit.Nearest(static_cast<int>(bound - present.contribution.begin()));
}

GuildMember GuildMember::Npc(std::uint64_t uid, std::uint64_t guildId) {
    GuildMember soldier;
    soldier.uid = uid;
    soldier.guildId = guildId;
    soldier.name = LocalizedText("증원군{0}", uid).Build();
    soldier.rank = 1;
    soldier.guildJob = Job::Npc;
    return soldier;
}

void GuildMember::CompetitionUserInfo::Read(const JsonObject& json) {
    json.Read("tier_grade", tier_grade);
    json.Read("rank", rank);
    json.Read("point", point);
}

// ---- Sieges

GuildSiegeWarDefenceDeck* GuildMember::GetSiegeWarDefenceDeck(int slot) const {
    return siegeWarDefenceDecks ? (*siegeWarDefenceDecks)[slot] : nullptr;
}
bool GuildMember::hasValidAttackEntry() const {
    return siegeWarAttackDeck && !siegeWarAttackDeck->isNeedSetting();
}
void GuildMember::DeserializeSiegeWarDefenceEtcInfo(const JsonObject& json) {
    if (!siegeWarUserInfo) siegeWarUserInfo.emplace();
    siegeWarUserInfo->Read(json);
}
void GuildMember::DeserializeOneSiegeWarDefenceDeck(const JsonObject& json) {
    if (!siegeWarDefenceDecks) siegeWarDefenceDecks = std::make_shared<GuildSiegeWarDefenceDecks>();
    siegeWarDefenceDecks->DeserializeOne(json);
}
