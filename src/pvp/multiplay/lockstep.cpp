// The battle half of MultiplayManager: orders and turns over the wire, and what happens when the two clients
// no longer agree on the battle.

#include "battle/flow/battle_clock.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "net/server_time.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using BattlePlay::BattleUser;
using Multiplay::Step;

// ---- Orders

bool MultiplayManager::isProcessingControl() const {
    return didEmitControl || (battlePlayData && battlePlayData->battleControl());
}

bool MultiplayManager::EmitControl(const BattlePlay::BattleControl& control) {
    if (!m_registered || didEmitControl || !IsRecordThere()) return false;
    JsonWriter writer;
    control.Serialize(writer);
    didEmitControl = true;
    m_orderedAt = engine::Application::instance().time().sinceStart;
    EmitSocketMessage(
        "control",
        {{"battleKey", battlePlayData->battleKey}, {"control", writer.text()}, {"step", ToInt(m_step)}});
    return true;
}
void MultiplayManager::EmitRequestMissedControl(int controlIdx) {
    if (m_registered && battlePlayData)
        EmitSocketMessage("requestMissedControl",
                          {{"battleKey", battlePlayData->battleKey}, {"controlIdx", controlIdx}});
}

void MultiplayManager::OnControl(const JsonObject& data) {
    didEmitControl = false;
    m_lostWatch.Stop();
    if (!IsRecordThere()) return;
    BattlePlay::BattleControl control;
    control.Read(data);
    const BattleUser* const sender = (*battlePlayData)[control.uid];
    if (!sender) return;
    const bool isFromOpponent = sender == battlePlayData->opponent();
    BattlePlayManager::instance().AddControl(std::move(control));
    if (isFromOpponent && !isOpponentOnBattle()) RequestRoomInfo(sender->uid);
}
void MultiplayManager::OnMissedControls(const JsonObject& data) {
    didEmitControl = false;
    m_lostWatch.Stop();
    if (!IsRecordThere()) return;
    if (!isContinuedBattle() && !runningBattle.isEndBattle)
        CheckMultiplayState();  // other messages may have been missed, too
    BattlePlayManager::instance().AddMissedControls(data.Array("controls"));
}
void MultiplayManager::OnControlIgnored(const JsonObject& data) {
    didEmitControl = false;
    if (const double seconds = data.Get("remainedSec", 0.0); seconds > 0)
        BattlePlayManager::instance().WaitForOpponent(seconds);
    else if (battlePlayData)  // the server may know a control that this client has missed
        EmitRequestMissedControl(battlePlayData->controlIdx());
}
// The battle goes on without an order that the server has dropped in silence. A young one may still be on its
// way, and must not be given twice.
void MultiplayManager::ForgetOldOrder() {
    constexpr double patience = 3;
    if (engine::Application::instance().time().sinceStart - m_orderedAt > patience) didEmitControl = false;
}

// ---- Stickers

void MultiplayManager::EmitSticker(const BattlePlay::BattleSticker& sticker) {
    if (!m_registered || isStepInvalid()) return;
    JsonWriter writer;
    sticker.Serialize(writer);
    EmitSocketMessage(
        "sticker",
        {{"battleKey", battlePlayData->battleKey}, {"sticker", writer.text()}, {"step", ToInt(m_step)}});
}
void MultiplayManager::OnSticker(const JsonObject& data) {
    if (!isStepInvalid()) battlePlayData->stickers.emplace_back().Read(data);
}

// ---- Turns

void MultiplayManager::RequestStartBattle() {
    if (m_registered && IsRecordThere())
        EmitSocketMessage("requestStartBattle",
                          {{"battleKey", battlePlayData->battleKey}, {"step", ToInt(m_step)}});
}
void MultiplayManager::ContinueBattle() {
    if (!m_registered || !IsRecordThere()) return;
    BattleUser& host = *battlePlayData->host();
    didEmitControl = false;
    host.startBattle = true;
    BattlePlayManager::instance().ResetUnitTurnTime(host.uid, true);
    EmitTurnStart(UnitTurns().currentUnitTurnIdx);
    EmitSocketMessage("continueBattle", {{"battleKey", battlePlayData->battleKey},
                                         {"startBattle", host.Tell(Step::Battle)},
                                         {"step", ToInt(m_step)}});
}

bool MultiplayManager::IsOpponentInTurn(int turnIdx) const { return m_opponentTurnIdx >= turnIdx; }

// The server takes orders only from the player in turn. Whose turn it is can still change while the turn
// begins.
void MultiplayManager::EmitTurnStart(int turnIdx) {
    if (!m_registered || !isMyActiveBattle() || !IsStep(Step::Battle) || !battlePlayData) return;
    ForgetOldOrder();
    const bool isSettled = ControlFlow::hasInstance() && Turns().CanSkipTurnStatus();
    const UnitData* const inTurn = isSettled ? UnitTurns().unitTurnOwner() : nullptr;
    RequestArguments data{
        {"battleKey", battlePlayData->battleKey}, {"turnIdx", turnIdx}, {"step", ToInt(m_step)}};
    if (inTurn) data.emplace_back("uid", inTurn->uid());
    EmitSocketMessage("turnStart", data);
}
void MultiplayManager::EmitCheatChangeTurnTime(const std::string& turnTimes) {
    if (m_registered && IsRecordThere())
        EmitSocketMessage(
            "cheatTurnTime",
            {{"battleKey", battlePlayData->battleKey}, {"turn_time", turnTimes}, {"step", ToInt(m_step)}});
}
// The turn begins when the later player comes to it, and not again when one of them repeats it after a gap in
// his line. One that has begun during such a gap goes on with the time that is left.
void MultiplayManager::OnTurnStart(const JsonObject& data) {
    ForgetOldOrder();
    const int turnIdx = data.Get("turnIdx", 0);
    if (std::exchange(m_opponentTurnIdx, turnIdx) == turnIdx || !LoadedSceneCheckUtil::isBattleMap() ||
        !IsStep(Step::Battle) || turnIdx != UnitTurns().currentUnitTurnIdx)
        return;
    if (data.Get("isRepeated", false))
        MultiplayIndicator::Off(true);
    else
        BattleClock::instance().SetBattleTimer(false);
}

void MultiplayManager::OnTurnInfoRequested(const JsonObject&) {
    ForgetOldOrder();
    if (!IsRecordThere() || !LoadedSceneCheckUtil::isBattleMap() || !battlePlayData->opponent()) return;
    BattlePlayManager::instance().ResetUnitTurnTime(battlePlayData->opponent()->uid, true);
    EmitTurnInfo(battlePlayData->opponent()->uid);
}
void MultiplayManager::EmitTurnInfo(std::uint64_t uid) {
    if (!m_registered || !IsRecordThere() || !LoadedSceneCheckUtil::isBattleMap()) return;
    JsonWriter turns;
    battlePlayData->SerializeLastControlTurn(turns);
    EmitSocketMessage("turnInfo", {{"targetUid", uid},
                                   {"turnIdx", UnitTurns().currentUnitTurnIdx},
                                   {"expireTime", BattlePlayManager::instance().GetExpireTime()},
                                   {"lastControlTurns", turns.text()},
                                   {"step", ToInt(m_step)}});
}
void MultiplayManager::OnTurnInfo(const JsonObject& data) {
    ForgetOldOrder();
    if (!IsRecordThere() || !LoadedSceneCheckUtil::isBattleMap()) return;
    battlePlayData->ReadLastControlTurns(data.Array("lastControlTurns"));
    const int turnIdx = data.Get("turnIdx", 0);
    const bool isOwn = isMyActiveBattle() && runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN;
    // Nobody else decides how long the player's own turn takes.
    if (isOwn && turnIdx == UnitTurns().currentUnitTurnIdx) return;
    // The opponent can't grant more than a whole turn.
    const int most = battlePlayData->turnTime.empty() ? 0 : battlePlayData->turnTime[0];
    const DateTime told = data.Get("expireTime", ServerTime::Now()),
                   latest = ServerTime::Now() + TimeSpan::FromSeconds(most);
    BattleClock::instance().SetExpireTime(turnIdx, most > 0 ? std::min(told, latest) : told);
}
// Takes the new turn times only if all of them can be read.
void MultiplayManager::OnTurnTimeChanged(const JsonObject& data) {
    if (!IsRecordThere()) return;
    const std::string told = data.Get("turnTime", "");
    std::vector<int> times;
    for (const std::string_view piece : text::Split(told, ',')) {
        const auto seconds = text::Parse<int>(piece);
        if (!seconds) return;
        times.push_back(*seconds);
    }
    BattlePlayManager::instance().ChangeTurnTime(std::move(times));
}
void MultiplayManager::OnRandomListChanged(const JsonObject& data) {
    if (!IsRecordThere() || !data.Find("randomList")) return;
    battlePlayData->SetRandomList(data.Get("randomList", std::vector<int>()));
}

// ---- Comparing the two clients

void MultiplayManager::EmitBattleState(const std::string& state, bool timeOver) {
    if (m_registered && IsRecordThere())
        EmitSocketMessage("checkBattleState", {{"battleKey", battlePlayData->battleKey},
                                               {"battleState", state},
                                               {"timeover", timeOver},
                                               {"step", ToInt(m_step)}});
}

void MultiplayManager::OnBattleDesynced(const JsonObject& data) {
    // The next battle is on its way, so the end of this one doesn't count.
    const bool isLoading = ZorvikLoadIndicator::instance().isLoading();
    if (!IsRecordThere() || (runningBattle.isEndBattle && !isLoading)) return;
    if (!data.Get("noGame", true)) {
        if (!isWatchingBattle() && !m_rollback.IsRunning())
            m_rollback = StartRoutine(RollbackBattle(data.Get("turnIdx", 0)));
        return;
    }
    EndMatch("전투 정보 불일치",
             "전투 정보의 치명적인 불일치가 감지되었습니다.\n전투를 속행할 수 없어 무효 처리합니다.");
}

// Loads the battle anew and repeats all controls before that turn.
engine::Routine MultiplayManager::RollbackBattle(int turnIdx) {
    // Scenes change one at a time: a battle that is being loaded has to open first.
    while (ZorvikLoadIndicator::instance().isLoading()) {
        ZorvikLoadIndicator::instance().DestroyLoadingUI();
        co_await engine::NextFrame();
    }
    if (!LoadedSceneCheckUtil::isBattleMap() || isStepInvalid()) co_return;
    runningBattle.isEndBattle = true;
    battlePlayData->RollBack(turnIdx);
    BattlePlayManager::instance().InitControls();
    didEmitControl = false;
    SetMode(Mode::Continue);
    co_await CountDown(PanelPopup1BtnConfirm::ShowUrgentPopup("전투 정보 불일치", {}, {}), [](int left) {
        return LocalizedText(
            "전투 정보의 불일치가 감지되었습니다.\n이전 유닛 차례로 전투를 되돌려 진행합니다.\n({0}초 후 "
            "자동으로 확인 처리합니다.)",
            left);
    });
    MultiplayIndicator::On("대전을 불러오는 중입니다.");
    co_await CompetitionBattle::GotoBattleMap();
}
