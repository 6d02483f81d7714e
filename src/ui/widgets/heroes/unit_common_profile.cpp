/*
 * Fills the child objects of a hero's card, found by their paths, with the hero's values. The
 * calls by id build or look up a hero and pass it to UpdateUI, which also refreshes the grade
 * frame and the reinforcement widget where the card has them. The battle's mode is read during the
 * call, so a later death or change of mode shows only after another call.
 */
#include "ui/widgets/heroes/unit_common_profile.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(UnitCommonProfile)

void UnitCommonProfile::UpdateUI(const UserUnit& hero, Parts shown) {
    m_unitId = hero.id;
    const SceneDataPipe& battle = TheBattle();
    // In stories heroes can look like other heroes, and cost nothing.
    const bool isStory = battle.isScenarioMode() || battle.isRelationMode();
    // Only the picture follows the other look; the name, the class and the kept id stay those of
    // the hero.
    Util::SetUITexture(object().Find("Image"), isStory && hero.lookUnitID > 0
                                                   ? SpritesLib::GetFaceTextureByUnitId(hero.lookUnitID)
                                                   : SpritesLib::GetFaceTexture(&hero));
    Util::SetUILabel(object().Find("Name/Value"), hero.unitInfo()->name);
    Util::SetUILabel(object().Find("Name/ValueJob"), hero.job()->name);
    Util::SetObjectVisible(object().Find("Lv"), shown.level);
    Util::SetUILabel(object().Find("Lv/Value"), std::to_string(hero.level()));
    Util::SetObjectVisible(object().Find("Cost"), shown.cost && !isStory);
    Util::SetUILabel(object().Find("Cost/Value"), std::to_string(hero.unitConsumptionCost()));
    Util::SetObjectVisible(object().Find("black"), battle.isScenarioMode() && battle.CheckDeadUnit(hero.id));

    Util::SetObjectVisible(object().Find("Star"), shown.star);
    // Stars count from 0, so job level 0 lights one star and job level 2 lights three. A card may
    // have fewer than five stars: the first missing one ends the loop.
    for (int i = 0; i < 5; ++i) {
        engine::Object* const star = object().Find("Star/" + std::to_string(i));
        if (!star) break;
        const bool isLit = i <= hero.jobLevel();
        Util::SetUISprite(star, isLit ? "cha_frame_star_s" : "cha_frame_star_n");
        Util::SetObjectVisible(star->Find("LightEffect"), isLit);
    }
    if (auto* const frame = object().GetInChildren<UnitGradeFrameController>(true))
        frame->UpdateProfileFrame(hero.id);
    if (auto* const grade = object().GetInChildren<ReinforceLev>(true))
        grade->UpdateUI(hero.reinforceLevel());
}

void UnitCommonProfile::UpdateUIByUnitID(int unitID, Parts shown) {
    UpdateUI(UserUnit(UserUnit::Description{.id = unitID}), shown);
}
void UnitCommonProfile::UpdateUIByUnitIDFromMine(int unitID) {
    // Without such a hero the card keeps what it showed before, its id included.
    if (const auto& hero = Mine().units->GetUserUnitFromID(unitID)) UpdateUI(*hero);
}
