// The window of achievements and of the game's missions: a page for each, with the progress and the rewards
// that can be taken.
#pragma once

#include "core/enums/missions.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

// The page of achievements. Those with a waiting reward come first.
class PanelAchievement : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void UpdateAchievements();

private:
    void OnCategoryChanged(ZorvikButton& button);
    void UpdateShowHide();
    void OnClickGoogleAchieve();

    EnumData::AchievementCategory m_category = EnumData::AchievementCategory::All;
    bool m_isHideComplete = true;
};

class AchievementInfo : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& achievementId) override;
    int id() const { return m_achievementId; }

private:
    void OnComplete();
    int m_achievementId = 0;
};

// The page of missions: the epic one, two that can be exchanged, and the score that all of them add to.
class PanelCommonMission : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void InitMissions();
};

// The object "Achievement".
class PanelAchievementCommonMission : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void ShowMainPanel();

    void OnCreated() override;
    void OnDestroyed() override { Listen(false); }
    void OnUpdate() override;

private:
    void Listen(bool isOn);
    void OnTabChanged(ZorvikButton& button);
    void UpdateUI() { m_isOld = true; }

    bool m_isOld = true;
    bool m_showsMissions = false;
};
