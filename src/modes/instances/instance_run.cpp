/*
 * Plays instances one after another without the player, either the same one repeatedly or those of
 * a state in turn. Start launches the routine Play, which alternates between Fight, lasting until
 * the hall is open again, and GoOn, which sets out for the next battle or returns the reason to
 * finish. An empty reason means that the run continues. The run steers the game through the shared
 * battle and script state, so each way out passes through End, which puts the changed flags back.
 * Scene changes, defeats and lost states end the run from outside through Stop.
 */
#include "modes/instances/instance_run.h"

#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/fast_forward.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/vibrations_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "heroes/energy_recovery.h"
#include "modes/instances/instance_information.h"
#include "modes/instances/instance_run_popups.h"
#include "modes/instances/panel_instance_lobby.h"
#include "player/goods/user_subscriptions.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "script/event_scenario.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using EnumData::GoodsType;

static bool IsAnyTired() { return !TheBattle().GetNeedEnergyUnitSrlsForCostOnPickedUnits().units.empty(); }
static bool IsLoading() { return ZorvikLoadIndicator::instance().isLoading(); }

LocalizedText InstanceRun::Name() const { return m_type == Type::Sequential ? "사건 위임" : "반복 출진"; }

// Subscriptions that pay for options which cost gold otherwise.
static int ActiveSubscriptions() {
    // The two subscriptions use separate bits, so one number tells which are active: both give 3,
    // and when the energy one lapses 2 is left.
    const UserSubScriptions& mine = *Mine().subScriptions;
    return (mine.ActiveSelf(EnumData::SubScriptionType::Energy_Day_31) ? 1 : 0) +
           (mine.ActiveSelf(EnumData::SubScriptionType::FastForward_Day_31) ? 2 : 0);
}

// ---- The course of a run

// A bond's battle can be opened from the run's deck, too.
static const bool endsElsewhere = Steps<SceneStep>::Fill(SceneStep::leaveInstanceRun, [] {
    // A run moves between two scenes: from the hall it may go to a battle map in instance mode,
    // from elsewhere back to the hall. Any other destination stops it before the scene is left.
    const std::string& to = ZorvikLoadIndicator::ActiveSceneName;
    const bool isNext = LoadedSceneCheckUtil::isInstanceScene()
                            ? to == "BattleMap" && TheBattle().isInstanceMode()
                            : to == "Instance";
    if (InstanceRun::IsOn() && !isNext) InstanceRun::instance().Stop();
});

void InstanceRun::Start(Type type, const Instance& first, const Wishes& wishes) {
    m_type = TheBattle().autoInstanceProcessType = type;
    m_wishes = wishes;
    // Kept for GoOn, which ends the run when the active subscriptions are no longer those it began
    // with.
    m_subscriptions = ActiveSubscriptions();
    // The battle that the player starts by hand is the first of the count.
    m_count = 1;
    // Must be read before Fight switches automatic play on; End restores this value.
    m_wasAutoProcess = runningScript.isAutoProcess;
    m_run = StartRoutine(Play(first.id));
}

PanelPopup2Buttons* InstanceRun::Stop(const LocalizedText& why) {
    // The routine is halted before the flags are reset, otherwise it could go on and set them
    // again. Play, which finishes by itself, calls End directly.
    m_run.Stop();
    return End(why);
}
PanelPopup2Buttons* InstanceRun::End(const LocalizedText& why) {
    // Name depends on the type, so texts that contain the run's name have to be built before this
    // point.
    m_type = Type::Normal;
    m_isResting = false;
    TheBattle().autoInstanceProcessType = Type::Normal;
    TheBattle().willExpBoost = false;
    runningScript.isAutoProcess = m_wasAutoProcess;
    // Fast-forward and the AI are switched off only if a script or a battle is under way, as a run
    // can also end in the hall.
    if (runningScript.isRunningMain) EventScenario::instance().SetFastForward(false);
    if (ControlFlow::hasInstance() && runningBattle.isBattleStart) AiTurns::instance().TurnOffAI();
    InstanceRunCover::Close();
    // Without a reason the run ends silently, and there is no popup to wait for.
    if (why.IsEmpty()) return nullptr;
    VibrationsLib::Vibrate();
    return PanelPopup1BtnConfirm::ShowUrgentPopup("알림", why, {});
}
void InstanceRun::BattleLost() {
    // The text is an argument, so the name is taken while the run still has its type.
    if (IsOn()) instance().Stop({"전투에서 패배하여\n{0}이 종료되었습니다.", instance().Name().Build()});
}

static std::string StateName(int stateId) {
    const State* const state = Rows<State>()[stateId];
    return state ? LocalizedText(state->name).Build() : "";
}
engine::Routine InstanceRun::StateLost(int stateId) {
    if (IsOn())
        co_await WaitForAnswer(instance().Stop(
            {"{0}가 유실되어\n {1}이 종료되었습니다.", StateName(stateId), instance().Name().Build()}));
}
LocalizedText InstanceRun::TextOfAllDone(int stateId) {
    // An active instance with an event script is a story that the player has to play in person, so
    // it gets a text of its own.
    const bool isStoryLeft = Mine().instances->Any([=](const UserInstance& each) {
        return each.active() && each.instData->state == stateId && !each.instData->eventScript.empty();
    });
    if (isStoryLeft) return {"{0}에는 직접 수행할\n이야기 사건만 남았습니다.", StateName(stateId)};
    return {"{0}의 사건 위임이\n모두 완료되었습니다.", StateName(stateId)};
}

engine::Routine InstanceRun::Play(int instanceId) {
    m_instance = instanceId;
    PanelInstanceLobby::instance()->Enter(*Rows<Instance>()[instanceId]);
    // Either loading begins because the player set out, or the deck is closed. The deck is looked
    // up anew on each check, as it can vanish with its scene.
    co_await engine::Until([] {
        const BattleDeck* const deck = BattleDeck::instance();
        return IsLoading() || !deck || !deck->object().IsActive();
    });
    // The deck was closed without a battle, so the run ends without a message.
    if (!IsLoading()) {
        End({});
        co_return;
    }
    // The heroes and their places are copied now, because GoOn puts the same line-up into the deck
    // before each later battle.
    m_picks.clear();
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls) m_picks.push_back({pick.srl, place});

    LocalizedText why;
    while (why.IsEmpty()) {
        co_await StartRoutine(Fight());
        // A failure while preparing the next battle becomes the reason to finish, so that End
        // still runs and the player learns of it.
        try {
            why = co_await GoOn();
        } catch (...) {
            engine::LogCurrentException("a run of incidents");
            why = "오류가 발생했습니다. 다시 시도해 주세요.";
        }
    }
    End(why);
}

// Ends when the hall is open again; the result screen leads there by itself.
engine::Routine InstanceRun::Fight() const {
    TheBattle().willExpBoost = m_wishes.boosts;
    co_await engine::Until([] { return LoadedSceneCheckUtil::isBattleMap(); });
    runningScript.isAutoProcess = true;
    int hurriedTurn = -1;  // the price falls with each turn, so the next can be payable
    while (!LoadedSceneCheckUtil::isInstanceScene()) {
        co_await engine::Seconds(0.5f);
        // The scene may have changed during the pause, so it is checked again before the battle's
        // state is touched.
        if (IsLoading() || !LoadedSceneCheckUtil::isBattleMap()) continue;
        // The cover and the rank-up effect would lie over the result screen; they are removed on
        // each pass until the hall loads.
        if (runningBattle.isEndBattle) {
            InstanceRunCover::Close();
            RankUpEffect::Dismiss();
            continue;
        }
        InstanceRunCover::Show();
        if (runningScript.isRunningMain && !runningScript.isFastForwardProcess)
            EventScenario::instance().SetFastForward(true);  // nobody reads dialogues during a run
        const bool isOwnTurn = runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN;
        // The exchange stands last, so a turn is marked as tried only when the other conditions
        // hold. In turn 3 the mark goes from -1 to 3 and Hurry is called; later passes find 3 and
        // skip it, until turn 4 allows another try.
        if (m_wishes.hurries && isOwnTurn && !runningScript.isRunning && !runningBattle.isFastforwardOn &&
            std::exchange(hurriedTurn, runningBattle.currentTurn) != runningBattle.currentTurn)
            co_await FastForward::instance().Hurry();
        // Read after Hurry, which may have changed the battle. The AI takes over only while the
        // battle waits for the player's input; otherwise the next pass tries again.
        const bool isWaiting = runningBattle.isUserMode() && !runningScript.isRunning &&
                               runningBattle.controlStatus == ControlStatus::IDLE;
        if (!isWaiting) continue;
        runningBattle.used.AIModeSilverPaid = true;
        if (runningBattle.isUserMode()) AiTurns::instance().TurnOnAI();
    }
    // The hall's scene can be active before its lobby is ready, and GoOn uses the lobby without
    // checking for null.
    co_await engine::Until([] {
        return !IsLoading() && PanelInstanceLobby::instance() && PanelInstanceLobby::instance()->isOpen();
    });
    InstanceRunCover::Show();
}

// ---- Between two battles

const Instance* InstanceRun::ChooseNext(LocalizedText& why) const {
    // Still the instance just fought, since GoOn replaces it only after this choice.
    const Instance* const last = Rows<Instance>()[m_instance];
    if (m_type == Type::Consecutive) return last;
    const UserInstances& instances = *Mine().instances;
    if (const auto next = instances.GetAvailableInstanceOfState(last->state)) return next->instData;
    // Set in advance as the reason in case no other state is tried. It can stay filled even when
    // an instance is found below, so the caller must go by the returned pointer.
    why = TextOfAllDone(last->state);
    if (!m_wishes.movesOn) return nullptr;
    LastInstanceInfo place{.Mode = EnumData::EventType::Normal, .StateId = last->state};
    const bool isRight =
        UserOptions::instance().autoInstanceMoveStateType == EnumData::AutoMoveStateType::Right;
    // One neighbouring state is tried and no further. The order wraps, so going right from the
    // last state leads to the first.
    InstancePages::Turn(place, isRight ? 1 : -1);
    const auto next = instances.GetAvailableInstanceOfState(place.StateId);
    if (next && InstanceInformation::WhyClosed(*next->instData).IsEmpty()) return next->instData;
    why = "위임이 불가능한 주로 이동되어 위임을 종료합니다.";
    return nullptr;
}

engine::RoutineOf<LocalizedText> InstanceRun::GoOn() {
    LocalizedText why;
    const Instance* const next = ChooseNext(why);
    if (!next) co_return why;
    if (m_subscriptions != ActiveSubscriptions())
        co_return "쾌속(기력) 정기권 사용 기간이 만료되어 위임을 종료합니다.";
    // The count includes the battle just finished: were the limit 10, the run would end here after
    // the tenth.
    if (m_type == Type::Consecutive && m_count >= ClientConst::MaxConsecutivePlay)
        co_return LocalizedText("{0}회 {1}이\n 모두 완료되었습니다.", ClientConst::MaxConsecutivePlay,
                                Name().Build());
    if (!InstanceInformation::WhyClosed(*next).IsEmpty()) co_return "출진 가능한 사건이 아닙니다.";

    m_instance = next->id;
    PanelInstanceLobby::instance()->Enter(*next);
    BattleDeck& deck = *BattleDeck::instance();
    // The picks have to be in place first, because the checks of level, food and energy below look
    // at the picked heroes.
    BattleDeck::SetPicks(m_picks);
    deck.OnPicksChanged();
    if (next->canRepeat == 1 && std::ranges::all_of(TheBattle().GetPickedUserUnits(), &UserUnit::isMaxLevel))
        co_return LocalizedText("최고 레벨에 도달한 장수가 있어\n{0}이 종료되었습니다.", Name().Build());
    if (!Mine().info->CanUseGoods(GoodsType::Food, TheBattle().GetNeedAttackFood(false)))
        co_return LocalizedText("출진 군량이 부족하여\n{0}이 종료되었습니다.", Name().Build());
    // While this is set, rest() reports the time left; it is cleared once nobody is tired.
    m_isResting = true;
    while (IsAnyTired())
        if (!co_await RecoverEnergy())
            for (int i = 0; i < 5 && IsAnyTired(); ++i) co_await engine::RealSeconds(1);
    m_isResting = false;
    co_await engine::While(InstanceRunCover::IsPopupOn);  // the player may be about to stop the run
    const LocalizedText refusal = co_await deck.GoAgain();
    // Only a battle that really starts is counted. The empty refusal then sends Play into the next
    // Fight.
    if (refusal.IsEmpty()) ++m_count;
    co_return refusal;
}

// Heroes rest until they have energy; the player can pay to go on at once.
engine::Routine InstanceRun::AskToRecover() {
    // The heroes and the price come from one call, so the text, the list and the gold match. When
    // nobody is tired, no dialog opens.
    const auto [tired, gold] = TheBattle().GetNeedEnergyUnitSrlsForCostOnPickedUnits();
    if (tired.empty()) co_return;
    const UserUnit* const first = TheBattle().GetUserUnit(tired[0]);
    const LocalizedText text =
        tired.size() == 1 && first
            ? LocalizedText("{0}의 기력을 회복합니다.", "'" + first->localizedName() + "'")
            : LocalizedText("장수 {0}명의 기력을 회복합니다.", static_cast<int>(tired.size()));
    co_await EnergyRecovery::Recover(
        {.title = "기력 회복", .text = text, .button = "회복", .depth = DepthManager::Grade::Urgent4th},
        tired, gold);
}

engine::RoutineOf<bool> InstanceRun::RecoverEnergy() {
    const auto [tired, gold] = TheBattle().GetNeedEnergyUnitSrlsForCostOnPickedUnits();
    // False makes GoOn wait for natural recovery instead; lack of gold doesn't end the run.
    if (!m_wishes.recoversEnergy || !Mine().info->CanUseGoods(GoodsType::Gold, gold)) co_return false;
    co_return co_await EnergyRecovery::Pay(tired, gold);
}

TimeSpan InstanceRun::rest() const {
    if (!m_isResting) return {};
    float longest = 0;
    // The slowest hero decides, as the battle waits for the whole line-up: with 40, 90 and 10
    // seconds left, the rest is 90 seconds.
    for (const UserUnit* const hero : TheBattle().GetPickedUserUnits())
        longest = std::max(longest, hero->remainedSecondsToMinEnergy());
    return TimeSpan::FromSeconds(longest);
}
