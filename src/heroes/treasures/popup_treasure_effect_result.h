// Effects that were drawn for a treasure: the player keeps one of them, or the one that it had.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserItem;

class PopupTreasureEffectResult : public ZorvikUIModalPopup {
public:
    static constexpr int socket = -1;  // in place of a place that enhancement opens

    static void Describe(engine::ComponentClass& type);
    static void Show(const std::shared_ptr<UserItem>& treasure, int place, engine::Callback<void()> decided);
    static void ShowEffect(int place, int id);  // a tooltip about one that such a place can have

    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void ShowTickets() const;
    void ShowRow(int row, int id);
    void Select(int row);
    void Confirm() {
        if (!m_request.IsRunning()) m_request = StartRoutine(Decide());
    }
    engine::Routine Decide();

    std::shared_ptr<UserItem> m_treasure;
    int m_place = 0;
    engine::Callback<void()> m_decided;
    std::array<int, 6> m_ids{};  // the one that it has, and those that were drawn
    int m_selected = 1;
    engine::RoutineHandle m_request;
};
