// The top of a screen's widgets. One unit below it is one pixel of a screen of the design size; on other
// shapes of screen more is seen at two sides. It brings the camera that shows its layer, and the lowest
// panel.
#pragma once

#include "engine/objects/object.h"

namespace engine {

class Camera;

class UIRoot : public Component {
public:
    static void Describe(ComponentClass& type);

    Camera* camera() const;  // the child "Camera"
    Rect View() const;       // the visible area, in the root's own axes

    Vec2 designSize{1280, 720};

    void OnCreated() final;
    void OnUpdate() final;

private:
    Rect m_lastView;
};

}  // namespace engine
