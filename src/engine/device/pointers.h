// Finds what lies under the fingers and the mouse, and tells it. Of several colliders the one in front
// counts, in the order of drawing.
//
// An object below a UIRoot hears, on every component that offers the operation:
//     OnHover(bool)               the mouse, or a finger that came down on it, is over it or has left
//     OnPress(bool)               pressed, released
//     OnClick, OnDoubleClick      released where it was pressed
//     OnSelect(bool)              the last one tapped: what is typed goes to it
// The nearest object from there upwards that offers OnDrag hears
//     OnGrab(bool), OnDrag        pressed or released; moved by pointer.move
// and the one that offers it OnScroll(float), the wheel. Handlers read Pointers::current for places.
//
// Other objects hear, as the cameras show them and also while widgets lie above (ask IsOverUI):
//     OnMouseDown, OnMouseUp, OnMouseUpAsButton, OnPointerClick(int)
// The last two when released where it was pressed; the number counts quick clicks in a row.
#pragma once

#include "engine/device/input.h"
#include "engine/objects/object.h"

namespace engine {

class BoxCollider;
class Camera;

// A finger, or the mouse.
struct Pointer {
    static constexpr int mouse = -1;  // the id of the mouse while no button is held

    int id = mouse;
    Vec2 position;  // screen pixels
    Vec2 pressedAt;
    Vec2 place;  // the place in the scene, as the camera shows it in which the pointer was pressed
    Vec2 move;   // the movement in this frame, in the same scene
    Ref<Object> hovered, pressed, dragged;
    Ref<Object> pressedInWorld;
    Ref<Camera> camera;
    bool isDragging = false;
    bool mayClick = true;  // handlers that make something else of the press set this to false
};

class Pointers {
public:
    static Pointers& Current();  // the pointers of the running application

    // Switches all widgets. While it is off, only releases are told.
    bool enabled = true;

    // The pointer whose event is being told, else none.
    Pointer* current() const { return m_current; }
    // Whether the current pointer, or else the latest one, is over a widget; and which one.
    bool IsOverUI() const { return m_isOverUI; }
    Ref<Object> hovered;

    Object* selected() const { return m_selected; }
    void Select(Object* object);

    // The object that a touch at that place of the screen would reach.
    Object* FindWidget(Vec2 position) const { return Find(position, true).object; }
    Object* FindInWorld(Vec2 position) const { return Find(position, false).object; }

    void Update(const Input& input);  // once a frame

private:
    friend class BoxCollider;
    struct Hit {
        Object* object = nullptr;
        Camera* camera = nullptr;
    };
    struct Click {
        Ref<Object> object;
        double time = 0;
        int count = 0;
    };

    Hit Find(Vec2 position, bool ofUI) const;
    Hit LookUnder(const Pointer& pointer);
    void Follow(Pointer& pointer, const Touch& touch);
    void Hover(Pointer& pointer, Object* object);
    void Press(Pointer& pointer, const Hit& hit);
    void Release(Pointer& pointer, Object* under, bool canceled);
    static int CountClicks(Click& last, Object* object);

    std::vector<BoxCollider*> m_colliders;
    std::vector<Pointer> m_pointers;
    Pointer* m_current = nullptr;
    bool m_isOverUI = false;
    Ref<Object> m_selected;
    Click m_lastClick, m_lastWorldClick;
};

}  // namespace engine
