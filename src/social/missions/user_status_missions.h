// Missions for players who are new, or back after a long time: the button that leads to them, their list, and
// a row of it, whose reward can be taken.
#pragma once

#include "net/http_request.h"
#include "ui/ui_label_localized.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Achievement;
class UserStatusMissionItem;

class PanelUserStatusMission : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void UpdateUI();

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnResponseAchievement(const Reply&) { UpdateUI(); }

    engine::Ref<UILabelLocalized> m_title;
    std::vector<engine::Ref<UserStatusMissionItem>> m_missionItems;  // in the order of the list
};

class UserStatusMissionItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void Init(const Achievement& achievement);

private:
    void OnReceiveBtnClick();
    engine::Routine Receive();

    int m_achievementId = 0;
    bool m_waitRequest = false;
};

// The button is hidden for players without such missions.
class UserStatusMissionButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnDestroyed() override;
    void UpdateUI();

private:
    void OnBtnClick() { PanelUserStatusMission::Show(); }
};
