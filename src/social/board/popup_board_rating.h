// The player's own post on a board: stars and a line of text. Writing again replaces it.
#pragma once

#include "core/enums/shops.h"
#include "engine/objects/routine.h"
#include "social/board/board_data.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupBoardRating : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(EnumData::BoardType type, int dataId, const BoardData& board);

private:
    void UpdateUI() const;
    void OnBtnEdit();
    void OnBtnConfirm();
    void OnBtnDelete();
    engine::Routine AskAndWrite(std::string comment);
    // done: what the player reads after a success
    engine::Routine Write(std::string comment, int rating, const char* done, bool isDeleting = false);

    EnumData::BoardType m_type = EnumData::BoardType::Unit;
    int m_dataId = 0, m_rating = 5;
    BoardData m_board;
    bool m_isHide = false;
};
