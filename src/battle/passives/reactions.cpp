/*
 * Passives that answer a blow or a skill: they drain or heal, throw damage back, share it out, or
 * give conditions. While damage is calculated, they add further results to the attack through the
 * helpers of PassiveReactions; after that, OnApplyPostEffect appends effects to the result it is
 * handed, and OnDo returns steps to be shown. The calculation hooks name the passive's own unit
 * second, except in the passive for skills, where it comes first. In OnApplyPostEffect the trigger
 * is the attacker and the target is the unit that was struck.
 */
#include "battle/passives/reactions.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_exp.h"
#include "battle/effects/shown_effects.h"
#include "battle/rules/experience.h"
#include "battle/rules/tech_effects.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using PassiveReactions::AddResult;

// Picks one of the friends beside the unit that have GUARD and can move, each with the same
// chance, or returns null if there is none.
UnitData* PassiveReactions::GetGuardUnitData(const UnitData& unit) {
    auto guards = UnitCommonFunc::FriendsAround(unit);
    if (TheBattle().isMultiplayMode())  // the order must be the same for all players
        std::ranges::stable_sort(guards, [](const auto* a, const auto* b) { return ByAgi(*a, *b); });
    // Erasing keeps the order of those that remain, so the sorted order still holds when the drawn
    // number is used as an index.
    std::erase_if(guards, [](const UnitData* each) { return !each->Has(GUARD) || each->IsNoMoveUnit(); });
    // Leaves before the draw, so no random number is used up and the range of the draw is at least
    // 1.
    if (guards.empty()) return nullptr;
    const int drawn = RandomGenerater::Next(static_cast<int>(guards.size()), false);
    return guards[static_cast<std::size_t>(drawn)];
}

// ---- Results

ResultPerUnit& PassiveReactions::AddResult(AttackBase& attack, UnitData& trigger, UnitData& target) {
    return attack.AddResultPerUnit(trigger, target, 100, false);
}
// Only gives the amount to the receiving unit; the other unit is named as the source and loses
// nothing through this effect. A positive amount heals, whereas ThrowAllBack passes a negative one
// to hurt.
void PassiveReactions::Drain(AttackBase& attack, UnitData& from, UnitData& to, int amount,
                             EffectHP::DamageType shownAs) {
    AddResult(attack, from, to)
        .targetEffects.push_back(
            std::make_shared<EffectHP>(&attack, from, to, amount, EffectHP::Kind{.damageType = shownAs}));
}
void PassiveReactions::ThrowBack(AttackBase& attack, UnitData& from, UnitData& at, int damage,
                                 bool isImputed) {
    // The technology of the unit that throws the damage back can change the amount. The fraction
    // is then cut off, not rounded: 12.7 becomes 12.
    const float rest = TechEffectJudgment::GetValue_2501011(from, static_cast<float>(damage));
    ThrowAllBack(attack, from, at, FloorToInt(rest), isImputed);
}
// Throws back the amount as given, past the technology that ThrowBack applies.
void PassiveReactions::ThrowAllBack(AttackBase& attack, UnitData& from, UnitData& at, int damage,
                                    bool isImputed) {
    ResultPerUnit& result = AddResult(attack, from, at);
    result.targetEffects.push_back(isImputed
                                       ? std::make_shared<EffectHPByImpute>(attack, from, at, -damage, false)
                                       : std::make_shared<EffectHP>(&attack, from, at, -damage));
    // The lambda keeps a reference to the result and counts the experience when the effect calls
    // it, not now. The result must therefore stay at its address in the attack for as long as the
    // effect can be run.
    result.targetEffects.push_back(
        std::make_shared<EffectArmorExp>(at, [&result] { return UnitCommonFunc::CaculateArmorExp(result); }));
    // The same cause is set for each passive that comes through here, RETRIBUTION included.
    at.SetCauseOfDamage(PHYSICAL_REFLECTION);
}

// Adds a flat amount, not a percentage: a total of 30 turns 120 into 150. The struck unit is
// handed over as the one for which the passives were at work.
float AddsDamage::OnGetCalculatedFloatByUnitData(UnitData& struck, float damage, bool isSimulate) {
    return static_cast<float>(GetTotalSpActionValue(isSimulate, std::array{&struck})) + damage;
}

namespace {

// Takes a percentage and rounds it to a whole number: 333 at 15 percent is 49.95, so 50. The
// product is formed in 64 bits because it can outgrow an int: 30,000,000 times 100 is
// 3,000,000,000.
int Part(int damage, int percent) {
    return RoundToInt(static_cast<float>(static_cast<std::int64_t>(damage) * percent) / 100);
}
bool IsWounded(const UnitData& unit) {
    const UserUnit& hero = unit.userUnit();
    // Strictly less, so a unit at its maximum or above it doesn't count as wounded.
    return hero.res()[UnitResType::HP] < hero.maxRes()[UnitResType::HP];
}

// Gives the condition, or the first one that the passive's entry in the tables names.
void Give(const SpActionBase& passive, ResultPerUnit& result, UnitData& from, UnitData& to,
          Conditions condition = Conditions::NONE) {
    // NONE serves as the mark for "not named", so a caller can't use it to ask for no condition.
    // The entry's second condition is left to passives that read it themselves.
    if (condition == Conditions::NONE) condition = static_cast<Conditions>(passive.condition1);
    for (EffectBase::Pointer& effect : EffectCondition::GetEffectCondition(from, to, condition))
        result.targetEffects.push_back(std::move(effect));
}

// ---- Passives of the attacker

struct SpAction067 : SpActionBase {
    // Uses the passive's own value alone, unlike SpAction518, which takes the total. With a value
    // of 15, a blow of 200 gives back 30.
    void OnCalculateBy2Unit2Value(UnitData& struck, UnitData& self, AttackBase& attack, int damage,
                                  bool) override {
        if (IsWounded(self)) PassiveReactions::Drain(attack, struck, self, Part(damage, spActionValue()));
    }
};
struct SpAction706 final : SpAction067 {  // the first blow is also sure to hit
    float GetAttackSuccessRate(UnitData&, UnitData&, int attackIdx, AttackProcess&, float value) override {
        // Blows are counted from 0, so later blows keep the rate they came with. The drain is
        // inherited from SpAction067.
        return attackIdx == 0 ? 100 : value;
    }
};
struct SpAction518 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& struck, UnitData& self, AttackBase& attack, int damage,
                                  bool isSimulate) override {
        if (!IsWounded(self)) return;
        // The total also counts passives that share the behaviour, and needs isSimulate so that a
        // forecast is told apart from a real blow.
        const int percent = GetTotalSpActionValue(isSimulate, std::array{&struck});
        PassiveReactions::Drain(attack, struck, self, Part(damage, percent));
    }
};
struct SpAction536 final : SpActionBase {  // heals more the more enemies stand around the unit
    void OnCalculateBy2Unit2Value(UnitData&, UnitData& self, AttackBase& attack, int damage, bool) override {
        const UserUnit& hero = self.userUnit();  // hit points can lie above the maximum, and stay there
        if (hero.res()[UnitResType::HP] - damage >= hero.maxRes()[UnitResType::HP]) return;
        const int enemies =
            UnitCommonFunc::CountUnitOn9ZOC(self, UnitCommonFunc::GetOppositGroup(self.unitSide()));
        // Each enemy adds the full value to the percentage: three enemies and a value of 5 make 15
        // percent, so a blow of 400 heals 60. With no enemy around, the amount is 0 and no effect
        // is added. The unit is its own source, as nothing is taken from the target.
        const int amount = Part(damage, enemies * spActionValue());
        if (amount > 0) PassiveReactions::Drain(attack, self, self, amount, EffectHP::DamageType::heal);
    }
};
struct SpAction276 final : SpActionBase {  // for skills
    // The passive's unit comes first and the struck one second, the reverse of the passives for
    // blows above. Swapping them would heal the wrong unit.
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& struck, AttackBase& attack, int damage,
                                  bool) override {
        if (!IsWounded(self)) return;
        const int amount = Part(damage, GetTotalSpActionValue(false, std::array{&struck}));
        if (amount > 0) PassiveReactions::Drain(attack, struck, self, amount, EffectHP::DamageType::heal);
    }
};

struct SpAction267 final : AddsDamage {
    // The extra damage comes from AddsDamage during the calculation; the condition follows once
    // the result is there.
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        Give(*this, result, result.triggerUnitData, result.targetUnitData);
    }
};
struct SpAction268 final : AddsDamage {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float) override {
        // The healing is the passive's value itself, not a part of the damage: a value of 40 heals
        // 40 after a weak blow as after a strong one. The attack is tested first because Drain
        // takes it by reference.
        if (attack && IsWounded(result.triggerUnitData))
            PassiveReactions::Drain(*attack, result.targetUnitData, result.triggerUnitData, spActionValue());
    }
};

struct SpAction271 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        Give(*this, result, result.triggerUnitData, result.targetUnitData);
        result.targetUnitData.RemoveAppliedPassives(DEBUFF_ON_ART, UnitCommonFunc::currentAttackCount);
    }
};
template <Conditions condition>
struct GivesByChance final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        // Draws from 0 to 99, so a value of 30 succeeds on 0 to 29, which is 30 percent. The
        // number is drawn even if the value is 0 or 100, so the sequence of random numbers doesn't
        // depend on the value.
        const int drawn = RandomGenerater::Next(100, false);
        if (drawn < spActionValue())
            Give(*this, result, result.triggerUnitData, result.targetUnitData, condition);
    }
};

struct SpAction479 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        Give(*this, result, result.triggerUnitData, result.targetUnitData, Conditions::ELECTRIC_SHOCK_ID);
    }
};

// The blow also burns magic points, but only one when the target stands behind a wall of flame.
class SpAction477 final : public SpActionBase {
public:
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        UnitData& struck = result.targetUnitData;
        // This is the amount for a target behind a wall of flame. Otherwise it is replaced by a
        // part of the raw damage, limited by the magic points left: raw damage of 300 at 10
        // percent asks for 30, but a target with 12 loses 12.
        m_burnt = 1;
        if (!struck.HasAnyConditions({Conditions::WALL_OF_FLAME_ID, Conditions::WALL_OF_FLAME_RUNE_ID}))
            m_burnt = std::min(struck.userUnit().res()[UnitResType::MP],
                               Part(result.rawDamage, GetTotalSpActionValue(false, std::array{&struck})));
        result.targetEffects.push_back(std::make_shared<EffectMP>(result.triggerUnitData, struck, -m_burnt));
    }
    // Tells how much the latest blow burnt, so it is meaningful only after OnApplyPostEffect;
    // before that it is 0.
    int OnGetStaticValue() override { return m_burnt; }

private:
    int m_burnt = 0;
};

// The unit gives itself the conditions that the passive's entries name, before it strikes: two for each
// entry, or one before skills.
struct Prepares final : SpActionBase {
    std::vector<Step> OnDo() override {
        UnitData& self = *unitData();
        // The answer is dropped. The call must stay ahead of GetAppliedPassives, whose list the
        // loop below goes through.
        OnGetCalculatedBoolResult(false, std::array{&self});
        // The type is offered under two ids, so the passive asks for its own to find out which
        // applied passives to gather and whether the second condition counts.
        const auto kind = static_cast<EnumData::spAction>(id());
        std::vector<Step> steps;
        const auto add = [&](int condition) {
            for (EffectBase::Pointer& effect :
                 EffectCondition::GetEffectCondition(self, self, static_cast<Conditions>(condition)))
                steps.push_back({std::move(effect)});
        };
        // Goes through all applied passives of this kind, not just this one: two of them ask for
        // four conditions before a blow and for two before a skill.
        for (const auto& passive : self.GetAppliedPassives(kind)) {
            add(passive->condition1);
            if (kind == BUFF_DEBUFF_ON_ATK) add(passive->condition2);
        }
        return steps;
    }
};

// ---- Passives of the unit that is struck

// The kinds of blows that are thrown back.
enum class Blows { all, melee, shots };
template <Blows blows>
struct ThrowsBack final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& attacker, UnitData& self, AttackBase& attack, int damage,
                                  bool isSimulate) override {
        const bool isShot = attacker.userUnit().isProjectile();
        // Blows::all skips the comparison. For melee the right side is false, so a shot ends the
        // call; for shots it is true, so a blow at close quarters does. Attackers that count as
        // no-move units are spared by each kind.
        if (attacker.IsNoMoveUnit() || (blows != Blows::all && isShot != (blows == Blows::shots))) return;
        const int part = Part(damage, GetTotalSpActionValue(isSimulate, std::array{&self}));
        // Only the melee kind uses a plain EffectHP; the other two send the damage as imputed. A
        // blow of 250 at 20 percent hands 50 to ThrowBack, which may still change it.
        if (part > 0) PassiveReactions::ThrowBack(attack, self, attacker, part, blows != Blows::melee);
    }
};

// A unit that is struck down hurts its attacker.
struct SpAction456 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& attacker, UnitData& self, AttackBase& attack, int,
                                  bool) override {
        // Measured by the unit's maximum hit points, so the strength of the blow plays no part: a
        // maximum of 1500 and a value of 20 make 300. ThrowAllBack passes that on without the
        // technology's change.
        const int damage = Part(self.userUnit().maxRes()[UnitResType::HP], spActionValue());
        if (damage > 0) PassiveReactions::ThrowAllBack(attack, self, attacker, damage, false);
    }
};

// The blows of attackers with an electric shock heal the unit.
struct SpAction478 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float) override {
        UnitData& self = result.targetUnitData;
        const int amount = Part(result.rawDamage, GetTotalSpActionValue(false, std::array{&self}));
        // The heal joins the result of the blow itself. Drain would add a separate result, and it
        // needs an attack to refer to, while this hook gets a pointer.
        if (amount > 0)
            result.targetEffects.push_back(
                std::make_shared<EffectHP>(attack, result.triggerUnitData, self, amount,
                                           EffectHP::Kind{.damageType = EffectHP::DamageType::heal}));
    }
};

// An enemy within the unit's reach takes three tenths of the damage: the one with the fewest hit points.
// There must be at least two.
struct SpAction065 final : SpActionBase {
    // Returns the damage that is left for the unit itself. The other's share is measured on the
    // raw damage but taken off the calculated one: with 200 raw and 180 calculated, the other
    // takes 60 and the unit 120.
    int OnGetCalculatedIntBy2Unit2Value(UnitData& attacker, UnitData& self, AttackBase& attack, int damage,
                                        int rawDamage, bool) override {
        UnitData* const other = FindImputeDamageTarget(self);
        if (!other) {
            // With nobody to take a share, the passive is struck from the applied ones for this
            // blow, and the damage stays whole.
            self.RemoveAppliedPassives(IMPUTE_DAMAGE, attack.attackIdx);
            return damage;
        }
        const int part = RoundToInt(static_cast<float>(rawDamage) * 0.3f);
        AddResult(attack, self, *other)
            .targetEffects.push_back(std::make_shared<EffectHPByImpute>(attack, self, *other, -part, false));
        attacker.SetCauseOfDamage(IMPUTE_DAMAGE);
        return damage - part;
    }

private:
    static UnitData* FindImputeDamageTarget(const UnitData& self) {
        std::vector<UnitData*> units;
        for (const IntVector2 gridPos : self.GetAttackableGrid(self.gridPos())) {
            UnitData* const unit =
                UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(self.unitSide()));
            // A unit can be found on more than one tile. It must be listed once, or a single enemy
            // could pass for the two that are needed.
            if (unit && unit->isAlive() && !unit->IsNoMoveUnit() &&
                std::ranges::find(units, unit) == units.end())
                units.push_back(unit);
        }
        if (units.size() < 2) return nullptr;
        // The list has at least two entries by now, so there is something to dereference. Among
        // equals the first one found wins, which makes the order of the tiles decide.
        return *std::ranges::min_element(
            units, {}, [](const UnitData* unit) { return unit->userUnit().res()[UnitResType::HP]; });
    }
};

struct SpAction273 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        // The units are swapped compared with the attacker's passives: the struck one gives, the
        // attacker receives.
        Give(*this, result, result.targetUnitData, result.triggerUnitData);
    }
};

// A heal makes the unit weaker for a while, by as much as it was stronger before.
struct SpAction442 final : SpActionBase {
    void OnHeal(EffectBase& heal) override {
        constexpr int turns = 2;
        UnitData& self = *unitData();
        // The old condition is released before the new one is added, both as parts of the heal. In
        // the reverse order, the release could take away what was just given.
        if (self.HasConditions(Conditions::LAST_STAND_SUBSIDE))
            heal.AddEffect(std::make_shared<EffectOneConditionRelease>(
                self, self, Conditions::LAST_STAND_SUBSIDE, turns));
        heal.AddEffect(std::make_shared<EffectCondition>(self, self, Conditions::LAST_STAND_SUBSIDE, 0,
                                                         EffectConditionOptions{.stackCount = turns}));
    }
};

// Enemies beside the fallen unit get an electric shock, unless it was shot.
struct SpAction451 final : SpActionBase {
    std::vector<Step> OnDo() override {
        const UnitData* const hitter = unitData()->lastHitter;
        std::vector<Step> steps;
        // Comes first and is shown for a shot, too. Without a known hitter this step is left out,
        // but the enemies around still get their shock.
        if (hitter) steps.push_back({std::make_shared<EffectDragonAnger>(*hitter, *unitData())});
        if (hitter && hitter->userUnit().isProjectile()) return steps;
        // Enemies with CONDITION_DEF are passed over.
        for (UnitData* const enemy : UnitCommonFunc::EnemiesAround(*unitData()))
            if (!enemy->Has(CONDITION_DEF))
                steps.push_back(
                    {std::make_shared<EffectCondition>(*unitData(), *enemy, Conditions::ELECTRIC_SHOCK_ID)});
        return steps;
    }
};

// One type can stand under several ids, as SpAction276, Prepares and ThrowsBack for all blows do.
// Such a type must not take its id for granted; Prepares asks id() for that reason.
const bool offeredReactions[] = {
    SpActionBase::Offer<SpAction065>(ToInt(IMPUTE_DAMAGE)),
    SpActionBase::Offer<SpAction067>(ToInt(BLOODSUCK_ATK)),
    SpActionBase::Offer<SpAction706>(ToInt(COUNTER_ATTACK_SURELY)),
    SpActionBase::Offer<SpAction518>(ToInt(BLOODSUCK_ATK_RUNE)),
    SpActionBase::Offer<SpAction276>(ToInt(BLOODSUCK_ART_RUNE)),
    SpActionBase::Offer<SpAction536>(ToInt(MASSACRE)),
    SpActionBase::Offer<SpAction477>(ToInt(DESTROY_MP_ATK)),
    SpActionBase::Offer<SpAction479>(ToInt(ELECTRIC_SHOCK_PER)),
    SpActionBase::Offer<ThrowsBack<Blows::all>>(ToInt(PHYSICAL_REFLECTION)),
    SpActionBase::Offer<ThrowsBack<Blows::all>>(ToInt(SUPPORT_ATK_REFLECTION)),
    SpActionBase::Offer<ThrowsBack<Blows::melee>>(ToInt(MELEE_DMG_REFLECTION_RUNE)),
    SpActionBase::Offer<ThrowsBack<Blows::shots>>(ToInt(PROJECTILE_DMG_REFLECTION_RUNE)),
    SpActionBase::Offer<SpAction456>(ToInt(RETRIBUTION)),
    SpActionBase::Offer<SpAction478>(ToInt(RECHARGE)),
    SpActionBase::Offer<AddsDamage>(ToInt(DMG_ON_ATK)),
    SpActionBase::Offer<SpAction267>(ToInt(DEBUF_DMG_ON_ATK)),
    SpActionBase::Offer<SpAction268>(ToInt(ABSORB_DMG_ON_ATK)),
    SpActionBase::Offer<Prepares>(ToInt(BUFF_DEBUFF_ON_ATK)),
    SpActionBase::Offer<Prepares>(ToInt(BUFF_ON_ART)),
    SpActionBase::Offer<SpAction271>(ToInt(DEBUFF_ON_ART)),
    SpActionBase::Offer<SpAction273>(ToInt(DEBUF_ON_DEF)),
    SpActionBase::Offer<GivesByChance<Conditions::BLINDNESS_ID>>(ToInt(BLINDNESS_ON_ATK)),
    SpActionBase::Offer<GivesByChance<Conditions::BURNS_ID>>(ToInt(BURNS_ON_ATK)),
    SpActionBase::Offer<SpAction276>(ToInt(ABSORB_ON_ART)),
    SpActionBase::Offer<SpAction442>(ToInt(LAST_STAND)),
    SpActionBase::Offer<SpAction451>(ToInt(DRAGON_ANGER)),
};

}  // namespace
