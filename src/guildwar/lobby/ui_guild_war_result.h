// How the last season of the guild war ended: the three best guilds, and the player's own.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarResult : public ZorvikUIModalPopup {
public:
    // Waits for the server; shows nothing after a season in which no guild fought. `onTold` isn't called when
    // the server doesn't answer.
    static void Show(engine::Callback<void()> onTold = {});

private:
    engine::Routine Load(engine::Callback<void()> onTold);
};
