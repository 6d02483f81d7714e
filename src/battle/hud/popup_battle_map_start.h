// Tells of the battle in which heroes seal their relation, and lets the player pick who fights with them.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

struct RelationList;

class PopupBattleMapStart : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const RelationList& relation);

private:
    void ShowPanelImpl() override;
    void OnDeckButton() { StartRoutine(OpenDeck()); }
    engine::Routine OpenDeck();

    const RelationList* m_relation = nullptr;
};
