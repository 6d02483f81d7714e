// A slot for time boxes: the box that waits in it, and what the player can do with it; or the slot itself, to
// buy.
#pragma once

#include "engine/objects/object.h"
#include "player/goods/user_time_boxes.h"

class TimeBoxSlotItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetSlot(int index);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    UserTimeBoxes::Pointer Box() const;  // none for a free slot
    void UpdateUI();
    void ShowTimes();  // called every second

    void OnOpen() { StartRoutine(Open()); }
    void OnDrop() { StartRoutine(Drop()); }
    void OnPurchaseSlot() { StartRoutine(PurchaseSlot()); }
    engine::Routine Open();
    engine::Routine Drop();
    engine::Routine PurchaseSlot();
    void ToggleTooltip();

    int m_index = 0;
    bool m_wasThere = false;  // whether a box was in the slot when it was shown last
};
