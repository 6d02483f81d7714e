/*
 * Checks the texts that show a rune passive's range together with the part a certain hero gets of
 * it, and the numbers that stand for the server's rune errors. The hero comes from the shared
 * sample heroes.
 */
#include "player/goods/rune_util.h"

#include "data/tables/passives.h"
#include "support/heroes.h"

TEST(RuneUtil, TellsWhatAHeroGetsOfAPassive) {
    Heroes heroes({}, {{"Passives",
                        "id:int\tdesc:text\tdivisorVal:int\tmainBaseStat:int\n"
                        "2200107\t{0} more\t10\t1\n2200109\t{0} more\t10\t0"}});
    const UserUnit& hero = heroes.Hero(2);
    ASSERT_EQ(hero.str(), 80);
    // The value 100 is divided by the passive's divisorVal of 10, which gives the upper end. The
    // hero, with a strength of 80, gets 4 of these 10.
    EXPECT_EQ(Util::GetRunePassiveFullDesc(hero, 2200107, 100).Build(), "0~10([19FF18]4[-]) more");
    const Passive& plain = *Rows<Passive>()[2200109];
    // With a mainBaseStat of 0 the hero gets the full 125 / 10 = 12.5.
    EXPECT_EQ(Util::GetRunePassiveShortDesc(hero, plain, 125, 3),
              LocalizedText("LV.{0}", 3).Build() + " : 0~12.5([19FF18]12.5[-])");
}

TEST(RuneUtil, NumbersTheErrorsOfTheServer) {
    EXPECT_EQ(Util::GetRuneErrorCode("disabled"), 3001);
    // The words are matched by exact case, and whatever isn't known, an empty word included, gives
    // 3333.
    EXPECT_EQ(Util::GetRuneErrorCode("itemCount"), 3015);
    EXPECT_EQ(Util::GetRuneErrorCode("ITEMCOUNT"), 3333);
    EXPECT_EQ(Util::GetRuneErrorCode({}), 3333);
}
