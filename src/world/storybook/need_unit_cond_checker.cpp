/*
 * Finds the heroes whom a scenario, a storybook or a battle map asks for, and those of them whom
 * the player lacks. Scenarios and battle maps name them in event scripts, which are imported on
 * every call, while a storybook lists them in its table row. An unknown id or a script that can't
 * be imported gives an empty list, so a check for missing heroes then passes.
 */
#include "world/storybook/need_unit_cond_checker.h"

#include "core/texts/localization.h"
#include "data/tables/battle_maps.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"

namespace NeedUnitCondChecker {

Units GetNeedUnitIdsFromScenario(int scenarioId) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    EventScenes scenes;
    if (!scenario || !XmlImporter::Import(scenario->eventScript, scenes)) return {};
    return EventScenario::ExtractJoiningUnits(scenes);
}
Units GetNeedUnitIdsFromStorybook(int storybookId) {
    const Storybook* const storybook = Rows<Storybook>()[storybookId];
    return storybook ? Units(storybook->needUnit.begin(), storybook->needUnit.end()) : Units();
}
Units GetNeedUnitIdsFromBattlemap(int battleMapId) {
    const BattleMap* const map = Rows<BattleMap>()[battleMapId];
    EventScenes scenes;
    if (!map || !XmlImporter::Import(map->eventScript, scenes)) return {};
    return EventScenario::ExtractForcedUnit(scenes);
}

// Works on its own copy of the list, so the caller's list stays whole.
Units GetMissingUnitIds(Units needed) {
    std::erase_if(needed, [](int id) { return Mine().units->HaveUnit(id); });
    return needed;
}

// Ids without a row are left out and leave no stray comma.
std::string GetNames(const Units& unitIds) {
    std::string names;
    for (const int id : unitIds)
        if (const Unit* const unit = Rows<Unit>()[id])
            names += (names.empty() ? "" : ", ") + Localization::Get(unit->name);
    return names;
}

}  // namespace NeedUnitCondChecker
