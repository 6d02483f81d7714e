/*
 * Prepares the battle data for a scenario and loads the stage selection, which shows the chart. An
 * unknown scenario or storybook ends the call silently, while an unsupported language is told to
 * the player.
 */
#include "ui/navigation/go_to_scenario.h"

#include "core/battle/scene_data_pipe.h"
#include "core/texts/languages.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/missions/user_scenarios.h"
#include "ui/popups/panel_popup_center_text.h"

void Util::GoToScenario(int scenarioId, EnumData::ScenarioModeLevel modeLevel) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    const Storybook* const storybook = scenario ? Rows<Storybook>()[scenario->StorybookId] : nullptr;
    if (!storybook) return;
    if (!IsCurrentLanguageSupported(storybook->language))
        return PanelPopupCenterText::Show("현재 언어가 해당 연의를 지원하지 않습니다.", 2);
    // Filled in before the load, so that the new scene finds the chosen scenario. Nothing is
    // changed here if a check above has failed.
    SceneDataPipe& battle = TheBattle();
    battle.SetBattleMode(EnumData::BattleMode::Scenario);
    battle.storybookId = storybook->id;
    battle.scenarioId = scenario->id;
    battle.scenarioModeLevel = modeLevel;
    engine::Stored().SetInt(GetLastPlayScenarioSaveKey(), scenario->id);
    ZorvikLoadIndicator::instance().LoadScene("StageSelect");
}
