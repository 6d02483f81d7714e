/*
 * Keeps a unit's orders and answers where it may go, which tiles earn it a bonus and which table
 * rows guide it. Targets and pivots are stored as descriptions and looked up when first needed.
 * The allowed area and the bonus areas share one test, MovableArea::Contains. The rows depend on
 * the unit's AI, its class and its present HP and MP, so they can change during a battle.
 */
#include "battle/ai/ai.h"

#include "battle/rules/range_shape.h"
#include "battle/units/unit_data.h"
#include "data/permanent_data.h"
#include "data/tables/ai.h"
#include "data/tables/jobs.h"
#include "script/target_info.h"

using EnumData::aiMovableAreaType;
using EnumData::UnitResType;
using nAI::Ai;

bool nAI::MovableArea::Contains(IntVector2 gridPos, IntVector2 pivotUnitPos) const {
    const auto isInReachOf = [&](IntVector2 centre) {
        return UnitMetaData::GetAttackAreaShape(attackArea).Contains(gridPos - centre);
    };
    switch (type) {
        case aiMovableAreaType::Whole:
            return true;
        case aiMovableAreaType::Specific:
            return std::ranges::any_of(rects, [&](const IntRect& rect) {
                // The far edges are outside: a rectangle at x 2 with width 4 covers x 2 to 5.
                // Without rectangles no tile belongs to the area.
                const IntVector2 at = gridPos - rect.position();
                return at.x >= 0 && at.y >= 0 && at.x < rect.width && at.y < rect.height;
            });
        case aiMovableAreaType::AttackRange1:
            return isInReachOf(pivot);
        case aiMovableAreaType::AttackRange2:
            return isInReachOf(pivotUnitPos);
    }
    return false;
}

// ---- Where

UnitData* Ai::KnownUnit::Find() {
    // Once found, the unit is kept and not looked up again. As long as the lookup gives null, each
    // call tries anew.
    if (!unit && info) unit = info->GetUnit();
    return unit;
}

void Ai::SetTarget(Target targetUnitInfo, IntVector2 position) {
    // Replacing the whole entry also forgets the unit found for the former target.
    m_target = {std::move(targetUnitInfo)};
    targetPosition = position;
}

static bool IsKnown(aiMovableAreaType type) {
    return type >= aiMovableAreaType::Whole && type <= aiMovableAreaType::AttackRange2;
}

void Ai::SetMovableArea(MovableArea area, Target pivotUnitInfo) {
    // Thrown before anything is changed, so the former area and pivot stay in force.
    if (!IsKnown(area.type)) throw std::out_of_range("areaType");
    m_area = std::move(area);
    m_pivot = {std::move(pivotUnitInfo)};
}
void Ai::SetMovableAreaBonusScore(int score, MovableArea area) {
    // Bonuses pile up with each call and don't replace earlier ones. A score of 0 or an unknown
    // type is ignored, not thrown.
    if (score != 0 && IsKnown(area.type)) m_bonuses.push_back({std::move(area), score});
}

bool Ai::CheckMovableArea(IntVector2 gridPos) {
    if (m_area.type != aiMovableAreaType::AttackRange2) return m_area.Contains(gridPos, {});
    const UnitData* const pivot = m_pivot.Find();
    return !pivot || m_area.Contains(gridPos, pivot->gridPos());  // free when there is nobody to stay with
}
int Ai::GetMovableBonusScore(IntVector2 gridPos) {
    if (m_bonuses.empty()) return 0;
    const UnitData* const pivot = m_pivot.Find();
    int sum = 0;
    // Overlapping areas add up: 30 and -10 on the same tile give 20.
    for (const Bonus& bonus : m_bonuses)
        if (bonus.area.Contains(gridPos, pivot ? pivot->gridPos() : IntVector2())) sum += bonus.score;
    return sum;
}

// ---- What it goes by

const AISet* Ai::FindSet(int aiType, const UnitData& unit) {
    const PermanentData& data = PermanentData::instance();
    const AI* const ai = data.aIs[aiType];
    const Job* const job = unit.userUnit().job();
    if (!ai || !job) return nullptr;
    // The sets stand in the order of the AI's roles. A negative index, for a role not in the list,
    // becomes 0 and so picks the first set.
    return data.aISets[ai->aiSet[static_cast<std::size_t>(std::max(0, ai->aiRole.IndexOf(job->aiRole)))]];
}
const AISet* Ai::aiSet() const { return FindSet(unitData.userUnit().aiType, unitData); }

static bool IsBelow(const UserUnit& hero, UnitResType type, int percent) {
    // The hero's value is a fraction, so 30 percent is compared as 0.3. Exactly 30 percent counts
    // as below.
    return hero.GetResPercentage(type) <= static_cast<float>(percent) * 0.01f;
}
static bool NeedsHp(const UserUnit& hero, const AISet& set) {
    return IsBelow(hero, UnitResType::HP, hero.priority() == 1 ? set.hpAI2 : set.hpAI1);
}
bool Ai::needHp() const {
    const AISet* const set = aiSet();
    return set && NeedsHp(unitData.userUnit(), *set);
}
bool Ai::needMp() const {
    const AISet* const set = aiSet();
    return set && IsBelow(unitData.userUnit(), UnitResType::MP, set->mpAI);
}

// Low HP goes before low MP when both apply. The level picks the entry in both lists, so it must
// be a valid index in each. Without a set both rows are null.
Ai::Parts Ai::GetParts(const AISet* set) const {
    if (!set) return {};
    const PermanentData& data = PermanentData::instance();
    const auto at = [&](const Ints& tendencies, const Ints& skills) -> Parts {
        const auto level = static_cast<std::size_t>(aiLevel);
        return {data.aITendencies[tendencies[level]], data.aISkills[skills[level]]};
    };
    if (NeedsHp(unitData.userUnit(), *set)) return at(set->hpRecoverTendency, set->hpRecoverSpell);
    if (IsBelow(unitData.userUnit(), UnitResType::MP, set->mpAI))
        return at(set->mpRecoverTendency, set->mpRecoverSpell);
    return at(set->tendencyParts, set->spellParts);
}
