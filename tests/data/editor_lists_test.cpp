/*
 * Loads small tables into the searchable lists of the editor and checks the text of their entries,
 * the search and the lookup by name.
 */
#include "data/editor_lists.h"

#include <gtest/gtest.h>

#include "sample_data.h"

TEST(EditorLists, FindRowsByTheirText) {
    std::string objects = "id:int\tname:text\tprefab:text\n512\tWall\twall_a\n7\tGate\twall_b";
    // Adds 25 rows that all match "tree", more than the 20 that a search returns.
    for (int id = 100; id < 125; ++id) objects += "\n" + std::to_string(id) + "\tTree\ttree";
    const SampleData data = {
        {"MapObjects", objects},
        {"Passives", "id:int\tname:text\ttype:int\taccumulate:int\n1\t반격\t0\t1\n2\t연사\t5\t12"},
        {"ExpandPassiveMelees", "id:int\tname:text\n0\t긴 창"},
        {"PassiveLists", "id:int\tname:text\n3\t굳은 방패"}};

    MapObjectsForEditor mapObjects;
    EXPECT_EQ(mapObjects.FindEditorMapObjectName(""), -1);
    mapObjects.Load();
    const auto found = mapObjects.GetSearchedEditorObjects("12");
    ASSERT_EQ(found.size(), 7u);  // objects 512, 112 and 120 to 124
    EXPECT_EQ(found[0]->text, "512 : Wall(wall_a) ");
    EXPECT_EQ(mapObjects.GetSearchedEditorObjects("tree").size(), 20u);
    // Case counts: the object is called Gate, while "tree" above was found through the prefab's
    // name.
    EXPECT_TRUE(mapObjects.GetSearchedEditorObjects("gate").empty());
    // The result is a position in the list, not an id: the object with id 7 is in the second row.
    EXPECT_EQ(mapObjects.FindEditorMapObjectName("wall_b"), 1);
    EXPECT_EQ(mapObjects.GetUnitName(7), "Gate");
    EXPECT_EQ(mapObjects.GetUnitName(8), "");

    PassiveForEditor passives;
    passives.Load();
    EXPECT_EQ(passives.entries()[0].text, "1 : 반격(n%) ");
    // The name comes from ExpandPassiveMelees here, not from the passive's own row.
    EXPECT_EQ(passives.entries()[1].text, "2 : 긴 창() ");
    EXPECT_EQ(passives.GetPassiveName(2), "긴 창");

    PassiveListForEditor lists;
    lists.Load();
    EXPECT_EQ(lists.GetSearchedEditorPassiveList("방패")[0]->text, "3 : 굳은 방패");
}
