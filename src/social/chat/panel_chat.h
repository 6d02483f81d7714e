// The chat: what was said in the player's channel, in the guild and in whispers, and where the player says
// something. It is found under the name "Chat", and resumes where it was left.
#pragma once

#include "core/of_player.h"
#include "social/chat/chat_lines.h"
#include "social/chat/chatting.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace engine {
class TextInput;
}
class StickerInput;
class ZorvikButton;

class PanelChat : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(ChatType, Channel, All, Whisper, Guild)

    static void Describe(engine::ComponentClass& type);
    void OnFocusOn() override { m_isDirty = true; }
    void OnTappingOutSide() override;
    void OnUpdate() override;
    // Whether the chat server knows the player, who is told when it doesn't.
    static bool IsRegistered();

private:
    friend class ChatListItem;
    friend class ChatChannelListItem;
    void OnAwake(bool awake) override;
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;

    bool CloseLists();  // answers whether a list was open
    void SelectTab();
    void OnBtnChatTab(ZorvikButton& tab);
    void SetChatType(ChatType type);
    void OnBtnChatType();
    void OnBtnEmoticon();
    void OnBtnChannelList();
    void OnChannelClick(const std::string& roomId);
    void UpdateChannelId();
    void OnBtnGlobalChannel();
    void OnBtnBlockList();
    void OnBtnChatOption();

    void OnBtnSend() { m_sending = m_sending.IsRunning() ? m_sending : StartRoutine(Send()); }
    engine::Routine Send();
    engine::RoutineOf<bool> AskToPayForAll();
    void ClearInput();
    engine::TextInput* input() const;  // the text field of the current chat type
    engine::TextInput* whisperName() const;
    StickerInput* stickers() const;

    void AddRecord(const std::shared_ptr<const ChatRecord>& record);
    void ReadRecords();
    bool Fits(const ChatRecord& record) const;
    void UpdateUI();
    void OnChatItemClick(const ChattingMessage& message);
    void WhisperTo(const std::string& name);
    static engine::Routine Block(engine::Ref<PanelChat> panel, std::uint64_t uid, std::string name,
                                 int messageIndex);

    // Static members keep their values across scenes.
    static inline OfPlayer<ChatType> m_chatType;  // the receivers of the next message
    static inline OfPlayer<ChatType> m_tabType;   // the tab: all messages, whispers or the guild's
    static inline OfPlayer<std::string> m_whisperToName;

    Chatting::Records m_records;  // records of the current tab
    bool m_isDirty = false;
    std::string m_lastWhisper;  // returns to the text field when nobody has received the whisper
    engine::RoutineHandle m_sending;
};

struct ChatCellData {
    ChatLine line;
    engine::Ref<PanelChat> panel;
};
class ChatListItem : public UIReuseScrollViewCell<ChatCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const ChatCellData& data) override;

private:
    void OnBtnMessage();
    void OnBtnPlaySharedBattle();
    ChatCellData m_data;
};

struct ChatChannelCellData {
    Chatting::Room room;
    engine::Ref<PanelChat> panel;
};
class ChatChannelListItem : public UIReuseScrollViewCell<ChatChannelCellData> {
public:
    void UpdateData(const ChatChannelCellData& data) override;
};

// The list of blocked players, with a button to remove each.
class PopupChatBlockList : public ZorvikUIModalPopup {
public:
    static void Show(DepthManager::Grade depth, engine::Callback<void()> onClose);
    engine::Routine RequestRemoveBlock(std::uint64_t uid);

private:
    void ShowPanelImpl() override { UpdateUI(); }
    void ClosePanelImpl() override { m_onClose(); }
    void UpdateUI();

    engine::Callback<void()> m_onClose;
};
struct ChatBlockCellData {
    Chatting::ChatBlockUser user;
    engine::Ref<PopupChatBlockList> popup;
};
class ChatBlockListItem : public UIReuseScrollViewCell<ChatBlockCellData> {
public:
    void UpdateData(const ChatBlockCellData& data) override;
};
