// Plays the clips of a library on the sprite of its object.
#pragma once

#include "core/looks/kit2d_sprite_animation.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/callback.h"

class kit2dSpriteAnimator : public engine::Component {
public:
    using ClipPtr = kit2dSpriteAnimation::ClipPtr;
    static void Describe(engine::ComponentClass& type);

    kit2dSpriteAnimation* Library() const { return m_library; }
    // The library may belong to another object, such as a template, that goes earlier: the animator keeps the
    // clips alive.
    void SetLibrary(kit2dSpriteAnimation* library);
    const ClipPtr& CurrentClip() const { return m_currentClip; }

    // Plays the clip from its beginning, unless it is running already. Without a clip, or with one that is
    // missing, only the completed event comes. What Play sets off is told with the animator's next step,
    // never within the call, so that the caller can listen to it afterwards.
    void Play();
    void Play(std::string_view clip);
    void Play(const ClipPtr& clip, float startSeconds = 0, float fps = 0);  // fps 0: the clip's own
    void Stop() { m_isPlaying = false; }
    void StopAndResetFrame();
    void Pause() { m_isPaused = true; }
    void Resume() { m_isPaused = false; }
    bool Playing() const { return m_isPlaying; }
    bool Paused() const { return m_isPaused; }
    bool IsPlaying(const ClipPtr& clip) const { return m_isPlaying && clip && m_currentClip == clip; }
    bool IsPlaying(std::string_view clip) const;
    static bool g_Paused() { return s_allPaused; }
    static void SetG_Paused(bool paused) { s_allPaused = paused; }
    float ClipTimeSeconds() const;

    ClipPtr GetClipByName(std::string_view name) const {
        return m_library ? m_library->GetClipByName(name) : nullptr;
    }
    int GetClipIdByName(std::string_view name) const {
        return m_library ? m_library->GetClipIdByName(name) : -1;
    }
    ClipPtr GetClipById(int id) const { return m_library ? m_library->GetClipById(id) : nullptr; }

    void UpdateAnimation(float seconds);

    engine::Event<kit2dSpriteAnimator&, const ClipPtr&> AnimationCompleted, AnimationClipChanged;
    engine::Event<kit2dSpriteAnimator&, const ClipPtr&, int> AnimationEventTriggered;  // the frame
    engine::Event<kit2dSpriteAnimator&, const ClipPtr&, int, int>
        AnimationFrameUpdated;  // the frame, the last one

    int DefaultClipId = 0;
    bool playAutomatically = false;
    // The path of another template whose library is used, and the clip that is shown at first.
    std::string mAnimLibPath;
    int clipId = 0;

protected:
    void OnEnabled() final;
    void OnStarted() final;
    void OnLateUpdate() final;
    virtual float FrameDelta() const;

private:
    void ConnectResourceRef();
    void SetClip(const ClipPtr& clip);
    void SetSprite(const kit2dSpriteAnimationFrame& frame);
    void SetFrame(int frame);
    void WarpTo(float time);
    void TellEvents(const ClipPtr& clip, int after, int last, int direction);
    void TellWhatPlaySetOff();

    engine::Ref<kit2dSpriteAnimation> m_library;
    ClipPtr m_currentClip;
    float m_clipTime = 0;  // in frames
    float m_clipFps = -1;
    int m_previousFrame = -1;
    bool m_isPlaying = false, m_isPaused = false;
    static inline bool s_allPaused = false;

    struct Untold {
        ClipPtr clip;
        int frame;  // -1: the clip was completed
    };
    std::vector<Untold> m_untold;
};

// An animator that goes on at its own pace while the game is paused or runs faster.
class kit2dSpriteAnimatorNonTimeScale : public kit2dSpriteAnimator {
protected:
    float FrameDelta() const override;
};
