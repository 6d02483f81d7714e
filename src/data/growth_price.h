// What it costs to raise heroes, weapons and armour by levels: stamps, or items that bring experience.
#pragma once

struct Item;

namespace GrowthPrice {

enum class Kind { unit, weapon, armor };
constexpr int impossible = 99999999;

struct Level {
    int expSum;  // with which it begins
    int needExp;
    int stamps;  // for the whole of it
};
Level LevelOf(Kind kind, int level);  // empty for one that isn't there

// What is missing of the present level, rounded up, and every one between it and the target.
int InStamps(Kind kind, int level, int exp, int targetLevel);
// How many of them; impossible for an item that teaches others or nobody.
int InItems(Kind kind, const Item& item, int exp, int targetLevel);
bool Teaches(Kind kind, const Item& item);

}  // namespace GrowthPrice
