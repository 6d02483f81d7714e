/*
 * Turns the touches and the mouse of a frame into messages to the objects under them. Update
 * matches each touch to a Pointer that lives on between frames, and Follow takes it through press,
 * movement and release. Find picks the target by camera, then by order of drawing; widgets and
 * other objects are searched apart, so one press may reach one of each.
 */
#include "engine/device/pointers.h"

#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawable.h"
#include "engine/widgets/ui_root.h"

namespace engine {
namespace {

constexpr double quickClick = 0.35;  // seconds between the clicks of a double click
constexpr float dragStart = 12;  // how far a press may slip before it counts as a drag, on a screen 720 high

// The object's drawable that is drawn first, so that its own colliders lie in front of it.
void FindLowest(const Object& object, std::optional<Graphics::Order>& lowest) {
    for (int i = 0; i < object.childCount(); ++i) {
        const Object& child = *object.Child(i);
        if (!child.IsActive()) continue;
        if (const Drawable* const drawable = child.Get<Drawable>()) {
            const Graphics::Order order = Graphics::Current().OrderOf(*drawable);
            if (!lowest || order < *lowest) lowest = order;
        }
        FindLowest(child, lowest);
    }
}

// A collider lies as deep as the drawable of its object, or below the drawables that the object holds.
Graphics::Order DepthOf(const Object& object) {
    const Graphics& graphics = Graphics::Current();
    if (const Drawable* const own = object.Get<Drawable>()) return graphics.OrderOf(*own);
    const DrawGroup* const group = object.GetInParents<DrawGroup>();
    std::optional<Graphics::Order> lowest;
    // An object that carries the group itself isn't searched; it takes the group's own place
    // further down.
    if (!group || &group->object() != &object) FindLowest(object, lowest);
    if (lowest) return *lowest;
    if (!group) return {0, 0, 0, 0, 0, object.id()};
    constexpr int below = std::numeric_limits<int>::min();
    return {graphics.SortingLayer(group->sortingLayer()), group->depth(), group->object().id(), below, 0, 0};
}

Object* Offering(Object* object, std::string_view operation) {
    return object ? object->FindOffering(operation) : nullptr;
}

void Tell(Object* object, std::string_view operation, const Value& argument = {}) {
    if (object) object->Send(operation, argument);
}

}  // namespace

Pointers& Pointers::Current() { return Application::instance().pointers(); }

Pointers::Hit Pointers::Find(Vec2 position, bool ofUI) const {
    const auto& cameras = Graphics::Current().cameras();
    Hit hit;
    for (Camera* const camera : cameras) {
        // A camera counts as hit only when a collider was found through it, so a camera of greater
        // depth that shows nothing there leaves the earlier hit alone. At equal depth the later
        // camera wins.
        if (!camera->takesInput || camera->target || (hit.camera && camera->depth < hit.camera->depth))
            continue;
        if (!Rect{0, 0, 1, 1}.Contains(camera->ScreenToViewport(position))) continue;
        const Vec2 place = camera->ScreenToWorld(position);
        // Orders are compared within one camera only: the first collider found here replaces the
        // hit of an earlier camera, whatever its order.
        std::optional<Graphics::Order> front;
        for (BoxCollider* const collider : m_colliders) {
            const Object& object = collider->object();
            if (!collider->Contains(place) || !camera->Sees(object.layer()) ||
                (object.GetInParents<UIRoot>() != nullptr) != ofUI)
                continue;
            const Graphics::Order order = DepthOf(object);
            // Of two equal orders the collider later in the list wins.
            if (front && order < *front) continue;
            front = order;
            hit = {&collider->object(), camera};
        }
    }
    return hit;
}

void Pointers::Select(Object* object) {
    if (m_selected == object) return;
    Object* const old = m_selected;
    // Stored before the messages, so that a handler asking for selected() already gets the new
    // object.
    m_selected = object;
    Tell(old, "OnSelect", false);
    Tell(m_selected, "OnSelect", true);
}

int Pointers::CountClicks(Click& last, Object* object) {
    const double now = Application::instance().time().sinceStart;
    // The gap is measured from the last click, not from the first of the row. Clicks on one object
    // at 1.0, 1.2 and 1.5 seconds count 1, 2 and 3; another at 1.9 starts again at 1.
    const bool follows = last.object == object && now - last.time < quickClick;
    last = {object, now, follows ? last.count + 1 : 1};
    return last.count;
}

void Pointers::Update(const Input& input) {
    const auto& touches = input.touches();
    std::erase_if(m_pointers, [&](const Pointer& pointer) {
        return pointer.id != Pointer::mouse &&
               std::ranges::find(touches, pointer.id, &Touch::id) == touches.end();
    });
    for (const Touch& touch : touches) {
        auto place = std::ranges::find(m_pointers, touch.id, &Pointer::id);
        if (place == m_pointers.end() && input.hasMouse())  // the mouse hovered until now
            place = std::ranges::find(m_pointers, Pointer::mouse, &Pointer::id);
        // An insertion may move the whole vector, so m_current takes the address only after it.
        if (place == m_pointers.end()) place = m_pointers.insert(place, Pointer());
        m_current = &*place;
        m_current->id = touch.id;
        Follow(*m_current, touch);
        // The released button turns the pointer back into the hovering mouse, which also keeps it
        // from being erased in the next frame. A lifted finger hovers no more.
        if (input.hasMouse() && !touch.IsDown()) {
            m_current->id = Pointer::mouse;
        } else if (!touch.IsDown()) {
            Hover(*m_current, nullptr);
        }
    }
    if (touches.empty() && input.hasMouse()) {
        auto place = std::ranges::find(m_pointers, Pointer::mouse, &Pointer::id);
        if (place == m_pointers.end()) place = m_pointers.insert(place, Pointer());
        m_current = &*place;
        m_current->position = input.pointer();
        // The search runs even while widgets are off, so that IsOverUI stays up to date.
        Object* const under = LookUnder(*m_current).object;
        Hover(*m_current, enabled ? under : nullptr);
        if (enabled && input.wheel() != 0) Tell(Offering(under, "OnScroll"), "OnScroll", input.wheel());
    }
    m_current = nullptr;
}

Pointers::Hit Pointers::LookUnder(const Pointer& pointer) {
    const Hit hit = Find(pointer.position, true);
    m_isOverUI = hit.object != nullptr;
    hovered = hit.object;
    return hit;
}

void Pointers::Hover(Pointer& pointer, Object* object) {
    if (pointer.hovered == object) return;
    Object* const old = pointer.hovered;
    pointer.hovered = object;
    Tell(old, "OnHover", false);
    Tell(pointer.hovered, "OnHover", true);
}

void Pointers::Follow(Pointer& pointer, const Touch& touch) {
    pointer.position = touch.position;
    const Hit hit = LookUnder(pointer);
    if (touch.phase == TouchPhase::began) {
        Press(pointer, hit);
        return;
    }
    // The camera of the press stays in charge even when the pointer leaves its part of the screen.
    // If no widget was hit there is no camera, and move stays zero.
    if (pointer.camera) {
        const Vec2 place = pointer.camera->ScreenToWorld(pointer.position);
        pointer.move = place - pointer.place;
        pointer.place = place;
    }
    // On a screen 1440 high the limit is 12 * 1440 / 720 = 24 pixels. Once passed, the press
    // remains a drag, even if the pointer comes back.
    const float slip = dragStart * Graphics::Current().size().y / 720;
    if ((pointer.position - pointer.pressedAt).Length() > slip) pointer.isDragging = true;
    // A pointer that slides onto another widget hovers neither; back on the pressed one it hovers
    // again.
    Hover(pointer, enabled && hit.object == pointer.pressed ? hit.object : nullptr);
    if (enabled && pointer.isDragging && pointer.move != Vec2()) Tell(pointer.dragged, "OnDrag");
    if (!touch.IsDown()) Release(pointer, hit.object, touch.phase == TouchPhase::canceled);
}

void Pointers::Press(Pointer& pointer, const Hit& hit) {
    pointer.pressedAt = pointer.position;
    pointer.camera = hit.camera;
    pointer.place = hit.camera ? hit.camera->ScreenToWorld(pointer.position) : Vec2();
    pointer.move = {};
    pointer.isDragging = false;
    pointer.mayClick = true;
    pointer.pressed = enabled ? hit.object : nullptr;
    pointer.dragged = Offering(pointer.pressed, "OnDrag");
    Hover(pointer, pointer.pressed);
    Tell(pointer.dragged, "OnGrab", true);
    Tell(pointer.pressed, "OnPress", true);

    pointer.pressedInWorld = FindInWorld(pointer.position);
    Tell(pointer.pressedInWorld, "OnMouseDown");
}

void Pointers::Release(Pointer& pointer, Object* under, bool canceled) {
    // The pointer is emptied before anyone is told. The ends of grab and press are told even if
    // the touch was canceled or widgets are off.
    const Ref<Object> pressed = std::exchange(pointer.pressed, nullptr);
    Tell(std::exchange(pointer.dragged, nullptr), "OnGrab", false);
    Tell(pressed, "OnPress", false);
    if (enabled && !canceled && pointer.mayClick && pressed == under) {
        // A tap on empty space, with both null, clears the selection; a drag that began and ended
        // there leaves it.
        if (pressed || !pointer.isDragging) Select(pressed);
        if (pressed) {
            const int count = CountClicks(m_lastClick, pressed);
            Tell(pressed, "OnClick");
            // Four quick clicks make two double clicks, at the second and the fourth.
            if (count % 2 == 0) Tell(pressed, "OnDoubleClick");
        }
    }

    const Ref<Object> inWorld = std::exchange(pointer.pressedInWorld, nullptr);
    Tell(inWorld, "OnMouseUp");
    if (!inWorld || canceled || FindInWorld(pointer.position) != inWorld) return;
    const int count = CountClicks(m_lastWorldClick, inWorld);
    Tell(inWorld, "OnMouseUpAsButton");
    Tell(inWorld, "OnPointerClick", count);
}

}  // namespace engine
