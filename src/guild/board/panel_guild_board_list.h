// The guild's board: what members have written, notices first, and the post that is being read.
#pragma once

#include <set>

#include "guild/board/guild_board_post.h"
#include "net/http_request.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelGuildBoardList : public ZorvikUIModalPopup {
public:
    using Post = std::shared_ptr<GuildBoardPostData>;

    static void Describe(engine::ComponentClass& type);
    // The board leads back to where it was opened from: the guild's hall, or the chat.
    static void Show(bool fromChat, DepthManager::Grade depth = DepthManager::Grade::Normal5th);
    static bool isAlive() { return self != nullptr; }
    static void Close();
    static void Refresh();
    static void OnPostModified(const GuildBoardPostData& post);
    static DepthManager::Grade GetDepth();
    // Sends a request about the guild's board. After a refusal the player reads why.
    static engine::RoutineOf<Reply> Send(std::string_view path, RequestArguments arguments);
    void OnTappingOutSide() override;

private:
    friend class GuildBoardListItem;
    friend class GuildBoardUIRead;
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnClickWrite();
    void OnFilterChanged(ZorvikButton& tab);

    void Read(const Post& post);
    void ShowList();
    void ShowOption(const Post& post);
    engine::Routine SetNotice(Post post);
    engine::Routine Delete(Post post);

    void ResetGridItem();
    void RequestBoard();
    engine::Routine LoadPages();
    engine::RoutineOf<bool> LoadPage();  // returns whether there were new posts
    void UpdateUI();

    static inline engine::Ref<PanelGuildBoardList> self;
    std::vector<Post> m_posts;        // in the order of the list
    std::set<std::uint64_t> m_known;  // listed posts, and others that no longer fit the filter
    int m_page = 0;
    GuildBoardPostData::Type m_currentFilter = GuildBoardPostData::Type::All;
    bool m_fromChat = false;
    engine::RoutineHandle m_request;
};

struct GuildBoardCellData {
    PanelGuildBoardList::Post post;
    engine::Ref<PanelGuildBoardList> board;
};
class GuildBoardListItem : public UIReuseScrollViewCell<GuildBoardCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const GuildBoardCellData& data) override;

private:
    void OnClick();
    void OnClickMenu();
    GuildBoardCellData m_data;
};

// The author of a post or an answer: the name, a member's office, and the face where there is room for it.
class GuildBoardAuthor : public engine::Component {
public:
    void SetUserId(std::uint64_t uid);

private:
    void SetName(const std::string& name);
    std::uint64_t m_uid = 0;
};
