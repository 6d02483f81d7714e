// The arena's hall: PanelArenaIntroLobby sells tickets and begins a run, and PanelArenaLobby shows the next
// level of a run, its heroes and open choices.
#pragma once

#include "core/battle/coming_battle.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"

struct ArenaLevel;
struct ArenaStage;

// Opens one of the two lobbies when the scene begins.
class ArenaController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;

private:
    engine::Routine Enter();
};

class PanelArenaIntroLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void ShowPanel() override;
    void ClosePanel() override;

private:
    void UpdateUI();
    void OnEnterButton();
    void OnBuyTicketButton();
    void OnBattleInfoButton();
    void GotoWorldMap();
    engine::Routine Enter();
    engine::Routine OpenGate();
    engine::Routine BuyTickets();

    engine::RoutineHandle m_request;
};

class PanelArenaLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void ShowPanel() override;
    void ClosePanel() override;
    void OnLateUpdate() override;

private:
    void OnDeserializeArena() { m_isOld = true; }
    void StartLeadOn();
    engine::Routine LeadOn();  // opens what the run waits for: its result, scenario or supplies
    void StartOpenEffect();
    void UpdateUI();
    void UpdateMyDeckUI() const;
    void UpdateShopButton() const;
    ComingBattle NextBattle(bool prepareBattleMap) const;

    void OnDeckSettingButton();
    void OnGoBattleButton();
    void OnGiveUpButton();
    void OnShopButton();
    void OnCommandButton();
    void OnMatchInfoButton();
    void OnBattleInfoButton();
    void OnMyInfoButton();
    void GotoWorldMap();
    engine::Routine AskAndFight();
    engine::Routine AskAndGiveUp();
    void GotoIntro();

    const ArenaLevel* m_pdArenaLevel = nullptr;
    const ArenaStage* m_pdStage = nullptr;
    engine::RoutineHandle m_course;
    bool m_isOld = false;     // the server has changed the run's data
    bool m_hasEnded = false;  // the run's result was shown
    bool m_hasOpened = false;
};
