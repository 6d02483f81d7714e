// The supplies of a level, which are handed out before its battle: the player takes one thing from each
// offer. At the start of a run the supplies are its first heroes.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class JsonObject;
struct UserArenaLevel;

class PopupArenaSupply : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static PopupArenaSupply* Show();  // the popup closes itself when everything has been chosen
    void OnTappingOutSide() override {}

private:
    void UpdateUI();
    void UpdateUnitSupplyUI(engine::Object& card, const JsonObject& choice);
    void UpdateBonusSupplyUI(engine::Object& card, const JsonObject& choice);
    void UpdateDeckSettingUI(const UserArenaLevel& level) const;
    void OnRefreshButton();
    void OnCommandButton();
    void OnStageInfoButton();
    void Pick(const char* argument, int id);
    engine::Routine SelectSupply(std::string argument, int id);
    engine::Routine RefreshSupply();

    engine::RoutineHandle m_request;
};
