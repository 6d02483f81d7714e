/*
 * Chooses the sprite sheet, the animation library and the dyed material for a unit's sprite.
 * OnUnitChanged first settles whose look counts, then swaps the library under the running
 * animation and takes a material from the pool. The pool keeps one material for each pair of sheet
 * and default colours. It dyes a new one by the player's present option, and UpdateMaterialColor
 * dyes the existing ones again when that option changes. The direction methods work apart from
 * this and only choose clips by name.
 */
#include "ui/widgets/heroes/unit_material.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/color_util.h"
#include "core/looks/kit2d_sprite_animator.h"
#include "core/looks/sprites_lib.h"
#include "core/resource_manager.h"
#include "data/tables/units.h"
#include "player/user_options.h"

COMPONENT(UnitMaterial)

using EnumData::UnitMaterialType;
using Zorvik::UnitDirection;
using Dyes = UnitMaterialPool::Dyes;

// ---- Colours

static constexpr Dyes own{{{255, 54, 40}, {251, 140, 78}, {255, 122, 90}}},
    ally{{{155, 54, 186}, {251, 140, 78}, {224, 163, 255}}},
    clearAlly{{{255, 255, 0}, {255, 239, 170}, {255, 205, 93}}},
    enemy{{{15, 116, 255}, {199, 171, 149}, {122, 180, 255}}},
    nobody{{{128, 128, 128}, {128, 128, 128}, {128, 128, 128}}};
// The row is the colour option and the column is the side, both taken from the enum values, so the
// order here must follow the enums. The rows differ only in the ally's column.
static constexpr std::array<std::array<Dyes, 5>, 2> teamColors{
    {{own, ally, enemy, enemy, nobody}, {own, clearAlly, enemy, enemy, nobody}}};

Dyes UnitMaterialPool::GetTeamColors(bool isBattleUnit, Option option, const Unit& unit,
                                     Zorvik::UnitSide side) {
    Dyes dyes = teamColors.at(static_cast<std::size_t>(option)).at(static_cast<std::size_t>(side));
    const std::array<Text, 3> colors = isBattleUnit ? std::array{unit.bColorR, unit.bColorG, unit.bColorB}
                                                    : std::array{unit.eColorR, unit.eColorG, unit.eColorB};
    // Each of the three colours is replaced on its own; an empty text leaves the side's colour in
    // place.
    for (std::size_t i = 0; i < dyes.size(); ++i)
        if (!colors[i].empty()) dyes[i] = ParseUtil::ParseRGBColor32(colors[i]);
    return dyes;
}

static void Dye(engine::Material& material, const Dyes& dyes) {
    material.values.Set("_RedColor", Util::ToColor(dyes[0]));
    material.values.Set("_GreenColor", Util::ToColor(dyes[1]));
    material.values.Set("_BlueColor", Util::ToColor(dyes[2]));
}

std::shared_ptr<engine::Material> UnitMaterialPool::GetMaterial(const std::string& sheetPath,
                                                                bool isBattleUnit, const Unit& unit,
                                                                Zorvik::UnitSide side) {
    const Dyes usual = GetTeamColors(isBattleUnit, UnitMaterialType::Default, unit, side);
    // The key uses the default colours and not the present ones, so that a material is found again
    // after the player has changed the option. For a new key the map makes an empty entry, and the
    // reference lets the block below fill it in place.
    std::shared_ptr<engine::Material>& material = m_materials[{sheetPath, usual}];
    if (!material) {
        material = std::make_shared<engine::Material>();
        material->name = sheetPath;
        // The mask lies beside the sheet under the same path with "_mask" added.
        material->values.Set("_DyeTex",
                             ResourceManager::instance().LoadResource<engine::Texture>(sheetPath + "_mask"));
        Dye(*material, GetTeamColors(isBattleUnit, UserOptions::instance().unitMtrlType, unit, side));
    }
    return material;
}

// Changes the colours of all sides; units with colours of their own keep them.
void UnitMaterialPool::UpdateMaterialColor(Option option) {
    // The key holds no side, so the side is found by its default colours. An ally's {155, 54, 186}
    // stands at place 1, and row 1 of the table then gives {255, 255, 0}. Two columns hold the
    // enemy's colours and the search stops at the first, which does no harm as long as both stay
    // equal in every row. Colours that are not in the default row are skipped.
    const auto& usual = teamColors[0];
    for (const auto& [key, material] : m_materials)
        if (const auto side = std::ranges::find(usual, key.second); side != usual.end())
            Dye(*material, teamColors.at(static_cast<std::size_t>(
                               option))[static_cast<std::size_t>(side - usual.begin())]);
}

// ---- Looks

void UnitMaterial::Describe(engine::ComponentClass& type) {
    type.Field("isBattleUnit", &UnitMaterial::isBattleUnit);
}

// Gives 0 for a unit that is not in the table.
static int JobTypeOf(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    return unit ? unit->jobType : 0;
}

void UnitMaterial::OnUnitChanged(UnitLook look) {
    auto* const sprite = object().Get<engine::SpriteRenderer>();
    if (look.unitId <= 1 || !sprite) return;
    // A job type of 0 means that the caller gave none, so the unit's row supplies it.
    if (look.jobType == 0) look.jobType = JobTypeOf(look.unitId);
    if (look.lookUnitId > 0) look.jobType = JobTypeOf(look.lookUnitId);
    const SceneDataPipe& battle = TheBattle();
    const bool isStory = battle.isScenarioMode() || battle.isRelationMode();
    // From here on the library, the sheet and the colours are those of the unit it looks like.
    if (look.lookUnitId > 0 && isStory) look.unitId = look.lookUnitId;

    const SpritesLib::Template collection =
        isBattleUnit ? SpritesLib::GetUnitCollection(look.unitId, look.skinId, look.jobType, look.jobLevel)
                     : SpritesLib::GetEventUnitCollection(look.unitId);
    const SpritesLib::Sheet sheet =
        isBattleUnit ? SpritesLib::GetUnitTexture(look.unitId, look.skinId, look.jobType, look.jobLevel)
                     : SpritesLib::GetEventUnitTexture(look.unitId);
    if (auto* const animator = object().Get<kit2dSpriteAnimator>()) {
        // The clip's name must be copied before the library is replaced, since the same action is
        // then looked up by name in the new library. The text stays empty when nothing was
        // playing.
        const std::string playing =
            animator->Playing() && animator->CurrentClip() ? animator->CurrentClip()->name : "";
        animator->Stop();
        animator->SetLibrary(collection->GetInChildren<kit2dSpriteAnimation>(true));
        // Puts the new look on the sprite at once, so that a figure without a running animation
        // does not keep a frame of the old one.
        if (const auto clip = animator->Library() ? animator->Library()->FirstValidClip() : nullptr)
            sprite->SetSprite(clip->GetFrame(0).sprite());
        if (!playing.empty()) animator->Play(playing);
    }
    // The colours come from the unit's row, so without one the sprite keeps its present material.
    if (const Unit* const unit = Rows<Unit>()[look.unitId])
        sprite->material =
            UnitMaterialPool::instance().GetMaterial(sheet.path, isBattleUnit, *unit, look.unitSide);
}

void UnitMaterial::ChangeUIDirection(UnitDirection direction, std::string_view action) {
    // The table is read by the direction's value and must keep the order of UnitDirection. Places
    // 1 and 2 share the side view: the action "walk" becomes "walk_L" for both.
    constexpr std::string_view postfixes[] = {"_B", "_L", "_L", "_F"};
    auto* const animator = object().Get<kit2dSpriteAnimator>();
    if (animator && direction < UnitDirection::num)
        animator->Play(std::string(action) + std::string(postfixes[ToInt(direction)]));
}

void UnitMaterial::ChangeBattleDirection(UnitDirection direction, std::string_view action) {
    if (direction >= UnitDirection::num) return;
    ChangeUIDirection(direction, action);
    // The call above starts the clip for the new direction; stopping it here leaves the figure
    // standing and not acting.
    if (auto* const animator = object().Get<kit2dSpriteAnimator>()) animator->Stop();
    // There is no clip of its own for the right side, so x is turned to -1 there. Every other
    // direction sets 1 again, which undoes an earlier mirroring. Any other scale of the object is
    // overwritten.
    object().SetLocalScale({direction == UnitDirection::right ? -1.0f : 1.0f, 1});
}
