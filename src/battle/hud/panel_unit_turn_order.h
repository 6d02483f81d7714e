// Battles in which units take turns one by one: in which order, pair by pair, and who acts now.
#pragma once

#include "core/enums/units.h"
#include "ui/self_registering.h"

// "UnitOrderPanel"
class PanelUnitTurnOrder : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();

    void OnCreated() override;
    void OnEnabled() override { UpdateUI(); }

private:
    void ShowNextStat();  // under the faces; the names come first

    EnumData::StatType m_descType = EnumData::StatType::NONE;
};
