/*
 * Runs a change of scene as one chain of coroutines: LoadScene starts ChangeScene, which awaits
 * Leave, Enter and Reveal in turn and closes with Finish. m_isLoading spans the chain and turns
 * away a second request; m_isRevealing marks its last stretch, in which the new scene already
 * counts as shown. Between Enter and Reveal the chain waits for m_autoDestroy, which LoadScene
 * sets from its caller's wish or DestroyLoadingUI sets later.
 */
#include "core/zorvik_load_indicator.h"

#include <malloc.h>

#include "core/back_button.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/game_input.h"
#include "core/guarded.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/bgm_player.h"
#include "core/looks/image_downloader.h"
#include "core/looks/pictures_ahead.h"
#include "core/looks/prefabs_lib.h"
#include "core/memory_manager.h"
#include "core/pool.h"
#include "core/resource_manager.h"
#include "engine/application.h"
#include "engine/objects/tween.h"
#include "ui/input_state.h"
#include "ui/loading_ui.h"
#include "ui/overlay.h"

using namespace engine;

namespace {

void FreeResources() {
    if (!ResourceManager::HasInstance()) return;
    ResourceManager::instance().UnloadAllResources();
    if (MemoryManager* const memory = MemoryManager::instance()) memory->Reset();
}

void PauseMemoryManager(bool pause) {
    if (MemoryManager* const memory = MemoryManager::instance()) memory->pause = pause;
}

// The player gets to the new scene even when a part of the change fails.
RoutineOf<bool> TryPart(Routine part) { return Guarded("change of scene", std::move(part)); }

}  // namespace

void ZorvikLoadIndicator::LoadScene(std::string_view sceneName, bool autoDestroy, bool showLoadingScene) {
    if (m_isLoading) return;
    m_isLoading = true;
    m_isRevealing = false;
    m_autoDestroy = autoDestroy;
    m_showLoadingScene = showLoadingScene;
    OnceTransitionEnded.Clear();
    // The list is emptied before the first Stop, so code that a stopped routine triggers can't
    // change the list being walked.
    for (RoutineHandle& routine : std::exchange(m_ofScene, {})) routine.Stop();
    if (BackButtonManager* const keys = BackButtonManager::instance()) keys->Clear();
    // The coroutine outlives this call, so it gets its own string instead of the caller's view.
    StartRoutine(ChangeScene(std::string(sceneName)));
}

// During a change the callback waits in OnceTransitionEnded until Reveal raises it. A call that
// comes before Enter is done isn't lost: the flag stays set, and ChangeScene then passes its wait
// at once.
void ZorvikLoadIndicator::DestroyLoadingUI(Callback<void()> callback) {
    if (!m_isLoading || m_isRevealing) return callback();
    m_autoDestroy = true;
    OnceTransitionEnded.Add(std::move(callback));
}

void ZorvikLoadIndicator::StartInScene(Routine routine) {
    // A routine handed over while no scene is shown is dropped, not kept for later.
    if (!isSceneShown()) return;
    // Ended routines are swept out here, so the list doesn't grow with each start.
    std::erase_if(m_ofScene, [](const RoutineHandle& each) { return !each.IsRunning(); });
    m_ofScene.push_back(StartRoutine(std::move(routine)));
}

Routine ZorvikLoadIndicator::ChangeScene(std::string target) {
    co_await TryPart(Leave(target));
    // A scene that failed to load may never call DestroyLoadingUI, and the wait below would not
    // end.
    if (!co_await TryPart(Enter(target))) m_autoDestroy = true;
    co_await Until([this] { return m_autoDestroy; });
    co_await TryPart(Reveal());
    Finish();
}

Routine ZorvikLoadIndicator::Fade(bool toBlack, float duration) {
    Overlay* const overlay = Overlay::instance();
    if (!overlay) co_return;
    if (toBlack) {
        overlay->FadeOut(duration);
    } else {
        overlay->FadeIn(duration);
    }
    co_await overlay->WaitFadeFinish();
}

Routine ZorvikLoadIndicator::Leave(std::string target) {
    Util::AddInputQueue(Util::InputPriority::LoadingProcess, false);
    // Set before the steps run, since their code reads it to learn where the change leads.
    ActiveSceneName = target;
    Steps<SceneStep>::Run(SceneStep::resetBattleClock, SceneStep::resetEventScenario);
    if (const Object* const block = PrefabsLib::loadingBlock()) {
        m_loadingBlock = Stage::Current().Instantiate(*block);
        m_loadingBlock->KeepAcrossScenes();
    }
    // Noted before the loading scene takes the place of the old one; Enter and Reveal need it as
    // the start of the way.
    LoadedSceneCheckUtil::lastLoadedScene = LoadedSceneCheckUtil::currentScene();
    co_await Fade(true, 0.2f);

    OnTransitionStart.Raise();
    Tween::Stop();
    Steps<SceneStep>::Run(SceneStep::clearTutorialMarks, SceneStep::closeGamePause);
    Wendrake::PoolMgr::Clear();
    PauseMemoryManager(true);
    if (m_showLoadingScene) co_await ShowLoadingScreen(target);
}

Routine ZorvikLoadIndicator::ShowLoadingScreen(std::string target) {
    const auto scene = Application::instance().LoadScene(ClientConst::loadingSceneName);
    co_await Until([scene] { return scene->isDone; });
    m_loadingHierarchy = Stage::Current().Find("LoadingHierarchy");
    if (m_loadingHierarchy) {
        m_loadingHierarchy->KeepAcrossScenes();
        m_screen = m_loadingHierarchy->GetInChildren<LoadingUI>();
    }
    if (m_screen) {
        m_screen->SetLoadingDescString("다음 씬을 로딩 중입니다.");
        m_screen->SetLoadingProgressActive(true);
        m_screen->SetLoadingPercentage(0, true);
        using Type = CustomLoadings::LoadingType;
        Type type = Type::None;
        if (target == "WorldMap") {
            // Above 74 gives Event, 50 to 74 Product, the rest None: a draw of 60 gives Product.
            // Other targets keep None.
            const int draw = RandomGenerater::Next(0, 100, false);
            type = draw > 74 ? Type::Event : draw > 49 ? Type::Product : Type::None;
        }
        if (type == Type::None) m_customLoadings.CheckUndownloaded();
        m_screen->SetUI(LoadedSceneCheckUtil::lastLoadedScene, target,
                        m_customLoadings.GetRandomLoadingCachedPath(type));
    }
    co_await Fade(false, 0);
    co_await NextFrame();
}

Routine ZorvikLoadIndicator::Enter(std::string target) {
    FreeResources();
    Wendrake::GameInput::ClearAll();
    Steps<SceneStep>::Run(SceneStep::leaveArena, SceneStep::forgetBattle);
    // A battle that the player comes back into is replayed first, and fills the rest of the gauge itself.
    const bool isReplayed = TheBattle().isMultiplayMode() &&
                            (runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching);
    // Scales the marks of the gauge. With a share of 0.5 the scene would fill it to 0.35, the
    // interface to 0.425 and preloading to 0.5.
    const float share = isReplayed ? ClientConst::SceneLoadingPerOnContinue : 1;
    m_musicBefore = BGMPlayer::instance().playingBgm();

    PicturesAhead::Load(LoadedSceneCheckUtil::lastLoadedScene, target);
    co_await While([] { return Textures::Current().IsLoadingAhead(); });
    const auto scene = Application::instance().LoadScene(target);
    while (!scene->isDone) {
        if (m_screen) m_screen->SetLoadingPercentage(scene->progress * 0.7f * share, true);
        co_await NextFrame();
    }
    if (scene->isMissing) m_autoDestroy = true;  // nobody is there to say when it is ready
    co_await NextFrame();
    co_await FillGauge(SceneStep::loadInterface, 0.7f * share, 0.85f * share);
    co_await FillGauge(SceneStep::preload, 0.85f * share, share);
    if (m_screen) {
        m_screen->SetLoadingPercentage(share, false);
        if (isReplayed && runningMatch.isContinuedBattle)
            m_screen->SetLoadingDescString("재출진 중입니다...");
    }
    co_await Until([this] { return !m_screen || m_screen->IsFull(); });
}

// Repeats a step once a frame until nothing of it is left. With a total of 4 and 1 left, a way
// from 0.7 to 0.85 stands at 0.8125. A total of 0 skips the loop, and with it the division.
Routine ZorvikLoadIndicator::FillGauge(SceneStep step, float from, float to) {
    const int total = Steps<SceneStep>::Run(step);
    for (int left = total; left > 0; left = Steps<SceneStep>::Run(step)) {
        const float done = static_cast<float>(total - left) / static_cast<float>(total);
        if (m_screen) m_screen->SetLoadingPercentage(Lerp(from, to, done), false);
        co_await NextFrame();
    }
}

Routine ZorvikLoadIndicator::Reveal() {
    // Without a loading screen the black from Leave still covers everything, so no second fade is
    // needed.
    if (m_showLoadingScene) {
        // Music of the new scene plays on; that of the old one stops.
        if (BGMPlayer::instance().playingBgm() == m_musicBefore) BGMPlayer::instance().Stop();
        co_await Fade(true, 0.5f);
    }
    // Comes before the events, so that a listener can already use StartInScene, and
    // DestroyLoadingUI calls back at once.
    m_isRevealing = true;
    std::exchange(OnceTransitionEnded, {}).Raise();
    OnTransitionEnded.Raise();
    Steps<SceneStep>::Run(SceneStep::collectTutorialMarks);
    if (m_loadingHierarchy) m_loadingHierarchy->Destroy();
    co_await NextFrame();
    PicturesAhead::Note(LoadedSceneCheckUtil::lastLoadedScene, ActiveSceneName);
    Textures::Current().ReleaseUnused();  // templates stay: the scene has loaded some ahead
    Textures::Current().ReleaseUnshown();
    malloc_trim(0);  // loading takes far more memory than what stays
    PauseMemoryManager(false);
    co_await Fade(false, 1);
}

// Undoes what Leave has set up for the time of the change: the loading block and the entry in the
// input queue.
void ZorvikLoadIndicator::Finish() {
    m_isLoading = false;
    if (BackButtonManager* const keys = BackButtonManager::instance()) keys->showLockMessage = false;
    if (m_loadingBlock) m_loadingBlock->Destroy();
    Util::RemoveInputQueue(Util::InputPriority::LoadingProcess);
    if (ImageDownloader::HasInstance()) ImageDownloader::instance().Clear();
}

// A restart can destroy the indicator in the middle of a change of scenes.
void ZorvikLoadIndicator::OnDestroyed() {
    // The block is kept across scenes and would otherwise outlast the indicator.
    if (m_isLoading) Finish();
}
