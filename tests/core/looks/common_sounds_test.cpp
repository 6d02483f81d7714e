/*
 * Checks that one action makes one sound, however many parts of the program would like to play
 * one. Both tests count the effects played before and after an action and some steps, and look at
 * the difference. A common sound gives way to a more particular one that comes with it.
 */
#include "core/looks/common_sounds.h"

#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "data/kinds.h"
#include "engine/widgets/button.h"
#include "support/lord_at_home.h"
#include "ui/construction.h"

using namespace engine;

TEST(CommonSounds, ATapIsHeardOnce) {
    TestApplication app;
    app.MakeUIRoot();
    Object* const button = Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/Button"));
    ASSERT_TRUE(button);
    const auto heard = [&](auto tap) {
        const int before = SoundManager::countOfEffects();
        tap();
        // The steps leave time for a sound that is held back to be played before the count is
        // taken.
        app.Step(3);
        return SoundManager::countOfEffects() - before;
    };
    const auto tap = [&] { app.Tap(*button); };
    EXPECT_EQ(heard(tap), 1);
    EXPECT_EQ(heard([] {
                  CommonSounds::instance().Play(SoundManager::Load("Sound/SE/SE_Button1"));
                  CommonSounds::instance().Play(SoundManager::Load("Sound/SE/SE_PopupOn"));
              }),
              1)
        << "the popup's opening takes the place of the tap";
    // This handler stays on the button, so the tap below would be heard twice if the common sound
    // didn't give way.
    button->Get<Button>()->clicked.Add(
        {button, [] { SoundManager::PlaySE(SoundManager::Load("Sound/SE/SE_Enter")); }});
    EXPECT_EQ(heard(tap), 1) << "the button has a sound of its own";
    // A disabled button gives neither its own sound nor the common one.
    button->Get<Button>()->SetEnabled(false);
    EXPECT_EQ(heard(tap), 0);
}

using CommonSoundsOfALord = LordAtHome;

TEST_F(CommonSoundsOfALord, APaymentIsHeardOnceItIsDone) {
    const auto heard = [&](int amount, auto then) {
        // Lets late sounds of the call before run out, so that they don't fall into this count.
        app.Step(10);
        const int before = SoundManager::countOfEffects();
        Ask("/arena/payGoodsForMission", {{"mission_id", Ids::arenaTicketMission}, {"amount", amount}});
        then();
        app.Step(10);
        return SoundManager::countOfEffects() - before;
    };
    EXPECT_EQ(heard(1, [] {}), 1);
    EXPECT_EQ(heard(0, [] {}), 0) << "the server has refused";
    EXPECT_EQ(heard(1,
                    [&] {
                        // The screen's sound comes two steps after the reply and must still
                        // replace that of the payment.
                        app.Step(2);
                        SoundManager::PlaySE(SoundManager::Load("Sound/SE/SE_Money"));
                    }),
              1)
        << "the screen has a sound of its own";
}
