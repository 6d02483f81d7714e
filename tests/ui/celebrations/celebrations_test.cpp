/*
 * Plays celebrations for a known player and checks when the next one may come and how one ends.
 * The first test fills the queue with small functions that append a letter to one shared string,
 * so the string tells what was shown and in what order. The other two show real effects, step the
 * app until they can be read or left, and end them by a tap, by destroying the object or by the
 * back key.
 */
#include <gtest/gtest.h>

#include "core/back_button.h"
#include "core/resource_manager.h"
#include "engine/objects/stage.h"
#include "engine/widgets/label.h"
#include "support/known_player.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"

namespace {

std::string shown;  // the names of what was shown, in order
engine::Object* Show(const char* name) {
    shown += name;
    return engine::Stage::Current().Create(name);
}
engine::Object* ShowA() { return Show("A"); }
engine::Object* ShowB() { return Show("B"); }
engine::Object* ShowC() { return Show("C"); }
// Stands for an effect that has nothing to show; the queue has to pass over it to the next entry.
engine::Object* ShowNothing() { return nullptr; }

struct Celebrations : testing::Test {
    KnownPlayer player;
    TestApplication& app = player.app;
    PendingEffectManager& effects = PendingEffectManager::instance();

    Celebrations() {
        shown.clear();
        ResourceManager::instance();
        app.stage().Create("Keys")->Add<BackButtonManager>();
        app.MakeUIRoot();
        player.Take(R"({"user":{"user_id":7,"king_unit":1100004,"exp":2000},
            "units":{"upserted":[{"srl":1,"unit_id":1100004}]}})");
    }
    // Gives "none" when no object lies at the path, so a missing label fails as a readable
    // mismatch and not as a null access.
    std::string Text(std::string_view path) {
        const engine::Object* const label = Util::GetUIRoot()->Find(path);
        return label ? label->Get<engine::Label>()->text() : "none";
    }
};

}  // namespace

TEST_F(Celebrations, ComeOneAfterTheOther) {
    effects.RegisterEffectCall(ShowA);
    effects.RegisterEffectCall(ShowNothing);
    effects.RegisterEffectCall(ShowB);
    // ShowA is registered twice but expected once: after B the queue is already empty.
    effects.RegisterEffectCall(ShowA);
    EXPECT_FALSE(effects.isOn());
    effects.CallEffect();
    // The second call comes while A is on show and must not start another.
    effects.CallEffect();
    effects.RegisterEffectCall(ShowC, true);
    EXPECT_EQ(shown, "A");
    EXPECT_TRUE(effects.isOn());
    effects.CallNext();
    EXPECT_EQ(shown, "AC") << "C comes right after the celebration on show";
    app.stage().Find("C")->DestroyNow();  // a celebration goes with its scene
    EXPECT_FALSE(effects.isOn());
    // C was destroyed and not finished with CallNext, so it is still first in the queue and is
    // shown again. The next CallNext skips ShowNothing and reaches B.
    effects.CallEffect();
    EXPECT_EQ(shown, "ACC");
    effects.CallNext();
    EXPECT_EQ(shown, "ACCB");
    effects.CallNext();
    EXPECT_FALSE(effects.isOn());
}

TEST_F(Celebrations, OfLevelsStayUntilTheyAreTapped) {
    EXPECT_TRUE(RankUpEffect::isCompleted());
    RankUpEffect::ShowRankUpEffect();
    EXPECT_FALSE(RankUpEffect::isCompleted());
    app.Step(60);
    EXPECT_EQ(Text("RankUp/Ready/Face_BG/Level_Board/Level"), std::to_string(player.mine.info->level()));
    app.SavePicture("rank_up");
    app.Tap({640, 360});
    EXPECT_TRUE(RankUpEffect::isCompleted());
    EXPECT_FALSE(effects.isOn());

    // Puts the clock into January 2020, the month of the pass with yyyymm 202001.
    KnownPlayer::SetTime("2020-01-15 12:00:00");
    player.Take(R"({"userSeasonPasses":{"upserted":[{"srl":1,"yyyymm":"202001","exp":350}]}})");
    RankUpEffect::ShowSeasonPassLevelUpEffect(2);
    app.Step(60);
    EXPECT_EQ(Text("RankUp/Ready/Face_BG/Level_Board/Level"), "3");
    EXPECT_EQ(Text("RankUp/Ready/Popup_bg/Label"), "훈련병 20, 정예병 20을 획득하였습니다.");
    app.SavePicture("season_pass_level_up");
    Util::GetUIRoot()->Find("RankUp")->DestroyNow();
    EXPECT_TRUE(RankUpEffect::isCompleted()) << "nobody waits for an effect that is gone";
}

TEST_F(Celebrations, OfVipLevelsCanBeLeftOnceTheyWereSeen) {
    BackButtonManager::instance()->showLockMessage = true;
    // The answer only queues the effect; it shows after CallEffect.
    player.Take(R"({"user":{"vip_point":1000,"vip_level_up":true}})");
    EXPECT_FALSE(effects.isOn());
    effects.CallEffect();
    app.Step(60);
    app.SavePicture("vip_level_up");
    app.Tap({640, 360});
    // Neither the tap nor this key ends the effect after 60 steps; the same key does after 60
    // more.
    app.PressKey(engine::Key::Escape);
    EXPECT_TRUE(effects.isOn()) << "the celebration can't be left so early";
    app.Step(60);
    app.PressKey(engine::Key::Escape);
    EXPECT_FALSE(effects.isOn());
    EXPECT_TRUE(BackButtonManager::instance()->showLockMessage) << "the back key works as before";
}
