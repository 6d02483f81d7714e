/*
 * Rates skills for the computer and judges whether casting them on a given target makes sense,
 * mostly from one table searched by skill ID. RowOf finds the row; its gate column serves
 * CanUseSkillOnAi, its weight column and points function serve GetPreference, and its test serves
 * WillAllowUseSkill. The small templates and lambdas ahead of the table are the parts its rows are
 * built from, and they read the caster, the target, the weather or a whole side.
 * CanUseSkillOnState works without the table and checks resources and battle rules. Healing limits
 * come from the tendency of a unit.
 */
#include "battle/ai/skill_choice.h"

#include "battle/ai/unit_ai.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/skills/dragon_skills.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "data/kinds.h"
#include "data/tables/ai.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"
#include "player/goods/user_items.h"
#include "player/user_data.h"
#include "player/user_data_set.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::UnitResType;
using EnumData::unitType;
using nAI::SkillUse;
using Sky = Zorvik::Weather;

namespace {

using U = const SkillUse&;

// ---- Facts about the caster and the target

float Hp(const UnitData& unit) { return unit.userUnit().GetResPercentage(UnitResType::HP); }
// Despite the getter's name this is a fraction, which is why the tests below compare it with
// values such as 0.4.
float Mp(const UnitData& unit) { return unit.userUnit().GetResPercentage(UnitResType::MP); }
bool IsCivil(const UnitData& unit) { return unit.userUnit().jobStyle() == unitType::civilOfficial; }
// Positive when the target outranks the caster: a target of level 30 and a caster of level 25 give
// 5.
int Above(U use) { return use.target.userUnit().level() - use.actor.userUnit().level(); }  // in levels
bool IsHealer(U use) { return Util::IsHealer(use.target.userUnit().jobType()); }
bool Shoots(U use) { return use.target.userUnit().isProjectile(); }
bool IsSafeFromGreatBlows(U use) { return use.target.Has(EnumData::spAction::GREATSHOT_DEF); }

// One listed condition on the target is enough to make this false. Rows list several IDs so that a
// unit already under a related effect is passed over.
template <Conditions... ids>
bool Lacks(U use) {
    return !use.target.HasAnyConditions({ids...});
}
// The same test on the caster. The song and command rows use it, as the conditions they look for
// sit on the caster and not on the target.
template <Conditions... ids>
bool ActorLacks(U use) {
    return !use.actor.HasAnyConditions({ids...});
}

// The nearest enemy is more than two turns away, as far as the target walks.
bool IsFarFromEnemies(U use) {
    QuickPathFinderContext context;
    // The search is built for the target, the unit whose movement would be raised, and not for the
    // caster.
    context.Init(use.target, 255);
    context.BuildFindingArea(true);
    const IntVector2 enemy = UnitCommonFunc::GetClosestEnemyPos(use.target, context);
    // The exact limit is 2.5 times the movement, inclusive: a unit that moves 4 needs a distance
    // of 10 or more. The distance is counted straight across the grid, so detours around obstacles
    // do not add to it.
    return static_cast<float>(use.target.gridPos().ManhattanDistance(enemy)) >=
           2.5f * static_cast<float>(use.target.userUnit().move());
}

// ---- Points. Most skills have a weight, and a bonus when they fit.

using Points = int (*)(U, int weight, int bonus);

// Taking the test as a template argument turns each use into a plain function that fits the Points
// pointer, while the row can still write its test in place. With weight 20 and bonus 10, a fitting
// target gives 30 and another 20.
template <auto fits>
int Plus(U use, int weight, int bonus) {
    return fits(use) ? weight + bonus : weight;
}
// Here the test returns a number: weight 20, bonus 10 and a count of 2 give 40, and a count of 0
// leaves the weight.
template <auto count>
int Times(U use, int weight, int bonus) {
    return weight + count(use) * bonus;
}
// A failed test takes the points away but does not forbid the skill; that is up to the gate and
// isWorth.
template <auto holds>
int Only(U use, int weight, int /*bonus*/) {
    return holds(use) ? weight : 0;
}
// Uses the value that closes the gate in CanUseSkillOnAi, but here it is just a very low number of
// points that goes into the sum with the others.
template <auto holds>
int Unless(U use, int weight, int /*bonus*/) {
    return holds(use) ? -255 : weight;
}
// A skill that hastens a slow unit of a much higher level is worth the bonus alone.
template <auto isSlow>
int Hasten(U use, int weight, int bonus) {
    // The bonus replaces the weight and is not added to it: weight 8 and bonus 20 give 20 for a
    // fitting target and 8 for others.
    return !IsHealer(use) && Above(use) >= 5 && isSlow(use) ? bonus : weight;
}
// The one points function that draws a number, so two calls for the same skill can differ. That
// can break the tie between the two wave preparations, which share one row and one weight.
int PlusChance(U, int weight, int /*bonus*/) { return weight + RandomGenerater::Next(2, true); }

constexpr auto always = [](U) { return true; };
constexpr auto never = [](U) { return false; };
// The limit for a bonus on most effects that need a target in good shape; exactly 0.8 still
// counts.
constexpr auto isHealthy = [](U use) { return Hp(use.target) >= 0.8f; };
constexpr auto isActorHealthy = [](U use) { return Hp(use.actor) >= 0.8f; };
// Lower than the limit of isActorHealthy. In rows that use both, a caster at 0.7 may cast the
// skill but gets no bonus for it.
constexpr auto canActorStandIt = [](U use) { return Hp(use.actor) >= 0.6f; };
constexpr auto isHealthyFighter = [](U use) { return !IsCivil(use.target) && isHealthy(use); };
constexpr auto isHealthyShooter = [](U use) { return Shoots(use) && isHealthy(use); };
constexpr auto canGetStronger = [](U use) { return !IsHealer(use) && isHealthy(use); };
// Shooters are left out on top of the healers and hurt units that canGetStronger rejects.
constexpr auto canGetTougher = [](U use) { return !Shoots(use) && canGetStronger(use); };
constexpr auto isMuchWeaker = [](U use) { return Above(use) <= -10; };
// Rows pair this with isMuchWeaker: for a caster of level 30, a target of level 25 makes the skill
// worth casting, and one of level 20 also earns the bonus.
constexpr auto isWeaker = [](U use) { return Above(use) <= -5; };
constexpr auto isStronger = [](U use) { return Above(use) >= 5; };
constexpr auto isMuchStronger = [](U use) { return Above(use) >= 10; };
// Counts units on the caster's own side, so the target has no influence on the bonus of the
// command skills.
constexpr auto hasWarriors = [](U use) {
    return TroopMan::instance().CountUnitsByUnitType(use.actor.unitSide(), unitType::militaryOfficial) > 0;
};
// A target with GREATSHOT_DEF passes at any health, so hurt units of that kind still bring the
// bonus.
constexpr auto isHealthyOrSafe = [](U use) { return isHealthy(use) || IsSafeFromGreatBlows(use); };
// Compares with the caster's last skill. The rows for the waves use it to give no points to one
// wave right after the other one was prepared.
template <int lastSkill>
constexpr auto hasUsedOther = [](U use) { return use.actor.lastUsedSkillId != lastSkill; };

// ---- Whether a skill is worth casting

constexpr auto needsCure = [](U use) {
    const UnitData& target = use.target;
    // Confusion is worth curing at any health. Poison and lost movement count only above 0.6 of
    // the hit points, so a poisoned target at 0.5 does not pass on that ground.
    return target.HasConditions(Conditions::CONFUSE_ID) ||
           (target.HasConditions(Conditions::NOART_ID) && IsCivil(target) && Mp(target) <= 0.5f) ||
           (target.HasAnyConditions(
                {Conditions::NOMOVE_ID, Conditions::POISON_ID, Conditions::DEADLY_POISON_ID}) &&
            Hp(target) > 0.6f);
};
// The fallback of WillAllowUseSkill, for skills without a row or without a test of their own.
bool NeedsHealing(U use) {
    const Skill* const skill = Rows<Skill>()[use.skillId];
    // The limit belongs to the caster, so two healers can judge the same target differently. A
    // caster without a tendency has the limit 0, and then no target is below it.
    const float limit = nAI::HealsBelow(nAI::GetParts(use.actor).tendency);
    if (skill && skill->skillType == ToInt(EnumData::SkillTypes::HP_HEAL)) return Hp(use.target) < limit;
    if (skill && skill->skillType == ToInt(EnumData::SkillTypes::MP_HEAL)) return Mp(use.target) < limit;
    // Skills that restore neither HP nor MP are not held back here, so a row without a test lets
    // such a skill through.
    return true;
}
// A target that is already poisoned still passes if it has GREATSHOT_DEF.
constexpr auto isPoisonable = [](U use) {
    return Lacks<Conditions::POISON_ID>(use) || IsSafeFromGreatBlows(use);
};
// Units marked isExUnit are ruled out first, whatever conditions they have.
constexpr auto isHoldable = [](U use) {
    return !use.target.isExUnit && (Lacks<Conditions::NOMOVE_ID>(use) || IsSafeFromGreatBlows(use));
};
// Keeps the computer from calling up the weather that already prevails.
template <Sky weather>
constexpr auto isOther = [](U) { return runningBattle.weather != weather; };
constexpr auto hasThunder = [](U) {
    return Util::IsAnyOf(ToInt(runningBattle.weather),
                         {ToInt(Sky::rain), ToInt(Sky::snow), ToInt(Sky::storm)});
};
// Wider than hasThunder by the cloudy sky: under clouds the lightning skill is worth casting
// without a bonus, and in rain, snow or storm it gets the bonus too.
constexpr auto isCloudy = [](U use) { return hasThunder(use) || runningBattle.weather == Sky::cloud; };
// Serves as both the points test and the worth test of the cutting skill, so below the needed
// number of marks the skill has no points and is not cast either.
constexpr auto isMarkedByFlames = [](U use) {
    return use.target.userUnit().GetConditionStack(ToInt(Conditions::MARK_OF_FLAME_ID)) >=
           SkillBirdFireCut::SkillActiveStackCnt;
};
// Looks at the goods of the player who owns the target, not the caster. A target whose uid has no
// user data gives false.
constexpr auto hasWhatHeals = [](U use) {
    const UserData* const owner = UserDataSet::instance().GetUserData(use.target.uid());
    return owner && owner->items->GetItemCount(Ids::healingBean) > 0;
};

using enum Conditions;
// Two of the five boons still leave the skill worth casting; the third ends it. The conditions
// ending in _2 are not counted.
constexpr auto hasFewBoons = [](U use) {
    return std::ranges::count_if(std::array{ATK_UP, INT_UP, AGI_UP, DEF_UP, MOR_UP},
                                 [&](Conditions id) { return use.target.HasConditions(id); }) < 3;
};
// Returns a count, not a yes or no: the row of DEBUFF20 casts below 3 and pays the bonus only at
// 0.
constexpr auto weakenedBy = [](U use) { return use.target.GetDebuffConditionCount(); };

// ---- All skills

using A = AISkill;
using S = Skills;
// Both ends are included. A row that covers several skills gives them the same gate, weight and
// tests.
struct Range {
    constexpr Range(Skills first, Skills last) : first(first), last(last) {}
    // Not explicit, so that a row can name a single skill without braces.
    constexpr Range(Skills only) : Range(only, only) {}
    Skills first, last;
};
// Columns are held as pointers to members, so one table serves every set of weights and the
// caster's own set is applied at the call. Gate and weight may be different columns: WIND5 opens
// with spElement but is paid by spStorm. A row without a gate is refused by CanUseSkillOnAi, yet
// GetPreference and WillAllowUseSkill still use its other fields.
struct Row {
    Range skills;
    int A::*gate;                  // the column that says whether units cast the skill at all; none: never
    int A::*weight;                // the column with the skill's points; none: no points
    Points points = nullptr;       // nullptr: the points are the weight
    bool (*isWorth)(U) = nullptr;  // nullptr: a healing skill is worth it while the target needs healing
};
constexpr int A::*none = nullptr;

// Rows must stay in ascending order of skill ID and must not overlap, since RowOf does a binary
// search. Put a new row where its ID belongs, not next to related skills. A skill without a row
// gets 0 points and, apart from HEAL1 to HEAL5, is closed to the computer.
const Row rows[] = {
    {{S::FIRE1, S::WATER4}, &A::spElement, &A::spElement, nullptr, always},
    {S::WATER5, &A::spOneShot, &A::spOneShot, Plus<isMuchWeaker>, isWeaker},
    {{S::WIND1, S::WIND4}, &A::spElement, &A::spElement, nullptr, always},
    {S::WIND5, &A::spElement, &A::spStorm, nullptr, always},
    {{S::EARTH1, S::EARTH5}, &A::spElement, &A::spElement, nullptr, always},
    {S::DEBUFF1, &A::spDrainHP, &A::spDrainHP, Plus<[](U use) { return Hp(use.actor) <= 0.5f; }>,
     [](U use) { return use.actor.userUnit().jobType() == 1210016 || Hp(use.actor) <= 0.8f; }},
    {S::DEBUFF2, &A::spOneShot, &A::spOneShot, Plus<isMuchWeaker>, isWeaker},
    {S::DEBUFF3, &A::spDrainMP, &A::spDrainMP, Plus<[](U use) { return Mp(use.actor) <= 0.2f; }>,
     [](U use) { return Mp(use.actor) < 0.4f; }},
    {{S::DEBUFF4, S::DEBUFF5}, &A::spAgiDn, &A::spAgiDn, Plus<isHealthyFighter>, Lacks<AGI_DOWN, AGI_DOWN_2>},
    {{S::DEBUFF6, S::DEBUFF7}, &A::spMorDn, &A::spMorDn, Plus<isHealthyFighter>, Lacks<MOR_DOWN, MOR_DOWN_2>},
    {{S::DEBUFF8, S::DEBUFF9},
     &A::spAtkDn,
     &A::spAtkDn,
     Plus<isHealthy>,
     Lacks<ATK_DOWN, INT_DOWN, ATK_DOWN_2, INT_DOWN_2>},
    {{S::DEBUFF10, S::DEBUFF11},
     &A::spDefDn,
     &A::spDefDn,
     Plus<isHealthyShooter>,
     Lacks<DEF_DOWN, DEF_DOWN_2>},
    {{S::DEBUFF12, S::DEBUFF13},
     &A::spConfusion,
     &A::spConfusion,
     Plus<[](U use) { return Hp(use.target) >= 0.5f; }>,
     Lacks<CONFUSE_ID>},
    {{S::DEBUFF14, S::DEBUFF15}, &A::spPoison, &A::spPoison, Plus<isHealthyOrSafe>, isPoisonable},
    {{S::DEBUFF16, S::DEBUFF17}, &A::spNoMov, &A::spNoMov, Plus<isHealthyOrSafe>, isHoldable},
    {S::DEBUFF18, &A::spNoSkill, &A::spNoSkill, Plus<[](U use) { return Mp(use.target) >= 0.5f; }>,
     [](U use) { return IsCivil(use.target) && Lacks<NOART_ID>(use); }},
    {S::DEBUFF19, none, none, nullptr, never},
    {{S::HEAL6, S::HEAL7},
     &A::spHealMP,
     &A::spHealMP,
     Plus<[](U use) { return Mp(use.target) <= 0.2f && isStronger(use) && IsCivil(use.target); }>,
     [](U use) { return Mp(use.target) <= 0.4f && Above(use) >= 2 && IsCivil(use.target); }},
    {{S::HEAL8, S::HEAL9}, &A::cRecover, none, nullptr, needsCure},
    {S::BUFF1, &A::spMovUp, &A::spMovUp2, Hasten<always>,
     [](U use) { return Lacks<MOVE_UP, MOVE_UP_2>(use) && IsFarFromEnemies(use); }},
    {{S::BUFF2, S::BUFF3}, &A::spAgiUp, &A::spAgiUp, Plus<isHealthyFighter>, Lacks<AGI_UP, AGI_UP_2>},
    {{S::BUFF4, S::BUFF5}, &A::spMorUp, &A::spMorUp, Plus<isHealthyFighter>, Lacks<MOR_UP, MOR_UP_2>},
    {{S::BUFF6, S::BUFF7},
     &A::spAtkUp,
     &A::spAtkUp,
     Plus<canGetStronger>,
     Lacks<ATK_UP, INT_UP, ATK_UP_2, INT_UP_2>},
    {{S::BUFF8, S::BUFF9}, &A::spDefUp, &A::spDefUp, Plus<canGetTougher>, Lacks<DEF_UP, DEF_UP_2>},
    {S::BUFF10, &A::spTwoAct, &A::spTwoAct, Plus<[](U use) { return !IsHealer(use) && isMuchStronger(use); }>,
     isStronger},
    {S::WEATHER1, &A::spWeather, &A::spWeather, nullptr, isOther<Sky::rain>},
    {S::WEATHER2, &A::spWeather, &A::spWeather, nullptr, isOther<Sky::serenity>},
    {S::WEATHER3, &A::spWeather, &A::spWeather, nullptr, isOther<Sky::cloud>},
    {S::BUFF11, &A::spAtkUp, &A::spAtkUp, Plus<canGetTougher>, Lacks<ATK_UP, INT_UP, ATK_UP_2, INT_UP_2>},
    {S::HEAL10, &A::spMeditation, &A::spMeditation, Plus<[](U use) { return Mp(use.target) <= 0.2f; }>,
     [](U use) {
         // The hit points left must exceed the skill's power, so a power of 200 needs at least
         // 201. The caster must also be down to 0.4 of its MP.
         return Rows<Skill>()[use.skillId]->skillPower < HpLeft(use.actor) && Mp(use.actor) <= 0.4f;
     }},
    {S::BUFF12, &A::spAllUp, &A::spAllUp,
     Plus<[](U use) { return !IsHealer(use) && Lacks<ATK_UP, INT_UP, AGI_UP, DEF_UP, MOR_UP>(use); }>,
     hasFewBoons},
    {S::GOD1, &A::spGod1, &A::spGod1, nullptr, always},
    {S::GOD2, &A::spGod2, &A::spGod2, nullptr, always},
    {S::GOD3, &A::spGod3, &A::spGod3, nullptr, always},
    {S::GOD4, &A::spGod4, &A::spGod4, nullptr,
     [](U use) {
         // One living unit in need anywhere on the caster's side is enough; the target itself is
         // not looked at.
         return std::ranges::any_of(
             TroopMan::instance().GetUnitsBySide(use.actor.unitSide()),
             [](const UnitData* unit) { return unit->isAlive() && nAI::NeedsHp(*unit); });
     }},
    {S::ESCORT, none, &A::spEscort, Plus<isActorHealthy>,
     [](U use) {
         // The caster must be clearly sturdier than the unit it covers: for a target with 100
         // defence it needs 150, and at least 0.6 of its own hit points.
         return static_cast<float>(use.actor.userUnit().def()) >=
                    1.5f * static_cast<float>(use.target.userUnit().def()) &&
                canActorStandIt(use);
     }},
    {S::BERSERK, none, &A::spBerserk, Plus<isHealthy>, canActorStandIt},
    {{S::HUGE_SHOT, S::SNIPING_SHOT}, none, &A::spPhysic, nullptr, always},
    {{S::PENETRATION_STRIKE, S::RUSH_STRIKE}, none, none, nullptr, never},
    {S::CURSE, none, &A::spCurse, Plus<[](U use) { return HpLeft(use.target) >= 2 * HpLeft(use.actor); }>,
     [](U use) {
         // The test for casting is looser than the one for the bonus: a caster with 200 hit points
         // left may curse a target with 300, but the bonus starts at 400.
         return static_cast<float>(HpLeft(use.target)) >= 1.5f * static_cast<float>(HpLeft(use.actor));
     }},
    {S::HEAL11, none, none, nullptr,
     [](U use) {
         // Either low hit points or a condition to cure will do. The limit is read from the
         // target's tendency here, while NeedsHealing reads the caster's.
         return Hp(use.target) < nAI::HealsBelow(nAI::GetParts(use.target).tendency) || needsCure(use);
     }},
    {S::THROW_BEAN, none, &A::spPhysic, nullptr, hasWhatHeals},
    {{S::PHYSICAL_STRIKE, S::HIGH_PHYSICAL_STRIKE},
     none,
     &A::spPhysic,
     Plus<isActorHealthy>,
     canActorStandIt},
    {S::RANDOM_SHOT, none, &A::spPhysic, nullptr, always},
    {{S::WATER6, S::EARTH6}, &A::spElement, &A::spElement, nullptr, always},
    {S::WATER7, &A::spBlind, &A::spBlind, nullptr, always},
    {S::FIRE_ARROW, none, &A::spPhysic, nullptr, always},
    {S::DEBUFF21, &A::spNoAtk, &A::spNoAtk, Plus<isActorHealthy>,
     [](U use) { return !IsCivil(use.target) && Lacks<NOATK_ID>(use); }},
    {S::DEBUFF22, none, &A::spNoItem, Plus<isActorHealthy>, Lacks<NOITEM_ID>},
    {S::DEBUFF20, &A::spAllDn, &A::spAllDn,
     Plus<[](U use) { return weakenedBy(use) == 0 && isStronger(use); }>,
     [](U use) { return weakenedBy(use) < 3; }},
    {S::DEBUFF23, none, &A::spMovDn, Plus<isStronger>, Lacks<MOVE_DOWN>},
    {S::BUFF13, none, &A::spMovUp, Plus<[](U use) { return !IsHealer(use) && Hp(use.actor) >= 1; }>,
     [](U use) { return Lacks<MOVE_UP>(use) && isActorHealthy(use) && IsFarFromEnemies(use); }},
    {S::MASS_RETURN, none, &A::spTwoAct, Plus<isMuchStronger>, isStronger},
    {S::GOD2BOSS, &A::spGod2, &A::spGod2, nullptr, always},
    {S::GOD1BOSS, &A::spGod1, &A::spGod1, nullptr, always},
    {S::FLAME_SHOT, none, &A::spElement, nullptr, always},
    {S::PIERCING_SHOT, none, &A::spPhysic, nullptr, always},
    {S::HEAL12, none, &A::spHealMP, Plus<[](U use) { return Mp(use.target) <= 0.2f && isStronger(use); }>,
     [](U use) { return Mp(use.target) <= 0.4f; }},
    {S::FIRE6, &A::spIgnSpr, &A::spIgnSpr, nullptr, always},
    {{S::DEBUFF24, S::DEBUFF26}, &A::spPoison, &A::spPoison, Plus<isHealthyOrSafe>, isPoisonable},
    {S::DEBUFF27, &A::spOneShot, &A::spOneShot, Plus<isMuchWeaker>, isWeaker},
    {S::DEBUFF28, &A::spAgiDn2, &A::spAgiDn2,
     Plus<[](U use) { return isHealthyFighter(use) && Lacks<AGI_DOWN>(use); }>, Lacks<AGI_DOWN_2>},
    {S::DEBUFF29, &A::spMorDn2, &A::spMorDn2,
     Plus<[](U use) { return isHealthyFighter(use) && Lacks<MOR_DOWN>(use); }>, Lacks<MOR_DOWN_2>},
    {S::DEBUFF30, &A::spAtkDn2, &A::spAtkDn2,
     Plus<[](U use) { return isHealthy(use) && Lacks<ATK_DOWN, INT_DOWN>(use); }>,
     Lacks<ATK_DOWN_2, INT_DOWN_2>},
    {S::DEBUFF31, &A::spDefDn2, &A::spDefDn2,
     Plus<[](U use) { return isHealthyShooter(use) && Lacks<DEF_DOWN>(use); }>, Lacks<DEF_DOWN_2>},
    {S::BUFF15, &A::spMovUp2, &A::spMovUp2, Hasten<Lacks<MOVE_UP>>,
     [](U use) { return Lacks<MOVE_UP_2>(use) && IsFarFromEnemies(use); }},
    {S::BUFF16, &A::spAgiUp2, &A::spAgiUp2,
     Plus<[](U use) { return isHealthyFighter(use) && Lacks<AGI_UP>(use); }>, Lacks<AGI_UP_2>},
    {S::BUFF17, &A::spMorUp2, &A::spMorUp2,
     Plus<[](U use) { return isHealthyFighter(use) && Lacks<MOR_UP>(use); }>, Lacks<MOR_UP_2>},
    {S::BUFF18, &A::spAtkUp2, &A::spAtkUp2,
     Plus<[](U use) { return canGetStronger(use) && Lacks<ATK_UP, INT_UP>(use); }>,
     Lacks<ATK_UP_2, INT_UP_2>},
    {S::BUFF19, &A::spDefUp2, &A::spDefUp2,
     Plus<[](U use) { return canGetTougher(use) && Lacks<DEF_UP>(use); }>, Lacks<DEF_UP_2>},
    {S::ATK15, &A::spPhysic, &A::spPhysic, Plus<Lacks<BLEEDING>>, always},
    // Score adds the bonus when the blow defeats the target
    {S::ATK16, &A::spPhysic, &A::spPhysic, nullptr, always},
    {S::ATK17, &A::spPhysic, &A::spPhysic,
     Times<[](U use) { return !Lacks<BLEEDING>(use) + !Lacks<DEADLY_POISON_ID>(use); }>, always},
    {S::SONG1, &A::spSong, &A::spSong,
     Plus<[](U use) { return TroopMan::instance().CompareOppositeUnitType(use.actor.unitSide()) > 0; }>,
     ActorLacks<ATK_DMG_DOWN_AREA>},
    {S::SONG2, &A::spSong, &A::spSong,
     Plus<[](U use) { return TroopMan::instance().CompareOppositeUnitType(use.actor.unitSide()) < 0; }>,
     ActorLacks<ART_DMG_DOWN_AREA>},
    {S::EMPEROR1, &A::spCommand1, &A::spCommand1, Plus<hasWarriors>,
     ActorLacks<OWN_ATK_DMG_UP_AREA, OWN_ATK_ACC_UP_AREA>},
    {S::EMPEROR2, &A::spCommand2, &A::spCommand2, Plus<hasWarriors>,
     ActorLacks<OWN_ATK_DMG_UP_AREA, OWN_ATK_ACC_UP_AREA>},
    {S::DRAGON_BURP, &A::spBD1, &A::spBD1, nullptr, always},
    {S::DRAGON_SPOUT, &A::spBD2, &A::spBD2, nullptr, always},
    {S::DRAGON_WAVE1, &A::spBD3, &A::spBD3, Only<hasUsedOther<ToInt(S::DRAGON_WAVE2_READY)>>, always},
    {S::DRAGON_WAVE2, &A::spBD3, &A::spBD3, Only<hasUsedOther<ToInt(S::DRAGON_WAVE1_READY)>>, always},
    {S::DRAGON_WRATH, &A::spBD4, &A::spBD4, nullptr, always},
    {S::DRAGON_EYE, &A::spBD5, &A::spBD5, nullptr, always},
    {S::DRAGON_BURP_READY, &A::spBD1R, &A::spBD1R, nullptr, always},
    {S::DRAGON_SPOUT_READY, &A::spBD2R, &A::spBD2R, nullptr, always},
    {{S::DRAGON_WAVE1_READY, S::DRAGON_WAVE2_READY}, &A::spBD3R, &A::spBD3R, PlusChance, always},
    {S::DRAGON_WRATH_READY, &A::spBD4R, &A::spBD4R, nullptr, always},
    {S::DRAGON_CAST_FAIL, &A::spBDRC, &A::spBDRC},
    {S::THUNDER_LIGHTNING, &A::spThunder, &A::spThunder, Plus<hasThunder>, isCloudy},
    {S::BIRD_FIRE_PUSH_READY, &A::cSpehrePushing, &A::cSpehrePushing},
    {S::BIRD_FIRE_PULL_READY, &A::cSpehrePulling, &A::cSpehrePulling},
    {S::BIRD_FIRE_PUSH, &A::cSpehrePushing, &A::cSpehrePushing},
    {S::BIRD_FIRE_PULL, &A::cSpehrePulling, &A::cSpehrePulling},
    {S::BIRD_FLY, &A::cRVSoaring, &A::cRVSoaring},
    {S::BIRD_FLY_READY, &A::cRVSoaring, &A::cRVSoaring},
    {{S::BIRD_FIRE_THUNDER1, S::BIRD_FIRE_THUNDER2},
     &A::cRVBlooming,
     &A::cRVBlooming,
     Times<[](U use) { return use.actor.gridPos().ManhattanDistance(use.target.gridPos()); }>},
    {S::BIRD_FIRE_MOMENT, &A::cRVQuick, &A::cRVQuick},
    {S::BIRD_FIRE_RETURN, &A::cRVTeleport, &A::cRVTeleport, Only<hasUsedOther<ToInt(S::BIRD_FIRE_RETURN)>>},
    {S::BIRD_FIRE_CUT, &A::cRVSlash, &A::cRVSlash, Only<isMarkedByFlames>, isMarkedByFlames},
    {S::PATIENCE, &A::spVan, &A::spVan,
     Unless<[](U use) { return TroopMan::instance().CountOppositeNoAtkUnits(use.actor.unitSide()) != 0; }>,
     nullptr},
    {S::COMPOSURE, &A::spVan2, &A::spVan2,
     Unless<[](U use) { return TroopMan::instance().CountOppositeNoArtUnits(use.actor.unitSide()) != 0; }>,
     nullptr},
    {S::WIND_GUIDE, &A::spBD1, &A::spBD1},
    {S::AWAKENING_WIND, &A::cRecover, none},
    {S::LAST_BREATH, &A::spEscort, &A::spEscort},
    {S::SHOUT_VERMILIONBIRD, &A::spBD2, &A::spBD2},
    {S::SHOUT_BLACKTORTOISE, &A::spBD3, &A::spBD3},
    {S::SHOUT_BLUEDRAGON, &A::spBD4, &A::spBD4},
    {S::SHOUT_WHITETIGER, &A::spBD5, &A::spBD5},
    {S::WIND_GUIDE_READY, &A::spBD1R, none},
    {S::SHOUT_VERMILIONBIRD_READY, &A::spBD2R, none},
    {S::SHOUT_BLACKTORTOISE_READY, &A::spBD3R, none},
    {S::SHOUT_BLUEDRAGON_READY, &A::spBD4R, none},
    {S::SHOUT_WHITETIGER_READY, &A::spBD5R, none},
};

// Finds the first row whose last ID is not below the wanted one, then checks that the row starts
// early enough. With rows for 10 to 13 and for 20, the ID 12 finds the first row, while 15 lands
// on the second and is rejected because 20 is above 15.
const Row* RowOf(int skillId) {
    const auto row =
        std::ranges::lower_bound(rows, skillId, {}, [](const Row& row) { return ToInt(row.skills.last); });
    // The end must be tested first, because an ID above the last row leaves nothing to read.
    return row != std::end(rows) && ToInt(row->skills.first) <= skillId ? row : nullptr;
}

}  // namespace

bool nAI::CanUseSkillOnAi(const AISkill& weights, int skillId) {
    // The five basic healing skills are open to every unit, whatever its weights; they are not in
    // the table and would be refused below.
    if (skillId >= ToInt(S::HEAL1) && skillId <= ToInt(S::HEAL5)) return true;
    const Row* const row = RowOf(skillId);
    // A weight of -255 in the gate column bars the skill. Other low values, 0 included, leave it
    // open and merely earn few points.
    return row && row->gate && weights.*row->gate > -255;
}

bool nAI::CanUseSkillOnState(UnitData& unit, int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return false;
    const UserUnit& hero = unit.userUnit();
    const auto type = static_cast<UnitResType>(hero.resourceType());
    // Only the resource the hero really uses is compared with the cost, and having exactly the
    // cost is enough. A hero with another type of resource is not stopped by either test.
    if (type == UnitResType::MP && hero.res()[type] < skill->mp) return false;
    if (type == UnitResType::EP && hero.res()[type] < skill->ep) return false;
    // One failed rule is enough to refuse the skill, and the rules after it are then not asked.
    return unit.CanUseSkillOnWeather(skillId, runningBattle.weather) &&
           SkillUtil::CanUseSkillOnScenario(skillId, TheBattle().scenarioId) &&
           unit.CheckEnvoySkill(skillId) && unit.CheckSongSkill(skillId) &&
           SkillUtil::CanUseSkillMode(skillId) && hero.CheckPreparationSkill(skillId);
}

// spAdd is the one bonus shared by all rows, so changing it shifts every skill whose points
// function uses it. A row without such a function returns its weight unchanged.
int nAI::GetPreference(const SkillUse& use, const AISkill& weights) {
    const Row* const row = RowOf(use.skillId);
    if (!row || !row->weight) return 0;
    const int weight = weights.*row->weight;
    return row->points ? row->points(use, weight, weights.spAdd) : weight;
}

// Takes the largest value, since one cure is valued by the worst thing it removes.
int nAI::Cures::best() const { return std::max({confusion, silence, immobility, poison}); }

nAI::Cures nAI::GetCures(const UnitData& actor, const UnitData& target, const AISkill& weights) {
    // The extra points need a target at least 3 levels above the caster: a caster of level 10 gets
    // them for level 13 but not for level 12.
    const int bonus = target.userUnit().level() - actor.userUnit().level() >= 3 ? weights.cRecover : 0;
    const bool isCivil = IsCivil(target);
    // Worth 0 when the target lacks the condition or when it hardly hinders the unit at the
    // moment.
    const auto cure = [&](Conditions id, bool matters, int weight, int extra) {
        return matters && target.HasConditions(id) ? weight + extra : 0;
    };
    // The order must match the fields of Cures, as the values are assigned by position. Lost
    // movement brings civil officials no level bonus: with cRecover3 at 12 and a bonus of 5, they
    // count 12 and others 17.
    return {cure(CONFUSE_ID, true, weights.cRecover1, bonus),
            cure(NOART_ID, isCivil && Mp(target) > 0.5f, weights.cRecover2, bonus),
            cure(NOMOVE_ID, Hp(target) > 0.6f, weights.cRecover3, isCivil ? 0 : bonus),
            cure(POISON_ID, Hp(target) > 0.6f, weights.cRecover4, bonus)};
}

float nAI::HealsBelow(const AITendency* tendency) {
    // The column holds a percentage, so 60 becomes 0.6. Without a tendency the limit is 0, and a
    // test for a share below it fails for every unit.
    return tendency ? static_cast<float>(tendency->cHealValid) * 0.01f : 0;
}

bool nAI::Score::WillAllowUseSkill(UnitData& actor, UnitData& target, int skillId) {
    const SkillUse use{actor, target, skillId};
    const Row* const row = RowOf(skillId);
    // A test in the row decides alone, even for a healing skill; NeedsHealing is asked only when
    // there is none.
    return row && row->isWorth ? row->isWorth(use) : NeedsHealing(use);
}

bool nAI::Score::WillAllowUseItem(const UnitData& actor, const UnitData& target, int itemId) {
    using enum EnumData::ItemEffect;
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return false;
    // The limit is that of the unit using the item, in the same way as for healing skills.
    const float limit = HealsBelow(GetParts(actor).tendency);
    switch (static_cast<EnumData::ItemEffect>(item->itemEffect)) {
        case HP_HEAL:
        case HP_HEAL_PCT:
            // The comparison is strict, so a target exactly at the limit gets no item.
            return Hp(target) < limit;
        case MP_HEAL:
        case MP_HEAL_PCT:
            return Mp(target) < limit;
        // Other items pass without a look at the target; whether a cure is of any use shows later
        // in the points from GetItemScore.
        default:
            return true;
    }
}
