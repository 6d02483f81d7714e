// A camera: the part of the scene that is seen, and where on the screen. Cameras look straight at the plane;
// z plays no part.
#pragma once

#include "engine/drawing/texture.h"
#include "engine/objects/object.h"

namespace engine {

class Camera : public Component {
public:
    static void Describe(ComponentClass& type);
    // The first active camera whose object is tagged "MainCamera", or the first of all.
    static Camera* Main();

    // Half the visible height in units of the scene.
    float size() const;
    void SetSize(float size) { m_size = size; }
    float aspect() const;  // width by height of the screen or the target
    Rect View() const;     // the visible part of the scene

    // Screen places are pixels from the lower left corner, viewport places go from 0 to 1.
    Vec2 ScreenToWorld(Vec2 place) const { return ViewportToWorld(ScreenToViewport(place)); }
    Vec2 WorldToScreen(Vec2 place) const { return ViewportToScreen(WorldToViewport(place)); }
    Vec2 ViewportToWorld(Vec2 place) const;
    Vec2 WorldToViewport(Vec2 place) const;
    Vec2 ViewportToScreen(Vec2 place) const;
    Vec2 ScreenToViewport(Vec2 place) const;

    // Draws now, also when the camera isn't active: for pictures that change on request only. Needs a target.
    void Render();

    bool Sees(Name layer) const;
    // Reserves a layer, such as that of a UI root, for cameras that name it.
    static void Reserve(Name layer);

    int depth = 0;                 // later cameras draw over earlier ones
    bool takesInput = true;        // whether objects that the camera shows can be touched
    Rect viewport{0, 0, 1, 1};     // of the screen, or of the target
    std::vector<Name> layers;      // the layers that are shown; empty for all but the reserved ones
    std::vector<Name> hidden;      // layers that are never shown
    Color background{0, 0, 0, 0};  // fills the viewport first; a transparent colour fills nothing
    Vec2 designSize;  // when set, at least this much of the scene is seen, whatever the shape of the screen
    std::shared_ptr<Texture> target;  // made by Texture::ForDrawing; none for the screen

protected:
    void OnAwake(bool awake) override;

private:
    Vec2 TargetSize() const;

    float m_size = 5;
};

}  // namespace engine
