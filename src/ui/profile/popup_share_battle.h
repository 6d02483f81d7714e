// Points others at a match, that they can watch or see again: the own guild, or one nation by whisper.
#pragma once

#include "core/enums/modes.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupShareBattle : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The second player is empty when nobody knows yet whom the first one will fight.
    static void Show(const std::string& playerName1, const std::string& playerName2,
                     const std::string& battleKey, std::uint64_t hostUid,
                     EnumData::MultiplayShareMode shareMode);

private:
    void OnBtnGuildChat();
    void OnBtnWhisper();

    std::string m_notice;  // as the chat tells it
};
