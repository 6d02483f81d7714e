/*
 * Lists the towns that offer a tribute and collects what is due with one request. UpdateUI sorts
 * the town ids and gives them to the grid, whose cells look up their own data in
 * RiotReceiveListItem::UpdateData. Receive starts RequestTributes, which sends the castles to the
 * server, shows the combined rewards and then updates the missions. Depending on the reply, the
 * panel closes quietly or with a notice that towns have fallen.
 */
#include "world/nation/tributes.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/tables/towns.h"
#include "guild/missions/guild_missions.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "world/nation/popularity.h"
#include "world/town/town_display.h"

COMPONENT(PanelPopupRiotReceive)
COMPONENT(RiotReceiveListItem)

void Tributes::Count() {
    Mine().commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::GET_POPURALITY_REWARD, 0,
                                                 1);
    CommonMissionsDistribution::CheckMissions();
}

void PanelPopupRiotReceive::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("grid", &PanelPopupRiotReceive::m_grid);
    type.Operation("Receive", &PanelPopupRiotReceive::Receive);
}
void PanelPopupRiotReceive::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PanelPopupRiotReceive>(PrefabsLib::popularityReceivePopup()))
        popup->ShowPanel();
}
// The grid is filled before it is scrolled to its start. OnFocusOn calls only UpdateUI, so a
// return to the panel does not ask for that scroll.
void PanelPopupRiotReceive::ShowPanelImpl() {
    UpdateUI();
    m_grid->SetPostion(0);
}

// Castles with a due tribute come first, then those with a later one, the player's other towns, and all
// others.
void PanelPopupRiotReceive::UpdateUI() {
    // The tuple compares from left to right and false sorts before true, hence the negations. A
    // paying castle with -5 seconds left gives (false, false, false, -5), one with 60 left (false,
    // true, false, 60), an own town that pays nothing starts (true, true, false), and a foreign
    // one (true, true, true, 0). Within a group the shorter time wins, so the longest overdue
    // comes first, and the id settles ties.
    const auto rank = [](int townId) {
        const auto& town = (*Mine().towns)[townId];
        const bool isOwn = town && town->IsOwnTerritory();
        const bool pays = isOwn && town->IsOwnCastle() && town->GetPopularityRewardTerm() > 0;
        const double left = isOwn ? town->GetTributeRemainingTime().totalSeconds() : 0;
        return std::tuple(!pays, !(pays && left < 0), !isOwn, left, townId);
    };
    std::vector<int> ids;
    // Towns whose row has a popularityReward of 0 never enter the list, whoever holds them.
    for (const Town& town : Rows<Town>())
        if (town.popularityReward != 0) ids.push_back(town.id);
    std::ranges::sort(ids, {}, rank);
    m_grid->ChangeItem(std::move(ids));

    const int due = Mine().towns->GetPopularityRewardReceivableCount();
    Util::SetUILabel(object().Find("SubTitle"),
                     {"보유 거점 중 {0}개 거점에서 진상품을 수령할 수 있습니다.", due});
    Util::SetButtonEnable(object().Find("BtnReceive"), due > 0);
}

void PanelPopupRiotReceive::Receive() {
    // A second press does nothing while the first request is still running.
    if (!m_request.IsRunning()) m_request = StartRoutine(RequestTributes());
}
engine::Routine PanelPopupRiotReceive::RequestTributes() {
    // Counted before the request, since the number of due tributes can differ once the server has
    // answered. The guild mission below needs the number from before.
    const int due = Mine().towns->GetPopularityRewardReceivableCount();
    std::vector<int> castles;
    // The request names all the player's castles, not just those counted as due.
    for (const auto& town : Mine().towns->Where(&UserTown::isCastle)) castles.push_back(town->id);
    const Reply reply =
        co_await HttpRequest::SendAndWait("/town/getPopularityReward", {{"townIds", castles}});
    if (!reply.success()) co_return;
    // All towns' tributes are told as one.
    const auto rewards =
        RewardInfo::DistinctRewards(RewardInfo::Deserialize(reply.body().Object("providedItems")));
    // A successful reply without rewards is treated as the case of fallen towns, so the notice
    // appears and no mission is counted.
    if (rewards.empty()) {
        ClosePanelWithInvadedPopup();
        co_return;
    }
    const bool haveLostTowns = reply.body().Get("haveLostTowns", false);
    // The panel stays open under the reward popup and closes from its callback. The mission
    // updates below do not wait for that.
    PopupGetReward::Show(rewards, {this, [this, haveLostTowns] {
                                       if (haveLostTowns)
                                           ClosePanelWithInvadedPopup();
                                       else
                                           ClosePanel();
                                   }});
    // The guild mission receives the number of due towns, while Tributes::Count adds one for the
    // whole collection: with three due towns that is 3 and 1.
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::GET_RIOT_ITEMS, due,
                                   GuildMissions::FlushType::Immediately);
    Tributes::Count();
}

// Closes the list first, then shows the notice and hands it the function that closes the nation's
// popularity popup.
void PanelPopupRiotReceive::ClosePanelWithInvadedPopup() {
    ClosePanel();
    Util::ShowTownsFallenPopup("일부 거점이 함락되어 수령 가능한 진상품만 입수했습니다.",
                               PanelPopupPopularityNation::Close);
}

void RiotReceiveListItem::UpdateData(const int& townId) {
    const Town* const row = Rows<Town>()[townId];
    const State* const state = row ? Rows<State>()[row->state] : nullptr;
    const auto rewards =
        row ? RewardInfo::GetRewardInfos(row->popularityReward, EnumData::RewardType{row->popularityType})
            : std::vector<RewardInfo>();
    // Leaves before any widget is touched when the town, its state or its reward is unknown. This
    // also guards rewards.front() below, which needs a non-empty list.
    if (!state || rewards.empty()) return;
    Util::AddRewardUI(object().Find("Reward"), rewards.front(), {.scale = 0.6f});

    const auto& town = (*Mine().towns)[townId];
    const bool isOwn = town && town->IsOwnTerritory();
    const bool pays = isOwn && town->GetPopularityRewardTerm() > 0;
    // A town that pays nothing gets a zero time span, which alone would look due; isDue therefore
    // tests pays as well.
    const TimeSpan left = pays ? town->GetTributeRemainingTime() : TimeSpan();
    const bool isDue = pays && left <= TimeSpan();
    const engine::Color color = pays ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f};
    Util::SetObjectVisible(object().Find("Picture"), town != nullptr);
    if (town) TownDisplay::ShowPicture(object().Find("Picture"), *town);
    Util::SetObjectVisible(object().Find("newtag"), isDue);
    Util::SetUILabel(object().Find("StateName"), color, state->name);
    Util::SetUILabel(object().Find("TownName"), color, row->name);
    Util::SetUILabel(object().Find("ItemName"), color, rewards.front().GetName());
    // The order of the cases matters: due comes before the remaining time, and the two refusals
    // are reached only when pays is false. A foreign town then reads as not conquered, an own one
    // as lacking popularity.
    Util::SetUILabel(object().Find("Cooltime"), color,
                     isDue    ? LocalizedText("수령 가능")
                     : pays   ? Util::GetRemainingTime(left)
                     : !isOwn ? LocalizedText("불가 (미점령)")
                              : LocalizedText("불가 (민심 부족)"));
}
