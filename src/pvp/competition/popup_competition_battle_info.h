// A description of a battle mode, and how its rules differ from the usual ones.
#pragma once

#include "core/enums/battle.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PopupCompetitionBattleInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(EnumData::BattleMode battleMode);

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void MakePages() const;
    void MakeRules() const;

    EnumData::BattleMode m_battleMode = EnumData::BattleMode::None;
};
