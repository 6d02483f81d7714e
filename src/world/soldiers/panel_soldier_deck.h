// The decks of four soldiers, each with the towns that it defends. The acting town takes one of them.
#pragma once

#include "engine/object.h"
#include "engine/routine.h"

class PanelSoldierDeck : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetDeckList();

    void OnStarted() override;

private:
    void InsertSoldierDeck(engine::Object& grid, int deckId);
    void ShowNextDeck(engine::Object& grid);
    engine::Routine Rearrange();
    engine::Routine AddDeck();
    engine::Routine Assign(int deckId);
    engine::Routine AssignToBattleField(int deckId);
    void SelectSoldier(int deckId, int slotId);

    engine::RoutineHandle m_request;
};
