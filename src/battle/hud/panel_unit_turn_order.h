// Battles in which units take turns one by one: in which order, pair by pair, and who acts now.
#pragma once

#include "core/enums/units.h"
#include "ui/self_registering.h"

class UnitData;

// "UnitOrderPanel"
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
        engine::Ref<engine::Object> object;
    };

    void ShowNextStat();  // under the faces; the names come first
    void Toggle();        // faces or names alone; once the cards have come to their places
    void SwitchView();
    void OnOrderChanged();
    engine::Routine MoveCards();  // when somebody can act again
    void FinishOrderAnimation();
    std::vector<UnitData*> ShownOrder() const { return {m_order.begin(), m_order.end()}; }
    engine::Object* CardOf(const UnitData& unit, engine::Vec2 place);
    void ShowPairs();
    void ShowWatched(const class WatchedUnit& watched);  // whose card is marked

    EnumData::StatType m_descType = EnumData::StatType::NONE;
    bool m_isCompact = false;
    std::vector<Card> m_cards;
    std::vector<engine::Ref<UnitData>> m_order;  // as the cards lie
    bool m_isMoving = false, m_willToggle = false;
};
