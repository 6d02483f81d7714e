/*
 * Keeps the server's records of the world boss and works out from them what the client shows. Each
 * request here hands its reply to Deserialize, which merges the rows into deques by key and raises
 * deserializeCallback. Season picks the season by server time, and the other lookups choose
 * records that belong to it. The functions in WorldBossUtil combine these records with the data
 * tables into a status, start times, rewards and a badge count, and store nothing. As the clock
 * takes part, their results can change without a new reply.
 */
#include "modes/world_boss/worldboss_data_set.h"

#include "core/client_const.h"
#include "data/tables/world_boss.h"
#include "engine/application.h"
#include "net/server_time.h"
#include "player/goods/user_season_passes.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

COMPONENT(WorldbossDataSet)

using Worldboss::SeasonStatus;

// ---- The records

std::string WorldBossOfPhase::KeyOf(const std::string& yyyymmdd, int phase) {
    // Date and phase together name a record, as a phase number alone repeats in every season.
    // Phase 2 gives the date followed by "_2". Phases count from 0, so a negative one names
    // nothing.
    return yyyymmdd.empty() || phase < 0 ? "" : yyyymmdd + "_" + std::to_string(phase);
}
void WorldBossOfPhase::Read(const JsonObject& json) {
    json.Read("yyyymmdd", yyyymmdd);
    json.Read("phase", phase);
    json.Read("worldboss_id", worldbossId);
}

void WorldBossServerSeason::Read(const JsonObject& json) {
    json.Read("yyyymmdd", yyyymmdd);
    json.Read("phase", phase);
    json.Read("season_id", seasonId);
    json.Read("start_date", startDate);
    json.Read("off_date", offDate);
    json.Read("end_date", endDate);
}

// Replies can overtake each other: sums of all players never shrink, and ends only come earlier.
static void ReadGrowing(const JsonObject& json, const char* member, std::uint64_t& value) {
    // If 700 is stored and a late reply says 650, 700 stays. A missing member falls back to the
    // stored value and changes nothing.
    value = std::max(value, json.Get(member, value));
}
static void ReadCompleteDate(const JsonObject& json, DateTime& date) {
    const DateTime told = json.Get("complete_date", date);
    // MinValue stands for a date not yet known, so the first one told is taken as it is. After
    // that only an earlier one replaces it: 11:50 replaces 12:00, and a late reply with 12:00 is
    // then ignored.
    if (date == DateTime::MinValue || told < date) date = told;
}

void WorldBossContribution::Read(const JsonObject& json) {
    WorldBossOfPhase::Read(json);
    json.Read("max_payment", maxPayment);
    ReadGrowing(json, "cur_payment", curPayment);
    json.Read("start_date", startDate);
    ReadCompleteDate(json, completeDate);
}

void WorldBossInstance::Read(const JsonObject& json) {
    WorldBossOfPhase::Read(json);
    // The members count from 1 and the array from 0: passive1 goes to passives[0].
    for (std::size_t i = 0; i < passives.size(); ++i)
        json.Read("passive" + std::to_string(i + 1), passives[i]);
    json.Read("max_hp", maxHp);
    // Merged like a sum that only grows, so a lower value from a late reply is dropped.
    ReadGrowing(json, "cur_hp", curHp);
    json.Read("start_date", startDate);
    json.Read("end_date", endDate);
    ReadCompleteDate(json, completeDate);
}
// The start plus the boss's minActiveTime in seconds, or MinValue if the boss has no table row.
DateTime WorldBossInstance::earlyClearDate() const {
    const WorldBoss* const boss = Rows<WorldBoss>()[worldbossId];
    return boss ? startDate + TimeSpan::FromSeconds(boss->minActiveTime) : DateTime::MinValue;
}

void WorldBossPhaseInfo::Read(const JsonObject& json) {
    WorldBossOfPhase::Read(json);
    json.Read("payment_point", paymentPoint);
    json.Read("participation_count", participationCount);
    json.Read("free_participated_count", freeParticipatedCount);
    json.Read("last_damage", lastDamage);
    json.Read("max_damage", maxDamage);
    // Sent as a number. A row without it counts as not received.
    rewardReceived = json.Get("reward_received", 0) != 0;
    json.Read("release_date", releaseDate);
}
// The free fights count only with the season pass. With 3 free ones of which 1 is used, and a
// participationCount of 2, a pass holder has 2 + 2 = 4 left, others 2. The free part stops at 0,
// so it can't eat into participationCount.
int WorldBossPhaseInfo::remainParticipationCount() const {
    const bool hasPass = Mine().userSeasonPasses->cashshopItemPurchased();
    const int free = ClientConst::FreeParticipationCountBySeasonPass - freeParticipatedCount;
    return participationCount + (hasPass ? std::max(0, free) : 0);
}

void WorldBossSeasonInfo::Read(const JsonObject& json) {
    json.Read("yyyymmdd", yyyymmdd);
    json.Read("total_token", totalToken);
    json.Read("token", token);
}
void WorldBossShopHistory::Read(const JsonObject& json) {
    json.Read("yyyymmdd", yyyymmdd);
    json.Read("shop_id", shopId);
    json.Read("purchase_count", purchaseCount);
}

// ---- Data from the server

template <class Record>
bool WorldbossDataSet::Merge(const JsonObject& packet, const char* member, std::deque<Record>& records) {
    bool hasMerged = false;
    // Only "upserted" rows are handled: records are added or updated here, never removed.
    for (const json::value& row : packet.Object(member).Array("upserted")) {
        const std::string key = Record::KeyOf(JsonObject(row));
        if (key.empty()) continue;
        auto record = std::ranges::find(records, key, &Record::key);
        if (record == records.end()) {
            // Adding at the end of a deque leaves references to its other elements valid. The
            // lookups below hand out pointers into these deques, so a vector would not do here.
            record = records.emplace(records.end());
            record->key = key;
        }
        record->Read(JsonObject(row));
        hasMerged = true;
    }
    return hasMerged;
}

void WorldbossDataSet::Deserialize(const Reply& reply) {
    // A failed reply leaves all the records as they were, so the request routines needn't check it
    // themselves.
    if (!reply.success()) return;
    const JsonObject packet = reply.packet();
    // Rank values are read before the callback, so listeners already see the new ones. By
    // themselves they don't raise it.
    packet.Read("myRankIdx", m_rankIdx);
    packet.Read("myRankPct", m_rankPct);
    // An array rather than a chain of ||, which would stop at the first success and skip the other
    // merges. The callback comes after all six, once per reply, so listeners never see half of it.
    const bool isNews[] = {Merge(packet, "worldbossSeason", m_seasons),
                           Merge(packet, "worldbossContributions", m_contributions),
                           Merge(packet, "worldbossInstances", m_instances),
                           Merge(packet, "worldbossPhaseInfos", m_phaseInfos),
                           Merge(packet, "worldbossSeasonInfos", m_seasonInfos),
                           Merge(packet, "worldbossShopHistorys", m_shopHistories)};
    if (std::ranges::count(isNews, true) > 0) deserializeCallback.Raise();
}

// Callers can ask freely: at most one request starts in 10 seconds, and a caller who comes while
// one is running waits for that one. Its own showIndicator then has no effect.
engine::Routine WorldbossDataSet::RequestWorldBossInfo(bool showIndicator) {
    constexpr double shortest = 10;
    const double now = engine::Application::instance().time().sinceStart;
    if (!m_asking.IsRunning() && now - m_lastRequestInfoTime >= shortest) {
        // Set before the request is sent, so a failed one also counts towards the 10 seconds.
        m_lastRequestInfoTime = now;
        m_asking = StartRoutine(Ask(showIndicator));
    }
    co_await m_asking;
}
engine::Routine WorldbossDataSet::Ask(bool showIndicator) {
    Deserialize(co_await HttpRequest::SendAndWait("/worldboss/getWorldbossInfo", {},
                                                  {.showNetworkIndicator = showIndicator}));
}
engine::Routine WorldbossDataSet::Sync() {
    Deserialize(co_await HttpRequest::SendAndWait("/worldboss/sync", {}, {.showNetworkIndicator = false}));
}
engine::Routine WorldbossDataSet::RequestSeasonResult() {
    // The result is asked for by the date and phase known at this moment.
    Deserialize(co_await HttpRequest::SendAndWait("/worldboss/getSeasonResult",
                                                  {{"yyyymmdd", yyyymmdd()}, {"phase", curPhase()}},
                                                  {.showNetworkIndicator = false}));
}

// ---- The present season and phase

const WorldBossServerSeason* WorldbossDataSet::Season() const {
    // Chosen anew at each call, so the answer can turn to null or to another season as time
    // passes. Callers must check for null.
    const DateTime now = ServerTime::Now();
    const auto season = std::ranges::find_if(m_seasons, [&](const auto& each) { return each.IsActive(now); });
    return season == m_seasons.end() ? nullptr : &*season;
}
template <class Record>
const Record* WorldbossDataSet::FindOfPhase(const std::deque<Record>& records, int phase) const {
    // The date is that of the present season, so the same phase number of an older season isn't
    // found.
    const std::string key = WorldBossOfPhase::KeyOf(yyyymmdd(), phase);
    const auto record = std::ranges::find(records, key, &Record::key);
    return record == records.end() ? nullptr : &*record;
}
const WorldBossSeasonInfo* WorldbossDataSet::curSeasonInfo() const {
    // One record per season, so its key is compared with the date alone, without a phase.
    const auto info = std::ranges::find(m_seasonInfos, yyyymmdd(), &WorldBossSeasonInfo::key);
    return info == m_seasonInfos.end() ? nullptr : &*info;
}
const WorldBossTier* WorldbossDataSet::curTier() const {
    const WorldBossServerSeason* const season = Season();
    // m_rankIdx counts from 0, while getMyTier is given a rank from 1: index 0 goes in as rank 1.
    return season ? Worldboss::WorldBossUtil::getMyTier(season->seasonId, m_rankIdx + 1, m_rankPct) : nullptr;
}
bool WorldbossDataSet::isSeasonOff() const {
    const WorldBossServerSeason* const season = Season();
    return season && season->offDate <= ServerTime::Now();
}

std::vector<const WorldBossInstance*> WorldbossDataSet::GetInstanceList() const {
    std::vector<const WorldBossInstance*> all;
    for (const WorldBossInstance& each : m_instances)
        if (each.yyyymmdd == yyyymmdd()) all.push_back(&each);
    // Merge keeps the rows in the order of their first arrival, so they need sorting by phase. The
    // pointers lead to the stored records.
    std::ranges::sort(all, {}, &WorldBossInstance::phase);
    return all;
}
// The same boss can return in a later phase of the season, so the best damage is sought over all
// its phases. 0 if the player has no record with it.
std::uint64_t WorldbossDataSet::GetRankRecord(int worldbossId) const {
    std::uint64_t best = 0;
    for (const WorldBossPhaseInfo& info : m_phaseInfos)
        if (info.yyyymmdd == yyyymmdd() && info.worldbossId == worldbossId)
            best = std::max(best, info.maxDamage);
    return best;
}
int WorldbossDataSet::GetPurchaseCount(int shopId) const {
    const auto history = std::ranges::find_if(m_shopHistories, [&](const WorldBossShopHistory& each) {
        // Purchases in other seasons don't count against the stock of this one.
        return each.shopId == shopId && each.yyyymmdd == yyyymmdd();
    });
    return history == m_shopHistories.end() ? 0 : history->purchaseCount;
}

// ---- The rules

namespace Worldboss::WorldBossUtil {

// The checks follow the course of a phase, and each relies on those before it: the contribution
// runs from its start to its completeDate, then comes a wait until the instance starts, then the
// fight. The closing period of the season goes first, so it wins over whatever phase is still
// recorded.
SeasonStatus getSeasonStatus(const WorldBossServerSeason* season, const WorldBossContribution* contribution,
                             const WorldBossInstance* instance, DateTime now) {
    using enum SeasonStatus;
    if (!season) return NotActive;
    if (season->offDate <= now && now < season->endDate) return SeasonOff;
    // Between phases there may be no contribution. Whether one is still awaited depends on the
    // time left for a whole phase.
    if (!contribution) return checkStartNextPhase(season, now) ? WaitContribution : WaitSeasonOff;
    if (now < contribution->startDate) return WaitContribution;
    if (now < contribution->completeDate) return Contribution;
    if (!instance || now < instance->startDate) return WaitInstance;
    // Once the instance has ended, the status is None until newer records arrive or the season
    // goes off.
    return now < instance->endDate ? Instance : None;
}
SeasonStatus getSeasonStatus() {
    const WorldbossDataSet& trial = BossTrial();
    return getSeasonStatus(trial.Season(), trial.curContribution(), trial.curInstance(), ServerTime::Now());
}

bool checkStartNextPhase(const WorldBossServerSeason* season, DateTime now) {
    const WorldBoss* const boss = season ? getPhaseBoss(season->seasonId, season->phase) : nullptr;
    if (!boss) return false;
    // The whole phase must fit in before offDate. If phaseTime() is 3600 seconds, a phase can
    // start up to exactly one hour before it, but not a second later.
    return season->offDate - TimeSpan::FromSeconds(boss->phaseTime()) >= now;
}

const WorldBoss* getPhaseBoss(int seasonId, int phase) {
    const WorldBossSeason* const season = Rows<WorldBossSeason>()[seasonId];
    if (!season || season->WorldBossID.empty() || phase < 0) return nullptr;
    // The season's bosses take turns: with 3 in the list, phase 4 gives 4 % 3 = 1, the second one.
    // The check for an empty list above also prevents a division by zero.
    return Rows<WorldBoss>()[season->WorldBossID[phase % std::ssize(season->WorldBossID)]];
}

// The fight begins waitingTime seconds after the contribution is complete, so an earlier
// completeDate also brings the fight forward. MinValue means that no start can be given.
DateTime calcNextInstanceStart(const WorldBossContribution* contribution) {
    const WorldBoss* const boss = contribution ? Rows<WorldBoss>()[contribution->worldbossId] : nullptr;
    return boss ? contribution->completeDate + TimeSpan::FromSeconds(boss->waitingTime) : DateTime::MinValue;
}
DateTime calcNextContributionStart(const WorldBossServerSeason* season, DateTime now) {
    // The cool time belongs to the boss of the coming phase, not to the present one, and is
    // counted from the given moment.
    const WorldBoss* const next = season ? getPhaseBoss(season->seasonId, season->phase + 1) : nullptr;
    return next ? now + TimeSpan::FromSeconds(next->coolTime) : DateTime::MinValue;
}

bool canReceiveReward(const WorldBossInstance& instance, const WorldBossPhaseInfo* info) {
    // The player must have done damage: taking part in the contribution alone earns nothing here.
    return info && instance.isComplete() && !info->rewardReceived && info->maxDamage > 0;
}

LocalizedText getTimeText(TimeSpan span) {
    // Only the largest unit is shown and the rest is dropped: 26 hours give 1 day, 90 minutes give
    // 1 hour.
    if (span.totalDays() >= 1) return {"{0}일", span.days()};
    if (span.totalHours() >= 1) return {"{0}시간", span.hours()};
    if (span.totalMinutes() >= 1) return {"{0}분", span.minutes()};
    return {"{0}초", span.seconds()};
}
std::string GetClockText(TimeSpan span) {
    // Total hours are used, so days run into them: 1 day, 2 hours, 5 minutes and 3 seconds give
    // "26:05:03". Leading units that are 0 are left out: 65 seconds give "1:05", 9 seconds "9".
    // Below one second there is no text.
    if (const int hours = static_cast<int>(span.totalHours()); hours >= 1)
        return Format("{0}:{1:00}:{2:00}", hours, span.minutes(), span.seconds());
    if (span.minutes() >= 1) return Format("{0}:{1:00}", span.minutes(), span.seconds());
    return span.seconds() >= 1 ? std::to_string(span.seconds()) : "";
}

int CheckBadgeCount() {
    // Players below the level limit get no badge, whatever the records say.
    if (Mine().info->level() < ClientConst::WorldBossLimitLevel) return 0;
    const WorldbossDataSet& trial = BossTrial();
    const WorldBossContribution* const contribution = trial.curContribution();
    const WorldBoss* const boss = contribution ? Rows<WorldBoss>()[contribution->worldbossId] : nullptr;
    const WorldBossPhaseInfo* const mine = trial.curPhaseInfo();
    const SeasonStatus status = getSeasonStatus();
    const bool canFight = status == SeasonStatus::Instance && mine && mine->remainParticipationCount() > 0;
    // Without a phase record the player has given nothing yet and may offer. Otherwise the points
    // given must still be below the boss's personUncoverCount.
    const bool canOffer = status == SeasonStatus::Contribution &&
                          (!mine || (boss && mine->paymentPoint < boss->personUncoverCount));
    // The present phase adds 1 at most, as fighting and offering need different statuses. Each
    // other phase of the season with an uncollected reward adds 1 more: a fight left and two such
    // phases make 3.
    int count = canFight || canOffer ? 1 : 0;
    for (const WorldBossInstance* const each : trial.GetInstanceList())
        if (each->phase != trial.curPhase() && canReceiveReward(*each, trial.GetPhaseInfo(each->phase)))
            ++count;
    return count;
}

}  // namespace Worldboss::WorldBossUtil
