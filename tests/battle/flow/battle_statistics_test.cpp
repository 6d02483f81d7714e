/*
 * Checks the text that goes to the platform when a battle is entered or finished. Prepare has to
 * come first, as the tracking tells of the battle prepared last, with names from the tables.
 */
#include "battle/flow/battle_statistics.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "support/known_player.h"
#include "support/listening_platform.h"

using EnumData::BattleMode;
using testing::HasSubstr;

TEST(BattleStatistics, TellWhereABattleIsFoughtAndByWhom) {
    const KnownPlayer player{{"RelationLists", "id:int\tname:text\tscenarioName:text\n5\tBrothers\tThe Oath"},
                             {"ArenaStages", "id:int\tname:text\tbattleMap:int\n6\tThe Bridge\t7"},
                             {"BattleMaps", "id:int\tmapTitle:text\n7\tRiver"}};
    ListeningPlatform& platform = ListeningPlatform::Begin();
    const auto begin = [&](ComingBattle battle) {
        TheBattle().Prepare(std::move(battle));
        BattleStatistics::TrackBattleEnter();
        return platform.Heard().back();
    };
    EXPECT_THAT(begin({.mode = BattleMode::Relation, .relationId = 5}),
                HasSubstr(" 인연;;0;입장;Brothers_The Oath;;"));
    BattleStatistics::TrackBattleFinish(true);
    EXPECT_THAT(platform.Heard().back(), HasSubstr(" 인연;;0;승;The Oath;"));

    ComingBattle arena{.mode = BattleMode::Arena, .arenaStageId = 6};
    arena.pickedUnitSrls[0] = {.srl = 1, .unitID = 1100001};
    // Stage 6 names map 7, which gives River; of the picked unit the unitID is told, not the srl.
    EXPECT_THAT(begin(std::move(arena)), HasSubstr(" 무장전;;0;입장;The Bridge_River;1100001;;"));
    // The platform is shared, so the listening one is taken out before other tests run.
    Platform::SetInstance(nullptr);
}
