// The decks of four soldiers, each with the towns that it defends. The acting town can be given one of them.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class PanelSoldierDeck : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // With `isView` decks can only be looked at, otherwise one can be assigned to the acting town.
    void SetDeckList(bool isView);

    void OnStarted() override;

private:
    void SetDeckList() { SetDeckList(m_isView); }
    void InsertSoldierDeck(engine::Object& grid, int deckId);
    void ShowNextDeck(engine::Object& grid);
    engine::Routine Rearrange();
    engine::Routine AddDeck();
    engine::Routine Assign(int deckId);
    engine::Routine AssignToBattleField(int deckId);
    void LeaveFallenTown(EnumData::townStatusType status);
    void SelectSoldier(int deckId, int slotId);

    void SetFocus(int deckId);

    int m_focusedDeck = 0;
    bool m_isView = false;
    engine::RoutineHandle m_request;
};
