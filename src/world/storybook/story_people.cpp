/*
 * Creates a figure for each unit that joins the scene and places it by the unit's own data.
 * StoryPeople listens to TroopMan for this; Show must bind the unit first, as the updates after it
 * read from that unit.
 */
#include "world/storybook/story_people.h"

#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"

COMPONENT(StoryFigure)
COMPONENT(StoryPeople)

void StoryPeople::OnCreated() {
    TroopMan::instance().onJoined.Add({this, [this](UnitData& unit) {
                                           auto* const figure = Util::InstantiateOn<StoryFigure>(
                                               PrefabsLib::GetPrefab("Prefabs/UnitClass/StoryFigure"),
                                               &object());
                                           if (figure) figure->Show(unit);
                                       }});
}

void StoryFigure::Show(UnitData& unit) {
    Bind(unit);
    OnUnitChanged();
    OnActiveChanged();
}

void StoryFigure::OnActiveChanged() {
    object().SetActive(unit()->isActive());
    // A hidden figure skips its walks, so its place is taken anew from the unit here.
    OnMoved();
}
void StoryFigure::OnMoved() {
    object().SetPosition(CoordinateSystem::convertGridPosToWorldPos(unit()->gridPos()));
    OnStepped();
}

engine::Routine StoryFigure::Walk(Path path) {
    constexpr float secondsOfATile = 0.048f;
    if (object().IsActive()) co_await WalkAlong(std::move(path), secondsOfATile);
}

// Figures further down are drawn in front.
void StoryFigure::OnStepped() {
    const IntVector2 at = CoordinateSystem::convertWorldPosToGridPos(object().position().xy());
    const int row = at.x + at.y;
    // Gives each tile its own order, counted row by row: (2,1) gets 6 + 2 = 8, (3,0) gets 9, and
    // (0,4) in the next row gets 10.
    if (auto* const sprite = object().Get<engine::SpriteRenderer>())
        sprite->SetOrder(row * (row + 1) / 2 + at.x);
}
