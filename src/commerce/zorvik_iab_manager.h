// Purchases at the device's store.
#pragma once

#include <string>
#include <string_view>

#include "engine/log.h"

namespace ZorvikIABManager {

inline std::string market = "GP";  // the store in use, an EnumData::MarketType

// What the launcher's store wants to hear with each purchase.
inline void SetArgument(std::string_view /*key*/, std::string_view /*value*/) {
    NOT_BUILT("purchases at the launcher's store");
}

}  // namespace ZorvikIABManager
