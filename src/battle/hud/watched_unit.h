// A panel for viewers of a match or of its record: it describes the unit that acts, or a unit that was tapped
// in the order of turns.
#pragma once

#include "engine/objects/object.h"

class UnitData;
class UserUnit;

class WatchedUnit : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    const UnitData* unit() const { return m_unit.get(); }
    void Select(UnitData& unit);
    void OnTurn(UnitData* inTurn);  // the panel follows the unit in turn while the viewer wants that

    // Shows the hero's own three passives, and that of the set of runes, in a list of PassiveUIs.
    static void ShowPassives(const engine::Object* slots, const UserUnit& hero);

    void OnStarted() override;
    void OnLateUpdate() override;

private:
    void OnBtnClickFollowingTurn();
    bool IsFollowing() const;
    void UpdateUnitInfo() const;

    engine::Ref<UnitData> m_unit;
    int m_shownHp = 0, m_shownPoints = 0;
};
