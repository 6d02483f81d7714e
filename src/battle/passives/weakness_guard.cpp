// The guard of a boss: attacks of some kinds break through it blow by blow, others hardly hurt. Once it is
// broken everything hurts, until the boss builds it up again, with other weaknesses and stronger. The
// passive's value is a WeakPassives id.
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_weakness.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/attack_result.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "data/tables/passives.h"
#include "data/weakness_util.h"

using EnumData::Conditions;
using EnumData::WeaknessType;

namespace {

class SpAction599 final : public SpActionBase {
public:
    // For a unit that gets the guard during a battle. At the beginning of a battle BeginBattle runs OnDo, and
    // a guard that undo has brought back stands already.
    void OnActiveOnce() override {
        if (!IsHappening() || Info().Active()) return;
        for (const Step& step : SetUp()) step.effect->Apply();
    }
    void OnDeactive() override {
        if (IsHappening())
            EffectWeakness::Remove(*unitData())->Apply();
        else if (!BattleRecorder::Manager::Replay::isGoingOn)
            Info().Clear();
    }
    std::vector<Step> OnDo() override {
        return unitData()->HasAnyConditions({Guard(), Broken()}) ? std::vector<Step>() : SetUp();
    }

    float OnGetCalculatedFloatByUnitData(UnitData& attacker, float damage, bool isSimulate) override {
        return Weigh(TypeOf(attacker, 0), damage, isSimulate);
    }
    float OnGetCalculatedFloatBySkillID(int skillId, float damage, bool isSimulate) override {
        return Weigh(Util::GetSkillWeaknessAttackType(skillId), damage, isSimulate);
    }

    // Called only for hits that have found a weakness.
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        UnitData &attacker = result.triggerUnitData, &self = *unitData();
        const auto add = [&result](EffectBase::Pointer effect) {
            result.targetEffects.push_back(std::move(effect));
        };
        if (self.HasConditions(Guard()))
            add(std::make_shared<EffectOneConditionRelease>(attacker, self, Guard(), 1));
        const WeaknessType type = TypeOf(attacker, result.skillID);
        if (const int place = Info().FindWeakness(type); place >= 0 && !Info().GetRevealedState(place))
            add(EffectWeakness::Update(self, place, type, true));
        if (userUnit().GetConditionStack(ToInt(Guard())) == 1)
            add(std::make_shared<EffectCondition>(attacker, self, Broken()));
    }

private:
    // Whether the battle goes on. While it is undone or done again, the guard follows from its own effects.
    bool IsHappening() const {
        return unitData() && runningBattle.isBattleStart && !BattleRecorder::Manager::Replay::isGoingOn;
    }
    UnitWeaknessInfo& Info() const { return userUnit().WeaknessInfo; }
    const WeakPassive* Row() const { return Rows<WeakPassive>()[rawSpActionValue()]; }
    Conditions Guard() const {
        return Row() ? static_cast<Conditions>(Row()->conditionHarden) : Conditions::GUARD_WEAKNESS_ACTIVE;
    }
    Conditions Broken() const {
        return Row() ? static_cast<Conditions>(Row()->conditionSoften) : Conditions::GUARD_WEAKNESS_BROKEN;
    }
    static WeaknessType TypeOf(const UnitData& attacker, int skillId) {
        return skillId != 0 ? Util::GetSkillWeaknessAttackType(skillId)
                            : Util::GetWeaponWeaknessAttackType(attacker.userUnit().weapon());
    }

    // The weaknesses are drawn and applied first, since the strength of the guard depends on them.
    std::vector<Step> SetUp() {
        UnitData& self = *unitData();
        std::vector<Step> steps;
        if (const auto weaknesses = EffectWeakness::Setup(self, rawSpActionValue())) {
            weaknesses->Apply();
            steps.push_back({weaknesses});
        }
        steps.push_back({std::make_shared<EffectCondition>(
            self, self, Guard(), 0, EffectConditionOptions{.stackCount = Info().MaxArmor()})});
        return steps;
    }

    float Weigh(WeaknessType type, float damage, bool isSimulate) {
        if (type == WeaknessType::None) return damage;
        const bool isWeakness = Info().FindWeakness(type) >= 0;
        if (!isSimulate && isWeakness) unitData()->SetAppliedPassive(shared_from_this());
        int rate = 100;
        if (unitData()->HasConditions(Guard())) {
            rate = isWeakness ? Info().WeakDamageRate() : Info().StrongDamageRate();
        } else if (unitData()->HasConditions(Broken())) {
            rate = Info().SoftenDamageRate();
        }
        return static_cast<float>(rate) * damage / 100;
    }
};

const bool guards = SpActionBase::Offer<SpAction599>(ToInt(EnumData::spAction::GUARD_WEAKNESS));

}  // namespace
