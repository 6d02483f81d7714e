/*
 * Builds a hero's passives from table rows, works out what a behaviour is worth at the moment, and
 * keeps the counters of a battle. Creation picks a maker by behaviour id, then ties the new object
 * to its hero and row before it sets the value, because the value is scaled by the row. Totals
 * combine a passive's own value with those of the hero's active passives that borrow its id.
 * Changes of counters go through one setter, which records them for units in battle and has the
 * hero's stats computed anew.
 */
#include "player/units/sp_action_base.h"

#include <map>

#include "battle/record/unit_records.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/rounding.h"
#include "data/kinds.h"
#include "data/tables/arena.h"
#include "player/units/user_unit.h"

// ---- Creation

std::unordered_map<int, SpActionBase::Maker>& SpActionBase::Makers() {
    // A static inside the function exists from the first call on, so passives can offer themselves
    // while the globals of other files are still being initialized.
    static std::unordered_map<int, Maker> makers;
    return makers;
}
// The first maker for an id stays; a second offer changes nothing and returns false.
bool SpActionBase::OfferMaker(int id, Maker maker) { return Makers().emplace(id, std::move(maker)).second; }

// The row for a passive that the game data leaves out: the passive's value counts as it is.
static const Passive& PlainRow(int passiveId) {
    // Passives keep a bare pointer to their row. The map lives until the program ends and its
    // elements never move, so that pointer stays valid as rows are added.
    static std::map<int, Passive> rows;
    Passive& row = rows[passiveId];
    row.id = passiveId;
    row.divisorVal = 1;
    return row;
}

std::shared_ptr<SpActionBase> SpActionBase::Create(UserUnit& userUnit, int passiveId, float value,
                                                   Origin origin) {
    // An id without a row is still accepted if the enum knows it; otherwise the result is null.
    const Passive* const row = Rows<Passive>()[passiveId];
    if (!row && !TableOf<EnumData::spAction>().Find(passiveId)) return nullptr;
    // If passive 2200900 inherits from 2200477, the object gets id 2200477 and that behaviour,
    // while overridedId stays 2200900.
    const int id = row && row->inheritId > 0 ? row->inheritId : passiveId;
    const auto maker = Makers().find(id);
    // Without a maker the plain base class serves: its hooks do nothing or return what they were
    // given.
    const auto made = maker == Makers().end() ? std::make_shared<SpActionBase>() : maker->second();
    made->m_userUnit = &userUnit;
    made->m_data = row ? row : &PlainRow(passiveId);
    made->m_origin = origin;
    made->m_id = id;
    made->SetSpActionValue(FloorToInt(value));
    return made;
}

// A template, because the two tables name their value column differently. The caller chooses the
// value; the rest is read alike.
template <class Row>
std::shared_ptr<SpActionBase> SpActionBase::CreateFrom(UserUnit& userUnit, const Row& row, int value,
                                                       Origin origin) {
    const auto made = Create(userUnit, row.passive, static_cast<float>(value), origin);
    if (!made) return nullptr;
    made->triggerRateValue = row.triggerRateValue;
    made->SetConditions(row.conditionVal.Get(0, -1), row.conditionVal.Get(1, -1));
    return made;
}
std::shared_ptr<SpActionBase> SpActionBase::CreateFromPassiveList(UserUnit& userUnit, int passiveListId,
                                                                  Origin origin) {
    const PassiveList* const row = Rows<PassiveList>()[passiveListId];
    return row ? CreateFrom(userUnit, *row, row->val, origin) : nullptr;
}
std::shared_ptr<SpActionBase> SpActionBase::CreateFromArenaPassiveList(UserUnit& userUnit, int passiveListId,
                                                                       Origin origin) {
    const ArenaPassiveList* const row = Rows<ArenaPassiveList>()[passiveListId];
    return row ? CreateFrom(userUnit, *row, row->value, origin) : nullptr;
}

// With 15 and -1, condition1 becomes 2100015 and condition2 keeps what it held: a negative number
// doesn't clear it.
void SpActionBase::SetConditions(int first, int second) {
    if (first >= 0) condition1 = firstConditionId + first;
    if (second >= 0) condition2 = firstConditionId + second;
}

// ---- Activation

void SpActionBase::Activate() {
    // OnActive runs on each call, and the first time before OnActiveOnce. Both hooks still see
    // active() as false then, since the flag is set last.
    OnActive();
    if (m_active) return;
    OnActiveOnce();
    m_active = true;
}
void SpActionBase::Deactivate() {
    if (!m_active) return;
    OnDeactive();
    m_active = false;
}
UnitData* SpActionBase::unitData() const { return static_cast<UnitData*>(m_userUnit->unitData.get()); }
bool SpActionBase::IsBlockSpActionFromTreasure() const {
    return isFromTreasure() && m_userUnit->HasConditions(EnumData::Conditions::DRAGON_EYE_ID);
}

// ---- Values

void SpActionBase::SetSpActionValue(int value) {
    if (value == m_value) return;
    // Whole-number division drops the rest: 45 with a divisor of 10 gives 4. A divisor of 0 gives
    // 0.
    m_value = m_data->divisorVal == 0 ? 0 : value / m_data->divisorVal;
    m_userUnit->InvalidateSpAction();
}
int SpActionBase::spActionValue() const {
    return m_data->accumulate ? m_userUnit->GetAccumulatedSpActionValue(overridedId()) : m_value;
}
// With an own value of 10 and borrowers worth 5 and 7, of which the last fails its draw, the total
// is 15. isAny tells that something counted, even if the sum is 0.
SpActionBase::Sum SpActionBase::Gather(bool isSimulate, std::span<UnitData* const> toMark) const {
    Sum sum;
    const auto count = [&](const SpActionBase& passive, int value) {
        sum = {sum.total + value, true};
        if (isSimulate) return;
        // shared_from_this needs an object that a shared_ptr owns, which Create ensures. Entries
        // of toMark may be null.
        for (UnitData* const unit : toMark)
            if (unit)
                unit->SetAppliedPassive(std::const_pointer_cast<SpActionBase>(passive.shared_from_this()));
    };
    if (!isOverrided()) count(*this, spActionValue());
    const UnitData* const unit = unitData();
    if (isSimulate || !unit) return sum;
    const int tileId = unit->GetTileId();
    for (const SpActionBase* const each :
         m_userUnit->GetActiveSpActions(static_cast<EnumData::spAction>(m_id))) {
        if (!each->isOverrided()) continue;
        // The draw comes before the tile check, so a borrower on the wrong tile uses up a random
        // number too. Swapping the two would shift all later draws.
        if (each->triggerRateValue >= 1 && RandomGenerater::Next(0, 100, false) > each->triggerRateValue)
            continue;
        const int tile = each->m_data->triggerTileValue;
        // Adds the raw value, because spActionValue of an accumulating passive is already the sum
        // of its entries: two of 3 and 4 would count as 14 instead of 7.
        if (tile < 1 || tile == tileId) count(*each, each->m_value);
    }
    return sum;
}
// Follows the same conditions as Gather except for the draw, so a change to one usually belongs in
// both. Outside a battle there is no tile, and borrowers are left out.
int SpActionBase::GetExpectedSpActionValue() const {
    int total = isOverrided() ? 0 : spActionValue();
    const UnitData* const unit = unitData();
    if (!unit) return total;
    for (const SpActionBase* const each :
         m_userUnit->GetActiveSpActions(static_cast<EnumData::spAction>(m_id))) {
        const int tile = each->m_data->triggerTileValue;
        if (each->isOverrided() && (tile < 1 || tile == unit->GetTileId())) total += each->m_value;
    }
    return total;
}
bool SpActionBase::OnSuccessRateApplicable(float rateCorrection) const {
    // A value of 30 with a correction of 1.5 succeeds on draws below 45. A value of 0 starts from
    // 100, which a correction below 1 still lowers.
    const int drawn = RandomGenerater::Next(100, false);
    const int chance = spActionValue() != 0 ? spActionValue() : 100;
    return static_cast<float>(drawn) < static_cast<float>(chance) * rateCorrection;
}

// ---- Counters

int SpActionBase::IntState(std::string_view name) const {
    for (const auto& [known, value] : m_intStates)
        if (known == name) return value;
    return 0;
}
void SpActionBase::SetIntState(std::string_view name, int value) {
    const int before = IntState(name);
    // An unchanged counter leaves no entry in the battle record.
    if (before == value) return;
    // Only units that have joined the battle have a unitIndex.
    if (const UnitData* const unit = unitData(); unit && unit->unitIndex != 0)
        BattleRecorder::Manager::RecordSpActionIntState(*unit, m_id, name, before, value);
    RestoreIntState(name, value);
}
void SpActionBase::ResetIntState() {
    // Each name is already in the list, so RestoreIntState overwrites in place and the list
    // doesn't grow under this loop.
    for (const auto& [name, value] : m_intStates) SetIntState(name, 0);
}
void SpActionBase::RestoreIntState(std::string_view name, int value) {
    m_userUnit->InvalidateStat();  // many stats go by the counters
    for (auto& [known, held] : m_intStates)
        if (known == name) {
            held = value;
            return;
        }
    m_intStates.emplace_back(name, value);
}

std::string_view Util::GetPassiveCategoryString(SpActionBase::Origin origin) {
    switch (origin) {
        using enum SpActionBase::Origin;
        case Unit0:
        case Unit1:
        case Unit2:
        case Arena:
            return "장수 효과";
        case WeaponTreasure:
        case ArmorTreasure:
        case KitTreasure:
            return "보물 효과";
        case Job:
            return "부대 효과";
        case Rune:
            return "보패 효과";
        case RuneSet:
            return "보패 조합 효과";
        case Relation:
            return "인연 효과";
        case Synergy:
            return "조합 효과";
        default:
            return "기타 효과";
    }
}

bool SpActionBase::canApply() const {
    // This passive's value is not a number of uses but the share of hit points at which it works.
    const bool worksOnce = m_id == ToInt(EnumData::spAction::NORIVAL_HISTORY);
    const int uses = worksOnce ? 1 : spActionValue();
    // A value of 3 allows the passive at counts 0, 1 and 2.
    return IntState("m_appliedCount") < uses;
}
void SpActionBase::CountApplied() {
    // Going through SetIntState puts the use into the battle record, so undoing the action gives
    // it back.
    if (canApply()) SetIntState("m_appliedCount", IntState("m_appliedCount") + 1);
}
