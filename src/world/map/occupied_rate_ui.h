// How much of the land is the player's: of all of it, or of the state that was tapped.
#pragma once

#include "engine/objects/object.h"

class OccupiedReteUI : public engine::Component {
public:
    void UpdateUI();
    int selectedState() const { return m_selectedState; }  // States id; 0: none
    void SetSelectedState(int stateId);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ZoomStepChanged(int zoomStep);

    int m_selectedState = 0;
};

// Where a state lies on the world map; the object is called by its id. A tap leads there.
class StateCollider : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    int stateID() const { return m_stateID; }
    void SetStateID(int stateID);

    void OnStarted() override;

private:
    void OnPointerClick(int clicksInARow);

    int m_stateID = 0;
};
