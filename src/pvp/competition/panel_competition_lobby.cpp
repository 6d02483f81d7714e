/*
 * Runs the lobby of the weekly competition, from loading its data to starting a ranked or friendly
 * match. EnterCompetition checks with the server and loads the scene, whose start calls ShowPanel;
 * from there GetCompetitionInfos asks for match info and statistics, repairs the deck, fills the
 * labels and connects to the match server. Longer work runs in routines, and their handles keep a
 * second button press from starting it again. The state lives in Competition(), Match() and
 * Mine(), so UpdateUI can refill the labels from there after a change. Leaving the scene drops the
 * connection through EndVisit, unless the player goes on into a match's battle.
 */
#include "pvp/competition/panel_competition_lobby.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/ui_battle_formation.h"
#include "commerce/events/hot_times.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_formations.h"
#include "data/tables/competitions.h"
#include "data/tables/rankings.h"
#include "data/tables/seasons.h"
#include "data/tables/time_boxes.h"
#include "engine/widgets/toggle.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_competition_stats.h"
#include "player/goods/user_time_boxes.h"
#include "player/my_user_data.h"
#include "player/own_nation_name.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/annihilation/annihilation_war_decks.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/competition_rewards.h"
#include "pvp/competition/friendly_match_popups.h"
#include "pvp/competition/popup_competition_battle_info.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/competition/popup_watch_replay_list.h"
#include "pvp/competition/popup_watch_waiting.h"
#include "pvp/multiplay/interrupted_match.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/pvp_unit_statistics.h"
#include "pvp/voice/match_voices.h"
#include "social/ranking/panel_ranking.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/popup_user_info.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/top_goods_info.h"

COMPONENT(PanelCompetitionLobby)
COMPONENT(CompetitionController)

using EnumData::CompetitionStatType;

// The labels, the obstacle notice and StartMatchmaking share this test, so they agree on who may
// play ranked matches. A player exactly at the minimum level passes. The friendly way doesn't ask
// it.
static bool CanBeRanked() { return Mine().info->level() >= ClientConst::CompetitionMinLevel; }

// Binds the private handlers to operation names. The names are plain strings, so the compiler
// won't notice when one of them no longer fits its user.
void PanelCompetitionLobby::Describe(engine::ComponentClass& type) {
    type.Operation("StartMatchmaking", &PanelCompetitionLobby::StartMatchmaking);
    type.Operation("ShowFriendlyMatchmakingPopup", &PanelCompetitionLobby::ShowFriendlyMatchmakingPopup);
    type.Operation("GotoEditDeck", &PanelCompetitionLobby::GotoEditDeck);
    type.Operation("GotoWorldMap", &PanelCompetitionLobby::GotoWorldMap);
    type.Operation("ShowRanking", &PanelCompetitionLobby::ShowRanking);
    type.Operation("ShowBattleInfo", &PanelCompetitionLobby::ShowBattleInfo);
    type.Operation("ShowRewardList", &PanelCompetitionLobby::ShowRewardList);
    type.Operation("ShowStatisticInfo", &PanelCompetitionLobby::ShowStatisticInfo);
    type.Operation("ShowScoreDetail", &PanelCompetitionLobby::ShowScoreDetail);
    type.Operation("ShowReplayList", &PanelCompetitionLobby::ShowReplayList);
    type.Operation("ToggleSetWatch", &PanelCompetitionLobby::ToggleSetWatch);
    type.Operation("OnClickLordInfo", &PanelCompetitionLobby::OnClickLordInfo);
    type.Operation("OnClickHotTimeInfo", &PanelCompetitionLobby::OnClickHotTimeInfo);
}

// True when the player comes back from a watched match and waits for the next one.
static bool IsWatching() { return Match().isWatchingBattle() && Match().watchingHostUid != 0; }

// Without a room, a player who comes back from a friendly battle returns to the ranked competition.
static void EndFriendlyModeWithoutRoom() {
    // A room that still exists keeps friendly mode on, because ReopenFriendlyRoom needs both to
    // show the room again.
    if (Match().isFriendly() && !Competition().friendlyMatchingRoom) Competition().SetCancelFriendlyMatch();
}

PanelCompetitionLobby* PanelCompetitionLobby::instance() {
    // There may be no such item, for example outside the competition's scene, so callers test the
    // result for null.
    engine::Object* const screen = UIComponents::instance().Item("PanelCompetitionLobby");
    return screen ? screen->Get<PanelCompetitionLobby>() : nullptr;
}
void CompetitionController::OnStarted() {
    Competition().achievementValues.clear();
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track16"), true);
    if (auto* const lobby = PanelCompetitionLobby::instance()) lobby->ShowPanel();
}

// The checks run in order, and the first that fails ends the routine: an interrupted match, the
// match info, the statistics and last the right to enter. The scene is loaded only after all of
// them.
engine::Routine EnterCompetition() {
    constexpr const char* isClosed = "competitionScheduleChanged";
    // A waiting reward comes first, and the season-off popup is handed to it as a callback, so the
    // two aren't opened together.
    const auto tellClosed = [] {
        if (Mine().competitionStats->HasReward())
            PopupCompetitionReward::Show(false, CompetitionManager::ShowSeasonOffPopup);
        else
            CompetitionManager::ShowSeasonOffPopup();
    };
    // A match that still goes on would end here.
    if (InterruptedMatch::IsThere() && (co_await InterruptedMatch::Offer() || InterruptedMatch::IsThere()))
        co_return;
    if (co_await Competition().GetMatchInfo(false, true) == isClosed) co_return tellClosed();
    const std::string error = co_await Competition().GetStat(false);
    if (error == isClosed) co_return tellClosed();
    if (!error.empty()) co_return;
    // CanEnterBattle is asked first, so the battle mode isn't switched for a player who can't
    // enter.
    if (Competition().CanEnterBattle() && Competition().ChangeCompetitionBattleMode())
        ZorvikLoadIndicator::instance().LoadScene("Competition", false);
    else
        tellClosed();
}

// ---- Opening

void PanelCompetitionLobby::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    TopGoodsInfo::Show();
    // Between two watched matches the mode and the step must survive, because GetCompetitionInfos
    // later goes on with the watching. Otherwise both are set back, and the present friendly flag
    // is passed along so that the mode's reset doesn't lose it. Only then is friendly mode ended
    // if it has no room.
    if (!IsWatching()) {
        Match().InitMode(MultiplayManager::Mode::Normal, Match().isFriendly());
        Match().InitBattleStep();
        EndFriendlyModeWithoutRoom();
    }
    Competition().ChangeCompetitionBattleMode();
    setVisible(true);
    // The panel can be shown again while the first load still runs. A second load beside it would
    // repair the deck and open the week's popups twice.
    if (!m_infos.IsRunning()) m_infos = StartRoutine(PrepareScene(GetCompetitionInfos()));
    // From here on each handler is removed before it is added. ShowPanel may run more than once
    // for the same lobby, and without the removal a handler would then be called several times for
    // one event.
    CentralTimer::instance().RemoveTimer({this, &PanelCompetitionLobby::UpdateRemainingTime});
    CentralTimer::instance().AddTimer(CentralTimer::MIN, {this, &PanelCompetitionLobby::UpdateRemainingTime});
    PluginManager::ShowPlacementContent("competition_lobby");
    Match().OnMatchmakingCanceledCallback.Remove({this, &PanelCompetitionLobby::OnMatchCanceled});
    Match().OnMatchmakingCanceledCallback.Add({this, &PanelCompetitionLobby::OnMatchCanceled});
    Match().OnInvitedFriendlyMatchCallback.Remove({this, &PanelCompetitionLobby::OnInvitedFriendlyMatch});
    Match().OnInvitedFriendlyMatchCallback.Add({this, &PanelCompetitionLobby::OnInvitedFriendlyMatch});
    Match().OnDodgePaneltyChanged.Remove({this, &PanelCompetitionLobby::UpdateDodgePaneltyTime});
    Match().OnDodgePaneltyChanged.Add({this, &PanelCompetitionLobby::UpdateDodgePaneltyTime});
    Match().OnWatchFinishedCallback.Remove({this, &PanelCompetitionLobby::OnWatchFinished});
    Match().OnWatchFinishedCallback.Add({this, &PanelCompetitionLobby::OnWatchFinished});
    Match().OnAllowWatchChanged.Remove({this, &PanelCompetitionLobby::UpdateWatchInfo});
    Match().OnAllowWatchChanged.Add({this, &PanelCompetitionLobby::UpdateWatchInfo});
}
void PanelCompetitionLobby::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    setVisible(false);
}
void PanelCompetitionLobby::OnDestroyed() {
    // When the program shuts down, the timer may be gone before the lobby, so it is asked for only
    // if it still exists. Otherwise both timers must let go of this object, or they would call a
    // lobby that is no longer there.
    if (!CentralTimer::HasInstance()) return;
    CentralTimer::instance().RemoveTimer({this, &PanelCompetitionLobby::UpdateRemainingTime});
    CentralTimer::instance().RemoveTimer({this, &PanelCompetitionLobby::UpdateDodgePaneltyTime});
}

// The order is fixed: the match info comes first, because the battle mode is set after it and
// PrepareDeck reads that mode. Then come the statistics, the deck and the labels. An error in
// either request, or a mode that can't be set, ends in ShowSeasonOff before the deck is touched or
// a connection is opened.
engine::Routine PanelCompetitionLobby::GetCompetitionInfos() {
    const std::string error = co_await Competition().GetMatchInfo(true, true);
    if (!error.empty() || !Competition().ChangeCompetitionBattleMode()) co_return ShowSeasonOff();
    if (const std::string statError = co_await Competition().GetStat(true); !statError.empty())
        co_return ShowSeasonOff();
    // Waits for the repaired deck, so that UpdateUI refreshes the deck's faces after the change
    // and not before it.
    co_await PrepareDeck();
    UpdateUI();
    ShowWeekPopups();
    // If the player is registered already, no event will come, so the handler is called directly.
    // Otherwise it is added before the connection starts, so that even a quick registration finds
    // it.
    if (Match().isConnected() && Match().registered()) {
        OnUserRegistered();
    } else {
        Match().OnUserRegisteredCallback.Add({this, &PanelCompetitionLobby::OnUserRegistered});
        Match().ConnectToMultiplayServer();
    }
    // Looks once a frame whether the week's popups are closed, so that the tutorial doesn't begin
    // on top of them.
    while (PopupCompetitionReward::isAlive() || PopupCompetitionStart::isAlive())
        co_await engine::NextFrame();
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Competition,
                                            {this, [this] {
                                                 // Watching goes on only now, after the data and the
                                                 // popups. A reopened friendly room takes precedence:
                                                 // the user info popup is considered only when there
                                                 // is no room to show.
                                                 if (IsWatching()) Match().GoOnWatching();
                                                 if (!ReopenFriendlyRoom()) PopupUserInfo::CheckReopen();
                                             }});
}
// Removes a brawl's supporter whose class may not support this week, and gives a first formation to a player
// who has none.
engine::Routine PanelCompetitionLobby::PrepareDeck() {
    // This is an index, so a supporter is there only if the list is longer than it. If the index
    // were 3, a list of 3 units would have no supporter and a list of 4 would have one at its end.
    // The group and the size are therefore tested before the unit is read.
    constexpr std::size_t support = ClientConst::competitionBrawlSupportBFIndex;
    const auto group = Mine().currentUserCompetitionUnitGroup();
    if (Competition().GetCompetitionBattleMode() == EnumData::BattleMode::Competition_Brawl && group &&
        group->unitList.size() > support &&
        !Competition().IsInBrawlRotationJobType(group->unitList[support]->unitId)) {
        // The local list is cut before the request is built, because the request sends the whole
        // list as it stands afterwards. Units behind the supporter move up one place.
        group->unitList.erase(group->unitList.begin() + support);
        co_await HttpRequest::SendAndWait(
            "/pvp/setUnitGroup",
            {{"group_srl", group->srl}, {"unit_list", Util::SerializeUnitInfos(group->unitList)}});
    }
    const auto& formations = Rows<BattleFormation>();
    // A player who has a formation keeps it. The table is tested as well, because the first row is
    // read through begin(), which must not be dereferenced when the table is empty.
    if (!Mine().battleFormations->empty() || formations.begin() == formations.end()) co_return;
    const BattleFormation& first = *formations.begin();
    co_await HttpRequest::SendAndWait("/pvp/setBattleFormation",
                                      {{"formation_srl", 0},
                                       {"formation_name", std::string_view(first.name)},
                                       {"info", json::value(Util::SerializeBattleFormation(first))}});
}
// Reached through the callback or directly from GetCompetitionInfos. It takes itself off the
// callback first, so that a later registration doesn't run it again.
void PanelCompetitionLobby::OnUserRegistered() {
    Match().OnUserRegisteredCallback.Remove({this, &PanelCompetitionLobby::OnUserRegistered});
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
    // Someone who is watching keeps the present state instead of being set to Online between two
    // matches.
    if (!IsWatching()) Match().SetState(MultiplayManager::UserState::Online);
    // The point and the tier grade were loaded before the connection was opened, so they can be
    // passed on here at once.
    Match().UpdateTierPoint(Competition().point, Competition().tierGrade);
    UpdateWatchInfo();
}
// Takes the loading display down as well, because on this path OnUserRegistered, which does it
// after a successful load, isn't reached.
void PanelCompetitionLobby::ShowSeasonOff() {
    CompetitionManager::ShowSeasonOffPopup();
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// Shows last week's reward, and then this week's competition if it is new to the player.
void PanelCompetitionLobby::ShowWeekPopups() {
    const UserCompetitionStats& stats = *Mine().competitionStats;
    // With a reward waiting, this week's popup has to follow from the reward popup's callback. The
    // callback captures nothing and reads weekFirst when it runs, not now. The return keeps the
    // cases below from opening a second popup.
    if (stats.HasReward()) {
        PopupCompetitionReward::Show(false, [] {
            if (Competition().weekFirst) PopupCompetitionStart::Show();
        });
        return;
    }
    if (!Competition().weekFirst) return;
    // Someone with statistics for the previous period but too few matches gets the reward popup in
    // its other form, and the start popup after it. If the minimum were 5, this would happen with
    // 4 matches, while 5 would lead to the start popup alone. A player in a first season, without
    // previous statistics, sees neither.
    const bool wasThere = stats.getPrev() != nullptr;
    if (wasThere && stats.prevPlayCount < ClientConst::competitionMinimumMatchesForReward)
        PopupCompetitionReward::Show(true, PopupCompetitionStart::Show);
    else if (!stats.IsFirstSeason())
        PopupCompetitionStart::Show();
}

void PanelCompetitionLobby::OnMatchCanceled() {
    if (IsWatching()) return;  // the cancelled match was the watched player's
    setVisible(true);
    TopGoodsInfo::Show();
    // A friendly room that is still there is shown instead of loading again. Otherwise the
    // competition's data is fetched afresh, unless a load is already running.
    if (!ReopenFriendlyRoom() && !m_infos.IsRunning()) m_infos = StartRoutine(GetCompetitionInfos());
}

// ---- Display

void PanelCompetitionLobby::UpdateUI() {
    const UserInfo& player = *Mine().info;
    const UserCompetitionStats& stats = *Mine().competitionStats;
    Util::SetUILabel(object().Find("Player/Name"), {"{0}", OwnNationName()});
    Util::SetUILabel(object().Find("Player/Level"), {"LV.{0}", player.level()});
    Util::SetUITexture(object().Find("Player/Face"), SpritesLib::GetUserVisibleFaceUnitTexture(&player));
    // A player below the minimum level is treated as having no tier, whatever the statistics hold,
    // so the icon is chosen for null.
    const Tier* const tier = CanBeRanked() ? stats.GetTier() : nullptr;
    // Season is joined with Win or Lose as a flag, so the record counts the results of the season.
    const auto count = [&](CompetitionStatType result) {
        return Util::Commify(stats.GetStatCount(CompetitionStatType::Season | result));
    };
    // Players who can't be ranked yet see dashes.
    const auto tell = [&](const char* label, const LocalizedText& text) {
        // The text is built before the level is tested here. Arguments must therefore be valid for
        // players who can't be ranked too, which is why a null tier is handled at the call.
        Util::SetUILabel(object().Find(label), CanBeRanked() ? text : LocalizedText(" - "));
    };
    Util::SetUITexture(object().Find("Player/TierIcon"), CompetitionPictures::TierIcon(tier));
    tell("Player/Tier", tier ? LocalizedText(tier->name) : LocalizedText("등급 책정 중"));
    tell("Player/Point", {"{0}점", Util::Commify(Competition().point)});
    // A rank of 0 or below stands for no rank yet, and shows a dash even to a player who can be
    // ranked.
    tell("Player/Rank",
         stats.rank > 0 ? LocalizedText("{0}위", Util::Commify(stats.rank)) : LocalizedText(" - "));
    tell("Player/Record", {"{0}승 {1}패", count(CompetitionStatType::Win), count(CompetitionStatType::Lose)});
    Util::SetObjectVisible(object().Find("Map/FairRule"), Competition().applyFairRule);

    // The competition may have no map, and then the map's labels and picture are left as they are.
    if (const CompetitionMap* const map = Competition().map()) {
        Util::SetUILabel(object().Find("Map/Mode"), map->displayMode);
        Util::SetUILabel(object().Find("Map/Name"), map->name);
        Util::SetUITexture(object().Find("Map/Picture"),
                           SpritesLib::GetAnnihilationWarBattleMapTexture(map->battleMapImage));
    }
    // Without a season the title is emptied, because there is no row to read its round from.
    Util::SetUILabel(object().Find("Title"),
                     Competition().currentSeason ? Competition().currentSeason->round : Text());
    if (Competition().currentSeason)
        Util::SetUITexture(object().Find("Season"),
                           SpritesLib::GetTexture("TextureAtlas/UI/PVP/SeasonIcons/" +
                                                  std::string(Competition().currentSeason->seasonTexture)));
    const TimeBox* const box = Mine().userRotationTimeBoxes->GetRotationTimeBoxPdata();
    // Without a box the whole part is hidden, so its old icon and name needn't be cleared.
    Util::SetObjectVisible(object().Find("Box"), box != nullptr);
    if (box) {
        Util::SetUITexture(object().Find("Box/Icon"), SpritesLib::GetCompetitionBoxTexture(box->icon));
        Util::SetUILabel(object().Find("Box/Name"), box->name);
    }
    if (engine::Object* const faces = object().Find("Deck")) faces->Get<UIBattleFormationFaces>()->UpdateUI();
    // These two also run from timers. Calling them here fills their labels at once instead of at
    // the next tick.
    UpdateRemainingTime();
    UpdateDodgePaneltyTime();
}

void PanelCompetitionLobby::UpdateRemainingTime() {
    const TimeSpan left = Competition().SeasonRemainingTime();
    // Less than one second counts as over, and so does a negative time: half a second left already
    // shows the settlement text, and one full second doesn't.
    const bool isOver = left.totalSeconds() < 1;
    Util::SetUILabel(object().Find("Time"),
                     isOver ? std::string("경쟁전 정산중") : Util::GetRemainingTime(left));
    // Comes before the return below, so that the event's countdown is refreshed on every call,
    // whether or not the season is over.
    UpdateHotTime();
    // The order of the tests matters. The flag is set only when the season is over and the player
    // isn't busy, so a notice held back by a match comes at a later tick. The exchange returns the
    // former value, which is false only once, so the popup doesn't come back every time the timer
    // runs.
    if (!isOver || Match().isBusy() || std::exchange(m_toldEnd, true)) return;
    PanelPopup1BtnConfirm::ShowPopup("알림", "새로운 경쟁전이 시작되었습니다.\n전략 지도로 돌아갑니다.",
                                     {.onConfirm = {this, &PanelCompetitionLobby::GotoWorldMap}});
}

// Looks the event up anew for each use, because an event may begin or end while the lobby is open.
// Null means that none is active for the present battle mode.
static const CustomEventHotTime* HotTime() {
    return CustomEventHotTimes::instance().GetActivatedByContentType(TheBattle().battleMode());
}
void PanelCompetitionLobby::UpdateHotTime() {
    const CustomEventHotTime* const hotTime = HotTime();
    // Visibility is set before the early return, so that the parts of an event that has ended
    // disappear.
    for (const char* const part : {"HotTime", "HotTimeNotice"})
        Util::SetObjectVisible(object().Find(part), hotTime != nullptr);
    if (!hotTime) return;
    Util::SetUILabel(object().Find("HotTimeNotice"), hotTime->description);
    Util::SetUILabel(object().Find("HotTime/Label"), {"{0} {1}", LocalizedText(hotTime->title).Build(),
                                                      Util::GetRemainingTime(hotTime->RemainTime(), 2)});
}
void PanelCompetitionLobby::OnClickHotTimeInfo() {
    // The event may have ended since the button was drawn, so it is looked up again before it is
    // dereferenced.
    if (const CustomEventHotTime* const hotTime = HotTime()) PopupHotTimeReward::Show(*hotTime);
}

// Shows why the player can't search for an opponent: a level that is too low, or a ban, whose time is counted
// down.
void PanelCompetitionLobby::UpdateDodgePaneltyTime() {
    // The timer is taken off at each call and put back at the end only while the ban lasts. So the
    // countdown stops by itself, and calls from UpdateUI or from the ban's callback don't leave a
    // second timer behind.
    CentralTimer::instance().RemoveTimer({this, &PanelCompetitionLobby::UpdateDodgePaneltyTime});
    // A level that is too low goes before a ban: isBanned is then false, the label names the
    // level, and no countdown starts.
    const bool isBanned = CanBeRanked() && Match().isOnDodgePanelty();
    engine::Object* const label = object().Find("Obstacle");
    Util::SetObjectVisible(label, isBanned || !CanBeRanked());
    if (!CanBeRanked()) Util::SetUILabel(label, {"Rank {0} 이상", ClientConst::CompetitionMinLevel});
    if (!isBanned) return;
    // The time left is the end of the ban minus the server's time, not the device's. With an end
    // at 10:05:00 and a server time of 10:03:30, 90 seconds are formatted.
    Util::SetUILabel(
        label, {"입장 불가 {0}", Util::GetRemainingTime(Match().dodgePaneltyTime - ServerTime::Now(), 2)});
    CentralTimer::instance().AddTimer(CentralTimer::SEC,
                                      {this, &PanelCompetitionLobby::UpdateDodgePaneltyTime});
}

void PanelCompetitionLobby::UpdateWatchInfo() {
    const UserOptions& options = UserOptions::instance();
    // One button leads to both replays and running matches, so either option is enough to show it.
    // The watch part below depends on its own option alone.
    Util::SetObjectVisible(object().Find("Side/Replays"),
                           options.competitionReplayEnabled || options.competitionWatchEnabled);
    Util::SetObjectVisible(object().Find("Watch"), options.competitionWatchEnabled);
    if (!options.competitionWatchEnabled) return;
    if (auto* const count = object().GetInChildren<LabelWatchMemeberCount>(true))
        count->SetHostUid(Mine().info->uid);
    if (auto* const allowed = object().GetInChildren<engine::Toggle>(true))
        allowed->SetValue(Match().allowWatch);
}
void PanelCompetitionLobby::ToggleSetWatch() {
    const auto* const allowed = object().GetInChildren<engine::Toggle>(true);
    // Compares first, so that only a real change is sent on and a toggle that merely shows the
    // present setting causes nothing.
    if (allowed && allowed->value() != Match().allowWatch) Match().SetAllowWatch(allowed->value());
    UpdateWatchInfo();  // without a connection the setting stays as it was
}

// ---- Entering a match

void PanelCompetitionLobby::StartMatchmaking() {
    // A running load blocks the press too, because it may still change the deck and the
    // competition that the entry reads. The refusals below go from the player's level over the ban
    // to the season, and only the first that applies is shown.
    if (m_entry.IsRunning() || m_infos.IsRunning()) return;
    if (!CanBeRanked()) {
        PanelPopup1BtnConfirm::ShowPopup("등급전 진행 불가", "Rank 90 달성 시 등급전 진행 가능합니다.");
    } else if (Match().isOnDodgePanelty()) {
        auto* const popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) return;
        popup->SetTitle("입장 불가");
        popup->SetConfirm("확인");
        popup->SetRemainedTime(
            Match().dodgePaneltyTime,
            "등급전 전투를 포기하여 입장이 제한되었습니다.\n(전투중 퇴각에는 불이익이 없습니다.)");
        popup->ShowPanel();
    } else if (!Competition().CanEnterBattle()) {
        PanelPopup1BtnConfirm::ShowPopup("정산 시간", "현재 정산 중입니다.");
    } else {
        // Kept in m_entry, so that isEntering() is true until the checks are done.
        m_entry = StartRoutine(GetMatchInfo());
    }
}
// Tests the deck locally before it asks the server. Both refusals of the deck lead to the deck's
// screen when confirmed, and the search for an opponent opens only after CanMatch agrees.
engine::Routine PanelCompetitionLobby::GetMatchInfo() {
    const PanelPopup1BtnConfirm::Options editDeck{.onConfirm = {this, &PanelCompetitionLobby::GotoEditDeck}};
    // Must come before the cost test, which dereferences the current group without asking whether
    // there is one.
    if (Competition().NeedToSetCompetitionDeck()) {
        PanelPopup1BtnConfirm::ShowPopup("부대 설정", "경쟁전에 출진할 부대의 설정이 필요합니다.", editDeck);
        co_return;
    }
    // A deck exactly at the limit may go: with a limit of 100, a cost of 100 passes and 101 is
    // refused.
    if (AnnihilationWarDecks::GetCost(*Mine().currentUserCompetitionUnitGroup()) > Mine().maxUnitCost()) {
        PanelPopup1BtnConfirm::ShowPopup(
            "알림",
            {"출진 부대의 Cost가 최대치인 {0}보다 큽니다.\n출진하시려면 부대를 다시 편집해 주세요.",
             Mine().maxUnitCost()},
            editDeck);
        co_return;
    }
    if (co_await CanMatch()) PopupMatchMaking::Show();
}
// True while the competition goes on. Otherwise the player is told that it doesn't.
engine::RoutineOf<bool> PanelCompetitionLobby::CanMatch() {
    if (!Competition().CanEnterBattle()) {
        // The minutes are kept from going below 0, so a season that ended 3 minutes ago shows 0
        // and not -3.
        PanelPopup1BtnConfirm::ShowPopup(
            "경쟁전 정산 중",
            {"경쟁전의 주간 결과를 정산 중입니다.\n정산이 끝날 때까지 입장 할 수 없습니다.\n입장 "
             "가능까지 {0}분 남음",
             std::max(0, Competition().SeasonRemainingTime().minutes())});
        co_return false;
    }
    // The lobby may have been open for a long time, so the schedule is fetched again just before a
    // match instead of relying on what was loaded at the start.
    const std::string error = co_await Competition().GetMatchInfo(true, true);
    UpdateHotTime();
    const bool isOn = error != "competitionScheduleChanged" && !Competition().isSeasonOff();
    if (!isOn) CompetitionManager::ShowSeasonOffPopup();
    co_return isOn;
}

void PanelCompetitionLobby::GotoEditDeck() {
    if (!Competition().CanEnterBattle()) return CompetitionManager::ShowSeasonOffPopup();
    GotoEditFormation();
}
void PanelCompetitionLobby::GotoEditFormation() {
    BattleDeck* const deck = BattleDeck::Begin({.mode = Competition().GetCompetitionBattleMode()});
    if (!deck) return;
    // The lobby is hidden only once there is a deck screen to take its place; the return above
    // leaves it visible.
    setVisible(false);
    // Set before the deck is shown. When the choice is done, the lobby must come back and be
    // refilled, because its deck may have changed.
    deck->OnPickUpFinished = {this, [this] {
                                  setVisible(true);
                                  UpdateUI();
                              }};
    deck->ShowPanel();
}

// ---- Friendly matches

void PanelCompetitionLobby::ShowFriendlyMatchmakingPopup() {
    // Shares m_entry with the ranked search, so that the two ways into a match can't run side by
    // side.
    if (!m_entry.IsRunning() && !m_infos.IsRunning()) m_entry = StartRoutine(ChooseFriendlyRoom());
}
engine::Routine PanelCompetitionLobby::ChooseFriendlyRoom() {
    if (!co_await CanMatch()) co_return;
    auto* const popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("친선전");
    popup->SetLabel4(
        "대기실을 생성하여 다른 군주님들에게 공유하거나 다른 군주님이 생성한 친선전 번호를 입력하여 친선전을 "
        "진행할 수 "
        "있습니다.");
    popup->SetButton2("대기실 생성");
    popup->SetButton3("번호 입력");
    popup->ShowPanel();
    // Friendly mode begins while the popup is still open. An answer other than the two room
    // buttons must therefore cancel it below, or the lobby would stay in friendly mode without a
    // room.
    Competition().BeginFriendlyMatch();
    const PopupAnswer answer = co_await WaitForAnswer(popup);
    if (answer == PopupAnswer::second)
        PopupCompetitionFriendlyAwait::Show();
    else if (answer == PopupAnswer::third)
        PopupCompetitionFriendlyJoin::Show();
    else
        Competition().SetCancelFriendlyMatch();
}

// Opens the friendly match's room again after a battle, or after a match that was cancelled.
bool PanelCompetitionLobby::ReopenFriendlyRoom() {
    // The room counts only in friendly mode. The result tells the callers whether a popup was
    // opened, so that they can leave out what they would do otherwise.
    const auto room = Match().isFriendly() ? Competition().friendlyMatchingRoom : nullptr;
    if (room) PopupCompetitionFriendlyAwait::ShowJoin(room, true);
    return room != nullptr;
}
void PanelCompetitionLobby::OnLeaveFriendlyMatching() {
    // Cancelling has to come first, because OnMatchCanceled opens the room again as long as
    // friendly mode and a room are both there.
    Competition().SetCancelFriendlyMatch();
    OnMatchCanceled();
}

void PanelCompetitionLobby::OnInvitedFriendlyMatch(const std::string& nationName, const std::string& roomId) {
    // Match is active even while the player is arranging a deck and the lobby is hidden
    m_invitation = Match().StartRoutine(AnswerInvitation(nationName, roomId));
}
// Takes its strings by value, because the routine goes on after its caller has returned, and
// references could then point to strings that are gone.
engine::Routine PanelCompetitionLobby::AnswerInvitation(std::string nationName, std::string roomId) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("친선전 초대");
    popup->SetLabel2({"{0} 국가가 친선전에 초대하였습니다.\n수락하시겠습니까?", text::AsWritten(nationName)});
    popup->SetYes("예");
    popup->SetCancel("아니오");
    if (UIComponents::instance().IsActiveSelf("Chat"))  // the invitation lies above it
        popup->DepthGrade = UIComponents::instance().Item("Chat")->Get<ZorvikUIModalPopup>()->DepthGrade;
    popup->ShowPanel();
    const bool accepts = co_await WaitForYes(popup);
    // The answer may take a while, so the step is read after it. If a match has begun, even a yes
    // is turned into a refusal, this time with a reason and the inviting player's id.
    if (Match().IsStepGTE(Multiplay::Step::Match))  // a match has begun meanwhile
        co_return Match().DenyInvitedFriendlyMatch(
            Match().invitingFriendlyMatchUid, EnumData::MultiplayInviteUnableReason::UnableStatus, roomId);
    if (!accepts) co_return Match().DenyInvitedFriendlyMatch(roomId);
    Competition().BeginFriendlyMatch();
    // Both handlers are added before the join is sent, because its outcome, a room or an error,
    // arrives only through them.
    Match().OnFriendlyMatchingRoomUpdatedCallback.Add(
        {this, &PanelCompetitionLobby::OnJoinedFriendlyMatchingRoom});
    Match().OnErrorOnFriendlyMatchingCallback.Add({this, &PanelCompetitionLobby::OnErrorOnFriendlyMatching});
    // Clears popups and open panels away, so that the room will appear over the lobby. The lobby
    // itself may be hidden behind the deck's screen and is shown again.
    DepthManager::instance().PopAllNormalPopups();
    CloseAllPanelByShortcut();
    setVisible(true);
    Match().JoinFriendlyMatchingRoom(roomId, true);
}
void PanelCompetitionLobby::OnJoinedFriendlyMatchingRoom(std::shared_ptr<FriendlyMatchingRoom> room) {
    // The callback reports updates of a room, not just the first entry. Without this, a later
    // update would open the popup again.
    StopWaitingForRoom();
    PopupCompetitionFriendlyAwait::ShowJoin(std::move(room), false);
}
void PanelCompetitionLobby::OnErrorOnFriendlyMatching(EnumData::FriendlyMatchingError error,
                                                      const JsonObject& data) {
    // Ends the waiting before the error is shown, and then leaves the friendly mode that
    // AnswerInvitation began.
    StopWaitingForRoom();
    CompetitionManager::ShowErrorPopupOnFriendlyMatching(error, data);
    Competition().SetCancelFriendlyMatch();
}
// Undoes the two subscriptions of AnswerInvitation. Success and failure both come through here, so
// neither leaves the other's handler behind. A handler added there needs its removal here.
void PanelCompetitionLobby::StopWaitingForRoom() {
    Match().OnFriendlyMatchingRoomUpdatedCallback.Remove(
        {this, &PanelCompetitionLobby::OnJoinedFriendlyMatchingRoom});
    Match().OnErrorOnFriendlyMatchingCallback.Remove(
        {this, &PanelCompetitionLobby::OnErrorOnFriendlyMatching});
}

// ---- Ways to other screens

static const bool endsWithTheScene = Steps<SceneStep>::Fill(SceneStep::leaveCompetition, [] {
    // Both conditions are needed: BattleMap together with a step of at least Ready means that a
    // match takes the player there, and its connection must last. With another scene or an earlier
    // step the visit ends.
    const bool isMatch =
        ZorvikLoadIndicator::ActiveSceneName == "BattleMap" && Match().IsStepGTE(Multiplay::Step::Ready);
    PanelCompetitionLobby* const lobby = PanelCompetitionLobby::instance();
    if (lobby && LoadedSceneCheckUtil::isCompetitionScene() && !isMatch) lobby->EndVisit();
});
// The registration handler goes first, so that a late registration can't set a player who has left
// to Online. The voice chat and the server are left next. Dropping the room and the friendly flag
// makes the next visit start in the ranked competition.
void PanelCompetitionLobby::EndVisit() {
    Match().OnUserRegisteredCallback.Remove({this, &PanelCompetitionLobby::OnUserRegistered});
    MatchVoices::Leave();
    Match().LeaveServer();
    Competition().friendlyMatchingRoom = nullptr;
    Match().InitMode(MultiplayManager::Mode::Normal, false);
    Match().InitBattleStep();
}
void PanelCompetitionLobby::GotoWorldMap() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }
void PanelCompetitionLobby::ShowRanking() { PanelRanking::Show(Competition().ranking()); }
void PanelCompetitionLobby::ShowBattleInfo() { PopupCompetitionBattleInfo::Show(TheBattle().battleMode()); }
void PanelCompetitionLobby::ShowRewardList() { PopupCompetitionRewardInfo::Show(); }
void PanelCompetitionLobby::ShowStatisticInfo() {
    // The statistics and the score detail share m_request, so a press on one is ignored while the
    // other is being fetched.
    if (!m_request.IsRunning()) m_request = StartRoutine(GetStatistics());
}
engine::Routine PanelCompetitionLobby::GetStatistics() {
    // The mode and the map are copied before the wait, so that the popup shows what was requested
    // even if the competition changes meanwhile.
    const EnumData::BattleMode mode = Competition().GetCompetitionBattleMode();
    const int map = Competition().competitionId();
    if (co_await PvpUnitStatisticsStore::Of(mode).Request(map))
        PvpUnitStatisticsPopup::Show(mode, map);
    else
        PanelPopupCenterText::Show("공략 정보를 불러오지 못했습니다. 잠시 후 다시 시도해 주세요.", 1);
}
// Asks the server for the player's rank and record, because they may have changed.
void PanelCompetitionLobby::ShowScoreDetail() {
    if (!m_request.IsRunning()) m_request = StartRoutine(GetScoreDetail());
}
engine::Routine PanelCompetitionLobby::GetScoreDetail() {
    const Reply reply = co_await HttpRequest::SendAndWait("/competition/getCompetitionDetailInfo", {});
    // The popup depends on failed() and the way on depends on success(), so the statistics are
    // overwritten only by a successful reply.
    if (reply.failed()) PanelPopup1BtnConfirm::ShowPopup("알림", "오류가 발생했습니다. 다시 시도해 주세요.");
    if (!reply.success()) co_return;
    Mine().competitionStats->DeserializeExtras(reply.body());
    UpdateUI();
}
void PanelCompetitionLobby::ShowReplayList() { PopupWatchReplayList::Show(); }
void PanelCompetitionLobby::OnClickLordInfo() { PopupUserInfo::Show(Mine().info->uid); }
