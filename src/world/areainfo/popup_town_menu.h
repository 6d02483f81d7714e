// The menu of the acting town: the town in brief, and all that can be done with it. Screens find it as
// "PopupTownMenu".
#pragma once

#include <memory>

#include "engine/objects/callback.h"
#include "ui/self_registering.h"

class UserTown;

class PopupTownMenu : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void RefreshUI();  // also shows the menu
    engine::Callback<void()> OnSetDefenseDeck, OnClosePopup;

    void OnUpdate() override;

private:
    void ShowFacts() const;
    void ShowPlunder() const;
    void ShowButtons() const;
    void ShowHarvestButton() const;
    void ShowDefenseButton() const;
    void GoIntoTown();
    void ReconTown();
    void AttackTown();
    void ChangeOpponent();
    void HarvestTownGoods();
    void SetDefenceUnitDeck();
    void ClickShamBattle();
    void ClosePopup();

    std::shared_ptr<UserTown> m_userTown;
};
