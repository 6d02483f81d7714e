/*
 * Gives a widget tree its panel, its layer and a camera child. On each update the visible area, in
 * the root's axes, is compared with the last one, and the anchors below are applied again only
 * when it differs.
 */
#include "engine/widgets/ui_root.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/graphics.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/panel.h"

namespace engine {

COMPONENT(UIRoot)

namespace {

// Makes the UIRoot beside it as many units high as the screen has pixels, for templates that are drawn to the
// pixel.
class UIRootMobileFit : public Component {
    void OnStarted() override {
        const auto* const root = object().Get<UIRoot>();
        if (Camera* const camera = root ? root->camera() : nullptr)
            camera->designSize = {0, Graphics::Current().size().y};
    }
};
COMPONENT(UIRootMobileFit)

}  // namespace

void UIRoot::Describe(ComponentClass& type) { type.Field("designSize", &UIRoot::designSize); }

void UIRoot::OnCreated() {
    object().GetOrAdd<Panel>();
    if (object().layer().IsEmpty()) object().SetLayer("UI");
    Camera::Reserve(object().layer());
    // A child "Camera" that is already there keeps its own settings; designSize goes only to a
    // camera made here.
    if (camera()) return;
    Camera* const made = object().CreateChild("Camera")->Add<Camera>();
    made->depth = 10;
    made->layers = {object().layer()};
    made->designSize = designSize;
}

void UIRoot::OnUpdate() {
    const Rect view = View();
    if (std::exchange(m_lastView, view) == view) return;
    for (Anchor* const anchor : object().GetAllInChildren<Anchor>(true)) anchor->Apply();
}

Camera* UIRoot::camera() const {
    const Object* const child = object().Find("Camera");
    return child ? child->Get<Camera>() : nullptr;
}

Rect UIRoot::View() const {
    const Camera* const shows = camera();
    // Without a camera the design size stands in, centred on the root: 1280 by 720 gives x from
    // -640 to 640 and y from -360 to 360.
    if (!shows) return {-designSize.x / 2, -designSize.y / 2, designSize.x, designSize.y};
    const Rect view = shows->View();
    const Vec2 low = object().placement().Undo(Vec2{view.x, view.y}).xy();
    const Vec2 high = object().placement().Undo(Vec2{view.x + view.width, view.y + view.height}).xy();
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
