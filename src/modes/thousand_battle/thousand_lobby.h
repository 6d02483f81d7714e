// Before the gates of the thousand battle: the next one, who holds it, what it pays, and how far the season
// has come.
#pragma once

#include "modes/thousand_battle/thousand_battle_manager.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelThousandBattleLobby : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;
    void OnDestroyed() override;

private:
    engine::Routine FetchInfo();
    void UpdateUi();
    void UpdateStage();
    engine::Routine ShowFall(engine::Ref<engine::Object> place, const ThousandBattle* gate,
                             float waitSeconds);
    void UpdateRecovery() const;
    void UpdateEnemyInfo() const;
    void ShowEnemies(std::string_view kind, const std::vector<ThousandBattleInfo::UnitInfoBase>& units,
                     int baseLevel, engine::Object& grid) const;
    void UpdateRemainingSeasonTime();
    engine::Routine UpdateCurrentStage();  // behind a curtain

    void GotoBattle();
    void ClearBattle();
    void GotoWorldMap();
    void ShowBattleInfo();  // what all gates pay
    engine::Routine Pass();

    std::vector<engine::Color> m_progressColors;  // of the season's progress, from its beginning to its end
    engine::RoutineHandle m_request;
    bool m_isOver = false;    // the season
    float m_waitSeconds = 2;  // before a gate falls
};
