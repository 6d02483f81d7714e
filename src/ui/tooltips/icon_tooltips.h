// What an icon shows, in detail: opened by a tap on it.
#pragma once

class GoodUI;
class ItemUI;
class RuneUI;
class UnitUI;
class UserUnit;

namespace IconTooltip {

void Show(const GoodUI& icon);
void Show(const ItemUI& icon);
void Show(const ItemUI& icon, std::shared_ptr<UserUnit> wearer);  // what the hero wears there, if anything
void Show(const RuneUI& icon);
void Show(const UnitUI& icon);

}  // namespace IconTooltip
