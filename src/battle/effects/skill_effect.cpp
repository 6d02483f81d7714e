/*
 * Turns the name of a skill effect into a group of child effects that carry out what the skill
 * does. Make looks the name up in a table, runs the row's build function if there is one, and then
 * adds the row's conditions. Heals and weather changes have classes of their own, because they do
 * work at the moment they are applied. The random choices in the builders and in MakeArson are
 * drawn while the group is made, so applying it later needs no further draw from them.
 */
#include "battle/effects/skill_effect.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_integer.h"
#include "battle/field/battle_weather.h"
#include "battle/field/ignition.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_util.h"
#include "battle/skills/skill_making.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "data/tables/skills.h"

using enum EnumData::Conditions;
using EnumData::Conditions;
using EnumData::Skills;
using EnumData::spAction;
using EnumData::UnitResType;
using EnumData::unitType;
using Effect = SkillEffectBase;
using Kind = EnumData::SkillEffect;

// Both ids start out the same; CastOneOfEight later overwrites realAdoptedSkillID with the skill
// it drew.
SkillEffectBase::SkillEffectBase(EnumData::SkillEffect kind, const SkillCast& cast)
    : EffectBase(cast.caster, cast.target),
      skillEffect(kind),
      skillID(cast.skillId),
      realAdoptedSkillID(cast.skillId) {}

// The earlier state is kept so that _Revert marks the unit as done only if it was done before. A
// unit that could still act stays able to act.
void SkillEffectReturn::_Apply() {
    m_wasDone = m_targetUnit->isCompleteAction();
    m_targetUnit->SetCompleteAction(false, EnumData::UnitActionChangeReason::skillReturn);
}
void SkillEffectReturn::_Revert() {
    if (m_wasDone)
        m_targetUnit->baseUnit().SetCompleteAction(true, EnumData::UnitActionChangeReason::revertSkillReturn);
}

// ---- Skill effects that are more than conditions

static void AddHP(EffectBase& effect, const SkillCast& cast, int delta, EffectHP::DamageType look) {
    effect.AddEffect(std::make_shared<EffectHP>(cast.attack, cast.caster, cast.target, delta,
                                                EffectHP::Kind{.damageType = look}));
}
static void AddMP(EffectBase& effect, const SkillCast& cast, int delta) {
    effect.AddEffect(std::make_shared<EffectMP>(cast.caster, cast.target, delta));
}
static void AddCondition(EffectBase& effect, const SkillCast& cast, Conditions condition,
                         bool isSpeedy = false) {
    effect.AddEffect(std::make_shared<EffectCondition>(cast.caster, cast.target, condition, cast.skillId,
                                                       EffectConditionOptions{.isSpeedyAnmation = isSpeedy}));
}

// A heal that works is told to the target's LAST_STAND.
namespace {

// The amount is fixed when the effect is made, but whether LAST_STAND hears of it depends on the
// HP at the time it is applied.
class SkillEffectHPHeal final : public SkillEffectBase {
public:
    explicit SkillEffectHPHeal(const SkillCast& cast) : SkillEffectBase(Kind::HP_HEAL, cast) {
        const int heal = SkillUtil::GetHealAmount(cast.skillId, cast.caster, cast.target, false);
        AddHP(*this, cast, heal, EffectHP::DamageType::heal);
        // A passive of the caster gives the target MP as well, as a percentage of the heal and
        // only if the target lacks HP at this point. A heal of 55 with a value of 25 gives 13.75,
        // cut to 13 MP.
        const SpActionBase* const passive = cast.caster.Get(spAction::HEAL_HP_WITH_MP);
        const UserUnit& hero = cast.target.userUnit();
        if (passive && hero.res()[UnitResType::HP] < hero.maxRes()[UnitResType::HP])
            AddMP(*this, cast, TruncToInt(static_cast<float>(heal * passive->spActionValue()) * 0.01f));
    }
    // LAST_STAND has to be told before the base class applies the heal: TellOfHeal compares the HP
    // with the maximum, and a heal that filled it up would then look like one that did nothing.
    // The isApplied check keeps a repeated call from telling it twice.
    void Apply() override {
        if (!isApplied()) TellOfHeal();
        EffectBase::Apply();
    }

private:
    void TellOfHeal() {
        const UserUnit& hero = m_targetUnit->userUnit();
        std::vector<EffectHP*> heals;
        GetEffect(heals);
        // A heal counts if it has a positive amount and the target is below its maximum HP; at
        // full HP nobody is told.
        const auto raises = [&](const EffectHP* heal) {
            return heal->delta() > 0 && hero.res()[UnitResType::HP] < hero.maxRes()[UnitResType::HP];
        };
        const auto heal = std::ranges::find_if(heals, raises);
        if (heal == heals.end()) return;
        const UnitData& healed = *(*heal)->targetUnitData();
        // NORIVAL_HISTORY holds LAST_STAND back for as long as its canApply returns false. Units
        // without that passive are not held back.
        const SpActionBase* const unhealed = healed.Get(spAction::NORIVAL_HISTORY);
        SpActionBase* const lastStand = healed.Get(spAction::LAST_STAND);
        if (lastStand && (!unhealed || unhealed->canApply())) lastStand->OnHeal(*this);
    }
};

// The weather changes to that of the skill.
class SkillEffectWeatherChange final : public SkillEffectBase {
public:
    explicit SkillEffectWeatherChange(const SkillCast& cast) : SkillEffectBase(Kind::WEATHER_CHANGE, cast) {}
    void _Apply() override {  // the weather records its changes itself
        using Zorvik::Weather;
        const auto skill = static_cast<Skills>(skillID);
        // For a skill other than these three, the current weather is set again.
        BattleWeather::instance().SetWeather(skill == Skills::WEATHER1   ? Weather::rain
                                             : skill == Skills::WEATHER2 ? Weather::serenity
                                             : skill == Skills::WEATHER3 ? Weather::cloud
                                                                         : runningBattle.weather);
    }
};

}  // namespace

// A stance ends the opposite one.
template <Conditions condition, Conditions opposite>
static void TakeStance(Effect& effect, const SkillCast& cast) {
    // The release is added ahead of the new stance, and only if the opposite one is present when
    // the effect is made.
    if (cast.target.HasConditions(opposite))
        effect.AddEffect(std::make_shared<EffectOneConditionRelease>(cast.caster, cast.target, opposite));
    AddCondition(effect, cast, condition);
}
static void CureAll(Effect& effect, const SkillCast& cast) {
    effect.AddEffect(std::make_shared<EffectReleaseAllConditions>(cast.caster, cast.target, false, true, 1));
}
// skillDamage is handed on as the change itself, so a loss has to arrive as a negative number.
static void LoseHP(Effect& effect, const SkillCast& cast) {
    AddHP(effect, cast, cast.skillDamage, EffectHP::DamageType::normal);
}
// The amount comes from the same calculation as an HP heal, but is credited as MP.
static void GainMP(Effect& effect, const SkillCast& cast) {
    AddMP(effect, cast, SkillUtil::GetHealAmount(cast.skillId, cast.caster, cast.target, false));
}
// Trades HP for the same amount of MP, both on the target: a skillPower of 20 means 20 HP less and
// 20 MP more.
static void Meditate(Effect& effect, const SkillCast& cast) {
    const int power = SkillMaking::RowOf(cast.skillId).skillPower;
    AddHP(effect, cast, -power, EffectHP::DamageType::normal);
    AddMP(effect, cast, power);
}
// Nests a complete HP heal, with its MP passive and its LAST_STAND check. The outer group keeps
// the kind TIGER, while the nested one has HP_HEAL.
static void HealLikeTiger(Effect& effect, const SkillCast& cast) {
    effect.AddEffect(std::make_shared<SkillEffectHPHeal>(cast));
}

// Both HP values are read before either change is made, so each difference leads to the other
// unit's old value. With 30 HP for the caster and 80 for the target, the target gets -50 and the
// caster +50. Equal values give a change of 0, which is shown as a miss. Each unit is the trigger
// of its own change.
static void ExchangeLives(Effect& effect, const SkillCast& cast) {
    const int casters = cast.caster.userUnit().res()[UnitResType::HP];
    const int targets = cast.target.userUnit().res()[UnitResType::HP];
    const auto change = [&](UnitData& unit, int delta) {
        using Look = EffectHP::DamageType;
        return std::make_shared<EffectHP>(cast.attack, unit, unit, delta,
                                          EffectHP::Kind{.damageType = delta > 0   ? Look::heal
                                                                       : delta < 0 ? Look::normal
                                                                                   : Look::miss});
    };
    effect.AddEffect(change(cast.target, casters - targets));
    effect.AddPostEffect(change(cast.caster, targets - casters));
}

// Casts one of eight skills, which can't fail.
static void CastOneOfEight(Effect& effect, const SkillCast& cast) {
    // cast is the skill that is generated and adopted the one reported in realAdoptedSkillID. They
    // differ only for DEBUFF20, which is reported as DEBUFF8.
    static constexpr struct {
        Skills cast, adopted;
        bool deals = false;  // whether the skill deals damage or heals
    } skills[] = {{Skills::EARTH5, Skills::EARTH5, true},     {Skills::DEBUFF12, Skills::DEBUFF12},
                  {Skills::DEBUFF16, Skills::DEBUFF16},       {Skills::DEBUFF18, Skills::DEBUFF18},
                  {Skills::DEBUFF14, Skills::DEBUFF14, true}, {Skills::DEBUFF20, Skills::DEBUFF8},
                  {Skills::BUFF12, Skills::BUFF12},           {Skills::HEAL2, Skills::HEAL2, true}};
    const auto& drawn = skills[RandomGenerater::Next(static_cast<int>(std::size(skills)), false)];
    // The child is a copy of the cast with another skill and a success rate of 100. It keeps the
    // attack only if the drawn skill deals damage or heals.
    SkillCast child = cast;
    child.skillId = ToInt(drawn.cast);
    if (!drawn.deals) child.attack = nullptr;
    child.successRate = 100;
    effect.AddEffect(UnitCommonFunc::GenerateSkill(child));
    effect.realAdoptedSkillID = ToInt(drawn.adopted);
}

// The fifth outcome exists only for Almighty targets, which can lose attacks (case 3) or arts
// (default) separately. For the other styles case 3 picks the one that fits: NOATK_ID for
// militaryOfficial, NOART_ID for civilOfficial, and nothing for a style that is neither. Case 2
// gives all six reductions at once.
static void GiveOneOfFive(Effect& effect, const SkillCast& cast) {
    const unitType style = cast.target.userUnit().jobStyle();
    const auto give = [&](Conditions condition) { AddCondition(effect, cast, condition, true); };
    switch (RandomGenerater::Next(style == unitType::Almighty ? 5 : 4, false)) {
        case 0:
            return give(CONFUSE_ID);
        case 1:
            return give(NOMOVE_ID);
        case 2:
            for (const Conditions each : {ATK_DOWN, DEF_DOWN, INT_DOWN, AGI_DOWN, MOR_DOWN, MOVE_DOWN})
                give(each);
            return;
        case 3:
            if (style == unitType::Almighty || style == unitType::militaryOfficial) give(NOATK_ID);
            if (style == unitType::civilOfficial) give(NOART_ID);
            return;
        default:
            return give(NOART_ID);
    }
}

// ---- All skill effects

namespace {

// One line of the table. A row may have conditions, a build function or neither; with neither, as
// for Bird or Dragon, the group has no children and only tells its kind. An aura row needs one
// condition and a byClass row two, since Make reads them by index.
struct Row {
    SkillEffectBase::Name name;
    Kind kind;
    // Conditions of the target. ALL_UP_ID and ALL_DOWN_ID stand for all stats that matter to it, NONE for the
    // condition that the skill names.
    std::vector<Conditions> conditions = {};
    enum { each, byClass, aura } how = each;  // byClass: the first is for fighters, the second for casters
    void (*build)(Effect& effect, const SkillCast& cast) = nullptr;
};

}  // namespace

static const Row& Find(SkillEffectBase::Name name) {
    using enum SkillEffectBase::Name;
    static const Row rows[] = {
        {AgiDown, Kind::AGI_DOWN, {NONE}},
        {AgiUp, Kind::AGI_UP, {NONE}},
        {Ambitious, Kind::AMBITIOUS, {ALL_UP_ID}},
        {ArtDmgDownArea, Kind::ART_DMG_DOWN_AREA, {ART_DMG_DOWN_AREA}, Row::aura},
        {AtkDmgDownArea, Kind::ATK_DMG_DOWN_AREA, {ATK_DMG_DOWN_AREA}, Row::aura},
        {Berserk, Kind::BERSERK, {ATK_UP, HPDRAIN_ID, NOHEAL_ID}},
        {BigPressure, Kind::PRESSURE, {ATK_DOWN_2, INT_DOWN_2}, Row::byClass},
        {BigShout, Kind::SHOUT, {ATK_UP_2, INT_UP_2}, Row::byClass},
        {Bird, Kind::BIRD},
        {Bleeding, Kind::POISON, {NONE}},
        {Blindness, Kind::ALL_STAT_DOWN, {BLINDNESS_ID}},
        {Burns, Kind::POISON, {BURNS_ID}},
        {Composure, Kind::COMPOSURE, {}, Row::each, TakeStance<COMPOSURE, PATIENCE>},
        {ConditionHeal, Kind::CONDITION_HEAL, {}, Row::each, CureAll},
        {Confuse, Kind::CONFUSE, {CONFUSE_ID}},
        {DeadlyPoison, Kind::POISON, {DEADLY_POISON_ID}},
        {DefDown, Kind::DEF_DOWN, {NONE}},
        {DefUp, Kind::DEF_UP, {NONE}},
        {Dragon, Kind::DRAGON},
        {EmperorAccUpArea, Kind::ATK_ACC_UP_AREA, {OWN_ATK_ACC_UP_AREA}, Row::aura},
        {EmperorDmgUpArea, Kind::ATK_DMG_UP_AREA, {OWN_ATK_DMG_UP_AREA}, Row::aura},
        {Escort, Kind::ESCORT, {ESCORT_ID}},
        {HPDown, Kind::HP_DOWN, {}, Row::each, LoseHP},
        {Intelligence, Kind::INTELLIGENCE},
        {LifeExchange, Kind::LIFE_EXCHANGE, {}, Row::each, ExchangeLives},
        {MPHeal, Kind::MP_HEAL, {}, Row::each, GainMP},
        {Meditation, Kind::MENDITATION, {}, Row::each, Meditate},
        {MorDown, Kind::MOR_DOWN, {NONE}},
        {MorUp, Kind::MOR_UP, {NONE}},
        {MoveDown, Kind::MOVE_DOWN, {NONE}},
        {MoveUp, Kind::MOVE_UP, {NONE}},
        {NoneArtifice, Kind::NO_ART, {NOART_ID}},
        {NoneAttack, Kind::NO_ATK, {NOATK_ID}},
        {NoneItem, Kind::NO_ITEM, {NOITEM_ID}},
        {Octal, Kind::OCTAL, {}, Row::each, CastOneOfEight},
        {Oppression, Kind::OPPRESSION, {ALL_DOWN_ID}},
        {Paralysis, Kind::PARALYSIS, {NOMOVE_ID}},
        {Patience, Kind::PATIENCE, {}, Row::each, TakeStance<PATIENCE, COMPOSURE>},
        {Poison, Kind::POISON, {POISON_ID}},
        {Pressure, Kind::PRESSURE, {ATK_DOWN, INT_DOWN}, Row::byClass},
        {Shout, Kind::SHOUT, {ATK_UP, INT_UP}, Row::byClass},
        {TargetMove, Kind::PUSH_STRIKE},
        {Tiger, Kind::TIGER, {}, Row::each, HealLikeTiger},
        {TurtleSnake, Kind::TURTLE_SNAKE, {}, Row::each, GiveOneOfFive},
    };
    // The result is used without a check for the end, so a name that gets here must have a row.
    // HPHeal and WeatherChange have none, which is why Make deals with them first. The table is
    // static, so the returned reference stays valid.
    return *std::ranges::find(rows, name, &Row::name);
}

std::shared_ptr<SkillEffectBase> SkillEffectBase::Make(Name name, const SkillCast& cast,
                                                       Conditions condition) {
    if (name == Name::HPHeal) return std::make_shared<SkillEffectHPHeal>(cast);
    if (name == Name::WeatherChange) return std::make_shared<SkillEffectWeatherChange>(cast);
    const Row& row = Find(name);
    auto effect = std::make_shared<SkillEffectBase>(row.kind, cast);
    // Children from the build function come before those from the row's conditions.
    if (row.build) row.build(*effect, cast);
    if (row.how == Row::aura) {
        effect->AddEffect(
            std::make_shared<EffectConditionSong>(cast.caster, cast.target, row.conditions[0], cast.skillId));
    } else if (row.how == Row::byClass) {
        // An Almighty target gets both conditions, since both kinds of stat matter to it. Styles
        // other than these three get neither.
        const unitType style = cast.target.userUnit().jobStyle();
        if (style == unitType::Almighty || style == unitType::militaryOfficial)
            AddCondition(*effect, cast, row.conditions[0]);
        if (style == unitType::Almighty || style == unitType::civilOfficial)
            AddCondition(*effect, cast, row.conditions[1]);
    } else {
        // NONE is replaced by the condition that the caller passed, which lets one row serve
        // skills that differ only in their condition. One entry can yield several children, so all
        // of them are added.
        for (const Conditions each : row.conditions)
            for (const Pointer& child : EffectCondition::GetEffectCondition(
                     cast.caster, cast.target, each == NONE ? condition : each, cast.skillId))
                effect->AddEffect(child);
    }
    return effect;
}

std::shared_ptr<SkillEffectBase> SkillEffectBase::MakeArson(const SkillCast& cast, int effectAreaType) {
    UnitData& caster = cast.caster;
    // The caster stands in as the target too; cast.target plays no part here.
    auto effect = std::make_shared<SkillEffectBase>(Kind::ARSON, SkillCast{cast.skillId, caster, caster});
    std::vector<IntVector2> tiles =
        UnitMetaData::GetEffectAreaGrid(effectAreaType, caster.gridPos(), caster.gridPos());
    // Tiles that can't burn are dropped before counting, so the ignition rate is a share of the
    // burnable tiles only.
    std::erase_if(tiles, [](IntVector2 at) { return Battle::Ignition::GetTileIgnitionRate(at) < 1; });
    const float rate = static_cast<float>(SkillMaking::RowOf(cast.skillId).ignitionRate) * 0.01f;
    int left = static_cast<int>(tiles.size());
    int wanted = RoundToInt(static_cast<float>(left) * rate);
    // Each tile has the same chance to be drawn.
    for (const IntVector2 gridPos : tiles) {
        if (wanted < 1) break;
        // Takes a tile with a chance of wanted in left, and left shrinks for skipped tiles as
        // well. With 10 tiles and a rate of 30, wanted is 3: the first tile has 3 chances in 10,
        // and the next 2 in 9 if the first was taken or 3 in 9 if not. Once wanted equals left,
        // each remaining tile is taken, so the number of fires comes out exact.
        if (RandomGenerater::Next(left--, false) >= wanted) continue;
        --wanted;
        effect->AddEffect(
            std::make_shared<EffectCreateObject>(caster, caster, gridPos, EffectCreateObject::fire));
    }
    return effect;
}
