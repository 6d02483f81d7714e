/*
 * Chooses the zoom with which a map opens, and keeps the last one in the device's preferences, for
 * battle maps only.
 */
#include "core/battle/battle_zoom.h"

#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "engine/application.h"
#include "engine/device/preferences.h"

static constexpr const char* zoomKey = "LastOrthographicSize";

float Util::GetZoomInit() {
    using enum EnumData::BattleMode;
    const float usual = ClientConst::ORTHOGRAPHIC_INIT / GetAspectMagic();
    const auto mode = TheBattle().battleMode();
    // In these cases the stored zoom is not even read, so the player's last battle has no
    // influence on the view.
    if (runningScript.isRunning || !LoadedSceneCheckUtil::isBattleMap() || mode == DefenseDeck ||
        mode == Tutorial || mode == None)
        return usual;
    const float last = engine::Stored().GetFloat(zoomKey, usual);
    // The stored size may lie outside the range for resting, so it is brought back into the limits
    // of the present screen.
    return std::clamp(last, GetZoomInMax(), GetZoomOutMax());
}

void Util::SetZoomSize(float size) {
    if (!LoadedSceneCheckUtil::isBattleMap()) return;
    engine::Preferences& preferences = engine::Stored();
    preferences.SetFloat(zoomKey, size);
    preferences.Flush();
}
