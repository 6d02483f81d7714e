// The five barracks: who trains the corps for the guild war.
#pragma once

#include "guildwar/lobby/barracks.h"
#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarPowerManagement : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    // Leads back to the preparation, after a question when changes would be lost.
    void OnTappingOutSide() override;

private:
    engine::Routine AskAndLeave();
    void ShowPanelImpl() override { StartRoutine(Load()); }
    engine::Routine Load();
    void UpdateUI();
    void Modify(GuildWarBarracks::Type type);  // on the deck's screen, which leads back here

    void OnClickBtnAllUnitClear();
    void OnClickBtnAuto();
    void OnClickBtnSave();
};
