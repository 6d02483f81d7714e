// The effects that were drawn for a treasure: the player keeps one of them, or the old one.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class TreasureEnhancePassiveCombinedData;
class UserItem;

class PopupTreasureEffectResult : public ZorvikUIModalPopup {
public:
    using Chosen = std::shared_ptr<TreasureEnhancePassiveCombinedData>;
    static constexpr int socket = -1;  // stands for the special effect, which has no numbered place

    static void Describe(engine::ComponentClass& type);
    static void Show(const std::shared_ptr<UserItem>& treasure, int place, engine::Callback<void()> decided);
    // Shows an effect that the player has chosen beside the one that it would replace.
    static void Offer(const std::shared_ptr<UserItem>& treasure, int place, Chosen effect,
                      engine::Callback<void()> decided);
    static void ShowEffect(int place, int id);  // a tooltip about an effect for this kind of place

    void OnTappingOutSide() override {}

private:
    static PopupTreasureEffectResult* Create(const std::shared_ptr<UserItem>& treasure, int place,
                                             engine::Callback<void()> decided);
    void ShowPanelImpl() override;
    void ShowTickets() const;
    void ShowRow(int row, int id);
    void Select(int row);
    void Confirm() {
        if (!m_request.IsRunning()) m_request = StartRoutine(m_chosen ? Apply() : Decide());
    }
    engine::Routine Decide();
    engine::Routine Apply();
    void Finish();

    std::shared_ptr<UserItem> m_treasure;
    int m_place = 0;
    Chosen m_chosen;  // the effect chosen with tickets; null when effects were drawn
    engine::Callback<void()> m_decided;
    std::array<int, 6> m_ids{};  // the old effect, followed by the drawn ones
    int m_selected = 1;
    engine::RoutineHandle m_request;
};
