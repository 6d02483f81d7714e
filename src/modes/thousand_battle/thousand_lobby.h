// The lobby of the thousand battle: the next gate, its enemies, its rewards, and the season's progress.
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
    engine::Routine UpdateCurrentStage();  // shows the next gate behind a curtain

    void GotoBattle();
    void ClearBattle();
    void GotoWorldMap();
    void ShowBattleInfo();  // opens the rewards of all gates
    engine::Routine Pass();

    // colours of the season's progress, from its beginning to its end
    std::vector<engine::Color> m_progressColors;
    engine::RoutineHandle m_request;
    bool m_isOver = false;    // the season has ended
    float m_waitSeconds = 2;  // the pause before a gate falls
};
