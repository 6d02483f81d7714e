// The lord's panel: face, name, level, and the effects of the lord and the mayor. It shows the player, or the
// opponent on the map of a coming battle.
#pragma once

#include "ui/ui_label_localized.h"

class UserData;

class PanelUserInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // The static functions do nothing in scenes without the panel ("Profile_01"). The panel stays hidden
    // beside the deck.
    static void Toggle(bool isVisible);
    static void RefreshUI();
    void UpdateUI();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static bool IsOpponentShown();
    static UserData& Shown();
    static PanelUserInfo* Find();

    void ShowNation() const;
    void ShowGuild() const;
    void ShowExp() const;
    void UpdateLordEffect() const;
    void UpdateMayorEffect() const;
    void OnBtnProfile();
    void OnBtnUserInfo();
    void OnChangeKing();
    void OnChangeFace();

    std::weak_ptr<UserData> m_listenedTo;  // the player whose changes the panel listens to
};
