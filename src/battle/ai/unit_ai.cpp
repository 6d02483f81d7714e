/*
 * Answers the questions that come before a computer-led unit's move: which unit an order names,
 * whether a tile lies in an ordered area, and which tendency and skill rows weigh its choices. The
 * rows are reached in steps: the AI type and the role of the unit's class give a set, the present
 * HP and MP choose one of its three pairs of lists, and the AI level chooses the entry. No result
 * is kept here, so it must be asked for again once HP, MP or orders change.
 */
#include "battle/ai/unit_ai.h"

#include "battle/rules/range_shape.h"
#include "battle/units/unit_data.h"
#include "data/kinds.h"
#include "data/tables/ai.h"
#include "data/tables/jobs.h"

using EnumData::aiMovableAreaType;
using EnumData::UnitResType;

UnitData* nAI::Find(const TargetInfo& info) {
    const bool isNobody = info.targetRange == TargetInfo::TargetRange::CHAR_ID && info.nick.empty();
    return isNobody ? nullptr : info.GetUnit();
}

bool nAI::Contains(const AiOrders::Area& area, IntVector2 gridPos, IntVector2 pivotUnitPos) {
    const auto isInReachOf = [&](IntVector2 centre) {
        return UnitMetaData::GetAttackAreaShape(area.attackArea).Contains(gridPos - centre);
    };
    switch (area.type) {
        case aiMovableAreaType::Specific:
            // The far edges are outside: a rect at x 2 with width 2 has the tiles 2 and 3, but not
            // 4.
            return std::ranges::any_of(area.rects, [&](const IntRect& rect) {
                const IntVector2 at = gridPos - rect.position();
                return at.x >= 0 && at.y >= 0 && at.x < rect.width && at.y < rect.height;
            });
        case aiMovableAreaType::AttackRange1:
            return isInReachOf(area.pivot);
        case aiMovableAreaType::AttackRange2:
            return isInReachOf(pivotUnitPos);
        default:
            return true;
    }
}

const AISet* nAI::FindSet(int aiType, const UnitData& unit) {
    const AI* const ai = Rows<AI>()[CorrectId(aiType)];
    const Job* const job = unit.userUnit().job();
    if (!ai || !job) return nullptr;
    // A negative index, as for a role that isn't listed, becomes 0, so such units take the first
    // set.
    return Rows<AISet>()[ai->aiSet[static_cast<std::size_t>(std::max(0, ai->aiRole.IndexOf(job->aiRole)))]];
}
static const AISet* SetOf(const UnitData& unit) { return nAI::FindSet(unit.userUnit().aiType, unit); }

bool nAI::HasTurn(const UnitData& unit) {
    const Job* const job = unit.userUnit().job();
    return !unit.isMapObjectUnit || unit.aiOrders.isSpawner || (job && job->hasTurn != 0);
}

bool nAI::IsGate(const UnitData& unit) {
    return unit.isMapObjectUnit && unit.userUnit().jobType() == Ids::gate;
}

int HpLeft(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }
// The unit's share is compared as a fraction: 30 percent becomes 0.3, and a unit at exactly that
// limit is already short.
static bool IsShortOf(const UnitData& unit, UnitResType type, int percent) {
    return unit.userUnit().GetResPercentage(type) <= static_cast<float>(percent) * 0.01f;
}
static bool NeedsHp(const UnitData& unit, const AISet& set) {
    return IsShortOf(unit, UnitResType::HP, unit.userUnit().priority() == 1 ? set.hpAI2 : set.hpAI1);
}
bool nAI::NeedsHp(const UnitData& unit) {
    const AISet* const set = SetOf(unit);
    return set && ::NeedsHp(unit, *set);
}
bool nAI::NeedsMp(const UnitData& unit) {
    const AISet* const set = SetOf(unit);
    return set && IsShortOf(unit, UnitResType::MP, set->mpAI);
}

nAI::Parts nAI::GetParts(const UnitData& unit, const AISet* set) {
    if (!set) return {};
    const auto at = [&](const Ints& tendencies, const Ints& skills) -> Parts {
        // The last entry of a list counts for all higher levels, too.
        const auto of = [&unit](const Ints& levels) {
            // With three levels last is 2, so an aiLevel of 5 reads entry 2; an empty list gives
            // the row id 0.
            const int last = static_cast<int>(levels.size()) - 1;
            return last < 0 ? 0 : levels[static_cast<std::size_t>(std::min(unit.aiOrders.aiLevel, last))];
        };
        return {Rows<AITendency>()[of(tendencies)], Rows<AISkill>()[of(skills)]};
    };
    // HP goes first: a unit that is short of both gets the lists for HP.
    if (::NeedsHp(unit, *set)) return at(set->hpRecoverTendency, set->hpRecoverSpell);
    if (IsShortOf(unit, UnitResType::MP, set->mpAI)) return at(set->mpRecoverTendency, set->mpRecoverSpell);
    return at(set->tendencyParts, set->spellParts);
}
nAI::Parts nAI::GetParts(const UnitData& unit) { return GetParts(unit, SetOf(unit)); }
