/*
 * Checks the Korean labels and icon names that the Util functions give for item types, slots and
 * stats, and the text telling which classes can wear an item. The labels are checked without any
 * table, while the class text joins Items, Jobs and JobTypes from rows built in the test.
 * Unlabelled types expect an empty string; a stat without a label expects an exception.
 */
#include "data/item_kinds.h"

#include "data/tables/items.h"
#include "sample_data.h"

using namespace EnumData;

TEST(ItemKinds, HaveNamesAndEmptyPlaces) {
    const struct {
        ItemType type;
        std::string_view name, place;
    } cases[] = {
        {ItemType::NONE, "", "itembox_noitem"},
        {ItemType::SWORD, "검", "item_icon_bg_sword"},
        {ItemType::COAT, "전포", "item_icon_bg_dress"},
        {ItemType::KIT_COMMON, "보조구", "item_icon_bg_extra"},
        {ItemType::CONSUME_ENERGY_HEAL, "소모품", "item_icon_bg_extra"},
        {ItemType::EXP_GUILD, "", "item_icon_bg_extra"},
        {ItemType::KIT_SWORDMAN, "보조구", "item_icon_bg_extra"},
        {ItemType{138}, "", "item_icon_bg_extra"},
        {ItemType::ACTIVITY_POINT, "활동력", "item_icon_bg_extra"},
        {ItemType{-1}, "", "item_icon_bg_extra"},
    };
    for (const auto& [type, name, place] : cases) {
        EXPECT_EQ(Util::GetItemTypeDesc(type), name) << ToInt(type);
        EXPECT_EQ(Util::GetDefaultItemIcon(type), place) << ToInt(type);
    }
    EXPECT_EQ(Util::GetItemSlotTypeDesc(ItemSlotType::KIT_TREASURE), "보조구");
    EXPECT_EQ(Util::GetItemSlotTypeDesc(ItemSlotType::GOODS), "");
    EXPECT_EQ(Util::GetItemStatLabel(StatType::MOVE), "이동력");
    EXPECT_THROW(Util::GetItemStatLabel(StatType::NONE), std::invalid_argument);
}

TEST(ItemKinds, TellWhichClassesCanWearAnItem) {
    // Item 1 is of type 1, which jobs 11 and 20 list, so Spearmen qualify through their second
    // job. Dragons share job 20 but have npcCheck 0 and drop out. The second argument, 2, picks
    // the class to colour.
    const SampleData data = {{"Items", "id:int\titemType:int\n1\t1\n2\t12\n3\t8"},
                             {"Jobs", "id:int\titemType:ints\n10\t2\n11\t2,1\n20\t1"},
                             {"JobTypes",
                              "id:int\tname:text\tjob:ints\tnpcCheck:int\n"
                              "1\tSpearmen\t10,11\t1\n2\tSwordsmen\t20\t1\n3\tDragons\t20\t0"}};
    EXPECT_EQ(Util::GetItemJobTypes(1, 2), "Spearmen, [FFC000]Swordsmen[FFFFFF]");
    EXPECT_EQ(Util::GetItemJobTypes(2, 2), "공용");
    EXPECT_EQ(Util::GetItemJobTypes(3, 2), "");
}
