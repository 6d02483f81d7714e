// Shows how much a hero of a storybook likes the player.
#pragma once

#include "engine/objects/object.h"

struct ScenarioFlag;

class LikeAbilityStateListItem : public engine::Component {
public:
    // Shows the state before a scenario, for a ScenarioFlags id.
    void SetLikeAbilityState(int scenarioFlagId, int scenarioId) const;
    static void ShowColor(engine::Object& bar, const ScenarioFlag& gauge);
};
