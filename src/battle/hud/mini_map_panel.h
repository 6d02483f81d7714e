// The whole map at a glance: a frame on it is what the camera shows, and can be dragged.
#pragma once

#include "engine/widgets/sprite.h"
#include "ui/zorvik_ui_panel.h"

// The object "MiniMapPanel".
class MiniMapPanelController : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void OnGrab(bool grabbed);
    void OnDrag();
    void ShowPanelImpl() override;
    void FitTexture();
    engine::Rect MapRect() const;  // in the panel's own units
    engine::Vec2 GetPanelPosFromWorldPos(engine::Vec2 place) const;
    void MoveCameraBorder(engine::Vec2 place);
    void ShowLegend() const;

    engine::Ref<engine::TextureView> m_texture;
    engine::Ref<engine::Sprite> m_border;
    engine::Vec2 m_designed;
};
