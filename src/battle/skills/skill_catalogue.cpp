/*
 * Turns a cast into a finished skill. GenerateSkill settles the id and the target, then looks for
 * the skill in a table of rows, and after that in a table of functions. Either way success is
 * settled at once, and what the skill changes is stored as effects and post effects, or in the
 * results of the attack. The shared parts depend on one rule of order: whether the skill hits must
 * be set before Strike, which reads it. A skill in neither table is an error, while a row that
 * idles gives a skill without effects.
 */
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_sp_action.h"
#include "battle/effects/skill_effect.h"
#include "battle/rules/attack_result.h"
#include "battle/rules/skill_util.h"
#include "battle/skills/skill_making.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::UnitResType;
using Effect = SkillEffectBase::Name;
using enum SkillEffectBase::Name;
using enum EnumData::Skills;
using SkillMaking::Draw;
using SkillMaking::DrawAndStrike;

// The first child that is a SkillEffectBase answers, with effects searched before post effects.
// Other children are passed over, and without such a child the skill counts as itself.
int SkillBase::realAdoptedSkillID() const {
    for (const auto* const list : {&effects(), &postEffects()})
        for (const Pointer& child : *list)
            if (const auto* const effect = dynamic_cast<const SkillEffectBase*>(child.get()))
                return effect->realAdoptedSkillID;
    return m_skillID;
}

// The effects add the skills they carry to the list. These are awaited one after another, and this
// skill's own post effects follow when the last has ended.
engine::Routine SkillBase::ShowPostEffect() {
    std::vector<SkillBase*> skills;
    for (const Pointer& child : effects()) child->GetEffect(skills);
    for (SkillBase* const picked : skills) co_await picked->ShowPostEffect();
    co_await EffectBase::ShowPostEffect();
}

// ---- Parts that skills are made of

const Skill& SkillMaking::RowOf(int skillId) {
    if (const Skill* const skill = Rows<Skill>()[skillId]) return *skill;
    throw std::invalid_argument("스킬을 찾을 수 없습니다.");
}
// The draw lies between 0 and 99, so a rate of 100 succeeds in any case and 0 in none; at 70 the
// numbers 0 to 69 succeed. Each call draws anew, so a result that is needed twice has to be kept.
bool SkillMaking::Draw(const SkillCast& cast) { return RandomGenerater::Next(100, false) < cast.successRate; }

// SetHitted has to come first. After a miss the effect is still added, with a change of 0.
void SkillMaking::Strike(SkillBase& skill, const SkillCast& cast, bool isCritical) {
    skill.AddEffect(std::make_shared<EffectHP>(
        cast.attack, cast.caster, cast.target, skill.isHitted() ? cast.skillDamage : 0,
        EffectHP::Kind{.isCritical = isCritical, .isArtificeAttack = true}));
}
void SkillMaking::DrawAndStrike(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(Draw(cast));
    Strike(skill, cast, cast.isCritical && skill.isHitted());
}
void SkillMaking::AddCondition(SkillBase& skill, UnitData& from, UnitData& to, Conditions condition) {
    skill.AddEffect(std::make_shared<EffectCondition>(from, to, condition, skill.skillID()));
}

// ---- Skills that are a row

namespace {

// A part of a skill: one of the skill effects, or just a condition.
struct Part {
    // The constructors are implicit so that a row can name an effect or a condition alone, as in
    // {Poison} or {MARK_OF_FLAME_ID}, or a pair, as in {{Bleeding, BLEEDING}}.
    Part(Effect effect, Conditions condition = Conditions::NONE) : effect(effect), condition(condition) {}
    Part(Conditions condition) : condition(condition) {}
    std::optional<Effect> effect;
    Conditions condition;

    EffectBase::Pointer Make(const SkillCast& cast) const {
        if (effect) return SkillEffectBase::Make(*effect, cast, condition);
        return std::make_shared<EffectCondition>(cast.caster, cast.target, condition, cast.skillId);
    }
};

enum Way {
    strikes,      // deals damage, or misses
    strikesLoud,  // like strikes, but a critical hit is shown as one even when it misses
    works,        // deals no damage, and does nothing when it misses
    surelyWorks,  // like works, but always succeeds
    prepares,     // prepares the caster for a later turn; counts as missed
    idles,        // does nothing here: the skill is carried out elsewhere, or not at all
};

// Both ends belong to the range, and the order is that of the values in Skills. A value added
// between two ends there joins the row here.
struct Range {
    Range(Skills skill) : first(skill), last(skill) {}
    Range(Skills first, Skills last) : first(first), last(last) {}
    Skills first, last;
};

struct Row {
    std::vector<Range> skills;
    Way way;
    // postParts comes first, so a row with parts alone needs an empty {} before them. The row of
    // GOD4 has both: Tiger is an effect, and ConditionHeal a post effect.
    std::vector<Part> postParts = {}, parts = {};  // added when the skill hits; postParts are shown after it
};

}  // namespace

// Null means that no row names the skill, which differs from a row that idles: GenerateSkill goes
// on to the functions for the first, and is done with the second.
static const Row* FindRow(Skills skill) {
    using enum EnumData::Conditions;
    // Inside this function the names of Conditions hide equal names of Skills, which is why a
    // skill such as Skills::WIND_GUIDE_READY is written in full and the condition isn't.
    static const Row rows[] = {
        {{{FIRE1, EARTH5}, FLAME_SHOT, WATER6, EARTH6, DEBUFF2, DEBUFF27, THUNDER_LIGHTNING}, strikes},
        {{DEBUFF14, DEBUFF15, DEBUFF24, DEBUFF25, DEBUFF26}, strikes, {Poison}},
        {{ATK15}, strikesLoud, {{Bleeding, BLEEDING}}},
        {{ATK16}, strikesLoud, {DeadlyPoison}},
        {{ATK17}, strikesLoud},
        {{GOD1, GOD1BOSS}, strikesLoud, {}, {Dragon}},
        {{GOD2, GOD2BOSS}, strikesLoud, {}, {Bird}},
        {{BIRD_FIRE_MOMENT}, strikes, {}, {MARK_OF_FLAME_ID}},

        {{DEBUFF4, DEBUFF5}, works, {{AgiDown, AGI_DOWN}}},
        {{DEBUFF28}, works, {{AgiDown, AGI_DOWN_2}}},
        {{DEBUFF6, DEBUFF7}, works, {{MorDown, MOR_DOWN}}},
        {{DEBUFF29}, works, {{MorDown, MOR_DOWN_2}}},
        {{DEBUFF8, DEBUFF9}, works, {Pressure}},
        {{DEBUFF30}, works, {BigPressure}},
        {{DEBUFF10, DEBUFF11}, works, {{DefDown, DEF_DOWN}}},
        {{DEBUFF31}, works, {{DefDown, DEF_DOWN_2}}},
        {{DEBUFF12, DEBUFF13}, works, {Confuse}},
        {{DEBUFF18}, works, {NoneArtifice}},
        {{DEBUFF19}, works, {}, {Octal}},
        {{DEBUFF20}, works, {Oppression}},
        {{DEBUFF21}, works, {NoneAttack}},
        {{DEBUFF22}, works, {NoneItem}},
        {{DEBUFF23}, works, {{MoveDown, MOVE_DOWN}}},
        {{CURSE}, works, {}, {LifeExchange}},
        {{EMPEROR3}, works, {INDIRECT_ATK_DEF_CANCELLATION}},
        {{EMPEROR4}, works, {DOUBLE_ART_DEF_CANCELLATION}},
        {{EMPEROR5}, works, {CRI_ATK_DEF_CANCELLATION}},
        {{EMPEROR6}, works, {DOUBLE_ATK_DEF_CANCELLATION}},

        {{HEAL1, HEAL2, HEAL3, HEAL4, HEAL5}, works, {}, {HPHeal}},
        {{HEAL6, HEAL7, HEAL12}, works, {}, {MPHeal}},
        {{HEAL8}, works, {}, {ConditionHeal}},
        {{HEAL9}, works, {ConditionHeal}},
        {{HEAL10}, works, {}, {Meditation}},
        {{HEAL11}, works, {}, {ConditionHeal, HPHeal}},
        {{GOD3}, works, {TurtleSnake}},
        {{GOD4}, works, {ConditionHeal}, {Tiger}},

        {{BUFF1}, works, {{MoveUp, MOVE_UP}}},
        {{BUFF15}, works, {{MoveUp, MOVE_UP_2}}},
        {{BUFF2, BUFF3}, works, {{AgiUp, AGI_UP}}},
        {{BUFF16}, works, {{AgiUp, AGI_UP_2}}},
        {{BUFF4, BUFF5}, works, {{MorUp, MOR_UP}}},
        {{BUFF17}, works, {{MorUp, MOR_UP_2}}},
        {{BUFF6, BUFF7, BUFF11}, works, {Shout}},
        {{BUFF18}, works, {BigShout}},
        {{BUFF8, BUFF9}, works, {{DefUp, DEF_UP}}},
        {{BUFF19}, works, {{DefUp, DEF_UP_2}}},
        {{BUFF12}, works, {Ambitious}},
        {{Skills::BERSERK}, works, {Berserk}},
        {{Skills::PATIENCE}, works, {Patience}},
        {{Skills::COMPOSURE}, works, {Composure}},
        {{ESCORT}, works, {Escort}},
        {{SONG1}, works, {AtkDmgDownArea}},
        {{SONG2}, works, {ArtDmgDownArea}},
        {{EMPEROR1}, works, {EmperorDmgUpArea}},
        {{EMPEROR2}, works, {EmperorAccUpArea}},
        {{WEATHER1, WEATHER2, WEATHER3}, works, {}, {WeatherChange}},
        {{BIRD_FIRE_RETURN}, works},

        {{DRAGON_BURP_READY}, prepares, {}, {DRAGON_BURP_READY_ID}},
        {{DRAGON_SPOUT_READY}, prepares, {}, {DRAGON_SPOUT_READY_ID}},
        {{DRAGON_WAVE1_READY}, prepares, {}, {DRAGON_WAVE1_READY_ID}},
        {{DRAGON_WAVE2_READY}, prepares, {}, {DRAGON_WAVE2_READY_ID}},
        {{DRAGON_WRATH_READY}, prepares, {}, {DRAGON_WRATH_READY_ID}},
        {{BIRD_FIRE_PUSH_READY}, prepares, {}, {BIRD_PUSH_READY_ID}},
        {{BIRD_FIRE_PULL_READY}, prepares, {}, {BIRD_PULL_READY_ID}},
        {{BIRD_FLY_READY}, prepares, {}, {BIRD_FLY_READY_ID}},
        {{Skills::WIND_GUIDE_READY}, surelyWorks, {}, {WIND_GUIDE_READY}},
        {{Skills::SHOUT_VERMILIONBIRD_READY}, surelyWorks, {}, {SHOUT_VERMILIONBIRD_READY}},
        {{Skills::SHOUT_BLACKTORTOISE_READY}, surelyWorks, {}, {SHOUT_BLACKTORTOISE_READY}},
        {{Skills::SHOUT_BLUEDRAGON_READY}, surelyWorks, {}, {SHOUT_BLUEDRAGON_READY}},
        {{Skills::SHOUT_WHITETIGER_READY}, surelyWorks, {}, {SHOUT_WHITETIGER_READY}},

        {{FIRE_ARROW,
          {HUGE_SHOT, SNIPING_SHOT},
          {PENETRATION_STRIKE, RUSH_STRIKE},
          {THROW_BEAN, HIGHMULTI_PHYSICAL_STRIKE},
          RANDOM_SHOT,
          PIERCING_SHOT,
          {SCARECROW, DRUM_SUPPLY},
          {REDUCE1, BUFF30}},
         idles},
    };
    // The first row that fits wins, so a skill named in two rows gets the upper one.
    const auto row = std::ranges::find_if(rows, [skill](const Row& each) {
        return std::ranges::any_of(
            each.skills, [skill](const Range& range) { return range.first <= skill && skill <= range.last; });
    });
    return row == std::end(rows) ? nullptr : row;
}

static void Make(SkillBase& skill, const SkillCast& cast, const Row& row) {
    // Nothing is drawn, and the skill keeps its initial state: missed, and without effects.
    if (row.way == idles) return;
    // Draw stands last so that the ways which can't fail don't use up a random number.
    const bool isHit = row.way == surelyWorks || row.way == prepares || Draw(cast);
    // A preparation goes on to its parts although it is stored as missed, so the code below has to
    // ask isHit and not the skill.
    skill.SetHitted(isHit && row.way != prepares);
    if (row.way == strikes || row.way == strikesLoud)
        SkillMaking::Strike(skill, cast, cast.isCritical && (isHit || row.way == strikesLoud));
    if (!isHit) return;
    // A preparation puts its condition on the caster, whatever the target was. The success rate
    // isn't passed on and is 100 here, as the draw is over.
    const SkillCast own{cast.skillId, cast.caster,      row.way == prepares ? cast.caster : cast.target,
                        cast.attack,  cast.skillDamage, cast.isCritical};
    for (const Part& part : row.parts) skill.AddEffect(part.Make(own));
    for (const Part& part : row.postParts) skill.AddPostEffect(part.Make(own));
}

// ---- Skills that are a function

static EffectBase::Pointer HPChange(AttackBase* attack, UnitData& from, UnitData& to, int delta,
                                    EffectHP::DamageType shownAs = EffectHP::DamageType::normal) {
    return std::make_shared<EffectHP>(attack, from, to, delta, EffectHP::Kind{.damageType = shownAs});
}

static void DrainLife(SkillBase& skill, const SkillCast& cast) {
    DrawAndStrike(skill, cast);
    // The damage is below 0, so its negative heals: -80 for the target becomes 80 for the caster.
    // The heal is given no attack to be summed up in.
    if (skill.isHitted())
        skill.AddPostEffect(
            HPChange(nullptr, cast.caster, cast.caster, -cast.skillDamage, EffectHP::DamageType::heal));
}
static void DrainMagic(SkillBase& skill, const SkillCast& cast) {
    // A target whose resource isn't MP is missed without a draw.
    skill.SetHitted(cast.target.userUnit().resourceType() == ToInt(UnitResType::MP) && Draw(cast));
    if (skill.isMissed()) return;
    skill.AddEffect(SkillEffectBase::Make(Intelligence, cast));
    // Here skillDamage counts magic points: -20 for the target, and 20 for the caster as a post
    // effect.
    skill.AddEffect(std::make_shared<EffectMP>(cast.caster, cast.target, cast.skillDamage));
    skill.AddPostEffect(std::make_shared<EffectMP>(cast.caster, cast.caster, -cast.skillDamage));
}

// Burns are drawn separately: they can come without the damage.
static void StrikeAndBurn(SkillBase& skill, const SkillCast& cast) {
    DrawAndStrike(skill, cast);
    // At a rate of 70 percent, 49 percent of casts strike and burn, 21 strike without burning and
    // 21 burn without striking. isHitted tells of the strike alone.
    if (Draw(cast)) skill.AddEffect(SkillEffectBase::Make(Burns, cast));
}
static void StrikeAndBlind(SkillBase& skill, const SkillCast& cast) {
    DrawAndStrike(skill, cast);
    if (Draw(cast)) skill.AddPostEffect(SkillEffectBase::Make(Blindness, cast));
}
// Without an attack there is no damage, and no draw for it.
static void TakePartAndParalyse(SkillBase& skill, const SkillCast& cast) {
    const bool isDamageHit = cast.attack && Draw(cast);
    const bool isParalysed = Draw(cast);
    skill.SetDamageHit(isDamageHit);
    // Without an attack the skill counts as missed even if it paralyses; with one, either success
    // is enough.
    skill.SetHitted(cast.attack && (isDamageHit || isParalysed));
    // Asks isDamageHit and not isHitted, which paralysis alone can set: Strike would then deal the
    // full damage.
    if (isDamageHit) SkillMaking::Strike(skill, cast, false);
    if (isParalysed) skill.AddPostEffect(SkillEffectBase::Make(Paralysis, cast));
}

static void LetActAgain(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(Draw(cast));
    if (skill.isMissed()) return;
    skill.AddEffect(
        std::make_shared<EffectOneConditionRelease>(cast.caster, cast.target, Conditions::FREEZING));
    skill.AddEffect(std::make_shared<SkillEffectReturn>(cast.caster, cast.target, cast.skillId));
}
static void HurryAtACost(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(Draw(cast));
    // After a miss neither the cost nor the gain in movement is added.
    if (skill.isMissed()) return;
    const int cost = SkillUtil::GetHPCostAmount(cast.target);
    skill.AddEffect(HPChange(cast.attack, cast.caster, cast.caster, -cost));
    skill.AddEffect(SkillEffectBase::Make(MoveUp, cast, Conditions::MOVE_UP));
}
// There is no draw and no SetHitted, so the effects are added each time and the skill still counts
// as missed.
static void GrowStrongAtACost(SkillBase& skill, const SkillCast& cast) {
    constexpr int cost = 15;
    skill.AddEffect(HPChange(cast.attack, cast.caster, cast.target, -cost));
    skill.AddEffect(std::make_shared<EffectGiveSpAction>(
        cast.caster, cast.caster,
        EffectGiveSpAction::Gift{.id = EnumData::spAction::PHYSICAL_ATK_UP,
                                 .value = SkillMaking::RowOf(cast.skillId).skillPower,
                                 .origin = SpActionBase::Origin::Skill,
                                 .turnDuration = 1,
                                 .applyCountLimit = 1}));
}

static void MakeSacredPlace(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(true);
    skill.AddEffect(std::make_shared<EffectCreateObject>(cast.caster, cast.target, cast.target.gridPos(),
                                                         EffectCreateObject::sacredPlace));
}
// The caster gains the hit points that the target loses.
static void TakeLife(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(true);
    // The power is a percentage. The product is built in 64 bits, as points times power can go
    // beyond an int; 500 points at a power of 20 give 10000, and 100 after the division.
    const auto part = static_cast<std::int64_t>(cast.target.userUnit().maxRes()[UnitResType::HP]) *
                      SkillMaking::RowOf(cast.skillId).skillPower;
    const int amount = RoundToInt(static_cast<float>(part) / 100);
    // The effects go into the attack's results for a unit, not among the skill's children, so a
    // cast of these skills has to bring an attack.
    const auto result = [&cast](UnitData& to) -> ResultPerUnit& {
        return cast.attack->AddResultPerUnit(cast.caster, to, false, cast.skillId);
    };
    result(cast.target)
        .targetEffects.push_back(std::make_shared<EffectHP>(cast.attack, cast.caster, cast.target, -amount,
                                                            EffectHP::Kind{.isArtificeAttack = true}));
    // An amount of 0 leaves the caster without an entry in the results.
    if (amount > 0)
        result(cast.caster)
            .triggerEffects.push_back(
                HPChange(cast.attack, cast.caster, cast.caster, amount, EffectHP::DamageType::heal));
}

static SkillMaking::Function* FindFunction(Skills skill) {
    using namespace SkillMaking;
    // GenerateSkill asks this table after the rows, so a skill listed here must not lie in any
    // row's range, or its function is never reached.
    static constexpr std::pair<Skills, Function*> functions[] = {
        {FIRE6, StrikeAndBurn},
        {WATER7, StrikeAndBlind},
        {DEBUFF1, DrainLife},
        {DEBUFF3, DrainMagic},
        {DEBUFF16, TakePartAndParalyse},
        {DEBUFF17, TakePartAndParalyse},
        {BUFF10, LetActAgain},
        {MASS_RETURN, LetActAgain},
        {BUFF13, HurryAtACost},
        {HIGH_PHYSICAL_STRIKE, GrowStrongAtACost},
        {LAST_BREATH, MakeSacredPlace},
        {SHOUT_VERMILIONBIRD, TakeLife},
        {SHOUT_BLACKTORTOISE, TakeLife},
        {SHOUT_BLUEDRAGON, TakeLife},
        {SHOUT_WHITETIGER, TakeLife},
        {DRAGON_BURP, BreatheAtTheShocked},
        {DRAGON_SPOUT, BreatheAtTheShocked},
        {DRAGON_WRATH, StrikeTheShocked},
        {DRAGON_EYE, LookWithDragonsEye},
        {DRAGON_WAVE1, PushByStraightWave},
        {DRAGON_WAVE2, PushByDiagonalWave},
        {WIND_GUIDE, BlowAway},
        {BIRD_FIRE_PUSH, PushByBird},
        {BIRD_FIRE_PULL, PullByBird},
        {BIRD_FLY, FlyAtTarget},
        {BIRD_FIRE_CUT, CutMarksOfFlame},
        {BIRD_FIRE_THUNDER1, ThunderWithFire},
        {BIRD_FIRE_THUNDER2, ThunderWithFire},
        {SPAWN, Spawn},
    };
    const auto found = std::ranges::find(functions, skill, &std::pair<Skills, Function*>::first);
    return found == std::end(functions) ? nullptr : found->second;
}

std::shared_ptr<SkillBase> UnitCommonFunc::GenerateSkill(const SkillCast& given) {
    auto id = static_cast<Skills>(given.skillId);
    // These two share the functions of the plain push and pull. The id is replaced before the cast
    // is built, so skillID() of the result gives the plain one as well.
    if (id == BIRD_FLY_PUSH) id = BIRD_FIRE_PUSH;
    if (id == BIRD_FLY_PULL) id = BIRD_FIRE_PULL;
    // Berserk goes to the caster, whatever target was given. The cast is built anew because its
    // units are references, which can't be pointed elsewhere.
    const bool isForCaster = id == Skills::BERSERK;
    const SkillCast cast{ToInt(id),        given.caster,      isForCaster ? given.caster : given.target,
                         given.attack,     given.skillDamage, given.isCritical,
                         given.successRate};
    // Called for its exception: an id without a row in the skill table ends here, before a skill
    // is made.
    SkillMaking::RowOf(cast.skillId);
    auto skill = std::make_shared<SkillBase>(cast);
    if (const Row* const row = FindRow(id)) {
        Make(*skill, cast, *row);
    } else if (SkillMaking::Function* const make = FindFunction(id)) {
        make(*skill, cast);
    } else {
        throw std::invalid_argument("nobody can cast the skill " + std::to_string(cast.skillId));
    }
    return skill;
}
