// Passives whose blows and skills reach further than their target: units around it are hurt as well, or the
// target is driven away, and hurt if it can't be.
#include "battle/passives/passive_rows.h"
#include "battle/passives/reactions.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/rounding.h"

using EnumData::UnitResType;
using enum EnumData::spAction;

namespace {

// Each blow of a chain (THREE_HIT_SPEARMANSHIP) does less damage.
float InChain(const SpActionBase& passive, float damage) {
    return passive.unitData()->OnGetCalculatedFloat(THREE_HIT_SPEARMANSHIP, damage);
}
float PartOfWhatItCanHave(Asked q, UnitData* toMark) {
    return static_cast<float>(q.other->userUnit().maxRes()[UnitResType::HP]) * q.t(toMark) * 0.01f;
}
float TenthOfAttack(Asked q) { return static_cast<float>(q.hero().atk()) * 0.1f; }

// The damage of a collision, when a skill drives its target against something.
float Collision(Asked q) { return std::max(0.f, std::nearbyint(q.t(q.other) * q.x / 100)); }

const PassiveRows driving{
    // grows with the number of units around the target; own is the range type of that area
    {BREAK_FORMATION_ATTACK,
     {.whole = [](Asked q) { return q.n * q.passive.spActionValue(); }, .own = Always<2>}},
    {WAVE_DMG_0N_ATK,
     {.result =
          [](Asked q) {
              const float part = InChain(q.passive, PartOfWhatItCanHave(q, q.other));
              return RoundToInt(std::min(part, TenthOfAttack(q)));
          }}},
    {BRILLIANT_FEAT,
     {.result = [](Asked q) { return RoundToInt(InChain(q.passive, PartOfWhatItCanHave(q, q.other))); }}},
    {DIFFUSION_ARTIFICE, {.versus = Collision}},
    {RAKE_ARTIFICE, {.versus = Collision}},
};

// Units of the same group in an area around the unit.
std::vector<UnitData*> ComradesAround(const UnitData& unit, int areaType) {
    std::vector<UnitData*> units;
    for (const IntVector2 gridPos :
         UnitMetaData::GetEffectAreaGrid(areaType, unit.gridPos(), unit.gridPos())) {
        UnitData* const each = UnitCommonFunc::GetUnitDataByGridPos(gridPos);
        if (each && !UnitCommonFunc::IsHostile(each->unitSide(), unit.unitSide()) && !each->IsNoMoveUnit())
            units.push_back(each);
    }
    return units;
}
void HurtAll(SpActionBase& passive, AttackBase& attack, UnitData& by, const std::vector<UnitData*>& units,
             int damage) {
    if (damage < 1) return;
    const int part = TruncToInt(InChain(passive, static_cast<float>(damage)));
    for (UnitData* const unit : units) {
        ResultPerUnit& result = PassiveReactions::AddResult(attack, by, *unit);
        result.spAction = passive.shared_from_this();
        result.targetEffects.push_back(std::make_shared<EffectHP>(&attack, by, *unit, -part));
    }
}

// Hurts up to five units around the target.
struct SpAction481 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& struck, AttackBase& attack, int, bool) override {
        constexpr int areaType = 6;
        std::vector<UnitData*> rest = ComradesAround(struck, areaType), picked;
        if (rest.empty()) return;
        while (!rest.empty() && picked.size() < 5) {
            RandomGenerater::ShuffleList(rest, false);
            picked.push_back(rest.front());
            rest.erase(rest.begin());
        }
        HurtAll(*this, attack, self, picked, GetTotalSpActionValue(false, picked));
    }
};

// Hurts the target, a unit beside it, and a unit beside that one.
class SpAction483 final : public SpActionBase {
public:
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& struck, AttackBase& attack, int damage,
                                  bool) override {
        constexpr int areaType = 2;
        std::vector<UnitData*> chain{&struck};
        while (chain.size() < 3) {
            std::vector<UnitData*> next = ComradesAround(*chain.back(), areaType);
            std::erase_if(next, [&](UnitData* unit) { return std::ranges::count(chain, unit) > 0; });
            if (next.empty()) break;
            chain.push_back(RandomGenerater::ShuffleList(next, false).front());
        }
        const auto total = static_cast<float>(GetTotalSpActionValue(false, chain));
        HurtAll(*this, attack, self, chain, FloorToInt(static_cast<float>(damage) * total * 0.01f));
        m_chains[attack.attackIdx] = chain;
    }
    const UnitData* LeaptFrom(const UnitData& unit, int blow) const override {
        const std::vector<UnitData*>* const chain = m_chains.Find(blow);
        if (!chain) return nullptr;
        const auto place = std::ranges::find(*chain, &unit);
        if (place == chain->end()) return nullptr;
        return place == chain->begin() ? unitData() : *std::prev(place);
    }

private:
    Dictionary<int, std::vector<UnitData*>> m_chains;  // by the index of the blow
};

// The first blow of an attack tears hit points out of its target, which heal the attacker.
class SpAction709 final : public SpActionBase {
public:
    int OnGetCalculatedResult(UnitData& struck) override {
        const Asked q{.passive = *this, .other = &struck};
        const auto most = static_cast<float>(struck.userUnit().maxRes()[UnitResType::HP]);
        const float part = most * static_cast<float>(GetTotalSpActionValue()) / 100;
        struck.SetAppliedPassive(shared_from_this());
        return m_torn = part <= 0 ? 0 : RoundToInt(std::min(part, TenthOfAttack(q)));
    }
    void OnApplyPostEffect(ResultPerUnit&, AttackBase* attack, float) override {
        UnitData& self = *unitData();
        const UserUnit& hero = userUnit();
        if (m_torn <= 0 || hero.res()[UnitResType::HP] >= hero.maxRes()[UnitResType::HP]) return;
        attack->AddResultPerUnit(self, self, false)
            .triggerEffects.push_back(std::make_shared<EffectHP>(
                attack, self, self, m_torn, EffectHP::Kind{.damageType = EffectHP::DamageType::heal}));
    }

private:
    int m_torn = 0;
};

const bool offeredSpreadings[] = {
    SpActionBase::Offer<SpAction481>(ToInt(MESOCYCLONE_DMG_ON_ATK)),
    SpActionBase::Offer<SpAction483>(ToInt(METASTASIS_ATK)),
    SpActionBase::Offer<SpAction709>(ToInt(RUNE_WHITETIGER_SHOUT)),
};

}  // namespace
