#include "engine/objects/tweener.h"

#include "engine/application.h"

namespace engine {

void Tweener::Describe(ComponentClass& type) {
    type.Field("delay", &Tweener::delay);
    type.Field("duration", &Tweener::duration);
    type.Field("easeType", &Tweener::easeType);
    type.Field("loopType", &Tweener::loopType);
    type.Field("ignoreTimeScale", &Tweener::ignoreTimeScale);
    type.Operation("PlayForward", &Tweener::PlayForward);
    type.Operation("PlayReverse", &Tweener::PlayReverse);
    type.Operation("ResetToBeginning", &Tweener::ResetToBeginning);
}

void Tweener::ResetToBeginning() {
    m_waited = 0;
    m_share = m_isForward ? 0 : 1;
    Apply(Ease(easeType, m_share));
}

void Tweener::Play(bool forward) {
    m_isForward = forward;
    SetEnabled(true);
}

void Tweener::OnEnabled() {
    if (delay <= 0) Apply(Ease(easeType, m_share));  // before anybody sees the template's own look
}

void Tweener::OnUpdate() {
    const Time& time = Application::instance().time();
    const float delta = ignoreTimeScale ? time.unscaledDelta : time.delta;
    if (m_waited < delay) {
        m_waited += delta;
        return;
    }
    const float step = duration > 0 ? delta / duration : 1;
    m_share = std::clamp(m_isForward ? m_share + step : m_share - step, 0.f, 1.f);
    Apply(Ease(easeType, m_share));
    if (m_share != (m_isForward ? 1 : 0)) return;
    if (loopType == LoopType::pingPong) {
        m_isForward = !m_isForward;
    } else if (loopType == LoopType::loop) {
        m_share = m_isForward ? 0 : 1;
    } else {
        SetEnabled(false);
        finished.Raise();
    }
}

namespace {

template <class T>
void DescribeEnds(ComponentClass& type) {
    Tweener::Describe(type);
    type.Field("from", &T::from);
    type.Field("to", &T::to);
}

}  // namespace

void TweenAlpha::Describe(ComponentClass& type) { DescribeEnds<TweenAlpha>(type); }
void TweenColor::Describe(ComponentClass& type) { DescribeEnds<TweenColor>(type); }
void TweenPosition::Describe(ComponentClass& type) { DescribeEnds<TweenPosition>(type); }
void TweenScale::Describe(ComponentClass& type) { DescribeEnds<TweenScale>(type); }
void TweenRotation::Describe(ComponentClass& type) { DescribeEnds<TweenRotation>(type); }

COMPONENT(TweenAlpha)
COMPONENT(TweenColor)
COMPONENT(TweenPosition)
COMPONENT(TweenScale)
COMPONENT(TweenRotation)

}  // namespace engine
