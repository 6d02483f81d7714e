// Commands of stories about bonds between heroes, or with the player.

#include "battle/results/finish_relation_battle.h"
#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "heroes/relations/like_ability_popups.h"
#include "script/event_cmd_base.h"
#include "script/event_scenario.h"
#include "script/show/event_remote_control.h"

namespace {

// Shows what the player's answer has changed in a relation.
struct EventCmd336 final : EventCmdBase {
    COMMAND(EventCmd336, 336, "GaugeAnimation", saveFlagId, dialog, relationTitle)
    int saveFlagId = 0;
    std::string dialog, relationTitle;

    engine::Routine Run() override {
        const engine::Ref popup = PopupLikeAbility::Show(saveFlagId, dialog, relationTitle);
        while (popup && popup->object().IsActive()) {
            if (popup->HasMoved() && runningScript.isAuto()) {
                co_await EventScenario::Wait(ClientConst::watingTimeOnAutoprocess);
                if (popup) popup->ClosePanel();
                co_return;
            }
            co_await engine::NextFrame();
        }
    }
    engine::Routine Skip() override { co_return; }
};

// At the end of a bond's story the player leaves, or sees the story again.
struct EventCmd642 final : EventCmdBase {
    COMMAND(EventCmd642, 642, "FinishRelationBattle")
    engine::Routine Run() override {
        const auto isDecided = std::make_shared<bool>(false);
        const auto goTo = [isDecided](const char* scene) {
            return [=] {
                runningScript.nextSceneName = scene;
                runningScript.nextSceneAutoDestroy = false;
                *isDecided = true;
            };
        };
        const WithoutRemoteControl free;
        FinishRelationBattle::Show(goTo("ScenarioMap"), goTo("WorldMap"));
        co_await engine::Until([isDecided] { return *isDecided; });
    }
};

}  // namespace
