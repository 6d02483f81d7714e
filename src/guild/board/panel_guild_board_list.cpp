/*
 * Runs the guild's board: one panel at a time, held in self, that switches between the list and a
 * single post. Posts arrive page by page in LoadPage, gather in m_posts and are handed to the grid
 * as cells by UpdateUI; the grid asks for more through callBackNextLoading. Rows pass taps back to
 * the panel, which opens the post or its menu. The view of a post and the rows share the same post
 * objects, so a change made in one place reaches the other at the next UpdateUI.
 */
#include "guild/board/panel_guild_board_list.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "guild/board/guild_board_ui_read.h"
#include "guild/board/popup_guild_board_write.h"
#include "guild/guild_errors.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_main.h"
#include "guild/guild_permission.h"
#include "guild/guild_texts.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/popups/popup_sub_menu_buttons.h"
#include "ui/profile/user_common_profile_small.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelGuildBoardList)
COMPONENT(GuildBoardListItem)
COMPONENT(GuildBoardAuthor)

void GuildBoardPostData::Read(const JsonObject& json) {
    // isNotice is not among these fields; LoadPage sets it from the separate list of notices.
    json.Read("srl", srl);
    json.Read("guild_id", guildId);
    json.Read("user_id", userId);
    json.Read("type", type);
    json.Read("title", title);
    json.Read("content", content);
    json.Read("reply_count", replyCount);
    json.Read("recommend_count", recommendCount);
    json.Read("upd_date", updDate);
    json.Read("reg_date", regDate);
}

void PanelGuildBoardList::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickWrite", &PanelGuildBoardList::OnClickWrite);
}

void PanelGuildBoardList::Show(bool fromChat, DepthManager::Grade depth) {
    // An open board is replaced rather than shown twice, so static calls through self reach the
    // newest one.
    if (self) self->object().Destroy();
    self = Util::InstantiateOnUIRoot<PanelGuildBoardList>(PrefabsLib::guildBoard());
    if (!self) return;
    // Set before the panel is shown: m_fromChat decides where closing leads, and DepthGrade is the
    // depth given to the questions and menus opened from here.
    self->m_fromChat = fromChat;
    self->DepthGrade = depth;
    self->ShowPanel();
}
void PanelGuildBoardList::Close() {
    if (self) self->ClosePanel();
}
DepthManager::Grade PanelGuildBoardList::GetDepth() {
    return self ? self->DepthGrade : DepthManager::Grade::Normal5th;
}

void PanelGuildBoardList::ShowPanelImpl() {
    ShowList();
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "List/Filter")) {
        tabs->SelectTab(0);
        // Added only after the first tab is selected; the first request is made by RequestBoard
        // below, not by OnFilterChanged.
        tabs->OnTabChanged.Add({this, &PanelGuildBoardList::OnFilterChanged});
    }
    RequestBoard();
}
void PanelGuildBoardList::ClosePanelImpl() {
    // Closing leads back to where the board was opened: the guild's main panel, if the player is
    // still a member, or the chat.
    if (!m_fromChat) {
        if (GuildManager::isGuildMember()) GuildPanelMain::Show();
        return;
    }
    if (engine::Object* const chat = UIComponents::instance().Item("Chat"))
        if (auto* const panel = chat->Get<ZorvikUIModalPopup>()) panel->ShowPanel();
}

engine::RoutineOf<Reply> PanelGuildBoardList::Send(std::string_view path, RequestArguments arguments) {
    // Each request of the board names the guild first, so callers leave it out.
    arguments.insert(arguments.begin(), {"guild_id", GuildManager::myGuildId()});
    Reply reply = co_await GuildManager::SendHttpRequest(path, std::move(arguments));
    // The general message appears only when GetGuildErrorMsg has no text for this error.
    if (reply.failed() && GetGuildErrorMsg(reply.errorType()).empty())
        PanelPopupCenterText::Show("요청이 실패했습니다.", 2);
    // Membership may have ended by the time the answer is here; the board then closes, and the
    // caller still receives the reply.
    if (!GuildManager::isGuildMember()) Close();
    co_return reply;
}

// ---- The list

void PanelGuildBoardList::Refresh() {
    if (!self) return;
    self->ResetGridItem();
    self->RequestBoard();
}
void PanelGuildBoardList::ResetGridItem() {
    // These three go together: with srls left in m_known, the posts loaded next would be dropped
    // as already seen.
    m_page = 0;
    m_posts.clear();
    m_known.clear();
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}
void PanelGuildBoardList::RequestBoard() {
    // Stops a load still under way, so that a page asked for under the old filter doesn't land in
    // the list of the new one.
    m_request.Stop();
    m_request = StartRoutine(LoadPages());
}
// Loads pages until the view is full.
engine::Routine PanelGuildBoardList::LoadPages() {
    // Held as a Ref, and tested after each wait, because the grid may go away while a page is
    // loading.
    const engine::Ref grid = object().GetInChildren<UIReuseGrid>(true);
    // Ends on a failure, on a page without new posts or when there are enough: with a lineCount of
    // 8 and 5 new posts a page, two pages are loaded.
    while (co_await LoadPage() && grid && std::ssize(m_posts) < grid->lineCount()) {
    }
}
engine::RoutineOf<bool> PanelGuildBoardList::LoadPage() {
    const Reply reply =
        co_await Send("/guild/board/get", {{"page", m_page}, {"type", ToInt(m_currentFilter)}});
    if (!reply.success()) co_return false;
    const JsonObject told = reply.With("guildBoardList");
    const auto notices = told.Get("noticeSrls", std::vector<std::uint64_t>());
    std::vector<Post> batch;
    for (const json::value& json : told.Array("guildBoardList")) {
        auto post = std::make_shared<GuildBoardPostData>();
        post->Read(json);
        post->isNotice = std::ranges::count(notices, post->srl) > 0;
        // A post written between two requests can push older ones onto the next page, where they
        // arrive a second time. insert tells whether the srl is new, and only new posts are kept.
        if (m_known.insert(post->srl).second) batch.push_back(std::move(post));
    }
    // Notices come in the server's order, then the other posts, the newest first.
    std::ranges::sort(batch, {}, [&](const Post& post) {
        // The key is the place among the notices, which for other posts is the end and so the same
        // for all, then the inverted srl, which puts greater ones first. With notices 9, 4 the
        // posts 4, 12, 9, 15 become 9, 4, 15, 12. Only this batch is sorted; earlier pages keep
        // their places.
        return std::pair(std::ranges::find(notices, post->srl) - notices.begin(), ~post->srl);
    });
    const bool isNew = !batch.empty();
    // Moves on only after new posts, so a page that brought none is asked for again next time.
    if (isNew) ++m_page;
    std::ranges::move(batch, std::back_inserter(m_posts));
    UpdateUI();
    co_return isNew;
}

void PanelGuildBoardList::UpdateUI() {
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    std::vector<GuildBoardCellData> cells;
    for (const Post& post : m_posts) cells.push_back({post, this});
    Util::SetObjectVisible(object().Find("List/Empty"), cells.empty());
    grid->callBackNextLoading = {this, [this] {
                                     // Ignored until a first page is there and while a load runs;
                                     // otherwise scrolling would restart the request through
                                     // RequestBoard.
                                     if (m_page > 0 && !m_request.IsRunning()) RequestBoard();
                                 }};
    grid->ChangeItem(std::move(cells));
}

void PanelGuildBoardList::OnFilterChanged(ZorvikButton& tab) {
    // The place of the tab among its siblings is the type, so the tabs must stand in the order of
    // the enum: the third one, index 2, gives Info.
    m_currentFilter = GuildBoardPostData::Type{tab.object().siblingIndex()};
    ResetGridItem();
    RequestBoard();
}

void PanelGuildBoardList::OnPostModified(const GuildBoardPostData& post) {
    if (!self) return;
    // A post whose type no longer fits the filter leaves the list: one changed from Chat to Info
    // disappears under Chat but stays under All.
    if (self->m_currentFilter != GuildBoardPostData::Type::All && self->m_currentFilter != post.type)
        std::erase_if(self->m_posts, [&](const Post& each) { return each->srl == post.srl; });
    self->UpdateUI();
}

// ---- Reading a post

// The back key returns from a post to the list before it closes the board.
void PanelGuildBoardList::OnTappingOutSide() {
    const engine::Object* const post = object().Find("Read");
    // Looks at the view's own active flag, which ShowList clears, so a second call closes the
    // board.
    post && post->IsActiveSelf() ? ShowList() : ClosePanel();
}
void PanelGuildBoardList::ShowList() {
    Util::SetObjectVisible(object().Find("List"), true);
    Util::SetObjectVisible(object().Find("Read"), false);
}
void PanelGuildBoardList::Read(const Post& post) {
    Util::SetObjectVisible(object().Find("List"), false);
    if (auto* const view = object().GetInChildren<GuildBoardUIRead>(true)) view->Show(post);
}

static bool IsManager() { return GuildPermission::HasPermission(GuildPermission::ManageBoard); }
static bool IsAuthor(const GuildBoardPostData& post) { return post.userId == Mine().info->uid; }

void PanelGuildBoardList::ShowOption(const Post& post) {
    const bool isManager = IsManager(), isAuthor = IsAuthor(*post);
    // Whoever lacks the right gets an empty callback for the entry. Managers may set notices and
    // delete, authors may edit and delete.
    const auto offer = [](bool isOpen, engine::Callback<void()> action) {
        return isOpen ? std::move(action) : engine::Callback<void()>();
    };
    PopupSubMenuButtons::Show(
        {"{0}", text::AsWritten(post->title)},
        {{post->isNotice ? "공지 해제" : "공지 지정",
          offer(isManager, {this, [this, post] { StartRoutine(SetNotice(post)); }})},
         {"삭제", offer(isAuthor || isManager, {this, [this, post] { StartRoutine(Delete(post)); }})},
         {"수정", offer(isAuthor, {this, [post] { PopupGuildBoardWrite::Show(post); }})}},
        DepthGrade);
}

// Holds the post by value, which keeps it alive while the question is open even if the list is
// cleared.
engine::Routine PanelGuildBoardList::SetNotice(Post post) {
    const bool isSure = co_await PopupQuestion::Ask(
        post->isNotice ? PopupQuestion::Question{.title = "공지 등록 해제 확인",
                                                 .text = "지정한 글의 공지 상태를 해제하시겠습니까?",
                                                 .depth = DepthGrade}
                       : PopupQuestion::Question{
                             .title = "공지 등록 확인",
                             .text = "공지글은 3개만 등록할 수 있으며, 초과한 경우\n공지 등록 일자가 가장 "
                                     "빠른 공지글이 등록 해제됩니다.",
                             .depth = DepthGrade});
    if (!isSure) co_return;
    const Reply reply = co_await Send("/guild/board/setNotice",
                                      {{"guildBoardSrl", post->srl}, {"isNotice", !post->isNotice}});
    // Loads everything anew, since one more notice can end another and the order of the posts
    // changes with them.
    if (reply.success()) Refresh();
}

engine::Routine PanelGuildBoardList::Delete(Post post) {
    if (!co_await PopupQuestion::Ask(
            {.title = "게시글 삭제",
             .text = "이 게시글을 삭제하시겠습니까?\n삭제된 게시글은 복구되지 않습니다.",
             .yes = "삭제",
             .depth = DepthGrade}))
        co_return;
    const Reply reply = co_await Send("/guild/board/delete", {{"guildBoardSrl", post->srl},
                                                              {"type", ToInt(post->type)},
                                                              {"isMine", post->userId == Mine().info->uid}});
    if (!reply.success()) co_return;
    // Compares pointers, so exactly this object is removed, without another request.
    std::erase(m_posts, post);
    UpdateUI();
}

void PanelGuildBoardList::OnClickWrite() { PopupGuildBoardWrite::Show(nullptr); }

// ---- A row

void GuildBoardListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OpenPost", &GuildBoardListItem::OnClick);
    type.Operation("OnClickMenu", &GuildBoardListItem::OnClickMenu);
}
void GuildBoardListItem::UpdateData(const GuildBoardCellData& data) {
    // Rows are given new data as the list scrolls, so the taps below act on the data set last.
    m_data = data;
    GuildBoardUIRead::ShowHead(object(), *data.post);
    Util::SetUILabel(object().Find("Replies"), {"댓글 {0}", Util::Commify(data.post->replyCount)});
    Util::SetUILabel(object().Find("Recommended"), {"추천 {0}", Util::Commify(data.post->recommendCount)});
    Util::SetObjectVisible(object().Find("Menu"), IsManager() || IsAuthor(*data.post));
}
void GuildBoardListItem::OnClick() {
    if (m_data.board) m_data.board->Read(m_data.post);
}
void GuildBoardListItem::OnClickMenu() {
    if (m_data.board) m_data.board->ShowOption(m_data.post);
}

void GuildBoardAuthor::SetUserId(std::uint64_t uid) {
    // Remembered so that a late answer can be told from one for the player shown now.
    m_uid = uid;
    const GuildMember* const member = MyGuildData::instance().GetMember(uid);
    engine::Object* const offices = object().Find("Job");
    Util::SetObjectVisible(offices, member != nullptr);
    if (member) Util::SetGuildJobLabelObj(offices, member->guildJob);
    // The guild's own data gives a member's name at once. For others the name is emptied, so that
    // the last player's doesn't stay while the answer is awaited.
    SetName(member ? member->name : "");
    UserDataSet::instance().GetUserInfoAsync(
        uid, {this, [this, uid, isMember = member != nullptr](UserInfo& info) {
                  if (uid != m_uid) return;  // the row shows another player by now
                  // Members keep the name from the guild's data; the answer names only the others,
                  // but fills the profile for both.
                  if (!isMember) SetName(info.nationName);
                  if (auto* const profile = object().GetInChildren<UserCommonProfileSmall>(true))
                      profile->UpdateUI(info);
              }});
}
void GuildBoardAuthor::SetName(const std::string& name) {
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(name)});
}
