// Lets a victor taunt the player who has lost a town, with one of the game's texts. The chosen text is
// remembered for the next time.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

struct AutoText;

class PopupProvoke : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(std::uint64_t opponentID, int townID);  // does nothing if the game data has no taunts

private:
    void ShowList();
    void Select(const AutoText& text);
    void SendProvkeMsg();
    engine::Routine Send();

    std::uint64_t m_opponentID = 0;
    int m_townID = 0, m_selectedId = 0;
    engine::RoutineHandle m_request;
};
