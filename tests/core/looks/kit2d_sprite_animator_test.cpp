/*
 * Checks the playback of sprite clips: which frame events and completions are told, in which
 * order, and how clips and their triggers are read and combined. The fixture puts a renderer, a
 * clip library and an animator on one object and writes down what the animator's two events
 * report. Most tests add clips, call Play and then move time by hand with UpdateAnimation,
 * comparing the record after each move. Play itself tells nothing; reports come with the updates.
 */
#include "core/looks/kit2d_sprite_animator.h"

#include <gmock/gmock.h>

#include "support/test_application.h"

namespace {

using engine::Object;
using testing::ElementsAre;
using WrapMode = kit2dSpriteAnimationClip::WrapMode;
using ClipPtr = kit2dSpriteAnimation::ClipPtr;

struct AnimatorTest : testing::Test {
    AnimatorTest() {
        Object* const unit = app.stage().Create("unit");
        sprite = unit->Add<engine::SpriteRenderer>();
        library = unit->Add<kit2dSpriteAnimation>();
        animator = unit->Add<kit2dSpriteAnimator>();
        animator->SetLibrary(library);
        // Frames are recorded as name and index, such as Attack3, so one list shows the order of
        // events and completions together.
        animator->AnimationEventTriggered.Add([this](auto&, const ClipPtr& clip, int frame) {
            told.push_back(clip->name + std::to_string(frame));
        });
        animator->AnimationCompleted.Add(
            [this](auto&, const ClipPtr& clip) { told.push_back(clip->name + " completed"); });
    }
    // Adds a clip of eight frames, ten a second, that all set something off.
    ClipPtr AddClip(std::string name, WrapMode mode) {
        const ClipPtr clip = library->clips.emplace_back(std::make_shared<kit2dSpriteAnimationClip>());
        clip->name = std::move(name);
        clip->fps = 10;
        clip->wrapMode = mode;
        clip->frames.resize(8);
        for (auto& frame : clip->frames) frame.triggerEvent = true;
        return clip;
    }
    // Hands over the record and empties it, so the next call returns just what came since.
    std::vector<std::string> Told() { return std::exchange(told, {}); }

    TestApplication app;
    engine::SpriteRenderer* sprite;
    kit2dSpriteAnimation* library;
    kit2dSpriteAnimator* animator;
    std::vector<std::string> told;
};

TEST_F(AnimatorTest, OnceCompletesAfterItsLastFrame) {
    AddClip("Attack", WrapMode::Once);
    animator->Play("Attack");
    EXPECT_THAT(Told(), ElementsAre()) << "a handler that is added after Play hears everything";
    animator->UpdateAnimation(0.3f);
    // An update tells the frames it passes and not just the one it lands on: from 0 to 0.3 seconds
    // that is frames 0 to 3.
    EXPECT_THAT(Told(), ElementsAre("Attack0", "Attack1", "Attack2", "Attack3"));
    animator->UpdateAnimation(0.45f);
    EXPECT_THAT(Told(), ElementsAre("Attack4", "Attack5", "Attack6", "Attack7"));
    // At 0.75 seconds the last frame is still showing. The clip ends when time passes 0.8, which
    // the next update does with 0.85.
    EXPECT_TRUE(animator->IsPlaying("Attack"));
    animator->UpdateAnimation(0.1f);
    EXPECT_THAT(Told(), ElementsAre("Attack completed"));
    EXPECT_FALSE(animator->Playing());
    animator->UpdateAnimation(1);
    EXPECT_THAT(Told(), ElementsAre());
}

TEST_F(AnimatorTest, LoopsTellTheFramesThatWerePassed) {
    AddClip("Idle", WrapMode::Loop);
    const ClipPtr charge = AddClip("Charge", WrapMode::LoopSection);
    charge->loopStart = 6;
    AddClip("Sway", WrapMode::PingPong);
    animator->Play(library->clips[0], 0.7f);
    animator->UpdateAnimation(0.2f);
    // From 0.7 to 0.9 seconds the frame count runs from 7 to 9, and 8 and 9 wrap to 0 and 1.
    EXPECT_THAT(Told(), ElementsAre("Idle7", "Idle0", "Idle1"));
    // A clip that is replaced by another from outside an update tells no completion, so Idle
    // doesn't appear in the next record.
    animator->Play(charge, 0.7f);
    animator->UpdateAnimation(0.11f);
    // At 0.81 seconds the clip has passed its end and goes back to loopStart, not to frame 0.
    EXPECT_THAT(Told(), ElementsAre("Charge7", "Charge6"));
    animator->Play(library->clips[2], 0.7f);
    animator->UpdateAnimation(0.2f);
    // The way back starts at frame 6, so the end frames are not told twice. A round has 14 frames:
    // at 0.9 seconds count 9 gives frame 14 - 9 = 5.
    EXPECT_THAT(Told(), ElementsAre("Sway7", "Sway6", "Sway5"));
    animator->UpdateAnimation(0.5f);
    EXPECT_THAT(Told(), ElementsAre("Sway4", "Sway3", "Sway2", "Sway1", "Sway0"));
    animator->UpdateAnimation(0.1f);
    EXPECT_THAT(Told(), ElementsAre("Sway1"));
}

TEST_F(AnimatorTest, PlayingAgainKeepsTheTimeAndAMissingClipCompletes) {
    AddClip("Idle", WrapMode::Loop);
    animator->Play("Idle");
    animator->UpdateAnimation(0.35f);
    animator->Play("Idle");
    // Playing the clip that is already running doesn't rewind it.
    EXPECT_FLOAT_EQ(animator->ClipTimeSeconds(), 0.35f);
    Told();
    animator->Play("Dance");
    EXPECT_FALSE(animator->Playing());
    // Play with an unknown name stops the running clip at once, but its completion waits for the
    // next update, even one of no length.
    animator->UpdateAnimation(0);
    EXPECT_THAT(Told(), ElementsAre("Idle completed"));
}

TEST_F(AnimatorTest, AHandlerMayPlayTheNextClip) {
    AddClip("Attack", WrapMode::Once);
    AddClip("Damage", WrapMode::Once);
    // This handler comes after the fixture's, so Attack6 is recorded before the clip changes.
    animator->AnimationEventTriggered.Add([this](auto&, const ClipPtr& clip, int frame) {
        if (clip->name == "Attack" && frame == 6) animator->Play("Damage");
    });
    animator->Play("Attack");
    animator->UpdateAnimation(0.55f);
    Told();
    animator->UpdateAnimation(0.5f);
    // The update reaches 1.05 seconds, yet Attack7 is not told, because the handler has changed
    // the clip at frame 6.
    EXPECT_THAT(Told(), ElementsAre("Attack6", "Attack completed")) << "code that waits for the clip goes on";
    EXPECT_TRUE(animator->IsPlaying("Damage"));
    animator->UpdateAnimation(0.05f);
    // Damage begins at its own start. Had it been given the rest of the former update, later
    // frames would have been told here too.
    EXPECT_THAT(Told(), ElementsAre("Damage0"));
}

TEST_F(AnimatorTest, ReadsClipsFromText) {
    // The capture has to stand before ReadClips, since the warnings are counted at the end.
    engine::LogCapture log;
    // A # opens a comment at the start of a line, but belongs to the name within the atlas path.
    // Frames may share a line, and a colon separates a frame from what it sets off.
    const auto clips = ReadClips(R"(
        # the sample's foot soldier
        atlas TextureAtlas/Unit/Normal/Infantry_01/SPR_Normal#Infantry#01 Data/atlas0
        clip Attack_F fps=10 wrap=Once
        ready1_F windup_F
        strike_F : hit common=Damage effect=BeShotBy_Sword_Front@0.1,-0.2 shake=0.05,0.2 sound=7 sound=8
        clip Sleep_F wrap=Snoring
        lying_F
    )",
                                 "test");
    // Sleep_F has a faulty mode and frame, yet it is still returned as a clip. Its faults cost a
    // warning each.
    ASSERT_EQ(clips.size(), 2u);
    const kit2dSpriteAnimationClip& attack = *clips[0];
    EXPECT_EQ(attack.wrapMode, WrapMode::Once);
    ASSERT_EQ(attack.frames.size(), 3u);
    EXPECT_EQ(attack.frames[1].sprite().texture, attack.frames[2].sprite().texture);
    EXPECT_FALSE(attack.frames[1].triggerEvent);
    EXPECT_TRUE(attack.frames[2].triggerEvent);
    const kit2dCustomTrigger& trigger = attack.frames[2].customTrigger;
    EXPECT_TRUE(trigger.Hit);
    EXPECT_EQ(trigger.EffectList.at(0).Name, "BeShotBy_Sword_Front");
    EXPECT_EQ(trigger.EffectList.at(0).Position, (engine::Vec2{0.1f, -0.2f}));
    // The shake is written as intensity, then duration.
    EXPECT_EQ(trigger.CameraShake.Duration, 0.2f);
    // Repeated sound entries add up in the order in which they are written.
    EXPECT_THAT(trigger.AudioIDs, ElementsAre(7, 8));
    EXPECT_EQ(log.Count(engine::LogLevel::warning), 2)
        << "the clip names a mode and a frame that don't exist";
}

TEST_F(AnimatorTest, TakesItsLibraryFromAnotherTemplate) {
    Object* const unit = app.stage().Create("unit");
    auto* const shown = unit->Add<engine::SpriteRenderer>();
    auto* const own = unit->Add<kit2dSpriteAnimator>();
    // The unit has no library component of its own; the animator finds one through this path
    // during the first step.
    own->mAnimLibPath = "TextureAtlas/EventUnit/0000/ANI_EventUnit#0000";
    own->playAutomatically = true;
    app.Step();
    EXPECT_TRUE(own->IsPlaying("Ready_F"));
    EXPECT_TRUE(shown->sprite());
}

TEST_F(AnimatorTest, PausesAloneAndAllTogether) {
    AddClip("Idle", WrapMode::Loop);
    animator->Play("Idle");
    animator->Pause();
    animator->UpdateAnimation(0.2f);
    animator->Resume();
    kit2dSpriteAnimator::SetG_Paused(true);
    animator->UpdateAnimation(0.2f);
    // The common pause is static and would also hold the animators of later tests.
    kit2dSpriteAnimator::SetG_Paused(false);
    EXPECT_EQ(animator->ClipTimeSeconds(), 0);
    app.Step(11);
    // Eleven steps of the default 0.02 seconds make 0.22. The sum of floats isn't exact, hence the
    // tolerance.
    EXPECT_NEAR(animator->ClipTimeSeconds(), 0.22f, 0.001f);
}

TEST(CustomTrigger, OverridesWhatTheSourceUses) {
    kit2dCustomTrigger frame, shared;
    frame.CameraShake = {{}, true, 0.1f, 0.2f};
    frame.AudioIDs = {1};
    frame.AudioIDsAdded = {2};
    shared.Hit = true;
    shared.EffectList = {{{}, "Dust", {}}};
    shared.AudioIDsAdded = {3};
    // What the left side has set stays, and its gaps are filled from the right: the shake is the
    // frame's, the dust the shared trigger's. Added sounds are joined, left ones first.
    const kit2dCustomTrigger both = frame + shared;
    EXPECT_TRUE(both.Hit);
    EXPECT_EQ(both.CameraShake.Intensity, 0.1f);
    EXPECT_EQ(both.EffectList.size(), 1u);
    EXPECT_THAT(both.AudioIDs, ElementsAre(1));
    EXPECT_THAT(both.AudioIDsAdded, ElementsAre(2, 3));
}

TEST(CustomTrigger, DamageEffectsTakeThePostfix) {
    const auto name = kit2dCustomTrigger::GetOverridenDamageEffect;
    // Here the postfix goes in before the closing Front and Left stays.
    EXPECT_EQ(name("BeShotBy_Left_Arrow_Front", "Ice", "Damage"), "BeShotBy_Left_Arrow_Ice_Front");
    // A Blood effect loses both Left and Front and gets the postfix at its end.
    EXPECT_EQ(name("Blood_Left_Big_Front", "Ice", "DDamage"), "Blood_Big_Ice");
    // Block is no damage that changes the effect, so the name comes back as it was.
    EXPECT_EQ(name("Blood_Front", "Ice", "Block"), "Blood_Front");
    EXPECT_EQ(name("Blood_Front", "", "Damage"), "Blood_Front");
}

}  // namespace
