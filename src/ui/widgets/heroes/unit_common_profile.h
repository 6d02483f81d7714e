// A hero's card: face, name, class, level, cost, and stars for its job level.
#pragma once

#include "engine/objects/object.h"

class UserUnit;

class UnitCommonProfile : public engine::Component {
public:
    struct Parts {
        bool star = true, cost = true, level = true;
    };
    void UpdateUI(const UserUnit& hero) { UpdateUI(hero, {}); }
    void UpdateUI(const UserUnit& hero, Parts shown);
    void UpdateUIByUnitID(int unitID) { UpdateUIByUnitID(unitID, {}); }
    void UpdateUIByUnitID(int unitID, Parts shown);  // as it is when it is new
    void UpdateUIByUnitIDFromMine(int unitID);       // the player's own, if there is one
    void UpdateUIBySoldier(const UserUnit& soldier) { UpdateUI(soldier, {.cost = false}); }

    int unitId() const { return m_unitId; }

private:
    int m_unitId = 0;
};
