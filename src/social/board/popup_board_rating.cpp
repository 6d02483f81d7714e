/*
 * Lets the player give a board stars and a line of text, change them later or delete them. Show
 * copies the board's data into the popup, and UpdateUI draws it from m_rating, m_isHide and that
 * copy. Confirming goes through AskAndWrite, which asks before an existing post is replaced, while
 * deleting goes straight to Write. Both end in the same request, and its success makes PanelBoard
 * load anew before the popup closes.
 */
#include "social/board/popup_board_rating.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "engine/widgets/text_input.h"
#include "net/http_request.h"
#include "social/board/panel_board.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/messages/message_check.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"

COMPONENT(PopupBoardRating)

void PopupBoardRating::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnEdit", &PopupBoardRating::OnBtnEdit);
    type.Operation("OnBtnConfirm", &PopupBoardRating::OnBtnConfirm);
    type.Operation("OnBtnDelete", &PopupBoardRating::OnBtnDelete);
}

void PopupBoardRating::Show(EnumData::BoardType type, int dataId, const BoardData& board) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupBoardRating>(PrefabsLib::boardRatingPopup());
    if (!popup) return;
    popup->m_type = type;
    popup->m_dataId = dataId;
    popup->m_board = board;
    // A rating outside 1 to 5 is pulled into that range, so a board that reports 0 opens with one
    // star lit.
    popup->m_rating = std::clamp(board.GetRating(), 1, 5);
    popup->m_isHide = board.adminFilter;
    popup->ShowPanel();
    if (auto* const input = popup->object().GetInChildren<engine::TextInput>(true))
        input->SetValue(board.myComment);
    // Each handler captures its star by value, since the loop is long over when the player taps.
    for (int star = 1; star <= 5; ++star)
        Util::ReplaceButtonClick(popup->object().Find("Stars/" + std::to_string(star)),
                                 {popup, [popup, star] {
                                      popup->m_rating = star;
                                      popup->UpdateUI();
                                  }});
    popup->UpdateUI();
}

// With an m_rating of 3, stars 1 to 3 get star_n, and 4 and 5 get star_d. Deleting needs a post,
// and a mySrl of 0 stands for none.
void PopupBoardRating::UpdateUI() const {
    for (int star = 1; star <= 5; ++star)
        Util::SetUISprite(object().Find("Stars/" + std::to_string(star)),
                          star <= m_rating ? "star_n" : "star_d");
    Util::SetUILabel(object().Find("Rating"), {"{0}", m_rating});
    Util::SetUILabel(object().Find("Votes"), {"추천 {0} / 비추천 {1}", Util::Commify(m_board.myHelpful),
                                              Util::Commify(m_board.myNotHelpful)});
    Util::SetObjectVisible(object().Find("Input"), !m_isHide);
    Util::SetObjectVisible(object().Find("Hidden"), m_isHide);
    Util::SetButtonEnable(object().Find("BtnDelete"), m_board.mySrl != 0);
}

// Reveals the input of a post that adminFilter has hidden. The change stays in this popup until
// the player confirms.
void PopupBoardRating::OnBtnEdit() {
    m_isHide = false;
    UpdateUI();
    if (auto* const input = object().GetInChildren<engine::TextInput>(true)) input->SetSelected(true);
}

void PopupBoardRating::OnBtnConfirm() {
    const auto* const input = object().GetInChildren<engine::TextInput>(true);
    // Stars can be given without a text.
    if (!input || (!input->value().empty() && !Util::IsValidMessage(input->value(), input->characterLimit)))
        return;
    // An existing post that is confirmed unchanged isn't sent, which spares its votes the reset. A
    // first post has a mySrl of 0 and is sent in any case.
    const bool isChanged = input->value() != m_board.myComment || m_rating != m_board.GetRating();
    if (m_board.mySrl != 0 && !isChanged) return ClosePanel();
    StartRoutine(AskAndWrite(input->value()));
}
// Sends the rating that the board came with, not the stars tapped since.
void PopupBoardRating::OnBtnDelete() {
    StartRoutine(
        Write("", std::clamp(m_board.GetRating(), 1, 5), "한줄 평이 정상적으로 삭제되었습니다.", true));
}

// The comment is taken by value, so it lives through the wait for the player's answer.
engine::Routine PopupBoardRating::AskAndWrite(std::string comment) {
    if (m_board.mySrl != 0 &&
        !co_await PopupQuestion::Ask({.title = "안내",
                                      .text = "한줄 평 수정 시 추천 수와 비추천 수는 초기화됩니다.",
                                      .depth = DepthGrade}))
        co_return;
    // Chosen before the comment is moved away, since its emptiness decides the wording.
    const char* const done =
        comment.empty() ? "별점이 정상적으로 등록되었습니다." : "한줄 평이 정상적으로 등록되었습니다.";
    co_await Write(std::move(comment), m_rating, done);
}

engine::Routine PopupBoardRating::Write(std::string comment, int rating, const char* done, bool isDeleting) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/bulletin/writeBorad", {{"mySrl", m_board.mySrl},
                                                                   {"data_id", m_dataId},
                                                                   {"data_type", ToInt(m_type)},
                                                                   {"comment", comment},
                                                                   {"star", rating},
                                                                   {"delete", isDeleting}});
    // The popup stays open after a failure, so the player can try again with the same text.
    if (!reply.success()) {
        PanelPopupCenterText::Show("오류가 발생했습니다. 다시 시도해 주세요.", 1.6f);
        co_return;
    }
    // A reply without a "success" field counts as accepted.
    if (reply.packet().Get("success", true)) {
        PanelBoard::Refresh();
        PanelPopupCenterText::Show(done, 1.6f);
        ClosePanel();
    } else if (reply.packet().Get("errorType", "") == "ban_contents_user") {
        co_await Util::CheckBan(EnumData::BanContentsType::Board);
    }
}
