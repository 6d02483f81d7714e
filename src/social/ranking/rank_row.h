// A place in a ranking, as the server tells of it: a player's or a guild's.
#pragma once

#include <functional>
#include <memory>

#include "core/client_const.h"
#include "core/json.h"
#include "guild/guild_data.h"
#include "ui/ui_reuse_grid.h"

struct Ranking;
struct RankingReward;

struct RankRow {
    using Pointer = std::shared_ptr<RankRow>;

    const Ranking* ranking = nullptr;
    bool isCurrent = true;                      // false for a row of the period before
    int rank = 0, lastWeekRank = 0, point = 0;  // rank 0: no place
    float rankPct = 0;                          // percentage, told in place of a rank beyond the hundredth

    std::uint64_t userId = 0;
    std::string nickName;
    int kingUnitID = 0, userLev = 0, skinItemId = 0, faceUnitId = 0;

    GuildInfo guildInfo;
    std::string ownerNickName;
    // The members of a guild who are among the best: their number is the guild's points.
    struct TopRanker {
        std::string nationName;
        int rank = 0;
        void Read(const JsonObject& json) {
            json.Read("nationName", nationName);
            json.Read("rank", rank);
        }
    };
    std::vector<TopRanker> topRankers;

    static Pointer Read(const Ranking& ranking, const JsonObject& entry, int rank, float rankPct,
                        bool isCurrent);
    // Rankings ids that have requests of their own.
    static constexpr int guildsInCompetition = ClientConst::RANK_COMPETITION_GUILD_RANKER,
                         guildsInAnnihilation = ClientConst::RANK_ANNIHILATION_GUILD_RANKER;
    static bool CountsRankers(int rankingId) {
        return rankingId == guildsInCompetition || rankingId == guildsInAnnihilation;
    }
    bool isGuild() const;
    bool isGuildRanker() const;

    std::string PlaceText() const;  // "3rd", a percentage, or a text for players without a place
    // change against the period before; empty where the server doesn't tell it
    std::string FluctuationText() const;
    bool showsLastWeek() const;
    int VisibleFaceUnitId() const { return faceUnitId != 0 ? faceUnitId : kingUnitID; }

    bool showsLordInfo = false;  // the row has a button that leads to the profile
    std::function<void(const Pointer&)> onClick, onViewRankerList;
};

// Sorts guilds by points, then by the place of their best member, and numbers them. Guilds without a known
// member come last.
void SortGuildRankers(std::vector<RankRow::Pointer>& rows);

// The reward for a place. Players without a place get the last reward; none when the ranking has no rewards.
const RankingReward* GetRankReward(int rankingId, int rank, float rankPct);
// The row of the last player with the next better reward, whom this player has to overtake.
RankRow::Pointer GetHighRank(const std::vector<RankRow::Pointer>& rows, int rank,
                             const RankingReward& reward);

class RankListItem : public UIReuseScrollViewCell<RankRow::Pointer> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const RankRow::Pointer& row) override;

private:
    void OnClick();
    void OnListBtnClick();
    void OnBtnLordInfo();
    void ShowUser() const;
    void ShowGuild() const;

    RankRow::Pointer m_row;
};
