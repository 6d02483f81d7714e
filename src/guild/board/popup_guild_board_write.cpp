/*
 * Lets the player write a guild post and sends it to the server. With a post given, the form edits
 * that post; without one it starts from the static s_draft, which outlives the popup. Fill puts
 * texts and type into the widgets, Save asks the player, sends the form and brings the board up to
 * date, and ClosePanelImpl puts an unsent new post back into the draft. Whether m_postData is set
 * decides between the two ways throughout.
 */
#include "guild/board/popup_guild_board_write.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/widgets/text_input.h"
#include "guild/board/panel_guild_board_list.h"
#include "guild/guild_manager.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/messages/message_check.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupGuildBoardWrite)

void PopupGuildBoardWrite::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickComplete", &PopupGuildBoardWrite::OnClickComplete);
}

void PopupGuildBoardWrite::Show(std::shared_ptr<GuildBoardPostData> post) {
    if (self) self->ClosePanel();
    self = Util::InstantiateOnUIRoot<PopupGuildBoardWrite>(PrefabsLib::guildBoardWrite());
    if (!self) return;
    // Must be set before Fill, which chooses between this post and the draft by it.
    self->m_postData = std::move(post);
    self->DepthGrade = PanelGuildBoardList::GetDepth();
    self->ShowPanel();
    self->Fill();
}

engine::TextInput* PopupGuildBoardWrite::Field(const char* name) const {
    return Util::GetSpecificComponent<engine::TextInput>(&object(), name);
}

void PopupGuildBoardWrite::Fill() {
    Util::SetUILabel(object().Find("Title/Label"), m_postData ? "게시글 수정" : "게시글 작성");
    // The draft carries its author's id, so a different player who logs in starts with an empty
    // form.
    if (s_draft.userId != Mine().info->uid) s_draft = {};
    const GuildBoardPostData& post = m_postData ? *m_postData : s_draft;
    m_currentType = post.type;
    if (engine::TextInput* const title = Field("Name")) title->SetValue(post.title);
    if (engine::TextInput* const content = Field("Content")) content->SetValue(post.content);
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        // Tabs count from 0 and types from 1: a type of value 2 selects tab 1, and tapping tab 1
        // gives 1 + 1 = 2 again. The tabs must therefore stand in the order of the type's values.
        tabs->SelectTab(ToInt(m_currentType) - 1);
        tabs->OnTabChanged.Add({this, [this](ZorvikButton& tab) {
                                    m_currentType = GuildBoardPostData::Type{tab.object().siblingIndex() + 1};
                                }});
    }
}

void PopupGuildBoardWrite::ClosePanelImpl() {
    const engine::TextInput *const title = Field("Name"), *const content = Field("Content");
    // Edits don't become drafts, and neither does a post that was sent: m_isSaved keeps its text
    // from returning after Save has emptied the draft.
    if (m_postData || m_isSaved || !title || !content) return;
    s_draft.userId = Mine().info->uid;
    s_draft.type = m_currentType;
    s_draft.title = title->value();
    s_draft.content = content->value();
}

void PopupGuildBoardWrite::OnClickComplete() {
    const engine::TextInput *const title = Field("Name"), *const content = Field("Content");
    // The check stops at the first field that fails. Save takes copies of both texts, because it
    // goes on after this method has returned.
    if (title && content && Util::IsValidMessage(title->value(), 20, "제목을 입력해주세요.") &&
        Util::IsValidMessage(content->value(), 500, "내용을 입력해주세요."))
        StartRoutine(Save(title->value(), content->value()));
}

// Saves the post. After a refusal the typed text stays.
engine::Routine PopupGuildBoardWrite::Save(std::string title, std::string content) {
    const bool isNew = !m_postData;
    if (!co_await PopupQuestion::Ask(
            {.title = isNew ? "게시글 등록" : "게시글 수정",
             .text = isNew ? "게시글을 등록하시겠습니까?" : "게시글을 수정하시겠습니까?",
             .depth = DepthGrade}))
        co_return;
    RequestArguments arguments;
    if (!isNew) arguments.emplace_back("srl", m_postData->srl);
    arguments.emplace_back("type", ToInt(m_currentType));
    arguments.emplace_back("title", title);
    arguments.emplace_back("content", content);
    const Reply reply = co_await PanelGuildBoardList::Send(
        isNew ? "/guild/board/write" : "/guild/board/update", std::move(arguments));
    // Closes the form even after a refusal when the player no longer has a guild. m_isSaved is
    // still false here.
    if (!GuildManager::isGuildMember()) ClosePanel();
    if (!reply.success()) co_return;
    PanelPopupCenterText::Show(isNew ? "게시글이 등록되었습니다." : "게시글이 수정되었습니다.", 1.6f);
    m_isSaved = true;
    if (isNew) {
        s_draft = {};
        PanelGuildBoardList::Refresh();
    } else {
        // The caller's own object is changed, and only after the server has agreed, so a refused
        // edit leaves it as it was.
        m_postData->title = title;
        m_postData->content = content;
        m_postData->type = m_currentType;
        PanelGuildBoardList::OnPostModified(*m_postData);
    }
    ClosePanel();
}
