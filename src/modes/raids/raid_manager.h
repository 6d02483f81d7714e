// Raids between their screens and the game server. What the server refuses is told here; whoever asks goes on
// when the reply is a success.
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
    Answer RequestSummon(const Raid& raid, int multiplier = 1);  // the player alone pays traces for it
    Answer RequestCancelSummon(const Raid& raid);
    Answer RequestRefreshSummon(const Raid& raid);  // for gold: the boss of today once more
    Answer RequestRefreshEnter(const Raid& raid, const IRaidInfo& info, int entryRefreshCount);
    Answer RequestRefreshUnits(const Raid& raid, const IRaidInfo& info);  // whoever has fought may again
    Answer RequestAutoClear(const Raid& raid, const IRaidInfo& info);
    Answer RequestEndRaidBattle(RequestArguments arguments);
    // After a victory, with the same heroes: what it costs has been agreed to.
    Answer RequestSummonAgain(const Raid& raid);

    // ---- The guild's awakened boss

    // Asked from time to time on the world map. When an appointment is due, and the rage is enough, the
    // guild's boss comes.
    engine::Routine RequestGetRaidAwakenInfos();
    // Who has done how much; asked anew after a minute.
    Answer RequestGetRaidRanking(std::uint64_t raidId);
    bool CheckRankingRequestTime(std::uint64_t raidId);
    Answer RequestAddReserve(RequestArguments reserve);
    Answer RequestDeleteReserve(int index);
    Answer RequestCalibrateReserve(bool calibrate);

    // With the heroes who are picked, against the boss that is chosen (SceneDataPipe::raidSelectInfo).
    engine::Routine StartBattle();

    static std::shared_ptr<const IRaidInfo> FindMyRaidInfo(int raidType, int useType, int difficulty);
    // Units ids of the player's heroes who have fought the boss, and rest.
    static std::vector<int> GetUsedUnits(int raidType, int useType, int difficulty);
    static bool IsUsedUnit(int raidType, int useType, int difficulty, const UserUnit& unit);
    static int GetReentCost(RaidUseType useType, int entryRefreshCount);  // gold
    static int CheckBadgeCount();

private:
    static void ProcessReserve();
    std::map<std::uint64_t, double> m_rankingRequestTime;  // since the application's start, by raid
    Answer Send(const char* path, RequestArguments arguments, bool leadsToMap = false);
};
