// Shows what the turn flow tells: whose turn it is, blows and skills as they strike, what a turn does to
// units.
#pragma once

#include "battle/flow/battle_view.h"
#include "core/enums/units.h"

class AttackBase;
class SkillAttack;
struct Skill;
class UnitView;

class BattleSceneView : public BattleView {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

    engine::Routine ShowTurnSide() override;
    void SkipTurnSide(int turn) override;
    void MoveCamera(UnitData& unit) override;
    engine::Routine FollowUnit(const UnitData& unit, float seconds) override;
    engine::Routine ShowArrival(const UnitData& unit, Passives ofAuras) override;
    engine::Routine ShowSelection(UnitData& unit) override;
    engine::Routine ShowChange(std::shared_ptr<EffectBase> effect) override;
    engine::Routine ShowBlow(const AttackProcess& process, const Attack& blow, BlowShow show) override;
    void HideExchange() override;
    engine::Routine ShowSkill(const SkillProcess& process, SkillShow show) override;
    void ShowFlight(bool begins) override;
    engine::Routine ShowSkillName(const UnitData& caster, int skillId) override;
    engine::Routine ShowCastFail(UnitData& caster) override;
    void ShowLastDeeds(UnitData& unit) override;
    void ShowRefusal(const LocalizedText& reason, bool isMistake) override;

private:
    using Units = std::vector<UnitData*>;
    // Shows the attacker up to the moment in which the blow strikes.
    engine::Routine Strike(UnitView* attacker, engine::Vec2 towards, std::string_view state, bool isCritical);
    engine::Routine ShowResults(const AttackBase& blow, Units units, EnumData::PassiveTriggerType trigger,
                                bool isLast = true);
    engine::Routine ShowReached(const SkillAttack& cast, UnitData* caster, bool isSeenAtOnce);
    engine::Routine ShowCast(const SkillProcess& process, const SkillAttack& cast, bool isFirst);
    engine::Routine ShowMagic(const SkillAttack& cast, const UnitData& caster);
    engine::Routine ShowInVain(UnitView& caster, const UnitData& casting, const Skill& skill);
    engine::Routine ShowHitByHit(const SkillAttack& cast, const UnitData& caster);

    bool m_hasCalledOut = false;  // a hero calls out once in an exchange
    float m_sizeBeforeFlight = 0;
};
