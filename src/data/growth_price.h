// Prices of raising heroes, weapons and armour by levels: stamps, or items that bring experience.
#pragma once

struct Item;

namespace GrowthPrice {

enum class Kind { unit, weapon, armor };
constexpr int impossible = 99999999;

struct Level {
    int expSum;  // the experience with which the level begins
    int needExp;
    int stamps;  // stamps for the whole level
};
Level LevelOf(Kind kind, int level);  // empty for a level that doesn't exist

// The price in stamps of what is missing of the present level, rounded up, and of every level between it and
// the target.
int InStamps(Kind kind, int level, int exp, int targetLevel);
// How many of an item it takes; impossible for an item that teaches others or nobody.
int InItems(Kind kind, const Item& item, int exp, int targetLevel);
bool Teaches(Kind kind, const Item& item);

}  // namespace GrowthPrice
