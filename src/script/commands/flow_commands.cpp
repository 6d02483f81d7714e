// Commands that give a script its shape: branches, exits, and where the game goes on.

#include "battle/record/battle_save.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_maps.h"
#include "data/tables/story.h"
#include "data/tables/tutorials.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "script/event_records.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"
#include "world/storybook/scenario_map_main.h"

using EnumData::BattleMode;
using EnumData::ScenarioModeLevel;

namespace {

// ---- Branches

struct EventCmd0x00 final : EventCmdBase {
    COMMAND(EventCmd0x00, 201, "Event")
    bool CanBeDisabled() const override { return false; }
};

// An Accident fails when a command of the branch that follows it fails.
struct EventCmd0x01 final : EventCmdBase {
    COMMAND(EventCmd0x01, 202, "Accident")
    bool CanBeDisabled() const override { return false; }
};

// The other branch of an Accident: runs when the command two places before it was the last to fail.
struct EventCmd0x03 final : EventCondition {
    COMMAND(EventCmd0x03, 203, "AccidentElse")
    bool Holds() override {
        if (!Seek(-3) || !parent->lastFailed || parent->lastFailed != Seek(-2)) return false;
        parent->lastFailed = nullptr;
        return true;
    }
};

// The branch of one of the player's choices.
struct EventCmd0x13 final : EventCondition {
    COMMAND(EventCmd0x13, 205, "Case", variable)
    int variable = 0;
    bool Holds() override { return EventScenario::instance().lastSelectionVar == variable; }
};

struct EventCmd0x02 final : EventCmdBase {
    COMMAND(EventCmd0x02, 206, "Memo")
};
struct EventCmd0x10 final : EventCmdBase {
    COMMAND(EventCmd0x10, 210, "Tutorial")
};
struct EventCmd0x0F final : EventCmdBase {
    COMMAND(EventCmd0x0F, 211, "DisplayEnding")
};

// The part of a script for one of the routes on which a town is defended.
struct EventCmd213 final : EventCondition {
    COMMAND(EventCmd213, 213, "RootCondition", rootIndex)
    int rootIndex = 0;
    int GetRouteIndex() const override { return rootIndex; }
    bool Holds() override {
        const bool isAttack = TheBattle().isSiegeMode() || TheBattle().isShamMode();
        const auto town = isAttack ? TheBattle().opponentTown : ActingTown();
        return town && ToInt(town->tacticType) == rootIndex;
    }
};

struct EventCmd214 final : EventCondition {
    COMMAND(EventCmd214, 214, "CheckHardMode")
    bool Holds() override {
        return TheBattle().isScenarioMode() && TheBattle().scenarioModeLevel != ScenarioModeLevel::Normal;
    }
};

// ---- Leaving a scene or a script

// Leaves the scene and closes it: the scene never comes again.
struct EventCmd0x0D final : EventCmdBase {
    COMMAND(EventCmd0x0D, 207, "ExitScene")
    void Do() override {
        for (EventCmdBase* above = parent; above; above = above->parent)
            if (auto* const scene = dynamic_cast<EventScene*>(above)) {
                scene->isFinished = true;
                scene->SetClosed(true);
            }
    }
};

// Leaves all sections around the command.
struct EventCmd0x0C final : EventCmdBase {
    COMMAND(EventCmd0x0C, 208, "ExitSection")
    void Do() override {
        for (EventCmdBase* above = parent; above; above = above->parent)
            if (dynamic_cast<EventSection*>(above)) above->isFinished = true;
    }
};

// Leads to another scenario, or to another battle.
struct EventCmd0x11 final : EventCmdBase {
    COMMAND(EventCmd0x11, 209, "GotoEvent", scenarioID)
    int scenarioID = 0;
    bool EndsScript(bool) const override { return true; }

    bool IsOpen() const {
        const UserScenarios& scenarios = *Mine().scenarios;
        const auto& current = scenarios[TheBattle().scenarioId];
        return scenarios[scenarioID] && current && (*current)[TheBattle().scenarioModeLevel].victoryCount > 0;
    }
    engine::Routine Run() override {
        while (!IsOpen()) {
            const Reply reply = co_await HttpRequest::SendAndWait(
                "/scenario/AddScenario", {{"scenarioId", scenarioID},
                                          {"victoryGrade", 1},
                                          {"curScenarioId", TheBattle().scenarioId},
                                          {"modeLevel", ToInt(TheBattle().scenarioModeLevel)}});
            if (reply.success()) break;
            co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup(
                "서버로 보낸 요청이 실패했습니다.",
                reply ? reply.errorType() : "알 수 없는 에러가 발생했습니다.",
                {.depthGrade = DepthManager::Grade::Urgent5th}));
        }
        if (Rows<Scenario>()[scenarioID]) {
            TheBattle().scenarioId = scenarioID;
            ZorvikLoadIndicator::instance().LoadScene("ScenarioMap", false);
        } else if (Rows<BattleMap>()[scenarioID]) {
            TheBattle().battlemapID = scenarioID;
            ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
        }
    }
};

// Leads to a tutorial script.
struct EventCmd999 final : EventCmdBase {
    COMMAND(EventCmd999, 999, "ChangeEventScript", scriptPath)
    std::string scriptPath;
    bool EndsScript(bool) const override { return true; }
    void Do() override { EventScenario::instance().EnqueueTutorial(scriptPath); }
};

// The device remembers that a step of the tutorial is done.
struct EventCmd622 final : RecordedCmd {
    COMMAND(EventCmd622, 622, "TutorialSceneEnd", checkId, continue_)
    int checkId = 0;
    bool continue_ = false;
    bool EndsScript(bool isMain) const override { return isMain && !continue_; }
    void _Apply() override {
        engine::Preferences& stored = engine::Stored();
        stored.SetInt(Format("tutorial_{0}", Mine().info->uid), checkId);
        stored.Flush();
        constexpr int battle = 1;
        const TutorialFlow* const step = Rows<TutorialFlow>()[checkId];
        if (step && step->type == battle) BattleRecorder::Manager::DeleteSaveFile();
    }
};

// ---- Time and the script's menu

struct EventCmd0x09 final : EventCmdBase {
    COMMAND(EventCmd0x09, 309, "TimeWait", timeWait)
    float timeWait = 1;  // in tenths of a second
    engine::Routine Run() override { return EventScenario::Wait(timeWait * 0.1f); }
    engine::Routine Skip() override { co_return; }
};

struct EventCmd0x08 final : EventCmdBase {
    COMMAND(EventCmd0x08, 310, "UIShow", show)
    bool show = false;
    void Do() override {
        EventScenario::instance().SetMenuOn(show);
        // the caption is only hidden while the menu is on
        Util::SetObjectVisible(Util::GetUIObjectOnRoot("UnderDescript"), !show);
        if (LoadedSceneCheckUtil::isScenarioMap()) ScenarioMapMain::ShowDefaultUI(show);
    }
};

}  // namespace
