// Formations are bought, and raised as far as research allows.
#include "pvp/annihilation/battle_formation_popups.h"

#include "data/tables/battle_formations.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "player/contests/user_battle_formations.h"
#include "player/land/user_techs.h"
#include "player/units/user_unit_groups.h"
#include "player/user_info.h"
#include "support/lord_at_home.h"
#include "ui/widgets/quantity_slider.h"

TEST_F(LordAtHome, BuysAFormationAndRaisesIt) {
    // A formation that the player doesn't own yet, filled from its row in the table. The same
    // object is handed to the popup, and its level is read from it again after the upgrade.
    const auto formation = std::make_shared<UserBattleFormation>();
    formation->ApplyDeck(*Rows<BattleFormation>()[6800003]);
    ASSERT_FALSE(mine.battleFormations->Contains(formation->formationName));
    const int gold = mine.info->gold;
    int closed = 0;
    PopupBattleFormationInfo::Show(formation, std::make_shared<UserUnitGroup>(),
                                   PopupBattleFormationInfo::Mode::Purchase, [&] { ++closed; });
    app.Step(20);
    app.SavePicture("formation_purchase");
    Press("PVPArmyPositionInfo/Purchase");
    Answer("2btn/btn_yes");
    // The purchase is answered by the server, so the gold is compared only after the formation has
    // arrived. It costs 300.
    ASSERT_TRUE(app.WaitUntil([&] { return mine.battleFormations->Contains(formation->formationName); }));
    app.Step(20);
    EXPECT_EQ(mine.info->gold, gold - 300);

    Press("PVPArmyPositionInfo/Upgrade");
    const std::string popup = "Popup_ArmyPositionUpgrade/";
    const auto text = [&](const std::string& path) {
        return app.Get("UI Root/" + popup + path).Get<engine::Label>()->text();
    };
    app.SavePicture("formation_upgrade");
    auto* const slider = app.Get("UI Root/" + popup + "Slider").Get<QuantitySlider>();
    const auto upgradeIsOpen = [&] {
        return app.Get("UI Root/" + popup + "Growing/Upgrade").Get<engine::Button>()->IsEnabled();
    };
    (*mine.techs)[2500002]->level = 1;  // research allows the next level only
    // The slider counts from 1 and the formation's level from 0, so value 3 stands for level 2.
    // That is beyond the tech's level of 1, so the button is shut and a text tells what is needed.
    // Value 2, for level 1, is allowed.
    slider->Set({.min = 2, .max = 5, .value = 3, .scaleMin = 1});
    EXPECT_FALSE(upgradeIsOpen());
    EXPECT_NE(text("Growing/Needed"), "");
    app.SavePicture("formation_upgrade_far");
    slider->Set({.min = 2, .max = 5, .value = 2, .scaleMin = 1});
    EXPECT_TRUE(upgradeIsOpen());
    EXPECT_EQ(text("Effects/0/To"), "+6");
    Press(popup + "Growing/Upgrade");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return formation->level == 1; }));
    EXPECT_EQ(mine.battleFormations->GetLevel(formation->formationName), 1);
    // The 300 for the purchase and 20 for the first level make 320.
    EXPECT_EQ(mine.info->gold, gold - 320);
    Press(popup + "Growing/Cancel");
    // Leaving the upgrade only returns to the formation's popup. The callback runs when that popup
    // itself is closed, and just once.
    EXPECT_EQ(closed, 0);
    Press("PVPArmyPositionInfo/CloseLeft");
    EXPECT_EQ(closed, 1);
}
