// Hurrying through what the computer does (ControlFlow::Hurry).
#pragma once

namespace FastForward {

bool WasPaidWithGold();  // in this battle

}  // namespace FastForward
