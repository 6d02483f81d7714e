// The buttons of the scene "Town", and the way to the player's other towns.
#pragma once

#include <memory>

#include "engine/objects/object.h"

class UserTown;

class TownButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static TownButtons* instance() { return ms_self; }  // null in other scenes

    void UpdateButtonsUI();
    // False when the town can't be entered now; the player is told why.
    bool ChangeTown(int townId);

    void OnCreated() override { ms_self = this; }
    void OnStarted() override { UpdateButtonsUI(); }

private:
    void PrevTown() { GoTo(m_prev.get()); }
    void NextTown() { GoTo(m_next.get()); }
    void GoTo(const UserTown* town);
    void GoBack();
    void GoRecon();
    void SetDefenseDeck();
    void UpgradeTotalFood();
    void UpgradeTotalSilver();
    void ShowSoldierUI();
    void ShowTownList();
    void OnClickTownManagement();

    static inline engine::Ref<TownButtons> ms_self;
    std::shared_ptr<UserTown> m_prev, m_next;
};
