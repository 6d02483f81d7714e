/*
 * Checks how a group of units is read from JSON and how a new formation is merged into it. Group
 * builds a group from text and Units reduces it to signed ids, so one comparison covers both order
 * and the held flag.
 */
#include "player/units/user_unit_groups.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

UserUnitGroup Group(const char* json) {
    UserUnitGroup group;
    group.Read(ParseJson(json));
    return group;
}
// Unit ids, below 0 for those that are held.
std::vector<int> Units(const UserUnitGroup& group) {
    std::vector<int> units;
    for (const auto& unit : group.unitList) units.push_back(unit->holdUnit ? -unit->unitId : unit->unitId);
    return units;
}

}  // namespace

TEST(UserUnitGroup, ReadsItsUnitsAlsoFromText) {
    UserUnitGroup group = Group(R"({"unit_list":[{"u":3,"w":-1,"h":true},null,{"u":1}]})");
    // The null entry becomes a unit with id 0, so the units after it keep their places.
    EXPECT_THAT(Units(group), ElementsAre(-3, 0, 1));
    EXPECT_EQ(group.unitList[0]->weaponTreasure, UINT64_MAX);
    group.Read(ParseJson(R"({"srl":7})"));
    EXPECT_EQ(group.unitList.size(), 3u);
    group.Read(ParseJson(R"({"unit_list":"[{\"u\":5,\"s\":9}]"})"));
    EXPECT_THAT(Units(group), ElementsAre(5));
    JsonWriter writer;
    writer.Write(*group.unitList[0]);
    EXPECT_EQ(writer.text(), R"({"u":5,"w":0,"a":0,"k":0,"h":false,"idx":0,"s":9})");
}

TEST(UserUnitGroup, KeepsEarlierUnitsWhenOthersCome) {
    UserUnitGroup group = Group(R"({"unit_list":[{"u":1,"h":true},{"u":2},{"u":3}]})");
    // The new list sets the order, but the held flags stay as they were: 1 remains held and 3
    // doesn't become so. Unit 2, which the new list lacks, goes to the end.
    group.UpdateFormation(Group(R"({"unit_list":[{"u":3,"h":true},{"u":1}]})").unitList);
    EXPECT_THAT(Units(group), ElementsAre(3, -1, 2));
}
