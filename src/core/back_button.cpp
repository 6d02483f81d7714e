#include "core/back_button.h"

#include "engine/application.h"
#include "net/plugin_manager.h"

COMPONENT(BackButtonManager)
COMPONENT(BackButton)

void BackButtonManager::OnCreated() {
    object().KeepAcrossScenes();
    ms_instance = this;
}

void BackButtonManager::RemoveBackButtonListener(const Listener& listener) {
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
    if (!useBackButton || showLockMessage) return;
    while (!m_listeners.empty()) {
        if (const Listener newest = m_listeners.back()) return newest();  // stays until it is removed
        m_listeners.pop_back();
    }
    if (useEndingBanner) PluginManager::ShowEndingBanner();
}

void BackButton::OnEnabled() {
    if (BackButtonManager* const keys = BackButtonManager::instance())
        keys->AddBackButtonListener({this, &BackButton::Execute});
}

void BackButton::OnDisabled() {
    if (BackButtonManager* const keys = BackButtonManager::instance())
        keys->RemoveBackButtonListener({this, &BackButton::Execute});
}
