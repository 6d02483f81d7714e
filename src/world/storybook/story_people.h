// The figures of people in a story: they walk, stand and take poses as event scripts tell them.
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

// Creates a figure for everybody who joins the scene, below this component's object.
class StoryPeople : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;
};
