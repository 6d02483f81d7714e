/*
 * Plays the main, tutorial and help scripts as coroutines that wait frame by frame. Play walks
 * through the open scenes of the script it is given; RunMain, RunTutorials and RunHelpScript wrap
 * it with the flags in runningScript, the battle's speed and a catch for faults. When the main
 * script is over or the player has left, LeaveMain picks the scene to load next. Stories also
 * store how far they have come, and a later run hurries through the scenes before that point. A
 * reset stops the routine first and then does the clean-up that the routine can no longer reach.
 */
#include "script/event_scenario.h"

#include "battle/flow/control_flow.h"
#include "battle/show/battle_map_controller.h"
#include "battle/time_controller.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "script/xml_importer.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/input_state.h"
#include "ui/ui_components.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"

COMPONENT(EventScenario)

using EnumData::BattleMode;

// Only a stored 1 switches automatic play on; without a stored setting the default from Util
// decides.
void EventScenario::OnCreated() {
    runningScript.isAutoProcess =
        engine::Stored().GetInt("event/isAutoProcess", Util::GetAutoProcessDefaultSetting()) == 1;
}

// ---- Scene after scene

EventScene* EventScenario::NextScene(const EventScenes& scenes) {
    // Closing a scene is what moves a script forward: until then this finds the same scene again.
    const auto open = std::ranges::find(scenes, false, &EventScene::isClosed);
    return open == scenes.end() ? nullptr : open->get();
}

// Whether the script waits, because the player should see something else first.
bool EventScenario::WillHold() const {
    // Both controllers may be missing, in which case they hold nothing up.
    const UIComponents& screens = UIComponents::instance();
    const auto* const map = WorldMapController::instance();
    const auto* const camera = WorldMapCameraController::instance();
    return runningScript.isHelpRunning || (map && map->isOnWorldMapDisplay()) ||
           (camera && camera->isZoomAndMove()) || screens.IsActiveSelf("DailyGift") ||
           screens.IsActiveSelf("GetState") || PendingEffectManager::IsOn();
}

// Answers whether the script is over; false when it pauses, to be played on later.
engine::RoutineOf<bool> EventScenario::Play(Script& script) {
    const EventScenes scenes =
        script.scenes;  // this copy keeps running commands in memory, whatever becomes of the script
    // The address tells the main script from the others, so Play must be given the member itself
    // and not a copy of it.
    const bool isMain = &script == &main;
    while (EventScene* const scene = NextScene(scenes)) {
        scene->InitStatus();
        // Taken before the commands run, because the script pauses only if the menu was on at the
        // scene's start and still is at its end. A scene that switches the menu on itself is
        // closed as usual.
        const bool hadMenu = runningScript.isMenuOn;
        // The help script never holds: WillHold is true while help is running, so it would wait
        // for its own end.
        while (!scene->isFinished) {
            while (&script != &help && WillHold()) co_await engine::NextFrame();
            EventCmdBase& command = scene->Next();
            // Noted before the command runs, so that LogFault can name the one that threw.
            script.command = &command;
            // Decided anew for each command of the main script; tutorials and help are never
            // skipped, even while the main script hurries.
            if (isMain && runningScript.isFastForwardProcess)
                co_await command.Skip();
            else
                co_await command.Run();
            command.isCompleted = true;
            // Leaves at once, with the scene still open: it isn't passed to SceneClosed, and no
            // progress is stored for it.
            if (command.EndsScript(isMain)) co_return true;
        }
        if (isMain && hadMenu && runningScript.isMenuOn && !scene->isClosed()) {
            m_enableSceneSave = false;
            co_return false;
        }
        // Must come before the next turn of the loop, or NextScene would return this scene again.
        scene->SetClosed(true);
        if (isMain) SceneClosed(*scene);
    }
    co_return true;
}

// Ends the skipping once the last seen scene is closed. With m_sceneSkipIdx at 3, scenes 0 and 1
// change nothing, while closing scene 2 gives 3 >= 3 and sets it to 0. Fast forward then goes on
// only if the player asked for it.
void EventScenario::SceneClosed(const EventScene& scene) {
    if (IndexOf(scene) + 1 >= m_sceneSkipIdx) m_sceneSkipIdx = 0;
    HurryOrNot();
    SaveScenarioSaveState(scene);
}

// The flag passed in must be one of the three in runningScript, since isRunning is worked out from
// them. Setting such a flag directly would leave isRunning out of date.
void EventScenario::SetRunning(bool& which, bool runs) {
    which = runs;
    runningScript.isRunning =
        runningScript.isRunningMain || runningScript.isTutorialRunning || runningScript.isHelpRunning;
}

// A script that has failed must not keep the player's input.
static void LogFault(const EventScenario::Script& script) {
    // Still null when the script failed before its first command.
    const EventCmdBase* const command = script.command;
    engine::LogCurrentException(
        Format("event script {0}, command {1}", script.name, command ? command->ToString() : "?"));
    if (runningScript.isTutorial) EventScenario::EndTutorial();
}
void EventScenario::EndTutorial() {
    Util::UseInput(true);
    runningScript.isTutorial = false;
    runningScript.uiCompStatus.clear();
}

// ---- The main script

bool EventScenario::Run(engine::Callback<void()> onEnd) {
    // The flag goes up inside RunMain, once an open scene is found. True therefore says only that
    // a routine was started, not that there was anything to play.
    if (runningScript.isRunningMain) return false;
    main.routine.Stop();
    main.routine = StartRoutine(RunMain(std::move(onEnd)));
    return true;
}
engine::RoutineHandle EventScenario::RunAsRoutine() {
    Run();
    return main.routine;
}

// The battle's speed, which scripts may change: it is restored when they end.
static int Speed() { return TimeController::hasInstance() ? TimeController::instance().fastStep() : 0; }
static void SetSpeed(int step) {
    if (TimeController::hasInstance()) TimeController::instance().SetSpeed(step);
}

// Runs one stretch of the main script, from its first open scene to its end, a pause or a fault.
// The clean-up after Play is the same for all three, and only isMainOver tells them apart.
engine::Routine EventScenario::RunMain(engine::Callback<void()> onEnd) {
    // Returns before any state is touched. LoadScenarioSaveState below relies on this check, as it
    // dereferences the first open scene.
    if (!NextScene(main.scenes)) co_return;
    SetRunning(runningScript.isRunningMain, true);
    m_enableSceneSave = true;
    // A script that goes on after a pause has the same name and keeps its dictionary.
    if (main.name != Localization::eventScriptName()) {
        Localization::ClearEventDictionary();
        Localization::SetEventScriptName(main.name);
    }
    // The counterpart is RecoverStatus below, which is left out while a tutorial guide is still
    // active.
    if (ControlFlow::hasInstance()) Turns().BackupStatus();
    UIComponents::instance().UpdateButtonStates();
    LoadScenarioSaveState();
    m_ongoingCommands.clear();
    const int speed = Speed();
    OnEventLoopStarted.Raise();

    // Stays false if Play throws, so a failed script keeps its scenes and isn't treated as
    // finished.
    isMainOver = false;
    try {
        isMainOver = co_await Play(main);
    } catch (...) {
        LogFault(main);
    }

    SetRunning(runningScript.isRunningMain, false);
    runningScript.battleReady = false;
    // Must be 0 before SetFastForward, because HurryOrNot looks at both reasons to hurry and would
    // otherwise keep fast forward on.
    m_sceneSkipIdx = 0;
    SetFastForward(false);
    if (!runningScript.isTutorial) {
        runningScript.lastSelectedUnit = nullptr;
        if (ControlFlow::hasInstance()) Turns().RecoverStatus();
    }
    UIComponents::instance().UpdateButtonStates();
    // The battle starts after the script's first stretch; once isBattleStart is set, later
    // stretches leave it alone.
    if (LoadedSceneCheckUtil::isBattleState() && !runningBattle.isBattleStart)
        if (BattleMapController* const map = BattleMapController::instance()) map->StartBattle();
    OnEventLoopEnded.Raise();
    SetSpeed(speed);
    // Called after a pause or a fault too; isMainOver shows whether the script really ended.
    onEnd();
    // The player may have left the battle meanwhile, while the script had more to play.
    const bool isLeft = LoadedSceneCheckUtil::isBattleState() && !runningScript.nextSceneName.empty();
    // Not awaited, so whoever waits for main.routine isn't held up by the loading screen.
    if (isMainOver || isLeft) StartRoutine(LeaveMain());
}

engine::Routine EventScenario::LeaveMain() {
    // Without scenes a further Run finds nothing to play.
    main.scenes.clear();
    // While the loading screen fades, no other scene can be asked for.
    while (ZorvikLoadIndicator::instance().isLoading()) co_await engine::NextFrame();
    const SceneDataPipe& battle = TheBattle();
    const bool isRelation = battle.isRelationMode();
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    const auto goOn = [&] {
        loader.LoadScene(runningScript.nextSceneName, runningScript.nextSceneAutoDestroy);
    };
    // The first case that fits wins. On the scenario map a relation story goes to the scene named
    // by the script, an ending to StageSelect, and the rest to BattleMap, including a relation
    // story that names no scene. A battle without a next scene loads nothing here.
    if (battle.isTutorialMode()) {
        Steps<ScriptStep>::Run(ScriptStep::endTutorialBattle);
    } else if (LoadedSceneCheckUtil::isScenarioMap()) {
        if (isRelation && !runningScript.nextSceneName.empty())
            goOn();
        else if (!isRelation && Util::IsEnding(battle.scenarioId))
            loader.LoadScene("StageSelect");
        else
            loader.LoadScene("BattleMap", false);
    } else if (LoadedSceneCheckUtil::isBattleState() && !runningScript.nextSceneName.empty()) {
        goOn();
    }
}

// The time is taken off before each wait, so 0.05 seconds at 0.02 a frame last three frames: 0.03,
// 0.01, then below 0. Zero or less returns without waiting a frame. The scale is looked at each
// frame, so a wait may pass from game time to real time and back.
engine::Routine EventScenario::Wait(float seconds) {
    const engine::Time& time = engine::Application::instance().time();
    while (seconds > 0) {
        seconds -= time.scale == 0 ? time.unscaledDelta : time.delta;
        co_await engine::NextFrame();
    }
}

void EventScenario::SetFastForward(bool on) {
    m_isFastForward = on;
    HurryOrNot();
}
// Two independent reasons make the main script hurry: the player's wish and scenes already seen.
// Call this after changing either one.
void EventScenario::HurryOrNot() {
    const bool hurries = m_isFastForward || m_sceneSkipIdx > 0;
    // The flag is changed before the event is raised, so listeners find the new state, and they
    // hear only of real changes.
    if (std::exchange(runningScript.isFastForwardProcess, hurries) != hurries)
        runningScript.OnSkip.Raise(hurries);
}

// ---- Tutorial scripts, and the help script

void EventScenario::EnqueueTutorial(const std::string& name, engine::Callback<void()> onEnd) {
    // A name that is playing or queued isn't added twice, and the new onEnd is then dropped. Once
    // the script has ended, the same name can be queued again.
    const bool isKnown = (runningScript.isTutorialRunning && name == tutorial.name) ||
                         std::ranges::count(m_tutorialQueue, name, &QueuedTutorial::name) > 0;
    if (isKnown) return;
    m_tutorialQueue.push_back({name, std::move(onEnd)});
    // Queued before the routine starts, so RunTutorials finds work. While it runs, further names
    // are only appended.
    if (!std::exchange(m_playsTutorials, true)) tutorial.routine = StartRoutine(RunTutorials());
}

engine::Routine EventScenario::RunTutorials() {
    while (!m_tutorialQueue.empty()) {
        // A copy, since tutorials queued during Play may move the vector's storage.
        const QueuedTutorial next = m_tutorialQueue.front();
        m_tutorialQueue.erase(m_tutorialQueue.begin());
        tutorial.name = next.name;
        // If nothing can be loaded or played, only onEnd below is called.
        if (XmlImporter::Import(next.name, tutorial.scenes) && NextScene(tutorial.scenes)) {
            SetRunning(runningScript.isTutorialRunning, true);
            Localization::SetTutorialScriptName(XmlImporter::NameOf(tutorial.name));
            const int speed = Speed();
            OnEventLoopStarted.Raise();
            try {
                co_await Play(tutorial);
            } catch (...) {
                LogFault(tutorial);
            }
            SetRunning(runningScript.isTutorialRunning, false);
            if (runningScript.isTutorial) EndTutorial();
            OnEventLoopEnded.Raise();
            SetSpeed(speed);
        }
        // A fault in onEnd must not end this loop: m_playsTutorials would stay true, and no later
        // tutorial would be started.
        engine::Guard("the end of a tutorial", [&next] { next.onEnd(); });
    }
    // Nothing is awaited between finding the queue empty and this line, so no tutorial can slip in
    // unplayed.
    m_playsTutorials = false;
}

bool EventScenario::RunHelp() {
    if (runningScript.isHelpRunning) return false;
    help.routine.Stop();
    help.routine = StartRoutine(RunHelpScript());
    return true;
}
// Unlike the other two, help raises no loop events.
engine::Routine EventScenario::RunHelpScript() {
    if (!NextScene(help.scenes)) co_return;
    SetRunning(runningScript.isHelpRunning, true);
    // Forgets a StopHelp that was meant for an earlier run.
    willStopHelp = false;
    const int speed = Speed();
    try {
        co_await Play(help);
    } catch (...) {
        LogFault(help);
    }
    SetRunning(runningScript.isHelpRunning, false);
    SetSpeed(speed);
}

// ---- Resets

void EventScenario::Reset(Script& script, bool& isRunning) {
    // Stopped before the script is emptied, because the routine works on it by reference. It won't
    // reach its own clean-up, so the flag is lowered here.
    script.routine.Stop();
    script = {};
    SetRunning(isRunning, false);
}
void EventScenario::ResetTutorial() {
    Reset(tutorial, runningScript.isTutorialRunning);
    // The stopped RunTutorials can't do this any more, and EnqueueTutorial would start no new
    // routine.
    m_playsTutorials = false;
    if (runningScript.isTutorial) EndTutorial();
}
void EventScenario::ResetMain() {
    Reset(main, runningScript.isRunningMain);
    // Goes through SetMenuOn so that a change is recorded.
    SetMenuOn(false);
    m_sceneSkipIdx = 0;
    SetFastForward(false);
    runningScript.lastSelectedUnit = nullptr;
    runningScript.nextSceneName.clear();
    runningScript.battleReady = runningScript.isBattleStart = false;
    runningScript.nextWeather = Zorvik::Weather::random;
    InitializeLocalVars();
    m_triggers.Clear();
    mapVariable = {};
    importantAreas = {};
    hasOpened = false;
    speedBefore = -1;
}
void EventScenario::ResetOnChangeScene() {
    ResetMain();
    ResetTutorial();
    ResetHelp();
    m_tutorialQueue.clear();
}
// Registered when the program starts; the step may run when no EventScenario exists, hence the
// question.
static const bool resetsWithScene = Steps<SceneStep>::Fill(SceneStep::resetEventScenario, [] {
    if (EventScenario::hasInstance()) EventScenario::instance().ResetOnChangeScene();
});

// ---- Stories that the player leaves go on with the scene after the last one that was seen

int EventScenario::IndexOf(const EventScene& scene) const {
    return static_cast<int>(std::ranges::find(main.scenes, &scene, &std::shared_ptr<EventScene>::get) -
                            main.scenes.begin());
}

static bool IsStory() { return LoadedSceneCheckUtil::isScenarioMap() && TheBattle().isScenarioMode(); }

// Stores the scenario and the scene to go on with. In scenario 12 with four scenes, closing the
// second writes "12_2"; closing the last writes nothing, as no scene follows.
void EventScenario::SaveScenarioSaveState(const EventScene& closed) const {
    const int next = IndexOf(closed) + 1;
    if (!m_enableSceneSave || !IsStory() || next >= static_cast<int>(main.scenes.size())) return;
    engine::Stored().SetText(Util::GetScenarioSaveKey(), Format("{0}_{1}", TheBattle().scenarioId, next));
    engine::Stored().Flush();
}

void EventScenario::LoadScenarioSaveState() {
    if (!IsStory()) return;
    const std::string saved = engine::Stored().GetText(Util::GetScenarioSaveKey());
    const auto parts = text::Split(saved, '_');
    if (parts.size() < 2 || text::Parse<int>(parts[0]) != TheBattle().scenarioId) return;
    const int index = text::Parse<int>(parts[1]).value_or(0);
    // With "12_2" stored and scene 0 open, scenes 0 and 1 are hurried through. If the script is
    // already at scene 2 or later, nothing is skipped.
    if (IndexOf(*NextScene(main.scenes)) < index) m_sceneSkipIdx = index;
    HurryOrNot();
}
