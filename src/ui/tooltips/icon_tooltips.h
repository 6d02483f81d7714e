// Opens the tooltip of an icon that was tapped.
#pragma once

class GoodUI;
class ItemUI;
class RuneUI;
class UnitUI;
class UserUnit;

namespace IconTooltip {

void Show(const GoodUI& icon);
void Show(const ItemUI& icon);
void Show(const ItemUI& icon, std::shared_ptr<UserUnit> wearer);  // does nothing for an empty slot
void Show(const RuneUI& icon);
void Show(const UnitUI& icon);

}  // namespace IconTooltip
