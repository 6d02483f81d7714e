// The buttons over the world map that lead to all features, with marks where something waits. The static
// functions do nothing in scenes without them.
#pragma once

#include "ui/ui_label_localized.h"
#include "world/menu/marked_menu.h"

class PanelWorldMapMain : public MarkedMenu {
public:
    static void Describe(engine::ComponentClass& type);

    static bool GetActive() { return ms_self && ms_self->object().IsActiveSelf(); }
    static void SetActive(bool active);
    // Hides the buttons but not the panel, for screens that have buttons of their own.
    static void Toggle(bool active);
    static void ToggleWorldmapUI(bool active);
    static void ToggleAllButton(bool active);
    static void SetVisibleMainButtons(bool isVisible);  // also shows or hides the lord's profile
    // Screens that cover the whole map hide the panel, the profile and the goods while they are open.
    static void SetVisibleAllUI(bool isVisible);

    static void UpdateTitleLabel(bool isLobbyOn);
    static void RestoreTownList();  // opens the town list again if it was open when the player left the map
    static void CheckInstanceButtonLimitTag();
    static void MarkEvents(bool hasReward);
    static void ShowGuild();

    void OnStarted() override;
    void OnDestroyed() override;

private:
    void UpdateFeatures() const;
    void ShowAlarms() const override;
    void UpdateInstanceBtn();
    void TimerJob();
    engine::Routine CheckWorldBoss();
    engine::Routine CheckEvents();
    engine::Routine CheckApplicants();
    void RequestEventRankReward() const;

    void ClickHistory();
    void ClickShop();
    void ClickManagement();
    void ClickBattle();
    void ShowTownList();
    void ClickSwitchMode();
    void ClickPopularity();
    void ClickGuild();
    engine::Routine OpenGuild();
    void OnErrorUpdateMyGuild(const std::string& error, bool& isHandled);
    void ClickTreasureCraft();
    void ClickDailyGift();

    static inline engine::Ref<PanelWorldMapMain> ms_self;
    engine::Ref<engine::Object> m_mainButtons, m_leftButtons, m_rightButtons, m_pedlarButtons;
    engine::Ref<UILabelLocalized> m_backButtonLabel;
    bool m_hasEventReward = false;
};
