/*
 * Builds stored quick battle decks from three kinds of records and sends changed ones back to the
 * server. A deck refers by serial to a unit group and to a formation, and deckUnits joins the two
 * by order. Updates report through a callback, at once when no deck fits and otherwise after the
 * reply, so the test steps the app until it is called. A second test covers the number and title
 * that stand for the current battle mode.
 */
#include "player/contests/user_quick_battle_decks.h"

#include <gmock/gmock.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "player/land/user_battle_fields.h"
#include "pvp/competition/competition_manager.h"
#include "support/known_player.h"
#include "support/logged_in_player.h"

using EnumData::BattleMode;
using testing::ElementsAre;
using testing::EndsWith;

TEST(UserQuickBattleDecks, StoreALineUpWithItsPlaces) {
    LoggedInPlayer player;
    player.Take(
        R"({"unitGroups":{"upserted":[{"srl":3,"unit_list":[{"u":50,"h":true},{"u":51},{"u":52},{"u":53}]}]},
        "battleDeckFormations":{"upserted":[{"srl":4,"info":"[{\"area_id\":2,\"p\":[7,8]},{\"area_id\":1,\"p\":[9]},{\"area_id\":2,\"p\":[0]}]"}]},
        "quickBattleDecks":{"upserted":[
            {"srl":5,"battle_type":18,"battlemap_id":6,"slot_num":1,"unit_group_srl":3,"formation_info_srl":4},
            {"srl":6,"battle_type":10,"battlemap_id":6,"slot_num":1}]}})");
    const UserQuickBattleDecks& decks = *player.mine.userQuickBattleDecks;
    // Deck 6 has the same map and slot but another battle type, so one deck remains.
    ASSERT_EQ(decks.GetQuickBattleDeck(BattleMode::GuildWar, 6).size(), 1u);
    EXPECT_TRUE(decks.GetQuickBattleDeck(BattleMode::GuildWar, 7).empty());
    const auto units = decks[5]->deckUnits();
    std::vector<std::pair<int, int>> places;
    for (const auto& unit : units) places.emplace_back(unit.areaId, unit.p);
    // The areas are walked in order, one place for each unit: 50 and 51 take 7 and 8 of area 2,
    // and 52 takes 9 of area 1. Nothing is left for 53, whose area and place are 0.
    EXPECT_THAT(places, ElementsAre(std::pair(2, 7), std::pair(2, 8), std::pair(1, 9), std::pair(0, 0)));
    // The flag is off although the stored group has it set for this unit.
    EXPECT_FALSE(units[0].holdUnit);
    EXPECT_FALSE(std::dynamic_pointer_cast<BattleFieldDefenseUnit>(units[0].DeepCopy()));
    SceneDataPipe::instance().SetBattleMode(BattleMode::BattleFieldDefenseDeck);
    // The kind of copy depends on the current battle mode. Copying twice shows that the copy
    // itself also keeps unit and place.
    const auto defender = std::dynamic_pointer_cast<BattleFieldDefenseUnit>(units[0].DeepCopy()->DeepCopy());
    ASSERT_TRUE(defender) << "a defence keeps its places";
    EXPECT_EQ(std::pair(defender->unitId, defender->pos), std::pair(50, 7));

    const auto hero = std::make_shared<UserUnit>();
    hero->id = 50;
    // The request is expected to carry weapon 300, which the stored group doesn't have, so it must
    // come from the hero the player owns.
    hero->SetEquippedTreasure(UserUnit::EquipSlot::WeaponTreasure, 300);
    player.mine.units->Add(1, hero);
    std::vector<bool> told;
    const auto note = [&](bool worked) { told.push_back(worked); };
    const std::vector<UserQuickBattleDeckUnit> lineUp(units.begin(), units.begin() + 1);
    decks.RequestUpdateQuickBattleDeck(BattleMode::GuildWar, 6, 2, lineUp, note);
    // The refusal comes without a request: the first thing heard below is the update for slot 1.
    EXPECT_THAT(told, ElementsAre(false)) << "the deck has no such slot";
    decks.RequestUpdateQuickBattleDeck(BattleMode::GuildWar, 6, 1, lineUp, note);
    ASSERT_TRUE(player.app.StepUntil([&] { return told.size() == 2; }));
    // Set after the second answer has arrived, so that just the third update is refused.
    player.replies["/quickBattleDeck/update"] = R"({"success":false})";
    decks.RequestUpdateQuickBattleDeck(BattleMode::Raid, 6, 1, lineUp, note);
    ASSERT_TRUE(player.app.StepUntil([&] { return told.size() == 3; }));
    EXPECT_THAT(told, ElementsAre(false, true, false));
    // The successful update is followed by a request for the decks of that type and field, the
    // refused one isn't. The raid sends no formation, though its line-up has a place.
    EXPECT_THAT(
        player.heard,
        ElementsAre(EndsWith(R"("deckSrl":5,"unitGroup":[{"u":50,"w":300,"a":0,"k":0,"h":false,"idx":0}],)"
                             R"("battleDeckFormation":[{"area_id":2,"p":[7]}]})"),
                    EndsWith(R"("battleType":18,"fieldId":6})"), EndsWith(R"("battleDeckFormation":null})")));
}

TEST(UserQuickBattleDecks, GoByTheFieldOfTheCurrentMode) {
    KnownPlayer player{
        {"CompetitionMaps", "id:int\tname:text\tdisplayMode:text\tbattleMode:int\n12\tMap\tBrawl\t15"}};
    SceneDataPipe& scene = SceneDataPipe::instance();
    scene.SetBattleMode(EnumData::BattleMode::Competition_Brawl);
    CompetitionManager::instance().SetCompetitionId(12);
    // Competition 12 gives 120, and a friendly battle raises it by four.
    EXPECT_EQ(Util::GetQuickBattleModeIdByBattleMode(), 120);
    runningMatch.isFriendlyBattle = true;
    EXPECT_EQ(Util::GetQuickBattleModeIdByBattleMode(), 124);
    EXPECT_EQ(Util::GetCurrentQuickBattleDeckTitle(124).Build(),
              LocalizedText("친선전 - {0}", "Brawl").Build());
    // The running match and the competition are global and would otherwise leak into later tests.
    runningMatch = {};
    CompetitionManager::instance().SetCompetitionId(0);
    EXPECT_EQ(Util::GetQuickBattleModeIdByBattleMode(EnumData::BattleMode::WorldBoss), 1);
    EXPECT_EQ(Util::GetQuickBattleModeIdByBattleMode(EnumData::BattleMode::Siege), 0);
}
