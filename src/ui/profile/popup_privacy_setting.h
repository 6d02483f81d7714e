// Lets the player choose who may open the tabs of the own profile.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupPrivacySetting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    static constexpr int count = 5;
    using Ranges = std::array<int, count>;  // EnumData::UserInfoOpenRange

    static engine::Routine Load();
    void Step(int place);
    template <int place>
    void OnBtn() {
        Step(place);
    }
    void UpdateUI() const;
    void ShowPanelImpl() override { UpdateUI(); }
    void ClosePanelImpl() override;

    Ranges m_stored{}, m_chosen{};
};
