#include "core/tutorial_util.h"

#include "core/client_const.h"
#include "engine/log.h"

namespace TutorialUtil {

const char* GetTutoCheckScriptName(TutorialType type) {
    using namespace ClientConst;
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
    if (place < 1 || place >= static_cast<int>(std::size(scripts)))
        throw std::runtime_error("Not proper TutorialType input. value: " + EnumName(type));
    return scripts[place];
}

void RunTutorialCheckingScript(TutorialType type, engine::Callback<void()> callback) {
    GetTutoCheckScriptName(type);
    NOT_BUILT("tutorial scripts");
    callback();
}

bool DidCompleteTutorialBattle() { return NOT_BUILT("the player's save flags"); }

}  // namespace TutorialUtil
