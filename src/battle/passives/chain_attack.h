// SpAction585 lets the attacker's blow leap on: two more units in reach, picked at random, get a weaker one.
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

    // Whether the blow that is being dealt is the one that the player has asked for. No record tells this.
    bool isMainTargetAttack = false;
    int remainAttackCnt;  // how many blows follow the present one

    // Draws a further target in reach, of the first target's group; none when there isn't any. Units that
    // were struck can be struck again.
    static UnitData* AddTargetUnitData(const UnitData& attacker, const UnitData& baseTarget);
    // Whether there will be a further target once the first one was driven from the tile left to the tile
    // entered.
    static bool HasNextTurnTargetUnit(const UnitData& attacker, const UnitData& baseTarget, IntVector2 left,
                                      IntVector2 entered);
};
