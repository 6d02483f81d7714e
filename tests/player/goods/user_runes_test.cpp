/*
 * Checks the pages of runes that heroes wear and the runes in the inventory. A page turns its
 * runes into stats, passive values and at most one active set, and passes them on to the hero who
 * uses it. Fair rules and the classic scenario limit what a page gives without touching what is
 * equipped, so several getters come in two forms. The limits come from outside: a rule is handed
 * to the page, whereas the scenario is looked up in the shared SceneDataPipe.
 */
#include "player/goods/user_runes.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "player/units/fair_rule.h"
#include "player/units/user_units.h"
#include "player/user_options.h"
#include "support/known_player.h"

using EnumData::UnitResType;

namespace {

// Runes 1 to 3 are of one kind, by tier; 4 is of another. Passive 9 grows by ten with each level.
struct UserRunesTest : testing::Test {
    // A page of hero 50, with "rune, passive, experience" in its places.
    void TakePage(int srl, int index, std::vector<std::array<int, 3>> runes) {
        // Builds the fields of one page as text. The first rune goes to slot_1, for instance
        // "slot_1":1,"slot_1_passive":9,"slot_1_exp":0.
        std::string page =
            R"("unit_id":50,"srl":)" + std::to_string(srl) + R"(,"slot_index":)" + std::to_string(index);
        for (std::size_t i = 0; i < runes.size(); ++i) {
            // The opening quote is left unclosed on purpose, so that each use below can add its
            // own ending to the name.
            const std::string place = ",\"slot_" + std::to_string(i + 1);
            page += place + "\":" + std::to_string(runes[i][0]) + place +
                    "_passive\":" + std::to_string(runes[i][1]) + place +
                    "_exp\":" + std::to_string(runes[i][2]);
        }
        player.Take(R"({"runeSlots":{"upserted":[{)" + page + "}]}}");
    }
    // The sets overlap so that they compete: 12 and 13 ask for the same, 14 has the highest tier
    // but no passive, and 15 has a minTier of 0. Rune levels begin at 0, 100 and 200 experience in
    // each tier.
    KnownPlayer player{
        {"Runes",
         "id:int\ttier:int\ttype:int\tmainStat:int\tatk:int\thp:int\n"
         "1\t3\t0\t0\t5\t100\n2\t4\t0\t0\t6\t100\n3\t5\t0\t0\t7\t100\n4\t5\t1\t0\t8\t0\n"},
        {"RunePassives", "id:int\tpassive:int\tval:ints\n9\t2200001\t10,20,30\n"},
        {"Passives", "id:int\tdivisorVal:int\n2200001\t1\n"},
        {"RunePassiveExps",
         "id:int\ttier:int\tneedEXP:ints\texpSum:ints\n"
         "1\t3\t100,100,-1\t0,100,200\n2\t4\t100,100,-1\t0,100,200\n3\t5\t100,100,-1\t0,100,200\n"},
        {"RuneSets",
         "id:int\ttype:ints\tmainStat:ints\tminTier:int\tpassiveListId:int\n"
         "11\t0,0\t0,0\t3\t70\n12\t0\t0\t4\t71\n13\t0\t0\t4\t72\n14\t0,1\t0,0\t5\t0\n15\t1\t0\t0\t73\n"},
        {"PassiveLists", "id:int\n70\n71\n"}};
    // This must stand after the player, since members are built in the order of their declaration.
    const UserRuneSlots& pages = *player.mine.userRuneSlots;
};

}  // namespace

TEST_F(UserRunesTest, CompleteTheSetOfTheHighestTier) {
    const struct {
        std::vector<std::array<int, 3>> runes;
        int setId;
    } cases[] = {{{{1, 9, 0}}, 11},             // one rune counts for both that the set asks for
                 {{{1, 9, 0}, {2, 9, 0}}, 12},  // the first of two sets
                 {{{3, 9, 0}, {4, 9, 0}}, 0},   // a set without a passive
                 {{{4, 9, 0}}, 0},              // a set without a tier
                 {{}, 0}};
    for (const auto& [runes, setId] : cases) {
        TakePage(1, 0, runes);
        // The set with the highest minTier is chosen first and its passive is looked at
        // afterwards. Runes 3 and 4 also fulfil set 12, but 14 wins with its tier of 5 and,
        // lacking a passive, leaves the page with none.
        EXPECT_EQ(pages[1]->runeSetId(), setId) << testing::PrintToString(runes);
    }
    TakePage(1, 0, {{3, 9, 0}});
    // Asks what the page would complete with rune 4 in its second place, as places count from 0
    // here. Together with rune 3 that is set 14.
    EXPECT_EQ(pages[1]->GetExpectedRuneSetIdForZtLog(1, 4), 14)
        << "the statistics count the set all the same";
    // Rune 1 takes the place of rune 3, so only tier 3 is reached. An unknown rune completes
    // nothing.
    EXPECT_EQ(pages[1]->GetExpectedRuneSetIdForZtLog(0, 1), 11);
    EXPECT_EQ(pages[1]->GetExpectedRuneSetIdForZtLog(0, 99), 0);
}

TEST_F(UserRunesTest, StrengthenTheirHeroAsFarAsARuleLetsThem) {
    TakePage(1, 0, {{1, 9, 250}, {99, 9, 0}, {4, 99, 150}});
    UserRuneSlot& page = *pages[1];
    // GetRune counts places from 1, as the names of the slots do.
    const RuneItemSlot* const rune = page.GetRune(1);
    // 250 experience is past the last sum of 200, so the rune is at level 3 and its passive gives
    // the third value, 30.
    EXPECT_EQ(std::pair(rune->level, rune->passiveValue()), std::pair(3, 30));
    EXPECT_TRUE(rune->isMaxLevel());
    EXPECT_EQ(page.GetRune(2), nullptr) << "no such rune exists";
    // 150 is halfway from 100 to 200. The rune works although passive 99 has no row.
    EXPECT_FLOAT_EQ(page.GetRune(3)->levelPercentage(), 0.5f);
    // Runes 1 and 4 give 5 + 8 attack; the unknown rune in the second place adds nothing.
    EXPECT_EQ(page.totalTroopStat(), TroopStat(13, 0, 0, 0, 0, 0));
    EXPECT_EQ(page.GetTotalRes(UnitResType::HP), 100);
    EXPECT_EQ(page.GetEquippedRune(5), nullptr);

    page.UpdateFairRule({.runeSet = false, .runeEnhance = 0});
    // Without enhancement the passive falls back to its first value, 10, while the db getter still
    // tells the real 30.
    EXPECT_EQ(std::pair(rune->passiveValue(), rune->dbPassiveValue()), std::pair(10, 30));
    EXPECT_EQ(std::pair(page.runeSetPassiveListId(), page.dbRuneSetPassiveListId()), std::pair(0, 70));
    page.UpdateFairRule({.rune = false});
    EXPECT_EQ(page.totalTroopStat(), TroopStat());
    // A rule replaces the one before it entirely, and the default one limits nothing, so the
    // level, the stats and the set return.
    page.UpdateFairRule({});
    EXPECT_EQ(rune->level, 3);
    EXPECT_TRUE(page.runeSetActivated());
}

TEST_F(UserRunesTest, GiveTheirHeroAPassiveForAllOfAKind) {
    const auto hero = std::make_shared<UserUnit>();
    hero->uid = 512;
    hero->id = 50;
    player.mine.units->Add(1, hero);
    player.Take(
        R"({"runeSlots":{"upserted":[{"srl":1,"user_id":512,"unit_id":50,"slot_1":1,"slot_1_passive":9,
        "slot_2":2,"slot_2_passive":9,"slot_2_exp":100}]}})");
    // Passive 9 stands for 2200001 on both runes, and the values are added: 10 at level 1, as no
    // experience was sent, and 20 at level 2.
    EXPECT_EQ(hero->GetAccumulatedSpActionValue(2200001), 30);
    EXPECT_EQ(hero->runeStat(), TroopStat(11, 0, 0, 0, 0, 0));
    EXPECT_EQ(hero->runeRes(UnitResType::HP), 200);
    // The page has no slot_index and so lies at 0. The hero has no page at 1 and gets nothing from
    // his runes.
    hero->SetRuneSlotIndex(1);
    EXPECT_EQ(hero->GetAccumulatedSpActionValue(2200001), 0);
    EXPECT_EQ(hero->runeStat(), TroopStat());
}

TEST_F(UserRunesTest, CanBeTakenAwayByTheClassicScenario) {
    TakePage(1, 0, {{1, 9, 0}});
    player.Take(
        R"({"user":{"user_id":7},"runeSlots":{"upserted":[{"srl":1,"user_id":7,"slot_1":1,"slot_1_passive":9}]}})");
    const auto hero = std::make_shared<UserUnit>();
    hero->id = 50;
    // The filter needs three things at once: this mode on the hero, his side in the restriction,
    // and the classic level. The last is still missing in the first check.
    hero->SetCustomRuneFilterMode();
    player.mine.units->Add(1, hero);
    SceneDataPipe::instance().runeFilterUnitSideRestriction = {hero->unitSide()};
    EXPECT_EQ(pages[1]->runeSetId(), 11);
    SceneDataPipe::instance().scenarioModeLevel = EnumData::ScenarioModeLevel::Classic;
    // The page wasn't updated since the check above, so it asks for the scenario's level each time
    // it's read.
    EXPECT_EQ(pages[1]->runeSetId(), 0);
    EXPECT_EQ(pages[1]->GetRune(1), nullptr);
    // GetEquippedRune passes over the filter and shows what is really worn.
    EXPECT_NE(pages[1]->GetEquippedRune(1), nullptr);
    EXPECT_EQ(pages[1]->totalTroopStat(), TroopStat());
}

TEST_F(UserRunesTest, StandOnThePagesOfTheirHero) {
    TakePage(2, 1, {});
    TakePage(1, 0, {});
    const UserRuneSlots::Pages& ofHero = *pages.GroupByUnitId(50);
    // The pages are sorted by slot_index and not by arrival: page 2 came first but lies at 1.
    EXPECT_EQ(ofHero.begin()->second, pages[1]);
    // Page 3 takes index 1 in the same reply that deletes page 2 from it. Removing the old page
    // must not remove the new one with it.
    player.Take(
        R"({"runeSlots":{"upserted":[{"srl":3,"unit_id":50,"slot_index":1}],"deleted":[{"srl":2}]}})");
    EXPECT_EQ(ofHero.at(1), pages[3]) << "the new page takes the place of the deleted one";
    EXPECT_EQ(pages.GroupByUnitId(51), nullptr);
}

TEST_F(UserRunesTest, FillTheInventory) {
    player.Take(R"({"runeItems":{"upserted":[{"srl":1,"item_id":2,"passive":9,"amount":191},
        {"srl":2,"item_id":2,"passive":8,"amount":4},{"srl":3,"item_id":1,"amount":0}]}})");
    const UserRuneItems& items = *player.mine.userRuneItems;
    EXPECT_EQ(items.GetUserRuneItem(2, 8), items[2]);
    EXPECT_TRUE(items.IsExistRuneId(2));
    // A pile with an amount of 0 doesn't count as owning the rune.
    EXPECT_FALSE(items.IsExistRuneId(1));
    UserOptions::instance().runeInvenMaxAmount = 200;
    // The piles hold 191 + 4 = 195. Five more make exactly 200, which still fits; six are too
    // many.
    EXPECT_FALSE(items.isInvenMaxAmount(5));
    EXPECT_TRUE(items.isInvenMaxAmount(6));
    EXPECT_TRUE(items.isAdded());
    player.mine.TurnOffUpsertedMark();
    EXPECT_FALSE(items.isAdded());
    // Piles are counted here and not pieces: rune 2 of tier 4 has two, one for each passive.
    EXPECT_THAT(player.mine.GetInfoUserDataForZtLog(), testing::HasSubstr(R"("tier4nonequipped":2)"));
}
