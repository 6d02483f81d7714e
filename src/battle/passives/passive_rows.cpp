/*
 * Turns rows of formulas into passives and answers the questions about skills and units that
 * formulas ask. The constructor of PassiveRows offers one maker for each row, and each passive so
 * made carries its own copy of the row. When a hook is called, the passive packs the arguments
 * into an Asked and calls the matching formula. The formulas are plain function pointers without
 * state, so anything that lasts between calls has to come from the passive itself.
 */
#include "battle/passives/passive_rows.h"

#include "battle/units/unit_data.h"
#include "data/tables/skills.h"

const Skill* Asked::skill() const { return Rows<Skill>()[skillId]; }
bool Asked::IsSkillOf(std::initializer_list<EnumData::SkillTypes> types) const {
    const Skill* const row = skill();
    return row && std::ranges::any_of(types, [=](auto type) { return ToInt(type) == row->skillType; });
}
bool Asked::IsAgainstEnemies() const {
    const Skill* const row = skill();
    return row && row->targetType == ToInt(EnumData::TargetType::ENEMY);
}
bool Shoots(Asked q) { return q.hero().isProjectile(); }
bool DoesDamage(Asked q) { return q.skill() && q.skill()->damageType != 0; }
// Needs q.other, so it fits only formulas whose hook names another unit, such as versus,
// bySkillVersus and result.
bool IsShot(Asked q) { return q.other->userUnit().isProjectile(); }

namespace {

class PassiveByRow final : public SpActionBase {
public:
    explicit PassiveByRow(const PassiveRow& row) : m_row(row) {}

    // The formula sees x and n as 0 and isSimulate as false, since the hook has none of them to
    // pass on.
    int OnGetStaticValue() override { return m_row.own ? m_row.own({.passive = *this}) : 0; }
    float OnGetStaticFloat() override { return static_cast<float>(OnGetStaticValue()); }
    int OnGetCalculatedResult(UnitData& other) override {
        return m_row.result ? m_row.result({.passive = *this, .other = &other}) : 0;
    }
    // The number travels in n, not in x, so formulas written for floats, such as Plus, don't suit
    // this hook.
    int OnGetCalculatedInt(int value, bool isSimulate) override {
        return m_row.whole ? m_row.whole({.passive = *this, .n = value, .isSimulate = isSimulate}) : value;
    }
    float OnGetCalculatedFloat(float value, bool isSimulate) override {
        return Ask(m_row.value, value, isSimulate);
    }
    float OnGetCalculatedFloatBySkillID(int skillId, float value, bool isSimulate) override {
        return Ask(m_row.bySkill, value, isSimulate, skillId);
    }
    float OnGetCalculatedFloatBySkillID(UnitData& target, int skillId, float value,
                                        bool isSimulate) override {
        return Ask(m_row.bySkillVersus, value, isSimulate, skillId, &target, true);
    }
    float OnGetCalculatedFloatByUnitData(UnitData& other, float value, bool isSimulate) override {
        return Ask(m_row.versus, value, isSimulate, 0, &other);
    }
    float OnGetCalculatedHitRatio(float rate, bool isSimulate) override {
        return Ask(m_row.hitRatio, rate, isSimulate, 0, nullptr, true);
    }
    float OnGetCalculatedAttackDamage(float damage, bool isSimulate) override {
        return Ask(m_row.attackDamage, damage, isSimulate);
    }

private:
    // The common path of the float hooks. Without a formula, x comes back untouched. Either the
    // hook or the row can switch foretellsAll on; neither can switch it off for the other.
    float Ask(PassiveRow::Number formula, float x, bool isSimulate, int skillId = 0,
              UnitData* other = nullptr, bool foretellsAll = false) const {
        return formula ? formula({.passive = *this,
                                  .x = x,
                                  .isSimulate = isSimulate,
                                  .skillId = skillId,
                                  .other = other,
                                  .foretellsAll = foretellsAll || m_row.foretellsAll})
                       : x;
    }

    // A copy, because the list that the row came from is gone once the constructor of PassiveRows
    // returns.
    const PassiveRow m_row;
};

}  // namespace

PassiveRows::PassiveRows(std::initializer_list<std::pair<EnumData::spAction, PassiveRow>> rows) {
    // The maker copies the row for the same reason: it can be called long after the list has
    // ended.
    for (const auto& [id, row] : rows)
        SpActionBase::OfferMaker(ToInt(id), [row = row] { return std::make_shared<PassiveByRow>(row); });
}
