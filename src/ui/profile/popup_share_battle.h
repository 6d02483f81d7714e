// Shares a match, to watch live or as a replay, with the own guild or with one nation by whisper.
#pragma once

#include "core/enums/modes.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupShareBattle : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The second name is empty while the first player has no opponent yet.
    static void Show(const std::string& playerName1, const std::string& playerName2,
                     const std::string& battleKey, std::uint64_t hostUid,
                     EnumData::MultiplayShareMode shareMode);

private:
    void OnBtnGuildChat();
    void OnBtnWhisper();

    std::string m_notice;  // the notice for the chat
};
