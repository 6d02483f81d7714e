/*
 * Works out the raw damage of one skill hit. GetRawSkillDamage answers for facilities at once and
 * otherwise lets SkillDamage choose between weapons and wits by the skill's damage type. WorkOut
 * then carries one running value, held in m_damage, from the base formula through passives,
 * weather, random spread, luck and conditions to a minimum and a rounding. The steps overwrite,
 * scale or clamp that value, so their order is part of the rules. GetEPSkillRawDamage enters the
 * same path with weapons forced.
 */
#include "battle/rules/attack_result.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/game_mode.h"
#include "battle/rules/passive_chain.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/tech_effects.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "data/condition_util.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::damageType;
using EnumData::Skills;
using EnumData::SkillTypes;
using EnumData::UnitResType;
using UnitCommonFunc::SkillHit;
using enum EnumData::spAction;

namespace {

// Skill damage goes by attack and defence for skills that strike with weapons, and by intelligence for the
// others. Each kind has passives of its own.
class SkillDamage {
public:
    // The hit is kept by reference and must outlive this object, as it does in the calls at the
    // end of the file. Its skillId must have a row, which is dereferenced at once.
    SkillDamage(const SkillHit& hit, bool isPhysical)
        : m_hit(hit),
          m_skill(*Rows<Skill>()[hit.skillId]),
          m_isPhysical(isPhysical),
          m_damage{hit.attacker, hit.defender, hit.isSimulate, hit.skillId} {
        // GUARD counts just while it is at work. ApplyLuck and ApplyLastPassives both rely on this
        // flag.
        const SpActionBase* const guard = hit.defender.Get(GUARD);
        m_isGuarded = guard && guard->isAtWork;
    }

    int WorkOut() {
        // With ART_DEF_IGNORE the passive supplies the damage itself. Base formula, weather,
        // spread, luck, conditions and the game mode's multiplier are skipped; two passive steps
        // and the minimum at the end still apply.
        if (SpActionBase* const ignorant = Attacker().Get(ART_DEF_IGNORE)) {
            m_damage.value = static_cast<float>(ignorant->OnGetCalculatedResult(m_hit.defender));
            m_damage.AttackerVersus({NEAR_ATK_UP});
            m_damage.Defender({MAX_DEF_PCT});
        } else {
            m_isPhysical ? StrikeWithWeapons() : StrikeWithWits();
            ApplyAttackersPassives();
            ApplyDefendersPassives();
            ApplyWeather();
            m_damage.DefenderBySkill({MULTI_ART_DMG_DOWN_PCT});
            if (m_hit.castCount > 0 && !Attacker().Has(CONTINUOUS_ART_UP))
                Take(ClientConst::doubleSkillEffectRate);
            // The spread comes before luck, so a critical hit multiplies the value that was
            // already varied.
            const int random = RandomGenerater::Next(CurrentGameModeRule().randDmg, m_hit.isSimulate);
            m_damage.value = UnitCommonFunc::Spread(m_damage.value, random);
            ApplyLuck();
            ApplyLastPassives();
            ApplyConditions();
        }
        return RoundToInt(std::max(float{ClientConst::minDmgHp}, m_damage.value));
    }

private:
    const UnitData& Attacker() const { return m_hit.attacker; }
    const UnitData& Defender() const { return m_hit.defender; }
    bool IsSkill(Skills id) const { return m_skill.id == ToInt(id); }
    bool IsOfType(SkillTypes type) const { return m_skill.skillType == ToInt(type); }
    void Take(int percent) { m_damage.value = m_damage.value * static_cast<float>(percent) / 100; }
    // GetTileJobDefenese works as a percentage: a stat of 250 at 120 gives 300. The result is
    // rounded here, before the two sides are compared.
    static int OnTile(const UnitData& unit, int stat) {
        return RoundToInt(static_cast<float>(stat * unit.GetTileJobDefenese()) / 100);
    }

    void StrikeWithWits() {
        const UserUnit& hero = Attacker().userUnit();
        const int inte = Attacker().Has(ATK_STAT_CONVERT) ? std::max(hero.inte(), hero.atk()) : hero.inte();
        // Fixed damage counts the defender's intelligence as 0, so the defender's stat and tile
        // don't lessen it here.
        const bool isFixed = m_skill.damageType == ToInt(damageType::FIXED_DAMAGE);
        const int lead =
            OnTile(Attacker(), inte) - OnTile(Defender(), isFixed ? 0 : Defender().userUnit().inte());
        // The rule's sRawDmg is in ten-thousandths. At level 20, a lead of 100 and sRawDmg 5000
        // give 45 + 50 = 95, and a skillPower of 120 makes it 114. A large negative lead can take
        // the value below 0, which stands until ApplyLuck.
        const float weight = static_cast<float>(CurrentGameModeRule().sRawDmg) / 10000;
        m_damage.value = static_cast<float>(hero.level() + 25) + static_cast<float>(lead) * weight;
        Take(m_skill.skillPower);
        Take(hero.job()->skillFold);
    }
    void StrikeWithWeapons() {
        const UserUnit& hero = Attacker().userUnit();
        int atk = Attacker().Has(ATK_STAT_CONVERT) ? std::max(hero.inte(), hero.atk()) : hero.atk();
        atk = TechEffectJudgment::GetIncreasedAtkAsTech(hero.uid, *hero.job(), OnTile(Attacker(), atk));
        // A converted defence replaces the hero's own but is still scaled by the tile below.
        SpActionBase* const converted = Defender().Get(DEF_STAT_CONVERT);
        const int def =
            converted ? converted->OnGetCalculatedResult(m_hit.defender) : Defender().userUnit().def();
        const float weight = static_cast<float>(CurrentGameModeRule().pRawDmg) / 10000;
        // The base is held at 1 or more before the percentages. At level 20 with pRawDmg 5000,
        // attack 300 against defence 200 gives 50 + 50 = 100; attack 100 against 400 gives 50 -
        // 150 = -100, which becomes 1.
        m_damage.value = std::max(1.0f, static_cast<float>(hero.level() + 30) +
                                            static_cast<float>(atk - OnTile(Defender(), def)) * weight);
        Take(m_skill.skillPower);
        if (!Attacker().Has(JOB_RELATION_IGNORE))
            Take(UnitCommonFunc::GetJobRelation(hero, Defender().userUnit()));
        Take(hero.job()->skillFold);
    }

    void ApplyAttackersPassives() {
        m_damage.AttackerBySkill({FIRE_ASS, WIND_ASS});
        if (!m_isPhysical)
            m_damage.AttackerBySkill({WIND_ASS_SPECIAL, FIRE_ASS_SPECIAL, WATER_ASS_SPECIALIZE});
        m_damage.AttackerBySkill({WATER_ASS, GROUND_ASS, DISTURB_ASS});
        if (!m_isPhysical) m_damage.AttackerBySkill({CONTINUOUS_DISTURB_ASS});
        m_damage.AttackerBySkill({ELEMENT_ASS, ART_POWER_ASS});
        if (!m_isPhysical && Attacker().unitSide() == runningBattle.currentTurnOwner)
            m_damage.AttackerBySkill({GO_GETTER});
        m_damage.AttackerBySkill({FIRE6_ATK_UP});

        const auto isSingleCaster = [this](EnumData::spAction id) { return Attacker().Has(id); };
        const auto singleCasts = {FIRE_ASS_NOT_CONTINUOUS_ART, WIND_ASS_NOT_CONTINUOUS_ART,
                                  DISTURB_ASS_NOT_CONTINUOUS_ART, WATER_ASS_NOT_CONTINUOUS_ART};
        m_damage.AttackerBySkill(singleCasts);
        // Owning one of the four is enough to shut out the general passive, whatever the type of
        // this skill, since Has is given no skill.
        if (std::ranges::none_of(singleCasts, isSingleCaster))
            m_damage.AttackerBySkill({ART_POWER_ASS_NOT_CONTINUOUS_ART});
        m_damage.AttackerBySkillVersus({INSCRUTABLE_STRATAGEM});
        m_damage.AttackerBySkill({FIRE_ART_SPECIALIZE, WIND_ART_SPECIALIZE, WATER_ART_SPECIALIZE});

        // TakesBlood confirms that the attacker has TURN_HEAL_TO_ATK, so it must be asked before
        // the result of Get is dereferenced. GOD1 draws on the passive just at attackIdx 0. The
        // damage loses its fraction before the passive receives it.
        if (!m_isPhysical && UnitCommonFunc::TakesBlood(Attacker(), m_skill.id, m_hit.isAimedAt) &&
            (SkillUtil::IsAttackSkill(m_skill.id) || (IsSkill(Skills::GOD1) && m_hit.attackIdx == 0)))
            m_damage.value =
                static_cast<float>(Attacker()
                                       .Get(TURN_HEAL_TO_ATK)
                                       ->OnGetCalculatedInt(TruncToInt(m_damage.value), m_hit.isSimulate));
        m_damage.AttackerVersus({MAJESTIC});
    }

    void ApplyDefendersPassives() {
        m_damage.DefenderBySkill({ART_DMG_RED_PCT});
        if (!m_isPhysical) m_damage.Defender({PLAY_IT_BY_EAR});
        m_damage.Defender({DMG_UP_ALL, WEAK_IN_SKILLS});
        m_damage.DefenderBySkill({WEAK_IN_DISTURB, WEAK_IN_ELEMENTAL, ART_DMG_DECREASE_PCT, ART_DMG_RED,
                                  ART_DMG_RED_ON_DEF2, ART_DMG_RED_ON_DEF2_RUNE});
        // For wits these two come before the freezing cut, for weapons after it and after
        // TEMPTATION_DAMAGE_ASS. Merging the two branches would change the order of the steps.
        if (!m_isPhysical) m_damage.AttackerVersus({WEAKPOINT_ATK, MATTERS_WORSE});
        // Freezing takes off 70 percent, so 200 becomes 60.
        if (Defender().HasConditions(Conditions::FREEZING) &&
            (IsOfType(SkillTypes::ENVOY) || SkillUtil::IsAttackSkill(m_skill.id)))
            m_damage.value += m_damage.value * -0.7f;
        m_damage.DefenderVersus({AUTHORITY});
        m_damage.AttackerBySkill({TEMPTATION_DAMAGE_ASS});
        if (m_isPhysical) m_damage.AttackerVersus({WEAKPOINT_ATK, MATTERS_WORSE});
        m_damage.DefenderBySkill({FIRE_DMG_RED_PCT, WIND_DMG_RED_PCT, WATER_DMG_RED_PCT, EARTH_DMG_RED_PCT});
        if (!m_isPhysical) m_damage.AttackersDamage({DESERTWAR_ASS});
        m_damage.value = TechEffectJudgment::GetValue_2500030(Defender(), m_damage.value, m_skill.id);
        if (!m_isPhysical)
            m_damage.value = TechEffectJudgment::GetValue_2500027(Defender(), m_damage.value, m_skill.id);
        m_damage.AttackerBySkill({ANNIHILATION_ART_POWER_ASS});
    }

    void ApplyWeather() {
        using enum Zorvik::Weather;
        // A skill has one type and the battle one weather, so at most one pair matches and the
        // bonus applies once: 100 becomes 115. Storm is listed twice because it favours two types.
        constexpr std::pair<Zorvik::Weather, SkillTypes> favours[] = {
            {serenity, SkillTypes::ATK_FIRE}, {cloud, SkillTypes::ATK_GROUND}, {rain, SkillTypes::ATK_WATER},
            {snow, SkillTypes::ATK_WIND},     {storm, SkillTypes::ATK_WATER},  {storm, SkillTypes::ATK_WIND}};
        for (const auto& [weather, type] : favours)
            if (runningBattle.weather == weather && IsOfType(type)) m_damage.value *= 1.15f;
    }

    // Luck: critical hits, second casts, and the passives that lessen their damage or avert it.
    void ApplyLuck() {
        // A pierced hit can't be averted by the passives in avoid. A guard at work sets this from
        // the start; its own passive has its turn later, in ApplyLastPassives.
        bool isPierced = m_isGuarded;
        if (m_isPhysical) {
            if (IsSkill(Skills::ATK17)) {
                const bool isBleeding = Defender().HasConditions(Conditions::BLEEDING);
                const bool isPoisoned = Defender().HasConditions(Conditions::DEADLY_POISON_ID);
                constexpr float bonus = ClientConst::skillAtk17BonusDmgRate / 100.0f;
                // The bonuses add up instead of compounding: with a rate of 20, both conditions
                // together give 1.4, not 1.44.
                m_damage.value *= 1 + (isBleeding ? bonus : 0) + (isPoisoned ? bonus : 0);
                isPierced |= isBleeding || isPoisoned;
            }
            // The |= below doesn't stop early, so the random number is drawn even if the hit is
            // pierced already.
            if (const SpActionBase* const forced = Attacker().Get(FORCED_ATK))
                isPierced |= RandomGenerater::Next(100, m_hit.isSimulate) < forced->spActionValue();
        }
        // The static value replaces the damage instead of scaling it. SPECIAL_ATK_DEF is read
        // second and so wins if the defender has both. The percentage passive then works on what
        // is left.
        const auto avoid = [this](EnumData::spAction id) {
            for (const EnumData::spAction defence : {id, SPECIAL_ATK_DEF})
                if (SpActionBase* const passive = Defender().Get(defence))
                    m_damage.value = static_cast<float>(passive->OnGetStaticValue());
            m_damage.Defender({SPECIAL_ATK_DEF_PCT});
        };
        if (m_hit.isCritical) {
            // With a luck factor of 1.1, 200 becomes 330. The averting passives must come after
            // this and the strengthening, or their fixed value would be enlarged.
            m_damage.value = m_damage.value * 1.5f * UnitCommonFunc::GetLuckFactor(Attacker(), Defender());
            m_damage.Attacker({STRENGTHEN_GREATSHOT_ATK});
            if (!isPierced && !Attacker().Has(GREATSHOT_DEF_IGNORE)) avoid(GREATSHOT_DEF);
        }
        if (m_hit.castCount > 0 && !isPierced &&
            !Defender().HasConditions(Conditions::DOUBLE_ART_DEF_CANCELLATION))
            avoid(CONTINUOUS_ART_DEF);
        m_damage.value = std::max(0.0f, m_damage.value);
        // This discards what was reckoned so far, averted hits included. ApplyLastPassives and
        // ApplyConditions still alter the HP that is set here.
        if (SkillUtil::IsRetreatHitTheSkill(m_skill.id))
            m_damage.value = static_cast<float>(Defender().userUnit().res()[UnitResType::HP]);
    }

    void ApplyLastPassives() {
        m_damage.value = TechEffectJudgment::GetValue_2500019(Attacker(), Defender(), m_damage.value);
        m_damage.value = TechEffectJudgment::GetValue_2501019(Defender(), m_damage.value);
        m_damage.AttackerBySkill({ANNIHILATION_ATTACK_SKILL_DAMAGE});
        m_damage.DefenderBySkill({ANNIHILATION_DEFENSE_SKILL_DAMAGE});
        m_damage.AttackerBySkill({ANNIHILATION_ATTACK_NORMAL_SKILL_DAMAGE});
        m_damage.DefenderBySkill({ANNIHILATION_DEFENSE_NORMAL_SKILL_DAMAGE});
        m_damage.AttackerBySkill({ANNIHILATION_ATTACK_ENVOY_SKILL_DAMAGE});
        m_damage.DefenderBySkill({ANNIHILATION_DEFENSE_ENVOY_SKILL_DAMAGE});
        m_damage.AttackerBySkill({ATTACK_SKILL_DAMAGE, ATK_ART_DMG_UP_RUNE});

        if (IsSkill(m_isPhysical ? Skills::BIRD_FIRE_MOMENT : Skills::BIRD_FLY))
            m_damage.AttackerBySkillVersus({VERMILIONBIRD_FLY_POWER});
        m_damage.DefenderBySkill({MAX_DEF_PCT});
        if (m_isGuarded) m_damage.Defender({GUARD});
        m_damage.DefenderBySkill({ART_DMG_RED_PCT_SONG});
        m_damage.AttackerVersus({NEAR_ATK_UP});
        // The part is worked out from the value reached at this point, then added for the first
        // cast and taken off for later ones: with 200 and a part of 30, that is 230 or 170.
        if (SpActionBase* const first = Attacker().Get(MAIN_ATK_UP); first && !m_isPhysical) {
            const float part = first->OnGetCalculatedFloat(m_damage.value, m_hit.isSimulate);
            m_damage.value += m_hit.castCount == 0 ? part : -part;
        }
    }

    void ApplyConditions() {
        const UserUnit& hero = Defender().userUnit();
        // ENVOY skills worked by wits pass over both conditions. Composure acts on the value that
        // patience has raised: with a power of 0.2 each, 100 becomes 120 and then 96.
        if (m_isPhysical || !IsOfType(SkillTypes::ENVOY)) {
            if (const auto& patience = hero.FindUnitCondition(Conditions::PATIENCE))
                m_damage.value += m_damage.value * patience->GetConditionPowerOfTriggerSkill();
            if (const auto& composure = hero.FindUnitCondition(Conditions::COMPOSURE))
                m_damage.value -= m_damage.value * composure->GetConditionPowerOfTriggerSkill();
        }
        if (!m_isPhysical) {
            constexpr int mark = ToInt(Conditions::MARK_OF_FLAME_ID);
            // The percentage is looked up by the number of stacks on the defender; a value of 30
            // turns 100 into 130.
            if (m_skill.damageType != ToInt(damageType::NO_DAMAGE))
                m_damage.value += m_damage.value *
                                  static_cast<float>(ConditionUtil::GetStackConditionValue(
                                      mark, hero.GetConditionStack(mark))) /
                                  100;
            m_damage.DefenderBySkill({GUARD_WEAKNESS});
        }
        // This overrides the steps before it, but the one below still scales the 1: a multipleDmg
        // of 15000 makes it 1.5 before the final minimum and rounding.
        if (UnitCommonFunc::CheckFlameWallAffectedBySkill(m_skill.id, true) &&
            Defender().HasAnyConditions({Conditions::WALL_OF_FLAME_ID, Conditions::WALL_OF_FLAME_RUNE_ID}))
            m_damage.value = 1;
        // MIN_DAMAGE_UP takes the place of the game mode's multiplier, so the two don't stack.
        if (Attacker().Has(MIN_DAMAGE_UP)) {
            m_damage.Attacker({MIN_DAMAGE_UP});
        } else {
            m_damage.value = m_damage.value * static_cast<float>(CurrentGameModeRule().multipleDmg) / 10000;
        }
    }

    const SkillHit& m_hit;
    const Skill& m_skill;
    const bool m_isPhysical;
    bool m_isGuarded;
    PassiveChain m_damage;
};

}  // namespace

// GOD1 qualifies even on a defender it isn't aimed at; other skills need the aim. Skills whose
// effect covers the whole map are ruled out in both cases.
bool UnitCommonFunc::TakesBlood(const UnitData& caster, int skillId, bool isAimedAt) {
    return caster.Has(TURN_HEAL_TO_ATK) && (isAimedAt || skillId == ToInt(Skills::GOD1)) &&
           UserUnit::GetSkillEffectRangeType(skillId) != UserUnit::wholeMap;
}

int UnitCommonFunc::GetRawSkillDamage(const SkillHit& hit) {
    // This count is shared beyond the function, so it is set before a passive is asked for its
    // result.
    currentAttackCount = hit.castCount;
    // A facility's passive settles the damage without SkillDamage. The flag isCritical counts as
    // 1, so a result of 10 becomes 11 on a critical hit.
    if (SpActionBase* const facility = hit.defender.Get(FACILITY))
        return facility->OnGetCalculatedResult(hit.attacker) + hit.isCritical;
    const Skill* const skill = Rows<Skill>()[hit.skillId];
    return SkillDamage(hit, skill->damageType == ToInt(damageType::PHYSICAL_DAMAGE)).WorkOut();
}
// Takes the weapon path whatever the skill's damageType, without the facility case and without
// setting currentAttackCount.
int UnitCommonFunc::GetEPSkillRawDamage(const SkillHit& hit) { return SkillDamage(hit, true).WorkOut(); }
