// A player's heroes.
#pragma once

#include "player/records.h"
#include "player/user_unit.h"

class UserUnits : public Records<UserUnit> {
public:
    UserUnits() : Records("units") {}
    void Deserialize(const JsonObject&) { NOT_BUILT("the player's heroes"); }

    // By its Units id, of which a player has one.
    const Pointer& GetUserUnitFromID(int unitId) const { return First(&UserUnit::id, unitId); }
};
