// The people of a story as they walk over its scene, stand there and take poses. Event scripts lead them.
#pragma once

#include "battle/show/posing_figure.h"

class StoryFigure : public PosingFigure {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(UnitData& unit);

    void OnActiveChanged() override;
    void OnMoved() override;
    void OnActionChanged() override {}
    void ShowConditions(bool /*shown*/) override {}
    engine::Routine Walk(Path path) override;

private:
    void OnStepped() override;
};

// Gives everybody who joins the scene a figure, below the object that this hangs on.
class StoryPeople : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;
};
