// A run through the arena from the world map: a story, its supplies, the line-up, a battle, and the reward.
#include <gtest/gtest.h>

#include "battle/flow/unit_turn_order.h"
#include "battle/hud/bottom_unit_info.h"
#include "core/battle/scene_data_pipe.h"
#include "data/kinds.h"
#include "data/tables/arena.h"
#include "engine/widgets/label.h"
#include "engine/widgets/progress_bar.h"
#include "modes/played_mode.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/missions/user_common_missions.h"
#include "player/user_info.h"
#include "pvp/arena/arena_shop_picks.h"
#include "pvp/arena/arena_util.h"
#include "pvp/arena/popup_arena_passive_equip.h"
#include "server/game_server.h"
#include "server/world.h"
#include "startup/game_flow_controller.h"
#include "support/lord_at_home.h"

// Plays one run through the real screens, cut into steps that share the fixture, the player's
// records and the server's world. A step begins on the screen where the one before it stopped:
// Begin leaves the hall open, LineUp returns to it, Arrange and Fight lead into the battle and to
// its result, and TakeSpoils comes back to the hall for the rest. So the steps can't change places
// or be left out. What a tap has done is read from the player's records as often as from the
// stage, and the pictures are taken in passing.
struct ArenaTest : PlayedMode {
    UserArenas& runs = *player.userArenas;
    // Opens a popup and closes it again. Taps are repeated, because they get lost while the server is asked.
    bool LookAt(const std::string& button, const std::string& popup) {
        // The path that is tapped and the popup that is waited for are two things: opening taps a
        // button in the hall, closing taps a button inside the popup. A round taps, lets 30 frames
        // pass and only then compares, so a round that finds the wanted state taps no more.
        const auto tapUntil = [&](const std::string& path, bool isOpen) {
            return app.WaitUntil([&] {
                // Once a closing tap has worked, its path is gone together with the popup, so the
                // path is looked up before it is tapped.
                if (Util::GetInputState() && app.stage().Find(path)) app.Tap(path);
                app.Step(30);
                return (app.stage().Find(popup) != nullptr) == isOpen;
            });
        };
        if (!tapUntil(button, true)) return false;
        app.SavePicture("arena_" + popup);
        return tapUntil(popup + "/Close", false);
    }
    // Takes the first of the supplies that are offered, until there is nothing left to decide.
    bool TakeSupplies() {
        // One round taps at most one card and then looks at the stage again, because a tap can
        // replace the whole popup. The two notices stand before the offers in the list, so news of
        // a gain is confirmed before the next choice is made.
        return app.WaitUntil([&] {
            for (const char* const card :
                 {"Fx_UnitGet/BtnConfirm", "Popup_GetItemSimple/Confirm",
                  "Popup_ArenaSupply/Unit/0/BtnSelect", "Popup_ArenaSupply/Item/1/BtnSelect"})
                if (Util::GetInputState() && app.stage().Find(card)) {
                    app.Tap(card), app.Step(30);
                    break;
                }
            app.Step(10);
            // Both have to hold. The data can say that nothing is left to decide while the popup
            // is still on the stage, and it would then be in the way of the next tap.
            return !ArenaUtil::CheckNeedDecideSupply() && !app.stage().Find("Popup_ArenaSupply");
        });
    }

    // ---- A run, step by step

    // A lord enters the arena, chooses a story and its supplies, and looks around in the hall.
    void Begin() {
        Enter("lord");
        ZorvikLoadIndicator::instance().LoadScene("Arena", false);
        // The scene's name alone isn't enough to go on: until input is accepted, a tap would have
        // no effect.
        ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == "Arena" && Util::GetInputState(); }));
        app.Step(60);
        app.SavePicture("arena_intro");
        ASSERT_TRUE(Tap("PanelArenaIntroLobby/Front/BtnRules"));
        app.SavePicture("arena_rules");
        ASSERT_TRUE(Tap("CompetitionBattleInfo/Close"));
        ASSERT_TRUE(Tap("PanelArenaIntroLobby/Front/BtnEnter"));
        app.Step(25);
        app.SavePicture("arena_gate");
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Popup_ArenaScenario") != nullptr; }));
        app.Step(30);
        app.SavePicture("arena_scenario");
        ASSERT_TRUE(Tap("Popup_ArenaScenario/Detail/BtnConfirm"));
        ASSERT_TRUE(Tap("2btn/btn_yes"));
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Popup_ArenaSupply") != nullptr; }));
        app.Step(30);
        app.SavePicture("arena_supply");
        ASSERT_TRUE(TakeSupplies());
        const auto group = runs.GetCurrentUnitGroup();
        // The group is dereferenced in the next line, so a run that has none must stop here.
        ASSERT_TRUE(group);
        ASSERT_EQ(group->unitList.size(), 5u) << "the story's three heroes, and two that were chosen";
        app.Step(40);
        app.SavePicture("arena_lobby");
        ASSERT_TRUE(LookAt("PanelArenaLobby/BtnRules", "CompetitionBattleInfo"));
        ASSERT_TRUE(LookAt("PanelArenaLobby/BtnMyInfo", "UserInfomation"));
        ASSERT_TRUE(Tap("PanelArenaLobby/Enemies/Faces/0"));
        const std::string enemyLevel =
            app.Get("Popup_ThousandPassiveInfo/Unit/Level").Get<engine::Label>()->text();
        // The blank after the number belongs to the check. Without it, "LV.250" would pass for
        // level 25 as well.
        EXPECT_TRUE(enemyLevel.starts_with("LV.25 ")) << enemyLevel;
        ASSERT_TRUE(Tap("Popup_ThousandPassiveInfo/Close"));
    }
    // Chooses who fights.
    void LineUp() {
        // Read while the hall is still open. The sum that is counted in the line-up is turned into
        // text for the comparison, so the label has to hold the bare number and nothing else.
        const std::string cost = app.Get("PanelArenaLobby/Deck/Cost").Get<engine::Label>()->text();
        ASSERT_TRUE(Tap("PanelArenaLobby/BtnDeck"));
        app.Step(40);
        app.SavePicture("arena_lineup");
        EXPECT_EQ(std::to_string(SceneDataPipe::instance().GetPickedUnitCosts()), cost)
            << "the line-up costs as much as in the hall";
        // The second stage has a mission without archers. With nobody else left, one goes all the same.
        const int stage = std::exchange(TheBattle().arenaStageId, 2);
        // The line-up is emptied first, so the five heroes that are counted afterwards come from
        // the automatic choice and not from what stood there before.
        ASSERT_TRUE(Tap("Battle_Deck/BottomButtons/BtnAutoAssignCancel"));
        ASSERT_TRUE(Tap("Battle_Deck/BottomButtons/BtnAutoAssign"));
        EXPECT_EQ(TheBattle().pickedUnitSrls.size(), 5u);
        TheBattle().arenaStageId = stage;
        // A hero who is taken out of the line-up and sent again comes last.
        const std::uint64_t lord = runs.GetCurrentUnitGroup()->unitList.front();
        // The first tap takes the hero out and the second sends the hero again. The card is looked
        // up anew each time, as a tap may rebuild the list and leave an older pointer without its
        // object.
        for (int i = 0; i < 2; ++i) {
            app.Tap(app.Get("Battle_Deck").GetAllInChildren<HeroListItem>().front()->object());
            app.Step(10);
        }
        ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("PanelArenaLobby/BtnBattle") != nullptr; }));
        EXPECT_EQ(runs.GetCurrentUnitGroup()->unitList.size(), 5u);
        // The size of five would also be right if this hero stood there twice and another were
        // missing. Counting the hero shows that the two taps neither lost nor doubled anyone.
        EXPECT_EQ(std::ranges::count(runs.GetCurrentUnitGroup()->unitList, lord), 1);
    }
    // Goes into battle, and places the heroes on its map.
    void Arrange() {
        // The hall's button is tapped only while the question isn't open yet, so that a repeated
        // tap doesn't go to what lies beneath it. The comma ties the 30 steps to the tap: a round
        // that doesn't tap doesn't wait for them either.
        ASSERT_TRUE(app.WaitUntil([&] {
            if (!app.stage().Find("2btn/btn_yes") && Util::GetInputState())
                app.Tap("PanelArenaLobby/BtnBattle"), app.Step(30);
            return app.stage().Find("2btn/btn_yes") != nullptr;
        }));
        ASSERT_TRUE(TapUntilIn("BattleMap", "2btn/btn_yes"));
        const std::string panel = "ArenaBattleController/Panel/";
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(panel + "BtnStart") != nullptr; }));
        app.Step(60);
        app.Tap(panel + "Faces/0");
        app.Step(30);
        ASSERT_TRUE(Tap(panel + "Detail"));
        app.Step(30);
        app.SavePicture("arena_hero_to_place");
        ASSERT_TRUE(Tap("HeroInfo/Close"));
        // Dragging a portrait doesn't move the map.
        const engine::Vec3 camera = BattleCameraController::Main()->object().localPosition();
        app.Drag(panel + "Faces/0", {300, 0}, 20);
        EXPECT_EQ(BattleCameraController::Main()->object().localPosition(), camera);
        app.Tap(panel + "BtnAutoArrange");
        app.Step(30);
        // The story's three heroes are of one kind, and what they gain by that is shown before the battle,
        // too.
        const UnitData* const placed =
            TroopMan::instance().GetUnitID2Unit(1100001, "", Zorvik::UnitSide::OWN);
        ASSERT_TRUE(placed);
        // The lambda is the projection: each passive is turned into its origin, and the origins
        // that equal Synergy are counted. One is enough, since any count but 0 is true.
        EXPECT_TRUE(std::ranges::count(placed->userUnit().spActions(), SpActionBase::Origin::Synergy,
                                       [](const auto& passive) { return passive->origin(); }));
        app.Tap(panel + "Faces/1");
        app.Step(30);
        app.SavePicture("arena_arranging");
        ASSERT_TRUE(LookAt("BtnArenaBattleInfo", "Popup_ArenaInfo"));
        ASSERT_TRUE(LookAt("BtnUnitInfo", "Popup_BattleUnitInfoList"));
        ASSERT_TRUE(Tap("BtnBattleInfo"));
        app.SavePicture("arena_goals");
        EXPECT_NE(app.Get("MissionInfo/Win").Get<engine::Label>()->text(), "");
        ASSERT_TRUE(Tap("MissionInfo/Win"));
        app.Tap(panel + "Detail");
        app.Step(30);
        app.SavePicture("arena_hero");
        // Closed by a direct call and not by a tap, so this says nothing about the popup's own
        // button.
        app.Get("UnitAbilityPopup").Get<UnitAbilityPopup>()->ClosePanel();
        app.Step(30);
        app.Tap(panel + "BtnStart");
        app.Step(30);
        app.SavePicture("arena_start");
        ASSERT_TRUE(app.stage().Find("2btn/btn_yes"));
        app.Tap("2btn/btn_yes");
        // The troops are counted only after the battle has started, when the arrangement can no
        // longer change who is there.
        ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isBattleStart; }));
        EXPECT_EQ(TroopMan::instance().GetUnitTotCount(Zorvik::UnitSide::OWN), 5);
        EXPECT_EQ(TroopMan::instance().GetUnitTotCount(Zorvik::UnitSide::ENEMY), 5);
    }
    // The heroes fight by themselves, with a break in the middle.
    void Fight() {
        BattlePlayer battle(app);
        const UnitData* const first = UnitTurns().unitTurnOwner();
        ASSERT_TRUE(first);
        EXPECT_TRUE(first->userUnit().HasActiveSpAction(EnumData::spAction{2200028}))
            << "the stage gives this passive to all units";
        // The bar is full at 1, so the first loss on the other side takes it below 1 and ends the
        // reading. The pointer belongs to this battle's display and mustn't be used after the
        // scene is changed further down.
        const auto* const strength = app.Get("ArenaState/Enermy").Get<engine::ProgressBar>();
        EXPECT_EQ(strength->value(), 1);
        ASSERT_TRUE(battle.ReadUntil([&] { return strength->value() < 1; }, 1000));
        app.SavePicture("arena_battle");
        // A player who has left the game meanwhile goes on in the same turn.
        const int turn = runningBattle.currentTurn;
        app.LoadScene("WorldMap");
        ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == "WorldMap" && Util::GetInputState(); }));
        // Enters the start of the game at the step that looks for a saved battle, without a new
        // login. The question that follows is answered with yes and leads back to the map.
        GameFlowController::instance().DoLogic(GameFlow::NodeType::GFCheckSavedGameExist);
        ASSERT_TRUE(TapUntilIn("BattleMap", "2btn/btn_yes"));
        EXPECT_TRUE(app.WaitUntil([&] {
            // The turn may have moved on before the condition is looked at, so a later one is
            // fine. An earlier one isn't: a battle left in turn 3 that comes back in turn 1 would
            // have been started over.
            return runningBattle.isBattleStart && runningBattle.currentTurn >= turn;
        })) << SceneDataPipe::instance().exceptionWhileLoading;
        EXPECT_EQ(TroopMan::instance().GetUnitTotCount(Zorvik::UnitSide::OWN), 5);
        // With one hit point left to each enemy, the battle is soon decided.
        for (const UnitData* const enemy : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY))
            enemy->userUnit().res().Set(EnumData::UnitResType::HP, 1);
        ASSERT_TRUE(battle.ReadUntil([] { return runningBattle.isEndBattle; }, 1000));
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Finish_Arena") != nullptr; }));
        ASSERT_TRUE(SceneDataPipe::instance().isWin());
    }
    // Takes the supplies of the next level, and returns to the hall.
    void TakeSpoils() {
        app.Step(200);
        app.SavePicture("arena_result");
        ASSERT_TRUE(Tap("BottomMenu/BtnSupply"));
        app.Step(60);
        app.SavePicture("arena_next_supply");
        // The map of the won battle is still there, and the next enemies are told of.
        ASSERT_TRUE(Tap("Popup_ArenaSupply/Bottom/BtnStages"));
        app.Step(30);
        app.SavePicture("arena_next_stages");
        ASSERT_TRUE(Tap("Popup_ArenaInfo/TabButtons/Current"));
        app.SavePicture("arena_next_stage");
        EXPECT_TRUE(app.Get("Popup_ArenaInfo/Current/Position/Grid/0/Face").IsActiveSelf());
        ASSERT_TRUE(Tap("Popup_ArenaInfo/Close"));
        // The choice for the second level is made here, on the map of the won battle, before the
        // way back to the hall is taken.
        ASSERT_TRUE(TakeSupplies());
        app.Step(30);
        ASSERT_TRUE(Tap("BottomMenu/BtnClose"));
        ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == "Arena" && Util::GetInputState(); }));
        // The run began at level 1, and one won battle moves it on by one.
        EXPECT_EQ(runs.GetCurrentArenaInfo()->curLevel, 2);
        app.Step(60);
    }
    // A passive that was won in the battle can be put on.
    void PutOnPassive() {
        // The same record is used to the end of this step: the passive is looked up through it
        // after the change, and its srl leads to the unit's row in the list.
        const auto& unit = (*player.userArenaUnits)[runs.GetCurrentUnitGroup()->unitList.front()];
        // The popup is opened directly for place 4, counted from 0, which is the passives[4] that
        // is checked below.
        PopupArenaPassiveEquip::Show(unit, 4);
        app.Step(40);
        const engine::Object* const popup = app.stage().Find("ArenaPassiveEquipPopup");
        ASSERT_TRUE(popup);
        const engine::Object* const won = popup->Find("LeftList/Scroll View/Grid");
        // The last entry of the grid is taken for the new passive. With three entries that is
        // index 2; the grid must hold at least one, or the index would be -1.
        app.Tap(*won->Child(won->childCount() - 1));
        app.Step(40);
        app.SavePicture("arena_passives");
        ASSERT_TRUE(Tap("ArenaPassiveEquipPopup/Tooltip/Contents/Tail/PassiveButtons/BtnChange"));
        EXPECT_TRUE(app.WaitUntil([&] { return !app.stage().Find("ArenaPassiveEquipPopup"); }));
        EXPECT_NE(unit->passives[4], 0u);
        app.Step(30);
        // A passive in use can make way for another.
        ASSERT_TRUE(Tap("PanelArenaLobby/BtnUnits"));
        app.Tap("Popup_ArenaUnitInfo/List/Scroll View/Grid/" + std::to_string(unit->srl) + "/Passive/4");
        app.Step(30);
        app.SavePicture("arena_passive_worn");
        ASSERT_TRUE(Tap("PassiveButtons/BtnChange"));
        // Nothing is chosen this time. Only the way to the exchange is tried, and the passive
        // stays where it is.
        ASSERT_TRUE(Tap("ArenaPassiveEquipPopup/Close"));
        ASSERT_TRUE(Tap("Popup_ArenaUnitInfo/Close"));
    }
    // Buys and promotes in the level's shop, from the hall and back.
    void BuyAndPromote() {
        // The coins are written straight into the server's record of the run, so that the purchase
        // doesn't depend on what the battle has paid. The client's own number is read later, once
        // the shop is open.
        app.server().Visit([&](World& world) {
            ServerRecords& known = world.Of(player.info->uid)["userArenas"];
            known.Change(known.begin()->first)["coin"] = 100;
        });
        ASSERT_TRUE(Tap("PanelArenaLobby/BtnShop"));
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Popup_ArenaShop") != nullptr; }));
        app.Step(40);
        app.SavePicture("arena_shop");
        const auto& stock = *player.userArenaShopItems;
        // An empty comparison stands for less-than, and the lambda picks the cost that is
        // compared. Among equal costs the first item wins. The result is dereferenced at once, so
        // the stock must not be empty.
        const auto cheapest =
            *std::ranges::min_element(stock, {}, [](const auto& item) { return item->cost; });
        // Taken before the purchase. With 100 coins and an item for 30, the record has to show 70
        // afterwards.
        const int coins = runs.GetCurrentArenaInfo()->coin;
        ASSERT_TRUE(Tap("Popup_ArenaShop/List/Scroll View/Grid/" + std::to_string(cheapest->index)));
        ASSERT_TRUE(Tap("Popup_ArenaShop/Detail/BtnPurchase"));
        ASSERT_TRUE(Tap("2btn/btn_yes"));
        EXPECT_TRUE(app.WaitUntil([&] { return cheapest->purchased; }));
        EXPECT_EQ(runs.GetCurrentArenaInfo()->coin, coins - cheapest->cost);
        app.Step(60);
        app.SavePicture("arena_bought");
        // It depends on what was cheapest whether a hero or an item is announced. Both notices are
        // looked for, and the one that doesn't appear is passed over.
        for (const char* const news : {"Fx_UnitGet/BtnConfirm", "Popup_GetItemSimple/Confirm"})
            if (app.stage().Find(news)) ASSERT_TRUE(Tap(news));
        ASSERT_TRUE(Tap("Popup_ArenaShop/Bottom/BtnUnits"));
        app.Step(40);
        app.SavePicture("arena_units");
        const auto& hero = *player.userArenaUnits->begin();
        // The promotion is checked as a step from 1 to 2, so the hero has to be at 1 to begin
        // with.
        ASSERT_EQ(hero->presetId, 1);
        ASSERT_TRUE(Tap("Popup_ArenaUnitInfo/Bottom/BtnUnitUpgrade"));
        ASSERT_TRUE(Tap("2btn/btn_yes"));
        ASSERT_TRUE(Tap("Fx_UnitGet/BtnConfirm"));
        EXPECT_EQ(hero->presetId, 2);
        // The first passive place is looked up among the player's passives. It counts as the
        // hero's own only if the passive names this hero's unitId as its owner.
        const auto& gained = (*player.userArenaPassives)[hero->passives[0]];
        EXPECT_TRUE(gained && gained->ownerUnit == hero->unitId)
            << "heroes of that grade have a passive of their own";
        app.SavePicture("arena_promoted");
        ASSERT_TRUE(Tap("Popup_ArenaUnitInfo/Bottom/BtnPassives"));
        if (app.stage().Find("ArenaPassiveEquipPopup"))  // some passives are bound to nobody
            ASSERT_TRUE(Tap("ArenaPassiveEquipPopup/Close"));
        ASSERT_TRUE(Tap("Popup_ArenaUnitInfo/Close"));
        ASSERT_TRUE(Tap("Popup_ArenaShop/Close"));
        ASSERT_TRUE(Tap("PanelArenaLobby/BtnStages"));
        app.Step(40);
        app.SavePicture("arena_stage");
        ASSERT_TRUE(Tap("Popup_ArenaInfo/TabButtons/All"));
        app.Step(40);
        app.SavePicture("arena_stages");
        ASSERT_TRUE(Tap("Popup_ArenaInfo/Close"));
    }
    // Ends the run, which pays for what was reached.
    void GiveUp() {
        ASSERT_TRUE(app.WaitUntil([&] {  // giving up asks twice, and a tap can get lost
            // The question comes first in the list, so an open one is answered before the hall's
            // button is tried again. With two questions that makes three taps, one in each round.
            for (const char* const button : {"2btn/btn_yes", "PanelArenaLobby/BtnGiveUp"})
                if (Util::GetInputState() && app.stage().Find(button)) {
                    app.Tap(button);
                    break;
                }
            app.Step(30);
            return app.stage().Find("Popup_ArenaResult") != nullptr;
        }));
        app.Step(40);
        app.SavePicture("arena_reward");
        ASSERT_TRUE(Tap("Popup_ArenaResult/BtnConfirm"));
        // Without a run there is no current info, so null is what is waited for. The stamps are
        // kept with the story and outlast the run.
        EXPECT_TRUE(app.WaitUntil([&] { return !runs.GetCurrentArenaInfo(); }));
        EXPECT_GT((*player.userArenaScenarios)[1]->bestStamp, 0) << "living heroes or few turns bring stamps";
    }
};

// Weights of heroes who are gone still count. Heroes are looked up from the pool's end, bonuses from its
// start.
TEST_F(ArenaTest, TheShopDrawsHeroesByWeightAndNoneTwice) {
    ArenaLevel level{};
    // Least and most are equal, so the counts leave no choice: three goods, two of them heroes,
    // which leaves 3 - 2 = 1 bonus.
    level.shopCountMin = level.shopCountMax = 3;
    level.shopUnitMin = level.shopUnitMax = 2;
    std::vector<int> draws{2, 3, 5, 0, 99, 0, 5};  // two counts, then twice a grade and a hero, and a bonus
    // Hands out the prepared numbers in order and checks each against the range that Make asks
    // for, where the limit itself is excluded: from 3 to 4 only 3 fits. The list must hold as many
    // numbers as Make draws, since the front of an empty one can't be taken.
    const auto draw = [&](int least, int limit) {
        const int next = draws.front();
        draws.erase(draws.begin());
        EXPECT_TRUE(next >= least && next < limit) << next << " of " << least << " to " << limit;
        return next;
    };
    // This hero is handed over as already owned, so index 0 in the same grade has to give the next
    // one, unit[1].
    const int known = Rows<ArenaGetUnit>()[3]->unit[0];
    const auto picks = ArenaShopPicks::Make(level, {known}, draw);
    ASSERT_TRUE(picks);
    ASSERT_EQ(picks->heroes.size(), 2u);
    EXPECT_EQ(picks->heroes[0].presetId, 3) << "a draw of 5 falls into the last grade's 10";
    EXPECT_EQ(picks->heroes[0].unitId, Rows<ArenaGetUnit>()[3]->unit[1]) << "the first hero is known already";
    EXPECT_EQ(picks->heroes[1].presetId, 1);
    ASSERT_EQ(picks->bonuses.size(), 1u);
    EXPECT_EQ(picks->bonuses[0].id, 2) << "the shop's first bonus comes first";
    // Two heroes but only one item can't be filled, so Make returns nothing. The draw is unchecked
    // here on purpose: the level still asks for three goods, and a 1 would be reported as out of
    // range.
    draws = {2, 1};
    EXPECT_FALSE(ArenaShopPicks::Make(level, {}, [&](int, int) {
        const int next = draws.front();
        draws.erase(draws.begin());
        return next;
    })) << "the level has fewer goods than heroes";
}

// A failed ASSERT only leaves the step it stands in. The wrapper ends the whole test then, so that
// later steps don't tap through a screen that was never reached. GiveUp comes last and needs none.
TEST_F(ArenaTest, ARunIsWonLevelByLevelAndPaysInTheEnd) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    ASSERT_NO_FATAL_FAILURE(LineUp());
    ASSERT_NO_FATAL_FAILURE(Arrange());
    ASSERT_NO_FATAL_FAILURE(Fight());
    ASSERT_NO_FATAL_FAILURE(TakeSpoils());
    ASSERT_NO_FATAL_FAILURE(PutOnPassive());
    ASSERT_NO_FATAL_FAILURE(BuyAndPromote());
    GiveUp();
}

struct ArenaTickets : LordAtHome {};
TEST_F(ArenaTickets, CanBeBoughtAnewEachDay) {
    const auto buy = [&](int amount) {
        return Ask("/arena/payGoodsForMission", {{"mission_id", Ids::arenaTicketMission}, {"amount", amount}})
            .errorType();
    };
    // A hundred tickets use up what a day allows, so a single one more is refused.
    EXPECT_EQ(buy(100), "");
    EXPECT_EQ(buy(1), "disabled");
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    // The day passes on the server alone. The player's record of the mission is looked at only
    // after this answer, which can bring the counter back to 0.
    Ask("/arena/getCurrentInfo", {});
    EXPECT_EQ((*mine.commonMissions)[Ids::arenaTicketMission]->value, 0) << "the gate offers tickets again";
    EXPECT_EQ(buy(1), "");
}
