// Writes a post for the guild's board, or changes one of the player's own.
#pragma once

#include "guild/board/guild_board_post.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
namespace engine {
class TextInput;
}

class PopupGuildBoardWrite : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(std::shared_ptr<GuildBoardPostData> post);  // without a post the player writes a new one

private:
    void Fill();
    void ClosePanelImpl() override;
    engine::TextInput* Field(const char* name) const;
    void OnClickComplete();
    engine::Routine Save(std::string title, std::string content);

    static inline engine::Ref<PopupGuildBoardWrite> self;
    static inline GuildBoardPostData s_draft;  // a new post that wasn't sent, with its author
    std::shared_ptr<GuildBoardPostData> m_postData;
    GuildBoardPostData::Type m_currentType = GuildBoardPostData::Type::Chat;
    bool m_isSaved = false;
};
