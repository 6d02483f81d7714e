// What is seen of a battle as a whole: banners, the camera, what comes over units. The flow tells it what
// happens, and waits for what takes time. A battle that nobody watches has none.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class Attack;
class AttackProcess;
class EffectBase;
class LocalizedText;
class SkillProcess;
class SpActionBase;
class UnitData;

class BattleView : public engine::Component {
public:
    using Passives = std::vector<std::shared_ptr<SpActionBase>>;

    virtual engine::Routine ShowTurnSide() = 0;   // whose turn it is
    virtual void SkipTurnSide(int turn) = 0;      // the player has seen that of this turn
    virtual void MoveCamera(UnitData& unit) = 0;  // stays where it is while the battle hurries
    // It has gone out of sight; seconds that the camera takes to follow, also while the battle hurries.
    virtual engine::Routine FollowUnit(const UnitData& unit, float seconds) = 0;
    // It has arrived: what its passives make of the place, and who has come into an aura.
    virtual engine::Routine ShowArrival(const UnitData& unit, Passives ofAuras) = 0;
    // What a unit can do that isn't the player's, before it does something.
    virtual engine::Routine ShowSelection(UnitData& unit) = 0;
    // A change that the unit's own turn has brought: its effect is applied.
    virtual engine::Routine ShowChange(std::shared_ptr<EffectBase> effect) = 0;
    // A blow of an attack, as it has struck.
    struct BlowShow {
        const UnitData& orderedUnit;    // who was ordered to attack stands on the left
        const UnitData* protectedUnit;  // for whom the target has stepped in, if for anybody
    };
    virtual engine::Routine ShowBlow(const AttackProcess& process, const Attack& blow, BlowShow show) = 0;
    virtual void HideExchange() = 0;  // no blows come for now
    // A skill, as it has struck. One order can cast several, one after the other.
    struct SkillShow {
        bool isFirst, isLast;
        const UnitData* protectedUnit;  // for whom the target has stepped in, if for anybody
    };
    virtual engine::Routine ShowSkill(const SkillProcess& process, SkillShow show) = 0;
    // A bird flies over the field, or has come down again: the camera steps back for it.
    virtual void ShowFlight(bool begins) = 0;
    virtual engine::Routine ShowSkillName(const UnitData& caster, int skillId) = 0;
    virtual engine::Routine ShowCastFail(UnitData& caster) = 0;
    virtual void ShowLastDeeds(UnitData& unit) = 0;  // of passives as it fell
    // Nothing comes of what the player has ordered. Mistakes are heard, too.
    virtual void ShowRefusal(const LocalizedText& reason, bool isMistake) = 0;
};
