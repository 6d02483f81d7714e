/*
 * Plays with the keyboard alone, first a turn of a battle and then the widgets of the home screen.
 * In battle, keys choose a unit, move it, take the move back, attack, open the help and end the
 * turn. At home the tests check who gets a key when a text, another binding, a blocked input or a
 * popup competes for it. The last one moves between buttons with the arrows and ends celebrations
 * with Return.
 */
#include "ui/keyboard.h"

#include <gtest/gtest.h>

#include "battle/flow/control_flow.h"
#include "battle/units/troop_man.h"
#include "core/back_button.h"
#include "core/battle/random_generater.h"
#include "engine/objects/template.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_input.h"
#include "player/user_options.h"
#include "support/field_battle.h"
#include "support/lord_at_home.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/celebrations/vip_level_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/settings/panel_setting.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

using engine::Key;
using Zorvik::UnitSide;

TEST(Keyboard, PlaysATurn) {
    FieldBattle battle;
    TestApplication& app = battle.app;
    // Gives the game ten steps after each key, so that a key meets the state that the one before
    // it has led to.
    const auto press = [&app](std::initializer_list<Key> keys) {
        for (const Key key : keys) {
            app.PressKey(key);
            app.Step(10);
        }
    };
    // Also waits for the user's own control, since the status alone doesn't tell that keys are
    // accepted. It gives up with false after 1500 steps.
    const auto waitFor = [&app](ControlStatus status) {
        return app.StepUntil(
            [=] { return runningBattle.controlStatus == status && runningBattle.isUserMode(); }, 1500);
    };
    ASSERT_TRUE(waitFor(ControlStatus::IDLE));
    app.Step(10);
    const auto heroes = TroopMan::instance().GetOrderedUnits(UnitSide::OWN);
    UnitData& guard = *TroopMan::instance().GetUnitID2Units(1100004).at(0);
    const UnitData& bandit = *TroopMan::instance().GetUnitID2Units(1100201).at(0);
    const IntVector2 home = guard.gridPos();

    // The digit keys follow the order of the own units: index 0 is Alpha1, index 2 is Alpha3.
    const auto number = std::ranges::find(heroes, &guard) - heroes.begin();
    press({static_cast<Key>(static_cast<int>(Key::Alpha1) + number), Key::UpArrow, Key::UpArrow});
    EXPECT_EQ(Turns().controllingUnit(), &guard);
    app.SavePicture("keys_battle");
    // The arrows have only chosen the target, two cells up; Return makes the move, and Escape then
    // brings the guard home.
    press({Key::Return});
    EXPECT_TRUE(waitFor(ControlStatus::MOVED));
    EXPECT_EQ(guard.gridPos(), home + IntVector2(0, -2));
    press({Key::Escape});
    EXPECT_EQ(guard.gridPos(), home);

    // Fixes the roll so that the attack surely hits. The list is cleared afterwards, or it would
    // go on deciding later rolls.
    RandomGenerater::SetRandomList(std::array{50000});  // a plain hit
    press({Key::W, Key::Return});
    EXPECT_TRUE(waitFor(ControlStatus::IDLE));
    EXPECT_LT(bandit.userUnit().GetResPercentage(EnumData::UnitResType::HP), 1);
    RandomGenerater::ClearList();

    press({Key::H});
    EXPECT_NE(app.stage().Find("UI Root/KeyTip"), nullptr);
    // The help also puts its key signs onto the buttons of the HUD.
    EXPECT_NE(app.stage().Find("UI Root/BattleHud/Buttons/ActionGuide/Keys"), nullptr);
    app.SavePicture("keys_help");
    press({Key::Escape});
    EXPECT_EQ(app.stage().Find("UI Root/KeyTip"), nullptr);
    EXPECT_FALSE(UIComponents::instance().IsActiveSelf("MissionInfo")) << "the key only ends the help";
    UserOptions::instance().debugSetting = true;
    press({Key::F12});
    EXPECT_EQ(app.stage().FindComponent<PanelSetting>(), nullptr)
        << "developers have something else on that key";
    press({Key::F12});
    UserOptions::instance().debugSetting = false;
    // The turn is over once somebody other than OWN has it.
    press({Key::D, Key::Return});
    EXPECT_TRUE(app.StepUntil([] { return runningBattle.currentTurnOwner != UnitSide::OWN; }));
}

using KeysAtHome = LordAtHome;

TEST_F(KeysAtHome, DoNothingThatATapCouldNot) {
    int letters = 0;
    // The key finds its button by this name: L is bound to the mail popup and clicks
    // TopMailButton.
    engine::Object* const button =
        Util::InstantiateOnUIRoot(app.templates().Load("Prefabs/UI/Button"), {.targetName = "TopMailButton"});
    button->Get<engine::Button>()->clicked.Add({button, [&letters] { ++letters; }});
    app.Step(3);
    // Tells whether the key has clicked the button. The count starts at 0 each time, so earlier
    // clicks don't matter.
    const auto opens = [&](Key key) {
        letters = 0;
        app.PressKey(key);
        app.Step(5);
        return letters > 0;
    };
    EXPECT_TRUE(opens(Key::L));

    engine::Object* const field = Util::InstantiateOnUIRoot(app.templates().Load("Prefabs/UI/TextInput"));
    field->SetLocalPosition({0, 200});
    auto* const text = field->Get<engine::TextInput>();
    // The first Return submits and leaves the text, so only the second one can reach the button.
    text->submitted.Add({field, [text] { text->SetSelected(false); }});
    text->SetSelected(true);
    EXPECT_FALSE(opens(Key::L)) << "it is a letter of a text";
    KeyBindingSettingDatas::SetBindKey(KeyBindId::SHOW_MAIL_POPUP, {Key::Return}, true);
    EXPECT_FALSE(opens(Key::Return)) << "it ends the text";
    EXPECT_TRUE(opens(Key::Return));
    KeyBindingSettingDatas::ResetBindKeys();

    // With Control held, L belongs to the longer combination for help, and the mail button must
    // not react to its last key.
    KeyBindingSettingDatas::SetBindKey(KeyBindId::SHOW_HELP, {Key::LeftControl, Key::L}, false);
    app.input().PushKey(Key::LeftControl, true);
    EXPECT_FALSE(opens(Key::L)) << "the keys of another action";
    app.input().PushKey(Key::LeftControl, false);
    KeyBindingSettingDatas::ResetBindKeys();

    // Keys obey the same switch as taps; otherwise they could act while taps are blocked.
    app.pointers().enabled = false;
    EXPECT_FALSE(opens(Key::L)) << "a request is on its way";
    app.pointers().enabled = true;
    auto* const question = PanelPopup2Buttons::CreateInstance();
    // The text still has the focus when the question opens. Return must go to the question and
    // answer yes, not to the text.
    text->SetSelected(true);  // as one that has asked the question
    bool isAnswered = false;
    question->OnYes.Add({question, [&isAnswered] { isAnswered = true; }});
    question->ShowPanel();
    app.Step(10);
    EXPECT_FALSE(opens(Key::L)) << "a question lies over the button";
    EXPECT_FALSE(opens(Key::Return));
    EXPECT_TRUE(isAnswered);
}

TEST_F(KeysAtHome, CloseANoticeWhoseButtonsHaveNone) {
    app.stage().Create("BackButtonManager")->Add<BackButtonManager>();
    // The reference turns false when the popup is destroyed, which is how the end of the test sees
    // it closed.
    const engine::Ref notice = PanelPopup2Buttons::CreateInstance();
    notice->ShowPanel();
    app.Step(10);
    app.PressKey(Key::H);
    app.Step(5);
    // One Escape has to be enough. Had H opened an empty help, this key would have closed that and
    // left the notice.
    app.PressKey(Key::Escape);
    app.Step(5);
    EXPECT_FALSE(notice) << "the help key has shown nothing that would have to be closed first";
}

TEST_F(KeysAtHome, LeadToWhatCanBePressed) {
    std::string pressed;
    // Button 0 lies at y = 150, button 1 at 0 and button 2 at -150. The middle one is disabled.
    for (int i = 0; i < 3; ++i) {
        engine::Object* const button = Util::InstantiateOnUIRoot(app.templates().Load("Prefabs/UI/Button"));
        button->SetLocalPosition({0, 150.0f - 150.0f * static_cast<float>(i)});
        button->Get<engine::Button>()->clicked.Add({button, [&pressed, i] { pressed += std::to_string(i); }});
        if (i == 1) Util::SetButtonEnable(button, false);
    }
    app.Step(3);
    // Up twice ends on button 0, and Down skips the grey button 1 to reach button 2.
    for (const Key key : {Key::UpArrow, Key::UpArrow, Key::DownArrow}) app.PressKey(key);
    app.Step(2);
    // Each key is down for a single step. Return presses button 2, Up goes back to button 0, and
    // the Return after the loop presses that, which makes "20".
    for (const Key key : {Key::Return, Key::UpArrow}) {  // faster than a tap
        app.input().PushKey(key, true);
        app.Step();
        app.input().PushKey(key, false);
    }
    app.Step(5);
    app.PressKey(Key::Return);
    app.Step(5);
    EXPECT_EQ(pressed, "20") << "nobody presses a grey button";

    RankUpEffect::RegistRankUpEffect();
    VipLevelUpEffect::ShowVipLevelUpEffect(mine.info->vipLevel() - 1);
    PendingEffectManager::instance().CallEffect();
    // Two celebrations are queued, and each needs its own Return. The 150 steps let the current
    // one get far enough to be left.
    for (int i = 0; i < 2; ++i) {
        app.Step(150);
        EXPECT_TRUE(PendingEffectManager::instance().isOn()) << i;
        app.PressKey(Key::Return);
        app.Step(5);
    }
    EXPECT_EQ(app.stage().FindComponent<VipLevelUpEffect>(), nullptr);
    EXPECT_TRUE(RankUpEffect::isCompleted());
}
