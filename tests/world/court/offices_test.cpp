/*
 * Checks how heroes take over offices: the mayor of a town, the lord, an exchange of the two, and
 * the first mayor of a conquered town. A test enters the map as the "lord" beginning with a chosen
 * acting town, opens a panel of the court, picks or accepts a candidate, and confirms. The change
 * is made by the server, so the tests wait until the player's data shows the new holder before
 * they compare offices and food. Former holders and amounts are noted beforehand, because the
 * answer overwrites them.
 */
#include <gmock/gmock.h>

#include "core/texts/localization.h"
#include "engine/widgets/label.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/units/user_units.h"
#include "server/game_server.h"
#include "world/court/exchange_king.h"
#include "world/court/panel_change_king.h"
#include "world/court/panel_select_mayor.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"

namespace {

constexpr int capital = 4500001, village = 4500002;

struct OfficesTest : EnteredWorldMap {
    void EnterAs(const char* beginning, int townId) {
        Enter(beginning);
        // The panels for a change of mayor or lord are opened without naming a town, so the acting
        // town has to be set before they are shown.
        WorldMapControlFlow::instance().controlTownId = townId;
    }
    void Picture(const char* name) {
        app.Step(40);
        app.SavePicture(name);
    }
    void Confirm() {
        // The question needs some frames to open before its button can be tapped.
        app.Step(20);
        app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    }
    // Gives the first candidate list on the stage, so a panel with one must be open. It is const
    // and serves for reading; tests that select a hero fetch the list themselves.
    const CandidateList& List() { return *app.stage().FindComponents<CandidateList>().front(); }
};

}  // namespace

TEST_F(OfficesTest, ATownGetsAnotherMayor) {
    EnterAs("lord", capital);
    PanelChangeKing::ShowChangeMayor();
    Picture("court_mayor");
    // The panel has already chosen a candidate when it opens. It is noted now, since the list goes
    // away with the panel.
    const auto hero = List().selected();
    const int food = player.info->food();
    app.Tap("ChangeLeader/BtnChange");
    Confirm();
    ASSERT_TRUE(app.WaitUntil([&] { return player.GetMayorUnit(capital) == hero; }));
    app.Step(20);
    EXPECT_LT(player.info->food(), food);
    EXPECT_FALSE(app.stage().Find("ChangeLeader"));
    EXPECT_TRUE(app.stage().Find("Tooltip_AreaInfo")) << "the map tells of the town again";
}

// The former lord takes over the town.
TEST_F(OfficesTest, AMayorBecomesTheLord) {
    EnterAs("lord", capital);
    const int former = player.info->kingUnit;
    const auto mayor = player.GetMayorUnit(capital);
    ASSERT_TRUE(mayor);
    PanelChangeKing::ShowChangeKing();
    app.Step(5);
    app.stage().FindComponents<CandidateList>().front()->Select(mayor);
    Picture("court_lord");
    app.Tap("ChangeLeader/BtnChange");
    Confirm();
    // The mayor is looked up anew at each try and tested for null first, because the office may be
    // empty until the change is complete.
    ASSERT_TRUE(app.WaitUntil(
        [&] { return player.GetMayorUnit(capital) && player.GetMayorUnit(capital)->id == former; }));
    Picture("court_swapped");
    EXPECT_EQ(player.info->kingUnit, mayor->id);
}

TEST_F(OfficesTest, TheLordAndAMayorChangePlaces) {
    EnterAs("lord", capital);
    // The ids are copied before the exchange, as both offices hold other heroes afterwards.
    const int lord = player.info->kingUnit, mayor = player.GetMayorUnit(capital)->id;
    const int food = player.info->food();
    // The third argument is the price in food: the last check expects exactly 69,300 less.
    // AnswerUntil says yes to the questions that come up on the way.
    ExchangeKing::Show(capital, lord, 69300, [](const Reply&) { ExchangeKing::TellNewMayor(capital); });
    Picture("court_exchange");
    ASSERT_TRUE(AnswerUntil([&] { return player.info->kingUnit == mayor; }));
    Picture("court_exchanged");
    EXPECT_EQ(player.GetMayorUnit(capital)->id, lord);
    EXPECT_EQ(player.info->food(), food - 69300);
}

// A hero whom the battle has taken from another town's defence goes back there.
TEST_F(OfficesTest, AConqueredTownGetsItsFirstMayor) {
    EnterAs("lord", village);
    const auto heroes =
        player.units->Where([&](const UserUnit& unit) { return unit.id != player.info->kingUnit; });
    // Any two heroes but the lord will do, though the beginning must have at least six of them.
    // The first of the two starts as mayor of the village.
    const auto &defender = heroes[4], &first = heroes[5];
    (*player.towns)[village]->mayorUnitId = defender->id;
    // The server keeps its own account of the land, so it is told of the same mayor and of the
    // conquest. With only the client changed, the two would disagree when the appointment is sent.
    app.server().Visit([&](World& world) {
        world.Of(player.info->uid)["towns"].Change(village)["mayor_unit"] = defender->id;
        world.Of(player.info->uid)["_conquests"].ChangeOrAdd(village);
    });
    const int food = player.info->food();
    // Names the place the defender came from: position 2 in the capital's defence. The appointment
    // has to send that hero back there.
    PanelSelectMayor::Show({.townID = capital, .unitID = defender->id, .BFIndex = 2});
    app.Step(5);
    app.Tap("SelectGovernor/Candidates/Sort/Name");
    app.Step(5);
    std::vector<std::string> names;
    const auto* const rows = app.Get("SelectGovernor/Candidates/List/Scroll View/Grid").Get<UIReuseGrid>();
    // Reads the names from the first row on until there is no further cell, so the list keeps the
    // order in which they are shown.
    for (int i = 0; rows->CellOf(i); ++i)
        names.push_back(rows->CellOf(i)->Find("Name")->Get<engine::Label>()->text());
    EXPECT_GT(names.size(), 3u);
    // Compares by the rules of the chosen language, as a plain comparison of bytes could order
    // names differently. Equal names may stand next to each other.
    EXPECT_TRUE(std::ranges::is_sorted(names, [](const std::string& a, const std::string& b) {
        return Localization::CompareTexts(a, b) < 0;
    })) << "whoever would do the town good has no place of his own";
    // Chosen by hero and not by row, so the sorting above doesn't affect who is appointed.
    app.stage().FindComponents<CandidateList>().front()->Select(first);
    Picture("court_first");
    app.Tap("SelectGovernor/Appoint");
    // The defender's return to the capital is the sign that the answer has arrived; the village's
    // mayor and the position are compared only after that.
    ASSERT_TRUE(app.WaitUntil([&] { return player.defenseDecks->GetNumUnitsIn(capital) == 1; }));
    EXPECT_EQ(player.GetMayorUnit(village), first);
    EXPECT_EQ((*player.defenseDecks)[defender->id]->BFIndex, 2);
    EXPECT_EQ(player.info->food(), food) << "the first mayor costs nothing";
}
