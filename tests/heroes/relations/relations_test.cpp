// Bonds between heroes: bought, worked for, and sealed in a battle or a story.
#include "data/tables/relations.h"
#include "battle/deck/battle_deck.h"
#include "battle/hud/popup_finish.h"
#include "battle/results/finish_relation_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "heroes/lists/hero_list_item.h"
#include "heroes/relations/like_ability_popups.h"
#include "heroes/relations/popup_relation_book.h"
#include "player/goods/user_items.h"
#include "player/missions/user_common_missions.h"
#include "player/units/user_unit_relations.h"
#include "script/show/event_remote_control.h"
#include "script/xml_importer.h"
#include "server/game_server.h"
#include "support/battle_player.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"

namespace {

// The taps wait until input is allowed and then step the app on, so that what they open is there
// for the next look-up. A failed ASSERT_TRUE in a helper leaves only that helper; the test body
// goes on.
struct Relations : EnteredWorldMap {
    void Tap(const std::string& path) {
        ASSERT_TRUE(app.WaitUntil([&] { return Util::GetInputState() && app.stage().Find(path); })) << path;
        app.Tap(path);
        app.Step(12);
    }
    void Picture(const char* name) {
        app.Step(12);
        app.SavePicture(name);
    }
    // Takes the results of OfRow and OfStep, which are null when the part is not found. They are
    // looked up before this method waits, so the row or step must be on the stage already.
    void Tap(const engine::Object* object) {
        ASSERT_TRUE(object);
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(*object);
        app.Step(12);
    }
    // Rows count from zero: the tests buy relation 1 in row 0 and relation 2 in row 1.
    const engine::Object* OfRow(std::size_t number, const char* part) {
        return app.stage().FindComponents<RelationBookListItem>().at(number)->object().Find(part);
    }
    // The number is the place among the children of Condition, not the id of a mission.
    const engine::Object* OfStep(int number, const char* part) {
        return app.Get("Popup_RelationDetail/Condition").Child(number)->Find(part);
    }
    // Gives null while no book is on the stage, so it can serve as a condition in WaitUntil.
    const PopupRelationBook* FindBook() { return app.stage().FindComponent<PopupRelationBook>(); }
    const UserUnitRelations& Mine() { return *player.unitRelations; }
};

}  // namespace

// Takes relation 1 through its states in order: purchased, being done, ready to complete,
// completed. Each change is awaited or checked in the player's own data, not on the screen.
TEST_F(Relations, AreBoughtAndSealed) {
    Enter("lord");
    PopupRelationBook::Show();
    Picture("relation_book");
    Tap(OfRow(0, "Info/Btn_RelationPay"));
    Picture("relation_buy");
    Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return Mine().IsPurchased(1); }));
    Picture("relation_bought");
    Tap(OfRow(0, "BtnDetail"));
    Picture("relation_detail");
    EXPECT_TRUE(Mine().IsDoing(1));
    Tap(OfStep(2, "BtnGive"));
    // One tap on minus leaves 999 to give, and the mission's value has to become just that.
    Tap("Common_popup_btn2/Bg/Slider/BtnControl/Btn_minus");
    Picture("relation_give");
    Tap("Common_popup_btn2/Bg/2btn/btn_purchase");
    const auto& given = (*player.commonMissions)[4960002];
    ASSERT_TRUE(app.WaitUntil([&] { return given->value == 999; }));

    // Fills both missions in the server's world instead of playing for them. The client's own data
    // is not touched here, so the test has to wait until IsCompleteAble sees the new values.
    app.server().Visit([&](World& world) {
        ServerRecords& missions = world.Of(player.info->uid)["commonMissions"];
        missions.Change(4960001)["record_value"] = 5;
        missions.Change(4960002)["record_value"] = 1000;
    });
    UserUnitRelations::SetFavorite(1, true);
    ASSERT_TRUE(app.WaitUntil([&] { return Mine().IsCompleteAble(1); }));
    Picture("relation_ready");
    BattleDeck::instance()->ShowUnitManage();  // the book can be opened from the list of heroes, too
    // Seven is a marker: it is compared again once the popup of the bond's battle has opened.
    TheBattle().battlemapID = 7;
    Tap("Popup_RelationDetail/BtnGoScenario");
    Picture("relation_battle");
    EXPECT_EQ(TheBattle().battlemapID, 7) << "a look at the bond's battle changes the one that is prepared";
    // The deck was last shown for managing units, so this button also has to switch its type to
    // BattleDeck.
    Tap("Popup_RelationBattle/BtnDeck");
    EXPECT_EQ(BattleDeck::instance()->type(), BattleDeck::Type::BattleDeck);
    Picture("relation_deck");
    Tap("Battle_Deck/BtnGoBattle");
    BattlePlayer battle(app);
    // The condition acts as well: on each poll it answers the question if one is open. The wait
    // ends when the battle map is active and its loading is over, whether a question came or not.
    ASSERT_TRUE(app.WaitUntil([&] {
        // The question is about the price.
        if (Util::GetInputState() && app.stage().Find("2btn/btn_yes")) app.Tap("2btn/btn_yes");
        return app.activeScene() == "BattleMap" && !ZorvikLoadIndicator::instance().isLoading();
    }));
    ASSERT_TRUE(battle.ReadUntil(battle.IsTurn, 200));
    // The battle has to have its number, which is zero until then, before the finish panel ends
    // it.
    ASSERT_TRUE(app.WaitUntil([] { return SceneDataPipe::instance().battleSrl != 0; }));
    Picture("relation_fight");
    EXPECT_FALSE(Mine().IsCompleted(1));
    // Wins the battle at once by showing the finish panel. The check just before proves that the
    // bond was not sealed by merely entering the battle.
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(true);
    ASSERT_TRUE(app.WaitUntil([&] { return Mine().IsCompleted(1); }));
    app.Step(150);
    Picture("relation_sealed");
    Tap("Popup_RelationResult/BtnClose");
    ASSERT_TRUE(app.WaitUntil([&] { return app.activeScene() == "WorldMap" && FindBook(); }))
        << "the way back ends in the book";
    Picture("relation_completed");
}

// Relation 2 needs no mission filled by hand: it is ready to complete once it has been bought. A
// story seals it here, where the first test needs a battle.
TEST_F(Relations, CanBeSealedByAStory) {
    Enter("lord");
    PopupRelationBook::Show(2);
    app.Step(12);
    Tap(OfRow(1, "Info/Btn_RelationPay"));
    Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return Mine().IsCompleteAble(2); }));
    Tap(OfRow(1, "BtnDetail"));
    Tap("Popup_RelationDetail/BtnGoScenario");
    Picture("relation_story");
    Tap("Popup_RelationEvent/BtnGoScenario");
    // The scene's name alone is not enough, because the load indicator may still be running when
    // the scene is already active.
    ASSERT_TRUE(app.WaitUntil(
        [&] { return app.activeScene() == "ScenarioMap" && !ZorvikLoadIndicator::instance().isLoading(); }));
    // There is no fight here; the player of battles just reads the story on until the result popup
    // appears.
    BattlePlayer reader(app);
    ASSERT_TRUE(reader.ReadUntil([&] { return app.stage().Find("Popup_RelationResult") != nullptr; }));
    ASSERT_TRUE(app.WaitUntil([&] { return Mine().IsCompleted(2); }));
    Picture("relation_story_end");
    EXPECT_FALSE(app.stage().FindComponent<EventRemoteControl>()) << "there is nothing to skip";
    Tap("Popup_RelationResult/BtnClose");
    EXPECT_TRUE(app.WaitUntil([&] { return app.activeScene() == "WorldMap" && FindBook(); }));
}

TEST_F(Relations, LikingsMoveTheirGauge) {
    Enter();
    const auto isShown = [&] { return app.stage().Find("Popup_Likeability") != nullptr; };
    // A script with a single command 336, nested in an outer command, brings up the popup without
    // any story around it.
    EventScenario::instance().main.scenes = XmlImporter::Read(
        "<Event><Cmd ID=\"1\"><Cmd ID=\"336\"><SaveFlagId>3021</SaveFlagId>"
        "<Dialog>이 배, 아직도 물이 새네.</Dialog></Cmd></Cmd></Event>");
    EventScenario::instance().Run();
    // The popup is looked for first, so Get is not called before there is something to get.
    // HasMoved then makes sure that the picture shows the gauge after its change.
    ASSERT_TRUE(app.WaitUntil(
        [&] { return isShown() && app.Get("Popup_Likeability").Get<PopupLikeAbility>()->HasMoved(); }));
    app.SavePicture("liking");
    EXPECT_TRUE(runningScript.isRunningMain) << "the script waits until the player has closed the popup";
    app.Get("Popup_Likeability").Get<PopupLikeAbility>()->ClosePanel();
    ASSERT_TRUE(app.StepUntil([] { return !runningScript.isRunningMain; }));

    // The callback writes to this local, so the test has to see the popup closed before it leaves
    // this scope.
    bool isClosed = false;
    PanelPopupLikeAbilityState::Show(4110021, [&] { isClosed = true; });
    Picture("likings");
    app.PressKey(engine::Key::Escape);
    EXPECT_TRUE(app.WaitUntil([&] { return isClosed; }));
}
