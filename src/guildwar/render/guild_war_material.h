// Dyes corps and buildings in the colours of their guild, on the field and on panels. Panels have the
// material beside a SpriteRenderer and a kit2dSpriteAnimator:
//
//     picture->GetOrAdd<GuildWar::GuildWarMaterial>()->SetCorpsMaterial(colors, 2, "Shield1");
#pragma once

#include "core/looks/kit2d_sprite_animator.h"
#include "guildwar/entities/colors.h"

namespace GuildWar {

struct FieldLook {
    const engine::Object* library = nullptr;  // the clips of the look; none when there is no such look
    std::shared_ptr<engine::Texture> mask;    // covers the parts that take colours
};
FieldLook LookOfCorps(std::string_view corpsPrefab, int sizeGrade);
FieldLook LookOfBuilding(std::string_view buildingPrefab);  // "B_Castle_1": the kind, and which of its looks

void Dye(engine::SpriteRenderer& sprite, const GuildWarGuildColors::TeamColors& colors);

class GuildWarMaterial : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    void SetCorpsMaterial(const GuildWarGuildColors::TeamColors& colors, int sizeGrade,
                          std::string_view corpsPrefab);
    void SetBuildingMaterial(const GuildWarGuildColors::TeamColors& colors, std::string_view animationName,
                             std::string_view buildingPrefab);

private:
    void Set(const FieldLook& look, const GuildWarGuildColors::TeamColors& colors, std::string_view clip);
};

}  // namespace GuildWar
