#include "tools/cheats.h"

#include "battle/units/troop_man.h"

void ZorvikCheatTool::KillAllEnemies() {
    for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ENEMYALLY))
        unit->userUnit().res().Set(EnumData::UnitResType::HP, 0);
}
