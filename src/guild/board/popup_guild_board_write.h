// Writes a post for the guild's board, or changes one of the player's own.
#pragma once

#include "guild/board/guild_board_post.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PopupGuildBoardWrite : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(std::shared_ptr<GuildBoardPostData> post);  // without a post the player writes a new one

private:
    void Fill();
    void OnClickComplete();
    engine::Routine Save(std::string title, std::string content);

    static inline engine::Ref<PopupGuildBoardWrite> self;
    std::shared_ptr<GuildBoardPostData> m_postData;
    GuildBoardPostData::Type m_currentType = GuildBoardPostData::Type::Chat;
};
