/*
 * Fills three popups from the player's PvP statistics: battles won and lost, the rewards for
 * places in the player's league, and the reward of the previous season. A static Show creates the
 * popup from its prefab on the UI root and calls ShowPanel, while the filling is done in
 * ShowPanelImpl. List rows are added one by one and then arranged together, and the two reward
 * popups share the same helpers for the wording of places and the display of goods. Two of the
 * popups only show data. The season popup also requests the goods from the server, merges both
 * parts of the reply and hands them to PopupGetReward before it closes.
 */
#include "pvp/annihilation/annihilation_war_rewards.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/competitions.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/contests/user_pvp_stats.h"
#include "player/my_user_data.h"
#include "pvp/annihilation/annihilation_war_lobby.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/profile/pvp_score_row.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupAnnihilationWarScoreDetail)
COMPONENT(PopupAnnihilationWarSeasonReward)
COMPONENT(PopupAnnihilationWarRewardList)

static const UserPvpStats& Stats() { return *Mine().pvpStats; }
static LocalizedText ScoreText(const UserPvpStat& stat) {
    return {"{0}승 {1}패", Util::Commify(stat.winCount()), Util::Commify(stat.loseCount())};
}
// Adds a row to the window's list.
static engine::Object* AddRow(const engine::Object& window, const engine::Object* rowTemplate) {
    // The result can be null, so callers test it before they fill the row.
    return Util::InstantiateOn(rowTemplate, window.Find("List/Scroll View/Grid"));
}
// Called once after the last row has been added, not for each row.
static void Arrange(const engine::Object& window) {
    if (auto* const grid = window.Find("List/Scroll View/Grid")->Get<engine::Grid>()) grid->Reposition();
}

// ---- Battles won and lost

void PopupAnnihilationWarScoreDetail::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupAnnihilationWarScoreDetail>(
            PrefabsLib::annihilationWarScoreDetail()))
        popup->ShowPanel();
}

void PopupAnnihilationWarScoreDetail::ShowPanelImpl() {
    const UserPvpStats& stats = Stats();
    const UserPvpInfo* const season = stats.getLatest();
    const Tier* const next = stats.GetNextTier();
    AnnihilationWarScreens::ShowTierIcon(object().Find("NextTier/Icon"), next);
    // Between seasons a default-constructed record is shown, so that the first entry of the list
    // isn't presented as the score of a running season.
    Util::SetUILabel(object().Find("Season/Value"),
                     ScoreText(stats.IsSeasonPlaying() ? stats.pvpStatSeasons.front() : UserPvpStat()));
    Util::SetUILabel(object().Find("HighScore/Value"),
                     {"{0}점", Util::Commify(season ? season->maxPoint : 1000)});
    Util::SetUILabel(object().Find("Total/Value"), ScoreText(stats.pvpStat));
    // A null next tier is taken to mean that the player already holds the highest one.
    Util::SetUILabel(object().Find("NextTier/Value"),
                     next ? LocalizedText("{0} {1}점 달성", LocalizedText(next->name).Build(),
                                          Util::Commify(next->minPoint))
                          : LocalizedText("현재 최고 등급"));
    Util::SetObjectVisible(object().Find("Empty"), stats.pvpStatSeasonBattleMaps.empty());
    for (const UserPvpStat& onMap : stats.pvpStatSeasonBattleMaps) {
        const AnnihilationWar* const war = Rows<AnnihilationWar>()[onMap.battleMapId];
        const engine::Object* const row = AddRow(object(), PrefabsLib::pvpScoreDetailListItem());
        if (!war || !row) continue;
        // The list holds this season's result for each map, so the overall result has to be looked
        // up by map id. A map without an overall entry shows the season's figures in both places.
        const auto total =
            std::ranges::find(stats.pvpStatBattleMaps, onMap.battleMapId, &UserPvpStat::battleMapId);
        const UserPvpStat& ever = total != stats.pvpStatBattleMaps.end() ? *total : onMap;
        ShowPvpScoreRow(*row, war->name, war->battleMapImage, {onMap.winCount(), onMap.loseCount()},
                        {ever.winCount(), ever.loseCount()});
    }
    Arrange(object());
}

// ---- Rewards of places

int LastRankedPlace(int leagueId) {
    // A league without rows for places gives 0, so the percentage range in PlacesOf then starts at
    // place 1.
    int lastPlace = 0;
    for (const RankingReward& row : Rows<RankingReward>())
        if (row.leagueId == leagueId && row.rankRangeType == 0) lastPlace = std::max(lastPlace, row.maxVal);
    return lastPlace;
}
LocalizedText PlacesOf(const RankingReward& reward) {
    // Type 0 means that minVal and maxVal are places; otherwise they are percentages. Limits 3 and
    // 3 give one place, 4 and 10 give a range.
    if (reward.rankRangeType == 0)
        return reward.minVal == reward.maxVal ? LocalizedText("{0}위", reward.maxVal)
                                              : LocalizedText("{0}위 ~ {1}위", reward.minVal, reward.maxVal);
    // The lower limit belongs to the range, so the text names the percentage just below it: 11 to
    // 20 reads as more than 10% and up to 20%.
    if (reward.minVal != 0) return {"{0}% 초과 ~ {1}% 이하", reward.minVal - 1, reward.maxVal};
    // A percentage range that starts at 0 follows directly on the rewarded places. If the last of
    // them is 100 and maxVal is 10, the text runs from place 101 to 10%.
    return {"{0}위 ~ {1}% 이하", LastRankedPlace(reward.leagueId) + 1, reward.maxVal};
}
static constexpr engine::Color usual{0.957f, 0.918f, 0.824f};
// The first two places of a league are shown in gold and silver.
static engine::Color ColorOf(const RankingReward& reward) {
    constexpr engine::Color gold{1, 0.816f, 0.336f}, silver{0.82f, 0.87f, 0.93f};
    if (reward.rankRangeType != 0) return usual;
    // Counts the rows of the same league that start at a better place, so the order of the table
    // doesn't matter. Rows starting at 1, 2 and 4 count 0, 1 and 2 and become gold, silver and
    // usual. The colour belongs to the whole row: if the second row covers places 2 to 5, all of
    // them are silver.
    const auto isBetter = [&](const RankingReward& other) {
        return other.leagueId == reward.leagueId && other.rankRangeType == 0 && other.minVal < reward.minVal;
    };
    const auto better = std::ranges::count_if(Rows<RankingReward>(), isBetter);
    return better == 0 ? gold : better == 1 ? silver : usual;
}
// Shows the reward of a place or of a tier.
static void ShowReward(const engine::Object& row, const LocalizedText& whose, const auto& reward,
                       engine::Color color = usual) {
    Util::SetUILabel(row.Find("Places"), color, whose);
    // The reward's type is left open because rows for places and for tiers both come through here;
    // it only needs the members reward0 and type0.
    Util::AddRewardUI(row.Find("Rewards"),
                      RewardInfo::GetRewardInfos(reward.reward0, EnumData::RewardType{reward.type0}),
                      {.scale = 0.8f, .depth = 4});
}

void PopupAnnihilationWarRewardList::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupAnnihilationWarRewardList>(
            PrefabsLib::annihilationWarRewardList()))
        popup->ShowPanel();
}

void PopupAnnihilationWarRewardList::ShowPanelImpl() {
    const League* const league = Stats().GetLeague();
    if (!league) return;
    Util::SetUITexture(object().Find("LeagueIcon"),
                       SpritesLib::GetAnnihilationWarLeagueTexture(league->icon));
    Util::SetUILabel(object().Find("League"),
                     {"{0} · {1}", LocalizedText(league->name).Build(),
                      LocalizedText("군주 Rank {0}~{1}", league->minRank, league->maxRank).Build()});
    auto rewards = Rows<RankingReward>().Where(
        [league](const RankingReward& row) { return row.leagueId == league->id; });
    // Type 0, the places, sorts ahead of higher types, and within a type the smaller lower limit
    // comes first, for example (0, 1), (0, 4), (1, 0), (1, 11).
    std::ranges::stable_sort(
        rewards, {}, [](const RankingReward* row) { return std::pair(row->rankRangeType, row->minVal); });
    const RankingReward* const own = Stats().GetSeasonRankReward();
    for (const RankingReward* const reward : rewards)
        if (const auto* const row = AddRow(object(), PrefabsLib::annihilationWarRankingRewardListItem())) {
            ShowReward(*row, PlacesOf(*reward), *reward, ColorOf(*reward));
            // The own row is recognised by its address, so GetSeasonRankReward has to point into
            // the same table and not to a copy. If it returns null, no row is marked.
            Util::SetObjectVisible(row->Find("Select"), reward == own);
        }
    Arrange(object());
}

// ---- The last season's reward

void PopupAnnihilationWarSeasonReward::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickProvideReward", &PopupAnnihilationWarSeasonReward::OnClickProvideReward);
}

void PopupAnnihilationWarSeasonReward::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupAnnihilationWarSeasonReward>(
        PrefabsLib::annihilationWarSeasonReward());
    if (!popup) return;
    // Set before the panel is shown, so that a tap beside the popup doesn't dismiss it before the
    // reward is taken.
    popup->IgnoreTappingOutSide = true;
    popup->ShowPanel();
}

void PopupAnnihilationWarSeasonReward::ShowPanelImpl() {
    const UserPvpStats& stats = Stats();
    const UserPvpInfo* const season = stats.getPrev();
    const Tier* const tier = stats.GetPrevTier();
    AnnihilationWarScreens::ShowTier(object(), tier);
    Util::SetUILabel(object().Find("TierPoint"), Util::Commify(tier ? tier->initPoint : 0));
    // Without a previous season the standing is shown with league 0 and 0 points.
    AnnihilationWarScreens::ShowStanding(object(), season ? season->leagueId : 0, stats.prevSeasonRank,
                                         season ? season->point : 0);
    // The rewards for place and for tier are independent of each other: a player may have either,
    // both or none.
    if (const auto& byRank = stats.previousRankReward)
        ShowReward(*object().Find("ByRank"), PlacesOf(*byRank), *byRank);
    // A tier that starts below 1 point is described by its upper limit, the others by their lower
    // one. Limits 0 and 999 read as 999 points or less, a minimum of 1000 as 1000 points or more.
    if (const auto& byTier = stats.previousTier)
        ShowReward(*object().Find("ByTier"),
                   byTier->minPoint < 1 ? LocalizedText("{0}점 이하", byTier->maxPoint)
                                        : LocalizedText("{0}점 이상", byTier->minPoint),
                   *byTier);
}

void PopupAnnihilationWarSeasonReward::OnClickProvideReward() {
    // While a request is running further taps are ignored, so the reward isn't requested twice at
    // once.
    if (!m_request.IsRunning()) m_request = StartRoutine(ProvideReward());
}

std::vector<RewardInfo> ReadSeasonRewards(const JsonObject& packet) {
    std::vector<RewardInfo> rewards = RewardInfo::Deserialize(packet.Object("providedRewardByTier"));
    // Marks where the tier's goods end. Only those are searched below, so goods that repeat within
    // the place's part are joined only if the tier's part has them too.
    const std::size_t byTier = rewards.size();
    for (const RewardInfo& reward : RewardInfo::Deserialize(packet.Object("providedRewardByRank"))) {
        // Computed anew on each pass, because push_back may move the vector's storage and
        // invalidate earlier iterators.
        const auto end = rewards.begin() + static_cast<std::ptrdiff_t>(byTier);
        const auto same = std::find_if(rewards.begin(), end, [&](const RewardInfo& other) {
            return other.type == reward.type && other.id == reward.id;
        });
        // Tier goods A 100 and B 5 with place goods B 3 and C 1 give A 100, B 8, C 1.
        if (same != end)
            same->count += reward.count;
        else
            rewards.push_back(reward);
    }
    return rewards;
}

engine::Routine PopupAnnihilationWarSeasonReward::ProvideReward() {
    const Reply reply = co_await HttpRequest::SendAndWait("/pvp/provideReward", {});
    if (reply.failed()) PanelPopupCenterText::Show("보상을 받지 못했습니다. 다시 시도해주세요.", 1.6f);
    // Any reply that isn't a success leaves the popup open, and as the routine has then ended, the
    // button can start it again.
    if (!reply.success()) co_return;
    PopupGetReward::Show(ReadSeasonRewards(reply.packet()));
    // Closing is the last step, since this routine was started on the popup itself.
    ClosePanel();
}
