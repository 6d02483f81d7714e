#include "battle/record/undo.h"

#include "battle/effects/effect_turn.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_save.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/jobs.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "ui/popups/consuming_popups.h"

using EnumData::GoodsType;

namespace BattleRecorder::Manager {

// ---- Actions

static int curSequence = 0;  // the sequence of the last action that is applied

// The last action may not have come to its end: a script can ask for its undo at once.
static int CountHandsAfter(int sequence) {
    return static_cast<int>(std::ranges::count_if(GetTimelines(), [=](const Turn::Timeline& hand) {
        return hand.marker && hand.completion && hand.completion->sequence > sequence;
    }));
}
int NumUndoActions(const TimelineMarker* marker) { return marker ? CountHandsAfter(marker->sequence) : 0; }

void OnOpenUI() {
    const Action* const last = GetLastAction();
    curSequence = last ? last->sequence : 0;
}

int ShownSequence() { return curSequence; }

// Counts the applied actions anew, so that none counts twice after the player has looked at it or taken it
// back.
static void CountActions() {
    const Turn* const turn = history.curTurn();
    runningBattle.ownerActionCount =
        !turn ? 0 : static_cast<int>(std::ranges::count_if(turn->actions, [](const auto& action) {
            const auto* const completion = dynamic_cast<UnitActionComplete*>(action.get());
            return completion && completion->isDone() && action->sequence <= curSequence;
        }));
}

static void GoTo(int sequence) {
    const Replay replay;
    const auto& actions = replay.history.curTurn()->actions;
    for (const auto& action : actions)
        if (action->sequence > curSequence && action->sequence <= sequence) action->Redo();
    for (const auto& action : actions | std::views::reverse)
        if (action->sequence > sequence && action->sequence <= curSequence) action->_Revert();
    curSequence = sequence;
    TroopMan::instance().InvalidateAllUnitStats();
}
void ChangeTimeline(const TimelineMarker* marker) {
    const Action* const target = marker ? marker : GetLastAction();
    if (!target || target->sequence == curSequence) return;
    GoTo(target->sequence);
    CountActions();
    TroopMan::instance().RefreshAllUnitAnimation();
    OnTimelineChange.Raise();
}
void OnCancelUndo() { ChangeTimeline(nullptr); }

void OnConfirmUndo(bool emergency) {
    Turn* const turn = history.curTurn();
    if (!turn || curSequence == 0) return;
    const int undone = CountHandsAfter(curSequence);
    std::erase_if(turn->actions, [](const auto& action) {
        return action->sequence > curSequence && !action->OutlastsUndo();
    });
    Turns().OnRevertAction(undone, emergency);
    if (!emergency && TheBattle().isBattleSave()) Save(true);
}

void StepBackWhenAllHaveActed() {
    if (!TroopMan::instance().GetTurnCompleted(Zorvik::UnitSide::OWN)) return;
    const auto timelines = GetTimelines();
    // The last timeline is where the battle was left.
    for (const Turn::Timeline& timeline : timelines | std::views::reverse | std::views::drop(1)) {
        if (!timeline.marker || !timeline.completion) continue;
        OnOpenUI();
        ChangeTimeline(timeline.marker);
        return OnConfirmUndo(true);
    }
    if (timelines.empty() || runningBattle.isOrderedUnitTurn) return;
    // The turn's start has kept all units from acting: the turn begins anew, and its owner stays recorded.
    const auto& actions = history.curTurn()->actions;
    const auto start = std::ranges::find_if(actions, [](const auto& action) {
        const auto* const owner = dynamic_cast<EffectTurnOwner*>(action.get());
        return owner && owner->turnOwner() == Zorvik::UnitSide::OWN;
    });
    if (start == actions.end()) return;
    OnOpenUI();
    GoTo((*start)->sequence);
    OnConfirmUndo(true);
    runningBattle.currentTurnOwner = Zorvik::UnitSide::NUM;  // the player's turn is new to ControlFlow
}

// ---- Turns

// Whether all that the player's units have had of the turn is that they were kept from acting.
static bool WasLost(const Turn& turn) {
    const auto timelines = turn.GetTimelines();
    return std::ranges::any_of(timelines, &Turn::Timeline::completion) &&
           std::ranges::none_of(timelines,
                                [](const Turn::Timeline& hand) { return hand.marker && hand.completion; });
}

void RevertOneTurn() {
    if (history.turns.size() < 2) return;
    {
        Replay replay;
        std::vector<std::shared_ptr<Action>> lasting;  // actions that outlast the undo, the latest first
        const auto revertAfter = [&lasting](Turn& turn, int sequence) {
            for (; !turn.actions.empty() && turn.actions.back()->sequence > sequence; turn.actions.pop_back())
                if (turn.actions.back()->OutlastsUndo())
                    lasting.push_back(turn.actions.back());
                else
                    turn.actions.back()->_Revert();
        };
        auto& turns = replay.history.turns;
        do {  // a turn that would only be lost again is no use to the player
            revertAfter(*turns.back(), 0);
            turns.pop_back();
        } while (turns.size() > 1 && WasLost(*turns.back()));
        Turn& turn = *turns.back();
        // A unit can be done before the player could decide anything: its timeline has no marker.
        const auto timelines = turn.GetTimelines();
        const auto first = std::ranges::find_if(timelines, &Turn::Timeline::marker);
        revertAfter(turn, first == timelines.end() ? 0 : first->marker->sequence);
        // The lasting actions go before the marker, which stays the last.
        turn.actions.insert(turn.actions.end() - !turn.actions.empty(), lasting.rbegin(), lasting.rend());
    }
    TroopMan::instance().InvalidateAllUnitStats();
    OnOpenUI();
    CountActions();
    OnTimelineChange.Raise();
    Turns().OnRevertTurn();
    if (TheBattle().isBattleSave()) Save(true);
}

// ---- The price

static int FoodOfAction() {
    const LevelExp* const row = Rows<LevelExp>()[Mine().info->level()];
    return row ? row->undoActionFood : 0;
}
int UndoCost() {
    const int paid = CountHandsAfter(curSequence) - Mine().dailyCounts->GetFreeUndoCount();
    return std::max(0, paid) * FoodOfAction();
}
int UndoTurnCost() {
    constexpr int most = 500;
    return std::min(Util::GetExchangeGold(FoodOfAction(), ClientConst::goldExchangeRate), most);
}

static int payments = 0;
bool IsPaying() { return payments > 0; }

static engine::RoutineOf<Reply> SendPayment(const char* undoType, int count) {
    const SceneDataPipe& battle = TheBattle();
    struct Payment {
        Payment() { ++payments; }
        ~Payment() { --payments; }
    } const underway;
    co_return co_await HttpRequest::SendAndWait(
        "/battle/payUndoCost", {{"battleId", battle.isScenarioMode() ? battle.scenarioId : 0},
                                {"undoType", undoType},
                                {"count", count},
                                {"hardMode", battle.isScenarioHardMode() ? "1" : "0"},
                                {"unitSrls", battle.GetPickedUnitSrlsString()}});
}
static void TrackPayment(GoodsType goodsType, const char* cause, const Reply& reply) {
    PluginManager::TrackCommodity(goodsType, cause, reply.With("cost").Get("cost", 0), true);
}

engine::Routine PayUndoCost(engine::Callback<void()> successCallback) {
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "한 수 무르기", .text = "한 수 무릅니다.", .button = "무르기"},
            {{GoodsType::Food, UndoCost()}}))
        co_return;
    const Reply reply = co_await SendPayment("1", CountHandsAfter(curSequence));
    if (!reply.success()) co_return;
    TrackPayment(GoodsType::Food, "한 수 무르기", reply);
    OnConfirmUndo(false);
    successCallback();
}
engine::Routine PayUndoTurnCost(engine::Callback<void()> onFail) {
    const bool agrees = co_await ConsumingGoodsPopupController::WaitForPayment(
        {.title = "한 턴 무르기",
         .text = "한 턴 이전으로 되돌아갑니다.\n턴을 무르면 복구되지 않습니다.",
         .button = "무르기"},
        {{GoodsType::Gold, UndoTurnCost()}});
    if (!agrees) {
        onFail();
        co_return;
    }
    const Reply reply = co_await SendPayment("2", 1);
    if (!reply.success()) {
        onFail();
        co_return;
    }
    TrackPayment(GoodsType::ChargedGold, "한 턴 무르기", reply);
    RevertOneTurn();
}

}  // namespace BattleRecorder::Manager
