// A special action: a passive at work on a hero. Its number, the id less 2200000, says what it does:
// - Many are marks. A rule asks whether a unit has one, and for its value; nothing is written for them here.
// - What they do to stats stands in unit_stats.cpp.
// - Those that change a number of a rule are rows of tables: battle/passives/passive_rows.h.
// - One with a behaviour of its own is a class that overrides hooks, and offers itself for its number:
//
//     const bool offered = SpActionBase::Offer<SpAction477>(2200477);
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
    // Where a hero has the passive from.
    CLASS_ENUM(Origin, None = -1, Unit0 = 0, Unit1 = 1, Unit2 = 2, Weapon = 3, Armor = 4, Kit = 5,
               WeaponTreasure = 6, ArmorTreasure = 7, KitTreasure = 8, Job = 9, Event = 10, Item = 11,
               Skill = 12, Cheat = 13, AnnihilationBattleFormation = 14, ThousandBattleBoss = 15, Aura = 16,
               Rune = 17, RuneSet = 18, Relation = 19, Arena = 20, Synergy = 21)

    // Creates a passive without adding it to the hero. A passive without a row counts by its raw value. The
    // result is null for an id that no passive has, and for an entry of PassiveLists that doesn't exist.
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
    UnitData* unitData() const;  // the hero's unit in a battle; null outside of battles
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
    // Whether the passive comes from a treasure and counts for nothing, because the hero is under a dragon's
    // eye.
    bool IsBlockSpActionFromTreasure() const;

    int rawSpActionValue() const { return m_value; }  // the value of this passive alone
    int spActionValue() const;  // the value, or the sum of all entries for passives that add up
    // Takes a value from the tables, which is divided by the passive's divisor.
    void SetSpActionValue(int value);

    // The total value of this behaviour: of this passive, unless it borrows the behaviour, and of the hero's
    // active passives that borrow it, if their rate and tile allow it. Each of those with a rate draws once;
    // a simulated question leaves them out. The units in toMark remember which passives counted, for what is
    // done and shown afterwards.
    int GetTotalSpActionValue(bool isSimulate = false, std::span<UnitData* const> toMark = {}) const {
        return Gather(isSimulate, toMark).total;
    }
    // The total if all rates held, for previews and for stats: those are computed whenever somebody looks,
    // which must not draw.
    int GetExpectedSpActionValue() const;
    bool OnGetCalculatedBoolResult(bool isSimulate, std::span<UnitData* const> toMark) const {
        return Gather(isSimulate, toMark).isAny;
    }

    // Draws whether the passive works this time. Its value is the chance in percent; 0 means always.
    bool OnSuccessRateApplicable(float rateCorrection) const;

    // Call the hero's InvalidateSpAction after changing the rate or the conditions.
    int triggerRateValue = 100;                 // percent
    int condition1 = 0, condition2 = 0;         // Conditions ids
    void SetConditions(int first, int second);  // numbers from the tables: ids less 2100000, below 0 for none

    // How long a passive stays, in turns and uses; 0 for no limit. Passives of one kind can differ by their
    // term only.
    struct Term {
        int initTurnDuration = 0, remainedTurn = 0, initCountLimitation = 0, remainedCount = 0;
        friend bool operator==(const Term&, const Term&) = default;
    };
    Term term;

    // The passive works in the present action: it guards a unit (415), or is sure to hit (444). The rules or
    // the passive set this; battle records don't contain it.
    bool isAtWork = false;

    // A counter of this battle by its name in battle records, such as "m_hitCount"; it starts at 0.
    int IntState(std::string_view name) const;
    void SetIntState(std::string_view name, int value);
    void RestoreIntState(std::string_view name, int value);  // for undoing or redoing a recorded change
    virtual void ResetIntState();
    engine::Ref<UnitInBattle> auraTriggerUnit;  // the unit whose aura gives the passive
    // Whether a passive that works only a few times in a battle has uses left.
    bool canApply() const;
    void CountApplied();
    // How many comrades the passive counted when it was first asked, which stays; -1 before.
    int comrades = -1;

    // ---- Hooks

    virtual void OnActiveOnce() {}  // the passive begins to count
    // Called each time that the hero's passives are gone through, if the passive counts.
    virtual void OnActive() {}
    virtual void OnDeactive() {}
    virtual void OnAddSkills(UserUnit&) {}  // the place for calls of AddSkill

    // The rules of a battle call the following hooks for the one behaviour that a step is about: a new
    // passive does nothing until a rule asks for its number. ARCHITECTURE.md lists the places. A simulated
    // call, for a preview or the computer's choice, draws nothing from the battle's random list and changes
    // nothing.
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
    // For passives that do more than one thing: how they change the success rate and the damage of their
    // hero's own attacks and skills.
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
    virtual void OnBlow(UnitData& /*target*/, bool /*isHit*/) {}  // a blow by the passive's hero
    virtual void OnHeal(EffectBase& /*heal*/) {}                  // a heal by a skill, before it is applied
    // Changes the result of a blow: that of the passive's own unit, or of the unit that it has marked.
    virtual void OnApplyPostEffect(ResultPerUnit&, AttackBase*, float /*value*/) {}
    // For passives that leap from one struck unit to the next: the unit from which a blow reaches this one,
    // for the display.
    virtual const UnitData* LeaptFrom(const UnitData&, int /*blow*/) const { return nullptr; }
    // A step of what a passive does as a turn begins, before its unit strikes, or as its unit falls: an
    // effect to apply and show, or units whose turn is over before they have acted.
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

// The key for the origin of a passive, on screens that list passives.
std::string_view GetPassiveCategoryString(SpActionBase::Origin origin);

}  // namespace Util
