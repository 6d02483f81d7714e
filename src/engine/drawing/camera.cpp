/*
 * Works out which part of the scene a camera shows and converts places between scene, viewport and
 * screen. The conversions rest on View, which takes its centre from the object and its extent from
 * size and aspect; these are worked out at each call, so a new screen size needs no update. The
 * reserved layers are shared by all cameras.
 */
#include "engine/drawing/camera.h"

#include "engine/drawing/graphics.h"

namespace engine {

COMPONENT(Camera)

void Camera::Describe(ComponentClass& type) {
    type.Field("size", &Camera::m_size);
    type.Field("depth", &Camera::depth);
    type.Field("takesInput", &Camera::takesInput);
    type.Field("viewport", &Camera::viewport);
    type.Field("layers", &Camera::layers);
    type.Field("hidden", &Camera::hidden);
    type.Field("background", &Camera::background);
    type.Field("designSize", &Camera::designSize);
}

// Gives null when there are no cameras, so callers must check.
Camera* Camera::Main() {
    static const Name tag = "MainCamera";
    const auto& all = Graphics::Current().cameras();
    for (Camera* camera : all)
        if (camera->object().tag == tag) return camera;
    return all.empty() ? nullptr : all.front();
}

Vec2 Camera::TargetSize() const {
    const Vec2 whole = target ? target->size() : Graphics::Current().size();
    return whole * viewport.size();
}

float Camera::aspect() const {
    const Vec2 size = TargetSize();
    return size.y > 0 ? size.x / size.y : 1;
}

// A design size overrules m_size. With 16 by 9 on a 4:3 screen, the width needs 16 / 1.333 = 12
// units of height, more than 9, so half the height is 6.
float Camera::size() const {
    return designSize.y > 0 ? std::max(designSize.y, designSize.x / aspect()) / 2 : m_size;
}

Rect Camera::View() const {
    const Vec3 center = object().position();
    const float half = size(), halfWidth = half * aspect();
    return {center.x - halfWidth, center.y - half, halfWidth * 2, half * 2};
}

Vec2 Camera::ViewportToWorld(Vec2 place) const {
    const Rect view = View();
    return {view.x + place.x * view.width, view.y + place.y * view.height};
}

Vec2 Camera::WorldToViewport(Vec2 place) const {
    const Rect view = View();
    return {(place.x - view.x) / view.width, (place.y - view.y) / view.height};
}

// Scales by the whole screen, not by TargetSize, as the viewport's corner is a fraction of the
// whole. In a viewport from 0.5 to 1 on a screen 800 wide, 0.5 becomes 0.75 and then pixel 600.
Vec2 Camera::ViewportToScreen(Vec2 place) const {
    const Vec2 screen = target ? target->size() : Graphics::Current().size();
    return (Vec2{viewport.x, viewport.y} + place * viewport.size()) * screen;
}

Vec2 Camera::ScreenToViewport(Vec2 place) const {
    const Vec2 screen = target ? target->size() : Graphics::Current().size();
    return {(place.x / screen.x - viewport.x) / viewport.width,
            (place.y / screen.y - viewport.y) / viewport.height};
}

// Made at the first call, so Reserve works even while other globals are still being set up.
static std::vector<Name>& ReservedLayers() {
    static std::vector<Name> layers{"UI"};
    return layers;
}
void Camera::Reserve(Name layer) {
    std::vector<Name>& reserved = ReservedLayers();
    if (std::ranges::find(reserved, layer) == reserved.end()) reserved.push_back(layer);
}
// A layer in hidden is never seen, even if layers names it too. With both lists empty, "UI" isn't
// seen.
bool Camera::Sees(Name layer) const {
    const auto isIn = [layer](const std::vector<Name>& all) {
        return std::ranges::find(all, layer) != all.end();
    };
    return (layers.empty() ? !isIn(ReservedLayers()) : isIn(layers)) && !isIn(hidden);
}

void Camera::Render() {
    if (target) Graphics::Current().Render(*this);
}

void Camera::OnAwake(bool awake) { Graphics::Current().Show(*this, awake); }

}  // namespace engine
