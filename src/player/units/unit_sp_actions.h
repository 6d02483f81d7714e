// The special actions that a hero has from all sources, and which of them count. Of several for the same
// passive the strongest does, and some passives put others out of force.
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

    // In the order in which they came.
    const std::vector<SpActionPointer>& spActions() const {
        UpdateSpActionCache();
        return m_spActions;
    }

    // ---- Those that count, by the behaviour

    bool HasActiveSpAction(spAction id) const { return GetActiveSpAction(id) != nullptr; }
    // The first; or rather the first that doesn't borrow the behaviour, when there is one.
    SpActionBase* GetActiveSpAction(spAction id) const;
    SpActionBase* GetOwnSpAction(spAction id) const;
    std::vector<SpActionBase*> GetActiveSpActions(spAction id) const;

    // ---- Of one passive, whether they count or not

    int GetHighestSpActionValue(int passiveId) const;  // at least 0
    int GetAccumulatedSpActionValue(int passiveId) const;
    SpActionPointer GetSpAction(int passiveId, int value, std::optional<Origin> origin = {}) const;
    SpActionPointer FindSpAction(int id, int value, Origin origin, const SpActionBase::Term& term) const;

    // ---- Changes

    // The battle mode may refuse it; it is answered all the same.
    SpActionPointer AddSpAction(int passiveId, int value, Origin origin);
    void AddSpAction(SpActionPointer spAction);
    void RemoveSpAction(Origin origin);
    void RemoveSpAction(const SpActionBase* spAction);
    void InvalidateSpAction() {
        ++m_spActionVersion;
        InvalidateStat();
    }
    // Decides anew which count, when something has changed. Everything above does so first.
    void UpdateSpActionCache() const {
        if (m_spActionCacheVersion != m_spActionVersion && !m_updatingSpAction)
            const_cast<UnitSpActions*>(this)->DecideActiveOnes();
    }

    // For a battle on the map: takes out what its mode bars, until the hero leaves it.
    void RemoveBlacklistSpActions();
    void RestoreBlacklistSpActions();

protected:
    ~UnitSpActions() = default;

    // Takes the place of all of that origin. Neither the mode nor what is there already is asked.
    void Replace(Origin origin, std::vector<SpActionPointer> spActions);
    void ResetSpActionIntState();

private:
    void DecideActiveOnes();
    bool IsOutdone(std::size_t index) const;
    void OnListChanged();
    // Whether there is any of that behaviour at all: most questions end here.
    bool HasAny(spAction id) const {
        const auto number = static_cast<std::uint32_t>(ToInt(id) - firstId);
        return number >= m_numbers.size() || m_numbers[number];
    }

    static constexpr int firstId = 2200000;
    std::vector<SpActionPointer> m_spActions;
    std::optional<std::vector<SpActionPointer>> m_spActionsBackup;
    std::bitset<1024> m_numbers;  // of the behaviours in the list
    int m_spActionVersion = 0, m_spActionCacheVersion = -1;
    bool m_updatingSpAction = false;
};
