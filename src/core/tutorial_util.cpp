/*
 * Picks the script that checks for each mode's tutorial, queues it, and tells whether a battle
 * belongs to the tutorial. The answers are drawn from the running script, the player's save flags,
 * the battle's mode and the instance chosen on the world map.
 */
#include "core/tutorial_util.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/enums/shops.h"
#include "data/tables/instances.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "world/map/world_map_control_flow.h"

namespace TutorialUtil {

const char* GetTutoCheckScriptName(TutorialType type) {
    using namespace ClientConst;
    // Indexed by the type's number, so the order must follow TutorialType; a new type needs its
    // script at the same place.
    constexpr const char* scripts[] = {nullptr,
                                       WORLDMAP_TUTO_SCRIPT,
                                       BATTLE_END_TUTO_SCRIPT,
                                       CHRONICLE_TUTO_SCRIPT,
                                       TOWN_TUTO_SCRIPT,
                                       RECON_TUTO_SCRIPT,
                                       ANNIHILATION_WAR_TUTO_SCRIPT,
                                       THOUSAND_BATTLE_TUTO_SCRIPT,
                                       INSTANCE_TUTO_SCRIPT,
                                       GUILD_SIEGEWAR_TUTO_SCRIPT,
                                       COMPETITION_TUTO_SCRIPT,
                                       ARENA_TUTO_SCRIPT,
                                       GUILDWAR_TUTO_SCRIPT_1,
                                       GUILDWAR_TUTO_SCRIPT_2};
    const int place = ToInt(type);
    // Place 0 holds null and is refused, so callers never get a null name.
    if (place < 1 || place >= static_cast<int>(std::size(scripts)))
        throw std::runtime_error("Not proper TutorialType input. value: " + EnumName(type));
    return scripts[place];
}

void RunTutorialCheckingScript(TutorialType type, engine::Callback<void()> callback) {
    // Looked up before the test below, so an improper type throws even while a tutorial runs. In
    // that case the callback is dropped, not kept for later.
    const char* const script = GetTutoCheckScriptName(type);
    if (!runningScript.isTutorialRunning) EventScenario::instance().EnqueueTutorial(script, callback);
}

bool DidCompleteTutorialBattle() {
    return Mine().saveflags->GetSaveFlagValue(ClientConst::ProloguBattleDoneFlag) > 0;
}

}  // namespace TutorialUtil

bool Util::IsTutorialMode() {
    using enum EnumData::BattleMode;
    const auto mode = TheBattle().battleMode();
    // The order of these tests matters: a battle in Tutorial mode counts even after the tutorial
    // is finished, the others only before.
    if (mode == Tutorial) return true;
    if (TutorialUIController::DidFinishTutorial()) return false;
    // Until the tutorial is finished a siege counts as part of it; an instance has to be looked up
    // first.
    if (mode != Instance) return mode == Siege;
    // The leading :: is needed because using enum brings in an enumerator named Instance.
    const ::Instance* const instance = Rows<::Instance>()[WorldMapControlFlow::instance().controlInstanceId];
    // An id without a row counts as no tutorial.
    return instance && instance->eventType == ToInt(EnumData::EventType::Tutorial);
}
