// The missions that a guild fulfils together in a week: who has done how much of them, and what they have
// brought.
#pragma once

#include "core/enum.h"
#include "guild/missions/guild_missions.h"
#include "ui/zorvik_ui_modal_popup.h"

class GuildPopupMission : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(MissionType, PrevWeekly, Weekly)

    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnClickBtnMissionType();  // this week <-> last week

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnUpdateGuildMissions();
    void OnGuildError(const std::string& errorType, bool& isHandled);
    void UpdateMissionUI() const;
    engine::Routine UpdateRemainTime();
    const GuildMissions::Missions& missions() const;

    MissionType m_curMissionType = MissionType::Weekly;
    engine::RoutineHandle m_countdown;
    // The popup repeats the request by itself, so the player doesn't hear of a refusal.
    bool m_isAskingAgain = false;
};

// All members who have contributed to a mission, and how much.
class GuildPopupContributionList : public ZorvikUIModalPopup {
public:
    static void Show(const GuildMission& mission, GuildPopupMission::MissionType week);
};

class GuildUIMissionListItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI(const GuildMission& mission, GuildPopupMission::MissionType week);
    void OnContributionClicked();

private:
    engine::Routine ShowContributors();
    GuildMission m_mission;
    GuildPopupMission::MissionType m_week = GuildPopupMission::MissionType::Weekly;
};

class GuildPopupMissionReward : public ZorvikUIModalPopup {
public:
    // Returns none for an empty reward, which isn't shown.
    static GuildPopupMissionReward* Show(const GuildMissions::MissionReward& reward);
};
