// A special action: a passive at work on a hero. Its number, the id less 2200000, says what it does:
// - Many are marks. A rule asks whether somebody has one, and for its value; nothing is written for them
// here.
// - What they do to stats stands in unit_stats.cpp.
// - Those that change a number of a rule are rows of tables: battle/passives/passive_rows.h.
// - One with a behaviour of its own is a class that overrides hooks, and offers itself for its number:
//
//     const bool offered = SpActionBase::Offer<SpAction454>(2200454);
//
// A passive can borrow the behaviour of another: it then has that one's id, and an overridedId of its own.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "core/enum.h"
#include "data/tables/passives.h"
#include "player/units/unit_in_battle.h"

class AttackBase;
class AttackProcess;
class EffectBase;
class ResultPerUnit;
class UnitData;
class UserUnit;

class SpActionBase : public std::enable_shared_from_this<SpActionBase> {
public:
    // Where a hero has it from.
    CLASS_ENUM(Origin, None = -1, Unit0 = 0, Unit1 = 1, Unit2 = 2, Weapon = 3, Armor = 4, Kit = 5,
               WeaponTreasure = 6, ArmorTreasure = 7, KitTreasure = 8, Job = 9, Event = 10, Item = 11,
               Skill = 12, Cheat = 13, AnnihilationBattleFormation = 14, ThousandBattleBoss = 15, Aura = 16,
               Rune = 17, RuneSet = 18, Relation = 19, Arena = 20, Synergy = 21)

    // Not yet one of the hero's. A passive without a row counts by its raw value. None for an id that no
    // passive has, and for an entry of PassiveLists that isn't there.
    static std::shared_ptr<SpActionBase> Create(UserUnit& userUnit, int passiveId, float value,
                                                Origin origin);
    static std::shared_ptr<SpActionBase> CreateFromPassiveList(UserUnit& userUnit, int passiveListId,
                                                               Origin origin);
    static std::shared_ptr<SpActionBase> CreateFromArenaPassiveList(UserUnit& userUnit, int passiveListId,
                                                                    Origin origin);
    using Maker = std::function<std::shared_ptr<SpActionBase>()>;
    static bool OfferMaker(int id, Maker maker);
    template <class SpAction>
    static bool Offer(int id) {
        return OfferMaker(id, [] { return std::make_shared<SpAction>(); });
    }
    virtual ~SpActionBase() = default;

    UserUnit& userUnit() const { return *m_userUnit; }
    UnitData* unitData() const;  // that carries it in a battle; none outside
    Origin origin() const { return m_origin; }
    bool isFromTreasure() const {
        return m_origin >= Origin::WeaponTreasure && m_origin <= Origin::KitTreasure;
    }
    int id() const { return m_id; }
    int overridedId() const { return m_data->id; }
    bool isOverrided() const { return overridedId() != m_id; }
    const Passive& spActionData() const { return *m_data; }

    bool active() const { return m_active; }
    void Activate();
    void Deactivate();
    // A treasure's passives count for nothing while a dragon's eye rests on the hero.
    bool IsBlockSpActionFromTreasure() const;

    int rawSpActionValue() const { return m_value; }  // its own
    int spActionValue() const;                        // … or of all entries, for passives that add up
    void SetSpActionValue(int value);                 // as the tables tell it: before the passive's divisor

    // What all that share its behaviour come to: itself, unless it borrows it, and those that do, where their
    // rate and tile let them. Each of these with a rate draws once. A simulated question leaves them out. The
    // units to mark keep in mind which ones had their say, for what is done and shown after it.
    int GetTotalSpActionValue(bool isSimulate = false, std::span<UnitData* const> toMark = {}) const {
        return Gather(isSimulate, toMark).total;
    }
    int GetExpectedSpActionValue() const;  // … as if all rates held, for previews that tell of them, too
    bool OnGetCalculatedBoolResult(bool isSimulate, std::span<UnitData* const> toMark) const {
        return Gather(isSimulate, toMark).isAny;
    }

    // Draws whether it works this time; its value is the chance in percent, or else it always does.
    bool OnSuccessRateApplicable(float rateCorrection) const;

    // Whoever changes these makes the hero's passives count anew (InvalidateSpAction).
    int triggerRateValue = 100;                 // percent
    int condition1 = 0, condition2 = 0;         // Conditions ids
    void SetConditions(int first, int second);  // as tables tell them: less 2100000, below 0 for none

    // How long it stays: turns and uses, 0 for no limit. They tell it apart from others of its kind.
    struct Term {
        int initTurnDuration = 0, remainedTurn = 0, initCountLimitation = 0, remainedCount = 0;
        friend bool operator==(const Term&, const Term&) = default;
    };
    Term term;

    // In the present action, as the rules or it itself have found: it guards somebody (415), is sure to hit
    // (444), or takes blood for a skill (607). Nobody records it.
    bool isAtWork = false;

    // Counters that a battle keeps, by the names that its records know: "m_hitCount". 0 at its start.
    int IntState(std::string_view name) const;
    void SetIntState(std::string_view name, int value);
    void RestoreIntState(std::string_view name, int value);  // undone, or done again
    virtual void ResetIntState();
    engine::Ref<UnitInBattle> auraTriggerUnit;  // whose aura gives it
    // Of those that work a few times in a battle: whether they still do.
    bool canApply() const;
    void CountApplied();
    int comrades = -1;  // how many others it counted when it was first asked; they don't change any more

    // ---- Hooks

    virtual void OnActiveOnce() {}  // it begins to count
    virtual void OnActive() {}      // each time that the hero's passives are gone through, and it counts
    virtual void OnDeactive() {}
    virtual void OnAddSkills(UserUnit&) {}  // the place for AddSkill

    // What the rules of a battle ask of the one behaviour that a step of theirs is about. A simulated
    // question, for a preview or the computer's choice, draws nothing from the battle's random list and
    // changes nothing.
    virtual int OnGetStaticValue() { return 0; }
    virtual float OnGetStaticFloat() { return 0; }
    virtual int OnGetCalculatedResult(UnitData&) { return 0; }
    virtual int OnGetCalculatedInt(int value, bool /*isSimulate*/) { return value; }
    virtual float OnGetCalculatedFloat(float value, bool /*isSimulate*/) { return value; }
    virtual float OnGetCalculatedFloatBySkillID(int /*skillId*/, float value, bool /*isSimulate*/) {
        return value;
    }
    virtual float OnGetCalculatedFloatBySkillID(UnitData& /*target*/, int /*skillId*/, float value,
                                                bool /*isSimulate*/) {
        return value;
    }
    virtual float OnGetCalculatedFloatByUnitData(UnitData&, float value, bool /*isSimulate*/) {
        return value;
    }
    // Of those that do more than one thing to their hero's own attacks and skills: what they do to the rate
    // at which they succeed, and to the damage.
    virtual float OnGetCalculatedHitRatio(float rate, bool /*isSimulate*/) { return rate; }
    virtual float OnGetCalculatedAttackDamage(float damage, bool /*isSimulate*/) { return damage; }
    virtual float GetAttackSuccessRate(UnitData& /*attacker*/, UnitData& /*defender*/, int /*attackIdx*/,
                                       AttackProcess&, float value) {
        return value;
    }
    virtual void OnCalculateBy2Unit2Value(UnitData& /*trigger*/, UnitData& /*target*/, AttackBase&,
                                          int /*value*/, bool /*isSimulate*/) {}
    virtual int OnGetCalculatedIntBy2Unit2Value(UnitData& /*trigger*/, UnitData& /*target*/, AttackBase&,
                                                int value, int /*value2*/, bool /*isSimulate*/) {
        return value;
    }
    virtual void OnBlow(UnitData& /*target*/, bool /*isHit*/) {}  // of its hero
    virtual void OnHeal(EffectBase& /*heal*/) {}                  // by a skill, before it is applied
    // What it adds to the result of a blow: to that of its unit, or of whom it has marked.
    virtual void OnApplyPostEffect(ResultPerUnit&, AttackBase*, float /*value*/) {}
    // Of those that leap on from whom they strike: from where to the unit, in that blow. It is to be seen.
    virtual const UnitData* LeaptFrom(const UnitData&, int /*blow*/) const { return nullptr; }
    // What it does when its time has come: as a turn begins, before its unit strikes, or as it falls. Step by
    // step an effect is applied and shown, or units are done before they have acted.
    struct Step {
        std::shared_ptr<EffectBase> effect;
        std::vector<UnitData*> done = {};
    };
    virtual std::vector<Step> OnDo() { return {}; }

private:
    template <class Row>
    static std::shared_ptr<SpActionBase> CreateFrom(UserUnit& userUnit, const Row& row, int value,
                                                    Origin origin);
    static std::unordered_map<int, Maker>& Makers();
    struct Sum {
        int total = 0;
        bool isAny = false;
    };
    Sum Gather(bool isSimulate, std::span<UnitData* const> toMark) const;

    UserUnit* m_userUnit = nullptr;
    const Passive* m_data = nullptr;
    Origin m_origin = Origin::None;
    int m_id = 0, m_value = 0;
    bool m_active = false;
    std::vector<std::pair<std::string, int>> m_intStates;
};

namespace Util {

// What a passive from there counts as, on screens that list them: a key.
std::string_view GetPassiveCategoryString(SpActionBase::Origin origin);

}  // namespace Util
