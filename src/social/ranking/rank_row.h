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
    bool isCurrent = true;                      // else of the period before
    int rank = 0, lastWeekRank = 0, point = 0;  // 0: in no place
    float rankPct = 0;                          // told in place of a rank beyond the hundredth

    std::uint64_t userId = 0;
    std::string nickName;
    int kingUnitID = 0, userLev = 0, skinItemId = 0, faceUnitId = 0;

    GuildInfo guildInfo;
    std::string ownerNickName;
    // Guilds whose members are among the best: their number is the guild's points.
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
    // These two rankings are told by other requests than all others.
    static constexpr int guildsInCompetition = ClientConst::RANK_COMPETITION_GUILD_RANKER,
                         guildsInAnnihilation = ClientConst::RANK_ANNIHILATION_GUILD_RANKER;
    static bool CountsRankers(int rankingId) {
        return rankingId == guildsInCompetition || rankingId == guildsInAnnihilation;
    }
    bool isGuild() const;
    bool isGuildRanker() const;

    std::string PlaceText() const;        // "3rd", a percentage, or that there is none
    std::string FluctuationText() const;  // against the period before; empty where that isn't told
    bool showsLastWeek() const;
    int VisibleFaceUnitId() const { return faceUnitId != 0 ? faceUnitId : kingUnitID; }

    bool showsLordInfo = false;  // a button that leads to the profile
    std::function<void(const Pointer&)> onClick, onViewRankerList;
};

// By points; then by whose best member stands higher. Those of whom none is known come last. Gives them their
// places.
void SortGuildRankers(std::vector<RankRow::Pointer>& rows);

// What a place brings; who is in none gets the last of the rewards. None where that isn't told.
const RankingReward* GetRankReward(int rankingId, int rank, float rankPct);
// Whom to overtake for a better one: the last who gets that.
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
