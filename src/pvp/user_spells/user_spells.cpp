/*
 * Decides whom a spell may reach and carries out what it does. SpellAim collects units in stages:
 * ask isComplete, then Accepts, then Add, until it is complete; targets() gives the result to
 * CastUserSpell, which picks a function by effectFunc. Spells on HP and conditions return effects
 * that have already been applied, for the caller to animate. Spells on the order of turns leave
 * marks in OrderSpells, have the order computed again and return no effects.
 */
#include "pvp/user_spells/user_spells.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_integer.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/enums/modes.h"
#include "data/tables/conditions.h"
#include "data/tables/skills.h"
#include "pvp/user_spells/order_spells.h"

using EnumData::TargetType;
using EnumData::UserSpellType;
using SpecificCount = UnitData::SpecificCount;
using Units = std::vector<UnitData*>;

// Stands in targetAmount for a stage without picking, and is also the default where the list has
// no entry for the stage.
static constexpr int nobodyIsPicked = -1;

static UserSpellType KindOf(const UserSpell& spell) { return static_cast<UserSpellType>(spell.effectFunc); }
static int& SwapCount(UnitData& unit) { return unit.specificCounts[ToInt(SpecificCount::SwapSlot)]; }

// A unit that isn't in the order gets the order's size, which callers must test for. A unit that
// is in it more than once gets its first place.
static std::size_t PlaceOf(const UnitData& unit) {
    const Units& order = UnitTurns().unitTurnOrder;
    return static_cast<std::size_t>(std::ranges::find(order, &unit) - order.begin());
}

// ---- The aim

SpellAim::SpellAim(const UserSpell& spell, UnitSide caster) : spell(spell), caster(caster) {}

// The table names targets as the caster sees them. If the opponent casts a spell on ENEMY, it
// reaches this client's units, so the result is OWN. NUM means that either side will do.
SpellAim::UnitSide SpellAim::SideOf(std::size_t stage) const {
    const bool isOwn = caster == UnitSide::OWN;
    const auto target = static_cast<TargetType>(spell.effectTarget.Get(stage, ToInt(TargetType::NONE)));
    if (target == TargetType::OWN) return isOwn ? UnitSide::OWN : UnitSide::ENEMY;
    if (target == TargetType::ENEMY) return isOwn ? UnitSide::ENEMY : UnitSide::OWN;
    return UnitSide::NUM;
}

// A stage past the end of the lists counts as complete through the defaults. A spell with a target
// but no amount is complete from the start, and targets() then takes everyone it can reach.
bool SpellAim::isComplete() const {
    return spell.effectTarget.Get(m_stage, ToInt(TargetType::NONE)) == ToInt(TargetType::NONE) ||
           spell.targetAmount.Get(m_stage, nobodyIsPicked) == nobodyIsPicked;
}

void SpellAim::Add(UnitData& unit) {
    m_picked.push_back(&unit);
    // The amount is compared with all units picked so far, not with those of this stage: with
    // amounts 1 and 2, the first pick ends stage 0 and the second ends stage 1. Call it only while
    // the aim isn't complete, because targetAmount is read without a default.
    if (std::ssize(m_picked) >= spell.targetAmount[m_stage]) ++m_stage;
}

// Spells that change the order of turns accept only units whose turn is still to come. Each unit can change
// its place once in a turn.
bool SpellAim::Accepts(const UnitData& unit) const {
    const UnitSide side = SideOf(m_stage);
    if (isComplete() || unit.IsDead() || (side != UnitSide::NUM && side != unit.unitSide())) return false;
    const UserSpellType kind = KindOf(spell);
    const bool isAboutOrder = kind == UserSpellType::ChangeOrdering || kind == UserSpellType::PauseTurn ||
                              kind == UserSpellType::SwapSlot;
    if (!isAboutOrder) return true;
    const std::size_t place = PlaceOf(unit);
    // The unit whose turn it is doesn't qualify either: if currentUnitIdx is 3, places from 4 on
    // are accepted.
    if (place >= UnitTurns().unitTurnOrder.size() || static_cast<int>(place) <= runningBattle.currentUnitIdx)
        return false;
    if (kind == UserSpellType::PauseTurn) return true;
    // SwapOrder raises this count for SwapSlot, and a unit that has it can't be moved again by
    // either kind of swap.
    if (unit.specificCounts[ToInt(SpecificCount::SwapSlot)] != 0) return false;
    // SwapSlot works within a pair of neighbouring places, 0 and 1, 2 and 3, and so on. Places 4
    // and 5 both give 2 and match; 5 and 6 give 2 and 3 and don't. ChangeOrdering takes units from
    // different pairs too.
    return kind == UserSpellType::ChangeOrdering || m_picked.empty() ||
           place / 2 == PlaceOf(*m_picked[0]) / 2;
}

Units SpellAim::targets() const {
    // Without picks the spell reaches the living units of its side, in the order of turns. The
    // order can hold empty entries or a unit twice, and each unit must be hit once.
    if (!m_picked.empty()) return m_picked;
    const UnitSide side = SideOf(0);
    Units reached;
    for (UnitData* const unit : UnitTurns().unitTurnOrder)
        if (unit && !unit->IsDead() && (side == UnitSide::NUM || side == unit->unitSide()) &&
            std::ranges::count(reached, unit) == 0)
            reached.push_back(unit);
    return reached;
}

// ---- Effects

static std::vector<EffectBase::Pointer> ChangeHP(const UserSpell& spell, const Units& targets) {
    using EnumData::UnitResType;
    std::vector<EffectBase::Pointer> effects;
    for (UnitData* const unit : targets) {
        const UserUnit& hero = unit->userUnit();
        const int max = hero.maxRes()[UnitResType::HP], hp = hero.res()[UnitResType::HP];
        // effectValue is a percentage of the maximum, negative for damage, and is rounded up: of
        // 250 HP, 15 gives 37.5 and so 38, while -15 gives -37.
        const auto delta = static_cast<int>(
            std::ceil(static_cast<float>(spell.effectValue) * 0.01f * static_cast<float>(max)));
        // Keeps only what really changes: with 240 of 250 HP, a healing of 38 becomes 10. At full
        // HP it becomes 0, and the unit gets no effect.
        const int change = std::clamp(hp + delta, 0, max) - hp;
        if (unit->isDead() || change == 0) continue;
        using DamageType = EffectHP::DamageType;
        effects.push_back(std::make_shared<EffectHP>(
            nullptr, *unit, *unit, change,
            EffectHP::Kind{.damageType = change < 0 ? DamageType::normal : DamageType::heal}));
        effects.back()->Apply();
    }
    return effects;
}

// The next higher tier of a condition, if the condition is of the lowest tier.
static const Condition* FindHigherTier(int conditionId) {
    constexpr int noneBelow = 2100999;
    const auto& rows = Rows<Condition>();
    const Condition* const row = rows[conditionId];
    if (!row || (row->prevCondition != noneBelow && row->prevCondition != 0)) return nullptr;
    // Rows link downwards only, so the higher tier is the row that names this condition as its
    // prevCondition. If B names A, A rises to B; B itself isn't of the lowest tier and stays.
    const auto higher = std::ranges::find(rows, conditionId, &Condition::prevCondition);
    return higher == rows.end() ? nullptr : &*higher;
}
static std::vector<EffectBase::Pointer> StrengthenConditions(const UserSpell& spell, const Units& targets) {
    // CastUserSpell uses this function for two kinds; any kind but ChangeBuff strengthens debuffs.
    const auto wanted = KindOf(spell) == UserSpellType::ChangeBuff ? EnumData::ConditionType::Buff
                                                                   : EnumData::ConditionType::Debuff;
    std::vector<EffectBase::Pointer> effects;
    for (UnitData* const unit : targets) {
        if (unit->isDead()) continue;
        for (const auto& condition : unit->userUnit().conditions()) {
            const Condition* const row = Rows<Condition>()[condition->conditionId];
            const Condition* const higher = FindHigherTier(condition->conditionId);
            if (row && higher && row->conditionType == ToInt(wanted))
                effects.push_back(std::make_shared<EffectCondition>(
                    *unit, *unit, static_cast<EnumData::Conditions>(higher->id)));
        }
    }
    // Applied only after the loops, because a new condition may change the very list that is being
    // walked through.
    for (const EffectBase::Pointer& effect : effects) effect->Apply();
    return effects;
}

// Call it after the marks are set in OrderSpells, since computing the order is what takes them.
static void ChangeOrder() {
    UnitTurns().InvalidateUnitTurnOrder();
    UnitTurns().UpdateUnitTurnOrder(false);
}
static std::vector<EffectBase::Pointer> PauseTurn(const UserSpell&, const Units& targets) {
    for (const UnitData* const unit : targets) OrderSpells::instance().Pause(*unit);
    ChangeOrder();
    return {};
}
static std::vector<EffectBase::Pointer> SwapOrder(const UserSpell& spell, const Units& targets) {
    // A swap needs exactly two units; otherwise nothing happens.
    if (targets.size() != 2) return {};
    // Both places are read before the order changes. Units at places 4 and 7 are marked for 7 and
    // 4.
    const std::size_t first = PlaceOf(*targets[0]), second = PlaceOf(*targets[1]);
    OrderSpells::instance().Move(*targets[0], second);
    OrderSpells::instance().Move(*targets[1], first);
    ChangeOrder();
    UnitTurns().InvalidateUnitTurnOrder();  // the units of a pair are sorted again when their turn comes
    // SwapSlot keeps its order, even when the pair is sorted again
    if (KindOf(spell) == UserSpellType::SwapSlot)
        for (UnitData* const unit : targets) ++SwapCount(*unit);
    return {};
}

std::vector<EffectBase::Pointer> CastUserSpell(const UserSpell& spell, const Units& targets) {
    // The position in this table is the value of effectFunc, so its order must match
    // UserSpellType, and a new type needs an entry here. The index isn't checked; FindSpell turns
    // away unknown values beforehand.
    constexpr std::vector<EffectBase::Pointer> (*kinds[])(const UserSpell&, const Units&) = {
        ChangeHP, StrengthenConditions, StrengthenConditions, SwapOrder, PauseTurn, SwapOrder};
    return kinds[spell.effectFunc](spell, targets);
}
