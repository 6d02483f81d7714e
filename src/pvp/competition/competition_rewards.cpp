#include "pvp/competition/competition_rewards.h"

#include "core/number_util.h"
#include "core/prefabs_lib.h"
#include "core/sprites_lib.h"
#include "data/permanent_data.h"
#include "data/tables/competitions.h"
#include "data/tables/rankings.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_competition_stats.h"
#include "pvp/annihilation_war_rewards.h"
#include "pvp/competition_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupCompetitionReward)
COMPONENT(PopupCompetitionStart)
COMPONENT(PopupCompetitionTierChange)
COMPONENT(PopupCompetitionRewardInfo)

static const UserCompetitionStats& Stats() { return *MyUserData::instance().competitionStats; }

std::shared_ptr<engine::Texture> CompetitionPictures::TierIcon(const Tier* tier) {
    if (!tier) return nullptr;
    return SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" + std::string(tier->icon));
}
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
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClose", &PopupCompetitionReward::OnClose);
}
void PopupCompetitionReward::Show(bool noReward, engine::Callback<void()> onFinish) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupCompetitionReward>(PrefabsLib::competitionReward());
    if (!popup) return;
    s_open = popup;
    popup->IgnoreTappingOutSide = true;
    popup->m_noReward = noReward;
    popup->m_onFinish = std::move(onFinish);
    popup->ShowPanel();
}

void PopupCompetitionReward::ShowPanelImpl() {
    const UserCompetitionStats& stats = Stats();
    ShowTier(object(), stats.previousTier ? &*stats.previousTier
                                          : PermanentDataUtil::GetCompetitionTier(stats.prevWeekTierGrade));
    Util::SetUILabel(object().Find("Point"), {"{0}점", Util::Commify(stats.prevWeekPoint)});
    Util::SetUILabel(object().Find("Rank"), stats.prevWeekRank > 0
                                                ? LocalizedText("{0}위", Util::Commify(stats.prevWeekRank))
                                                : LocalizedText(" - "));
    Util::SetObjectVisible(object().Find("NoReward"), m_noReward);
    Util::SetUILabel(object().Find("Receive/Label"), m_noReward ? "확인" : "받기");
    if (m_noReward) return;
    // The first two places have rewards of their own.
    if (stats.previousRankReward &&
        (stats.prevWeekRank == 1 || stats.prevWeekRank == 2 || !stats.previousTier))
        ShowRewards(object().Find("Rewards"), stats.previousRankReward->type0,
                    stats.previousRankReward->reward0);
    else if (stats.previousTier)
        ShowRewards(object().Find("Rewards"), stats.previousTier->type0, stats.previousTier->reward0);
}

void PopupCompetitionReward::OnClose() {
    if (m_noReward) {
        engine::TakeAndCall(m_onFinish);
        ClosePanel();
    } else if (!m_request.IsRunning()) {
        m_request = StartRoutine(ProvideReward());
    }
}
engine::Routine PopupCompetitionReward::ProvideReward() {
    const Reply reply = co_await HttpRequest::SendAndWait("/competition/provideReward", {});
    if (reply.failed()) PanelPopupCenterText::Show("보상을 받지 못했습니다. 다시 시도해주세요.", 1.6f);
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
void PopupCompetitionStart::ShowPanelImpl() {
    const Tier* const tier = Stats().GetTier();
    ShowTier(object(), tier);
    Util::SetUILabel(object().Find("Point"), {"{0}점", Util::Commify(CompetitionManager::instance().point)});
    const int before = Stats().prevWeekTierGrade;
    Util::SetObjectVisible(object().Find("Changed"), tier && before != 0 && before != tier->tier);
    const CompetitionMap* const map = CompetitionManager::instance().map();
    if (!map) return;
    Util::SetUILabel(object().Find("Mode"), map->displayMode);
    Util::SetUILabel(object().Find("Map"), map->name);
    Util::SetUITexture(object().Find("Picture"),
                       SpritesLib::GetAnnihilationWarBattleMapTexture(map->battleMapImage));
}

void PopupCompetitionTierChange::Show(const Tier* previous, const Tier* current) {
    if (!previous || !current) return;
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupCompetitionTierChange>(PrefabsLib::competitionTierChange());
    if (!popup) return;
    const engine::Object& window = popup->object();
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
    engine::Object* const list = object().Find("List/Scroll View/Grid");
    const auto addRow = [list](const LocalizedText& title, int type, int reward, bool isOwn) {
        const engine::Object* const row =
            Util::InstantiateOn(PrefabsLib::annihilationWarRankingRewardListItem(), list);
        if (!row) return;
        Util::SetUILabel(row->Find("Places"), title);
        Util::SetObjectVisible(row->Find("Select"), isOwn);
        ShowRewards(row->Find("Rewards"), type, reward);
    };
    auto tiers = PermanentDataUtil::GetCompetitionTiers();
    std::ranges::stable_sort(tiers, std::greater(), &Tier::minPoint);
    for (const Tier* const tier : tiers)
        addRow({"{0} · {1}점 이상", LocalizedText(tier->name).Build(), Util::Commify(tier->minPoint)},
               tier->type0, tier->reward0, tier == Stats().GetTier());
    if (auto* const grid = list ? list->Get<engine::Grid>() : nullptr) grid->Reposition();
}
