// How the last season of the guild war ended: the three best guilds, and the player's own.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarResult : public ZorvikUIModalPopup {
public:
    static void Show();  // as soon as the server has told; nothing after a season that nobody was in

private:
    engine::Routine Load();
};
