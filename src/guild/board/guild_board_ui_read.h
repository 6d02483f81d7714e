// A post of the guild's board with the answers to it, twenty at a time. This view takes the place of the
// list.
#pragma once

#include "guild/board/guild_board_post.h"
#include "ui/ui_reuse_grid.h"

class StickerInput;

class GuildBoardUIRead : public engine::Component {
public:
    static constexpr int replyCountPerPage = 20;

    static void Describe(engine::ComponentClass& type);
    void Show(std::shared_ptr<GuildBoardPostData> post);
    void Close();
    // Shows the head of a post, in lists and in its view: type, title, author, day.
    static void ShowHead(engine::Object& view, const GuildBoardPostData& post);

private:
    void OnClickRecommend() { StartRoutine(Recommend()); }
    void OnClickReply();
    void OnBtnEmoticon();

    void UpdateUI();
    void ShowRecommended(const class Reply& reply);
    engine::Routine RequestRecommend();
    engine::Routine Recommend();
    engine::Routine RequestReply(int page);
    void ShowReplies(const std::vector<GuildBoardReplyData>& replies);
    void AddReply(const GuildBoardReplyData& reply, engine::Object& table);
    void ShowPages(engine::Object& pages);
    engine::Routine SendReply(std::string content);
    engine::Routine DeleteReply(GuildBoardReplyData reply);
    StickerInput* stickers() const;

    std::shared_ptr<GuildBoardPostData> m_postData;
    bool m_didRecommend = false;
    int m_currentPage = 1;
};
