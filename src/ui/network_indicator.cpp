/*
 * Shows one shared waiting indicator and blocks input through a queue entry that is added and
 * removed with it.
 */
#include "ui/network_indicator.h"

#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"
#include "ui/input_state.h"

namespace NetworkIndicator {

static engine::Ref<engine::Object> indicator;
static bool isOn = false;
static int wishes = 0;

int On() {
    // Counted even if the indicator is already on. After wishes 1 and 2, OffUnlessWishedSince(1)
    // leaves it on, and only 2 turns it off.
    ++wishes;
    if (!indicator) {
        engine::Object* const overlay = Util::GetOverlayUiRoot();
        indicator =
            Util::InstantiateOnWithoutTutorial(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/NetworkIndicator"),
                                               overlay ? overlay : Util::GetUIRoot());
    } else if (indicator->IsActive()) {
        // Already shown, so no second input entry is added; Off removes just one.
        return wishes;
    }
    if (!indicator) return wishes;
    isOn = true;
    Util::AddInputQueue(Util::InputPriority::NetworkIndicator, false, *indicator);
    indicator->SetActive(true);
    return wishes;
}

void OffUnlessWishedSince(int wish) {
    if (wish == wishes) Off();
}

void Off() {
    if (!std::exchange(isOn, false)) return;
    // the indicator, with its hold on the input, went with its scene
    if (!indicator) return Util::ApplyInputState();
    indicator->SetActive(false);
    Util::RemoveInputQueue(Util::InputPriority::NetworkIndicator, *indicator);
}

// isOn can outlive the object, so both are checked.
bool activated() { return isOn && indicator; }

}  // namespace NetworkIndicator
