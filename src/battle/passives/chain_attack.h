// The blow leaps on: two more in reach get a weaker one, if there are any. Chance picks them.
#pragma once

#include "core/enums/skills.h"
#include "core/int_vector2.h"
#include "player/units/sp_action_base.h"

class SpAction585 final : public SpActionBase {
public:
    static constexpr auto ID = EnumData::spAction::THREE_HIT_SPEARMANSHIP;
    static constexpr int addTargetCount = 2;

    SpAction585() { ResetIntState(); }
    void ResetIntState() override { remainAttackCnt = 3; }
    float OnGetCalculatedFloat(float value, bool isSimulate) override;

    // The blow that is being dealt is the one that the player has asked for. Nobody records it.
    bool isMainTargetAttack = false;
    int remainAttackCnt;  // further ones after it

    // One more, of the group of the first target; none when there is nobody. Whoever was struck can be again.
    static UnitData* AddTargetUnitData(const UnitData& attacker, const UnitData& baseTarget);
    // Whether there will be somebody, once the first target was driven from one tile to another.
    static bool HasNextTurnTargetUnit(const UnitData& attacker, const UnitData& baseTarget, IntVector2 left,
                                      IntVector2 entered);
};
