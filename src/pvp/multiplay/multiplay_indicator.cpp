/*
 * Keeps two overlays that are made from prefabs when first needed and afterwards only hidden and
 * shown. The waiting indicator is run by a component of the scene: On stores the time limit and
 * the callback, the component's update measures the wait, and Off ends it. During a wait outside
 * replays the component also listens for a new registration, to bring the server up to date. The
 * status popup has no clock and doesn't block input here.
 */
#include "pvp/multiplay/multiplay_indicator.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/singleton.h"
#include "engine/application.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/ui_label_localized.h"

namespace {

double Now() { return engine::Application::instance().time().sinceStart; }

// The overlay of MultiplayIndicator, which ends with its scene.
struct Waiting : SceneSingleton<Waiting> {
    // It is placed on the UI root, not below this component, which therefore destroys it at its
    // own end.
    engine::Ref<engine::Object> overlay;
    double startedAt = 0;
    // Zero or less means no limit, and OnUpdate then has nothing to do.
    float expire = 0;
    engine::Callback<void(float)> onExpire;

    void Show() {
        // OnUpdate calls this in each frame once patience is over. The check keeps the input block
        // from being added twice, and the one in Hide removes it only if it was added.
        if (!overlay || overlay->IsActiveSelf()) return;
        Util::AddInputQueue(Util::InputPriority::NetworkProcess, false, *this);
        overlay->SetActive(true);
    }
    void Hide() {
        if (!overlay || !overlay->IsActiveSelf()) return;
        overlay->SetActive(false);
        Util::RemoveInputQueue(Util::InputPriority::NetworkProcess, *this);
    }
    void OnUpdate() override {
        constexpr double patience = ClientConst::CompetitionOpponentWaitActiveDelaySec;
        if (expire <= 0) return;
        const double waited = Now() - startedAt;
        // With a limit of 10 and a patience of 3 seconds, the overlay appears after 3 and the wait
        // ends after 10. With a limit of 2 it normally isn't seen at all.
        if (waited > patience) Show();
        if (waited <= expire) return;
        // The callback is taken out before Off, which would discard it, and is called last, so
        // that it can start a new wait with On.
        const auto tell = std::exchange(onExpire, nullptr);
        MultiplayIndicator::Off();
        tell(static_cast<float>(waited));
    }
    void OnDestroyed() override {
        if (overlay) overlay->Destroy();
    }

    // After a reconnection the player's step is sent again, because the server may have missed it.
    void OnRegistered() {
        MultiplayManager& match = Match();
        if (match.IsStep(Multiplay::Step::Ready)) match.SetReady();
        if (match.IsStep(Multiplay::Step::Battle)) match.StartBattle();
        // This is asked at every step, while only Ready and Battle are sent again.
        match.CheckMultiplayState();
    }
};
COMPONENT(Waiting)

engine::Object* Cover(const char* path, const char* name) {
    const engine::Object* const prefab = PrefabsLib::GetPrefab(path);
    engine::Object* const cover = prefab ? Util::InstantiateOnUIRoot(prefab) : nullptr;
    if (!cover) return nullptr;
    cover->SetName(name);
    // It starts hidden, so that the caller can set the text before it is seen.
    cover->SetActive(false);
    return cover;
}
void Say(const engine::Object* cover, const char* label, const LocalizedText& text) {
    if (engine::Object* const found = cover->Find(label))
        if (auto* const words = found->Get<UILabelLocalized>()) words->SetContext(text);
}

engine::Ref<engine::Object> status;

}  // namespace

void MultiplayIndicator::On(const LocalizedText& text, float expire, engine::Callback<void(float)> onExpire) {
    Waiting& waiting = Waiting::instance();
    if (!waiting.overlay)
        waiting.overlay = Cover("Prefabs/GUIPrefabs/Multiplay/Waiting", "MultiplayIndicator");
    if (!waiting.overlay) return;
    Say(waiting.overlay, "Desc", text);
    // With a limit, an overlay that is already visible from an earlier wait stays visible.
    if (expire <= 0) waiting.Show();
    auto& registered = Match().OnUserRegisteredCallback;
    // Removing first leaves a single listener however often On is called.
    registered.Remove({&waiting, &Waiting::OnRegistered});
    if (!Match().isReplayBattle()) registered.Add({&waiting, &Waiting::OnRegistered});
    waiting.expire = expire;
    waiting.startedAt = Now();
    // A callback of an earlier wait is replaced without being called.
    waiting.onExpire = expire > 0 ? std::move(onExpire) : nullptr;
}
void MultiplayIndicator::Off(bool setExpire) {
    // Without an instance there is no wait, and asking for one would create it.
    if (!Waiting::hasInstance()) return;
    Waiting& waiting = Waiting::instance();
    Match().OnUserRegisteredCallback.Remove({&waiting, &Waiting::OnRegistered});
    waiting.Hide();
    waiting.expire = 0;
    const auto tell = std::exchange(waiting.onExpire, nullptr);
    if (setExpire) tell(static_cast<float>(Now() - waiting.startedAt));
}
// This is false during the first seconds of a wait with a limit, when the overlay is still hidden.
bool MultiplayIndicator::isOn() {
    return Waiting::hasInstance() && Waiting::instance().overlay &&
           Waiting::instance().overlay->IsActiveSelf();
}

void MultiplayUserStatusPopup::On(const LocalizedText& description) {
    if (!status) status = Cover("Prefabs/GUIPrefabs/Multiplay/Popup_Disconnect", "MultiplayUserStatus");
    if (!status) return;
    Say(status, "SubTitle", description);
    status->SetActive(true);
}
void MultiplayUserStatusPopup::Off() {
    if (status) status->SetActive(false);
}
bool MultiplayUserStatusPopup::activated() { return status && status->IsActiveSelf(); }
