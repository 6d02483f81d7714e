// How a player does in the annihilation war: points, league and place, battles won and lost, and what waits
// from the season before.
#pragma once

#include "core/json.h"
#include "data/tables/rankings.h"

// What the annihilation war and the competitions have in common: seasons.
class SeasonStats {
public:
    int rank = 0, participantCnt = 0;  // the best place is 1
    std::optional<Tier> previousTier;  // their rewards wait: rows that the server makes for the player
    std::optional<RankingReward> previousRankReward;

protected:
    void ReadPlace(const JsonObject& packet);
    // The server counts places from 0; one that isn't told stays.
    static void ReadRank(const JsonObject& packet, const char* key, int& rank) {
        rank = packet.Get(key, rank - 1) + 1;
    }
    // A list that is told whole, and not at all when it is empty.
    template <class T>
    static void ReadAll(const JsonObject& myData, const char* member, std::vector<T>& list) {
        const JsonObject told = myData.Object(member);
        if (!told.Array("upserted").empty()) told.Read("upserted", list);
    }
    // The latest season stands first.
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

// The standing in one season.
struct UserPvpInfo {
    std::uint64_t srl = 0, userId = 0;
    int leagueId = 0;
    std::string limitDay;  // names the season
    int point = 0, maxPoint = 0, streakWinCnt = 0;
    int rewardRecieved = 0;
    DateTime regDate, updDate;

    void Read(const JsonObject& json);
};

// Battles of all times or of a season, on all battle maps or on one.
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
    // What a reply tells of a list is the whole list.
    void Deserialize(const JsonObject& myData);
    // Place and rewards come with the replies to "/pvp/getPvpInfo" and "/pvp/getPvpDetailInfo".
    void DeserializeExtras(const JsonObject& reply);

    std::vector<UserPvpInfo> pvpInfos;        // the latest season first
    UserPvpStat pvpStat;                      // of all times
    std::vector<UserPvpStat> pvpStatSeasons;  // the current one first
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
    // Of the season; the bits of EnumData::PvpStatType say what is counted.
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

// Of the player here: that of the season, or the one that a player of this level begins in.
const League* GetSeasonLeague(EnumData::LeagueType type);
const League* GetSeasonRankLeague(EnumData::rankType type);  // whose places a ranking tells; none for most

}  // namespace Util
