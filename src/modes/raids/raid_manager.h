// Requests about raids. Refusals are told to the player here; callers go on when the reply is a success.
//
//     const Reply reply = co_await RaidManager::instance().RequestSummon(raid);
//     if (reply.success()) UpdateUI();
#pragma once

#include "core/enums/world.h"
#include "core/singleton.h"
#include "net/http_request.h"

struct IRaidInfo;
struct Raid;
class UserUnit;

class RaidManager : public Singleton<RaidManager> {
public:
    using Answer = engine::RoutineOf<Reply>;
    using RaidUseType = EnumData::RaidUseType;

    static void Describe(engine::ComponentClass&) {}

    Answer RequestGetRaidInfos();
    // the multiplier raises the price in traces, which the player pays
    Answer RequestSummon(const Raid& raid, int multiplier = 1);
    Answer RequestCancelSummon(const Raid& raid);
    Answer RequestRefreshSummon(const Raid& raid);  // summons today's fallen boss once more, for gold
    Answer RequestRefreshEnter(const Raid& raid, const IRaidInfo& info, int entryRefreshCount);
    // heroes who have fought the boss may fight again
    Answer RequestRefreshUnits(const Raid& raid, const IRaidInfo& info);
    Answer RequestAutoClear(const Raid& raid, const IRaidInfo& info);
    Answer RequestEndRaidBattle(RequestArguments arguments);
    // After a victory the same boss is fought again with the same heroes; the player has agreed to the price.
    Answer RequestSummonAgain(const Raid& raid);

    // ---- The guild's awakened boss

    // Asked from time to time on the world map. The guild's boss comes when its appointment is due and the
    // rage suffices.
    engine::Routine RequestGetRaidAwakenInfos();
    // The guild's members by the damage they did; kept for a minute.
    Answer RequestGetRaidRanking(std::uint64_t raidId);
    bool CheckRankingRequestTime(std::uint64_t raidId);
    Answer RequestAddReserve(RequestArguments reserve);
    Answer RequestDeleteReserve(int index);
    Answer RequestCalibrateReserve(bool calibrate);

    // Sends the picked heroes against the chosen boss (SceneDataPipe::raidSelectInfo), whom AboutTarget
    // names.
    engine::Routine StartBattle();
    static RequestArguments AboutTarget();

    static std::shared_ptr<const IRaidInfo> FindMyRaidInfo(int raidType, int useType, int difficulty);
    // Units ids of the player's heroes who have fought the boss, and rest.
    static std::vector<int> GetUsedUnits(int raidType, int useType, int difficulty);
    static bool IsUsedUnit(int raidType, int useType, int difficulty, const UserUnit& unit);
    static int GetReentCost(RaidUseType useType, int entryRefreshCount);  // in gold
    static int CheckBadgeCount();

private:
    static void ProcessReserve();
    // when each raid's ranking was asked, in seconds since the application's start
    std::map<std::uint64_t, double> m_rankingRequestTime;
    Answer Send(const char* path, RequestArguments arguments, bool leadsToMap = false);
};
