/*
 * Fills the popups about last week's result, this week's competition, a change of tier, and the
 * tables of rewards and rules. The static Show methods create a popup from its prefab and open it;
 * the content comes from the player's competition stats, the competition manager and the data
 * tables. Only the reward popup talks to the server: its closing button first claims the reward,
 * and the popup closes once that has succeeded. The table popup rebuilds one shared list whenever
 * the tab changes. ShowTier and ShowRewards are the common helpers, and they look for their
 * widgets below the object that they are given.
 */
#include "pvp/competition/competition_rewards.h"

#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/period.h"
#include "data/tables/competitions.h"
#include "data/tables/rankings.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "pvp/annihilation/annihilation_war_rewards.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupCompetitionReward)
COMPONENT(PopupCompetitionStart)
COMPONENT(PopupCompetitionTierChange)
COMPONENT(PopupCompetitionRewardInfo)

std::shared_ptr<engine::Texture> CompetitionPictures::TierIcon(const Tier* tier) {
    if (!tier) return nullptr;
    return SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" + std::string(tier->icon));
}
// Works on a whole popup as well as on a single row, as long as it has children named "TierIcon"
// and "Tier". Without a tier the name is emptied, so no text of the prefab is left standing.
static void ShowTier(const engine::Object& screen, const Tier* tier) {
    Util::SetUITexture(screen.Find("TierIcon"), CompetitionPictures::TierIcon(tier));
    Util::SetUILabel(screen.Find("Tier"), tier ? tier->name : Text());
}
static void ShowRewards(engine::Object* grid, int type, int reward) {
    Util::AddRewardUI(grid, RewardInfo::GetRewardInfos(reward, EnumData::RewardType{type}),
                      {.scale = 0.8f, .depth = 4});
}

// ---- Last week

void PopupCompetitionReward::Describe(engine::ComponentClass& type) {
    // The base class describes itself first, then the name "OnClose" is bound to this class's
    // method.
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClose", &PopupCompetitionReward::OnClose);
}
void PopupCompetitionReward::Show(bool noReward, engine::Callback<void()> onFinish) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupCompetitionReward>(PrefabsLib::competitionReward());
    if (!popup) return;
    s_open = popup;
    popup->IgnoreTappingOutSide = true;
    // ShowPanelImpl reads m_noReward, so it has to be set before the panel is shown.
    popup->m_noReward = noReward;
    popup->m_onFinish = std::move(onFinish);
    popup->ShowPanel();
}

void PopupCompetitionReward::ShowPanelImpl() {
    const UserCompetitionStats& stats = *Mine().competitionStats;
    // The tier stored with last week's result goes first; the grade is looked up only when there
    // is none.
    ShowTier(object(), stats.previousTier ? &*stats.previousTier
                                          : PermanentDataUtil::GetCompetitionTier(stats.prevWeekTierGrade));
    Util::SetUILabel(object().Find("Point"), {"{0}점", Util::Commify(stats.prevWeekPoint)});
    // A rank of 0 means that there is no place to show, hence the dash.
    Util::SetUILabel(object().Find("Rank"), stats.prevWeekRank > 0
                                                ? LocalizedText("{0}위", Util::Commify(stats.prevWeekRank))
                                                : LocalizedText(" - "));
    Util::SetObjectVisible(object().Find("NoReward"), m_noReward);
    Util::SetUILabel(object().Find("Receive/Label"), m_noReward ? "확인" : "받기");
    // From here on there is a reward to list. Rank 1 takes the place's reward, and rank 3 the
    // tier's. Without a stored tier, any rank falls back to the place's reward if there is one;
    // rank 1 without a place's reward falls back to the tier's.
    if (m_noReward) return;
    // The first two places have rewards of their own.
    if (stats.previousRankReward &&
        (stats.prevWeekRank == 1 || stats.prevWeekRank == 2 || !stats.previousTier))
        ShowRewards(object().Find("Rewards"), stats.previousRankReward->type0,
                    stats.previousRankReward->reward0);
    else if (stats.previousTier)
        ShowRewards(object().Find("Rewards"), stats.previousTier->type0, stats.previousTier->reward0);
}

// Without a reward, closing is immediate. Otherwise the button starts the claim, and further taps
// are ignored while that request is running, so that the reward isn't asked for twice at once.
void PopupCompetitionReward::OnClose() {
    if (m_noReward) {
        engine::TakeAndCall(m_onFinish);
        ClosePanel();
    } else if (!m_request.IsRunning()) {
        m_request = StartRoutine(ProvideReward());
    }
}
// Claims the reward. Until the server has confirmed it, neither m_onFinish is called nor the popup
// closed, so the player can tap again after an error.
engine::Routine PopupCompetitionReward::ProvideReward() {
    const Reply reply = co_await HttpRequest::SendAndWait("/competition/provideReward", {});
    if (reply.failed()) PanelPopupCenterText::Show("보상을 받지 못했습니다. 다시 시도해주세요.", 1.6f);
    // Wider than the test above: whatever isn't a success ends here, even if no message was shown
    // for it.
    if (!reply.success()) co_return;
    engine::TakeAndCall(m_onFinish);
    PopupGetReward::Show(ReadSeasonRewards(reply.packet()));
    ClosePanel();
}

// ---- This week

void PopupCompetitionStart::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupCompetitionStart>(PrefabsLib::competitionStart());
    if (!popup) return;
    s_open = popup;
    popup->ShowPanel();
}
// Shows the player's tier and points, then the week's map.
void PopupCompetitionStart::ShowPanelImpl() {
    const Tier* const tier = Mine().competitionStats->GetTier();
    ShowTier(object(), tier);
    Util::SetUILabel(object().Find("Point"), {"{0}점", Util::Commify(Competition().point)});
    const int before = Mine().competitionStats->prevWeekTierGrade;
    // The mark needs a known tier now and a grade last week. From grade 3 to 4 it is visible; a
    // previous grade of 0 means there is nothing to compare with, and it is hidden.
    Util::SetObjectVisible(object().Find("Changed"), tier && before != 0 && before != tier->tier);
    const CompetitionMap* const map = Competition().map();
    // Between two seasons there is no map, and the widgets below stay as they are in the prefab.
    if (!map) return;
    Util::SetUILabel(object().Find("Mode"), map->displayMode);
    Util::SetUILabel(object().Find("Map"), map->name);
    Util::SetUITexture(object().Find("Picture"),
                       SpritesLib::GetAnnihilationWarBattleMapTexture(map->battleMapImage));
}

// This popup has no ShowPanelImpl of its own, so its window is filled here, before ShowPanel.
void PopupCompetitionTierChange::Show(const Tier* previous, const Tier* current) {
    if (!previous || !current) return;
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupCompetitionTierChange>(PrefabsLib::competitionTierChange());
    if (!popup) return;
    const engine::Object& window = popup->object();
    // The direction comes from the points that the tiers require, not from their numbers: from a
    // minimum of 1200 to one of 1500 is a rise.
    Util::SetUILabel(window.Find("Title/Label"),
                     previous->minPoint < current->minPoint ? "등급 상승" : "등급 하락");
    if (const engine::Object* const before = window.Find("Before")) ShowTier(*before, previous);
    if (const engine::Object* const now = window.Find("Now")) ShowTier(*now, current);
    popup->ShowPanel();
}

void PopupCompetitionRewardInfo::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PopupCompetitionRewardInfo>(PrefabsLib::competitionRewardInfo()))
        popup->ShowPanel();
}
void PopupCompetitionRewardInfo::ShowPanelImpl() {
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    if (!tabs) return;
    // The handler is added before the first tab is selected, because the list is filled nowhere
    // else than in OnTabChanged.
    tabs->OnTabChanged.Add({this, &PopupCompetitionRewardInfo::OnTabChanged});
    tabs->SelectTab(Competition().applyFairRule ? "Btn_Rule" : "Btn_Reward");
}
// Both tabs share one grid, so the old rows are deleted before the new ones are added. The grid is
// arranged only when the rows are complete, and the view is scrolled back last, once the content
// has its new layout.
void PopupCompetitionRewardInfo::OnTabChanged(ZorvikButton& tab) {
    engine::Object* const list = object().Find("List/Scroll View/Grid");
    if (!list) return;
    Extensions::DeleteChild(*list);
    if (tab.object().name() == "Btn_Rule")
        ListRules(*list);
    else
        ListRewards(*list);
    if (auto* const grid = list->Get<engine::Grid>()) grid->Reposition();
    if (auto* const view = object().GetInChildren<engine::ScrollView>(true)) view->ResetPosition();
}

// True for rows that are valid at the end of the season.
template <class Row>
static bool IsOfSeason(const Row& row) {
    // The start is exclusive and the end inclusive. A row whose period begins at the very moment
    // the season ends belongs to the next season, while one that ends at that moment still counts.
    // Both sides are converted to GMT before they are compared, and a row without a readable
    // period is left out.
    const DateTime end = Util::GetGMTTime(Competition().seasonEndTime);
    const auto period = ReadPeriod(row.startDate, row.endDate, Util::GetGMTTime);
    return period && period->start < end && end <= period->end;
}
// Tiers that are valid this season, the highest first.
static std::vector<const Tier*> TiersOfSeason() {
    // This is a copy of the list, so erasing and sorting don't touch the table's own order.
    auto tiers = PermanentDataUtil::GetCompetitionTiers();
    std::erase_if(tiers, [](const Tier* tier) { return !IsOfSeason(*tier); });
    std::ranges::stable_sort(tiers, std::greater(), &Tier::minPoint);
    return tiers;
}
// Adds a row and marks it if it is the player's own. The result is null when the prefab can't be
// instantiated, so callers test it.
static engine::Object* AddRow(engine::Object& list, bool isOwn) {
    engine::Object* const row = Util::InstantiateOn(PrefabsLib::competitionRewardInfoListItem(), &list);
    if (row) Util::SetObjectVisible(row->Find("Select"), isOwn);
    return row;
}
static engine::Object* AddTier(engine::Object& list, const Tier& tier, bool isOwn) {
    engine::Object* const row = AddRow(list, isOwn);
    if (!row) return nullptr;
    ShowTier(*row, &tier);
    Util::SetUILabel(row->Find("Point"), {"{0}점 이상", Util::Commify(tier.minPoint)});
    return row;
}

// The first two places have rewards of their own, all others those of their tiers.
void PopupCompetitionRewardInfo::ListRewards(engine::Object& list) const {
    Util::SetUILabel(object().Find("Desc"),
                     "등급전에 10회 이상 참여한 경우, 마감 시 순위 및 등급에 따라 보상을 지급받습니다.");
    // The table holds the places of several rankings, so only rows of the current mode's ranking
    // and season are kept.
    auto places = Rows<RankingReward>().Where([](const RankingReward& row) {
        return row.rankingsID == Competition().ranking() && IsOfSeason(row);
    });
    std::ranges::stable_sort(places, {}, &RankingReward::minVal);
    // At most one kind of row is marked as the player's own. Rank 2 marks the place whose minVal
    // is 2 and no tier; rank 5 marks the player's tier and no place; rank 0 marks nothing.
    const int rank = Mine().competitionStats->rank;
    for (const RankingReward* const place : places)
        if (const engine::Object* const row =
                AddRow(list, rank == place->minVal && (rank == 1 || rank == 2))) {
            Util::SetUILabel(row->Find("Places"), PlacesOf(*place));
            ShowRewards(row->Find("Rewards"), place->type0, place->reward0);
        }
    // The tiers follow the places in the same list. Here the player's tier is recognised by its
    // address, whereas ListRules compares tier numbers.
    for (const Tier* const tier : TiersOfSeason())
        if (const engine::Object* const row =
                AddTier(list, *tier, tier == Mine().competitionStats->GetTier() && rank > 2))
            ShowRewards(row->Find("Rewards"), tier->type0, tier->reward0);
}

// Lists the limits of each tier of the season, and marks the tier whose rules apply to the player
// now.
void PopupCompetitionRewardInfo::ListRules(engine::Object& list) const {
    const CompetitionManager& competition = Competition();
    Util::SetUILabel(
        object().Find("Desc"),
        competition.applyFairRule
            ? "각 등급별로 아래의 규칙이 적용됩니다.\n서로 다른 등급의 상대와 전투할 경우, 하위 등급의 "
              "규칙이 적용됩니다."
            : "이번 주 경쟁전은 등급별 규칙이 적용되지 않습니다.");
    const MultiplayManager& match = Match();
    const Tier* const own = Mine().competitionStats->GetTier();
    // From the Match step on, the battle's own rule decides, which can belong to a lower tier than
    // the player's. Before that it is the player's tier, and tier 1 for a player without one.
    const int inForce = match.IsStepGTE(Multiplay::Step::Match) && match.battlePlayData
                            ? match.battlePlayData->fairRule.tier
                        : own ? own->tier
                              : 1;
    for (const Tier* const tier : TiersOfSeason()) {
        const engine::Object* const row = AddTier(list, *tier, tier->tier == inForce);
        const engine::Object* const lines = row ? row->Find("Rules") : nullptr;
        if (!lines) continue;
        std::vector<engine::Object*> labels;
        // The labels are collected in the order of the children, which is the order in which the
        // limits fill them.
        for (int i = 0; i < lines->childCount(); ++i) labels.push_back(lines->Child(i));
        Util::SetUILabels(labels, FairRuleManager::instance()
                                      .GetFairRuleByTier(competition.GetCompetitionBattleMode(), tier->tier)
                                      .Limits());
    }
}
