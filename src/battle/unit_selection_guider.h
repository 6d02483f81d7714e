// Leads the eye to a unit that can still act when the player does nothing for a while.
#pragma once

#include "core/singleton.h"

class UnitData;

class UnitSelectionGuider : public SceneSingleton<UnitSelectionGuider> {
public:
    // Begins to wait, unless the player is busy with something.
    void CheckUnitSelectionGuiderState();
    void StartCheckTime();
    void StopCheckTime() { m_since.reset(); }
    void Reset();  // the player has done something: the time begins anew

    void OnUpdate() override;

private:
    static UnitData* FindOwnOneUnit();
    void StartGuide();

    std::optional<double> m_since;  // in real seconds
};
