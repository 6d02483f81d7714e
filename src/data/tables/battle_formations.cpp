#include "data/tables/battle_formations.h"

#include "data/derived.h"
#include "data/permanent_data.h"

std::span<const BattleFormationFunc* const> PermanentDataUtil::GetBattleFormationFuncs(
    int battleFormationId) {
    static Derived byFormation([] {
        return RowGroups(PermanentData::instance().battleFormationFuncs, &BattleFormationFunc::formationId);
    });
    return (*byFormation)[battleFormationId];
}
