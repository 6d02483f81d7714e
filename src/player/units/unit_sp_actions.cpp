/*
 * Keeps a hero's list of passives and decides which of them count. The methods that add or remove
 * passives call OnListChanged, which rebuilds the set of ids and invalidates what was decided
 * before. DecideActiveOnes then switches each passive on or off by asking IsOutdone, and the
 * GetActive lookups return only those that are on. Passives that the battle mode bars are refused
 * by AddSpAction, or taken out for a time by RemoveBlacklistSpActions and put back by
 * RestoreBlacklistSpActions.
 */
#include "player/units/unit_sp_actions.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"
#include "player/units/user_unit.h"

namespace {

// The ids of behaviours that the battle mode bars.
Ints BlackList() {
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(TheBattle().battleMode())];
    // A mode without a rule bars nothing.
    return rule ? rule->blackListPassive : Ints();
}

}  // namespace

// ---- Which passives count

void UnitSpActions::DecideActiveOnes() {
    const Busy busy(m_updatingSpAction);
    // Hooks may add passives, which wait for the next time.
    for (std::size_t i = 0, count = m_spActions.size(); i < std::min(count, m_spActions.size()); ++i) {
        // This has to be a copy: a hook may change the list while the passive is being switched,
        // and a reference into the vector would then dangle. For the same reason the loop reads
        // the size anew each round.
        const SpActionPointer each = m_spActions[i];
        IsOutdone(i) ? each->Deactivate() : each->Activate();
    }
    m_spActionCacheVersion = m_spActionVersion;  // changes by the hooks count as seen
}
// Among passives with the same overridedId exactly one should stay: the highest value, and the
// earliest in the list among equals. With values 10, 20 and 20, the first loses to the second by
// value and the third loses to it by place.
bool UnitSpActions::IsOutdone(std::size_t index) const {
    const SpActionBase& mine = *m_spActions[index];
    for (std::size_t i = 0; i < m_spActions.size(); ++i) {
        const SpActionBase& other = *m_spActions[i];
        if (i == index) continue;
        // A passive that names this one in its data puts it out whatever their values, and even
        // when it is itself blocked as a treasure's.
        if (other.spActionData().passiveId.Contains(mine.id())) return true;
        if (other.overridedId() != mine.overridedId() || other.IsBlockSpActionFromTreasure()) continue;
        const int theirs = other.rawSpActionValue(), own = mine.rawSpActionValue();
        // Without the comparison of places, two equal passives would both count.
        if (own < theirs || (own == theirs && i < index)) return true;
    }
    return false;
}

SpActionBase* UnitSpActions::GetActiveSpAction(spAction id) const {
    if (!HasAny(id)) return nullptr;
    for (const SpActionPointer& each : spActions())
        if (each->id() == ToInt(id) && each->active() && !each->IsBlockSpActionFromTreasure())
            return each.get();
    return nullptr;
}
SpActionBase* UnitSpActions::GetOwnSpAction(spAction id) const {
    SpActionBase* const first = GetActiveSpAction(id);
    // Only when the first match is an overrided one is it worth gathering the others to look for
    // one that isn't; if there is none, the first has to do.
    if (!first || !first->isOverrided()) return first;
    for (SpActionBase* const each : GetActiveSpActions(id))
        if (!each->isOverrided()) return each;
    return first;
}
std::vector<SpActionBase*> UnitSpActions::GetActiveSpActions(spAction id) const {
    std::vector<SpActionBase*> found;
    if (!HasAny(id)) return found;
    for (const SpActionPointer& each : spActions())
        if (each->id() == ToInt(id) && each->active() && !each->IsBlockSpActionFromTreasure())
            found.push_back(each.get());
    return found;
}

// ---- Passives by id

int UnitSpActions::GetHighestSpActionValue(int passiveId) const {
    int highest = 0;
    for (const SpActionPointer& each : spActions())
        if (each->overridedId() == passiveId && !each->IsBlockSpActionFromTreasure())
            highest = std::max(highest, each->rawSpActionValue());
    return highest;
}
int UnitSpActions::GetAccumulatedSpActionValue(int passiveId) const {
    int sum = 0;
    for (const SpActionPointer& each : spActions())
        if (each->overridedId() == passiveId && !each->IsBlockSpActionFromTreasure())
            sum += each->rawSpActionValue();
    return sum;
}
// Matches the overridedId and the raw value, while FindSpAction goes by the passive's own id and
// its spActionValue. Without an origin, one from any origin will do.
UnitSpActions::SpActionPointer UnitSpActions::GetSpAction(int passiveId, int value,
                                                          std::optional<Origin> origin) const {
    for (const SpActionPointer& each : m_spActions)
        if (each->overridedId() == passiveId && each->rawSpActionValue() == value &&
            (!origin || each->origin() == *origin))
            return each;
    return nullptr;
}
UnitSpActions::SpActionPointer UnitSpActions::FindSpAction(int id, int value, Origin origin,
                                                           const SpActionBase::Term& term) const {
    for (const SpActionPointer& each : spActions())
        if (each->id() == id && each->spActionValue() == value && each->origin() == origin &&
            each->term == term)
            return each;
    return nullptr;
}

// ---- Changes

void UnitSpActions::OnListChanged() {
    m_numbers.reset();
    for (const SpActionPointer& each : m_spActions) {
        // An id below firstId wraps round to a huge number, so the single check against the size
        // keeps out ids on both sides of the range.
        const auto number = static_cast<std::uint32_t>(each->id() - firstId);
        if (number < m_numbers.size()) m_numbers.set(number);
    }
    InvalidateSpAction();
}

// Returns the new passive even if the list refuses it because the battle mode bars it.
UnitSpActions::SpActionPointer UnitSpActions::AddSpAction(int passiveId, int value, Origin origin) {
    const auto made =
        SpActionBase::Create(static_cast<UserUnit&>(*this), passiveId, static_cast<float>(value), origin);
    AddSpAction(made);
    return made;
}
void UnitSpActions::AddSpAction(SpActionPointer spAction) {
    // Only the same object counts as a duplicate. Two passives with the same id may both be
    // listed, and IsOutdone chooses between them.
    if (!spAction || std::ranges::find(m_spActions, spAction) != m_spActions.end() ||
        BlackList().Contains(spAction->id()))
        return;
    m_spActions.push_back(std::move(spAction));
    OnListChanged();
}
void UnitSpActions::RemoveSpAction(Origin origin) { Replace(origin, {}); }
void UnitSpActions::RemoveSpAction(const SpActionBase* spAction) {
    const auto found = std::ranges::find(m_spActions, spAction, &SpActionPointer::get);
    if (found == m_spActions.end()) return;
    // The copy is needed because erase makes the iterator invalid, and the passive still has to be
    // deactivated after it has left the list.
    const SpActionPointer removed = *found;
    m_spActions.erase(found);
    OnListChanged();
    removed->Deactivate();
}
void UnitSpActions::Replace(Origin origin, std::vector<SpActionPointer> spActions) {
    const auto isOfOrigin = [=](const SpActionPointer& each) { return each->origin() == origin; };
    // Deactivation runs over a separate copy, so the loop stays valid even if a hook changes the
    // list.
    std::vector<SpActionPointer> removed;
    std::ranges::copy_if(m_spActions, std::back_inserter(removed), isOfOrigin);
    for (const SpActionPointer& each : removed) each->Deactivate();
    std::erase_if(m_spActions, isOfOrigin);
    // The new passives are only listed here, not activated; that is left to DecideActiveOnes. Null
    // entries are dropped.
    for (SpActionPointer& each : spActions)
        if (each) m_spActions.push_back(std::move(each));
    OnListChanged();
}

void UnitSpActions::ResetSpActionIntState() {
    for (const SpActionPointer& each : m_spActions) {
        each->ResetIntState();
        each->comrades = -1;
    }
    InvalidateSpAction();
}

void UnitSpActions::RemoveBlacklistSpActions() {
    const Ints barred = BlackList();
    if (barred.empty()) return;
    // Only the first call saves the list. A second one before the restore would otherwise replace
    // the full backup with the shortened list.
    if (!m_spActionsBackup) m_spActionsBackup = m_spActions;
    std::erase_if(m_spActions, [&](const SpActionPointer& each) { return barred.Contains(each->id()); });
    OnListChanged();
}
void UnitSpActions::RestoreBlacklistSpActions() {
    if (!m_spActionsBackup) return;
    // The exchange empties the backup, so another restore does nothing and the next removal saves
    // a fresh list.
    m_spActions = *std::exchange(m_spActionsBackup, std::nullopt);
    OnListChanged();
}
