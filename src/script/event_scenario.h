// Plays the event scripts of a scene: the main one leads its battle or story, tutorial scripts teach the
// player, and the help script explains a screen. The rest of the game finds their state in runningScript.
//
// A script plays scene by scene. A scene that has ended is closed and never comes again, but for one in which
// the script's menu stays on: there the script pauses, the player does something, and the scene is played
// again from its start. Battles check in such a scene who has won.
#pragma once

#include "core/battle/running_script.h"
#include "core/dictionary.h"
#include "core/singleton.h"
#include "core/steps.h"
#include "engine/objects/callback.h"
#include "script/event_cmd_base.h"

class StoryView;
class UnitData;

// The steps of the start-up after a script.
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
        engine::Ref<EventCmdBase> command = {};  // the command that runs now, or ran last
    };
    Script main, tutorial, help;
    const EventScenes& scenes() const { return main.scenes; }
    static EventScene* NextScene(const EventScenes& scenes);  // the first open scene

    // Plays the main script from its first open scene on. False when the script is already being played;
    // without an open scene onEnd isn't called.
    bool Run(engine::Callback<void()> onEnd = {});
    engine::RoutineHandle RunAsRoutine();  // to wait for the main script's end, even if other code has
                                           // started it
    bool RunHelp();
    void StopHelp() { willStopHelp = runningScript.isHelpRunning; }
    bool willStopHelp = false;  // tells waiting commands of the help script to stop
    // Tutorial scripts are played one after the other. onEnd is called when the script has ended, or when
    // there is no such script.
    void EnqueueTutorial(const std::string& name, engine::Callback<void()> onEnd = {});
    bool isMainOver = false;  // the main script has come to its end; false when it pauses, or has failed
    bool isRunningOrExistQueue() const { return runningScript.isRunning || !m_tutorialQueue.empty(); }

    engine::Event<> OnEventLoopStarted, OnEventLoopEnded;  // raised for the main script and for tutorials

    // The player hurries through the main script, or stops doing so.
    void SetFastForward(bool on);
    // Whether the main script passes over scenes that the player saw before leaving it.
    bool isSkippingScenes() const { return m_sceneSkipIdx > 0; }

    // Waits in game time, or in real time while game time stands still: a popup must not hold up a script
    // that has taken the input.
    static engine::Routine Wait(float seconds);

    void ResetMain();
    void ResetTutorial();
    void ResetHelp() { Reset(help, runningScript.isHelpRunning); }
    void ResetOnChangeScene();

    // ---- Numbers that scripts keep, from 0 to 1000

    static constexpr int maxLocalVarCount = 1001;
    int GetVariable(int index) const;  // 0 for an index out of range
    void SetVariable(int index, int value);
    void ApplyOrRevertVariable(int index, int value);
    void ClearVariables();  // the change is recorded, but sets off no triggers
    void InitializeLocalVars() { m_localVariables.assign(maxLocalVarCount, 0); }

    // A trigger occurs when one of its variables changes and all of them are as they should be.
    struct VariableTrigger {
        Dictionary<int, int> variables = {};   // the value that each variable should have
        std::vector<int> triggeredTurns = {};  // counted from 1

        bool Check(const std::vector<int>& values) const;
    };
    using Trigger = std::optional<VariableTrigger>;
    // Replaces the trigger at the index. With doTrigger the new one occurs at once if its variables are as
    // they should be already.
    void SetVariableTrigger(int index, Trigger trigger, bool doTrigger);
    static VariableTrigger MakeTrigger(const std::vector<int>& trueVariables,
                                       const std::vector<int>& falseVariables);
    Trigger GetVariableTrigger(int index) const { return m_triggers.Get(index); }
    bool IsTriggered(int index) const { return GetTriggeredCount(index) > 0; }
    int GetTriggeredCount(int index) const;
    int GetTriggeredFirstTurn(int index) const;  // -1: never
    void _OccurTrigger(int index);
    void _CancelTrigger(int index);

    // ---- State that commands share

    int lastSelectionVar = -1;  // the player's latest choice
    bool hasOpened = false;     // the loading screen has gone
    int speedBefore = -1;       // the battle's speed before a script changed it; -1: unchanged
    void SetMenuOn(bool on);    // the battle's record keeps the change
    static void EndTutorial();  // gives the player the input back that a guide has taken

    // The battle's description in the script's BattleInfo.
    struct MapVariable {
        bool bFlag1 = false, bFlag2 = false;
        int nGrade = 0;
        // When a side's valor is above 0, the fall of its leader (Units id) decides the battle.
        int nEnymyValor = 0, nEnemyLeaderID = 0, nOwnValor = 0, nOwnLeaderID = 0;
        int nWeatherIndex = 0;
    };
    MapVariable mapVariable;

    // Areas at which the player should look.
    struct ImportantAreas {
        std::vector<std::vector<IntVector2>> tiles = {};  // the tiles of each area
        bool remind = false;                              // the minimap shows the areas again
    };
    ImportantAreas importantAreas;

    // The command that is under way with a unit: talk, removals and further walks wait for it. A later
    // command doesn't replace the first.
    EventCmdBase* GetOngoingCmd(const UnitData& unit) const;
    void SetOnGoingCmd(const UnitData& unit, EventCmdBase& command);
    void RemoveOngoingCmd(const UnitData& unit, const EventCmdBase& command);

    // An item that the player was given in this battle; the server is told at the battle's end.
    struct RewardItemInfo {
        int id = 0, amount = 0, saveFlag = 0, setId = 0;
    };
    std::vector<RewardItemInfo> gainedRewards;
    void DeleteGainedReward(int id, int saveFlag);  // removes the first reward that matches
    std::string SerializeGainedRewards() const;

    // A command's place below its scene: its own index first, then those of its parents upwards.
    using Addr = std::vector<std::int16_t>;
    static Addr GetAddr(const EventCmdBase& command);
    // looks in the first open scene; none when no command is there
    EventCmdBase* GetEvent(const Addr& addr) const;

    // ---- Reading a script's settings without running it

    // All commands of a class, from the top down. With a route, those of that route.
    template <class Command>
    static std::vector<Command*> Find(const EventScenes& scenes, std::optional<int> route = {}) {
        std::vector<Command*> found;
        for (const auto& scene : scenes) scene->Find(found);
        if (route) std::erase_if(found, [&](Command* each) { return each->GetRouteIndex() != route; });
        return found;
    }
    // Writes the places on which the player's units begin, or a town's defenders, into SceneDataPipe.
    static int ExtractSpawInfo(const EventScenes& scenes, int route);
    static int ExtractDefenceSpawInfo(const EventScenes& scenes, int route);
    // Tells SceneDataPipe which heroes the script forces into battle, and which it bans.
    static void ExtractForcedAndBannedUnit(const EventScenes& scenes);
    static void ExtractForcedAndBannedUnit(int battlemapID);
    static std::vector<int> ExtractForcedUnit(const EventScenes& scenes);  // Units ids
    // Units ids of heroes who join the player
    static std::vector<int> ExtractJoiningUnits(const EventScenes& scenes);
    void ExtractBattleInfo(const EventScenes& scenes);  // applies the script's BattleInfo
    // The levels of heroes whom the script forces into the deck, and of those whom it lends to the player.
    std::vector<int> GetScriptedDeckLevels() const;

private:
    engine::Routine RunMain(engine::Callback<void()> onEnd);
    engine::Routine RunTutorials();
    engine::Routine RunHelpScript();
    engine::RoutineOf<bool> Play(Script& script);
    bool WillHold() const;
    void SceneClosed(const EventScene& scene);
    engine::Routine LeaveMain();
    static void Reset(Script& script, bool& isRunning);
    static void SetRunning(bool& which, bool runs);
    void OccurTrigger(int index);

    int IndexOf(const EventScene& scene) const;
    void SaveScenarioSaveState(const EventScene& closed) const;
    void LoadScenarioSaveState();
    void HurryOrNot();

    struct QueuedTutorial {
        std::string name;
        engine::Callback<void()> onEnd;
    };
    std::vector<QueuedTutorial> m_tutorialQueue;
    bool m_playsTutorials = false;
    bool m_isFastForward = false;
    int m_sceneSkipIdx = 0;  // scenes before this one are passed over: the player has seen them
    bool m_enableSceneSave = true;
    std::vector<int> m_localVariables = std::vector<int>(maxLocalVarCount);
    Dictionary<int, Trigger> m_triggers;
    std::map<const UnitData*, engine::Ref<EventCmdBase>> m_ongoingCommands;
};
