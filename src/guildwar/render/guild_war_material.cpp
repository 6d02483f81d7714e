/*
 * Finds the clips and the dye mask that belong to a prefab name, and puts them on a sprite in a
 * guild's colours. The LookOf functions only look things up, Dye only sets colours, and
 * GuildWarMaterial joins the two for an object with a sprite and an animator.
 */
#include "guildwar/render/guild_war_material.h"

#include "core/looks/sprites_lib.h"
#include "engine/drawing/text.h"

namespace GuildWar {

COMPONENT(GuildWarMaterial)

using Colors = GuildWarGuildColors::TeamColors;

static std::shared_ptr<engine::Texture> MaskOf(const std::string& sheet) {
    return ResourceManager::instance().LoadResource<engine::Texture>(sheet + "_mask");
}

FieldLook LookOfCorps(std::string_view corpsPrefab, int sizeGrade) {
    // Sizes are written with two digits: 2 becomes "02".
    const std::string size = Format("{0:00}", sizeGrade);
    return {SpritesLib::GetForceAnimation(corpsPrefab, size),
            MaskOf(SpritesLib::GetForceTexture.PathOf(corpsPrefab, size))};
}
FieldLook LookOfBuilding(std::string_view buildingPrefab) {
    const auto parts = text::Split(buildingPrefab, '_');
    // "B_Castle_1" gives "Castle" and "1"; the first part isn't used. Other shapes, the empty name
    // among them, give a look without a library.
    if (parts.size() != 3) return {};
    return {SpritesLib::GetGuildWarMapAnimation(parts[1], parts[2]),
            MaskOf(SpritesLib::GetGuildWarMapTexture.PathOf(parts[1], parts[2]))};
}

void Dye(engine::SpriteRenderer& sprite, const Colors& colors) {
    // Colour 0 isn't part of the dye; the field renderers give it to the sign over the object.
    sprite.overrides.Set("_RedColor", colors[1]);
    sprite.overrides.Set("_GreenColor", colors[2]);
    sprite.overrides.Set("_BlueColor", colors[3]);
}

void GuildWarMaterial::Set(const FieldLook& look, const Colors& colors, std::string_view clip) {
    auto* const sprite = object().Get<engine::SpriteRenderer>();
    auto* const animator = object().Get<kit2dSpriteAnimator>();
    if (!sprite || !animator || !look.library) return;
    sprite->overrides.Set("_DyeTex", look.mask);
    Dye(*sprite, colors);
    // The library goes in before Play, which names a clip of it.
    animator->SetLibrary(look.library->GetInChildren<kit2dSpriteAnimation>(true));
    animator->Play(clip);
}
void GuildWarMaterial::SetCorpsMaterial(const Colors& colors, int sizeGrade, std::string_view corpsPrefab) {
    Set(LookOfCorps(corpsPrefab, sizeGrade), colors, "Ready_F");
}
void GuildWarMaterial::SetBuildingMaterial(const Colors& colors, std::string_view animationName,
                                           std::string_view buildingPrefab) {
    Set(LookOfBuilding(buildingPrefab), colors, animationName);
}

}  // namespace GuildWar
