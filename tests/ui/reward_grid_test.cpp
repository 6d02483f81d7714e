#include "ui/reward_grid.h"

#include "core/enums/modes.h"
#include "data/tables/battle_fields.h"
#include "data/tables/items.h"
#include "engine/device/collider.h"
#include "engine/objects/stage.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/label.h"
#include "support/known_player.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/item_ui.h"

namespace {

struct RewardGrid : testing::Test {
    KnownPlayer player{{"Items", "id:int\tslot:int\n50\t10\n3100028\t14"}};
    engine::Object& grid = *player.app.stage().Create("grid");
    const std::vector<RewardInfo> rewards = RewardInfo::Deserialize(ParseJson(
        R"({"goods":[{"goodsType":7},{"goodsType":14,"amount":5},{"goodsType":12}],
            "items":[{"itemID":50,"amount":2},{"itemID":50,"amount":3}]})"));

    RewardGrid() { grid.Add<engine::Grid>(); }
    // The cells that are seen, by their objects.
    std::string Shown(const Util::RewardIcons& icons = {}) {
        Util::AddRewardUI(&grid, rewards, icons);
        return Cells();
    }
    std::string Cells() const {
        std::string cells;
        for (int i = 0; i < grid.childCount(); ++i)
            if (grid.Child(i)->IsActiveSelf()) cells += grid.Child(i)->name() + " ";
        return cells;
    }
};

}  // namespace

TEST_F(RewardGrid, ShowsAnIconForEachReward) {
    EXPECT_EQ(Shown(), "goodUI itemUI itemUI ") << "exploits have no icon, and traces only with raids";
    EXPECT_EQ(grid.GetAllInChildren<ItemUI>()[1]->itemData()->id, 50);
    EXPECT_EQ(Shown({.showFirstOne = true}), "goodUI ");
    EXPECT_EQ(grid.GetAllInChildren<GoodUI>()[0]->rewardInfo()->count, 5);
}

TEST_F(RewardGrid, TellsHowManyItLeavesOut) {
    EXPECT_EQ(Shown({.showLimit = 3}), "goodUI overUI ") << "the first reward has no icon";
    EXPECT_EQ(grid.Child(1)->Find("Label")->Get<engine::Label>()->text(), "+3");
    EXPECT_EQ(Shown({.showLimit = 1}), "overUI ");
    EXPECT_EQ(Shown({.showLimit = 5}), "goodUI itemUI itemUI ");
}

TEST_F(RewardGrid, TakesTapsAlsoWithIconsThatLetThemThroughElsewhere) {
    const auto areThereTaps = [&](bool takesTaps) {
        Shown({.takesTaps = takesTaps});
        return grid.GetAllInChildren<GoodUI>()[0]->object().GetInChildren<engine::BoxCollider>()->IsEnabled();
    };
    EXPECT_FALSE(areThereTaps(false));
    EXPECT_TRUE(areThereTaps(true));
}

TEST_F(RewardGrid, ShowsWhatABattleFieldYields) {
    BattleField field{};
    field.productionType0 = ToInt(EnumData::BattleFieldRewardType::GoldHourly);
    field.productionType1 = ToInt(EnumData::BattleFieldRewardType::EnhanceTicketHourly);
    Util::AddRewardUI(&grid, field);
    EXPECT_EQ(Cells(), "goodUI itemUI ");
}
