/*
 * Fills the parts of the hero popup that stay in place while its pages change: name and class, the
 * figure with its stars, and the summary with power and face. Each view reads everything anew from
 * userUnit() in its UpdateUI and keeps no state here. Widgets fetched as components are optional,
 * so a template may leave them out.
 */
#include "heroes/details/tree_info_unit.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/details/hero_in_arena.h"
#include "heroes/looks/popup_skin_item_info.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "pvp/arena/arena_synergy.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/job_style_ui.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

COMPONENT(TreeInfoUnitName)
COMPONENT(TreeInfoUnitLook)
COMPONENT(TreeInfoUnitEtcInfo)

void TreeInfoUnitName::UpdateUI() {
    const UserUnit& hero = *userUnit();
    Util::SetUILabel(object().Find("Name"), hero.unitInfo()->name);
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", hero.level()});
    Util::SetUILabel(object().Find("Job"), hero.job()->name);
    if (const auto* const grade = object().GetInChildren<ReinforceLev>(true))
        grade->UpdateUI(hero.reinforceLevel());
    if (const auto* const style = object().GetInChildren<JobStyleUI>(true)) style->SetUserUnit(hero);
}

void TreeInfoUnitLook::UpdateUI() {
    const UserUnit& hero = *userUnit();
    // LookOf picks the appearance of the hero, and the figure only draws it.
    if (auto* const figure = object().GetInChildren<UnitSpriteRotate>(true)) figure->Show(LookOf(hero));
    Util::SetUILabel(object().Find("Cost/Value"), Util::Commify(hero.unitConsumptionCost()));
    const engine::Object* const stars = object().Find("Star");
    // Job levels count from 0, so the first star is lit from the start. With job level 2, children
    // 0 to 2 get the bright sprite and the rest the plain one. The template decides how many stars
    // there are.
    for (int i = 0; stars && i < stars->childCount(); ++i)
        Util::SetUISprite(stars->Child(i), i <= hero.jobLevel() ? "cha_frame_star_s" : "cha_frame_star_n");
    // Outside the arena the type is set to 0 instead of being skipped, so a hero shown earlier
    // leaves nothing behind.
    if (auto* const kind = object().GetInChildren<ArenaSynergyTypeUI>(true))
        kind->SetSynergyType(IsSeenInArena(hero) ? hero.unitSynergyType() : 0);
}

void TreeInfoUnitEtcInfo::Describe(engine::ComponentClass& type) {
    type.Operation("OnSkinChangeButton", &TreeInfoUnitEtcInfo::OnSkinChangeButton);
}
void TreeInfoUnitEtcInfo::UpdateUI() {
    const UserUnit& hero = *userUnit();
    Util::SetUILabel(object().Find("Power/Value"), Util::Commify(hero.combatPower()));
    Util::SetUITexture(object().Find("Face/Image"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(hero.id, hero.skinItemId));
    if (auto* const frame = object().GetInChildren<UnitGradeFrameController>(true))
        frame->UpdateProfileFrame(hero.id);
    // A skin id above 0 means that the hero wears a skin.
    Util::SetObjectVisible(object().Find("Face/Extand"), hero.skinItemId > 0);
    // The skin can be changed only on the player's own heroes, and only while the option for skins
    // is on.
    Util::SetObjectVisible(object().Find("Face/Change"),
                           UserOptions::instance().unitSkinItemEnable && hero.isMyUnit());
}
// Passes the id of the unit type, not the serial of this one hero.
void TreeInfoUnitEtcInfo::OnSkinChangeButton() { PopupSkinItemInfo::ShowChangeUnitSkin(userUnit()->id); }
