// Passives that take a part of the damage off their unit and give it to others.
//
// The others' part of a blow is added to the attack's results at once. Their part of a skill's damage is
// first taken off, and added by OnCalculateBy2Unit2Value once the skill has hit.
#include "battle/effects/effect_exp.h"
#include "battle/passives/reactions.h"
#include "battle/rules/experience.h"
#include "battle/rules/skill_result.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/rounding.h"

using enum EnumData::spAction;
using Units = std::vector<UnitData*>;

namespace {

bool IsSkill(const AttackBase& attack) { return dynamic_cast<const SkillAttack*>(&attack) != nullptr; }

class SharingPassive : public SpActionBase {
public:
    int OnGetCalculatedIntBy2Unit2Value(UnitData& attacker, UnitData& self, AttackBase& attack, int damage,
                                        int, bool) final {
        const int kept = Share(self, damage);
        if (!IsSkill(attack)) GiveToOthers(attacker, self, attack);
        return kept;
    }
    void OnCalculateBy2Unit2Value(UnitData& attacker, UnitData& self, AttackBase& attack, int, bool) final {
        GiveToOthers(attacker, self, attack);
    }

protected:
    // Decides who takes how much, and answers what the unit itself keeps.
    virtual int Share(UnitData& self, int damage) = 0;

    Units m_others;
    int m_part = 0;  // the damage that each of m_others takes

private:
    void GiveToOthers(UnitData& attacker, UnitData& self, AttackBase& attack) {
        if (m_part <= 0 || m_others.empty()) return;
        for (UnitData* const other : m_others) {
            const bool isSkill = IsSkill(attack) && id() == ToInt(DAMAGE_SHARE);
            ResultPerUnit& result = isSkill ? attack.AddResultPerUnit(self, *other, false)
                                            : PassiveReactions::AddResult(attack, self, *other);
            result.targetEffects.push_back(
                std::make_shared<EffectHPByImpute>(attack, self, *other, -m_part, false));
            if (isSkill)
                result.targetEffects.push_back(std::make_shared<EffectArmorExpBySkill>(
                    *other, [&result] { return UnitCommonFunc::CaculateArmorExpBySkill(result); }));
            else
                result.targetEffects.push_back(std::make_shared<EffectArmorExp>(
                    *other, [&result] { return UnitCommonFunc::CaculateArmorExp(result); }));
        }
        attacker.SetCauseOfDamage(DAMAGE_SHARE);
    }
};

// A friend beside the unit takes a part of the damage. Draws even when there is none.
class SpAction577 final : public SharingPassive {
    int Share(UnitData& self, int damage) override {
        m_others = UnitCommonFunc::FriendsAround(self);
        std::erase_if(m_others, [](const UnitData* unit) { return unit->IsNoMoveUnit(); });
        const int drawn = RandomGenerater::Next(0, static_cast<int>(m_others.size()), false);
        if (m_others.empty()) return damage;
        m_others = {m_others[static_cast<std::size_t>(drawn)]};
        m_part = RoundToInt(static_cast<float>(damage * spActionValue()) / 100);
        return damage - m_part;
    }
};

// All units of the group that have the passive take the same part, the struck one included.
class SpAction676 final : public SharingPassive {
    int Share(UnitData& self, int damage) override {
        m_others = TroopMan::instance().GetUnitsByGroup(UnitCommonFunc::GetUnitGroup(self.unitSide()));
        std::erase_if(m_others, [&](const UnitData* unit) {
            return unit == &self || unit->isDead() || !unit->Has(BOND);
        });
        UnitCommonFunc::SortByGridPos(m_others);
        const auto all = static_cast<float>(damage), rest = static_cast<float>(100 - spActionValue());
        const float part = m_others.empty() ? all * rest / 100
                                            : all * (rest / 100) / static_cast<float>(m_others.size() + 1);
        return m_part = RoundToInt(part);
    }
};

// The caster of a skill gets a part of its damage back, from the unit that the skill was aimed at.
class SpAction600 final : public SpActionBase {
public:
    int OnGetCalculatedIntBy2Unit2Value(UnitData&, UnitData& self, AttackBase&, int damage, int,
                                        bool) override {
        const int total = GetTotalSpActionValue(false, std::array{&self});
        m_part = RoundToInt(static_cast<float>(damage * total) * 0.01f);
        return damage - m_part;
    }
    void OnCalculateBy2Unit2Value(UnitData& caster, UnitData& self, AttackBase& attack, int, bool) override {
        if (m_part <= 0 || caster.IsNoMoveUnit()) return;
        UnitData* const baseTarget = static_cast<SkillAttack&>(attack).baseTargetUnitData();
        UnitData& from = baseTarget ? *baseTarget : self;
        attack.AddResultPerUnit(from, caster, false)
            .triggerEffects.push_back(
                std::make_shared<EffectHPByImpute>(attack, from, caster, -m_part, false));
    }

private:
    int m_part = 0;
};

const bool offeredSharings[] = {
    SpActionBase::Offer<SpAction577>(ToInt(DAMAGE_SHARE)),
    SpActionBase::Offer<SpAction676>(ToInt(BOND)),
    SpActionBase::Offer<SpAction600>(ToInt(TURN_THE_TABLE_IMPUTE_DAMAGE)),
};

}  // namespace
