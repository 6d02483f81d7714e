// The trial of the world boss, as the server tells it. A season has phases: players offer goods together
// until the boss wakes, and then wear it down together as long as it is there. Times are the server's.
//
//     const WorldbossDataSet& trial = BossTrial();
//     if (const WorldBossInstance* const boss = trial.curInstance()) …
#pragma once

#include <deque>

#include "core/enum.h"
#include "core/singleton.h"
#include "core/texts/localized_text.h"
#include "net/http_request.h"

struct WorldBoss;
struct WorldBossTier;

struct WorldBossOfSeason {
    std::string key, yyyymmdd;  // the season's first day names it
    static std::string KeyOf(const JsonObject& json) { return json.Get("yyyymmdd", ""); }
};
struct WorldBossOfPhase {
    std::string key, yyyymmdd;
    int phase = 0;
    int worldbossId = 0;  // WorldBosses
    static std::string KeyOf(const std::string& yyyymmdd, int phase);
    static std::string KeyOf(const JsonObject& json) {
        return KeyOf(json.Get("yyyymmdd", ""), json.Get("phase", -1));
    }
    void Read(const JsonObject& json);
};

struct WorldBossServerSeason : WorldBossOfSeason {
    int phase = 0;                         // the running phase
    int seasonId = 0;                      // WorldBossSeasons
    DateTime startDate, offDate, endDate;  // from offDate on only rewards are left
    bool IsActive(DateTime now) const { return startDate <= now && now <= endDate; }
    void Read(const JsonObject& json);
};

// The time in which all players offer, until enough has come together.
struct WorldBossContribution : WorldBossOfPhase {
    std::uint64_t maxPayment = 0, curPayment = 0;
    DateTime startDate, completeDate;
    void Read(const JsonObject& json);
};

// The time in which the boss can be fought.
struct WorldBossInstance : WorldBossOfPhase {
    std::array<int, 5> passives{};       // WorldBossPassives; 0: none
    std::uint64_t maxHp = 0, curHp = 0;  // curHp is the damage that all players have done, up to maxHp
    DateTime startDate, endDate;
    DateTime completeDate;  // when the boss fell; MinValue before
    bool isComplete() const { return completeDate != DateTime::MinValue; }
    DateTime earlyClearDate() const;  // a victory up to this date brings a bonus
    bool isClearedEarly() const { return isComplete() && completeDate <= earlyClearDate(); }
    void Read(const JsonObject& json);
};

// The player's deeds in a phase.
struct WorldBossPhaseInfo : WorldBossOfPhase {
    int paymentPoint = 0;  // offerings
    int participationCount = 0, freeParticipatedCount = 0;
    std::uint64_t lastDamage = 0, maxDamage = 0;  // damage of the last and of the best battle
    bool rewardReceived = false;
    DateTime releaseDate;  // when the player has broken the seal
    bool isReleased() const { return releaseDate != DateTime::MinValue; }
    int remainParticipationCount() const;  // battles left today; the season's pass gives two more
    void Read(const JsonObject& json);
};

struct WorldBossSeasonInfo : WorldBossOfSeason {
    std::uint64_t totalToken = 0, token = 0;  // earned in all, and left to spend
    void Read(const JsonObject& json);
};

struct WorldBossShopHistory {
    std::string key, yyyymmdd;
    int shopId = 0;  // WorldBossShops
    int purchaseCount = 0;
    static std::string KeyOf(const JsonObject& json) {
        return json.Find("srl") ? std::to_string(json.Get("srl", std::uint64_t{0})) : "";
    }
    void Read(const JsonObject& json);
};

class WorldbossDataSet : public Singleton<WorldbossDataSet> {
public:
    static void Describe(engine::ComponentClass&) {}

    engine::Event<> deserializeCallback;  // raised after a reply has told of the world boss
    void Deserialize(const Reply& reply);
    // Asks the server at most once in ten seconds, and waits for an answer that is on its way.
    engine::Routine RequestWorldBossInfo(bool showIndicator);
    engine::Routine Sync();
    engine::Routine RequestSeasonResult();

    // None while no season runs, or before the server has told of one.
    const WorldBossServerSeason* Season() const;
    std::string yyyymmdd() const { return Season() ? Season()->yyyymmdd : ""; }
    int curPhase() const { return Season() ? Season()->phase : -1; }
    const WorldBossContribution* curContribution() const { return FindOfPhase(m_contributions, curPhase()); }
    const WorldBossInstance* curInstance() const { return GetInstance(curPhase()); }
    const WorldBossPhaseInfo* curPhaseInfo() const { return GetPhaseInfo(curPhase()); }
    const WorldBossSeasonInfo* curSeasonInfo() const;
    std::uint64_t myToken() const { return curSeasonInfo() ? curSeasonInfo()->token : 0; }
    const WorldBossTier* curTier() const;
    bool isSeasonOff() const;

    // A phase of this season.
    const WorldBossInstance* GetInstance(int phase) const { return FindOfPhase(m_instances, phase); }
    const WorldBossPhaseInfo* GetPhaseInfo(int phase) const { return FindOfPhase(m_phaseInfos, phase); }
    std::vector<const WorldBossInstance*> GetInstanceList() const;  // by phase
    bool HasFought() const { return std::ranges::any_of(m_phaseInfos, &WorldBossPhaseInfo::maxDamage); }
    std::uint64_t GetRankRecord(int worldbossId) const;  // the player's best damage to that boss
    int GetPurchaseCount(int shopId) const;

private:
    engine::Routine Ask(bool showIndicator);
    template <class Record>
    static bool Merge(const JsonObject& packet, const char* member, std::deque<Record>& records);
    template <class Record>
    const Record* FindOfPhase(const std::deque<Record>& records, int phase) const;

    // Seasons in the order in which the server told them.
    std::deque<WorldBossServerSeason> m_seasons;
    std::deque<WorldBossContribution> m_contributions;
    std::deque<WorldBossInstance> m_instances;
    std::deque<WorldBossPhaseInfo> m_phaseInfos;
    std::deque<WorldBossSeasonInfo> m_seasonInfos;
    std::deque<WorldBossShopHistory> m_shopHistories;
    int m_rankIdx = -1;     // -1 without a rank
    float m_rankPct = 100;  // place among all players, in percent
    double m_lastRequestInfoTime = -10;
    engine::RoutineHandle m_asking;
};

namespace Worldboss {

ENUM(SeasonStatus, None, WaitContribution, Contribution, WaitInstance, Instance, WaitSeasonOff, SeasonOff,
     NotActive)

}  // namespace Worldboss

namespace Worldboss::WorldBossUtil {

SeasonStatus getSeasonStatus(const WorldBossServerSeason* season, const WorldBossContribution* contribution,
                             const WorldBossInstance* instance, DateTime now);
SeasonStatus getSeasonStatus();  // the season's present status
// whether a whole phase still fits into the season
bool checkStartNextPhase(const WorldBossServerSeason* season, DateTime now);
const WorldBoss* getPhaseBoss(int seasonId, int phase);
DateTime calcNextInstanceStart(const WorldBossContribution* contribution);
DateTime calcNextContributionStart(const WorldBossServerSeason* season, DateTime now);
bool canReceiveReward(const WorldBossInstance& instance, const WorldBossPhaseInfo* info);
LocalizedText getTimeText(TimeSpan span);  // told in the span's largest unit
std::string GetClockText(TimeSpan span);   // "1:05:03", "59:07", "42"
int CheckBadgeCount();                     // the number of things that wait for the player

}  // namespace Worldboss::WorldBossUtil

inline WorldbossDataSet& BossTrial() { return WorldbossDataSet::instance(); }
