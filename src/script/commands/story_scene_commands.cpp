// Commands for the story's scenes: the picture, and the chart of scenarios.

#include "core/enums/scripts.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "script/commands/portraits.h"
#include "script/event_scenario.h"
#include "social/stages/panel_stage_select.h"
#include "world/storybook/scenario_map_main.h"

using EnumData::MapType;

namespace {

struct EventCmd0x27 final : EventCmdBase {
    COMMAND(EventCmd0x27, 603, "MapLoad", mapType, linkedMapID)
    MapType mapType = {};
    int linkedMapID = 0;  // Towns id of an outer map, EventMaps id of others
    void Do() override {
        ScenarioMapMain* const scene = ScenarioMapMain::instance();
        if (!scene) return;
        RemovePortraits();
        if (mapType == MapType::MAP_CLEAR)
            scene->ClearEventMapTexture();
        else
            scene->SetEventMapTexture(linkedMapID, mapType == MapType::MAP_OUTER);
        if (mapType == MapType::MAP_INNER) scene->LoadIsometricWorld(linkedMapID);
    }
};

// Shows a scenario on the chart; fails for one that the player hasn't come to.
struct EventCmd332 final : EventCmdBase {
    COMMAND(EventCmd332, 332, "FocusScenario", targetScenario)
    int targetScenario = 0;
    void Do() override {
        PanelStageSelect* const chart = PanelStageSelect::instance();
        if (!chart || !(*Mine().scenarios)[targetScenario]) return Fail();
        chart->FocusScenario(targetScenario);
    }
};

}  // namespace
