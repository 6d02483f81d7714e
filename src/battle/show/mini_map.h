// A picture of the whole battle map, made when it is asked for. "MiniMapCameraNew" of the battle's scene has
// it.
#pragma once

#include "core/int_vector2.h"
#include "engine/drawing/camera.h"

class MiniMap : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static MiniMap* instance();  // none in scenes without a small map

    static constexpr int MaxTextureSize = 584;  // pixels of the longer side

    void Init(IntVector2 dimension);
    void RefreshTexture();
    const std::shared_ptr<engine::Texture>& texture() const { return m_camera->target; }
    engine::Event<> OnInitCompleted;

    engine::Vec2 worldSize() const { return m_worldSize; }
    // The part of the picture around a place: a square of twice that size, or as much as there is.
    engine::Rect GetLocalViewportRect(engine::Vec2 place, float size) const;

    void OnCreated() override;

private:
    static inline engine::Ref<MiniMap> s_instance;
    engine::Ref<engine::Camera> m_camera;
    engine::Vec2 m_worldSize;
};
