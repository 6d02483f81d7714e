// The player's hand on the battle map: taps on units and tiles become orders. What an order does is the turn
// flow's matter; what a tap means depends on what the player was doing.
#pragma once

#include "core/int_vector2.h"
#include "core/singleton.h"

class UnitData;

class BattleInput : public SceneSingleton<BattleInput> {
public:
    void SelectUnit(UnitData& unit);
    void SelectTile(IntVector2 gridPos);  // an order to the selected unit
    bool Cancel(IntVector2 gridPos);  // one step back; on the moved unit itself: it stays there and is done

    // While heroes are arranged before the battle, taps on tiles go to this callback.
    engine::Callback<void(IntVector2 gridPos)> onArranging;

    // Takes taps on a map of that size and on the clouds around it.
    void Cover(engine::Vec2 mapSize);

    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void OnMouseDown();
    void OnMouseUpAsButton();
    // What a tap on the map means, while the player has the say: an order, a choice, or a step back.
    void OnTileTapped(IntVector2 gridPos);
    void ShowStep();  // shows the next choices of the player

    void OrderArtifice(UnitData& unit, IntVector2 gridPos);
    void ConfirmAreaArtifice(UnitData& unit, IntVector2 gridPos);
    void OrderItem(UnitData& unit, IntVector2 gridPos);

    double m_pressedAt = 0;
    bool m_isNewStep = true;
};
