// The pictures of a set that players can send.
#pragma once

#include "engine/log.h"

namespace PopupEmoticon {

inline void Show(int /*stickerSetId*/) { NOT_BUILT("pictures to send"); }

}  // namespace PopupEmoticon
