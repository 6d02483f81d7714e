// Small animations that stand in templates: they run by themselves when their object is shown.
//
//     <TweenAlpha from="1" to="0" delay="1.5" duration="0.5"/>
//     <TweenPosition from="0,-80" to="0,0" duration="0.25" easeType="easeOutCubic"/>
//
// One that has arrived switches itself off, so "still enabled" means "still running". They follow real time
// unless told otherwise: screens move while the game stands still.
#pragma once

#include "engine/drawing/tint.h"
#include "engine/objects/tween.h"

namespace engine {

class Tweener : public Component {
public:
    static void Describe(ComponentClass& type);

    float delay = 0;
    float duration = 1;
    EaseType easeType = EaseType::linear;
    LoopType loopType = LoopType::none;
    bool ignoreTimeScale = true;
    Event<> finished;

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    // Shows the first moment and waits the delay anew.
    void ResetToBeginning();

    void OnEnabled() final;
    void OnUpdate() final;

protected:
    virtual void Apply(float share) = 0;

private:
    void Play(bool forward);

    float m_waited = 0;
    float m_share = 0;
    bool m_isForward = true;
};

class TweenAlpha : public Tweener {
public:
    static void Describe(ComponentClass& type);
    float from = 0, to = 1;

private:
    void Apply(float share) override { SetAlpha(object(), Lerp(from, to, share)); }
};

class TweenColor : public Tweener {
public:
    static void Describe(ComponentClass& type);
    Color from, to;

private:
    void Apply(float share) override { SetColor(object(), Lerp(from, to, share), false); }
};

class TweenPosition : public Tweener {
public:
    static void Describe(ComponentClass& type);
    Vec3 from, to;

private:
    void Apply(float share) override { object().SetLocalPosition(Lerp(from, to, share)); }
};

class TweenScale : public Tweener {
public:
    static void Describe(ComponentClass& type);
    Vec2 from{1, 1}, to{1, 1};

private:
    void Apply(float share) override { object().SetLocalScale(Lerp(from, to, share)); }
};

class TweenRotation : public Tweener {
public:
    static void Describe(ComponentClass& type);
    float from = 0, to = 0;

private:
    void Apply(float share) override { object().SetLocalRotation(Lerp(from, to, share)); }
};

}  // namespace engine
