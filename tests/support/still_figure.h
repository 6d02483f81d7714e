// A figure that shows nothing of what happens to its unit.
#pragma once

#include "battle/units/unit_figure.h"

struct StillFigure : UnitFigure {
    void OnActiveChanged() override {}
    void OnMoved() override {}
    void OnTurned() override {}
    void OnActionChanged() override {}
    void OnUnitChanged() override {}
    void ShowConditions(bool) override {}
    void Enqueue(std::string_view) override {}
};
