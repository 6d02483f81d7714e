#include "tools/cheats.h"

#include "battle/units/troop_man.h"
#include "pvp/user_spells/user_spell_rule.h"

void ZorvikCheatTool::KillAllEnemies() {
    for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ENEMYALLY))
        unit->userUnit().res().Set(EnumData::UnitResType::HP, 0);
}

void ZorvikCheatTool::SetTacticsPoints(int points) { UserSpellRule::instance().SetBoth(points); }
