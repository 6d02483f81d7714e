// Tests of the deck, as a player uses it before the first battle of the story.
#include "battle/deck/battle_deck.h"

#include <gmock/gmock.h>

#include "battle/deck/battle_deck_left_box.h"
#include "battle/deck/battle_deck_right_box.h"
#include "battle/units/troop_man.h"
#include "core/back_button.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/tutorial_util.h"
#include "engine/widgets/label.h"
#include "heroes/lists/hero_list_item.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/logged_in_player.h"
#include "ui/construction.h"

using EnumData::BattleMode;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Sets up a player with 24 heroes and a deck that isn't shown yet. Tests adjust the battle first,
// for example with heroes who must go or are banned, and then call Open. GoogleTest builds a new
// Deck for each test, but battle refers to a singleton, so what a test changes there lasts unless
// it is reset.
struct Deck : testing::Test {
    Deck() {
        std::string units;
        // Serials run from 1 and unit ids from 1100001 in step, so hero 1100006 has serial 6.
        // Experience falls from 16800 to 700 along the list, which gives sorting by level a known
        // order, and 1100004 is the one favourite.
        for (int i = 0; i < 24; ++i)
            units += Format(
                R"({0}{"srl":{1},"user_id":7,"unit_id":{2},"exp":{3},"energy":100,"is_favorite":"{4}"})",
                i == 0 ? "" : ",", i + 1, 1100001 + i, (24 - i) * 700, i == 3 ? "Y" : "N");
        player.Take(R"({"user":{"user_id":7,"king_unit":1100001,"food":50000,"silver":5000},
                        "saveFlags":{"upserted":[{"flag_id":3014,"save_value":2}]},
                        "units":{"upserted":[)" +
                    units + "]}}");
        player.app.MakeUIRoot();
        Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/TopGoodsInfo"));
        deck = Util::InstantiateOnUIRoot<BattleDeck>(PrefabsLib::GetPrefab("Prefabs/Battle/BattleDeck"));
        battle.SetBattleMode(BattleMode::Scenario);
        battle.scenarioId = 4110001;
        // The pipe may still hold picks of an earlier test, so it is cleared before the script of
        // the battle is read into it.
        battle.ClearInfo(false);
        EventScenario::ExtractSpawInfo(deck->ScriptOf(4000001), 0);
    }
    void Open() {
        deck->ShowPanel();
        player.app.Step(20);
    }
    engine::Object& Part(std::string_view path) { return *deck->object().Find(path); }
    std::string Text(std::string_view path) { return Part(path).Get<engine::Label>()->text(); }
    std::vector<int> Picked() {
        std::vector<int> unitIds;
        for (const auto& [place, pick] : battle.pickedUnitSrls) unitIds.push_back(pick.unitID);
        return unitIds;
    }
    // Waits for the popup, as it may take a while to appear, and gives it some steps before and
    // after the tap. A failed ASSERT leaves only this helper, and the test itself goes on.
    void Answer(const std::string& popup) {
        const std::string yes = "UI Root/" + popup + "/Bg/2btn/btn_yes";
        ASSERT_TRUE(player.app.StepUntil([&] { return player.app.stage().Find(yes); }));
        player.app.Step(20);
        player.app.Tap(yes);
        player.app.Step(20);
    }
    // Places count from 0 in the order of the cards. A place beyond the last card throws instead
    // of reading past the end.
    int Listed(int place) {
        const auto cards = deck->object().GetAllInChildren<HeroListItem>();
        return cards.at(static_cast<std::size_t>(place))->userUnit()->id;
    }
    // Looks only among the cards that exist at the moment and skips those without a hero. Tests
    // ask again for each tap rather than keep the reference, as the list may have changed in
    // between.
    HeroListItem& Card(int unitId) {
        for (auto* const card : deck->object().GetAllInChildren<HeroListItem>())
            if (card->userUnit() && card->userUnit()->id == unitId) return *card;
        throw std::runtime_error("not in sight");
    }
    LoggedInPlayer player;
    BattleDeck* deck;
    SceneDataPipe& battle = SceneDataPipe::instance();
};

}  // namespace

TEST_F(Deck, ListsHeroesAndTakesThemIn) {
    battle.AddPickUnitByScenarioEvent(1100008);
    battle.bannedByScenarioEventUnits.push_back(1100009);
    Open();
    player.app.SavePicture("deck_open");
    // The hero who has to go is counted from the start, before anything is tapped.
    EXPECT_EQ(Text("LeftBox/UnitNum/Label"), "1/5");
    EXPECT_EQ(deck->battleDeckRightBox()->userUnit()->id, 1100008) << "heroes who have to go stand first";

    player.app.Tap(Card(1100001).object());
    player.app.Tap(Card(1100006).object());
    player.app.Step(30);
    player.app.SavePicture("deck_picked");
    EXPECT_THAT(Picked(), ElementsAre(1100008, 1100001, 1100006));
    // A second tap takes a hero out again. The two taps that follow must change nothing: 1100008
    // has to stay and 1100009 may not come.
    player.app.Tap(Card(1100006).object());
    for (const int who : {1100008, 1100009}) {
        player.app.Tap(Card(who).object());
        player.app.Step(120);  // the refusal fades
    }
    EXPECT_THAT(Picked(), ElementsAre(1100008, 1100001));

    player.app.Tap(Part("BottomButtons/BtnAutoAssign"));
    EXPECT_EQ(Text("LeftBox/UnitNum/Label"), "5/5");
    // Cancelling clears the automatic picks and those made by hand, but not the hero who has to
    // go.
    player.app.Tap(Part("BottomButtons/BtnAutoAssignCancel"));
    EXPECT_THAT(Picked(), ElementsAre(1100008));
}

// The classic mode asks for heroes of less than 60 COST, and for no archers.
TEST_F(Deck, ShowsAndKeepsTheMissionsAboutWhoIsSent) {
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Classic;
    const auto isKept = [&](int line) {
        return Part("LeftBox/Missions/MissionInfo" + std::to_string(line) + "/State/check_success")
            .IsActive();
    };
    Open();
    // One archer alone stays below the COST limit but breaks the other mission, so the two marks
    // are seen to change independently.
    player.app.Tap(Card(1100006).object());
    EXPECT_TRUE(isKept(2));
    EXPECT_FALSE(isKept(1)) << "she is an archer";
    player.app.Tap(Part("BottomButtons/BtnAutoAssignCancel"));
    // The automatic choice has to keep both missions. How many heroes fit under the limit isn't
    // fixed here, only that there are more than two.
    player.app.Tap(Part("BottomButtons/BtnAutoAssign"));
    player.app.Step(30);
    player.app.SavePicture("deck_missions");
    EXPECT_TRUE(isKept(1) && isKept(2));
    EXPECT_THAT(Picked(), testing::Not(Contains(1100006)));
    EXPECT_GT(Picked().size(), 2);

    // With the classic mode already won at grade 3, the missions no longer hold the automatic
    // choice back, and it fills every place.
    player.Take(R"({"scenarios":{"upserted":[{"scenario_id":4110001,"victorygrade_c":3}]}})");
    player.app.Tap(Part("BottomButtons/BtnAutoAssignCancel"));
    player.app.Tap(Part("BottomButtons/BtnAutoAssign"));
    EXPECT_EQ(std::ssize(Picked()), battle.GetMaxUnit()) << "no seal is left to win";
    // The mode lives in the singleton, so it is put back for the tests that follow.
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
}

// Only the heroes that were picked go from the story into its battle.
TEST_F(Deck, SendsExactlyThosePickedIntoBattle) {
    // The story is replaced by a script that only leads to battle 4000001, the same one whose
    // script the fixture has read, so no scenes have to be played through.
    EventScenario::instance().main.scenes = XmlImporter::Read(
        R"(<Event><Cmd ID="1"><Cmd ID="702"><Cmd ID="209"><ScenarioID>4000001</ScenarioID></Cmd></Cmd></Cmd></Event>)");
    Open();
    player.app.Tap(Card(1100001).object());
    player.app.Tap(Card(1100006).object());
    player.app.Tap(Part("BtnGoBattle"));
    Answer("Common_popup_btn2");  // asked since three places stay empty
    player.app.SavePicture("deck_pay");
    // The second popup, about the cost, has the same name as the first. The steps that Answer
    // takes after its tap give the first one time to go, or its button could be found again.
    Answer("Common_popup_btn2");
    ASSERT_TRUE(player.app.WaitUntil([&] { return player.app.activeScene() == "BattleMap"; }));
    // The server is told serials, not unit ids: heroes 1100001 and 1100006 go out as 1 and 6.
    EXPECT_THAT(player.heard, Contains(AllOf(HasSubstr("/battle/payGoBattleCost"), HasSubstr("[1,6]"))));
    // The units are placed some time after the scene has changed, so the test waits for the four
    // enemies before it reads its own side.
    ASSERT_TRUE(player.app.StepUntil(
        [] { return TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY).size() == 4; }, 500));
    std::vector<int> own;
    for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN))
        own.push_back(unit->unitId());
    EXPECT_THAT(own, ElementsAre(1100001, 1100006));
}

TEST_F(Deck, IsSortedAndNarrowed) {
    // Without this manager on the stage nothing would pass the Escape key on to the open list.
    player.app.stage().Create("BackButtonManager")->Add<BackButtonManager>();
    Open();
    // Place 0 belongs to the favourite however the list is sorted, so the effect of sorting shows
    // from place 1 on.
    const auto first = [&] { return Listed(1); };  // the first hero after the favourite
    player.app.Tap(Part("LeftBox/Sort"));
    player.app.Step(5);
    player.app.SavePicture("deck_sorting");
    // Remembered before the order is turned round; the comparison below needs just a different
    // hero in this place.
    const int strongest = first();
    // Sorting by level once more turns the order round.
    player.app.Tap(*Part("LeftBox/HeroDeckListSort/List/Scroll View/Grid").Child(0));
    player.app.Step(5);
    EXPECT_NE(first(), strongest);
    // Choosing an entry also closes the list, without a further tap.
    EXPECT_FALSE(Part("LeftBox/HeroDeckListSort").IsActive());
    player.app.Tap(Part("LeftBox/Sort"));
    player.app.Step(5);
    player.app.PressKey(engine::Key::Escape);
    player.app.Step(5);
    EXPECT_FALSE(Part("LeftBox/HeroDeckListSort").IsActive()) << "the back key closes the list first";
    // One press closes one layer only, so the deck behind the list has to stay open.
    EXPECT_TRUE(deck->object().IsActive());

    player.app.Tap(Part("LeftBox/Filter"));
    player.app.Step(20);
    player.app.SavePicture("deck_filter");
    // The popup is confirmed without touching any of its settings, and that alone makes the label
    // say that a filter is in use.
    player.app.Tap("UI Root/PopupHeroListFilter/Confirm");
    player.app.Step(20);
    EXPECT_EQ(Text("LeftBox/Filter/Label"), "필터 적용중");
}
