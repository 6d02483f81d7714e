// The decisions of two players before their battle: which of the opponent's heroes are banned, and in which
// order the others act. Between the two decisions the formation is set on the deck
// (battle/deck/match_formation.cpp).
#pragma once

#include "core/enums/sides.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "pvp/multiplay/steps.h"
#include "ui/zorvik_ui_modal_popup.h"

class DraftClock;
class HeroFigure;
class PanelPopup2Buttons;
class UserUnit;
namespace BattlePlay {
class BattleUser;
}

// A hero of one of the two players.
class DraftUnit : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(const UserUnit& hero, Zorvik::UnitSide side);
    int unitId() const { return m_unitId; }
    int agi() const { return m_agi; }
    void SetBanned(bool isBanned);
    bool isBanned() const { return m_isBanned; }
    void SetHeld() const;              // marks a hero that can't be banned
    void SetSupport() const;           // marks the supporter of a brawl
    void SetNumber(int number) const;  // place in the order of turns; 0: none yet
    void HideAgi() const;
    void RaiseHand() { StartRoutine(PlayHandsUp()); }

private:
    engine::Routine PlayHandsUp();

    engine::Ref<HeroFigure> m_figure;
    int m_unitId = 0, m_agi = 0;
    bool m_isBanned = false;
};

// Shows the picked heroes of both players.
class DraftView : public ZorvikUIModalPopup {
protected:
    using Units = std::vector<engine::Ref<DraftUnit>>;
    // Fills the grid with the player's heroes, except banned ones. onClick gets the hero that was tapped.
    Units ShowUnits(const char* grid, const BattlePlay::BattleUser& player,
                    engine::Callback<void(DraftUnit&)> onClick = {});
    engine::Routine ShowTurns();  // shows the order of turns, once both players have decided
    void Say(LocalizedText message) const;
};

class PopupDraft : public DraftView {
public:
    static void Describe(engine::ComponentClass& type);
    void OnTappingOutSide() override {}

protected:
    void Begin(Multiplay::Step step, float seconds);
    void Decide(LocalizedText message);  // sends the decision, which can't be changed any more
    bool isDecided() const { return m_isDecided; }
    void CloseQuestion();
    void Close();

    virtual void Confirm() = 0;
    virtual void DecideForPlayer() = 0;  // called when the time is over
    virtual void Send() = 0;
    virtual void GoOn() = 0;  // to the next step, once both players have decided, whoever was first

private:
    void ShowOpponent() const;
    void OnTimeUp();
    engine::Routine WaitForOpponent();
    void StopCompetition();

    engine::Ref<PanelPopup2Buttons> m_question;
    bool m_isDecided = false;
};

class PopupCompetitionBan : public PopupDraft {
public:
    static void Describe(engine::ComponentClass& type) { PopupDraft::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
    void BanOpponentUnit(DraftUnit& unit);
    void Confirm() override;
    void DecideForPlayer() override;
    void Send() override;
    void GoOn() override;
    engine::Routine GoToBattleDeck();
    std::vector<int> banned() const;

    Units m_own, m_opponents;
    bool m_isOver = false;
};

class PopupCompetitionOrderSelect : public PopupDraft {
public:
    static void Describe(engine::ComponentClass& type) { PopupDraft::Describe(type); }
    static void Show(float remainingTime);  // remainingTime: seconds left from the formation, which are added

private:
    void ShowPanelImpl() override;
    void ShowOpponents();
    void OrderOwnUnit(DraftUnit& unit);
    void Confirm() override;
    void DecideForPlayer() override;
    void Send() override;
    void GoOn() override;

    Units m_own, m_opponents;
    std::vector<int> m_orders;  // Units ids; 0: a free place
    float m_prevRemainingTime = 0;
    bool m_isOver = false;
};
