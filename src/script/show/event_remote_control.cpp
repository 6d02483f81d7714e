/*
 * Shows two switches over a running story, one to hurry through it and one to let it go on by
 * itself, and lets the player fold them away behind a single button. The truth lies in
 * runningScript and in the device's preferences; the buttons are only set from there by Update.
 * Script events, a new UI state and the fold buttons lead to that one method. A separate guard
 * object hides the whole control from its construction to its destruction.
 */
#include "script/show/event_remote_control.h"

#include "core/battle/running_script.h"
#include "core/scene_util.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "modes/instances/instance_run.h"
#include "script/event_scenario.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/toggle_button_ui.h"

COMPONENT(EventRemoteControl)

static constexpr const char* foldedKey = "SHOW_REMOTE_CONTROLLER";

void EventRemoteControl::OnCreated() {
    EventScenario& script = EventScenario::instance();
    const engine::Callback<void()> update{this, &EventRemoteControl::Update};
    script.OnEventLoopStarted.Add(update);
    script.OnEventLoopEnded.Add(update);
    UIComponents::instance().OnUIStateChanged.Add(update);
    runningScript.OnSkip.Add({this, [this](bool) { Update(); }});

    // While the game plays one battle after the other, the switches can't be changed.
    Switch("SkipThrough").OnClickHandler = {this, [this, &script](bool isOn) {
                                                // The tap is refused by setting the switches back to
                                                // the flags that really hold.
                                                if (InstanceRun::IsOn()) return Update();
                                                script.SetFastForward(isOn);
                                            }};
    Switch("AutoPass").OnClickHandler = {this, [this](bool isOn) {
                                             if (InstanceRun::IsOn()) return Update();
                                             // Stored on the device and also set for the story
                                             // that is running now. The other switch changes the
                                             // script without storing anything here.
                                             engine::Stored().SetInt("event/isAutoProcess", isOn ? 1 : 0);
                                             runningScript.isAutoProcess = isOn;
                                         }};
    Util::SetButtonClick(object().Find("Menu/BtnClose"), {this, [this] { Fold(true); }});
    Util::SetButtonClick(object().Find("BtnOpen"), {this, [this] { Fold(false); }});
    Update();
}

ToggleButtonUI& EventRemoteControl::Switch(const char* name) const {
    return *Util::GetSpecificComponent<ToggleButtonUI>(object().Find("Menu"), name);
}

void EventRemoteControl::Fold(bool isFolded) {
    // The setting has to be stored first, because Update reads it back from there.
    engine::Stored().SetInt(foldedKey, isFolded ? 1 : 0);
    Update();
}

WithoutRemoteControl::WithoutRemoteControl() {
    if (auto* const control = engine::Stage::Current().FindComponent<EventRemoteControl>())
        m_control = &control->object();
    // The object as a whole is switched off. Update only touches its two children, so a script
    // event in the meantime doesn't bring the buttons back.
    if (m_control) m_control->SetActive(false);
}
WithoutRemoteControl::~WithoutRemoteControl() {
    if (m_control) m_control->SetActive(true);
}

void EventRemoteControl::Update() {
    using enum UIComponents::UIStateByCF;
    const auto state = UIComponents::instance().lastUIState();
    const bool isTold = (runningScript.isRunningMain || runningScript.isTutorialRunning) &&
                        state != ArenaDeckSetting && state != ShowVictoryPanel;
    // With nothing stored yet the menu counts as open. While a story is told, either the menu or
    // the open button shows; at other times neither does.
    const bool isFolded = engine::Stored().GetInt(foldedKey, 0) == 1;
    Util::SetObjectVisible(object().Find("Menu"), isTold && !isFolded);
    Util::SetObjectVisible(object().Find("BtnOpen"), isTold && isFolded);
    Switch("SkipThrough").SetIsOn(runningScript.isFastForwardProcess);
    Switch("AutoPass").SetIsOn(runningScript.isAutoProcess);
}
