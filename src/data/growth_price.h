// Prices of heroes' growth: stamps, or items that bring experience, for the levels of heroes, weapons and
// armour; silver for promotion and reinforcement.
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

// The price in silver of the promotion from a class, and of reaching a reinforcement level. Levels beyond the
// last that has a price cost as much as that one.
int OfPromotion(int jobLevel);
int OfReinforcement(int reinforceLevel);

}  // namespace GrowthPrice
