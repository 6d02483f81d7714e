/*
 * Splits a typed order into a name and an optional value and applies it to the battle, mostly by
 * setting flags that the battle's code reads later. True means that the order was taken, not that
 * its effect has come.
 */
#include "tools/cheats.h"

#include "battle/field/ignition.h"
#include "battle/rules/attack_result.h"
#include "battle/units/troop_man.h"
#include "engine/drawing/text.h"
#include "modes/duel/duel_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/user_spells/user_spell_rule.h"

void ZorvikCheatTool::KillAllEnemies() {
    for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ENEMYALLY))
        unit->userUnit().res().Set(EnumData::UnitResType::HP, 0);
}

bool ZorvikCheatTool::Run(std::string_view typed) {
    if (!TroopMan::hasInstance()) return false;
    // Without '=', the position becomes the text's length. "MaxCost=20" splits at 7 into "MaxCost"
    // and "20"; "AttackLog" gives 9, so the name is the whole text and the value is empty, and
    // substr stays in range.
    const std::size_t equal = std::min(typed.find('='), typed.size());
    const std::string_view name = typed.substr(0, equal),
                           value = typed.substr(std::min(equal + 1, typed.size()));
    MultiplayManager& match = Match();
    if (name == "MaxCost" || name == "InitCost") {
        using enum UserSpellCheat::Type;
        const auto points = text::Parse<int>(value);
        // A value that isn't a number changes nothing and is reported like an unknown order.
        if (!points) return false;
        UserSpellCheat{.type = name == "MaxCost" ? Cheat_MaxCost : Cheat_InitCost, .Value = *points}.Apply();
    } else if (name == "IgnitionTest") {
        Battle::Ignition::isTested = !Battle::Ignition::isTested;
    } else if (name == "AttackLog") {
        AttackProcess::isLogged = !AttackProcess::isLogged;
    } else if (name == "DuelSteps") {
        DuelManager::isStepwise = !DuelManager::isStepwise;
    } else if (name == "DuelStep") {
        // Only ever set here, not switched, so typing it twice before a step still leaves one
        // permission.
        DuelManager::mayStep = true;
    } else if (name == "TurnTime") {
        match.EmitCheatChangeTurnTime(std::string(value));
    } else if (name == "UnitDesync") {
        match.generateUnitDesync = true;
    } else if (name == "ControlFlowDesync") {
        match.generateControlFlowDesync = true;
    } else {
        return false;
    }
    return true;
}
