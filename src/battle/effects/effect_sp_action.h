// Special actions that a unit gets, uses up and loses in a battle.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/skills.h"
#include "player/units/sp_action_base.h"

class EffectGiveSpAction : public EffectBase {
public:
    using spAction = EnumData::spAction;
    using Origin = SpActionBase::Origin;

    struct Gift {
        spAction id{};
        int value = 0;
        Origin origin = Origin::None;
        int turnDuration = 0;
        int applyCountLimit = -1;
    };
    EffectGiveSpAction(const UnitData& trigger, const UnitData& target, const Gift& gift)
        : EffectBase(trigger, target), m_gift(gift) {}
    RECORD(EffectGiveSpAction, 37, m_triggerUnit, m_targetUnit, m_gift.id, m_gift.value, m_gift.origin,
           m_gift.turnDuration, m_gift.applyCountLimit)

    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

protected:
    EffectGiveSpAction() = default;
    virtual std::shared_ptr<SpActionBase> Make(UserUnit& hero) const;

    Gift m_gift;

private:
    // the passive that was given; it is used again when the effect is done again
    std::shared_ptr<SpActionBase> m_given;
};

// Gives a passive with a rate and conditions, as lists of passives have them.
class EffectGiveSpActionExp final : public EffectGiveSpAction {
public:
    struct Terms {
        int triggerRateValue = 100;
        int conditionVal1 = -1, conditionVal2 = -1;  // Conditions ids less 2100000; below 0: none
        bool setStat = false;                        // whether the unit's points fill up to their new maximum
    };
    EffectGiveSpActionExp(const UnitData& trigger, const UnitData& target, const Gift& gift,
                          const Terms& terms)
        : EffectGiveSpAction(trigger, target, gift), m_terms(terms) {}
    RECORD(EffectGiveSpActionExp, 63, m_triggerUnit, m_targetUnit, m_gift.id, m_gift.value,
           m_terms.triggerRateValue, m_terms.conditionVal1, m_terms.conditionVal2, m_gift.origin,
           m_gift.turnDuration, m_gift.applyCountLimit, m_terms.setStat)
    void _Apply() override;

private:
    std::shared_ptr<SpActionBase> Make(UserUnit& hero) const override;

    Terms m_terms;
};

// Takes a turn or a use off a passive that lasts for some of them. The passive goes with the last.
class EffectSpActionConsume : public EffectBase {
public:
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

protected:
    EffectSpActionConsume() = default;
    EffectSpActionConsume(const UnitData& unit, const SpActionBase& spAction);
    // Takes one off the term, and answers whether that was the last.
    virtual bool Consume(SpActionBase::Term& term) const = 0;

    // The passive as it was before, by which it is found again.
    int m_spActionId = 0, m_spActionValue = 0;
    SpActionBase::Origin m_origin{};
    SpActionBase::Term m_term;

private:
    std::shared_ptr<SpActionBase> m_target;
    bool m_wasLast = false;
};
class EffectSpActionConsumeTurn final : public EffectSpActionConsume {
public:
    EffectSpActionConsumeTurn(const UnitData& unit, const SpActionBase& spAction)
        : EffectSpActionConsume(unit, spAction) {}
    RECORD(EffectSpActionConsumeTurn, 38, m_triggerUnit, m_targetUnit, m_spActionId, m_spActionValue,
           m_origin, m_term.remainedTurn, m_term.remainedCount, m_term.initTurnDuration,
           m_term.initCountLimitation)

private:
    bool Consume(SpActionBase::Term& term) const override { return --term.remainedTurn < 0; }
};
class EffectSpActionConsumeCount final : public EffectSpActionConsume {
public:
    EffectSpActionConsumeCount(const UnitData& unit, const SpActionBase& spAction)
        : EffectSpActionConsume(unit, spAction) {}
    RECORD(EffectSpActionConsumeCount, 40, m_triggerUnit, m_targetUnit, m_spActionId, m_spActionValue,
           m_origin, m_term.remainedTurn, m_term.remainedCount, m_term.initTurnDuration,
           m_term.initCountLimitation)

private:
    bool Consume(SpActionBase::Term& term) const override { return --term.remainedCount < 1; }
};

class EffectRemoveSpAction final : public EffectBase {
public:
    EffectRemoveSpAction(const UnitData& trigger, const UnitData& target, EnumData::spAction id, int value)
        : EffectBase(trigger, target), m_spActionId(id), m_spActionValue(value) {}
    RECORD(EffectRemoveSpAction, 49, m_triggerUnit, m_targetUnit, m_spActionId, m_spActionValue, m_removed,
           m_prevOrigin, m_prevTerm.initTurnDuration, m_prevTerm.initCountLimitation, m_prevTerm.remainedTurn,
           m_prevTerm.remainedCount)

    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    EnumData::spAction m_spActionId{};
    int m_spActionValue = 0;
    bool m_removed = false;
    SpActionBase::Origin m_prevOrigin{};
    SpActionBase::Term m_prevTerm;
};
