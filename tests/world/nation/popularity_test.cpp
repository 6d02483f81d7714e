/*
 * Checks how a nation's popularity is won back for silver, how castles hand over their tribute,
 * and how riots are announced. Prices and due tributes are asked from the player's towns, and the
 * popups are then tapped and the player's silver, food and popularity compared with the earlier
 * values. Those values have to be read before the tap that changes them, and the changes are
 * waited for, as they arrive with the server's reply.
 */
#include "world/nation/popularity.h"

#include "engine/widgets/label.h"
#include "player/land/user_towns.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/nation/popup_riot_occurred.h"

namespace {

struct Popularity : EnteredWorldMap {
    void Tap(const std::string& path) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap("UI Root/" + path);
        app.Step(20);
    }
    // One number for all own castles shows a recovery wherever in the nation it took effect.
    int Sum() {
        int sum = 0;
        for (const auto& town : *player.towns)
            if (town->IsOwnCastle()) sum += town->popularity;
        return sum;
    }
};

}  // namespace

TEST_F(Popularity, ThePeopleAreWonOverInOneStepOrSeveral) {
    Enter("lord");
    PanelPopupPopularityNation::Show();
    app.Step(30);
    app.SavePicture("popularity_nation");
    const auto& towns = *player.towns;
    const auto way = EnumData::PopularityRecoveryType::Mercy;
    const int before = Sum(), silver = player.info->silver(),
              price = towns.GetTotalPopularityRecoverCost(way, 1);
    // With a price of 0 the check of the silver below would prove nothing, so the test stops here.
    ASSERT_GT(price, 0);
    Tap("Popup_NationRiot/Buttons/2/BtnRecover");
    app.SavePicture("popularity_question");
    EXPECT_TRUE(AnswerUntil([&] { return Sum() > before; }));
    EXPECT_EQ(player.info->silver(), silver - price);

    app.Step(100);
    // Both values are read anew after the first recovery, so that the next checks measure the
    // second one alone.
    const int afterOne = Sum(), two = towns.GetTotalPopularityRecoverCost(way, 2);
    Tap("Popup_NationRiot/Buttons/2/BtnMore");
    // One tap on plus has to bring the slider to two steps, the number for which the price was
    // asked.
    Tap("Popup_RiotPlus/Slider/BtnControl/Btn_plus");
    app.SavePicture("popularity_slider");
    Tap("Popup_RiotPlus/BtnYes");
    EXPECT_TRUE(AnswerUntil([&] { return Sum() > afterOne; }));
    EXPECT_EQ(player.info->silver(), silver - price - two);
}

TEST_F(Popularity, CastlesPayTheirTributeOnceInATerm) {
    Enter("lord");
    const auto& towns = *player.towns;
    const int due = towns.GetPopularityRewardReceivableCount();
    // At least two are needed: one is collected in its own town, and the others together in the
    // nation's popup.
    ASSERT_GT(due, 1);
    WorldMapControlFlow::instance().controlTownId = towns.GetPopularityRewardReceivableTownIds()[0];
    PanelPopupPopularityTown::Show(ActingTownId());
    app.Step(30);
    app.SavePicture("popularity_town");
    Tap("Popup_Riot/BtnReceive");
    ASSERT_TRUE(app.WaitUntil([&] { return towns.GetPopularityRewardReceivableCount() == due - 1; }));
    app.Step(60);
    app.SavePicture("popularity_tribute");
    app.PressKey(engine::Key::Escape);
    app.Step(30);
    app.PressKey(engine::Key::Escape);
    app.Step(30);

    app.Tap("Btn_Popularity");
    app.Step(30);
    Tap("Popup_NationRiot/Info/ReceiveBtn");
    app.SavePicture("popularity_tributes");
    Tap("Popup_RiotReceve/BtnReceive");
    ASSERT_TRUE(app.WaitUntil([&] { return towns.GetPopularityRewardReceivableCount() == 0; }));
    app.Step(60);
    // Nothing is due any more, so a further request for all own castles must leave silver and food
    // as they are.
    const int silver = player.info->silver(), food = player.info->food();
    HttpRequest::Send("/town/getPopularityReward", {{"townIds", towns.GetMyCastleIDs()}});
    app.Step(60);
    EXPECT_EQ(player.info->silver(), silver);
    EXPECT_EQ(player.info->food(), food);
}

TEST_F(Popularity, RiotsAreToldWithTheirTowns) {
    Enter();
    // An empty list opens no popup.
    PopupRiotOccurred::Show({});
    EXPECT_FALSE(app.stage().Find("UI Root/PopupRiotOccurred"));
    int closed = 0;
    // The id 1 doesn't show up in the text: three ids go in, and two names come out. The callback
    // has to run once, when the popup is confirmed.
    PopupRiotOccurred::Show({4500001, 1, 4500002}, {[&] { ++closed; }});
    app.Step(20);
    EXPECT_EQ(app.Get("UI Root/PopupRiotOccurred/Towns").Get<engine::Label>()->text(),
              "Danha Castle, Sunset Village");
    app.SavePicture("riots");
    Tap("PopupRiotOccurred/BtnConfirm");
    EXPECT_EQ(closed, 1);

    // The map tells each of them once.
    const auto isTold = [this] { return app.stage().FindComponent<PopupRiotOccurred>() != nullptr; };
    (*player.towns)[4500001]->riotOccured = true;
    // The flag is set once, before both rounds. The first round must show the popup and the second
    // must not.
    for (const bool isNew : {true, false}) {
        Map()->SetWorldMapStep(WorldMapController::WorldMapStep::GetWorldMapInfo);
        ASSERT_TRUE(
            app.WaitUntil([] { return Map()->worldMapStep() == WorldMapController::WorldMapStep::StandBy; }));
        EXPECT_EQ(isTold(), isNew);
        // Without this the popup of the first round would still be found in the second.
        if (isNew) Tap("PopupRiotOccurred/BtnConfirm");
    }
}
