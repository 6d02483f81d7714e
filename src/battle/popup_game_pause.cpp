#include "battle/popup_game_pause.h"

#include "engine/log.h"

COMPONENT(PopupGamePause)

void PopupGamePause::Show() { NOT_BUILT("the pause screen"); }
void PopupGamePause::Close() { NOT_BUILT("the pause screen"); }
