/*
 * Checks the text that lists an item's stats and then its passives, one to a line, on a label that
 * is reused for all cases.
 */
#include "ui/item_texts.h"

#include "core/texts/localization.h"
#include "engine/objects/stage.h"
#include "sample_data.h"
#include "support/test_application.h"
#include "ui/ui_label_localized.h"

TEST(ItemTexts, TellStatsAndThenPassives) {
    const SampleData data = {{"Items",
                              "id:int\tatk:int\tatkUp:int\tdef:int\tmor:int\tpassive:ints\tpassiveVal:ints\n"
                              "1\t100\t5\t20\t0\t0,7,8\t0,3\n2\t1\t0\t2\t3\t7\t4"},
                             {"Passives", "id:int\tname:text\n7\tThorns\n8\tReach"}};
    const TestApplication app;
    auto& label = *engine::Stage::Current().Create("label")->Add<UILabelLocalized>();
    const std::string attack = Localization::Get("공격력"), defence = Localization::Get("방어력"),
                      morale = Localization::Get("사기");
    // Item 1 at level 3 has attack 100 + 2 * 5 = 110. Its morale of 0 and passive 0 are left out,
    // and Reach, which has no third value, shows 0. For item 2 a limit of 2 cuts off morale and
    // Thorns, -5 shows everything and -1 empties the label.
    const struct {
        int item, level, lines;
        std::string text;
    } cases[] = {
        {1, 3, 3, attack + ": 110\n" + defence + ": 20\nThorns: (3)\nReach: (0)"},
        {2, 1, 2, attack + ": 1\n" + defence + ": 2"},
        {2, 1, -5, attack + ": 1\n" + defence + ": 2\n" + morale + ": 3\nThorns: (4)"},
        {2, 1, -1, ""},
    };
    for (const auto& [item, level, lines, text] : cases) {
        Util::SetItemStat(&label.object(), item, level, lines);
        EXPECT_EQ(label.text(), text);
    }
}
