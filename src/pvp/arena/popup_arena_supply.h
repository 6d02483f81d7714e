// What a level of the arena hands out before its battle: of each offer the player takes one. The first ones
// make up the troop of the run.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class JsonObject;
struct UserArenaLevel;

class PopupArenaSupply : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static PopupArenaSupply* Show();  // stays until nothing is left to be chosen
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
