// Commands that change the screen, and the input of players in a tutorial.

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/resource_manager.h"
#include "core/texts/localized_text.h"
#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/tint.h"
#include "engine/files/files.h"
#include "engine/objects/tween.h"
#include "engine/widgets/label.h"
#include "net/attribution_tracking.h"
#include "net/plugin_manager.h"
#include "script/event_scenario.h"
#include "script/show/movie_player.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace {

// Carries out script commands that change what the player sees or can touch, and passes some
// progress on to statistics. Commands with Do are finished when it returns, while those with Run
// are coroutines that can hold the script for a frame, for a fade or until an effect has gone.
// Widgets are looked up by path when a command runs, so no pointer to them is kept between
// commands. Lasting state sits in runningScript, in MoviePlayer and in one colour layer, which a
// fade out creates or reuses and a fade in removes.
engine::Color ColourOf(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a) {
    // The cast comes before the division, as whole numbers would give 0 for everything below 255.
    // So 255 becomes 1, and 128 about 0.5.
    const auto part = [](std::uint8_t value) { return static_cast<float>(value) / 255; };
    return {part(r), part(g), part(b), part(a)};
}

// ---- Tutorials

struct EventCmd430 final : EventCmdBase {
    COMMAND(EventCmd430, 430, "IsTutorial")
    void Do() override {
        runningScript.isTutorial = true;
        Util::UseInputOnTutorial(false);
    }
};
struct EventCmd433 final : EventCmdBase {
    COMMAND(EventCmd433, 433, "TutorialEnd")
    void Do() override { EventScenario::EndTutorial(); }
};

// Whether the battle has this control status.
struct EventCmd434 final : EventCondition {
    COMMAND(EventCmd434, 434, "CheckControlFlowStatus")
    ControlStatus status = {};
    // The status is written as a name, so it is read here and is absent from the COMMAND list.
    void ImportXmlData(const ScriptElement& script) override {
        std::string name;
        script.Read("Status", name);
        // Upper case lets scripts write the name in any case, provided that the enum's own names
        // are in capitals.
        const auto read = ParseEnum<ControlStatus>(text::ToUpper(name));
        // An unknown name stops the import, instead of leaving a default status that the condition
        // would silently compare with.
        if (!read) throw std::invalid_argument("no status of battles: " + name);
        status = *read;
    }
    bool Holds() override { return runningBattle.controlStatus == status; }
};
struct EventCmd435 final : EventCmdBase {
    COMMAND(EventCmd435, 435, "SetUIComponentStatus", status)
    std::string status;
    void Do() override {
        // Stored before the buttons are updated, since that call is given no status.
        runningScript.uiCompStatus = status;
        UIComponents::instance().UpdateButtonStates();
    }
};

// ---- Screens, by their paths below the root of all widgets

struct EventCmd818 final : EventCmdBase {
    COMMAND(EventCmd818, 818, "GameObjectActivation", gameObjectActivation)
    struct GameObjectActivationInfo {
        std::string path;
        // An entry that leaves this at its default hides the object.
        bool enable = false;
        PARAMETERS(path, enable)
    };
    std::vector<GameObjectActivationInfo> gameObjectActivation;
    engine::Routine Run() override {
        // In hard mode nothing is shown or hidden, and the command ends without waiting for a
        // frame.
        if (TheBattle().isScenarioHardMode()) co_return;
        // Entries are applied in order, so the last one for a path decides. Paths that lead to
        // nothing are passed over.
        for (const GameObjectActivationInfo& info : gameObjectActivation)
            if (engine::Object* const object = Util::GetUIObjectOnRoot(info.path)) Show(*object, info.enable);
        co_await engine::NextFrame();
    }
    // The battle brings its buttons back whenever it can, so a hidden one also loses its widgets and touch
    // areas.
    static void Show(engine::Object& object, bool show) {
        // Every widget and touch area found gets the same value, whatever it had before. Showing
        // an object therefore also enables parts that were disabled for another reason.
        object.SetActive(show);
        for (auto* const widget : object.GetAllInChildren<engine::Widget>(true)) widget->SetEnabled(show);
        for (auto* const area : object.GetAllInChildren<engine::BoxCollider>(true)) area->SetEnabled(show);
    }
};

struct EventCmd820 final : EventCmdBase {
    COMMAND(EventCmd820, 820, "ControlPopup", path, popupAction)
    std::string path;
    // Other numbers do nothing to the popup, though the command still waits for the next frame.
    int popupAction = 1;  // 0: it opens, 1: it closes
    engine::Routine Run() override {
        engine::Object* const object = Util::GetUIObjectOnRoot(path);
        if (!object) co_return;
        // An object with both components is treated as a panel. With neither, only the frame
        // passes.
        if (auto* const panel = object->Get<PanelSelfRegister2UIComponentsBehaviour>())
            Control(*panel);
        else if (auto* const popup = object->Get<ZorvikUIModalPopup>())
            Control(*popup);
        co_await engine::NextFrame();
    }

private:
    // A template, because the two kinds of screen are handled alike through ShowPanel and
    // ClosePanel.
    void Control(auto& screen) const {
        if (popupAction == 0) screen.ShowPanel();
        if (popupAction == 1) screen.ClosePanel();
    }
};

struct EventCmd821 final : EventCmdBase {
    COMMAND(EventCmd821, 821, "TutorialUIRefresh")
    engine::Routine Run() override {
        TutorialUIController::RefreshUI();
        co_await engine::NextFrame();
    }
};

struct EventCmd830 final : EventCmdBase {
    COMMAND(EventCmd830, 830, "ChangeLabel", labelChangeInfo)
    struct LabelChangeInfo {
        std::string path, text;
        PARAMETERS(path, text)
    };
    std::vector<LabelChangeInfo> labelChangeInfo;
    engine::Routine Run() override {
        for (const LabelChangeInfo& info : labelChangeInfo) {
            engine::Object* const object = Util::GetUIObjectOnRoot(info.path);
            // The text of an entry is handed over as the label's key, not as the words to show.
            // Objects without a UILabelLocalized stay as they are.
            if (UILabelLocalized* const label = object ? object->Get<UILabelLocalized>() : nullptr)
                label->SetKey(info.text);
        }
        co_await engine::NextFrame();
    }
};

struct EventCmd831 final : EventCmdBase {
    COMMAND(EventCmd831, 831, "ChangeLabelColor", labelColorChangeInfo)
    struct LabelColorChangeInfo {
        std::string path;
        // Parts from 0 to 255. Alpha also starts at 0, so a colour that doesn't set it makes the
        // label transparent.
        std::uint8_t r = 0, g = 0, b = 0, a = 0;
        PARAMETERS(path, r, g, b, a)
    };
    std::vector<LabelColorChangeInfo> labelColorChangeInfo;
    engine::Routine Run() override {
        for (const LabelColorChangeInfo& info : labelColorChangeInfo)
            Util::SetLabelColor(Util::GetUIObjectOnRoot(info.path), ColourOf(info.r, info.g, info.b, info.a));
        co_await engine::NextFrame();
    }
};

// Shows an effect on something on the screen, waits for its end, and then shows the message.
struct EventCmd822 final : EventCmdBase {
    COMMAND(EventCmd822, 822, "TutorialUIUnlockEffect", path, prefab, message)
    std::string path, prefab, message;
    engine::Routine Run() override {
        // If the path leads nowhere there is no effect, the wait below ends at once and the
        // message still appears.
        engine::Object* const place = Util::GetUIObjectOnRoot(path);
        const engine::Ref<engine::Object> effect =
            place ? Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/" + prefab), place) : nullptr;
        // The reference turns empty when the effect's object is destroyed. The prefab has to end
        // by itself, since one that stays would hold the script here.
        co_await engine::Until([effect] { return !effect; });
        if (!message.empty()) PanelPopupCenterText::Show(message, 1.6f);
    }
};

struct EventCmd833 final : EventCmdBase {
    COMMAND(EventCmd833, 833, "MainCameraReset")
    void Do() override {
        engine::Camera* const camera =
            LoadedSceneCheckUtil::isScenarioMap() ? engine::Camera::Main() : nullptr;
        // Only x and y return to zero. The camera keeps its z, and with it its distance from the
        // map.
        if (camera) camera->object().SetLocalPosition({0, 0, camera->object().localPosition().z});
    }
};

// ---- The progress of new players, for statistics

struct EventCmd997 final : EventCmdBase {
    COMMAND(EventCmd997, 997, "SendAttributionEvent", eventTokenToAndroid)
    std::string eventTokenToAndroid;  // as the Korean service knows the event
    void Do() override { AttributionTracking::EventLocalization(eventTokenToAndroid); }
};
struct EventCmd998 final : EventCmdBase {
    COMMAND(EventCmd998, 998, "SendFunnelEvent", funnelGroup, funnelIdx)
    int funnelGroup = 0, funnelIdx = 0;
    void Do() override { PluginManager::SendFunnelEvent(funnelGroup, funnelIdx); }
};

// ---- Films

// Names the film that MoviePlayer shows after this lesson.
struct EventCmd826 final : EventCmdBase {
    COMMAND(EventCmd826, 826, "PlayMovie", movieName)
    std::string movieName;  // of a file in "Movies"
    // The film is named before anything can fail, so MoviePlayer knows it even if no file gets
    // written. The file is made only once: later runs find it and load nothing. A film that can't
    // be loaded is passed over silently, one that can't be written leaves a warning, and the
    // script goes on in both cases.
    void Do() override {
        const engine::Files& files = engine::Application::instance().files();
        const std::string file = MoviePlayer::FileOf(movieName);
        MoviePlayer::SetNext(movieName);
        if (files.Exists(file)) return;
        const auto film = ResourceManager::instance().LoadResource<std::string>("Movies/" + movieName);
        if (film && !files.Write(file, *film)) engine::LogWarning("no room for the film " + movieName);
    }
};

// ---- A colour over the picture, which stays until a script takes it away

engine::Ref<engine::Object> colourLayer;

// Turns the scripts' tenths into seconds: 15 gives 1.5. While the script is fast-forwarded the
// result is 0, which both fades take as a change without animation.
float FadeTime(int tenths) {
    return runningScript.isFastForwardProcess ? 0 : static_cast<float>(tenths) * 0.1f;
}

struct EventCmd823 final : EventCmdBase {
    COMMAND(EventCmd823, 823, "FadeOut", r, g, b, toAlpha, seconds, wait)
    std::uint8_t r = 0, g = 0, b = 0, toAlpha = 0;
    int seconds = 0;  // tenths of a second
    bool wait = false;
    engine::Routine Run() override {
        // A layer that is still there is used again, so repeated fades change its colour instead
        // of stacking layers.
        if (!colourLayer) colourLayer = Util::InstantiateOnUIRoot(PrefabsLib::dialogBlackBg());
        if (!colourLayer) co_return;
        const engine::Color colour = ColourOf(r, g, b, toAlpha);
        const float duration = FadeTime(seconds);
        // An earlier fade may still be running on a reused layer and would go on changing the
        // colour set below.
        engine::Tween::Stop(*colourLayer);
        // A fade starts from the same colour at alpha 0, even if the layer was already opaque.
        // Without a duration the final colour is set at once.
        engine::SetColor(*colourLayer, duration > 0 ? colour.WithAlpha(0) : colour, true);
        if (duration > 0) engine::Tween::ColorTo(*colourLayer, colour, {.time = duration});
        // Without wait the script goes on while the colour is still changing.
        if (wait) co_await EventScenario::Wait(duration);
    }
};
struct EventCmd824 final : EventCmdBase {
    COMMAND(EventCmd824, 824, "FadeIn", seconds, wait)
    int seconds = 0;  // tenths of a second
    bool wait = false;
    engine::Routine Run() override {
        // The shared reference is emptied before the wait, so a fade out that starts meanwhile
        // makes its own layer and doesn't lose it below. A second fade in finds nothing and ends.
        const engine::Ref<engine::Object> layer = std::exchange(colourLayer, nullptr);
        if (!layer) co_return;
        // The layer fades only if the script waits for it. With 10 tenths and wait it takes one
        // second, and without wait it disappears at once.
        if (const float duration = FadeTime(seconds); wait && duration > 0) {
            engine::Tween::AlphaTo(*layer, 0, {.time = duration, .easeType = engine::EaseType::linear});
            co_await EventScenario::Wait(duration);
        }
        // Tested again, because the layer may have been destroyed during the wait.
        if (layer) layer->Destroy();
    }
};

// ---- Commands without effect, which scripts may hold

template <int number>
struct Inert final : EventCmdBase {
    // The number comes from the template argument, so one definition serves all these commands.
    int id() const override { return number; }
    std::string ToString() const override { return std::to_string(number); }
    bool CanBeDisabled() const override { return number != 816 && number != 817; }
    // Initialising this member registers the number. In a template that happens only if the member
    // is used or the class is explicitly instantiated.
    static inline const int ms_id = Register<Inert>(number);
};
// Each of these lines creates the class for one number, and so its registration. A further command
// without effect needs its own line here.
template struct Inert<801>;  // numbers of the player's
template struct Inert<802>;  // levels of heroes
template struct Inert<808>;  // stats of heroes
template struct Inert<809>;
template struct Inert<810>;  // units that can't move
template struct Inert<813>;
template struct Inert<814>;
template struct Inert<816>;  // rewards
template struct Inert<817>;  // buttons

}  // namespace
