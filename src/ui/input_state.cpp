/*
 * Keeps one wish for each priority and passes the first one's value on to the pointers, the main
 * camera, GameInput and the back button. Adding or removing a wish applies the result at once,
 * whereas ClearInputState only empties the map and leaves the channels as they are until the next
 * ApplyInputState. While some wish has holders, a routine looks for dead ones in each frame.
 */
#include "ui/input_state.h"

#include "core/back_button.h"
#include "core/battle/running_script.h"
#include "core/game_input.h"
#include "engine/device/pointers.h"
#include "engine/drawing/camera.h"
#include "net/http_request.h"

namespace Util {
namespace {

// The address only serves to recognise a holder and may outlive it, so it must not be followed;
// life tells whether the holder still exists.
struct Holder {
    const engine::Living* who;
    engine::AnyRef life;
};
struct Wish {
    bool useInput;
    std::vector<Holder> holders = {};  // without holders the wish lasts until it is removed
};
// Sorted by the enum's values, so begin() is the strongest wish. Changing the order of
// InputPriority changes who wins.
std::map<InputPriority, Wish> wishes;
std::vector<engine::Ref<engine::Camera>> stoppedCameras;

// Takes out a holder, and all holders that no longer live; a wish whose last holder leaves goes with it.
void LetGo(Wish& wish, const engine::Living* who, InputPriority priority) {
    if (wish.holders.empty()) return;
    std::erase_if(wish.holders,
                  [&](const Holder& holder) { return holder.who == who || !holder.life.IsAlive(); });
    // This destroys the wish that the reference points to, so callers must not touch it after
    // LetGo.
    if (wish.holders.empty()) wishes.erase(priority);
}

// Holders can go without a word, such as an effect that is over: their wishes end with them.
engine::RoutineHandle following;
engine::Routine FollowHolders() {
    const auto hasHolders = [](const auto& wish) { return !wish.second.holders.empty(); };
    const auto isGone = [](const Holder& holder) { return !holder.life.IsAlive(); };
    // The routine ends with the last holder; the next wish with a holder starts it again.
    while (std::ranges::any_of(wishes, hasHolders)) {
        co_await engine::NextFrame();
        if (std::ranges::any_of(
                wishes, [&](const auto& wish) { return std::ranges::any_of(wish.second.holders, isGone); }))
            ApplyInputState();
    }
}

}  // namespace

void AddInputQueue(InputPriority priority, bool useInput) {
    // This drops the holders of an earlier wish too, so the new one no longer ends with them.
    wishes[priority] = {useInput};
    ApplyInputState();
}

void RemoveInputQueue(InputPriority priority) {
    wishes.erase(priority);
    ApplyInputState();
}

void AddInputQueue(InputPriority priority, bool useInput, const engine::Living& holder) {
    Wish& wish = wishes[priority];
    wish.useInput = useInput;
    // A holder that states its wish again is listed once, so a single removal is enough. The value
    // is shared: the last holder to speak sets it for all.
    std::erase_if(wish.holders, [&](const Holder& other) { return other.who == &holder; });
    wish.holders.push_back({&holder, &holder});
    ApplyInputState();
    if (!following.IsRunning()) following = HttpRequest::instance().StartRoutine(FollowHolders());
}

void RemoveInputQueue(InputPriority priority, const engine::Living& holder) {
    // Looked up with find, as [] would create a missing wish with useInput false and so close the
    // input.
    if (const auto wish = wishes.find(priority); wish != wishes.end()) LetGo(wish->second, &holder, priority);
    ApplyInputState();
}

void ClearInputState() { wishes.clear(); }

bool GetInputState() { return wishes.empty() || wishes.begin()->second.useInput; }

void ApplyInputState() {
    for (auto wish = wishes.begin(); wish != wishes.end();) {
        // Taken before LetGo, which may erase the current entry; the other iterators of a map stay
        // valid.
        const auto next = std::next(wish);
        LetGo(wish->second, nullptr, wish->first);
        wish = next;
    }
    const bool use = GetInputState();
    UseUIInput(use);
    UseCameraInput(use);
    Wendrake::GameInput::SetEnabled(use);
    if (BackButtonManager* const backButton = BackButtonManager::instance()) backButton->useBackButton = use;
}

void UseInputOnTutorial(bool use) {
    if (runningScript.isTutorial) UseInput(use);
}
void UseInputOnNotTutorial(bool use) {
    if (!runningScript.isTutorial) UseInput(use);
}
void UseUIInputOnTutorial(bool use) {
    if (!runningScript.isTutorial) return;
    UseInput(use);
    // UseInput has just set all channels by the strongest wish, so these two must be closed after
    // it, not before.
    UseCameraInput(false);
    Wendrake::GameInput::SetEnabled(false);
}

void UseUIInput(bool use) { engine::Pointers::Current().enabled = use; }

void UseCameraInput(bool use) {
    if (use) {
        // Another camera may be the main one by now. Those that weren't stopped here take no input by their
        // own choice.
        for (const auto& stopped : std::exchange(stoppedCameras, {}))
            if (stopped) stopped->takesInput = true;
        return;
    }
    engine::Camera* const camera = engine::Camera::Main();
    // A camera that is closed already isn't noted, so repeated calls list it once and a camera
    // closed elsewhere isn't opened later.
    if (!camera || !camera->takesInput) return;
    camera->takesInput = false;
    stoppedCameras.emplace_back(camera);
}

bool IsUsingMainCameraInput() {
    const engine::Camera* const camera = engine::Camera::Main();
    return camera && camera->takesInput;
}

}  // namespace Util
