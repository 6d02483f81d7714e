// The names of those who have made the game, rolling up the screen to their own music.
#pragma once

#include "engine/widgets/grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupStaffRoll : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Shows the staff roll, once at a time. The music from before goes on afterwards.
    static engine::RoutineHandle Show();

private:
    static engine::Routine Present();
    void ShowPanelImpl() override;
    engine::Routine Roll();
    engine::Routine EndFirstMusic();
    int Fill();

    engine::Ref<engine::Table> m_table;
    engine::Ref<engine::Object> m_firstMusic, m_secondMusic;
};
