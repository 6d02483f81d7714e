/*
 * Scrolls a panel by moving its object one way and the clip offset the other, so that the window
 * stays where it is. Movements pass through MoveBy, which also brings the bars up to date. Drags
 * and wheel notches set m_speed, and OnUpdate carries on from there: a held list only loses speed,
 * a returning one follows WayBack, and otherwise it glides until it rests. DragScrollView passes
 * grabs, drags and notches on to a scroll view, so that other objects can move it.
 */
#include "engine/widgets/scroll_view.h"

#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/widgets/progress_bar.h"

namespace engine {

COMPONENT(ScrollView)
COMPONENT(DragScrollView)

namespace {

constexpr float glide = 3.5f;          // how fast a thrown list slows down, a second
constexpr float spring = 12;           // how fast it comes back from beyond its end
constexpr float slowest = 15;          // units a second below which it rests
constexpr float wheelStep = 90;        // units a notch
constexpr float barsFadeAfter = 0.6f;  // seconds

}  // namespace

bool ReadField(Object&, std::string_view text, ScrollView::Movement& value) {
    return ReadNamed(text, {"horizontal", "vertical", "unrestricted"}, value);
}
bool ReadField(Object&, std::string_view text, ScrollView::DragEffect& value) {
    return ReadNamed(text, {"none", "momentum", "momentumAndSpring"}, value);
}
bool ReadField(Object&, std::string_view text, ScrollView::ShowBars& value) {
    return ReadNamed(text, {"always", "onlyIfNeeded", "whenDragging"}, value);
}

void ScrollView::Describe(ComponentClass& type) {
    type.Field("movement", &ScrollView::movement);
    type.Field("dragEffect", &ScrollView::dragEffect);
    type.Field("showBars", &ScrollView::showBars);
    type.Field("positionOnReset", &ScrollView::positionOnReset);
    type.Field("horizontalBar", &ScrollView::m_horizontalBar);
    type.Field("verticalBar", &ScrollView::m_verticalBar);
    type.Field("dragFinish", &ScrollView::dragFinished);
    type.Operation("OnGrab", &ScrollView::OnGrab);
    type.Operation("OnDrag", &ScrollView::OnDrag);
    type.Operation("OnScroll", &ScrollView::OnScroll);
}

void ScrollView::OnCreated() {
    object().GetOrAdd<Panel>();
    object().GetOrAdd<BoxCollider>();  // covers the window, so that gaps can be dragged
    for (ScrollBar* const bar : {m_horizontalBar.get(), m_verticalBar.get()})
        if (bar) bar->changed.Add({this, &ScrollView::FollowBars});
}

Rect ScrollView::bounds() const {
    // Bounds that were set take the place of measuring. Otherwise the children are measured anew
    // at each call, and without widgets the result is an empty rectangle.
    if (m_bounds) return *m_bounds;
    std::optional<Rect> all;
    for (int i = 0; i < object().childCount(); ++i) {
        const auto one = BoundsOfWidgets(object(), *object().Child(i));
        if (one) all = all ? all->With(*one) : one;
    }
    return all.value_or(Rect());
}

Vec2 ScrollView::Allowed(Vec2 move) const {
    return {movement == Movement::vertical ? 0 : move.x, movement == Movement::horizontal ? 0 : move.y};
}

bool ScrollView::ShouldMove() const {
    const Vec2 more = Allowed(bounds().size() - panel().viewSize);
    return more.x > 0.5f || more.y > 0.5f;
}

void ScrollView::MoveBy(Vec2 move) {
    if (move == Vec2()) return;
    object().SetLocalPosition(object().localPosition() + move);
    panel().clipOffset -= move;
    UpdateBars();
}

Vec2 ScrollView::WayBack() const {
    const Rect all = bounds(), window = panel().View();
    const auto back = [](float low, float length, float from, float size, float start) {
        if (length <= size) return from + (size - length) * start - low;
        // At most one of the two terms counts, as the content is longer than the window. Window 0
        // to 400, content 1000 long: beginning at 50 it goes back by -50, ending at 300 by 100.
        return std::max(0.0f, from + size - low - length) + std::min(0.0f, from - low);
    };
    // Content that fits lies at the side where it begins.
    return Allowed({back(all.x, all.width, window.x, window.width, positionOnReset.x),
                    back(all.y, all.height, window.y, window.height, 1 - positionOnReset.y)});
}

bool ScrollView::RestrictWithinBounds(bool atOnce) {
    const Vec2 back = WayBack();
    if (back.Length() < 0.1f) return false;
    if (atOnce) {
        Stop();
        MoveBy(back);
    } else {
        // OnUpdate then draws the content back over several frames.
        m_isReturning = true;
    }
    return true;
}

void ScrollView::ScrollTo(Vec2 part) {
    const Rect all = bounds(), window = panel().View();
    const Vec2 more = all.size() - window.size();
    // Where the window's lower left corner should lie in the content. Content from y -1000 to 0,
    // window 400 high: part 0 gives -400, the top; part 1 gives -1000, the bottom.
    const Vec2 corner{all.x + part.x * more.x, all.y + (1 - part.y) * more.y};
    Stop();
    MoveBy(Allowed(Vec2{window.x, window.y} - corner));
    // MoveBy leaves the bars alone when there is nothing to move.
    UpdateBars();
}

void ScrollView::ResetPosition() {
    if (IsActive()) ScrollTo(positionOnReset);
}

void ScrollView::Stop() {
    m_speed = {};
    m_isReturning = false;
}

void ScrollView::UpdateBars() {
    if (!m_horizontalBar && !m_verticalBar) return;
    const Rect all = bounds(), window = panel().View();
    // Setting a bar's value raises changed, which calls FollowBars; without this mark the bars
    // would scroll the content that they are following.
    m_isUpdatingBars = true;
    const auto update = [&](ScrollBar* bar, float length, float size, float before) {
        if (!bar) return;
        const float more = length - size;
        bar->SetShownPart(length > 0 ? size / length : 1);
        // Content 1000, window 400, 150 of it passed: the bar shows a part of 0.4 and the value
        // 150 / 600 = 0.25.
        bar->SetValue(more > 0 ? before / more : 0);
        if (showBars == ShowBars::onlyIfNeeded) bar->object().SetActive(more > 0.5f);
    };
    update(m_horizontalBar, all.width, window.width, window.x - all.x);
    update(m_verticalBar, all.height, window.height, all.y + all.height - window.y - window.height);
    m_isUpdatingBars = false;
    m_barsShownFor = barsFadeAfter;
}

void ScrollView::FollowBars() {
    if (m_isUpdatingBars) return;
    // A missing bar counts as 0, the left or upper end; ScrollTo drops the axis in which movement
    // isn't allowed.
    ScrollTo({m_horizontalBar ? m_horizontalBar->value() : 0, m_verticalBar ? m_verticalBar->value() : 0});
}

void ScrollView::OnGrab(bool grabbed) {
    if (!IsActive()) return;
    m_isGrabbed = grabbed;
    Pointer* const pointer = Pointers::Current().current();
    if (grabbed) {
        // A finger that stops a moving list means nothing else.
        if (pointer && m_speed.Length() > slowest * 4) pointer->mayClick = false;
        Stop();
        return;
    }
    // With momentum the speed is kept at release, and OnUpdate glides on with it.
    if (dragEffect == DragEffect::none) Stop();
    if (dragEffect == DragEffect::momentumAndSpring) RestrictWithinBounds(false);
    if (pointer && pointer->isDragging) dragFinished.Raise();
}

void ScrollView::OnDrag() {
    Pointer* const pointer = Pointers::Current().current();
    if (!pointer || !IsActive() || !ShouldMove()) return;
    pointer->mayClick = false;
    const auto inParent = [this](Vec2 place) {
        return object().parent() ? object().parent()->placement().Undo(place).xy() : place;
    };
    // Both ends of the move are converted and then subtracted, so the parent's own position
    // cancels out while its scale still counts.
    const Vec2 move = Allowed(inParent(pointer->place) - inParent(pointer->place - pointer->move));
    // The lower limit keeps a frame of no length from dividing by zero.
    const float seconds = std::max(Application::instance().time().unscaledDelta, 0.001f);
    // Blends in the new speed, so one uneven frame doesn't decide the throw: 10 units in 0.02
    // seconds are 500, and from rest that gives 300.
    m_speed = Lerp(m_speed, move / seconds, 0.6f);
    const bool isBeyond = dragEffect == DragEffect::momentumAndSpring && WayBack().Length() > 0.1f;
    // Beyond the end the content follows at half the pace; without the spring it is put back at
    // once below.
    MoveBy(isBeyond ? move * 0.5f : move);
    if (dragEffect != DragEffect::momentumAndSpring) MoveBy(WayBack());
}

void ScrollView::OnScroll(float notches) {
    if (!IsActive() || !ShouldMove()) return;
    // A glide covers its speed divided by glide, so a notch adds 90 * 3.5 = 315 and moves the
    // content by nearly 90 units. Notches in quick succession add up.
    m_speed += movement == Movement::horizontal ? Vec2{notches * wheelStep * glide, 0}
                                                : Vec2{0, -notches * wheelStep * glide};
}

void ScrollView::OnUpdate() {
    if (!std::exchange(m_hasShownBars, true)) UpdateBars();  // now that its content has found its place
    const float seconds = Application::instance().time().unscaledDelta;
    if (showBars == ShowBars::whenDragging && m_barsShownFor > 0) {
        m_barsShownFor = std::max(0.0f, m_barsShownFor - seconds);
        for (ScrollBar* const bar : {m_horizontalBar.get(), m_verticalBar.get()})
            if (Widget* const track = bar ? bar->object().Get<Widget>() : nullptr)
                track->SetAlpha(std::min(1.0f, m_barsShownFor * 4));
    }
    if (m_isGrabbed) {
        m_speed = m_speed * std::exp(-20 * seconds);  // a finger that rests before it lifts doesn't throw
        return;
    }
    if (m_isReturning) {
        const Vec2 back = WayBack();
        // The exponent makes the pace independent of the frame rate: at 1/60 second, 1 - exp(-0.2)
        // is about 0.18 of the way. The last half unit is taken in one go, as the curve alone
        // would never arrive.
        MoveBy(back.Length() < 0.5f ? back : back * (1 - std::exp(-spring * seconds)));
        if (back.Length() < 0.5f) Stop();
        return;
    }
    if (m_speed == Vec2()) return;
    MoveBy(m_speed * seconds);
    m_speed = m_speed * std::exp(-glide * seconds);
    const Vec2 back = WayBack();
    if (back.Length() > 0.1f && dragEffect == DragEffect::momentumAndSpring) {
        // Slows down much faster beyond the end, and below 300 gives way to the return, which no
        // longer uses the speed.
        m_speed = m_speed * std::exp(-spring * seconds * 2);
        if (m_speed.Length() < 300) m_isReturning = true;
    } else if (back.Length() > 0.1f) {
        // Without the spring the list stops dead at its end.
        MoveBy(back);
        Stop();
    }
    if (m_speed.Length() < slowest) m_speed = {};
}

void DragScrollView::Describe(ComponentClass& type) {
    type.Field("scrollView", &DragScrollView::scrollView);
    type.Operation("OnGrab", &DragScrollView::OnGrab);
    type.Operation("OnDrag", &DragScrollView::OnDrag);
    type.Operation("OnScroll", &DragScrollView::OnScroll);
}

ScrollView* DragScrollView::Target() const {
    // An inactive helper has no target, so its calls go nowhere. Otherwise the scroll view that
    // was set comes before one found among the parents.
    if (!IsActive()) return nullptr;
    return scrollView ? scrollView.get() : object().GetInParents<ScrollView>();
}
void DragScrollView::OnGrab(bool grabbed) {
    if (ScrollView* const target = Target()) target->OnGrab(grabbed);
}
void DragScrollView::OnDrag() {
    if (ScrollView* const target = Target()) target->OnDrag();
}
void DragScrollView::OnScroll(float notches) {
    if (ScrollView* const target = Target()) target->OnScroll(notches);
}

}  // namespace engine
