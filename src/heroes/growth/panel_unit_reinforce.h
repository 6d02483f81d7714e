// The reinforcement page of the hero popup: the hero gets equipment of the next tier, and is reinforced.
#pragma once

#include "core/enums/items.h"
#include "core/texts/localized_text.h"
#include "heroes/details/hero_view.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelUnitReinforce : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);
    bool isProcessing() const override { return m_work.IsRunning(); }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct SlotState {
        LocalizedText notice;
        bool isGood = false, isDone = false, canChange = false;
    };

    void UpdateUI() override;
    void OnItemsUpdated();
    void ShowNext() const;
    void ShowSlot(EnumData::ItemSlotType slot, engine::Object& row);
    SlotState GetSlotState(EnumData::ItemSlotType slot) const;
    void ShowButton() const;
    void ClickNextItem(EnumData::ItemSlotType slot);

    void Start(engine::Routine work);  // does nothing while other work is running
    void AutoReinforceUnit();
    void ShowTooltip();
    engine::Routine Change(EnumData::ItemSlotType slot);
    engine::Routine Reinforce();

    engine::RoutineHandle m_work;
};

// The tooltip that explains reinforcement; its text stands in the template.
class TooltipReinforce : public ZorvikUIModalPopup {};
