// The chart's description of the selected scenario: how often it was won, how strong the enemy is, what it
// brings, and what it is about.
#pragma once

#include "data/tables/story.h"
#include "engine/objects/object.h"

namespace StageSelectDetail {

void UpdateUI(const engine::Object& info, const Scenario& scenario);

}  // namespace StageSelectDetail
