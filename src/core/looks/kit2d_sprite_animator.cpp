/*
 * Moves a clock that counts frames and shows the sprite that belongs to it. Play chooses the clip,
 * sets the clock and shows a sprite at once, but leaves its trigger and completed events in
 * m_untold; UpdateAnimation hands those out before it moves the clock. After that a change of
 * frame goes through SetFrame, which raises the update event, and TellEvents, which raises those
 * of the frames passed on the way. Handlers may call Play in the middle of a step, so the step
 * works on its own copies of the clip and the previous frame.
 */
#include "core/looks/kit2d_sprite_animator.h"

#include "core/battle/random_generater.h"
#include "core/resource_manager.h"
#include "engine/application.h"

COMPONENT(kit2dSpriteAnimator)
COMPONENT(kit2dSpriteAnimatorNonTimeScale)

using WrapMode = kit2dSpriteAnimationClip::WrapMode;

void kit2dSpriteAnimator::Describe(engine::ComponentClass& type) {
    type.Field("library", &kit2dSpriteAnimator::m_library);
    type.Field("defaultClipId", &kit2dSpriteAnimator::DefaultClipId);
    type.Field("playAutomatically", &kit2dSpriteAnimator::playAutomatically);
    type.Field("mAnimLibPath", &kit2dSpriteAnimator::mAnimLibPath);
    type.Field("clipId", &kit2dSpriteAnimator::clipId);
    type.Operation("Play",
                   static_cast<void (kit2dSpriteAnimator::*)(std::string_view)>(&kit2dSpriteAnimator::Play));
    type.Operation("Stop", &kit2dSpriteAnimator::Stop);
}

// ---- Start

void kit2dSpriteAnimator::OnEnabled() {
    // There is nothing to draw on without a renderer, so the animator turns itself off.
    if (!object().Get<engine::SpriteRenderer>()) SetEnabled(false);
}

void kit2dSpriteAnimator::OnStarted() {
    ConnectResourceRef();
    if (playAutomatically) Play(GetClipById(DefaultClipId));
}

void kit2dSpriteAnimator::ConnectResourceRef() {
    // A library that is set already stays, except one on an object of this name, which gives way
    // to the library at mAnimLibPath.
    if (mAnimLibPath.empty() || (m_library && m_library->object().name() != "Kit2dDummyAnimation")) return;
    const auto* const holder = ResourceManager::instance().LoadResource<engine::Object>(mAnimLibPath);
    SetLibrary(holder ? holder->GetInChildren<kit2dSpriteAnimation>(true) : nullptr);
    const ClipPtr clip = GetClipById(clipId);
    // This sprite is shown even if nothing plays automatically.
    if (clip && !clip->Empty()) SetSprite(clip->frames[0]);
}

void kit2dSpriteAnimator::SetLibrary(kit2dSpriteAnimation* library) {
    // The clips of another object's library are put into one on this object, added if need be.
    // They replace those that it had.
    if (library && &library->object() != &object()) {
        auto* own = object().Get<kit2dSpriteAnimation>();
        if (!own) own = object().Add<kit2dSpriteAnimation>();
        own->clips = library->clips;
        library = own;
    }
    m_library = library;
}

// ---- Play

void kit2dSpriteAnimator::Play() {
    if (!m_currentClip) SetClip(GetClipById(DefaultClipId));
    Play(m_currentClip);
}

void kit2dSpriteAnimator::Play(std::string_view name) {
    const ClipPtr clip = GetClipByName(name);
    // An empty clip counts as a missing one here: it ends in a completed event and doesn't become
    // the current clip.
    Play(clip && !clip->Empty() ? clip : nullptr);
}

void kit2dSpriteAnimator::SetClip(const ClipPtr& clip) {
    // The clip is in place before the event goes out, so a handler that asks for CurrentClip gets
    // the new one.
    if (std::exchange(m_currentClip, clip) != clip) AnimationClipChanged.Raise(*this, clip);
}

void kit2dSpriteAnimator::Play(const ClipPtr& given, float startSeconds, float fps) {
    const ClipPtr clip = given;  // `given` may be a member of this animator, which is about to change
    if (!clip) {
        m_isPlaying = false;
        m_previousFrame = -1;
        // The event carries the clip that was current and stays so; if there was none,
        // TellWhatPlaySetOff passes an empty clip.
        m_untold.push_back({m_currentClip, -1});
        return;
    }
    if (fps <= 0) fps = clip->fps;
    m_clipFps = fps;
    // The running clip goes on, though at the speed set just before. A start time other than 0
    // does move it.
    if (startSeconds == 0 && IsPlaying(clip)) return;

    m_isPlaying = true;
    SetClip(clip);
    const int count = static_cast<int>(clip->frames.size());
    // Clip time counts frames: 0.5 seconds at 12 fps are 6.
    const float time = fps * startSeconds;
    // Clips without frames end here too, which keeps a count of 0 away from the random draw and
    // from count - 1.
    if (clip->wrapMode == WrapMode::Single || count == 0) {
        WarpTo(0);
        m_isPlaying = false;
    } else if (clip->wrapMode == WrapMode::RandomFrame || clip->wrapMode == WrapMode::RandomLoop) {
        WarpTo(static_cast<float>(RandomGenerater::Next(count, true)));
        if (clip->wrapMode == WrapMode::RandomFrame) {
            m_previousFrame = -1;
            m_isPlaying = false;
        }
    } else if (clip->wrapMode == WrapMode::Once && time >= static_cast<float>(count)) {
        WarpTo(static_cast<float>(count - 1));
        m_isPlaying = false;
    } else {
        WarpTo(time);
    }
}

void kit2dSpriteAnimator::StopAndResetFrame() {
    if (m_currentClip && !m_currentClip->Empty()) SetSprite(m_currentClip->frames[0]);
    Stop();
}

bool kit2dSpriteAnimator::IsPlaying(std::string_view clip) const {
    return m_isPlaying && m_currentClip && m_currentClip->name == clip;
}

float kit2dSpriteAnimator::ClipTimeSeconds() const {
    // m_clipFps is -1 until the first Play; the clip's own fps stands in, or 1 without a clip.
    const float fps = m_clipFps > 0 ? m_clipFps : m_currentClip ? m_currentClip->fps : 1;
    return m_clipTime / fps;
}

// ---- Frames

void kit2dSpriteAnimator::SetSprite(const kit2dSpriteAnimationFrame& frame) {
    if (auto* const renderer = object().Get<engine::SpriteRenderer>()) renderer->SetSprite(frame.sprite());
}

void kit2dSpriteAnimator::WarpTo(float time) {
    m_clipTime = time;
    const int count = static_cast<int>(m_currentClip->frames.size());
    if (count == 0) return;
    // A start beyond the end is brought into range: time 10 of 8 frames is frame 2.
    m_previousFrame = static_cast<int>(time) % count;
    const kit2dSpriteAnimationFrame& frame = m_currentClip->GetFrame(m_previousFrame);
    SetSprite(frame);
    if (frame.triggerEvent) m_untold.push_back({m_currentClip, m_previousFrame});
}

void kit2dSpriteAnimator::SetFrame(int frame) {
    const int previous = std::exchange(m_previousFrame, frame);
    if (frame == previous) return;
    SetSprite(m_currentClip->GetFrame(frame));
    AnimationFrameUpdated.Raise(*this, m_currentClip, frame, previous);
}

void kit2dSpriteAnimator::TellEvents(const ClipPtr& clip, int after, int last, int direction) {
    // Leaves out `after` and includes `last`: from 2 to 5 it tells 3, 4 and 5, so a long step
    // skips no event.
    if ((last - after) * direction <= 0) return;
    for (int i = after; i != last;) {
        i += direction;
        // Once a handler has played another clip, the further events of this clip no longer count.
        if (m_currentClip != clip) return;
        if (clip->GetFrame(i).triggerEvent) AnimationEventTriggered.Raise(*this, clip, i);
    }
}

void kit2dSpriteAnimator::TellWhatPlaySetOff() {
    // The list is emptied before the handlers run. What they set off by Play waits for the next
    // step and doesn't change the list being read.
    for (const Untold& untold : std::exchange(m_untold, {})) {
        static const ClipPtr none = std::make_shared<kit2dSpriteAnimationClip>();
        const ClipPtr& clip = untold.clip ? untold.clip : none;
        if (untold.frame < 0) {
            AnimationCompleted.Raise(*this, clip);
        } else {
            AnimationEventTriggered.Raise(*this, clip, untold.frame);
        }
    }
}

void kit2dSpriteAnimator::OnLateUpdate() { UpdateAnimation(FrameDelta()); }
float kit2dSpriteAnimator::FrameDelta() const { return engine::Application::instance().time().delta; }
float kit2dSpriteAnimatorNonTimeScale::FrameDelta() const {
    return engine::Application::instance().time().unscaledDelta;
}

void kit2dSpriteAnimator::UpdateAnimation(float seconds) {
    if (!m_untold.empty()) TellWhatPlaySetOff();
    if (!m_isPlaying || m_isPaused || s_allPaused || m_currentClip->Empty()) return;
    m_clipTime += m_clipFps * seconds;
    if (m_clipTime >= 500000) m_clipTime -= 500000;  // a float would soon stop counting single frames

    const ClipPtr clip = m_currentClip;
    const int time = static_cast<int>(m_clipTime), count = static_cast<int>(clip->frames.size());
    const int previous = m_previousFrame;
    switch (clip->wrapMode) {
        case WrapMode::Loop:
        case WrapMode::RandomLoop:
        case WrapMode::LoopSection: {
            // Held to the last frame, so that count - start is at least 1 and can divide.
            const int start =
                clip->wrapMode == WrapMode::LoopSection ? std::min(clip->loopStart, count - 1) : 0;
            // With start 2 and 6 frames, time 7 gives 2 + 5 % 4 = 3.
            const int frame = time < start ? time : start + (time - start) % (count - start);
            SetFrame(frame);
            // A lower frame means that the loop has come round: from 4 to 3 in that example it
            // tells 5, then 2 and 3.
            if (frame < previous) {
                TellEvents(clip, previous, count - 1, 1);
                TellEvents(clip, start - 1, frame, 1);
            } else {
                TellEvents(clip, previous, frame, 1);
            }
            break;
        }
        case WrapMode::Once:
            if (time < count) {
                SetFrame(time);
                TellEvents(clip, previous, time, 1);
                break;
            }
            SetFrame(count - 1);
            // Cleared before the events, so that a handler that plays the clip again isn't undone;
            // the check after them leaves its new frame alone.
            m_isPlaying = false;
            TellEvents(clip, previous, count - 1, 1);
            if (m_currentClip == clip && !m_isPlaying) m_previousFrame = -1;
            AnimationCompleted.Raise(*this, clip);
            break;
        case WrapMode::PingPong: {
            // 4 frames have a period of 6: times 0 to 6 show 0, 1, 2, 3, 2, 1, 0. A single frame
            // stays at 0.
            const int period = 2 * count - 2, place = period > 0 ? time % period : 0;
            // Frame 0 belongs to the way back, except at the very start.
            const bool isReturning = place >= count || (place == 0 && time > 0);
            const int frame = place >= count ? period - place : place;
            SetFrame(frame);
            TellEvents(clip, previous, frame, isReturning ? -1 : 1);
            break;
        }
        case WrapMode::RandomFrame:
        case WrapMode::Single:
            break;
    }
}
