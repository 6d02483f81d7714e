// A player's results in the annihilation war: points, league, rank, wins and losses, and the rewards of the
// previous season.
#pragma once

#include "core/json.h"
#include "data/tables/rankings.h"

// The base of the records of annihilation wars and competitions.
class SeasonStats {
public:
    int rank = 0, participantCnt = 0;  // rank 1 is the best
    // The previous season's rewards that wait; the server makes these rows for the player.
    std::optional<Tier> previousTier;
    std::optional<RankingReward> previousRankReward;

protected:
    void ReadPlace(const JsonObject& packet);
    // Reads a rank, which the server counts from 0. A missing rank leaves the old one.
    static void ReadRank(const JsonObject& packet, const char* key, int& rank) {
        rank = packet.Get(key, rank - 1) + 1;
    }
    // Replaces the list, unless the reply has none or an empty one.
    template <class T>
    static void ReadAll(const JsonObject& myData, const char* member, std::vector<T>& list) {
        const JsonObject told = myData.Object(member);
        if (!told.Array("upserted").empty()) told.Read("upserted", list);
    }
    // Puts the latest season first.
    template <class Info>
    static void SortBySeason(std::vector<Info>& infos) {
        std::ranges::stable_sort(infos, std::greater(), &Info::limitDay);
    }
    template <class Info>
    static void AddSeason(std::vector<Info>& infos, const Info& info) {
        if (info.limitDay.empty() || std::ranges::count(infos, info.limitDay, &Info::limitDay)) return;
        infos.push_back(info);
        SortBySeason(infos);
    }
    template <class T>
    static const T* At(const std::vector<T>& list, std::size_t index) {
        return index < list.size() ? &list[index] : nullptr;
    }
};

// The player's standing in one season.
struct UserPvpInfo {
    std::uint64_t srl = 0, userId = 0;
    int leagueId = 0;
    std::string limitDay;  // the season's last day, which names the season
    int point = 0, maxPoint = 0, streakWinCnt = 0;
    int rewardRecieved = 0;
    DateTime regDate, updDate;

    void Read(const JsonObject& json);
};

// The wins and losses of all times or of a season, on all battle maps or on one.
struct UserPvpStat {
    std::uint64_t srl = 0, userId = 0;
    std::string limitDay;
    int battleMapId = 0;
    int attackWin = 0, attackLose = 0, defenseWin = 0, defenseLose = 0;
    DateTime regDate, updDate;

    void Read(const JsonObject& json);
    int winCount() const { return attackWin + defenseWin; }
    int loseCount() const { return attackLose + defenseLose; }
};

class UserPvpStats : public SeasonStats {
public:
    // Replaces the lists that the reply contains.
    void Deserialize(const JsonObject& myData);
    // Reads the rank and rewards from the replies to "/pvp/getPvpInfo" and "/pvp/getPvpDetailInfo".
    void DeserializeExtras(const JsonObject& reply);

    std::vector<UserPvpInfo> pvpInfos;        // the latest season first
    UserPvpStat pvpStat;                      // the results of all times
    std::vector<UserPvpStat> pvpStatSeasons;  // the current season first
    std::vector<UserPvpStat> pvpStatBattleMaps, pvpStatSeasonBattleMaps;
    const UserPvpInfo* getLatest() const { return At(pvpInfos, 0); }
    const UserPvpInfo* getPrev() const { return At(pvpInfos, 1); }

    int prevSeasonRank = 0;
    bool HasPreviousSeasonReward() const;

    const League* GetLeague() const;
    int curLeagueId() const { return GetLeague() ? GetLeague()->id : 0; }
    const Tier* GetTier() const { return TierOf(getLatest()); }
    const Tier* GetPrevTier() const { return TierOf(getPrev()); }
    const Tier* GetNextTier() const;

    bool IsSeasonPlaying() const;
    // A number of battles in the season; the bits of EnumData::PvpStatType say which are counted.
    int GetStatCount(int statType) const;
    float GetSeasonRankPercent(int curRank, int curParticipantCnt) const;
    const RankingReward* GetSeasonRankReward() const;

private:
    static const Tier* TierOf(const UserPvpInfo* info);
    std::vector<const RankingReward*> LeagueRewards() const;
};

namespace UserPvpStatsUtil {

void Deserialize(Tier& tier, const JsonObject& json);
void Deserialize(RankingReward& reward, const JsonObject& json);

}  // namespace UserPvpStatsUtil

namespace Util {

// The player's league in this season, or the one in which a player of this level begins.
const League* GetSeasonLeague(EnumData::LeagueType type);
// The league whose ranks a ranking shows; null for most rankings.
const League* GetSeasonRankLeague(EnumData::rankType type);

}  // namespace Util
