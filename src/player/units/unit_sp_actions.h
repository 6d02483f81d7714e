// The special actions that a hero has from all sources, and which of them count. Of several for the same
// passive only the strongest counts, and some passives put others out of force.
#pragma once

#include <bitset>

#include "core/enums/skills.h"
#include "player/units/sp_action_base.h"
#include "player/units/unit_conditions.h"

class UnitSpActions : public UnitConditions {
public:
    using SpActionPointer = std::shared_ptr<SpActionBase>;
    using Origin = SpActionBase::Origin;
    using spAction = EnumData::spAction;

    // The hero's passives in the order in which they came.
    const std::vector<SpActionPointer>& spActions() const {
        UpdateSpActionCache();
        return m_spActions;
    }

    // ---- Active passives, by behaviour

    bool HasActiveSpAction(spAction id) const { return GetActiveSpAction(id) != nullptr; }
    // Returns the first passive with the behaviour, and prefers one that doesn't borrow it.
    SpActionBase* GetActiveSpAction(spAction id) const;
    SpActionBase* GetOwnSpAction(spAction id) const;
    std::vector<SpActionBase*> GetActiveSpActions(spAction id) const;

    // ---- Passives by id, whether they count or not

    int GetHighestSpActionValue(int passiveId) const;  // at least 0
    int GetAccumulatedSpActionValue(int passiveId) const;
    SpActionPointer GetSpAction(int passiveId, int value, std::optional<Origin> origin = {}) const;
    SpActionPointer FindSpAction(int id, int value, Origin origin, const SpActionBase::Term& term) const;

    // ---- Changes

    // Returns the new passive even when the battle mode refuses to add it.
    SpActionPointer AddSpAction(int passiveId, int value, Origin origin);
    void AddSpAction(SpActionPointer spAction);
    void RemoveSpAction(Origin origin);
    void RemoveSpAction(const SpActionBase* spAction);
    void InvalidateSpAction() {
        ++m_spActionVersion;
        InvalidateStat();
    }
    // Decides anew which passives count, if something has changed. The functions above call this first.
    void UpdateSpActionCache() const {
        if (m_spActionCacheVersion != m_spActionVersion && !m_updatingSpAction)
            const_cast<UnitSpActions*>(this)->DecideActiveOnes();
    }

    // Removes the passives that the battle mode bars, until the hero leaves the battle.
    void RemoveBlacklistSpActions();
    void RestoreBlacklistSpActions();

protected:
    ~UnitSpActions() = default;

    // Replaces all passives of an origin, without asking the battle mode.
    void Replace(Origin origin, std::vector<SpActionPointer> spActions);
    void ResetSpActionIntState();

private:
    void DecideActiveOnes();
    bool IsOutdone(std::size_t index) const;
    void OnListChanged();
    // Whether the hero has any passive with this behaviour. It is a quick test, with which most questions
    // end.
    bool HasAny(spAction id) const {
        const auto number = static_cast<std::uint32_t>(ToInt(id) - firstId);
        return number >= m_numbers.size() || m_numbers[number];
    }

    static constexpr int firstId = 2200000;
    std::vector<SpActionPointer> m_spActions;
    std::optional<std::vector<SpActionPointer>> m_spActionsBackup;
    std::bitset<1024> m_numbers;  // the behaviours in m_spActions, as ids less firstId
    int m_spActionVersion = 0, m_spActionCacheVersion = -1;
    bool m_updatingSpAction = false;
};
