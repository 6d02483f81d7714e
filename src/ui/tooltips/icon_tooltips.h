// What an icon shows, in detail: opened by a tap on it.
#pragma once

class GoodUI;
class ItemUI;
class RuneUI;
class UnitUI;

namespace IconTooltip {

void Show(const GoodUI& icon);
void Show(const ItemUI& icon);
void Show(const RuneUI& icon);
void Show(const UnitUI& icon);

}  // namespace IconTooltip
