// Sells the season's pass.
#pragma once

#include "core/build.h"

namespace PopupSeasonPassPay {

inline void Show() { NOT_BUILT("buying the season's pass"); }

}  // namespace PopupSeasonPassPay
