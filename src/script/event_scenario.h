// Plays the event scripts of a scene: the one that leads its battle or story, those that teach the player,
// and one that explains a screen. What the rest of the game asks of them stands in runningScript.
//
// A script plays scene by scene. A scene that has ended is closed and never comes again, but for one in which
// the script's menu stays on: there the script pauses, the player does something, and the scene is played
// from its start. Battles ask in such a scene who has won.
#pragma once

#include "core/battle/running_script.h"
#include "core/dictionary.h"
#include "core/singleton.h"
#include "core/steps.h"
#include "engine/objects/callback.h"
#include "script/event_cmd_base.h"

class StoryView;
class UnitData;

// What start-up goes on with once a script is over.
enum class ScriptStep { endTutorialBattle, endMovie, count };

class EventScenario : public SceneSingleton<EventScenario> {
public:
    void OnCreated() override;
    void OnDestroyed() override { runningScript = {}; }

    engine::Ref<StoryView> view;

    // ---- Playing. XmlImporter loads the scripts.

    struct Script {
        std::string name = {};
        EventScenes scenes = {};
        engine::RoutineHandle routine = {};
        engine::Ref<EventCmdBase> command = {};  // that runs now, or ran last
    };
    Script main, tutorial, help;
    const EventScenes& scenes() const { return main.scenes; }
    static EventScene* NextScene(const EventScenes& scenes);  // the first that is open

    // From its first open scene on. False when it is already being played; nothing is called back without an
    // open scene.
    bool Run(engine::Callback<void()> onEnd = {});
    engine::RoutineHandle RunAsRoutine();  // to wait for its end, whoever has started it
    bool RunHelp();
    void StopHelp() { willStopHelp = runningScript.isHelpRunning; }
    bool willStopHelp = false;  // its commands that wait see to that
    // One after the other, each once. Calls back when it has ended, or when there is no such script.
    void EnqueueTutorial(const std::string& name, engine::Callback<void()> onEnd = {});
    bool isMainOver = false;  // it has ended, and its scene does too; else it pauses, or has failed
    bool isRunningOrExistQueue() const { return runningScript.isRunning || !m_tutorialQueue.empty(); }

    engine::Event<> OnEventLoopStarted, OnEventLoopEnded;  // of the main script, or of one that teaches

    // The player hurries through the main script, or doesn't any more.
    void SetFastForward(bool on);
    // It passes over what was seen before the player left it.
    bool isSkippingScenes() const { return m_sceneSkipIdx > 0; }

    // In game time, and in real time while that stands still: a popup must not hold up a script that has
    // taken the input.
    static engine::Routine Wait(float seconds);

    void ResetMain();
    void ResetTutorial();
    void ResetHelp() { Reset(help, runningScript.isHelpRunning); }
    void ResetOnChangeScene();

    // ---- Numbers that scripts keep, from 0 to 1000

    static constexpr int maxLocalVarCount = 1001;
    int GetVariable(int index) const;  // 0 beyond them
    void SetVariable(int index, int value);
    void ApplyOrRevertVariable(int index, int value);
    void ClearVariables();  // is recorded; triggers don't hear of it
    void InitializeLocalVars() { m_localVariables.assign(maxLocalVarCount, 0); }

    // What occurs whenever one of its variables changes and all of them are as they should be.
    struct VariableTrigger {
        Dictionary<int, int> variables = {};   // what each should be
        std::vector<int> triggeredTurns = {};  // counted from 1

        bool Check(const std::vector<int>& values) const;
    };
    using Trigger = std::optional<VariableTrigger>;
    // In place of what the index held. With doTrigger it occurs at once if everything is so already.
    void SetVariableTrigger(int index, Trigger trigger, bool doTrigger);
    static VariableTrigger MakeTrigger(const std::vector<int>& trueVariables,
                                       const std::vector<int>& falseVariables);
    Trigger GetVariableTrigger(int index) const { return m_triggers.Get(index); }
    bool IsTriggered(int index) const { return GetTriggeredCount(index) > 0; }
    int GetTriggeredCount(int index) const;
    int GetTriggeredFirstTurn(int index) const;  // -1: never
    void _OccurTrigger(int index);
    void _CancelTrigger(int index);

    // ---- What commands leave for each other

    int lastSelectionVar = -1;  // the player's latest choice
    bool hasOpened = false;     // the loading screen has gone
    int speedBefore = -1;       // of the battle, until a script gives it back; -1: it hasn't changed that
    void SetMenuOn(bool on);    // is recorded

    // Who sways, wins and rules in this battle, as its script tells.
    struct MapVariable {
        bool bFlag1 = false, bFlag2 = false;
        int nGrade = 0;
        // With some valour, the fall of its leader (Units id) decides the battle.
        int nEnymyValor = 0, nEnemyLeaderID = 0, nOwnValor = 0, nOwnLeaderID = 0;
        int nWeatherIndex = 0;
    };
    MapVariable mapVariable;

    // Where the player should look.
    struct ImportantAreas {
        std::vector<std::vector<IntVector2>> tiles = {};  // of each
        bool remind = false;                              // the minimap shows them again
    };
    ImportantAreas importantAreas;

    // What is under way with a unit: talk, removals and further walks wait for it. The first one keeps it.
    EventCmdBase* GetOngoingCmd(const UnitData& unit) const;
    void SetOnGoingCmd(const UnitData& unit, EventCmdBase& command);
    void RemoveOngoingCmd(const UnitData& unit, const EventCmdBase& command);

    // What the player was given in this battle; its end tells the server.
    struct RewardItemInfo {
        int id = 0, amount = 0, saveFlag = 0, setId = 0;
    };
    std::vector<RewardItemInfo> gainedRewards;
    void DeleteGainedReward(int id, int saveFlag);  // the first
    std::string SerializeGainedRewards() const;

    // Where a command stands below its scene, from its own place upwards.
    using Addr = std::vector<std::int16_t>;
    static Addr GetAddr(const EventCmdBase& command);
    EventCmdBase* GetEvent(const Addr& addr) const;  // in the first open scene; none when there is no such

    // ---- What a script will set up, without running it

    // All commands of a class, from the top down. With a route, those of that route.
    template <class Command>
    static std::vector<Command*> Find(const EventScenes& scenes, std::optional<int> route = {}) {
        std::vector<Command*> found;
        for (const auto& scene : scenes) scene->Find(found);
        if (route) std::erase_if(found, [&](Command* each) { return each->GetRouteIndex() != route; });
        return found;
    }
    // The places on which the player's units begin, or those who defend a town: into SceneDataPipe.
    static int ExtractSpawInfo(const EventScenes& scenes, int route);
    static int ExtractDefenceSpawInfo(const EventScenes& scenes, int route);
    // Whom it wants to see in battle, and whom not: into SceneDataPipe.
    static void ExtractForcedAndBannedUnit(const EventScenes& scenes);
    static void ExtractForcedAndBannedUnit(int battlemapID);
    static std::vector<int> ExtractForcedUnit(const EventScenes& scenes);    // Units ids
    static std::vector<int> ExtractJoiningUnits(const EventScenes& scenes);  // likewise: who joins the player
    void ExtractBattleInfo(const EventScenes& scenes);  // applies what it says of the battle as a whole
    // The levels of units that it forces into the deck, and of those that it lends to the player.
    std::vector<int> GetScriptedDeckLevels() const;

private:
    engine::Routine RunMain(engine::Callback<void()> onEnd);
    engine::Routine RunTutorials();
    engine::Routine RunHelpScript();
    engine::RoutineOf<bool> Play(Script& script);
    bool WillHold() const;
    void SceneClosed(const EventScene& scene);
    void LeaveMain();
    static void Reset(Script& script, bool& isRunning);
    static void SetRunning(bool& which, bool runs);
    void OccurTrigger(int index);

    int IndexOf(const EventScene& scene) const;
    void SaveScenarioSaveState(const EventScene& closed) const;
    void LoadScenarioSaveState();
    void HurryOrNot() { runningScript.isFastForwardProcess = m_isFastForward || m_sceneSkipIdx > 0; }

    struct QueuedTutorial {
        std::string name;
        engine::Callback<void()> onEnd;
    };
    std::vector<QueuedTutorial> m_tutorialQueue;
    bool m_playsTutorials = false;
    bool m_isFastForward = false;
    int m_sceneSkipIdx = 0;  // scenes before it are passed without a show: the player has seen them
    bool m_enableSceneSave = true;
    std::vector<int> m_localVariables = std::vector<int>(maxLocalVarCount);
    Dictionary<int, Trigger> m_triggers;
    std::map<const UnitData*, engine::Ref<EventCmdBase>> m_ongoingCommands;
};
