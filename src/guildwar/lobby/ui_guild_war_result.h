// How the last season of the guild war ended: the three best guilds, and the player's own.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarResult : public ZorvikUIModalPopup {
public:
    static void Show();  // waits for the server; shows nothing after a season in which no guild fought

private:
    engine::Routine Load();
};
