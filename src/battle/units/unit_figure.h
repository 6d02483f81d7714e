// What is seen of a unit on the battle map. The rules tell it what they have changed and never wait for it; a
// battle that nobody watches has none.
#pragma once

#include <string_view>

#include "core/int_vector2.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UnitFigure : public engine::Component {
public:
    virtual void OnActiveChanged() = 0;  // the unit is shown or hidden
    virtual void OnMoved() = 0;          // it stands elsewhere, at once
    virtual void OnTurned() = 0;
    virtual void OnActionChanged() = 0;  // it has acted, or can act again
    virtual void OnUnitChanged() = 0;    // its look: side, skin, the hero that it shows
    virtual void ShowConditions(bool shown) = 0;
    // A visual state that it takes once those before it are over: "FsmStart", "Stop".
    virtual void Enqueue(std::string_view state) = 0;
    virtual engine::Routine AwaitStates() { co_return; }  // until it has taken them all
    // Takes one, until it hits in it.
    virtual engine::Routine Strike(std::string_view /*state*/) { co_return; }
    virtual void SetDimmed(bool /*dimmed*/) {}  // fades into the background, or comes back
    // The player should see it, for so many half seconds; 0: until it is told to stop.
    virtual void SetFlickering(bool /*flickers*/, int /*legs*/ = 50) {}
    virtual void ShowRoleMarker(bool /*shown*/) {}                                 // it is its turn
    virtual engine::Routine Walk(std::vector<IntVector2> /*path*/) { co_return; }  // tile by tile
    // It falls: what it has to say, and how it goes.
    virtual engine::Routine ShowDefeatMessage() { co_return; }
    virtual engine::Routine ShowDeath() { co_return; }
};
