/*
 * Shows the formation widget with a formation and a group made by hand, then changes the formation
 * through the presets. The player's data and the chosen war are set before the widget is made, and
 * Init hands it the formation that a tap on a preset later changes in place. A counter in
 * OnFormationChanged tells a real change from a mere offer.
 */
#include "battle/deck/ui_battle_formation.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/battle_formations.h"
#include "data/tables/competitions.h"
#include "engine/widgets/label.h"
#include "player/contests/user_battle_formations.h"
#include "player/units/user_unit_groups.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "support/known_player.h"
#include "ui/construction.h"

TEST(UIBattleFormation, ShowsWhoStandsWhereAndChanges) {
    KnownPlayer player;
    // The player owns one formation, with lv 2, which the second preset will select.
    player.Take(
        R"({"user":{"user_id":7},"battleFormations":{"upserted":[{"srl":1,"formation_name":"학의 날개 진","lv":2}]}})");
    player.app.MakeUIRoot();
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::AnnihilationWar);
    AnnihilationWarManager::instance().selectedAnnihilationWarId = Rows<AnnihilationWar>().begin()->id;
    auto* const widget =
        Util::InstantiateOnUIRoot<UIBattleFormation>(PrefabsLib::GetPrefab("Prefabs/Battle/BattleFormation"));
    const auto formation = std::make_shared<UserBattleFormation>();
    formation->ApplyDeck(*Rows<BattleFormation>().begin());
    const auto group = std::make_shared<UserUnitGroup>();
    // Eight heroes with the ids 1100001 to 1100008, in the order of their places.
    for (int i = 0; i < 8; ++i) {
        group->unitList.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        group->unitList.back()->unitId = 1100001 + i;
    }
    int changes = 0;
    widget->OnFormationChanged = [&] { ++changes; };
    widget->Init(formation, group, true, false);
    player.app.Step(5);
    player.app.SavePicture("formation");

    // Gives the number on a tile, or an empty text where the number is hidden.
    const auto numberAt = [&](int tile) {
        const engine::Object& cell = *widget->object().Find("Tiles")->Child(tile);
        return cell.Find("BigNumber")->IsActive() ? cell.Find("BigNumber/Label")->Get<engine::Label>()->text()
                                                  : "";
    };
    EXPECT_EQ(numberAt(1), "2");
    EXPECT_EQ(numberAt(8), "");
    const engine::Object& presets = *widget->object().Find("Presets");
    player.app.Tap(*presets.Child(2));  // the player doesn't have this formation, and is offered it
    player.app.Step(20);
    EXPECT_EQ(changes, 0);
    // The offer has to be closed before another preset can be tapped.
    player.app.Tap(player.app.Get("UI Root/PVPArmyPositionInfo/CloseLeft"));
    player.app.Step(20);
    player.app.Tap(*presets.Child(1));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(formation->formationName, "학의 날개 진");
    EXPECT_EQ(numberAt(1), "");
    // The label counts from one: the stored lv 2 is shown as 3.
    EXPECT_EQ(widget->object().Find("Level")->Get<engine::Label>()->text(), "LV 3");
}
