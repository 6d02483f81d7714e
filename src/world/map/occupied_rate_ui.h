// The share of the land that the player holds: of all states, or of the state that was tapped.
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

// The area of a state on the world map; its object is named by the state's id. A tap moves the camera there.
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
