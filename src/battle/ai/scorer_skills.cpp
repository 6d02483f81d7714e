// The score of a whole action, and the points of skills and items.
#include "battle/ai/scorer.h"
#include "battle/ai/skill_choice.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/skill_util.h"
#include "battle/skills/dragon_skills.h"
#include "battle/units/unit_data.h"
#include "data/tables/ai.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"

using EnumData::damageType;
using EnumData::healType;
using EnumData::ItemEffect;
using EnumData::Skills;
using EnumData::UnitResType;
using nAI::Action;
using nAI::Scorer;
using ActionType = Action::ActionType;

// Adds the points from left to right: sums of fractions depend on the order.
static float Sum(std::initializer_list<float> points) {
    float sum = 0;
    for (const float point : points) sum += point;
    return sum;
}

// ---- The score of an action, by its kind

Scorer::Deed Scorer::GetScore(const Action& action) const {
    // A kind of action without a case drops out of the switch and gets the empty result at the
    // end.
    switch (action.type) {
        case ActionType::Move:
            return {0, true};
        case ActionType::Attack:
            return {
                Sum({GetAtkDamagePoint(action), GetActorSpActionPoint(action), GetTargetSpActionPoint(action),
                     GetTargetValuePoint(action), GetTargetAdditionalScore(action)}),
                true};
        case ActionType::Skill:
            // The skillID must have a row in the skill table. CanUseSkillOnState turns down IDs
            // that have none.
            return GetSkillScore(action, *Rows<Skill>()[action.skillID]);
        case ActionType::Item:
            return GetItemScore(action);
    }
    return {};
}

// The order of the tests picks the formula: damage comes first, then healing, then cures, then the
// one movement skill, then everything else. A skill that both hurts and heals is therefore scored
// by its damage alone.
Scorer::Deed Scorer::GetSkillScore(const Action& action, const Skill& skill) const {
    const auto damage = static_cast<damageType>(skill.damageType);
    const auto heal = static_cast<healType>(skill.healType);
    // Puts the effect in front of the six terms that damage, healing and other effects share, so
    // the order of addition stays the same for all of them.
    const auto withPassives = [&](float effect) {
        return Sum({effect, GetMPUsePoint(skill), GetSkillPoint(action), GetActorSpActionPoint(action),
                    GetTargetSpActionPoint(action), GetTargetValuePoint(action),
                    GetTargetAdditionalScore(action)});
    };
    // OCTAL damage is let through here, so such a skill is scored by the later branches as if it
    // did no damage.
    if (damage != damageType::NO_DAMAGE && damage != damageType::OCTAL)
        return {withPassives(GetSkillDamagePoint(action)), true};
    if (heal != healType::NO_HEAL)
        return {
            withPassives(GetHealPoint(action, heal == healType::MP_HEAL ? UnitResType::MP : UnitResType::HP)),
            true};
    // Cures skip the success rate and both SP action terms. What the cure itself is worth comes in
    // through GetSkillPoint.
    if (skill.skillType == ToInt(EnumData::SkillTypes::CONDITION_HEAL))
        return {Sum({GetMPUsePoint(skill), GetSkillPoint(action), GetTargetValuePoint(action),
                     GetTargetAdditionalScore(action), GetNonDamageMultiTargetPoint(action)}),
                true};
    // The movement skill is rated without cost or target terms, and its second field is false
    // where the other branches give true.
    if (action.skillID == ToInt(Skills::BIRD_FIRE_RETURN)) return {GetMoveSkillPoint(), false};
    return {withPassives(GetNonDamageSkillAccuracy(action)) + GetNonDamageMultiTargetPoint(action), true};
}

Scorer::Deed Scorer::GetItemScore(const Action& action) const {
    using enum ItemEffect;
    // Adds the flat cItem weight and the target's terms to an effect. An item whose effect is
    // worth 0 still gets them, unlike one that reaches the default case.
    const auto with = [&](float effect) -> Deed {
        return {Sum({effect, GetTargetValuePoint(action), GetTargetAdditionalScore(action),
                     F(m_tendency->cItem)}),
                true};
    };
    const Cures cures = GetCures(*m_actor, *action.target, *m_likings);
    switch (static_cast<ItemEffect>(Rows<Item>()[action.itemID]->itemEffect)) {
        case HP_HEAL:
        case HP_HEAL_PCT:
            return with(GetItemHealPoint(action, UnitResType::HP));
        case MP_HEAL:
        case MP_HEAL_PCT:
            return with(GetItemHealPoint(action, UnitResType::MP));
        case CONFUSE_HEAL:
            return with(F(cures.confusion));
        case NONEARTIFICE_HEAL:
            return with(F(cures.silence));
        case NONEMOVE_HEAL:
            return with(F(cures.immobility));
        case POISON_HEAL:
            return with(F(cures.poison));
        case CONDITION_HEAL:
            // An item that cures several conditions counts for the most valuable one, not the sum:
            // confusion at 30 and poison at 20 give 30.
            return with(F(cures.best()));
        case NONEATTACK_HEAL:
        case NONEITEM_HEAL:
        case FIRE1:  // nobody throws these items at friends
        case WATER1:
        case WIND1:
        case EARTH1:
            return with(0);
        default:
            return {};
    }
}

// ---- Skills

float Scorer::GetSkillPoint(const Action& action) const {
    // The rows of the four cure skills below have no weight column, so this is 0 for them and
    // their points come from GetCures instead.
    const int points = GetPreference({*m_actor, *action.target, action.skillID}, *m_likings);
    switch (static_cast<Skills>(action.skillID)) {
        case Skills::HEAL8:
        case Skills::HEAL9:
        case Skills::HEAL11:
        case Skills::AWAKENING_WIND:
            return F(GetCures(*m_actor, *action.target, *m_likings).best());
        // The bonus depends on the damage, which GetPreference is not given, so it is added here.
        // Damage equal to the hit points left already counts as a defeat.
        case Skills::ATK16: {
            const bool defeats =
                GetSkillDamage(action) >= F(action.target->userUnit().res()[UnitResType::HP]);
            return F(points + (defeats ? m_likings->spAdd : 0));
        }
        default:
            return F(points);
    }
}

// The cost is a penalty with a cap: 40 MP at cMp 50 would cost 20 points, but with cMaxMp 15 the
// result is -15.
float Scorer::GetMPUsePoint(const Skill& skill) const {
    return -std::min(F(skill.mp * m_tendency->cMp) * 0.01f, F(m_tendency->cMaxMp));
}
// cSpAccu works as a percentage of the success rate: 100 keeps the rate as it is and 50 halves it.
float Scorer::GetNonDamageSkillAccuracy(const Action& action) const {
    return UnitCommonFunc::GetSkillSuccessRate(*m_actor, *action.target, *action.target, action.skillID,
                                               true) *
           F(m_tendency->cSpAccu) * 0.01f;
}

// The main target is taken off the count, so a skill that reaches one unit has 0 further targets.
// Casting before subtracting keeps an empty list from wrapping round to a huge number.
int Scorer::CountFurtherTargets(const Action& action) const {
    const auto targets = UnitCommonFunc::GetSkillTargets(*m_actor, *action.target, action.skillID, true);
    return static_cast<int>(targets.size()) - 1;
}
float Scorer::GetNonDamageMultiTargetPoint(const Action& action) const {
    // With cMultiSp 5 and cMaxMulti 3, five further targets earn 15 points, not 25.
    return F(m_tendency->cMultiSp * std::min(m_tendency->cMaxMulti, CountFurtherTargets(action)));
}

float Scorer::GetHealPoint(const Action& action, UnitResType type) const {
    const UnitData& target = *action.target;
    int others = 0;
    // Further units count only while their own resource is below the healing limit, so reaching
    // healthy friends adds nothing.
    for (const UnitData* const unit :
         UnitCommonFunc::GetSkillTargets(*m_actor, *action.target, action.skillID, true))
        others += unit != &target && unit->userUnit().GetResPercentage(type) < HealsBelow(m_tendency);
    // A factor of 1 means that nobody else gains. With cMultiHeal 20 and two others in need it is
    // 1.4.
    const float reach = F(m_tendency->cMultiHeal) * 0.01f * F(std::min(m_tendency->cMaxMulti, others)) + 1;
    const int max = target.userUnit().maxRes()[type];
    // The amount is capped by the maximum, not by what the target is missing, so a heal of 150 on
    // a maximum of 600 counts as 0.25 at any health.
    const int amount = std::min(max, SkillUtil::GetHealAmount(action.skillID, *m_actor, target, true));
    const float share = max > 0 ? F(amount) / F(max) : 0;
    // The factor for further targets scales only the healed share; cMinHeal and the bonus for a
    // needy target are added once.
    return reach * share * F(m_tendency->cHeal) + F(m_tendency->cMinHeal) +
           F((type == UnitResType::MP ? NeedsMp(target) : NeedsHp(target)) ? m_tendency->cRecoverAd : 0);
}

float Scorer::GetMoveSkillPoint() const {
    if (hasJustTeleported) return F(SkillBirdFireReturn::FIRE_RETURN_AI_BAN_SCORE);
    // -255 is kept as it is, since it marks a skill as barred; other weights are multiplied, so 10
    // becomes 50.
    return F(m_likings->cRVTeleport == -255 ? -255 : m_likings->cRVTeleport * 5);
}

// ---- Items

float Scorer::GetItemHealPoint(const Action& action, UnitResType type) const {
    const UserUnit& target = action.target->userUnit();
    if (target.GetResPercentage(UnitResType::HP) > HealsBelow(m_tendency)) return 0;
    const Item& item = *Rows<Item>()[action.itemID];
    const int max = target.maxRes()[type];
    // A unit without this resource gains nothing, and the division below needs a maximum above 0.
    if (max <= 0) return 0;
    const float missing = F(max - target.res()[type]);
    const bool isShare = item.itemEffect == ToInt(ItemEffect::HP_HEAL_PCT) ||
                         item.itemEffect == ToInt(ItemEffect::MP_HEAL_PCT);
    // Percentage items heal a part of the maximum: 25 on a maximum of 800 gives 200. Other items
    // heal their plain value.
    const float heals = isShare ? F(max) * F(item.effectValue) * 0.01f : F(item.effectValue);
    // Healing beyond the maximum is not paid for: with 750 of 800 left, an item that heals 200
    // counts as 50 / 800, which is 5 points at cHeal 80.
    return std::min(missing, heals) / F(max) * F(m_tendency->cHeal) + F(m_tendency->cMinHeal) +
           F(NeedsHp(*action.target) ? m_tendency->cRecoverAd : 0);
}
