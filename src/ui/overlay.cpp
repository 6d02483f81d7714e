/*
 * Keeps one overlay alive across scenes and draws on it the screen fade, the bars beside the
 * design area, the pause screen and a memory readout. Fade only stores a target, and OnUpdate
 * moves the alpha there frame by frame. The loader's events and changes of the screen size decide
 * when the bars are worked out again. Notices are created on the overlay's UI root and handed to
 * the caller.
 */
#include "ui/overlay.h"

#include "battle/popup_game_pause.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/memory_manager.h"
#include "core/rounding.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_maps.h"
#include "engine/application.h"
#include "engine/drawing/tint.h"
#include "engine/files/settings.h"
#include "engine/widgets/ui_root.h"
#include "net/plugin_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(Overlay)

static const bool closesWithTheScene = Steps<SceneStep>::Fill(SceneStep::closeGamePause, [] {
    // The step can run when there is no overlay yet.
    if (Overlay* const overlay = Overlay::instance()) overlay->CloseGamePause();
});

void Overlay::Describe(engine::ComponentClass& type) {
    type.Field("screenFade", &Overlay::m_screenFade);
    type.Field("screenDeco", &Overlay::m_screenDeco);
    type.Field("gamePause", &Overlay::m_gamePause);
    type.Field("heapLabel", &Overlay::m_heapLabel);
}

void Overlay::OnCreated() {
    object().top()->KeepAcrossScenes();
    ms_instance = this;
    // Brings the fade object in line with the starting alpha before the first update.
    ShowFade();
    if (m_heapLabel) {
        const bool isWanted = engine::Application::instance().settings().Flag("SHOW_MEMORY");
        m_heapLabel->object().SetActive(isWanted);
        // The routine uses the label without checking it, so it may start only inside this branch.
        if (isWanted) StartRoutine(ShowHeapMemory());
    }
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    loader.OnTransitionStart.Add({this, &Overlay::OnLoadingStart});
    loader.OnTransitionEnded.Add({this, &Overlay::OnLoadingEnd});
}

// ---- The fade

void Overlay::Fade(float endAlpha, float duration, std::optional<engine::Color> color,
                   std::optional<float> startAlpha) {
    m_color = color.value_or(m_color);
    // A duration of 0 or less jumps to the end at once. Otherwise an omitted start continues from
    // the present alpha, so a fade that interrupts another doesn't jump.
    m_alpha = duration <= 0 ? endAlpha : startAlpha.value_or(m_alpha);
    m_endAlpha = endAlpha;
    m_left = duration;
    ShowFade();
}

// Returns at once if no fade is running. A fade that begins during the wait is waited for as well.
engine::Routine Overlay::WaitFadeFinish() {
    while (m_left > 0) co_await engine::NextFrame();
}

// The fade runs without a tween: scripts that stop all tweens must not leave the screen dark.
void Overlay::OnUpdate() {
    const engine::Vec2 screen = engine::Graphics::Current().size();
    const bool isChanged = std::exchange(m_screen, screen) != screen;
    // The bars depend on the shape of the view, so a new screen size means working them out again,
    // but only while they are in use.
    if (isChanged && m_screenDeco && m_screenDeco->IsActive()) ScreenDecoChangeStatus(true);
    if (m_left <= 0) return;
    // Unscaled time lets the fade go on while the game's time is stopped. The minimum makes the
    // last step end at exactly 0 left.
    const float step = std::min(engine::Application::instance().time().unscaledDelta, m_left);
    // Moves by the share of the remaining time, which gives an even fade. From 0 to 1 in one
    // second, a step of 0.25 gives 0.25, and the next adds 0.75 * 0.25 / 0.75 and gives 0.5.
    m_alpha += (m_endAlpha - m_alpha) * step / m_left;
    m_left -= step;
    ShowFade();
}

void Overlay::ShowFade() {
    if (!m_screenFade) return;
    // A fade that starts at alpha 0 needs the object active already; it is switched off once the
    // alpha is 0 and no time is left.
    m_screenFade->SetActive(m_alpha > 0 || m_left > 0);
    engine::SetColor(*m_screenFade, m_color.WithAlpha(m_alpha), true);
}

// ---- Bars, pause screen and notices

void Overlay::ScreenDecoChangeStatus(bool active) {
    if (!m_screenDeco) return;
    m_screenDeco->SetActive(active);
    const auto* const root = object().top()->GetInChildren<engine::UIRoot>(true);
    if (!root) return;
    const engine::Rect view = root->View();
    const auto show = [&](std::initializer_list<const char*> bars, float more) {
        // With a design width of 1280 and a view of 1560, 280 are left over and the side bars
        // show. A difference of up to 1 is ignored as rounding.
        for (const char* const bar : bars) Util::SetObjectVisible(m_screenDeco->Find(bar), more > 1);
    };
    show({"Left", "Right"}, view.width - root->designSize.x);
    show({"Top", "Bottom"}, view.height - root->designSize.y);
}

void Overlay::OnLoadingEnd() {
    using namespace LoadedSceneCheckUtil;
    ScreenDecoChangeStatus(!isBattleMap() && !isRecon() && !isGuildWarBattleMap());
}

void Overlay::ShowGamePause() {
    const int mode = ToInt(TheBattle().battleMode());
    const GameModeRule* const rule = Rows<GameModeRule>()[mode];
    // A mode without a rule is treated like one that can't be paused.
    if (!rule || !rule->canPause) return PluginManager::ShowEndingBanner();
    if (m_gamePause && !m_gamePause->object().IsActive()) m_gamePause->Show();
}

void Overlay::CloseGamePause() {
    if (m_gamePause && m_gamePause->object().IsActive()) m_gamePause->Close();
}

engine::Routine Overlay::ShowHeapMemory() {
    while (true) {
        m_heapLabel->SetContext({"Used Heap Size : {0} MB", TruncToInt(MemoryUse::Now().heapUsed)});
        // Real seconds keep the readout going while the game's time is stopped.
        co_await engine::RealSeconds(1);
    }
}

static PanelPopupCenterText* InstantiateNotice(const engine::Object* original) {
    engine::Object* const object = Util::InstantiateOnOverlayUiRoot(original);
    // The result is null if the object couldn't be created, and the three methods below pass that
    // on to their callers.
    return object ? object->GetOrAdd<PanelPopupCenterText>() : nullptr;
}
PanelPopupCenterText* Overlay::InstantiateCenterPopupText() {
    return InstantiateNotice(PrefabsLib::overlayCenterPopupText());
}
PanelPopupCenterText* Overlay::InstantiateCenterMiddleAutoPopupText() {
    return InstantiateNotice(PrefabsLib::overlayCenterMiddleAutoPopupText());
}
PanelPopupCenterText* Overlay::InstantiateCenterPopupTextNoInput() {
    return InstantiateNotice(PrefabsLib::overlayCenterPopupTextNoInput());
}
