// The view of a battle as a whole: banners, the camera, signs over units. The flow tells the view what
// happens, and waits for what takes time. A battle that nobody watches has no view.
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

    virtual engine::Routine ShowTurnSide() = 0;   // the banner that tells whose turn it is
    virtual void SkipTurnSide(int turn) = 0;      // the player has already seen the banner of this turn
    virtual void MoveCamera(UnitData& unit) = 0;  // does nothing in a hurried battle
    // The camera follows a unit that has moved unseen. It takes that many seconds, also while the battle
    // hurries.
    virtual engine::Routine FollowUnit(const UnitData& unit, float seconds) = 0;
    // Shows what the passives of a unit make of the place where it has arrived, and who has come into an
    // aura.
    virtual engine::Routine ShowArrival(const UnitData& unit, Passives ofAuras) = 0;
    // Shows what a unit of another side can do, before it does something.
    virtual engine::Routine ShowSelection(UnitData& unit) = 0;
    // Shows an effect that the unit's own turn has brought, and that is applied already.
    virtual engine::Routine ShowChange(std::shared_ptr<EffectBase> effect) = 0;
    // A blow of an attack is shown after it has struck.
    struct BlowShow {
        const UnitData& orderedUnit;    // the unit that was ordered to attack stands on the left
        const UnitData* protectedUnit;  // the unit for which the target has stepped in, if any
    };
    virtual engine::Routine ShowBlow(const AttackProcess& process, const Attack& blow, BlowShow show) = 0;
    virtual void HideExchange() = 0;  // called when no more blows come for now
    // A skill is shown after it has struck. One order can cast several, one after the other.
    struct SkillShow {
        bool isFirst, isLast;
        const UnitData* protectedUnit;  // the unit for which the target has stepped in, if any
    };
    virtual engine::Routine ShowSkill(const SkillProcess& process, SkillShow show) = 0;
    // A bird flies over the field, or has come down again: the camera steps back for it.
    virtual void ShowFlight(bool begins) = 0;
    virtual engine::Routine ShowSkillName(const UnitData& caster, int skillId) = 0;
    virtual engine::Routine ShowCastFail(UnitData& caster) = 0;
    virtual void ShowLastDeeds(UnitData& unit) = 0;  // what the unit's passives did as it fell
    // Tells the player why an order does nothing. A mistake is heard, too.
    virtual void ShowRefusal(const LocalizedText& reason, bool isMistake) = 0;
};
