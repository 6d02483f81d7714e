/*
 * Moves a focus between the widgets that can be tapped and draws a frame around the current one.
 * Move chooses among the targets that FindTapTargets finds on the screen at that moment. When a
 * step would leave a scroll list, the list is scrolled first and the direction kept in
 * m_afterScrolling, so that the following OnUpdate can repeat the step among the widgets that have
 * come into view. OnLateUpdate then lays the frame over the result.
 */
#include "ui/key_focus.h"

#include "core/looks/prefabs_lib.h"
#include "engine/device/collider.h"
#include "engine/device/pointers.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/graphics.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/widget.h"
#include "ui/construction.h"
#include "ui/widgets/buttons/button_dim.h"

using engine::Rect;
using engine::Vec2;

COMPONENT(KeyFocus)

static Rect BoundsOf(const engine::Object& widget) {
    const auto* const collider = widget.Get<engine::BoxCollider>();
    return collider ? collider->WorldBounds() : Rect();
}
static Rect Between(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }

Rect AreaOnScreen(const engine::Object& widget) {
    // There must be a UI camera; FindTapTargets and place check for it before they call this.
    const engine::Camera& camera = *Util::GetUICamera();
    const Rect area = BoundsOf(widget);
    return Between(camera.WorldToScreen({area.x, area.y}),
                   camera.WorldToScreen({area.x + area.width, area.y + area.height}));
}
Rect AreaOnRoot(const engine::Object& widget) {
    // The frame hangs on the UI root, so its place and size are needed in the root's own
    // coordinates instead of pixels.
    const engine::Placement& root = Util::GetUIRoot()->placement();
    const Rect area = BoundsOf(widget);
    return Between(root.Undo(Vec2{area.x, area.y}).xy(),
                   root.Undo(Vec2{area.x + area.width, area.y + area.height}).xy());
}

std::vector<TapTarget> FindTapTargets() {
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Camera* const camera = Util::GetUICamera();
    std::vector<TapTarget> targets;
    if (!camera || !pointers.enabled) return targets;
    for (const auto* const collider : engine::BoxCollider::FindIn(camera->View(), camera->object().layer())) {
        engine::Object& widget = collider->object();
        const Rect area = AreaOnScreen(widget);
        // The handler must sit on the widget itself: a part of a button that only passes its taps
        // up to a parent is no target of its own.
        const bool takesTaps = widget.FindOffering("OnClick") == &widget || widget.Get<engine::TextInput>();
        // What is covered at its centre, such as by a popup's veil, is left out.
        if (takesTaps && pointers.FindWidget(area.center()) == &widget) targets.push_back({&widget, area});
    }
    return targets;
}

// The nearest one in that direction; those in the same row or column come first.
static const TapTarget* Next(const std::vector<TapTarget>& targets, const TapTarget& from,
                             IntVector2 direction) {
    const TapTarget* next = nullptr;
    float least = 0;
    for (const TapTarget& target : targets) {
        const Vec2 way = target.area.center() - from.area.center();
        const Vec2 reach = (target.area.size() + from.area.size()) / 2;
        const float ahead = way.x * static_cast<float>(direction.x) + way.y * static_cast<float>(direction.y);
        const float aside = std::abs(direction.x != 0 ? way.y : way.x);
        const float gap = std::max(aside - (direction.x != 0 ? reach.y : reach.x), 0.0f);
        // Going right between widgets of 100 by 40, one that lies 120 ahead in the same row costs
        // 120. One that is 60 ahead and 80 aside has a gap of 40 and costs 60 + 20 + 160 = 240, so
        // the first wins though it is farther away.
        const float cost = ahead + aside / 4 + gap * 4;
        // Drops what lies behind or level with the start, and the start itself, whose way is 0. On
        // equal cost the one found first stays.
        if (ahead < 8 || (next && cost >= least)) continue;
        next = &target;
        least = cost;
    }
    return next;
}

void KeyFocus::Move(IntVector2 direction) {
    std::vector<TapTarget> targets = FindTapTargets();
    const Vec2 screen = engine::Graphics::Current().size();
    std::erase_if(targets, [&](const TapTarget& target) {
        const auto* const button = target.widget->Get<engine::Button>();
        const bool isGrey = target.widget->Get<ButtonDim>() || (button && !button->IsEnabled());
        const bool isEverywhere = target.area.width * target.area.height > screen.x * screen.y / 2;
        // The current widget stays even when it is grey, or the step would start over instead of
        // going on from it. Areas of more than half the screen are dropped in any case.
        return (isGrey && target.widget != m_widget) || isEverywhere;
    });
    const auto now = std::ranges::find(targets, m_widget, &TapTarget::widget);
    // Without a current target the direction is ignored: this key press only sets the focus.
    if (now == targets.end()) {
        // The first row of a list, or else what is nearest to the middle.
        const auto rank = [&](const TapTarget& target) {
            const bool isInList = target.widget->GetInParents<engine::ScrollView>() != nullptr;
            const Vec2 place = target.area.center();
            // False sorts before true, so widgets in lists come first and the second values are
            // compared only within one kind. In a list, height counts four times: (100, 500) gives
            // -1900 and beats (0, 400) with -1600.
            return std::pair(!isInList, isInList ? place.x - 4 * place.y : (place - screen / 2).Length());
        };
        const auto first = std::ranges::min_element(targets, {}, rank);
        m_widget = first == targets.end() ? nullptr : first->widget;
        return;
    }
    const TapTarget* const next = Next(targets, *now, direction);
    const auto* const list = m_widget->GetInParents<engine::ScrollView>();
    const bool leavesList = list && (!next || !next->widget->IsChildOf(list->object()));
    // If the list can scroll, the focus waits for the repeated step. If that step would still
    // leave the list, the focus stays where it is; only a list that can't scroll lets it out at
    // once.
    if (leavesList && !m_afterScrolling && Scroll(direction))
        m_afterScrolling = direction;
    else if (next && !(leavesList && m_afterScrolling))
        m_widget = next->widget;
}

// Moves the list around the widget by the widget's size; false at its end.
bool KeyFocus::Scroll(IntVector2 direction) const {
    auto* const list = m_widget->GetInParents<engine::ScrollView>();
    using enum engine::ScrollView::Movement;
    if (!list->ShouldMove() || list->movement == (direction.x != 0 ? vertical : horizontal)) return false;
    const Vec2 before = list->object().localPosition().xy();
    const Vec2 size = m_widget->Get<engine::BoxCollider>()->size();
    // The content moves against the direction, so that what lies ahead comes into view. The
    // collider is there because focused widgets come from FindTapTargets.
    list->MoveBy({static_cast<float>(-direction.x) * size.x, static_cast<float>(-direction.y) * size.y});
    list->RestrictWithinBounds(true);
    // Measured after the list was held within its bounds: at its end it hardly moves, which gives
    // false and lets Move leave the list.
    return (list->object().localPosition().xy() - before).Length() > 1;
}

std::optional<Vec2> KeyFocus::place() const {
    if (!m_widget || !m_widget->IsActive() || !Util::GetUICamera()) return std::nullopt;
    const Vec2 middle = AreaOnScreen(*m_widget).center();
    // The same test as for the targets, so a widget that gets covered later loses its place but is
    // still remembered.
    if (engine::Pointers::Current().FindWidget(middle) != m_widget) return std::nullopt;
    return middle;
}

void KeyFocus::OnUpdate() {
    if (!m_afterScrolling) return;
    if (m_widget) Move(*m_afterScrolling);
    // Reset only after the step, because Move reads it to know that it must not scroll a second
    // time.
    m_afterScrolling.reset();
}

// The frame goes with its widget, and is gone as long as something lies over that.
void KeyFocus::OnLateUpdate() {
    const bool isSeen = place().has_value();
    // Made when a widget is first seen, and again if the frame has been destroyed; in between it
    // is only hidden.
    if (isSeen && !m_frame) m_frame = Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/KeyFocus"));
    if (!m_frame) return;
    m_frame->SetActive(isSeen);
    if (!isSeen) return;
    // Worked out in each frame, since the widget may move, as in a scrolling list.
    const Rect area = AreaOnRoot(*m_widget);
    m_frame->SetLocalPosition(area.center());
    if (auto* const frame = m_frame->Get<engine::Widget>()) frame->SetSize(area.size());
}
