// Who the lord is: face, name, level, what the lord and the mayor bring. On the world map that is the player,
// where a battle is prepared the opponent.
#pragma once

#include "ui/ui_label_localized.h"

class UserData;

class PanelUserInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Nothing happens where a scene has none ("Profile_01"). It stays hidden beside the deck.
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

    std::weak_ptr<UserData> m_listenedTo;  // whose data tell of their changes
};
