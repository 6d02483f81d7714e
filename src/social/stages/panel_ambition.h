// How far the player's decisions have led to ambition, or away from it: 0 to 100, of which 50 is neutral. On
// the chart it follows the scenario that the player looks at; while a story asks, it shows what comes of the
// answer.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"

class ScenarioUI;

class PanelAmbition : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelAmbition* instance() { return ms_instance; }  // the newest gauge; none where none is shown

    void UpdateGuageWithScenarioID(const ScenarioUI& tile);

    // ---- While a story asks

    static PanelAmbition* CreateInstance();  // returns none without its template
    void UpdateGuage(int saveFlagId);        // shows the ambition as it was before that decision
    // shows the change by a decision, and then removes the gauge
    engine::Routine UpdateGuage(int change, int saveFlagId);

    void ShowEffects() const { UpdateEffect(m_currentAmbition); }
    void HideEffects() const;

    void OnCreated() override { ms_instance = this; }
    void OnStarted() override;

private:
    void UpdateEffect(int ambition) const;
    void SetValues(float red, float yellow) const;
    void OnGuageChangeUpdatedSimple(float ambition) const { SetValues(ambition, ambition); }
    void OnGuageChangeUpdated(float ambition) const;

    static inline engine::Ref<PanelAmbition> ms_instance;
    int m_currentAmbition = 0, m_value = 0;
};
