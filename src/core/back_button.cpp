/*
 * Passes a released Escape key to one listener at a time. Buttons register while they are enabled,
 * state machines from creation to destruction; both go through helpers that do nothing while no
 * manager exists. The manager checks the key in its late update and calls the last entry of its
 * list.
 */
#include "core/back_button.h"

#include "engine/application.h"
#include "engine/objects/template_machine.h"
#include "engine/widgets/button.h"
#include "net/plugin_manager.h"

COMPONENT(BackButtonManager)
COMPONENT(BackButton)
COMPONENT(BackButtonStateMachineEvent)

namespace {

void Listen(const BackButtonManager::Listener& listener) {
    if (BackButtonManager* const keys = BackButtonManager::instance()) keys->AddBackButtonListener(listener);
}

void StopListening(const BackButtonManager::Listener& listener) {
    if (BackButtonManager* const keys = BackButtonManager::instance())
        keys->RemoveBackButtonListener(listener);
}

}  // namespace

void BackButtonManager::OnCreated() {
    object().KeepAcrossScenes();
    ms_instance = this;
}

void BackButtonManager::RemoveBackButtonListener(const Listener& listener) {
    // Takes out one entry, the oldest that is equal: a listener added twice needs two removals.
    const auto found = std::ranges::find(m_listeners, listener);
    if (found != m_listeners.end()) m_listeners.erase(found);
}

void BackButtonManager::Clear() {
    useBackButton = true;
    showLockMessage = false;
    m_listeners.clear();
}

void BackButtonManager::OnLateUpdate() {
    if (!engine::Application::instance().input().WentUp(engine::Key::Escape)) return;
    // Tested before the list, so these two flags hold back the ending banner as well.
    if (!useBackButton || showLockMessage) return;
    // Empty callbacks are dropped from the end until one can be called. It is called through a
    // copy, so it may remove itself from m_listeners while it runs.
    while (!m_listeners.empty()) {
        // a listener stays until it is removed
        if (const Listener newest = m_listeners.back()) return newest();
        m_listeners.pop_back();
    }
    if (useEndingBanner) PluginManager::ShowEndingBanner();
}

void BackButton::OnEnabled() {
    if (object().Get<engine::Button>()) Listen({this, &BackButton::Execute});
}
void BackButton::OnDisabled() { StopListening({this, &BackButton::Execute}); }

void BackButtonStateMachineEvent::OnCreated() { Listen({this, &BackButtonStateMachineEvent::OnBackButton}); }
void BackButtonStateMachineEvent::OnDestroyed() {
    StopListening({this, &BackButtonStateMachineEvent::OnBackButton});
}
void BackButtonStateMachineEvent::OnBackButton() {
    if (auto* const machine = object().Get<engine::TemplateMachine>()) machine->Send("ON BACK BUTTON");
}
