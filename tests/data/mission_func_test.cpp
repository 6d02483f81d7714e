/*
 * Checks the Korean sentence built for a battle's goal from its Missions row, with names looked up
 * in Units and StringDefines.
 */
#include "data/mission_func.h"

#include <gtest/gtest.h>

#include "support/known_player.h"

TEST(MissionFunc, TellsWhatABattleAsksFor) {
    const KnownPlayer player{
        {"Missions",
         "id:int\tmission:int\tunitId01:int\tunitId02:int\tunitId03:int\tforceType:int\tcount:int\tlimitTurn:"
         "int\n"
         "1\t0\t0\t0\t0\t0\t0\t0\n2\t0\t0\t0\t0\t0\t0\t15\n3\t5\t1\t2\t0\t0\t0\t4\n4\t7\t0\t0\t0\t2\t8\t0\n"
         "5\t12\t0\t0\t0\t0\t0\t0"},
        {"Units", "id:int\tname:text\n1\tA\n2\tB"},
        {"StringDefines", "id:int\ttxt:text\n9009002\tE"}};
    const std::pair<int, const char*> cases[] = {{1, "전투 승리"},
                                                 {2, "15턴 이내 전투 승리"},
                                                 {3, "4턴 이내 A,B 퇴각"},
                                                 {4, "E 8부대 이상 퇴각"},
                                                 {5, ""},
                                                 {6, ""}};
    for (const auto& [id, text] : cases)
        EXPECT_EQ(MissionFunc::GetMissionString(id).Build(false), text) << id;
}
