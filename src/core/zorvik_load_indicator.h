// Changes scenes: locks input, fades to black, shows the loading screen while the new scene loads behind it,
// and fades that in.
//
//     ZorvikLoadIndicator::instance().LoadScene("WorldMap");
#pragma once

#include "core/looks/custom_loadings.h"
#include "core/singleton.h"
#include "core/steps.h"
#include "engine/device/sound.h"
#include "engine/objects/callback.h"

class LoadingUI;

// The steps of a change of scene, in order; features register code for them.
enum class SceneStep {
    // The old scene is still seen. ActiveSceneName tells where it goes.
    resetBattleClock,
    leaveClassicMode,  // unless the change leads on in the story, or into a battle of the arena
    leaveInstanceRun,  // unless the change leads to the run's next battle, or back
    leaveCompetition,  // unless the change leads to a match
    loadCommonTriggers,
    initBattleResult,
    resetEventScenario,
    // Steps while the screen is black.
    clearTutorialMarks,
    closeGamePause,
    // The old scene has gone, unless no loading screen was wanted.
    leaveArena,    // unless the change leads to one of its battles, or back
    forgetBattle,  // unless a match begins, which knows its battle already
    // The new scene stands, behind the loading screen. The next steps may take some frames.
    loadInterface,
    preload,
    // The new scene is about to be shown.
    collectTutorialMarks,
    count
};

class ZorvikLoadIndicator : public Singleton<ZorvikLoadIndicator> {
public:
    // Does nothing while a scene is on its way. Without autoDestroy the new scene says itself when it is
    // ready to be shown, with DestroyLoadingUI.
    void LoadScene(std::string_view sceneName, bool autoDestroy = true, bool showLoadingScene = true);
    bool isLoading() const { return m_isLoading; }
    bool isSceneShown() const { return !m_isLoading || m_isRevealing; }  // also while it is still fading in
    // Calls back when the new scene begins to show, at once when it already does.
    void DestroyLoadingUI(engine::Callback<void()> callback = {});
    // Runs a routine that ends when the player sets out for another scene. A search for an opponent is one:
    // its answer would lead the player away from there.
    void StartInScene(engine::Routine routine);

    engine::Event<> OnTransitionStart, OnTransitionEnded;
    engine::Event<> OnceTransitionEnded;  // of this one change only

    static inline std::string ActiveSceneName;  // where the latest change went

    // Takes up the custom loading pictures that the server announces.
    void Deserialize(const JsonObject& packet) { m_customLoadings.Read(packet); }

    void OnDestroyed() override;

private:
    engine::Routine ChangeScene(std::string target);
    engine::Routine Leave(std::string target);
    engine::Routine Enter(std::string target);
    engine::Routine Reveal();
    void Finish();

    engine::Routine ShowLoadingScreen(std::string target);
    engine::Routine FillGauge(SceneStep step, float from, float to);
    engine::Routine Fade(bool toBlack, float duration);

    bool m_isLoading = false;
    bool m_isRevealing = false;
    bool m_autoDestroy = true;
    bool m_showLoadingScene = true;
    CustomLoadings m_customLoadings;
    std::vector<engine::RoutineHandle> m_ofScene;  // what StartInScene has started
    engine::Ref<engine::Object> m_loadingBlock;    // keeps fingers off while scenes change
    engine::Ref<engine::Object> m_loadingHierarchy;
    engine::Ref<LoadingUI> m_screen;
    engine::Ref<engine::AudioSource> m_musicBefore;
};
