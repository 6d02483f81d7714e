// The player's payments of a month add up, and bring gifts at three marks.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct PurchaseEvent;

class PopupMonthlyPurchaseEvent : public ZorvikUIModalPopup {
public:
    static void Show(const PurchaseEvent& event);

    void OnFocusOn() override;  // a product may have been bought

private:
    void ShowPanelImpl() override { UpdateUI(); }
    void UpdateUI();
    void UpdateUpperUI() const;
    engine::Routine RequestProducts();

    const PurchaseEvent* m_eventPd = nullptr;
    engine::RoutineHandle m_request;
};

// The world map's button shows the gifts in turn.
class WorldmapMonthlyEventButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void OnClick() { StartRoutine(Open()); }
    engine::Routine Open();
};
