// What part of the scene is seen, and where on the screen. Cameras look straight at the plane; z plays no
// part.
#pragma once

#include "engine/drawing/texture.h"
#include "engine/objects/object.h"

namespace engine {

class Camera : public Component {
public:
    static void Describe(ComponentClass& type);
    // The first active one whose object is tagged "MainCamera", or the first of all.
    static Camera* Main();

    // Half the visible height in units of the scene.
    float size() const;
    void SetSize(float size) { m_size = size; }
    float aspect() const;  // width by height of what it draws on
    Rect View() const;     // the visible part of the scene

    // Screen places are pixels from the lower left corner, viewport places go from 0 to 1.
    Vec2 ScreenToWorld(Vec2 place) const { return ViewportToWorld(ScreenToViewport(place)); }
    Vec2 WorldToScreen(Vec2 place) const { return ViewportToScreen(WorldToViewport(place)); }
    Vec2 ViewportToWorld(Vec2 place) const;
    Vec2 WorldToViewport(Vec2 place) const;
    Vec2 ViewportToScreen(Vec2 place) const;
    Vec2 ScreenToViewport(Vec2 place) const;

    // Draws now, also when the camera is not active: for pictures that only change on request. Needs a
    // target.
    void Render();

    bool Sees(Name layer) const;
    // Keeps a layer, such as that of a UI root, from cameras that don't name it.
    static void Reserve(Name layer);

    int depth = 0;                 // later cameras draw over earlier ones
    bool takesInput = true;        // what it shows can be touched
    Rect viewport{0, 0, 1, 1};     // of the screen, or of the target
    std::vector<Name> layers;      // shows only these; all but the reserved when there are none …
    std::vector<Name> hidden;      // … and never these
    Color background{0, 0, 0, 0};  // what the viewport is filled with first; not at all when transparent
    Vec2 designSize;               // when set: at least this much is seen, whatever the shape of the screen
    std::shared_ptr<Texture> target;  // Texture::ForDrawing; the screen when there is none

protected:
    void OnAwake(bool awake) override;

private:
    Vec2 TargetSize() const;

    float m_size = 5;
};

}  // namespace engine
