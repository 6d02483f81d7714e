#include "core/looks/common_sounds.h"

#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/button.h"
#include "support/test_application.h"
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
    button->Get<Button>()->clicked.Add(
        {button, [] { SoundManager::PlaySE(SoundManager::Load("Sound/SE/SE_Enter")); }});
    EXPECT_EQ(heard(tap), 1) << "the button has a sound of its own";
    button->Get<Button>()->SetEnabled(false);
    EXPECT_EQ(heard(tap), 0);
}
