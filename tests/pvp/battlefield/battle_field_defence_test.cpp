// A battle field is taken from its holder, and defended from then on: from the world map, through scouting
// and the battle, and back.
#include "pvp/battlefield/battle_field_defence_controller.h"

#include "battle/hud/popup_finish.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "heroes/lists/hero_list_item.h"
#include "modes/played_mode.h"
#include "player/missions/user_save_flags.h"
#include "server/game_server.h"
#include "support/logged_in_player.h"
#include "ui/ui_components.h"
#include "world/map/world_map_control_flow.h"
#include "world/recon/recon_controller.h"

using Zorvik::UnitSide;

// Holds the ways that the tests share: scouting a field from the map, attacking it, and tapping
// buttons and tiles in the defence screen. Scout and Attack chain their taps, so the first that
// fails ends the chain, and the test learns of it by a false result.
struct BattleFieldDefence : PlayedMode {
    const std::string setting = "Battlefield_DefenseSetting/";
    const int fieldId = 5500006;

    bool WaitForScene(const std::string& name) {
        return app.WaitUntil([&] {
            return app.activeScene() == name && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        });
    }
    // Looked up at each call and not kept, because the tests leave the scouting scene and come
    // back to it. It may be called only while such a controller exists, as the pointer isn't
    // checked.
    BattleFieldDefenceController& defence() { return *BattleFieldDefenceController::currentController(); }
    // Taps a button that asks the server nothing, so there is no need to wait.
    void Touch(const std::string& path) {
        app.Tap(setting + path);
        app.Step(3);
    }
    // The tile is tapped where the main camera shows it, from grid to world to screen, so it has
    // to be in view.
    void TapTile(IntVector2 gridPos) {
        app.Tap(engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(gridPos)));
        app.Step(15);
    }
    // Scouts the battle field from its marker on the world map. `preference` is the button that answers the
    // question.
    bool Scout(const std::string& preference) {
        Map()->ClickBattleField(Marker(fieldId), fieldId, true);
        app.Step(60);
        return Tap("Tooltip_AreaInfo/BottomBtn/BtnBattleFieldRecon") && Tap(preference) &&
               WaitForScene("Recon");
    }
    // The attack has begun when the player is in command and no script runs any more. Orders given
    // before that would fall into the opening scenes.
    bool Attack() {
        return Tap("Recon/BattleArrange_Attack/BtnAttack") && March() &&
               app.WaitUntil([] { return runningBattle.isUserMode() && !runningScript.isRunning; });
    }
    // Gives the first free place of the group in the order of the list, so the answer changes once
    // that place is taken. When none is free, an empty DefencePlace comes back.
    DefencePlace FreePlace(int group) {
        for (const DefencePlace& place : defence().places())
            if (place.group == group && defence().IsFree(place)) return place;
        return {};
    }
};

TEST_F(BattleFieldDefence, AFieldIsTakenAndItsDefendersAreArranged) {
    Enter("lord");
    ASSERT_TRUE(Scout("3btn/btn_3"));
    app.SavePicture("battle_field_recon");
    ASSERT_TRUE(Attack());
    app.Step(60);
    EXPECT_NE(SceneDataPipe::instance().battleSrl, 0U) << "the server knows of the battle";
    EXPECT_GE(TroopMan::instance().GetAvailableUnitCnt(UnitSide::ENEMY), 5) << "the field's defenders appear";

    // Holding out at the mine for a round brings the occupation a step further.
    const auto occupation = [&] { return player.saveflags->GetSaveFlagValue(3201); };
    EXPECT_EQ(occupation(), 0);
    TroopMan::instance().GetUnitsBySide(UnitSide::OWN).front()->SetGridPos({7, 2});
    ASSERT_TRUE(Tap("BtnEndTurn"));
    // The question doesn't have to appear, so it is answered only if it is there, and its absence
    // is no failure.
    if (app.stage().Find("4btn/btn_4")) app.Tap("4btn/btn_4");
    ASSERT_TRUE(BattlePlayer(app).ReadUntil([&] { return occupation() == 1; }, 400));
    app.Step(120);
    app.SavePicture("battle_field_battle");

    // The finish panel is shown directly as a victory, which spares the test the rest of the
    // battle. The battle's number, which wasn't 0 before, goes back to 0 when the result has been
    // dealt with.
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    ASSERT_TRUE(app.WaitUntil([] { return SceneDataPipe::instance().battleSrl == 0; }));
    app.Step(150);
    app.SavePicture("battle_field_won");
    ASSERT_TRUE((*player.battleFields)[fieldId]) << "the field is the player's";
    ASSERT_TRUE(TapUntilIn("Recon", "BottomMenu/BtnBattleFieldDefense"));
    ASSERT_TRUE(WaitForScene("Recon"));
    app.Step(30);
    app.SavePicture("battle_field_defence");
    const std::size_t before = defence().pickedUnitIds().size();
    EXPECT_GE(before, 5U) << "free heroes stand there already";
    EXPECT_EQ(TroopMan::instance().GetAvailableUnitCnt(UnitSide::OWN), static_cast<int>(before));

    // One defender is called off.
    const int first = defence().pickedUnitIds()[0];
    const auto stood = TroopMan::instance().GetUnitID2Unit(first, "", UnitSide::OWN)->gridPos();
    TapTile(stood);
    app.SavePicture("battle_field_defender");
    Touch("UnitSelect/BtnPullout");
    EXPECT_FALSE(defence().IsPicked(first));

    // All defenders are called off. Then one is chosen from the list, tried and confirmed; giving up a move
    // leaves the defender there.
    Touch("Board/BtnDefense");
    Touch("UnitList/BtnAutoAssignCancel");
    EXPECT_EQ(TroopMan::instance().GetAvailableUnitCnt(UnitSide::OWN), 0);
    const HeroListItem* const card = app.Get(setting + "UnitList").GetAllInChildren<HeroListItem>().front();
    // Only the id is kept for later. The card belongs to a list that gives way to the map while
    // the defender is placed.
    const int chosen = card->userUnit()->id;
    app.Tap(card->object());
    app.Step(30);
    app.SavePicture("battle_field_list");
    Touch("UnitList/BtnDefense");
    app.SavePicture("battle_field_placing");
    // Kept for the whole move: the defender is put here, picked up again from here, and has to
    // stand here after the move was given up. Asking FreePlace again could name another tile.
    const IntVector2 place = FreePlace(0).gridPos;
    TapTile(place);
    app.SavePicture("battle_field_placed");
    EXPECT_FALSE(defence().IsPicked(chosen)) << "the player hasn't agreed yet";
    Touch("UnitSelect/BtnConfirm");
    EXPECT_TRUE(defence().IsPicked(chosen));
    TapTile(place);
    Touch("UnitSelect/BtnMove");
    TapTile(FreePlace(0).gridPos + IntVector2(1, 0));
    Touch("UnitSelect/BtnCancel");
    const auto* const unit = TroopMan::instance().GetUnitID2Unit(chosen, "", UnitSide::OWN);
    EXPECT_EQ(unit->gridPos(), place);
    EXPECT_TRUE(unit->isActive());

    // One defender isn't enough.
    ASSERT_TRUE(Tap(setting + "Board/BtnConfirm"));
    ASSERT_TRUE(Tap("1btn/btn"));
    Touch("Board/BtnDefense");
    Touch("UnitList/BtnAutoAssign");
    app.SavePicture("battle_field_filled");
    EXPECT_EQ(defence().pickedUnitIds().size(), 10U);
    ASSERT_TRUE(Tap(setting + "Board/BtnConfirm"));
    app.Step(20);
    // The defence counts as changed until it matches what is stored, so the flag falling back to
    // false shows that the answer has arrived.
    ASSERT_TRUE(AnswerUntil([&] { return !defence().IsChangeDefenseDeck(); }))
        << "the server has stored the defence";
    ASSERT_TRUE(Tap("1btn/btn"));
    ASSERT_TRUE(TapUntilIn("WorldMap", setting + "Board/BtnWorldMap"));
    EXPECT_TRUE(player.battleFieldDefenseGroups->IsDefenseGroup(chosen, 0));
    ASSERT_TRUE(WaitForScene("WorldMap"));

    // The world map knows who holds the battle field, and leads back to the defence as it was kept.
    ASSERT_TRUE(app.WaitUntil(
        [] { return Map() && Map()->worldMapStep() == WorldMapController::WorldMapStep::StandBy; }));
    Map()->ClickBattleField(Marker(fieldId), fieldId, true);
    app.Step(60);
    app.SavePicture("battle_field_map");
    ASSERT_TRUE(Tap("Tooltip_AreaInfo/BottomBtn/BtnBattleFieldDefense"));
    ASSERT_TRUE(WaitForScene("Recon"));
    EXPECT_TRUE(defence().IsPicked(chosen));
    EXPECT_EQ(defence().pickedUnitIds().size(), 10U);
    const std::string list = setting + "UnitList/", stored = "PopupQuickBattleDeck/1/Assign";
    ASSERT_TRUE(Tap(setting + "Board/BtnDefense") && Tap(list + "BtnQuickDefense") && Tap("3btn/btn_2"));
    app.SavePicture("battle_field_stored");
    ASSERT_TRUE(Tap(stored));
    // The defence was put into the first slot just before. Now it is emptied and taken out of the
    // same slot, so the ten defenders can only come from there. As they equal what the server
    // keeps, the defence doesn't count as changed afterwards.
    ASSERT_TRUE(Tap(list + "BtnAutoAssignCancel") && Tap(list + "BtnQuickDefense") && Tap("3btn/btn_3") &&
                Tap(stored));
    EXPECT_TRUE(app.WaitUntil([&] { return defence().pickedUnitIds().size() == 10; }))
        << "the defence is as it was stored";
    EXPECT_FALSE(defence().IsChangeDefenseDeck());
    ASSERT_TRUE(Tap(list + "Back"));
    ASSERT_TRUE(Tap(setting + "Board/BtnUnitform"));
    ASSERT_TRUE(Tap("UnitForm/DeckSetManage/List/Scroll View/Grid/Deck1/BtnArrange"));
    // The ten heroes stay, and the formation adds four soldiers: 10 + 4 = 14.
    EXPECT_TRUE(app.WaitUntil([&] { return TroopMan::instance().GetAvailableUnitCnt(UnitSide::OWN) == 14; }))
        << "four soldiers before the mine";
    app.Step(30);
    app.SavePicture("battle_field_soldiers");

    // When the battle field's time ends, it pays, and the defenders are free.
    ASSERT_TRUE(Tap("UnitForm/Close"));
    app.SavePicture("battle_field_garrison");
    ASSERT_TRUE(TapUntilIn("WorldMap", setting + "Board/BtnWorldMap"));
    // Nine hours pass on the server alone. The player's record still holds the field until the map
    // shows its battle fields again, so the test waits for the entry to vanish.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromHours(9)); });
    Map()->ShowBattleField();
    EXPECT_TRUE(app.WaitUntil([&] { return !(*player.battleFields)[fieldId]; }));
    EXPECT_FALSE(player.battleFieldDefenseGroups->IsDefenseGroup(chosen, 0));
}

// The attack is ended as a defeat through the finish panel, without a fight. Afterwards the player
// neither holds the field nor is listed as attacking it.
TEST_F(BattleFieldDefence, AfterALostAttackTheFieldIsClosedForTheDay) {
    Enter("lord");
    ASSERT_TRUE(Scout("3btn/btn_2"));
    ASSERT_TRUE(Attack());
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(false);
    ASSERT_TRUE(TapUntilIn("WorldMap", "BottomMenu/BtnClose"));
    EXPECT_FALSE((*player.battleFields)[fieldId]);
    EXPECT_FALSE(player.battleFieldAttackGroups->IsAttackField(fieldId));
}

TEST(BattleFieldDefenders, AskWhenATreasureHasGoneFromOneToAnother) {
    LoggedInPlayer player;
    // The two records contradict each other: the stored defence has treasure 13 with hero 1100001,
    // while among the units it is worn by hero 1100004. This is the exchange that the defence has
    // to notice.
    player.Take(R"({"user":{"user_id":7},"items":{"upserted":[{"srl":13,"item_id":3020001}]},
        "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001},
                             {"srl":2,"user_id":7,"unit_id":1100004,"weapon_tr":13}]},
        "battleFields":{"upserted":[{"pd_id":5500006}]},"battleFieldDefenseGroups":{"upserted":[{"srl":1,
            "field_id":5500006,"area_id":0,"units":"[{\"u\":1100001,\"w\":13},{\"p\":1,\"u\":1100004}]"}]}})");
    // The controller is given no field of its own, so the shared flow object must name it before
    // the controller is made and picks the stored defenders.
    WorldMapControlFlow::instance().controlBattleFieldId = 5500006;
    BattleFieldDefenceController defence;
    defence.PickInitialUnits();
    EXPECT_FALSE(defence.GetChangeEquippedItemDefenseUnit(false).IsEmpty());
}
