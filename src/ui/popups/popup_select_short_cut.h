// Offers two shortcuts to places where something can be had.
#pragma once

#include "engine/objects/callback.h"

struct Shortcut;

namespace PopupSelectShortCut {

void Show(const Shortcut& shortCut1, const Shortcut& shortCut2,
          engine::Callback<void()> shortCutCallback = {}, engine::Callback<void()> failedCallback = {});

}  // namespace PopupSelectShortCut
