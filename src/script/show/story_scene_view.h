// Shows a scene's event scripts: stands on the UI root.
#pragma once

#include "script/story_view.h"

// Gives each waiting command of StoryView, such as a spoken line or a battle message, as a routine
// that the script can await; Ask also brings back a number, the place of the choice.
class StorySceneView : public StoryView {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

    engine::Routine Say(Line line) override;
    engine::RoutineOf<int> Ask(Question question) override;
    engine::Routine ShowTitle(Title title) override;
    // Unlike the base, this declares no default for goesByItself, so a call through StorySceneView
    // itself must pass it.
    engine::Routine ShowJoining(int unitId, EnumData::UnitJoining joining, bool goesByItself) override;
    engine::Routine ShowBattleTitle() override;
    engine::Routine ShowConditions() override;
    engine::Routine ShowBattleStart() override;
    engine::Routine ShowTurnLimit(int before) override;
};
