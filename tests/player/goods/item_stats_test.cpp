/*
 * Checks which notice appears when a worn item has a passive that the current battle mode forbids.
 * The battle mode lives in the shared SceneDataPipe, so the same item gives another answer once
 * the mode changes.
 */
#include "player/goods/item_stats.h"

#include "core/battle/scene_data_pipe.h"
#include "support/heroes.h"

TEST(ItemStats, TellWhenABattleForbidsWhatAnItemDoes) {
    Heroes heroes;  // item 13 has passive 2200107, which incidents forbid
    heroes.TakeHero(R"("weapon_tr":101)");
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Instance);
    // Compares the key of the text, with its placeholders unfilled, so the names put into it don't
    // matter.
    const auto notice = [](std::uint64_t srl) { return Util::GetEquipNotice(srl, "Done").key(); };
    EXPECT_EQ(notice(101), "{0}는 {1}에서 사용할 수 없습니다.");
    EXPECT_EQ(notice(102), "Done") << "no hero wears the item";
    EXPECT_EQ(notice(103), "Done");
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);
    EXPECT_EQ(notice(101), "Done");
}
