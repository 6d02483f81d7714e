// A figure shows a unit on the battle map. The rules tell the figure what they have changed and never wait
// for it; a battle that nobody watches has no figures.
#pragma once

#include <string_view>

#include "core/client_const.h"
#include "core/int_vector2.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UnitData;

class UnitFigure : public engine::Component {
public:
    // The figure that shows the unit, if any. All tiles of a large unit, such as a gate, have a single one.
    static UnitFigure* Of(const UnitData* unit);

    virtual void OnActiveChanged() = 0;  // the unit is shown or hidden
    virtual void OnMoved() = 0;          // the unit stands elsewhere, at once
    virtual void OnTurned() = 0;
    virtual void OnActionChanged() = 0;  // the unit has acted, or can act again
    virtual void OnUnitChanged() = 0;    // the unit's side, skin or shown hero has changed
    virtual void ShowConditions(bool shown) = 0;
    // Adds a visual state, which the figure takes once those before it are over: "FsmStart", "Stop".
    virtual void Enqueue(std::string_view state) = 0;
    virtual engine::Routine AwaitStates() { co_return; }  // ends when the figure has taken all states
    // Takes a visual state, and ends at the moment when the figure hits in it.
    virtual engine::Routine Strike(std::string_view /*state*/) { co_return; }
    virtual void SetDimmed(bool /*dimmed*/) {}  // the figure fades into the background, or comes back
    // Flickering draws the player's attention to the figure for that many half seconds (legs); 0: until it is
    // told to stop.
    virtual void SetFlickering(bool /*flickers*/,
                               int /*legs*/ = ClientConst::MAX_UNIT_NOTIFICATION_FLICKER_COUNT) {}
    virtual void ShowRoleMarker(bool /*shown*/) {}  // the marker tells that it is the unit's turn
    virtual engine::Routine Walk(std::vector<IntVector2> /*path*/) { co_return; }  // tile by tile
    // The unit falls: first what it has to say, then how it goes.
    virtual engine::Routine ShowDefeatMessage() { co_return; }
    virtual engine::Routine ShowDeath() { co_return; }
};
