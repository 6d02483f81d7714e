/*
 * Shows one post with a page of its replies, and carries out recommending, replying and deleting.
 * Requests go through PanelGuildBoardList::Send as routines, and their answers are written into
 * m_postData before the labels are drawn from it. That post is shared with the list, so after a
 * change PanelGuildBoardList::OnPostModified only has to redraw the rows. Show must come first,
 * since the other steps read m_postData without a check.
 */
#include "guild/board/guild_board_ui_read.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_input.h"
#include "guild/board/panel_guild_board_list.h"
#include "guild/guild_permission.h"
#include "guild/guild_texts.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/messages/message_check.h"
#include "ui/messages/stickers.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"

COMPONENT(GuildBoardUIRead)

void GuildBoardReplyData::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("guild_board_srl", guildBoardSrl);
    json.Read("user_id", userId);
    json.Read("content", content);
    json.Read("upd_date", updDate);
    json.Read("reg_date", regDate);
}

static constexpr const char* dateForm = "yyyy.M.d H:mm";

void GuildBoardUIRead::Describe(engine::ComponentClass& type) {
    type.Operation("Close", &GuildBoardUIRead::Close);
    type.Operation("OnClickRecommend", &GuildBoardUIRead::OnClickRecommend);
    type.Operation("OnClickReply", &GuildBoardUIRead::OnClickReply);
    type.Operation("OnBtnEmoticon", &GuildBoardUIRead::OnBtnEmoticon);
}

void GuildBoardUIRead::Show(std::shared_ptr<GuildBoardPostData> post) {
    m_postData = std::move(post);
    // The view is used again for one post after another, so the mark and the typed text of the
    // last one are cleared here.
    m_didRecommend = false;
    if (auto* const field = object().GetInChildren<engine::TextInput>(true)) field->SetValue("");
    object().SetActive(true);
    UpdateUI();
    // Puts up the text of the post with no replies under it, so that those of the last post are
    // gone before the server answers.
    ShowReplies({});
    StartRoutine(RequestRecommend());
    StartRoutine(RequestReply(1));
}
void GuildBoardUIRead::Close() {
    // Only swaps the views inside the board; the board itself stays open.
    if (PanelGuildBoardList::self) PanelGuildBoardList::self->ShowList();
}
StickerInput* GuildBoardUIRead::stickers() const { return object().GetInChildren<StickerInput>(true); }

void GuildBoardUIRead::ShowHead(engine::Object& view, const GuildBoardPostData& post) {
    Util::SetObjectVisible(view.Find("Notice"), post.isNotice);
    Util::SetUILabel(view.Find("Category"),
                     {"[{0}]", Localization::Get(Util::GetGuildBoardTypeLocalString(ToInt(post.type)))});
    Util::SetUILabel(view.Find("Title"), {"{0}", text::AsWritten(post.title)});
    Util::SetUILabel(view.Find("Date"), post.regDate.ToLocalTime().ToString(dateForm));
    if (auto* const author = view.GetInChildren<GuildBoardAuthor>(true)) author->SetUserId(post.userId);
}
void GuildBoardUIRead::UpdateUI() {
    ShowHead(object(), *m_postData);
    Util::SetUILabel(object().Find("Recommend/Label"),
                     {"추천 {0}", Util::Commify(m_postData->recommendCount)});
    Util::SetObjectVisible(object().Find("Recommend/Recommended"), m_didRecommend);
}

// ---- Recommending

void GuildBoardUIRead::ShowRecommended(const Reply& reply) {
    // After a failure the mark and the count stay as they were.
    if (!reply.success()) return;
    const JsonObject told = reply.With("recommended");
    m_didRecommend = told.Get("recommended", false);
    // Writes into the shared post, so the row in the list has the new count as soon as it is drawn
    // again.
    told.Read("recommendCount", m_postData->recommendCount);
    UpdateUI();
}
engine::Routine GuildBoardUIRead::RequestRecommend() {
    ShowRecommended(co_await PanelGuildBoardList::Send("/guild/board/getRecommend",
                                                       {{"guildBoardSrl", m_postData->srl}}));
}
engine::Routine GuildBoardUIRead::Recommend() {
    // Sends the opposite of the present state, so the same button gives a recommendation and takes
    // it back.
    ShowRecommended(co_await PanelGuildBoardList::Send(
        "/guild/board/recommend", {{"guildBoardSrl", m_postData->srl}, {"recommend", !m_didRecommend}}));
    PanelGuildBoardList::OnPostModified(*m_postData);
}

// ---- Answers

engine::Routine GuildBoardUIRead::RequestReply(int page) {
    const Reply reply = co_await PanelGuildBoardList::Send(
        "/guild/board/getReply", {{"guildBoardSrl", m_postData->srl}, {"page", page}});
    // The list is fetched anew as well, so that it doesn't go on offering this post.
    if (reply.failed()) {  // another member has deleted the post meanwhile
        Close();
        PanelGuildBoardList::Refresh();
    }
    if (!reply.success()) co_return;
    const JsonObject told = reply.With("totalCount");
    m_currentPage = told.Get("page", 1);
    // ShowReplies and ShowPages both work from this count, so it must be set before they run.
    m_postData->replyCount = told.Get("totalCount", 0);
    auto replies = told.Get("replyList", std::vector<GuildBoardReplyData>());
    // The greatest srl comes first, whatever order the server used.
    std::ranges::sort(replies, std::greater(), &GuildBoardReplyData::srl);
    ShowReplies(replies);
}

void GuildBoardUIRead::ShowReplies(const std::vector<GuildBoardReplyData>& replies) {
    auto* const table = object().GetInChildren<engine::Table>(true);
    if (!table) return;
    engine::Object& rows = table->object();
    Util::SetUILabel(rows.Find("Text"), {"{0}", text::AsWritten(m_postData->content)});
    Util::SetUILabel(rows.Find("Count"), {"댓글 {0}", Util::Commify(m_postData->replyCount)});
    // Whatever follows the first two children is a row of the last call. Each pass removes the
    // child at index 2 and the next one moves up into its place; the loop ends only because
    // DestroyNow lowers childCount at once.
    constexpr int standing = 2;  // the text and the count stay
    while (rows.childCount() > standing) rows.Child(standing)->DestroyNow();
    for (const GuildBoardReplyData& reply : replies) AddReply(reply, rows);
    // Added after the replies, so the page buttons are the last row of the table.
    if (engine::Object* const pages = Util::InstantiateOn(PrefabsLib::guildBoardReplyPageTableItem(), &rows))
        ShowPages(*pages);
    // The rows are laid out first, then the view is scrolled back for the new contents.
    table->Reposition();
    if (auto* const view = object().GetInChildren<engine::ScrollView>(true)) view->ResetPosition();
}

void GuildBoardUIRead::AddReply(const GuildBoardReplyData& reply, engine::Object& table) {
    engine::Object* const row = Util::InstantiateOn(PrefabsLib::guildBoardReplyListItem(), &table);
    if (!row) return;
    if (auto* const author = row->GetInChildren<GuildBoardAuthor>(true)) author->SetUserId(reply.userId);
    Util::SetUILabel(row->Find("Date"), reply.regDate.ToLocalTime().ToString(dateForm));
    // The content alone decides the form of the row: when no stickers can be read from it, it is
    // shown as text, otherwise the text is hidden and the stickers appear.
    const std::vector<int> stickers = Stickers::Read(reply.content, true);
    Util::SetObjectVisible(row->Find("Text"), stickers.empty());
    Util::SetUILabel(row->Find("Text"), {"{0}", text::AsWritten(reply.content)});
    Util::SetObjectVisible(row->Find("Stickers"), !stickers.empty());
    Stickers::Show(row->Find("Stickers"), stickers);
    engine::Object* const remove = row->Find("Delete");
    // Authors may delete their own replies, and members with ManageBoard those of others too.
    Util::SetObjectVisible(remove, reply.userId == Mine().info->uid ||
                                       GuildPermission::HasPermission(GuildPermission::ManageBoard));
    // The reply is captured by value, because the list it comes from is gone once RequestReply
    // ends, long before a tap.
    Util::SetButtonClick(remove, {this, [this, reply] { StartRoutine(DeleteReply(reply)); }});
}

// Shows buttons for the pages around the current one.
void GuildBoardUIRead::ShowPages(engine::Object& pages) {
    // Rounds up: 41 replies give (41 + 19) / 20 = 3 pages, 40 give 2. Without replies the count is
    // 0, and every button led through here is disabled.
    const int count = (m_postData->replyCount + replyCountPerPage - 1) / replyCountPerPage;
    const auto lead = [this, count](engine::Object* button, int page) {
        const bool isThere = page >= 1 && page <= count;
        Util::SetButtonEnable(button, isThere);
        // The button of the current page stays enabled but gets no action, so tapping it doesn't
        // load the page again.
        if (isThere && page != m_currentPage)
            Util::SetButtonClick(button, {this, [this, page] { StartRoutine(RequestReply(page)); }});
    };
    lead(pages.Find("Prev"), m_currentPage - 1);
    lead(pages.Find("Next"), m_currentPage + 1);
    engine::Object* const numbers = pages.Find("Numbers");
    for (int i = 0; numbers && i < numbers->childCount(); ++i) {
        engine::Object& button = *numbers->Child(i);
        // The numbers begin two before the current page, but not below 1: on page 5 the first
        // button is 3, on pages 1 to 3 it is 1. Numbers past the last page are still written, on
        // disabled buttons.
        const int page = std::max(1, m_currentPage - 2) + i;
        Util::SetUILabel(button.Find("Number"), std::to_string(page));
        Util::SetObjectVisible(button.Find("Select"), page == m_currentPage);
        lead(&button, page);
    }
}

// Takes the reply by value, since the routine waits for the player and the server while the row it
// came from may be destroyed.
engine::Routine GuildBoardUIRead::DeleteReply(GuildBoardReplyData reply) {
    if (!co_await PopupQuestion::Ask({.title = "댓글 삭제",
                                      .text = "댓글을 삭제하시겠습니까?",
                                      .yes = "삭제",
                                      .depth = PanelGuildBoardList::GetDepth()}))
        co_return;
    const Reply answer = co_await PanelGuildBoardList::Send("/guild/board/deleteReply",
                                                            {{"guildBoardSrl", reply.guildBoardSrl},
                                                             {"replySrl", reply.srl},
                                                             {"isMine", reply.userId == Mine().info->uid}});
    if (!answer.success()) co_return;
    PanelPopupCenterText::Show("댓글이 삭제되었습니다.", 1.6f);
    // Awaited rather than started, so that replyCount is up to date when the list is drawn on the
    // next line.
    co_await RequestReply(m_currentPage);
    PanelGuildBoardList::OnPostModified(*m_postData);
}

// ---- Writing one

void GuildBoardUIRead::OnBtnEmoticon() {
    StickerInput* const input = stickers();
    engine::Object* const field = object().Find("Input");
    if (!input || !field) return;
    // The same button opens and closes the stickers.
    if (input->isOpen()) return input->Close();
    // The text field and the stickers take turns. onClose is set before opening, so that the field
    // comes back however the stickers are closed.
    field->SetActive(false);
    input->onClose = {field, [field] { field->SetActive(true); }};
    input->Open(PanelGuildBoardList::GetDepth());
}

void GuildBoardUIRead::OnClickReply() {
    constexpr int letters = 100;
    // Open stickers take precedence over the text field, and an empty choice of them sends
    // nothing. Typed text must pass the check with its limit of 100 first.
    if (StickerInput* const input = stickers(); input && input->isOpen()) {
        if (!input->message().empty()) StartRoutine(SendReply(input->message()));
    } else if (const auto* const field = object().GetInChildren<engine::TextInput>(true);
               field && Util::IsValidMessage(field->value(), letters, "내용을 입력해주세요.")) {
        StartRoutine(SendReply(field->value()));
    }
}

// Sends an answer. The typed text stays until the server has it.
engine::Routine GuildBoardUIRead::SendReply(std::string content) {
    if (!co_await PopupQuestion::Ask({.title = "댓글 등록",
                                      .text = "댓글을 등록하시겠습니까?",
                                      .depth = PanelGuildBoardList::GetDepth()}))
        co_return;
    const Reply reply = co_await PanelGuildBoardList::Send(
        "/guild/board/writeReply", {{"guildBoardSrl", m_postData->srl}, {"content", content}});
    if (!reply.success()) co_return;
    // Reached only on success, so after a refusal or a failure the player still has what was
    // entered. Stickers are closed, typed text is cleared.
    if (StickerInput* const input = stickers(); input && input->isOpen())
        input->Close();
    else if (auto* const field = object().GetInChildren<engine::TextInput>(true))
        field->SetValue("");
    // Loads the page in view again, which also brings the new replyCount, and only then draws the
    // list.
    co_await RequestReply(m_currentPage);
    PanelGuildBoardList::OnPostModified(*m_postData);
}
