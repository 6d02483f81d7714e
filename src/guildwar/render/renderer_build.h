// A building on the field. Its walls are seen wherever the camera looks; what happens to it only where the
// player's guild sees.
#pragma once

#include "guildwar/render/renderer_object.h"

class GuildWarRendererBuild : public GuildWarRendererObject {
public:
    static void Describe(engine::ComponentClass& type) { GuildWarRendererObject::Describe(type); }

    void RenderringInit(GuildWar::BuildingData& building, const GuildWarMapInfo& mapInfo);
    // Once a frame; false when the building has gone.
    bool RenderingUpdate();

    static const char* AnimationState(const GuildWar::BuildingData& building);
    // The template for the grade of the town; empty when the tables lack it.
    static std::string_view PrefabName(const GuildWar::BuildingData& building);

private:
    bool IsInSight() const override { return IsSeen() && m_building->isInSight(); }
    void UpdateRepair();
    void UpdateHP();
    void UpdateOwner();
    void UpdateInformation();

    std::shared_ptr<GuildWar::BuildingData> m_building;
    engine::Ref<engine::Object> m_picture, m_repairingEffect;
    int m_hp = 0;
    std::uint64_t m_ownerGuildId = 0;
};
