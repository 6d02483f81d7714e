// The card of a hero: face, name, class, level, cost, and stars for the job level.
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
    void UpdateUIByUnitID(int unitID, Parts shown);  // shows a new hero
    void UpdateUIByUnitIDFromMine(int unitID);       // shows the player's own hero, if there is one
    void UpdateUIBySoldier(const UserUnit& soldier) { UpdateUI(soldier, {.cost = false}); }

    int unitId() const { return m_unitId; }

private:
    int m_unitId = 0;
};
