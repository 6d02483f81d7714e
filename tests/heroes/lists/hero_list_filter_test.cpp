/*
 * Checks that a hero list filter narrows by its categories, survives being stored, and recovers
 * from unreadable settings. Two known heroes pass through it: each choice is followed by asking
 * which of them is still let through. The filter is then stored for one mode and loaded into a
 * second object, which must decide alike.
 */
#include "heroes/lists/hero_list_filter.h"

#include <gtest/gtest.h>

#include "engine/device/preferences.h"
#include "player/units/user_units.h"
#include "support/known_player.h"

using Category = HeroListFilter::Category;
using Mode = HeroListFilter::Mode;

TEST(HeroListFilter, NarrowsAListAndIsKept) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7},"units":{"upserted":[
        {"srl":1,"user_id":7,"unit_id":1100001,"is_favorite":"Y"},
        {"srl":2,"user_id":7,"unit_id":1100004,"is_favorite":"N","job_level":2}]}})");
    const UserUnit &lord = *(*player.mine.units)[1], &guard = *(*player.mine.units)[2];
    HeroListFilter filter;
    EXPECT_TRUE(filter.Load(Mode::BattleDeck));
    EXPECT_TRUE(filter.IsCheckedFilter(lord) && filter.IsCheckedFilter(guard));

    // Switching off this one level hides the lord, whose data names no job level, and keeps the
    // guard with level 2. "All" then no longer counts as chosen.
    filter.Choose(Category::JobLevel, 1, false);
    EXPECT_FALSE(filter.IsChosen(Category::JobLevel, HeroListFilter::all));
    EXPECT_TRUE(!filter.IsCheckedFilter(lord) && filter.IsCheckedFilter(guard));
    filter.Choose(Category::JobLevel, 1, true);
    EXPECT_TRUE(filter.IsChosen(Category::JobLevel, HeroListFilter::all)) << "all levels are chosen again";

    filter.Choose(Category::Unit, HeroListFilter::all, false);
    EXPECT_FALSE(filter.IsCheckedFilter(lord) || filter.IsCheckedFilter(guard));
    filter.Choose(Category::Unit, 1, true);
    EXPECT_TRUE(filter.IsCheckedFilter(lord) && !filter.IsCheckedFilter(guard));

    filter.Store(Mode::BattleDeck);
    HeroListFilter again;
    EXPECT_TRUE(again.Load(Mode::BattleDeck));
    EXPECT_TRUE(again.IsCheckedFilter(lord) && !again.IsCheckedFilter(guard));
    // The key ends in the player's id, 7. A text where a list of choices should be makes Load
    // return false, and the guard, hidden until now, passes again: the filter has fallen back to
    // letting heroes through.
    player.app.preferences().SetText("DeckFilter_7", R"({"data":{"unitState":"x"}})");
    EXPECT_FALSE(again.Load(Mode::BattleDeck));
    EXPECT_TRUE(again.IsCheckedFilter(guard));
}
