/*
 * Runs the lobby of the annihilation war: it loads the war and the player's standing, shows them,
 * and leads on to the match, the deck, the ranking and the reward screens. Opening the panel
 * starts the load, which fills the labels and then refreshes the clock and tickets every second
 * until the panel closes. Tasks that ask the server at a tap share one routine handle, so a second
 * tap waits for nothing and is dropped. The helpers of AnnihilationWarScreens draw tiers and
 * standings and tell of refusals.
 */
#include "pvp/annihilation/annihilation_war_lobby.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/competitions.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/user_pvp_stats.h"
#include "player/my_user_data.h"
#include "player/own_nation_name.h"
#include "player/user_info.h"
#include "pvp/annihilation/annihilation_war_decks.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/annihilation/annihilation_war_match.h"
#include "pvp/annihilation/annihilation_war_rewards.h"
#include "pvp/competition/popup_competition_battle_info.h"
#include "pvp/pvp_unit_statistics.h"
#include "social/ranking/panel_ranking.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/popup_user_info.h"
#include "ui/reward_grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PanelAnnihilationWarLobby)
COMPONENT(AnnihilationWarController)

using EnumData::GoodsType;

// Both the limit above which no tickets are sold and the number named in the purchase question.
static constexpr int mostTickets = ClientConst::AWTicket_MaxCount;

void AnnihilationWarController::OnStarted() {
    PanelAnnihilationWarLobby::Show();
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track16"), true);
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::AnnihilationWar);
}

// Without a tier the label is emptied and the icon hidden, so nothing of an earlier tier stays on
// the screen.
void AnnihilationWarScreens::ShowTier(const engine::Object& screen, const Tier* tier) {
    Util::SetUILabel(screen.Find("Tier"), tier ? tier->name : Text());
    ShowTierIcon(screen.Find("TierIcon"), tier);
}
void AnnihilationWarScreens::ShowTierIcon(engine::Object* icon, const Tier* tier) {
    Util::SetObjectVisible(icon, tier != nullptr);
    // The path comes from the tier's row, so a texture is only asked for when there is one.
    if (tier)
        Util::SetUITexture(icon, SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" +
                                                        std::string(tier->icon)));
}
void AnnihilationWarScreens::ShowStanding(const engine::Object& screen, int leagueId, int rank, int point) {
    // Two displays share the place, and exactly one is visible. If the league's last ranked place
    // is 100, rank 100 appears in "Place" and rank 101 in "Rank". Rank 0 also goes to "Rank",
    // where it is written as a dash.
    const bool isRanked = rank >= 1 && rank <= LastRankedPlace(leagueId);
    Util::SetObjectVisible(screen.Find("Place"), isRanked);
    Util::SetObjectVisible(screen.Find("Rank"), !isRanked);
    Util::SetUILabel(screen.Find("Place/Label"), std::to_string(rank));
    Util::SetUILabel(screen.Find("Rank"), {"{0}위", rank == 0 ? " - " : Util::Commify(rank)});
    Util::SetUILabel(screen.Find("Point"), {"{0}점", Util::Commify(point)});
}
// The scene changes only when the player confirms, so the message can be read first.
void AnnihilationWarScreens::TellEnd() {
    PanelPopup1BtnConfirm::ShowPopup(
        "섬멸전 종료", "지난 섬멸전이 종료되고 새로운 섬멸전이 곧 시작됩니다.\n전략 지도로 이동합니다.",
        {.onConfirm = [] { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }});
}
// A changed schedule ends the visit, since the war on the screen is over; the other known refusals
// leave the player in the lobby. An error type not listed here shows no message.
void AnnihilationWarScreens::TellRefusal(const std::string& errorType) {
    if (errorType == "pvpScheduleChanged") return TellEnd();
    if (errorType == "cannotFindOpponent")
        PanelPopup1BtnConfirm::ShowPopup("알림",
                                         "상대를 찾지 못해 진행할 수 없습니다.\n잠시 후 다시 시도해주세요.");
    if (errorType == "no tickets") PanelPopup1BtnConfirm::ShowPopup("알림", "출정서가 부족합니다.");
    if (errorType == "invalidOpponentId")
        PanelPopup1BtnConfirm::ShowPopup("알림", "상대를 찾는 중 오류가 발생했습니다.");
}
// Registers the handlers under text names. The compiler doesn't compare these with the methods, so
// a renamed method keeps its old text until it is changed here.
void PanelAnnihilationWarLobby::Describe(engine::ComponentClass& type) {
    type.Operation("GotoMatch", &PanelAnnihilationWarLobby::GotoMatch);
    type.Operation("ChargeTicket", &PanelAnnihilationWarLobby::ChargeTicket);
    type.Operation("GotoEditDeck", &PanelAnnihilationWarLobby::GotoEditDeck);
    type.Operation("GotoWorldMap", &PanelAnnihilationWarLobby::GotoWorldMap);
    type.Operation("OnClickLordInfo", &PanelAnnihilationWarLobby::OnClickLordInfo);
    type.Operation("ShowRanking", &PanelAnnihilationWarLobby::ShowRanking);
    type.Operation("ShowRewardList", &PanelAnnihilationWarLobby::ShowRewardList);
    type.Operation("ShowScoreDetail", &PanelAnnihilationWarLobby::ShowScoreDetail);
    type.Operation("ShowBattleInfo", &PanelAnnihilationWarLobby::ShowBattleInfo);
    type.Operation("ShowStatisticInfo", &PanelAnnihilationWarLobby::ShowStatisticInfo);
}

void PanelAnnihilationWarLobby::Show() {
    engine::Object* const screen = UIComponents::instance().Item("PanelAnnihilationWarLobby");
    // Does nothing when the screen or its component isn't there.
    if (auto* const lobby = screen ? screen->Get<PanelAnnihilationWarLobby>() : nullptr) lobby->ShowPanel();
}

void PanelAnnihilationWarLobby::ShowPanel() {
    // Set before the load starts, so that all that follows runs in the mode of this war.
    TheBattle().SetBattleMode(EnumData::BattleMode::AnnihilationWar);
    setVisible(true);
    // Showing the panel again while the first load still runs doesn't start another.
    if (!m_infos.IsRunning()) m_infos = StartRoutine(PrepareScene(GetAnnihilationWarInfos()));
    PluginManager::ShowPlacementContent("annihilation_lobby");
}
void PanelAnnihilationWarLobby::ClosePanel() {
    // Asks for the timer only if it exists, so closing the panel doesn't call for one. The pair of
    // object and method must be the one given to AddTimer, or the clock goes on for a hidden
    // panel.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PanelAnnihilationWarLobby::UpdateTimer});
    setVisible(false);
}

// Three steps in a fixed order: the war, the deck, the standing. Prepare works with the selected
// war's id, so the war is read before it. If the first request fails, the load goes on with what
// is already known.
engine::Routine PanelAnnihilationWarLobby::GetAnnihilationWarInfos() {
    if (const Reply war = co_await HttpRequest::SendAndWait("/pvp/getAnnihilationWarInfo", {}); war.success())
        WarOfAnnihilation().ReadWarInfo(war);
    co_await AnnihilationWarDecks::Prepare();
    const Reply standing = co_await HttpRequest::SendAndWait("/pvp/getPvpInfo", {});
    // Without a standing the labels stay as they are and the clock isn't started.
    if (standing.success()) {
        Mine().pvpStats->DeserializeExtras(standing.body());
        UpdateUI();
        if (Mine().pvpStats->HasPreviousSeasonReward()) PopupAnnihilationWarSeasonReward::Show();
        // The load can run more than once, as GotoMatch starts it too. Removing first keeps a
        // single entry, so the clock doesn't tick twice a second.
        CentralTimer::instance().RemoveTimer({this, &PanelAnnihilationWarLobby::UpdateTimer});
        CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &PanelAnnihilationWarLobby::UpdateTimer});
    }
    // Reached after success and failure alike, so a failed request doesn't leave the loading
    // display on the screen.
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// Fills the whole screen from the player's records. League, season, tier, war and reward can each
// be missing, and each has a substitute here: an empty text, a zero or a hidden picture.
void PanelAnnihilationWarLobby::UpdateUI() {
    const UserInfo& player = *Mine().info;
    const UserPvpStats& stats = *Mine().pvpStats;
    const UserPvpInfo* const season = stats.getLatest();
    Util::SetUILabel(object().Find("Player/Name"), {"{0}", OwnNationName()});
    Util::SetUILabel(object().Find("Player/Level"), {"LV.{0}", player.level()});
    Util::SetUITexture(object().Find("Player/Face"), SpritesLib::GetUserVisibleFaceUnitTexture(&player));
    const League* const league = stats.GetLeague();
    AnnihilationWarScreens::ShowStanding(*object().Find("Player"), league ? league->id : 0, stats.rank,
                                         season ? season->point : 0);
    AnnihilationWarScreens::ShowTier(*object().Find("Player"), stats.GetTier());
    // No next tier means that the player has the highest one; its icon is then hidden and the
    // label says so.
    const Tier* const next = stats.GetNextTier();
    AnnihilationWarScreens::ShowTierIcon(object().Find("Player/NextTierIcon"), next);
    Util::SetUILabel(object().Find("Player/NextTier"),
                     next ? LocalizedText("{0} {1}점 달성", LocalizedText(next->name).Build(),
                                          Util::Commify(next->minPoint))
                          : LocalizedText("현재 최고 등급"));
    constexpr int seasonWins = 49, seasonDefeats = 81;  // values of PvpStatType
    Util::SetUILabel(object().Find("Player/Record/Label"),
                     {"{0}승 {1}패", Util::Commify(stats.GetStatCount(seasonWins)),
                      Util::Commify(stats.GetStatCount(seasonDefeats))});

    const AnnihilationWar* const war = Rows<AnnihilationWar>()[WarOfAnnihilation().selectedAnnihilationWarId];
    Util::SetUILabel(object().Find("Map/Name"), war ? war->name : Text());
    Util::SetUITexture(object().Find("Map/Picture"),
                       war ? SpritesLib::GetAnnihilationWarBattleMapTexture(war->battleMapImage) : nullptr);
    // Looks for the player's record on this week's map. A map not fought on yet has no entry, and
    // the iterator must not be read then, so the label shows 0 wins and 0 defeats.
    const auto here =
        std::ranges::find(stats.pvpStatSeasonBattleMaps, war ? war->id : 0, &UserPvpStat::battleMapId);
    const bool hasFought = here != stats.pvpStatSeasonBattleMaps.end();
    Util::SetUILabel(object().Find("Map/Record"),
                     {"{0}승 {1}패", hasFought ? here->winCount() : 0, hasFought ? here->loseCount() : 0});
    Util::SetUILabel(object().Find("League/Name"), league ? league->name : Text());
    Util::SetUITexture(object().Find("League/Icon"),
                       league ? SpritesLib::GetAnnihilationWarLeagueTexture(league->icon) : nullptr);
    Util::SetUILabel(
        object().Find("League/Ranks"),
        league ? LocalizedText("군주 Rank {0}~{1}", league->minRank, league->maxRank) : LocalizedText());
    const RankingReward* const reward = stats.GetSeasonRankReward();
    // An empty list is passed on when there is no reward, so the call is made in both cases.
    Util::AddRewardUI(object().Find("League/Rewards"),
                      reward
                          ? RewardInfo::GetRewardInfos(reward->reward0, EnumData::RewardType{reward->type0})
                          : std::vector<RewardInfo>(),
                      {.scale = 0.8f, .depth = 4});
    Util::SetObjectVisible(object().Find("League/NotPlayed"), !stats.IsSeasonPlaying());
    // Fills the time and ticket labels at once instead of a second later.
    UpdateTimer();
}

// Runs every second, and also right after UpdateUI and after a purchase. It therefore reads the
// state anew each time and keeps nothing but m_isOver.
void PanelAnnihilationWarLobby::UpdateTimer() {
    const TimeSpan left = WarOfAnnihilation().SeasonRemainingTime();
    const bool canEnter = WarOfAnnihilation().CanEnterBattle();
    // Day and hour are taken from the device's local time, so both must come from this converted
    // value and not from warEndTime.
    const DateTime end = WarOfAnnihilation().warEndTime.ToLocalTime();
    const std::string day = LocalizedText(Util::GetDayOfWeekFullString(end.dayOfWeek())).Build();
    const auto hour = Util::GetPartsOftheDay(end.hour());
    // In the last second and after it the remaining time is left out and only the closing day and
    // hour stay.
    Util::SetUILabel(object().Find("Time"),
                     left.totalSeconds() >= 1
                         ? LocalizedText("{0} {1}시 마감 ({2})", day, hour, Util::GetRemainingTime(left, 2))
                         : LocalizedText("{0} {1}시 마감", day, hour));
    // Green while battles can be entered, red while the results are being settled; colour and text
    // follow the same test.
    Util::SetUILabel(object().Find("Rule"),
                     canEnter ? engine::Color{0, 1, 0.34f} : engine::Color{1, 0.2f, 0.2f},
                     canEnter ? LocalizedText("마감시간 {0}분 전 까지 입장 가능.",
                                              ClientConst::AnnihilationWarEnterRemainingTime)
                              : LocalizedText("정산 중이므로 입장이 불가능합니다."));
    UserInfo& player = *Mine().info;
    const int tickets = player.annihilationTicket();
    const TimeSpan next = player.time2nextTicketCharge();
    Util::SetUILabel(object().Find("Tickets/Count"), {"{0} / {1}", tickets, mostTickets});
    // The minutes are the total, not the part within an hour: 65 minutes and 5 seconds appear as
    // 65:05. With full tickets no countdown is shown.
    Util::SetUILabel(
        object().Find("Tickets/Time"),
        tickets >= mostTickets
            ? LocalizedText("최대")
            : LocalizedText("{0:00}:{1:00}", static_cast<int>(next.totalMinutes()), next.seconds()));
    // The flag is touched only once the time is up, and the exchange then lets the message through
    // a single time, although this runs every second.
    if (left.totalSeconds() < 1 && !std::exchange(m_isOver, true)) AnnihilationWarScreens::TellEnd();
}

// ---- Entering the war

void PanelAnnihilationWarLobby::GotoMatch() {
    // m_request is shared with ticket purchase, score detail and statistics. While one of them
    // runs, a tap on another has no effect, so two tickets can't be paid by a double tap.
    if (!m_request.IsRunning()) m_request = StartRoutine(GetMatchInfo());
}
// All checks that need no server come before the request that costs a ticket. Each one that fails
// ends the routine, and the player has to tap again.
engine::Routine PanelAnnihilationWarLobby::GetMatchInfo() {
    if (!Mine().currentUserUnitGroup()) {  // without a deck the ticket would be wasted
        // The load also prepares a deck. It isn't awaited, so the match doesn't begin by itself
        // afterwards.
        if (!m_infos.IsRunning()) m_infos = StartRoutine(GetAnnihilationWarInfos());
        co_return;
    }
    if (!WarOfAnnihilation().CanEnterBattle()) {
        PanelPopup1BtnConfirm::ShowPopup("섬멸전 정산 중",
                                         {"섬멸전의 주간 결과를 정산 중입니다.\n정산이 끝날 때까지 입장 할 "
                                          "수 없습니다.\n입장 가능까지 {0}분 남음",
                                          WarOfAnnihilation().SeasonRemainingTime().minutes()});
        co_return;
    }
    if (Mine().info->annihilationTicket() < 1) {
        auto* const question = PanelPopup2Buttons::CreateInstance();
        if (!question) co_return;
        question->SetTitle("출정서 부족");
        question->SetLabel1("출정서가 부족합니다.");
        question->SetYes("구매");
        question->ShowPanel();
        // Waits for BuyTickets directly. ChargeTicket would do nothing here, because m_request is
        // still running this very routine. Buying doesn't lead on to the match.
        if (co_await WaitForYes(question)) co_await BuyTickets();
        co_return;
    }
    // The map is checked before a ticket is paid.
    if (!Rows<AnnihilationWar>()[WarOfAnnihilation().selectedAnnihilationWarId]) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "데이터 오류");
        co_return;
    }
    // Finding opponents costs one ticket and no gold.
    const Reply reply = co_await HttpRequest::SendAndWait("/pvp/findOpponents", {{"ticket", 1}, {"gold", 0}});
    if (!reply.success()) {
        // Opponents are read only from a success; a refusal leaves the lobby open with its
        // message.
        AnnihilationWarScreens::TellRefusal(reply.errorType());
        co_return;
    }
    WarOfAnnihilation().ReadOpponents(reply);
    co_await AnnihilationWarDecks::Prepare();  // the week may have changed, and needs a deck of its own
    // The last argument is true for what is spent and false for what is gained, as the two calls
    // in BuyTickets show. It is reported only after the server has agreed.
    PluginManager::TrackCommodity(GoodsType::AnnihilationTicket, "섬멸전 입장", 1, true);
    // Closing also takes the clock off the timer, so the end of the season isn't told by the lobby
    // over the match screen.
    ClosePanel();
    PanelAnnihilationWarMatch::Show(true);
}

void PanelAnnihilationWarLobby::ChargeTicket() {
    if (!m_request.IsRunning()) m_request = StartRoutine(BuyTickets());
}
// Runs on its own from ChargeTicket or as a step of GetMatchInfo, so it doesn't touch m_request
// itself.
engine::Routine PanelAnnihilationWarLobby::BuyTickets() {
    const auto tell = [](const LocalizedText& text) { PanelPopupCenterText::Show(text, 1); };
    // Asked before the payment question, so a player with full tickets isn't shown a price.
    if (Mine().info->annihilationTicket() >= mostTickets)
        co_return tell("출정서가 가득 차 있어 구매할 수 없습니다.");
    // The price is the fee from the war's match info. A player who declines gets no message.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "출정서 구매", .text = {"출정서를 {0}개 구매합니다.", mostTickets}, .button = "구매"},
            {{GoodsType::Gold, WarOfAnnihilation().matchInfo.ticketFee}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/user/chargeAnnihilationTicket", {});
    // A dropped reply says nothing about the purchase, so neither success nor failure is told.
    if (reply.wasDropped()) co_return;
    // Error details are looked for before the general result. Only full tickets have a text of
    // their own here; other request errors end the routine without one and don't reach the failure
    // message below.
    if (const JsonObject error = reply.body().Object("requestError"); reply.body().Find("requestError")) {
        if (error.Get("errorType", "") == "ticket exceed") tell("출정서가 가득 차 있어 구매할 수 없습니다.");
        co_return;
    }
    // A failed reply counts as 0 tickets, which leads to the failure text and skips the tracking.
    const int added = reply.success() ? reply.body().Get("addAnnihilationTickets", 0) : 0;
    if (added > 0) {
        const char* const cause = "출정서 충전";
        // Reports the cost that the server names, not the fee shown in the question, so the figure
        // is what was charged.
        PluginManager::TrackCommodity(GoodsType::Gold, cause, reply.body().Get("cost", 0), true);
        PluginManager::TrackCommodity(GoodsType::AnnihilationTicket, cause, added, false);
    }
    tell(added > 0 ? LocalizedText("출정서 {0}개를 성공적으로 구매하였습니다.", added)
                   : LocalizedText("출정서를 구매하지 못하였습니다."));
    // Shows the new count now rather than at the next tick.
    UpdateTimer();
}

void PanelAnnihilationWarLobby::GotoEditDeck() {
    // Hands this panel over, so that the deck screen takes its place.
    BattleDeck::ShowInPlaceOf(*this, {.mode = EnumData::BattleMode::AnnihilationWar});
}
void PanelAnnihilationWarLobby::GotoWorldMap() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }
// The player's own id, so the popup shows the own profile.
void PanelAnnihilationWarLobby::OnClickLordInfo() { PopupUserInfo::Show(Mine().info->uid); }
void PanelAnnihilationWarLobby::ShowRanking() {
    PanelRanking::Show(ClientConst::AnnihilationWarRankingRewardsID);
}

// ---- Information

void PanelAnnihilationWarLobby::ShowRewardList() { PopupAnnihilationWarRewardList::Show(); }
void PanelAnnihilationWarLobby::ShowBattleInfo() {
    PopupCompetitionBattleInfo::Show(EnumData::BattleMode::AnnihilationWar);
}
void PanelAnnihilationWarLobby::ShowScoreDetail() {
    // Shares m_request with the match and the purchase, so this tap is dropped while either runs.
    if (!m_request.IsRunning()) m_request = StartRoutine(GetScoreDetail());
}
engine::Routine PanelAnnihilationWarLobby::GetScoreDetail() {
    const Reply reply = co_await HttpRequest::SendAndWait("/pvp/getPvpDetailInfo", {});
    // Failure and lack of success are tested apart: a reply that is neither ends the routine
    // without a message.
    if (reply.failed()) PanelPopup1BtnConfirm::ShowPopup("알림", "오류가 발생했습니다. 다시 시도해 주세요.");
    if (!reply.success()) co_return;
    // The fresh figures go into the player's records before the popup opens.
    Mine().pvpStats->DeserializeExtras(reply.body());
    PopupAnnihilationWarScoreDetail::Show();
}
void PanelAnnihilationWarLobby::ShowStatisticInfo() {
    if (!m_request.IsRunning()) m_request = StartRoutine(GetStatistics());
}
engine::Routine PanelAnnihilationWarLobby::GetStatistics() {
    constexpr auto mode = EnumData::BattleMode::AnnihilationWar;
    // Kept from before the wait, so that the request and the popup concern the same war even if
    // the selection changes meanwhile.
    const int warId = WarOfAnnihilation().selectedAnnihilationWarId;
    // The popup opens only when the statistics have arrived; otherwise a short text asks the
    // player to try later.
    if (co_await PvpUnitStatisticsStore::Of(mode).Request(warId))
        PvpUnitStatisticsPopup::Show(mode, warId);
    else
        PanelPopupCenterText::Show("공략 정보를 불러오지 못했습니다. 잠시 후 다시 시도해 주세요.", 1.6f);
}
