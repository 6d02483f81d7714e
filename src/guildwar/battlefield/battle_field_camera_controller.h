// The camera over the land of a guild war.
#pragma once

#include "core/dragged_camera.h"

class GuildWarBattleFieldCameraController : public DraggedCamera {
public:
    static void Describe(engine::ComponentClass&) {}
    static GuildWarBattleFieldCameraController* instance() {
        return ms_instance;
    }  // none outside of the guild war's scene

    void Init(engine::Vec2 landSize);
    // Half the size of what the camera can show: the land and the clouds around it. More clouds are seen as
    // the camera goes away.
    engine::Vec2 HalfWorldMap(float orthographicSize) const;
    engine::Vec2 HalfWorldMap() const { return HalfWorldMap(camera().size()); }

    using DraggedCamera::ClampPosition;
    engine::Vec2 ClampPosition(engine::Vec2 place, float orthographicSize) const override;

    void OnCreated() override { ms_instance = this; }

private:
    bool IsInputBlocked() const override;
    float AspectMagic() const { return camera().aspect() * 9 / 16; }

    static inline engine::Ref<GuildWarBattleFieldCameraController> ms_instance;
    engine::Vec2 m_landSize;
};
