// The first screen of the guild siege: how the guild stands against its opponent, how long the sequence
// lasts, and the way to the land that is attacked or defended now.
#pragma once

#include "core/date_time.h"
#include "core/enum.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"

struct GuildSiegeWarSchedule;
class ZorvikButton;
class ZorvikTabButtons;

class GuildPanelSiegeWarLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    CLASS_ENUM(Tab, LeagueInfo, WeeklyRecord, DefenceStatus, Num)

    static void Describe(engine::ComponentClass& type);
    static void Show();
    void ShowPanel() override;
    void ClosePanel() override;  // returns to the guild's hall

private:
    engine::Routine RequestGuildSiegeWarInfo();
    void UpdateUI();
    void UpdateByTimer();
    void UpdateDim(const GuildSiegeWarSchedule& schedule);
    void UpdateBottom() const;
    void OnTabChanged(ZorvikButton& tab);

    void GoSiegeWarButton();
    void StartSiegeWarButton();
    void OnClickApplyGuildSiegeWarBtn();
    void ShowRankingButton();
    void ShowRewardInfoButton();
    engine::Routine StartWar();
    engine::Routine Apply();

    engine::Ref<ZorvikTabButtons> m_tabs;
    std::vector<engine::Ref<engine::Object>> m_pages;
    Tab m_currentTab = Tab::LeagueInfo;
    int m_sequence = -1;  // the sequence that is shown
    engine::RoutineHandle m_request;
    DateTime m_asked;  // when the server was asked last
};

// The pages of the lobby; they are empty while the guild is in no league.
namespace SiegeLobbyPages {

void ShowLeagueInfo(engine::Object& page);
void ShowWeeklyRecord(engine::Object& page);
void ShowDefenceStatus(engine::Object& page);

}  // namespace SiegeLobbyPages
