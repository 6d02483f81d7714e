/*
 * Checks relations between heroes: the stat bonus they give, the members they need in a match, and
 * the count of new ones. The fixture puts one hero into the player's units and loads a small
 * relation table, then each test sends replies and looks at the hero or at the relations.
 */
#include "player/units/user_unit_relations.h"

#include <gmock/gmock.h>

#include "player/units/user_units.h"
#include "support/known_player.h"

namespace {

struct UserUnitRelationsTest : testing::Test {
    UserUnitRelationsTest() {
        hero->srl = 500;
        hero->id = 50;
        player.mine.units->Add(hero->srl, hero);
    }
    void Take(const std::string& relations) { player.Take(R"({"unitRelations":)" + relations + "}"); }

    // The last relation is open in other countries only.
    KnownPlayer player{
        {"RelationLists",
         "id:int\tunitId:ints\tbaseStatType:ints\tbaseStatVal:ints\tpassiveUnitCount:ints\tcountry:text\n"
         "1\t50,51,52\t0,1,0\t5,3,7\t0,2\t10000\n2\t50\t0\t9\t0\t10000\n3\t50\t0\t1\t0\tx\n"}};
    const std::shared_ptr<UserUnit> hero = std::make_shared<UserUnit>();
    // Binds to an object inside player, so it must stay declared after it.
    UserUnitRelations& relations = *player.mine.unitRelations;
};

}  // namespace

TEST_F(UserUnitRelationsTest, StrengthenTheirMembersWhileTheyLast) {
    Take(
        R"({"upserted":[{"relation_id":1,"user_id":512,"status":2},{"relation_id":2,"user_id":512,"status":1}]})");
    // Relation 1 gives kind 0 first 5 and then 7, and kind 1 gives 3. Relation 2 has status 1,
    // isn't completed, and so its 9 is missing here.
    const TroopStat gained(7, 3, 0, 0, 0, 0);  // of two bonuses of a kind the later one counts
    EXPECT_EQ(hero->relationStat, gained);
    Take(R"({"upserted":[{"relation_id":1,"status":2,"favorite":1}]})");
    EXPECT_EQ(hero->relationStat, gained) << "the bonus counts once";
    EXPECT_THAT(relations.GetCompletedIdList(), testing::ElementsAre(1));
    EXPECT_THAT(relations.GetNotCompletedList(), testing::ElementsAre(2));
    // Relation 9 was never added, and deleting it must do no harm.
    Take(R"({"deleted":[{"relation_id":1},{"relation_id":2},{"relation_id":9}]})");
    EXPECT_EQ(hero->relationStat, TroopStat());
}

TEST_F(UserUnitRelationsTest, NeedEnoughMembersInAMatch) {
    Take(R"({"upserted":[{"relation_id":1,"status":2}]})");
    const std::pair<std::vector<int>, bool> cases[] = {
        {{50, 51}, true}, {{50, 99}, false}, {{50, 50}, true}, {{99}, false}, {{}, false}};
    for (const auto& [unitIds, isUsable] : cases)
        EXPECT_EQ(relations.GetCompletedListInMultiplay(unitIds).size(), isUsable)
            << testing::PrintToString(unitIds);
}

TEST_F(UserUnitRelationsTest, AreNewUntilTheBookWasOpen) {
    // Relations 1 and 2 count as new although the player has no record of them yet. A record for
    // relation 1 then takes it off the count.
    EXPECT_EQ(relations.NewCount(), 2);
    Take(R"({"upserted":[{"relation_id":1,"status":1}]})");
    EXPECT_EQ(relations.NewCount(), 1);
    relations.ClearNewCount();
    EXPECT_EQ(relations.NewCount(), 0);
    EXPECT_FALSE(relations.IsNew(2));
}
