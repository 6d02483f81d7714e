// The player's hand on the battle map: taps on units and tiles become orders. What an order does is the turn
// flow's matter; what a tap means depends on what the player was doing.
#pragma once

#include "core/battle/running_battle.h"
#include "core/int_vector2.h"
#include "core/singleton.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"

class UnitData;

class BattleInput : public SceneSingleton<BattleInput> {
public:
    void SelectUnit(UnitData& unit);
    void SelectTile(IntVector2 gridPos);  // an order to the selected unit
    // Whether a tap on a tile happens on all clients of a match then. What is chosen from lists is the
    // player's own affair until it is an order.
    static bool IsShared(ControlStatus status);
    bool Cancel(IntVector2 gridPos);  // one step back; on the moved unit itself: it stays there and is done

    engine::Routine Move(UnitData* unit, IntVector2 gridPos);

    // While somebody arranges the heroes before the battle, taps on tiles are his.
    engine::Callback<void(IntVector2 gridPos)> onArranging;

    // Taps anywhere on a map of that size.
    void Cover(engine::Vec2 mapSize);

    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void OnMouseDown();
    void OnMouseUpAsButton();
    void ShowStep();  // what the player can do next

    engine::Routine MoveAndAttack(UnitData* unit, UnitData* target, IntVector2 from, bool isPincer);
    void OrderSelected(UnitData& unit, IntVector2 gridPos);
    void OrderAttack(UnitData& unit, IntVector2 gridPos);
    void ConfirmAreaAttack(UnitData& unit, IntVector2 gridPos);
    void OrderArtifice(UnitData& unit, IntVector2 gridPos);
    void ConfirmAreaArtifice(UnitData& unit, IntVector2 gridPos);
    void AskForArea(UnitData& target, ControlStatus status);
    void OrderItem(UnitData& unit, IntVector2 gridPos);
    void Refuse(IntVector2 gridPos, const LocalizedText& reason);
    void Tell(const LocalizedText& text, float seconds);  // whoever leads the unit

    double m_pressedAt = 0;
    bool m_isNewStep = true;
};
