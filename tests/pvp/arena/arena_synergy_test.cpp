// Arena synergies: which heroes are of a kind, how many of them a level takes, and which levels they reach.
#include "pvp/arena/arena_synergy.h"

#include <gtest/gtest.h>

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/units.h"
#include "engine/widgets/label.h"
#include "heroes/lists/hero_list_item.h"
#include "player/units/user_unit.h"
#include "support/known_player.h"
#include "ui/construction.h"

TEST(ArenaSynergy, TellsWhatHeroesOfAKindGain) {
    KnownPlayer player;
    // Kinds are read from the table rather than written here, so the test doesn't depend on their
    // numbers.
    const auto type = [](int unitId) { return Rows<Unit>()[unitId]->arenaSynergy; };
    json::array heroes;  // three of the first hero's kind, and one of another
    int same = 0, others = 0;
    const int kind = type(1100001);
    // Takes the first three heroes of the kind and the first of another. The counters go on rising
    // past their limits, so later heroes are turned down. Units whose synergy is not above 0 are
    // left out before they are counted. Serials run from 1, as the size is read before the hero is
    // added.
    for (const Unit& unit : Rows<Unit>())
        if (unit.arenaSynergy == kind ? same++ < 3 : unit.arenaSynergy > 0 && others++ < 1)
            heroes.push_back({{"srl", heroes.size() + 1}, {"unit_id", unit.id}, {"preset_id", 1}});
    ASSERT_EQ(heroes.size(), 4);
    player.Take(json::serialize(json::object{{"userArenaUnits", {{"upserted", heroes}}}}));
    player.app.MakeUIRoot();
    PopupArenaSynergyInfo::Show(kind);
    player.app.Step(20);
    player.app.SavePicture("arena_synergy");
    const engine::Object& popup = player.app.Get("UI Root/Popup_ArenaSynergyInfo");
    const auto& faces = *popup.Find("Heroes");
    // Faces are counted from 0, so the third is shown and the fourth is not: the fourth hero is of
    // another kind.
    EXPECT_TRUE(faces.Child(2)->IsActiveSelf());
    EXPECT_FALSE(faces.Child(3)->IsActiveSelf());
    const auto& levels = *popup.Find("Levels/Scroll View/Grid");
    ASSERT_GE(levels.childCount(), 2);  // the levels take two and four heroes
    // Three heroes are enough for the level that takes two, but not for the one that takes four.
    EXPECT_TRUE(levels.Child(0)->Find("Reached")->IsActiveSelf());
    EXPECT_FALSE(levels.Child(1)->Find("Reached")->IsActiveSelf());
    EXPECT_TRUE(levels.Child(0)->Find("Needs")->Get<engine::Label>()->text().starts_with("2 "));
    EXPECT_TRUE(levels.Child(1)->Find("Needs")->Get<engine::Label>()->text().starts_with("4 "));
}

TEST(ArenaSynergy, TellsWhatPickedHeroesGain) {
    KnownPlayer player;
    player.Take(R"({"userArenaUnits":{"upserted":[{"srl":21,"unit_id":1100001},{"srl":22,"unit_id":1100002},
        {"srl":23,"unit_id":1100004}]}})");
    SceneDataPipe& battle = SceneDataPipe::instance();
    // The mode and the picks go into the shared battle data before the deck is made, so that the
    // deck finds them when its panel is shown.
    battle.SetBattleMode(EnumData::BattleMode::Arena);
    battle.PickUnit(21, 1100001, true, 0);
    battle.PickUnit(23, 1100004, true, 1);  // this hero is of the same kind
    player.app.MakeUIRoot();
    Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/TopGoodsInfo"));
    auto* const deck =
        Util::InstantiateOnUIRoot<BattleDeck>(PrefabsLib::GetPrefab("Prefabs/Battle/BattleDeck"));
    deck->ShowPanel();
    player.app.Step(20);
    player.app.SavePicture("arena_deck");
    const auto cards = deck->object().GetAllInChildren<HeroListItem>();
    ASSERT_GE(cards.size(), 3u);
    // Cards without a hero are passed over. Hero 1100002 is owned but not picked, and its mark
    // stays off, while the marks of the two picked ones are on.
    for (const HeroListItem* const card : cards)
        if (card->userUnit())
            EXPECT_EQ(card->object().Find("Type/Active")->IsActiveSelf(), card->userUnit()->id != 1100002);
    player.app.Tap("UI Root/Battle_Deck/BottomButtons/BtnSynergy");
    player.app.Step(20);
    player.app.SavePicture("arena_synergy_picked");
    const engine::Object& popup = player.app.Get("UI Root/Popup_ArenaSynergyInfo");
    // Two heroes are picked, so the faces at 0 and 1 are in use and the one at 2 is not.
    EXPECT_TRUE(popup.Find("Heroes/1")->IsActiveSelf());
    EXPECT_FALSE(popup.Find("Heroes/2")->IsActiveSelf());
    // Opened from the deck, the popup lists a single level, whereas opened for a kind, as in the
    // test above, it lists at least two.
    EXPECT_EQ(popup.Find("Levels/Scroll View/Grid")->childCount(), 1);
}
