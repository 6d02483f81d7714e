// The missions of the day: above all the one that asks for the others, then those of the season's pass and of
// today.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PanelDailyCommonMission : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();  // tells the player when there are no missions

    void OnCreated() override { Listen(true); }
    void OnDestroyed() override { Listen(false); }
    void OnUpdate() override;

private:
    void Listen(bool isOn);
    void UpdateUI() { m_isOld = true; }

    bool m_isOld = true;
};
