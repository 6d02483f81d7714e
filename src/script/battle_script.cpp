/*
 * Loads the event scenes and texts that a battle map names, and applies the battle settings found
 * in such scenes.
 */
#include "script/battle_script.h"

#include "core/battle/scene_data_pipe.h"
#include "core/texts/localization.h"
#include "data/tables/battle_maps.h"
#include "script/commands/battle_settings.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"

EventScenes BattleScript::Read(int battleMapId) {
    const BattleMap* const map = Rows<BattleMap>()[battleMapId];
    // An unknown map and a map without a script both end here, so nothing is imported under an
    // empty name.
    if (!map || map->eventScript.empty())
        throw std::runtime_error("no script name for " + EnumName(TheBattle().battleMode()));
    EventScenes scenes;
    XmlImporter::Import(map->eventScript, scenes);
    Localization::LoadEventCSVData(map->eventScript);
    return scenes;
}

void BattleScript::ExtractConditions(const EventScenes& scenes) {
    EventScenario::instance().ExtractBattleInfo(scenes);
    const auto conditions = EventScenario::Find<EventCmd0x19>(scenes);
    // Only the first such command counts; scenes without one are accepted.
    if (!conditions.empty()) conditions[0]->_Apply();
}
