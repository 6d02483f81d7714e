// The camera over the world map.
#pragma once

#include "core/dragged_camera.h"

class WorldMapCameraController : public DraggedCamera {
public:
    static void Describe(engine::ComponentClass&) {}
    // null outside of the world map's scene
    static WorldMapCameraController* instance() { return ms_instance; }

    using DraggedCamera::ClampPosition;
    engine::Vec2 ClampPosition(engine::Vec2 place, float orthographicSize) const override;

    void OnCreated() override { ms_instance = this; }
    void OnStarted() override;

private:
    bool IsInputBlocked() const override;
    engine::Routine FitScreen();

    static inline engine::Ref<WorldMapCameraController> ms_instance;
};
