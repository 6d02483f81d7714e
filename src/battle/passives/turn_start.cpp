/*
 * Works out what units gain, lose or suffer as a battle or a turn begins. Conditions are made
 * straight from the passives that a unit has, while the rest happens through OnDo, which returns
 * steps: an effect to apply, the units that the step concerns, or both. The amounts in those steps
 * are measured against the points that a unit has when OnDo runs, so steps made too early would be
 * wrong. The passive classes are tied to their ids by the array at the end, which is filled while
 * the program starts.
 */
#include "battle/passives/turn_start.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_exp.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "core/texts/format.h"

using namespace ClientConst;
using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Step = SpActionBase::Step;
using Steps = std::vector<Step>;
using Units = std::vector<UnitData*>;
using Zorvik::UnitGroup;
using Zorvik::UnitSide;

// Each effect is applied without a check for null, so an id may join this list only if its steps
// all carry an effect. Steps like those of SpAction010, which have only units, would crash here.
void TurnStartPassives::BeginBattle(UnitData& unit) {
    for (const EnumData::spAction id : {ANGER, GUARD_WEAKNESS})
        if (SpActionBase* const passive = unit.Get(id))
            for (const Step& step : passive->OnDo()) step.effect->Apply();
}

// ---- Conditions

std::vector<std::vector<EffectBase::Pointer>> TurnStartPassives::ConditionApply(UnitData& unit) {
    using enum Conditions;
    // The order of both arrays must match the order of the passive ids, since giveEach pairs them
    // by counting.
    static constexpr std::array up{ATK_UP, DEF_UP, INT_UP, AGI_UP, MOR_UP, MOVE_UP};
    static constexpr std::array down{ATK_DOWN, DEF_DOWN, INT_DOWN, AGI_DOWN, MOR_DOWN, MOVE_DOWN};
    std::vector<std::vector<EffectBase::Pointer>> groups;
    // Makes one group, target by target. NONE is skipped, and a group left without effects isn't
    // added, so callers needn't check whether there are targets.
    const auto give = [&](const Units& targets, std::span<const Conditions> conditions) {
        std::vector<EffectBase::Pointer> group;
        for (UnitData* const target : targets)
            for (const Conditions condition : conditions)
                if (condition != NONE)
                    group.push_back(std::make_shared<EffectCondition>(unit, *target, condition));
        if (!group.empty()) groups.push_back(std::move(group));
    };
    // There is a passive for each of the conditions, and one more for all of them, with ids in a row.
    const auto giveEach = [&](EnumData::spAction first, const Units& targets,
                              std::span<const Conditions> conditions) {
        // With six conditions, first + 0 to first + 5 give one each and first + 6 gives all six. A
        // unit with first + 1 and first + 6 therefore gives DEF twice, in two groups.
        int id = ToInt(first);
        for (const Conditions& condition : conditions)
            if (unit.Has(static_cast<EnumData::spAction>(id++))) give(targets, {&condition, 1});
        if (unit.Has(static_cast<EnumData::spAction>(id))) give(targets, conditions);
    };
    giveEach(TURN_ATK_UP, {&unit}, up);
    giveEach(TURN_RANGE_ATK_UP, UnitCommonFunc::FriendsAround(unit), up);
    giveEach(TURN_RANGE_ATK_DOWN, UnitCommonFunc::EnemiesAround(unit), down);
    if (unit.Has(ALL_STAT_UP)) {
        // Sorting fixes the order of the targets by their place on the grid. As making effects can
        // draw, another order could hand the draws to other units.
        Units side = TroopMan::instance().GetUnitsBySide(unit.unitSide());
        UnitCommonFunc::SortByGridPos(side);
        give(side, up);
    }
    // Several of these passives can fit the weather, and each then makes its own group. Either
    // condition may be NONE, which give leaves out.
    for (const SpActionBase* const passive : unit.userUnit().GetActiveSpActions(ADAPTATION_TO_WEATHER))
        if (passive->spActionData().triggerWeatherValue == ToInt(runningBattle.weather))
            give({&unit}, std::array{static_cast<Conditions>(passive->condition1),
                                     static_cast<Conditions>(passive->condition2)});
    // Both enums have this name. Without the qualifier the condition would be meant, as the using
    // in this function hides the one at the top.
    if (unit.Has(EnumData::spAction::ARBITATION)) give({&unit}, std::array{Conditions::ARBITATION});
    return groups;
}

// ---- Heals and experience

std::vector<SpActionBase*> TurnStartPassives::GetConditionBonus(const UnitData& unit) {
    std::vector<SpActionBase*> passives;
    // The order counts, because each heal sees what the one before has left. At 90 of 100 points,
    // a plain heal of 20 gives 10, and the heal by percent then finds nothing missing.
    for (const EnumData::spAction id :
         {TURN_HP_HEAL, TURN_HP_HEAL_RUNE, TURN_HP_HEAL_PCT, TURN_RANGE_HP_HEAL, TURN_RANGE_HP_HEAL_PCT,
          TURN_MP_HEAL, TURN_MP_HEAL_RUNE, TURN_MP_HEAL_PCT, TURN_RANGE_MP_HEAL, TURN_RANGE_MP_HEAL_PCT,
          TURN_UNIT_EXP_UP, TURN_WEAPON_EXP_UP, TURN_ARMOR_EXP_UP, ANNIHILATION_TURN_HP_HEAL,
          ANNIHILATION_TURN_MP_HEAL, BUFF_TRANSFER, DEBUFF_TRANSFER, AURA_HP_RESTORE})
        if (SpActionBase* const passive = unit.Get(id)) passives.push_back(passive);
    return passives;
}

namespace {

// The points that a hero with that maximum gains, by the passive's value.
using Amount = int (*)(int value, int most, const UserUnit& hero);

// PlainPoints is the passive's value itself; one below 1 stands for the usual one.
template <int usual, int greatest>
int PlainPoints(int value, int, const UserUnit&) {
    // The limit holds only for the passive's own value, not for the usual one. The other two
    // parameters are there to fit Amount.
    return value < 1 ? usual : std::min(greatest, value);
}
constexpr Amount usualHp = PlainPoints<turnHealHp, maxTurnHealHp>;
constexpr Amount usualMp = PlainPoints<turnHealMp, maxTurnHealMp>;
int Rounded(int percent, int most) {
    // The product is taken in 64 bits, since a large maximum times a percentage could overflow an
    // int.
    return RoundToInt(static_cast<float>(static_cast<std::int64_t>(most) * percent) / 100);
}
template <int greatest>
int TenPercent(int value, int most, const UserUnit& hero) {
    // Here PlainPoints yields a percentage, not points: a value below 1 means 10 percent.
    return Rounded(PlainPoints<10, greatest>(value, 0, hero), most);
}
// Unlike TenPercent, this drops the fraction: 10 percent of 257 is 25 here, but 26 there.
int TenPercentCut(int value, int most, const UserUnit& hero) {
    const int percent = PlainPoints<10, maxTurnHealHpPercent>(value, 0, hero);
    return static_cast<int>(static_cast<std::int64_t>(most) * percent / 100);
}
int PercentByLevel(int value, int most, const UserUnit& hero) {
    // Whole tens of the level count, plus one: level 25 gives 35 / 10 = 3 percent, so 6 points of
    // a maximum of 200.
    if (value == 0) return Rounded((hero.level() + 10) / 10, most);
    return Rounded(value < 0 ? most * 5 / 100 : std::min(maxTurnHealMpPercent, value), most);
}

// A row alone doesn't make a heal act as the turn begins; its id must be in the list of
// GetConditionBonus too.
struct Heal {
    EnumData::spAction id;
    UnitResType type;
    bool isAround;  // whether the passive heals the friends beside its unit, not the unit itself
    Amount amount;
};
constexpr Heal heals[] = {
    {TURN_HP_HEAL, UnitResType::HP, false, usualHp},
    {TURN_HP_HEAL_PCT, UnitResType::HP, false, TenPercent<maxTurnHealHpPercent>},
    {TURN_MP_HEAL, UnitResType::MP, false, usualMp},
    {TURN_MP_HEAL_PCT, UnitResType::MP, false, TenPercent<maxTurnHealMpPercent>},
    {ANNIHILATION_TURN_HP_HEAL, UnitResType::HP, false, usualHp},
    {ANNIHILATION_TURN_MP_HEAL, UnitResType::MP, false, usualMp},
    {TURN_RANGE_HP_HEAL, UnitResType::HP, true, PlainPoints<turnHealOtherHp, maxTurnHealHp>},
    {TURN_RANGE_HP_HEAL_PCT, UnitResType::HP, true, TenPercentCut},
    {TURN_RANGE_MP_HEAL, UnitResType::MP, true, PlainPoints<turnHealOtherMp, maxTurnHealMp>},
    {TURN_RANGE_MP_HEAL_PCT, UnitResType::MP, true, PercentByLevel},
};

int Missing(const UserUnit& hero, UnitResType type) { return hero.maxRes()[type] - hero.res()[type]; }
// The effect carries what is really gained: at 95 of 100 points, an amount of 20 becomes 5. The
// null stands where the attack would be, as there is none.
Step Gain(UnitData& from, UnitData& to, UnitResType type, int amount) {
    amount = std::min(amount, Missing(to.userUnit(), type));
    if (type == UnitResType::MP) return {std::make_shared<EffectMP>(from, to, amount)};
    return {std::make_shared<EffectHP>(nullptr, from, to, amount,
                                       EffectHP::Kind{.damageType = EffectHP::DamageType::heal})};
}

class HealingPassive final : public SpActionBase {
public:
    explicit HealingPassive(const Heal& heal) : m_heal(heal) {}
    Steps OnDo() override {
        Steps steps;
        for (UnitData* const each :
             m_heal.isAround ? UnitCommonFunc::FriendsAround(*unitData()) : Units{unitData()}) {
            const UserUnit& hero = each->userUnit();
            // Units with full points get no step, so the result can be empty.
            if (Missing(hero, m_heal.type) < 1) continue;
            // The value comes from the passive's owner, but the maximum and the level are those of
            // the unit that is healed.
            const int amount = m_heal.amount(spActionValue(), hero.maxRes()[m_heal.type], hero);
            steps.push_back(Gain(*unitData(), *each, m_heal.type, amount));
        }
        return steps;
    }

private:
    // Only a reference, so the row must outlive the passive; those in heals last as long as the
    // program.
    const Heal& m_heal;
};

// Heals of runes use the total of all passives that share their behaviour.
struct SpAction516 final : SpActionBase {
    Steps OnDo() override {
        // the total draws even when nothing is healed
        const int value = GetTotalSpActionValue(false, std::array{unitData()});
        if (Missing(userUnit(), UnitResType::HP) < 1) return {};
        return {Gain(*unitData(), *unitData(), UnitResType::HP, usualHp(value, 0, userUnit()))};
    }
};
struct SpAction517 final : SpActionBase {
    Steps OnDo() override {
        // The check comes before the total here, so a unit with full points doesn't draw, unlike
        // in SpAction516. Swapping the lines would shift the random numbers that follow.
        if (Missing(userUnit(), UnitResType::MP) < 1) return {};
        const int value = GetTotalSpActionValue(false, std::array{unitData()});
        return {Gain(*unitData(), *unitData(), UnitResType::MP, usualMp(value, 0, userUnit()))};
    }
};

// The song heals by the intelligence of its singer; of several songs the best counts.
struct SpAction686 final : SpActionBase {
    // GetConditionBonus takes one passive for each id, so this single run has to look through all
    // songs that reach the unit.
    Steps OnDo() override {
        if (Missing(userUnit(), UnitResType::HP) < 1) return {};
        int best = 0;
        for (const auto& song : userUnit().spActions()) {
            if (song->overridedId() != overridedId() || song->IsBlockSpActionFromTreasure()) continue;
            const auto* const singer = static_cast<UnitData*>(song->auraTriggerUnit.get());
            const int value = song->rawSpActionValue();
            // With a singer the value is a percentage of the singer's intelligence, rounded up: 30
            // percent of 85 is 25.5, so 26. Without one it is the points themselves.
            best =
                std::max(best, singer ? CeilToInt(static_cast<float>(singer->userUnit().inte() * value) / 100)
                                      : value);
        }
        return {Gain(*unitData(), *unitData(), UnitResType::HP, best)};
    }
};

// Exp decides what learns: the unit, its weapon or its armour.
template <class Exp>
struct TeachingTurn final : SpActionBase {
    Steps OnDo() override { return {{std::make_shared<Exp>(*unitData(), spActionValue())}}; }
};

// ---- Passives that act as the battle begins, or as the unit gets them later

// The condition only shows the anger; unit_stats.cpp changes the stats.
struct SpAction455 final : SpActionBase {
    // Before the battle has started this does nothing, as BeginBattle will run OnDo; otherwise the
    // condition would be given twice.
    void OnActiveOnce() override {
        if (unitData() && runningBattle.isBattleStart) OnDo()[0].effect->Apply();
    }
    Steps OnDo() override {
        return {{std::make_shared<EffectCondition>(*unitData(), *unitData(), Conditions::ANGER_ID)}};
    }
};

// ---- Passives that act as any turn begins

// Enemies beside the unit are hurt by its heat.
struct SpAction524 final : SpActionBase {
    Steps OnDo() override {
        Steps steps;
        for (UnitData* const enemy : UnitCommonFunc::EnemiesAround(*unitData()))
            if (!enemy->IsNoMoveUnit())
                steps.push_back({std::make_shared<EffectHP>(nullptr, *unitData(), *enemy, -spActionValue())});
        return steps;
    }
};

// ---- Passives that act as the enemy's turn begins

// Enemies beside the unit can't act in this turn.
struct SpAction010 final : SpActionBase {
    // The step has no effect, only the units that are held back.
    Steps OnDo() override { return {{nullptr, UnitCommonFunc::EnemiesAround(*unitData())}}; }
};
// Enemies beside the unit can't act in this turn, which costs the unit a part of its own points.
struct SpAction178 final : SpActionBase {
    Steps OnDo() override {
        const auto cost = [this](UnitResType type) {
            const int most = userUnit().maxRes()[type], now = userUnit().res()[type];
            const auto part = static_cast<int>(static_cast<std::int64_t>(most) * spActionValue() / 100);
            // The result is the change, not the new amount, and leaves at least 1 point. With a
            // maximum of 200 and a value of 10 the part is 20: 120 points change by -20, but 15
            // points by -14.
            return std::max(1, now - part) - now;
        };
        return {{nullptr, UnitCommonFunc::EnemiesAround(*unitData())},
                {std::make_shared<EffectHP>(nullptr, *unitData(), *unitData(), cost(UnitResType::HP))},
                {std::make_shared<EffectMP>(*unitData(), *unitData(), cost(UnitResType::MP))}};
    }
};

// Half of the opposed side freezes, but no unit three times in a row.
class SpAction452 final : public SpActionBase {
public:
    Steps OnDo() override {
        // A unit on neither of these two sides has no opposed side, and its passive does nothing.
        const UnitSide side = unitData()->unitSide() == UnitSide::OWN     ? UnitSide::ENEMY
                              : unitData()->unitSide() == UnitSide::ENEMY ? UnitSide::OWN
                                                                          : UnitSide::NUM;
        if (side == UnitSide::NUM) return {};
        const int living = TroopMan::instance().GetAliveUnitCnt(side);
        if (living <= 1) return {};
        // Rounded down: of five living units, two freeze. A side with one has left above, before
        // anything is drawn.
        const auto half = static_cast<std::size_t>(living / 2);

        Units targets = TroopMan::instance().GetUnitsBySide(side);
        // The whole side is shuffled and then walked through, so a unit that can't be chosen gives
        // its place to the next. Fewer than half freeze if too few are fit.
        RandomGenerater::ShuffleList(targets, false);
        const auto all = std::make_shared<EffectBase>(*unitData(), *unitData());
        Units frozen;
        for (UnitData* const target : targets) {
            if (frozen.size() == half) break;
            // Shifting by 1 drops the bit of this turn; 3 then means that the unit froze in both
            // turns before.
            if (target->isDead() || target->isExtraTile() || target->isMapObjectUnit ||
                target->isCompleteAction() || FrozenTurns(*target) >> 1 == 3)
                continue;
            all->AddEffect(std::make_shared<EffectCondition>(*unitData(), *target, Conditions::FREEZING,
                                                             ToInt(EnumData::Skills::DRAGON_SHOUT)));
            // The counter is written while OnDo runs, not when the effect is applied. Frozen first
            // in turn 5, a unit has 5 * 8 + 1 = 41; in turn 6 its bits are 2, so it gets 6 * 8 + 3
            // = 51. In turn 7 they are 6, and it is passed over.
            SetIntState(CounterOf(*target), Turn() * 8 + (FrozenTurns(*target) | 1));
            frozen.push_back(target);
        }
        return {{all}, {nullptr, frozen}};
    }

private:
    // Never negative, so that dividing by 8 and taking the remainder give back the turn and the
    // bits.
    static int Turn() { return std::max(0, runningBattle.currentTurn); }
    static std::string CounterOf(const UnitData& unit) { return Format("m_frozen{0}", unit.unitIndex); }
    // Bits for this turn and the two before it: 1 is this turn, 2 the last one. The unit's counter holds
    // those of the turn in which it froze last, and the turn itself times 8.
    int FrozenTurns(const UnitData& unit) const {
        const int counter = IntState(CounterOf(unit)), passed = Turn() - counter / 8;
        // After three turns all bits would be shifted out anyway; the check keeps the shift from
        // growing beyond the width of an int.
        return passed > 2 ? 0 : counter % 8 << passed & 7;
    }
};

// The values matter less than the calls that make them, which offer the passives before the battle
// code asks for them.
const bool offeredTurnStarts[] = {
    std::ranges::all_of(heals,
                        [](const Heal& heal) {
                            // The capture refers to the row in heals, not to the parameter, so the
                            // maker can still be used after this call.
                            return SpActionBase::OfferMaker(
                                ToInt(heal.id), [&heal] { return std::make_shared<HealingPassive>(heal); });
                        }),
    SpActionBase::Offer<TeachingTurn<EffectUnitExpBySpAction>>(ToInt(TURN_UNIT_EXP_UP)),
    SpActionBase::Offer<TeachingTurn<EffectWeaponExpBySpAction>>(ToInt(TURN_WEAPON_EXP_UP)),
    SpActionBase::Offer<TeachingTurn<EffectArmorExpBySpAction>>(ToInt(TURN_ARMOR_EXP_UP)),
    SpActionBase::Offer<SpAction516>(ToInt(TURN_HP_HEAL_RUNE)),
    SpActionBase::Offer<SpAction517>(ToInt(TURN_MP_HEAL_RUNE)),
    SpActionBase::Offer<SpAction686>(ToInt(AURA_HP_RESTORE)),
    SpActionBase::Offer<SpAction455>(ToInt(ANGER)),
    SpActionBase::Offer<SpAction524>(ToInt(VERMILIONBIRD_FIREBAND)),
    SpActionBase::Offer<SpAction010>(ToInt(CHECK_ACTION)),
    SpActionBase::Offer<SpAction178>(ToInt(ACTION_BLOCK)),
    SpActionBase::Offer<SpAction452>(ToInt(DRAGON_SHOUT)),
};

}  // namespace
