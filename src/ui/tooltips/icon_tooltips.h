// What an icon shows, in detail: opened by a tap on it.
#pragma once

#include "engine/log.h"

class GoodUI;
class ItemUI;
class RuneUI;
class UnitUI;

namespace IconTooltip {

inline void Show(const GoodUI&) { NOT_BUILT("details of goods that are rewards"); }
inline void Show(const ItemUI&) { NOT_BUILT("details of items that are rewards"); }
inline void Show(const RuneUI&) { NOT_BUILT("details of runes that are rewards"); }
inline void Show(const UnitUI&) { NOT_BUILT("details of heroes that are rewards"); }

}  // namespace IconTooltip
