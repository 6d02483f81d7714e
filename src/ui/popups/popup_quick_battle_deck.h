// Shows the decks that the player has stored for the current battle mode and field. The player chooses a deck
// to send out, or to store the picked heroes in.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/screens.h"
#include "player/contests/user_quick_battle_decks.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupQuickBattleDeck : public ZorvikUIModalPopup {
public:
    using BattleMode = EnumData::BattleMode;
    using Action = EnumData::QuickBattleDeckAction;

    static void Show(BattleMode battleMode, Action action);
    void UpdateUI();

private:
    void ShowPanelImpl() override { UpdateUI(); }

    BattleMode m_battleMode = BattleMode::BattleFieldDefenseDeck;
    Action m_currentAction = Action::assign;
};

// A slot for a deck, which is empty until the player buys it.
class QuickBattleDeckListItem : public engine::Component {
public:
    using BattleMode = PopupQuickBattleDeck::BattleMode;
    using Action = PopupQuickBattleDeck::Action;
    using DeckPointer = std::shared_ptr<UserQuickBattleDeck>;

    static void Describe(engine::ComponentClass& type);  // templates bind Assign, Purchase and OnSubmit
    void UpdateUI(DeckPointer deck, int slotNum, BattleMode mode, Action action);

private:
    using Units = std::vector<UserQuickBattleDeckUnit>;

    void ShowName() const;
    void ShowFaces() const;

    void Assign();
    void SaveDeck(const Units& units);
    void LoadDeck(const Units& units);
    void LoadDefence(const Units& units);
    void Purchase();
    void OnSubmit();
    void ClosePopup() const;

    DeckPointer m_deck;
    int m_slotNum = 0;
    BattleMode m_mode = BattleMode::BattleFieldDefenseDeck;
    Action m_currentAction = Action::assign;
};

// The face of a hero in a deck.
class QuickBattleDeckUnitFaceUI : public engine::Component {
public:
    void UpdateFace(const UserQuickBattleDeckUnit* unit, bool canAssign = true) const;
};
