#include "tools/cheats.h"

#include "battle/field/geo_man.h"
#include "battle/field/ignition.h"
#include "battle/rules/attack_result.h"
#include "battle/units/troop_man.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "modes/duel/duel_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "tools/map_editor.h"
#include "tools/map_writer.h"

void ZorvikCheatTool::KillAllEnemies() {
    for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ENEMYALLY))
        unit->userUnit().res().Set(EnumData::UnitResType::HP, 0);
}

// Changes the file of the running battle's map.
static bool EditMap(bool isTile, std::string_view typed) {
    std::vector<int> numbers;
    for (const std::string_view part : text::Split(typed, ','))
        numbers.push_back(text::Parse<int>(part).value_or(0));
    const std::string name = Format("Map/{0}.xml", GeoMan::instance().mapID);
    const std::filesystem::path* const path = engine::Application::instance().resources().Find(name);
    const auto xml = path ? engine::ReadFile(*path) : std::nullopt;
    if (!xml || numbers.size() < 2) return false;
    numbers.resize(4);
    const IntVector2 place(numbers[0], numbers[1]);
    const int id = numbers[2];
    BattleMapFile map = ReadBattleMap(*xml);
    const bool isChanged = isTile    ? MapEditor::SetTile(map, place, id, EnumData::NoPass{numbers[3]})
                           : id == 0 ? MapEditor::DeleteMapObject(map, place)
                                     : MapEditor::AddMapObject(map, id, place);
    if (!isChanged) return false;
    engine::NewFile file(*path);
    return file.Write(WriteBattleMap(map, ReadMapEditData(*xml))) && file.Finish();
}

bool ZorvikCheatTool::Run(std::string_view typed) {
    if (!TroopMan::hasInstance()) return false;
    const std::size_t equal = std::min(typed.find('='), typed.size());
    const std::string_view name = typed.substr(0, equal),
                           value = typed.substr(std::min(equal + 1, typed.size()));
    MultiplayManager& match = Match();
    if (name == "MaxCost" || name == "InitCost") {
        using enum UserSpellCheat::Type;
        const auto points = text::Parse<int>(value);
        if (!points) return false;
        UserSpellCheat{.type = name == "MaxCost" ? Cheat_MaxCost : Cheat_InitCost, .Value = *points}.Apply();
    } else if (name == "IgnitionTest") {
        Battle::Ignition::isTested = !Battle::Ignition::isTested;
    } else if (name == "AttackLog") {
        AttackProcess::isLogged = !AttackProcess::isLogged;
    } else if (name == "DuelSteps") {
        DuelManager::isStepwise = !DuelManager::isStepwise;
    } else if (name == "DuelStep") {
        DuelManager::mayStep = true;
    } else if (name == "TurnTime") {
        match.EmitCheatChangeTurnTime(std::string(value));
    } else if (name == "UnitDesync") {
        match.generateUnitDesync = true;
    } else if (name == "ControlFlowDesync") {
        match.generateControlFlowDesync = true;
    } else {
        return (name == "Tile" || name == "MapObject") && EditMap(name == "Tile", value);
    }
    return true;
}
