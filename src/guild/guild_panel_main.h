// The guild's hall, over the world map: the guild's data, its commander's notice, and the way to all that its
// members do together.
#pragma once

#include "core/enums/shops.h"
#include "guild/guild_donation.h"
#include "ui/self_registering.h"

class GuildPanelMain : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    // Screens of the guild hide the hall while they are open, and show it again.
    static bool isVisible() { return ms_self && ms_self->object().IsActiveSelf(); }
    static void Show();
    static void Hide();
    static void ShowDonateUI() { GuildDonating::Show(); }
    static int CountApplicants();  // those whom the player may accept
    // Returns to the world map.
    void ClosePanel() override;

protected:
    void OnAwake(bool awake) override;

private:
    void OnUpdateMyGuild();
    void OnMemberListChange();
    void OnUpdateMe();
    void OnApplicantListChange();
    void OnGuildError(const std::string& errorType, bool& isHandled);

    engine::Routine Open();
    void ShowLevelUp(int before);
    engine::Routine CheckGuildWarSeason();

    void OnSettingClicked();
    void OnInfoClicked();
    void OnMissionClicked();
    void OnShopClicked();
    void OnStorageClicked();
    void OnRankingClicked();
    void OnBattleClicked();
    void OnGuildBoardClicked();
    void OnRewardsClicked();
    void OnSuccessionClicked();
    void CloseLevelUp();

    static inline engine::Ref<GuildPanelMain> ms_self;
    bool m_isFresh = true;  // opened from the map: the hall shows the emblem first
};

// The controller of a scene that shows only the guild's hall.
class GuildMainController : public engine::Component {
public:
    void OnStarted() override;
};
