// Shows in which order units take turns one by one, pair by pair, and who acts now.
#pragma once

#include "core/enums/units.h"
#include "ui/self_registering.h"

class UnitData;

// The object "UnitOrderPanel".
class PanelUnitTurnOrder : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();

    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override { m_isMoving = false; }

private:
    struct Card {
        const UnitData* unit;
        int turn;  // from 0: a unit can act several times in one round
        engine::Ref<engine::Object> object;
    };

    void ShowNextStat();  // changes the line under the faces, which begins with the names
    void Toggle();        // shows faces or names alone; waits until the cards have come to their places
    void SwitchView();
    void OnOrderChanged();
    engine::Routine MoveCards();  // the cards move when another unit can act
    void FinishOrderAnimation();
    std::vector<UnitData*> ShownOrder() const { return {m_order.begin(), m_order.end()}; }
    engine::Object* Find(const UnitData* unit, int turn) const;
    engine::Object* CardOf(const UnitData& unit, int turn, engine::Vec2 place);
    void ShowPairs();
    void ShowWatched(const class WatchedUnit& watched);  // marks the card of the watched unit

    EnumData::StatType m_descType = EnumData::StatType::NONE;
    bool m_isCompact = false;
    std::vector<Card> m_cards;
    std::vector<engine::Ref<UnitData>> m_order;  // the order in which the cards lie
    bool m_isMoving = false, m_willToggle = false;
};
