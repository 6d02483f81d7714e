// How a battle begins, goes on and ends.

#include "battle/battle_timer.h"
#include "battle/field/battle_weather.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/command_buttons.h"
#include "battle/hud/popup_finish.h"
#include "battle/record/battle_save.h"
#include "battle/record/undo.h"
#include "battle/time_controller.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/enums/signs.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "data/kinds.h"
#include "data/tables/jobs.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "modes/instances/instance_run.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "script/commands/battle_settings.h"
#include "script/commands/portraits.h"
#include "script/event_records.h"
#include "script/event_scenario.h"
#include "script/story_view.h"
#include "ui/input_state.h"
#include "ui/overlay.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_4buttons.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_panel.h"

using EnumData::BattleMode;
using Zorvik::UnitGroup;
using Zorvik::UnitSide;

namespace {

StoryView* View() { return EventScenario::instance().view; }

// ---- The start

// The first Draw of a scene shows the battle's title as the loading screen goes; later ones only light the
// screen that ColorSet has darkened.
struct EventCmd0x1C final : EventCmdBase {
    COMMAND(EventCmd0x1C, 811, "Draw")
    engine::Routine Run() override {
        // Leaves hasOpened untouched, so the first Draw after catching up still takes the loading
        // screen away.
        if (CatchesUpWithMatch()) co_return;
        if (std::exchange(EventScenario::instance().hasOpened, true)) {
            if (Overlay* const overlay = Overlay::instance()) {
                overlay->FadeIn(0.2f);
                co_await overlay->WaitFadeFinish();
            }
            co_return;
        }
        // The flag is shared because the callback and the wait may end at different times;
        // whichever lasts longer still finds it alive.
        const auto isSeen = std::make_shared<bool>(false);
        ZorvikLoadIndicator::instance().DestroyLoadingUI([isSeen] { *isSeen = true; });
        co_await engine::Until([isSeen] { return *isSeen; });
        if (StoryView* const view = View()) co_await view->ShowBattleTitle();
    }
};
// The script goes on only when the fade is over, and the screen stays dark until something fades
// it in, as a later Draw does.
struct EventCmd0x1D final : EventCmdBase {
    COMMAND(EventCmd0x1D, 812, "ColorSet")
    engine::Routine Run() override {
        Overlay* const overlay = Overlay::instance();
        if (!overlay) co_return;
        overlay->FadeOut(0.2f);
        co_await overlay->WaitFadeFinish();
    }
};

// Waits until the heroes are placed, shows the start, and only then lets the battle count as
// begun.
struct EventCmd0x5A final : RecordedCmd {
    COMMAND(EventCmd0x5A, 613, "BattleStart")
    engine::Routine Run() override {
        co_await engine::Until([] { return runningBattle.controlStatus != ControlStatus::ARENA_SETTING; });
        if (StoryView* const view = View(); view && !CatchesUpWithMatch()) co_await view->ShowBattleStart();
        Do();
    }
    // Goes past the Run above to the base class's, so a skipped start neither waits for the
    // placing nor shows the start.
    engine::Routine Skip() override { return RecordedCmd::Run(); }
    void _Apply() override {
        if (TheBattle().isAnnihilationWarMode()) AnnihilationWarManager::ApplyBattleFormationPassives();
        if (TheBattle().isCompetitionAnnihilationMode()) CompetitionBattle::ApplyBattleFormationPassives();
        // CheckIsVictory and CheckIsLose can't hold before this is set, so a field without units
        // isn't taken for a battle won or lost while the scene is still being laid out.
        runningScript.isBattleStart = true;
    }
    void _Revert() override { runningScript.isBattleStart = false; }
};

// All units leave the scene, and all portraits.
struct EventCmd0x2F final : EventCmdBase {
    COMMAND(EventCmd0x2F, 605, "UnitRemoveAll")
    void Do() override {
        RemovePortraits();
        // A list of its own, since the loop takes units out of TroopMan while walking through it.
        const TroopMan::Units units = TroopMan::instance().allUnitData();
        for (UnitData* const unit : units) {
            unit->SetActive(false);
            TroopMan::instance().UnregisterUnit(*unit);
        }
    }
};

// ---- Speed, turns and weather

struct EventCmd337 final : EventCmdBase {
    COMMAND(EventCmd337, 337, "ChangeTimeScale", reset, timeScaleStep)
    bool reset = false;     // restores the speed from before the script changed it
    int timeScaleStep = 0;  // from 0, the slowest
    void Do() override {
        // speedBefore is shared through EventScenario, and below 0 it means that nothing is kept.
        // From step 2, a change to 0 keeps 2 and sets 0; the reset sets 2 and writes -1, so
        // another reset does nothing.
        int& before = EventScenario::instance().speedBefore;
        TimeController& time = TimeController::instance();
        if (!reset) before = time.fastStep();
        if (!reset || before >= 0) time.SetSpeed(reset ? before : timeScaleStep);
        if (reset) before = -1;
    }
};

struct EventCmd0x5D final : RecordedCmd {
    COMMAND(EventCmd0x5D, 614, "BattleMaxTurn", param, sign, hidePopup)
    int param = 0;
    EnumData::CalculatingSign sign = {};
    bool hidePopup = false;

    engine::Routine Run() override {
        // The limits before and after are compared, so a command that leaves the limit as it was
        // shows nothing.
        const int before = runningBattle.turnLimitation();
        Do();
        StoryView* const view = View();
        if (view && !hidePopup && runningBattle.turnLimitation() != before)
            co_await view->ShowTurnLimit(before);
    }
    void _Apply() override {
        using enum EnumData::CalculatingSign;
        const int before = runningBattle.originalTurnLimitation;
        // Note here and Take in _Revert belong together, one for each run, so neither may be left
        // out on some path.
        m_before.Note(before);
        // From a limit of 20, param 5 gives 5 with EQUAL, 15 with MINUS and 25 with any other
        // sign.
        const int base = sign == EQUAL ? 0 : before;
        Set(base + (sign == MINUS ? -param : param));
    }
    void _Revert() override { Set(m_before.Take()); }

private:
    static void Set(int turns) {
        runningBattle.originalTurnLimitation = turns;
        Turns().OnTurnLimitationChanged.Raise();
    }
    RunMemory<int> m_before;
};

// StopAI gives the player's units back to the player.
struct EventCmd815 final : RecordedCmd {
    COMMAND(EventCmd815, 815, "StopAI")
    void _Apply() override {
        m_before.Note({runningBattle.entrustTurn, runningBattle.entrustBattle});
        if (runningBattle.currentTurnOwner == UnitSide::OWN) AiTurns::instance().TurnOffAI();
    }
    // The computer takes over again in the next frame, when everything else is undone.
    void _Revert() override {
        // Take comes before the early return, so that the memory stays in step even if there is
        // nothing to restore.
        const auto [turn, battle] = m_before.Take();
        if (!turn && !battle) return;
        // The two flags are parameters, not captures: the routine keeps copies of its parameters
        // across the wait, while the lambda object is gone by the end of this statement.
        EventScenario::instance().StartRoutine([](bool turn, bool battle) -> engine::Routine {
            co_await engine::NextFrame();
            if (battle) AiTurns::instance().TurnOnAI();
            if (turn) AiTurns::instance().TurnOnAIAtMyTurn();
        }(turn, battle));
    }

private:
    RunMemory<std::pair<bool, bool>> m_before;  // whether the computer led this turn, and the whole battle
};

// The battle goes on with the turn of turnSide.
struct EventCmd829 final : EventCmdBase {
    COMMAND(EventCmd829, 829, "PassTurnTo", turnSide)
    UnitSide turnSide = {};
    void Do() override { Turns().SetPendingTurnSide(turnSide); }
};

// Scripts name a weather by its name or number, and must name one.
Zorvik::Weather ReadWeather(const ScriptElement& script, std::string_view name) {
    // The weather is read as text first, because ParseEnum takes both forms. Bad text throws while
    // the script is being read, not when the command's turn comes.
    std::string text;
    script.Read(name, text);
    if (const auto weather = ParseEnum<Zorvik::Weather>(text)) return *weather;
    throw std::invalid_argument("no weather: " + text);
}
struct EventCmd524 final : EventCmdBase {
    COMMAND(EventCmd524, 524, "ChangeWeather")
    Zorvik::Weather newWeather = {};
    void ImportXmlData(const ScriptElement& script) override {
        newWeather = ReadWeather(script, "newWeather");
    }
    void Do() override { BattleWeather::instance().SetWeather(newWeather); }
};
struct EventCmd525 final : RecordedCmd {
    COMMAND(EventCmd525, 525, "SetNextWeather")
    Zorvik::Weather nextWeather = {};
    void ImportXmlData(const ScriptElement& script) override {
        nextWeather = ReadWeather(script, "nextWeather");
    }
    void _Apply() override { m_before.Note(std::exchange(runningScript.nextWeather, nextWeather)); }
    void _Revert() override { runningScript.nextWeather = m_before.Take(); }

private:
    RunMemory<Zorvik::Weather> m_before;
};

// Older scripts hold these commands, which have no effect.
struct EventCmd0x56 final : EventCmdBase {
    COMMAND(EventCmd0x56, 615, "WeatherChange")
};
struct EventCmd0x57 final : EventCmdBase {
    COMMAND(EventCmd0x57, 616, "WeatherTypeChange")
};
struct EventCmd0x1A final : EventCmdBase {
    COMMAND(EventCmd0x1A, 612, "VictoryConditionDisplay")
};

// ---- Victory and defeat

// In the first turns of a brawl, a side with a single unit left has lost.
int FewestUnits() {
    constexpr int decisiveTurns = 3;
    // The callers test for fewer units than this. With 2, a side down to one unit has lost; with
    // 1, only a side with none.
    return TheBattle().isCompetitionBrawlMode() && runningBattle.currentTurn < decisiveTurns ? 2 : 1;
}
// Only the first unit with the leader's id counts, not others such as its double.
bool HasLeaderFallen(UnitSide side, int valour, int leaderId) {
    // A leader who isn't among the side's units hasn't fallen, and a valour of 0 or less switches
    // the condition off.
    const TroopMan::Units& troop = TroopMan::instance().GetUnitsBySide(side);
    const auto leader = std::ranges::find(troop, leaderId, &UnitData::unitId);
    return valour > 0 && leader != troop.end() && (*leader)->isDead();
}

// The condition of defeat that has come true, as the list of conditions words it. Of several that the script
// has of its own, nobody knows which one.
std::string WhyLost() {
    const auto word = [](std::string_view format, const auto& value) {
        // The formats start with {0} and a space. With an empty number, a limit of 20 turns gives
        // a text with a space before the 20, which substr drops; translations must keep that
        // beginning.
        return Format(Localization::Get(format), "", value).substr(1);  // the list has a number in front
    };
    // The reasons are tried in a fixed order, and the first that holds is given, even if others
    // hold too.
    const auto& leaders = EventScenario::instance().mapVariable;
    const Unit* const leader = Rows<Unit>()[leaders.nOwnLeaderID];
    if (leader && HasLeaderFallen(UnitSide::OWN, leaders.nOwnValor, leaders.nOwnLeaderID))
        return word("{0} {1}의 사망", Localization::Get(leader->name));
    if (TroopMan::instance().GetAvailableUnitCnt(UnitSide::OWN) == 0)
        return Localization::Get("모든 부대를 잃는다");
    if (runningBattle.currentTurn >= runningBattle.turnLimitation())
        return word("{0} {1}턴을 넘긴다", runningBattle.turnLimitation());
    // Gathers the script's own conditions. A line break means more than one, and the answer is
    // empty. From "1. Text" the part after the first space is left; without a space, npos + 1
    // wraps to 0 and the whole text stays.
    std::string own;
    for (const auto* const conditions : EventScenario::Find<EventCmd0x19>(EventScenario::instance().scenes()))
        own += Localization::Get(conditions->loseString);
    return own.find('\n') == std::string::npos ? own.substr(own.find(' ') + 1) : "";
}

struct EventCmd0x42 final : EventCondition {
    COMMAND(EventCmd0x42, 713, "CheckIsVictory")
    bool Holds() override {
        const TroopMan& troops = TroopMan::instance();
        const auto& leaders = EventScenario::instance().mapVariable;
        // Enemies and their allies are counted together, so a single unit of either is enough to
        // prevent a victory by numbers, except in the first turns of a brawl.
        return runningScript.isBattleStart &&
               (HasLeaderFallen(UnitSide::ENEMY, leaders.nEnymyValor, leaders.nEnemyLeaderID) ||
                troops.GetAvailableUnitCnt(UnitSide::ENEMY) +
                        troops.GetAvailableUnitCnt(UnitSide::ENEMYALLY) <
                    FewestUnits() ||
                HasFacilityFallen());
    }
    // Only the enemy's first facility counts.
    static bool HasFacilityFallen() {
        // Units that have another unit as their base are passed over. A map without a gate finds
        // nothing, and this way to victory stays closed.
        const TroopMan::Units enemies = TroopMan::instance().GetUnitsByGroup(UnitGroup::ENEMYALLY);
        const auto found = std::ranges::find_if(enemies, [](UnitData* unit) {
            return &unit->baseUnit() == unit && unit->userUnit().jobType() == Ids::gate;
        });
        return found != enemies.end() && (*found)->isDead();
    }
};

// Before a battle is lost, the player can undo an action or a turn, or buy more turns.
struct EventCmd0x43 final : EventCmdBase {
    COMMAND(EventCmd0x43, 714, "CheckIsLose")

    static bool IsTurnLimitReached() { return runningBattle.currentTurn >= runningBattle.turnLimitation(); }
    static bool IsTimeOver() {
        // in matches the timer counts a unit's time, not the battle's
        if (TheBattle().isMultiplayMode()) return false;
        // Without a BattleTimer on the screen the battle can't run out of time here. IsExist is
        // asked before Item to learn that.
        UIComponents& screens = UIComponents::instance();
        const BattleTimer* const timer =
            screens.IsExist("BattleTimer") ? screens.Item("BattleTimer")->Get<BattleTimer>() : nullptr;
        return timer && timer->timeOver();
    }
    static bool IsLost() {
        const auto& leaders = EventScenario::instance().mapVariable;
        return runningScript.isBattleStart &&
               (TroopMan::instance().GetAvailableUnitCnt(UnitSide::OWN) < FewestUnits() ||
                IsTurnLimitReached() ||
                HasLeaderFallen(UnitSide::OWN, leaders.nOwnValor, leaders.nOwnLeaderID) || IsTimeOver());
    }

    engine::Routine Run() override {
        // CanGoOn answers true at once while the battle isn't lost, and also after a rescue that
        // worked; Fail is left for a defeat that stands.
        if (co_await CanGoOn(IsLost)) Fail();
    }
    // Offers rescues for as long as the battle is lost; false when the player gives up, or nothing can help.
    // More turns are no way out of a defeat for the script's own reason.
    static engine::RoutineOf<bool> CanGoOn(std::function<bool()> isLost, bool isOwnReason = false) {
        // Each rescue is followed by a fresh test. A player who picks more turns and then declines
        // to pay has still lost, and gets the offer again.
        while (isLost()) {
            if (runningBattle.entrustTurn || runningBattle.entrustBattle) AiTurns::instance().TurnOffAI();
            InstanceRun::BattleLost();
            if (IsTimeOver()) {
                co_await Tell("전투 제한 시간이 종료되어 전투에 패배했습니다.");
                co_return false;
            }
            const bool isTooLate = !isOwnReason && IsTurnLimitReached();
            // In modes without rescue a reached turn limit is still explained, though not to
            // someone who only watches.
            if (!CanBeSaved()) {
                if (isTooLate && !runningMatch.isWatchingBattle)
                    co_await Tell("전투 제한 턴이 초과되어 전투에 패배했습니다.");
                co_return false;
            }
            if (!co_await OfferRescue(isTooLate)) co_return false;
        }
        co_return true;
    }

private:
    static bool CanBeSaved() {
        using enum BattleMode;
        // Modes in which a defeat stands at once. A mode left out of this list gets the offer of
        // rescues.
        constexpr BattleMode final[] = {AnnihilationWar,   ThousandBattle,
                                        BattleField,       Raid,
                                        GuildSiegeWar,     GuildSiegeWarSham,
                                        WorldBoss,         Competition_Annihilation,
                                        Competition_Brawl, Arena};
        return std::ranges::find(final, TheBattle().battleMode()) == std::end(final);
    }
    static engine::Routine Tell(std::string text) {
        co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup("전투 패배", text));
    }

    static int TurnsToAdd() {
        // Can be 0 or less, which closes this way out. If a battle could last 99 turns and 5 could
        // be added at once, turn 96 would allow 3.
        return std::min(ClientConst::maxTurnInBattle - runningBattle.currentTurn,
                        ClientConst::maxExtendTurnOnce);
    }
    // True when the player has tried a rescue, even in vain.
    static engine::RoutineOf<bool> OfferRescue(bool isTooLate) {
        namespace Record = BattleRecorder::Manager;
        const bool canAddTurns = isTooLate && TurnsToAdd() > 0;
        // A single action can be undone only in the player's own turn, while the record has
        // something to take back and lastUndoActionCount is above 0.
        const bool canUndoAction = runningBattle.currentTurnOwner == UnitSide::OWN &&
                                   Record::CanRevertHand() && ControlFlow::lastUndoActionCount() > 0;
        const bool canUndoTurn = Record::CanRevertTurn();
        if (!canAddTurns && !canUndoAction && !canUndoTurn) co_return false;
        PanelPopup4Buttons* const popup = PanelPopup4Buttons::CreateInstance();
        if (!popup) co_return false;
        popup->SetTitle("전투 패배");
        popup->SetLabel4({"[E08A7A]{0}[-]\n{1}", WhyLost(),
                          LocalizedText("이대로 진행되면 전투에 패배하게 됩니다.\n하지만 아래 기능을 "
                                        "이용하면 전투를 속개할 수 있습니다.")
                              .Build()});
        // The numbers of the buttons match the answers first to fourth below; moving a button
        // means moving its answer too.
        popup->SetButton(1, "한 수 무르기", {}, canUndoAction);
        popup->SetButton(2, "한 턴 무르기", {}, canUndoTurn);
        popup->SetButton(3, "턴 추가", {}, canAddTurns);
        popup->SetButton(4, "포기", PanelPopup4Buttons::orange);
        popup->ShowPanel();
        const PopupAnswer choice = co_await WaitForAnswer(popup);
        // The chosen rescue is waited for, so that CanGoOn tests the battle as the rescue leaves
        // it.
        if (choice == PopupAnswer::first) co_await UndoAction();
        if (choice == PopupAnswer::second) co_await Record::PayUndoTurnCost([] {});
        if (choice == PopupAnswer::third) co_await AddTurns();
        // Closing the popup without an answer counts as giving up.
        co_return choice != PopupAnswer::none&& choice != PopupAnswer::fourth;
    }
    static engine::Routine UndoAction() {
        engine::Object* const shown = UIComponents::instance().Item("TurnUnDo1ActionPanel");
        const engine::Ref<ZorvikUIPanel> panel = shown ? shown->Get<ZorvikUIPanel>() : nullptr;
        if (!panel) co_return;
        panel->ShowPanel();
        // The Ref is tested again at each check, as the panel may be destroyed while it is open;
        // either way the wait ends.
        co_await engine::While([panel] { return panel && panel->object().IsActiveSelf(); });
    }
    static engine::Routine AddTurns() {
        // Worked out once, so the question, the price and the request speak of the same number.
        // Four turns at a cost of 10 each would make 40 gold.
        const int turns = TurnsToAdd();
        const int price = turns * BattleRecorder::Manager::UndoTurnCost();
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(
                {.title = "턴 추가",
                 .text = {"금전을 사용하여 {0}턴을 추가하시겠습니까?\n최대 {1}턴까지만 추가할 수 있습니다.",
                          turns, ClientConst::maxTurnInBattle},
                 .button = "추가"},
                {{EnumData::GoodsType::Gold, price}}))
            co_return;
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/battle/payExtendingTurnCost",
            {{"battleId", TheBattle().isScenarioMode() ? TheBattle().scenarioId : 0},
             {"count", turns},
             {"hardMode", TheBattle().isScenarioHardMode() ? 1 : 0}});
        // Counts the turns that the reply grants, not those asked for; a reply without addTurn
        // adds none.
        runningBattle.used.turnExtended += reply.With("addTurn").Get("addTurn", 0);
        if (TheBattle().isBattleSave()) BattleRecorder::Manager::SaveUses();
        Turns().OnTurnLimitationChanged.Raise();
        if (reply.success()) PluginManager::TrackCommodity(EnumData::GoodsType::Gold, "턴 추가", price, true);
    }
};

// ---- The end

// Fallen units leave, and the others show how they feel about the end. The command lasts until the player has
// left the result panel.
engine::Routine EndBattle(bool isWin) {
    if (TimeController::hasInstance()) TimeController::instance().SetSpeed(0);
    // Comes before the figures are told their mood, so units that fall here are left out by the
    // IsDead test.
    co_await Turns().ProcessComaUnits();
    // On a victory the player's group gets Victory and the enemy's group Groggy; on a defeat it is
    // the other way round.
    for (const UnitGroup group : {UnitGroup::OWNALLY, UnitGroup::ENEMYALLY})
        for (const UnitData* const unit : TroopMan::instance().GetUnitsByGroup(group))
            if (!unit->IsDead() && unit->figure)
                unit->figure->Enqueue((group == UnitGroup::OWNALLY) == isWin ? "Victory" : "Groggy");
    if (runningMatch.isReplayBattle) co_return;  // the replay's record tells how the battle has ended
    // From here on CatchesUpWithMatch holds in matches, so later commands that ask it leave out
    // their displays.
    runningBattle.isEndBattle = true;
    if (TheBattle().isMultiplayMode()) {
        MultiplayManager& match = Match();
        // Whoever watches only gets the outcome set. For a player the match is ended as well, and
        // the routine goes on to the result panel.
        if (match.isWatchingBattle()) co_return isWin ? match.SetWin() : match.SetLose();
        match.EndBattle(isWin);
        match.ShowDecidedBattle();
    }

    UIComponents& screens = UIComponents::instance();
    engine::Object* const panel = screens.Item("VictoryPanel");
    // A Ref, because the panel may be gone after the wait below; that is why finish is tested
    // again.
    const engine::Ref<PopupFinish> finish = panel ? panel->Get<PopupFinish>() : nullptr;
    if (!finish) co_return;
    // The panel holds the input, which comes back with the next scene when the battle is left right now.
    Util::AddInputQueue(Util::InputPriority::Normal, false, *finish);
    co_await EventScenario::Wait(1.5f);
    if (finish) Util::RemoveInputQueue(Util::InputPriority::Normal, *finish);
    // A panel that has been opened meanwhile isn't opened a second time.
    if (!finish || screens.IsActiveSelf("VictoryPanel")) co_return;
    finish->ShowFinishPanel(isWin, isWin ? "" : WhyLost());
    co_await engine::While([&screens] { return screens.IsActiveSelf("VictoryPanel"); });
}

struct EventCmd0x0E final : EventCmdBase {
    COMMAND(EventCmd0x0E, 617, "BattleLose")
    // Once the condition above doesn't hold any more, the rest of its branch is left out.
    engine::Routine Run() override {
        // Only a command directly inside a condition can be rescued; elsewhere the cast gives null
        // and the battle ends without an offer. With a condition, Holds is asked anew after each
        // rescue.
        auto* const reason = dynamic_cast<EventCondition*>(parent);
        if (reason && co_await EventCmd0x43::CanGoOn([reason] { return reason->Holds(); }, true))
            reason->isFinished = true;
        else
            co_await EndBattle(false);
    }
};

// A victory; in a story it can block some of the scenarios that follow.
struct EventCmd0x59 final : EventCmdBase {
    COMMAND(EventCmd0x59, 619, "BattleResult", scenarioBlock01, scenarioBlock02)
    bool scenarioBlock01 = false, scenarioBlock02 = false;
    std::vector<bool> blocked;  // one for each of the scenarios that follow, in their order
    void ImportXmlData(const ScriptElement& script) override {
        ReadParameters(script);
        // The two attributes come first, then the ScenarioBlock elements. True and false with one
        // more true give {true, false, true}, so the first and third of the ways ahead are
        // blocked.
        blocked = {scenarioBlock01, scenarioBlock02};
        for (const ScriptElement& each : script.Children("ScenarioBlock")) {
            bool isBlocked = false;
            each.Get(isBlocked);
            blocked.push_back(isBlocked);
        }
    }
    engine::Routine Run() override {
        // Run is no coroutine itself but hands on EndBattle's routine, so the ways are blocked
        // before the result panel can open.
        if (TheBattle().isScenarioMode()) BlockWays();
        return EndBattle(true);
    }
    void BlockWays() const {
        const Scenario* const scenario = Rows<Scenario>()[TheBattle().scenarioId];
        // If all are blocked, none is locked, so the story keeps a way on.
        const bool isOneLeft = std::ranges::find(blocked, false) != blocked.end();
        for (const bool isBlocked : blocked) {
            // The index is taken before the push. It matches nextScenario only if scenarioBlock
            // was empty when the command began.
            const auto way = TheBattle().scenarioBlock.size();
            TheBattle().scenarioBlock.push_back(isBlocked);
            // A single scenario ahead is never locked, and flags beyond the end of nextScenario
            // are stored but lock nothing.
            if (isBlocked && isOneLeft && scenario && scenario->nextScenario.size() > 1 &&
                way < static_cast<std::size_t>(scenario->nextScenario.size()))
                TheBattle().lockScenarioIds.push_back(scenario->nextScenario[way]);
        }
    }
};

// Closes the battle without naming a winner: no moods for the figures and no result panel.
struct EventCmd0x49 final : EventCmdBase {
    COMMAND(EventCmd0x49, 618, "BattleClose")
    void Do() override {
        if (TimeController::hasInstance()) TimeController::instance().SetSpeed(0);
        // In a match the flag would make CatchesUpWithMatch hold, so setting it is left to
        // EndBattle there.
        if (!TheBattle().isMultiplayMode()) runningBattle.isEndBattle = true;
    }
};

}  // namespace
