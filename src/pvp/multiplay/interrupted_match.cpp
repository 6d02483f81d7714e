/*
 * Brings a player back into a competition match that was left running, or settles it. A login step
 * fills two statics with the match's key and result, and the key doubles as the sign that there is
 * something to offer. Offer runs Settle, which checks that the competition is open, connects, and
 * then closes a decided match or asks the player. Going on reads the battle record and starts the
 * map; giving up tells the server and waits for word of a retreat. Decided and abandoned matches
 * both end in Close, which takes the key and reports the result.
 */
#include "pvp/multiplay/interrupted_match.h"

#include "battle/record/battle_save.h"
#include "core/battle/scene_data_pipe.h"
#include "core/date_time.h"
#include "core/guarded.h"
#include "data/tables/competitions.h"
#include "engine/application.h"
#include "net/http_request.h"
#include "net/login_steps.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/match_records.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/network_indicator.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

using engine::RoutineOf;
using EnumData::MultiplayBattleResult;
using EnumData::MultiplayEarlyRetreatReason;
using Multiplay::BattleIdOf;

// The player's interrupted match, as the reply to the login has told it.
static std::string continuableBattleKey;
static MultiplayBattleResult continuableBattleResult = MultiplayBattleResult::None;

static const bool readsInterruptedMatch = Steps<LoginStep>::Fill(LoginStep::readInterruptedMatch, [] {
    // With competition switched off an empty object is read, so both statics fall back to their
    // defaults and a match from an earlier login is dropped.
    const JsonObject packet = UserOptions::instance().competitionEnabled ? loginReply.packet() : JsonObject();
    continuableBattleKey = packet.Get("continuableCompetitionKey", "");
    continuableBattleResult = packet.Get("continuableBattleResult", MultiplayBattleResult::None);
    // A key whose battle id has no competition mode in the tables can't be offered, so it is
    // treated like no match.
    if (!PermanentDataUtil::GetCompetitionModeByBattleMapId(BattleIdOf(continuableBattleKey)))
        continuableBattleKey.clear();
});

bool InterruptedMatch::IsThere() { return !continuableBattleKey.empty(); }

// None when a restart has taken the question away: nothing is decided, and the new start asks again.
static RoutineOf<std::optional<bool>> Ask(LocalizedText title, LocalizedText text,
                                          const char* yes = "이어하기", const char* no = "전투 포기",
                                          bool isYesFirst = false) {
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    // Without a popup the answer counts as yes, which for the callers here means trying again or
    // going on, so a match is not given up by accident.
    if (!popup) co_return true;
    popup->IgnoreTappingOutSide = true;
    popup->SetTitle(std::move(title));
    popup->SetLabel2(std::move(text));
    if (isYesFirst) {
        popup->SetYesReverse(yes);
        Util::SetUILabel(popup->Part("2btn_Reverse/btn_cancel/Label"), no);
    } else {
        popup->SetYes(yes);
        popup->SetCancel(no);
    }
    popup->ShowPanel();
    const PopupAnswer answer = co_await WaitForAnswer(popup);
    // Three outcomes: true for yes, false for another answer, and nullopt when the popup went away
    // unanswered. Callers must keep the last two apart.
    co_return answer == PopupAnswer::none ? std::nullopt : std::optional(answer == PopupAnswer::yes);
}

static RoutineOf<bool> IsOpen() {
    constexpr const char* isClosed = "competitionScheduleChanged";  // this error is final, others may pass
    if (co_await Competition().GetMatchInfo(false, false) == isClosed) co_return false;
    const std::string error = co_await Competition().GetStat(false);
    // Errors other than the final one count as open. The season flag is believed only if GetStat
    // came back without an error, since otherwise it may be out of date.
    co_return error != isClosed && !(error.empty() && Competition().isSeasonOff());
}
static RoutineOf<bool> IsRegistered() {
    NetworkIndicator::On();
    const bool isRegistered = co_await Match().WaitForRegistration();
    NetworkIndicator::Off();
    co_return isRegistered;
}
// False when the player goes to the map instead; none after a restart, too.
static RoutineOf<std::optional<bool>> Connect() {
    Match().InitMode(MultiplayManager::Mode::Continue, false);
    while (!co_await IsRegistered()) {
        const auto triesAgain = co_await Ask("알림", "멀티플레이 서버 정보를 가져오는데 실패하였습니다.",
                                             "재시도", "월드맵으로 이동");
        // Yes goes round the loop again. No returns false and a missing answer returns nullopt,
        // which Settle reads as a restart.
        if (!triesAgain.value_or(false)) co_return triesAgain;
    }
    co_return true;
}

// ---- The result of the match

static std::uint64_t OpponentOf(const std::string& key) {
    const auto [first, second] = Multiplay::PlayersOf(key);
    // The key names both players, so the opponent is whichever id isn't the player's own.
    return first == Mine().info->uid ? second : first;
}

// Shows one message at most: a void match comes before a retreat penalty, and a penalty before the
// points. With base -10, relative 4 and event 0 the sum is -6, told as a loss of 6; a sum of 0
// shows nothing.
static void TellPoints(const JsonObject& packet) {
    const int penalty = packet.Get("earlyRetreatPenalty", 0);
    const int points =
        packet.Get("basePoint", 0) + packet.Get("relativePoint", 0) + packet.Get("eventPoint", 0);
    if (packet.Get("noGame", false))
        PanelPopupCenterText::Show("무효 처리된 대전입니다.", 3);
    else if (penalty != 0)
        PanelPopupCenterText::Show({"전투에서 퇴각하여 승점이 {0}점 하락하였습니다.", std::abs(penalty)}, 3);
    else if (points != 0)
        PanelPopupCenterText::Show({points < 0 ? "전투에서 패배하여 승점이 {0}점 하락하였습니다."
                                               : "전투에서 승리하여 승점이 {0}점 상승하였습니다.",
                                    std::abs(points)},
                                   3);
}

static engine::Routine Report(std::string key, bool isWin) {
    const auto begin = Multiplay::BeginningOf(key);
    // The start time and the battle id both come out of the key. If either is missing nothing is
    // reported, and the save file stays as well.
    if (!begin || BattleIdOf(key) == 0) co_return;
    const Reply reply = co_await CompetitionManager::ReportEnd(
        {.competitionId = BattleIdOf(key),
         .isWin = isWin,
         .seconds = static_cast<int>((ServerTime::Now() - *begin).totalSeconds()),
         .start = *begin,
         .opponentId = OpponentOf(key)});
    TellPoints(reply.packet());
    // Holds the routine, and with it the indicator that Close turns off, for as long as the points
    // message is shown.
    co_await engine::RealSeconds(3);
    BattleRecorder::Manager::DeleteSaveFile();
    TheBattle().battleSrl = 0;
}
static engine::Routine Close(bool isWin) {
    // The exchange empties the static key before the report starts, so a report that fails isn't
    // offered again. Report works on its own copy.
    co_await Guarded("the end of a match", Report(std::exchange(continuableBattleKey, ""), isWin));
    MultiplayIndicator::Off();
}

static engine::Routine TellResult(bool isWin) {
    co_await WaitForYes(PanelPopup1BtnConfirm::ShowPopup(
        isWin ? "전투 승리" : "전투 패배",
        isWin ? "진행중이던 전투가 종료되었습니다.\n전투에서 승리하였습니다."
              : "진행중이던 전투가 종료되었습니다.\n전투에서 패배하였습니다."));
    MultiplayIndicator::On(isWin ? "전투에서 승리 하였습니다.\n결과 처리를 기다리고 있습니다."
                                 : "전투에서 패배 하였습니다.\n결과 처리를 기다리고 있습니다.");
    co_await Close(isWin);
}
// A refusal is shown to the player, if the server gives a reason; the routine waits until it is read.
static RoutineOf<bool> IsRefused(Reply reply) {
    // Shared between the popup's callback and the wait below, so that the callback doesn't depend
    // on this routine's frame.
    const auto isRead = std::make_shared<bool>(false);
    if (!reply.success()) co_return true;
    // No error to show means that the server has accepted the request. A request that failed
    // outright is refused above without a popup.
    if (!CompetitionManager::ShowResponseError(reply.packet(), [isRead] { *isRead = true; })) co_return false;
    co_await engine::Until([isRead] { return *isRead; });
    co_return true;
}
// The match can be decided while the player is being asked; then its result is shown.
static RoutineOf<bool> IsOver(JsonObject packet) {
    const auto result = packet.Get("battleResult", MultiplayBattleResult::None);
    if (result != MultiplayBattleResult::Win && result != MultiplayBattleResult::Lose) co_return false;
    // TellResult also reports the match and empties the key, so callers only have to stop.
    co_await TellResult(result == MultiplayBattleResult::Win);
    co_return true;
}

// ---- Going on with the match

static RoutineOf<bool> Load() {
    const std::string key = continuableBattleKey;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/multiplay/getBattlePlayDataForContinue", {{"battleKey", key}});
    const JsonObject packet = reply.packet(), record = packet.Object("battlePlayData");
    if (co_await IsRefused(reply) || co_await IsOver(packet)) co_return false;
    Match().SetFriendly(record.Get("friendly", false));
    if (!CompetitionBattle::SetBattleMapInfo(key)) co_return false;
    // The map of the friends' room is only known from the match when the client has stopped in it.
    if (Match().isFriendly()) Competition().ChangeFriendlyMap(BattleIdOf(key));
    Competition().earlyRetreatPenalty = packet.Get("earlyRetreatPenalty", 0);
    // A record that can't be read makes Load return false; Settle then clears the key and Offer
    // leaves the server.
    const bool isRead = engine::Guard("a match to come back into", [&] {
        BattlePlayManager::instance().InitControls();
        Match().SetBattlePlayData(std::make_shared<BattlePlay::BattlePlayData>(Mine().info->uid, record));
    });
    if (!isRead) co_return false;
    continuableBattleKey.clear();
    MultiplayIndicator::On("대전을 불러오는 중입니다.");
    // Started but not awaited: Load returns at once and the map goes on loading by itself.
    Match().StartRoutine(CompetitionBattle::GotoBattleMap());
    co_return true;
}

// ---- Giving the match up

enum class Choice { goOn, giveUp, neither, restart };
// A player who gives up is told what it costs, again whenever the price has changed, and can still go on. A
// second tap at the same place does so.
static RoutineOf<Choice> WarnOfRetreat() {
    // Empty at first, so it differs from every price, even 0, and the player is asked at least
    // once.
    std::optional<int> warnedOf;
    for (bool isYesFirst = true;; isYesFirst = !isYesFirst) {
        const Reply reply = co_await HttpRequest::SendAndWait("/multiplay/getEarlyRetreatPenalty",
                                                              {{"battleKey", continuableBattleKey}});
        if (co_await IsRefused(reply) || co_await IsOver(reply.packet())) co_return Choice::neither;
        const auto reason = reply.packet().Get("earlyRetreatReason", MultiplayEarlyRetreatReason::None);
        const bool isEarly = reason != MultiplayEarlyRetreatReason::None;
        const int penalty = isEarly ? std::abs(reply.packet().Get("earlyRetreatPenalty", 0)) : 0;
        // The price is fetched again after each "give up". If 30 was shown and 30 comes back, the
        // choice stands; if 20 comes back, the player is asked again with 20.
        if (penalty == warnedOf) co_return Choice::giveUp;
        warnedOf = Competition().earlyRetreatPenalty = penalty;
        const char* const warning =
            penalty == 0 ? "총 퇴각 시 전투에서 패배하게 됩니다."
            : reason == MultiplayEarlyRetreatReason::Turn
                ? "전투가 시작된 지 얼마 지나지 않아 총 퇴각 시 승점이 [FF0000]{0}[FFFFFF]점 추가로 "
                  "하락합니다. 정말 총 퇴각 하시겠습니까?"
                : "대부분의 장수가 생존해 있어 총 퇴각 시 승점이 [FF0000]{0}[FFFFFF]점 추가로 하락합니다. "
                  "정말 총 퇴각 하시겠습니까?";
        const auto goesOn = co_await Ask(penalty == 0 ? "총 퇴각" : "총 퇴각 경고", {warning, penalty},
                                         "전투 이어하기", "전투 포기", isYesFirst);
        // Yes goes on with the match, and a missing answer means a restart. Only a clear no
        // reaches the next round.
        if (goesOn.value_or(true)) co_return goesOn ? Choice::goOn : Choice::restart;
    }
}

static engine::Routine GiveUp() {
    constexpr double patience = 15;
    MultiplayIndicator::On("전투를 포기하였습니다.\n결과 처리를 기다리고 있습니다.");
    const auto retreated = std::make_shared<std::uint64_t>(0);
    const engine::Callback<void(std::uint64_t)> hear = [retreated](std::uint64_t uid) { *retreated = uid; };
    // Added before the message goes out, so that a quick answer isn't missed.
    Match().OnOpponentRetreatCallback.Add(hear);
    Match().EmitSocketMessage(
        "retreat", {{"battleKey", continuableBattleKey}, {"step", ToInt(Multiplay::Step::Battle)}});
    const double begin = engine::Application::instance().time().sinceStart;
    co_await engine::Until([=] {
        return *retreated != 0 || engine::Application::instance().time().sinceStart - begin > patience;
    });
    Match().OnOpponentRetreatCallback.Remove(hear);
    // Silence until the patience runs out leaves 0 and counts as the player's own defeat. With own
    // id 7, hearing 9 is a win, while 7 or 0 is a loss.
    const bool isWin = *retreated != 0 && *retreated != Mine().info->uid;
    if (isWin)
        MultiplayIndicator::On(
            "상대방이 먼저 포기하여 전투에서 승리하였습니다.\n결과 처리를 기다리고 있습니다.");
    co_await Close(isWin);
}

static engine::Routine Settle(std::shared_ptr<bool> isTaken) {
    if (co_await IsOpen()) {
        const auto isConnected = co_await Connect();
        *isTaken = !isConnected;
        // Leaves the key in place, so a match whose server couldn't be reached can be offered
        // again.
        if (!isConnected || !*isConnected) co_return;
        const MultiplayBattleResult result = continuableBattleResult;
        if (result == MultiplayBattleResult::NoGame) {
            co_await Close(false);  // tells that the match is void
        } else if (result == MultiplayBattleResult::Win || result == MultiplayBattleResult::Lose) {
            co_await TellResult(result == MultiplayBattleResult::Win);
        } else {
            const auto goesOn = co_await Ask(
                "경쟁전 이어하기", "현재 진행중인 경쟁전이 있습니다.\n이어서 전투를 진행하시겠습니까?");
            // Only a restart or a successful Load counts as taken. If Load fails, the key is
            // cleared below without a retreat being sent.
            const Choice choice = !goesOn   ? Choice::restart
                                  : *goesOn ? Choice::goOn
                                            : co_await WarnOfRetreat();
            *isTaken = choice == Choice::restart || (choice == Choice::goOn && co_await Load());
            if (*isTaken) co_return;
            if (choice == Choice::giveUp) co_await GiveUp();
        }
    }
    continuableBattleKey.clear();
}

// A match that can't be read is left alone: the game goes on without it.
RoutineOf<bool> InterruptedMatch::Offer() {
    // Shared with Settle because Guarded only tells whether the routine got through, not what was
    // decided.
    const auto isTaken = std::make_shared<bool>(false);
    if (!co_await Guarded("an interrupted match", Settle(isTaken))) continuableBattleKey.clear();
    // Returns before the cleanup below, which would take the mode and the server connection away
    // from the battle being loaded.
    if (*isTaken) co_return true;
    MultiplayIndicator::Off();
    Competition().friendlyMatchingRoom = nullptr;
    Match().InitMode(MultiplayManager::Mode::Normal, false);
    Match().InitBattleStep();
    Match().LeaveServer();
    co_return false;
}
