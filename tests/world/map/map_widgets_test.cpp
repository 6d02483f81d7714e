/*
 * Runs map widgets against a player whose data is written by hand: a caption that hides itself, a
 * harvest countdown and the tactic map popup. The fixture loads the English texts, fills the
 * player's towns and makes a UI root. The tests then add a component or show the popup, step the
 * app and read the labels that result.
 */
#include "world/map/map_widgets.h"

#include <gtest/gtest.h>

#include "core/texts/localization.h"
#include "engine/widgets/label.h"
#include "player/land/user_towns.h"
#include "support/known_player.h"
#include "world/map/harvest_widgets.h"
#include "world/map/tactic_map.h"
#include "world/map/world_map_control_flow.h"

using engine::Object;

namespace {

struct MapWidgetsTest : testing::Test {
    MapWidgetsTest() {
        Localization::Clear();  // forgets what another test has read
        Localization::SetLanguage(EnumData::Locale::EN_US);
        Localization::Load();
        // Two of the three towns belong to user 7 and one to owner 0, so the tactic map counts 2
        // of 20 towns, which is 10%.
        player.Take(R"({"user":{"user_id":7,"food":99999999,"silver":0},"towns":{"upserted":[
            {"user_id":7,"town_id":4500001,"owner":7,"is_capital":"Y"},{"user_id":7,"town_id":4500002,"owner":7},
            {"user_id":7,"town_id":4500003,"owner":0}]}})");
    }
    std::string Text(const Object& object) { return object.Get<engine::Label>()->text(); }
    UILabelLocalized* MakeLabel(const char* name, Object* parent) {
        return player.app.stage().Create(name, parent)->Add<UILabelLocalized>();
    }
    KnownPlayer player;
    // Initialised from player, so it has to be declared after it.
    Object& root = player.app.MakeUIRoot();
};

}  // namespace

TEST_F(MapWidgetsTest, ACaptionClosesByItself) {
    Object* const caption = player.app.stage().Create("", &root);
    const UILabelLocalized* const label = MakeLabel("Label", caption);
    auto* const place = caption->Add<PlaceInformation>();
    player.app.Step(2);
    EXPECT_FALSE(caption->IsActive());
    place->ShowDescription("단하성");
    EXPECT_EQ(label->key(), "단하성");
    // The caption is still open after 95 steps and closed after 95 + 40 = 135, so its time runs
    // out in between.
    player.app.Step(95);
    EXPECT_TRUE(caption->IsActive());
    player.app.Step(40);
    EXPECT_FALSE(caption->IsActive());
}

TEST_F(MapWidgetsTest, SecondsUntilTheNextHarvestRunDown) {
    KnownPlayer::SetTime("2026-03-01 12:00:15");
    player.Take(R"({"towns":{"upserted":[{"town_id":4500001,"food_harvest_date":"2026-03-01 12:00:00",
        "silver_harvest_date":"2026-03-01 12:00:10"}]}})");
    WorldMapControlFlow::instance().controlTownId = 4500001;
    UILabelLocalized* const label = MakeLabel("Remaining", &root);
    label->object().Add<HarvestRemainTimeEffect>();
    player.app.Step(5);
    // Fits one minute from the older harvest: from 12:00:15 to 12:01:00 are 45 seconds, while the
    // silver harvest at 12:00:10 would leave 55.
    EXPECT_EQ(Text(label->object()), "44s");
    // These are more steps than the 44 seconds left: the label keeps "1s" and the component is
    // gone from its object.
    player.app.Step(46, 1);
    EXPECT_EQ(Text(label->object()), "1s");
    EXPECT_FALSE(label->object().Get<HarvestRemainTimeEffect>());
}

TEST_F(MapWidgetsTest, TheOverviewTellsHowMuchIsThePlayers) {
    PopupWorldTacticMap::Show();
    player.app.Step(30);
    player.app.SavePicture("world_tactic_map");
    EXPECT_EQ(Text(player.app.Get("WorldTacticMap/Rate")), "10%");
    EXPECT_EQ(Text(player.app.Get("WorldTacticMap/Count")), "2/20 towns");
    player.app.Tap("WorldTacticMap/TabPopularity");
    EXPECT_EQ(Text(player.app.Get("WorldTacticMap/Map/Popularity/4600002")), "Unoccupied");
    // Closed with the popularity tab chosen, to show that the choice isn't kept for the next time.
    player.app.Get("WorldTacticMap").Get<PopupWorldTacticMap>()->ClosePanel();
    player.app.Step(30);
    PopupWorldTacticMap::Show();
    player.app.Step(30);
    EXPECT_EQ(Text(player.app.Get("WorldTacticMap/Map/StateNames/1")), "Danha") << "names come first again";
}
