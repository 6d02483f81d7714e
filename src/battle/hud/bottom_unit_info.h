// The panel of the selected unit: its name, its points, its tile, its conditions and its passives.
#pragma once

#include "ui/self_registering.h"
#include "ui/zorvik_ui_modal_popup.h"

class UnitData;
class UnitWeaknessInfo;

// The object "UnitInfo".
class BottomUnitInfo : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();

    void OnCreated() override;
    void OnEnabled() override { UpdateUI(); }

private:
    void ShowStates(const UnitData& unit) const;
    void ShowWeaknesses(const UnitWeaknessInfo& guard) const;
    void ShowDetails();  // the panel was tapped
};

// All about the selected unit: the numbers of the hero and of the troops, and every condition and passive
// with what it does.
class UnitAbilityPopup : public ZorvikUIModalPopup {
public:
    static void Show(const UnitData& unit);

private:
    void UpdateUI(const UnitData& unit);
};

// Shows what the unit wears on the screen's children "Items", "Treasures" and "Runes". Taps explain each
// thing.
void ShowEquipment(engine::Component& screen, const UnitData& unit);
