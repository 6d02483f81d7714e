// The whole land in a corner of the screen: who is where as far as the guild sees, what the camera shows, and
// the marks that members set for each other.
#pragma once

#include "engine/widgets/sprite.h"
#include "guildwar/store/key.h"

struct GuildWarPing;

class UIGuildWarMinimap : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;
    void OnUpdate() override;

private:
    void OnMinimapClicked();
    void OnDrag();
    void StartPingExclam() { StartPing(15520001); }
    void StartPingFlag() { StartPing(15520002); }
    void StartPing(int pingId);
    void CancelPing();
    void Toggle();
    void AddPing(const GuildWarPing& ping, GuildWar::TileKey tile);
    void UpdateCameraArea();
    void UpdateButtonState();
    engine::Vec2 UnitScalePosition() const;  // the finger's place on the map, whose sides lie at -1 and 1

    engine::Ref<engine::TextureView> m_map;
    engine::Ref<engine::Object> m_cameraArea, m_pings;
    bool m_isOpen = true;
};
