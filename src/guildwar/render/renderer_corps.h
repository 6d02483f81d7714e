// A corps on the field. It is seen where the player's guild sees and the camera looks.
#pragma once

#include "guildwar/render/renderer_object.h"

class GuildWarRendererCorps : public GuildWarRendererObject {
public:
    static void Describe(engine::ComponentClass& type);

    void RenderringInit(GuildWar::CorpsData& corps, const GuildWarMapInfo& mapInfo);
    // Once a frame; false when the corps has gone.
    bool RenderingUpdate();
    void Attack() override;

private:
    void UpdateVisible();
    void UpdateTransform();
    void UpdateLook();
    void UpdateInformation();
    bool IsMine() const;
    const char* Clip(std::string_view action) const;  // "Ready" or "Attack", by its facing

    std::shared_ptr<GuildWar::CorpsData> m_corps;
    GuildWarMapInfo m_mapInfo;
    engine::Ref<engine::Object> m_portrate, m_poison;
    std::string m_look;
    int m_size = 0, m_level = 0;
    GuildWar::TileKey m_place{-1, -1};
};
