/*
 * Runs a match between two clients: decisions made here are packed into controls and sent, and
 * controls that arrive are put in order and carried out. EmitControl and Send make the outgoing
 * ones, AddControl and AddMissedControls queue the incoming ones until the record can take them
 * without a gap. OnUpdate then takes at most one control per call, once its turn has come and no
 * action is running, and passes it to CarryOut. Continued, watched and replayed battles go through
 * the same steps, with the record as their source. The remaining code keeps turn times, skips
 * turns whose time is over and reports the state of the battle to the server.
 */
#include "pvp/multiplay/battle_play_manager.h"

#include "battle/ai/action_process.h"
#include "battle/battle_timer.h"
#include "battle/field/geo_man.h"
#include "battle/flow/battle_clock.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/show/battle_input.h"
#include "battle/time_controller.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/battle/running_script.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/skills.h"
#include "engine/application.h"
#include "net/server_time.h"
#include "player/user_options.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/multiplay/replay.h"
#include "pvp/user_spells/user_spell_action.h"
#include "social/chat/chatting.h"
#include "ui/loading_ui.h"
#include "ui/popups/panel_popup_center_text.h"

using BattlePlay::BattleControl;
using BattlePlay::BattleUser;
using BattlePlay::ControlType;
using Multiplay::Step;
using Zorvik::UnitSide;

COMPONENT(BattlePlayManager)
static const bool fillsMatch =
    BattleMatch::FillIn([]() -> BattleMatch& { return BattlePlayManager::instance(); });

// Null without a record as well as for an unknown uid, so callers need only one check.
static BattleUser* UserOf(std::uint64_t uid) { return MatchRecord() ? (*MatchRecord())[uid] : nullptr; }

// MaxValue stands for a clock without an end. That case and a missing clock both give the present
// time, so that no time seems to be left.
DateTime BattlePlayManager::GetExpireTime() const {
    const BattleTimer* const clock = BattleTimer::Shown();
    return clock && clock->expireTime() != DateTime::MaxValue ? clock->expireTime() : ServerTime::Now();
}

static bool IsAnybodyActing() {
    return std::ranges::any_of(TroopMan::instance().allUnitData(),
                               [](const UnitData* unit) { return unit->userUnit().inProgressingFlow; });
}

// The timer holds a pointer to this object, so the entry has to go with it. HasInstance avoids
// asking for a timer that no longer exists.
void BattlePlayManager::OnDestroyed() {
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &BattlePlayManager::CheckTime});
}

// ---- The start

engine::Routine BattlePlayManager::WaitForMatch() {
    // Seconds between two requests while the players' start is awaited.
    constexpr double patience = 3;
    if (Match().isStepInvalid()) co_return Match().GoToCompetitionLobby();  // ended while the map was loaded
    if (runningBattle.isEndBattle) co_return;
    // Watched, replayed and continued battles don't wait for anybody to start and go straight to
    // the battle step.
    if (!Match().isMyActiveBattle()) {
        Match().GoToStep(Step::Battle);
        co_await engine::EndOfFrame();
    } else {
        if (Match().IsStep(Step::Ready)) Match().SetReady();
        const auto haveAllStarted = [] {
            return std::ranges::all_of(MatchRecord()->users(), &BattleUser::startBattle);
        };
        // Each pass shows the indicator, repeats the request that fits the current step and then
        // waits. Repeating is harmless to the loop's end, which depends only on the startBattle
        // flags of the players in the record.
        while (!haveAllStarted()) {
            // The battle can end or the match become invalid during any wait, so both are tested
            // again on each pass and the indicator is taken away before leaving.
            if (runningBattle.isEndBattle || Match().isStepInvalid()) {
                MultiplayIndicator::Off();
                if (Match().isStepInvalid()) Match().GoToCompetitionLobby();
                co_return;
            }
            // Again, because the first turn's start, or a gap in the opponent's line, takes it away.
            MultiplayIndicator::On("상대방을 기다리고 있습니다.");
            if (Match().IsStepComplete(Step::Ready)) {
                BattleClock::instance().StopTimer();  // a long wait would else cost the first turn
                Match().GoToStep(Step::Battle);
                Match().StartBattle();
            } else if (Match().IsStep(Step::Battle)) {
                Match().StartBattle();  // the opponent may have been cut off the first time
                Match().RequestStartBattle();
            } else if (Match().IsStep(Step::Ready)) {
                Match().SetReady();
            }
            const double asked = engine::Application::instance().time().sinceStart;
            // The wait ends early when the players have started or the Ready step is complete, so
            // that the next step doesn't have to sit out the full 3 seconds.
            co_await engine::Until([=] {
                return haveAllStarted() || Match().IsStepComplete(Step::Ready) ||
                       engine::Application::instance().time().sinceStart - asked > patience;
            });
        }
        // The opponent has asked for the start.
        if (Match().IsStep(Step::Ready)) Match().GoToStep(Step::Battle);
        MultiplayIndicator::Off();
        // The first turn can begin while the opponent's battle is still being loaded.
        if (Turns().CanSkipTurnStatus()) Match().EmitTurnStart(UnitTurns().currentUnitTurnIdx);
    }
    // One less than the current turn means that no turn has been passed yet. At turn 1 everybody
    // gets 0; the call below moves the players who aren't in turn on to 1, so that at turn 2 they
    // again have 2 - 1 - 1 = 0 passed turns and their full time.
    for (BattleUser& user : MatchRecord()->users()) user.lastControlTurn = UnitTurns().currentUnitTurn() - 1;
    if (UnitData* const first = UnitTurns().unitTurnOwner()) UpdateLastControlTurns(*first);
    BattleClock::instance().SetBattleTimer(false);
    // The rest is for battles that are joined from outside or continued, which may lack the latest
    // controls.
    if (Match().isMyActiveBattle() || Match().isReplayBattle()) co_return;
    // The number of known controls is also the index of the first one that is missing.
    Match().EmitRequestMissedControl(MatchRecord()->controlIdx());
    Match().RequestRoomInfo(MatchRecord()->opponent()->uid);
    if (!Match().isWatchingBattle()) co_return;
    Match().StartRoutine(Match().CheckBattleStepOnWatchLoading());
    if (Match().isFriendly())
        Match().RequestFriendlyMatchingRoomInfo(Competition().friendlyMatchingRoomId());
    else
        Chatting::instance().JoinToMultiplayWatchChannel(MatchRecord()->host()->chattingRoomId());
}

// ---- Orders

// True when no action is under way. Orders are made and carried out only then, so that they happen on all
// clients at the same point of the battle.
bool BattlePlayManager::IsWaitingForOrder() const {
    // PINCER is accepted besides a turn that can be skipped, because an Attack control can be
    // given in that state; OrderOf then marks the order as not alone.
    return runningBattle.isBattleStart && !m_order.IsRunning() && !IsAnybodyActing() &&
           !runningScript.isRunning &&
           (Turns().CanSkipTurnStatus() || runningBattle.controlStatus == ControlStatus::PINCER);
}

bool BattlePlayManager::IsDeciding() const { return Match().isProcessingControl(); }
// Tells only whether this player may give orders at all. Whether the battle is ready for one is
// decided in Send.
bool BattlePlayManager::CanOrder() const {
    return Match().isMyActiveBattle() && Match().IsStep(Step::Battle) &&
           runningBattle.currentTurnOwner == UnitSide::OWN && !Match().isProcessingControl();
}

// The opponent's client hasn't come to this turn yet. The server accepts no orders before that, unless it
// takes too long.
static bool IsOpponentLate() { return !Match().IsOpponentInTurn(UnitTurns().currentUnitTurnIdx); }
// Sends nothing and returns false unless the battle step is complete, no other control is being
// processed and no action is running. The fields filled in here are those by which receivers check
// the control: WhenDue compares the turn, and CarryOut compares the random index.
bool BattlePlayManager::Send(BattleControl control) {
    const BattleTimer* const timer = BattleTimer::Shown();
    if (!MatchRecord() || !Match().isMyActiveBattle() || !Match().IsStepComplete(Step::Battle) ||
        Match().isProcessingControl() || !IsWaitingForOrder() || runningBattle.isEndBattle ||
        (timer && timer->competitionOpponentWait() && IsOpponentLate()))
        return false;
    // The control claims the next free place: with 12 controls in the record it gets index 12.
    control.controlIdx = MatchRecord()->controlIdx();
    control.randomIdx = RandomGenerater::randomIdx();
    control.turnIdx = UnitTurns().currentUnitTurnIdx;
    // An overrun clock gives a negative number, which is sent as 0.
    if (timer) control.remainedSec = std::max(timer->remainSec(), 0);
    return Match().EmitControl(control);
}

bool BattlePlayManager::EmitControl(ControlType type, const Details& details) {
    if (!MatchRecord()) return false;
    BattleControl control;
    control.uid = details.unit.uid();
    control.type = type;
    // Without a status the battle counts as idle.
    control.status = runningBattle.controlStatus.value_or(ControlStatus::IDLE);
    // Other clients haven't seen the choice of a skill or item.
    if (type == ControlType::SkillAttack || type == ControlType::UseItem)
        control.status = details.unit.isCompleteMove() ? ControlStatus::MOVED : ControlStatus::SELECT_UNIT;
    // The sides are swapped on the opponent's client, so units are named by camp and id. Find
    // turns the camp back into a side.
    control.unit = {MatchRecord()->SideToSlot(details.unit.unitSide()), details.unit.unitId()};
    if (details.target)
        control.target = {MatchRecord()->SideToSlot(details.target->unitSide()), details.target->unitId()};
    // A cancellation carries the tapped tile, which can be anywhere, or none.
    const bool isCancel = type == ControlType::Cancel;
    // The tile index of a cancellation is the unit's own tile, so it passes the check for tiles
    // off the map whatever was tapped. The tapped tile travels separately in mouseGridPos.
    const IntVector2 home = details.unit.gridPos(), tile = isCancel ? home : details.gridPos.value_or(home);
    // Rows are laid one after another: on a map 10 wide, tile (3, 2) becomes 3 + 2 * 10 = 23.
    // CarryOut reverses this with the same width.
    control.tileIdx = tile.x + tile.y * GeoMan::instance().dimension().x;
    // For a cancellation without a tapped tile, (-1, -1) is sent.
    control.mouseGridPos = isCancel ? details.gridPos.value_or(IntVector2(-1, -1)) : tile;
    control.skillId = details.skillId;
    control.itemId = details.itemId;
    return Send(std::move(control));
}
// Orders with a tile from which the unit acts come from the computer, and have controls of their own.
bool BattlePlayManager::Give(const Order& order) {
    using Deed = Order::Deed;
    const bool isComputers = order.from.has_value();
    // Items use the same control for both kinds of order. A Stay becomes AIActionMove when it has
    // a tile and CompleteAction when it has none.
    const auto type = order.deed == Deed::Attack ? ControlType::AIActionAttack
                      : order.deed == Deed::Item ? ControlType::UseItem
                      : order.deed == Deed::Skill
                          ? isComputers ? ControlType::AIActionSkill : ControlType::SkillAttack
                      : isComputers ? ControlType::AIActionMove
                                    : ControlType::CompleteAction;
    return EmitControl(type, {.unit = order.unit,
                              .target = order.target,
                              .gridPos = order.from,
                              .skillId = order.skillId,
                              .itemId = order.itemId});
}

bool BattlePlayManager::EmitUserSpell(const SpellAim& aim) {
    if (!MatchRecord() || !CanOrder()) return false;
    BattleControl control;
    // No acting unit is set, since a spell belongs to the player. CarryOut therefore handles this
    // type before it looks at the unit.
    control.uid = MatchRecord()->host()->uid;
    control.type = ControlType::UserSpell;
    control.skillId = aim.spell.id;
    // The two lists run in parallel, one entry per picked unit. The side is relative to the
    // caster, 1 for the caster's own and 0 for the other, so it means the same on both clients.
    for (const UnitData* const unit : aim.picked()) {
        control.targetUnitSides.push_back(unit->unitSide() == aim.caster ? 1 : 0);
        control.targetUnitIds.push_back(unit->unitId());
    }
    // The first picked unit is sent as the ordinary target too; with nothing picked, the target
    // stays unset.
    if (!aim.picked().empty())
        control.target = {MatchRecord()->SideToSlot(aim.picked()[0]->unitSide()), aim.picked()[0]->unitId()};
    return Send(std::move(control));
}

bool BattlePlayManager::TapTile(UnitData& unit, IntVector2 gridPos) {
    return EmitControl(ControlType::SelectTile, {.unit = unit, .gridPos = gridPos});
}
// Only announces the state. The ids of the skill and item being chosen go along, and CarryOut uses
// the tile for nothing but the check that it lies on the map.
bool BattlePlayManager::BeginAttack(UnitData& unit, ControlStatus status) {
    return EmitControl(
        status == ControlStatus::PINCER ? ControlType::SetPincerState : ControlType::SetAttackState,
        {.unit = unit,
         .gridPos = IntVector2(),
         .skillId = runningBattle.controlSkillId,
         .itemId = runningBattle.controlItemId});
}

// Gives the computer's order again and again until a deed is in the record. It gives up when the
// turn passes, the battle ends or the player takes over control.
engine::Routine BattlePlayManager::Insist(Order order) {
    const int turn = UnitTurns().currentUnitTurnIdx;
    const auto known = static_cast<std::size_t>(MatchRecord() ? MatchRecord()->controlIdx() : 0);
    // Only controls added after the routine began count, which is why their number is captured at
    // the start. A user spell doesn't count, because the unit still has to act after it.
    const auto isDecided = [known] {
        const auto isDeed = [](const BattleControl& control) {
            return control.type != ControlType::UserSpell;
        };
        return !MatchRecord() ||
               std::ranges::any_of(MatchRecord()->controls() | std::views::drop(known), isDeed);
    };
    while (!runningBattle.isUserMode() && !runningBattle.isEndBattle && !isDecided() &&
           UnitTurns().currentUnitTurnIdx == turn) {
        const bool isSent = Give(order);
        // Giving the order again before the answer is there would be refused by Send or send it
        // twice, so the running request is awaited first.
        co_await engine::While([] { return Match().didEmitControl; });
        if (isSent && !isDecided()) co_await engine::RealSeconds(0.5f);  // the server has refused it
        co_await engine::NextFrame();
    }
}

void BattlePlayManager::CancelAction(std::optional<IntVector2> tapped) {
    const auto status = runningBattle.controlStatus.value_or(ControlStatus::IDLE);
    UnitData* const unit = Turns().controllingUnit();
    const UnitData* const inTurn = UnitTurns().unitTurnOwner();
    // While another side is in turn there is nothing of this player's to cancel.
    if (inTurn && inTurn->unitSide() != UnitSide::OWN) return;
    // The option unitMoveWait isn't known to the opponent's client, which ends the unit's action whenever it
    // hears of a tap on the unit's own tile. So such a tap isn't sent.
    if (unit && status == ControlStatus::MOVED && tapped == unit->gridPos() &&
        !UserOptions::instance().unitMoveWait)
        return;
    // Only states that the other clients know are cancelled through a control. The others, and the
    // case of no selected unit, are handled on this client alone.
    if (unit && unit == inTurn && Orders::IsShared(status))
        EmitControl(ControlType::Cancel, {.unit = *unit, .gridPos = tapped});
    else
        Turns().OnCancelAction(tapped);
}

// The order of the tests matters: replays and watched battles are left in their own ways even
// after their end, and Retreat is reached only by a player whose match is still going on.
void BattlePlayManager::Leave() {
    if (Match().isReplayBattle())
        Multiplay::LeaveReplay();
    else if (Match().isWatchingBattle())
        Match().LeaveWatchByHand();
    else if (runningBattle.isEndBattle || Match().isStepInvalid())
        Match().GoToCompetitionLobby();
    else
        Match().Retreat();
}

// ---- Controls from the server

// Asks for missed controls after a long silence: the last message may have got lost. A viewer first sees the
// last order carried out, since the answer can be that the battle is over.
void BattlePlayManager::AskAfterSilence() {
    constexpr double patience = 5;
    const double now = engine::Application::instance().time().sinceStart;
    const bool isWatching = Match().isWatchingBattle() && !Match().isWatchBattleLoading;
    // While an action is running the silence doesn't count for a viewer, so the 5 seconds start
    // when the last order has ended.
    if (isWatching && !IsWaitingForOrder()) m_heardAt = now;
    if (!(isWatching || Match().isMyActiveBattle()) || !runningBattle.isBattleStart ||
        runningBattle.isEndBattle || now - m_heardAt < patience)
        return;
    // Counts as heard, so that the question is repeated after another 5 seconds and not on each
    // update: last heard at 100, it goes out at 105 and, without an answer, at 110.
    m_heardAt = now;
    Match().EmitRequestMissedControl(MatchRecord()->controlIdx());
}

// Takes a control from the server in whatever order it arrives. Known ones are dropped, the
// expected one goes into the record, and a later one waits while the gap is asked for.
void BattlePlayManager::AddControl(BattleControl control) {
    if (!MatchRecord()) return;
    m_heardAt = engine::Application::instance().time().sinceStart;
    // A skipped turn isn't an action of the player, so it doesn't give back any time and goes on
    // counting as a turn let pass.
    if (control.type != ControlType::SkipTurn) ResetUnitTurnTime(control.uid, false);
    const int expected = MatchRecord()->controlIdx();
    if (control.controlIdx < expected) return;
    // Has to be worked out before the control is moved into the queue.
    const bool isEarly = control.controlIdx > expected;
    m_waitingControls.emplace(control.controlIdx, std::move(control));
    AppendWaiting();
    // With 12 controls known, one with index 14 waits, and the server is asked for those from 12
    // on.
    if (isEarly) Match().EmitRequestMissedControl(expected);
}
// Queues the whole answer before anything is appended, so its rows may come in any order and may
// contain controls that are already known.
void BattlePlayManager::AddMissedControls(const json::array& controls) {
    if (!MatchRecord()) return;
    for (const json::value& each : controls) {
        BattleControl control;
        control.Read(JsonObject(each));
        if (control.controlIdx >= MatchRecord()->controlIdx())
            m_waitingControls.emplace(control.controlIdx, std::move(control));
    }
    AppendWaiting();
}
void BattlePlayManager::AppendWaiting() {
    // Takes the lowest index first and stops at a gap. With 5 controls in the record and 4, 5, 6
    // and 8 waiting, 4 is dropped, 5 and 6 are appended, and 8 stays.
    while (!m_waitingControls.empty() && m_waitingControls.begin()->first <= MatchRecord()->controlIdx()) {
        auto next = m_waitingControls.extract(m_waitingControls.begin());
        if (next.key() == MatchRecord()->controlIdx()) MatchRecord()->AddControl(std::move(next.mapped()));
    }
}

// ---- Carrying controls out

BattlePlayManager::Due BattlePlayManager::WhenDue(const BattleControl& control) const {
    // The turn only moves forward, so a control for an earlier one can't become due any more.
    if (control.turnIdx < UnitTurns().currentUnitTurnIdx) return Due::Never;
    if (control.turnIdx > UnitTurns().currentUnitTurnIdx || !IsWaitingForOrder()) return Due::Later;
    // In a replay a control is held until the clock shows the time at which it was given: one with
    // 20 seconds remaining waits while the clock shows 25 and is due at 20.
    const BattleTimer* const timer = Match().isReplayBattle() ? BattleTimer::Shown() : nullptr;
    return timer && control.remainedSec < timer->remainSec() ? Due::Later : Due::Now;
}

// Shows in the last part of the loading screen's gauge how far a continued or watched battle has caught up.
// False as long as the scene itself is being loaded.
static bool ShowCatchingUp() {
    LoadingUI* const screen = LoadingUI::instance();
    // When there is no loading screen or nothing to catch up with, the update can go on at once.
    if (!screen || (!runningMatch.isContinuedBattle && !runningMatch.isLoadingBattleForWatching)) return true;
    constexpr float ofScene = ClientConst::SceneLoadingPerOnContinue;
    // The small margin allows for rounding in the gauge's fraction.
    if (screen->percentage() < ofScene - 0.001f) return false;
    const BattleControl* const next = MatchRecord()->battleControl();
    // With control 30 of 40 next, the gauge stands three quarters of the way between the scene's
    // part and its end.
    const float done =
        next ? static_cast<float>(next->controlIdx) / static_cast<float>(MatchRecord()->controlIdx()) : 0;
    // The larger value is kept, because new controls raise the total and would otherwise move the
    // gauge back.
    screen->SetLoadingPercentage(std::max(screen->percentage(), engine::Lerp(ofScene, 1.0f, done)), true);
    return true;
}

// Carries out at most one control per call and leaves the rest for later updates, so that an
// action started by one is seen by IsWaitingForOrder before the next is looked at.
void BattlePlayManager::OnUpdate() {
    if (!LoadedSceneCheckUtil::isBattleMap() || !Match().IsStep(Step::Battle) || !MatchRecord() ||
        !ControlFlow::hasInstance())
        return;
    // A continued match loads its battle anew; until then this one is over and takes no orders.
    if (Match().isContinuedBattle() && runningBattle.isEndBattle) return;
    if (!ShowCatchingUp()) return;
    const double now = engine::Application::instance().time().sinceStart;
    BattleControl* const control = MatchRecord()->battleControl();
    // Nothing is left to do, or the watched battle is over already. The time of being stuck starts
    // anew, since no control is being held up.
    if (!control || (runningMatch.isLoadingBattleForWatching && runningBattle.isEndBattle)) {
        m_stuckSince = now;
        AskAfterSilence();
        return FinishCatchingUp();
    }
    const Due due = WhenDue(*control);
    if (due == Due::Later) {
        constexpr double patience = 5;
        // A control may wait as long as an action takes. Only after 5 seconds without progress,
        // and with less than a second left on the turn's clock, is the battle taken to be stuck.
        if (now - m_stuckSince < patience) return;
        m_stuckSince = now;
        const BattleTimer* const timer = BattleTimer::Shown();
        if (!timer || timer->remainSec() >= 1) return;
        // A battle that is still catching up is shown as it is, while a running one reports its
        // state to the server.
        if (runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching)
            FinishCatchingUp(true);  // the server finds out in what the clients differ
        else
            EmitBattleState(false);
        return;
    }
    m_stuckSince = now;
    // Marked before it is carried out, so that a control that fails or is impossible isn't tried
    // again on the next update and the following ones get their turn.
    control->applied = true;
    if (due == Due::Never)
        return engine::LogWarning(Format("match: order {0} is out of date", control->controlIdx));
    // Controls of a replay come from the record and not through AddControl, so the player's turn
    // time is given back here.
    if (Match().isReplayBattle() && control->type != ControlType::SkipTurn)
        ResetUnitTurnTime(control->uid, false);
    // Outside an actively played battle the position in the random numbers is taken from the
    // control. A player's own battle keeps its position, so that CarryOut notices when the clients
    // have drifted apart.
    if (!Match().isMyActiveBattle()) RandomGenerater::SetRandomIndex(control->randomIdx);
    Turns().StopAllUnitFlickering();
    const BattleControl order = *control;  // a copy: the list of controls may grow meanwhile
    engine::Guard("an order of a match", [&] { Apply(order); });
}

// Ends the loading screen and sets the battle to its normal speed.
static void ShowBattle() {
    TimeController& time = TimeController::instance();
    time.SetSpeed(time.fastStep());
    if (LoadingUI* const screen = LoadingUI::instance()) screen->SetLoadingPercentage(1, true);
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// Ends the catching up once all controls are carried out: the battle is shown, and a replay is over.
void BattlePlayManager::FinishCatchingUp(bool isStuck) {
    // A replay has no more controls when this is reached, but its last action has to be seen to
    // its end.
    if (Match().isReplayBattle() && runningBattle.isBattleStart && !IsAnybodyActing())
        return Multiplay::FinishReplay();
    // The last order has to end behind the loading screen: half an action can't be fast-forwarded and the
    // other half shown.
    const bool isThere = isStuck || IsWaitingForOrder();
    // A watched battle that is over is shown at once, as no further order will come for it.
    if (runningMatch.isLoadingBattleForWatching && (isThere || runningBattle.isEndBattle)) {
        Match().FinishWatchLoading();
        return ShowBattle();
    }
    // Only a continued match is left here. If it has ended, or its last order is still running,
    // the loading screen stays.
    if (!Match().isContinuedBattle() || runningBattle.isEndBattle || !isThere) return;
    Match().InitMode(Multiplay::MultiplayMode::Normal, MatchRecord()->friendly);
    // The turn's time may have run out behind the loading screen, where nobody skips the turn.
    BattleClock::instance().SetBattleTimer(false);
    Match().ContinueBattle();
    ShowBattle();
}

// An id of 0 means that no unit was named. The camp is turned into the side as seen from this
// client.
static UnitData* Find(const BattlePlay::UnitInCamp& unit) {
    return unit.unitId == 0
               ? nullptr
               : TroopMan::instance().GetUnitID2Unit(unit.unitId, "", MatchRecord()->SlotToSide(unit.slot));
}

// The order that a control stands for; none for controls that don't make the unit act.
static std::optional<Order> OrderOf(const BattleControl& control, UnitData& unit, UnitData* target,
                                    IntVector2 tile) {
    using Deed = Order::Deed;
    // Starts as a Stay without a tile. The tile, set further down only for the AI types, is what
    // makes CarryOut treat the order as the computer's.
    Order order{.deed = Deed::Stay, .unit = unit, .target = target};
    switch (control.type) {
        case ControlType::Attack:
            order.deed = Deed::Attack;
            // An attack given in the PINCER state is the one that isn't made alone.
            order.isAlone = control.status != ControlStatus::PINCER;
            return order;
        case ControlType::SkillAttack:
            order.deed = Deed::Skill;
            order.skillId = control.skillId;
            order.itemId = control.itemId;
            return order;
        case ControlType::UseItem:
            order.deed = Deed::Item;
            order.itemId = control.itemId;
            return order;
        case ControlType::AIActionMove:
        case ControlType::AIActionAttack:
        case ControlType::AIActionSkill:
            order.deed = control.type == ControlType::AIActionMove     ? Deed::Stay
                         : control.type == ControlType::AIActionAttack ? Deed::Attack
                                                                       : Deed::Skill;
            order.from = tile;
            order.skillId = control.skillId;
            return order;
        // Selections, cancellations, tags and ends of turns are handled by the switch in CarryOut.
        default:
            return std::nullopt;
    }
}

// An opponent who replaces a hero loses no time until this client has seen it, which can be late.
static void TakeOverTime(int seconds) {
    constexpr int tolerance = 2;
    const BattleTimer* const timer = BattleTimer::Shown();
    const std::vector<int>& times = MatchRecord()->turnTime;
    if (!timer || times.empty() || !Match().isMyActiveBattle()) return;
    // No more than the full turn time is granted. With 25 seconds sent, 30 as the full time and 20
    // on the clock, 25 exceeds 22 and the clock is set to 25; with 24 on the clock the difference
    // is within the tolerance and nothing changes.
    const int left = std::min(seconds, times[0]);
    if (left > timer->remainSec() + tolerance)
        BattleClock::instance().SetExpireTime(UnitTurns().currentUnitTurnIdx,
                                              ServerTime::Now() + TimeSpan::FromSeconds(left));
}

// Carries a control out; one that is impossible has no effect but a warning.
void BattlePlayManager::Apply(const BattleControl& control) {
    if (const char* const why = CarryOut(control))
        engine::LogWarning(Format("match: order {0} has no effect: {1}", control.controlIdx, why));
}
// Returns null when the control was carried out, otherwise the reason for the log. The checks come
// before anything is changed, because a control that is refused must leave the battle as it was.
const char* BattlePlayManager::CarryOut(const BattleControl& control) {
    // The same order leads to the same result only if both clients draw from the same position in
    // the random list.
    if (control.randomIdx != RandomGenerater::randomIdx()) return "its sender has chosen its luck";
    UnitData* const unit = Find(control.unit);
    UnitData* const target = Find(control.target);
    // Spells name no acting unit, so they have to be handled before the checks on the unit below.
    if (control.type == ControlType::UserSpell) return UserSpellAction::instance().Action(control);
    // At least 1, since the divisions below can't be done with a map that has no width.
    const int width = std::max(GeoMan::instance().dimension().x, 1);
    const IntVector2 tile(control.tileIdx % width, control.tileIdx / width);
    if (!unit || unit != UnitTurns().unitTurnOwner()) return "it isn't the unit's turn";
    // Ending the action and skipping the turn stay possible for a fallen unit. PassTurn relies on
    // this, because its Stay is sent as CompleteAction.
    if (unit->isDead() && control.type != ControlType::CompleteAction &&
        control.type != ControlType::SkipTurn)
        return "the unit has fallen";
    if (!GeoMan::instance().IsInside(tile)) return "the tile is off the map";
    // Makes the unit the controlled one and puts the battle in the state that the sender had.
    const auto select = [&](ControlStatus status) {
        Turns().SetControllingUnit(unit);
        Turns().SetControlStatus(status);
        runningScript.lastActUnit = unit;
    };
    if (const std::optional<Order> order = OrderOf(control, *unit, target, tile)) {
        // A computer's order may move the unit first, which is possible only once in a turn. From
        // the tile where the unit already stands it can still act.
        if (order->from && order->from != unit->gridPos() && unit->isCompleteMove())
            return "the unit has moved already";
        if (const char* const why = Orders::WhyNot(*order)) return why;
        if (order->from) {  // the computer's order, which selects the unit by itself
            // The routine is kept because IsWaitingForOrder must hold back further controls until
            // it has ended.
            m_order = Turns().StartRoutine(nAI::ProcessPvpAI(*order));  // the routine ends with the battle
        } else {
            // The state is set before the routine starts, so the battle no longer counts as
            // undecided when the action begins.
            select(ControlStatus::DOSOMETHING);
            Turns().StartRoutine(Orders::CarryOut(*order));
        }
        return nullptr;
    }
    const bool isAiming = control.status == ControlStatus::SELECT_UNIT && unit->isCompleteMove(),
               isShared = Orders::IsShared(control.status);
    switch (control.type) {
        case ControlType::SelectUnit:
            BattleInput::instance().SelectUnit(*unit);
            return nullptr;
        case ControlType::SelectTile:
            if (!isShared) return "it isn't for others to see";
            if (isAiming) return "the unit has moved already";
            // Selecting again is left out when unit and state already match, which is usual for
            // taps that follow each other.
            if (unit != Turns().controllingUnit() || runningBattle.controlStatus != control.status)
                select(control.status);
            Orders::TapTile(*unit, tile);
            return nullptr;
        case ControlType::SetAttackState:
            select(ControlStatus::ATTACK);
            return nullptr;
        case ControlType::SetPincerState:
            select(ControlStatus::PINCER);
            return nullptr;
        case ControlType::Cancel:
            if (!isShared) return "it isn't for others to see";
            // What a cancellation does depends on the current state, so the sender's state is
            // restored first.
            select(control.status);
            Turns().OnCancelAction(control.mouseGridPos);
            return nullptr;
        case ControlType::CompleteAction:
            Turns().UnitActionCompleted(*unit);
            return nullptr;
        case ControlType::SkipTurn:
            Turns().SkipTurn();
            return nullptr;
        case ControlType::UnitTag: {
            const char* const why = BrawlTags::instance().UnitTagAction(*unit, target);
            // Time is taken over only after the exchange has succeeded, and only for the opponent.
            if (!why && unit->unitSide() == UnitSide::ENEMY) TakeOverTime(control.remainedSec);
            return why;
        }
        // Takes its place among the controls and has to pass the checks above, but changes nothing
        // in the battle.
        case ControlType::VerifyAction:
            return nullptr;
        default:
            return "nobody knows what it is";
    }
}

// ---- Turns

bool BattlePlayManager::IsFought() const { return Match().isMyActiveBattle() && MatchRecord(); }

void BattlePlayManager::OnTurnStart() {
    // The timer is switched on only in a player's own running battle, when the opponent is present
    // but hasn't reached this turn.
    BattleClock::instance().SetBattleTimer(Match().isMyActiveBattle() && Match().IsStep(Step::Battle) &&
                                           Match().isOpponentOnBattle() && IsOpponentLate());
    CentralTimer& timer = CentralTimer::instance();
    // The check left over from the previous turn is removed first, so that only the one for this
    // turn is pending.
    timer.RemoveTimer({this, &BattlePlayManager::CheckTime});
    timer.AddTimer(static_cast<float>(Match().timeOverDesync), {this, &BattlePlayManager::CheckTime}, 1);
    Match().EmitTurnStart(UnitTurns().currentUnitTurnIdx);
}

// The turn of an opponent who is away ends with its time.
void BattlePlayManager::OnFallenInTurn(UnitData& unit) {
    // A fallen unit can't be given orders by its player, so this client ends the turn for its own
    // side only.
    if (unit.unitSide() == UnitSide::OWN) Turns().StartRoutine(PassTurn(unit));
}
// Repeats the order to stay until the turn has moved on. An order that couldn't be sent is tried
// again in the next frame, one that was sent is given a second to take effect.
engine::Routine BattlePlayManager::PassTurn(UnitData& unit) {
    const int turn = UnitTurns().currentUnitTurnIdx;
    while (turn == UnitTurns().currentUnitTurnIdx && !runningBattle.isEndBattle) {
        if (Give({.deed = Order::Deed::Stay, .unit = unit})) co_await engine::RealSeconds(1);
        co_await engine::NextFrame();
    }
}

void BattlePlayManager::OnTimeOver() {
    // An earlier routine may still be running from the last time the clock ran out; two of them
    // would both send skips.
    m_skipping.Stop();
    if (!runningBattle.isEndBattle && Match().isMyActiveBattle())
        m_skipping = Turns().StartRoutine(KeepTrySkipTurn());
}
// Skips a turn whose time is over, as soon as the unit has finished its action. Each client skips its own
// player's turns; the opponent's turn is skipped here only if the opponent has left the battle or doesn't
// skip it in time.
engine::Routine BattlePlayManager::KeepTrySkipTurn() {
    constexpr float patience = 5;
    // The turn is captured when the routine starts. Once it has passed, or the battle or its clock
    // is gone, the largest number is returned, which ends the loop below.
    const auto left = [turn = UnitTurns().currentUnitTurnIdx] {
        const BattleTimer* const timer = BattleTimer::Shown();
        const bool isOver = turn != UnitTurns().currentUnitTurnIdx || runningBattle.isEndBattle || !timer;
        return isOver ? std::numeric_limits<float>::max() : timer->remainSecFloat();
    };
    // The loop also ends when the turn gets time back, for then a second or more is left again.
    while (left() < 1) {
        UnitData* const unit = UnitTurns().unitTurnOwner();
        // An opponent who is present has 5 seconds after the end: at 0 or -4 this client waits,
        // below -5 it skips the turn itself.
        const bool isLeftToThisClient = runningBattle.currentTurnOwner == UnitSide::OWN ||
                                        !Match().isOpponentOnBattle() || left() < -patience;
        if (unit && isLeftToThisClient && SkipTurn(*unit)) {
            co_await engine::While([] { return Match().didEmitControl; });
            co_await engine::RealSeconds(1);  // the server may have refused to skip the turn
        }
        co_await engine::NextFrame();
    }
}
void BattlePlayManager::WaitForOpponent(double seconds) {
    BattleTimer* const timer = BattleTimer::Shown();
    if (!timer || !IsFought() || !ControlFlow::hasInstance() || runningBattle.isEndBattle) return;
    // In the opponent's turn the clock is set to the time granted for coming back. In the own turn
    // the clock keeps its turn and is only told to wait.
    if (runningBattle.currentTurnOwner != UnitSide::OWN)
        return BattleClock::instance().SetExpireTime(UnitTurns().currentUnitTurnIdx,
                                                     ServerTime::Now() + TimeSpan::FromSeconds(seconds));
    timer->WaitForOpponent(static_cast<float>(seconds));
    if (Match().isOpponentDisconnected())
        PanelPopupCenterText::Show("상대방의 연결이 끊어졌습니다.\n곧 돌아올 수 있습니다.", 3);
}

static void Write(JsonWriter& writer, const UnitData& unit, int moreHp) {
    using EnumData::UnitResType;
    const UserUnit& hero = unit.userUnit();
    std::vector<int> passives, conditions;
    for (const auto& passive : hero.spActions()) passives.push_back(passive->id());
    for (const auto& condition : hero.conditions()) conditions.push_back(condition->conditionId);
    // Clients may have gathered the same effects in different orders. Sorted lists keep that from
    // looking like a difference in the battle.
    std::ranges::sort(passives);
    std::ranges::sort(conditions);
    writer.BeginObject();
    writer.Write("userId", unit.uid());
    writer.Write("srl", unit.srl());
    writer.Write("unitId", unit.unitId());
    // The additional points appear only in the report; the hero's own value isn't touched.
    writer.Write("hp", hero.res()[UnitResType::HP] + moreHp);
    writer.Write("mp", hero.res()[UnitResType::MP]);
    writer.Write("ep", hero.res()[UnitResType::EP]);
    writer.Write("passives", passives);
    writer.Write("conditions", conditions);
    writer.EndObject();
}

// Puts the state of the battle as this client sees it into one JSON text: turn, units in their
// turn order, control state and the numbers of fallen and living units. Nothing is sent without an
// own battle that is still running and has a turn order.
void BattlePlayManager::EmitBattleState(bool timeOver) {
    if (!MatchRecord() || !Match().isMyActiveBattle() || runningBattle.isEndBattle ||
        !ControlFlow::hasInstance() || UnitTurns().unitTurnOrder.empty())
        return;
    const TroopMan& troops = TroopMan::instance();
    JsonWriter writer;
    writer.BeginObject();
    writer.Write("uid", MatchRecord()->host()->uid);
    writer.Write("turn", runningBattle.currentTurn);
    writer.Write("turnIdx", UnitTurns().currentUnitTurnIdx);
    writer.Write("turnUnitIdx", runningBattle.currentUnitIdx);
    writer.Key("turnOrder");
    writer.BeginArray();
    for (const UnitData* const unit : UnitTurns().unitTurnOrder) {
        // A requested difference is used up by the first living unit, which is reported with 10 HP
        // more. The flag is tested after isAlive, so fallen units before it don't consume the
        // request.
        const bool isWrong = unit->isAlive() && std::exchange(Match().generateUnitDesync, false);
        Write(writer, *unit, isWrong ? 10 : 0);
    }
    writer.EndArray();
    int status = ToInt(runningBattle.controlStatus.value_or(ControlStatus::IDLE));
    // Shifts the status by one so that it surely differs from the real one: 0 becomes 1 and 3
    // becomes 2. The request is cleared by the same step.
    if (std::exchange(Match().generateControlFlowDesync, false)) status += status < 1 ? 1 : -1;
    writer.Write("controlStatus", status);
    writer.Write("controlCount", MatchRecord()->controlIdx());
    // A control that is known but not yet carried out is added, which shows what this client is
    // stuck at.
    if (const BattleControl* const next = MatchRecord()->battleControl()) writer.Write("control", *next);
    writer.Write("dead", troops.GetDeadUnitCnt(UnitSide::OWN));
    writer.Write("alive", troops.GetAliveUnitCnt(UnitSide::OWN));
    writer.Write("enemyDead", troops.GetDeadUnitCnt(UnitSide::ENEMY));
    writer.Write("enemyAlive", troops.GetAliveUnitCnt(UnitSide::ENEMY));
    writer.EndObject();
    Match().EmitBattleState(writer.text(), timeOver);
}

// Goes back to the index of the last control that was carried out, or to the start of the list
// when there is none.
void BattlePlayManager::ResetRandomIndex() {
    RandomGenerater::SetRandomIndex(MatchRecord() ? MatchRecord()->GetLastRandomIndex() : 0);
}

// Moves the last control turn of players who aren't in turn on by one, so that other players' turns don't
// count as turns that they have let pass.
void BattlePlayManager::UpdateLastControlTurns(UnitData& unit) {
    if (!MatchRecord()) return;
    // For a fallen unit its own player is moved on too, since nobody could have acted in that
    // turn.
    for (BattleUser& user : MatchRecord()->users())
        if (unit.isDead() || user.uid != unit.uid()) ++user.lastControlTurn;
}
std::optional<int> BattlePlayManager::GetTurnTime(std::uint64_t uid, int unitTurn) const {
    if (!MatchRecord() || MatchRecord()->turnTime.empty()) return std::nullopt;
    const std::vector<int>& times = MatchRecord()->turnTime;
    const BattleUser* const user = UserOf(uid);
    // With times of 30, 20 and 10 and a last control in turn 4, turn 5 has 0 passed turns and gets
    // 30, and turn 7 has 2 and gets 10. The clamp keeps turn 12 at 10 as well. An unknown player
    // gets the full time.
    const int passed =
        user ? std::clamp(unitTurn - user->lastControlTurn - 1, 0, static_cast<int>(times.size()) - 1) : 0;
    return times[static_cast<std::size_t>(passed)];
}

// Gives a player who acts again the time back that was cut for letting turns pass, never beyond the full
// time.
void BattlePlayManager::ResetUnitTurnTime(std::uint64_t uid, bool resetToMax) {
    BattleUser* const user = UserOf(uid);
    if (!user || !ControlFlow::hasInstance()) return;
    const int now = UnitTurns().currentUnitTurn();
    // The present turn is stored even if no time is given back below, so a second action in the
    // same turn has a gap of 0 and gains nothing.
    const int gap = now - std::exchange(user->lastControlTurn, now);
    const BattleTimer* const timer = BattleTimer::Shown();
    const std::vector<int>& times = MatchRecord()->turnTime;
    // A gap of 1 means that no turn was let pass and the time wasn't cut. Time is also given only
    // to the player in turn, whose clock is the one shown.
    if ((gap <= 1 && !resetToMax) ||
        runningBattle.currentTurnOwner != MatchRecord()->SlotToSide(user->slot) || times.empty() || !timer)
        return;
    // Finds the time that GetTurnTime had granted for the same gap. With times of 30, 20 and 10, a
    // gap of 3 gives 10, so up to 20 seconds come back; with 15 left on the clock only the missing
    // 15 are added.
    const int reduced =
        times[static_cast<std::size_t>(std::clamp(gap, 1, static_cast<int>(times.size())) - 1)];
    // What has been used up of the full time is the most that may be added.
    const int missing = times[0] - timer->remainSec();
    BattleClock::instance().AddUnitTurnTime(resetToMax ? missing : std::min(times[0] - reduced, missing), 5);
}

void BattlePlayManager::ChangeTurnTime(std::vector<int> times) {
    if (!MatchRecord() || times.empty()) return;
    MatchRecord()->turnTime = std::move(times);
    const UnitData* const unit = ControlFlow::hasInstance() ? UnitTurns().unitTurnOwner() : nullptr;
    BattleUser* const user = unit ? UserOf(unit->uid()) : nullptr;
    if (!user) return;
    // Two turns back makes the gap exactly 2, which ResetUnitTurnTime needs to act at all. The
    // player in turn thus gains at most the difference between the first and the second of the new
    // times.
    user->lastControlTurn = UnitTurns().currentUnitTurn() - 2;
    ResetUnitTurnTime(user->uid, false);
}

// ---- The players' heroes

std::shared_ptr<UserUnit> BattlePlayManager::GetHero(UnitSide side, std::uint64_t srl) const {
    const BattleUser* const user = !MatchRecord()          ? nullptr
                                   : side == UnitSide::OWN ? MatchRecord()->host()
                                                           : MatchRecord()->opponent();
    // Null when the record, the player or the record's entry for that side is absent, so callers
    // have to check the result.
    return user ? user->GetUserUnitBySrl(srl) : nullptr;
}
// Without a record each camp counts as the own side.
UnitSide BattlePlayManager::SideOf(EnumData::CampLocation camp) const {
    return MatchRecord() ? MatchRecord()->SlotToSide(camp) : UnitSide::OWN;
}
std::shared_ptr<UserUnit> BattlePlayManager::GetHeroAt(EnumData::CampLocation camp,
                                                       int formationIndex) const {
    if (!MatchRecord()) return nullptr;
    // The camp is first turned into a side, because the record finds its players as host and
    // opponent. The hero's id is then made from that player's uid and the place in the formation.
    const BattleUser* const user =
        SideOf(camp) == UnitSide::OWN ? MatchRecord()->host() : MatchRecord()->opponent();
    return user ? user->GetUserUnit(CompetitionBattle::GetUserUnitId(user->uid, formationIndex)) : nullptr;
}

// Returns a copy, which is empty for an unknown player or without a record.
std::vector<int> BattlePlayManager::GetUnitOrder(std::uint64_t uid) const {
    const BattleUser* const user = UserOf(uid);
    return user ? user->order : std::vector<int>();
}
